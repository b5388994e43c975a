import com.varnok.inputmethod.service.pym.OrbeDecoderService;
import java.lang.management.ManagementFactory;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.ArrayList;
import java.util.List;

/** Korean on both keyboards: letters grow into syllables, and words are completed, learned and kept. */
final class KoreanTest {
  private static final Path WORDS = Path.of("user words");

  public static void main(String[] arguments) throws Exception {
    Host.load();
    if (arguments.length == 0) {
      Files.createDirectories(Host.device("/data/data/com.varnok.inputmethod"));
      Databases.makeKorean(Path.of("full.ldb"), KoreanTypist.FULL_KEYBOARD);
      Databases.makeKorean(Path.of("keypad.ldb"), KoreanTypist.KEYPAD);
      Check.equal("start", 0, KoreanTypist.start("full.ldb", "keypad.ldb"));
      for (boolean keypad : new boolean[] {false, true}) {
        syllables(keypad);
        words(keypad);
      }
      changes();
      taps();
      strokes();
      odd();
      keep();
    } else {
      remember();
    }
    OrbeDecoderService.nativeImPYMExit();
    Check.finish();
  }

  private static void syllables(boolean keypad) {
    Check.equal("composing only", 0, KoreanTypist.use(keypad, false));
    Check.equal("letters of two keys", "ㄱㅅㄴㅈㄴㅎㄹㄱㄹㅁㄹㅂㄹㅅㄹㅌㄹㅍㄹㅎㅂㅅ", KoreanTypist.keysOf("ㄳㄵㄶㄺㄻㄼㄽㄾㄿㅀㅄ"));
    final List<String> steps =
        keypad
            ? List.of("ㅅ", "시", "사", "상", "상ㄱ", "상그", "상구", "상귀")
            : List.of("ㅅ", "사", "상", "상ㄱ", "상구", "상귀");
    Check.equal("letters grow into syllables", steps, KoreanTypist.growing("상귀"));
    Check.equal("the first is complete", 1, OrbeDecoderService.nativePYMKORGetCompleteLength());
    Check.equal("and can leave the input", 0, OrbeDecoderService.nativePYMKORDeletePreSyms(-1));
    Check.equal("which goes on", "귀", OrbeDecoderService.nativePYMKORGetPhrase(0, false));
    Check.equal("a backspace", 0, OrbeDecoderService.nativePYMKORDelSearch());
    Check.equal("takes it back", keypad ? "" : "구", OrbeDecoderService.nativePYMKORGetPhrase(0, false));
  }

  private static void words(boolean keypad) {
    KoreanTypist.use(keypad, true);
    Check.isTrue("completed", KoreanTypist.candidatesFor("한국").contains("한국어"));
    Check.equal("what is typed comes first", "한국", KoreanTypist.candidates().get(0));
    for (String word : new String[] {"한국", "나무", "이", "수", "에"}) {
      Check.equal("typed in full", word, KoreanTypist.candidatesFor(word).get(0));
      Check.equal("a word is preselected", 0, OrbeDecoderService.nativeImPYMKORGetDefaultActiveIndex());
    }
    KoreanTypist.candidatesFor("한국");
    OrbeDecoderService.nativePYMKORDelSearch();
    Check.equal("a whole syllable back", "한", KoreanTypist.candidates().get(0));

    final String unknown = keypad ? "귤빛" : "숲길";
    Check.isTrue("unknown", !KoreanTypist.candidatesFor(unknown.substring(0, 1)).contains(unknown));
    KoreanTypist.candidatesFor(unknown);
    Check.isTrue("taken as typed", KoreanTypist.choose(unknown));
    Check.isTrue("learned", KoreanTypist.candidatesFor(unknown.substring(0, 1)).contains(unknown));

    for (boolean missed : new boolean[] {false, true}) {
      KoreanTypist.candidatesFor("한국어를");
      Check.isTrue("chosen", KoreanTypist.choose("한국어를"));
      if (missed) Check.equal("nothing beside the list", 7, OrbeDecoderService.nativeImPYMKORChoosePhrase(31));
      Check.equal("the next word is preselected", 2, OrbeDecoderService.nativeImPYMKORGetDefaultActiveIndex());
    }
    final List<String> next = KoreanTypist.candidates();
    Check.equal("the sentence may end", List.of(".", "?"), next.subList(0, 2));
    Check.isTrue("or go on", next.contains("공부합니다"));
    KoreanTypist.use(keypad, false);
    Check.equal("none where letters are put together", 0, OrbeDecoderService.nativeImPYMKORGetDefaultActiveIndex());
    KoreanTypist.use(keypad, true);
    Check.equal("another place", 0, OrbeDecoderService.nativePYMKORFillContext("커피"));
    Check.isTrue("other words", KoreanTypist.candidates().contains("주세요"));
    Check.equal("no input, no text", "", OrbeDecoderService.nativePYMKORGetPhrase(0, false));
    OrbeDecoderService.nativePYMKORFillContext("두");
    Check.isTrue("one of several that may follow", KoreanTypist.candidates().contains("번째"));
    KoreanTypist.type("ㅂ");
    Check.equal("comes first with its first key", "번째", KoreanTypist.candidates().get(1));
    KoreanTypist.takeBack(1);
  }

  /** The keyboard changes within a word, which ends in one way or another. */
  private static void changes() {
    final List<Runnable> ends =
        List.of(
            () -> OrbeDecoderService.nativePYMKORClearInput(),
            () -> KoreanTypist.takeBack(2),
            () -> OrbeDecoderService.nativePYMKORDeletePreSyms(1));
    for (Runnable end : ends) {
      KoreanTypist.use(false, false);
      KoreanTypist.growing("가");
      Check.equal("not within a word", 64, OrbeDecoderService.nativePYMKORSetInputMode(1, true));
      Check.equal("which keeps its keys", "ㄱㅏ", KoreanTypist.keysOf("가"));
      end.run();
      Check.equal("the next one has others", "ㄱㅣㆍ", KoreanTypist.keysOf("가"));
      for (char key : "ㄱㅣㆍ".toCharArray()) OrbeDecoderService.nativePYMKORSearch(key);
      Check.isTrue("and is completed", KoreanTypist.candidates().contains("가다"));

      Check.equal("to the other keyboard", 43, OrbeDecoderService.nativePYMKORSetInputMode(1, false));
      Check.equal("and back", 0, OrbeDecoderService.nativePYMKORSetInputMode(1, true));
      KoreanTypist.takeBack(1);
      Check.equal("is no change", "ㄱㅣㆍ", KoreanTypist.keysOf("가"));
    }
  }

  /** A finger that comes down near the right edge of its keys writes a word that the database has. */
  private static void taps() {
    final String keys = "ㅂㅈㄷㄱㅅㅛㅕㅑㅐㅔㅁㄴㅇㄹㅎㅗㅓㅏㅣㅋㅌㅊㅍㅠㅜㅡ";
    final int size = 100;
    OrbeDecoderService.nativePYMKORSetSKBValue(10 * size, 3 * size);
    KoreanTypist.use(false, true);
    OrbeDecoderService.nativeImPYMResetKDBInfo();
    for (int i = 0; i < keys.length(); ++i) {
      final int left = i % 10 * size;
      final int top = i / 10 * size;
      OrbeDecoderService.nativeAddKDBKeyChar(left, top, left + size - 1, top + size - 1, keys.charAt(i), 1);
    }
    Check.equal("a keyboard on the screen", 0, OrbeDecoderService.nativeITraceKDBInit());
    for (char letter : "ㅂㅏㅂㅂㅗ".toCharArray()) {
      final int key = keys.indexOf(letter);
      OrbeDecoderService.nativeProcessTap(key % 10 * size + size / 2, key / 10 * size + size / 2);
    }
    Check.equal("a key twice is two letters", "밥보", KoreanTypist.candidates().get(0));
    OrbeDecoderService.nativePYMKORClearInput();
    final int u = keys.indexOf('ㅜ');
    final int beside = (u % 10 + 1) * size + 5;
    final int middle = u / 10 * size + size / 2;
    Check.equal("a tap beside its key", u + 1, OrbeDecoderService.nativeGetTapKeyIndex(beside, middle));
    for (int round = 0; round < 20; ++round) {
      for (char letter : "ㄴㅏㅁㅜ".toCharArray()) {
        final int key = keys.indexOf(letter);
        OrbeDecoderService.nativeProcessTap((key % 10 + 1) * size - 25, key / 10 * size + size / 2);
      }
      Check.equal("as typed", 0, KoreanTypist.candidates().indexOf("나무"));
      Check.isTrue("chosen", KoreanTypist.choose("나무"));
    }
    Check.equal("is known to mean it", u, OrbeDecoderService.nativeGetTapKeyIndex(beside, middle));

    KoreanTypist.use(false, false);
    KoreanTypist.growing("상귀");
    OrbeDecoderService.nativePYMKORClearInput();
    final int[] path = new int[8];
    for (int i = 0; i < path.length; ++i) {
      final int key = keys.indexOf("ㄴㅏㅁㅜ".charAt(i / 2));
      path[i] = (i % 2 == 0 ? key % 10 : key / 10) * size + size / 2;
    }
    Check.equal("a word is drawn where letters are only put together", 0, Tracer.draw(path));
    Check.equal("and shown", "나무", OrbeDecoderService.nativePYMKORGetPhrase(0, false));
    Check.equal("no part of it can leave the input", 0, OrbeDecoderService.nativePYMKORGetCompleteLength());
    KoreanTypist.type("ㄹ");
    Check.equal("typing goes on behind it", "나물", OrbeDecoderService.nativePYMKORGetPhrase(0, false));
    OrbeDecoderService.nativePYMKORClearInput();
  }

  /** A key of the keypad may also have its digit. */
  private static void strokes() {
    final String[] keys = {"ㅣ1", "ㆍ2", "ㅇㅁ0"};
    final int size = 100;
    OrbeDecoderService.nativePYMKORSetSKBValue(keys.length * size, size);
    KoreanTypist.use(true, false);
    OrbeDecoderService.nativeImPYMResetKDBInfo();
    for (int i = 0; i < keys.length; ++i) {
      OrbeDecoderService.nativeAddKDBKey(i * size, 0, (i + 1) * size - 1, size - 1, keys[i], 1);
    }
    Check.equal("a keypad on the screen", 0, OrbeDecoderService.nativeITraceKDBInit());
    for (int key : new int[] {2, 2, 1, 1, 0}) OrbeDecoderService.nativeProcessTap(key * size + size / 2, size / 2);
    Check.equal("a stroke pressed again is another one", "며", OrbeDecoderService.nativePYMKORGetPhrase(0, false));
    OrbeDecoderService.nativePYMKORClearInput();
    Check.equal("a path ends on it", 0, Tracer.draw(new int[] {5 * size / 2, size / 2, 3 * size / 2, size / 2}));
  }

  private static void odd() {
    KoreanTypist.use(false, true);
    Check.equal("no key", -1, OrbeDecoderService.nativePYMKORSearch('\0'));
    Check.equal("a letter that no key has", 19, OrbeDecoderService.nativePYMKORSearch('x'));
    Check.equal("nothing to decode", "", OrbeDecoderService.nativePYMKORDecodeHangul(null));
    Check.equal("too much", "", OrbeDecoderService.nativePYMKORDecodeHangul("가".repeat(70000)));
    Check.equal("a control character", "", OrbeDecoderService.nativePYMKORDecodeHangul("가\n"));
    Check.equal("letters of a syllable", "ㄱㅏㅂㅅ", OrbeDecoderService.nativePYMKORDecodeHangul("값"));
    Check.equal("shift", 0, OrbeDecoderService.nativePYMKORSetShift());
    Check.equal("twice", 0, OrbeDecoderService.nativePYMKORSetShift());
    Check.equal("and not", 0, OrbeDecoderService.nativePYMKORSetUnShift());
    Check.equal("a letter", List.of("ㄱ"), KoreanTypist.growing("ㄱ"));
    Check.equal("beside the list", "", OrbeDecoderService.nativePYMKORGetPhrase(-1, true));
    Check.equal("can't be chosen", 7, OrbeDecoderService.nativeImPYMKORChoosePhrase(32));
    Check.equal("nowhere to write", 1, OrbeDecoderService.nativeImPYMKORExportUDB(null));
    Check.equal("no such folder", 1, OrbeDecoderService.nativeImPYMKORExportUDB("nowhere/words"));
    Check.isTrue("true is a refusal", OrbeDecoderService.nativeImPYMKOROpenUdbCache(null, 5));
    Check.isTrue("as for no bytes", OrbeDecoderService.nativeImPYMKOROpenUdbCache(new byte[3], -1));
  }

  private static void keep() throws Exception {
    Check.equal("written", 0, OrbeDecoderService.nativeImPYMKORExportUDB(WORDS.toString()));
    final List<String> command = new ArrayList<>();
    command.add(ProcessHandle.current().info().command().orElseThrow());
    command.addAll(ManagementFactory.getRuntimeMXBean().getInputArguments());
    command.addAll(List.of("-cp", System.getProperty("java.class.path"), "KoreanTest", "remember"));
    Check.equal("a new process", 0, new ProcessBuilder(command).inheritIO().start().waitFor());
  }

  /** Each keyboard knows the word that was written on it. */
  private static void remember() throws Exception {
    final byte[] words = Files.readAllBytes(WORDS);
    Check.isTrue("taken", !OrbeDecoderService.nativeImPYMKOROpenUdbCache(words, words.length));
    KoreanTypist.start("full.ldb", "keypad.ldb");
    for (boolean keypad : new boolean[] {false, true}) {
      KoreanTypist.use(keypad, true);
      Check.equal("written on the keypad", keypad, KoreanTypist.candidatesFor("귤").contains("귤빛"));
      Check.equal("written on the keyboard", !keypad, KoreanTypist.candidatesFor("숲").contains("숲길"));
    }
  }
}
