import android.content.res.AssetManager;
import com.varnok.inputmethod.dbmanager.hotword.OrbeHotwordConvert;
import com.varnok.inputmethod.service.pym.OrbeDecoderService;

/** Characters by strokes and by Cangjie codes, the next word before it is typed, and words that are added. */
final class Scene32WrittenChinese {
  private static final int SHOWN = 10;
  private static final int PLACES = 300;

  public static void main(String[] arguments) {
    Host.load();
    final String databases = System.getProperty("orbe.databases");
    ChineseTypist.start(databases + "/chinese.ldb");

    System.out.println("\nStrokes on the keypad: 1 to 5, 6 for any, ' between characters");
    OrbeDecoderService.nativeImPYMCHNSetInputMode(ChineseTypist.STROKES, true);
    for (String keys : new String[] {"32", "3235234", "3266", "45'3", "4'3'3"}) show(keys);
    System.out.println("A component in place of its strokes, then one stroke more");
    ChineseTypist.candidatesFor("32");
    ChineseTypist.choose("⺅");
    show();
    ChineseTypist.type("5");
    show();

    System.out.println("Cangjie: the whole code, or its first and last letter");
    OrbeDecoderService.nativeImPYMCHNSetInputMode(ChineseTypist.CANGJIE, false);
    for (String keys : new String[] {"o", "on", "onf"}) show(keys);
    OrbeDecoderService.nativeImPYMCHNSetInputMode(ChineseTypist.QUICK_CANGJIE, false);
    show("of");

    System.out.println("What may follow, before a key is pressed");
    OrbeDecoderService.nativeImPYMCHNSetInputMode(ChineseTypist.PINYIN, false);
    ChineseTypist.candidatesFor("zhongguo");
    for (String word : new String[] {"中国", "人"}) {
      ChineseTypist.choose(word);
      System.out.println(String.format("  %-16s", word + " …") + String.join("  ", ChineseTypist.candidates(SHOWN)));
    }

    System.out.println("English among Chinese");
    OrbeDecoderService.nativeImPYMCHNEnableBilingual(true);
    for (String keys : new String[] {"computer", "thank", "woaimusic"}) show(keys);
    OrbeDecoderService.nativeImPYMCHNEnableBilingual(false);

    System.out.println("A list of places is installed: before and after");
    show("zhengyangmen");
    OrbeDecoderService.nativeImPYMCHNEnableCDB(PLACES, ChineseTypist.MAINLAND, databases + "/chinese_places.ldb", "places", true);
    show("zhengyangmen");

    System.out.println("A new word comes as a file: before and after");
    show("yunyangmao");
    OrbeHotwordConvert.pymHotwordSetLDBFileName(ChineseTypist.MAINLAND, databases + "/chinese.ldb");
    OrbeHotwordConvert.pymHotwordInit(new AssetManager("assets"));
    OrbeHotwordConvert.pymHotwordAddMdbPhrase("云养猫", "YunYangMao");
    OrbeHotwordConvert.pymHotwordExport("new words.txt");
    OrbeHotwordConvert.pymHotwordExit();
    OrbeDecoderService.nativeImPYMImportMdb("new words.txt");
    show("yunyangmao");
  }

  private static void show(String keys) {
    OrbeDecoderService.nativeImPYMCHNReset();
    ChineseTypist.type(keys);
    show();
  }

  private static void show() {
    System.out.println(String.format("  %-16s", OrbeDecoderService.nativeImPYMCHNGetSpell())
            + String.join("  ", ChineseTypist.candidates(SHOWN)));
  }
}
