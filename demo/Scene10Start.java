import com.varnok.inputmethod.service.handwriting.OrbeHWService;
import com.varnok.inputmethod.setting.OrbeVersionInfo;

/** The library loads into a Java process, says which it is, and refuses what it can't do. */
final class Scene10Start {
  public static void main(String[] arguments) {
    Host.load();
    System.out.println("libjni_orbeime.so, built " + OrbeVersionInfo.nativeGetLastBuiltTime());
    System.out.println("  predictive engine " + OrbeVersionInfo.nativeGetPymVersion());
    System.out.println("  handwriting engine " + OrbeVersionInfo.nativeGetHwVersion());
    final int status = OrbeHWService.nativeHWRecogChar(new int[] {10, 10, 0xFFFF, 0, 0xFFFF, 0xFFFF}, 3, new char[26], 1, null, 0);
    System.out.println("  handwriting before its database is loaded: refused with status " + status);
  }
}
