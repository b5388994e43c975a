import com.varnok.inputmethod.service.handwritingbeautify.OrbeHWCBService;
import java.awt.geom.Path2D;
import java.awt.geom.PathIterator;
import java.awt.geom.Point2D;
import java.util.ArrayList;
import java.util.List;
import java.util.Random;

/** Characters are drawn with a brush: do its strokes cover the finger's ways, and stay near them? */
final class Calligraphy {
  private static final int DENSITY = 160;  // pixels a centimetre
  private static final int SIZE = 600;
  private static final double SMALLEST = 0.32;  // times that, 1.2 cm
  private static final double SMALL = 0.48;     // 1.8 cm
  private static final int[] PENS = {4, 5, 6, 7, 8, 9, 10};
  private static final int[] BROAD_PENS = {30, 40, 50, 60};
  private static final double STEP = 4;  // between two points of a way that are looked at

  // One style of every family.
  private static final int CURSIVE = 10;
  private static final int[] CHINESE = {25, 18, 1, CURSIVE, 16};
  private static final int[] KOREAN = {25, 17, 19, 20, 21, 26};
  private static final int[] ENGLISH = {25, 22, 23, 24};

  private interface Script {
    List<int[]> write(String text, int left, int top, int size, int step) throws Exception;
  }

  private interface Writing {
    List<int[]> write(Random random) throws Exception;
  }

  /** A point every so many units, some more where it rests, and the share of a stroke that may be bare then. */
  private record Hand(int spacing, int resting, double bare) {}

  private record Drawing(int style, int pen, double size, int[] ink) {}

  private static Table table;

  public static void main(String[] arguments) throws Exception {
    table = new Table(arguments);
    Calligrapher.start(0);
    OrbeHWCBService.nativeCBSetCbRect(1080, 1080, DENSITY);
    OrbeHWCBService.nativeCBSetSlantValue(0);
    rows("Chinese", CHINESE, 80, random -> byHand(Writer::write, "大小中对有过法里电心", random));
    rows("Korean", KOREAN, 80, random -> byHand(HangulPen::write, HangulPen.GREETING + "를", random));
    rows("English", ENGLISH, 50, random -> inEnglish());  // fingers are slower in its curves

    final List<Drawing> taps = new ArrayList<>();
    final int[] ink = Writer.draw(new int[] {400, 300, 400, 700}, new int[] {400, 150});
    for (int[] styles : new int[][] {CHINESE, KOREAN, ENGLISH}) {
      for (int style : styles) for (int pen : BROAD_PENS) taps.add(new Drawing(style, pen, SIZE, ink));
    }
    table.row("a tapped dot beside a broad pen's stroke", taps, Calligraphy::hasDot);
  }

  private static void rows(String script, int[] styles, int quick, Writing writing) throws Exception {
    final Hand even = new Hand(0, 0, 0.12);
    final Hand hasty = new Hand(quick, 5, 0.2);
    row(script, styles, writing, even, 1, 1);
    row(script + ", small", styles, writing, even, SMALLEST, SMALL);
    row(script + ", quick strokes that end in a rest", styles, writing, hasty, 1, 1);
    row(script + ", small, quick strokes that end in a rest", styles, writing, hasty, SMALLEST, SMALL);
  }

  private static void row(String what, int[] styles, Writing writing, Hand hand, double least, double most)
      throws Exception {
    table.work(
        () -> {
          final Random random = new Random(1);
          final List<Drawing> drawings = new ArrayList<>();
          for (int pen : PENS) {
            for (int[] written : writing.write(random)) {
              final double scale = least + (most - least) * random.nextDouble();
              final int[] ink = Writer.resting(sent(written, hand.spacing, scale), hand.resting);
              for (int style : styles) drawings.add(new Drawing(style, pen, scale * SIZE, ink));
            }
          }
          table.add(what, drawings, drawing -> isTrue(drawing, hand.bare));
        });
  }

  private static List<int[]> byHand(Script script, String characters, Random random) throws Exception {
    final List<int[]> inks = new ArrayList<>();
    for (String character : characters.split("")) {
      final List<int[]> strokes = Writer.hurried(script.write(character, 50, 50, SIZE, 0), 6, random);
      inks.add(Writer.draw(strokes.toArray(new int[0][])));
    }
    return inks;
  }

  private static List<int[]> inEnglish() throws Exception {
    return new EnglishPen(EnglishPen.SCHOOL).writeApart("apart", 2 * SIZE / 3, List.of("abdgikmsy".split("")));
  }

  /** The same ink in another size, and only with points so far apart; a stroke still ends where it did. */
  private static int[] sent(int[] ink, int spacing, double scale) {
    final List<Integer> sent = new ArrayList<>();
    for (int i = 0, last = 0; i < ink.length; i += 2) {
      final boolean isMark = ink[i] == Writer.END;
      final boolean isEnd = isMark || i == 0 || ink[i - 2] == Writer.END || ink[i + 2] == Writer.END;
      if (!isEnd && Point2D.distance(ink[last], ink[last + 1], ink[i], ink[i + 1]) < spacing) continue;
      for (int k = i; k < i + 2; ++k) sent.add(isMark ? ink[k] : (int) (scale * ink[k]));
      last = i;
    }
    return sent.stream().mapToInt(Integer::intValue).toArray();
  }

  private static List<Path2D> beautify(Drawing drawing) {
    OrbeHWCBService.nativeCBSetStyle(drawing.style);
    for (int index : new int[] {0, 1, 3}) OrbeHWCBService.nativeCBSetStyleParam(index, 0);  // these would bend the ways
    OrbeHWCBService.nativeCBSetStyleParam(4, drawing.pen);
    return Calligrapher.outlines(drawing.ink);
  }

  private static double radius(Drawing drawing) {
    return 0.01 * drawing.pen * DENSITY;
  }

  /** Whether every stroke covers its way, doesn't go far from it, and doesn't blot out what lies beside it. */
  private static boolean isTrue(Drawing drawing, double mayBeBare) {
    final List<Path2D> outlines = beautify(drawing);
    final List<List<Point2D>> ways = ways(drawing.ink);
    if (outlines.size() != ways.size()) return false;
    final double radius = Math.max(radius(drawing), drawing.size / 50);  // corners are rounded, however thin the pen is
    final double reach = radius * (drawing.style == CURSIVE ? 14 : 4.5);  // 大 ends in a flick there
    final double near = Math.max(0.7 * radius, drawing.size / 40);
    for (int i = 0; i < ways.size(); ++i) {
      final List<Point2D> way = ways.get(i);
      final Path2D outline = outlines.get(i);
      final long bare = way.stream().filter(point -> isBare(point, near, outline)).count();
      if (bare > mayBeBare * way.size() || farthest(outline, way) > reach) return false;
      final long blotted =
          ways.stream()
              .flatMap(List::stream)
              .filter(point -> outline.contains(point) && distance(point, way) > 2.5 * radius)
              .count();
      if (STEP * blotted > 2 * radius) return false;
    }
    return true;
  }

  /** Whether the last stroke, a tap, is no slash: it has to fill a square within the pen's circle. */
  private static boolean hasDot(Drawing drawing) {
    final List<Path2D> outlines = beautify(drawing);
    final Point2D tap = ways(drawing.ink).get(1).get(0);
    final double half = 0.4 * radius(drawing);
    return outlines.get(1).contains(tap.getX() - half, tap.getY() - half, 2 * half, 2 * half);
  }

  /** The finger's ways, with a point at every step. */
  private static List<List<Point2D>> ways(int[] ink) {
    final List<List<Point2D>> ways = new ArrayList<>();
    for (int i = 0; i < ink.length; i += 2) {
      if (ink[i] == Writer.END) continue;
      final Point2D next = new Point2D.Double(ink[i], ink[i + 1]);
      if (i == 0 || ink[i - 2] == Writer.END) ways.add(new ArrayList<>(List.of(next)));
      final List<Point2D> way = ways.get(ways.size() - 1);
      for (Point2D last = way.get(way.size() - 1); last.distance(next) >= STEP; way.add(last)) {
        final double share = STEP / last.distance(next);
        final double x = last.getX() + share * (next.getX() - last.getX());
        last = new Point2D.Double(x, last.getY() + share * (next.getY() - last.getY()));
      }
    }
    return ways;
  }

  private static boolean isBare(Point2D point, double near, Path2D outline) {
    return !outline.intersects(point.getX() - near, point.getY() - near, 2 * near, 2 * near);
  }

  private static double farthest(Path2D outline, List<Point2D> way) {
    final double[] corner = new double[2];
    double farthest = 0;
    for (PathIterator i = outline.getPathIterator(null, 1); !i.isDone(); i.next()) {
      i.currentSegment(corner);
      farthest = Math.max(farthest, distance(new Point2D.Double(corner[0], corner[1]), way));
    }
    return farthest;
  }

  private static double distance(Point2D point, List<Point2D> way) {
    return way.stream().mapToDouble(point::distance).min().getAsDouble();
  }
}
