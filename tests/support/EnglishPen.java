import java.io.IOException;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.ArrayList;
import java.util.Arrays;
import java.util.List;

/** Somebody who writes English on the screen, with the letters of a font. */
final class EnglishPen {
  private static final Path SOURCE = Path.of(System.getProperty("orbe.source"));
  private static final String DATABASE = "/system/chn_sipdb/hwrdb/Handwriting_ENubUN_curve_sml_db.dat";

  /** The school writing that comes with the checkout. */
  static final Path SCHOOL = SOURCE.resolve("tests/support/school.svg");

  private final Path font;

  EnglishPen(Path font) {
    this.font = font;
  }

  /** Trains a small database of that writing and some frequent words, on the phone's place for the European one. */
  static void makeDatabase() throws IOException, InterruptedException {
    Databases.run("train_european", SCHOOL, SOURCE.resolve("tools/english_words.txt"), place(), 300, 600);
  }

  static void takeDatabase(Path from) throws IOException {
    Files.copy(from, place());
  }

  private static Path place() throws IOException {
    final Path file = Host.device(DATABASE);
    Files.createDirectories(file.getParent());
    return file;
  }

  /** Ink of lines one below the other. The hand is apart, late or joined: see tools/write_text.cpp. */
  int[] write(String hand, int size, String... lines) throws IOException, InterruptedException {
    final Object[] arguments = new Object[3 + lines.length];
    arguments[0] = font;
    arguments[1] = hand;
    arguments[2] = size;
    System.arraycopy(lines, 0, arguments, 3, lines.length);
    final String ink = Databases.run("write_text", arguments) + Writer.END + " " + Writer.END;
    return Arrays.stream(ink.trim().split("\\s+")).mapToInt(Integer::parseInt).toArray();
  }

  /** The same with ink of its own for each line. */
  List<int[]> writeApart(String hand, int size, List<String> lines) throws IOException, InterruptedException {
    final int distance = 4 * size;  // see tools/write_text.cpp
    final int[] page = write(hand, size, lines.toArray(new String[0]));
    final List<int[]> inks = new ArrayList<>();
    for (int start = 0, end = 0; end + 2 < page.length; start = end) {
      final int top = page[start + 1] / distance * distance;
      while (end + 2 < page.length && page[end + 1] / distance * distance == top) {
        while (page[end] != Writer.END) end += 2;
        end += 2;
      }
      final int[] ink = Arrays.copyOfRange(page, start, end + 2);
      for (int k = 0; k + 2 < ink.length; k += 2) if (ink[k] != Writer.END) ink[k + 1] -= top;
      ink[ink.length - 2] = ink[ink.length - 1] = Writer.END;
      inks.add(ink);
    }
    return inks;
  }
}
