import com.varnok.inputmethod.service.pym.OrbeDecoderService;
import java.nio.file.Files;
import java.nio.file.Path;

/** Chinese phrases that the user and the maker taught, on their way through texts and files. */
final class KeptPhrasesTest {
  private static final int MAINLAND = ChineseTypist.MAINLAND;

  public static void main(String[] arguments) throws Exception {
    Host.load();
    Databases.makeWrittenChinese(Path.of("mainland.ldb"));
    ChineseTypist.start("mainland.ldb");
    ordersOfStrokes();
    Check.finish();
  }

  private static String export() throws Exception {
    Check.equal("export", 0, OrbeDecoderService.nativeImPYMCHNExportUDB(MAINLAND, "words.txt"));
    return Files.readString(Path.of("words.txt"));
  }

  /** The text that keeps the phrases while their database is away doesn't tell how they were written. */
  private static void ordersOfStrokes() throws Exception {
    OrbeDecoderService.nativeImPYMCHNSetInputMode(ChineseTypist.STROKES, true);
    ChineseTypist.candidatesFor("3235534");
    ChineseTypist.choose("你");
    final String learned = export();
    Check.isTrue("a character in another order is learned", learned.contains("\t你\t\t"));
    OrbeDecoderService.nativeImPYMCHNLoadLDBNum(MAINLAND, true);
    Check.equal("and no second one when the database is selected again", learned, export());
  }
}
