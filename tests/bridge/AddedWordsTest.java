import android.content.res.AssetManager;
import com.varnok.inputmethod.dbmanager.hotword.OrbeHotwordConvert;
import com.varnok.inputmethod.service.pym.OrbeDecoderService;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.List;

/** Chinese word lists beside the database: categories, and new words that the converter makes a file of. */
final class AddedWordsTest {
  private static final int CATEGORY = 300;
  private static final int MAINLAND = ChineseTypist.MAINLAND;
  private static final String MOUNTAIN = "大明山";

  public static void main(String[] arguments) throws Exception {
    Host.load();
    oddCalls();
    Databases.makeChinese(Path.of("mainland.ldb"), MAINLAND);
    Databases.makeChinese(Path.of("taiwan.ldb"), ChineseTypist.TAIWAN);
    Databases.makeCategory(Path.of("mountains.ldb"), CATEGORY);
    ChineseTypist.start("mainland.ldb");
    categories();
    converter();
    oddCalls();
    Check.finish();
  }

  private static int enable(int number, String file, String name, boolean on) {
    return OrbeDecoderService.nativeImPYMCHNEnableCDB(number, MAINLAND, file, name, on);
  }

  private static boolean isKnown(String phrase, String keys) {
    return ChineseTypist.candidatesFor(keys).contains(phrase);
  }

  private static void categories() throws Exception {
    final String file = "mountains.ldb";
    final List<String> without = ChineseTypist.candidatesFor("damingshan");
    Check.equal("install", 0, enable(CATEGORY, file, "mountains", true));
    Check.isTrue("its words are found", isKnown(MOUNTAIN, "damingshan"));
    Check.equal("it is there already", 1, enable(CATEGORY, file, "mountains", true));
    Check.equal("under another name it is read again", 0, enable(CATEGORY, file, null, true));
    Check.isTrue("and found", isKnown(MOUNTAIN, "damingshan"));
    Check.equal("remove", 0, enable(CATEGORY, file, null, false));
    Check.equal("as before", without, ChineseTypist.candidatesFor("damingshan"));

    Check.equal("never installed", 24, enable(CATEGORY, file, null, false));
    Check.equal("no file", 10, enable(CATEGORY, "nowhere.ldb", null, true));
    Check.equal("no name of a file", 1, enable(CATEGORY, null, null, true));
    Check.equal("not its number", 104, enable(CATEGORY + 1, file, null, true));
    Check.equal("no number of a category", 104, enable(7, file, null, true));
    Files.createDirectories(Path.of("assets/pymdb"));
    Files.copy(Path.of(file), Path.of("assets/pymdb/lake.ldb"));
    Check.equal("an asset", 0, enable(CATEGORY, "pymdb/lake.ldb", null, true));

    for (int i = 1; i < 8; ++i) {
      Databases.makeCategory(Path.of("more.ldb"), CATEGORY + i);
      Check.equal("category " + (i + 1), 0, enable(CATEGORY + i, "more.ldb", null, true));
    }
    Check.equal("a ninth", 1, enable(CATEGORY + 8, "more.ldb", null, true));
    OrbeDecoderService.nativeImPYMCHNLoadLDBNum(MAINLAND, true);
    Check.equal("another database comes without them", without, ChineseTypist.candidatesFor("damingshan"));
    Check.equal("and has room again", 0, enable(CATEGORY, file, null, true));
    OrbeDecoderService.nativeImPYMExit();
    ChineseTypist.start("mainland.ldb");
    Check.equal("so has a new start", without, ChineseTypist.candidatesFor("damingshan"));
  }

  private static void converter() throws Exception {
    final AssetManager assets = new AssetManager("assets");
    Check.equal("no database is named", 1, OrbeHotwordConvert.pymHotwordInit(assets));
    Check.equal("not ready", 2, OrbeHotwordConvert.pymHotwordAddMdbPhrase("号山", "HaoShan"));
    OrbeHotwordConvert.pymHotwordSetLDBFileName(MAINLAND, "mainland.ldb");
    OrbeHotwordConvert.pymHotwordSetLDBFileName(ChineseTypist.TAIWAN, "taiwan.ldb");
    for (int i = 0; i < 2; ++i) Check.equal("init", 0, OrbeHotwordConvert.pymHotwordInit(assets));

    Check.equal("nothing to write", 0, OrbeHotwordConvert.pymHotwordExport("none.txt"));
    Check.isTrue("no file", !Files.exists(Path.of("none.txt")));
    Check.equal("a new word", 0, OrbeHotwordConvert.pymHotwordAddMdbPhrase("号山", "HaoShan"));
    Check.equal("one with a wrong spelling", 0, OrbeHotwordConvert.pymHotwordAddMdbPhrase("山号", "Shan"));
    Check.equal("one that the database has", 43, OrbeHotwordConvert.pymHotwordAddMdbPhrase("中国", "ZhongGuo"));
    Check.equal("far too long", 27, OrbeHotwordConvert.pymHotwordAddMdbPhrase("山".repeat(257), null));
    Check.equal("to nowhere", 1, OrbeHotwordConvert.pymHotwordExport("nowhere/words.txt"));
    Check.equal("export", 0, OrbeHotwordConvert.pymHotwordExport("words.txt"));

    Check.isTrue("the input method doesn't know them", !isKnown("号山", "haoshan"));
    Check.equal("until it imports the file", 0, OrbeDecoderService.nativeImPYMImportMdb("words.txt"));
    Check.isTrue("then it does", isKnown("号山", "haoshan") && isKnown("山号", "shanhao"));
    Check.equal("delete it there", 0, OrbeHotwordConvert.pymHotwordDeletePhrase("号山", 0));
    Check.isTrue("gone", !isKnown("号山", "haoshan"));

    Check.equal("reset", 0, OrbeHotwordConvert.pymHotwordReset());
    Check.equal("import", 0, OrbeHotwordConvert.pymHotwordImport("words.txt"));
    Check.equal("export again", 0, OrbeHotwordConvert.pymHotwordExport("again.txt"));
    Check.equal("the same", Files.readString(Path.of("words.txt")), Files.readString(Path.of("again.txt")));
    Check.equal("another language", 0, OrbeHotwordConvert.pymHotwordSetLanguage("zh_TW"));
    Check.equal("starts empty", 0, OrbeHotwordConvert.pymHotwordExport("none.txt"));
    Check.isTrue("still no file", !Files.exists(Path.of("none.txt")));
    Check.equal("one without a file", 1, OrbeHotwordConvert.pymHotwordSetLanguage("zh_HK"));
    Check.equal("none at all", 1, OrbeHotwordConvert.pymHotwordSetLanguage("en_US"));
    for (int i = 0; i < 2; ++i) Check.equal("exit", 0, OrbeHotwordConvert.pymHotwordExit());
    Check.equal("nothing to reset", 1, OrbeHotwordConvert.pymHotwordReset());
  }

  /** Null texts and odd numbers give a status, whatever is loaded. */
  private static void oddCalls() {
    for (int number : new int[] {0, -1, 256, 65535, 65536 + CATEGORY, Integer.MIN_VALUE}) {
      for (boolean on : new boolean[] {true, false}) {
        Check.isTrue("category " + number, OrbeDecoderService.nativeImPYMCHNEnableCDB(number, number, null, null, on) != 0);
        Check.isTrue("of no file", OrbeDecoderService.nativeImPYMCHNEnableCDB(number, MAINLAND, "", "", on) != 0);
      }
      OrbeHotwordConvert.pymHotwordSetLDBFileName(number, null);
      Check.isTrue("delete nothing", OrbeHotwordConvert.pymHotwordDeletePhrase(null, number) != 0);
    }
    Check.isTrue("add nothing", OrbeHotwordConvert.pymHotwordAddMdbPhrase(null, null) != 0);
    Check.isTrue("export to nothing", OrbeHotwordConvert.pymHotwordExport(null) != 0);
    Check.isTrue("import nothing", OrbeHotwordConvert.pymHotwordImport(null) != 0);
    Check.isTrue("no language", OrbeHotwordConvert.pymHotwordSetLanguage(null) != 0);
  }
}
