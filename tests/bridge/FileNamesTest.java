import android.content.res.AssetManager;
import com.varnok.inputmethod.dbmanager.hotword.OrbeHotwordConvert;
import com.varnok.inputmethod.service.pym.OrbeDecoderService;
import java.io.File;
import java.nio.file.Files;
import java.nio.file.Path;

/** Files are found and written under the names that Java has for them, whatever characters these are made of. */
final class FileNamesTest {
  private static final int CATEGORY = 300;
  private static final String FOLDER = "字 é 😀/";

  public static void main(String[] arguments) throws Exception {
    Host.load();
    Databases.makeEnglish(Path.of("english"), "the", "to");
    Databases.makeChinese(Path.of("chinese"), ChineseTypist.MAINLAND);
    Databases.makeCategory(Path.of("category"), CATEGORY);
    Files.createDirectories(Path.of(FOLDER + "pymdb"));
    for (String name : new String[] {"english", "chinese", "category"}) {
      Files.move(Path.of(name), Path.of(FOLDER + name));
    }
    Files.move(Path.of(FOLDER + "english"), Path.of(FOLDER + "pymdb/𝄞"));

    read();
    written();
    Check.finish();
  }

  private static void read() {
    ChineseTypist.start(FOLDER + "chinese");
    Check.equal("a database", "你好", ChineseTypist.candidatesFor("nihao").get(0));
    final String category = FOLDER + "category";
    Check.equal("a category", 0,
        OrbeDecoderService.nativeImPYMCHNEnableCDB(CATEGORY, ChineseTypist.MAINLAND, category, "😀", true));
    OrbeDecoderService.nativeImPYMInit(new AssetManager(FOLDER), '\0', '\0');
    OrbeDecoderService.nativeImPYMSetDBName(0, EnglishTypist.ENGLISH, "𝄞");
    Check.equal("an asset", 0, OrbeDecoderService.nativePYMAWSetInputLanguage(false));
    OrbeDecoderService.nativeImPYMCHNLoadLDBNum(ChineseTypist.MAINLAND, false);
    OrbeHotwordConvert.pymHotwordSetLDBFileName(ChineseTypist.MAINLAND, FOLDER + "chinese");
    Check.equal("the converter's database", 0, OrbeHotwordConvert.pymHotwordInit(null));
  }

  private interface Call {
    int on(String path);
  }

  private static void written() {
    OrbeDecoderService.nativeImPYMAddMdb("号山", "HaoShan");
    OrbeHotwordConvert.pymHotwordAddMdbPhrase("号山", "HaoShan");
    final Call[] exports = {
      OrbeDecoderService::nativeImPYMKORExportUDB,
      path -> OrbeDecoderService.nativeImPYMCHNExportUDB(ChineseTypist.MAINLAND, path),
      OrbeDecoderService::nativeImPYMExportMdb,
      OrbeHotwordConvert::pymHotwordExport,
    };
    for (int i = 0; i < exports.length; ++i) {
      for (String name : new String[] {FOLDER + "😀w", "half a pair \ud83d", "another \ude00\ud83d"}) {
        Check.equal(name + " by export " + i, 0, exports[i].on(name));
        Check.isTrue("Java finds it", new File(name).delete());
      }
      Check.equal("no file has this name", 1, exports[i].on("words\0.txt"));
      Check.isTrue("nor a part of it", !new File("words").exists());
    }
    Check.equal("export", 0, OrbeDecoderService.nativeImPYMExportMdb(FOLDER + "😀"));
    Check.equal("import", 0, OrbeDecoderService.nativeImPYMImportMdb(FOLDER + "😀"));
    Check.equal("and for the converter", 0, OrbeHotwordConvert.pymHotwordImport(FOLDER + "😀"));
  }
}
