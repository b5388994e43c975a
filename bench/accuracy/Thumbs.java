import com.varnok.inputmethod.service.pym.OrbeDecoderService;
import java.util.HashMap;
import java.util.Map;
import java.util.Random;

/** Quick thumbs on a phone's keyboard. For a text they always come down in the same places. */
final class Thumbs {
  private static final int WIDTH = 108;  // of a letter's key: ten fill a row
  private static final int HEIGHT = 165;
  private static final double SPREAD = 0.2;  // of the taps around the middles of their keys, in a letter's keys
  private static final double BESIDE = 0.7;  // from the middle of the key that one tap should have hit

  private final Runnable shift;
  private final Map<Character, double[]> middles = new HashMap<>();  // of the keys that have these letters
  private double low;

  /** Describes the keyboard, as the application does. In a row with spaces each key has several letters. */
  Thumbs(Runnable shift, String... rows) {
    this.shift = shift;
    OrbeDecoderService.nativeImPYMResetKDBInfo();
    for (int row = 0; row < rows.length; ++row) {
      final boolean isKeypad = rows[row].contains(" ");
      final String[] keys = rows[row].split(isKeypad ? " " : "");
      final int width = isKeypad ? 3 * WIDTH : WIDTH;
      final int top = row * HEIGHT;
      int left = (10 * WIDTH - keys.length * width) / 2;
      for (String letters : keys) {
        final int type = Character.isLetter(letters.charAt(0)) ? 1 : 2;
        OrbeDecoderService.nativeAddKDBKey(left, top, left + width - 1, top + HEIGHT - 1, letters, type);
        for (char letter : letters.toCharArray()) {
          middles.put(letter, new double[] {left + 0.5 * width, top + 0.5 * HEIGHT});
        }
        left += width;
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

  /** Only so many letters of a word, in the same places as when it is whole. */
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
      final char key = keyOf(letters.charAt(i));
      if (key != letters.charAt(i)) shift.run();
      final double off = i != beside ? 0 : random.nextBoolean() ? BESIDE : -BESIDE;
      final double x = middles.get(key)[0] + WIDTH * (off + SPREAD * random.nextGaussian());
      final double y = middles.get(key)[1] + HEIGHT * (low + SPREAD * random.nextGaussian());
      OrbeDecoderService.nativeProcessTap((int) x, (int) y);
    }
  }

  /** Some letters need shift. */
  static char keyOf(char letter) {
    final int shifted = "ㄲㄸㅃㅆㅉㅒㅖ".indexOf(letter);
    return shifted < 0 ? Character.toLowerCase(letter) : "ㄱㄷㅂㅅㅈㅐㅔ".charAt(shifted);
  }
}
