// Korean as an application types it: it shows the composed text after every key and takes what is complete out of the
// input at once.
#include <gtest/gtest.h>
#include <signal.h>

#include <cstdio>
#include <fstream>
#include <string>

#include "bridge/alpha/korean.h"
#include "bridge/files/databases.h"
#include "engine/alpha/korean/jamo.h"
#include "tests/support/korean_words.h"
#include "tests/support/screen.h"
#include "tests/support/utf8.h"

namespace {

using namespace std::string_view_literals;

constexpr char16_t kNoLetter = 0;

// The letters of a keypad's key, in the order in which pressing it goes through them.
constexpr std::u16string_view kKeys[] = {u"ㄱㅋㄲ", u"ㄴㄹ", u"ㄷㅌㄸ", u"ㅂㅍㅃ", u"ㅅㅎㅆ", u"ㅈㅊㅉ", u"ㅇㅁ"};
constexpr std::u16string_view kShifted = u"ㄲㄸㅃㅆㅉㅒㅖ";
constexpr std::u16string_view kPlain = u"ㄱㄷㅂㅅㅈㅐㅔ";

class Application {
 public:
  explicit Application(bool keypad) : keypad_(keypad) {
    PYM_KOR_SetInputMode(0, keypad);
    PYM_KOR_Reset();
  }

  // What is in the text field: what was committed, and the input behind it.
  std::u16string text() const { return committed_ + shown_; }
  std::u16string committed() const { return committed_; }

  void write(const std::u16string& text) {
    for (char16_t syllable : text) {
      RN5SymbWord keys;
      const uint16_t unit = syllable;
      ASSERT_EQ(_RN5K_Hangul2Jamo(&unit, 1, &keys, false, keypad_), kRn5Ok);
      RN5KJamoToCompatibilityJamo(keys.symbols, keys.length);
      for (uint32_t i = 0; i < keys.length; ++i) writeLetter(keys.symbols[i]);
    }
  }
  void press(char16_t key) {
    PYM_KOR_AddOneChar(key);
    show();
    if (PYM_KOR_CompleteLength() == 0) return;
    committed_ += shown_.substr(0, PYM_KOR_CompleteLength());
    PYM_KOR_DeletePreSyms(-1);
    show();
  }
  void show() {
    uint16_t text[kKoreanText];
    uint32_t length = 0;
    PYM_KOR_GetPhrase(0, text, &length, false);
    shown_.assign(text, text + length);
  }

 private:
  void writeLetter(char16_t letter) {
    if (!keypad_) {
      const size_t shifted = kShifted.find(letter);
      if (shifted != kShifted.npos) PYM_KOR_SetShift();
      return press(shifted == kShifted.npos ? letter : kPlain[shifted]);
    }
    for (const std::u16string_view key : kKeys) {
      const size_t at = key.find(letter);
      if (at == key.npos) continue;
      if (key[0] == last_) raise(SIGALRM);  // the user waits for the second to pass
      for (size_t i = 0; i <= at; ++i) press(key[0]);
      last_ = key[0];
      return;
    }
    press(letter);
    last_ = kNoLetter;
  }

  bool keypad_;
  char16_t last_ = kNoLetter;
  std::u16string committed_;
  std::u16string shown_;
};

class KoreanCalls : public testing::Test {
 protected:
  void SetUp() override {
    PYM_KOR_Exit();
    PYM_LDB_resetDBFileNameInfo();
    for (const bool keypad : {false, true}) {
      const std::string path = testing::TempDir() + "korean_calls_" + (keypad ? "keypad" : "full");
      KoreanDatabase database(keypad);
      const std::vector<uint8_t> image = database.words({u"가", u"가다", u"나무", u"한글", u"다음", u"또는"}).bytes();
      std::ofstream(path, std::ios::binary).write(reinterpret_cast<const char*>(image.data()), image.size());
      PYM_LDB_setDBFileName(false, keypad ? kDbKoreanKeypad : kDbKorean, path.c_str());
    }
    PYM_KOR_Init();
    ASSERT_EQ(PYM_KOR_SetLanguage(false), kRn5Ok);
  }
  void TearDown() override { PYM_LDB_Exit(); }
};

std::u16string EverySyllable() {
  std::u16string text;
  // In steps, so that all kinds of syllables meet.
  constexpr uint32_t kCount = 0xD7A3 - 0xAC00 + 1;
  for (uint32_t i = 0; i < kCount; ++i) text += static_cast<char16_t>(0xAC00 + i * 5003 % kCount);
  return text;
}

std::u16string WithoutSpaces(std::u16string text) {
  std::erase(text, u' ');
  return text;
}

// Much of it are letters of one key in a row.
const std::u16string kText = WithoutSpaces(
    u"안녕하세요 저는 학교에서 한국어를 공부하고 있습니다 아침마다 일찍 일어나 창문을 열고 맑은 공기를 마십니다 "
    u"값이 싼 꽃을 몇 송이 샀는데 벌써 꽃잎이 떨어졌어요 닭이 울면 할머니는 부엌에서 밥을 끓이고 나물을 볶으셨다 "
    u"흙을 밟으며 걷는 길은 넓고 하늘은 끝없이 푸르렀다 얘기를 듣던 아이가 왜 웃었는지 아무도 몰랐지만 괜찮았다 "
    u"읽고 싶은 책을 골라 의자에 앉았더니 귀여운 고양이가 무릎 위로 뛰어올랐다 예쁜 외투를 입고 취미로 쇠를 두드렸다");

TEST_F(KoreanCalls, ATextComesOutAsItIsTyped) {
  for (const bool keypad : {false, true}) {
    for (const std::u16string& text : {EverySyllable(), kText}) {
      Application application(keypad);
      application.write(text);
      const std::u16string written = application.text();
      const size_t same = std::mismatch(text.begin(), text.end(), written.begin(), written.end()).first - text.begin();
      EXPECT_EQ(written.size(), text.size());
      EXPECT_EQ(same, text.size()) << Utf8(text[std::min(same, text.size() - 1)]) << " at " << same;
      EXPECT_LE(text.size() - application.committed().size(), 2u) << "most of it left the input";
    }
  }
}

TEST_F(KoreanCalls, AKeyOfTheKeypadChangesItsLetterForASecond) {
  Application application(true);
  const auto type = [&](std::u16string_view keys) {
    for (char16_t key : keys) key == u'_' ? void(raise(SIGALRM)) : application.press(key);
    return application.text();
  };
  EXPECT_EQ(type(u"ㄱㄱㅡㄴㅅ"), u"큰ㅅ");
  EXPECT_EQ(application.committed(), u"") << "it may still become 큲";
  EXPECT_EQ(type(u"ㅅ"), u"큲");
  EXPECT_EQ(type(u"_ㅅ"), u"큲ㅅ");
  EXPECT_EQ(type(u"ㄱㄱ_ㄱㄱ_ㄱㄱㄱ"), u"큲ㅅㅋㅋㄲ") << "also when the input is put together anew in between";
  PYM_KOR_SetInputMode(0, false);
  PYM_KOR_SetShift();
  raise(SIGALRM);
  PYM_KOR_Reset();
  application.press(u'ㄱ');
  EXPECT_EQ(application.text().back(), u'ㄲ') << "a late ring leaves the other keyboard alone";
}

std::u16string Candidate(uint32_t index, bool listed = true) {
  uint16_t text[kKoreanText];
  uint32_t length = 0;
  PYM_KOR_GetPhrase(index, text, &length, listed);
  return std::u16string(text, text + length);
}

TEST_F(KoreanCalls, ALanguageIsReadForTheKeyboardThatWasChosen) {
  const auto start = [] {
    PYM_KOR_Exit();
    PYM_LDB_Exit();
    PYM_KOR_Init();
  };
  const auto type = [](std::u16string_view keys) {
    for (char16_t key : keys) PYM_KOR_AddOneChar(key);
  };
  start();
  EXPECT_EQ(PYM_KOR_SetInputMode(1, true), kRn5NoDatabaseCallback) << "the mode comes before the language";
  EXPECT_EQ(PYM_KOR_SetLanguage(false), kRn5Ok);
  type(u"ㄱㅣㆍ");
  EXPECT_EQ(Candidate(1), u"가다");

  start();
  PYM_KOR_SetInputMode(1, true);
  type(u"ㄱ");
  EXPECT_EQ(PYM_KOR_SetLanguage(false), kRn5Ok) << "and a key does, too: its word has no list";
  PYM_KOR_ProcessBackspace();
  type(u"ㄱㅣㆍ");
  EXPECT_EQ(Candidate(1), u"가다");

  start();
  PYM_LDB_setDBFileName(false, kDbKoreanKeypad, "missing");
  PYM_KOR_SetInputMode(1, true);
  EXPECT_EQ(PYM_KOR_SetLanguage(false), kRn5Ok) << "for the other keyboard";
  PYM_KOR_SetInputMode(1, false);
  type(u"ㄱㅏ");
  EXPECT_EQ(Candidate(1), u"가다");
}

TEST_F(KoreanCalls, AnswerWithStatuses) {
  uint16_t text[kKoreanText];
  uint32_t length = 99;
  PYM_KOR_SetInputMode(1, false);
  EXPECT_EQ(PYM_KOR_GetPhrase(0, text, &length, false), kRn5NothingToRemove);
  EXPECT_EQ(length, 0u);
  EXPECT_EQ(PYM_KOR_AddOneChar('x'), kRn5NoKey);
  EXPECT_EQ(PYM_KOR_ProcessBackspace(), kRn5Ok);
  PYM_KOR_AddOneChar(u'ㄱ');
  EXPECT_EQ(PYM_KOR_GetPhrase(40, text, &length, false), kRn5IndexPastEnd);
  EXPECT_EQ(PYM_KOR_ChoosePhrase(40), kRn5IndexPastEnd);

  EXPECT_EQ(PYM_KOR_SetInputMode(1, true), kRn5SchemeInUse) << "the input was written with the other keys";
  PYM_KOR_Reset();
  EXPECT_EQ(PYM_KOR_SetInputMode(1, true), kRn5Ok);
  EXPECT_EQ(PYM_KOR_SetInputMode(0, false), kRn5Ok);
  PYM_KOR_AddOneChar(u'ㄱ');
  EXPECT_EQ(PYM_KOR_GetPhrase(1, text, &length, false), kRn5Failed);
  EXPECT_EQ(length, 0u);
  EXPECT_EQ(PYM_KOR_SetInputMode(0, true), kRn5ListBuilt) << "the way of deleting can't be changed either";
  PYM_KOR_SetInputMode(0, false);
  EXPECT_EQ(PYM_KOR_DeletePreSyms(5), kRn5Ok);
  PYM_KOR_GetPhrase(0, text, &length, false);
  EXPECT_EQ(length, 0u);

  RN5SymbWord jamo;
  const std::u16string tooLong(130, u'가');
  EXPECT_EQ(PYMKORDecodeHangul(reinterpret_cast<const uint16_t*>(tooLong.data()), 130, &jamo), kRn5TooManyKeysComposed);
}

TEST_F(KoreanCalls, FingersOnTheScreenWriteToo) {
  PYM_KOR_SetInputMode(1, false);
  const Screen keyboard({u"ㅂ", u"ㅈ", u"ㄷ", u"ㄱ", u"ㅅ", u"ㅛ", u"ㅕ", u"ㅑ", u"ㅐ", u"ㅔ", u"ㅁ", u"ㄴ", u"ㅇ",
                         u"ㄹ", u"ㅎ", u"ㅗ", u"ㅓ", u"ㅏ", u"ㅣ", u"ㅋ", u"ㅌ", u"ㅊ", u"ㅍ", u"ㅠ", u"ㅜ", u"ㅡ"},
                        10);
  keyboard.tap(u"ㄴㅏ");
  EXPECT_EQ(Candidate(0), u"나");
  EXPECT_EQ(Candidate(1), u"나무");
  PYM_KOR_SetShift();
  keyboard.tap(u"ㄱ");
  EXPECT_EQ(Candidate(0), u"낚");
  PYM_KOR_Reset();
  keyboard.draw(u"ㄷㅗㄴㅡㄴ");
  EXPECT_EQ(Candidate(0), u"또는") << "not the more frequent 다음";

  PYM_KOR_Reset();
  keyboard.tap(u"ㄴㅏㅁㅠ");
  EXPECT_EQ(Candidate(PYM_KOR_DefaultIndex()), u"나무");
  PYM_KOR_Reset();
  PYM_KOR_SetInputMode(0, false);
  keyboard.tap(u"ㄱㅏ");
  EXPECT_EQ(Candidate(PYM_KOR_DefaultIndex(), false), u"가") << "no place of the list before";

  PYM_KOR_Reset();
  PYM_KOR_SetInputMode(0, true);
  const Screen keypad({u"ㅣ", u"ㆍ", u"ㅡ", u"ㄱㅋㄲ", u"ㄴㄹ", u"ㄷㅌㄸ", u"ㅂㅍㅃ", u"ㅅㅎㅆ", u"ㅈㅊㅉ", u"ㅇㅁ"},
                      3);
  keypad.tap(u"ㅅㅅㅣㆍㄱ");
  raise(SIGALRM);
  keypad.tap(u"ㄱㆍㆍㅡ");
  EXPECT_EQ(Candidate(0, false), u"학교");
}

// A phone that is turned has its keyboard described anew.
TEST_F(KoreanCalls, AWordGoesOnWhenTheScreenIsTurned) {
  Application application(true);
  for (char16_t key : u"ㅂㅂㅡㄴㄴ"sv) application.press(key);
  const Screen turned({u"ㅣ", u"ㆍ", u"ㅡ", u"ㄱㅋㄲ", u"ㄴㄹ", u"ㄷㅌㄸ", u"ㅂㅍㅃ", u"ㅅㅎㅆ", u"ㅈㅊㅉ", u"ㅇㅁ"},
                      5);
  raise(SIGALRM);
  for (char16_t key : u"ㄴㄴㆍㅡ"sv) application.press(key);
  EXPECT_EQ(application.text(), u"플로");

  Application other(true);
  other.press(u'ㄱ');
  turned.draw(u"ㄴㅣㆍ");  // no word
  raise(SIGALRM);
  other.press(u'ㄱ');
  EXPECT_EQ(other.text(), u"ㄱㄱ") << "also when the second ends while another keyboard writes";

  Application mixed(true);
  mixed.press(u'ㄱ');
  PYM_KOR_ProcessBackspace();
  turned.tap(u"ㄴ");
  mixed.press(u'ㄱ');
  EXPECT_EQ(mixed.text(), u"ㄴㄱ") << "a key changes no letter of the other keyboard";
}

// Java may bring the dictionary while the engine runs, and take it away.
TEST_F(KoreanCalls, TheDictionaryComesAndGoes) {
  const std::string path = testing::TempDir() + "korean_calls_words";
  const auto learn = [] {
    PYM_KOR_Reset();
    for (char16_t key : u"ㄱㅠㄹㅂㅣㅊ") PYM_KOR_AddOneChar(key);
    const RN5Status status = PYM_KOR_ChoosePhrase(0);
    PYM_KOR_Reset();
    return status;
  };
  const auto knows = [] {
    PYM_KOR_Reset();
    for (char16_t key : u"ㄱㅠㄹ") PYM_KOR_AddOneChar(key);
    uint16_t text[kKoreanText];
    uint32_t length = 0;
    return PYM_KOR_GetPhrase(1, text, &length, false) == kRn5Ok;
  };
  PYM_KOR_SetInputMode(1, false);
  std::vector<uint8_t> image(30000, 0x33);
  EXPECT_EQ(PYM_KOR_InitUdb(Bytes()), kRn5NotAttached);
  EXPECT_EQ(PYM_KOR_InitUdb(Bytes(image.data(), image.size())), kRn5Ok) << "no dictionary, so an empty one";
  EXPECT_FALSE(knows());
  EXPECT_EQ(learn(), kRn5Ok);
  EXPECT_TRUE(knows());
  EXPECT_EQ(KOR_ExportUdb(nullptr), kRn5Failed);
  ASSERT_EQ(KOR_ExportUdb(path.c_str()), kRn5Ok);
  PYM_KOR_FreeUdbBuf();
  EXPECT_FALSE(knows());
  EXPECT_EQ(learn(), kRn5NothingLearns);
  EXPECT_EQ(KOR_ExportUdb(path.c_str()), kRn5Failed);

  std::ifstream in(path, std::ios::binary);
  image.assign(std::istreambuf_iterator<char>(in), {});
  EXPECT_EQ(image.size(), 20480u);
  EXPECT_EQ(PYM_KOR_InitUdb(Bytes(image.data(), image.size())), kRn5Ok);
  EXPECT_TRUE(knows());
  EXPECT_EQ(PYM_KOR_InitUdb(Bytes(image.data(), 100)), kRn5Ok);
  EXPECT_FALSE(knows());
}

}  // namespace
