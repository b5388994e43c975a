import java.io.IOException;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.ArrayList;
import java.util.List;

/** Makes language databases of word lists, with the programs of tools/. */
final class Databases {
  /** Of these words, the most frequent first. */
  static void makeEnglish(Path out, String... words) throws IOException, InterruptedException {
    final Path list = Files.writeString(Files.createTempFile("words", ".txt"), String.join("\n", words));
    make("make_language_database", list, out);
    Files.delete(list);
  }

  /** Of the small list that comes with the checkout. */
  static void makeEnglish(Path out) throws IOException, InterruptedException {
    make("make_language_database", Path.of(System.getProperty("orbe.source"), "tools/english_words.txt"), out);
  }

  private static void make(String tool, Path list, Path out) throws IOException, InterruptedException {
    if (out.getParent() != null) Files.createDirectories(out.getParent());
    final List<String> command = new ArrayList<>();
    command.add(System.getProperty("orbe.tools") + "/" + tool);
    command.add(list.toString());
    command.add(out.toString());
    final Process maker = new ProcessBuilder(command).redirectErrorStream(true).start();
    final String answer = new String(maker.getInputStream().readAllBytes());
    if (maker.waitFor() != 0) throw new IOException("no database: " + answer);
  }
}
