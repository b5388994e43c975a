// Writes the words of a finished list in another case.
#include <algorithm>

#include "base/hash.h"
#include "engine/alpha/candidates/insert.h"
#include "engine/alpha/candidates/sel_list.h"
#include "engine/alpha/choice/word_choice.h"
#include "engine/alpha/list/builder.h"
#include "engine/alpha/records/call_checks.h"
#include "engine/alpha/records/word_kinds.h"
#include "engine/core/symbols/class.h"

namespace {

// Asks for the mode after the current one. It is also the number of real modes, 0 to 3, so (3 + 1)
// % 4 leads back to 0.
constexpr uint32_t kNextMode = 4;

// A mode other than upper or capital writes everything in lower case. Capital also lowers what
// follows the first symbol, so "aBC" becomes "Abc".
void Recase(uint16_t* symbols, uint32_t length, uint32_t mode, uint32_t language) {
  for (uint32_t i = 0; i < length; ++i) {
    const bool upper = mode == kRecaseUpper || (mode == kRecaseCapital && i == 0);
    symbols[i] = upper ? _RN5_SymToUpperByLang(symbols[i], language) : _RN5_SymToLowerByLang(symbols[i], language);
  }
}

// Words that differed in case only are one now: the earlier stays.
void RemoveRepeated(RN5AWLingCmnInfo* cmn) {
  const RN5AWSelList& list = *cmn->selList;
  // Goes from the back, so that a removal doesn't disturb the positions still to be looked at.
  for (uint32_t i = list.count; i > 0; --i) {
    const RN5AWCandWord& word = *SelLstWordAt(list, i - 1);
    uint32_t same = 0;
    while (same < i - 1 && !SameText(*SelLstWordAt(list, same), word)) ++same;
    // An empty word goes even if it has no twin; ShiftList empties the refused ones for this.
    if (word.wordLen != 0 && same == i - 1) continue;
    RN5AWCandWord& kept = *SelLstWordAt(list, same);
    // The substitution of the dropped word passes to the one that stays, unless that has its own.
    // With no twin, `kept` is the word itself and there is nothing to hand over.
    if (same < i - 1 && kept.substLen == 0) {
      kept.substLen = word.substLen;
      std::copy_n(word.substSymbols, kAwMaxWord, kept.substSymbols);
    }
    _RN5AWSelLstRemoveEntry(cmn, i - 1);
  }
}

uint32_t ShiftList(RN5AWLingInfo* ling, uint32_t mode, uint8_t* count, uint8_t* defaultIndex) {
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  const RN5AWSelList& list = *cmn->selList;
  RN5WordSymbInfo* info = cmn->wordSymbInfo;
  // Recasing overwrites the words in place, so their own case comes back only by building the list
  // again.
  if (mode == kRecaseNone) {
    uint16_t code = 0;
    if (info->count != 0) cmn->change.symbolChanged[info->count - 1] = 1;
    const uint32_t status = RN5AWSelLstBuild(ling, count, defaultIndex, &code);
    info->recaseRequest = mode;
    return status;
  }
  // Needs a list that isn't empty, or `count - 1` would wrap around. The caller checks this before
  // the first shift and between two shifts.
  const uint32_t chosen = std::min<uint32_t>(*defaultIndex, list.count - 1);
  for (uint32_t i = 0; i < list.count; ++i) {
    RN5AWCandWord& word = *SelLstWordAt(list, i);
    const uint32_t language = LanguageOfWord(cmn, word);
    Recase(word.symbols, word.wordLen, mode, language);
    Recase(word.substSymbols, word.substLen, mode, language);
    if (IsRefused(_RN5AWFilterWord(ling, &word))) word.wordLen = 0;
    // Text and length have both changed by now, and words are compared by hash first.
    HashWord(&word);
  }
  // A copy, because the removal may drop this very record in favour of an earlier twin.
  const RN5AWCandWord preselected = *SelLstWordAt(list, chosen);
  RemoveRepeated(cmn);
  uint32_t found = 0;
  while (found < list.count && !SameText(*SelLstWordAt(list, found), preselected)) ++found;
  // The preselected word was refused and is gone: its old position serves, cut to the list.
  // Position 4 of a list now 3 long becomes 2, and an empty list gives 0.
  if (found == list.count) found = std::min(chosen, std::max(list.count, 1u) - 1);
  cmn->build.defaultIndex = found;
  *defaultIndex = static_cast<uint8_t>(found);
  *count = static_cast<uint8_t>(std::min(list.count, 255u));
  info->recaseRequest = mode;
  return kRn5Ok;
}

// Each hash seeds the next, so the order of the words counts as well as their text and
// substitutions.
uint32_t HashOfList(const RN5AWSelList& list) {
  uint32_t hash = 0;
  for (uint32_t i = 0; i < list.count; ++i) {
    const RN5AWCandWord& word = *SelLstWordAt(list, i);
    hash = Hash(word.substSymbols, word.substLen, Hash(word.symbols, word.wordLen, hash));
  }
  return hash;
}

}  // namespace

uint32_t RN5AWSelLstPostShift(RN5AWLingInfo* ling, uint32_t mode, uint8_t* count, uint8_t* defaultIndex) {
  if (const uint32_t status = _RN5AW_SysBasicCheck(ling)) return status;
  if (!count || !defaultIndex) return kRn5NullArgument;
  const RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  const RN5AWSelList& list = *cmn->selList;
  if (cmn->change.dirty || list.count == 0) return kRn5ListStale;
  if (mode > kNextMode) return kRn5OutOfRange;
  if (mode < kNextMode) return ShiftList(ling, mode, count, defaultIndex);

  const uint32_t before = HashOfList(list);
  uint32_t status = kRn5Ok;
  // Passes over modes that leave the list looking the same. From mode 2 it tries 3, 0, 1 and 2,
  // since ShiftList notes the mode it has set; a failure or an emptied list ends it early.
  for (uint32_t tries = 0; tries < kNextMode; ++tries) {
    const uint32_t next = (cmn->wordSymbInfo->recaseRequest + 1) % kNextMode;
    status = ShiftList(ling, next, count, defaultIndex);
    if (status != kRn5Ok || list.count == 0 || HashOfList(list) != before) break;
  }
  return status;
}

uint32_t RN5AWGetPostShiftMode(RN5AWLingInfo* ling, uint32_t* mode) {
  if (const uint32_t status = _RN5AW_SysBasicCheck(ling)) return status;
  if (!mode) return kRn5NullArgument;
  const RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  if (cmn->change.dirty || cmn->selList->count == 0) return kRn5ListStale;
  *mode = cmn->wordSymbInfo->recaseRequest;
  return kRn5Ok;
}
