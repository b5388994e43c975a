import java.io.IOException;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.ArrayList;
import java.util.Arrays;
import java.util.List;
import java.util.Map;

/** Somebody who writes Korean on the screen, a greeting above all, and has a small database made for it. */
final class HangulPen {
  static final String GREETING = "안녕하세요";

  /** What the small database knows: the greeting, 를, and syllables that look like them. */
  static final String SYLLABLES = GREETING + "알양넝영허새제오유아한너를른늘";

  // The strokes of a letter, x and y in turn, in hundredths of its box.
  private static final Map<Character, int[][]> LETTERS =
      Map.of(
          'ㄴ', new int[][] {{3, 0, 0, 97, 100, 100}},
          'ㄹ', new int[][] {{0, 0, 100, 0, 98, 50}, {0, 52, 97, 50}, {2, 52, 0, 100, 100, 97}},
          'ㅅ', new int[][] {{52, 0, 30, 60, 0, 100}, {45, 35, 100, 97}},
          'ㅇ', new int[][] {{48, 0, 18, 12, 0, 45, 15, 85, 50, 100, 85, 85, 100, 50, 80, 12, 50, 2}},
          'ㅎ', new int[][] {
            {48, 0, 53, 13}, {0, 30, 100, 27}, {50, 41, 25, 50, 22, 75, 50, 100, 78, 80, 75, 52, 50, 42}},
          'ㅏ', new int[][] {{28, 0, 31, 100}, {30, 44, 100, 46}},
          'ㅔ', new int[][] {{0, 46, 50, 44}, {49, 5, 50, 95}, {93, 0, 95, 100}},
          'ㅕ', new int[][] {{0, 36, 70, 34}, {0, 61, 70, 60}, {71, 0, 70, 100}},
          'ㅛ', new int[][] {{35, 0, 36, 96}, {64, 0, 63, 97}, {0, 98, 100, 100}},
          'ㅡ', new int[][] {{0, 50, 100, 48}});

  /** Trains the database on the phone's place for the Korean one. */
  static void makeDatabase() throws IOException, InterruptedException {
    final Path file = Host.device("/system/chn_sipdb/hwrdb/Handwriting_KOusUN_db.dat");
    Files.createDirectories(file.getParent());
    Databases.run("train_korean", file, SYLLABLES);
  }

  /** The ink of a syllable, in a square of 600 units. */
  static int[] write(char syllable) {
    return Writer.draw(strokes(syllable));
  }

  /** The strokes of a text, as Writer.write has them. */
  static List<int[]> write(String text, int left, int top, int size, int step) {
    final List<int[]> strokes = new ArrayList<>();
    for (int i = 0; i < text.length(); ++i) {
      for (int[] corners : strokes(text.charAt(i))) {
        for (int k = 0; k < corners.length; k += 2) {
          corners[k] = left + i * step + corners[k] * size / 600;
          corners[k + 1] = top + corners[k + 1] * size / 600;
        }
        strokes.add(corners);
      }
    }
    return strokes;
  }

  private static int[][] strokes(char syllable) {
    switch (syllable) {
      case '안':
        return join(put('ㅇ', 70, 60, 330, 290), put('ㅏ', 390, 30, 520, 330), put('ㄴ', 150, 410, 520, 590));
      case '녕':
        return join(put('ㄴ', 60, 50, 320, 290), put('ㅕ', 370, 30, 500, 330), put('ㅇ', 160, 400, 510, 590));
      case '하':
        return join(put('ㅎ', 60, 50, 330, 510), put('ㅏ', 390, 30, 520, 560));
      case '세':
        return join(put('ㅅ', 50, 50, 320, 510), put('ㅔ', 360, 40, 570, 550));
      case '요':
        return join(put('ㅇ', 70, 50, 530, 300), put('ㅛ', 40, 370, 580, 560));
      case '를':
        return join(put('ㄹ', 100, 20, 500, 190), put('ㅡ', 20, 230, 580, 310), put('ㄹ', 120, 380, 510, 590));
      default:
        throw new IllegalArgumentException("nobody showed how to write " + syllable);
    }
  }

  private static int[][] put(char letter, int left, int top, int right, int bottom) {
    final int[][] strokes = LETTERS.get(letter);
    final int[][] placed = new int[strokes.length][];
    for (int i = 0; i < strokes.length; ++i) {
      placed[i] = strokes[i].clone();
      for (int k = 0; k < placed[i].length; k += 2) {
        placed[i][k] = left + placed[i][k] * (right - left) / 100;
        placed[i][k + 1] = top + placed[i][k + 1] * (bottom - top) / 100;
      }
    }
    return placed;
  }

  private static int[][] join(int[][]... letters) {
    return Arrays.stream(letters).flatMap(Arrays::stream).toArray(int[][]::new);
  }
}
