import com.varnok.inputmethod.service.pym.OrbeDecoderService;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.ArrayList;
import java.util.Collections;
import java.util.HashSet;
import java.util.List;
import java.util.Locale;
import java.util.Random;
import java.util.Set;
import java.util.stream.Stream;

/** English is typed: what does a space make of the words? */
final class English {
  private static final Path DATABASES = Path.of(System.getProperty("orbe.databases"));
  private static final int LISTED = 50000;  // so many words of the list are in the database
  private static final int CASES = 2000;
  private static final int WORDS_A_WEEK = 2500;

  private static Thumbs thumbs;

  public static void main(String[] arguments) throws Exception {
    final Table table = new Table(arguments);
    final List<String> words = Files.readAllLines(DATABASES.resolve("english_words.txt"));
    final List<String> text = List.of(Files.readString(DATABASES.resolve("book.txt")).split("[^A-Za-z]+"));
    final List<String> listed = words.subList(0, LISTED);
    final List<String> rare = words.subList(LISTED, words.size());
    final List<String> frequent = some(listed.subList(0, 5000).stream().filter(word -> word.matches("[a-z]{4,}")));
    final List<String> shortened = listed.stream().filter(word -> word.contains("'")).toList();
    start();

    table.row("typed rightly, but no list has it", some(rare.stream()), English::stays);
    table.row("the same with up to four letters", some(rare.stream().filter(word -> word.length() <= 4)), English::stays);
    table.row("names and abbreviations", some(namesIn(text, words).stream()), English::stays);
    table.row(
        "pilot's, answer's",
        some(listed.stream().filter(word -> word.matches("[a-z]{3,}")).map(word -> word + "'s")),
        English::stays);
    table.row(
        "l'orange, l'hotel",
        some(listed.stream().filter(word -> word.matches("[aeiouh][a-z]{3,}")).map(word -> "l'" + word)),
        English::stays);
    table.row("a missing letter", frequent, word -> becomes(Slip.MISSING.in(word), word));
    table.row("a doubled letter", frequent, word -> becomes(Slip.DOUBLED.in(word), word));
    table.row("swapped letters", frequent, word -> becomes(Slip.SWAPPED.in(word), word));
    table.row("a forgotten apostrophe", shortened, word -> becomes(word.replace("'", ""), word));
    table.row("a forgotten space", pairsOf(listed), pair -> becomes(pair.replace(" ", ""), pair));

    table.row("tapped by quick thumbs, the list has it", some(listed.stream()), word -> isTapped(word, word));
    table.row("tapped by quick thumbs, but no list has it", some(rare.stream()), word -> isTapped(word, word));
    table.row("tapped with a missing letter", frequent, word -> isTapped(Slip.MISSING.in(word), word));
    table.row("a tap beside its key", frequent, English::isMended);
    table.row("a tap beside its key in it's, don't", shortened, English::isMended);

    table.work(
        () -> {
          final List<String> own = some(rare.stream().filter(word -> word.length() > 5)).subList(0, 500);
          for (String word : own) write(word);
          for (String word : text.subList(0, WORDS_A_WEEK)) write(word);
          table.print("own words a week later, offered for three letters", own, English::isOffered);
          table.print("own words a week later, a missing letter", own, word -> becomes(Slip.MISSING.in(word), word));
          OrbeDecoderService.nativeImPYMExit();
          start();
        });
  }

  private static void start() {
    EnglishTypist.start(DATABASES.resolve("english.ldb").toString());
    OrbeDecoderService.nativePYMAWSetSKBValue(1080, 660);
    OrbeDecoderService.nativePYMAWSetInputMode(6, false);
    final String letters = "abcdefghijklmnopqrstuvwxyz";
    thumbs =
        new Thumbs(letters.toUpperCase(Locale.ROOT), letters, OrbeDecoderService::nativePYMAWSetShift,
            "qwertyuiop", "asdfghjkl'", "zxcvbnm-");
  }

  private static List<String> some(Stream<String> words) {
    final List<String> shuffled = new ArrayList<>(words.toList());
    Collections.shuffle(shuffled, new Random(1));
    return shuffled.subList(0, Math.min(CASES, shuffled.size()));
  }

  /** Words with a capital that no list has, each once. */
  private static List<String> namesIn(List<String> text, List<String> words) {
    final Set<String> known = new HashSet<>();
    for (String word : words) known.add(word.toLowerCase(Locale.ROOT));
    return text.stream()
        .filter(word -> word.length() > 1 && !word.equals(word.toLowerCase(Locale.ROOT)))
        .filter(word -> known.add(word.toLowerCase(Locale.ROOT)))
        .toList();
  }

  private static List<String> pairsOf(List<String> words) {
    final Random random = new Random(1);
    return Stream.generate(() -> words.get(random.nextInt(300)) + " " + words.get(random.nextInt(3000)))
        .limit(CASES)
        .toList();
  }

  private static boolean becomes(String typed, String word) {
    OrbeDecoderService.nativePYMAWClearInput();
    EnglishTypist.type(typed);
    return EnglishTypist.preselected().equals(word);
  }

  private static boolean stays(String word) {
    return becomes(word, word);
  }

  private static boolean isMended(String word) {
    OrbeDecoderService.nativePYMAWClearInput();
    thumbs.slip(word);
    return EnglishTypist.preselected().equals(word);
  }

  private static boolean isTapped(String typed, String word) {
    OrbeDecoderService.nativePYMAWClearInput();
    thumbs.type(typed);
    return EnglishTypist.preselected().equals(word);
  }

  /** Behind what was typed and one other at most. */
  private static boolean isOffered(String word) {
    final int place = EnglishTypist.candidatesFor(word.substring(0, 3)).indexOf(word);
    return place > 0 && place < 3;
  }

  private static void write(String word) {
    EnglishTypist.candidatesFor(word);
    EnglishTypist.choose(word);
  }
}
