import com.varnok.inputmethod.service.handwriting.OrbeHWService;
import java.util.Arrays;

/** Ink drawn on the screen comes back as characters, from the database that the locale names. */
final class HandwritingTest {
  // Not quite as the database learned them.
  private static final int[] MOUNTAIN = Writer.draw(
      new int[] {310, 110, 300, 480}, new int[] {150, 260, 160, 510, 480, 490}, new int[] {470, 250, 485, 500});
  private static final int[] TREE = Writer.draw(
      new int[] {120, 240, 510, 225},
      new int[] {320, 90, 315, 560},
      new int[] {300, 250, 230, 380, 110, 470},
      new int[] {330, 250, 420, 390, 540, 450});

  public static void main(String[] arguments) throws Exception {
    Host.load();
    Writer.makeDatabase();

    Check.equal("no database for this locale", 2, OrbeHWService.nativeHWLoadDB("ko", 0));
    Check.equal("range without a database", 17, OrbeHWService.nativeHWSetRange('\uffff', ""));
    Check.equal("load", 0, OrbeHWService.nativeHWLoadDB("zh_CN", 0));
    Check.equal("range", 0, OrbeHWService.nativeHWSetRange('\uffff', ""));
    Check.equal("area", 0, OrbeHWService.nativeHWSetRect(700, 700, 100));
    Check.equal("area too small", 18, OrbeHWService.nativeHWSetRect(31, 700, 100));

    final String mountain = Writer.read(MOUNTAIN);
    Check.isTrue("a mountain: " + mountain, mountain.startsWith("山"));
    Check.equal("candidates for it", 10, mountain.length());
    Check.isTrue("a tree", Writer.read(TREE).startsWith("木"));
    Check.equal("its ink again", Writer.read(TREE), Writer.read(TREE));

    final int[] back = Writer.draw(new int[] {600, 300, 100, 302});
    Check.equal("a line back deletes", "\b", Writer.read(back));
    Check.equal("on a quick screen, too", "\b", Writer.read(Writer.onQuickScreen(back, 12)));
    final int[] slowTree = Writer.onQuickScreen(TREE, 30);
    Check.isTrue("a tree of " + slowTree.length / 2 + " points", Writer.read(slowTree).startsWith("木"));
    Check.equal("a tap in a text is a full stop", ".", Writer.readText(Writer.draw(new int[] {300, 300})));
    final int[][] hatching = new int[60][];
    for (int i = 0; i < hatching.length; ++i) hatching[i] = new int[] {10, 10 * i, 690, 10 * i};
    Check.equal("more than anybody writes", "status 6", Writer.read(Writer.draw(hatching)));
    Check.equal("no end mark", "status 6", Writer.read(Arrays.copyOf(TREE, TREE.length - 2)));

    OrbeHWService.nativeHWSetRange('\0', "");
    Check.equal("after a good answer, a range without characters", "", Writer.read(TREE));
    final Thread stopper = new Thread(() -> {
      while (!Thread.currentThread().isInterrupted()) OrbeHWService.nativeHWRStopRecog();
    });
    stopper.start();
    int loads = 0;
    while (loads < 100 && OrbeHWService.nativeHWLoadDB("zh_CN", 0) == 0) ++loads;
    stopper.interrupt();
    stopper.join();
    Check.equal("loads while another thread stops", 100, loads);
    OrbeHWService.nativeHWReleaseDB();
    Check.equal("after the release", "status 2", Writer.read(TREE));
    Check.finish();
  }
}
