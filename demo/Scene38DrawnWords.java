import com.varnok.inputmethod.service.pym.OrbeDecoderService;
import java.awt.BasicStroke;
import java.awt.Color;
import java.awt.Font;
import java.awt.Graphics2D;
import java.awt.RenderingHints;
import java.awt.geom.Path2D;
import java.awt.image.BufferedImage;
import java.io.File;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.ArrayList;
import java.util.List;
import javax.imageio.ImageIO;

/** Words are drawn over the keyboard with one stroke each, in English and in Chinese. */
final class Scene38DrawnWords {
  private static final double NOISE = 0.2;
  private static final int SPELLINGS = 1505;
  private static final int COLUMNS = 3;
  private static final int HALF = 2;

  public static void main(String[] arguments) throws Exception {
    Host.load();
    final String databases = System.getProperty("orbe.databases");
    final List<Drawing> drawings = new ArrayList<>();

    EnglishTypist.start(databases + "/english.ldb");
    OrbeDecoderService.nativePYMAWSetSKBValue(Tracer.WIDTH, Tracer.HEIGHT);
    OrbeDecoderService.nativePYMAWSetInputMode(6, false);
    System.out.println("\nDrawing English words over the keyboard");
    final List<String> sentence = List.of("draw", "these", "words", "without", "typing", "see", "you", "all", "too");
    Tracer tracer = new Tracer(NOISE, 7, sentence);
    tracer.describe();
    final int too = sentence.indexOf("too");  // without a circle at its end that is "to"
    tracer.paths.set(too, Tracer.circled(tracer.paths.get(too)));
    final StringBuilder text = new StringBuilder();
    for (int[] path : tracer.paths) {
      Tracer.draw(path);
      final List<String> words = EnglishTypist.candidates();
      System.out.println("  " + String.join("  ", words.subList(0, Math.min(7, words.size()))));
      text.append(text.length() == 0 ? "" : " ").append(words.get(0));
      drawings.add(new Drawing(path, words.get(0)));
      EnglishTypist.choose(words.get(0));
    }
    System.out.println("  " + text);
    countFirstPlaces();

    OrbeDecoderService.nativeImPYMSetDBName(0, SPELLINGS, databases + "/chinese_spellings.ldb");
    ChineseTypist.start(databases + "/chinese.ldb");
    OrbeDecoderService.nativeImPYMCHNSetSKBValue(Tracer.WIDTH, Tracer.HEIGHT);
    OrbeDecoderService.nativeImPYMCHNSetInputMode(ChineseTypist.PINYIN, false);
    System.out.println("Drawing pinyin");
    tracer = new Tracer(NOISE, 8, List.of("nihao", "pengyou", "zhongguo"));
    tracer.describe();
    for (int[] path : tracer.paths) {
      OrbeDecoderService.nativeImPYMCHNReset();
      Tracer.draw(path);
      final List<String> phrases = ChineseTypist.candidates(7);
      System.out.println(
          String.format("  %-10s", OrbeDecoderService.nativeImPYMCHNGetSpell()) + String.join("  ", phrases));
      final Font font = new Font(Font.SANS_SERIF, Font.BOLD, 64);
      final boolean shown = font.canDisplayUpTo(phrases.get(0)) < 0;  // not every machine has Chinese characters
      drawings.add(new Drawing(path, shown ? phrases.get(0) : OrbeDecoderService.nativeImPYMCHNGetSpell()));
    }
    ImageIO.write(picture(tracer, drawings), "png", new File("drawn_words.png"));
  }

  /** Each of the most frequent words once, by a finger that misses the keys' middles by a fifth of their width. */
  private static void countFirstPlaces() throws Exception {
    final List<String> words =
        Files.readAllLines(Path.of(System.getProperty("orbe.source"), "tools/english_words.txt")).stream()
            .filter(word -> word.matches("[a-z]{2,}"))
            .limit(500)
            .toList();
    final List<int[]> paths = new Tracer(NOISE, 9, words).paths;
    int first = 0;
    int third = 0;
    for (int i = 0; i < words.size(); ++i) {
      OrbeDecoderService.nativePYMAWClearInput();
      Tracer.draw(paths.get(i));
      final int place = EnglishTypist.candidates().indexOf(words.get(i));
      if (place == 0) ++first;
      if (place >= 0 && place < 3) ++third;
    }
    System.out.println("  Of the " + words.size() + " most frequent words, " + first + " come first and " + third
            + " among the first three");
  }

  private record Drawing(int[] path, String read) {}

  private static BufferedImage picture(Tracer tracer, List<Drawing> drawings) {
    final int width = Tracer.WIDTH / HALF;
    final int height = Tracer.HEIGHT / HALF;
    final int rows = (drawings.size() + COLUMNS - 1) / COLUMNS;
    final BufferedImage image = new BufferedImage(width * COLUMNS, height * rows, BufferedImage.TYPE_INT_RGB);
    final Graphics2D pen = image.createGraphics();
    pen.setRenderingHint(RenderingHints.KEY_ANTIALIASING, RenderingHints.VALUE_ANTIALIAS_ON);
    for (int i = 0; i < drawings.size(); ++i) {
      final Graphics2D part = (Graphics2D) pen.create(i % COLUMNS * width, i / COLUMNS * height, width, height);
      part.scale(1.0 / HALF, 1.0 / HALF);
      drawKeys(part, tracer);
      drawPath(part, drawings.get(i));
    }
    return image;
  }

  private static void drawKeys(Graphics2D pen, Tracer tracer) {
    pen.setColor(new Color(0xE4E7EA));
    pen.fillRect(0, 0, Tracer.WIDTH, Tracer.HEIGHT);
    pen.setFont(new Font(Font.SANS_SERIF, Font.PLAIN, 52));
    for (int[] key : tracer.keys) {
      pen.setColor(Color.WHITE);
      pen.fillRoundRect(key[0] + 6, key[1] + 8, key[2] - key[0] - 12, key[3] - key[1] - 16, 20, 20);
      pen.setColor(new Color(0x9AA3AB));
      pen.drawString(String.valueOf((char) key[5]), (key[0] + key[2]) / 2 - 14, (key[1] + key[3]) / 2 + 18);
    }
  }

  private static void drawPath(Graphics2D pen, Drawing drawing) {
    final int[] path = drawing.path();
    final Path2D line = new Path2D.Double();
    line.moveTo(path[0], path[1]);
    for (int i = 2; i + 1 < path.length; i += 2) line.lineTo(path[i], path[i + 1]);
    pen.setColor(new Color(0x1E88E5));
    pen.setStroke(new BasicStroke(14, BasicStroke.CAP_ROUND, BasicStroke.JOIN_ROUND));
    pen.draw(line);
    pen.fillOval(path[0] - 22, path[1] - 22, 44, 44);
    pen.setColor(new Color(0x263238));
    pen.setFont(new Font(Font.SANS_SERIF, Font.BOLD, 64));
    final String read = drawing.read();
    final int center = (Tracer.WIDTH - pen.getFontMetrics().stringWidth(read)) / 2;
    pen.drawString(read, center, Tracer.HEIGHT - 55);
  }
}
