#include "engine/alpha/choice/word_choice.h"

#include <algorithm>

#include "engine/alpha/candidates/selection_history.h"
#include "engine/alpha/choice/word_history.h"
#include "engine/alpha/learned/context_database.h"
#include "engine/alpha/learned/context_log.h"
#include "engine/alpha/learned/learning.h"
#include "engine/alpha/learned/user_adaptation.h"
#include "engine/alpha/records/call_checks.h"
#include "engine/alpha/records/word_kinds.h"
#include "engine/alpha/search/learned_sources.h"
#include "engine/alpha/store/explicit_words.h"
#include "engine/alpha/store/learning.h"
#include "engine/core/buffer/touch_model.h"
#include "engine/core/symbols/class.h"

namespace {

bool IsStale(const RN5AWLingCmnInfo* cmn) { return cmn->change.inputReplaced || cmn->change.dirty; }

// The taps that led to the word show where the user hits its keys.
void LearnTaps(const RN5AWLingCmnInfo* cmn, const RN5AWCandWord& word, uint32_t index, uint32_t flag) {
  const bool isDefault = index == cmn->build.defaultIndex;
  if (IsPinned(word) && (cmn->options.exactStaysDefault ? IsOfProtectedKind(word) : !isDefault)) return;
  const bool corrects = !isDefault && !IsPinned(word) && word.complLen == 0;  // a longer word only saves taps
  const RN5TapMeaning meaning = flag || corrects ? kTapCorrected : kTapExpected;
  RN5WordSymbInfo* info = cmn->wordSymbInfo;
  uint32_t key = 0;
  for (uint32_t i = 0; i < word.wordLen && key < info->count; ++i) {
    const RN5SymbRecord& symbol = info->symbols[key];
    const RN5KDBKey* carrier = _RN5KDBFindKeyForChar(info, word.symbols[i]);
    if (!carrier && _RN5_IsFreeChar(word.symbols[i])) continue;
    if (!carrier || symbol.trace != 0 || symbol.tapX == kNoPosition) return;
    _RN5AWStoreTap(info, symbol, *carrier, meaning);
    ++key;
  }
}

// Words chosen from one language twice in a row are looked up there first.
void NoteLanguage(RN5AWLingCmnInfo* cmn, uint8_t langSource) {
  if (langSource != 1 && langSource != 2) return;
  uint32_t* recent = cmn->build.recentLanguages;
  recent[1] = recent[0];
  recent[0] = langSource == 2 ? cmn->secondaryLanguage : cmn->primaryLanguage;
  if (!cmn->options.activeLanguageSwitch || cmn->secondaryLanguage == 0 || recent[0] != recent[1]) return;
  cmn->wordSymbInfo->secondaryActive = recent[0] == cmn->secondaryLanguage;
}

bool SeparatesWords(uint16_t symbol) {
  const uint8_t symbolClass = RN5GetSymbolClass(symbol);
  return symbolClass == kSymbolSpace || symbolClass == kSymbolOther;
}

}  // namespace

uint32_t RN5AWSelLstGetWord(RN5AWLingInfo* ling, const RN5AWCandWord** word, uint32_t index) {
  if (const uint32_t status = _RN5AW_SysBasicCheck(ling)) return status;
  if (!word) return kRn5NullArgument;
  *word = nullptr;
  const RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  if (IsStale(cmn)) return kRn5ListStale;
  if (index >= cmn->selList->count) return kRn5IndexPastEnd;
  *word = SelLstWordAt(*cmn->selList, index);
  return kRn5Ok;
}

uint32_t RN5AWSelLstGetInlineWord(RN5AWLingInfo* ling, RN5SymbWord* word, uint8_t* isNotDefault) {
  if (const uint32_t status = _RN5AW_SysBasicCheck(ling)) return status;
  if (!word || !isNotDefault) return kRn5NullArgument;
  const RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  if (cmn->change.dirty) return kRn5ListStale;
  *word = {};
  *isNotDefault = 0;
  const RN5AWSelList& list = *cmn->selList;
  if (list.count == 0) return kRn5Ok;
  const RN5AWCandWord* shown = SelLstWordAt(list, 0);
  const auto isDigit = [](uint16_t symbol) { return RN5GetSymbolClass(symbol) == kSymbolDigit; };
  const bool number = shown->wordLen != 0 && std::all_of(shown->symbols, shown->symbols + shown->wordLen, isDigit);
  const uint32_t chosen = cmn->build.defaultIndex < list.count ? cmn->build.defaultIndex : 0;
  if (number || cmn->wordSymbInfo->explicitWordPlaced) shown = SelLstWordAt(list, chosen);
  word->length = shown->wordLen;
  word->completionLength = shown->complLen;
  std::copy_n(shown->symbols, shown->wordLen, word->symbols);
  *isNotDefault = shown != SelLstWordAt(list, chosen);
  return kRn5Ok;
}

uint32_t RN5AWSelLstSelWord(RN5AWLingInfo* ling, uint32_t index, uint32_t flag) {
  if (const uint32_t status = _RN5AW_SysBasicCheck(ling)) return status;
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  if (IsStale(cmn)) return kRn5ListStale;
  if (index >= cmn->selList->count) return kRn5IndexPastEnd;
  const RN5AWCandWord& word = *SelLstWordAt(*cmn->selList, index);
  constexpr uint16_t kFirstText = 0x20;
  const auto isControl = [](uint16_t symbol) { return symbol < kFirstText; };
  if (std::any_of(word.symbols, word.symbols + word.wordLen, isControl)) return kRn5SymbolNotAllowed;

  _RN5AWSelHistNoteSelected(ling, word);
  _RN5AWNoteHistory(ling, index, flag);
  _RN5AWDemotePassedOver(ling, index);
  _RN5AWLearnSelection(ling, index, flag);
  _RN5AW_DLM_NoteRejectedCandidates(ling, index);
  _RN5AW_DLM_ResetDeniedExplicitAddHistory(ling);
  LearnTaps(cmn, word, index, flag);
  _RN5AW_UA_SelectWord(ling, word, index, flag);
  _RN5AWLearnAfterSelection(ling, index);
  NoteLanguage(cmn, word.langSource);
  return kRn5Ok;
}

uint32_t RN5AWNoteWordDone(RN5AWLingInfo* ling, const uint16_t* text, uint32_t length, uint32_t cursor) {
  if (const uint32_t status = _RN5AW_SysBasicCheck(ling)) return status;
  if (!text) return kRn5NullArgument;
  if (length == 0 || cursor > length) return kRn5IndexPastEnd;
  if (cursor == 0) return kRn5Ok;
  _RN5AW_DLM_ResetDeniedExplicitAddHistory(ling);
  uint32_t start = cursor;
  while (start > 0 && !SeparatesWords(text[start - 1])) --start;
  const uint32_t wordLength = cursor - start;
  if (wordLength == 0) return RN5AWFillContextBuffer(ling, text, cursor);
  if (wordLength > kAwMaxWord) return kRn5IndexPastEnd;
  const uint16_t* word = text + start;
  RN5AWFillContextBuffer(ling, text, start);
  _RN5AWCdbNoteSelectedWord(ling, word, wordLength);
  if (ling->initMarker != kRn5InitMarker) return kRn5NotInitialised;
  const bool chosen = _RN5AWReselectFind(ling->lingCmnInfo->wordSymbInfo, word, wordLength) != 0;
  const uint32_t status = _RN5AWLearnWord(ling, {word, wordLength, 0, 0, chosen ? kLearnTyped : kLearnRead, 0, 0});
  RN5AWFillContextBuffer(ling, text, cursor);
  return status;
}
