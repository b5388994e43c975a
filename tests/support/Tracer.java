import com.varnok.inputmethod.service.pym.OrbeDecoderService;
import java.io.IOException;
import java.util.ArrayList;
import java.util.Arrays;
import java.util.List;
import java.util.stream.IntStream;

/** A finger on the keyboard of a phone, which draws words instead of typing them. */
final class Tracer {
  static final int WIDTH = 1080;
  static final int HEIGHT = 660;

  /** Left, top, right and bottom, Java's type of the key, its character. */
  final List<int[]> keys = new ArrayList<>();

  /** For each word the points of the finger, x and y in turn. */
  final List<int[]> paths = new ArrayList<>();

  /** `noise`: how far the finger misses the middle of a key, in key widths. */
  Tracer(double noise, int seed, List<String> words) throws IOException, InterruptedException {
    this(words, noise, seed);
  }

  /** The rest is what tools/draw_words.cpp is called with: the hand and the keyboard. */
  Tracer(List<String> words, Object... hand) throws IOException, InterruptedException {
    final List<String> command = new ArrayList<>(List.of(System.getProperty("orbe.tools") + "/draw_words"));
    for (Object argument : hand) command.add(argument.toString());
    final Process finger = new ProcessBuilder(command).start();
    finger.getOutputStream().write((String.join("\n", words) + "\n").getBytes());
    finger.getOutputStream().close();
    for (String line : new String(finger.getInputStream().readAllBytes()).split("\n")) {
      if (line.startsWith("key ")) {
        keys.add(numbers(line.substring(4)));
      } else {
        paths.add(numbers(line));
      }
    }
    if (finger.waitFor() != 0 || paths.size() != words.size()) throw new IOException("no paths");
  }

  private static int[] numbers(String line) {
    final String[] fields = line.trim().split("[ ,]+");
    final int[] numbers = new int[fields.length];
    for (int i = 0; i < fields.length; ++i) numbers[i] = Integer.parseInt(fields[i]);
    return numbers;
  }

  /** Tells the library of the keys, as the application does when it shows a keyboard. */
  int describe() {
    OrbeDecoderService.nativeImPYMResetKDBInfo();
    for (int[] key : keys) {
      OrbeDecoderService.nativeAddKDBKeyChar(key[0], key[1], key[2], key[3], (char) key[5], key[4]);
    }
    return OrbeDecoderService.nativeITraceKDBInit();
  }

  /** The key that shows a letter. */
  int[] key(char letter) {
    return keys.stream().filter(key -> key[5] == letter).findFirst().orElseThrow();
  }

  /** Goes on into a small circle, which asks for the last letter twice. */
  static int[] circled(int[] path) {
    final int radius = 40;
    final int steps = 20;
    final int end = path.length;
    final double way = directionAtEnd(path);
    final int[] circled = Arrays.copyOf(path, end + 2 * steps);
    for (int i = 1; i <= steps; ++i) {
      final double angle = way + 2 * Math.PI * i / steps;
      circled[end + 2 * i - 2] = path[end - 2] + (int) (radius * (Math.sin(angle) - Math.sin(way)));
      circled[end + 2 * i - 1] = path[end - 1] + (int) (radius * (Math.cos(way) - Math.cos(angle)));
    }
    return circled;
  }

  /** Goes on straight, as a finger that doesn't stop in time. */
  static int[] tooFar(int[] path, int distance) {
    final int end = path.length;
    final double way = directionAtEnd(path);
    final int[] longer = Arrays.copyOf(path, end + 2);
    longer[end] = path[end - 2] + (int) (distance * Math.cos(way));
    longer[end + 1] = path[end - 1] + (int) (distance * Math.sin(way));
    return longer;
  }

  /** The same way with a point wherever the finger comes two pixels further. */
  static int[] slowly(int[] path) {
    final IntStream.Builder points = IntStream.builder();
    for (int i = 0; i + 3 < path.length; i += 2) {
      final int dx = path[i + 2] - path[i];
      final int dy = path[i + 3] - path[i + 1];
      final int steps = Math.max(Math.abs(dx), Math.abs(dy)) / 2;
      for (int k = 0; k < steps; ++k) points.add(path[i] + dx * k / steps).add(path[i + 1] + dy * k / steps);
    }
    return points.add(path[path.length - 2]).add(path[path.length - 1]).build().toArray();
  }

  /** Stays on a key for a while. */
  static int[] resting(int[] key) {
    final int[] path = new int[100];
    for (int i = 0; i < path.length; ++i) path[i] = (key[i % 2] + key[i % 2 + 2]) / 2;
    return path;
  }

  /** The same way by a hand that trembles. */
  static int[] trembling(int[] path) {
    final int[] trembling = path.clone();
    for (int i = 0; i + 1 < path.length; i += 2) {
      trembling[i] += (int) (10 * Math.sin(0.16 * i));
      trembling[i + 1] += (int) (10 * Math.cos(0.12 * i));
    }
    return trembling;
  }

  private static double directionAtEnd(int[] path) {
    final int end = path.length;
    int before = end - 2;
    while (before > 0 && Math.hypot(path[end - 2] - path[before], path[end - 1] - path[before + 1]) < 50) before -= 2;
    return Math.atan2(path[end - 1] - path[before + 1], path[end - 2] - path[before]);
  }

  static int draw(int[] path) {
    OrbeDecoderService.nativeResetTracePoint();
    for (int i = 0; i + 1 < path.length; i += 2) OrbeDecoderService.nativeAddTracePoint(path[i], path[i + 1]);
    return OrbeDecoderService.nativeProcessTrace();
  }
}
