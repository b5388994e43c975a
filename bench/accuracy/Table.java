import java.util.List;

/**
 * One area of the table. A row is a share of cases that come out as they were meant.
 *
 * <p>Several processes share an area: each works out its part of the rows. So no row may depend on one before it.
 */
final class Table {
  interface Case<T> {
    boolean isRight(T meant) throws Exception;
  }

  interface Work {
    void run() throws Exception;
  }

  private final int part;
  private final int parts;
  private int works;
  private int rows;

  /** The arguments say which part, from 0 on, and of how many. */
  Table(String[] arguments) {
    part = Integer.parseInt(arguments[0]);
    parts = Integer.parseInt(arguments[1]);
    Host.load();
  }

  /** Work that gives several rows, or needs more than its cases. */
  void work(Work work) throws Exception {
    if (works++ % parts == part) work.run();
  }

  <T> void row(String what, List<T> cases, Case<T> test) throws Exception {
    work(() -> print(what, cases, test));
  }

  /** A row within a work. */
  <T> void print(String what, List<T> cases, Case<T> test) throws Exception {
    int right = 0;
    for (T meant : cases) if (test.isRight(meant)) ++right;
    System.out.printf("%d %-78s%5.1f%n", 100 * works + ++rows, what, 100.0 * right / cases.size());
  }
}
