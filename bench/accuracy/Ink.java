import static java.util.stream.Collectors.joining;

import com.varnok.inputmethod.service.handwriting.OrbeHWService;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.ArrayList;
import java.util.Iterator;
import java.util.List;
import java.util.Random;
import java.util.function.Supplier;
import java.util.function.UnaryOperator;
import java.util.stream.Stream;

/** Lines are written on the screen: are they read as they were meant? */
final class Ink {
  private static final Path DATABASES = Path.of(System.getProperty("orbe.databases"));
  private static final int ENGLISH_LINES = 420;
  private static final int CHINESE_LINES = 1500;
  private static final int[] SCREENS = {1, 2, 4};  // times as many points as from the slowest
  private static final int RESTING = 5;            // so many of them behind each stroke, from the slowest

  // The database has learnt six of them.
  private static final String[] FONTS = {"Readability", "Tech", "Elfin", "Nixish", "Allure", "Felix", "Osmotron"};

  private static Table table;

  private interface Pen {
    List<int[]> write(List<String> lines) throws Exception;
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
    table.work(
        () -> {
          OrbeHWService.nativeHWLoadDB(language, 0);
          OrbeHWService.nativeHWSetRange(language.equals("en") ? '\u000F' : '\uffff', "");
          OrbeHWService.nativeHWSetRect(1000, 1000, 100);
          final Iterator<int[]> inks = pen.write(lines).iterator();
          table.add(what, lines, line -> EnglishPen.read(screen.apply(inks.next())).equals(line));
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
    final Random random = new Random(2);
    final List<int[]> inks = new ArrayList<>();
    for (String line : lines) {
      final List<int[]> strokes = Writer.hurried(Writer.write(line, 20, 20, 110, 130), 8, random);
      inks.add(Writer.draw(strokes.toArray(new int[0][])));
    }
    return inks;
  }
}
