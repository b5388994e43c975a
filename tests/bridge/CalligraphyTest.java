import com.varnok.inputmethod.service.handwritingbeautify.OrbeHWCBService;
import java.awt.geom.Path2D;
import java.awt.geom.Rectangle2D;
import java.util.Arrays;

/**
 * A character that goes over the edge of the writing area looks as it does inside, as far as it can be seen; and bars
 * end at the strokes that they meet, however broad the brush is.
 */
final class CalligraphyTest {
  private static final int END = 0xFFFF;
  private static final int SIZE = 400;
  // 不: where its strokes begin and end
  private static final int[][] STROKES = {{0, 20, 400, 0}, {210, 10, 0, 240}, {200, 130, 205, 400}, {240, 160, 380, 250}};
  // ㅂ
  private static final int[][] BOX = {
    {300, 300, 300, 530}, {530, 300, 530, 530}, {300, 400, 530, 400}, {300, 530, 530, 530}};

  public static void main(String[] arguments) {
    Host.load();
    Check.equal("styles", 0, Calligrapher.start(50));

    for (int style : new int[] {25, 18, 1, 10, 16, 17, 20, 21, 26, 22}) {
      OrbeHWCBService.nativeCBSetStyle(style);
      final Path2D inside = beautify(300, 300, -1);
      // Left and top of the ink, and how Java writes its marks. A point at -1 looks like the end of a stroke, and where
      // y is -1, too, like that of the ink. At (-1, 0) only marks that are written otherwise tell what it is.
      for (int[] place : new int[][] {{-1, 300, -1}, {-2, 300, -1}, {-60, 300, -1}, {300, -2, -1}, {300, -60, -1},
               {-40, -40, -1}, {-1, -21, -1}, {-201, -10, END}}) {
        final Path2D drawn = beautify(place[0], place[1], place[2]);
        final double differing = compare(inside, 300, 300, drawn, place[0], place[1]);
        Check.isTrue("style " + style + " at " + place[0] + ", " + place[1] + ": " + differing, differing < 0.08);
      }
    }

    OrbeHWCBService.nativeCBSetCbRect(1080, 1080, 100);  // a pen of 50 pixels
    OrbeHWCBService.nativeCBSetStyle(21);
    final Rectangle2D drawn = Calligrapher.draw(Writer.draw(BOX)).getBounds2D();
    Check.isTrue("ㅂ between 300 and 530: " + drawn, drawn.getMinX() > 250 && drawn.getMaxX() < 580);

    OrbeHWCBService.nativeCBCloseEngine();
    Check.finish();
  }

  private static Path2D beautify(int left, int top, int mark) {
    final int[] ink = new int[24 * STROKES.length + 2];
    int n = 0;
    for (int[] s : STROKES) {
      for (int i = 0; i <= 10; ++i) {
        ink[n++] = left + s[0] + (s[2] - s[0]) * i / 10;
        ink[n++] = top + s[1] + (s[3] - s[1]) * i / 10;
      }
      ink[n++] = mark;
      ink[n++] = 0;
    }
    ink[n++] = mark;
    ink[n++] = mark;
    return Calligrapher.draw(Arrays.copyOf(ink, n));
  }

  /** How much of what can be seen of two drawings differs. */
  private static double compare(Path2D a, int aLeft, int aTop, Path2D b, int bLeft, int bTop) {
    int drawn = 0;
    int differing = 0;
    for (int y = Math.max(0, -bTop); y < SIZE; y += 4) {
      for (int x = Math.max(0, -bLeft); x < SIZE; x += 4) {
        final boolean inA = a.contains(aLeft + x + 0.5, aTop + y + 0.5);
        if (inA) ++drawn;
        if (inA != b.contains(bLeft + x + 0.5, bTop + y + 0.5)) ++differing;
      }
    }
    return (double) differing / drawn;
  }
}
