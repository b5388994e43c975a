import com.varnok.inputmethod.service.pym.OrbeDecoderService;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.List;

/** Chinese phrases from keys, one keyboard after the other. */
final class ChineseTest {
  private static final int ALL_CHOSEN = 101;
  private static final int NOT_BUILDABLE = 43;

  public static void main(String[] arguments) throws Exception {
    Host.load();
    Databases.makeChinese(Path.of("mainland.ldb"), ChineseTypist.MAINLAND);
    Databases.makeChinese(Path.of("taiwan.ldb"), ChineseTypist.TAIWAN);
    Databases.makeEnglish(Path.of("english.ldb"));
    ChineseTypist.start("mainland.ldb");
    OrbeDecoderService.nativeImPYMSetDBName(0, ChineseTypist.TAIWAN, "taiwan.ldb");
    OrbeDecoderService.nativeImPYMSetDBName(0, EnglishTypist.ENGLISH, "english.ldb");

    pinyin();
    pieces();
    prefixes();
    otherKeyboards();
    bopomofo();
    besideEnglish();
    beforeLayout();
    learned();
    unreadable();
    makersPhrases();
    taps();
    OrbeDecoderService.nativeImPYMExit();
    Check.equal("nothing after the end", List.of(), ChineseTypist.candidatesFor("ni"));
    Check.finish();
  }

  private static void pinyin() {
    Check.equal("nihao", "你好", ChineseTypist.candidatesFor("nihao").get(0));
    Check.equal("its spelling", "NiHao", OrbeDecoderService.nativeImPYMCHNGetSpell());
    Check.equal("chosen", ALL_CHOSEN, OrbeDecoderService.nativeImPYMCHNChoosePhrase(0));
    Check.equal("the phrase stands as the spelling", "你好", OrbeDecoderService.nativeImPYMCHNGetRefinedSpell());
    Check.equal("and the input is empty", "", OrbeDecoderService.nativeImPYMCHNGetSpell());

    Check.equal("initials", "你好", ChineseTypist.candidatesFor("nh").get(0));
    Check.isTrue("a delimiter", ChineseTypist.candidatesFor("xi'an").contains("西安"));
    Check.isTrue("zongguo is not zhongguo", !ChineseTypist.candidatesFor("zongguo").contains("中国"));
    OrbeDecoderService.nativeImPYMCHNPYEnableMohuPairs(1);
    Check.equal("unless z and zh are one", "中国", ChineseTypist.candidatesFor("zongguo").get(0));
    OrbeDecoderService.nativeImPYMCHNPYEnableMohuPairs(0);
    Check.isTrue("no key", ChineseTypist.type("A") != 0);
    Check.equal("a key that isn't there leaves the input", "ZongGuo", OrbeDecoderService.nativeImPYMCHNGetSpell());
  }

  private static void pieces() {
    ChineseTypist.candidatesFor("womenqubeijing");
    Check.equal("the first piece", 0, ChineseTypist.choose("我们"));
    Check.equal("stands before the rest", "我们QuBeiJing", OrbeDecoderService.nativeImPYMCHNGetSpell());
    Check.equal("which has a list of its own", 0, ChineseTypist.choose("去"));
    Check.equal("keys taken", 7, OrbeDecoderService.nativeImPYMCHNGetSelectionLength());
    OrbeDecoderService.nativeImPYMCHNProcessBackspace();
    Check.equal("a backspace takes the last choice back", "我们QuBeiJing", OrbeDecoderService.nativeImPYMCHNGetSpell());
    ChineseTypist.choose("去");
    Check.equal("the last piece", ALL_CHOSEN, ChineseTypist.choose("北京"));
    Check.equal("the whole", "我们去北京", OrbeDecoderService.nativeImPYMCHNGetRefinedSpell());

    ChineseTypist.candidatesFor("ni");
    for (int i = 0; i < 3; ++i) OrbeDecoderService.nativeImPYMCHNProcessBackspace();
    Check.equal("backspaces empty the input", "", OrbeDecoderService.nativeImPYMCHNGetSpell());
  }

  private static void prefixes() {
    final List<String> all = ChineseTypist.candidatesFor("xian");
    Check.equal("readings of the start", 3, OrbeDecoderService.nativeImPYMCHNGetPrefixCount());
    Check.equal("the last", "Xi", OrbeDecoderService.nativeImPYMCHNGetPrefix(2));
    Check.equal("none behind it", "", OrbeDecoderService.nativeImPYMCHNGetPrefix(3));
    Check.equal("xi is chosen", 0, OrbeDecoderService.nativeImPYMCHNSetActivePrefix(2));
    Check.isTrue("characters read so", ChineseTypist.candidates().contains("西"));
    Check.isTrue("and no others", !ChineseTypist.candidates().contains("先"));
    Check.equal("no such prefix", 7, OrbeDecoderService.nativeImPYMCHNSetActivePrefix(9));
    Check.equal("without it", all, ChineseTypist.candidatesFor("xian"));
  }

  private static void otherKeyboards() {
    Check.equal("the phone's keypad", 0, OrbeDecoderService.nativeImPYMCHNSetInputMode(ChineseTypist.PINYIN, true));
    Check.equal("6 4 4 2 6", "你好", ChineseTypist.candidatesFor("64426").get(0));
    Check.equal("double pinyin", 0, OrbeDecoderService.nativeImPYMCHNSetInputMode(ChineseTypist.DOUBLE_PINYIN, false));
    ChineseTypist.candidatesFor("\uf249");
    Check.equal("its spelling", "Zh", OrbeDecoderService.nativeImPYMCHNGetSpell());
    Check.equal("an initial alone", "Zh", OrbeDecoderService.nativeImPYMCHNGetDoublePYLastInitial());
    Check.equal("a mode that nobody has", 1, OrbeDecoderService.nativeImPYMCHNSetInputMode(7, false));
    Check.equal("pinyin again", 0, OrbeDecoderService.nativeImPYMCHNSetInputMode(ChineseTypist.PINYIN, false));
    ChineseTypist.candidatesFor("bei5");
    OrbeDecoderService.nativeImPYMCHNProcessBackspace();
    ChineseTypist.type("mi");
    Check.equal("letters behind a digit are no keys of the phone", "BeiMi", OrbeDecoderService.nativeImPYMCHNGetSpell());
    Check.equal("with traces", 0, OrbeDecoderService.nativeImPYMCHNSetInputMode(ChineseTypist.TRACE, false));
    final List<String> offered = ChineseTypist.candidatesFor("bei");
    ChineseTypist.type("6");
    Check.equal("a key of the phone doesn't bring its keypad", offered, ChineseTypist.candidatesFor("bei"));
    OrbeDecoderService.nativeImPYMCHNSetInputMode(ChineseTypist.PINYIN, false);
    Check.equal("ni", "你", ChineseTypist.candidatesFor("ni").get(0));
  }

  private static void bopomofo() {
    OrbeDecoderService.nativeImPYMCHNLoadLDBNum(ChineseTypist.TAIWAN, false);
    Check.equal("bopomofo", 0, OrbeDecoderService.nativeImPYMCHNSetInputMode(ChineseTypist.BOPOMOFO, false));
    Check.equal("with tones", "你好", ChineseTypist.candidatesFor("ㄋㄧˇㄏㄠˇ").get(0));
    Check.equal("a tone without a syllable", NOT_BUILDABLE, status("*"));

    ChineseTypist.candidatesFor("ㄏㄠ");
    final String[] readings = {"好", "号", "好", "好", "好"};  // tones 1 to 4, then 1 again
    for (int i = 0; i < readings.length; ++i) {
      Check.equal("the tone key", 0, ChineseTypist.type("*"));
      Check.equal("reading " + i, readings[i], ChineseTypist.candidates().get(0));
    }
    Check.equal("a traditional form", "國", OrbeDecoderService.nativeImPYMCHNSimplifiedToTraditional('国', (byte) 1));
    Check.equal("never more than the one", "国", OrbeDecoderService.nativeImPYMCHNTraditionalToSimplified('國', (byte) 9));
  }

  private static int status(String key) {
    OrbeDecoderService.nativeImPYMCHNReset();
    return ChineseTypist.type(key);
  }

  /** One database is held at a time; each language takes its own back. */
  private static void besideEnglish() {
    for (int round = 0; round < 2; ++round) {
      Check.equal("English", 0, OrbeDecoderService.nativePYMAWSetInputLanguage(false));
      Check.isTrue("the", EnglishTypist.candidatesFor("th").contains("the"));
      Check.equal("Chinese is away", List.of(), ChineseTypist.candidatesFor("ni"));
      Check.equal("z and zh shall be one", 0, OrbeDecoderService.nativeImPYMCHNPYEnableMohuPairs(1));
      OrbeDecoderService.nativeImPYMCHNLoadLDBNum(ChineseTypist.MAINLAND, false);
      Check.equal("and are, once Chinese is back", "中国", ChineseTypist.candidatesFor("zongguo").get(0));
      OrbeDecoderService.nativeImPYMCHNPYEnableMohuPairs(0);
      Check.isTrue("nihao", ChineseTypist.candidatesFor("nihao").contains("你好"));
      Check.isTrue("English keys bring English back", EnglishTypist.candidatesFor("th").contains("the"));
    }
  }

  /** The service may start before the keyboard has its height on the screen. */
  private static void beforeLayout() {
    for (int height : new int[] {0, 3, 660}) {
      OrbeDecoderService.nativeImPYMCHNSetSKBValue(1080, height);
      OrbeDecoderService.nativePYMAWSetSKBValue(1080, height);
      ChineseTypist.start("mainland.ldb");
      Check.isTrue("nihao on a height of " + height, ChineseTypist.candidatesFor("nihao").contains("你好"));
      EnglishTypist.start("english.ldb");
      Check.isTrue("and the", EnglishTypist.candidatesFor("th").contains("the"));
    }
  }

  /** A phrase that no database has, put together from characters. */
  private static void learned() throws Exception {
    final String keys = "haodashan";
    OrbeDecoderService.nativeImPYMCHNLoadLDBNum(ChineseTypist.MAINLAND, true);
    OrbeDecoderService.nativeImPYMCHNLoadLDBNum(7, true);  // no database
    Check.equal("the one before stays", "好", ChineseTypist.candidatesFor("hao").get(0));
    Check.isTrue("not known", !ChineseTypist.candidatesFor(keys).contains("号大山"));
    for (String character : new String[] {"号", "大", "山"}) ChineseTypist.choose(character);
    Check.isTrue("known the next time", ChineseTypist.candidatesFor(keys).subList(0, 2).contains("号大山"));

    final Path file = Path.of("words.txt");
    Check.equal("export", 0, OrbeDecoderService.nativeImPYMCHNExportUDB(ChineseTypist.MAINLAND, file.toString()));
    Check.equal("to nowhere", 1, OrbeDecoderService.nativeImPYMCHNExportUDB(ChineseTypist.MAINLAND, "nowhere/words"));
    final byte[] words = Files.readAllBytes(file);
    OrbeDecoderService.nativeImPYMExit();
    Check.equal("export after the end", 0, OrbeDecoderService.nativeImPYMCHNExportUDB(ChineseTypist.MAINLAND, "late.txt"));
    Check.equal("the same", words, Files.readAllBytes(Path.of("late.txt")));
    ChineseTypist.start("mainland.ldb");
    Check.isTrue("known after the end and a start", ChineseTypist.candidatesFor(keys).contains("号大山"));
    OrbeDecoderService.nativeImPYMExit();
    OrbeDecoderService.nativeImPYMCHNFreeUdbBuf();  // as in a new process
    ChineseTypist.start("mainland.ldb");
    Check.isTrue("gone with the memory", !ChineseTypist.candidatesFor(keys).contains("号大山"));
    Check.isTrue("load", OrbeDecoderService.nativeImPYMCHNLoadExportUdb(ChineseTypist.MAINLAND, words, words.length));
    OrbeDecoderService.nativeImPYMCHNLoadLDBNum(ChineseTypist.MAINLAND, false);
    Check.isTrue("known again", ChineseTypist.candidatesFor(keys).subList(0, 2).contains("号大山"));

    final int index = ChineseTypist.candidates().indexOf("号大山");
    Check.isTrue("delete", OrbeDecoderService.nativeImPYMCHNDelUDBPhrase(index));
    for (int round = 0; round < 2; ++round) {
      Check.isTrue("gone for good", !ChineseTypist.candidatesFor(keys).contains("号大山"));
      OrbeDecoderService.nativeImPYMCHNExportUDB(ChineseTypist.MAINLAND, file.toString());
      OrbeDecoderService.nativeImPYMCHNLoadLDBNum(ChineseTypist.MAINLAND, false);
    }
  }

  /** Lines of a text that this database can't read wait for one that can, until the user deletes their phrase. */
  private static void unreadable() throws Exception {
    final Path file = Path.of("unreadable.txt");
    OrbeDecoderService.nativeImPYMCHNExportUDB(ChineseTypist.MAINLAND, file.toString());
    final String unknown = "AP3C\t齉山\tnang.shan\t\n";
    final String misread = "UP3C\t山号\tshan.da\t\n";
    final String known = "UP3C\t山号\tshan.hao\t\n";
    final String text = Files.readString(file);
    final String broken = "UP\n";
    final byte[] words =
        (text.substring(0, text.length() - 1) + unknown + misread + broken + known + "E").getBytes("UTF-8");
    Check.isTrue("load", OrbeDecoderService.nativeImPYMCHNLoadExportUdb(ChineseTypist.MAINLAND, words, words.length));
    for (int round = 0; round < 2; ++round) {
      OrbeDecoderService.nativeImPYMCHNLoadLDBNum(ChineseTypist.MAINLAND, false);
      OrbeDecoderService.nativeImPYMCHNExportUDB(ChineseTypist.MAINLAND, file.toString());
      final String written = Files.readString(file);
      Check.equal("written once", 2, written.split(unknown, -1).length);
      Check.isTrue("the misread one, too", written.contains(misread));
    }
    final int index = ChineseTypist.candidatesFor("shanhao").indexOf("山号");
    Check.isTrue("delete", OrbeDecoderService.nativeImPYMCHNDelUDBPhrase(index));
    OrbeDecoderService.nativeImPYMCHNExportUDB(ChineseTypist.MAINLAND, file.toString());
    Check.isTrue("deleted in every reading", !Files.readString(file).contains("山号"));
    Check.isTrue("the other still waits", Files.readString(file).endsWith(unknown + "E"));
  }

  private static void makersPhrases() {
    final String file = "maker.txt";
    Check.equal("nothing to say", 1, OrbeDecoderService.nativeImPYMAddMdb("", "HaoShan"));
    Check.equal("a phrase of the maker", 0, OrbeDecoderService.nativeImPYMAddMdb("号山", "HaoShan"));
    Check.isTrue("is offered", ChineseTypist.candidatesFor("haoshan").contains("号山"));
    Check.equal("export", 0, OrbeDecoderService.nativeImPYMExportMdb(file));
    Check.equal("reset", 0, OrbeDecoderService.nativeImPYMResetMdb());
    Check.isTrue("gone", !ChineseTypist.candidatesFor("haoshan").contains("号山"));
    Check.equal("import", 0, OrbeDecoderService.nativeImPYMImportMdb(file));
    Check.isTrue("back", ChineseTypist.candidatesFor("haoshan").contains("号山"));
    Check.equal("delete", 0, OrbeDecoderService.nativeImPYMDeleteMdb("号山"));
    Check.isTrue("gone again", !ChineseTypist.candidatesFor("haoshan").contains("号山"));
    Check.equal("no file", 1, OrbeDecoderService.nativeImPYMImportMdb("nowhere"));
  }

  /** A tap may mean any key near it. */
  private static void taps() throws Exception {
    Files.write(
        Path.of("tapped.txt"),
        List.of("我 wo3 340000", "在 zai4 590000", "爱 ai4 30000", "害 hai4 9000", "怕 pa4 8000", "害怕我 hai'pa'wo 600",
            "how 1800"));
    Databases.run("make_chinese_database", "tapped.txt", "tapped.ldb");
    ChineseTypist.start("tapped.ldb");
    OrbeDecoderService.nativeImPYMCHNSetSKBValue(Tracer.WIDTH, Tracer.HEIGHT);
    final Tracer thumb = new Tracer(0, 1, List.of("how"));
    final int[] a = thumb.key('a');
    final int[] z = thumb.key('z');
    thumb.keys.add(new int[] {2 * z[0] - z[2] - 1, z[1], z[0] - 1, z[3], 2, '\''});
    thumb.describe();

    OrbeDecoderService.nativeImPYMCHNEnableBilingual(true);
    for (char letter : "how".toCharArray()) {
      final int[] key = thumb.key(letter);
      OrbeDecoderService.nativeProcessTap(middle(key, 0), middle(key, 1));
    }
    Check.equal("an English word", List.of("how", "害怕我"), ChineseTypist.candidates(2));
    OrbeDecoderService.nativeImPYMCHNEnableBilingual(false);

    Check.equal("a z on the separator's edge", "WoZai", spelling(z[0] - 10, middle(z, 1), "ai"));
    Check.equal("an a", "WoAi", spelling(middle(a, 0), a[3] + 10, "i"));
    Check.equal("a separator further in", "Wo'Ai", spelling(z[0] - 30, middle(z, 1), "ai"));
  }

  /** Across, or down with 1. */
  private static int middle(int[] key, int way) {
    return (key[way] + key[way + 2]) / 2;
  }

  /** Of "wo", a tap, and what is typed behind it. */
  private static String spelling(int x, int y, String behind) {
    ChineseTypist.candidatesFor("wo");
    OrbeDecoderService.nativeProcessTap(x, y);
    ChineseTypist.type(behind);
    return OrbeDecoderService.nativeImPYMCHNGetSpell();
  }
}
