import android.content.res.AssetManager;
import com.varnok.inputmethod.handwriting.ReturnInfo;
import com.varnok.inputmethod.service.handwritingbeautify.OrbeHWCBService;
import java.nio.file.Path;

/** Settings, style databases and ink reach the calligraphy engine, and its outlines reach Java. */
final class BeautifyNativesTest {
  public static void main(String[] arguments) throws Exception {
    Host.load();
    Recording.answer(0, new char[0]);
    beforeTheStart();
    start();
    settings();
    styles();
    beautify();
    OrbeHWCBService.nativeCBCloseEngine();
    Check.equal("after the end", 2, beautify(new int[6], 3, new int[8], 8).resultValue);
    Check.finish();
  }

  private static void beforeTheStart() {
    Check.equal("no engine, no outline", 2, beautify(new int[6], 3, new int[8], 8).resultValue);
    Check.equal("the engine is not called", "", Recording.takeCalls());
  }

  private static void start() {
    Recording.answer(3, new char[0]);
    Check.equal("a start that fails", 3, OrbeHWCBService.nativeCBInitEngine());
    Recording.answer(0, new char[0]);
    Check.equal("start", 0, OrbeHWCBService.nativeCBInitEngine());
    Check.equal("start", "CbInitEngine\nCbInitEngine\nCbSetDistortLevel 2\n", Recording.takeCalls());
  }

  private static void settings() {
    OrbeHWCBService.nativeCBSetCbRect(65536 + 480, -1, 65536 + 96);
    OrbeHWCBService.nativeCBSetLittleStorkeFlag(256);
    OrbeHWCBService.nativeCBSetSlantValue(257);
    OrbeHWCBService.nativeCBSetStyle(65536);
    OrbeHWCBService.nativeCBSetStyleParam(9, 65537);
    Check.equal("settings", "CbSetRect 480 65535 65632\nCbSetDealLittleStrokeFlag 256\nCbSetSlantDir 1\nCbSetStyle 65536\n"
            + "CbSetStyleParam 9 1\n", Recording.takeCalls());

    Check.equal("slant", 200, OrbeHWCBService.nativeCBGetSlantDir());
    final int[] nine = new int[9];
    Check.equal("all parameters", 0, OrbeHWCBService.nativeCBGetStyleParams(1, nine));
    Check.equal("eight of them", new int[] {65500, 65501, 65502, 65503, 65504, 65505, 65506, 65507, 0}, nine);
    final int[] three = new int[3];
    OrbeHWCBService.nativeCBGetStyleParams(1, three);
    Check.equal("a short array takes what fits", new int[] {65500, 65501, 65502}, three);

    Recording.answer(7, new char[0]);
    Check.equal("no slant", 0, OrbeHWCBService.nativeCBGetSlantDir());
    Check.equal("no parameters", 7, OrbeHWCBService.nativeCBGetStyleParams(99, three));
    Check.equal("the array stays", new int[] {65500, 65501, 65502}, three);
    Recording.answer(0, new char[0]);
    Recording.takeCalls();
  }

  private static void styles() throws Exception {
    final byte[] bytes = {'s', 't', 'y', 'l', 'e'};
    OrbeHWCBService.nativeCBLoadPDB(3, bytes);
    OrbeHWCBService.nativeCBLoadPDB(300, bytes);
    OrbeHWCBService.nativeCBLoadPDB(-1, bytes);
    OrbeHWCBService.nativeCBLoadPDB(5, bytes);
    Check.equal("from an array",
        "CbLoadPDB 3 'sty' block\nCbLoadPDB 5 'style' block\nCbLoadPDB 0 '' block\nCbLoadPDB 5 'style' block\n",
        Recording.takeCalls());

    final AssetManager assets = new AssetManager("assets");
    Check.equal("no asset manager", 2, OrbeHWCBService.nativeCBLoadPDBEx(null));
    Check.equal("not an asset manager", 2, OrbeHWCBService.nativeCBLoadPDBEx("assets"));
    Check.equal("no asset", 2, OrbeHWCBService.nativeCBLoadPDBEx(assets));
    Check.equal("nothing is bound", "", Recording.takeCalls());
    styleStaysBound("after an asset that is missing");
    Recording.answer(9, new char[0]);
    Check.equal("styles that the engine refuses", 9, OrbeHWCBService.nativeCBLoadPDB(3, new byte[] {'b', 'a', 'd'}));
    Recording.answer(0, new char[0]);
    styleStaysBound("after one that was refused");

    Host.write(Path.of("assets/cbdb/ChnTrial.pdb"), "style");
    Check.equal("from the asset", 0, OrbeHWCBService.nativeCBLoadPDBEx(assets));
    Check.equal("with one 0 more", "CbLoadPDB 6 'style\\0' block\n", Recording.takeCalls());
  }

  private static void styleStaysBound(String when) {
    Recording.takeCalls();
    Check.equal("the old styles stay, " + when, (int) 's', OrbeHWCBService.nativeCBGetStyleParam(-5, 2));
    Check.equal("a style may be below 0", "CbGetStyleParam -5 2\n", Recording.takeCalls());
    Recording.answer(7, new char[0]);
    Check.equal("no such parameter", 0, OrbeHWCBService.nativeCBGetStyleParam(99, 2));
    Recording.answer(0, new char[0]);
    Recording.takeCalls();
  }

  private static void beautify() {
    final int[] ink = {1, 2, -1, 0, 0x1FFFF, 0xFFFF};
    Recording.answer(0, "\u0001\uFFFF\0\uFFFF\uFFFF".toCharArray());
    // ink, the count that Java sends, what arrives
    final Object[][] cases = {
      {ink, 3, "3 points [1 2 65535 0 65535 65535]"},
      {ink, 65536 + 1, "1 points [1 2]"},
      {ink, 500, "3 points [1 2 65535 0 65535 65535]"},
      {ink, -1, "0 points []"},
      {null, 3, "0 points []"},
    };
    for (Object[] row : cases) {
      final int[] result = {7, 7, 7, 7, 7, 7};
      final ReturnInfo info = beautify((int[]) row[0], (int) row[1], result, 6);
      Check.equal(row[1] + " points sent", "CbSetBeautifyMode 0\nCbBeautifyHwr " + row[2] + " 1048576\n",
          Recording.takeCalls());
      Check.equal("status", 0, info.resultValue);
      Check.equal("length", 5, info.contourNum);
      Check.equal("outline", new int[] {1, 65535, 0, 65535, 65535, 7}, result);
    }

    final int[] fitting = new int[5];
    beautify(ink, 3, fitting, 5);
    Check.equal("an array that just fits", new int[] {1, 65535, 0, 65535, 65535}, fitting);

    for (int capacity : new int[] {4, -1}) {
      final int[] result = {7, 7, 7, 7, 7, 7};
      Check.equal("the length tells how long the array should be", 5, beautify(ink, 3, result, capacity).contourNum);
      Check.equal("which is left alone", new int[] {7, 7, 7, 7, 7, 7}, result);
    }
    Check.equal("an array shorter than Java says", 5, beautify(ink, 3, new int[4], 6).contourNum);
    Check.equal("no array", 5, beautify(ink, 3, null, 6).contourNum);

    Recording.answer(15, new char[0]);
    final ReturnInfo failed = beautify(ink, 3, new int[6], 6);
    Check.equal("a failure", 15, failed.resultValue);
    Check.equal("has no outline", 0, failed.contourNum);
    Recording.answer(0, new char[0]);
  }

  private static ReturnInfo beautify(int[] ink, int pointCount, int[] result, int capacity) {
    return (ReturnInfo) OrbeHWCBService.nativeCBBeautifyStrokes(ink, pointCount, result, capacity);
  }
}
