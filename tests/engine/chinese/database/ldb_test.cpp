// Chinese databases: loading, checking, naming, categories, and what damaged images do.
#include <gtest/gtest.h>

#include "engine/chinese/database/chars.h"
#include "engine/chinese/database/ldb.h"
#include "engine/chinese/database/pids.h"
#include "engine/chinese/dictionaries/dictionary.h"
#include "engine/chinese/phrases/make_filter.h"
#include "tests/support/cdb_ngrams.h"
#include "tests/support/cp_engine.h"

namespace {

using Image = std::vector<uint8_t>;

// The image comes by value, so the good one stays whole and calls can be nested. An offset behind
// the end throws instead of writing there.
Image With(Image image, size_t at, uint8_t value) {
  image.at(at) = value;
  return image;
}

// A refusal reads as an empty string. The room of 100 is the least that the call accepts, however
// short the text is.
std::string Version(CpEngine& engine, uint16_t category = 0) {
  uint16_t text[100];
  uint16_t length = 0;
  if (RN5CPLdbGetVersion(engine.ling(), category, text, 100, &length) != kRn5Ok) return "";
  return std::string(text, text + length);
}

std::u16string CharsOfSyllable(CpEngine& engine, const std::string& codes) {
  RN5CPPhraseFilter filter;
  // Just one syllable is accepted: "NiHao" makes two positions and gives an empty string.
  if (RN5_CP_SpellToFilter(engine.ling(), reinterpret_cast<const uint8_t*>(codes.data()),
                           static_cast<uint32_t>(codes.size()), 0, false, false, &filter) != 1) {
    return u"";
  }
  std::u16string chars;
  for (uint32_t r = 0; r < filter.positions[0].count; ++r) {
    const RN5CPPidRange& range = filter.positions[0].ranges[r];
    // Only whole matches, in the order of the ids. Unlike the characters of a sorted list, these
    // show the order of the database.
    for (uint32_t pid = range.start; pid < range.exactEnd; ++pid) {
      chars += static_cast<char16_t>(RN5_CP_PidToChar(engine.ling(), 0, static_cast<uint16_t>(pid)));
    }
  }
  return chars;
}

TEST(CpLdb, APartOfADatabaseIsNone) {
  const std::vector<uint8_t> image = SmallCdb().bytes();
  const auto load = [&](size_t size) { return CpEngine({image.data(), image.data() + size}).status; };
  EXPECT_EQ(load(image.size()), kRn5Ok);
  // A half, a quarter and a sixteenth are all refused. Which status each gives depends on where
  // the cut falls, so only success is ruled out.
  for (size_t part : {2, 4, 16}) EXPECT_NE(load(image.size() / part), kRn5Ok) << part;
}

TEST(CpLdb, HeaderDecidesWhetherItLoads) {
  const Image good = SmallCdb().bytes();
  // The second row shows the order of the checks: byte 34 is wrong too, but an empty database is
  // reported first. Offsets are those of the whole image, and the number is the one the caller
  // asks for.
  const struct {
    const char* what;
    Image image;
    uint32_t number;
    RN5Status status;
  } cases[] = {
      {"good", good, 225, kRn5Ok},
      {"empty, whatever else is wrong", With(With(good, 33, 0), 34, 9), 225, kRn5DatabaseEmpty},
      {"not Chinese", With(good, 33, 3), 225, kRn5DatabaseKind},
      {"other layout", With(good, 35, 7), 225, kRn5DatabaseHeader},
      {"no magic word", With(good, 36, 0), 225, kRn5DatabaseMagic},
      {"made for another number", good, 224, kRn5DatabaseLanguage},
      {"a category", SmallCdb().category(300).bytes(), 225, kRn5CategoryNumber},
      {"other format", With(good, 46, 1), 225, kRn5DatabaseNumber},
      {"no syllables", With(With(good, 56, 0), 57, 0), 225, kRn5DatabaseNumber},
      {"number out of range", good, 227, kRn5DatabaseNumber},
      {"nothing in it", Image(1, 0), 225, kRn5DatabaseEmpty},
  };
  for (const auto& test : cases) {
    CpEngine engine(test.image, test.number);
    EXPECT_EQ(engine.status, test.status) << test.what;
    // A refused image must leave the engine not ready, whatever the reason, so both are checked
    // for each row.
    EXPECT_EQ(IsReady(engine.ling()), test.status == kRn5Ok) << test.what;
  }
  CpEngine engine;
  // No image has been given, so the callback itself fails. Its status has to reach the caller
  // unchanged, not replaced by one of the loader's own.
  EXPECT_EQ(RN5CPLdbInit(engine.ling(), 225, CpEngine::Read), CpEngine::kNoImage) << "the caller's own status";
  EXPECT_EQ(RN5CPLdbInit(engine.ling(), 225, nullptr), kRn5OutOfRange);
  EXPECT_EQ(RN5CPLdbInit(nullptr, 225, CpEngine::Read), kRn5NotInitialised);
}

TEST(CpLdb, LastModeThatTheTablesServeIsChosen) {
  // With pinyin alone the engine comes up in pinyin; with bopomofo tables as well it comes up in
  // bopomofo.
  EXPECT_EQ(CpEngine(SmallCdb().bytes()).ling()->inputMode, kCpPinyin);
  EXPECT_EQ(CpEngine(SmallCdb(224).bopomofo().bytes(), 224).ling()->inputMode, kCpBopomofo);

  Cdb unbalanced = SmallCdb(224).bopomofo();
  Image image = unbalanced.bytes();
  const CpLdbHeader head = ReadCpLdbHeader(Bytes(image.data(), image.size()));
  // The offset is taken from the header, so the change hits the trie wherever the image has put
  // it. The header itself stays good, and the load fails only when no mode is found that the
  // tables serve.
  image[head.segmentation + 6] = 9;  // the trie for bopomofo is of no known kind
  CpEngine engine(image, 224);
  EXPECT_EQ(engine.status, kRn5NoTableForMode);
  EXPECT_FALSE(IsReady(engine.ling()));
}

TEST(CpLdb, LocaleFollowsTheDatabaseUntilSomebodySetsIt) {
  CpEngine engine(SmallCdb().bytes());
  EXPECT_EQ(engine.info().locale, 225u);
  // From here on the locale belongs to the caller: loading 226 changes the database but leaves 18.
  RN5SetLocale(&engine.info(), 18);
  engine.give(0, SmallCdb(226).bytes());
  EXPECT_EQ(RN5CPLdbInit(engine.ling(), 226, CpEngine::Read), kRn5Ok);
  EXPECT_EQ(engine.info().locale, 18u);
}

TEST(CpLdb, VersionNamesDatabaseCategoryModelAndEnglish) {
  const Image english = {0x01, 0x02, 0x33, 0x44, 0x01, 0x00};
  CpEngine engine(SmallCdb().version(1, 2, 3, 4).ngrams(CdbNgrams().pair(u".", u"你好", 3).bytes()).bytes());
  // The four numbers of version(1, 2, 3, 4) stand behind V, the category is all zeros in a main
  // database, and the last part is there because of the n-grams.
  EXPECT_EQ(Version(engine), "PYM LDB T0A.01 LE1.00 V01.02.03.04 C0000.0000 ALMv01");
  engine.give(0x1234, SmallCdb().category(0x1234, 0x56).english(english).bytes());
  ASSERT_EQ(RN5CPActivateCatDB(engine.ling(), 225, 0x1234), kRn5Ok);
  // Number and version of the category, 0x1234 and 0x56, stand behind C. This image has no
  // n-grams, so that part is gone, and the end comes from its English table, where 33 44 can be
  // seen again.
  EXPECT_EQ(Version(engine, 0x1234), "PYM LDB T0A.01 LE1.00 V01.02.03.04 C1234.0056 BL L01.02 V01.3344");

  uint16_t text[100] = {7};
  uint16_t length = 0;
  // 99 is refused although the text is much shorter: the room is checked before anything is
  // written, so the 7 is still there.
  EXPECT_EQ(RN5CPLdbGetVersion(engine.ling(), 0, text, 99, &length), kRn5BufferTooSmall);
  EXPECT_EQ(text[0], 7);
  EXPECT_EQ(RN5CPLdbGetVersion(engine.ling(), 999, text, 100, &length), kRn5CategoryNumber);
  EXPECT_EQ(RN5CPLdbGetVersion(engine.ling(), 0, nullptr, 100, &length), kRn5NullArgument);
}

TEST(CpLdb, ShortHeaderHasNoLaterTables) {
  // The header is cut to 106 bytes, so fields behind that count as not there, though the tables
  // themselves are in the image. The conversion then succeeds and changes nothing, and the
  // category number can't refuse the load.
  CpEngine engine(SmallCdb().variant(u'国', u'國').category(300).headerLength(106).bytes());
  ASSERT_EQ(engine.status, kRn5Ok) << "nor a category number to check";
  uint16_t text[] = {u'国'};
  EXPECT_EQ(RN5CPSimplifiedToTraditional(engine.ling(), text, 1), kRn5Ok);
  EXPECT_EQ(text[0], u'国');
  EXPECT_EQ(engine.ling()->sbi.marker, kRn5InitMarker) << "the tries are still there";
}

TEST(CpLdb, ValidatingLeavesTheDatabaseInUse) {
  CpEngine engine(SmallCdb().bytes());
  // The callback is a plain function pointer, so the lambda can't capture. It can reach this image
  // only because that is static.
  static Image other;
  const auto readOther = [](RN5CPLingInfo* ling, const uint8_t** image, uint32_t* size) -> RN5Status {
    // While the other database is being checked, the engine carries its number, so that the
    // callback knows which image to give.
    EXPECT_EQ(ling->ldbNumber, 224u);
    *image = other.data();
    *size = static_cast<uint32_t>(other.size());
    return kRn5Ok;
  };
  other = SmallCdb(224).bopomofo().bytes();
  EXPECT_EQ(RN5CPLdbValidate(engine.ling(), 224, readOther), kRn5Ok);
  // One bit changed in the body is enough for validation to refuse.
  other[200] ^= 1;
  EXPECT_EQ(RN5CPLdbValidate(engine.ling(), 224, readOther), kRn5DatabaseDamaged);
  // Byte 200 is still changed, but an image that says it is empty is reported as that first.
  other[38] = other[39] = 0;
  EXPECT_EQ(RN5CPLdbValidate(engine.ling(), 224, readOther), kRn5DatabaseEmpty);
  EXPECT_EQ(RN5CPLdbValidate(engine.ling(), 227, readOther), kRn5DatabaseLanguage);
  // After three refusals and one success the engine is back on its own database, with the old
  // number and the old answers.
  EXPECT_TRUE(IsReady(engine.ling()));
  EXPECT_EQ(engine.ling()->ldbNumber, 225u);
  EXPECT_EQ(CharsOfSyllable(engine, "Ni"), u"你泥");

  // Once its own image can't be had again, the engine must not go on with the other one.
  engine.withhold(0);
  RN5CPLdbValidate(engine.ling(), 224, readOther);
  EXPECT_FALSE(IsReady(engine.ling()));
  engine.give(0, SmallCdb().bytes());
  EXPECT_EQ(RN5CPLdbInit(engine.ling(), 225, CpEngine::Read), kRn5Ok);
}

TEST(CpLdb, CategoriesComeAndGo) {
  CpEngine engine(SmallCdb().bytes());
  RN5CPLingInfo* ling = engine.ling();
  for (uint16_t id : {300, 301, 302}) {
    engine.give(id, SmallCdb().category(id).bytes());
    EXPECT_EQ(RN5CPActivateCatDB(ling, 225, id), kRn5Ok);
  }
  // Activating a second time is no error and takes no second slot.
  EXPECT_EQ(RN5CPActivateCatDB(ling, 225, 301), kRn5Ok) << "again, in its slot";
  uint16_t ids[8] = {};
  uint16_t count = 0;
  EXPECT_EQ(RN5CPDeactivateCatDB(ling, 225, 300), kRn5Ok);
  EXPECT_EQ(RN5CPGetActivatedCatID(ling, &count, ids), kRn5Ok);
  // The two that remain keep their order after the first has gone.
  EXPECT_EQ(std::vector<uint16_t>(ids, ids + count), (std::vector<uint16_t>{301, 302}));

  // The image says 999 but is given out as 303, so the number inside is compared with the one
  // asked for.
  engine.give(303, SmallCdb().category(999).bytes());
  engine.give(304, SmallCdb().category(304).withoutTries().bytes());
  // The calls run while this table is filled, from top to bottom, and the loop below only
  // compares. The order matters: the last row sets a new priority, so the row that expects the
  // neutral one has to come before it.
  const struct {
    const char* what;
    RN5Status got;
    RN5Status status;
  } refusals[] = {
      {"other database", RN5CPActivateCatDB(ling, 224, 300), kRn5DatabaseLanguage},
      {"no category number", RN5CPActivateCatDB(ling, 225, 255), kRn5CategoryNumber},
      {"another category's image", RN5CPActivateCatDB(ling, 225, 303), kRn5CategoryNumber},
      {"no trie for the mode", RN5CPActivateCatDB(ling, 225, 304), kRn5CategoryUnusable},
      {"no image", RN5CPActivateCatDB(ling, 225, 305), CpEngine::kNoImage},
      {"not active", RN5CPDeactivateCatDB(ling, 225, 300), kRn5NothingToDo},
      {"no priority of what isn't active", RN5CPSetPriorityCatDB(ling, 225, 300, 1), kRn5CategoryNumber},
      {"same priority", RN5CPSetPriorityCatDB(ling, 225, 301, kCpNeutralPriority), kRn5NothingToDo},
      {"new priority", RN5CPSetPriorityCatDB(ling, 225, 301, 1), kRn5Ok},
  };
  for (const auto& test : refusals) EXPECT_EQ(test.got, test.status) << test.what;
  // Three slots are the main database, 301 and 302.
  EXPECT_EQ(ling->slotCount, 3) << "refused ones leave nothing behind";

  // Fills what is left, so the next activation fails for want of a slot and not because of its
  // image.
  for (uint16_t id = 310; ling->slotCount < kCpSlots; ++id) {
    engine.give(id, SmallCdb().category(id).bytes());
    ASSERT_EQ(RN5CPActivateCatDB(ling, 225, id), kRn5Ok);
  }
  engine.give(320, SmallCdb().category(320).bytes());
  EXPECT_EQ(RN5CPActivateCatDB(ling, 225, 320), kRn5CategorySlotsFull);
  engine.give(0, SmallCdb(226).bytes());
  EXPECT_EQ(RN5CPLdbInit(ling, 226, CpEngine::Read), kRn5Ok);
  // Slot 0 is the main database, so a count of one means that no category is left.
  EXPECT_EQ(ling->slotCount, 1) << "another main database ends them all";
}

// The bridge saves the learned words from inside the callback, while the old image still exists.
TEST(CpLdb, RecordWorksWhileTheNextDatabaseIsRead) {
  CpEngine engine(SmallCdb().bytes());
  engine.give(0, SmallCdb(224).bopomofo().bytes());
  static CpEngine* host;
  host = &engine;
  static Image old;
  old = SmallCdb().bytes();
  // The slot is pointed at a copy that belongs to this test, so that the old image can be
  // overwritten below while the engine still exists.
  engine.ling()->slots[0]->image = old.data();
  const auto read = [](RN5CPLingInfo* ling, const uint8_t** image, uint32_t* size) -> RN5Status {
    // The new image is fetched first, and yet the engine must still answer from the old one, as
    // the next two checks show.
    const RN5Status status = CpEngine::Read(ling, image, size);
    EXPECT_TRUE(IsReady(ling));
    EXPECT_EQ(CharsOfSyllable(*host, "Ni"), u"你泥");
    // From here the old image holds nothing but 0xEE. Whatever still read from it would give wrong
    // answers, so the rest of the load has to do without it. Forgetting comes after this and can't
    // rely on the old bytes either.
    std::fill(old.begin(), old.end(), uint8_t{0xEE});
    _RN5CPLdbForget(ling);
    return status;
  };
  EXPECT_EQ(RN5CPLdbInit(engine.ling(), 224, read), kRn5Ok);
  EXPECT_TRUE(IsReady(engine.ling()));
  // The answer is the same as before, but it now comes from the new database, whose ids are
  // ordered by bopomofo.
  EXPECT_EQ(CharsOfSyllable(engine, "Ni"), u"你泥");
}

TEST(CpLdb, DictionariesOfAnotherDatabaseAreDetached) {
  const struct {
    const char* what;
    uint16_t tag;
    RN5Status status;
  } cases[] = {
      {"the same", 0x0094, kRn5Ok},
      {"other tables beside the ordering one", 0x00C4, kRn5Ok},
      {"the earlier form", 0x3214, kRn5Ok},
      {"other language", 0x0098, kRn5DictionaryLanguage},
      {"ids ordered by bopomofo", 0x00B4, kRn5UserDictionaryMismatch},
  };
  for (const auto& test : cases) {
    CpEngine engine(SmallCdb().version(2 + 1, 2, 9, 9).bytes());
    Image buffer(8192);
    // The tag stands in bytes 14 and 15, high byte first: 0x3214 is written as 32 and 14.
    buffer[14] = static_cast<uint8_t>(test.tag >> 8);
    buffer[15] = static_cast<uint8_t>(test.tag);
    // Attached by hand before the load, because it is the load that compares the tag with the
    // database.
    engine.ling()->udb.buffer = buffer.data();
    engine.ling()->udb.size = static_cast<uint16_t>(buffer.size());
    EXPECT_EQ(RN5CPLdbInit(engine.ling(), 225, CpEngine::Read), test.status) << test.what;
    // A dictionary that doesn't suit is let go and its pointer cleared, so that nothing is looked
    // up by ids of another database. The load itself still counts.
    EXPECT_EQ(engine.ling()->udb.buffer != nullptr, test.status == kRn5Ok) << test.what;
    EXPECT_TRUE(IsReady(engine.ling())) << "the database itself is there";

    engine.ling()->udb.buffer = nullptr;
    engine.ling()->mdb.buffer = buffer.data();
    engine.ling()->mdb.size = static_cast<uint16_t>(buffer.size());
    // The same buffer as maker's dictionary gives the same answers, except that a mismatch of the
    // ids has a status of its own for each kind of dictionary.
    const RN5Status maker = test.status == kRn5UserDictionaryMismatch ? kRn5MakerDictionaryMismatch : test.status;
    EXPECT_EQ(RN5CPLdbInit(engine.ling(), 225, CpEngine::Read), maker) << test.what;
  }
}

// ---- Limits and damage ----

TEST(CpLdb, TooManySyllablesAreRefused) {
  Image image = SmallCdb().bytes();
  const CpLdbHeader head = ReadCpLdbHeader(Bytes(image.data(), image.size()));
  // The count is stored high byte first: 420 is 1 * 256 + 164, so the bytes are 0x01 and 0xA4.
  image[head.pinyin + 4] = 420 >> 8;
  image[head.pinyin + 5] = 420 & 255;
  EXPECT_EQ(CpEngine(image).status, kRn5DatabaseHeader);
}

TEST(CpLdb, KeepsTheFirstEightHundredRareReadings) {
  Cdb cdb;
  const char* syllables[] = {"a", "ba", "ca", "da"};
  for (char16_t c = 0x4E00; c < 0x4E00 + 300; ++c) {
    // Each of the 300 characters gets one main reading at 200 and three lesser ones at 100. That
    // makes 900 lesser readings, a hundred more than there is room for.
    for (int i = 0; i < 4; ++i) cdb.character(c, std::string(syllables[i]) + "1", i == 0 ? 200 : 100);
  }
  CpEngine engine(cdb.bytes());
  const RN5CPLdbSlot& slot = *engine.ling()->slots[0];
  ASSERT_EQ(slot.rareAlternateCount, kCpMaxRareAlternates);
  // The table has to be in ascending order even when it was cut off at its limit.
  EXPECT_TRUE(std::is_sorted(slot.rareAlternates, slot.rareAlternates + kCpMaxRareAlternates));
}

void UseEverything(CpEngine& engine) {
  RN5CPLingInfo* ling = engine.ling();
  // Most damaged headers are refused, and then there is no database to ask.
  if (!IsReady(ling)) return;
  uint16_t text[] = {u'国', u'好', u'行'};
  RN5CPSimplifiedToTraditional(ling, text, 3);
  RN5CPTraditionalToSimplified(ling, text, 3);
  Version(engine);
  RN5CPExternalSpell spell;
  for (char16_t c : {u'行', u'你', u'龘'}) {
    // Index 2 is past both readings of 行, and 龘 isn't in the database, so the searches that find
    // nothing run too. Tones are left out in double pinyin, where asking for them is refused at
    // once.
    for (uint32_t i = 0; i < 3; ++i) RN5CPGetCharSpell(ling, c, i, ling->inputMode != kCpDoublePinyin, &spell);
  }
  // One begun syllable, two whole ones and a letter alone. Only the way through the syllable
  // tables matters, not what is found.
  for (const char* codes : {"Zh", "NiHao", "X"}) CharsOfSyllable(engine, codes);
  uint16_t ids[8];
  for (uint16_t id : {0, 3, 500}) {
    RN5_CP_LookupID(ling, ids, id, 0, 8, kCpPidToStroke);
    RN5_CP_LookupID(ling, ids, id, 0, 8, kCpStrokeToPid);
  }
  // This stands last because it leaves the engine in Cangjie mode, where characters have no
  // spelling to ask for.
  if (RN5CPSetInputMode(ling, kCpCangjie) == kRn5Ok) {
    uint8_t code[5];
    uint32_t length = 5;
    RN5CPGetCharCangJieCode(ling, u'好', code, &length, 0);
  }
}

TEST(CpLdb, DamagedImagesGiveStatusesAndPoorAnswers) {
  const Image good = SmallCdb()
                         .bopomofo()
                         .variant(u'国', u'國')
                         .cangjie(u'好', "VND")
                         .cangjie(u'行', "HOMMN")
                         .name(u'安', 90)
                         .commonCharacters(u"是一", u"你")
                         .ngrams(CdbNgrams().pair(u".", u"你好", 3).bytes())
                         .bytes();
  CpEngine engine(good);
  ASSERT_EQ(engine.status, kRn5Ok);
  // The good image goes through the same calls first, so a failure here has nothing to do with
  // damage.
  UseEverything(engine);
  for (size_t at = 0; at < good.size(); ++at) {
    for (uint8_t flip : {0x01, 0x80, 0xFF}) {
      // The three changes move a value to its neighbour, move it by 128 and turn all its bits:
      // 0x10 becomes 0x11, 0x90 and 0xEF.
      engine.give(0, With(good, at, static_cast<uint8_t>(good[at] ^ flip)));
      // The status isn't checked, since a changed byte may be refused or go unnoticed. The test
      // holds if no call reads or writes where it shouldn't and each one returns.
      RN5CPLdbInit(engine.ling(), 225, CpEngine::Read);
      UseEverything(engine);
    }
  }
  // Every third length, so over the run the cut falls at the start, in the middle and at the end
  // of fields of two bytes or more.
  for (size_t size = 1; size < good.size(); size += 3) {
    engine.give(0, Image(good.begin(), good.begin() + static_cast<ptrdiff_t>(size)));
    RN5CPLdbInit(engine.ling(), 225, CpEngine::Read);
    UseEverything(engine);
  }
}

}  // namespace
