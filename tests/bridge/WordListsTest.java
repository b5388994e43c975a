import com.varnok.inputmethod.service.pym.OrbeDecoderService;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.List;
import java.util.stream.Collectors;
import java.util.stream.IntStream;

/** Databases that the tools make of lists from other people's editors and for other languages. */
final class WordListsTest {
  public static void main(String[] arguments) throws Exception {
    Host.load();
    wordsOfManyLetters();
    charactersThatAreMissing();
    Check.finish();
  }

  private static void wordsOfManyLetters() throws Exception {
    final String rare =
        IntStream.rangeClosed('\u0400', '\u04ff').mapToObj(letter -> "x" + (char) letter).collect(Collectors.joining("\r\n"));
    Files.writeString(Path.of("words.txt"), "\ufeffthere\r\nwhere \r\nтам\r\nтаматам\r\n" + rare + "\r\nthree\r\n");
    Databases.run("make_language_database", "words.txt", "words.ldb");
    Check.equal("a database with room for some letters", 0, EnglishTypist.start("words.ldb"));
    Check.equal("the first word", "there", EnglishTypist.candidatesFor("ther").get(1));
    Check.equal("one with a blank behind it", "where", EnglishTypist.candidatesFor("wher").get(1));
    Check.isTrue("the last one", EnglishTypist.candidatesFor("thre").contains("three"));
  }

  private static void charactersThatAreMissing() throws Exception {
    Files.write(Path.of("characters.txt"), List.of("這 zhe4 90", "好 hao3 80", "> 这好", "^ 这這", "! 这 ，", "@ 这 9", "@ 好 9"));
    Databases.run("make_chinese_database", "characters.txt", "characters.ldb");
    ChineseTypist.start("characters.ldb");
    Check.equal("a character", List.of("這"), ChineseTypist.candidatesFor("zhe"));
    OrbeDecoderService.nativeImPYMCHNReset();
    OrbeDecoderService.nativeImPYMCHNPreparePrediction("這");
    Check.equal("what may follow, as far as it is there", List.of("好"), ChineseTypist.candidates());
  }
}
