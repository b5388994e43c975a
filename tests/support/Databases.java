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

  /** The same for Chinese: 225 for the mainland, 224 for Taiwan, 226 for Hong Kong. */
  static void makeChinese(Path out, int number) throws IOException, InterruptedException {
    final Path list = Path.of(System.getProperty("orbe.source"), "tools/chinese_words.txt");
    make("make_chinese_database", list, out, "100000", String.valueOf(number));
  }

  /** The same for Korean: 274 for the full keyboard, 1810 for the phone's keypad. */
  static void makeKorean(Path out, int number) throws IOException, InterruptedException {
    final Path list = Path.of(System.getProperty("orbe.source"), "tools/korean_words.txt");
    make("make_language_database", list, out, "100000", String.valueOf(number));
  }

  private static void make(String tool, Path list, Path out, String... more) throws IOException, InterruptedException {
    if (out.getParent() != null) Files.createDirectories(out.getParent());
    final List<Object> arguments = new ArrayList<>(List.of(list, out));
    arguments.addAll(List.of(more));
    run(tool, arguments.toArray());
  }

  /** Runs a program of tools/ and returns what it prints. */
  static String run(String tool, Object... arguments) throws IOException, InterruptedException {
    final List<String> command = new ArrayList<>(List.of(System.getProperty("orbe.tools") + "/" + tool));
    for (Object argument : arguments) command.add(argument.toString());
    final Process maker = new ProcessBuilder(command).redirectErrorStream(true).start();
    final String answer = new String(maker.getInputStream().readAllBytes());
    if (maker.waitFor() != 0) throw new IOException(tool + " failed: " + answer);
    return answer;
  }
}
