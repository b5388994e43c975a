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

    Check.equal("a word", "little", EnglishPen.read(pen.write("apart", 60, "little")));
    Check.equal("dots and bars behind the word", "little", EnglishPen.read(pen.write("late", 60, "little")));
    Check.equal("joined letters", "something", EnglishPen.read(pen.write("joined", 60, "something")));
    Check.equal("a sentence", "I want to go home", EnglishPen.read(pen.write("joined", 45, "I want to go home")));
    final int[] words = pen.write("apart", 60, "what do you think");
    for (int times : new int[] {7, 14}) {
      final int[] slow = Writer.onQuickScreen(words, times);
      final String what = "from a quick screen, " + slow.length / 2 + " points that tremble";
      Check.equal(what, "what do you think", EnglishPen.read(slow));
    }
    final int[] large = Writer.onQuickScreen(pen.write("joined", 240, "little"), 4);
    Check.equal("large letters tremble, too", "little", EnglishPen.read(large));
    Check.equal(
        "three lines",
        "what do you think that is right with me",
        EnglishPen.read(pen.write("apart", 40, "what do you think", "that is right", "with me")));
    Check.equal("range with marks", 0, OrbeHWService.nativeHWSetRange('\u000f', ""));
    Check.equal("a full stop", "I want to go home.", EnglishPen.read(pen.write("apart", 45, "I want to go home.")));
    final int end = Writer.END;
    Check.equal(
        "a full stop alone", ".", EnglishPen.read(new int[] {400, 500, 401, 502, 403, 504, end, 0, end, end}));
    final int[] dots = {-1, 500, end, 0, 40, 500, end, 0, 80, 500, end, 0, end, end};
    Check.equal("the first of three dots is just outside", "\u2026", EnglishPen.read(dots));

    OrbeHWService.nativeHWReleaseDB();
    Check.equal("after the release", "status 2", EnglishPen.read(pen.write("apart", 60, "little")));
    Check.finish();
  }
}
