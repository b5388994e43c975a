import com.varnok.inputmethod.service.pym.OrbeDecoderService;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.List;
import java.util.regex.MatchResult;
import java.util.regex.Pattern;

/** English is written with a look at the list after each letter: how soon does it have the word that was meant? */
final class Chosen {
  private static final Path DATABASES = Path.of(System.getProperty("orbe.databases"));
  private static final int WORDS = 1500;
  private static final int FULL_KEYBOARD = 6;
  private static final int KEYPAD = 8;

  private interface Hand {
    /** Puts in so many letters of a word. */
    void type(String word, int count);
  }

  private static Table table;
  private static List<String> text;

  public static void main(String[] arguments) throws Exception {
    table = new Table(arguments);
    final String book = Files.readString(DATABASES.resolve("book.txt"));
    final List<String> words =
        Pattern.compile("[A-Za-z]+('[a-z]+)?").matcher(book).results().map(MatchResult::group).toList();
    text = words.stream().skip(words.size() / 2).limit(WORDS).toList();  // English.java learns from the beginning

    rows("typed", FULL_KEYBOARD);
    rows("tapped by quick thumbs", FULL_KEYBOARD, "qwertyuiop", "asdfghjkl'", "zxcvbnm-");
    rows("tapped on nine keys", KEYPAD, "'- abc def", "ghi jkl mno", "pqrs tuv wxyz");
  }

  /** Without keys to tap, the letters come without places. */
  private static void rows(String how, int mode, String... keys) throws Exception {
    table.work(
        () -> {
          OrbeDecoderService.nativeImPYMExit();  // forgets what other rows taught
          EnglishTypist.start(DATABASES.resolve("english.ldb").toString());
          OrbeDecoderService.nativePYMAWSetSKBValue(1080, 660);
          OrbeDecoderService.nativePYMAWSetInputMode(mode, mode == KEYPAD);
          final boolean isTyped = keys.length == 0;
          write(how, isTyped ? Chosen::type : new Thumbs(OrbeDecoderService::nativePYMAWSetShift, keys)::type);
        });
  }

  /**
   * A word is taken as soon as it is seen, which saves the letters that were left. The touch that takes it stands for
   * the space behind it; what is foretold before the first letter isn't looked at.
   */
  private static void write(String how, Hand hand) {
    int letters = 0;
    int saved = 0;
    int longWords = 0;
    int seen = 0;
    for (String word : text) {
      if (word.length() > 3) {
        ++longWords;
        if (isSeen(word, hand, 3)) ++seen;
      }
      int typed = 1;
      while (!isSeen(word, hand, typed) && typed < word.length()) ++typed;
      letters += word.length();
      saved += word.length() - typed;
      EnglishTypist.candidatesFor(word);  // taps would be learned, and these thumbs are new to the keyboard
      EnglishTypist.choose(word);
    }
    table.share(how + ", keys saved by choosing", saved, letters);
    table.share(how + ", the right word among three after three letters", seen, longWords);
  }

  private static void type(String word, int count) {
    EnglishTypist.type(word.substring(0, count));
  }

  private static boolean isSeen(String word, Hand hand, int count) {
    OrbeDecoderService.nativePYMAWClearInput();
    hand.type(word, count);
    return EnglishTypist.candidates().stream().limit(3).anyMatch(word::equals);
  }
}
