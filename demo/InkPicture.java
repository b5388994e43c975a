/** Ink as blocks of text, for a terminal: two rows of squares make one line. */
final class InkPicture {
  private final int unit;
  private final boolean[][] squares;

  /** A square is `unit` ink units wide and high. */
  InkPicture(int unit, int width, int height) {
    this.unit = unit;
    squares = new boolean[(height / unit + 2) & ~1][width / unit + 1];
  }

  InkPicture draw(int[] ink, int left) {
    for (int k = 0; k < ink.length; k += 2) {
      if (ink[k] != Writer.END) squares[ink[k + 1] / unit][(left + ink[k]) / unit] = true;
    }
    return this;
  }

  void print() {
    for (int y = 0; y < squares.length; y += 2) {
      final StringBuilder line = new StringBuilder();
      for (int x = 0; x < squares[y].length; ++x) {
        line.append(" ▀▄█".charAt((squares[y][x] ? 1 : 0) + (squares[y + 1][x] ? 2 : 0)));
      }
      System.out.println(line.toString().stripTrailing());
    }
  }
}
