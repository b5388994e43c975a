import com.varnok.inputmethod.service.pym.OrbeDecoderService;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.HashSet;
import java.util.Iterator;
import java.util.List;
import java.util.Locale;
import java.util.Random;
import java.util.Set;
import java.util.stream.IntStream;
import java.util.stream.Stream;

/** English words, and a space behind them: is the word that it takes the one that was meant? */
final class English {
  private static final Path DATABASES = Path.of(System.getProperty("orbe.databases"));
  private static final int LISTED = 50000;  // so many words of the list are in the database
  private static final int CASES = 1500;
  private static final int OWN_WORDS = 500;
  private static final int WORDS_A_WEEK = 2500;

  private static Thumbs thumbs;

  public static void main(String[] arguments) throws Exception {
    final Table table = new Table(arguments);
    final List<String> list = Files.readAllLines(DATABASES.resolve("english_words.txt"));
    final List<String> words = list.stream().filter(line -> !line.contains(" ")).toList();  // pairs lie behind them
    final List<String> text = List.of(Files.readString(DATABASES.resolve("book.txt")).split("[^A-Za-z]+"));
    final List<String> listed = words.subList(0, LISTED);
    final List<String> rare = words.subList(LISTED, words.size());
    final List<String> frequent = some(listed.subList(0, 5000).stream().filter(word -> word.matches("[a-z]{4,}")));
    final List<String> rarer = some(listed.subList(5000, 20000).stream().filter(word -> word.matches("[a-z]{4,}")));
    final List<String> longWords = some(listed.subList(0, 5000).stream().filter(word -> word.matches("[a-z]{9,}")));
    final List<String> inARow = pairsIn(text, listed);
    final List<String> shortened = listed.stream().filter(word -> word.contains("'")).toList();
    start();

    table.row("typed rightly, but no list has it", some(rare.stream()), English::stays);
    table.row(
        "typed rightly, but no list has it, up to four letters",
        some(rare.stream().filter(word -> word.length() <= 4)),
        English::stays);
    table.row("names and abbreviations that no list has", some(namesIn(text, words)), English::stays);
    table.row(
        "pilot's, answer's",
        some(listed.stream().filter(word -> word.matches("[a-z]{3,}")).map(word -> word + "'s")),
        English::stays);
    table.row("a missing letter", frequent, word -> isTyped(Slip.MISSING.in(word), word));
    table.row("a missing letter in a rarer word", rarer, word -> isTyped(Slip.MISSING.in(word), word));
    table.row("two missing letters", longWords, word -> isTyped(Slip.MISSING.in(Slip.MISSING.in(word)), word));
    table.row("a doubled letter", frequent, word -> isTyped(Slip.DOUBLED.in(word), word));
    table.row("swapped letters", frequent, word -> isTyped(Slip.SWAPPED.in(word), word));
    table.row("a letter beside the one meant", frequent, word -> isTyped(Slip.BESIDE.in(word), word));
    table.row("a forgotten apostrophe", shortened, word -> isTyped(word.replace("'", ""), word));
    table.row("a forgotten space", pairsOf(listed), pair -> isTyped(pair.replace(" ", ""), pair));
    table.row("a forgotten space between words of a text", inARow, pair -> isTyped(pair.replace(" ", ""), pair));

    table.row("tapped by quick thumbs", some(listed.stream()), word -> isTapped(word, word));
    table.row("tapped by quick thumbs, but no list has it", some(rare.stream()), word -> isTapped(word, word));
    table.row("tapped by quick thumbs, a missing letter", frequent, word -> isTapped(Slip.MISSING.in(word), word));
    table.row("tapped by quick thumbs, a doubled letter", frequent, word -> isTapped(Slip.DOUBLED.in(word), word));
    table.row("tapped by quick thumbs, a forgotten space", inARow, pair -> isTapped(pair.replace(" ", ""), pair));
    table.row("a tap beside its key", frequent, English::isMended);
    table.row("a tap beside its key in it's, don't", shortened, English::isMended);

    table.work(
        () -> {
          final List<String> own = some(rare.stream().filter(word -> word.length() > 5)).subList(0, OWN_WORDS);
          own.forEach(English::write);
          text.subList(0, WORDS_A_WEEK).forEach(English::write);
          final Iterator<String> before = text.subList(WORDS_A_WEEK, text.size()).iterator();
          table.add(
              "own words a week later, offered for three letters",
              own,
              word -> {
                write(before.next());
                return isOffered(word);
              });
          table.add("own words a week later, a missing letter", own, word -> isTyped(Slip.MISSING.in(word), word));
          final List<Integer> places = IntStream.range(WORDS_A_WEEK, WORDS_A_WEEK + CASES).boxed().toList();
          table.add("the next word of a text, offered among three", places, at -> isForetold(text, at));
          OrbeDecoderService.nativeImPYMExit();
          start();
        });
    table.work(  // the last one: the taps are learned
        () -> {
          final List<String> unlisted = some(rare.stream()).subList(0, CASES / 3);
          thumbs.landLow(0.2);
          table.add("tapped by thumbs that land low, but no list has it", unlisted, word -> isTapped(word, word));
          for (String word : text.subList(0, WORDS_A_WEEK)) {
            if (isTapped(word, word)) EnglishTypist.choose(word);
          }
          table.add(
              "tapped by thumbs that land low, but no list has it, a week later",
              unlisted,
              word -> isTapped(word, word));
        });
  }

  private static void start() {
    EnglishTypist.start(DATABASES.resolve("english.ldb").toString());
    OrbeDecoderService.nativePYMAWSetSKBValue(1080, 660);
    OrbeDecoderService.nativePYMAWSetInputMode(6, false);
    thumbs = new Thumbs(OrbeDecoderService::nativePYMAWSetShift, "qwertyuiop", "asdfghjkl'", "zxcvbnm-");
  }

  private static List<String> some(Stream<String> words) {
    return Table.some(CASES, words);
  }

  /** Words with a capital that aren't in the list, each once. */
  private static Stream<String> namesIn(List<String> text, List<String> words) {
    final Set<String> known = new HashSet<>();
    for (String word : words) known.add(word.toLowerCase(Locale.ROOT));
    return text.stream()
        .filter(word -> word.length() > 1 && !word.equals(word.toLowerCase(Locale.ROOT)))
        .filter(word -> known.add(word.toLowerCase(Locale.ROOT)));
  }

  private static List<String> pairsOf(List<String> words) {
    final Random random = new Random(1);
    return Stream.generate(() -> words.get(random.nextInt(300)) + " " + words.get(random.nextInt(3000)))
        .limit(CASES)
        .toList();
  }

  /** Words that stand in a row there, if the list has both. */
  private static List<String> pairsIn(List<String> text, List<String> listed) {
    final Set<String> known = new HashSet<>(listed);
    return some(
        IntStream.range(1, text.size())
            .filter(at -> known.contains(text.get(at - 1)) && known.contains(text.get(at)))
            .mapToObj(at -> text.get(at - 1) + " " + text.get(at))
            .distinct());
  }

  private static boolean isTyped(String keys, String word) {
    OrbeDecoderService.nativePYMAWClearInput();
    EnglishTypist.type(keys);
    return EnglishTypist.preselected().equals(word);
  }

  private static boolean stays(String word) {
    return isTyped(word, word);
  }

  private static boolean isTapped(String keys, String word) {
    OrbeDecoderService.nativePYMAWClearInput();
    thumbs.type(keys);
    return EnglishTypist.preselected().equals(word);
  }

  private static boolean isMended(String word) {
    OrbeDecoderService.nativePYMAWClearInput();
    thumbs.slip(word);
    return EnglishTypist.preselected().equals(word);
  }

  /** Behind the letters themselves and one other word at most. */
  private static boolean isOffered(String word) {
    final int place = EnglishTypist.candidatesFor(word.substring(0, 3)).indexOf(word);
    return place > 0 && place < 3;
  }

  private static boolean isForetold(List<String> text, int at) {
    write(text.get(at - 1));
    final int place = EnglishTypist.candidates().indexOf(text.get(at));
    return place >= 0 && place < 3;
  }

  private static void write(String word) {
    EnglishTypist.candidatesFor(word);
    EnglishTypist.choose(word);
  }
}
