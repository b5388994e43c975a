import com.varnok.inputmethod.service.handwriting.OrbeHWService;

/** Written English comes back as text. */
final class WrittenEnglishTest {
  public static void main(String[] arguments) throws Exception {
    Host.load();
    EnglishPen.makeDatabase();
    final EnglishPen pen = new EnglishPen(EnglishPen.SCHOOL);
    Check.equal("load", 0, OrbeHWService.nativeHWLoadDB("en", 0));
    Check.equal("range", 0, OrbeHWService.nativeHWSetRange('\u0007', ""));
    Check.equal("area", 0, OrbeHWService.nativeHWSetRect(1000, 1000, 100));

    Check.equal("a word", "little", Writer.readPage(pen.write("apart", 60, "little")));
    Check.equal("dots and bars behind the word", "little", Writer.readPage(pen.write("late", 60, "little")));
    Check.equal("joined letters", "something", Writer.readPage(pen.write("joined", 60, "something")));
    Check.equal("a sentence", "I want to go home", Writer.readPage(pen.write("joined", 45, "I want to go home")));
    final int[] words = pen.write("apart", 60, "what do you think");
    for (int times : new int[] {7, 14}) {
      final int[] slow = Writer.onQuickScreen(words, times);
      final String what = "from a quick screen, " + slow.length / 2 + " points that tremble";
      Check.equal(what, "what do you think", Writer.readPage(slow));
    }
    final int[] large = Writer.onQuickScreen(pen.write("joined", 240, "little"), 4);
    Check.equal("large letters tremble, too", "little", Writer.readPage(large));
    Check.equal(
        "three lines",
        "what do you think that is right with me",
        Writer.readPage(pen.write("apart", 40, "what do you think", "that is right", "with me")));
    Check.equal("range with marks", 0, OrbeHWService.nativeHWSetRange('\u000f', ""));
    Check.equal("a full stop", "I want to go home.", Writer.readPage(pen.write("apart", 45, "I want to go home.")));
    final int end = Writer.END;
    Check.equal(
        "a full stop alone", ".", Writer.readPage(new int[] {400, 500, 401, 502, 403, 504, end, 0, end, end}));
    final int[] dots = {-1, 500, end, 0, 40, 500, end, 0, 80, 500, end, 0, end, end};
    Check.equal("the first of three dots is just outside", "\u2026", Writer.readPage(dots));

    OrbeHWService.nativeHWReleaseDB();
    Check.equal("after the release", "status 2", Writer.readPage(pen.write("apart", 60, "little")));
    Check.finish();
  }
}
