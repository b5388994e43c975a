import com.varnok.inputmethod.dbmanager.hotword.OrbeHotwordConvert;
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
    anotherEdition();
    deletedWhereTheyAreForetold();
    besideShortSentences();
    ordersOfStrokes();
    damagedHead();
    OrbeDecoderService.nativeImPYMCHNFreeUdbBuf();
    emptiedDictionaries();
    damagedMakersText();
    makersPhrasesForAnotherDatabase();
    Check.finish();
  }

  private static String export() throws Exception {
    Check.equal("export", 0, OrbeDecoderService.nativeImPYMCHNExportUDB(MAINLAND, "words.txt"));
    return Files.readString(Path.of("words.txt"));
  }

  /** It numbers the characters in its own way. */
  private static void anotherEdition() throws Exception {
    ChineseTypist.candidatesFor("haoshan");
    ChineseTypist.choose("号");
    ChineseTypist.choose("山");
    final String learned = export();
    Check.isTrue("a phrase is learned", learned.contains("\t号山\t"));
    Databases.makeLargeChinese(Path.of("larger.ldb"));
    for (String edition : new String[] {"larger.ldb", "mainland.ldb"}) {
      OrbeDecoderService.nativeImPYMSetDBName(0, MAINLAND, edition);
      OrbeDecoderService.nativeImPYMCHNLoadLDBNum(MAINLAND, true);
      Check.equal("it alone is there with " + edition, learned, export());
    }
  }

  /** A phrase is offered before it is spelled to its end, and without its first characters behind these. */
  private static void deletedWhereTheyAreForetold() throws Exception {
    for (String chosen : new String[] {"", "号"}) {
      ChineseTypist.candidatesFor("haoshanda");
      for (String character : new String[] {"号", "山", "大"}) ChineseTypist.choose(character);
      Check.isTrue("learned", export().contains("\t号山大\t"));
      ChineseTypist.candidatesFor(chosen.isEmpty() ? "haoshan" : "hao");
      ChineseTypist.choose(chosen);
      final int index = ChineseTypist.candidates().indexOf("号山大".substring(chosen.length()));
      Check.isTrue("foretold behind " + chosen, index >= 0);
      Check.isTrue("deleted there", OrbeDecoderService.nativeImPYMCHNDelUDBPhrase(index));
      Check.isTrue("gone", !export().contains("\t号山大\t"));
    }
  }

  /** These come again by themselves, a name that was put together doesn't. */
  private static void besideShortSentences() throws Exception {
    ChineseTypist.candidatesFor("dahao");
    for (String character : new String[] {"大", "号"}) ChineseTypist.choose(character);
    final String[] words = {"women", "zhongguo", "gongzuo", "shijie", "beijing", "gongsi", "xianzai", "shenghuo"};
    for (int i = 0; i < 600; ++i) {
      ChineseTypist.candidatesFor(words[i % 8] + words[i / 8 % 8] + words[i / 64 % 8] + words[i / 512]);
      OrbeDecoderService.nativeImPYMCHNChoosePhrase(0);
    }
    Check.isTrue("a name stays beside hundreds of sentences", export().contains("\t大号\t"));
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

  /** Whichever byte of the head is bad, the phrases are read and written again. Its end opens the first phrase. */
  private static void damagedHead() throws Exception {
    final String head = "01\nany database\nany engine\n";
    final String phrase = "AP3C\t号山\thao.shan\t\n";
    for (int i = 0; i + 1 < head.length(); ++i) {
      for (char bad : new char[] {'#', '\t', '\n', 'E'}) {
        OrbeDecoderService.nativeImPYMExit();
        OrbeDecoderService.nativeImPYMCHNFreeUdbBuf();
        final byte[] text = (head.substring(0, i) + bad + head.substring(i + 1) + phrase + "E").getBytes("UTF-8");
        OrbeDecoderService.nativeImPYMCHNLoadExportUdb(MAINLAND, text, text.length);
        ChineseTypist.start("mainland.ldb");
        final String what = "with a bad byte " + i;
        Check.isTrue(what, ChineseTypist.candidatesFor("haoshan").contains("号山"));
        Check.isTrue("written " + what, export().endsWith(phrase + "E"));
      }
    }
  }

  /** What was taken out of a dictionary of the maker doesn't come back from the file that had it. */
  private static void emptiedDictionaries() throws Exception {
    OrbeHotwordConvert.pymHotwordSetLDBFileName(MAINLAND, "mainland.ldb");
    OrbeHotwordConvert.pymHotwordInit(null);
    OrbeHotwordConvert.pymHotwordAddMdbPhrase("山大", "ShanDa");
    Check.equal("the converter's", 0, OrbeHotwordConvert.pymHotwordExport("hotwords.txt"));
    OrbeHotwordConvert.pymHotwordReset();
    Check.equal("once it is empty", 0, OrbeHotwordConvert.pymHotwordExport("hotwords.txt"));
    Check.isTrue("has none", !Files.readString(Path.of("hotwords.txt")).contains("山大"));

    for (boolean reset : new boolean[] {true, false}) {
      OrbeDecoderService.nativeImPYMAddMdb("山大", "ShanDa");
      Check.equal("the input method's", 0, OrbeDecoderService.nativeImPYMExportMdb("maker.txt"));
      OrbeDecoderService.nativeImPYMCHNLoadLDBNum(MAINLAND, true);
      Check.equal("before it is filled again", 0, OrbeDecoderService.nativeImPYMExportMdb("maker.txt"));
      Check.isTrue("the file has what it had", Files.readString(Path.of("maker.txt")).contains("山大"));
      OrbeDecoderService.nativeImPYMImportMdb("maker.txt");
      Check.equal("emptied", 0,
          reset ? OrbeDecoderService.nativeImPYMResetMdb() : OrbeDecoderService.nativeImPYMDeleteMdb("山大"));
      Check.equal("and written", 0, OrbeDecoderService.nativeImPYMExportMdb("maker.txt"));
      Check.isTrue("so is the file", !Files.readString(Path.of("maker.txt")).contains("山大"));
    }
  }

  /** What couldn't be read of a text is no reason to write it anew without its phrases. */
  private static void damagedMakersText() throws Exception {
    final Path file = Path.of("maker.txt");
    OrbeDecoderService.nativeImPYMResetMdb();
    for (String phrase : new String[] {"山大", "大山", "山山"}) {
      Check.equal(phrase, 0, OrbeDecoderService.nativeImPYMAddMdb(phrase, ""));
    }
    OrbeDecoderService.nativeImPYMExportMdb("maker.txt");
    final String whole = Files.readString(file);

    OrbeDecoderService.nativeImPYMResetMdb();
    Files.move(file, Path.of("away.txt"));
    Check.equal("it is out of reach", 1, OrbeDecoderService.nativeImPYMImportMdb("maker.txt"));
    Files.move(Path.of("away.txt"), file);
    OrbeDecoderService.nativeImPYMExportMdb("maker.txt");
    Check.equal("it stays for the next time", whole, Files.readString(file));

    for (String bad : new String[] {"01", "\t大山"}) {
      OrbeDecoderService.nativeImPYMResetMdb();
      Files.writeString(file, whole.replaceFirst(bad, "#"));
      Check.isTrue("not all is read", OrbeDecoderService.nativeImPYMImportMdb("maker.txt") != 0);
      OrbeDecoderService.nativeImPYMExportMdb("maker.txt");
      final String written = Files.readString(file);
      Check.isTrue("but what is whole", written.contains("\t山大\t") && written.contains("\t山山\t"));
    }
  }

  /** A file that serves several databases keeps the phrases that one of them has no characters for. */
  private static void makersPhrasesForAnotherDatabase() throws Exception {
    final Path file = Path.of("maker.txt");
    final String foreign = "UP01\t龘龘\tda.da\t\n";
    final String text = "01\n\n\nUP01\t山大\tshan.da\t\n" + foreign + "E";
    Files.writeString(file, text);
    OrbeDecoderService.nativeImPYMResetMdb();
    OrbeHotwordConvert.pymHotwordReset();
    for (int time = 1; time <= 2; ++time) {
      Check.equal("read", 0, OrbeDecoderService.nativeImPYMImportMdb("maker.txt"));
      Check.equal("written", 0, OrbeDecoderService.nativeImPYMExportMdb("maker.txt"));
      Check.isTrue("the input method's, once", Files.readString(file).endsWith("\tshan.da\t\n" + foreign + "E"));
      Check.equal("read", 0, OrbeHotwordConvert.pymHotwordImport("maker.txt"));
      Check.equal("written", 0, OrbeHotwordConvert.pymHotwordExport("maker.txt"));
      Check.isTrue("the converter's, once", Files.readString(file).endsWith("\tshan.da\t\n" + foreign + "E"));
    }
    OrbeDecoderService.nativeImPYMDeleteMdb("龘龘");
    OrbeDecoderService.nativeImPYMExportMdb("maker.txt");
    Check.isTrue("until it is deleted", !Files.readString(file).contains("龘龘"));

    final String other = "UP01\t龗龗\tling.ling\t\n";
    Files.writeString(file, "01\n\n\n" + foreign + other + "E");
    OrbeDecoderService.nativeImPYMCHNLoadLDBNum(MAINLAND, true);
    Check.equal("none of the file's phrases is for this database", 0, OrbeDecoderService.nativeImPYMImportMdb("maker.txt"));
    OrbeDecoderService.nativeImPYMDeleteMdb("龘龘");
    Check.equal("written", 0, OrbeDecoderService.nativeImPYMExportMdb("maker.txt"));
    final String written = Files.readString(file);
    Check.isTrue("without the deleted one alone", !written.contains("龘龘") && written.contains(other));
  }
}
