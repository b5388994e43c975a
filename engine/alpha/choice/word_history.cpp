#include "engine/alpha/choice/word_history.h"

#include <algorithm>
#include <bit>
#include <cstring>

#include "base/hash.h"
#include "engine/alpha/candidates/sel_list.h"
#include "engine/alpha/candidates/selection_history.h"
#include "engine/alpha/records/call_checks.h"
#include "engine/alpha/records/word_kinds.h"
#include "engine/core/buffer/input_log.h"
#include "engine/core/traces/word_replay.h"

namespace {

constexpr uint32_t kFewestWords = 5;

// ---- What a slot holds ----

constexpr uint32_t kSymbolsInWord = 15;
constexpr uint32_t kSymbolsContinued = 21;
struct WordSlot {
  uint8_t length;
  uint8_t completionLength;
  uint8_t kind;
  uint8_t language;
  Le32 score;  // the bits of a float
  Le32 wordIndex;
  Le16 symbols[kSymbolsInWord];
};
struct ContinuedSlot {
  Le16 symbols[kSymbolsContinued];
};

uint32_t SlotsOfWord(uint32_t length) {
  if (length <= kSymbolsInWord) return 1;
  return 1 + (length - kSymbolsInWord + kSymbolsContinued - 1) / kSymbolsContinued;
}

uint32_t SlotsOfTrace(const RN5AWLingCmnInfo* cmn) {
  return cmn->build.traceInput ? 2 + cmn->wordSymbInfo->trace.count / kLoggedPoints : 0;
}

// ---- Writing ----

void _RN5AWSnapshotSymbol(RN5InputLogSlot* out, const RN5SymbRecord& symbol) {
  RN5LoggedKey key = {};
  key.slotKind = kLogKey;
  key.inputKind = symbol.inputKind;
  key.keyKind = symbol.kind;
  key.shiftState = symbol.shiftState;
  key.wordMark = symbol.wordMark;
  key.trace = symbol.trace;
  key.keyPoint = symbol.keyPoint;
  key.explicitSymbol = symbol.explicitSymbol;
  key.tapX = symbol.tapX;
  key.tapY = symbol.tapY;
  key.keyId = symbol.keyId;
  key.keyboard = symbol.keyboard;
  key.secondaryKeyboard = symbol.secondaryKeyboard;
  key.page = symbol.page;
  key.secondaryPage = symbol.secondaryPage;
  key.symbol = symbol.alternatives[0].lower[0];
  key.lockedSymbol = symbol.lockedSymbol;
  *out = {};
  std::memcpy(out, &key, sizeof(key));
}

RN5InputLogSlot* WriteTrace(const RN5AWLingCmnInfo* cmn, RN5InputLogSlot* slot) {
  const RN5TraceStore& trace = cmn->wordSymbInfo->trace;
  RN5InputLogSlot* const end = slot + SlotsOfTrace(cmn);
  for (uint32_t first = 0; first < trace.count && slot != end; first += kLoggedPoints) {
    RN5LoggedTrace piece = {};
    piece.count = static_cast<uint8_t>(std::min(kLoggedPoints, trace.count - first));
    for (uint32_t i = 0; i < piece.count; ++i) {
      const auto rounded = [](float value) { return static_cast<uint16_t>(std::clamp(value + 0.5f, 0.0f, 65535.0f)); };
      piece.points[i][0] = rounded(trace.points[first + i].x);
      piece.points[i][1] = rounded(trace.points[first + i].y);
    }
    WriteSlot(slot++, kLogTraceSegment, piece);
  }
  for (; slot != end; ++slot) WriteSlot(slot, kLogUnused, uint8_t{0});
  return slot;
}

RN5InputLogSlot* WriteWord(const RN5AWCandWord& word, RN5InputLogSlot* slot) {
  WordSlot head = {};
  head.length = static_cast<uint8_t>(word.wordLen);
  head.completionLength = static_cast<uint8_t>(word.complLen);
  head.kind = word.kindCode;
  head.language = word.langSource;
  head.score = std::bit_cast<uint32_t>(word.score);
  head.wordIndex = word.wordIndex;
  std::copy_n(word.symbols, kSymbolsInWord, head.symbols);
  WriteSlot(slot++, kLogWord, head);
  for (uint32_t at = kSymbolsInWord; at < word.wordLen; at += kSymbolsContinued) {
    ContinuedSlot rest = {};
    std::copy_n(word.symbols + at, std::min(kSymbolsContinued, kAwMaxWord - at), rest.symbols);
    WriteSlot(slot++, kLogWordContinued, rest);
  }
  return slot;
}

uint32_t HashOfContext(const RN5AWLingCmnInfo* cmn) {
  constexpr uint32_t kWordStart = 0xB7;
  uint32_t hash = 0;
  for (const RN5AWContextWord& word : cmn->context.words) {
    hash = Hash(word.symbols, std::min<uint32_t>(word.length, kAwMaxWord), HashUnit(hash, kWordStart));
  }
  return hash;
}

// Takes the slots behind the newest word's and frees whoever had them.
RN5WordHistoryEntry* OpenEntry(RN5WordSymbInfo* info, uint32_t slots) {
  const RN5WordHistoryEntry& newest = info->history[(info->historyHead + kWordHistorySize - 1) % kWordHistorySize];
  uint32_t first = newest.firstSlot == kFreeHistoryEntry ? 0 : uint32_t{newest.firstSlot} + newest.slotCount;
  if (first + slots > kInputLogSize) first = 0;
  for (RN5WordHistoryEntry& entry : info->history) {
    if (entry.firstSlot == kFreeHistoryEntry) continue;
    if (entry.firstSlot < first + slots && entry.firstSlot + uint32_t{entry.slotCount} > first) {
      entry.firstSlot = kFreeHistoryEntry;
    }
  }
  RN5WordHistoryEntry* entry = &info->history[info->historyHead % kWordHistorySize];
  *entry = {};
  entry->firstSlot = static_cast<uint16_t>(first);
  entry->slotCount = static_cast<uint16_t>(slots);
  info->historyHead = static_cast<uint16_t>((info->historyHead + 1) % kWordHistorySize);
  return entry;
}

// ---- Reading ----

void AppendToList(RN5AWLingCmnInfo* cmn, const RN5AWCandWord& word) {
  RN5AWSelList& list = *cmn->selList;
  if (list.count == list.capacity) return;
  list.order[list.count] = list.count;
  list.records[list.count++] = word;
}

void RestoreWords(RN5AWLingCmnInfo* cmn, const RN5WordHistoryEntry& entry) {
  const RN5InputLogSlot* slot = cmn->wordSymbInfo->inputLog + entry.firstSlot;
  const RN5InputLogSlot* const end = slot + entry.slotCount;
  for (; slot != end; ++slot) {
    if (slot->kind != kLogWord) continue;
    const WordSlot head = ReadSlot<WordSlot>(*slot);
    RN5AWCandWord word;
    _RN5AWBlankWord(&word);
    word.wordLen = std::min<uint16_t>(head.length, kAwMaxWord);
    word.complLen = head.completionLength;
    word.isExact = word.complLen == 0;
    word.kindCode = head.kind;
    word.langSource = head.wordIndex == 0 ? uint8_t{1} : head.language;
    word.wordIndex = head.wordIndex;
    word.score = word.finalScore = std::bit_cast<float>(uint32_t{head.score});
    std::copy_n(head.symbols, kSymbolsInWord, word.symbols);
    for (uint32_t at = kSymbolsInWord; at < word.wordLen && slot + 1 != end; at += kSymbolsContinued) {
      const ContinuedSlot rest = ReadSlot<ContinuedSlot>(*++slot);
      std::copy_n(rest.symbols, std::min(kSymbolsContinued, kAwMaxWord - at), word.symbols + at);
    }
    AppendToList(cmn, word);
  }
}

// The chosen word comes first, behind the word as it was typed.
void RestoreList(RN5AWLingCmnInfo* cmn, const RN5WordHistoryEntry& entry) {
  RestoreWords(cmn, entry);
  const RN5AWSelList& list = *cmn->selList;
  cmn->build.exactIndex = entry.exactIndex;
  cmn->build.defaultIndex = std::min<uint32_t>(entry.defaultIndex, list.count ? list.count - 1 : 0);
  if (entry.selectedIndex >= list.count) return;
  const uint32_t front = entry.selectedIndex != 0 && IsPinned(*SelLstWordAt(list, 0)) ? 1 : 0;
  _RN5AWSelLstMoveEntry(cmn, front, entry.selectedIndex);
  cmn->build.defaultIndex = front;
}

void ListOnly(RN5AWLingInfo* ling, const RN5SymbWord& word) {
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  RN5AWCandWord only;
  _RN5AWWordInitFrom(&word, &only);
  only.kindCode = kKindExplicit;
  only.score = only.finalScore = 1;
  only.langSource = 1;
  only.isExact = 1;
  AppendToList(cmn, only);
  cmn->build.defaultIndex = 0;
}

}  // namespace

void _RN5AWNoteHistory(RN5AWLingInfo* ling, uint32_t index, uint32_t flag) {
  const RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  const RN5AWSelList& list = *cmn->selList;
  RN5WordSymbInfo* info = cmn->wordSymbInfo;
  const uint32_t words = std::max(index + 1, std::min(list.count, kFewestWords));
  uint32_t slots = info->count + SlotsOfTrace(cmn);
  for (uint32_t i = 0; i < words; ++i) slots += SlotsOfWord(SelLstWordAt(list, i)->wordLen);
  if (slots > kInputLogSize) return;

  const RN5AWCandWord& chosen = *SelLstWordAt(list, index);
  RN5WordHistoryEntry* entry = OpenEntry(info, slots);
  entry->wordHash = Hash(chosen.symbols, chosen.wordLen);
  entry->contextHash = HashOfContext(cmn);
  entry->language = info->secondaryActive;
  entry->exactIndex = static_cast<uint8_t>(std::min(cmn->build.exactIndex, 255u));
  entry->defaultIndex = static_cast<uint8_t>(std::min(cmn->build.defaultIndex, 255u));
  entry->selectedIndex = static_cast<uint8_t>(index);
  entry->selectionFlag = flag != 0;
  RN5InputLogSlot* slot = info->inputLog + entry->firstSlot;
  for (uint32_t i = 0; i < info->count; ++i) _RN5AWSnapshotSymbol(slot++, info->symbols[i]);
  slot = WriteTrace(cmn, slot);
  for (uint32_t i = 0; i < words; ++i) slot = WriteWord(*SelLstWordAt(list, i), slot);
}

uint32_t _RN5AWReselectFind(const RN5WordSymbInfo* info, const uint16_t* symbols, uint32_t length) {
  return FindCommittedWord(info, Hash(symbols, length), 0) != nullptr;
}

uint32_t RN5AWReselectWord(RN5AWLingInfo* ling, RN5KDBInfo* kdb, const uint16_t* symbols, uint32_t length,
                           uint8_t* count, uint8_t* defaultIndex, uint8_t* wasDefault, uint8_t* found) {
  if (const uint32_t status = _RN5AW_SysBasicCheck(ling)) return status;
  if (!count || !defaultIndex || !symbols) return kRn5NullArgument;
  if (const uint32_t status = _RN5KDB_BasicCheck(kdb, true)) return status;
  if (length == 0 || length > kAwMaxWord) return kRn5IndexPastEnd;
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  RN5WordSymbInfo* info = cmn->wordSymbInfo;
  RN5SymbWord word = {};
  word.length = static_cast<uint16_t>(length);
  std::copy_n(symbols, length, word.symbols);
  uint16_t index = 0;
  if (const uint32_t status = _RN5KDB_ReprocessForReselect(kdb, symbols, length, HashOfContext(cmn), &index)) {
    return status;
  }
  const RN5WordHistoryEntry* entry = index == kNoHistoryEntry ? nullptr : &info->history[index];

  _RN5AWSelLstSetup(ling, 0, 0);
  _RN5AWReselectSetup(ling);
  cmn->change.inputReplaced = cmn->change.dirty = cmn->change.changed = 0;
  if (cmn->selList->secondMode == 3) cmn->selList->secondMode = 1;
  if (entry) {
    RestoreList(cmn, *entry);
  } else {
    ListOnly(ling, word);
  }
  *count = static_cast<uint8_t>(std::min(cmn->selList->count, 255u));
  *defaultIndex = static_cast<uint8_t>(std::min(cmn->build.defaultIndex, 255u));
  if (wasDefault) *wasDefault = !entry || (entry->selectedIndex == entry->defaultIndex && !entry->selectionFlag);
  if (found) *found = entry != nullptr;
  return kRn5Ok;
}
