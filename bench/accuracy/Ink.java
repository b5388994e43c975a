import com.varnok.inputmethod.service.handwriting.OrbeHWService;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.ArrayList;
import java.util.Iterator;
import java.util.List;
import java.util.Random;
import java.util.function.UnaryOperator;
import java.util.stream.Stream;

/** Lines are written on screens of all kinds: are they read right? */
final class Ink {
  private static final Path DATABASES = Path.of(System.getProperty("orbe.databases"));
  private static final int CASES = 350;
  // Six of them taught the database.
  private static final String[] FONTS = {"Readability", "Tech", "Elfin", "Nixish", "Allure", "Felix", "Osmotron"};

  public static void main(String[] arguments) throws Exception {
    final Table table = new Table(arguments);
    final List<String> words = Files.readAllLines(DATABASES.resolve("english_words.txt")).subList(0, 2000);
    final List<String> lines = linesOf(words);
    EnglishPen.takeDatabase(DATABASES.resolve("written_english.dat"));
    open("en", '\u000F');
    row(table, "English, slow screen", lines, "apart", ink -> ink);
    row(table, "English, quick screen", lines, "apart", ink -> Writer.onQuickScreen(ink, 4));
    row(table, "English, slow screen, the finger rests behind each stroke", lines, "apart", ink -> Writer.resting(ink, 5));
    row(
        table,
        "English, quick screen, the finger rests behind each stroke",
        lines,
        "apart",
        ink -> Writer.resting(Writer.onQuickScreen(ink, 2), 10));
    row(table, "English, dots and bars behind each word", lines, "late", ink -> ink);
    row(table, "English, leaning", lines, "apart", ink -> Writer.slanted(ink, 20));
    final List<String> colons =
        words.stream().filter(word -> word.matches("[a-z]{2,3}")).limit(CASES).map(word -> word + ":").toList();
    row(table, "English, a colon behind a leaning word", colons, "apart", ink -> Writer.slanted(ink, 25));
  }

  private static void open(String language, char range) {
    OrbeHWService.nativeHWLoadDB(language, 0);
    OrbeHWService.nativeHWSetRange(range, "");
    OrbeHWService.nativeHWSetRect(1000, 1000, 100);
  }

  private static void row(Table table, String what, List<String> lines, String hand, UnaryOperator<int[]> screen) throws Exception {
    table.work(
        () -> {
          final List<int[]> inks = new ArrayList<>();
          final int each = lines.size() / FONTS.length;
          for (int i = 0; i < FONTS.length; ++i) {
            final EnglishPen pen = new EnglishPen(DATABASES.resolve("fonts/EMS" + FONTS[i] + ".svg"));
            inks.addAll(pen.writeApart(hand, 40, lines.subList(i * each, (i + 1) * each)));
          }
          final Iterator<int[]> ink = inks.iterator();
          table.print(what, lines.subList(0, each * FONTS.length), line -> EnglishPen.read(screen.apply(ink.next())).equals(line));
          if (ink.hasNext()) throw new IllegalStateException("ink of more lines");
        });
  }

  private static List<String> linesOf(List<String> words) {
    final Random random = new Random(1);
    return Stream.generate(() -> words.get(random.nextInt(words.size())) + " " + words.get(random.nextInt(words.size()))).limit(CASES).toList();
  }
}
