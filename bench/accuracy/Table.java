import java.util.ArrayList;
import java.util.Collections;
import java.util.List;
import java.util.Random;
import java.util.stream.Stream;

/**
 * The rows of one area: how many of 100 cases come out as somebody meant them.
 *
 * <p>Several processes share an area and each works out a part of its rows, so none may depend on another.
 */
final class Table {
  interface Work {
    void run() throws Exception;
  }

  interface Case<T> {
    boolean isRight(T meant) throws Exception;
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

  /** Work that has to be done for one or more rows. It adds them itself. */
  void work(Work work) throws Exception {
    if (works++ % parts == part) work.run();
  }

  <T> void add(String what, List<T> cases, Case<T> test) throws Exception {
    if (cases.isEmpty()) throw new IllegalArgumentException("no cases: " + what);
    int right = 0;
    for (T meant : cases) if (test.isRight(meant)) ++right;
    share(what, right, cases.size());
  }

  void share(String what, int right, int all) {
    System.out.printf("%d %-78s%5.1f%n", 100 * works + ++rows, what, 100.0 * right / all);
  }

  /** So many cases of all, always the same. */
  static List<String> some(int count, Stream<String> all) {
    final List<String> shuffled = new ArrayList<>(all.toList());
    Collections.shuffle(shuffled, new Random(1));
    return shuffled.subList(0, Math.min(count, shuffled.size()));
  }

  /** A row that needs nothing but its cases. */
  <T> void row(String what, List<T> cases, Case<T> test) throws Exception {
    work(() -> add(what, cases, test));
  }
}
