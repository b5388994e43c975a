import com.varnok.inputmethod.service.handwriting.OrbeHWService;
import java.util.ArrayList;
import java.util.List;

/** A line and a page are written and read, with a small model that is trained for the purpose. */
final class Scene45HandwrittenLines {
  private static final int SIZE = 110;

  public static void main(String[] arguments) throws Exception {
    Host.load();
    Writer.makeDatabaseOfSentences();
    Writer.teachLines();
    System.out.println("\nHandwritten lines");
    OrbeHWService.nativeHWLoadDB("zh_CN", 0);
    OrbeHWService.nativeHWSetRange('\uffff', "");
    OrbeHWService.nativeHWSetRect(1000, 500, 60);

    show(Writer.write("小王3日上山。", 30, 20, SIZE, 130));
    final List<int[]> page = new ArrayList<>(Writer.write("大王下山", 30, 20, SIZE, 130));
    page.addAll(Writer.write("日上木中", 30, 220, SIZE, 130));
    show(page);
  }

  private static void show(List<int[]> strokes) {
    final int[] ink = Writer.draw(strokes.toArray(new int[0][]));
    int height = 0;
    for (int k = 0; k < ink.length; k += 2) if (ink[k] != Writer.END) height = Math.max(height, ink[k + 1]);
    new InkPicture(9, 850, height).draw(ink, 0).print();
    System.out.println("     reads: " + Writer.readPage(strokes));
  }
}
