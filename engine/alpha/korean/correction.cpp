// Consonants without a vowel are no word: somebody who tapped ㄱ and ㄴ may have meant 가, whose keys are next to them.
//
// Each run of such consonants is tried with the other keys that its taps may have meant, one of them first and then two
// neighbours, until it ends with a syllable.
#include <algorithm>

#include "engine/alpha/candidates/sel_list.h"
#include "engine/alpha/korean/compose.h"
#include "engine/alpha/korean/input.h"
#include "engine/alpha/korean/jamo.h"
#include "engine/alpha/korean/list.h"

namespace {

struct Run {
  uint16_t* keys;
  const RN5SymbRecord* symbols;
  uint32_t length;
};

// The next letter of the other keys that a tap may have meant, 0 behind the last.
uint16_t _NextAlternative(const RN5SymbRecord& symbol, uint32_t* index) {
  while (*index < std::min<uint32_t>(symbol.alternativeCount, kMaxAlternatives)) {
    const uint16_t letter = WithoutMark(symbol.alternatives[(*index)++].lower[0]);
    if (IsConjoiningJamo(letter)) return letter;
  }
  return 0;
}

bool EndsWithSyllable(const RN5KLingInfo* korean, const Run& run) {
  RN5KHangul hangul;
  _RN5K_Jamo2Hangul(run.keys, run.length, &hangul, korean->joinsInitials != 0, nullptr);
  return hangul.length != 0 && IsSyllable(hangul.text[hangul.length - 1]);
}

// Tries the other letters of the key at `at`, and with each of them those of the next `more` keys.
bool Repair(const RN5KLingInfo* korean, const Run& run, uint32_t at, uint32_t more) {
  const uint16_t typed = run.keys[at];
  uint32_t index = 1;
  while (const uint16_t letter = _NextAlternative(run.symbols[at], &index)) {
    run.keys[at] = letter;
    if (more == 0 ? EndsWithSyllable(korean, run) : Repair(korean, run, at + 1, more - 1)) return true;
  }
  run.keys[at] = typed;
  return false;
}

bool RepairRun(const RN5KLingInfo* korean, const Run& run) {
  for (uint32_t more = 0; more < std::min(run.length, 2u); ++more) {
    for (uint32_t at = 0; at + more < run.length; ++at) {
      if (Repair(korean, run, at, more)) return true;
    }
  }
  return false;
}

// An entry that the user may have meant, beside the word as typed.
bool HasBetterWord(const RN5AWLingCmnInfo& cmn) {
  const RN5AWSelList& list = *cmn.selList;
  if (!cmn.secondaryLanguage) return list.count > 1;
  for (uint32_t i = 1; i < list.count; ++i) {
    if (SelLstWordAt(list, i)->langSource == 1) return true;
  }
  return false;
}

}  // namespace

void _RN5K_CorrectHangul(RN5KLingInfo* korean) {
  const RN5WordSymbInfo* info = korean->wordSymbInfo;
  if (korean->trikey || info->count < 2 || HasBetterWord(korean->cmn)) return;
  RN5SymbWord keys;
  RN5KHangul hangul;
  if (_RN5K_ComposeInput(korean, &keys, &hangul) != kRn5Ok || keys.length != info->count) return;
  bool repaired = false;
  uint32_t start = 0;
  uint32_t end = 0;
  for (uint32_t i = 0; i < hangul.length; ++i) {
    const bool alone = IsConsonantKey(hangul.text[i]);
    end += hangul.keyCounts[i];
    const bool goesOn = i + 1 < hangul.length && IsConsonantKey(hangul.text[i + 1]);
    if (alone && goesOn) continue;
    if (alone) repaired |= RepairRun(korean, {keys.symbols + start, info->symbols + start, end - start});
    start = end;
  }
  if (repaired) __RN5K_AddHangulCorrection(&korean->ling, keys.symbols, keys.length);
}
