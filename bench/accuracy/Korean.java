import com.varnok.inputmethod.service.pym.OrbeDecoderService;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.LinkedHashSet;
import java.util.List;
import java.util.Set;

/** Korean is tapped: what does a space make of the words? */
final class Korean {
  private static final String DATABASES = System.getProperty("orbe.databases");
  private static final int CASES = 2000;

  // No list has all forms of a word, so everyday ones are made here. Where there are two, the second stands behind a
  // vowel.
  private static final String NOUNS =
      "나 너 우리 저 엄마 아빠 언니 오빠 동생 친구 선생님 아이 사람 집 방 학교 회사 병원 은행 가게 식당 시장 공항 역 길 버스 기차 비행기 전화 사진 음악 "
          + "영화 드라마 노래 책 신문 편지 선물 옷 신발 가방 모자 안경 시계 돈 밥 빵 물 커피 차 술 고기 과일 사과 생선 김치 라면 치킨 아침 점심 저녁 오늘 "
          + "내일 어제 주말 생일 방학 여행 운동 축구 수영 공부 숙제 시험 일 회의 약속 문제 이야기 생각 마음 기분 날씨 비 눈 바람 여름 겨울 봄 가을 바다 산 "
          + "강 공원 서울 부산 한국 미국 머리 손 발 배 감기 약 이름 나이 말 시간 이유 처음 다음";
  private static final String PARTICLES =
      "을/를 이/가 은/는 과/와 이랑/랑 에서 에 도 만 까지 부터 한테 에서는 보다 처럼 이에요/예요 입니다 이야/야 이라고/라고";
  // A verb before endings, before those with a vowel, and in the past.
  private static final String[] VERBS = {
    "가 가 갔", "오 와 왔", "먹 먹어 먹었", "마시 마셔 마셨", "보 봐 봤", "자 자 잤", "하 해 했", "공부하 공부해 공부했", "일하 일해 일했",
    "좋아하 좋아해 좋아했", "전화하 전화해 전화했", "시작하 시작해 시작했", "기다리 기다려 기다렸", "만나 만나 만났", "배우 배워 배웠",
    "읽 읽어 읽었", "쓰 써 썼", "듣 들어 들었", "걷 걸어 걸었", "앉 앉아 앉았", "사 사 샀", "팔 팔아 팔았", "주 줘 줬", "받 받아 받았",
    "찾 찾아 찾았", "알 알아 알았", "모르 몰라 몰랐", "있 있어 있었", "없 없어 없었", "좋 좋아 좋았", "싫 싫어 싫었", "크 커 컸",
    "작 작아 작았", "많 많아 많았", "예쁘 예뻐 예뻤", "바쁘 바빠 바빴", "아프 아파 아팠", "춥 추워 추웠", "덥 더워 더웠", "맵 매워 매웠",
    "맛있 맛있어 맛있었", "재미있 재미있어 재미있었", "끝나 끝나 끝났", "타 타 탔", "내리 내려 내렸", "열 열어 열었", "닫 닫아 닫았",
    "입 입어 입었", "웃 웃어 웃었", "울 울어 울었", "쉬 쉬어 쉬었", "놀 놀아 놀았", "살 살아 살았", "만들 만들어 만들었", "생각하 생각해 생각했",
    "말하 말해 말했", "부르 불러 불렀", "늦 늦어 늦었", "괜찮 괜찮아 괜찮았", "보내 보내 보냈",
  };
  private static final String[] ENDINGS = {
    "고 지만 네요 겠어요 거든요 잖아 지 고있어 고싶어", " 요 서 도 야지 야해", "어 어요 습니다 는데 지만 던 네"};

  private static final String LETTERS =
      "ㅋ ㅎ ㅠ ㅜ ㅇ ㄴ ㄱ ㅅ ㄷ ㅂ ㅡ ㅋㅋ ㅎㅎ ㅠㅠ ㅜㅜ ㅇㅇ ㄴㄴ ㅇㅋ ㄱㅅ ㅊㅋ ㄷㄷ ㅇㅈ ㄱㄱ ㅂㅂ ㅈㅅ ㅎㅇ ㅋㅋㅋ ㅎㅎㅎ ㅠㅠㅠ";

  private static Thumbs thumbs;

  public static void main(String[] arguments) throws Exception {
    final Table table = new Table(arguments);
    KoreanTypist.start(DATABASES + "/korean_274.ldb", DATABASES + "/korean_1810.ldb");
    OrbeDecoderService.nativePYMKORSetSKBValue(1080, 660);
    KoreanTypist.use(false, true);
    thumbs = new Thumbs(OrbeDecoderService::nativePYMKORSetShift, "ㅂㅈㄷㄱㅅㅛㅕㅑㅐㅔ", "ㅁㄴㅇㄹㅎㅗㅓㅏㅣ", "ㅋㅌㅊㅍㅠㅜㅡ");

    final List<String> words = Files.readAllLines(Path.of(DATABASES, "korean_words.txt"));
    final Set<String> everyday = everydayWords();
    words.forEach(everyday::remove);
    final List<String> lacking = Table.some(CASES, everyday.stream());
    final List<String> listed =
        Table.some(CASES, words.subList(0, 20000).stream().filter(word -> word.length() > 1));
    final List<String> shifted = listed.stream().filter(word -> !withoutShift(word).equals(keysOf(word))).toList();
    table.row("tapped by quick thumbs", listed, word -> isTapped(keysOf(word), word));
    table.row("tapped by quick thumbs, but no list has it", lacking, word -> isTapped(keysOf(word), word));
    table.row("letters alone, as for laughter", List.of(LETTERS.split(" ")), letters -> isTapped(letters, letters));
    table.row("a tap beside its key", listed, Korean::isMended);
    table.row("a tap beside its key, but no list has it", lacking, Korean::isMended);
    table.row("a forgotten shift", shifted, word -> isTapped(withoutShift(word), word));
    table.row("a missing letter", listed, word -> isTapped(Slip.MISSING.in(keysOf(word)), word));
    table.row("swapped letters", listed, word -> isTapped(Slip.SWAPPED.in(keysOf(word)), word));
  }

  private static Set<String> everydayWords() {
    final Set<String> words = new LinkedHashSet<>();
    for (String noun : NOUNS.split(" ")) {
      final boolean endsWithVowel = (noun.charAt(noun.length() - 1) - '가') % 28 == 0;
      for (String particle : PARTICLES.split(" ")) {
        final String[] forms = particle.split("/");
        words.add(noun + forms[endsWithVowel ? forms.length - 1 : 0]);
      }
    }
    for (String verb : VERBS) {
      for (int i = 0; i < ENDINGS.length; ++i) {
        for (String ending : ENDINGS[i].split(" ")) words.add(verb.split(" ")[i] + ending);
      }
    }
    return words;
  }

  private static String keysOf(String word) {
    return KoreanTypist.keysOf(word);
  }

  private static String withoutShift(String word) {
    final StringBuilder keys = new StringBuilder();
    for (char letter : keysOf(word).toCharArray()) keys.append(Thumbs.keyOf(letter));
    return keys.toString();
  }

  private static boolean isTapped(String keys, String word) {
    OrbeDecoderService.nativePYMKORClearInput();
    thumbs.type(keys);
    return preselected().equals(word);
  }

  private static boolean isMended(String word) {
    OrbeDecoderService.nativePYMKORClearInput();
    thumbs.slip(keysOf(word));
    return preselected().equals(word);
  }

  private static String preselected() {
    return OrbeDecoderService.nativePYMKORGetPhrase(OrbeDecoderService.nativeImPYMKORGetDefaultActiveIndex(), true);
  }
}
