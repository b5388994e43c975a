import com.varnok.inputmethod.service.pym.OrbeDecoderService;
import java.util.List;

/** A sentence is typed in English, with a slip, on a database of real size. */
final class Scene20English {
  private static final int SHOWN = 7;

  public static void main(String[] arguments) {
    Host.load();
    EnglishTypist.start(System.getProperty("orbe.databases") + "/english.ldb");
    System.out.println("\nTyping English; a space takes the word in brackets");
    final StringBuilder sentence = new StringBuilder();
    for (String typed : "It's late but ive had teh best evening".split(" ")) {
      for (int i = 0; i < typed.length(); ++i) {
        if (Character.isUpperCase(typed.charAt(i))) OrbeDecoderService.nativePYMAWSetShift();
        EnglishTypist.type(typed.substring(i, i + 1));
        System.out.println(String.format("  %-10s", typed.substring(0, i + 1)) + list());
      }
      final String taken = EnglishTypist.preselected();
      EnglishTypist.choose(taken);
      sentence.append(sentence.length() == 0 ? "" : " ").append(taken);
    }
    System.out.println("  " + sentence);
  }

  private static String list() {
    final List<String> words = EnglishTypist.candidates();
    final int preselected = OrbeDecoderService.nativeImPYMAWGetDefaultActiveIndex();
    final StringBuilder line = new StringBuilder();
    for (int i = 0; i < Math.min(words.size(), SHOWN); ++i) {
      line.append(i == preselected ? " [" + words.get(i) + "]" : "  " + words.get(i) + " ");
    }
    return line.toString();
  }
}
