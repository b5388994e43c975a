// A store can be carried to another phone, as an image or as events, and nobody trusts what arrives.
#include <gtest/gtest.h>

#include <limits>
#include <random>

#include "base/hash.h"
#include "engine/alpha/store/categories.h"
#include "engine/alpha/store/changed_words.h"
#include "engine/alpha/store/explicit_words.h"
#include "engine/alpha/store/tables.h"
#include "engine/alpha/store/validation.h"
#include "tests/support/byte_writer.h"
#include "tests/support/ldb_builder.h"
#include "tests/support/store_typist.h"

namespace {

using Data = std::vector<uint8_t>;

Data Database() { return Ldb().words({"the", "house", "garden", "green", "of", "is"}).bytes(); }

// A store with some of everything.
void Fill(StoreTypist* typist) {
  typist->read(u"The zorbling went to the green garden. It went to the house of 12 zorblings, and to 3 of them.");
  typist->read(u"The zorbling is green. The green zorbling went to the garden of the house!");
  const std::u16string marked = u"well, (yes)";
  RN5AWDLMScanBuf(typist->ling(), Units(marked), 11, 0, 11, 0, 1, 1, 0, 0);
  for (int i = 0; i < 2; ++i) typist->typed(u"we quorble");
  typist->add(u"Marzipan");
  typist->remove(u"house");
  const uint16_t name[] = {'x', 'y'};
  const uint16_t word[] = {'v', 'l', 'i', 'm'};
  RN5AWDLMAddCategoryInfo(typist->ling(), 300, 1.5f, 0, 1, name, 2, name, 1);
  RN5AWDLMAddCategoryPrediction(typist->ling(), 300, 265, 2, word, 4, word, 4, 7, kPredictPlainly);
}

// All but the counter of changes and the check value that follows from it.
Data Content(StoreTypist* typist) {
  Data image = typist->image();
  return image.size() < 9 ? image : Data(image.begin() + 5, image.end() - 4);
}

// Whatever the store holds, none of this may crash or hang.
void Use(StoreTypist* typist) {
  typist->offersFor(u"the gre");
  typist->offersFor(u"the green ");
  typist->read(u"The zorbling went to 7 gardens.");
  typist->typed(u"we quorble");
  typist->remove(u"zorbling");
  typist->add(u"zorbling");
  RN5AWDLMExportAsEvents(typist->ling(), 0, 0);
  typist->sent();
  uint16_t word[64];
  uint16_t length = 0;
  for (int i = 0; i < 99 && RN5AWDLMGetWord(typist->ling(), word, 64, &length, 1) == kRn5Ok; ++i) continue;
  uint32_t faults[kStoreFaults];
  uint8_t mended = 0;
  _RN5AW_DLM_ValidateAllContent(typist->ling(), faults, 1, &mended);
  const Data image = typist->image();
  EXPECT_EQ(typist->import(image), kRn5Ok) << "what a store writes it reads";
}

TEST(StoreCopies, AreEqual) {
  StoreTypist typist(Database());
  Fill(&typist);
  typist.sent();
  StoreTypist byImage(Database());
  ASSERT_EQ(byImage.import(typist.image()), kRn5Ok);
  EXPECT_EQ(Content(&byImage), Content(&typist));
  uint32_t faults[kStoreFaults];
  EXPECT_EQ(_RN5AW_DLM_ValidateAllContent(byImage.ling(), faults, 0, nullptr), 0u);
  StoreTypist byEvents(Database());
  ASSERT_EQ(RN5AWDLMExportAsEvents(typist.ling(), 0, 0), kRn5Ok);
  ASSERT_EQ(byEvents.take(typist.sent()), kRn5Ok);
  EXPECT_EQ(Content(&byEvents), Content(&typist));
  EXPECT_TRUE(byEvents.sent().empty()) << "or two phones would never come to rest";
  EXPECT_EQ(byEvents.offersFor(u"the green "), typist.offersFor(u"the green "));
}

TEST(StoreCopies, FollowEachChange) {
  StoreTypist typist(Database());
  StoreTypist other(Database());
  Fill(&typist);
  ASSERT_EQ(other.take(typist.sent()), kRn5Ok);
  EXPECT_EQ(Content(&other), Content(&typist));
}

// An image has no way to write them, and would be refused with all its words.
TEST(StoreCopies, HaveNoEndlessWeights) {
  StoreTypist typist(Database());
  Fill(&typist);
  const uint16_t name[] = {'x'};
  const auto add = [&](float first, float second) {
    return RN5AWDLMAddCategoryInfoFull(typist.ling(), 301, first, 0, second, 0, 1, name, 1, name, 1);
  };
  constexpr float kEndless = std::numeric_limits<float>::infinity();
  constexpr float kNoNumber = std::numeric_limits<float>::quiet_NaN();
  for (const float weight : {kEndless, -kEndless, kNoNumber}) {
    EXPECT_EQ(add(weight, 1), kRn5OutOfRange);
    EXPECT_EQ(add(1, weight), kRn5OutOfRange);
  }
  EXPECT_EQ(add(std::numeric_limits<float>::max(), std::numeric_limits<float>::lowest()), kRn5Ok);
  EXPECT_EQ(typist.import(typist.image()), kRn5Ok);
  EXPECT_TRUE(typist.has(u"Marzipan"));
}

// Whoever hears of a change may look at the store, but not change it before the change is done.
TEST(StoreCopies, AreNotMadeFromInsideTheCallback) {
  StoreTypist typist(Database());
  Fill(&typist);
  struct Host {
    StoreTypist* typist;
    Data image;
    std::vector<uint32_t> statuses;
    static uint32_t Answer(void* self, const uint8_t* event, uint32_t size) {
      static_cast<Host*>(self)->change(event, size);
      return kRn5Ok;
    }
    void change(const uint8_t* event, uint32_t size) {
      RN5AWLingInfo* ling = typist->ling();
      const std::u16string text = u"we quorble";
      const uint16_t* units = Units(text);
      const uint32_t start = 3;
      const uint32_t length = 7;
      statuses = {
          RN5AWDLMHandleEvents(ling, event, size),
          RN5AWDLMReset(ling),
          RN5AWDLMInit(ling, nullptr, 0),
          typist->import(image),
          typist->add(u"marble"),
          typist->remove(u"quorble"),
          typist->read(u"marbles"),
          RN5AWNoteWordDone(ling, units, 10, 10),
          RN5AWNoteWordChanged(ling, units, 10, 3, 7, units, nullptr, 2),
          RN5AWSmartEditorNoteWordsUncorrected(ling, units, 10, &start, &length, 1),
          RN5AWDLMSwapLanguage(ling, 265, 268),
          RN5AWDLMAddCategoryInfo(ling, 301, 1, 0, 1, units, 2, units, 2),
          RN5AWDLMAddCategoryWord(ling, 300, 265, units, 2, 1, kPredictPlainly),
          RN5AWDLMSetCategoryState(ling, 300, 0),
          RN5AWDLMDeleteCategoryLanguage(ling, 300, 265),
          RN5AWDLMDeleteCategory(ling, 300),
          RN5AWDLMExplicitLearningAddAllRecentWords(ling),
      };
    }
  } host = {&typist, typist.image(), {}};
  RN5AWDLMRegisterForEvents(typist.ling(), Host::Answer, &host);
  typist.add(u"zorb");
  EXPECT_EQ(host.statuses, std::vector<uint32_t>(17, kRn5Failed));
  StoreTypist other(Database());
  Fill(&other);
  other.add(u"zorb");
  EXPECT_EQ(Content(&typist), Content(&other));
}

TEST(StoreCopies, OfDamagedImagesAreEmpty) {
  StoreTypist typist(Database());
  Fill(&typist);
  const Data image = typist.image();
  StoreTypist other(Database());
  for (size_t i = 0; i < image.size(); ++i) {
    Data damaged = image;
    damaged[i] ^= 1u << (i % 8);
    const uint32_t status = other.import(damaged);
    EXPECT_TRUE(status == kRn5DatabaseDamaged || status == kRn5OldLanguageModel) << "byte " << i;
    EXPECT_EQ(StoreOf(&other.cmn()).wordCount, 0u);
    damaged.assign(image.begin(), image.begin() + static_cast<std::ptrdiff_t>(i));
    EXPECT_EQ(other.import(damaged), i == 0 ? kRn5OutOfRange : kRn5DatabaseDamaged) << "length " << i;
  }
  Data padded = image;
  padded.resize(image.size() + 100);
  EXPECT_EQ(other.import(padded), kRn5Ok);
  padded.back() = 1;
  EXPECT_EQ(other.import(padded), kRn5DatabaseDamaged);
}

// An image that fits its check value may still be too large, or nonsense.
TEST(StoreCopies, OfForgedImagesAreSound) {
  StoreTypist typist(Database());
  const auto seal = [](ByteWriter& image) {
    const Data bytes = image.bytes();
    return image.be32(Hash(bytes.data(), bytes.size())).bytes();
  };
  ByteWriter tooMany;
  tooMany.u8(4).be32(0).be16(0).be16(14001);
  for (int i = 0; i < 14001; ++i) tooMany.be16(1).be16(0).be16(265).u8(1).u8(0).u8(0).be16('a');
  tooMany.be16(0).be16(0).be16(0);
  EXPECT_EQ(typist.import(seal(tooMany)), kRn5DatabaseDamaged);

  ByteWriter odd;  // a word with a hole, one of no known kind, a sound one; links to all of them and to none
  odd.u8(4).be32(0).be16(0).be16(3);
  odd.be16(1).be16(0).be16(265).u8(2).u8(0).u8(0).be16('a').be16(0);
  odd.be16(1).be16(0).be16(265).u8(2).u8(7).u8(0).be16('a').be16('b');
  odd.be16(9).be16(0).be16(265).u8(2).u8(0).u8(0).be16('o').be16('k');
  odd.be16(3).u8(2).be32(1).be16(4).be16(0).be16(5).be16(1).be16(5).be16(2).be16(5).be16(9).be16(5);
  odd.u8(2).be32(2).be16(1).be16(9).be16(1);
  odd.u8(9).be32(3).be16(1).be16(2).be16(1);
  odd.be16(0).be16(7);
  EXPECT_EQ(typist.import(seal(odd)), kRn5Ok);
  EXPECT_TRUE(typist.has(u"ok"));
  EXPECT_EQ(StoreOf(&typist.cmn()).wordCount, 1u);
  EXPECT_EQ(StoreOf(&typist.cmn()).contextCount, 1u);
  Use(&typist);
}

TEST(StoreCopies, SurviveAnyEvents) {
  StoreTypist typist(Database());
  Fill(&typist);
  const Data events = typist.sent();
  std::mt19937 random(17);
  StoreTypist other(Database());
  for (size_t i = 0; i < events.size(); i += 7) {
    Data damaged = events;
    damaged[i] = static_cast<uint8_t>(random());
    other.take(damaged);
  }
  Use(&other);
}

// What the next start would take for damage isn't stored.
TEST(StoreCopies, TakeOnlyWordsThatStay) {
  StoreTypist typist(Database());
  const auto take = [&](uint8_t type, uint16_t language, int kind, const std::u16string& word) {
    RN5SyncEventRecord event = {};
    event.type = type;
    event.language = language;
    event.count = 1;
    event.kind = static_cast<uint8_t>(kind);
    event.textLength = static_cast<uint8_t>(word.size());
    std::copy(word.begin(), word.end(), event.text);
    Data bytes(kMaxSyncEvent);
    uint32_t size = 0;
    RN5_SYNC_ConvertStructToEvent(&event, bytes.data(), kMaxSyncEvent, &size);
    bytes.resize(size);
    return typist.take(bytes);
  };
  for (const uint8_t type : {kSyncWordAdded, kSyncWordSet}) {
    EXPECT_EQ(take(type, 0, kConfirmedWord, u"nowhere"), kRn5Ok);
    EXPECT_EQ(take(type, kAnyLanguage, kConfirmedWord, u"anywhere"), kRn5Ok);
  }
  EXPECT_EQ(StoreOf(&typist.cmn()).wordCount, 0u);
  take(kSyncWordAdded, kAnyLanguage, kAddedWord, u"marzipan");
  take(kSyncWordAdded, 9, kConfirmedWord, u"zorbling");
  EXPECT_TRUE(typist.has(u"marzipan") && typist.has(u"zorbling"));
}

// Of stores that older versions left: a word "ok" that followed context 7 in both groups.
struct OldVersion {
  uint8_t version;
  uint32_t size, countAt, wordsAt, textAt, freeAt, idsAt, groupAt, groupSize;
};
constexpr OldVersion kOld[] = {
    {1, 1121032, 15, 1002030, 904030, 904028, 1107032, 19, 452004},
    {2, 1169852, 17, 1002032, 904032, 904030, 1149034, 21, 452004},
    {3, 1249856, 17, 1002032, 904032, 904030, 1149034, 21, 452004},
};

Data OldStore(const OldVersion& old) {
  Data buffer(old.size);
  const auto put = [&](size_t at, uint32_t value, int size) {
    for (int i = 0; i < size; ++i) buffer[at + static_cast<size_t>(i)] = static_cast<uint8_t>(value >> (8 * i));
  };
  put(0, old.version, 1);
  put(1, 5160, 2);
  put(3, old.size, 4);
  size_t at = 7;
  if (old.version > 1) put(at, 32, 2), at += 2;
  for (uint32_t room : {7000u, 49000u, 20000u, 12000u}) put(at, room, 2), at += 2;
  put(old.textAt + 4, 'o', 2);
  put(old.textAt + 6, 'k', 2);
  put(old.wordsAt, 1, 2);
  const size_t word = old.wordsAt + 2 + (old.version > 1 ? 8 : 4);
  put(word, 2, 2);      // the text
  put(word + 2, 9, 2);  // uses
  put(word + 4, 5, 2);  // the id
  const size_t language = word + (old.version > 1 ? 8 : 6);
  put(language, 265, 2);
  put(language + 2, 2, 1);
  put(old.idsAt + 2 * 5, 0, 2);
  for (uint32_t group : {0u, 1u}) {
    const size_t entries = old.groupAt + group * old.groupSize;
    put(entries, 1, 2);
    put(entries + 2, 7, 4);
    put(entries + 6, 5, 2);
  }
  return buffer;
}

TEST(StoreCopies, BringOldStoresAlong) {
  for (const OldVersion& old : kOld) {
    SCOPED_TRACE(old.version);
    Data buffer = OldStore(old);
    StoreTypist typist(Database());
    EXPECT_EQ(typist.bind(buffer), kRn5OldLanguageModel);
    typist.bind(Data(RN5AWDLMGetDataSize()));
    const auto carry = [&] {
      Data image(RN5AWDLMGetExportMaxDataSizeOldVersion(buffer.data(), old.size));
      uint32_t size = 0;
      EXPECT_EQ(
          RN5AWDLMExportOldVersion(buffer.data(), old.size, image.data(), static_cast<uint32_t>(image.size()), &size),
          kRn5Ok);
      EXPECT_EQ(typist.import(image), kRn5Ok);
    };
    carry();
    EXPECT_TRUE(typist.has(u"ok"));
    EXPECT_EQ(StoreOf(&typist.cmn()).contextCount, 2u);
    std::mt19937 random(17);
    for (int i = 0; i < 20000; ++i) buffer[17 + random() % (buffer.size() - 17)] = static_cast<uint8_t>(random());
    carry();
    Use(&typist);
  }
}

// The caller kept the buffer, and it came back changed.
TEST(StoreCopies, AreMendedWhenTheirBufferIsDamaged) {
  StoreTypist typist(Database());
  Fill(&typist);
  const Data sound = typist.buffer;
  const struct {
    const char* what;
    size_t at;
    size_t size;
  } kParts[] = {
      {"contexts", offsetof(StoreBuffer, contextCount), 300},
      {"blocks", offsetof(StoreBuffer, blockCount), 300},
      {"categories", offsetof(StoreBuffer, categoryCount), 700},
      {"seen texts", offsetof(StoreBuffer, seenCount), 40},
      {"text", offsetof(StoreBuffer, hasDeleted), 300},
      {"words", offsetof(StoreBuffer, wordCount), 500},
      {"ids", offsetof(StoreBuffer, records), 60},
  };
  std::mt19937 random(17);
  for (const auto& part : kParts) {
    for (int round = 0; round < 12; ++round) {
      SCOPED_TRACE(std::string(part.what) + " " + std::to_string(round));
      Data damaged = sound;
      for (int i = 0; i <= round; ++i) damaged[part.at + random() % part.size] = static_cast<uint8_t>(random());
      ASSERT_EQ(typist.bind(damaged), kRn5Ok);
      const bool wordsAreSound =
          part.at < offsetof(StoreBuffer, hasDeleted) || part.at > offsetof(StoreBuffer, records);
      if (wordsAreSound) {
        EXPECT_TRUE(typist.has(u"quorble") && typist.has(u"Marzipan"));
      }
      Use(&typist);
    }
  }
  Data noise = sound;
  for (size_t i = 23; i < noise.size(); ++i) noise[i] = static_cast<uint8_t>(random());
  typist.bind(noise);
  Use(&typist);
}

}  // namespace
