import com.varnok.inputmethod.service.handwriting.OrbeHWService;
import java.io.IOException;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.ArrayList;
import java.util.Arrays;
import java.util.List;
import java.util.Random;
import java.util.stream.IntStream;

/** Somebody who writes on the screen: has a small handwriting database made, draws, and reads what comes back. */
final class Writer {
  /** What the small database knows. */
  static final String CHARACTERS = "一二三十人大口日中王木上下山小";

  static final int END = 0xFFFF;

  private static final Path STROKES = Path.of(System.getProperty("orbe.source"), "tests", "support", "strokes");

  /** Trains the database on the phone's place for the simplified Chinese one. */
  static void makeDatabase() throws IOException, InterruptedException {
    train("train_characters", CHARACTERS);
  }

  /** The same with a digit and a full stop, and with the small list of words to choose the texts of lines by. */
  static void makeDatabaseOfSentences() throws IOException, InterruptedException {
    train("train_characters", CHARACTERS + "3。");
    final Path words = Path.of(System.getProperty("orbe.source"), "tools", "chinese_words.txt");
    Databases.run("make_line_dictionary", words, folder().resolve("Handwriting_ZHsbUNps_dict.dict"));
  }

  /** Lets that database also learn where characters begin and end in a line. */
  static void teachLines() throws IOException, InterruptedException {
    train("train_cuts", "80");
  }

  private static void train(String tool, String argument) throws IOException, InterruptedException {
    Databases.run(tool, STROKES, folder().resolve("Handwriting_ZHsbUNps_db.dat"), argument);
  }

  private static Path folder() throws IOException {
    return Files.createDirectories(Host.device("/system/chn_sipdb/hwrdb"));
  }

  /** The strokes of a text of known characters, from left to right with `step` from one to the next. */
  static List<int[]> write(String text, int left, int top, int size, int step) throws IOException {
    final List<int[]> strokes = new ArrayList<>();
    for (int i = 0; i < text.length(); ++i) {
      final String file = Files.readString(STROKES.resolve(text.charAt(i) + ".json"));
      // "medians":[[[x,y],...],...] with y growing upwards
      for (String stroke : file.substring(file.indexOf("medians")).split("\\]\\],")) {
        final int[] corners =
            Arrays.stream(stroke.replaceAll("[^-0-9]+", " ").trim().split(" ")).mapToInt(Integer::parseInt).toArray();
        for (int k = 0; k < corners.length; k += 2) {
          corners[k] = left + i * step + corners[k] * size / 1024;
          corners[k + 1] = top + (900 - corners[k + 1]) * size / 1024;
        }
        strokes.add(corners);
      }
    }
    return strokes;
  }

  /** The same strokes by a quick hand, which misses their corners by so many units at most. */
  static List<int[]> hurried(List<int[]> strokes, int most, Random random) {
    final List<int[]> hurried = new ArrayList<>();
    for (int[] corners : strokes) {
      hurried.add(Arrays.stream(corners).map(at -> Math.max(0, at + random.nextInt(2 * most + 1) - most)).toArray());
    }
    return hurried;
  }

  /** Each stroke is its corners, x and y in turn; a pen leaves a point every few units. */
  static int[] draw(int[]... strokes) {
    final List<Integer> ink = new ArrayList<>();
    for (int[] corners : strokes) {
      add(ink, corners[0], corners[1]);
      for (int i = 2; i < corners.length; i += 2) {
        final int x = corners[i - 2];
        final int y = corners[i - 1];
        final int steps = (int) Math.ceil(Math.hypot(corners[i] - x, corners[i + 1] - y) / 8);
        for (int k = 1; k <= steps; ++k) {
          add(ink, x + (corners[i] - x) * k / steps, y + (corners[i + 1] - y) * k / steps);
        }
      }
      add(ink, END, 0);
    }
    add(ink, END, END);
    return ink.stream().mapToInt(Integer::intValue).toArray();
  }

  private static void add(List<Integer> ink, int x, int y) {
    ink.add(x);
    ink.add(y);
  }

  /** The same ink from a screen that sends so many times as many points, each up to a unit beside the way. */
  static int[] onQuickScreen(int[] ink, int times) {
    final Random random = new Random(1);
    final List<Integer> points = new ArrayList<>();
    for (int i = 0; i < ink.length; i += 2) {
      final boolean isMark = ink[i] == END;
      final boolean goesOn = i > 0 && ink[i - 2] != END && !isMark;
      for (int k = goesOn ? 1 : times; k <= times; ++k) {
        for (int axis = i; axis < i + 2; ++axis) {
          final int from = goesOn ? ink[axis - 2] : ink[axis];
          points.add(from + (ink[axis] - from) * k / times + (isMark ? 0 : random.nextInt(3) - 1));
        }
      }
    }
    return points.stream().mapToInt(Integer::intValue).toArray();
  }

  /** The same ink by a finger that rests at the end of each stroke. */
  static int[] resting(int[] ink, int points) {
    final Random random = new Random(1);
    final IntStream.Builder rested = IntStream.builder();
    for (int i = 0; i < ink.length; i += 2) {
      if (i > 0 && ink[i] == END && ink[i - 2] != END) {
        for (int k = 0; k < points; ++k) {
          rested.add(ink[i - 2] + random.nextInt(3) - 1).add(ink[i - 1] + random.nextInt(3) - 1);
        }
      }
      rested.add(ink[i]).add(ink[i + 1]);
    }
    return rested.build().toArray();
  }

  /** The same ink, leaning to the right. */
  static int[] slanted(int[] ink, int degrees) {
    final double slope = Math.tan(Math.toRadians(degrees));
    final int[] slanted = ink.clone();
    int bottom = 0;
    for (int i = 0; i < ink.length; i += 2) if (ink[i] != END) bottom = Math.max(bottom, ink[i + 1]);
    for (int i = 0; i < ink.length; i += 2) if (ink[i] != END) slanted[i] += (int) (slope * (bottom - ink[i + 1]));
    return slanted;
  }

  /** The candidates for one character, best first, or the status of a refusal. */
  static String read(int[] ink) {
    final char[] result = new char[25 * 10 + 1];
    final int status = OrbeHWService.nativeHWRecogChar(ink, ink.length / 2, result, 10, null, 0);
    return status == 0 ? candidates(result) : "status " + status;
  }

  /** The best text for a page of lines, or the status of a refusal. */
  static String readPage(List<int[]> strokes) {
    return readPage(draw(strokes.toArray(new int[0][])));
  }

  static String readPage(int[] ink) {
    final char[] result = new char[73 * 10 + 1];
    final int status = OrbeHWService.nativeHWRecogText(ink, ink.length / 2, 1, 10, result, null, 0);
    return status == 0 ? new String(result).split("[\uffff\0]", 2)[0] : "status " + status;
  }

  /** The same for a text. */
  static String readText(int[] ink) {
    final char[] result = new char[73 * 10 + 1];
    final int status = OrbeHWService.nativeHWRecogText(ink, ink.length / 2, 0, 10, result, null, 0);
    return status == 0 ? candidates(result) : "status " + status;
  }

  private static String candidates(char[] result) {
    final StringBuilder text = new StringBuilder();
    for (int i = 0; result[i] != 0; ++i) if (result[i] != END) text.append(result[i]);
    return text.toString();
  }
}
