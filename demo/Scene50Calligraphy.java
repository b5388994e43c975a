import com.varnok.inputmethod.service.handwritingbeautify.OrbeHWCBService;
import java.awt.BasicStroke;
import java.awt.Color;
import java.awt.Graphics2D;
import java.awt.RenderingHints;
import java.awt.geom.AffineTransform;
import java.awt.geom.Path2D;
import java.awt.image.BufferedImage;
import java.nio.file.Files;
import java.nio.file.Path;
import javax.imageio.ImageIO;

/** Three drawn characters in every family of styles: the pen's way, and the brush's. */
final class Scene50Calligraphy {
  private static final int CELL = 150;  // pixels; the characters are drawn in a square of 1000

  // Corners of each stroke. The pen rounds them a little.
  private static final int[][][] DRAWINGS = {
    {{440, 90, 500, 130, 540, 180}, {340, 270, 530, 250, 520, 850, 380, 790}, {130, 440, 370, 420, 260, 600, 100, 730},
     {800, 320, 700, 420, 590, 490}, {560, 470, 680, 620, 900, 780}},
    {{250, 90, 360, 110}, {130, 220, 480, 210},
     {300, 300, 240, 313, 196, 350, 180, 400, 196, 450, 240, 487, 300, 500, 360, 487, 404, 450, 420, 400, 404, 350, 360, 313,
      310, 300},
     {640, 90, 645, 560}, {650, 300, 800, 295}, {240, 620, 240, 830, 760, 820}},
    {{480, 120, 400, 400, 300, 650, 160, 860}, {480, 120, 790, 850}, {290, 600, 650, 590}},
  };
  private static final Object[][] FAMILIES = {
    {25, "default"}, {18, "plain"}, {1, "wang"}, {10, "cursive"}, {16, "lishu"}, {17, "gungseoche"}, {19, "gulim"},
    {20, "headline"}, {21, "huminoldche"}, {26, "koreanfat"}, {22, "hand-printed"}, {23, "italic"}, {24, "round hand"},
  };

  public static void main(String[] arguments) throws Exception {
    Host.load();
    final int status = Calligrapher.start(60);
    System.out.println("\nCalligraphy: " + Calligrapher.STYLES + " styles loaded with status " + status);
    OrbeHWCBService.nativeCBSetSlantValue(0);

    final int height = CELL * DRAWINGS.length + 30;
    final BufferedImage picture = new BufferedImage(CELL * (FAMILIES.length + 1), height, BufferedImage.TYPE_INT_RGB);
    final Graphics2D canvas = picture.createGraphics();
    canvas.setRenderingHint(RenderingHints.KEY_ANTIALIASING, RenderingHints.VALUE_ANTIALIAS_ON);
    canvas.setColor(Color.WHITE);
    canvas.fillRect(0, 0, picture.getWidth(), height);
    final StringBuilder svg = new StringBuilder(String.format(
        "<svg xmlns='http://www.w3.org/2000/svg' viewBox='0 0 %d %d'>\n", (FAMILIES.length + 1) * 1000, DRAWINGS.length * 1000));
    for (int row = 0; row < DRAWINGS.length; ++row) {
      final int[] ink = Writer.draw(DRAWINGS[row]);
      show(track(ink), 0, row, false, canvas, svg);
      for (int column = 0; column < FAMILIES.length; ++column) {
        OrbeHWCBService.nativeCBSetStyle((Integer) FAMILIES[column][0]);
        show(Calligrapher.draw(ink), column + 1, row, true, canvas, svg);
      }
    }
    for (int column = 0; column < FAMILIES.length; ++column) {
      canvas.drawString((String) FAMILIES[column][1], (column + 1) * CELL + 30, height - 12);
    }
    ImageIO.write(picture, "png", Path.of("calligraphy.png").toFile());
    Files.writeString(Path.of("calligraphy.svg"), svg + "</svg>\n");
    OrbeHWCBService.nativeCBCloseEngine();
  }

  private static Path2D track(int[] ink) {
    final Path2D path = new Path2D.Double();
    for (int i = 0; i < ink.length; i += 2) {
      if (ink[i] == Writer.END) continue;
      if (i == 0 || ink[i - 2] == Writer.END) path.moveTo(ink[i], ink[i + 1]);
      else path.lineTo(ink[i], ink[i + 1]);
    }
    return path;
  }

  private static void show(Path2D path, int column, int row, boolean filled, Graphics2D canvas, StringBuilder svg) {
    path.transform(AffineTransform.getTranslateInstance(column * 1000, row * 1000));
    svg.append(filled ? "<path d='" : "<path fill='none' stroke='red' stroke-width='8' d='");
    final double[] p = new double[6];
    for (var i = path.getPathIterator(null); !i.isDone(); i.next()) {
      final int kind = i.currentSegment(p);
      svg.append("MLQCZ".charAt(kind));
      for (int k = 0; k < (kind == 3 ? 6 : 2); ++k) svg.append((int) p[k]).append(' ');
    }
    svg.append("'/>\n");
    path.transform(AffineTransform.getScaleInstance(CELL / 1000.0, CELL / 1000.0));
    canvas.setColor(filled ? Color.BLACK : Color.RED);
    canvas.setStroke(new BasicStroke(1));
    if (filled) canvas.fill(path);
    else canvas.draw(path);
  }
}
