// The n-gram model of a Chinese database.
//
// Phrases of two and more characters lie in a tree under their first character: an entry for each second character,
// with the longer phrases behind it. Their numbers are counted on the way, values are found by walking there again.
#include "engine/chinese/database/nlm.h"

#include <algorithm>

#include "base/halving.h"
#include "engine/chinese/database/ldb.h"

namespace {

constexpr uint64_t kNoBackOff = 3;  // what it costs to leave a level that says nothing about leaving
constexpr uint32_t kLongest = kCpMaxDbPhrase;

uint32_t Packed(Bytes image, uint64_t at, uint64_t index, uint32_t bits) {
  const uint64_t offset = at + index * (bits / 8);
  return offset < image.size() ? image.be32(static_cast<size_t>(offset)) >> (32 - bits) : 0;
}

// ---- The tree of phrases ----

// One entry of the tree: the phrases that begin with the same two characters.
struct TreeEntry {
  uint16_t second;
  bool hasPair;
  uint64_t pairValues;  // offset
  uint32_t counts[kLongest + 1];
  uint64_t records[kLongest + 1];  // offsets
  uint32_t phraseCount;
};

struct TreeWalk {
  Bytes image;
  uint32_t valueBytes;
  uint64_t at;
  uint64_t end;

  bool next(TreeEntry* entry) {
    if (at + 3 > end) return false;
    entry->second = image.be16(at);
    const uint8_t flags = image.u8(at + 2);
    at += 3;
    entry->hasPair = (flags & 0x80) != 0;
    entry->pairValues = at;
    if (entry->hasPair) at += valueBytes;
    entry->phraseCount = entry->hasPair ? 1 : 0;
    for (uint32_t n = 3; n <= kLongest; ++n) {
      entry->counts[n] = (flags >> (n - 3) & 1) != 0 ? image.u8(at++) : 0;
      entry->phraseCount += entry->counts[n];
    }
    for (uint32_t n = 3; n <= kLongest; ++n) {
      entry->records[n] = at;
      at += uint64_t{entry->counts[n]} * (2 * (n - 2) + valueBytes);
    }
    return at <= end;
  }
};

uint32_t ValueBytes(const RN5CPNlmHead& nlm) { return (nlm.widths[1] + nlm.widths[2]) / 8u; }

TreeWalk PhrasesWith(const RN5CPLingInfo* ling, uint16_t first) {
  const RN5CPNlmHead& nlm = ling->nlm;
  const Bytes image = LdbImage(ling, 0);
  if (nlm.phrases.at == 0) return {image, 1, 0, 0};
  const uint32_t count = nlm.phrases.firstChars.count;
  const uint32_t i =
      FindSorted(0, count, first, [&](uint32_t k) { return image.be16(nlm.phrases.firstChars.at + 2 * k); });
  if (i == count) return {image, 1, 0, 0};
  const uint64_t base = nlm.phrases.at;
  const uint64_t end = base + image.be32(nlm.phrases.offsets + 4 * (i + 1));
  return {image, ValueBytes(nlm), base + image.be32(nlm.phrases.offsets + 4 * i),
          std::min<uint64_t>(end, image.size())};
}

void ReadValues(const RN5CPLingInfo* ling, uint64_t at, RN5CPNlmEntry* entry) {
  const RN5CPNlmHead& nlm = ling->nlm;
  entry->wordClass = Packed(LdbImage(ling, 0), at, 0, nlm.widths[1]);
  entry->classCost = Packed(LdbImage(ling, 0), at + nlm.widths[1] / 8u, 0, nlm.widths[2]);
}

// The place of a character in the class level's list, or its count.
uint32_t FindCharacter(const RN5CPLingInfo* ling, uint16_t character) {
  const RN5CPNlmArray& chars = ling->nlm.classes.chars;
  const Bytes image = LdbImage(ling, 0);
  return FindSorted(0, chars.count, character, [&](uint32_t k) { return image.be16(chars.at + 2 * k); });
}

// ---- The lists of successors ----

// Ids, the ranges of their successors, and what it costs when the next phrase isn't among these.
struct Level {
  const RN5CPLingInfo* ling;
  const RN5CPNlmArray& ids;
  uint32_t valueBits;

  Bytes image() const { return LdbImage(ling, 0); }
  uint64_t behindIds() const { return ids.at + uint64_t{4} * ids.count; }
  // The place of an id among [first, end), or `end`.
  uint32_t find(uint32_t first, uint32_t end, uint32_t id) const {
    const Bytes bytes = image();
    const uint32_t last = std::min(end, ids.count);
    if (first >= last) return end;
    const uint32_t place = FindSorted(first, last, id, [&](uint32_t k) { return bytes.be32(ids.at + size_t{4} * k); });
    return place == last ? end : place;
  }
  uint32_t rangeStart(uint32_t i) const { return Packed(image(), behindIds(), i, ling->nlm.widths[0]); }
  uint32_t backOff(uint32_t i) const {
    const uint64_t behindRanges = behindIds() + (uint64_t{ids.count} + 1) * (ling->nlm.widths[0] / 8u);
    return Packed(image(), behindRanges, i, valueBits);
  }
  // Of the last list: it has no ranges.
  uint32_t cost(uint32_t i) const { return Packed(image(), behindIds(), i, valueBits); }
};

// Looks for `id` behind entry `i` of a level. True with its cost; else `backOff` has what leaving costs.
bool FindSuccessor(const Level& level, uint32_t i, const Level& successors, uint32_t id, uint64_t* cost,
                   uint64_t* backOff) {
  const uint32_t end = level.rangeStart(i + 1);
  const uint32_t place = successors.find(level.rangeStart(i), end, id);
  if (place != end) {
    *cost = successors.cost(place);
    return true;
  }
  *backOff = level.backOff(i);
  return false;
}

}  // namespace

uint64_t NlmMaxCost(const RN5CPLingInfo* ling) { return (uint64_t{1} << ling->nlm.widths[2]) - 1; }

uint32_t RN5_CP_NLM_FindEntry(const RN5CPLingInfo* ling, const uint16_t* chars, uint32_t count) {
  if (count == 0 || count > kLongest) return kNlmUnknown;
  const uint32_t top = uint32_t{chars[0]} << 16;
  if (count == 1) return FindCharacter(ling, chars[0]) < ling->nlm.classes.chars.count ? top : kNlmUnknown;
  uint32_t number = 0;
  TreeWalk walk = PhrasesWith(ling, chars[0]);
  for (TreeEntry entry; walk.next(&entry); number += entry.phraseCount) {
    if (entry.second != chars[1]) continue;
    if (entry.hasPair) ++number;
    if (count == 2) return entry.hasPair && number <= 0xFFFF ? top | number : kNlmUnknown;
    for (uint32_t n = 3; n < count; ++n) number += entry.counts[n];
    const uint32_t size = 2 * (count - 2) + walk.valueBytes;
    for (uint32_t i = 0; i < entry.counts[count]; ++i) {
      uint32_t same = 2;
      while (same < count &&
             walk.image.be16(entry.records[count] + uint64_t{i} * size + 2 * (same - 2)) == chars[same]) {
        ++same;
      }
      if (same == count) return number + i + 1 <= 0xFFFF ? top | (number + i + 1) : kNlmUnknown;
    }
    return kNlmUnknown;
  }
  return kNlmUnknown;
}

bool _RN5_CP_NLM_GetEntry(const RN5CPLingInfo* ling, uint32_t id, RN5CPNlmEntry* entry) {
  const uint16_t first = static_cast<uint16_t>(id >> 16);
  uint32_t number = id & 0xFFFF;
  *entry = {};
  entry->chars[0] = first;
  if (number == 0) {
    const auto& classes = ling->nlm.classes;
    const uint32_t i = FindCharacter(ling, first);
    if (i == classes.chars.count) return false;
    entry->count = 1;
    entry->wordClass = Packed(LdbImage(ling, 0), classes.classes, i, ling->nlm.widths[1]);
    entry->classCost = Packed(LdbImage(ling, 0), classes.costs, i, ling->nlm.widths[2]);
    return true;
  }
  TreeWalk walk = PhrasesWith(ling, first);
  for (TreeEntry found; walk.next(&found); number -= found.phraseCount) {
    if (number > found.phraseCount) continue;
    entry->chars[1] = found.second;
    if (found.hasPair && --number == 0) {
      entry->count = 2;
      ReadValues(ling, found.pairValues, entry);
      return true;
    }
    uint32_t length = 3;
    while (number > found.counts[length]) number -= found.counts[length++];
    const uint64_t record = found.records[length] + uint64_t{number - 1} * (2 * (length - 2) + walk.valueBytes);
    for (uint32_t i = 2; i < length; ++i) entry->chars[i] = walk.image.be16(record + 2 * (i - 2));
    entry->count = length;
    ReadValues(ling, record + 2 * (length - 2), entry);
    return true;
  }
  return false;
}

// ---- What may follow ----

namespace {

// The successors behind entry `i` of a level, as far as they lie in the image.
RN5CPNlmSuccessors SuccessorsOf(const Level& level, uint32_t i, const RN5CPNlmArray& list) {
  const size_t room = level.image().from(list.at).size() / sizeof(Be32);
  const uint32_t end = static_cast<uint32_t>(std::min<size_t>(std::min(level.rangeStart(i + 1), list.count), room));
  return {level.ling, &list, std::min(level.rangeStart(i), end), end};
}

Level LastLevel(const RN5CPNlmSuccessors& successors) {
  return {successors.ling, *successors.list, successors.ling->nlm.widths[2]};
}

}  // namespace

uint32_t RN5CPNlmSuccessors::id(uint32_t i) const { return LdbImage(ling, 0).be32(list->at + size_t{4} * (first + i)); }
uint32_t RN5CPNlmSuccessors::cost(uint32_t i) const { return LastLevel(*this).cost(first + i); }
uint32_t RN5CPNlmSuccessors::find(uint32_t wanted) const { return LastLevel(*this).find(first, end, wanted) - first; }

RN5CPNlmSuccessors _RN5_CP_NLM_BigramSuccessors(const RN5CPLingInfo* ling, uint32_t id) {
  const RN5CPNlmHead& nlm = ling->nlm;
  const Level firsts = {ling, nlm.bigrams[0], nlm.widths[2]};
  const uint32_t i = nlm.bigrams[0].at != 0 ? firsts.find(0, firsts.ids.count, id) : firsts.ids.count;
  return i != firsts.ids.count ? SuccessorsOf(firsts, i, nlm.bigrams[1])
                               : RN5CPNlmSuccessors{ling, &nlm.bigrams[1], 0, 0};
}

RN5CPNlmSuccessors _RN5_CP_NLM_TrigramSuccessors(const RN5CPLingInfo* ling, uint32_t firstId, uint32_t secondId) {
  const RN5CPNlmHead& nlm = ling->nlm;
  const RN5CPNlmSuccessors none = {ling, &nlm.trigrams[2], 0, 0};
  if (nlm.trigrams[0].at == 0) return none;
  const Level firsts = {ling, nlm.trigrams[0], nlm.widths[2]};
  const Level seconds = {ling, nlm.trigrams[1], nlm.widths[2]};
  const uint32_t i = firsts.find(0, firsts.ids.count, firstId);
  if (i == firsts.ids.count) return none;
  const uint32_t end = firsts.rangeStart(i + 1);
  const uint32_t j = seconds.find(firsts.rangeStart(i), end, secondId);
  return j != end ? SuccessorsOf(seconds, j, nlm.trigrams[2]) : none;
}

// ---- Costs ----

RN5CPNlmCost _RN5_CP_NLM_Cost(const RN5CPLingInfo* ling, const uint32_t* history, uint32_t count) {
  const RN5CPNlmHead& nlm = ling->nlm;
  const uint32_t bits = nlm.widths[2];
  const uint64_t unknown = 2 * NlmMaxCost(ling);
  const uint32_t last = history[count - 1];
  uint64_t backOff = 0;
  uint64_t cost = 0;
  const auto leave = [&](const uint64_t* value) { backOff += value != nullptr ? *value : kNoBackOff; };

  if (nlm.trigrams[0].at != 0) {
    const Level firsts = {ling, nlm.trigrams[0], bits};
    const Level seconds = {ling, nlm.trigrams[1], bits};
    const uint32_t i = count > 2 ? firsts.find(0, firsts.ids.count, history[count - 3]) : firsts.ids.count;
    const uint32_t end = i != firsts.ids.count ? firsts.rangeStart(i + 1) : 0;
    const uint32_t j = i != firsts.ids.count ? seconds.find(firsts.rangeStart(i), end, history[count - 2]) : end;
    uint64_t value = 0;
    if (j != end && FindSuccessor(seconds, j, {ling, nlm.trigrams[2], bits}, last, &cost, &value)) {
      return {cost, 3, 0};
    }
    leave(j != end ? &value : nullptr);
  }
  if (nlm.bigrams[0].at != 0 && count > 1) {
    const Level firsts = {ling, nlm.bigrams[0], bits};
    const uint32_t i = firsts.find(0, firsts.ids.count, history[count - 2]);
    uint64_t value = 0;
    if (i != firsts.ids.count && FindSuccessor(firsts, i, {ling, nlm.bigrams[1], bits}, last, &cost, &value)) {
      return {cost + backOff, 2, backOff};
    }
    leave(i != firsts.ids.count ? &value : nullptr);
  }
  if (nlm.classes.at == 0 || count < 2) return {unknown, 0, backOff};

  RN5CPNlmEntry words[2] = {};
  for (uint32_t w = 0; w < 2; ++w) {
    const uint32_t id = history[count - 2 + w];
    const bool boundary = id == kNlmSentenceStart || id == kNlmSentenceEnd;
    if (id == kNlmUnknown || !_RN5_CP_NLM_GetEntry(ling, id, &words[w]) || (words[w].wordClass == 0 && !boundary)) {
      return {unknown, 0, backOff};
    }
  }
  const uint64_t index = uint64_t{words[0].wordClass} << nlm.widths[1] | words[1].wordClass;
  const Bytes image = LdbImage(ling, 0);
  const uint64_t at = nlm.classes.pairs + std::min<uint64_t>(index, image.size()) * (bits / 8);
  if (at >= image.size() || !image.has(static_cast<size_t>(at), bits / 8)) return {unknown, 0, backOff};
  return {Packed(image, at, 0, bits) + words[1].classCost + backOff, 1, backOff};
}
