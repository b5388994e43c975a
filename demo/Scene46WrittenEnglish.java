import com.varnok.inputmethod.service.handwriting.OrbeHWService;
import java.awt.BasicStroke;
import java.awt.Color;
import java.awt.Graphics2D;
import java.awt.RenderingHints;
import java.awt.image.BufferedImage;
import java.io.File;
import java.nio.file.Files;
import java.nio.file.Path;
import javax.imageio.ImageIO;

/** A few lines of English are written in several hands and read; the ink is left as a picture. */
final class Scene46WrittenEnglish {
  private static final int SIZE = 32;
  private static final int WIDTH = 900;
  private static final int HEIGHT = 420;

  public static void main(String[] arguments) throws Exception {
    Host.load();
    System.out.println("\nWritten English");
    final Path folder = Path.of(System.getProperty("orbe.databases"));
    final Path database = folder.resolve("written_english.dat");
    final boolean hasFonts = Files.exists(database);
    if (hasFonts) {
      EnglishPen.takeDatabase(database);
    } else {
      System.out.println("  no fonts from the network: a small model of school writing serves");
      EnglishPen.makeDatabase();
    }
    OrbeHWService.nativeHWLoadDB("en", 0);
    OrbeHWService.nativeHWSetRange('\u000F', "");
    OrbeHWService.nativeHWSetRect(1000, 1000, 100);

    final String[] lines =
        hasFonts
            ? new String[] {"It's late, so we", "went home with", "25 friends."}
            : new String[] {"I want to go home", "what do you think", "that is right with me"};
    final String[][] hands = {{"EMSReadability", "apart"}, {"EMSElfin", "late"}, {"EMSAllure", "joined"}};
    final BufferedImage picture = new BufferedImage(WIDTH, HEIGHT * hands.length, BufferedImage.TYPE_INT_RGB);
    final Graphics2D canvas = picture.createGraphics();
    canvas.setColor(Color.WHITE);
    canvas.fillRect(0, 0, WIDTH, HEIGHT * hands.length);
    canvas.setColor(Color.BLACK);
    canvas.setStroke(new BasicStroke(2));
    canvas.setRenderingHint(RenderingHints.KEY_ANTIALIASING, RenderingHints.VALUE_ANTIALIAS_ON);
    for (int i = 0; i < hands.length; ++i) {
      final Path font = folder.resolve("fonts/" + hands[i][0] + ".svg");
      final EnglishPen pen = new EnglishPen(hasFonts ? font : EnglishPen.SCHOOL);
      final int[] ink = pen.write(hands[i][1], SIZE, lines);
      draw(ink, i * HEIGHT, canvas);
      final long start = System.nanoTime();
      final String text = Writer.readPage(ink);
      System.out.printf("  %-7s %s  (%d ms)%n", hands[i][1], text, (System.nanoTime() - start) / 1000000);
    }
    ImageIO.write(picture, "png", new File("written_english.png"));
  }

  private static void draw(int[] ink, int top, Graphics2D canvas) {
    for (int k = 0; k < ink.length; k += 2) {
      if (ink[k] == Writer.END) continue;
      final int from = k > 0 && ink[k - 2] != Writer.END ? k - 2 : k;
      canvas.drawLine(ink[from], top + ink[from + 1], ink[k], top + ink[k + 1]);
    }
  }
}
