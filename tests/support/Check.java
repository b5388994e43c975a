import java.util.Arrays;
import java.util.Objects;

/**
 * Compares what the library answers with what it should. A test is a class with a main method that ends with
 * {@link #finish}; a difference is printed at once and fails the run at the end.
 */
final class Check {
  private static int checks;
  private static int failures;

  static void equal(String what, Object expected, Object actual) {
    ++checks;
    if (Objects.deepEquals(expected, actual)) return;
    ++failures;
    System.out.println("FAILED " + what + "\n  expected " + text(expected) + "\n  but got  " + text(actual));
  }

  static void isTrue(String what, boolean holds) {
    equal(what, true, holds);
  }

  static void finish() {
    System.out.println(checks - failures + " checks passed, " + failures + " failed");
    if (failures > 0 || checks == 0) System.exit(1);
  }

  private static String text(Object value) {
    final String text = Arrays.deepToString(new Object[] {value});
    return text.substring(1, text.length() - 1).replace("\n", "\n           ");
  }
}
