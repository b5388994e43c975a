#include "engine/alpha/korean/list.h"

#include <algorithm>
#include <iterator>

#include "engine/alpha/candidates/sel_list.h"
#include "engine/alpha/choice/word_choice.h"
#include "engine/alpha/database/lookup.h"
#include "engine/alpha/korean/compose.h"
#include "engine/alpha/korean/endings.h"
#include "engine/alpha/korean/input.h"
#include "engine/alpha/korean/jamo.h"
#include "engine/alpha/list/builder.h"
#include "engine/alpha/records/input_checks.h"
#include "engine/alpha/records/word_kinds.h"

namespace {

// The input itself, also where it is locked, or a correction of its keys.
bool IsTyped(const RN5AWCandWord& word) { return IsPinned(word) || word.sourceTag == kAwFromInput; }

// The word as typed is shown like the input itself, cut where the user took something back.
bool ShowsInput(const RN5KLingInfo* korean, const RN5AWCandWord& word, uint32_t position) {
  const RN5WordSymbInfo* info = korean->wordSymbInfo;
  return position == 0 && IsTyped(word) && korean->fullHangulDeletion && info->count != 0 &&
         info->symbols[info->count - 1].wordMark == kMarkNone;
}

// An entry as it is shown, `position` counted as the alphabetic engine does.
uint32_t ComposeEntry(RN5KLingInfo* korean, const RN5AWCandWord& word, uint32_t position, RN5KHangul* hangul) {
  RN5SymbWord keys;
  if (ShowsInput(korean, word, position) && _RN5K_ComposeInput(korean, &keys, hangul) == kRn5Ok) return kRn5Ok;
  return _RN5K_Jamo2Hangul(word.symbols, word.wordLen, hangul, korean->joinsInitials != 0, nullptr);
}

bool SameHangul(const RN5KHangul& a, const RN5KHangul& b) {
  return std::equal(a.text, a.text + a.length, b.text, b.text + b.length);
}

// ---- After a word ----

bool IsSentenceEnd(const RN5AWCandWord& word) {
  return word.wordLen == 1 && (word.symbols[0] == '.' || word.symbols[0] == '?');
}

void OfferSentenceEnds(RN5KLingInfo* korean) {
  RN5AWLingCmnInfo* cmn = &korean->cmn;
  const RN5AWSelList& list = *cmn->selList;
  const RN5AWOptions& options = cmn->options;
  if (korean->wordSymbInfo->count != 0 || list.count == 0 || !options.nextWordFlags[0] || options.nextWordFlags[1]) {
    return;
  }
  // A mark is listed once, so one that is foretold would stand among the words.
  for (uint32_t i = list.count; i-- > 0;) {
    if (IsSentenceEnd(*SelLstWordAt(list, i))) _RN5AWSelLstRemoveEntry(cmn, i);
  }
  uint32_t position = 0;
  for (const uint16_t mark : {u'.', u'?'}) {
    RN5AWCandWord word = NewWord(cmn, kKindLdb, 1);
    word.wordLen = 1;
    word.symbols[0] = mark;
    word.sourceTag = kAwFromDatabase;
    _RN5AWSelLstInsertAtChecked(&korean->ling, position++, word);
  }
}

// ---- What is shown ----

// The typed part of a longer word, where the input ends within a syllable of it: 같으ㄴ of 같으니, behind 같은.
bool IsCutInSyllable(const RN5AWCandWord& word, const RN5KHangul& hangul) {
  return word.kindCode == kKindStem && hangul.length != 0 && IsConjoiningJamo(hangul.text[hangul.length - 1]);
}

bool IsInDatabase(RN5KLingInfo* korean, const RN5KHangul& hangul) {
  RN5SymbWord keys;
  return _RN5K_Hangul2Jamo(hangul.text, hangul.length, &keys, true, korean->trikey) == kRn5Ok &&
         IsDatabaseWord(&korean->ling, keys.symbols, keys.length);
}

// A hand that slips lands beside the key it aimed at, so that the tap may nearly as well have meant that one. Shift is
// no slip.
bool IsNearlyHit(const RN5SymbRecord& symbol, uint16_t letter) {
  // The middle of a key may give half of its weight to either neighbour. `bench/accuracy.sh korean` shows what a change
  // does. [a tap beside its key]
  constexpr double kNearly = 0.6;
  const RN5SymbAlt* const keys = symbol.alternatives;
  if (GivesLetter(keys[0], letter)) return letter == TypedSymbol(symbol);
  const uint32_t count = std::min<uint32_t>(symbol.alternativeCount, kMaxAlternatives);
  return std::any_of(keys, keys + count, [&](const RN5SymbAlt& key) {
    return key.weight >= kNearly * keys[0].weight && GivesLetter(key, letter);
  });
}

// May somebody who typed a word have meant this one? 잇고 is right, but nearly always 있고 without shift.
bool MayBeMeant(const RN5WordSymbInfo& info, const RN5AWCandWord& word) {
  constexpr uint16_t kIss[] = {0x110B ^ kSyllableMark, 0x1175, 0x110A};  // 있
  if (word.complLen != 0 || word.wordLen != info.count) return false;
  const bool needsShift = std::equal(std::begin(kIss), std::end(kIss), word.symbols);
  for (uint32_t i = 0; i < info.count; ++i) {
    const uint16_t letter = WithoutMark(word.symbols[i]);
    if (needsShift && i == 2 && GivesLetter(info.symbols[i].alternatives[0], letter)) continue;
    if (!IsNearlyHit(info.symbols[i], letter)) return false;
  }
  return true;
}

// Behind a word ㅋ and ㅎ are laughter, ㅜ and ㅠ are tears. So may all letters be where there is no syllable.
bool MayBeFeeling(const RN5KHangul& typed) {
  constexpr uint16_t kFeelings[] = {0x110F, 0x1112, 0x116E, 0x1172};  // ㅋㅎㅜㅠ
  const uint16_t* const end = typed.text + typed.length;
  return std::all_of(typed.text, end, IsConjoiningJamo) ||
         std::find(std::begin(kFeelings), std::end(kFeelings), end[-1]) != std::end(kFeelings);
}

// No list has every form of a word. One that is typed rightly stands, too, unless the taps speak for another. So does
// a feeling beside a longer word.
bool Stands(RN5KLingInfo* korean, const RN5KHangul& typed, const RN5AWCandWord& other) {
  const RN5WordSymbInfo& info = *korean->wordSymbInfo;
  if (other.wordLen > info.count && MayBeFeeling(typed)) return true;
  return IsInDatabase(korean, typed) || (!MayBeMeant(info, other) && IsInflectedWord(korean, typed));
}

// The database has a typed word too, with marks. It is hidden, and the typed one stands: 에 is no slip for 예, though
// they have their keys in common. `count`: entries to show; comes back without the hidden ones.
void MapEntries(RN5KLingInfo* korean, uint8_t* count) {
  const RN5AWSelList& list = *korean->cmn.selList;
  const uint32_t listed = std::min<uint32_t>({*count, list.count, kKoMaxListed});
  std::fill_n(korean->listMap, kKoMaxListed, kKoNotListed);
  RN5KHangul typed = {};
  const bool hasTyped = listed > 1 && IsTyped(*SelLstWordAt(list, 0));
  if (hasTyped) ComposeEntry(korean, *SelLstWordAt(list, 0), 0, &typed);
  uint32_t& chosen = korean->cmn.build.defaultIndex;
  uint8_t shown = 0;
  for (uint32_t i = 0; i < listed; ++i) {
    const RN5AWCandWord& word = *SelLstWordAt(list, i);
    RN5KHangul hangul;
    const bool composed = i > 0 && word.complLen == 0 && ComposeEntry(korean, word, i, &hangul) == kRn5Ok;
    const bool isTyped = composed && hasTyped && SameHangul(hangul, typed);
    if (isTyped || (composed && IsCutInSyllable(word, hangul))) {
      if (chosen == i || (isTyped && IsOrdinary(word))) chosen = 0;
    } else {
      korean->listMap[shown++] = static_cast<uint8_t>(i);
    }
  }
  *count = shown;
  // A full list may have had no room for the database's.
  if (chosen != 0 && hasTyped && Stands(korean, typed, *SelLstWordAt(list, chosen))) chosen = 0;
}

uint8_t ShownIndex(const RN5KLingInfo* korean, uint32_t position) {
  const uint8_t* end = korean->listMap + kKoMaxListed;
  const uint8_t* found = std::find(korean->listMap, end, position);
  return position == kKoNotListed || found == end ? uint8_t{0} : static_cast<uint8_t>(found - korean->listMap);
}

uint32_t GetEntry(RN5KLingInfo* korean, uint32_t index, const RN5AWCandWord** word) {
  if (index >= kKoMaxListed) return kRn5IndexPastEnd;
  return RN5AWSelLstGetWord(&korean->ling, word, korean->listMap[index]);
}

// Learned words have their syllables marked, so the typed one gets its marks before it is learned. With them it may be
// a word of the database: choosing it says that the user needs no correction.
uint32_t SettleTyped(RN5KLingInfo* korean, const RN5KHangul& hangul, RN5AWCandWord* word) {
  RN5SymbWord keys;
  if (const uint32_t status = _RN5K_Hangul2Jamo(hangul.text, hangul.length, &keys, true, korean->trikey)) return status;
  word->wordLen = keys.length;
  std::copy_n(keys.symbols, keys.length, word->symbols);
  if (IsDatabaseWord(&korean->ling, keys.symbols, keys.length)) {
    word->kindCode = static_cast<uint8_t>((word->kindCode & ~kAwKindMask) | kKindLdb);
  }
  return kRn5Ok;
}

}  // namespace

uint32_t RN5KBuildSelectionList(RN5KLingInfo* korean, uint8_t* count, uint8_t* defaultIndex, uint16_t* code) {
  if (const uint32_t status = _RN5K_BasicCheck(korean)) return status;
  if (!count || !defaultIndex || !code) return kRn5NullArgument;
  _RN5K_JoinThreeDots(korean);
  korean->change.dirty = 0;
  const uint32_t status = RN5AWSelLstBuild(&korean->ling, count, defaultIndex, code);
  if (status != kRn5Ok) {
    std::fill_n(korean->listMap, kKoMaxListed, kKoNotListed);
    return status;
  }
  const RN5AWSelList& list = *korean->cmn.selList;
  const uint32_t before = list.count;
  OfferSentenceEnds(korean);
  _RN5K_CorrectHangul(korean);
  *count = static_cast<uint8_t>(*count + (list.count - before));
  MapEntries(korean, count);
  *defaultIndex = ShownIndex(korean, korean->cmn.build.defaultIndex);
  return kRn5Ok;
}

uint32_t RN5KGetHangul(RN5KLingInfo* korean, uint32_t index, uint16_t* text, uint32_t capacity, uint32_t* length,
                       uint8_t* kind) {
  if (const uint32_t status = _RN5K_BasicCheck(korean)) return status;
  if (!text || !length || capacity == 0) return kRn5NullArgument;
  *length = 0;
  const RN5AWCandWord* word = nullptr;
  uint32_t status = GetEntry(korean, index, &word);
  if (status == kRn5ListStale) {
    uint8_t count = 0;
    uint8_t defaultIndex = 0;
    uint16_t code = 0;
    if (const uint32_t failed = RN5KBuildSelectionList(korean, &count, &defaultIndex, &code)) return failed;
    status = GetEntry(korean, index, &word);
  }
  if (status != kRn5Ok) return status;
  RN5KHangul hangul;
  if (const uint32_t failed = ComposeEntry(korean, *word, korean->listMap[index], &hangul)) return failed;
  if (hangul.length > capacity) return kRn5BufferTooSmall;
  if (korean->compatibilityJamo) RN5KJamoToCompatibilityJamo(hangul.text, hangul.length);
  std::copy_n(hangul.text, hangul.length, text);
  *length = hangul.length;
  if (kind) *kind = word->sourceTag;
  return kRn5Ok;
}

uint32_t RN5KSelectHangul(RN5KLingInfo* korean, uint32_t index, uint32_t flag) {
  if (const uint32_t status = _RN5K_BasicCheck(korean)) return status;
  const RN5AWCandWord* entry = nullptr;
  if (const uint32_t status = GetEntry(korean, index, &entry)) return status;
  const uint32_t position = korean->listMap[index];
  RN5AWSelList& list = *korean->cmn.selList;
  if (IsTyped(*entry)) {
    RN5KHangul hangul;
    if (const uint32_t status = ComposeEntry(korean, *entry, position, &hangul)) return status;
    if (const uint32_t status = SettleTyped(korean, hangul, SelLstWordAt(list, position))) return status;
  }
  const uint32_t deliberate = flag != 0 ? flag : position != korean->cmn.build.defaultIndex;
  return RN5AWSelLstSelWord(&korean->ling, position, deliberate);
}
