// Chinese dictionaries as text: taking phrases out, and into other dictionaries.
#include <gtest/gtest.h>

#include "tests/support/cp_dictionary.h"

namespace {

using Entry = std::map<std::u16string, std::string>;
// Three lines come before the phrases. The first has to be exactly 01; the other two may say
// anything, but must be there.
const std::string kHead = "01\nany database\nany engine\n";

// An engine with both dictionaries, on a database of its own.
class Speller : public CpEngine {
 public:
  explicit Speller(Cdb cdb, uint32_t number = 225) : CpEngine(cdb.bytes(), number) {
    EXPECT_EQ(RN5CPUdbActivate(ling(), nullptr, user_.data(), kCpMinDictionary), kRn5Ok);
    EXPECT_EQ(RN5CPMdbActivate(ling(), nullptr, maker_.data(), kCpMinDictionary), kRn5Ok);
  }
  Entry user() { return Entries(ling(), ling()->udb); }
  Entry maker() { return Entries(ling(), ling()->mdb); }

  // Exports the user dictionary. A room of 0 asks for the size needed first; skip leaves out that
  // many phrases, and written receives how many came out.
  std::string take(uint32_t room = 0, uint32_t skip = 0, uint32_t* written = nullptr) {
    uint32_t count = 0;
    if (room == 0) RN5CPUdbGetExportSize(ling(), &room);
    std::vector<uint8_t> text(room);
    status = RN5CPUdbExport(ling(), text.data(), room, skip, written != nullptr ? written : &count);
    const std::string all(text.begin(), text.end());
    // Cuts off the unused rest of the buffer behind the final E. If nothing was written, rfind()
    // gives npos, npos + 1 is 0, and the result is empty.
    return all.substr(0, all.rfind('E') + 1);
  }
  // The status, then how many were imported and rejected.
  std::string give(const std::string& text) {
    uint32_t imported = 0;
    uint32_t rejected = 0;
    // Copied to a block of exactly its size.
    const std::vector<uint8_t> bytes(text.begin(), text.end());
    status = RN5CPUdbImport(ling(), bytes.data(), static_cast<uint32_t>(bytes.size()), &imported, &rejected);
    return std::to_string(status) + ": " + std::to_string(imported) + " " + std::to_string(rejected);
  }

 private:
  DictionaryBuffer user_ = DictionaryBuffer(kCpMinDictionary);
  DictionaryBuffer maker_ = DictionaryBuffer(kCpMinDictionary);
};

// Only 你 and 好 have strokes, so a stroke phrase can be made of these two alone.
Cdb WithStrokes() { return SmallCdb().cangjie(u'你', "ONF").cangjie(u'好', "VND"); }

// Drops the three lines of the head, which name the database and the engine, so that expectations
// hold only phrases and the E.
std::string LinesOf(const std::string& text) {
  size_t at = 0;
  for (int line = 0; line < 3; ++line) at = text.find('\n', at) + 1;
  return text.substr(at);
}

TEST(CpDictionaryText, NamesEverything) {
  Speller speller(WithStrokes());
  const std::string empty = speller.take();
  EXPECT_EQ(empty.substr(0, 14), "01\nPYM LDB T0A");
  EXPECT_EQ(empty.substr(empty.find("PYM V"), 8), "PYM V09.");
  EXPECT_EQ(LinesOf(empty), "E");

  // Frequencies are written as hexadecimal digits, capitals, in pairs: 0x150 becomes 0150 and 0x0A
  // becomes 0A. 世界 without a frequency comes out as 40, its first value of 64.
  Use(speller, u"泥号", kCpSentence, 0x150);
  Use(speller, u"行人", kCpFromUserAdded, 0x0A);
  Use(speller, u"世界");
  // Ids for strokes, not for sounds. The text has characters but an empty spelling for them.
  const uint16_t strokes[] = {1, 0};
  RN5_CP_UdbUsePhrase(speller.ling(), &speller.ling()->udb, strokes, 2, kCpStrokeIds, kCpFromSelection, 0, false);
  const std::string text = speller.take();
  EXPECT_EQ(LinesOf(text), "AP0150\t泥号\tni.hao\t\nRP40\t世界\tshi.jie\t\nUP0A\t行人\txing.ren\t\nAS3C\t好你\t\t\nE");

  // The rest comes with the next call.
  uint32_t written = 0;
  const uint32_t head = static_cast<uint32_t>(empty.size());
  // head already includes the E. The first line takes 22 bytes and the second 21, so 45 more hold
  // two lines; the third, another 22, doesn't fit. The text still ends properly.
  EXPECT_EQ(LinesOf(speller.take(head + 45, 0, &written)), "AP0150\t泥号\tni.hao\t\nRP40\t世界\tshi.jie\t\nE");
  EXPECT_EQ(written, 2u);
  // written is passed as the number to skip and is then overwritten with the count of this call
  // alone, not with a running total.
  EXPECT_EQ(LinesOf(speller.take(head + 200, written, &written)), "UP0A\t行人\txing.ren\t\nAS3C\t好你\t\t\nE");
  EXPECT_EQ(written, 2u);
  // One byte less than the head and the E: there is nothing useful to write, so this is an error
  // and not an export of no phrases.
  speller.take(head - 1);
  EXPECT_EQ(speller.status, kRn5BufferTooSmall);

  Speller bopomofo(SmallCdb().bopomofo());
  Use(bopomofo, u"泥号");
  EXPECT_EQ(LinesOf(bopomofo.take()), "AB3C\t泥号\tㄋㄧ.ㄏㄠ\t\nE");
}

TEST(CpDictionaryText, PhrasesMoveToOtherDatabases) {
  Speller from(WithStrokes());
  Use(from, u"泥号", kCpSentence, 0x150);
  Use(from, u"行人行", kCpFromUserAdded);
  Use(from, u"世界");
  const uint16_t strokes[] = {1, 0};
  RN5_CP_UdbUsePhrase(from.ling(), &from.ling()->udb, strokes, 2, kCpStrokeIds, kCpFromSelection, 0, false);
  const std::string text = from.take();

  Speller same(WithStrokes());
  // Four imported, none rejected: the same database knows every character, reading and stroke.
  EXPECT_EQ(same.give(text), "0: 4 0");
  EXPECT_EQ(same.user(), from.user());
  // Importing again counts the phrases as imported, but doesn't add to their frequencies.
  EXPECT_EQ(same.give(text), "0: 4 0") << "again";
  EXPECT_EQ(same.user(), from.user());

  // Other ids, another language; it knows 泥号 as a phrase, but has no strokes.
  Speller other(SmallCdb(224).bopomofo().phrase(u"泥号", 50), 224);
  EXPECT_EQ(other.give(text), "0: 3 1");
  // The type is settled anew by the receiving database: 泥号 left as learned and arrives as known,
  // with its frequency of 0x150 = 336. The stroke phrase is the one rejected.
  EXPECT_EQ(other.user(), (Entry{{u"泥号", "R336"}, {u"行人行", "U400"}, {u"世界", "R64"}}));
  Speller back(SmallCdb().bopomofo());
  EXPECT_EQ(back.give(other.take()), "0: 3 0");
}

// As with every change of the language.
TEST(CpDictionaryText, TakingPhrasesBackDoesNotWearThemOut) {
  Speller speller(WithStrokes());
  const std::u16string characters = u"你泥好号一世界人";
  // Eight by eight characters in the middle make 64 different phrases.
  for (uint32_t i = 0; i < 64; ++i) Use(speller, {u'西', characters[i / 8], characters[i % 8], u'行'});
  const Entry learned = speller.user();
  // Taken as ordinary uses, 40 times 64 phrases would be 2560, enough to let everything fade
  // several times. Import must leave the frequencies alone.
  for (uint32_t change = 0; change < 40; ++change) speller.give(speller.take());
  EXPECT_EQ(speller.user(), learned);
}

// Only new phrases need some room to stay free.
TEST(CpDictionaryText, AnAlmostFullDictionaryIsTakenBackWhole) {
  Speller from(WithStrokes());
  const std::u16string characters = u"你泥好号一世界人";
  const auto free = [&from] { return uint32_t{HeadOf(from.ling()->udb).freeBytes}; };
  const uint32_t reserve = DictionaryAreaSize(from.ling()->udb) / 20;
  // A phrase of five characters takes 13 bytes, so the loop never goes below the reserve. With a
  // reserve of 400 it ends with 400 to 412 bytes free.
  for (uint32_t i = 0; free() >= reserve + 13; ++i) {
    Use(from, {u'西', characters[i / 64 % 8], characters[i / 8 % 8], characters[i % 8], characters[i / 512]});
  }
  // 16 characters take 35 bytes, which brings the free space below the reserve. The import has to
  // accept this without making room, or phrases would be missing at the end.
  Use(from, std::u16string(16, u'西'));
  ASSERT_LT(free(), reserve);
  Speller to(WithStrokes());
  to.give(from.take());
  EXPECT_EQ(to.user(), from.user());
}

TEST(CpDictionaryText, ReadsWhatIsWellFormed) {
  // Two kinds of failure are told apart. A line that is well formed but can't be used here is
  // rejected, and the import goes on with status 0. A fault in the form ends it with status 3, and
  // what came before stays.
  const struct {
    const char* what;
    std::string text;
    std::string result;
  } cases[] = {
      {"nothing", kHead + "E", "0: 0 0"},
      {"what follows the end", kHead + "E\xFF", "0: 0 0"},
      {"three ways to write a frequency",
       kHead + "AP40\t泥号\tni.hao\t\nAP040\t号泥\thao.ni\t\nAP0040\t人号\tren.hao\t\nE", "0: 3 0"},
      {"capitals instead of dots", kHead + "AP\t泥号\tNiHao\t\nE", "0: 1 0"},
      {"unknown type, then a good one", kHead + "XP40\t泥号\tni.hao\t\nCP40\t泥号\tni.hao\t\nAP40\t泥号\tni.hao\t\nE",
       "0: 1 2"},
      {"unknown kind", kHead + "AX40\t泥号\tni.hao\t\nE", "0: 0 1"},
      {"no phrase", kHead + "AP40\t\tni.hao\t\nE", "0: 0 1"},
      {"unknown character", kHead + "AP40\t泥龘\tni.da\t\nE", "0: 0 1"},
      {"another reading", kHead + "AP40\t泥号\tni.ren\t\nE", "0: 0 1"},
      {"too few syllables", kHead + "AP40\t泥号\tni\t\nE", "0: 0 1"},
      {"too many syllables", kHead + "AP40\t泥号\tni.hao.ren\t\nE", "0: 0 1"},
      {"too long a syllable", kHead + "AP40\t泥号\tzhuangg.hao\t\nE", "0: 0 1"},
      {"two scripts", kHead + "AP40\t泥号\tni.ㄏㄠ\t\nE", "0: 0 1"},
      {"strokes with a spelling", kHead + "AS40\t你好\tni.hao\t\nE", "0: 0 1"},
      {"no strokes", kHead + "AS40\t泥号\t\t\nE", "0: 0 1"},
      {"no end", kHead + "AP40\t泥号\tni.hao\t\nAP40\t号泥\thao.ni\t\n", "3: 2 0"},
      {"small letters in a number", kHead + "AP40\t泥号\tni.hao\t\nAP4a\t号泥\thao.ni\t\nE", "3: 1 0"},
      {"five digits", kHead + "AP00040\t泥号\tni.hao\t\nE", "3: 0 0"},
      {"17 characters", kHead + "AP40\t一一一一一一一一一一一一一一一一一\tyi\t\nE", "3: 0 0"},
      {"225 letters", kHead + "AP40\t一\t" + std::string(225, 'y') + "\t\nE", "3: 0 0"},
      {"a field more", kHead + "AP40\t泥号\tni.hao\tx\t\nE", "3: 0 0"},
      {"a character beyond 16 bits", kHead + "AP40\t😀\tni\t\nE", "3: 0 0"},
      {"half a character", kHead + "AP40\t\xE4\xBD", "3: 0 0"},
      {"another format", "02\na\nb\nE", "3: 0 0"},
      {"a long format", "001\na\nb\nE", "3: 0 0"},
      {"one line of the head missing", "01\na\nE", "3: 0 0"},
  };
  // A new engine for each case, so that no phrase is left over from the one before.
  for (const auto& test : cases) EXPECT_EQ(Speller(WithStrokes()).give(test.text), test.result) << test.what;
}

TEST(CpDictionaryText, KeepsWhatStandsBeforeAFault) {
  Speller from(WithStrokes());
  for (const char16_t* text : {u"泥号", u"行人", u"人号人", u"西人号"}) Use(from, text);
  const std::string text = from.take();
  Speller to(WithStrokes());
  // Always stops before the final E, so every length has to end in an error, however many phrases
  // were complete.
  for (size_t length = 1; length < text.size(); ++length) {
    RN5CPUdbReset(to.ling());
    to.give(text.substr(0, length));
    EXPECT_EQ(to.status, kRn5DictionaryText) << length;
    const std::string whole = text.substr(0, length);
    const size_t lines = static_cast<size_t>(std::count(whole.begin(), whole.end(), '\n'));
    // The head has three line ends, and each further one completes a phrase: with five, two
    // phrases must have arrived.
    EXPECT_EQ(to.user().size(), lines > 3 ? lines - 3 : 0) << length;
  }
  // No reset here: the damaged texts pile up in the same dictionary. Which phrases get in is left
  // open, only the structure has to stay sound.
  for (size_t at = 0; at < text.size(); ++at) {
    for (uint8_t flip : {0x01, 0x08, 0x80, 0xFF}) {
      std::string damaged = text;
      damaged[at] = static_cast<char>(damaged[at] ^ flip);
      to.give(damaged);
      ASSERT_TRUE(RN5_CP_IsSoundDictionary(to.ling()->udb));
    }
  }
}

TEST(CpDictionaryText, TheMakersTellsWhenItIsFull) {
  Speller speller(WithStrokes());
  const struct {
    const char* character;
    const char* syllable;
  } digits[] = {{"你", "ni"}, {"泥", "ni"},  {"好", "hao"}, {"号", "hao"},
                {"一", "yi"}, {"世", "shi"}, {"界", "jie"}, {"人", "ren"}};
  std::string text = kHead + "AP40\t世界\tshi.jie\t\n";
  for (uint32_t i = 0; i < 700; ++i) {
    std::string phrase = "人";
    std::string spelling = "ren";
    // Writes i with four digits to the base 8, a character for each digit. That gives 4096
    // combinations, so the 700 phrases all differ, though some sound alike.
    for (uint32_t rest = i, place = 0; place < 4; ++place, rest /= 8) {
      phrase += digits[rest % 8].character;
      spelling += std::string(".") + digits[rest % 8].syllable;
    }
    text += "AP40\t" + phrase + "\t" + spelling + "\t\n";
  }
  text += "E";
  const auto give = [&](bool force, uint32_t* imported, uint32_t* rejected) {
    return RN5CPMdbImport(speller.ling(), reinterpret_cast<const uint8_t*>(text.data()),
                          static_cast<uint32_t>(text.size()), imported, rejected, force);
  };
  uint32_t imported = 0;
  uint32_t rejected = 0;
  EXPECT_EQ(give(false, &imported, &rejected), kRn5DictionaryFull);
  // Five characters take 13 bytes, and 7999 / 13 = 615 fit when one byte of the area has to stay
  // free. The other 86 of the 701 are rejected; nothing is evicted for them.
  EXPECT_EQ(imported, 7999u / 13);
  EXPECT_EQ(imported + rejected, 701u);
  // The database has 世界 already, so without force it is left out, even though it comes first while
  // there is room.
  EXPECT_EQ(speller.maker().count(u"世界"), 0u);
  EXPECT_EQ(speller.maker().size(), imported);
  EXPECT_TRUE(speller.user().empty());
  // Emptied first, so that the forced import starts with all the room and 世界 finds a place.
  RN5CPMdbReset(speller.ling());
  EXPECT_EQ(give(true, &imported, &rejected), kRn5DictionaryFull);
  EXPECT_EQ(speller.maker()[u"世界"], "R60");
}

}  // namespace
