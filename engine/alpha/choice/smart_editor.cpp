/*
 * Finds words in a text that fit their surroundings worse than another candidate does, and ranks
 * the candidates of a single word by its context. RN5AWSmartEditorCheckText notes the text;
 * RN5AWSmartEditorFindNextError then reads it in batches, collects candidates for each word and
 * picks the best-scoring way through the batch. Words for which that way leaves the first
 * candidate are reported one by one, and RN5AWSmartEditorSelListGetWord reads the candidates of
 * the one reported last. The state between these calls lies in the shared editor record.
 * RN5AWSmartReselect works without it: it restores the list of one word and reorders it by the
 * words before and behind.
 */
#include "engine/alpha/choice/smart_editor.h"

#include <algorithm>
#include <limits>

#include "engine/alpha/candidates/sel_list.h"
#include "engine/alpha/choice/word_history.h"
#include "engine/alpha/database/image.h"
#include "engine/alpha/database/lookup.h"
#include "engine/alpha/learned/context_database.h"
#include "engine/alpha/records/call_checks.h"
#include "engine/alpha/records/context_words.h"
#include "engine/alpha/records/word_kinds.h"
#include "engine/alpha/store/kept_context.h"
#include "engine/alpha/store/path_score.h"
#include "engine/core/symbols/class.h"

namespace {

// ---- The candidates of a word ----

RN5AWEditorCandidate CandidateOf(const RN5AWCandWord& word) {
  RN5AWEditorCandidate candidate = {};
  const bool substituted = word.substLen != 0;
  if (word.refused) candidate.mark = kEditorRefused;
  // Comes after the refused mark and overrides it, since the text copied below is then the
  // substitution and not the word.
  if (substituted) candidate.mark = kEditorSubstituted;
  candidate.kind = KindOf(word);
  candidate.source = word.sourceTag;
  candidate.wordIndex = word.wordIndex;
  candidate.weight = word.finalScore;
  candidate.length = static_cast<uint8_t>(std::min<uint32_t>(substituted ? word.substLen : word.wordLen, kAwMaxWord));
  std::copy_n(substituted ? word.substSymbols : word.symbols, candidate.length, candidate.text);
  return candidate;
}

// The sole candidate of a word for which no list could be restored: the text as it stands, with
// full weight. The length must not exceed kAwMaxWord, which ReadBatch sees to.
RN5AWEditorCandidate Itself(RN5AWLingInfo* ling, const uint16_t* text, uint32_t length) {
  RN5AWEditorCandidate candidate = {};
  candidate.weight = 1;
  candidate.length = static_cast<uint8_t>(length);
  std::copy_n(text, length, candidate.text);
  uint8_t exact = 0;
  uint8_t allLower = 0;
  const uint32_t found = _RN5AWLdbFindWordIndex(ling, ling->lingCmnInfo->primaryLanguage, kLookupEndings, text, length,
                                                &candidate.wordIndex, &exact, &allLower);
  // Known words are numbered one higher than the lookup gives them.
  candidate.wordIndex = found == kRn5WordFound ? candidate.wordIndex + 1 : kLdbUnknownWord;
  return candidate;
}

// How many words of a restored list may compete: none but the first where the user chose on purpose.
uint32_t Competing(const RN5AWSelList& list, uint8_t wasDefault) {
  if (list.count == 0) return 0;
  const RN5AWCandWord& first = *SelLstWordAt(list, 0);
  const bool mark = first.wordLen == 1 && _RN5SymbolClassIsOne(first.symbols[0]);
  // With one candidate there is nothing to choose, so such a word can't be reported, but it still
  // counts as context for its neighbours.
  return !wasDefault || mark ? 1 : std::min(list.count, kEditorCandidates);
}

uint32_t ReadWord(RN5AWLingInfo* ling, RN5KDBInfo* kdb, RN5AWEditorWord* word) {
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  const uint16_t* text = cmn->editor.text + word->start;
  // The context is that of the text before this word, so it has to be set anew before the word is
  // reselected.
  RN5AWFillContextBuffer(ling, cmn->editor.text, word->start);
  uint8_t count = 0;
  uint8_t defaultIndex = 0;
  uint8_t wasDefault = 0;
  uint8_t found = 0;
  const uint32_t status = RN5AWReselectWord(ling, kdb, text, word->length, &count, &defaultIndex, &wasDefault, &found);
  if (status != kRn5Ok) return status;
  const uint32_t competing = found ? Competing(*cmn->selList, wasDefault) : 0;
  for (uint32_t i = 0; i < competing; ++i) word->candidates[i] = CandidateOf(*SelLstWordAt(*cmn->selList, i));
  if (competing == 0) word->candidates[0] = Itself(ling, text, word->length);
  // At least one candidate, so that each way through the batch has something to pass through at
  // this word.
  word->count = static_cast<uint8_t>(std::max(competing, 1u));
  for (uint8_t i = 0; i < kEditorCandidates; ++i) word->order[i] = i;
  return kRn5Ok;
}

uint32_t ReadBatch(RN5AWLingInfo* ling, RN5KDBInfo* kdb) {
  RN5AWEditorState& editor = ling->lingCmnInfo->editor;
  RN5AWTextWords words = {editor.text, editor.length, editor.position};
  // The last word of the former batch is saved before its place is overwritten, so that the first
  // new word is still judged by what precedes it.
  if (editor.count != 0) editor.before = editor.words[editor.count - 1];
  editor.count = 0;
  editor.current = -1;
  uint32_t length = 0;
  for (RN5AWEditorWord word = {}; editor.count < kEditorWords; word = {}) {
    if (_RN5AWScanBufNextWord(&words, &word.start, &length) != kRn5Ok) break;
    // Moved on before the word is examined, so the next batch starts behind it even if it is too
    // long or can't be read.
    editor.position = words.position;
    if (length > kAwMaxWord) continue;
    word.length = static_cast<uint16_t>(length);
    if (const uint32_t status = ReadWord(ling, kdb, &word)) return status;
    editor.words[editor.count++] = word;
  }
  RN5ClearAllSymbs(ling->lingCmnInfo->wordSymbInfo);
  return kRn5Ok;
}

// ---- The best way through them ----

// The text between two words says whether the second one follows the first at all.
void TakeContextWith(RN5AWLingCmnInfo* cmn, const RN5AWEditorWord& before, const RN5AWEditorCandidate& candidate,
                     uint32_t start) {
  const RN5AWEditorState& editor = cmn->editor;
  uint16_t text[kAwContextText];
  // The text between the words is cut to what leaves room for the longest candidate. With the word
  // before at 10, 3 long, and the next at 14, it is 14 - 10 - 3 = 1 symbol. `start` must not lie
  // before the end of that word, or the subtraction wraps around.
  const uint32_t behind = std::min(start - before.start - before.length, kAwContextText - kAwMaxWord);
  // What room is left goes to the text right before the word, so the whole never exceeds the
  // buffer.
  const uint32_t front = std::min(before.start, kAwContextText - behind - candidate.length);
  uint16_t* end = std::copy_n(editor.text + (before.start - front), front, text);
  end = std::copy_n(candidate.text, candidate.length, end);
  end = std::copy_n(editor.text + (start - behind), behind, end);
  _RN5AWTakeContext(cmn, text, static_cast<uint32_t>(end - text));
}

// The best way that ends in one candidate: its sum so far, and where it came from.
struct Path {
  float score;
  uint8_t previous;  // candidate of the word before
};

// What a candidate adds to a way that the context ends.
float Step(RN5AWLingInfo* ling, const RN5AWEditorCandidate& candidate) {
  // Each way through a batch has the same number of steps, so this common factor changes the sums
  // but not which way wins.
  constexpr float kStep = 0.999f;
  // A substitution that the caller trusts is scored with weight 1 in place of its score in the
  // list.
  const bool trusted = ling->lingCmnInfo->editor.trustsShortcuts && candidate.mark == kEditorSubstituted;
  return kStep * _RN5AW_DLM_ScorePath(ling, candidate.text, candidate.length, trusted ? 1 : candidate.weight);
}

// The end of the text, or of what is looked at together, counts like a word.
RN5AWEditorCandidate FullStop() {
  RN5AWEditorCandidate stop = {};
  stop.weight = 1;
  stop.length = 1;
  stop.text[0] = '.';
  return stop;
}

// Keeps the best way to each candidate of each word.
void ScorePaths(RN5AWLingInfo* ling, Path (*paths)[kEditorCandidates]) {
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  const RN5AWEditorState& editor = cmn->editor;
  // The context is replaced for each way tried below, hence this is held for the whole function.
  const KeptContext kept(cmn);
  for (uint32_t i = 0; i < editor.count; ++i) {
    const RN5AWEditorWord& word = editor.words[i];
    // Lower than a finite score, so the first way tried is taken.
    for (uint32_t c = 0; c < word.count; ++c) paths[i][c] = {-std::numeric_limits<float>::infinity(), 0};
    const RN5AWEditorWord& before = i == 0 ? editor.before : editor.words[i - 1];
    // A first word with nothing before it still needs one pass, which takes the plain text as its
    // context.
    for (uint32_t p = 0; p < std::max<uint32_t>(before.count, 1); ++p) {
      if (before.count == 0) {
        _RN5AWTakeContext(cmn, editor.text, word.start);
      } else {
        // Only the word directly before is swapped for its candidate; what lies further back stays
        // as written. A step thus depends on two neighbours alone, which is why the best way to
        // each candidate is enough to keep.
        TakeContextWith(cmn, before, before.candidates[p], word.start);
      }
      for (uint32_t c = 0; c < word.count; ++c) {
        // If two ways stand at -2 and -3 and their steps add -4 and -1.5, the sums are -6 and
        // -4.5, and the second is kept. On a tie the earlier one stays. The first word starts from
        // 0, whatever the former batch scored.
        const float score = (i == 0 ? 0 : paths[i - 1][p].score) + Step(ling, word.candidates[c]);
        if (score > paths[i][c].score) paths[i][c] = {score, static_cast<uint8_t>(p)};
      }
    }
  }
  const RN5AWEditorWord& last = editor.words[editor.count - 1];
  const RN5AWEditorCandidate stop = FullStop();
  for (uint32_t c = 0; c < last.count; ++c) {
    // No text lies between the last word and the stop, so the context ends right with the
    // candidate.
    TakeContextWith(cmn, last, last.candidates[c], last.start + last.length);
    paths[editor.count - 1][c].score += Step(ling, stop);
  }
}

// The more the sources of two words in a row are to be trusted, the surer the correction.
uint32_t Confidence(const RN5AWEditorWord& word, const RN5AWEditorWord* next) {
  constexpr uint32_t kHighest = 0xFFFFFFFF;
  constexpr uint32_t kParts = 16;
  const auto trust = [](const RN5AWEditorWord& w) { return uint64_t{w.candidates[w.order[0]].source} + 1; };
  // One sixteenth of the range, 0x0FFFFFFF, times both trusts. Sources 3 and 1 give 4 * 2 = 8
  // parts, or 0x7FFFFFF8; more than 16 parts are cut to the highest value. The product is taken in
  // 64 bits because it can exceed 32.
  const uint64_t confidence = kHighest / kParts * trust(word) * (next ? trust(*next) : 1);
  return static_cast<uint32_t>(std::min<uint64_t>(confidence, kHighest));
}

// The word as it stands is no correction, even where the list has what was typed before it.
bool Corrects(const RN5AWEditorState& editor, const RN5AWEditorWord& word, const RN5AWEditorCandidate& candidate) {
  return candidate.length != word.length ||
         !std::equal(candidate.text, candidate.text + candidate.length, editor.text + word.start);
}

// Needs at least one word in the batch. Scores go forward through the words, then the choice is
// traced from the last word back to the first.
void _RN5AWSmartEditFindBestPath(RN5AWLingInfo* ling) {
  RN5AWEditorState& editor = ling->lingCmnInfo->editor;
  Path paths[kEditorWords][kEditorCandidates];
  ScorePaths(ling, paths);
  const Path* last = paths[editor.count - 1];
  uint32_t chosen =
      static_cast<uint32_t>(std::max_element(last, last + editor.words[editor.count - 1].count,
                                             [](const Path& a, const Path& b) { return a.score < b.score; }) -
                            last);
  for (uint32_t i = editor.count; i > 0; --i) {
    RN5AWEditorWord& word = editor.words[i - 1];
    const uint8_t previous = paths[i - 1][chosen].previous;
    // The chosen candidate moves to the front and the others keep their order: with 2 chosen, 0 1
    // 2 3 becomes 2 0 1 3. This relies on the plain order that ReadWord leaves.
    std::rotate(word.order, word.order + chosen, word.order + chosen + 1);
    word.isError = chosen != 0 && Corrects(editor, word, word.candidates[chosen]);
    chosen = previous;
  }
  for (uint32_t i = 0; i < editor.count; ++i) {
    const RN5AWEditorWord* next = i + 1 < editor.count ? &editor.words[i + 1] : nullptr;
    // Reads the front of both orders, so it comes after the choice is made. Words that are no
    // errors keep the 0 they were created with.
    if (editor.words[i].isError) editor.words[i].confidence = Confidence(editor.words[i], next);
  }
}

// Goes on behind the word reported last; `current` is -1 in a fresh batch, so that one starts at
// 0. When no error is left, `current` stays as it is and the caller reads the next batch.
bool NextInBatch(RN5AWEditorState* editor) {
  for (uint32_t i = static_cast<uint32_t>(editor->current + 1); i < editor->count; ++i) {
    if (!editor->words[i].isError) continue;
    editor->current = static_cast<int32_t>(i);
    return true;
  }
  return false;
}

// ---- One word ----

// How well the words behind go with the candidate, which the context ends with.
float ScoreFollowing(RN5AWLingInfo* ling, RN5AWTextWords words) {
  constexpr uint32_t kMost = 6;
  float score = 0;
  uint32_t start = 0;
  uint32_t length = 0;
  // Looks at six words at most and stops at one that is too long. Each is scored first and then
  // joins the context for the one after it. `words` is a copy, so every candidate starts from the
  // same place.
  for (uint32_t i = 0; i < kMost && _RN5AWScanBufNextWord(&words, &start, &length) == kRn5Ok; ++i) {
    if (length > kAwMaxWord) break;
    score += _RN5AW_DLM_ScorePath(ling, words.text + start, length, 1);
    _RN5AWPushContextWord(words.text + start, length, 0, ling->lingCmnInfo->context.words);
  }
  return score;
}

float ScoreCandidate(RN5AWLingInfo* ling, const RN5AWCandWord& word, const RN5AWTextWords& following) {
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  // Pushing the candidate and the words behind it alters the context, while the next candidate has
  // to be scored from the same start.
  const KeptContext kept(cmn);
  // A score of 0 or less enters as 1e-32, so the weight stays positive.
  const float own = _RN5AW_DLM_ScorePath(ling, word.symbols, word.wordLen, std::max(word.finalScore, 1e-32f));
  _RN5AWPushContextWord(word.symbols, word.wordLen, 0, cmn->context.words);
  return own + ScoreFollowing(ling, following);
}

uint32_t CheckDatabase(RN5AWLingInfo* ling) {
  if (const uint32_t status = _RN5AW_SysBasicCheck(ling)) return status;
  _RN5AWLdbEnsureLanguage(ling, ling->lingCmnInfo->primaryLanguage);
  // Whether the language could be readied is read from the marker, not from a returned status.
  return ling->ldbMarker == kRn5InitMarker ? kRn5Ok : kRn5DatabaseNotReady;
}

}  // namespace

uint32_t RN5AWSmartEditorCheckText(RN5AWLingInfo* ling, const uint16_t* text, uint32_t length,
                                   uint32_t trustsShortcuts) {
  if (const uint32_t status = CheckDatabase(ling)) return status;
  RN5AWEditorState& editor = ling->lingCmnInfo->editor;
  if (!text || length == 0) return kRn5NullArgument;
  // The text is not copied: it must stay valid and unchanged as long as errors are searched for.
  editor.text = text;
  editor.length = length;
  editor.trustsShortcuts = trustsShortcuts != 0;
  // Without a word before, the first word isn't linked to a text checked earlier.
  editor.position = editor.count = editor.before.count = 0;
  editor.current = -1;
  return kRn5Ok;
}

uint32_t RN5AWSmartEditorFindNextError(RN5AWLingInfo* ling, RN5KDBInfo* kdb, uint32_t* start, uint32_t* length,
                                       uint32_t* candidates, uint32_t* confidence, uint8_t* replaced) {
  if (const uint32_t status = CheckDatabase(ling)) return status;
  RN5AWEditorState& editor = ling->lingCmnInfo->editor;
  if (!editor.text) return kRn5NotInitialised;
  if (!start || !length || !candidates || !confidence || !replaced) return kRn5NullArgument;
  if (_RN5AWLdbLmUnavailable(ling)) return kRn5IndexPastEnd;  // nothing to judge by
  // Reads on, batch by batch, until one holds an error or no word is left. An empty batch must end
  // it before the best path is sought, since that looks at the last word.
  while (!NextInBatch(&editor)) {
    if (const uint32_t status = ReadBatch(ling, kdb)) return status;
    if (editor.count == 0) return kRn5IndexPastEnd;
    _RN5AWSmartEditFindBestPath(ling);
  }
  const RN5AWEditorWord& word = editor.words[editor.current];
  *start = word.start;
  *length = word.length;
  *candidates = word.count;
  *confidence = word.confidence;
  *replaced = word.order[0] != 0;
  return kRn5Ok;
}

uint32_t RN5AWSmartEditorSelListGetWord(RN5AWLingInfo* ling, uint32_t index, RN5AWCandWord* word) {
  if (const uint32_t status = CheckDatabase(ling)) return status;
  const RN5AWEditorState& editor = ling->lingCmnInfo->editor;
  if (!editor.text) return kRn5NotInitialised;
  if (!word) return kRn5NullArgument;
  // No error has been found yet, or the search has run past the last one.
  if (editor.current < 0 || static_cast<uint32_t>(editor.current) >= editor.count) return kRn5Failed;
  const RN5AWEditorWord& checked = editor.words[editor.current];
  if (index >= checked.count) return kRn5IndexPastEnd;
  // `index` counts in the order of preference: 0 is the correction, then come the others as the
  // list had them.
  const RN5AWEditorCandidate& candidate = checked.candidates[checked.order[index]];
  // Blanked first, because only length, text and kind are filled in below.
  _RN5AWBlankWord(word);
  word->wordLen = candidate.length;
  std::copy_n(candidate.text, candidate.length, word->symbols);
  word->kindCode = candidate.kind;
  return kRn5Ok;
}

uint32_t RN5AWSmartReselect(RN5AWLingInfo* ling, RN5KDBInfo* kdb, const uint16_t* text, uint32_t length, uint32_t start,
                            uint32_t wordLength, uint8_t* defaultIndex, uint8_t* best) {
  if (const uint32_t status = CheckDatabase(ling)) return status;
  if (!text || !defaultIndex || !best) return kRn5NullArgument;
  // Written without `start + wordLength`, which could overflow. With 10 symbols and a start of 8,
  // a length of 3 fails because 3 > 2.
  if (start > length || wordLength > length - start) return kRn5IndexPastEnd;
  if (wordLength > kAwMaxWord) return kRn5Failed;
  RN5AWFillContextBuffer(ling, text, start);
  uint8_t count = 0;
  const uint32_t status =
      RN5AWReselectWord(ling, kdb, text + start, wordLength, &count, defaultIndex, nullptr, nullptr);
  if (status != kRn5Ok) return status;
  *best = *defaultIndex;
  // Without a language model the list keeps its order and the default counts as the best.
  if (_RN5AWLdbLmUnavailable(ling)) return kRn5Ok;

  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  RN5AWSelList& list = *cmn->selList;
  const RN5AWTextWords following = {text, length, start + wordLength};
  // Kept by slot and not by position, so the scores stay with their words while the order changes.
  float scores[kAwListSlots];  // by slot
  for (uint32_t i = 0; i < list.count; ++i) {
    scores[list.order[i]] = ScoreCandidate(ling, *SelLstWordAt(list, i), following);
  }
  const auto ranksAhead = [&scores](uint32_t a, uint32_t b) { return scores[a] > scores[b]; };
  // Sorts what stands behind the default, best first, and leaves the default and those before it
  // in place. With a default of 1, positions 0 and 1 stay and sorting starts at 2.
  for (uint32_t i = *defaultIndex + 2u; i < list.count; ++i) {  // few, and equal ones stay in their order
    for (uint32_t k = i; k > *defaultIndex + 1u && ranksAhead(list.order[k], list.order[k - 1]); --k) {
      std::swap(list.order[k], list.order[k - 1]);
    }
  }
  // The best may stand anywhere, also before the default. The search starts from the default and
  // asks for a higher score, so the default wins a tie.
  for (uint32_t i = 0; i < list.count; ++i) {
    if (ranksAhead(list.order[i], list.order[*best])) *best = static_cast<uint8_t>(i);
  }
  // The reordered list counts as up to date; RN5AWSelLstPostShift, for one, turns down a list that
  // is marked dirty.
  cmn->change.inputReplaced = cmn->change.dirty = 0;
  return kRn5Ok;
}
