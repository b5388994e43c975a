import com.varnok.inputmethod.service.pym.OrbeDecoderService;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.ArrayList;
import java.util.HashSet;
import java.util.Iterator;
import java.util.LinkedHashMap;
import java.util.List;
import java.util.Map;
import java.util.Random;
import java.util.Set;
import java.util.function.Consumer;
import java.util.stream.Stream;

/** Pinyin is typed: does the text that was meant come first? */
final class Chinese {
  private static final String DATABASES = System.getProperty("orbe.databases");
  private static final int SPELLINGS = 1505;  // number of their database
  private static final int CASES = 1500;
  private static final int DRAWN = 1000;
  private static final int DAYS = 14;
  private static final int SENTENCES_A_DAY = 100;
  private static final int NAMES_A_DAY = 20;

  // A sentence takes one of the words at each place.
  private static final String[] SENTENCES = {
    "我|你|他|我们|他们|妈妈|爸爸|姐姐|弟弟|老师|小王|同事|老板 今天|明天|昨天|晚上|下午|周末|下个月|刚才|每天|已经 去|到 "
        + "北京|上海|超市|学校|医院|公司|图书馆|公园|机场|火车站|外婆家|楼下|银行 吃饭|买菜|上班|上课|开会|看病|散步|接人|取钱|看书|跑步 |了|吗",
    "今天|明天|昨天|周末|最近|这几天 天气|外面|北京|上海 很|太|有点|特别|不太|比较 冷|热|舒服|糟糕",
    "你|您|大家|你们 什么时候|几点|怎么|为什么 回家|来|过来|出发|下班|起床|睡觉|走|不说话|还没到 |啊|呢",
    "我|他|孩子|我女儿|我儿子|我朋友 喜欢|想|不想|爱|会|不会|正在 "
        + "听音乐|看电影|打篮球|踢足球|做饭|唱歌|画画|游泳|玩游戏|学英语|洗衣服|写作业|打扫房间|买新手机|喝咖啡|养猫|拍照",
    "麻烦你|请|请你|能不能|可以 帮我|给我|替我 拿一下|看一下|买点水果|倒杯水|打个电话|发个短信|开一下门|关灯|订一张票|叫辆车 |吗",
    "这个|那个|这件衣服|这本书|这道菜|那家店的东西|这部电影|新手机 "
        + "多少钱|太贵了|很便宜|真好看|不错|挺好吃的|没意思|我不喜欢|很有意思|质量很好|在哪儿买的",
    "对不起|不好意思|抱歉 我 迟到了|忘记了|没听见|走错路了|没带钱|堵车了|手机没电了|记错时间了|今天来不了",
    "我们|咱们|要不 一起|先|改天|下次|晚上 去吃火锅|去喝茶|去爬山|去旅行|吃点东西|聊聊|见个面|坐地铁|打车 |怎么样|吧|好不好",
    "祝你 生日快乐|新年快乐|身体健康|工作顺利|一路平安|考试顺利|早日康复",
    "我|他|孩子|妈妈 头疼|肚子疼|感冒了|发烧了|很累|饿了|吃饱了|困了|生气了|很高兴|不舒服|有点紧张 |想休息一下|想早点睡|要去医院",
    "电脑|手机|空调|冰箱|洗衣机|车 坏了|没电了|修好了|还能用吗|太旧了|找不到了 |怎么办|你会修吗",
  };
  private static final String NAME =
      "李|王|张|刘|陈|杨|赵|黄|周|吴|徐|孙|胡|朱|高|林|何|郭|马|罗 小|晓|文|建|国|志|永|秀|玉|海|春|明|丽|美|雪|思|雨|子|家|嘉 "
        + "华|军|红|梅|英|杰|伟|强|芳|娜|静|敏|涛|超|鹏|勇|艳|霞|萱|涵|轩|豪|琪|婷|欣|怡|佳";

  private static final Map<String, String[]> SYLLABLES = new LinkedHashMap<>();  // of words, the most frequent first

  public static void main(String[] arguments) throws Exception {
    final Table table = new Table(arguments);
    for (String line : Files.readAllLines(Path.of(DATABASES, "chinese_words.txt"))) {
      final String[] fields = line.split(" ");
      if (fields.length == 3) SYLLABLES.putIfAbsent(fields[0], fields[1].replaceAll("[0-9]", "").split("'"));
    }
    OrbeDecoderService.nativeImPYMSetDBName(0, SPELLINGS, DATABASES + "/chinese_spellings.ldb");
    ChineseTypist.start(DATABASES + "/chinese.ldb");
    OrbeDecoderService.nativeImPYMCHNSetSKBValue(Tracer.WIDTH, Tracer.HEIGHT);
    OrbeDecoderService.nativeImPYMCHNSetInputMode(ChineseTypist.PINYIN, false);
    final List<String> sentences = texts(CASES, 1, SENTENCES);
    table.row("everyday sentences", sentences, Chinese::comesFirst);
    table.work(
        () -> {
          final List<String> words =
              SYLLABLES.keySet().stream().filter(word -> word.length() > 1).limit(DRAWN).toList();
          final List<String> keys = words.stream().map(word -> String.join("", syllables(word))).toList();
          final Tracer tracer = new Tracer(keys, 0.2, 1);
          tracer.describe();
          final Iterator<int[]> paths = tracer.paths.iterator();
          table.add("frequent words, drawn over the keyboard", words, word -> isDrawn(paths.next(), word));
        });
    table.work(
        () -> {
          final Thumbs thumbs = new Thumbs(() -> {}, "qwertyuiop", "asdfghjkl", "zxcvbnm");
          table.add("the first word of a sentence among five, tapped by quick thumbs", sentences,
              text -> offersFirstWord(text, thumbs::type));
          table.add("the first word of a sentence among five, a tap beside its key", sentences,
              text -> offersFirstWord(text, thumbs::slip));
          final List<String> english = englishWords();
          OrbeDecoderService.nativeImPYMCHNEnableBilingual(true);
          table.add("English words, tapped by quick thumbs", english, word -> isTapped(word, thumbs::type));
          table.add("English words, a tap beside its key", english, word -> isTapped(word, thumbs::slip));
          OrbeDecoderService.nativeImPYMCHNEnableBilingual(false);
        });
    table.work(  // the last one: nobody forgets what is learned here
        () -> {
          final List<String> names = texts(DAYS * NAMES_A_DAY, 2, NAME);
          final List<String> written = texts(DAYS * SENTENCES_A_DAY, 3, SENTENCES);
          for (int i = 0; i < written.size(); ++i) {
            if (i % (SENTENCES_A_DAY / NAMES_A_DAY) == 0) write(names.get(i / (SENTENCES_A_DAY / NAMES_A_DAY)));
            write(written.get(i));
          }
          final List<String> lastWeek = written.subList(written.size() / 2, written.size());
          table.add("own names, 8 to 14 days later", names.subList(0, names.size() / 2), Chinese::comesFirst);
          table.add("everyday sentences after two weeks of others", sentences, Chinese::comesFirst);
          table.add("sentences of last week, by their initials", lastWeek, Chinese::comesByInitials);
        });
  }

  private static boolean isDrawn(int[] path, String word) {
    OrbeDecoderService.nativeImPYMCHNReset();
    Tracer.draw(path);
    return ChineseTypist.candidates(1).contains(word);
  }

  /** All different. */
  private static List<String> texts(int count, int seed, String... patterns) {
    final Random random = new Random(seed);
    return Stream.generate(() -> text(random, patterns[random.nextInt(patterns.length)]))
        .distinct()
        .limit(count)
        .toList();
  }

  private static String text(Random random, String pattern) {
    final StringBuilder text = new StringBuilder();
    for (String place : pattern.split(" ")) {
      final String[] words = place.split("\\|");
      text.append(words[random.nextInt(words.length)]);
    }
    return text.toString();
  }

  /** A character may have several sounds: it has the one of the word that it stands in. */
  private static List<String> syllables(String text) {
    final List<String> syllables = new ArrayList<>();
    for (int at = 0; at < text.length(); ) {
      final String word = firstWord(text.substring(at));
      syllables.addAll(List.of(SYLLABLES.get(word)));
      at += word.length();
    }
    return syllables;
  }

  private static String firstWord(String text) {
    int end = Math.min(text.length(), 8);
    while (!SYLLABLES.containsKey(text.substring(0, end))) --end;
    return text.substring(0, end);
  }

  private static boolean offersFirstWord(String text, Consumer<String> tap) {
    OrbeDecoderService.nativeImPYMCHNReset();
    tap.accept(String.join("", syllables(text)));
    return ChineseTypist.candidates(5).contains(firstWord(text));
  }

  /** Those of the database, but for "women" and others that are pinyin, too. */
  private static List<String> englishWords() throws Exception {
    final Set<String> pinyin = new HashSet<>();
    for (String[] syllables : SYLLABLES.values()) pinyin.add(String.join("", syllables));
    return Files.readAllLines(Path.of(DATABASES, "english_words.txt")).subList(0, 3000).stream()
        .filter(word -> word.matches("[a-z]{3,}") && !pinyin.contains(word))
        .toList();
  }

  private static boolean isTapped(String word, Consumer<String> tap) {
    OrbeDecoderService.nativeImPYMCHNReset();
    tap.accept(word);
    return ChineseTypist.candidates(1).contains(word);
  }

  private static String firstFor(String keys) {
    return ChineseTypist.candidatesFor(keys).get(0);
  }

  private static boolean comesFirst(String text) {
    return firstFor(String.join("", syllables(text))).equals(text);
  }

  private static boolean comesByInitials(String text) {
    final StringBuilder initials = new StringBuilder();
    for (String syllable : syllables(text)) initials.append(syllable.charAt(0));
    return firstFor(initials.toString()).equals(text);
  }

  /** Takes the longest piece of the list that is right, until the text is whole. */
  private static void write(String text) {
    comesFirst(text);
    String rest = text;
    while (!rest.isEmpty()) {
      String piece = "";
      for (String phrase : ChineseTypist.candidates(50)) {
        if (phrase.length() > piece.length() && rest.startsWith(phrase)) piece = phrase;
      }
      if (piece.isEmpty()) piece = rest.substring(0, 1);  // far down the list
      if (ChineseTypist.choose(piece) < 0) return;
      rest = rest.substring(piece.length());
    }
  }
}
