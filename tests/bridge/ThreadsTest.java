import android.content.res.AssetManager;
import com.varnok.inputmethod.dbmanager.hotword.OrbeHotwordConvert;
import com.varnok.inputmethod.handwriting.ReturnInfo;
import com.varnok.inputmethod.service.handwriting.OrbeHWService;
import com.varnok.inputmethod.service.handwritingbeautify.OrbeHWCBService;
import com.varnok.inputmethod.service.pym.OrbeDecoderService;
import java.io.InputStream;
import java.nio.charset.StandardCharsets;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.ArrayList;
import java.util.List;
import java.util.concurrent.FutureTask;

/** An application uses a service from several threads: it types while words are saved, and reads ink while it is set up. */
final class ThreadsTest {
  private static final int ROUNDS = 300;
  private static final byte[] STYLES = new byte[6 + 16 * 40];

  static {
    STYLES[0] = 40;
  }

  public static void main(String[] arguments) throws Exception {
    Host.load();
    Databases.makeEnglish(Path.of("english.ldb"));
    Databases.makeChinese(Path.of("chinese.ldb"), ChineseTypist.MAINLAND);
    Writer.makeDatabase();
    start();
    Check.equal("handwriting", 0, OrbeHWService.nativeHWLoadDB("zh_CN", 0));
    startCalligraphy();
    OrbeHotwordConvert.pymHotwordSetLDBFileName(ChineseTypist.MAINLAND, "chinese.ldb");

    final int[] ink = Writer.draw(new int[] {310, 110, 300, 480}, new int[] {150, 260, 160, 510, 480, 490});
    final List<Thread> threads = new ArrayList<>();
    for (Runnable work :
        new Runnable[] {
          () -> EnglishTypist.candidatesFor("hello"),
          () -> ChineseTypist.candidatesFor("nihao"),
          () -> OrbeDecoderService.nativeImPYMCHNLoadLDBNum(ChineseTypist.MAINLAND, true),
          () -> OrbeDecoderService.nativePYMAWSetInputLanguage(true),
          () -> OrbeDecoderService.nativeImPYMCHNExportUDB(ChineseTypist.MAINLAND, "phrases.txt"),
          ThreadsTest::start,
          () -> Writer.read(ink),
          () -> OrbeHWService.nativeHWLoadDB("zh_CN", 0),
          () -> OrbeHWCBService.nativeCBBeautifyStrokes(ink, ink.length / 2, new int[20000], 20000),
          ThreadsTest::startCalligraphy,
          ThreadsTest::convert,
          ThreadsTest::convert,
        }) {
      threads.add(new Thread(() -> {
        for (int i = 0; i < ROUNDS; ++i) work.run();
      }));
    }
    for (Thread thread : threads) thread.start();
    for (Thread thread : threads) thread.join();

    start();
    Check.isTrue("typing goes on", EnglishTypist.candidatesFor("hello").contains("hello"));
    OrbeHWService.nativeHWSetRange('\uffff', "");
    OrbeHWService.nativeHWSetRect(700, 700, 100);
    Check.equal("so does reading", 10, Writer.read(ink).length());
    Check.equal("and drawing", 0,
        ((ReturnInfo) OrbeHWCBService.nativeCBBeautifyStrokes(ink, ink.length / 2, new int[20000], 20000)).resultValue);
    Check.equal("and the converter", 0, convert());
    typeWhileSaving();
    Check.finish();
  }

  /** The disk is a pipe here: it takes the rest of a long file when somebody reads. Who waits for that never ends. */
  private static void typeWhileSaving() throws Exception {
    final byte[] words = "phrase\n".repeat(20000).getBytes(StandardCharsets.US_ASCII);
    OrbeDecoderService.nativeImPYMCHNLoadExportUdb(ChineseTypist.TAIWAN, words, words.length);
    new ProcessBuilder("mkfifo", "disk").start().waitFor();
    final FutureTask<Integer> saving =
        new FutureTask<>(() -> OrbeDecoderService.nativeImPYMCHNExportUDB(ChineseTypist.TAIWAN, "disk"));
    new Thread(saving).start();
    try (InputStream disk = Files.newInputStream(Path.of("disk"))) {  // opens when the words are being written
      Check.isTrue("typing waits for no disk", EnglishTypist.candidatesFor("hello").contains("hello"));
      Check.isTrue("which gets all words", disk.readAllBytes().length >= words.length);
    }
    Check.equal("saved", 0, saving.get());
  }

  private static int convert() {
    OrbeHotwordConvert.pymHotwordInit(new AssetManager("assets"));
    return OrbeHotwordConvert.pymHotwordAddMdbPhrase("号山", "HaoShan");
  }

  private static void startCalligraphy() {
    OrbeHWCBService.nativeCBInitEngine();
    OrbeHWCBService.nativeCBLoadPDB(STYLES.length, STYLES);
    OrbeHWCBService.nativeCBSetCbRect(700, 700, 38);
    OrbeHWCBService.nativeCBSetStyle(18);
  }

  private static void start() {
    EnglishTypist.start("english.ldb");
    ChineseTypist.start("chinese.ldb");
  }
}
