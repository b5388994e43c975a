import com.varnok.inputmethod.service.pym.OrbeDecoderService;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.Collections;
import java.util.Iterator;
import java.util.List;
import java.util.function.UnaryOperator;

/** Words are drawn over the keyboard: which one comes first? */
final class Drawn {
  private static final String DATABASES = System.getProperty("orbe.databases");
  private static final int CASES = 1500;

  private record Keyboard(String name, int width, int height, double noise) {}

  // Fingers miss by about the same way on all of them, so by a smaller part of a wide key.
  private static final List<Keyboard> KEYBOARDS =
      List.of(
          new Keyboard("upright phone", 1080, 660, 0.22),
          new Keyboard("phone on its side", 1920, 480, 0.14),
          new Keyboard("tablet", 1600, 560, 0.14));

  public static void main(String[] arguments) throws Exception {
    final Table table = new Table(arguments);
    final List<String> words =
        Files.readAllLines(Path.of(DATABASES, "english_words.txt")).stream()
            .filter(word -> word.matches("[a-z]{2,}|[a-z]+'[a-z]+"))
            .limit(CASES)
            .toList();
    EnglishTypist.start(DATABASES + "/english.ldb");
    for (Keyboard keyboard : KEYBOARDS) {
      row(table, keyboard, "a straight hand", 0, words, path -> path);
      row(table, keyboard, "a trembling hand", 0, words, path -> Tracer.trembling(Tracer.slowly(path)));
      row(table, keyboard, "a bowing hand", 0.12, words, path -> path);
    }
    final Keyboard landscape = KEYBOARDS.get(1);
    for (String word : new String[] {"it's", "is"}) {
      row(table, landscape, "the word " + word, 0, Collections.nCopies(300, word), path -> path);
    }
  }

  private static void row(
      Table table, Keyboard keyboard, String what, double rise, List<String> words, UnaryOperator<int[]> hand)
      throws Exception {
    table.work(
        () -> {
          OrbeDecoderService.nativePYMAWSetSKBValue(keyboard.width, keyboard.height);
          OrbeDecoderService.nativePYMAWSetInputMode(6, false);
          final Tracer tracer = new Tracer(words, keyboard.noise, 9, rise, keyboard.width, keyboard.height);
          tracer.describe();
          final Iterator<int[]> paths = tracer.paths.iterator();
          table.print(
              what + ", " + keyboard.name,
              words,
              word -> {
                OrbeDecoderService.nativePYMAWClearInput();
                Tracer.draw(hand.apply(paths.next()));
                return OrbeDecoderService.nativePYMAWGetPhrase(0).equals(word);
              });
        });
  }
}
