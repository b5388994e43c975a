import com.varnok.inputmethod.service.pym.OrbeDecoderService;
import java.util.Random;

/** Quick thumbs on a phone's keyboard. For a text they always come down in the same places. */
final class Thumbs {
  private static final int WIDTH = 108;
  private static final int HEIGHT = 165;
  private static final double SPREAD = 0.2;  // of the taps around the middles of their keys, in keys
  private static final double BESIDE = 0.7;  // from the middle of the key that one tap should have hit

  private final Runnable shift;
  private final String[] rows;
  private double low;

  /** Describes the keyboard, as the application does. */
  Thumbs(Runnable shift, String... rows) {
    this.shift = shift;
    this.rows = rows;
    OrbeDecoderService.nativeImPYMResetKDBInfo();
    for (int row = 0; row < rows.length; ++row) {
      for (int i = 0; i < rows[row].length(); ++i) {
        final char letter = rows[row].charAt(i);
        final int left = left(row) + i * WIDTH;
        final int top = row * HEIGHT;
        OrbeDecoderService.nativeAddKDBKeyChar(
            left, top, left + WIDTH - 1, top + HEIGHT - 1, letter, Character.isLetter(letter) ? 1 : 2);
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
    type(letters, -1);
  }

  /** One of the taps ends up beside its key. */
  void slip(String letters) {
    type(letters, Slip.place(letters));
  }

  private void type(String letters, int beside) {
    final Random random = new Random(letters.hashCode());
    for (int i = 0; i < letters.length(); ++i) {
      final char key = keyOf(letters.charAt(i));
      if (key != letters.charAt(i)) shift.run();
      int row = 0;
      while (rows[row].indexOf(key) < 0) ++row;
      final double off = i != beside ? 0 : random.nextBoolean() ? BESIDE : -BESIDE;
      final double x = rows[row].indexOf(key) + 0.5 + off + SPREAD * random.nextGaussian();
      final double y = row + 0.5 + low + SPREAD * random.nextGaussian();
      OrbeDecoderService.nativeProcessTap(left(row) + (int) (x * WIDTH), (int) (y * HEIGHT));
    }
  }

  private int left(int row) {
    return (10 - rows[row].length()) * WIDTH / 2;
  }

  /** Some letters need shift. */
  static char keyOf(char letter) {
    final int shifted = "ㄲㄸㅃㅆㅉㅒㅖ".indexOf(letter);
    return shifted < 0 ? Character.toLowerCase(letter) : "ㄱㄷㅂㅅㅈㅐㅔ".charAt(shifted);
  }
}
