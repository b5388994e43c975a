// What the user taught leaves one engine as a stream of bytes and comes into another.
#include "engine/alpha/learned/user_transfer.h"

#include <gtest/gtest.h>

#include "tests/support/byte_writer.h"
#include "tests/support/ldb_builder.h"
#include "tests/support/learner.h"

namespace {

using Stream = std::vector<uint8_t>;

struct Counts {
  uint32_t status;
  uint16_t imported;
  uint16_t skipped;
  bool operator==(const Counts&) const = default;
};
std::ostream& operator<<(std::ostream& out, const Counts& counts) {
  return out << counts.status << ": " << counts.imported << " in, " << counts.skipped << " skipped";
}

Counts Import(Learner& learner, const Stream& stream) {
  const Stream exact(stream.begin(), stream.end());  // a block of just this size
  Counts counts = {};
  const uint8_t empty = 0;
  counts.status = RN5AWTUDBImport(learner.ling(), exact.empty() ? &empty : exact.data(),
                                  static_cast<uint32_t>(exact.size()), nullptr, &counts.imported, &counts.skipped);
  return counts;
}

// In pieces of `room` bytes, as a caller with a small buffer gets it.
Stream Export(Learner& learner, uint32_t room) {
  Stream all;
  Stream piece(room);
  RN5AWExportState state = {};
  while (state.phase != kExportDone) {
    uint32_t written = 0;
    uint16_t records = 0;
    const uint32_t status = RN5AWTUDBExport(learner.ling(), piece.data(), room, &written, nullptr, &state, &records);
    EXPECT_EQ(status, kRn5Ok);
    if (status != kRn5Ok) break;
    all.insert(all.end(), piece.begin(), piece.begin() + written);
  }
  return all;
}

Stream Field(uint8_t type, const Stream& data) {
  return ByteWriter().u8(type).be16(static_cast<uint32_t>(data.size())).add(data).take();
}
Stream Number(uint8_t type, uint32_t value) { return Field(type, ByteWriter().be16(value).take()); }
Stream Record(uint8_t type, std::initializer_list<Stream> fields) {
  Stream inside;
  for (const Stream& field : fields) inside.insert(inside.end(), field.begin(), field.end());
  return Field(type, inside);
}
Stream Utf8(const std::string& text) { return Stream(text.begin(), text.end()); }
Stream UserWord(const std::string& text, uint32_t length, uint32_t frequency) {
  return Record(3, {Number(1, length), Number(2, frequency), Field(3, Utf8(text))});
}

TEST(UserTransfer, CarriesEverythingToAnotherEngine) {
  const std::vector<uint8_t> database = Ldb().words({"the", "to"}).bytes();
  Learner from(database);
  const std::vector<std::u16string> words = {u"zorblax", u"Grüße", u"can’t", std::u16string(64, u'w'),
                                             u"Anna",    u"anna"};
  for (const std::u16string& word : words) from.add(word);
  for (uint32_t i = 0; i < 200; ++i) from.add(u"word" + std::u16string(1 + i % 9, static_cast<char16_t>('a' + i / 9)));
  from.setFrequency(u"Grüße", 4711);
  from.setFrequency(u"can’t", 64010);
  _RN5AWRUDBAddLanguageWord(from.ling(), Units(u"the"), 3, 99, 9);
  ASSERT_EQ(RN5AWASDBAddEntry(from.ling(), Units(u"omw"), Units(u"on my way"), 3, 9), kRn5Ok);

  uint32_t size = 0;
  uint32_t records = 0;
  ASSERT_EQ(RN5AWTUDBGetSize(from.ling(), &size, &records), kRn5Ok);
  const Stream stream = Export(from, size);
  EXPECT_EQ(stream.size(), size);
  EXPECT_EQ(Export(from, 256), stream);

  Learner to(database);
  EXPECT_EQ(Import(to, stream), (Counts{kRn5Ok, static_cast<uint16_t>(records), 0}));
  EXPECT_EQ(to.userWords(), from.userWords());
  EXPECT_EQ(to.frequency(u"Grüße"), 4711);
  EXPECT_EQ(to.frequency(u"can’t"), 64010);
  EXPECT_EQ(to.frequency(u"Anna"), 160);
  EXPECT_EQ(to.frequency(u"anna"), 160);
  EXPECT_EQ(to.frequency(u"the"), 99);
  EXPECT_EQ(RN5AWASDBFindEntry(to.ling(), Units(u"omw"), 3, nullptr, 0, nullptr), kRn5Ok);
  EXPECT_EQ(Import(to, stream).imported, records - 1) << "once more: only the shortcut is refused";
  EXPECT_EQ(to.userWords(), from.userWords());
}

TEST(UserTransfer, CarriesAnAlmostFullDictionary) {
  Learner from;
  const auto free = [&from] { return UserDictionary(from.ling()).freeBytes(); };
  for (char16_t i = 0; free() >= from.words.size() / 20; ++i) from.add({u'w', static_cast<char16_t>(0x4E00 + i)});
  uint32_t size = 0;
  uint32_t records = 0;
  RN5AWTUDBGetSize(from.ling(), &size, &records);
  Learner to;
  EXPECT_EQ(Import(to, Export(from, size)), (Counts{kRn5Ok, static_cast<uint16_t>(records), 0}));
  EXPECT_EQ(to.userWords(), from.userWords());
}

std::string Word(uint32_t number) {
  return {'w', static_cast<char>('a' + number % 26), static_cast<char>('a' + number / 26 % 26), 'o', 'r', 'd'};
}

// As the first releases wrote them.
TEST(UserTransfer, TakesOldWordsAsTheyAre) {
  Learner learner;
  Stream stream;
  const auto frequency = [](uint32_t i) { return 9000 - 10 * i; };
  const auto record = [&](uint32_t i) {
    return Record(1, {Number(1, 6), Number(2, frequency(i)), Field(4, Utf8(Word(i)))});
  };
  for (uint32_t i = 0; i < 600; ++i) {
    const Stream next = record(i);
    stream.insert(stream.end(), next.begin(), next.end());
  }
  EXPECT_EQ(Import(learner, stream), (Counts{kRn5Ok, 600, 0}));
  for (uint32_t i = 0; i < 600; ++i) {
    const std::string word = Word(i);
    ASSERT_EQ(learner.frequency({word.begin(), word.end()}), static_cast<int>(frequency(i))) << word;
  }
  EXPECT_EQ(Import(learner, record(0)), (Counts{kRn5Ok, 1, 0}));
  EXPECT_EQ(learner.frequency(u"waaord"), 9064) << "used here, too";
}

// Both are full. Of all words the most used ones stay.
TEST(UserTransfer, JoinsTwoDictionaries) {
  Learner learner;
  Stream streams[2];
  for (uint32_t i = 0; i < 676; ++i) {
    const Stream often = UserWord(Word(i), 6, 300 + i);
    const Stream rare = UserWord("x" + Word(i), 7, 200 - i / 8);
    streams[0].insert(streams[0].end(), often.begin(), often.end());
    streams[1].insert(streams[1].end(), rare.begin(), rare.end());
  }
  for (const Stream& stream : streams) EXPECT_EQ(Import(learner, stream).status, kRn5Ok);
  uint32_t missing = 0;
  for (uint32_t i = 0; i < 676; ++i) {
    const std::string word = Word(i);
    missing += learner.frequency({word.begin(), word.end()}) < 0;
  }
  EXPECT_LT(missing, 10u);
}

// The shortcuts of the database that the user took out stay out, too.
TEST(UserTransfer, CarriesWhatIsLeftOfTheDatabasesShortcuts) {
  const std::u16string teh = u"teh";
  const std::vector<uint8_t> list =
      ByteWriter().u8(1).u8(0).be16(1).u8(3).be16s(teh).u8(3).be16s(std::u16string(u"the")).take();
  const std::vector<uint8_t> database = Ldb().words({"the", "to"}).module(2, list).bytes();
  const auto finds = [&teh](Learner& learner) {
    return RN5AWASDBFindEntry(learner.ling(), Units(teh), 3, nullptr, 0, nullptr) == kRn5Ok;
  };
  Learner from(database);
  ASSERT_EQ(RN5AWASDBDeleteEntry(from.ling(), Units(teh), 3), kRn5Ok);
  const Stream stream = Export(from, 256);

  Learner to(database);
  EXPECT_TRUE(finds(to));
  _RN5AWLdbForget(to.ling());
  EXPECT_EQ(Import(to, stream), (Counts{kRn5Ok, 1, 0}));
  EXPECT_EQ(to.ling()->ldbData, nullptr) << "another engine's database may be in memory now";
  EXPECT_FALSE(finds(to));
}

TEST(UserTransfer, TellsTheRoomItNeeds) {
  Learner learner;
  uint32_t size = 1;
  uint32_t records = 1;
  RN5AWTUDBGetSize(learner.ling(), &size, &records);
  EXPECT_EQ(size, 0u);
  EXPECT_EQ(records, 0u);
  learner.add(u"a€b");
  RN5AWTUDBGetSize(learner.ling(), &size, &records);
  EXPECT_EQ(size, 256u);
  EXPECT_EQ(records, 1u);
  EXPECT_EQ(Export(learner, 256).size(), 21u);
}

TEST(UserTransfer, JoinsWordsThatAreThere) {
  const struct {
    int present;
    uint32_t imported;
    int after;
  } kCases[] = {{500, 300, 500},   {300, 500, 500},       {500, 64010, 500},
                {64005, 160, 160}, {64005, 64010, 64010}, {64010, 64005, 64010}};
  Learner learner;
  learner.add(u"word");
  for (const auto& c : kCases) {
    learner.setFrequency(u"word", static_cast<uint32_t>(c.present));
    EXPECT_EQ(Import(learner, UserWord("word", 4, c.imported)), (Counts{kRn5Ok, 1, 0}));
    EXPECT_EQ(learner.frequency(u"word"), c.after) << c.present << " and " << c.imported;
  }
}

TEST(UserTransfer, SkipsWhatIsMalformed) {
  const std::string wide = "\xF0\x9F\x98\x80";  // a symbol beyond 16 bits
  const struct {
    const char* what;
    Stream record;
  } kCases[] = {
      {"nothing", {0, 0, 0}},
      {"an unknown type", Record(9, {Number(1, 1)})},
      {"another length than said", UserWord("word", 5, 160)},
      {"no word", Record(3, {Number(1, 4), Number(2, 160)})},
      {"no frequency", Record(3, {Number(1, 4), Field(3, Utf8("word"))})},
      {"a wide symbol", UserWord("ab" + wide, 3, 160)},
      {"a wide symbol in front", UserWord(wide + "ab", 2, 160)},
      {"a cut symbol", UserWord("ab\xC3", 3, 160)},
      {"too many symbols", UserWord(std::string(65, 'a'), 65, 160)},
      {"far too many", UserWord(std::string(5000, 'a'), 64, 160)},
      {"one letter", UserWord("a", 1, 160)},
      {"a space", UserWord("a b", 3, 160)},
      {"a field behind the end", Field(3, {1, 0xFF, 0xFF, 0, 4})},
      {"a shortcut of 65",
       Record(6, {Number(1, 65), Field(2, Utf8(std::string(65, 'a'))), Number(3, 1), Field(4, {'b'})})},
      {"bits of no language", Record(5, {Number(1, 0), Number(2, 1), Number(3, 1), Field(4, Stream(32, 1))})},
  };
  for (const auto& c : kCases) {
    Learner learner(Ldb().words({"the"}).bytes());
    Stream stream = c.record;
    const Stream next = UserWord("next", 4, 160);
    stream.insert(stream.end(), next.begin(), next.end());
    EXPECT_EQ(Import(learner, stream), (Counts{kRn5Ok, 1, 1})) << c.what;
    EXPECT_TRUE(learner.has(u"next")) << "behind " << c.what;
  }
  Learner learner;
  const Stream old = Record(1, {Number(1, 2), Number(2, 160), Field(4, Utf8("\xF0\x80\x81\xA1\xF0\x80\x81\xA2"))});
  EXPECT_EQ(Import(learner, old), (Counts{kRn5Ok, 1, 0})) << "small symbols in four bytes";
  EXPECT_TRUE(learner.has(u"ab"));
}

TEST(UserTransfer, SurvivesDamage) {
  Learner from(Ldb().words({"the", "to"}).bytes());
  for (const char16_t* word : {u"zorblax", u"Grüße", u"quorble"}) from.add(word);
  _RN5AWRUDBAddLanguageWord(from.ling(), Units(u"the"), 3, 99, 9);
  RN5AWASDBAddEntry(from.ling(), Units(u"omw"), Units(u"on my way"), 3, 9);
  const Stream sound = Export(from, 512);
  Learner to(Ldb().words({"the", "to"}).bytes());
  for (size_t at = 0; at < sound.size(); ++at) {
    Import(to, Stream(sound.begin(), sound.begin() + static_cast<long>(at)));
    for (uint32_t flip : {0x01, 0x04, 0x80, 0xFF}) {
      Stream damaged = sound;
      damaged[at] = static_cast<uint8_t>(damaged[at] ^ flip);
      const Counts counts = Import(to, damaged);
      ASSERT_LE(counts.imported + counts.skipped, 10) << at;
    }
  }
  to.write("qu");
  EXPECT_GE(to.find("quorble"), 0);
}

}  // namespace
