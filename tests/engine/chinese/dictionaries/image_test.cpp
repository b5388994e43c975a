// The buffer of a Chinese dictionary: whatever happens to it, it holds together, and phrases go only where they must.
#include <gtest/gtest.h>

#include <algorithm>
#include <cstring>
#include <random>

#include "engine/chinese/list/candidates.h"
#include "tests/support/cp_dictionary.h"

namespace {

// What is left for phrases in the smallest buffer. kZone further down counts on 8000 bytes, so the
// reserve, a twentieth, is 400 of them.
constexpr uint32_t kArea = kCpMinDictionary - kCpDictionaryHead;
constexpr uint32_t kReserve = kArea / 20;

using Ids = std::vector<uint16_t>;
// The type and frequency of a phrase as the model keeps them, with the arithmetic that decides
// which phrase goes first when room is needed. The numbers here restate the dictionary's rules, so
// a change of those rules has to be made here, too.
struct Known {
  uint32_t type;
  uint32_t frequency;
  // What eviction compares. Fresh phrases with the first frequencies from use(): a known one at 64
  // is worth 64, a learned one at 60 is worth 60 + 22 = 82, one the user added at 400 is worth 2 *
  // 422 + 1 = 845.
  uint32_t worth() const {
    const uint32_t uses = frequency + (isOwn() ? 22 : 0);
    return std::min(type == kCpEntryUserAdded ? 2 * uses + 1 : uses, 0x1FFFu);
  }
  bool isOwn() const { return type != kCpEntryKnown; }
  // Takes off one part in share, rounded up, so that even small frequencies shrink, but never
  // below 1. With a share of 32, 64 loses (64 + 31) / 32 = 2 and becomes 62; with 320 it loses
  // just 1.
  void fade(uint32_t share) { frequency = std::max(1u, frequency - (frequency + share - 1) / share); }
  bool operator==(const Known& other) const { return type == other.type && frequency == other.frequency; }
};
using Model = std::map<Ids, Known>;

// Two bytes for each id and three more for the record: 11 bytes for four characters.
size_t BytesOf(const Ids& ids) { return 2 * ids.size() + 3; }

// By walking; also sees that the phrases of every zone are sorted.
Model Read(const RN5CPUdbInfo& dictionary) {
  Model model;
  for (uint32_t zone = 0; zone < kCpDictionaryZones; ++zone) {
    RN5CPDictionaryZone phrases(dictionary, zone);
    // Empty at the start of each zone, so the strict comparison below also refuses an empty phrase
    // and the same ids twice in one zone.
    Ids last;
    for (RN5CPDictionaryEntry entry; phrases.next(&entry);) {
      const Ids ids(entry.ids, entry.ids + entry.count);
      EXPECT_LT(last, ids);
      model[ids] = {entry.type, entry.frequency};
      last = ids;
    }
  }
  return model;
}

size_t CountPhrases(const RN5CPUdbInfo& dictionary) {
  // Adds up the counts in the head without walking the records. use() needs this to notice an
  // eviction before the model knows of it.
  size_t count = 0;
  for (const Be16& phrases : HeadOf(dictionary).zoneCounts) count += phrases;
  return count;
}

// How the phrases share the area.
struct Shares {
  explicit Shares(const Model& model) {
    // 82 is the worth of a phrase just learned from a selection (60 + 22). The high sums therefore
    // hold the phrases that such a newcomer doesn't outrank.
    for (const auto& [ids, phrase] : model) {
      if (phrase.isOwn()) own += BytesOf(ids);
      if (phrase.worth() >= 82) (phrase.isOwn() ? highOwn : highKnown) += BytesOf(ids);
    }
  }
  // The user's own make way, too, when they take more than half.
  bool ownMakeWay() const { return own > kArea / 2; }
  // The bytes that may still be filled before a new learned phrase is the next to go. The
  // subtraction can't wrap, since highOwn is a part of own. With own = 5000, highOwn = 4000 and
  // highKnown = 2000 it is max(6000, 5000) - 4000 = 2000.
  size_t beforeNewPhrase() const { return std::max(kArea - highKnown, std::max<size_t>(own, kArea / 2)) - highOwn; }

  size_t own = 0;
  size_t highOwn = 0;  // makes way behind a new one
  size_t highKnown = 0;
};

// What is missing from the dictionary had to make room, and nothing that was used less is still there.
void ExpectEvicted(const Model& before, const Model& after, bool ownToo) {
  // Both maps are compared by the worth that phrases had before the eviction, so this has to run
  // before the model fades its survivors.
  size_t freed = 0;
  uint32_t highestLost = 0;
  uint32_t lowestKept = kCpMaxFrequency;
  for (const auto& [ids, phrase] : before) {
    if (after.count(ids) != 0) {
      // When the user's own phrases are spared, they may be worth less than what was lost and
      // still stay, so they don't count for the lowest kept.
      if (ownToo || !phrase.isOwn()) lowestKept = std::min(lowestKept, phrase.worth());
    } else {
      EXPECT_TRUE(ownToo || !phrase.isOwn());
      highestLost = std::max(highestLost, phrase.worth());
      freed += BytesOf(ids);
    }
  }
  // Equal worth on both sides is fine: which of several equals goes isn't laid down.
  EXPECT_LE(highestLost, lowestKept);
  EXPECT_GE(freed, kReserve);
  // Eviction stops soon after the reserve is reached, so it may overshoot by less than two of the
  // longest records.
  EXPECT_LT(freed, kReserve + 2 * kCpMaxEntry);
}

// Sends the same random uses and removals to a real dictionary and to model_, a plain map, and
// compares the two. The model works out frequencies, fading and the first values by itself. Only
// the choice of evicted phrases is read back from the buffer, and ExpectEvicted() judges that
// choice before the model follows it. The seed makes a run repeatable.
class Sequence {
 public:
  explicit Sequence(uint32_t seed, Cdb cdb) : engine_(cdb.bytes()), random_(seed) {
    EXPECT_EQ(RN5CPUdbActivate(engine_.ling(), nullptr, buffer_.data(), kCpMinDictionary), kRn5Ok);
  }

  // favourites limits the repeated phrases to the first so many of the model in key order. A small
  // number makes a few phrases very frequent; a large one spreads the uses.
  void run(uint32_t steps, uint32_t favourites) {
    RN5CPLingInfo* ling = engine_.ling();
    const uint32_t pids = ling->slots[0]->regularPids;
    // An ASSERT in use() leaves only that method, so the loop itself looks for failures and stops
    // at the first one.
    for (uint32_t step = 0; step < steps && !testing::Test::HasFailure(); ++step) {
      // Some phrases come again and again; most begin alike, so that their zone outgrows its share.
      Ids ids;
      // The model must not be empty here, or pick() would divide by zero.
      if (step % 3 == 0 && !model_.empty()) {
        ids = std::next(model_.begin(), pick(std::min<uint32_t>(favourites, static_cast<uint32_t>(model_.size()))))
                  ->first;
      } else {
        // One to five ids, and now and then up to 16.
        ids.resize(1 + pick(step % 50 == 0 ? 16 : 5));
        for (uint16_t& id : ids) id = static_cast<uint16_t>(pick(pids));
        // The common first id moves on every 2000 steps: from pids - 1 to (pids - 1 + 5) % pids =
        // 4, then 9, as long as there are that many. So the crowded zone changes, and the zones
        // have to shift around the area.
        if (step % 4 != 0) ids[0] = static_cast<uint16_t>((pids - 1 + step / 2000 * 5) % pids);
      }
      if (pick(10) == 0) {
        remove(ids);
      } else {
        const uint32_t learned = step % 2 == 0 ? kCpSentence : kCpFromSelection;
        // A frequency of 0 means an ordinary use, which counts up; any other value is a frequency
        // given from outside. pick(600) may return 0 as well, which is then an ordinary use.
        use(ids, pick(8) == 0 ? uint32_t{kCpFromUserAdded} : learned, pick(6) == 0 ? pick(600) : 0);
      }
      // A dictionary without phrases doesn't pass as sound, so the answer has to change exactly
      // when the model becomes empty.
      ASSERT_EQ(RN5_CP_IsSoundDictionary(ling->udb), !model_.empty()) << "after step " << step;
      // The full comparison comes only every 32nd step and at the end. A wrong phrase can thus
      // show up to 31 steps after the change that caused it.
      if (step % 32 == 0) {
        ASSERT_EQ(Read(ling->udb), model_) << "after step " << step;
      }
    }
    EXPECT_EQ(Read(ling->udb), model_);
  }

  uint32_t evictions = 0;
  uint32_t decays = 0;
  uint32_t turns = 0;  // changes while the zones went on across the end of the area

 private:
  uint32_t pick(uint32_t count) { return static_cast<uint32_t>(random_() % count); }

  // Uses a phrase in the dictionary first and then repeats the effect on the model. The order
  // below matters: fading for a newcomer, eviction, the new entry, and last the general decay,
  // which also touches the new entry.
  void use(const Ids& ids, uint32_t source, uint32_t frequency) {
    RN5CPLingInfo* ling = engine_.ling();
    // Kept from before the call, because a decay shows only in the counter having dropped.
    const uint32_t uses = HeadOf(ling->udb).useCounter;
    ASSERT_TRUE(RN5_CP_UdbUsePhrase(ling, &ling->udb, ids.data(), static_cast<uint32_t>(ids.size()), kCpPinyinIds,
                                    source, frequency, false));
    uint16_t chars[kCpMaxDictPhrase];
    RN5_CP_IdsToChars(ling, 0, ids.data(), static_cast<uint32_t>(ids.size()), false, chars);
    // Known is what OnePhrase() contains: every single character and 你好. The comparison is by
    // characters, not by ids.
    const bool known = ids.size() == 1 || std::u16string(chars, chars + ids.size()) == u"你好";
    const uint32_t type = known ? kCpEntryKnown : source == kCpFromUserAdded ? kCpEntryUserAdded : kCpEntryLearned;
    const auto found = model_.find(ids);
    if (found == model_.end()) {
      // Before makeWay(), because the eviction already went by the faded frequencies.
      if (type == kCpEntryLearned && frequency == 0) fadeForNewPhrase();
      // The model lacks the new phrase as yet, so without an eviction the dictionary counts one
      // more than it. An equal or smaller count means that something was lost.
      if (CountPhrases(ling->udb) <= model_.size()) makeWay();
      constexpr uint32_t kFirst[] = {64, 60, 400};
      // kFirst is indexed by entry type. A phrase learned from a sentence starts at 30, half of
      // what a selection gives.
      const uint32_t first = type == kCpEntryLearned && source == kCpSentence ? 30 : kFirst[type];
      model_[ids] = {type, frequency == 0 ? first : frequency};
    } else {
      Known& phrase = found->second;
      // An ordinary use adds 22, so 60 becomes 82. A given frequency can only raise: 336 on 60
      // makes 336, but 40 on 60 leaves 60.
      phrase.frequency =
          std::min(frequency == 0 ? phrase.frequency + 22 : std::max(frequency, phrase.frequency), 0x1FFFu);
      // A learned phrase that the user adds is promoted; nothing turns it back.
      if (type == kCpEntryUserAdded && phrase.type == kCpEntryLearned) phrase.type = type;
    }
    const Be16* starts = HeadOf(ling->udb).zoneStarts;
    // If the last zone starts before zone 25, the zones have run over the end of the area and
    // continue at its beginning.
    turns += starts[kCpDictionaryZones - 1] < starts[25];
    if (HeadOf(ling->udb).useCounter < uses) {
      // A decay is due once the uses reach 500, this one included. Every phrase then loses a 32nd.
      EXPECT_GE(uses + 1, 500u);
      for (auto& [key, phrase] : model_) phrase.fade(32);
      ++decays;
    }
  }

  // Out of the others a new phrase stands high enough to stay for a while.
  void fadeForNewPhrase() {
    // This ends: with all at frequency 1 a learned phrase is worth 23 and an added one 47, both
    // below 82. highOwn is then 0, and at least half the area is left, more than the fifth asked
    // for.
    while (Shares(model_).beforeNewPhrase() < kArea / 5) {
      for (auto& [key, phrase] : model_) {
        if (phrase.isOwn()) phrase.fade(32);
      }
    }
  }

  void makeWay() {
    // Already holds the new phrase, which the model doesn't. That does no harm, as only phrases of
    // the model are looked up in it.
    const Model after = Read(engine_.ling()->udb);
    // Worked out from the shares before the loss, as the dictionary had to decide it then.
    const bool ownToo = Shares(model_).ownMakeWay();
    ExpectEvicted(model_, after, ownToo);
    for (auto it = model_.begin(); it != model_.end();) {
      it = after.count(it->first) != 0 ? std::next(it) : model_.erase(it);
    }
    // Survivors fade slightly, but the user's own only if they had to make way themselves. The new
    // phrase isn't in the model yet and so keeps its full frequency.
    for (auto& [key, phrase] : model_) {
      if (ownToo || !phrase.isOwn()) phrase.fade(320);
    }
    ++evictions;
  }

  void remove(const Ids& ids) {
    RN5CPLingInfo* ling = engine_.ling();
    const auto textOf = [&](const Ids& phrase) {
      uint16_t chars[kCpMaxDictPhrase];
      RN5_CP_IdsToChars(ling, 0, phrase.data(), static_cast<uint32_t>(phrase.size()), false, chars);
      return std::u16string(chars, chars + phrase.size());
    };
    const std::u16string text = textOf(ids);
    // Whatever it sounds like.
    size_t deleted = 0;
    // 行 has two readings and so two ids. Deleting goes by the text, so one call may take several
    // entries out of the model.
    for (auto it = model_.begin(); it != model_.end();) {
      const bool same = it->first.size() == ids.size() && textOf(it->first) == text;
      deleted += same;
      it = same ? model_.erase(it) : std::next(it);
    }
    const RN5CPPhrase phrase = Phrase(text);
    EXPECT_EQ(RN5CPUdbDeletePhrase(ling, &phrase), deleted != 0 ? kRn5Ok : kRn5NothingDeleted);
  }

  CpEngine engine_;
  DictionaryBuffer buffer_ = DictionaryBuffer(kCpMinDictionary);
  Model model_;
  std::mt19937 random_;
};

// A database of twelve characters and a single phrase, so that nearly all that is used is the
// user's own. The readings and the characters belong together by index.
Cdb OnePhrase() {
  Cdb cdb;
  const char* readings[] = {"ni3", "hao3", "a1", "zhong1", "zi3", "de5", "ma1", "shi4", "wo3", "yi1", "ba1"};
  const std::u16string chars = u"你好阿中子的妈是我一八";
  for (size_t i = 0; i < chars.size(); ++i) cdb.character(chars[i], readings[i], 200);
  return cdb.character(u'行', "xing2", 190).character(u'行', "hang2", 150).phrase(u"你好", 200);
}

TEST(CpDictionaryImage, HoldsWhatAPlainModelHolds) {
  // The checks on the counters make sure that the runs did reach decay, eviction and the turn
  // around the end; without them a change of the numbers could leave these paths untried.
  Sequence few(1, OnePhrase());
  few.run(6000, 1000);
  EXPECT_NE(few.decays, 0u);
  Sequence many(2, OnePhrase());
  many.run(14000, 12);
  EXPECT_GT(many.evictions, 20u);
  EXPECT_NE(many.turns, 0u);
}

// Whoever gives a callback sees every write: he may keep the buffer elsewhere, too.
struct Mirror {
  uint8_t* buffer;
  DictionaryBuffer copy;
  const void* callerData;
};
Mirror mirror;

void WriteToBoth(void* callerData, uint8_t* to, const uint8_t* from, uint32_t length) {
  // The copy goes first: from may lie in the buffer itself and overlap the target, and then the
  // second move changes what it points to.
  std::memmove(mirror.copy.data() + (to - mirror.buffer), from, length);
  std::memmove(to, from, length);
  mirror.callerData = callerData;
}

TEST(CpDictionaryImage, WritesThroughTheCallback) {
  CpEngine engine(OnePhrase().bytes());
  DictionaryBuffer buffer(kCpMinDictionary);
  // Set before activation, which may already write. Both buffers start out equal, so any write
  // that bypasses the callback leaves them different at the end.
  mirror = {buffer.data(), buffer, nullptr};
  RN5CPLingInfo* ling = engine.ling();
  ASSERT_EQ(RN5CPUdbActivate(ling, WriteToBoth, buffer.data(), kCpMinDictionary), kRn5Ok);
  const std::u16string chars = u"你好阿中子的妈是我一八";
  std::u16string text;
  // The remainders by 11, 7, 5 and 3 repeat together only after 1155 steps, so these are 1100
  // different phrases. At 11 bytes each they need 12100 bytes, more than the area, and the
  // callback sees evictions, too.
  for (size_t i = 0; i < 1100; ++i) {
    text = {chars[i % 11], chars[i % 7], chars[i % 5], chars[i % 3]};
    Use(engine, text);
  }
  const RN5CPPhrase last = Phrase(text);
  EXPECT_EQ(RN5CPUdbDeletePhrase(ling, &last), kRn5Ok);
  EXPECT_EQ(mirror.copy, buffer);
  EXPECT_EQ(mirror.callerData, ling->writeData);
}

// Everything that reads or changes a dictionary.
void UseAll(CpEngine& engine) {
  RN5CPLingInfo* ling = engine.ling();
  Use(engine, u"好一阿中");
  engine.type(u"hao");
  RN5CPBuildSelectionList(ling, nullptr);
  RN5ClearAllSymbs(&engine.info());
  std::vector<uint8_t> text(20000);
  uint32_t count = 0;
  RN5CPUdbExport(ling, text.data(), static_cast<uint32_t>(text.size()), 0, &count);
  const RN5CPPhrase phrase = Phrase(u"好一");
  RN5CPUdbDeletePhrase(ling, &phrase);
}

class DamagedDictionary : public testing::Test {
 protected:
  // 61 different phrases, about 670 bytes, so most of the area stays free. whole_ is what an
  // undamaged dictionary has to give back.
  DamagedDictionary() {
    RN5CPUdbActivate(engine_.ling(), nullptr, buffer_.data(), kCpMinDictionary);
    const std::u16string chars = u"你好阿中子的妈是我一八";
    for (size_t i = 0; i < 60; ++i) Use(engine_, {chars[i % 11], chars[i % 7], chars[i % 5], chars[i % 3]});
    Use(engine_, u"好一");
    whole_ = Entries(engine_.ling(), engine_.ling()->udb);
  }

  CpEngine engine_{OnePhrase().bytes()};
  DictionaryBuffer buffer_ = DictionaryBuffer(kCpMinDictionary);
  std::map<std::u16string, std::string> whole_;
};

TEST_F(DamagedDictionary, IsWholeOrEmpty) {
  RN5CPLingInfo* ling = engine_.ling();
  uint32_t kept = 0;
  for (size_t at = 0; at < buffer_.size(); ++at) {
    // The lowest bit, the highest bit and the whole byte.
    for (uint8_t flip : {0x01, 0x80, 0xFF}) {
      // A fresh copy each time, since UseAll() changes the dictionary it works on.
      DictionaryBuffer damaged = buffer_;
      damaged[at] ^= flip;
      const RN5Status status = RN5CPUdbActivate(ling, nullptr, damaged.data(), kCpMinDictionary);
      if (status != kRn5Ok) {
        // The mark of another database: whoever has that one can still use it.
        EXPECT_TRUE(at == 14 || at == 15) << at;
        continue;
      }
      const auto entries = Entries(ling, ling->udb);
      // Nothing in between: damage that is noticed costs all phrases, and damage that isn't must
      // not have changed any.
      ASSERT_TRUE(entries == whole_ || entries.empty()) << "byte " << at;
      kept += !entries.empty();
      // Every byte of the head, but only each 16th of the area, as these calls are made for three
      // flips each.
      if (at < kCpDictionaryHead || at % 16 == 0) UseAll(engine_);
      ASSERT_TRUE(RN5_CP_IsSoundDictionary(ling->udb) || CountPhrases(ling->udb) == 0) << "byte " << at;
    }
  }
  EXPECT_GT(kept, 3u * 7000) << "free bytes may hold anything";
}

TEST_F(DamagedDictionary, FitsItsSizeOnly) {
  RN5CPLingInfo* ling = engine_.ling();
  for (uint32_t size : {0u, 1u, 191u, 192u, 8191u, 8192u, 8193u, 8300u, 65535u, 65536u}) {
    // A block of its own: the address checker sees whoever reads beyond it.
    DictionaryBuffer other(size);
    // Larger blocks begin with the same bytes, yet they have to come out empty: an image counts
    // only at the size it was made for.
    std::copy_n(buffer_.begin(), std::min<size_t>(size, buffer_.size()), other.begin());
    const bool fits = size >= kCpMinDictionary && size <= kCpMaxDictionary;
    EXPECT_EQ(RN5CPUdbActivate(ling, nullptr, size != 0 ? other.data() : nullptr, size), size == 0 ? kRn5NotAttached
                                                                                         : fits    ? kRn5Ok
                                                                                                   : kRn5SizeWrong);
    if (!fits) continue;
    EXPECT_EQ(Entries(ling, ling->udb).empty(), size != 8192) << size;
    UseAll(engine_);
  }
}

// Damage that leaves the checksum right: the zones no longer say where the phrases are.
TEST_F(DamagedDictionary, NeedsItsZonesRight) {
  // Changes a word stored high byte first. Each case adds to one word and takes the same from
  // another, so their sum stays as it was.
  const auto add = [&](size_t word, int change, DictionaryBuffer* buffer) {
    const uint32_t value = ((*buffer)[word] << 8 | (*buffer)[word + 1]) + static_cast<uint32_t>(change);
    (*buffer)[word] = static_cast<uint8_t>(value >> 8);
    (*buffer)[word + 1] = static_cast<uint8_t>(value);
  };
  // Byte offsets in the head. From 16 to 104 there is room for 44 starts of two bytes, the last of
  // them number 43; the counts follow directly.
  constexpr size_t kStarts = 16;
  constexpr size_t kCounts = 104;
  constexpr int kZone = 8000 / 33;
  const struct {
    const char* what;
    size_t first;
    int change;
    size_t second;
  } cases[] = {
      {"phrases counted in the wrong zone", kCounts + 2 * ('N' - 'A'), 1, kCounts + 2 * ('H' - 'A')},
      {"a start inside a record", kStarts + 2 * ('C' - 'A'), 1, kStarts + 2 * ('E' - 'A')},
      {"zones out of order", kStarts + 2 * ('P' - 'A'), kZone, kStarts + 2 * ('Q' - 'A')},
      {"a start beyond the area", kStarts + 2 * 43, 9000, kStarts + 2 * 42},
  };
  for (const auto& test : cases) {
    DictionaryBuffer damaged = buffer_;
    add(test.first, test.change, &damaged);
    add(test.second, -test.change, &damaged);
    // Wrong zones aren't an error for the caller: the dictionary is attached, but empty.
    EXPECT_EQ(RN5CPUdbActivate(engine_.ling(), nullptr, damaged.data(), kCpMinDictionary), kRn5Ok);
    EXPECT_TRUE(Entries(engine_.ling(), engine_.ling()->udb).empty()) << test.what;
    UseAll(engine_);
  }
}

// More often than anything can be used, by a dictionary whose checksum is right.
TEST_F(DamagedDictionary, ForgetsPhrasesOfAnyFrequency) {
  RN5CPLingInfo* ling = engine_.ling();
  const std::u16string chars = u"你好阿中子的妈是我一八";
  for (uint8_t type = 0; type < 4; ++type) {
    DictionaryBuffer damaged = buffer_;
    ASSERT_EQ(RN5CPUdbActivate(ling, nullptr, damaged.data(), kCpMinDictionary), kRn5Ok);
    // 11 and 9 give 99 pairs, and the third character changes after each 99, so all 640 differ.
    // With 11 bytes each they take up most of the area.
    for (size_t i = 0; i < 640; ++i) Use(engine_, {chars[i % 11], chars[i % 9], chars[i / 99], chars[2]});
    RN5CPDictionaryEdit edit = RN5_CP_BeginEdit(ling, ling->udb);
    for (uint32_t zone = 0; zone < kCpDictionaryZones; ++zone) {
      RN5CPDictionaryZone phrases(ling->udb, zone);
      for (RN5CPDictionaryEntry entry; phrases.next(&entry);) {
        // Gives every record the same type and the highest 16-bit frequency, so no phrase is an
        // obvious one to drop.
        RN5_CP_SetEntry(&edit, phrases.offset(), entry, type, UINT16_MAX);
      }
    }
    RN5_CP_FinishEdit(&edit);
    // Another 200 phrases, all new because they end in chars[3]. They need 2200 bytes, so each
    // type has to give way even at that frequency.
    for (size_t i = 0; i < 200; ++i) {
      ASSERT_TRUE(Use(engine_, {chars[i % 11], chars[i % 10], chars[i / 110], chars[3]})) << i << " type " << +type;
    }
    EXPECT_TRUE(RN5_CP_IsSoundDictionary(ling->udb));
  }
}

TEST(DamagedSyllables, BelongToNoZone) {
  const std::vector<uint8_t> image = SmallCdb(224).bopomofo().bytes();
  uint32_t homeless = 0;
  for (size_t at = 0; at < image.size(); ++at) {
    std::vector<uint8_t> damaged = image;
    damaged[at] ^= 0x3F;
    CpEngine engine(damaged, 224);
    // Damage that the engine notices when it starts is of no interest here.
    if (engine.status != kRn5Ok) continue;
    for (uint16_t id = 0; id < 24; ++id) {
      const uint32_t zone = RN5_CP_DictionaryZoneOf(engine.ling(), id, false);
      // kCpDictionaryZones, one past the last zone, stands for none. Anything between the phonetic
      // zones and that value would file a syllable where it can't belong.
      ASSERT_TRUE(zone < kCpPhoneticZones || zone == kCpDictionaryZones) << at << ": " << zone;
      homeless += zone == kCpDictionaryZones;
    }
  }
  // At least one damage must have led to a syllable without a zone, or the loop has shown nothing.
  EXPECT_GT(homeless, 0u);
}

}  // namespace
