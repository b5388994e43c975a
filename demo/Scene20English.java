import com.varnok.inputmethod.service.pym.OrbeDecoderService;
import java.util.List;

/** A sentence is typed in English, with slips, on a database of real size, which also offers next words. */
final class Scene20English {
  private static final int SHOWN = 7;

  public static void main(String[] arguments) {
    Host.load();
    EnglishTypist.start(System.getProperty("orbe.databases") + "/english.ldb");
    System.out.println("\nTyping English; a space takes the word in brackets, and a listed next word needs no typing");
    final StringBuilder sentence = new StringBuilder();
    for (String typed : "It's late but ive had teh best time of my life".split(" ")) {
      String taken = typed;
      final int foretold = EnglishTypist.candidates().indexOf(typed);
      if (foretold >= 0 && foretold < SHOWN) {
        show("", foretold);
      } else {
        type(typed);
        taken = EnglishTypist.preselected();
      }
      EnglishTypist.choose(taken);
      sentence.append(sentence.length() == 0 ? "" : " ").append(taken);
    }
    System.out.println("  " + sentence);
  }

  private static void type(String keys) {
    for (int i = 0; i < keys.length(); ++i) {
      EnglishTypist.type(keys.substring(i, i + 1));
      show(keys.substring(0, i + 1), OrbeDecoderService.nativeImPYMAWGetDefaultActiveIndex());
    }
  }

  private static void show(String typed, int taken) {
    final List<String> words = EnglishTypist.candidates();
    final StringBuilder line = new StringBuilder();
    for (int i = 0; i < Math.min(words.size(), SHOWN); ++i) {
      line.append(i == taken ? " [" + words.get(i) + "]" : "  " + words.get(i) + " ");
    }
    System.out.println(String.format("  %-10s", typed) + line);
  }
}
