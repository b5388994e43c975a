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
    endingsWithoutRoom();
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

  /** More than the pages of a database hold. */
  private static void pairsOfWords() throws Exception {
    final List<String> words = IntStream.range(0, 1060).mapToObj(WordListsTest::text).toList();
    final List<String> lines = new ArrayList<>(words);
    for (int i = 1; i < words.size(); ++i) lines.add(words.get(i - 1) + " " + words.get(i) + " 100");
    for (String first : words) {
      for (String second : words) lines.add(first + " " + second + " 1");
    }
    Files.write(Path.of("pairs.txt"), lines);
    final String said = Databases.run("make_language_database", "pairs.txt", "pairs.ldb");
    Check.isTrue("some are left out: " + said, said.contains(" pairs left out"));
    EnglishTypist.start("pairs.ldb");
    int foretold = 0;
    for (int i = 1; i < words.size(); ++i) {
      EnglishTypist.candidatesFor(words.get(i - 1));
      EnglishTypist.choose(words.get(i - 1));
      if (EnglishTypist.candidates().indexOf(words.get(i)) == 0) ++foretold;
    }
    Check.equal("the next words", words.size() - 1, foretold);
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

  /** One ending of each list is left out; the last one before it is there. */
  private static void endingsWithoutRoom() throws Exception {
    final String longest = "abcdefgh".repeat(4);
    final String letters =
        IntStream.range(0, 127).mapToObj(i -> " -" + (char) ('\u0100' + i)).collect(Collectors.joining());
    final String many = IntStream.range(0, 2055).mapToObj(i -> " -" + text(i)).collect(Collectors.joining());
    final String[][] cases = {
      {"a long ending", "so -" + longest + "i -" + longest, "s" + longest, "so" + longest},
      {"many letters", "so" + letters + " -x", "soz", "so\u017e"},
      {"an unknown letter", "so -\u0378 -en", "sen", "soen"},
      {"no letter", "so -\0 -en", "sen", "soen"},
      {"many endings", "so" + many + " -x", "s" + text(2054), "so" + text(2054)},
    };
    for (String[] row : cases) {
      Files.writeString(Path.of("endings.txt"), row[1] + "\nhaus\n");
      final String said = Databases.run("make_language_database", "endings.txt", "endings.ldb");
      Check.isTrue(row[0] + " is left out: " + said, said.startsWith("1 endings left out"));
      Check.equal(row[0] + " in a database", 0, EnglishTypist.start("endings.ldb"));
      Check.isTrue(row[0] + " before it", EnglishTypist.candidatesFor(row[2]).contains(row[3]));
    }
  }

  /** Another one for each number. */
  private static String text(int number) {
    return "w" + (char) ('a' + number / 400) + (char) ('a' + number / 20 % 20) + (char) ('a' + number % 20);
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
