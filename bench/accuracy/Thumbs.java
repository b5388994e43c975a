import com.varnok.inputmethod.service.pym.OrbeDecoderService;
import java.util.Random;
import java.util.stream.Stream;

/** Quick thumbs on a phone's keyboard. For a text they always come down in the same places. */
final class Thumbs {
  private static final int WIDTH = 108;  // of a letter's key
  private static final int HEIGHT = 165;
  private static final int KEYS = 10;  // so many fill a row
  private static final double SPREAD = 0.2;  // of the taps around the middles of their keys, in keys
  private static final double BESIDE = 0.7;  // from the middle of the key that one tap should have hit

  private final Runnable shift;
  private final String[][] rows;
  private final double width;  // of a key, in those of a letter
  private double low;

  /** Describes the keyboard, as the application does. Rows with spaces have keys of several letters. */
  Thumbs(Runnable shift, String... rows) {
    this.shift = shift;
    this.rows = Stream.of(rows).map(row -> row.split(row.contains(" ") ? " " : "")).toArray(String[][]::new);
    width = (double) KEYS / this.rows[0].length;
    OrbeDecoderService.nativeImPYMResetKDBInfo();
    for (int row = 0; row < rows.length; ++row) {
      for (int i = 0; i < this.rows[row].length; ++i) {
        final String letters = this.rows[row][i];
        final int left = (int) (WIDTH * left(row, i));
        final int top = row * HEIGHT;
        final int right = (int) (WIDTH * left(row, i + 1)) - 1;
        final int type = Character.isLetter(letters.charAt(0)) ? 1 : 2;
        OrbeDecoderService.nativeAddKDBKey(left, top, right, top + HEIGHT - 1, letters, type);
      }
    }
    final int status = OrbeDecoderService.nativeITraceKDBInit();
    if (status != 0) throw new IllegalStateException("the keyboard is refused: " + status);
  }

  /** From now on they land below the middles of the keys, by so much of a key. */
  void landLow(double by) {
    low = by;
  }

  void type(String letters) {
    type(letters, letters.length());
  }

  /** Only the first letters, where they come down as part of all. */
  void type(String letters, int count) {
    type(letters, count, -1);
  }

  /** One of the taps ends up beside its key. */
  void slip(String letters) {
    type(letters, letters.length(), Slip.place(letters));
  }

  private void type(String letters, int count, int beside) {
    final Random random = new Random(letters.hashCode());
    for (int i = 0; i < count; ++i) {
      final char letter = keyOf(letters.charAt(i));
      if (letter != letters.charAt(i)) shift.run();
      int row = 0;
      int key = 0;
      while (!rows[row][key].contains(String.valueOf(letter))) {
        if (++key == rows[row].length) {
          key = 0;
          ++row;
        }
      }
      final double off = i != beside ? 0 : random.nextBoolean() ? BESIDE : -BESIDE;
      final double x = left(row, key) + 0.5 * width + off + SPREAD * random.nextGaussian();
      final double y = row + 0.5 + low + SPREAD * random.nextGaussian();
      OrbeDecoderService.nativeProcessTap((int) (x * WIDTH), (int) (y * HEIGHT));
    }
  }

  /** In keys of a letter. */
  private double left(int row, int key) {
    return (KEYS - rows[row].length * width) / 2 + key * width;
  }

  /** Some letters need shift. */
  static char keyOf(char letter) {
    final int shifted = "ㄲㄸㅃㅆㅉㅒㅖ".indexOf(letter);
    return shifted < 0 ? Character.toLowerCase(letter) : "ㄱㄷㅂㅅㅈㅐㅔ".charAt(shifted);
  }
}
