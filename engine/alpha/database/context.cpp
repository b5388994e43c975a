// The words before the cursor, as the language model of the database sees them.
#include <algorithm>
#include <iterator>

#include "engine/alpha/database/image.h"
#include "engine/alpha/database/language_model.h"
#include "engine/alpha/database/lookup.h"
#include "engine/alpha/records/symbol_tests.h"
#include "engine/core/symbols/class.h"

namespace {

constexpr uint16_t kSentenceEnd[] = {'.'};
constexpr uint16_t kUnknown[] = {'<', 'U', 'N', 'K', '>'};
constexpr uint16_t kNumber[] = {'<', 'N', 'U', 'M', '>'};

void SetText(RN5AWLmContextWord* slot, const uint16_t* symbols, uint32_t length) {
  slot->length = static_cast<uint16_t>(std::min(length, kAwMaxWord));
  std::copy_n(symbols, slot->length, slot->symbols);
}

bool IsSentenceEnd(const RN5AWLmContextWord& slot) { return slot.length == 1 && slot.symbols[0] == '.'; }

// Whether the model knows what follows a word in this very case.
bool IsInModel(const RN5AWLingInfo* ling, const uint16_t* symbols, uint32_t length) {
  LmEntry entry;
  return LmFindContext(ling, 1, LmContextHash(kLmHashStart, symbols, length), &entry);
}

// The index of a word, counted from 1; kLdbUnknownWord when the database does not have it. Where a sentence begins,
// "The" becomes "the", as the model knows it, while "I" stays, and a German "Sie" that is another than "sie".
uint32_t Find(RN5AWLingInfo* ling, uint16_t* symbols, uint32_t length, uint8_t lowerFirst) {
  uint16_t copy[kAwMaxWord];
  std::copy_n(symbols, length, copy);
  uint8_t exact = 0;
  uint8_t allLower = 0;
  uint32_t index = 0;
  const uint32_t language = ling->lingCmnInfo->ldbLanguage;
  const uint32_t found = _RN5AWLdbLookupWord(ling, language, copy, length, &exact, &allLower, &index, lowerFirst, 1);
  if (found && exact && !IsInModel(ling, symbols, length)) std::copy_n(copy, length, symbols);
  return found ? index + 1 : kLdbUnknownWord;
}

// A word that the database does not know may be two: "end.Start" or "well-known". Keeps the known last part in `slot`
// and leaves the part before it in `rest`.
bool SplitAtPunctuation(RN5AWLingInfo* ling, uint8_t lowerFirst, RN5AWLmContextWord* slot, RN5AWLmContextWord* rest) {
  uint32_t at = slot->length;
  while (at > 0 && !_RN5SymbolClassIsOne(slot->symbols[at - 1])) --at;
  if (at == 0) return false;
  --at;  // the punctuation symbol
  for (uint32_t begin : {at, at + 1}) {
    const uint32_t length = slot->length - begin;
    if (length == 0 || length == slot->length) continue;
    const uint32_t index = Find(ling, slot->symbols + begin, length, lowerFirst);
    if (index == kLdbUnknownWord) continue;
    SetText(rest, slot->symbols, at);
    const RN5AWLmContextWord whole = *slot;
    SetText(slot, whole.symbols + begin, length);
    slot->index = index;
    return true;
  }
  return false;
}

void HashContext(RN5AWLmState* lm) {
  uint32_t hash = kLmHashStart;
  for (RN5AWLmContextWord& slot : lm->context) {
    hash = LmContextHash(hash, slot.symbols, slot.length);
    slot.hash = hash;
  }
}

}  // namespace

uint32_t LmContextHash(uint32_t hash, const uint16_t* symbols, uint32_t length) {
  constexpr uint32_t kPrime = 16777619;
  constexpr uint32_t kWordStart = 183;
  hash = (hash ^ kWordStart) * kPrime;
  for (uint32_t i = 0; i < length; ++i) hash = (hash ^ symbols[i]) * kPrime;
  return hash;
}

uint32_t _RN5AWLmContextWordIndex(RN5AWLingInfo* ling, uint32_t slot, uint8_t lowerFirst, uint8_t replace) {
  if (slot >= kLmContextWords) return kLdbNoWord;
  RN5AWLmContextWord& word = ling->lingCmnInfo->ldb.lm.context[slot];
  if (word.length == 0) return kLdbNoWord;
  uint32_t index = Find(ling, word.symbols, word.length, lowerFirst);
  if (index != kLdbUnknownWord) return index;
  const bool number = _RN5AWIsAllDigits(word.symbols, word.length) != 0;
  if (replace) SetText(&word, number ? kNumber : kUnknown, std::size(kUnknown));
  return number ? kLdbNumberWord : kLdbUnknownWord;
}

void _RN5AWLmUpdateContext(RN5AWLingInfo* ling, uint8_t lowerFirst) {
  constexpr uint32_t kLeastOrders = 3;
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  RN5AWLmState& lm = cmn->ldb.lm;
  const RN5AWLdbLanguageModel& model = cmn->ldb.model;
  const uint32_t orders = std::max<uint32_t>(model.ngrams ? model.maxOrder : 0, kLeastOrders);
  uint16_t fullStop = kSentenceEnd[0];
  const uint32_t sentenceEnd = Find(ling, &fullStop, 1, 0);

  RN5AWLmContextWord rest{};  // the front part of a word that was split
  uint32_t next = 0;
  bool ended = false;
  for (uint32_t k = 0; k < kLmContextWords; ++k) {
    RN5AWLmContextWord& slot = lm.context[k];
    slot.flag = 0;
    if (rest.length > 0) {
      SetText(&slot, rest.symbols, rest.length);
      rest.length = 0;
    } else if (next < kAwContextWords) {
      SetText(&slot, cmn->context.words[next].symbols, cmn->context.words[next].length);
      ++next;
    } else {
      slot.length = 0;
    }
    if (ended || slot.length == 0 || k + 1 >= orders) {
      SetText(&slot, kSentenceEnd, 1);
      slot.index = sentenceEnd;
      ended = true;
      continue;
    }
    slot.index = Find(ling, slot.symbols, slot.length, lowerFirst);
    if (slot.index == kLdbUnknownWord && !(slot.length > 1 && SplitAtPunctuation(ling, lowerFirst, &slot, &rest))) {
      slot.index = _RN5AWLmContextWordIndex(ling, k, lowerFirst, 1);
    }
    ended = IsSentenceEnd(slot);
  }
}

uint32_t _RN5AWLmPrepareContext(RN5AWLingInfo* ling, uint32_t language, const RN5AWCandWord* committed) {
  if (const uint32_t status = _RN5AWLdbEnsureLanguage(ling, language)) return status;
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  const RN5AWLdbLanguageModel& model = cmn->ldb.model;
  if (!cmn->options.contextBasedPrediction || (!model.ngrams && !model.classes.present)) return kRn5Ok;
  RN5AWLmState& lm = cmn->ldb.lm;
  _RN5AWLmUpdateContext(ling, 1);
  if (committed) {
    std::copy_backward(lm.context, lm.context + kLmContextWords - 1, lm.context + kLmContextWords);
    SetText(&lm.context[0], committed->symbols, committed->wordLen);
    lm.context[0].index = _RN5AWLmContextWordIndex(ling, 0, 1, 1);
  }
  HashContext(&lm);
  return kRn5Ok;
}

void _RN5AWLmCloseSuccessors(RN5AWLingCmnInfo* cmn) {
  RN5AWLmState& lm = cmn->ldb.lm;
  for (RN5AWLmSuccessors& cursor : lm.successors) cursor.open = 0;
  lm.openHighest = INT32_MIN;
  lm.openLowest = INT32_MAX;
}
