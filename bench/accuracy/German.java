import java.nio.file.Files;
import java.nio.file.Path;
import java.util.ArrayList;
import java.util.List;
import java.util.stream.Stream;

/** German words, typed with an English keyboard: their database has stems and endings, not every form. */
final class German {
  private static final int CASES = 1000;

  public static void main(String[] arguments) throws Exception {
    final Table table = new Table(arguments);
    final List<String> listed = new ArrayList<>();
    final List<String> lacking = new ArrayList<>();
    for (String line : Files.readAllLines(Path.of(System.getProperty("orbe.source"), "tools/german_words.txt"))) {
      final boolean isLeftOut = line.contains(" -") && line.hashCode() % 5 == 0;
      (isLeftOut ? lacking : listed).add(line);
    }
    Databases.makeEnglish(Path.of("german.ldb"), listed.toArray(new String[0]));
    EnglishTypist.start("german.ldb");
    table.row("typed rightly, but no list has it", formsOf(lacking), word -> isTyped(word, word));
    table.row("swapped letters", formsOf(listed), word -> isTyped(Slip.SWAPPED.in(word), word));
  }

  private static List<String> formsOf(List<String> lines) {
    final Stream<String[]> stems = lines.stream().filter(line -> line.contains(" -")).map(line -> line.split(" -"));
    return Table.some(CASES, stems.flatMap(stem -> Stream.of(stem).skip(1).map(ending -> stem[0] + ending)));
  }

  private static boolean isTyped(String keys, String word) {
    EnglishTypist.candidatesFor(keys);
    return EnglishTypist.preselected().equals(word);
  }
}
