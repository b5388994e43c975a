import com.varnok.inputmethod.service.pym.OrbeDecoderService;

/** Sentences are typed in pinyin, on a database of real size. */
final class Scene30Chinese {
  private static final int SHOWN = 8;

  public static void main(String[] arguments) {
    Host.load();
    ChineseTypist.start(System.getProperty("orbe.databases") + "/chinese.ldb");
    System.out.println("\nTyping pinyin; each key with its best candidates");
    for (String key : "nihao".split("")) {
      ChineseTypist.type(key);
      show();
    }
    System.out.println("Sentences");
    for (String keys : "mingtianwomenqubeijing jintiandetianqihenhao zhegeduoshaoqian".split(" ")) {
      OrbeDecoderService.nativeImPYMCHNReset();
      ChineseTypist.type(keys);
      show();
    }
    System.out.println("Piece by piece");
    OrbeDecoderService.nativeImPYMCHNReset();
    ChineseTypist.type("womendouxihuanchifan");
    for (String piece : new String[] {"我们", "都", "喜欢", "吃饭"}) {
      show();
      ChineseTypist.choose(piece);
    }
    System.out.println("  " + OrbeDecoderService.nativeImPYMCHNGetRefinedSpell());
    System.out.println("A name that no database has, before it was chosen once and after");
    for (int i = 0; i < 2; ++i) {
      OrbeDecoderService.nativeImPYMCHNReset();
      ChineseTypist.type("lixiaoyu");
      show();
      for (String character : new String[] {"李", "小", "雨"}) ChineseTypist.choose(character);
    }
  }

  private static void show() {
    System.out.println(String.format("  %-23s", OrbeDecoderService.nativeImPYMCHNGetSpell())
            + String.join("  ", ChineseTypist.candidates(SHOWN)));
  }
}
