// Forgets words: what the user deletes, and what is passed over again and again.
#include <algorithm>

#include "engine/alpha/records/word_kinds.h"
#include "engine/alpha/store/learning.h"
#include "engine/alpha/store/room.h"
#include "engine/alpha/store/sent_events.h"
#include "engine/alpha/store/word_forms.h"
#include "engine/alpha/store/word_shapes.h"
#include "engine/core/symbols/class.h"

namespace {

// The word itself, or as it is written in the other case.
bool IsInEitherCase(const StoreBuffer& store, const StoredWord& word, const uint16_t* text, uint32_t length) {
  // Has to come first, since the comparison below reads `length` units of the stored text.
  if (word.length != length) return false;
  const Le16* stored = store.text + word.text;
  // Each symbol is compared by itself, so words in mixed case match too, whichever letters differ
  // in case.
  return std::equal(text, text + length, stored,
                    [](uint16_t a, uint16_t b) { return a == b || _RN5_SymToOtherCase(a, 0) == b; });
}

bool IsRejectable(const StoredWord& word) { return word.kind >= kLeastRejected && word.kind < kConfirmedWord; }

// Every form of a passed-over candidate that was seen only once.
bool DemoteText(RN5AWLingInfo* ling, const uint16_t* text, uint32_t length) {
  const RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  const StoreBuffer& store = StoreOf(cmn);
  const uint32_t folded = _RN5AW_DLM_HashWordFolded(text, length);
  bool deleted = false;
  // Goes from the last word to the first because DemoteWord may delete the one in hand, and the
  // words still to be visited stand before it. The folded hash is a quick first test;
  // IsInEitherCase then compares the symbols, as different words can share a hash.
  for (uint32_t i = store.wordCount; i > 0; --i) {
    const StoredWord& word = store.words[i - 1];
    if (word.folded != folded || !IsRejectable(word) || word.count > 1 || !IsBuiltIn(word.category)) continue;
    if (!IsLanguageInForce(cmn, word.language) || !IsInEitherCase(store, word, text, length)) continue;
    deleted |= !_RN5AW_DLM_DemoteWord(ling, word.id);
  }
  return deleted;
}

// Offered as the store has it.
bool IsOffered(const RN5AWCandWord& word) {
  return BaseKind(word) == kKindModel && !IsCorrected(word) && word.complLen == 0 && word.prefixLen == 0;
}

}  // namespace

// Deletes the matching words of the built-in categories and leaves one kDeletedWord record for
// kAnyLanguage in their place.
uint32_t _RN5AW_DLM_DeleteWordText(RN5AWLingInfo* ling, const uint16_t* word, uint32_t length) {
  constexpr uint32_t kAlsoLonger = 5;  // keeps away words that begin with it, once it is raised further
  if (!word) return kRn5NullArgument;
  if (length < 1 || length > kAwMaxWord) return kRn5OutOfRange;
  if (!MayBeStored(word, length)) return kRn5SymbolNotAllowed;
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  // Sent while the records still exist, before they are deleted below.
  SendDeleted(ling, word, length);
  _RN5AW_DLM_NoteChange(cmn);
  const StoreBuffer& store = StoreOf(cmn);
  const uint32_t folded = _RN5AW_DLM_HashWordFolded(word, length);
  bool known = true;
  DeleteWords(cmn, [&](const StoredWord& stored) {
    const bool same =
        stored.folded == folded && IsBuiltIn(stored.category) && IsInEitherCase(store, stored, word, length);
    // Turns false as soon as one match is neither known elsewhere nor already deleted. A learned
    // word thus leaves a record with a count of 1; with no match at all it stays true and the
    // count is 5.
    known &= !same || stored.kind == kKnownElsewhere || stored.kind == kDeletedWord;
    return same;
  });
  _RN5AW_DLM_MakeRoom(cmn, 1);
  CreateStoredWord(cmn, {word, length, known ? kAlsoLonger : 1, kUserCategory, kAnyLanguage, kDeletedWord});
  return kRn5Ok;
}

uint32_t RN5AWDLMDeleteWord(RN5AWLingInfo* ling, const uint16_t* word, uint32_t length) {
  if (const uint32_t status = CheckStoreChange(ling)) return status;
  RN5AWWordForm form;
  // The same limits are checked again in DeleteWordText, but the alternate form is looked up
  // before that. Only the status for the word as given is returned.
  if (word && length >= 1 && length <= kAwMaxWord &&
      _RN5AW_DLM_GetAlternateForm(ling, word, length, CurrentLanguage(ling->lingCmnInfo), &form)) {
    _RN5AW_DLM_DeleteWordText(ling, form.text, form.length);
  }
  return _RN5AW_DLM_DeleteWordText(ling, word, length);
}

// Returns true while the record is still there, also when its kind can't be rejected, and false
// when there is none or it was just deleted. Callers prune the contexts on false.
bool _RN5AW_DLM_DemoteWord(RN5AWLingInfo* ling, uint32_t id) {
  constexpr int kLeast = -10;
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  StoredWord* word = WordOfId(StoreOf(cmn), id);
  if (!word || !IsRejectable(*word)) return word != nullptr;
  SendKind(ling, kSyncWordRejected, *word);
  // Looked up again because sending the event may run the host's callback, after which the old
  // pointer may no longer hold.
  word = WordOfId(StoreOf(cmn), id);
  word->kind = static_cast<int8_t>(word->kind - 1);
  // A kind of -9 sinks to -10 and stays; one of -10 sinks to -11 and the word goes.
  if (word->kind >= kLeast) return true;
  _RN5AW_DLM_DeleteRecord(cmn, id);
  return false;
}

void _RN5AW_DLM_NoteRejectedCandidates(RN5AWLingInfo* ling, uint32_t selected) {
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  if (!_RN5AWHasLanguageModel(cmn) || ReportsChange(cmn)) return;
  const RN5AWSelList& list = *cmn->selList;
  bool deleted = false;
  for (uint32_t i = 0; i < list.count; ++i) {
    const RN5AWCandWord& word = *SelLstWordAt(list, i);
    // A `selected` outside the list matches no candidate, so every offered one counts as passed
    // over.
    if (i == selected || !IsOffered(word)) continue;
    deleted |= DemoteText(ling, word.symbols, word.wordLen);
    RN5AWWordForm form;
    if (_RN5AW_DLM_GetAlternateForm(ling, word.symbols, word.wordLen, CurrentLanguage(cmn), &form)) {
      deleted |= DemoteText(ling, form.text, form.length);
    }
  }
  // Pruned once after the loop, not for each deleted word.
  if (deleted) _RN5AW_DLM_PruneAllContexts(cmn);
}
