import com.varnok.inputmethod.service.pym.OrbeDecoderService;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.ArrayList;
import java.util.Arrays;
import java.util.Collections;
import java.util.List;
import java.util.Random;

/** Words drawn over a keyboard that Java describes, and what the taps on it teach. */
final class TraceTest {
  private static final int SPELLINGS = 1505;
  private static final Path MODEL = Host.device("/data/data/com.varnok.inputmethod/KLN.kln");

  public static void main(String[] arguments) throws Exception {
    Host.load();
    final List<String> words = new ArrayList<>(commonWords());
    words.add(100, "hello");
    Databases.makeEnglish(Path.of("english.ldb"), words.toArray(new String[0]));
    Databases.makeChinese(Path.of("chinese.ldb"), ChineseTypist.MAINLAND);
    Databases.makeSpellings(Path.of("spellings.ldb"));
    Files.createDirectories(MODEL.getParent());
    Check.equal("a trace before the start", 2, Tracer.draw(new int[] {0, 0, 500, 100}));
    Check.equal("a keyboard before the start", 2, OrbeDecoderService.nativeITraceKDBInit());
    english();
    habits();
    accuracy();
    wideKeys();
    keys();
    capitals();
    learning();
    chinese();
    damaged();
    Check.finish();
  }

  private static List<String> commonWords() throws Exception {
    return Files.readAllLines(Path.of(System.getProperty("orbe.source"), "tools/english_words.txt"));
  }

  private static void startEnglish() {
    EnglishTypist.start("english.ldb");
    OrbeDecoderService.nativePYMAWSetSKBValue(Tracer.WIDTH, Tracer.HEIGHT);
    OrbeDecoderService.nativePYMAWSetInputMode(6, false);
  }

  private static void english() throws Exception {
    startEnglish();
    final Tracer tracer = new Tracer(0.1, 1, List.of("hello", "world", "dont", "to"));
    Check.equal("the keyboard", 0, tracer.describe());
    Check.equal("a trace", 0, Tracer.draw(tracer.paths.get(0)));
    Check.equal("says hello", "hello", EnglishTypist.candidates().get(0));
    Check.isTrue("which can be chosen", EnglishTypist.choose("hello"));
    Tracer.draw(tracer.paths.get(1));
    Check.equal("the next word", "world", EnglishTypist.candidates().get(0));
    EnglishTypist.choose("world");
    Tracer.draw(tracer.paths.get(2));
    Check.equal("an apostrophe needs no key", "don't", EnglishTypist.candidates().get(0));
    EnglishTypist.choose("don't");
    Tracer.draw(tracer.paths.get(3));
    Check.isTrue("a letter drawn once may be two", EnglishTypist.candidates().subList(0, 3).contains("too"));
    OrbeDecoderService.nativePYMAWClearInput();

    Tracer.draw(tracer.paths.get(0));
    EnglishTypist.type("-w");
    Check.equal("a mark and more behind a drawn word", "hello-w", EnglishTypist.candidates().get(0));
    for (int i = 0; i < 12; ++i) OrbeDecoderService.nativePYMAWDelSearch();
    Check.equal("can be taken back to the last letter", 0, OrbeDecoderService.nativePYMAWGetNumSymbs());
  }

  /** People don't go straight from key to key. */
  private static void habits() throws Exception {
    final String[][] hurried = {{"becase", "because"}, {"pople", "people"}, {"thught", "thought"}};
    final List<String> circled = List.of("add", "too", "agree", "off");
    final Tracer tracer = new Tracer(0, 1, circled);
    Check.equal("in an arc above the keys", "or", firstFor(arc(tracer.key('o'), tracer.key('r'))));
    for (int i = 0; i < circled.size(); ++i) {
      Check.equal("a circle at the end", circled.get(i), firstFor(Tracer.circled(tracer.paths.get(i))));
    }
    final int[] something = new Tracer(0, 1, List.of("something")).paths.get(0);
    Check.equal("as slowly as can be", "something", firstFor(Tracer.slowly(something)));
    Check.equal("and trembling", "something", firstFor(Tracer.trembling(Tracer.slowly(something))));
    final int[] seen = new Tracer(0, 1, List.of("seen")).paths.get(0);
    Check.equal("beyond the last letter", "seen", firstFor(Tracer.tooFar(seen, 90)));
    final int[] in = new Tracer(0, 1, List.of("in")).paths.get(0);
    Check.equal("onto the space bar", "in", firstFor(Tracer.tooFar(in, 120)));
    for (String[] words : hurried) {
      Check.equal("one vowel of two", words[1], firstFor(new Tracer(0, 1, List.of(words[0])).paths.get(0)));
    }
  }

  private static String firstFor(int[] path) {
    OrbeDecoderService.nativePYMAWClearInput();
    Tracer.draw(path);
    final String first = EnglishTypist.candidates().get(0);
    OrbeDecoderService.nativePYMAWClearInput();
    return first;
  }

  /** From one key of the first row to another. */
  private static int[] arc(int[] from, int[] to) {
    final int steps = 20;
    final int[] path = new int[2 * steps + 2];
    for (int i = 0; i <= steps; ++i) {
      path[2 * i] = (from[0] + from[2] + (to[0] - from[0]) * 2 * i / steps) / 2;
      path[2 * i + 1] = (from[1] + from[3]) / 2 - 2 * i * (steps - i);
    }
    return path;
  }

  /** On a small list, so that it takes no time; of 50,000 words somewhat fewer come first. */
  private static void accuracy() throws Exception {
    final List<String> words = commonWords().stream().filter(word -> word.matches("[a-z]{2,}")).limit(200).toList();
    final Tracer tracer = new Tracer(0.2, 5, words);
    int first = 0;
    int third = 0;
    int changed = 0;
    for (int i = 0; i < words.size(); ++i) {
      OrbeDecoderService.nativePYMAWClearInput();
      Tracer.draw(tracer.paths.get(i));
      final List<String> read = EnglishTypist.candidates();
      final int place = read.indexOf(words.get(i));
      if (place == 0) ++first;
      if (place >= 0 && place < 3) ++third;
      EnglishTypist.type(".");
      if (!EnglishTypist.candidates().equals(read)) ++changed;
    }
    OrbeDecoderService.nativePYMAWClearInput();
    Check.equal("drawn words that a key changes though it writes nothing", 0, changed);
    Check.isTrue("drawn words that come first: " + first, first >= words.size() * 94 / 100);
    Check.isTrue("and among the first three: " + third, third >= words.size() * 98 / 100);
  }

  /** With a phone on its side a finger crosses several keys that it means, as "i" and "u" here. */
  private static void wideKeys() throws Exception {
    final int width = 1920, height = 480;
    OrbeDecoderService.nativePYMAWSetSKBValue(width, height);
    OrbeDecoderService.nativePYMAWSetInputMode(6, false);
    final Tracer tracer = new Tracer(Collections.nCopies(40, "serious"), 0.14, 9, 0, 0, width, height);
    tracer.describe();
    final long missed = tracer.paths.stream().filter(path -> !firstFor(path).equals("serious")).count();
    Check.isTrue("hardly one is missed: " + missed, missed < 3);
    startEnglish();
  }

  private static void keys() throws Exception {
    final Tracer tracer = new Tracer(0, 1, List.of("a"));
    final int[] q = tracer.key('q');
    Check.equal("the key under a tap", 0, OrbeDecoderService.nativeGetTapKeyIndex(q[0] + 20, q[1] + 20));
    Check.equal("far outside is none", -1, OrbeDecoderService.nativeGetTapKeyIndex(30000, 30000));
    OrbeDecoderService.nativeResetTracePoint();
    Check.isTrue("a point", OrbeDecoderService.nativeAddTracePoint(5, 5));
    Check.isTrue("hardly a step further is none", !OrbeDecoderService.nativeAddTracePoint(6, 4));

    OrbeDecoderService.nativeImPYMResetKDBInfo();
    final int[] many = "eéèêëēėęěĕ3".chars().toArray();
    Check.equal("11 characters", 0, OrbeDecoderService.nativeAddKDBKeySequence(0, 200, 99, 299, many, 1));
    Check.equal("make a key", 0, OrbeDecoderService.nativeITraceKDBInit());
    Check.equal("under its letter", 0, OrbeDecoderService.nativeGetTapKeyIndex(50, 250));
    OrbeDecoderService.nativeImPYMResetKDBInfo();
    for (int i = 0; i < 70; ++i) OrbeDecoderService.nativeAddKDBKeyChar(10 * i, 0, 10 * i + 9, 99, 'a', 1);
    Check.equal("a 71st key", 58, OrbeDecoderService.nativeAddKDBKeyChar(700, 0, 709, 99, 'b', 1));
    OrbeDecoderService.nativeImPYMResetKDBInfo();
    OrbeDecoderService.nativeAddKDBKey(0, 0, 100, 100, "a", 1);
    OrbeDecoderService.nativeAddKDBKey(100, 0, 200, 100, "b", 1);
    Check.equal("keys that share an edge are refused, and none is left", 56, OrbeDecoderService.nativeITraceKDBInit());
    Check.isTrue("so nothing can be drawn", Tracer.draw(tracer.paths.get(0)) != 0);
    tracer.describe();
  }

  /** Makes a keyboard of one row and taps each key. */
  private static void tapAll(String... keys) {
    OrbeDecoderService.nativeImPYMResetKDBInfo();
    for (int i = 0; i < keys.length; ++i) OrbeDecoderService.nativeAddKDBKey(100 * i, 0, 100 * i + 99, 99, keys[i], 1);
    OrbeDecoderService.nativeITraceKDBInit();
    for (int i = 0; i < keys.length; ++i) OrbeDecoderService.nativeProcessTap(100 * i + 50, 50);
  }

  private static void capitals() {
    final String[][] keyboards = {{"the", "Tt", "Hh", "Ee"}, {"kızi", "K", "I", "Z", "İ"}, {"his", "H", "IÌÍÎÏİ", "S"}};
    for (String[] keyboard : keyboards) {
      tapAll(Arrays.copyOfRange(keyboard, 1, keyboard.length));
      Check.equal("keys that show capitals write small letters", keyboard[0], EnglishTypist.candidates().get(0));
      OrbeDecoderService.nativePYMAWClearInput();
    }
    tapAll("ee");
    Check.equal("a key that has a letter twice is refused", List.of(), EnglishTypist.candidates());
  }

  /** How many of the taps just past the right edge of a key are taken for the key. */
  private static int hits(Tracer tracer, String letters) {
    int hits = 0;
    for (char letter : letters.toCharArray()) {
      final int[] key = tracer.key(letter);
      hits += OrbeDecoderService.nativeGetTapKeyIndex(key[2] + 8, (key[1] + key[3]) / 2) == tracer.keys.indexOf(key)
          ? 1 : 0;
    }
    return hits;
  }

  private static void learning() throws Exception {
    final String letters = "theandwitofr";
    final Tracer tracer = new Tracer(0, 1, List.of("a"));
    final Tracer inCapitals = new Tracer(0, 1, List.of("a"));
    for (int[] key : inCapitals.keys) key[5] = Character.toUpperCase(key[5]);
    inCapitals.describe();
    for (char letter : "THE".toCharArray()) {
      final int[] key = inCapitals.key(letter);
      OrbeDecoderService.nativeProcessTap((key[0] + key[2]) / 2, (key[1] + key[3]) / 2);
    }
    Check.equal("a keyboard that shows capitals writes small letters", "the", EnglishTypist.candidates().get(0));
    OrbeDecoderService.nativePYMAWClearInput();
    Check.isTrue("taps beside their keys miss them", hits(tracer, letters) < letters.length() / 2);
    final String[] words = "the and that with for this they then hand other threat random".split(" ");
    for (int round = 0; round < 12; ++round) {
      for (String word : words) {
        for (char letter : word.toCharArray()) {
          final int[] key = tracer.key(letter);
          OrbeDecoderService.nativeProcessTap(key[2] + 8, (key[1] + key[3]) / 2);
        }
        if (!EnglishTypist.choose(word)) OrbeDecoderService.nativePYMAWClearInput();
      }
    }
    Check.isTrue("until words were chosen", hits(tracer, letters) > letters.length() * 3 / 4);
    startEnglish();
    tracer.describe();
    Check.isTrue("which a start without an end keeps", hits(tracer, letters) > letters.length() * 3 / 4);
    OrbeDecoderService.nativeImPYMExit();
    Check.equal("the model is kept", 225751L, Files.size(MODEL));
    startEnglish();
    tracer.describe();
    Check.isTrue("and serves the next start", hits(tracer, letters) > letters.length() * 3 / 4);
  }

  private static void startChinese() {
    OrbeDecoderService.nativeImPYMSetDBName(0, SPELLINGS, "spellings.ldb");
    ChineseTypist.start("chinese.ldb");
    OrbeDecoderService.nativeImPYMCHNSetSKBValue(Tracer.WIDTH, Tracer.HEIGHT);
    OrbeDecoderService.nativeImPYMCHNSetInputMode(ChineseTypist.PINYIN, false);
  }

  private static void chinese() throws Exception {
    final Tracer tracer = new Tracer(0.1, 1, List.of("nihao", "zhongguo", "ni", "zhongxin", "le", "zga", "man", "kan"));
    startChinese();
    Check.equal("the keyboard still fills the English input", 2, Tracer.draw(tracer.paths.get(0)));
    Check.equal("until it is described anew", 0, tracer.describe());
    Check.equal("a Chinese trace", 0, Tracer.draw(tracer.paths.get(0)));
    Check.equal("says hello", "你好", ChineseTypist.candidates(1).get(0));
    final int prefixes = OrbeDecoderService.nativeImPYMCHNGetPrefixCount();
    int ni = 0;
    while (ni < prefixes && !OrbeDecoderService.nativeImPYMCHNGetPrefix(ni).equals("Ni")) ++ni;
    Check.isTrue("Ni is a first syllable", ni < prefixes);
    Check.equal("that can be chosen", 0, OrbeDecoderService.nativeImPYMCHNSetActivePrefix(ni));
    Check.equal("and keeps it", "你好", ChineseTypist.candidates(1).get(0));
    Check.isTrue("choosing", ChineseTypist.choose("你好") >= 0);

    OrbeDecoderService.nativeImPYMCHNReset();
    Tracer.draw(tracer.paths.get(1));
    Check.equal("the next word", "中国", ChineseTypist.candidates(1).get(0));
    Check.equal("a path behind one that waits for its choice", 43, Tracer.draw(tracer.paths.get(0)));
    Check.equal("leaves the list", "中国", ChineseTypist.candidates(1).get(0));
    Check.equal("typing goes on", 0, ChineseTypist.type("ren"));
    Check.equal("behind the word", "中国人", ChineseTypist.candidates(1).get(0));
    OrbeDecoderService.nativeImPYMCHNReset();
    Tracer.draw(tracer.paths.get(1));
    OrbeDecoderService.nativeImPYMCHNProcessBackspace();
    Check.equal("a drawn word can be taken back", "", OrbeDecoderService.nativeImPYMCHNGetSpell());

    OrbeDecoderService.nativeImPYMCHNReset();
    Tracer.draw(tracer.paths.get(2));
    for (char letter : "hao".toCharArray()) {
      final int[] key = tracer.key(letter);
      OrbeDecoderService.nativeProcessTap((key[0] + key[2]) / 2, (key[1] + key[3]) / 2);
    }
    Check.equal("typed on behind a trace", "你好", ChineseTypist.candidates(1).get(0));

    OrbeDecoderService.nativeImPYMCHNReset();
    for (char letter : "nihao".toCharArray()) {
      Check.equal("a key pressed long is no path", 0, Tracer.draw(Tracer.trembling(Tracer.resting(tracer.key(letter)))));
    }
    Check.equal("so its letter is typed", "你好", ChineseTypist.candidates(1).get(0));

    final String[][] learned = {
      {"laier", "来", "而"},
      {"zhongguoan", "中国", "安"},
      {"zaizhongguoan", "在", "中国安"},
      {"meiaini", "没", "爱", "你"},
      {"meiaini", "没爱你"},
    };
    for (String[] phrase : learned) {
      ChineseTypist.candidatesFor(phrase[0]);
      for (int i = 1; i < phrase.length; ++i) ChineseTypist.choose(phrase[i]);
    }
    OrbeDecoderService.nativeImPYMCHNReset();
    Tracer.draw(tracer.paths.get(4));
    for (int i = OrbeDecoderService.nativeImPYMCHNGetPrefixCount() - 1; i >= 0; --i) {
      OrbeDecoderService.nativeImPYMCHNSetActivePrefix(i);
      final String syllable = OrbeDecoderService.nativeImPYMCHNGetPrefix(i);
      Check.isTrue("something begins with " + syllable, !ChineseTypist.candidates(1).isEmpty());
    }
    OrbeDecoderService.nativeImPYMCHNReset();
    Tracer.draw(tracer.paths.get(5));
    Check.equal("learned phrases are drawn by their initials", List.of("在中国安", "中国安"), ChineseTypist.candidates(2));
    OrbeDecoderService.nativeImPYMCHNReset();
    Tracer.draw(tracer.paths.get(6));
    Check.equal("unless a syllable goes the same way", "满", ChineseTypist.candidates(1).get(0));
    OrbeDecoderService.nativeImPYMCHNReset();
    Tracer.draw(tracer.paths.get(7));
    Check.isTrue("or another word fits better", !ChineseTypist.candidates().contains("没爱你"));

    OrbeDecoderService.nativeImPYMCHNReset();
    final int[] below = tracer.key(' ');
    below[4] = 2;
    below[5] = '\'';
    tracer.describe();
    Tracer.draw(Tracer.tooFar(tracer.paths.get(3), 150));
    Check.equal("a path that ends on the separator's key", "中心", ChineseTypist.candidates(1).get(0));

    OrbeDecoderService.nativeImPYMCHNSetInputMode(ChineseTypist.DOUBLE_PINYIN, false);
    tapAll("\uf23d\uf25e", "\uf233\uf25a", "\uf238\uf25d\uf26b", "\uf234\uf254");
    Check.equal("double pinyin: n, i, h, ao", "你好", ChineseTypist.candidates(1).get(0));
    OrbeDecoderService.nativeImPYMExit();
    Check.isTrue("a trace after the end", Tracer.draw(tracer.paths.get(0)) != 0);
  }

  private static void damaged() throws Exception {
    final byte[] model = new byte[225751];
    new Random(1).nextBytes(model);
    model[0] = 2;
    model[1] = 0x28;
    model[2] = 0x14;
    Host.write(MODEL, model);
    startEnglish();
    final Tracer tracer = new Tracer(0.1, 1, List.of("hello"));
    tracer.describe();
    Tracer.draw(tracer.paths.get(0));
    Check.equal("traces need no touch model", "hello", EnglishTypist.candidates().get(0));
    OrbeDecoderService.nativePYMAWClearInput();
    for (int[] key : tracer.keys) OrbeDecoderService.nativeProcessTap(key[0], key[1]);
    OrbeDecoderService.nativePYMAWClearInput();
    final int[] limits = {Integer.MIN_VALUE, -70000, -5, 0, 300, 70000, Integer.MAX_VALUE};
    for (int x : limits) {
      for (int y : limits) Tracer.draw(new int[] {500, 80, x, y, 200, 400, y, x});
      OrbeDecoderService.nativePYMAWClearInput();
    }
    final int[] zigzag = new int[500];
    for (int i = 0; i < 250; ++i) {
      zigzag[2 * i] = i % 2 == 0 ? 0 : Tracer.WIDTH - 1;
      zigzag[2 * i + 1] = i * 2;
    }
    Tracer.draw(zigzag);
    OrbeDecoderService.nativePYMAWClearInput();
    Tracer.draw(tracer.paths.get(0));
    Check.equal("after paths that are no words", "hello", EnglishTypist.candidates().get(0));

    final byte[] spellings = Files.readAllBytes(Path.of("spellings.ldb"));
    Host.write(Path.of("spellings.ldb"), Arrays.copyOf(spellings, spellings.length / 3));
    startChinese();
    tracer.describe();
    Tracer.draw(tracer.paths.get(0));
    ChineseTypist.candidates(3);
    Check.equal("keys work without spellings", "你好", ChineseTypist.candidatesFor("nihao").get(0));
    OrbeDecoderService.nativeImPYMExit();
  }
}
