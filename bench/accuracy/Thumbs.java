import com.varnok.inputmethod.service.pym.OrbeDecoderService;
import java.util.Random;

/** Two quick thumbs on a phone's keyboard. */
final class Thumbs {
  private static final int WIDTH = 108;
  private static final int HEIGHT = 165;
  private static final double SPREAD = 0.2;  // of their taps around the middles of the keys, in keys
  private static final double BESIDE = 0.7;  // a slip on purpose

  private final String shifted;
  private final String plain;
  private final Runnable shift;
  private final String[] rows;

  /** Describes the keyboard, as the application does. The letters of `shifted` are on the keys of `plain`. */
  Thumbs(String shifted, String plain, Runnable shift, String... rows) {
    this.shifted = shifted;
    this.plain = plain;
    this.shift = shift;
    this.rows = rows;
    OrbeDecoderService.nativeImPYMResetKDBInfo();
    for (int row = 0; row < rows.length; ++row) {
      for (int i = 0; i < rows[row].length(); ++i) {
        final int left = left(row) + i * WIDTH;
        final int top = row * HEIGHT;
        final char letter = rows[row].charAt(i);
        OrbeDecoderService.nativeAddKDBKeyChar(
            left, top, left + WIDTH - 1, top + HEIGHT - 1, letter, Character.isLetter(letter) ? 1 : 2);
      }
    }
    final int status = OrbeDecoderService.nativeITraceKDBInit();
    if (status != 0) throw new IllegalStateException("the keyboard is refused: " + status);
  }

  void type(String letters) {
    type(letters, -1);
  }

  /** With a tap beside its key. */
  void slip(String letters) {
    type(letters, Slip.place(letters));
  }

  private void type(String letters, int beside) {
    final Random random = new Random(letters.hashCode());
    for (int i = 0; i < letters.length(); ++i) {
      final int capital = shifted.indexOf(letters.charAt(i));
      if (capital >= 0) shift.run();
      final char key = capital >= 0 ? plain.charAt(capital) : letters.charAt(i);
      int row = 0;
      while (rows[row].indexOf(key) < 0) ++row;
      final double off = i != beside ? 0 : random.nextBoolean() ? BESIDE : -BESIDE;
      final double x = rows[row].indexOf(key) + 0.5 + off + SPREAD * random.nextGaussian();
      final double y = row + 0.5 + SPREAD * random.nextGaussian();
      OrbeDecoderService.nativeProcessTap(left(row) + (int) (x * WIDTH), (int) (y * HEIGHT));
    }
  }

  private int left(int row) {
    return (10 - rows[row].length()) * WIDTH / 2;
  }
}
