import com.varnok.inputmethod.service.handwriting.OrbeHWService;

/** Drawn syllables come back, each the first of its candidates. */
final class HandwrittenKoreanTest {
  public static void main(String[] arguments) throws Exception {
    Host.load();
    HangulPen.makeDatabase();
    Check.equal("load", 0, OrbeHWService.nativeHWLoadDB("ko", 0));
    Check.equal("range", 0, OrbeHWService.nativeHWSetRange('\uffff', ""));
    Check.equal("area", 0, OrbeHWService.nativeHWSetRect(700, 700, 100));
    final StringBuilder read = new StringBuilder();
    for (char syllable : HangulPen.GREETING.toCharArray()) {
      read.append(Writer.read(HangulPen.write(syllable)).charAt(0));
    }
    Check.equal("a greeting", HangulPen.GREETING, read.toString());
    Check.finish();
  }
}
