import com.varnok.inputmethod.handwriting.ReturnInfo;
import com.varnok.inputmethod.service.handwritingbeautify.OrbeHWCBService;
import java.awt.geom.Path2D;
import java.nio.ByteBuffer;
import java.nio.ByteOrder;
import java.util.ArrayList;
import java.util.List;

/** Somebody who draws with a brush: has styles loaded, and sees what becomes of the ink. */
final class Calligrapher {
  static final int STYLES = 40;

  /** Starts the engine with styles that differ only in their family. Returns the status of loading them. */
  static int start(int penWidth) {
    OrbeHWCBService.nativeCBInitEngine();
    // The number of styles, the first of the user's, how many these are, and eight parameters for each.
    final ByteBuffer bytes = ByteBuffer.allocate(6 + 16 * STYLES).order(ByteOrder.LITTLE_ENDIAN);
    bytes.putShort((short) STYLES).putShort((short) 34).putShort((short) 0);
    for (int i = 0; i < STYLES; ++i) {
      for (int value : new int[] {2, 2, 0, 4, penWidth, 10, 0, 0}) bytes.putShort((short) value);
    }
    return OrbeHWCBService.nativeCBLoadPDB(bytes.capacity(), bytes.array());
  }

  /** What the brush draws for some ink. */
  static Path2D draw(int[] ink) {
    final Path2D drawn = new Path2D.Double(Path2D.WIND_NON_ZERO);
    for (Path2D outline : outlines(ink)) drawn.append(outline, false);
    return drawn;
  }

  /** The outline of each stroke: cubic curves. Where a style leaves a step between two, a line goes over it. */
  static List<Path2D> outlines(int[] ink) {
    final int[] words = new int[100000];
    final ReturnInfo info =
        (ReturnInfo) OrbeHWCBService.nativeCBBeautifyStrokes(ink, ink.length / 2, words, words.length);
    if (info.resultValue != 0) throw new IllegalStateException("status " + info.resultValue);
    final List<Path2D> outlines = new ArrayList<>();
    Path2D outline = null;
    for (int i = 0; i < info.contourNum; i += outline == null ? 2 : 8) {
      if (words[i] == Writer.END) {
        outline = null;
        continue;
      }
      if (outline == null) {
        outline = new Path2D.Double(Path2D.WIND_NON_ZERO);
        outline.moveTo(words[i], words[i + 1]);
        outlines.add(outline);
      } else {
        outline.lineTo(words[i], words[i + 1]);
      }
      outline.curveTo(words[i + 2], words[i + 3], words[i + 4], words[i + 5], words[i + 6], words[i + 7]);
    }
    return outlines;
  }
}
