import android.content.res.AssetManager;
import com.varnok.inputmethod.service.pym.OrbeDecoderService;
import java.util.ArrayList;
import java.util.List;

/** Somebody who types Korean, through the natives alone. */
final class KoreanTypist {
  static final int FULL_KEYBOARD = 274;
  static final int KEYPAD = 1810;

  private static final String SHIFTED = "ㄲㄸㅃㅆㅉㅒㅖ";
  private static final String PLAIN = "ㄱㄷㅂㅅㅈㅐㅔ";
  private static final String[] KEYS = {"ㄱㅋㄲ", "ㄴㄹ", "ㄷㅌㄸ", "ㅂㅍㅃ", "ㅅㅎㅆ", "ㅈㅊㅉ", "ㅇㅁ"};
  private static final long SECOND_MS = 1100;

  private static boolean keypad;
  private static char lastKey;

  /** Starts the service with these databases, as the application does. Returns the status of the language. */
  static int start(String fullKeyboard, String keypad) {
    OrbeDecoderService.nativeImPYMInit(new AssetManager("assets"), '\0', '\0');
    OrbeDecoderService.nativeImPYMSetDBName(0, FULL_KEYBOARD, fullKeyboard);
    OrbeDecoderService.nativeImPYMSetDBName(0, KEYPAD, keypad);
    final int status = OrbeDecoderService.nativePYMKORSetInputLanguage(false);
    use(false, true);
    return status;
  }

  static int use(boolean phone, boolean prediction) {
    OrbeDecoderService.nativePYMKORClearInput();
    keypad = phone;
    return OrbeDecoderService.nativePYMKORSetInputMode(prediction ? 1 : 0, phone);
  }

  /** The keys that write a text, for pressing them one by one. */
  static String keysOf(String hangul) {
    return OrbeDecoderService.nativePYMKORDecodeHangul(hangul);
  }

  /** A letter: with shift, or by pressing its key until it is there. */
  static void press(char letter) {
    if (!keypad) {
      final int shifted = SHIFTED.indexOf(letter);
      if (shifted >= 0) OrbeDecoderService.nativePYMKORSetShift();
      OrbeDecoderService.nativePYMKORSearch(shifted >= 0 ? PLAIN.charAt(shifted) : letter);
      return;
    }
    String key = String.valueOf(letter);
    for (String all : KEYS) {
      if (all.indexOf(letter) >= 0) key = all;
    }
    if (key.length() > 1 && key.charAt(0) == lastKey) waitForKey();
    lastKey = key.charAt(0);
    for (int i = 0; i <= key.indexOf(letter); ++i) OrbeDecoderService.nativePYMKORSearch(lastKey);
  }

  static void type(String hangul) {
    for (char letter : keysOf(hangul).toCharArray()) press(letter);
  }

  static void takeBack(int times) {
    for (int i = 0; i < times; ++i) OrbeDecoderService.nativePYMKORDelSearch();
  }

  /** The input as it is shown, after every key. */
  static List<String> growing(String hangul) {
    OrbeDecoderService.nativePYMKORClearInput();
    final List<String> steps = new ArrayList<>();
    for (char letter : keysOf(hangul).toCharArray()) {
      press(letter);
      steps.add(OrbeDecoderService.nativePYMKORGetPhrase(0, false));
    }
    return steps;
  }

  /** The list as it stands; without input the words that may follow. */
  static List<String> candidates() {
    final List<String> all = new ArrayList<>();
    for (int i = 0; i < 32; ++i) {
      final String word = OrbeDecoderService.nativePYMKORGetPhrase(i, true);
      if (word.isEmpty()) break;
      all.add(word);
    }
    return all;
  }

  static List<String> candidatesFor(String hangul) {
    OrbeDecoderService.nativePYMKORClearInput();
    type(hangul);
    return candidates();
  }

  /** Takes a word of the list; false when it isn't there. */
  static boolean choose(String word) {
    final int index = candidates().indexOf(word);
    if (index < 0 || OrbeDecoderService.nativeImPYMKORChoosePhrase(index) != 0) return false;
    OrbeDecoderService.nativePYMKORClearInput();
    return true;
  }

  /** The key changes its letter for a second. */
  private static void waitForKey() {
    try {
      Thread.sleep(SECOND_MS);
    } catch (InterruptedException e) {
      Thread.currentThread().interrupt();
    }
  }
}
