import com.varnok.inputmethod.service.pym.OrbeDecoderService;
import java.lang.management.ManagementFactory;
import java.nio.charset.StandardCharsets;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.ArrayList;
import java.util.List;

/** Words that no database has are learned, kept in a file from one process to the next, and forgotten on request. */
final class LearningTest {
  private static final String DATABASE = "english.ldb";
  private static final Path WORDS = Path.of("user words");

  public static void main(String[] arguments) throws Exception {
    if (arguments.length == 0) Databases.makeEnglish(Path.of(DATABASE));
    Host.load();
    switch (arguments.length == 0 ? "" : arguments[0]) {
      case "":
        learn();
        inNewProcess("take back");
        inNewProcess("start anew");
        break;
      case "take back":
        takeBack();
        break;
      default:
        startAnew();
        break;
    }
    Check.finish();
  }

  private static void learn() throws Exception {
    Check.equal("nothing to write", 1, export(WORDS));
    EnglishTypist.start(DATABASE);
    Check.isTrue("unknown at first", !EnglishTypist.candidatesFor("zorb").contains("zorblax"));
    for (String word : new String[] {"zorblax", "grufelig", "the"}) write(word);
    Check.isTrue("offered the next time", EnglishTypist.candidatesFor("zorb").contains("zorblax"));
    Check.isTrue("also for a slip", EnglishTypist.candidatesFor("zorlbax").contains("zorblax"));

    Check.equal("no path", 1, OrbeDecoderService.nativeImPYMAWExportUDBToFile(null));
    Check.equal("no such folder", 1, export(Path.of("nowhere/words")));
    Files.write(WORDS, new byte[] {1, 2, 3});
    Check.equal("written", 0, export(WORDS));
    Check.equal("twice", 0, export(WORDS));
    final Path longest = Path.of("n".repeat(255));  // leaves no name for a file beside it
    Check.equal("in place", 0, export(longest));
    Check.equal("the same", Files.readAllBytes(WORDS), Files.readAllBytes(longest));
    Files.delete(longest);
    final Path beside = Path.of(WORDS + ".new");
    Files.createDirectory(beside);
    final byte[] good = Files.readAllBytes(WORDS);
    write("grumpfish");
    Check.equal("no new file can be made", 1, export(WORDS));
    Check.equal("the old one is whole", good, Files.readAllBytes(WORDS));
    Files.delete(beside);
    try (java.util.stream.Stream<Path> files = Files.list(Path.of("."))) {
      Check.equal("nothing left beside it", 2L, files.filter(Files::isRegularFile).count());
    }
    OrbeDecoderService.nativeImPYMExit();
    Check.equal("gone with the exit", 1, export(Path.of("after exit")));

    final byte[] shortcut =
        "\6\0\34\1\0\2\0\3\2\0\3omw\3\0\2\0\11\4\0\11on my way".getBytes(StandardCharsets.ISO_8859_1);
    Check.isTrue("a shortcut is loaded", OrbeDecoderService.nativeImPYMAWLoadExportUdb(shortcut, shortcut.length));
    for (int start = 0; start < 2; ++start) {
      EnglishTypist.start(DATABASE);
      write("plimsy");
      Check.equal("written with the words", 0, export(Path.of("shortcuts")));
      final String written = Files.readString(Path.of("shortcuts"), StandardCharsets.ISO_8859_1);
      Check.isTrue("the shortcut, too", written.contains("on my way"));
    }
    OrbeDecoderService.nativeImPYMExit();
    Files.delete(Path.of("shortcuts"));

    EnglishTypist.start(DATABASE);
    write("bliffen");
    load();
    Check.isTrue("the only word learned since the start", delete("blif", "bliffen"));
    write("snorkwit");
    EnglishTypist.start(DATABASE);
    Check.isTrue("known after a start without an exit", EnglishTypist.candidatesFor("snor").contains("snorkwit"));
    Check.equal("words loaded after the start are written with the new ones", 0, export(WORDS));
  }

  private static void takeBack() throws Exception {
    load();
    EnglishTypist.start(DATABASE);
    final List<String> offered = EnglishTypist.candidatesFor("zorb");
    Check.isTrue("known in a new process", offered.contains("zorblax"));
    Check.isTrue("and so is the other", EnglishTypist.candidatesFor("gr").contains("grufelig"));
    Check.isTrue("and one learned before they were loaded", delete("snor", "snorkwit"));
    Check.isTrue("a word of the database can't be deleted", delete("th", "the"));
    Check.isTrue("and stays", EnglishTypist.candidatesFor("th").contains("the"));

    for (String word : new String[] {"the", "plimsy", "the"}) write(word);
    Check.isTrue("foretold", EnglishTypist.candidates().contains("plimsy"));
    Check.isTrue("deleted there", delete("plim", "plimsy"));
    Check.isTrue("gone from there and from the words", !EnglishTypist.candidatesFor("plim").contains("plimsy"));
    for (String word : new String[] {"the", "and", "the"}) write(word);
    Check.isTrue("a word of the database is foretold, too", delete("", "and"));
    Check.isTrue("and can be deleted there", !EnglishTypist.candidates().contains("and"));

    Check.isTrue("deleted", delete("gr", "grufelig"));
    Check.isTrue("gone from this list", !EnglishTypist.candidates().contains("grufelig"));
    Check.isTrue("gone from the next list", !EnglishTypist.candidatesFor("gr").contains("grufelig"));
    Check.isTrue("the last one", delete("zorb", "zorblax"));
    Check.isTrue("gone, too", !EnglishTypist.candidatesFor("zorb").contains("zorblax"));
    Check.isTrue("nothing left to delete", !OrbeDecoderService.nativePYMAWDelUDBPhrase(0));
    Check.equal("written without them", 0, export(WORDS));
  }

  private static void startAnew() throws Exception {
    load();
    EnglishTypist.start(DATABASE);
    Check.isTrue("deleted for good", !EnglishTypist.candidatesFor("zorb").contains("zorblax"));
    write("zorblax");
    Check.isTrue("until it is written again", EnglishTypist.candidatesFor("zorb").contains("zorblax"));
  }

  private static void write(String word) {
    EnglishTypist.candidatesFor(word);
    Check.isTrue(word + " can be taken as typed", EnglishTypist.choose(word));
  }

  private static boolean delete(String typed, String word) {
    return OrbeDecoderService.nativePYMAWDelUDBPhrase(EnglishTypist.candidatesFor(typed).indexOf(word));
  }

  private static int export(Path file) {
    return OrbeDecoderService.nativeImPYMAWExportUDBToFile(file.toString());
  }

  private static void load() throws Exception {
    final byte[] words = Files.readAllBytes(WORDS);
    Check.isTrue("taken", OrbeDecoderService.nativeImPYMAWLoadExportUdb(words, words.length));
    Check.isTrue("an empty one changes nothing", OrbeDecoderService.nativeImPYMAWLoadExportUdb(new byte[0], 0));
  }

  private static void inNewProcess(String step) throws Exception {
    final List<String> command = new ArrayList<>();
    command.add(ProcessHandle.current().info().command().orElseThrow());
    command.addAll(ManagementFactory.getRuntimeMXBean().getInputArguments());
    command.addAll(List.of("-cp", System.getProperty("java.class.path"), "LearningTest", step));
    Check.equal(step, 0, new ProcessBuilder(command).inheritIO().start().waitFor());
  }
}
