import com.varnok.inputmethod.service.pym.OrbeDecoderService;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.ArrayList;
import java.util.List;
import java.util.stream.Collectors;
import java.util.stream.IntStream;

/** Databases that the tools make of lists from other people's editors and for other languages. */
final class WordListsTest {
  public static void main(String[] arguments) throws Exception {
    Host.load();
    wordsOfManyLetters();
    pairsOfWords();
    wordsWithEndings();
    charactersThatAreMissing();
    phrasesBeforeCharacters();
    tapsLikeLetters();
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

  /** So many that they don't fit one page of the database. */
  private static void pairsOfWords() throws Exception {
    final List<String> words =
        IntStream.range(0, 300).mapToObj(i -> "w" + (char) ('a' + i / 26) + (char) ('a' + i % 26)).toList();
    final List<String> lines = new ArrayList<>(words);
    for (int i = 0; i < words.size(); ++i) {
      for (String second : words) lines.add(words.get(i) + " " + second + " 1");
      lines.add(words.get(i) + " " + words.get((i + 1) % words.size()) + " 100");
    }
    Files.write(Path.of("pairs.txt"), lines);
    Databases.run("make_language_database", "pairs.txt", "pairs.ldb");
    EnglishTypist.start("pairs.ldb");
    int foretold = 0;
    for (int i = 0; i < words.size(); i += 10) {
      EnglishTypist.candidatesFor(words.get(i));
      EnglishTypist.choose(words.get(i));
      if (EnglishTypist.candidates().get(0).equals(words.get(i + 1))) ++foretold;
    }
    Check.equal("the next words", 30, foretold);
  }

  private static void wordsWithEndings() throws Exception {
    final String many =
        IntStream.range(0, 300)
            .mapToObj(i -> " -q" + (char) ('a' + i / 20) + (char) ('a' + i % 20))
            .collect(Collectors.joining());
    Databases.makeEnglish(Path.of("endings.ldb"), "so" + many, "lern -en -t", "haus");
    EnglishTypist.start("endings.ldb");
    Check.isTrue("a word and its ending", EnglishTypist.candidatesFor("lenen").contains("lernen"));
    Check.isTrue("a word alone", EnglishTypist.candidatesFor("hus").contains("haus"));
    Check.isTrue("no ending of another", !EnglishTypist.candidatesFor("husen").contains("hausen"));
    Check.isTrue("nor one far behind its own", !EnglishTypist.candidatesFor("sone").contains("soen"));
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

  /** Many characters are more frequent than any phrase, but a long input rather begins with one of these. */
  private static void phrasesBeforeCharacters() throws Exception {
    Files.write(
        Path.of("phrases.txt"),
        List.of(
            "的 de5 38000000", "是 shi4 8000000", "好 hao3 3000000", "人 ren2 2500000", "及 ji2 1500000",
            "机 ji1 900000", "票 piao4 300000", "们 men5 300000", "机票 ji'piao 30000", "人们 ren'men 2000000",
            "民 min2 200000", "小 xiao3 900000", "下 xia4 2000000", "人民 ren'min 900000", "下人 xia'ren 9000",
            "在 zai4 5900000", "[ 的 HAPI"));
    Databases.run("make_chinese_database", "phrases.txt", "phrases.ldb");
    ChineseTypist.start("phrases.ldb");
    Check.equal("behind the sentence", "机票", ChineseTypist.candidatesFor("jipiaohaode").get(1));
    OrbeDecoderService.nativeImPYMCHNSetInputMode(ChineseTypist.PINYIN, true);
    Check.equal("a key has the letter of its most frequent character", "是", ChineseTypist.candidatesFor("7").get(0));
    OrbeDecoderService.nativeImPYMCHNSetInputMode(ChineseTypist.PINYIN, false);
  }

  /** On a keyboard that the application describes a tap may mean any key near it. */
  private static void tapsLikeLetters() throws Exception {
    OrbeDecoderService.nativeImPYMCHNSetSKBValue(Tracer.WIDTH, Tracer.HEIGHT);
    final Tracer thumb = new Tracer(0, 1, List.of("ji"));
    thumb.describe();
    for (String keys : new String[] {"jipiaohaode", "xiaoren", "renm"}) {
      final List<String> typed = ChineseTypist.candidatesFor(keys);
      Check.equal(keys, typed, tapped(thumb, keys, -1));
      Check.equal(keys + " with a tap beside its key", typed, tapped(thumb, keys, 2));
    }

    final int[] z = thumb.key('z');
    thumb.keys.add(new int[] {2 * z[0] - z[2] - 1, z[1], z[0] - 1, z[3], 2, '\''});
    thumb.describe();
    tapped(thumb, "ji'piao", -1);
    Check.equal("a separator", "Ji'Piao", OrbeDecoderService.nativeImPYMCHNGetSpell());
    tapped(thumb, "ji''ai", -1);
    Check.equal("no second one follows it", "Ji'Zai", OrbeDecoderService.nativeImPYMCHNGetSpell());
    Check.equal("a z that comes down on its key", "在", tapped(thumb, "zai", 0).get(0));
    OrbeDecoderService.nativeImPYMCHNSetInputMode(ChineseTypist.CANGJIE, false);
    thumb.describe();
    tapped(thumb, "h'pi", -1);
    Check.equal("an a of Cangjie, which has no separators", "竹日心戈", OrbeDecoderService.nativeImPYMCHNGetSpell());
  }

  /** One of the taps hits the key to the left. */
  private static List<String> tapped(Tracer thumb, String keys, int beside) {
    OrbeDecoderService.nativeImPYMCHNReset();
    for (int i = 0; i < keys.length(); ++i) {
      final int[] key = thumb.key(keys.charAt(i));
      final int x = i == beside ? key[0] - 10 : (key[0] + key[2]) / 2;
      OrbeDecoderService.nativeProcessTap(x, (key[1] + key[3]) / 2);
    }
    return ChineseTypist.candidates(10);
  }
}
