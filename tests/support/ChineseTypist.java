import android.content.res.AssetManager;
import com.varnok.inputmethod.service.pym.OrbeDecoderService;
import java.util.ArrayList;
import java.util.List;

/** Somebody who types Chinese, through the natives alone. */
final class ChineseTypist {
  static final int MAINLAND = 225;
  static final int TAIWAN = 224;
  static final int BOPOMOFO = 0;
  static final int PINYIN = 1;
  static final int STROKES = 2;
  static final int DOUBLE_PINYIN = 3;
  static final int CANGJIE = 4;
  static final int QUICK_CANGJIE = 5;
  static final int TRACE = 6;

  /** Starts the service with the mainland's database in this file, for pinyin on a full keyboard. */
  static void start(String databaseFile) {
    OrbeDecoderService.nativeImPYMInit(new AssetManager("assets"), '\0', '\0');
    OrbeDecoderService.nativeImPYMSetDBName(0, MAINLAND, databaseFile);
    OrbeDecoderService.nativeImPYMCHNLoadLDBNum(MAINLAND, false);
    OrbeDecoderService.nativeImPYMCHNSetInputMode(PINYIN, false);
  }

  /** Returns the status of the last key. */
  static int type(String keys) {
    int status = 0;
    for (char key : keys.toCharArray()) status = OrbeDecoderService.nativeImPYMCHNAddOneChar(key);
    return status;
  }

  /** The best `count` of the list as it stands. */
  static List<String> candidates(int count) {
    final List<String> best = new ArrayList<>();
    for (int i = 0; i < count; ++i) {
      final String phrase = OrbeDecoderService.nativeImPYMCHNGetPhrase(i);
      if (phrase.isEmpty()) break;
      best.add(phrase);
    }
    return best;
  }

  static List<String> candidates() {
    return candidates(500);
  }

  /** Takes a phrase of the list. Returns the status, -1 when it isn't there. */
  static int choose(String phrase) {
    final int index = candidates().indexOf(phrase);
    return index < 0 ? -1 : OrbeDecoderService.nativeImPYMCHNChoosePhrase(index);
  }

  /** The best candidates for a new input. */
  static List<String> candidatesFor(String keys) {
    OrbeDecoderService.nativeImPYMCHNReset();
    type(keys);
    return candidates(10);
  }
}
