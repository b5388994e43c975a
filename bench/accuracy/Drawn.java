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
  private static final int CASES = 1200;

  private record Keyboard(String name, int width, int height, double noise) {}

  // Fingers miss by much the same on all of them, so by a smaller part of a wide key.
  private static final Keyboard UPRIGHT = new Keyboard("upright phone", 1080, 660, 0.22);
  private static final Keyboard ON_ITS_SIDE = new Keyboard("phone on its side", 1920, 480, 0.14);
  private static final Keyboard TABLET = new Keyboard("tablet", 1600, 560, 0.14);

  /** Its ways rise and swing as tools/draw_words.cpp has it, and it misses keys by so many times the usual. */
  private record Hand(String name, double rise, double swing, double misses, UnaryOperator<int[]> habit) {}

  private static final Hand STRAIGHT = new Hand("a straight hand", 0, 0, 1, path -> path);
  private static final Hand TREMBLING =
      new Hand("a trembling hand", 0, 0, 1, path -> Tracer.trembling(Tracer.slowly(path)));
  private static final Hand BOWING = new Hand("a bowing hand", 0.12, 0, 1, path -> path);
  private static final Hand SWINGING = new Hand("a swinging hand", 0, 0.05, 1, path -> path);
  private static final Hand ABOVE = new Hand("arcs above the keys", 0.3, 0, 1, path -> path);
  private static final Hand INEXACT = new Hand("a hand that misses by much", 0, 0, 1.6, path -> path);
  private static final Hand HASTY = new Hand("on beyond the last letter", 0, 0, 1, path -> Tracer.tooFar(path, 80));
  private static final Hand CIRCLING = new Hand("see and add, with a circle", 0, 0, 1, Tracer::circled);

  private static Table table;

  public static void main(String[] arguments) throws Exception {
    table = new Table(arguments);
    EnglishTypist.start(DATABASES + "/english.ldb");
    final List<String> words = Files.readAllLines(Path.of(DATABASES, "english_words.txt")).subList(0, 5000);
    final List<String> frequent = matching("[a-z]{2,}|[a-z]+'[a-z]+", words);
    for (Keyboard keyboard : List.of(UPRIGHT, ON_ITS_SIDE, TABLET)) {
      for (Hand hand : List.of(STRAIGHT, TREMBLING, BOWING, SWINGING)) {
        row(hand.name, keyboard, hand, frequent, frequent);
      }
    }
    final List<String> its = Collections.nCopies(400, "it's");
    final List<String> is = Collections.nCopies(400, "is");
    row("it's", ON_ITS_SIDE, STRAIGHT, its, its);
    row("is, from a bowing hand", ON_ITS_SIDE, BOWING, is, is);
    row(INEXACT.name, UPRIGHT, INEXACT, frequent, frequent);
    row(HASTY.name, UPRIGHT, HASTY, frequent, frequent);
    final List<String> firstRow = matching("[a-z]*[qwertyuiop]{3}[a-z]*", words);
    row(ABOVE.name, UPRIGHT, ABOVE, firstRow, firstRow);
    final List<String> doubled = matching("[a-z]+([a-z])\\1", words);
    row(CIRCLING.name, UPRIGHT, CIRCLING, doubled, doubled);
    final List<String> vowels = matching("[a-z]+[aeiou]{2}[a-z]{2,}", words);
    final List<String> hurried = vowels.stream().map(word -> word.replaceFirst("(?<=.[aeiou])[aeiou]", "")).toList();
    row("one of two vowels forgotten", UPRIGHT, STRAIGHT, vowels, hurried);
  }

  private static List<String> matching(String pattern, List<String> words) {
    return words.stream().filter(word -> word.matches(pattern)).limit(CASES).toList();
  }

  /** The words that are meant, and what the finger draws for them. */
  private static void row(String what, Keyboard keyboard, Hand hand, List<String> words, List<String> drawn)
      throws Exception {
    table.work(
        () -> {
          OrbeDecoderService.nativePYMAWSetSKBValue(keyboard.width, keyboard.height);
          OrbeDecoderService.nativePYMAWSetInputMode(6, false);
          final double noise = hand.misses * keyboard.noise;
          final Tracer tracer = new Tracer(drawn, noise, 9, hand.rise, hand.swing, keyboard.width, keyboard.height);
          tracer.describe();
          final Iterator<int[]> paths = tracer.paths.iterator();
          table.add(
              what + ", " + keyboard.name,
              words,
              word -> {
                OrbeDecoderService.nativePYMAWClearInput();
                Tracer.draw(hand.habit.apply(paths.next()));
                return OrbeDecoderService.nativePYMAWGetPhrase(0).equals(word);
              });
        });
  }
}
