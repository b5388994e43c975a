import static java.util.stream.Collectors.joining;

import com.varnok.inputmethod.service.handwriting.OrbeHWService;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.ArrayList;
import java.util.Arrays;
import java.util.Iterator;
import java.util.List;
import java.util.Map;
import java.util.Random;
import java.util.function.BiPredicate;
import java.util.function.Supplier;
import java.util.function.UnaryOperator;
import java.util.stream.IntStream;
import java.util.stream.Stream;

/** Lines, characters and gestures are written on the screen: are they read as they were meant? */
final class Ink {
  private static final Path DATABASES = Path.of(System.getProperty("orbe.databases"));
  private static final int ENGLISH_LINES = 420;
  private static final int CHINESE_LINES = 1500;
  private static final int WORDS = 300;
  private static final int[] SCREENS = {1, 2, 4};  // times as many points as from the slowest
  private static final int RESTING = 5;            // so many of them behind each stroke, from the slowest

  // The database has learnt six of them.
  private static final String[] FONTS = {"Readability", "Tech", "Elfin", "Nixish", "Allure", "Felix", "Osmotron"};

  // Without 一 and 十, which are a dash and a plus as well.
  private static final List<String> CHARACTERS = List.of(Writer.CHARACTERS.replaceAll("[一十]", "").split(""));
  private static final List<String> SYLLABLES = List.of("안", "하", "요", "를");

  // Gestures that edit a text, and marks that are taps: the corners of each stroke, x and y in turn.
  private static final Map<String, int[][]> SIGNS =
      Map.of(
          "\r", new int[][] {{320, 80, 320, 240, 120, 240}},
          "\t", new int[][] {{120, 240, 120, 80, 320, 80}},
          "\b", new int[][] {{320, 160, 120, 160}},
          " ", new int[][] {{120, 160, 320, 160}},
          ".", new int[][] {{300, 300}},
          ":", new int[][] {{300, 300}, {300, 340}});

  private static Table table;

  private interface Pen {
    List<int[]> write(List<String> lines) throws Exception;
  }

  private interface Hand {
    List<int[]> write(String text, int left, int top, int size, int step) throws Exception;
  }

  public static void main(String[] arguments) throws Exception {
    table = new Table(arguments);
    final List<String> words = Files.readAllLines(DATABASES.resolve("english_words.txt")).subList(0, 2000);
    final List<String> english = linesOf(2, words, " ", ENGLISH_LINES);
    final List<String> colons =
        words.stream().filter(word -> word.matches("[a-z]{2,3}")).map(word -> word + ":").toList();
    final List<String> chinese = linesOf(6, List.of((Writer.CHARACTERS + "3").split("")), "", CHINESE_LINES);

    EnglishPen.takeDatabase(DATABASES.resolve("written_english.dat"));
    final Pen apart = lines -> inEnglish("apart", 40, lines);
    rows("en", "English", english, apart);
    final Pen small = lines -> inEnglish("apart", 14, lines);
    row("en", "English, 240 points a second, small", english, small, ink -> sent(4, ink));
    final Pen late = lines -> inEnglish("late", 40, lines);
    row("en", "English, dots and bars behind each word", english, late, ink -> ink);
    row("en", "English, leaning", english, apart, ink -> Writer.slanted(ink, 20));
    row("en", "English, it: leaning", colons, apart, ink -> Writer.slanted(ink, 25));

    Writer.makeDatabaseOfSentences();
    Writer.teachLines();
    rows("zh_CN", "Chinese", chinese, Ink::inChinese);

    HangulPen.makeDatabase();
    words();
    signs();
  }

  private static void words() throws Exception {
    row("zh_CN", "Chinese, two characters alone", linesOf(2, CHARACTERS, "", WORDS), Ink::inChinese, ink -> ink);
    final List<String> korean = linesOf(2, linesOf(2, SYLLABLES, "", WORDS), " ", WORDS);
    row("ko", "Korean, two words, one below the other", korean, lines -> by(HangulPen::write, 110, lines), ink -> ink);
    final List<String> ending = linesOf(1, List.of("를"), "", WORDS);
    row("ko", "Korean, an ending alone", ending, lines -> by(HangulPen::write, 200, lines), ink -> ink);
  }

  private static void signs() throws Exception {
    final UnaryOperator<int[]> quick = ink -> Writer.resting(sent(4, ink), 4 * RESTING);
    final String how = " characters one by one, 240 points a second, small, the finger rests";
    rowOfSigns("zh_CN", "Chinese" + how, CHARACTERS, signs -> by(Writer::write, 60, signs), quick);
    rowOfSigns("ko", "Korean" + how, SYLLABLES, signs -> by(HangulPen::write, 60, signs), quick);

    final List<String> keys = List.of("\r", "\t", "\b", " ");
    final Pen rest = signs -> landing(RESTING, 1, signs);
    final Pen hook = signs -> landing(1, 8, signs);
    rowOfSigns("ko", "gestures, 120 points a second, the finger rests where it lands", keys, rest, ink -> sent(2, ink));
    rowOfSigns("ko", "gestures, 120 points a second, a hook where the finger lands", keys, hook, ink -> sent(2, ink));
    rowOfSigns("ko", "a full stop or a colon, the finger rests", List.of(".", ":"), rest, ink -> ink);
  }

  private static List<String> linesOf(int count, List<String> parts, String between, int lines) {
    final Random random = new Random(1);
    final Supplier<String> any = () -> parts.get(random.nextInt(parts.size()));
    return Stream.generate(() -> Stream.generate(any).limit(count).collect(joining(between))).limit(lines).toList();
  }

  /** From slow screens and quick ones. */
  private static void rows(String language, String what, List<String> lines, Pen pen) throws Exception {
    for (int times : SCREENS) {
      final String screen = what + ", " + 60 * times + " points a second";
      final int resting = RESTING * times;
      row(language, screen, lines, pen, ink -> sent(times, ink));
      row(language, screen + ", the finger rests", lines, pen, ink -> Writer.resting(sent(times, ink), resting));
    }
  }

  private static int[] sent(int times, int[] ink) {
    return times == 1 ? ink : Writer.onQuickScreen(ink, times);
  }

  private static void row(String language, String what, List<String> lines, Pen pen, UnaryOperator<int[]> screen)
      throws Exception {
    row(language, what, lines, pen, (ink, line) -> Writer.readPage(screen.apply(ink)).equals(line));
  }

  /** Each is read alone. */
  private static void rowOfSigns(
      String language, String what, List<String> signs, Pen pen, UnaryOperator<int[]> screen) throws Exception {
    final List<String> any = linesOf(1, signs, "", WORDS);
    row(language, what, any, pen, (ink, sign) -> Writer.read(screen.apply(ink)).startsWith(sign));
  }

  private static void row(
      String language, String what, List<String> lines, Pen pen, BiPredicate<int[], String> isRead) throws Exception {
    table.work(
        () -> {
          OrbeHWService.nativeHWLoadDB(language, 0);
          OrbeHWService.nativeHWSetRange(language.equals("en") ? '\u000F' : '\uffff', "");
          OrbeHWService.nativeHWSetRect(1000, 1000, 100);
          final Iterator<int[]> inks = pen.write(lines).iterator();
          table.add(what, lines, line -> isRead.test(inks.next(), line));
        });
  }

  private static List<int[]> inEnglish(String hand, int size, List<String> lines) throws Exception {
    final List<int[]> inks = new ArrayList<>();
    for (int i = 0; i < FONTS.length; ++i) {
      final EnglishPen pen = new EnglishPen(DATABASES.resolve("fonts/EMS" + FONTS[i] + ".svg"));
      final int end = (i + 1) * lines.size() / FONTS.length;
      inks.addAll(pen.writeApart(hand, size, lines.subList(inks.size(), end)));
    }
    return inks;
  }

  private static List<int[]> inChinese(List<String> lines) throws Exception {
    return by(Writer::write, 110, lines);
  }

  /** Words are written one below the other. */
  private static List<int[]> by(Hand hand, int size, List<String> lines) throws Exception {
    final Random random = new Random(2);
    final List<int[]> inks = new ArrayList<>();
    for (String line : lines) {
      final List<int[]> strokes = new ArrayList<>();
      int top = 20;
      for (String word : line.split(" ")) {
        strokes.addAll(hand.write(word, 20, top, size, size + 20));
        top += 3 * size / 2;
      }
      inks.add(Writer.draw(Writer.hurried(strokes, size / 13, random).toArray(new int[0][])));
    }
    return inks;
  }

  /** Each stroke by a finger that lands a little beside it, and is at so many places there before it sets off. */
  private static List<int[]> landing(int places, int off, List<String> signs) {
    final Random random = new Random(2);
    final List<int[]> inks = new ArrayList<>();
    for (String sign : signs) {
      final int size = 80 + random.nextInt(80);
      final List<int[]> strokes = new ArrayList<>();
      for (int[] shape : SIGNS.get(sign)) {
        final int[] stroke = Arrays.stream(shape).map(at -> at * size / 100).toArray();
        final IntStream.Builder corners = IntStream.builder();
        for (int i = 0; i < places; ++i) {
          final double towards = 2 * Math.PI * random.nextDouble();
          corners.add(stroke[0] + (int) Math.round(off * Math.cos(towards)));
          corners.add(stroke[1] + (int) Math.round(off * Math.sin(towards)));
        }
        for (int at : stroke) corners.add(at);
        strokes.add(corners.build().toArray());
      }
      inks.add(Writer.draw(strokes.toArray(new int[0][])));
    }
    return inks;
  }
}
