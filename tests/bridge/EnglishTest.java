import com.varnok.inputmethod.candidate.OrbeCandDetailInfo;
import com.varnok.inputmethod.service.pym.OrbeDecoderService;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.ArrayList;
import java.util.List;

/** English words from keys, with the database wherever the application may have it. */
final class EnglishTest {
  private static final Path DATABASE = Path.of("english.ldb");

  public static void main(String[] arguments) throws Exception {
    Host.load();
    Databases.makeEnglish(DATABASE);
    Check.equal("no database", 1, EnglishTypist.start("nowhere.ldb"));
    Check.equal("typing without one gives the letters", "th", EnglishTypist.candidatesFor("th").get(0));
    Check.equal("start", 0, EnglishTypist.start(DATABASE.toString()));
    words();
    keys();
    shiftBeforeTheChoice();
    charactersWithoutAKey();
    quotations();
    newWords();
    wordsMetByChance();
    edgeOfAMark();
    slipsInElidedWords();
    marksBehindAWord();
    settingsReport();
    places();
    rereading();
    OrbeDecoderService.nativeImPYMExit();
    Check.finish();
  }

  private static void words() {
    EnglishTypist.candidatesFor("t");
    EnglishTypist.type("h");
    Check.isTrue("the is listed for th", EnglishTypist.candidates().contains("the"));
    final OrbeCandDetailInfo detail = new OrbeCandDetailInfo();
    OrbeDecoderService.nativePYMAWGetPhraseInfo(EnglishTypist.candidates().indexOf("the"), detail);
    Check.equal("and so says its detail", "the", detail.content);
    Check.isTrue("it can be chosen", EnglishTypist.choose("the"));
    Check.equal("then the input is empty", 0, OrbeDecoderService.nativePYMAWGetNumSymbs());

    Check.isTrue("the for a slip", EnglishTypist.candidatesFor("teh").contains("the"));
    Check.equal("which a space corrects", "the", EnglishTypist.preselected());
    EnglishTypist.choose("the");
    EnglishTypist.candidatesFor("teh");
    Check.equal("but not again for who erases it", "teh", EnglishTypist.preselected());
    EnglishTypist.choose("ten");
    EnglishTypist.candidatesFor("teh");
    Check.equal("it comes again behind another word", "the", EnglishTypist.preselected());
    EnglishTypist.candidatesFor("hte");
    Check.equal("another slip may be one in a word written twice", "the", EnglishTypist.preselected());
    for (int time = 0; time < 2; ++time) {
      EnglishTypist.candidatesFor("dont");
      Check.equal("a mark that nobody types comes each time", "don't", EnglishTypist.preselected());
      EnglishTypist.choose("don't");
    }
    EnglishTypist.candidatesFor("i");
    Check.equal("and I for a small one", "I", EnglishTypist.preselected());
    final List<String> before = EnglishTypist.candidates();
    for (int outside : new int[] {before.size(), 255, -1}) {
      Check.equal("word " + outside, 7, OrbeDecoderService.nativeImPYMAWChoosePhrase(outside));
    }
    Check.equal("a choice beside the list changes nothing", before, EnglishTypist.candidates());
    OrbeDecoderService.nativePYMAWGetPhraseInfo(before.size(), detail);
    Check.equal("nor has it a text", "", detail.content);
  }

  private static void keys() {
    EnglishTypist.candidatesFor("wor");
    OrbeDecoderService.nativePYMAWDelSearch();
    Check.equal("a backspace", 2, OrbeDecoderService.nativePYMAWGetNumSymbs());
    Check.equal("takes the list back", EnglishTypist.candidates(), EnglishTypist.candidatesFor("wo"));
    OrbeDecoderService.nativePYMAWClearInput();
    OrbeDecoderService.nativePYMAWSetShift();
    EnglishTypist.type("th");
    Check.isTrue("a shifted letter", EnglishTypist.candidates().contains("The"));
    OrbeDecoderService.nativePYMAWSetShiftMode(2);
    Check.isTrue("the list in capitals", EnglishTypist.candidates().contains("THE"));
    EnglishTypist.candidatesFor("t");
    OrbeDecoderService.nativePYMAWSetUnShift();  // capitals stay until then

    Check.equal("the phone's keypad", 0, OrbeDecoderService.nativePYMAWSetInputMode(8, true));
    Check.isTrue("8 4 3", EnglishTypist.candidatesFor("843").contains("the"));
    Check.equal("that mode without the keypad", 0, OrbeDecoderService.nativePYMAWSetInputMode(8, false));
    Check.isTrue("leaves the keys as they are", EnglishTypist.candidatesFor("843").contains("the"));
    OrbeDecoderService.nativePYMAWSetInputMode(6, false);
    Check.equal("no key", -1, OrbeDecoderService.nativePYMAWSearch('\0'));
  }

  /** The next word is to have a capital, or no more of them: the key may come before the last word is taken. */
  private static void shiftBeforeTheChoice() {
    EnglishTypist.candidatesFor("hello");
    OrbeDecoderService.nativePYMAWSetShift();
    OrbeDecoderService.nativeImPYMAWChoosePhrase(0);
    EnglishTypist.type("john");
    Check.equal("a word is taken behind a shift key", "John", EnglishTypist.candidates().get(0));

    EnglishTypist.candidatesFor("hello");
    OrbeDecoderService.nativeImPYMAWChoosePhrase(0);
    OrbeDecoderService.nativePYMAWSetShift();
    Check.equal("a foretold word takes the capital", "Hello", EnglishTypist.candidates().get(0));
    OrbeDecoderService.nativeImPYMAWChoosePhrase(0);
    EnglishTypist.type("is");
    Check.equal("and the word behind it none", "is", EnglishTypist.candidates().get(0));

    EnglishTypist.candidatesFor("");
    OrbeDecoderService.nativePYMAWSetCapsLock();
    EnglishTypist.type("usa");
    OrbeDecoderService.nativePYMAWSetUnShift();
    OrbeDecoderService.nativeImPYMAWChoosePhrase(0);
    EnglishTypist.type("is");
    Check.equal("and behind the end of a caps lock", "is", EnglishTypist.candidates().get(0));

    EnglishTypist.candidatesFor("usa");
    OrbeDecoderService.nativePYMAWSetShiftMode(2);
    OrbeDecoderService.nativePYMAWSetUnShift();
    Check.equal("a list in capitals stays so behind the key", "USA", EnglishTypist.candidates().get(0));
    OrbeDecoderService.nativeImPYMAWChoosePhrase(0);
    EnglishTypist.type("is");
    Check.equal("and the next word has none", "is", EnglishTypist.candidates().get(0));

    EnglishTypist.candidatesFor("hello");
    OrbeDecoderService.nativePYMAWSetShift();
    OrbeDecoderService.nativePYMAWSetShiftMode(2);
    Check.equal("a list in capitals behind the key", "HELLO", EnglishTypist.candidates().get(0));
    EnglishTypist.candidatesFor("");
    OrbeDecoderService.nativePYMAWSetUnShift();
  }

  /** The application's keyboard may have more keys than the one built in. */
  private static void charactersWithoutAKey() throws Exception {
    for (String word : new String[] {"we're", "man's", "when's", "x-ray"}) {
      EnglishTypist.candidatesFor(word);
      Check.equal("a mark stays", word, EnglishTypist.preselected());
    }
    EnglishTypist.candidatesFor("dpn't");
    Check.equal("beside a slip, too", "don't", EnglishTypist.preselected());

    EnglishTypist.candidatesFor("'zorban'");
    Check.equal("so does one around an unknown word", "'zorban'", EnglishTypist.preselected());
    EnglishTypist.choose("'zorban'");
    Check.equal("which is learned without", List.of("zorba", "zorban", "a"), EnglishTypist.candidatesFor("zorba"));
    EnglishTypist.candidatesFor("on-line");
    EnglishTypist.choose("on-line");
    EnglishTypist.candidatesFor("in-line");
    Check.equal("words that are joined stay, too", "in-line", EnglishTypist.preselected());
    EnglishTypist.candidatesFor("on-");
    Check.equal("and a mark is no guess", "on-line", EnglishTypist.preselected());
    Check.equal("an emoji is no letter", "ok", EnglishTypist.candidatesFor("o\uD83D\uDE00k").get(0));

    Databases.makeEnglish(Path.of("marks.ldb"), "fur", "für", "και", "être", "l'être", "cafe");
    EnglishTypist.start("marks.ldb");
    for (String word : new String[] {"für", "και", "café"}) {
      EnglishTypist.candidatesFor(word);
      Check.equal("a letter is meant as it is", word, EnglishTypist.preselected());
    }
    EnglishTypist.candidatesFor("d'être");
    Check.equal("an elided word may stand before any other", "d'être", EnglishTypist.preselected());
    EnglishTypist.candidatesFor("etre");
    Check.equal("where one without its accent isn't", "être", EnglishTypist.preselected());
    EnglishTypist.candidatesFor("");
    OrbeDecoderService.nativePYMAWSetShift();
    EnglishTypist.type("êt");
    Check.isTrue("with a capital for itself alone", EnglishTypist.candidates().contains("Être"));
    EnglishTypist.start(DATABASE.toString());
  }

  private static void quotations() {
    for (String quoted : new String[] {"that'", "'that'", "friend's", "friends'"}) {
      EnglishTypist.candidatesFor(quoted);
      Check.equal("a quotation mark stays beside a word", quoted, EnglishTypist.preselected());
      EnglishTypist.choose(quoted);
    }
    EnglishTypist.candidatesFor("quorbin's");
    EnglishTypist.choose("quorbin's");
    EnglishTypist.candidatesFor("quorbin");
    Check.equal("a new name stands without its possessive, too", "quorbin", EnglishTypist.preselected());
    EnglishTypist.candidatesFor("frirnds");
    Check.equal("and a possessive isn't learned", "friends", EnglishTypist.preselected());

    OrbeDecoderService.nativePYMAWSetInputMode(7, false);
    EnglishTypist.candidatesFor("'he's");
    Check.equal("a mark before a word stays, too", "'he's", EnglishTypist.preselected());
    OrbeDecoderService.nativePYMAWSetInputMode(6, false);

    EnglishTypist.candidatesFor("'");
    OrbeDecoderService.nativePYMAWSetShift();
    EnglishTypist.type("frirnd");
    Check.equal("the capital behind it is the first one", "Friend", EnglishTypist.candidates().get(1));
  }

  /** No list has them all, so a space mustn't put other words in their place, but it goes on mending slips. */
  private static void newWords() throws Exception {
    checkTyped(new String[][] {
      {"parsing", "parsing"},
      {"invertible", "invertible"},
      {"forums", "forums"},
      {"permissions", "permissions"},
      {"becuasd", "because"},
      {"abboutt", "about"},
      {"thnigs", "things"},
      {"thisis", "this is"},
      {"thisIs", "this Is"},
      {"theres", "there's"},
      {"DONT", "DON'T"},
    });
    for (String word : new String[] {"TEH", "THNs", "tEh", "iPhone"}) {
      EnglishTypist.candidatesFor(word);
      Check.equal("a capital is meant", word, EnglishTypist.preselected());
    }
    for (String word : new String[] {"ZSH", "the"}) {
      EnglishTypist.candidatesFor(word);
      EnglishTypist.choose(word);
    }
    EnglishTypist.candidatesFor("ZDH");
    Check.equal("but for a slip of one's own word", "ZSH", EnglishTypist.preselected());
    EnglishTypist.candidatesFor("HELLO");
    EnglishTypist.choose("HELLO");
    EnglishTypist.candidatesFor("TEH");
    Check.equal("where all is in capitals slips are mended, too", "THE", EnglishTypist.preselected());
    Check.isTrue("what is near a new word is listed", EnglishTypist.candidatesFor("forums").contains("focus"));

    OrbeDecoderService.nativePYMAWSetInputMode(8, true);
    EnglishTypist.candidatesFor("799384464");
    Check.equal("a keypad's digits are no new word", "something", EnglishTypist.preselected());
    for (int slip = 0; slip < 2; ++slip) {
      EnglishTypist.type("2");
      OrbeDecoderService.nativePYMAWDelSearch();
    }
    Check.equal("nor are they meant when keys are taken back", "something", EnglishTypist.preselected());
    OrbeDecoderService.nativePYMAWSetInputMode(6, false);

    Databases.makeEnglish(Path.of("italian.ldb"), "sono", "persona", "quando", "naturalmente");
    EnglishTypist.start("italian.ldb");
    EnglishTypist.candidatesFor("personas");
    Check.equal("no plural where words don't take an s", "persona", EnglishTypist.preselected());
    EnglishTypist.start(DATABASE.toString());
  }

  /** Rows of what is typed and what a space takes. */
  private static void checkTyped(String[][] rows) {
    for (String[] row : rows) {
      EnglishTypist.candidatesFor(row[0]);
      Check.equal("typed " + row[0], row[1], EnglishTypist.preselected());
    }
  }

  /** Rare and short words stand in many a slip and in many a name. */
  private static void wordsMetByChance() throws Exception {
    final List<String> words = new ArrayList<>();
    for (int i = 0; i < 11000; ++i) words.add("qx" + (char) ('a' + i % 26) + (char) ('a' + i / 26 % 26) + i / 676);
    words.addAll(1700, List.of("kow", "tb", "network", "tea", "address", "dress"));
    words.addAll(0, List.of("a", "and", "that", "at", "am", "team", "soon", "good"));
    words.add(80, "sun");
    words.add(8000, "fei");
    words.addAll(List.of("net", "worn", "barb", "net kow"));
    Databases.makeEnglish(Path.of("chance.ldb"), words.toArray(new String[0]));
    EnglishTypist.start("chance.ldb");
    checkTyped(new String[][] {
      {"networn", "network"},
      {"tbat", "that"},
      {"aand", "and"},
      {"teaam", "team"},
      {"adress", "address"},
      {"sunkow", "sun kow"},
      {"Sunkow", "Sunkow"},
      {"kowdress", "kowdress"},
      {"netkow", "net kow"},
      {"brb", "brb"},
      {"fyi", "fyi"},
      {"sooo", "sooo"},
      {"goood", "good"},
    });
    EnglishTypist.candidatesFor("heyyy");
    EnglishTypist.choose("heyyy");
    checkTyped(new String[][] {{"heyy", "heyy"}, {"heyyu", "heyyy"}}); // stretched as today

    final String keys = "arvb";
    showKeys(keys);
    EnglishTypist.candidatesFor("");
    for (char letter : "bar".toCharArray()) tap(keys, letter, KEY / 2);
    tap(keys, 'b', -5);
    Check.equal("a tap beside its key is a slip of a rare word, too", "barb", EnglishTypist.preselected());
    EnglishTypist.start(DATABASE.toString());
  }

  /** A keyboard may show a mark beside a letter. */
  private static void edgeOfAMark() throws Exception {
    Databases.makeEnglish(Path.of("edge.ldb"), "level", "slaves");
    EnglishTypist.start("edge.ldb");
    final String keys = "asdevl'";
    showKeys(keys);
    final int edge = 5, middle = KEY / 2;
    Check.equal("at its edge it is a slip", "level", tapped(keys, "leve'", edge));
    Check.equal("in its middle it isn't", "leve'", tapped(keys, "leve'", middle));
    Check.equal("nor for a letter that isn't beside it", "slav's", tapped(keys, "slav's", edge));
    EnglishTypist.start(DATABASE.toString());
  }

  /** No list has them all, but slips before and behind the apostrophe are mended. */
  private static void slipsInElidedWords() throws Exception {
    Databases.makeEnglish(
        Path.of("elided.ldb"), "c'est", "qu'ago", "est", "it's", "a", "d'amis", "ami", "l'hai", "ago");
    EnglishTypist.start("elided.ldb");
    final String keys = "xcesatmuqdioghl'";
    showKeys(keys);
    for (String[] row : new String[][] {
      {"x'est", "c'est"}, {"uq'ago", "qu'ago"}, {"it'a", "it's"}, {"d'ami", "d'ami"}, {"l'ago", "l'ago"},
    }) {
      Check.equal("tapped " + row[0], row[1], tapped(keys, row[0], KEY / 2));
    }
    EnglishTypist.start(DATABASE.toString());
  }

  /** What a space takes when the apostrophe is hit so far from its key's left edge, all others in the middle. */
  private static String tapped(String keys, String word, int x) {
    EnglishTypist.candidatesFor("");
    for (char key : word.toCharArray()) tap(keys, key, key == '\'' ? x : KEY / 2);
    return EnglishTypist.preselected();
  }

  private static final int KEY = 100; // how wide and high it is

  /** A keyboard of one row. */
  private static void showKeys(String keys) {
    OrbeDecoderService.nativePYMAWSetSKBValue(keys.length() * KEY, KEY);
    OrbeDecoderService.nativePYMAWSetInputMode(6, false);
    OrbeDecoderService.nativeImPYMResetKDBInfo();
    for (int i = 0; i < keys.length(); ++i) {
      final int type = keys.charAt(i) == '\'' ? 2 : 1;
      OrbeDecoderService.nativeAddKDBKeyChar(i * KEY, 0, i * KEY + KEY - 1, KEY - 1, keys.charAt(i), type);
    }
    Check.equal("the keyboard", 0, OrbeDecoderService.nativeITraceKDBInit());
  }

  /** So far from the key's left edge. */
  private static void tap(String keys, char key, int x) {
    OrbeDecoderService.nativeProcessTap(keys.indexOf(key) * KEY + x, KEY / 2);
  }

  private static void marksBehindAWord() throws Exception {
    Databases.makeEnglish(
        Path.of("talk.ldb"), "hello", ",", ".", "you", "...", "hello , 9", "hello you 5", "hello . 3", "hello ... 2");
    EnglishTypist.start("talk.ldb");
    EnglishTypist.candidatesFor("hello");
    EnglishTypist.choose("hello");
    Check.equal("a word may end there", List.of(",", "you", "."), EnglishTypist.candidates());
    EnglishTypist.start(DATABASE.toString());
  }

  /** For who looks after a phone: the engine tells its version and its settings to those who know how to ask. */
  private static void settingsReport() {
    final String report = String.join("", EnglishTypist.candidatesFor("q".repeat(32)));
    for (String part : new String[] {"PYM V", "PYM LDB", "List:", "NWP:Y", "DB:L", "TRACE:3.41"}) {
      Check.isTrue("the report has " + part + ": " + report, report.contains(part));
    }
    final String other = String.join("", EnglishTypist.candidatesFor("q".repeat(31)));
    Check.isTrue("31 letters aren't enough", !other.contains("List:"));
    EnglishTypist.candidatesFor("");
  }

  /** A downloaded file goes before the default one, and each file before the asset of its name. */
  private static void places() throws Exception {
    final String[][] places = {
      {"qdefaultasset", "assets/pymdb/default.ldb"},
      {"qdefaultfile", "default.ldb"},
      {"qdownloadasset", "assets/pymdb/download.ldb"},
      {"qdownloadfile", "download.ldb"},
    };
    OrbeDecoderService.nativeImPYMInitDBNameInfo();
    Check.equal("names forgotten", 1, OrbeDecoderService.nativePYMAWSetInputLanguage(true));
    OrbeDecoderService.nativeImPYMSetDBName(0, EnglishTypist.ENGLISH, "default.ldb");
    OrbeDecoderService.nativeImPYMSetDBName(1, EnglishTypist.ENGLISH, "download.ldb");
    OrbeDecoderService.nativeImPYMSetDBName(1, EnglishTypist.ENGLISH, null);
    OrbeDecoderService.nativeImPYMSetDBName(1, 7, "nowhere.ldb");
    for (String[] place : places) {
      Databases.makeEnglish(Path.of(place[1]), place[0]);
      Check.equal(place[1], 0, OrbeDecoderService.nativePYMAWSetInputLanguage(true));
      Check.isTrue(place[0] + " comes from it", EnglishTypist.candidatesFor("qd").contains(place[0]));
    }
    Files.write(Path.of("download.ldb"), new byte[0]);
    OrbeDecoderService.nativePYMAWSetInputLanguage(true);
    Check.isTrue("an empty file is none", EnglishTypist.candidatesFor("qd").contains("qdownloadasset"));
  }

  private static void rereading() throws Exception {
    Databases.makeEnglish(Path.of("download.ldb"), "qnew");
    Check.equal("selected again", 0, OrbeDecoderService.nativePYMAWSetInputLanguage(false));
    Check.isTrue("the database held is kept", EnglishTypist.candidatesFor("qd").contains("qdownloadasset"));
    OrbeDecoderService.nativePYMAWSetInputLanguage(true);
    Check.isTrue("unless it is to be read again", EnglishTypist.candidatesFor("qn").contains("qnew"));
  }
}
