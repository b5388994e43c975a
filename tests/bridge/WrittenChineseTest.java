import com.varnok.inputmethod.service.pym.OrbeDecoderService;
import java.nio.file.Path;
import java.util.List;

/** Characters by how they are written, and what comes next, on a database of a phone's size. */
final class WrittenChineseTest {
  private static final int ALL_CHOSEN = 101;
  private static final int COMPONENT_CHOSEN = 100;

  public static void main(String[] arguments) throws Exception {
    Host.load();
    Databases.makeLargeChinese(Path.of("mainland.ldb"));
    ChineseTypist.start("mainland.ldb");
    strokes();
    components();
    cangjie();
    nextWords();
    english();
    Check.finish();
  }

  private static void mode(int mode, boolean keypad) {
    Check.equal("mode " + mode, 0, OrbeDecoderService.nativeImPYMCHNSetInputMode(mode, keypad));
  }

  private static void strokes() {
    mode(ChineseTypist.STROKES, true);
    Check.equal("你", "你", ChineseTypist.candidatesFor("3235234").get(0));
    Check.equal("its strokes", "丿丨丿乛丨丿丶", OrbeDecoderService.nativeImPYMCHNGetSpell());
    Check.equal("any first stroke", "你", ChineseTypist.candidatesFor("6235234").get(0));
    Check.isTrue("its first half", ChineseTypist.candidatesFor("3235").contains("你"));
    Check.equal("no such key", "你", ChineseTypist.candidatesFor("32352348").get(0));
    Check.equal("as the beginning of a phrase", "你好", ChineseTypist.candidatesFor("3235234'53").get(0));
    Check.equal("takes all of it", ALL_CHOSEN, ChineseTypist.choose("你好"));

    final String keys = "25";
    final List<String> before = ChineseTypist.candidatesFor(keys);
    final String last = before.get(before.size() - 1);
    Check.equal("chosen", ALL_CHOSEN, ChineseTypist.choose(last));
    Check.isTrue("it stands higher the next time", ChineseTypist.candidatesFor(keys).indexOf(last) < before.indexOf(last));
  }

  private static void components() {
    ChineseTypist.candidatesFor("32");
    Check.equal("a component joins the input", COMPONENT_CHOSEN, ChineseTypist.choose("⺅"));
    Check.equal("alone", "⺅", OrbeDecoderService.nativeImPYMCHNGetSpell());
    Check.equal("the characters that have it", List.of("他", "你", "们", "什"), ChineseTypist.candidates(10));
    Check.equal("a stroke behind it", 0, ChineseTypist.type("52"));
    Check.equal("and one more", List.of("他"), ChineseTypist.candidates());
    for (int i = 0; i < 2; ++i) OrbeDecoderService.nativeImPYMCHNProcessBackspace();
    Check.equal("the strokes go first", "⺅", OrbeDecoderService.nativeImPYMCHNGetSpell());
    OrbeDecoderService.nativeImPYMCHNProcessBackspace();
    Check.equal("then the component", "", OrbeDecoderService.nativeImPYMCHNGetSpell());
  }

  private static void cangjie() {
    mode(ChineseTypist.CANGJIE, false);
    Check.equal("你", "你", ChineseTypist.candidatesFor("onf").get(0));
    Check.equal("its code", "人弓火", OrbeDecoderService.nativeImPYMCHNGetSpell());
    Check.equal("none has a z", 1, ChineseTypist.type("z"));
    ChineseTypist.candidatesFor("6");
    Check.equal("also behind a key of the phone", "你", ChineseTypist.candidatesFor("onf").get(0));
    mode(ChineseTypist.QUICK_CANGJIE, false);
    Check.isTrue("first and last letter", ChineseTypist.candidatesFor("of").contains("你"));

    mode(ChineseTypist.CANGJIE, true);
    OrbeDecoderService.nativeImPYMCHNReset();
    press("6", "人");  // the third letter of this key
    press("5", "人中");
    press("7", "人中尸");
    Check.equal("们", "们", ChineseTypist.candidates().get(0));
    Check.isTrue("a key without letters", ChineseTypist.type("0") != 0);
    Check.equal("changes nothing", "人中尸", OrbeDecoderService.nativeImPYMCHNGetSpell());
  }

  /** The same key again is its next letter. */
  private static void press(String key, String code) {
    int presses = 0;
    do {
      ChineseTypist.type(key);
    } while (++presses < 4 && !OrbeDecoderService.nativeImPYMCHNGetSpell().equals(code));
    Check.equal("pressed " + presses + " times", code, OrbeDecoderService.nativeImPYMCHNGetSpell());
  }

  private static void nextWords() {
    mode(ChineseTypist.PINYIN, false);
    ChineseTypist.candidatesFor("zhongguo");
    Check.equal("committed", ALL_CHOSEN, ChineseTypist.choose("中国"));
    Check.isTrue("the rest of a longer phrase", ChineseTypist.candidates().contains("人"));
    ChineseTypist.candidatesFor("nihao");
    ChineseTypist.choose("你好");
    Check.equal("punctuation", List.of("！", "，", "。"), ChineseTypist.candidates(3));
    Check.equal("can be chosen, too", ALL_CHOSEN, ChineseTypist.choose("！"));
    Check.equal("after text in the field", 0, OrbeDecoderService.nativeImPYMCHNPreparePrediction("你是中国"));
    Check.isTrue("as after a commit", ChineseTypist.candidates().contains("人"));
  }

  private static void english() {
    Check.isTrue("no English", !ChineseTypist.candidatesFor("hello").contains("hello"));
    Check.equal("both languages", 0, OrbeDecoderService.nativeImPYMCHNEnableBilingual(true));
    Check.equal("hello", "hello", ChineseTypist.candidatesFor("hello").get(0));
    Check.isTrue("a beginning", ChineseTypist.candidatesFor("wind").contains("window"));
    Check.equal("nihao", "你好", ChineseTypist.candidatesFor("nihao").get(0));
    Check.equal("within a sentence", "我爱hello", ChineseTypist.candidatesFor("woaihello").get(0));
    ChineseTypist.candidatesFor("nihaowindow");
    Check.equal("a piece of it", 0, ChineseTypist.choose("你好"));
    Check.equal("leaves the English", List.of("window"), ChineseTypist.candidates(1));
    ChineseTypist.candidatesFor("wowindowniˇ");
    Check.equal("before a typed tone", 0, ChineseTypist.choose("我"));
    Check.equal("it does so, too", List.of("window你"), ChineseTypist.candidates(1));
    Check.equal("one alone", 0, OrbeDecoderService.nativeImPYMCHNEnableBilingual(false));
    Check.isTrue("no English again", !ChineseTypist.candidatesFor("hello").contains("hello"));
  }
}
