import com.varnok.inputmethod.service.pym.OrbeDecoderService;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.List;

/** A word that no database has is written once, and offered from then on, also after a restart. */
final class Scene25LearnedWord {
  private static final String WORD = "marzipanda";
  private static final String TYPED = "marzipa";
  private static final String FILE = "user words";

  public static void main(String[] arguments) throws Exception {
    Host.load();
    final String database = System.getProperty("orbe.databases") + "/english.ldb";
    EnglishTypist.start(database);
    System.out.println("\nLearning a word: \"" + WORD + "\"");
    show("before");
    EnglishTypist.candidatesFor(WORD);
    EnglishTypist.choose(WORD);
    show("written once");

    OrbeDecoderService.nativeImPYMAWExportUDBToFile(FILE);
    OrbeDecoderService.nativeImPYMExit();
    final byte[] words = Files.readAllBytes(Path.of(FILE));
    OrbeDecoderService.nativeImPYMAWLoadExportUdb(words, words.length);
    EnglishTypist.start(database);
    show("after a restart");

    OrbeDecoderService.nativePYMAWDelUDBPhrase(EnglishTypist.candidatesFor(TYPED).indexOf(WORD));
    show("deleted");
  }

  private static void show(String when) {
    final List<String> words = EnglishTypist.candidatesFor(TYPED);
    System.out.println(String.format("  %-16s%s: %s", when, TYPED, String.join("  ", words)));
  }
}
