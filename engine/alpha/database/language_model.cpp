#include "engine/alpha/database/language_model.h"

#include <algorithm>
#include <cmath>

#include "engine/alpha/database/image.h"
#include "engine/alpha/database/layout.h"
#include "engine/alpha/database/lookup.h"
#include "engine/alpha/database/walk.h"

namespace {

constexpr float kOne = 4294967296.0f;  // probability 1
constexpr float kE = 2.7182817f;
constexpr uint32_t kPage = 65536;
constexpr uint32_t kMostContext = 2;  // words before a word that its probability depends on

// The arrays of a sub-table, one behind the other.
struct Arrays {
  size_t keys;
  size_t backoffs;
  size_t starts;   // of the successors, low 16 bits
  size_t highest;  // bit 17 of their words
  size_t high;     // bit 16
  size_t words;    // low 16 bits
  size_t values;
};

size_t BytesFor(uint32_t count, uint32_t bits) { return (size_t{count} * bits + 7) / 8; }

Arrays Locate(const RN5AWLdbLanguageModel& model, const LdbNgramTable& table) {
  const uint32_t contexts = table.contextCount;
  const uint32_t successors = table.successorCount;
  Arrays a;
  a.keys = table.start;
  a.backoffs = a.keys + size_t{contexts} * model.keySize;
  a.starts = a.backoffs + BytesFor(contexts, model.backoffBits);
  a.highest = a.starts + (table.oneSuccessorEach ? 0 : 2 * size_t{contexts});
  a.high = a.highest + (model.highBits >= 2 ? BytesFor(successors, 1) : 0);
  a.words = a.high + (model.highBits >= 1 ? BytesFor(successors, 1) : 0);
  a.values = a.words + 2 * size_t{successors};
  return a;
}

uint32_t Quantised(Bytes image, size_t at, uint32_t index, uint32_t bits) {
  switch (bits) {
    case 4:
      return image.u8(at + index / 2) >> (index % 2 ? 0 : 4) & 15;
    case 8:
      return image.u8(at + index);
    case 16:
      return image.be16(at + 2 * size_t{index});
    case 24:
      return image.be24(at + 3 * size_t{index});
    case 32:
      return image.be32(at + 4 * size_t{index});
    default:
      return 0;
  }
}

float Value(const RN5AWLmQuantiser& quantiser, uint32_t quantised) {
  return (static_cast<float>(quantised) - quantiser.offset) / quantiser.scale;
}

uint32_t Bit(Bytes image, size_t at, uint32_t index) { return image.u8(at + index / 8) >> (7 - index % 8) & 1; }

// Successors begin where 16 bits say, on the page that the context lies on.
uint32_t SuccessorStart(Bytes image, const LdbNgramTable& table, const Arrays& arrays, uint32_t context) {
  if (context >= table.contextCount) return table.successorCount;
  if (table.oneSuccessorEach) return context;
  uint32_t pages = 0;
  for (const Be24& first : table.firstOfPage) pages += first != 0 && first <= context;
  return pages * kPage + image.be16(arrays.starts + 2 * size_t{context});
}

const LdbNgramTable* Table(const RN5AWLingInfo* ling, uint32_t offset) {
  return _RN5AWLdbImage(ling).as<LdbNgramTable>(offset);
}

// Unknown and number tokens are no words of the list.
bool IsWord(uint32_t index) { return index < kLdbUnknownWord; }

uint32_t WordClass(const RN5AWLingInfo* ling, uint32_t wordIndex) {
  const RN5AWLmClasses& classes = ling->lingCmnInfo->ldb.model.classes;
  const Bytes image = _RN5AWLdbImage(ling);
  if (!classes.present || !IsWord(wordIndex)) return 0;
  if (classes.count == 256) return image.u8(size_t{classes.wordClasses} + wordIndex);
  if (classes.count == 512) return image.be16(classes.wordClasses + 2 * size_t{wordIndex});
  return 0;
}

}  // namespace

bool LmFindContext(const RN5AWLingInfo* ling, uint32_t order, uint32_t contextHash, LmEntry* entry) {
  const RN5AWLdbLanguageModel& model = ling->lingCmnInfo->ldb.model;
  if (!model.ngrams || order == 0 || order >= model.maxOrder) return false;
  const Bytes image = _RN5AWLdbImage(ling);
  const RN5AWLmOrder& block = model.orders[order - 1];
  for (uint32_t t = 0; t < block.tableCount; ++t) {
    const uint32_t offset = block.tables + t * static_cast<uint32_t>(sizeof(LdbNgramTable));
    const LdbNgramTable* table = Table(ling, offset);
    if (!table) return false;
    const uint32_t bucket = contextHash & 0xFF;
    const uint32_t begin = table->buckets[bucket];
    const uint32_t end = bucket == 255 ? table->contextCount : table->buckets[bucket + 1];
    if (begin >= end || end > table->contextCount) continue;
    const Arrays arrays = Locate(model, *table);
    const uint32_t keys = static_cast<uint32_t>(arrays.keys + size_t{begin} * model.keySize);
    uint32_t index = 0;
    uint32_t at = 0;
    if (!_RN5AWLdbBinarySearch(ling, keys, contextHash, end - begin, model.keySize, &index, &at)) continue;
    entry->order = order;
    entry->table = offset;
    entry->index = begin + index;
    entry->begin = SuccessorStart(image, *table, arrays, entry->index);
    entry->end = std::min<uint32_t>(SuccessorStart(image, *table, arrays, entry->index + 1), table->successorCount);
    return true;
  }
  return false;
}

float LmBackoff(const RN5AWLingInfo* ling, const LmEntry& entry) {
  const RN5AWLdbLanguageModel& model = ling->lingCmnInfo->ldb.model;
  const Arrays arrays = Locate(model, *Table(ling, entry.table));
  const uint32_t value = Quantised(_RN5AWLdbImage(ling), arrays.backoffs, entry.index, model.backoffBits);
  return Value(model.orders[entry.order - 1].backoff, value);
}

uint32_t LmSuccessorWord(const RN5AWLingInfo* ling, uint32_t table, uint32_t successor) {
  const RN5AWLdbLanguageModel& model = ling->lingCmnInfo->ldb.model;
  const Bytes image = _RN5AWLdbImage(ling);
  const Arrays arrays = Locate(model, *Table(ling, table));
  uint32_t word = image.be16(arrays.words + 2 * size_t{successor});
  if (model.highBits >= 1) word |= Bit(image, arrays.high, successor) << 16;
  if (model.highBits >= 2) word |= Bit(image, arrays.highest, successor) << 17;
  return word;
}

float LmSuccessorValue(const RN5AWLingInfo* ling, const LmEntry& entry, uint32_t successor) {
  const RN5AWLdbLanguageModel& model = ling->lingCmnInfo->ldb.model;
  const Arrays arrays = Locate(model, *Table(ling, entry.table));
  const uint32_t value = Quantised(_RN5AWLdbImage(ling), arrays.values, successor, model.probabilityBits);
  return Value(model.orders[entry.order - 1].probability, value);
}

uint32_t _RN5AWNgramLookup(RN5AWLingInfo* ling, uint32_t order, uint32_t contextHash, uint32_t wordIndex, float* score,
                           uint8_t* found, float* backoff) {
  *found = 0;
  *score = 0;
  LmEntry entry;
  if (!LmFindContext(ling, order, contextHash, &entry)) return 0;
  uint32_t low = entry.begin;
  uint32_t high = entry.end;
  while (low < high) {  // successors lie in order of their words
    const uint32_t middle = low + (high - low) / 2;
    const uint32_t word = LmSuccessorWord(ling, entry.table, middle);
    if (word == wordIndex) {
      *score = LmSuccessorValue(ling, entry, middle) + *backoff;
      *found = 1;
      return 1;
    }
    if (word < wordIndex) {
      low = middle + 1;
    } else {
      high = middle;
    }
  }
  *backoff += LmBackoff(ling, entry);
  return 0;
}

uint32_t _RN5AWContextModelProb(RN5AWLingInfo* ling, uint32_t wordIndex, uint32_t contextIndex, float* probability) {
  const RN5AWLmClasses& classes = ling->lingCmnInfo->ldb.model.classes;
  *probability = 0;
  if (!classes.present || !IsWord(wordIndex) || !IsWord(contextIndex)) return 0;
  const size_t pair = size_t{WordClass(ling, contextIndex)} * classes.count + WordClass(ling, wordIndex);
  const uint8_t value = _RN5AWLdbImage(ling).u8(classes.pairs + pair);
  *probability = std::pow(kE, Value(classes.probability, value)) * kOne;
  return 1;
}

float LmWordProbability(RN5AWLingInfo* ling, uint32_t wordIndex, float byItself, uint8_t* order) {
  const RN5AWLdbState& ldb = ling->lingCmnInfo->ldb;
  float backoff = 0;
  uint32_t depth = 0;
  while (depth < kMostContext && ldb.lm.context[depth].index <= kLdbNumberWord) {
    const RN5AWLmContextWord& before = ldb.lm.context[depth++];
    if (before.length == 1 && before.symbols[0] == '.') break;
  }
  depth = std::min<uint32_t>(depth, ldb.model.maxOrder == 0 ? 0 : ldb.model.maxOrder - 1u);
  for (; depth > 0; --depth) {
    float value = 0;
    uint8_t found = 0;
    _RN5AWNgramLookup(ling, depth, ldb.lm.context[depth - 1].hash, wordIndex, &value, &found, &backoff);
    if (!found) continue;
    *order = static_cast<uint8_t>(depth + 1);
    return std::exp(value) * kOne;
  }
  const uint32_t newest = ldb.lm.context[0].index;
  float probability = byItself;
  float byClass = 0;
  if (!ldb.endings.present && newest != 0 && newest < kLdbUnknownWord &&
      _RN5AWContextModelProb(ling, wordIndex, newest - 1, &byClass)) {
    probability = byClass;
  }
  return probability * std::exp(backoff);
}

uint32_t _RN5AWLmWordValue(RN5AWLingInfo* ling, uint32_t language, uint32_t wordIndex, float* value) {
  *value = 0;
  if (const uint32_t status = _RN5AWLdbEnsureLanguage(ling, language)) return status;
  if (IsWord(wordIndex)) *value = kOne / (static_cast<float>(wordIndex) + 1);
  return kRn5Ok;
}

uint32_t _RN5AWLdbIsLMEntriesByIndex(RN5AWLingInfo* ling, uint32_t language, const RN5AWContextWord* firstText,
                                     uint32_t first, uint32_t second, float* probability, uint8_t* order) {
  *probability = 0;
  *order = 0;
  if (!IsWord(first) || !IsWord(second) || _RN5AWLdbEnsureLanguage(ling, language) != kRn5Ok) return 0;
  const RN5AWLdbState& ldb = ling->lingCmnInfo->ldb;
  const uint32_t count = ldb.lists[kLdbMainList].wordCount;
  if (first >= count || second >= count) return 0;
  if (!ldb.model.ngrams) {
    if (ldb.model.classes.present) {
      _RN5AWContextModelProb(ling, second, first, probability);
      *probability /= static_cast<float>(first) + 1;  // the first word's own share counts, as everywhere
      return 1;
    }
    *probability = kOne / ((static_cast<float>(first) + 1) * (static_cast<float>(second) + 1));
    return 1;
  }

  RN5AWContextWord text;
  if (!firstText) {
    text.length = static_cast<uint16_t>(_RN5AWLdbWordAt(ling, first, text.symbols));
    firstText = &text;
  }
  // The first word is the newest of the context; the one before it counts unless a sentence ended there.
  uint32_t hashes[kMostContext];
  hashes[0] = LmContextHash(kLmHashStart, firstText->symbols, firstText->length);
  const RN5AWLmContextWord& before = ldb.lm.context[0];
  hashes[1] = LmContextHash(hashes[0], before.symbols, before.length);
  const bool sentenceEnd = firstText->length == 1 && firstText->symbols[0] == '.';
  uint32_t depth = sentenceEnd || before.length == 0 ? 1 : kMostContext;
  depth = std::min<uint32_t>(depth, ldb.model.maxOrder > 0 ? ldb.model.maxOrder - 1u : 0);

  float value = 0;
  _RN5AWLmWordValue(ling, language, first, &value);
  float backoff = 0;
  for (uint32_t o = depth; o > 0; --o) {
    float score = 0;
    uint8_t found = 0;
    if (!_RN5AWNgramLookup(ling, o, hashes[o - 1], second, &score, &found, &backoff)) continue;
    *probability = value * std::pow(kE, score);
    *order = static_cast<uint8_t>(o + 1);
    return 1;
  }
  return 0;
}

uint32_t _RN5AWLdbPairScore(RN5AWLingInfo* ling, uint32_t language, const RN5AWContextWord* first,
                            const RN5AWContextWord* second, float* probability, uint8_t* order) {
  *probability = 0;
  *order = 0;
  uint32_t index[2];
  const RN5AWContextWord* words[2] = {first, second};
  for (uint32_t i = 0; i < 2; ++i) {
    uint8_t exact = 0;
    uint8_t allLower = 0;
    if (_RN5AWLdbFindWordIndex(ling, language, kLookupEndings, words[i]->symbols, words[i]->length, &index[i], &exact,
                               &allLower) != kRn5WordFound) {
      return 0;
    }
  }
  return _RN5AWLdbIsLMEntriesByIndex(ling, language, first, index[0], index[1], probability, order);
}
