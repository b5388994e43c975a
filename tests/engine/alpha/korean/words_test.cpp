// Korean words on a small database: listed, chosen, learned, and taken back.
#include <gtest/gtest.h>

#include "engine/alpha/korean/compose.h"
#include "engine/alpha/korean/segments.h"
#include "engine/alpha/learned/user_dictionary.h"
#include "engine/alpha/setup/options.h"
#include "engine/core/buffer/touch_model.h"
#include "tests/support/keyboard_host.h"
#include "tests/support/korean_typist.h"
#include "tests/support/korean_words.h"

namespace {

using Words = std::vector<std::u16string>;
using Image = std::vector<uint8_t>;

KoreanDatabase Small(bool trikey) {
  KoreanDatabase database(trikey);
  database.words({u"가", u"가다", u"나무", u"한글", u"한국", u"나라", u"아래", u"?"});
  return database.next(u"나무", u"아래", 3).next(u"나무", u"나라", 1).next(u"나무", u"?", 2);
}
std::map<uint32_t, Image> Both() {
  return {{kKoStandardDatabase, Small(false).bytes()}, {kKoTrikeyDatabase, Small(true).bytes()}};
}

class KoreanWords : public testing::Test {
 protected:
  uint32_t bind(Image* buffer) {
    return RN5KRUDBInit(&typist.korean(), buffer->data(), static_cast<uint16_t>(buffer->size()), nullptr);
  }
  bool choose(const std::u16string& word) {
    const int index = typist.find(word);
    if (index < 0) return false;
    EXPECT_EQ(RN5KSelectHangul(&typist.korean(), static_cast<uint32_t>(index), 0), kRn5Ok);
    EXPECT_EQ(RN5KNoteHangulDone(&typist.korean(), Units(word), static_cast<uint32_t>(word.size())), kRn5Ok);
    RN5KClearAllSymbs(&typist.korean());
    return true;
  }
  uint32_t context(const std::u16string& text) {
    return RN5KFillContextBuffer(&typist.korean(), Units(text), static_cast<uint32_t>(text.size()));
  }
  // `right`: where on the key of the letter, 0 at its left edge.
  RN5Status tap(char16_t letter, double right) {
    const RN5KDBPage& page = *typist.kdb().currentPage;
    for (uint32_t i = 0; i < page.keyCount; ++i) {
      const RN5KDBKey& key = page.keys[i];
      if (key.chars.units[0] != letter) continue;
      const double width = key.rect.right - key.rect.left;
      uint16_t functionKey = 0;
      return RN5KDB_ProcessTap(&typist.kdb(), static_cast<uint32_t>(key.rect.left + width * right), key.centreY, 0,
                               kAcceptDefault, &functionKey);
    }
    return kRn5NoKey;
  }
  // What a space writes behind the taps; those on `slip` are hit at the right edge, or where `right` says.
  std::u16string tapped(const std::u16string& word, char16_t slip = 0, double right = 0.97) {
    RN5KClearAllSymbs(&typist.korean());
    for (char16_t letter : typist.KeysOf(word)) EXPECT_EQ(tap(letter, letter == slip ? right : 0.5), kRn5Ok);
    typist.build();
    return typist.at(typist.defaultIndex);
  }

  KoreanTypist typist{Both()};
  Image dictionary = Image(kKoRudbMinSize);
};

TEST_F(KoreanWords, AreCompletedAndListedOnce) {
  for (const bool keypad : {false, true}) {
    ASSERT_EQ(typist.changeKeyboard(keypad), kRn5Ok);
    EXPECT_EQ(typist.write(u"가").words(), (Words{u"가", u"가다"}));
    EXPECT_EQ(typist.write(u"하").words(), (Words{u"하", u"한글", u"한국"}));
    EXPECT_EQ(typist.write(u"한구").words(), (Words{u"한구", u"한국"}));
  }
  typist.changeKeyboard(false);
  typist.write(u"가");
  uint16_t text[kKoMaxKeys];
  uint32_t length = 0;
  uint8_t kind = 0;
  EXPECT_EQ(RN5KGetHangul(&typist.korean(), 0, text, kKoMaxKeys, &length, &kind), kRn5Ok);
  EXPECT_EQ(kind, kAwFromInput);
  EXPECT_EQ(RN5KGetHangul(&typist.korean(), 0, text, 0, &length, nullptr), kRn5NullArgument);
  EXPECT_EQ(RN5KGetHangul(&typist.korean(), 1, text, 1, &length, nullptr), kRn5BufferTooSmall);
  for (const uint32_t index : {2u, 31u, 32u, 0xFFFFFFFFu}) {
    EXPECT_EQ(RN5KGetHangul(&typist.korean(), index, text, kKoMaxKeys, &length, nullptr), kRn5IndexPastEnd);
    EXPECT_EQ(RN5KSelectHangul(&typist.korean(), index, 0), kRn5IndexPastEnd);
  }
}

// ㅔ and ㅖ share a key, and so do ㄱ and ㄲ.
TEST_F(KoreanWords, ThatAreTypedRightlyStand) {
  const KoreanDatabase database = KoreanDatabase(false).words({u"예", u"에", u"때", u"대", u"끈", u"근", u"예쁘다"});
  ASSERT_EQ(typist.read(database.bytes()), kRn5Ok);
  for (const char16_t* word : {u"에", u"예", u"대", u"때", u"근", u"끈"}) {
    EXPECT_EQ(typist.write(word).at(typist.defaultIndex), word);
  }
  EXPECT_EQ(typist.write(u"에브다").at(typist.defaultIndex), u"예쁘다") << "no word, and its keys have one";

  KoreanDatabase many = KoreanDatabase(false).word(u"때");
  for (char16_t next = u'가'; next < u'가' + 28 * 40; next += 28) many.word({u'대', next});
  for (char16_t next = u'가'; next < u'가' + 1000; ++next) many.word({u'나', next});
  many.word(u"대").next(u"때", u"대가");
  ASSERT_EQ(typist.read(many.bytes()), kRn5Ok);
  EXPECT_EQ(typist.write(u"대").at(typist.defaultIndex), u"대") << "a rare word, for which a full list has no room";
}

// Each has a listed word beside it: a key away, longer, or with shift.
TEST_F(KoreanWords, WithEndingsThatNoListHasStand) {
  const KoreanDatabase database =
      KoreanDatabase(false).words({u"방이", u"반", u"병원체", u"병원", u"먹고살다", u"먹다", u"끄는", u"그", u"길어",
                                   u"지훈아", u"잇다", u"있고", u"있거나"});
  ASSERT_EQ(typist.read(database.bytes()), kRn5Ok);
  ASSERT_EQ(bind(&dictionary), kRn5Ok);
  for (const char16_t* word : {u"반이", u"병원에", u"먹고", u"그는"}) {
    EXPECT_EQ(tapped(word), word);
    EXPECT_EQ(typist.write(word).at(typist.defaultIndex), word) << "on keys without neighbours";
  }
  EXPECT_EQ(typist.write(u"먹곳").at(typist.defaultIndex), u"먹고살다") << "no word yet";
  EXPECT_EQ(tapped(u"반이", u'\u1102'), u"방이") << "ㄴ at the edge of ㅇ";
  EXPECT_EQ(tapped(u"반이", u'\u1102', 0.8), u"반이") << "well on its key";
  EXPECT_EQ(tapped(u"길아"), u"길어") << "no word";
  EXPECT_EQ(tapped(u"잇고"), u"있고") << "without shift";
  EXPECT_EQ(tapped(u"잇구나"), u"잇구나") << "no other word of 있다";

  EXPECT_EQ(tapped(u"지훈이"), u"지훈아");
  ASSERT_EQ(RN5KUDBAddWord(&typist.korean(), Units(u"지훈"), 2), kRn5Ok);
  EXPECT_EQ(tapped(u"지훈이"), u"지훈이") << "a friend";
}

// A space behind a word's first key, or behind a laugh.
TEST_F(KoreanWords, LeaveLettersAlone) {
  struct Case {
    const char16_t* letters;
    char16_t key;
    double right;
    const char16_t* word;
  };
  constexpr Case kCases[] = {
      {u"ㅋ", u'\u110F', 0.5, u"클릭합니다"}, {u"ㅎㅎ", u'\u1112', 0.8, u"화살표"}, {u"ㅠㅠ", u'\u1172', 0.5, u"퓨마"}};
  KoreanDatabase database(false);
  for (const Case& c : kCases) database.word(c.word);
  ASSERT_EQ(typist.read(database.bytes()), kRn5Ok);
  for (const Case& c : kCases) {
    EXPECT_EQ(tapped(c.letters, c.key, c.right), c.letters);
    EXPECT_GE(typist.find(c.word), 1) << "still listed";
  }
  EXPECT_EQ(tapped(u"클"), u"클릭합니다") << "a syllable";

  ASSERT_EQ(typist.read(KoreanDatabase(false).words({u"한국학", u"감사하다"}).bytes()), kRn5Ok);
  for (const char16_t* word : {u"한국ㅎ", u"감사ㅠ"}) EXPECT_EQ(tapped(word), word) << "behind a word, too";
}

TEST_F(KoreanWords, AreNotListedCutInASyllable) {
  for (const bool keypad : {false, true}) {
    ASSERT_EQ(typist.changeKeyboard(keypad), kRn5Ok);
    const KoreanDatabase database = KoreanDatabase(keypad).words({u"같은", u"같으니", u"같으나", u"ㅋㅋ"});
    ASSERT_EQ(typist.read(database.bytes()), kRn5Ok);
    EXPECT_EQ(typist.write(u"같은").words(), (Words{u"같은", u"같으니", u"같으나"}));
    EXPECT_EQ(typist.write(u"ㅋ").words(), (Words{u"ㅋ", u"ㅋㅋ"})) << "a word of letters";
  }
}

TEST_F(KoreanWords, AreFollowedByOthersOrTheSentencesEnd) {
  ASSERT_EQ(context(u"큰 나무"), kRn5Ok);
  typist.build();
  EXPECT_EQ(typist.words(), (Words{u".", u"?", u"아래", u"나라"}));
  ASSERT_EQ(context(u"나무\n"), kRn5Ok);
  EXPECT_EQ(typist.build(), kRn5NoWord) << "nothing follows from the line before";
  ASSERT_EQ(context(u"나무"), kRn5Ok);
  ASSERT_EQ(context(u""), kRn5Ok);
  EXPECT_EQ(typist.build(), kRn5NoWord);
  ASSERT_EQ(context(std::u16string(70000, u'가') + u" 나무"), kRn5Ok);
  typist.write(u"나");
  EXPECT_EQ(typist.find(u"."), -1) << "not in a word";
  EXPECT_LT(typist.find(u"나라"), 3);
}

TEST_F(KoreanWords, AreLearnedForTheirOwnKeypad) {
  ASSERT_EQ(bind(&dictionary), kRn5Ok);
  ASSERT_EQ(typist.write(u"나븜").words(), (Words{u"나븜"}));
  ASSERT_TRUE(choose(u"나븜"));
  EXPECT_GE(typist.write(u"나").find(u"나븜"), 1);
  EXPECT_EQ(typist.write(u"나븜").words(), (Words{u"나븜"})) << "not in two forms";

  ASSERT_EQ(typist.changeKeyboard(true), kRn5Ok);
  EXPECT_EQ(typist.write(u"나").find(u"나븜"), -1);
  ASSERT_TRUE(choose(u"나"));
  EXPECT_EQ(RN5KUDBAddWord(&typist.korean(), Units(u"귤빛"), 2), kRn5Ok);
  EXPECT_GE(typist.write(u"귤").find(u"귤빛"), 1);

  // Both come back with the buffer, whatever scheme is in force.
  const Image stored = dictionary;
  KoreanTypist other(Both());
  ASSERT_EQ(RN5KRUDBInit(&other.korean(), dictionary.data(), kKoRudbMinSize, nullptr), kRn5Ok);
  EXPECT_EQ(dictionary, stored);
  EXPECT_GE(other.write(u"나").find(u"나븜"), 1);
  EXPECT_EQ(other.write(u"귤").find(u"귤빛"), -1);
  uint16_t text[kKoMaxKeys];
  uint32_t length = 0;
  EXPECT_EQ(RN5KUDBGetWord(&other.korean(), text, 63, &length, 0), kRn5BufferTooSmall);
  EXPECT_EQ(RN5KUDBGetWord(&other.korean(), text, kKoMaxKeys, &length, 0), kRn5Ok);
  EXPECT_EQ(std::u16string(text, text + length), u"나븜");
  EXPECT_EQ(RN5KUDBGetWord(&other.korean(), text, kKoMaxKeys, &length, 0), kRn5NoWord);
  EXPECT_EQ(RN5KUDBDeleteWord(&other.korean(), Units(u"나븜"), 2), kRn5Ok);
  EXPECT_EQ(other.write(u"나").find(u"나븜"), -1);
}

TEST_F(KoreanWords, AreListedAsTheyWereAdded) {
  ASSERT_EQ(bind(&dictionary), kRn5Ok);
  const Words added = {u"ㄱㅅ", u"ㄳ", u"나무"};
  for (const std::u16string& word : added) {
    EXPECT_EQ(RN5KUDBAddWord(&typist.korean(), Units(word), static_cast<uint32_t>(word.size())), kRn5Ok);
  }
  Words listed;
  uint16_t text[kKoMaxKeys];
  uint32_t length = 0;
  while (listed.size() <= added.size() && RN5KUDBGetWord(&typist.korean(), text, kKoMaxKeys, &length, 0) == kRn5Ok) {
    listed.emplace_back(text, text + length);
  }
  std::sort(listed.begin(), listed.end());
  EXPECT_EQ(listed, added);
}

// Their ㅄ is one key, that of the letter that opened syllables once.
TEST_F(KoreanWords, OfEarlierVersionsAreListedAndDeleted) {
  ASSERT_EQ(bind(&dictionary), kRn5Ok);
  EXPECT_EQ(RN5AWUDBAddWord(&typist.korean().ling, Units(u"\xE121\xE10B\u1161"), 3), kRn5Ok);
  uint16_t text[kKoMaxKeys];
  uint32_t length = 0;
  EXPECT_EQ(RN5KUDBGetWord(&typist.korean(), text, kKoMaxKeys, &length, 0), kRn5Ok);
  EXPECT_EQ(std::u16string(text, text + length), u"\u1121아");
  EXPECT_EQ(RN5KUDBGetWord(&typist.korean(), text, kKoMaxKeys, &length, 0), kRn5NoWord);
  EXPECT_EQ(RN5KUDBDeleteWord(&typist.korean(), text, length), kRn5Ok);
}

// The caller settled them before they were chosen.
TEST_F(KoreanWords, ThatAreLockedAreLearnedLikeOthers) {
  ASSERT_EQ(bind(&dictionary), kRn5Ok);
  for (const char16_t* word : {u"나무", u"나븜"}) {
    typist.write(word);
    EXPECT_EQ(RN5AWLockWord(&typist.korean().ling, 0), kRn5Ok);
    typist.build();
    EXPECT_EQ(typist.words(), Words{word}) << "once";
    ASSERT_TRUE(choose(word));
  }
  uint16_t learned[1 + kAwMaxWord] = {};
  EXPECT_EQ(RN5AWUDBGetWord(&typist.korean().ling, learned, kAwMaxWord, 0), kRn5Ok);
  EXPECT_EQ(std::u16string(learned + 1, learned + 1 + learned[0]), KoreanKeys(u"나븜", false)) << "the unknown one";
}

// What kinds of words somebody chooses says how far to correct the next ones: this one typed well.
TEST_F(KoreanWords, ThatAreTypedRightlyCountAsChosen) {
  ASSERT_EQ(bind(&dictionary), kRn5Ok);
  const auto model = std::make_unique<RN5KeylearnData>();
  ASSERT_EQ(RN5KeylearnInit(&typist.info(), model.get(), sizeof(*model)), kRn5Ok);
  for (const char16_t* word : {u"나무", u"나븜", u"한글"}) {
    tapped(word);
    ASSERT_TRUE(choose(word));
  }
  EXPECT_EQ(_RN5_KLN_FindEntry(&typist.info())->choiceCounter, 2) << "but for the unknown one";
}

// More words begin so than the list has room for. A rare one comes in when it follows the word before, or when the user
// knows it, and then what the database says about it counts, too.
TEST_F(KoreanWords, ThatAreMeantAreFoundBehindAFullList) {
  constexpr uint32_t kWords = 300;
  KoreanDatabase database(false);
  for (uint32_t i = 0; i < kWords; ++i) database.word({u'가', static_cast<char16_t>(u'가' + 28 * i)});
  const std::u16string rare = {u'가', static_cast<char16_t>(u'가' + 28 * (kWords - 1))};
  ASSERT_EQ(typist.read(database.next(u"가가", rare).bytes()), kRn5Ok);
  const auto listed = [this](uint32_t place, bool behindAnother = false) {
    typist.write(u"가");
    if (behindAnother) {
      EXPECT_EQ(RN5AWLockWord(&typist.korean().ling, 0), kRn5Ok);
      typist.type(u"가").build();
    }
    const RN5AWSelList& list = *typist.korean().cmn.selList;
    for (uint32_t i = 0; i < list.count; ++i) {
      if (SelLstWordAt(list, i)->wordIndex == place) return true;
    }
    return false;
  };
  for (const bool behindAnother : {false, true}) {
    EXPECT_TRUE(listed(1, behindAnother));
    EXPECT_FALSE(listed(kWords, behindAnother));
  }
  ASSERT_EQ(context(u"가가"), kRn5Ok);
  EXPECT_TRUE(listed(kWords));
  EXPECT_EQ(typist.at(1), rare);
  ASSERT_EQ(context(u""), kRn5Ok);

  ASSERT_EQ(bind(&dictionary), kRn5Ok);
  ASSERT_EQ(RN5KUDBAddWord(&typist.korean(), Units(rare), 2), kRn5Ok);
  EXPECT_TRUE(listed(kWords));
  EXPECT_TRUE(listed(kWords, true));
}

// What has followed the word before only once is listed, but all others stay in their order.
TEST_F(KoreanWords, ThatSeldomFollowStandBehindCommonOnes) {
  KoreanDatabase database(false);
  Words expected = {u"ㄱ"};
  for (uint32_t i = 0; i < 20; ++i) {
    expected.push_back({u'가', static_cast<char16_t>(u'가' + 28 * i)});
    database.word(expected.back());
  }
  database.next(expected[1], expected[10], 10000).next(expected[1], expected[20]);
  ASSERT_EQ(typist.read(database.bytes()), kRn5Ok);
  ASSERT_EQ(context(expected[1]), kRn5Ok);
  std::rotate(expected.begin() + 1, expected.begin() + 10, expected.begin() + 11);
  EXPECT_EQ(typist.write(u"ㄱ").words(), expected);
}

TEST_F(KoreanWords, ADamagedHalfOfTheDictionaryIsResetAlone) {
  for (const uint32_t at : {0u, 2u, 10240u, 10242u}) {
    Image buffer(kKoRudbMinSize);
    KoreanTypist writer(Both());
    RN5KRUDBInit(&writer.korean(), buffer.data(), kKoRudbMinSize, nullptr);
    RN5KUDBAddWord(&writer.korean(), Units(u"귤빛"), 2);
    RN5KEnableTrikey(&writer.korean());
    RN5KUDBAddWord(&writer.korean(), Units(u"귤빛"), 2);
    buffer[at] ^= 0x5A;
    KoreanTypist reader(Both());
    EXPECT_EQ(RN5KRUDBInit(&reader.korean(), buffer.data(), kKoRudbMinSize, nullptr), kRn5Ok);
    uint16_t counts[2] = {};
    RN5KUDBGetWordCount(&reader.korean(), &counts[0]);
    RN5KEnableTrikey(&reader.korean());
    RN5KUDBGetWordCount(&reader.korean(), &counts[1]);
    EXPECT_EQ(counts[0], at < 10240 ? 0 : 1) << at;
    EXPECT_EQ(counts[1], at < 10240 ? 1 : 0) << at;
  }
  Image small(kKoRudbMinSize - 1);
  EXPECT_EQ(bind(&small), kRn5SizeWrong);
  EXPECT_EQ(RN5KRUDBInit(&typist.korean(), nullptr, kKoRudbMinSize, nullptr), kRn5NullArgument);
}

// A dictionary on a medium that can't be written like memory.
TEST_F(KoreanWords, TheDictionaryIsWrittenThroughTheCaller) {
  static Image* written;
  written = &dictionary;
  std::fill(dictionary.begin(), dictionary.end(), uint8_t{0xEE});
  const auto write = [](RN5AWLingInfo*, uint8_t* lastTo, const uint8_t* lastFrom, uint32_t count) {
    ASSERT_GE(lastTo - (count - 1), written->data());
    ASSERT_LT(lastTo, written->data() + written->size());
    for (uint32_t i = 0; i < count; ++i) *(lastTo - i) = *(lastFrom - i);
  };
  EXPECT_EQ(RN5KRUDBInit(&typist.korean(), dictionary.data(), kKoRudbMinSize, write), kRn5Ok);
  EXPECT_EQ(RN5KUDBAddWord(&typist.korean(), Units(u"귤빛"), 2), kRn5Ok);
  uint16_t count = 0;
  EXPECT_EQ(RN5KUDBGetWordCount(&typist.korean(), &count), kRn5Ok);
  EXPECT_EQ(count, 1);
}

TEST_F(KoreanWords, ASchemeThatCantBeReadChangesNothing) {
  KoreanTypist one({{kKoStandardDatabase, Small(false).bytes()}});
  ASSERT_EQ(RN5KRUDBInit(&one.korean(), dictionary.data(), kKoRudbMinSize, nullptr), kRn5Ok);
  const uint8_t* half = one.korean().cmn.rudbData;
  EXPECT_EQ(RN5KEnableTrikey(&one.korean()), KoreanTypist::kNoImage);
  EXPECT_EQ(one.korean().ldbNumber, kKoStandardDatabase);
  EXPECT_EQ(one.korean().cmn.rudbData, half);
  EXPECT_EQ(one.write(u"가").words(), (Words{u"가", u"가다"}));
  EXPECT_EQ(RN5KEnableTrikey(&one.korean()), kRn5SchemeInUse);
  EXPECT_EQ(RN5KLdbInit(&one.korean(), one.korean().ling.ldbReadData, 265, 0), kRn5DatabaseKind);
}

// Taps beside the keys: consonants that make no syllable were meant to be one.
TEST_F(KoreanWords, AreCorrectedFromTheKeysAround) {
  ASSERT_EQ(tap(u'\u1112', 0.5), kRn5Ok);   // ㅎ
  ASSERT_EQ(tap(u'\u1112', 0.97), kRn5Ok);  // ㅎ again, at the edge of ㅗ
  typist.build();
  EXPECT_EQ(typist.words(), (Words{u"ㅎㅎ", u"호"}));
  EXPECT_EQ(typist.defaultIndex, 0);
  ASSERT_EQ(bind(&dictionary), kRn5Ok);
  ASSERT_TRUE(choose(u"호"));
  typist.write(u"ㅎㅎ");
  EXPECT_EQ(typist.words(), (Words{u"ㅎㅎ"})) << "pressed keys have no neighbours";
}

TEST_F(KoreanWords, ABackspaceTakesAWholeUnit) {
  typist.write(u"한각");
  EXPECT_EQ(RN5KClearOneSymb(&typist.korean()), kRn5Ok);
  EXPECT_EQ(typist.composed(), u"한");
  typist.type(u"ㅏ");
  EXPECT_EQ(typist.composed(), u"한ㅏ") << "what was left is settled";
  typist.build();
  EXPECT_EQ(typist.at(0), u"한ㅏ");
  typist.type(u"나");
  EXPECT_EQ(typist.composed(), u"한ㅏ나");
  for (const char16_t* left : {u"한ㅏ", u"한", u""}) {
    EXPECT_EQ(RN5KClearOneSymb(&typist.korean()), kRn5Ok);
    EXPECT_EQ(typist.composed(), left);
  }
  EXPECT_EQ(RN5KClearOneSymb(&typist.korean()), kRn5NothingToRemove);
  typist.type(u"가나");
  EXPECT_EQ(typist.composed(), u"가나") << "a new word has no cuts";
  EXPECT_EQ(RN5KDeleteSymbs(&typist.korean(), 0, 1), kRn5WholeUnitsOnly);
  EXPECT_EQ(RN5KDisableFullHangulDeletion(&typist.korean()), kRn5Ok);
  EXPECT_EQ(RN5KClearOneSymb(&typist.korean()), kRn5Ok);
  EXPECT_EQ(typist.composed(), u"간");
  EXPECT_EQ(RN5KEnableFullHangulDeletion(&typist.korean()), kRn5ListBuilt);
}

TEST_F(KoreanWords, GoOnAfterAWrongKey) {
  struct Slip {
    const char16_t* typed;
    const char16_t* rest;
    const char16_t* word;
  };
  constexpr Slip kSlips[] = {{u"ㅅㄱ", u"ㅣ", u"시"},     {u"한각", u"ㅏ", u"한ㅏ"}, {u"사자", u"ㅇ자", u"상자"},
                             {u"눈ㄴㄱ", u"ㅏ", u"눈나"}, {u"곡ㄴ", u"ㅏ", u"고가"}, {u"업수", u"ㅅ다", u"없다"},
                             {u"고가", u"ㅏ", u"과"},     {u"ㄴ가", u"ㅏ", u"나"}};
  for (const bool keypad : {false, true}) {
    typist.changeKeyboard(keypad);
    for (const Slip& slip : kSlips) {
      typist.write(slip.typed);
      EXPECT_EQ(RN5KClearOneSymb(&typist.korean()), kRn5Ok);
      EXPECT_EQ(typist.type(slip.rest).composed(), slip.word);
    }
  }
  typist.write(u"한각");
  for (const char16_t* next : {u"ㅅ", u"ㅏ"}) {
    EXPECT_EQ(RN5KClearOneSymb(&typist.korean()), kRn5Ok);
    typist.type(next);
  }
  EXPECT_EQ(typist.composed(), u"한ㅏ") << "a letter that goes leaves it settled";
  typist.write(u"칰ㆍ");
  EXPECT_EQ(RN5KClearOneSymb(&typist.korean()), kRn5Ok);
  EXPECT_EQ(typist.type(u"ㅣㄴ").composed(), u"치킨") << "the dot hadn't settled it";
  typist.write(u"간ㅂ");
  for (int i = 0; i < 2; ++i) EXPECT_EQ(RN5KClearOneSymb(&typist.korean()), kRn5Ok);
  EXPECT_EQ(typist.type(u"가니").composed(), u"가니") << "nothing was left";
  typist.write(u"간ㅂ");
  EXPECT_EQ(RN5KClearOneSymb(&typist.korean()), kRn5Ok);
  RN5ClearAllSymbs(&typist.info());
  EXPECT_EQ(typist.type(u"가").composed(), u"가");
  EXPECT_EQ(typist.type(u"니").composed(), u"가니") << "others share the input";
}

TEST_F(KoreanWords, CanBeTakenBackAsInput) {
  ASSERT_EQ(bind(&dictionary), kRn5Ok);
  for (const bool keypad : {false, true}) {
    typist.changeKeyboard(keypad);
    for (const char16_t* word : {u"가까이", u"얘기", u"제과", u"하키", u"한국"}) {
      const std::u16string text = word;
      const auto takeBack = [&] {
        const uint32_t length = static_cast<uint32_t>(text.size());
        EXPECT_EQ(RN5KReselectHangul(&typist.korean(), &typist.kdb(), Units(text), length), kRn5Ok);
        return typist.composed();
      };
      EXPECT_EQ(takeBack(), text) << "from elsewhere";
      typist.write(text);
      ASSERT_TRUE(choose(text));
      EXPECT_EQ(takeBack(), text) << "as it was typed";
    }
  }
  EXPECT_EQ(RN5KReselectHangul(&typist.korean(), &typist.kdb(), Units(u""), 0), kRn5IndexPastEnd);
  const std::u16string tooLong(60, u'가');
  EXPECT_EQ(RN5KReselectHangul(&typist.korean(), &typist.kdb(), Units(tooLong), 60), kRn5IndexPastEnd);
}

TEST_F(KoreanWords, OfTheMakerAreOffered) {
  const auto read = [](void*, uint32_t, uint32_t, uint16_t* hangul, uint16_t* length, uint32_t* index) {
    const std::u16string words[] = {u"\n", u"구름빵", u"구름"};
    if (*index == 3) return kRn5NoWord;
    std::copy(words[*index].begin(), words[*index].end(), hangul);
    *length = static_cast<uint16_t>(words[(*index)++].size());
    return kRn5Ok;
  };
  ASSERT_EQ(RN5KRegisterMDB(&typist.korean(), read, nullptr), kRn5Ok);
  typist.write(u"구");
  EXPECT_GE(typist.find(u"구름빵"), 1);
  EXPECT_GE(typist.find(u"구름"), 1);
  ASSERT_EQ(RN5KUnregisterMDB(&typist.korean()), kRn5Ok);
  EXPECT_EQ(typist.write(u"구").find(u"구름"), -1);
}

TEST_F(KoreanWords, AreFoundInTextWithoutSpaces) {
  const auto text = [](const RN5KSegments& segments) {
    Words words;
    for (uint32_t i = 0; i < segments.count; ++i) {
      uint16_t hangul[kKoMaxKeys];
      uint32_t length = 0;
      const auto& segment = segments.list[i];
      _RN5K_CaseJamo2Hangul(segment.keys, segment.length, hangul, kKoMaxKeys, &length);
      words.push_back(std::u16string(hangul, hangul + length));
    }
    return words;
  };
  RN5KSegments segments;
  std::u16string keys = KoreanKeys(u"한국나무가꿈", false);
  _RN5K_SegmentFromEnd(&typist.korean(), Units(keys), static_cast<uint32_t>(keys.size()), &segments);
  EXPECT_EQ(text(segments), (Words{u"꿈", u"가", u"나무", u"한국"}));
  _RN5K_SegmentFromStart(&typist.korean(), Units(keys), static_cast<uint32_t>(keys.size()), &segments);
  EXPECT_EQ(text(segments), (Words{u"한국", u"나무"}));
  keys = KoreanKeys(u"가가가가가가가가가가", false);
  _RN5K_SegmentFromEnd(&typist.korean(), Units(keys), static_cast<uint32_t>(keys.size()), &segments);
  EXPECT_EQ(segments.count, kKoMaxSegments);
}

// Whatever a damaged database says: a status or poorer words.
TEST_F(KoreanWords, SurviveADamagedDatabase) {
  const Image image = Small(false).bytes();
  for (size_t at = 32; at < image.size(); ++at) {
    Image damaged = image;
    damaged[at] ^= 0xFF;
    if (at % 7 == 0) damaged.resize(at);
    typist.read(damaged);
    typist.write(u"나").words();
    context(u"나무");
    RN5KClearAllSymbs(&typist.korean());
    typist.build();
  }
  EXPECT_EQ(typist.read(image), kRn5Ok);
  EXPECT_EQ(typist.write(u"가").words(), (Words{u"가", u"가다"}));
}

}  // namespace
