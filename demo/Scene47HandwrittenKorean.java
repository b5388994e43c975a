import com.varnok.inputmethod.service.handwriting.OrbeHWService;

/** A greeting is written syllable by syllable, with a small model that is trained for the purpose. */
final class Scene47HandwrittenKorean {
  private static final int CELL = 33;  // ink units a square of the picture
  private static final int WIDTH = 20 * CELL;

  public static void main(String[] arguments) throws Exception {
    Host.load();
    HangulPen.makeDatabase();
    System.out.println("\nHandwritten Korean: shape and strokes together tell syllables apart");
    OrbeHWService.nativeHWLoadDB("ko", 0);
    OrbeHWService.nativeHWSetRange('\uffff', "");
    OrbeHWService.nativeHWSetRect(700, 700, 100);

    final char[] syllables = HangulPen.GREETING.toCharArray();
    final StringBuilder names = new StringBuilder();
    final InkPicture picture = new InkPicture(CELL, WIDTH * syllables.length, WIDTH);
    for (int i = 0; i < syllables.length; ++i) {
      final int[] ink = HangulPen.write(syllables[i]);
      picture.draw(ink, i * WIDTH);
      final String candidates = Writer.read(ink);
      names.append(String.format("   %s (then %s)  ", candidates.substring(0, 1), candidates.substring(1, 3)));
    }
    picture.print();
    System.out.println(names.toString().stripTrailing());
  }
}
