import android.content.res.AssetManager;
import com.varnok.inputmethod.service.handwriting.OrbeHWService;
import com.varnok.inputmethod.service.pym.OrbeDecoderService;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.Arrays;

/** Which databases a locale loads, and what a recognition hands to the engine and back. */
final class HandwritingNativesTest {
  private static final String SYSTEM = "/system/chn_sipdb/hwrdb/";
  private static final String SMALL = "Handwriting_ENubUN_curve_sml_db.dat";
  private static final String BIG = "Handwriting_ENubUN_curve_big_db.dat";
  private static final String KOREAN = "Handwriting_KOusUN_db.dat";
  private static final String KOREAN_WORDS = "Handwriting_KOusUN_dict.dict";

  public static void main(String[] arguments) throws Exception {
    Host.load();
    Recording.answer(0, new char[0]);
    databases();
    databaseVersions();
    ink();
    previousContext();
    candidates();
    dump();
    Check.finish();
  }

  private static void databases() throws Exception {
    OrbeDecoderService.nativeImPYMInit(new AssetManager("assets"), '\0', '\0');
    // locale, files in the system folder, files in the assets, status, what the engine is asked
    final Object[][] cases = {
      {"en_US", SMALL + " " + BIG, SMALL + " " + BIG, 0, load(10, "system/" + SMALL, "")},
      {"en_US", BIG, SMALL + " " + BIG, 0, load(10, "system/" + BIG, "")},
      {"en_US", "", SMALL + " " + BIG, 0, load(10, "assets/" + BIG, "")},
      {"en_US", "", SMALL, 0, load(10, "assets/" + SMALL, "")},
      {"en_US", "", "", 0, load(10, null, "")},
      {null, "", SMALL, 0, load(10, "assets/" + SMALL, "")},
      {"ko", KOREAN + " " + KOREAN_WORDS, "", 0, load(1, "system/" + KOREAN, "system/" + KOREAN_WORDS)},
      {"ko", KOREAN_WORDS, KOREAN + " " + KOREAN_WORDS, 0, load(1, "assets/" + KOREAN, "system/" + KOREAN_WORDS)},
      {"zh_CN", "Handwriting_ZHsbUNps_db.dat", "", 0, load(0, "system/Handwriting_ZHsbUNps_db.dat", "")},
      {"zh_TW", "Handwriting_ZHtbUNps_db.dat", "", 0, load(2, "system/Handwriting_ZHtbUNps_db.dat", "")},
      {"zh_HK", "", "Handwriting_ZHtbUNps_db.dat", 0, load(2, "assets/Handwriting_ZHtbUNps_db.dat", "")},
    };
    for (Object[] row : cases) {
      place(Host.device(SYSTEM), "20302 system/", (String) row[1]);
      place(Path.of("assets/hwrdb"), "20302 assets/", (String) row[2]);
      OrbeHWService.nativeHWReleaseDB();
      Recording.takeCalls();
      final String what = "locale " + row[0] + ", system " + row[1] + ", assets " + row[2];
      Check.equal(what, row[3], OrbeHWService.nativeHWLoadDB((String) row[0], 0x10001));
      Check.equal(what, row[4], Recording.takeCalls());
    }

    place(Host.device(SYSTEM), "20204 old/", SMALL + " " + KOREAN);
    Check.equal("an old European database", 26, OrbeHWService.nativeHWLoadDB("fr", 0));
    Check.equal("an old Korean database", 0, OrbeHWService.nativeHWLoadDB("ko", 0));

    Recording.takeCalls();
    Recording.blockSize(0);
    Check.equal("no block", 2, OrbeHWService.nativeHWLoadDB("ko", 0));
    Recording.blockSize(64);
    Recording.answer(17, new char[0]);
    Check.equal("a language that the engine refuses", 17, OrbeHWService.nativeHWLoadDB("ko", 0));
    Check.equal("the former database is released, no other is bound", "HwrReleaseDB\nHwrGetRamSize 1\nHwrGetRamSize 1\n",
        Recording.takeCalls());
    Recording.answer(0, new char[0]);
  }

  private static String load(int language, String database, String dictionary) {
    return "HwrGetRamSize " + language + "\nHwrLoadDB '" + (database == null ? "" : "20302 " + database) + "' '"
        + (dictionary.isEmpty() ? "" : "20302 " + dictionary) + "' block 1\n";
  }

  /** Leaves just these files in the folder; each holds the mark and its name. */
  private static void place(Path folder, String mark, String names) throws Exception {
    Host.delete(folder);
    for (String name : names.split(" ")) {
      if (!name.isEmpty()) Host.write(folder.resolve(name), mark + name);
    }
  }

  private static void databaseVersions() throws Exception {
    place(Host.device(SYSTEM), "20305 ", KOREAN + " " + BIG);
    Host.write(Host.device(SYSTEM + SMALL), "20309");
    Check.equal("Korean", 20305L, OrbeHWService.nativeHwrGetDbVer("ko"));
    Check.equal("no file", 0L, OrbeHWService.nativeHwrGetDbVer("zh_CN"));
    Check.equal("another locale", 0L, OrbeHWService.nativeHwrGetDbVer("fr"));
    Check.equal("no locale", 0L, OrbeHWService.nativeHwrGetDbVer(null));
    Check.equal("the big English one", 20305L, OrbeHWService.nativeHwrGetDbVer("en"));
    Host.write(Path.of(SMALL), "");
    Check.equal("the small one where a file of its name is at hand", 20309L, OrbeHWService.nativeHwrGetDbVer("en"));
  }

  private static void ink() {
    final int[] ink = {10, 20, -1, 0, 0x1FFFF, 0xFFFF};
    final int[] besideMarks = {-1, 0, -2, -1, 0xFFFF, 0, 0xFFFF, 0xFFFF};
    final int[] withoutEnd = {-2, 9, -1, 9, 0, 9, 0xFFFF, 0};
    final int[] longInk = new int[2 * 4500];
    for (int i = 0; i < longInk.length; ++i) longInk[i] = i;
    // ink, the count that Java sends, what arrives
    final Object[][] cases = {
      {ink, 3, "3 points [10 20 65535 0 65535 65535]"},
      {ink, 100, "3 points [10 20 65535 0 65535 65535]"},
      {besideMarks, 4, "4 points [1 1 0 0 65535 0 65535 65535]"},
      {withoutEnd, 4, "4 points [0 9 1 9 2 9 65535 0]"},
      {ink, 1, "1 points [10 20]"},
      {ink, -3, "0 points []"},
      {null, 3, "0 points []"},
      {longInk, 4500, "4096 points [0 1]..[8190 8191]"},
      {longInk, 65536 + 3, "4096 points [0 1]..[8190 8191]"},
    };
    OrbeHWService.nativeHWLoadDB("ko", 0);
    Recording.takeCalls();
    for (Object[] row : cases) {
      OrbeHWService.nativeHWRecogChar((int[]) row[0], (int) row[1], new char[26], 1, null, 0);
      OrbeHWService.nativeHWRecogText((int[]) row[0], (int) row[1], 2, 3, new char[26], null, 0);
      OrbeHWService.nativeHWRecogText((int[]) row[0], (int) row[1], 0, -1, new char[26], null, 0);
      Check.equal(row[1] + " points sent",
          "HwrRecogChar " + row[2] + " block 1 []\n"
              + "HwrRecogText " + row[2] + " 1 block 3 []\n"
              + "HwrRecogText " + row[2] + " 0 block 0 []\n",
          Recording.takeCalls());
    }
  }

  private static void previousContext() {
    final Object[][] cases = {{"abc", 3, "[97 98 99]"}, {"abc", 9, "[97 98 99]"}, {"abc", -1, "[]"},
        {"abcdefgh", 8, "[100 101 102 103 104]"}, {"abcdefgh", 6, "[98 99 100 101 102]"}};
    for (Object[] row : cases) {
      OrbeHWService.nativeHWRecogChar(null, 0, new char[26], 1, ((String) row[0]).toCharArray(), (int) row[1]);
      Check.equal(row[0] + " of length " + row[1], "HwrRecogChar 0 points [] block 1 " + row[2] + "\n",
          Recording.takeCalls());
    }
  }

  private static void candidates() {
    final char[] full = new char[971];
    Arrays.fill(full, 'x');
    full[970] = 0;
    Recording.answer(0, full);
    // The engine writes ten long candidates whatever it was asked for; Java gets as much as it asked for.
    final Object[][] cases = {{"no candidate", 0, 0, 40, 1}, {"one", 0, 1, 40, 26}, {"a line", 1, 1, 2000, 74},
        {"a short array", 1, 10, 40, 40}, {"all ten", 1, 13, 2000, 950}, {"far too many", 1, Integer.MAX_VALUE, 2000, 971}};
    for (Object[] row : cases) {
      final char[] result = new char[(int) row[3]];
      Arrays.fill(result, '-');
      Check.equal((String) row[0], 0, OrbeHWService.nativeHWRecogText(null, 0, (int) row[1], (int) row[2], result, null, 0));
      Check.equal((String) row[0], row[4], new String(result).concat("-").indexOf('-'));
    }

    Recording.answer(21, "ab\uFFFF\0\0cd".toCharArray());
    final char[] text = "----------".toCharArray();
    Check.equal("the status comes back", 21, OrbeHWService.nativeHWRecogText(null, 0, 0, 1, text, null, 0));
    Check.equal("text ends with its first 0", "ab\uFFFF\0------", new String(text));
    final char[] character = new char[30];
    Arrays.fill(character, '-');
    OrbeHWService.nativeHWRecogChar(null, 0, character, 1, null, 0);
    Check.equal("characters come whole", "ab\uFFFF\0\0cd" + "\0".repeat(19) + "----", new String(character));
    Recording.answer(0, new char[0]);
  }

  private static void dump() throws Exception {
    final Path file = Host.device("/data/data/com.varnok.inputmethod/files/pointData.txt");
    Check.isTrue("no folder, no dump", !Files.exists(file));
    Files.createDirectories(file.getParent());
    OrbeHWService.nativeHWRecogText(new int[36], 18, 0, 1, new char[1], null, 0);
    final String line = "0x0, ".repeat(16) + "\r\n";
    Check.equal("a line has 16 values", "char pointData[36]={\r\n" + line + line + "0x0, ".repeat(4) + "};",
        Files.readString(file));
    OrbeHWService.nativeHWRecogChar(new int[] {0, 15, 16, 255, 65535, 4096}, 3, new char[1], 1, null, 0);
    Check.equal("three points, and nothing of the ink before",
        "char pointData[6]={\r\n0x0, 0xf, 0x10, 0xff, 0xffff, 0x1000, };", Files.readString(file));
  }
}
