import static java.util.stream.Collectors.joining;

import java.io.IOException;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.ArrayList;
import java.util.List;
import java.util.Random;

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

  /** The spellings of the small list, for words that are drawn over the keyboard. */
  static void makeSpellings(Path out) throws IOException, InterruptedException {
    final Path list = Path.of(System.getProperty("orbe.source"), "tools/chinese_words.txt");
    make("make_spelling_database", list, out);
  }

  /** For the mainland, with the ways to write characters. */
  static void makeWrittenChinese(Path out) throws IOException, InterruptedException {
    makeOf(smallChineseLists(), out, "100000", "225");
  }

  /** The same with as many characters and words as a phone's database has. */
  static void makeLargeChinese(Path out) throws IOException, InterruptedException {
    final List<String> lines = smallChineseLists();
    addMadeUpCharacters(lines);
    makeOf(lines, out, "100000", "225");
  }

  /** Words of a category for the mainland's database; from 256 on. */
  static void makeCategory(Path out, int number) throws IOException, InterruptedException {
    makeOf(smallChineseLists(), out, "100000", "225", String.valueOf(number));
  }

  private static List<String> smallChineseLists() throws IOException {
    final List<String> lines = new ArrayList<>();
    for (String name : new String[] {"words", "characters"}) {
      lines.addAll(Files.readAllLines(Path.of(System.getProperty("orbe.source"), "tools/chinese_" + name + ".txt")));
    }
    return lines;
  }

  /** They are rare and written at random, but neither their codes nor their strokes are like any others. */
  private static void addMadeUpCharacters(List<String> lines) {
    final String[] syllables = {"ba", "ce", "di", "fu", "gai", "hou", "lin", "mang", "pei", "shuo", "tan", "xian", "zhu"};
    final Random random = new Random(1);
    String before = "";
    String syllableBefore = "";
    for (char c = '\u7500'; c < '\u9500'; ++c) {
      final String start = c + " ";
      if (lines.stream().anyMatch(line -> line.startsWith(start))) continue;
      final String syllable = syllables[random.nextInt(syllables.length)];
      lines.add(start + syllable + "1 2");
      lines.add("/ " + start + random.ints(4 + random.nextInt(12), 1, 6).mapToObj(String::valueOf).collect(joining()));
      lines.add("[ " + start + random.ints(2 + random.nextInt(4), 'A', 'Z').mapToObj(Character::toString).collect(joining()));
      if (!before.isEmpty()) lines.add(before + start + syllableBefore + "'" + syllable + " 2");
      before = String.valueOf(c);
      syllableBefore = syllable;
    }
  }

  private static void makeOf(List<String> lines, Path out, String... more) throws IOException, InterruptedException {
    final Path list = Files.write(Files.createTempFile("words", ".txt"), lines);
    make("make_chinese_database", list, out, more);
    Files.delete(list);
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
