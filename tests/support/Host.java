import java.io.IOException;
import java.nio.charset.StandardCharsets;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.Comparator;
import java.util.stream.Stream;

/**
 * The phone around the library: the process that loads it, and the phone's files.
 *
 * <p>Every test has a working folder of its own, empty when it starts. The phone's absolute paths lie in "device"
 * below it.
 */
public final class Host {
  public static void load() {
    System.load(System.getProperty("orbe.library"));
  }

  /** Where a file of the phone with this absolute path is found. */
  static Path device(String absolutePath) {
    return Path.of(System.getenv("ORBE_DEVICE_ROOT") + absolutePath);
  }

  static void write(Path file, byte[] bytes) throws IOException {
    if (file.getParent() != null) Files.createDirectories(file.getParent());
    Files.write(file, bytes);
  }

  static void write(Path file, String text) throws IOException {
    write(file, text.getBytes(StandardCharsets.UTF_8));
  }

  static void delete(Path folder) throws IOException {
    if (!Files.exists(folder)) return;
    try (Stream<Path> files = Files.walk(folder)) {
      for (Path file : (Iterable<Path>) files.sorted(Comparator.reverseOrder())::iterator) Files.delete(file);
    }
  }
}
