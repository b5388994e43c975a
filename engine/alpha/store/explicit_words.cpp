/*
 * Holds words back until the host agrees to them, then enters them as confirmed words.
 * _RN5AW_DLM_RequestExplicitAdd puts the word in a ring of entries, asks through the registered
 * callback, and keeps the hash of a refused word in a second ring. The functions that add recent
 * words find entries still pending in the first ring, by sequence number or all at once, and hand
 * them to Learn. Both rings are part of the store state and overwrite their oldest entry when they
 * are full.
 */
#include "engine/alpha/store/explicit_words.h"

#include <algorithm>
#include <iterator>

#include "engine/alpha/store/learning.h"
#include "engine/alpha/store/room.h"

namespace {

// A length of 0 marks a slot of the ring that was never filled or has been reset.
bool IsPending(const RN5AWExplicitAdd& entry) { return entry.length != 0 && !entry.learned; }

uint32_t Ask(RN5AWLingInfo* ling, RN5AWStoreRequest* request) {
  RN5AWStoreState& state = ling->lingCmnInfo->store;
  // A counter and not a flag, as the host may call back into the store and cause another question
  // before the first is answered.
  ++state.askDepth;
  const uint32_t status = state.ask(state.askData, request, &state);
  --state.askDepth;
  return status;
}

// A word of the application belongs to the place that it was written in.
void LinkToApplication(RN5AWLingInfo* ling, uint16_t id) {
  const RN5AWApplicationContext& application = ling->lingCmnInfo->applicationContext;
  // With an empty context _RN5AW_DLM_LearnLinks stops after the link to the application item, so
  // no word sequence is learned here.
  const ContextList nothing = {};
  for (uint32_t item = 0; item < application.count; ++item) _RN5AW_DLM_LearnLinks(ling, id, nothing, item, 1);
}

uint32_t Learn(RN5AWLingInfo* ling, RN5AWExplicitAdd* entry) {
  // Set before the word is entered: a call that comes back in from the host meanwhile doesn't
  // learn it twice. It also means that a word that fails is not tried again.
  entry->learned = 1;
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  _RN5AW_DLM_MakeRoom(cmn, 1);
  const uint16_t id =
      EnterWord(ling, {entry->text, entry->length, entry->category, entry->language, 1, kConfirmedWord});
  if (id == kNone) return kRn5Failed;
  if (entry->category == kApplicationCategory) LinkToApplication(ling, id);
  return kRn5Ok;
}

// The word may have been asked about for several categories.
uint32_t LearnAll(RN5AWLingInfo* ling, uint32_t hash) {
  uint32_t status = kRn5Ok;
  for (RN5AWExplicitAdd& entry : ling->lingCmnInfo->store.explicitAdds) {
    if (!IsPending(entry) || entry.hash != hash) continue;
    // A failure doesn't stop the others; the status of the last one that failed is returned.
    if (const uint32_t failed = Learn(ling, &entry)) status = failed;
  }
  return status;
}

}  // namespace

uint32_t RN5AWDLMRegisterForRequests(RN5AWLingInfo* ling, RN5AWRequestCallback ask, void* data) {
  if (const uint32_t status = CheckStore(ling)) return status;
  ling->lingCmnInfo->store.ask = ask;
  ling->lingCmnInfo->store.askData = data;
  return kRn5Ok;
}

uint32_t RN5AWDLMExplicitLearningAddRecentWord(RN5AWLingInfo* ling, uint32_t sequence) {
  if (const uint32_t status = CheckStoreChange(ling)) return status;
  for (const RN5AWExplicitAdd& entry : ling->lingCmnInfo->store.explicitAdds) {
    // The sequence number picks one entry, but its hash then takes along the pending entries of
    // the same word. A number that was overwritten in the ring or already learned ends in
    // kRn5OutOfRange.
    if (entry.sequence == sequence && IsPending(entry)) return LearnAll(ling, entry.hash);
  }
  return kRn5OutOfRange;
}

uint32_t RN5AWDLMExplicitLearningAddLastWord(RN5AWLingInfo* ling) {
  if (const uint32_t status = CheckStore(ling)) return status;
  return RN5AWDLMExplicitLearningAddRecentWord(ling, ling->lingCmnInfo->store.lastSequence);
}

uint32_t RN5AWDLMExplicitLearningAddAllRecentWords(RN5AWLingInfo* ling) {
  if (const uint32_t status = CheckStoreChange(ling)) return status;
  uint32_t status = kRn5Ok;
  for (RN5AWExplicitAdd& entry : ling->lingCmnInfo->store.explicitAdds) {
    if (!IsPending(entry)) continue;
    if (const uint32_t failed = Learn(ling, &entry)) status = failed;
  }
  return status;
}

void ResetExplicitWords(RN5AWLingCmnInfo* cmn) {
  RN5AWStoreState& state = cmn->store;
  std::fill(std::begin(state.denied), std::end(state.denied), 0u);
  std::fill(std::begin(state.explicitAdds), std::end(state.explicitAdds), RN5AWExplicitAdd{});
  // `lastSequence` goes on counting, so a number that the host still holds can't match a later
  // entry.
  state.nextDenied = state.nextExplicitAdd = 0;
}

void _RN5AW_DLM_ResetDeniedExplicitAddHistory(RN5AWLingInfo* ling) { ResetExplicitWords(ling->lingCmnInfo); }

bool _RN5AW_DLM_RequestExplicitAdd(RN5AWLingInfo* ling, const uint16_t* word, uint32_t length, uint32_t category,
                                   uint32_t language) {
  RN5AWStoreState& state = ling->lingCmnInfo->store;
  const uint32_t hash = _RN5AW_DLM_HashWord(word, length);
  // Only the hash is compared, so a refusal holds for the word in all categories and languages,
  // until the ring overwrites it.
  if (std::find(std::begin(state.denied), std::end(state.denied), hash) != std::end(state.denied)) return false;
  // Has to be found out before the next slot is filled, as that slot may hold the earlier entry of
  // this very word.
  const bool asked =
      std::any_of(std::begin(state.explicitAdds), std::end(state.explicitAdds),
                  [&](const RN5AWExplicitAdd& entry) { return entry.length != 0 && entry.hash == hash; });
  RN5AWExplicitAdd& entry = state.explicitAdds[state.nextExplicitAdd];
  state.nextExplicitAdd = (state.nextExplicitAdd + 1) % kExplicitAdds;
  entry = {};
  entry.category = static_cast<uint16_t>(category);
  entry.language = static_cast<uint16_t>(language);
  entry.sequence = ++state.lastSequence;
  entry.hash = hash;
  entry.length = static_cast<uint16_t>(length);
  std::copy_n(word, length, entry.text);
  // Without a callback the entry stays pending and the answer is false; the host can still add the
  // word by its sequence number. With one, a word that is already in the ring passes without a
  // second question.
  if (!asked || !state.ask) {
    RN5AWStoreRequest request = {};
    request.type = kAskLearnWord;
    request.category = entry.category;
    request.language = entry.language;
    request.length = entry.length;
    std::copy_n(word, length, request.text);
    request.sequence = entry.sequence;
    if (!state.ask || Ask(ling, &request) != kRn5Ok) return false;
    if (request.answer == 0) {
      state.denied[state.nextDenied] = hash;
      state.nextDenied = (state.nextDenied + 1) % kDeniedWords;
      return false;
    }
  }
  entry.learned = 1;
  return true;
}

bool AskForFewerCategoryWords(RN5AWLingInfo* ling, uint32_t category, uint32_t language) {
  if (!ling->lingCmnInfo->store.ask) return false;
  RN5AWStoreRequest request = {};
  request.type = kAskTooManyCategoryWords;
  request.category = static_cast<uint16_t>(category);
  request.language = static_cast<uint16_t>(language);
  // A callback that fails counts as a refusal.
  return Ask(ling, &request) == kRn5Ok && request.answer != 0;
}
