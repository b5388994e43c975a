import com.varnok.inputmethod.service.handwriting.OrbeHWService;

/** Three characters are drawn and named, with a small model that is trained for the purpose. */
final class Scene40Handwriting {
  private static final int[][][] DRAWINGS = {
    {{310, 110, 300, 480}, {150, 260, 160, 510, 480, 490}, {470, 250, 485, 500}},
    {{120, 240, 510, 225}, {320, 90, 315, 560}, {300, 250, 230, 380, 110, 470}, {330, 250, 420, 390, 540, 450}},
    {{150, 230, 165, 390}, {150, 230, 500, 215, 480, 385}, {170, 370, 485, 365}, {320, 90, 330, 570}},
  };
  private static final int CELL = 25;  // ink units a square of the picture
  private static final int WIDTH = 26 * CELL;

  public static void main(String[] arguments) throws Exception {
    Host.load();
    Writer.makeDatabase();
    System.out.println("\nHandwriting, with a model of " + Writer.CHARACTERS.length() + " characters");
    OrbeHWService.nativeHWLoadDB("zh_CN", 0);
    OrbeHWService.nativeHWSetRange('\uffff', "");
    OrbeHWService.nativeHWSetRect(700, 700, 100);

    final StringBuilder names = new StringBuilder();
    final InkPicture picture = new InkPicture(CELL, WIDTH * DRAWINGS.length, WIDTH);
    for (int i = 0; i < DRAWINGS.length; ++i) {
      final int[] ink = Writer.draw(DRAWINGS[i]);
      picture.draw(ink, i * WIDTH);
      final String candidates = Writer.read(ink);
      names.append(String.format("     %s   (then %s)      ", candidates.substring(0, 1), candidates.substring(1, 4)));
    }
    picture.print();
    System.out.println(names.toString().stripTrailing());
  }
}
