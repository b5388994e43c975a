import java.util.List;

/** The word store reads a book and foretells how sentences go on. No native binds one, so a program does it. */
final class Scene27ReadBook {
  public static void main(String[] arguments) throws Exception {
    System.out.println("\nReading a book:");
    final String databases = System.getProperty("orbe.databases");
    final List<String> command =
        List.of(
            System.getProperty("orbe.tools") + "/read_book",
            databases + "/english.ldb",
            databases + "/book.txt",
            "The package ",
            "Configuration files are ",
            "You can install ",
            "the admini");
    final int status = new ProcessBuilder(command).inheritIO().start().waitFor();
    if (status != 0) throw new IllegalStateException("read_book ended with " + status);
  }
}
