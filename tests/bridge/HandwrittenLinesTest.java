import com.varnok.inputmethod.service.handwriting.OrbeHWService;
import java.util.ArrayList;
import java.util.Arrays;
import java.util.List;

/** Whole lines of ink come back as text. */
final class HandwrittenLinesTest {
  private static final int SIZE = 110;

  public static void main(String[] arguments) throws Exception {
    Host.load();
    Writer.makeDatabaseOfSentences();
    Writer.teachLines();

    open(0);
    final int end = Writer.END;
    final int[] endsEarly = {0, 0, end, end, 0, 0, end, 0, 100, 0, end, end, 100, 0, end, 100, end, end};
    Check.isTrue("four taps with end marks between them", !Writer.readText(endsEarly).startsWith("status"));
    Check.equal("a sentence", "小王上山", Writer.readPage(Writer.write("小王上山", 40, 60, SIZE, 125)));
    final List<int[]> sentence = Writer.write("小王3日上山。", 20, 60, SIZE, 120);
    Check.equal("a number and a full stop", "小王3日上山。", Writer.readPage(sentence));
    final List<int[]> narrow = Writer.write("王大人。大人。", 20, 60, SIZE, 92);
    Check.equal("a full stop close to its neighbours", "王大人。大人。", Writer.readPage(narrow));
    final List<int[]> page = new ArrayList<>(Writer.write("大王下山", 40, 60, SIZE, 125));
    page.addAll(Writer.write("日上木中", 50, 280, SIZE, 125));
    Check.equal("two lines, one under the other", "大王下山日上木中", Writer.readPage(page));
    final List<int[]> outside = Writer.write("小王上山", -20, -60, SIZE, 125);
    Check.equal("a line that leaves the area", "小王上山", Writer.readPage(outside));

    for (int over = 1; over <= 3; ++over) {
      moveLeft(page, over);
      Check.equal("two lines, " + over + " over the left edge", "大王下山日上木中", Writer.readPage(page));
      moveLeft(sentence, over);
      Check.equal("a sentence, " + over + " over the left edge", "小王3日上山。", Writer.readPage(sentence));
    }

    longLine();

    open(1);
    Check.equal("written in the same place", "大中木日", Writer.readPage(Writer.write("大中木日", 40, 60, SIZE, 0)));
    Check.finish();
  }

  /** Ten texts of it need more room than the result has: it takes as many as fit, and ends like any other. */
  private static void longLine() throws Exception {
    final String text = "小王上山大口日中木下".repeat(3);
    final int[] ink = Writer.draw(Writer.write(text, 20, 60, 70, 80).toArray(new int[0][]));
    final char[] result = new char[25 * 10 + 1];
    Arrays.fill(result, '?');
    Check.equal("a long line", 0, OrbeHWService.nativeHWRecogText(ink, ink.length / 2, 0, 10, result, null, 0));
    final String[] texts = new String(result).split("\0", 2)[0].split("\uffff");
    Check.equal("its text", text, texts[0]);
    Check.equal("texts that fit", 8, texts.length);
    Check.equal("the last one is whole", text.length(), texts[7].length());
  }

  /** Moves strokes until the first of their points is so many units left of the area. */
  private static void moveLeft(List<int[]> strokes, int over) {
    int left = Integer.MAX_VALUE;
    for (int[] corners : strokes) for (int k = 0; k < corners.length; k += 2) left = Math.min(left, corners[k]);
    for (int[] corners : strokes) for (int k = 0; k < corners.length; k += 2) corners[k] -= left + over;
  }

  private static void open(int mode) {
    Check.equal("load", 0, OrbeHWService.nativeHWLoadDB("zh_CN", mode));
    Check.equal("range", 0, OrbeHWService.nativeHWSetRange('\uffff', ""));
    Check.equal("area", 0, OrbeHWService.nativeHWSetRect(700, 500, 60));
  }
}
