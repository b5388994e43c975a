import com.varnok.inputmethod.service.pym.OrbeDecoderService;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.List;
import java.util.regex.MatchResult;
import java.util.regex.Pattern;

/** English is written with a look at the list after each letter: how soon does it have the word that was meant? */
final class Chosen {
  private static final Path DATABASES = Path.of(System.getProperty("orbe.databases"));
  private static final int WORDS = 1000;

  private interface Hand {
    /** Puts in so many letters of a word. */
    void type(String word, int count);
  }

  private static Table table;
  private static List<String> text;

  public static void main(String[] arguments) throws Exception {
    table = new Table(arguments);
    final String book = Files.readString(DATABASES.resolve("book.txt"));
    text =
        Pattern.compile("[A-Za-z]+('[a-z]+)?")
            .matcher(book.substring(book.length() / 2))  // the beginning is what others learn from
            .results()
            .map(MatchResult::group)
            .limit(WORDS)
            .toList();
    table.work(
        () -> {
          start(6, false);
          write("typed", (word, count) -> EnglishTypist.type(word.substring(0, count)));
        });
    table.work(
        () -> {
          start(6, false);
          write("tapped by quick thumbs", thumbs("qwertyuiop", "asdfghjkl'", "zxcvbnm-")::type);
        });
    table.work(
        () -> {
          start(8, true);
          write("tapped on nine keys", thumbs("'- abc def", "ghi jkl mno", "pqrs tuv wxyz")::type);
        });
  }

  private static void start(int mode, boolean keypad) {
    OrbeDecoderService.nativeImPYMExit();  // forgets what other rows taught
    EnglishTypist.start(DATABASES.resolve("english.ldb").toString());
    OrbeDecoderService.nativePYMAWSetSKBValue(1080, 660);
    OrbeDecoderService.nativePYMAWSetInputMode(mode, keypad);
  }

  private static Thumbs thumbs(String... rows) {
    return new Thumbs(OrbeDecoderService::nativePYMAWSetShift, rows);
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
      EnglishTypist.candidatesFor(word);  // without taps, which would be learned
      EnglishTypist.choose(word);
      letters += word.length();
      saved += word.length() - typed;
    }
    table.share(how + ", keys saved by choosing", saved, letters);
    table.share(how + ", the right word among three after three letters", seen, longWords);
  }

  private static boolean isSeen(String word, Hand hand, int count) {
    OrbeDecoderService.nativePYMAWClearInput();
    hand.type(word, count);
    for (int i = 0; i < 3; ++i) {
      if (OrbeDecoderService.nativePYMAWGetPhrase(i).equals(word)) return true;
    }
    return false;
  }
}
