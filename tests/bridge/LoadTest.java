import android.content.res.AssetManager;
import com.varnok.inputmethod.candidate.OrbeCandDetailInfo;
import com.varnok.inputmethod.dbmanager.hotword.OrbeHotwordConvert;
import com.varnok.inputmethod.handwriting.ReturnInfo;
import com.varnok.inputmethod.service.handwriting.OrbeHWService;
import com.varnok.inputmethod.service.handwritingbeautify.OrbeHWCBService;
import com.varnok.inputmethod.service.pym.OrbeDecoderService;
import com.varnok.inputmethod.setting.OrbeVersionInfo;
import java.io.File;
import java.io.IOException;
import java.lang.reflect.Array;
import java.lang.reflect.InvocationTargetException;
import java.lang.reflect.Method;
import java.lang.reflect.Modifier;
import java.net.URL;
import java.net.URLClassLoader;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.Arrays;
import java.util.Comparator;

/** The library loads, binds all its natives, and none of them trusts what it is given. */
final class LoadTest {
  public static void main(String[] arguments) throws Exception {
    for (Class<?> service : new Class<?>[] {OrbeDecoderService.class, OrbeHWService.class, OrbeHWCBService.class}) {
      Check.isTrue("a process without " + service.getName() + " is refused", refusedWithout(service.getName()));
    }

    Check.equal("what calligraphy throws without its result class",
        "java.lang.NoClassDefFoundError: com/varnok/inputmethod/handwriting/ReturnInfo", calligraphyWithoutItsResult());

    Host.load();
    final long atLoad = kilobytes("Private_Dirty:");
    Check.equal("version of the predictive engine", "9.7.2.0", OrbeVersionInfo.nativeGetPymVersion());
    Check.equal("version of the handwriting engine", "20302", OrbeVersionInfo.nativeGetHwVersion());
    Check.equal("the same as a number", 20302L, OrbeHWService.nativeHWGetEngineVer());
    final String built = OrbeVersionInfo.nativeGetLastBuiltTime();
    Check.isTrue("date of the build: " + built, built.matches("[A-Z][a-z]{2} [ 0-9]\\d 20\\d\\d \\d\\d:\\d\\d:\\d\\d"));

    for (int round = 0; round < 2; ++round) {  // before the start of the services, and after it
      callEverything(0);
      callEverything(-1);
      callEverything(Integer.MAX_VALUE);
      Check.isTrue("start", OrbeDecoderService.nativeImPYMInit(new AssetManager("assets"), '\0', '\0'));
      OrbeHWCBService.nativeCBInitEngine();
    }
    final long written = kilobytes("Private_Dirty:") - atLoad;
    final boolean inLargePages = kilobytes("AnonHugePages:") > 0;  // there a single byte counts 2 MB
    Check.isTrue(
        "a service without a language has written " + written + " K", written > 0 && (written < 8000 || inLargePages));
    Check.isTrue("end", OrbeDecoderService.nativeImPYMExit());
    Check.finish();
  }

  /** Loads the library from a class loader that lacks one class. */
  private static boolean refusedWithout(String missing) throws Exception {
    try (URLClassLoader loader = loaderWithout(missing)) {
      loader.loadClass("Host").getMethod("load").invoke(null);
      return false;
    } catch (InvocationTargetException e) {
      return e.getCause() instanceof LinkageError;
    }
  }

  /** With a copy of the library, which belongs to the first class loader that loads it. */
  private static String calligraphyWithoutItsResult() throws Exception {
    final String library = System.getProperty("orbe.library");
    final Path copy = Path.of("copy.so").toAbsolutePath();
    Files.copy(Path.of(library), copy);
    System.setProperty("orbe.library", copy.toString());
    try (URLClassLoader loader = loaderWithout(ReturnInfo.class.getName())) {
      loader.loadClass("Host").getMethod("load").invoke(null);
      return "nothing, but answers " + loader.loadClass(OrbeHWCBService.class.getName())
          .getMethod("nativeCBBeautifyStrokes", int[].class, int.class, int[].class, int.class)
          .invoke(null, new int[6], 3, new int[8], 8);
    } catch (InvocationTargetException e) {
      return e.getCause().toString();
    } finally {
      System.setProperty("orbe.library", library);
    }
  }

  private static URLClassLoader loaderWithout(String missing) throws IOException {
    final String[] folders = System.getProperty("java.class.path").split(File.pathSeparator);
    final URL[] urls = new URL[folders.length];
    for (int i = 0; i < urls.length; ++i) urls[i] = new File(folders[i]).toURI().toURL();
    return new URLClassLoader(urls, ClassLoader.getPlatformClassLoader()) {
      @Override
      protected Class<?> findClass(String name) throws ClassNotFoundException {
        if (name.equals(missing)) throw new ClassNotFoundException(name);
        return super.findClass(name);
      }
    };
  }

  /** What the system says of the library's memory; its variables lie behind its file. */
  private static long kilobytes(String measure) throws IOException {
    long sum = 0;
    String previous = "";
    boolean isLibrary = false;
    for (String line : Files.readAllLines(Path.of("/proc/self/smaps"))) {
      final String[] words = line.split("\\s+");
      if (words[0].matches("\\p{XDigit}+-\\p{XDigit}+")) {
        final String[] range = words[0].split("-");
        isLibrary = line.contains("/libjni_orbeime") || isLibrary && words.length < 6 && range[0].equals(previous);
        previous = range[1];
      } else if (isLibrary && words[0].equals(measure)) {
        sum += Long.parseLong(words[1]);
      }
    }
    return sum;
  }

  /** Calls each native with this number wherever one is asked for, with nothing for objects, then with short arrays. */
  private static void callEverything(int number) throws Exception {
    for (Class<?> type :
        new Class<?>[] {
          OrbeDecoderService.class,
          OrbeHWService.class,
          OrbeHWCBService.class,
          OrbeHotwordConvert.class,
          OrbeVersionInfo.class
        }) {
      final Method[] methods = type.getDeclaredMethods();
      Arrays.sort(methods, Comparator.comparing(Method::getName));
      for (Method method : methods) {
        if (!Modifier.isNative(method.getModifiers())) continue;
        for (boolean withObjects : new boolean[] {false, true}) {
          final Object[] values =
              Arrays.stream(method.getParameterTypes()).map(t -> argument(t, number, withObjects)).toArray();
          final Object answer = method.invoke(null, values);
          if (method.getReturnType() == String.class) Check.isTrue(method.getName() + " has a text", answer != null);
        }
      }
    }
  }

  private static Object argument(Class<?> type, int number, boolean withObjects) {
    if (type == int.class) return number;
    if (type == boolean.class) return number != 0;
    if (type == char.class) return (char) number;
    if (type == byte.class) return (byte) number;
    if (!withObjects) return null;
    if (type == String.class) return "a";
    if (type == OrbeCandDetailInfo.class) return new OrbeCandDetailInfo();
    return type.isArray() ? Array.newInstance(type.getComponentType(), 3) : new AssetManager("nowhere");
  }
}
