import com.varnok.inputmethod.service.pym.OrbeDecoderService;
import java.util.List;

/** A sentence is written on each of the two Korean keyboards, on databases of real size. */
final class Scene35Korean {
  private static final int SHOWN = 7;

  public static void main(String[] arguments) {
    Host.load();
    final String databases = System.getProperty("orbe.databases");
    KoreanTypist.start(databases + "/korean_274.ldb", databases + "/korean_1810.ldb");
    write(false, "Typing Korean; the word in brackets is taken as soon as it is listed", "새 문서를 만들 수 있습니다");
    write(true, "The same on the phone's keypad, where three strokes make all vowels", "텍스트를 선택한 다음 저장합니다");
    KoreanTypist.use(false, true);
    System.out.println("Whole words; a space takes the one in brackets");
    for (String word : new String[] {"에", "대", "같은"}) {
      OrbeDecoderService.nativePYMKORClearInput();
      KoreanTypist.type(word);
      final List<String> list = KoreanTypist.candidates();
      show(word, list, list.get(OrbeDecoderService.nativeImPYMKORGetDefaultActiveIndex()));
    }
  }

  private static void write(boolean keypad, String title, String sentence) {
    System.out.println("\n" + title);
    KoreanTypist.use(keypad, true);
    OrbeDecoderService.nativePYMKORFillContext("");
    final StringBuilder written = new StringBuilder();
    for (String word : sentence.split(" ")) {
      final List<String> next = KoreanTypist.candidates();
      if (next.contains(word)) {
        show("", next, word);
      } else {
        type(word);
      }
      KoreanTypist.choose(word);
      written.append(written.length() == 0 ? "" : " ").append(word);
    }
    System.out.println("  " + written);
  }

  private static void type(String word) {
    for (char letter : KoreanTypist.keysOf(word).toCharArray()) {
      KoreanTypist.press(letter);
      final List<String> list = KoreanTypist.candidates();
      show(list.isEmpty() ? "" : list.get(0), list, word);
      if (list.contains(word)) return;
    }
  }

  private static void show(String typed, List<String> list, String wanted) {
    final StringBuilder line = new StringBuilder();
    final int place = list.indexOf(wanted);
    for (int i = 0; i < list.size(); ++i) {
      if (i < SHOWN || i == place) line.append(i == place ? " [" + list.get(i) + "]" : "  " + list.get(i) + " ");
    }
    System.out.println("  " + typed + "\t" + line);
  }
}
