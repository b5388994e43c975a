import android.content.res.AssetManager;
import com.varnok.inputmethod.service.pym.OrbeDecoderService;
import java.util.ArrayList;
import java.util.List;

/** Somebody who types English, through the natives alone. */
final class EnglishTypist {
  static final int ENGLISH = 265;

  /** Starts the service with the database in this file, as the application does. Returns the status of the language. */
  static int start(String databaseFile) {
    OrbeDecoderService.nativeImPYMInit(new AssetManager("assets"), '\0', '\0');
    OrbeDecoderService.nativeImPYMSetDBName(0, ENGLISH, databaseFile);
    final int status = OrbeDecoderService.nativePYMAWSetInputLanguage(false);
    OrbeDecoderService.nativePYMAWSetInputMode(6, false);
    return status;
  }

  /** Capitals with shift. Returns the status of the last key. */
  static int type(String keys) {
    int status = 0;
    for (char key : keys.toCharArray()) {
      if (Character.isUpperCase(key)) OrbeDecoderService.nativePYMAWSetShift();
      status = OrbeDecoderService.nativePYMAWSearch(Character.toLowerCase(key));
    }
    return status;
  }

  /** The list as it stands. */
  static List<String> candidates() {
    final List<String> all = new ArrayList<>();
    for (int i = 0; i < 256; ++i) {
      final String word = OrbeDecoderService.nativePYMAWGetPhrase(i);
      if (word.isEmpty()) break;
      all.add(word);
    }
    return all;
  }

  /** What a space would take. */
  static String preselected() {
    return OrbeDecoderService.nativePYMAWGetPhrase(OrbeDecoderService.nativeImPYMAWGetDefaultActiveIndex());
  }

  /** Takes a word of the list; false when it isn't there. */
  static boolean choose(String word) {
    final int index = candidates().indexOf(word);
    if (index >= 0) OrbeDecoderService.nativeImPYMAWChoosePhrase(index);
    return index >= 0;
  }

  /** The candidates for a new input. */
  static List<String> candidatesFor(String keys) {
    OrbeDecoderService.nativePYMAWClearInput();
    type(keys);
    return candidates();
  }
}
