// What remains of a sorted list, and what is remembered of it.
#include <algorithm>
#include <iterator>

#include "engine/alpha/candidates/ranking.h"
#include "engine/alpha/candidates/sel_list.h"
#include "engine/alpha/list/passes.h"
#include "engine/alpha/records/input_checks.h"
#include "engine/alpha/records/word_kinds.h"
#include "engine/core/buffer/touch_model.h"

namespace {

// Thins out a sorted selection list, settles which entry is the default, and stores what the next
// key press needs. OrderList calls RemoveRefused once a default is chosen, then
// SettleSubstitutions, and FinishList last. They share cmn->selList, whose order array holds slots
// of records in ranked order, and cmn->build.defaultIndex, a position in that order that has to
// stay valid as entries move or go. FinishList cuts first, then fills the length cache, the list
// of offered words and the next-letter table.
constexpr uint32_t kFirstPhonetic = 224;

// Walks backwards so that a removal shifts only positions already visited; walking forwards would
// skip the entry behind each removed one.
void RemoveFromEnd(RN5AWLingCmnInfo* cmn, bool (*isOut)(const RN5AWLingCmnInfo*, uint32_t position)) {
  for (uint32_t i = cmn->selList->count; i > 0; --i) {
    if (isOut(cmn, i - 1)) _RN5AWSelLstRemoveEntry(cmn, i - 1);
  }
}

bool IsWordAt(const RN5AWSelList& list, uint32_t position) {
  return position < list.count && !IsExactKind(KindOf(*SelLstWordAt(list, position)));
}

// The second word takes the place of the first; a mere letter of the input doesn't.
bool SkipsFirst(const RN5AWSelList& list) { return IsWordAt(list, 1) && SelLstWordAt(list, 0)->refused; }

// ---- Shortcuts ----

bool SubstitutesFor(const RN5AWCandWord& shortcut, const RN5AWCandWord& word) {
  return shortcut.substLen == word.wordLen &&
         std::equal(word.symbols, word.symbols + word.wordLen, shortcut.substSymbols);
}

// Moves the word up to the shortcut's position, so the shortcut falls in behind it. Clearing
// substLen comes before the early return, so the shortcut becomes an ordinary entry even where
// nothing moves, as when the word already stands ahead.
void JoinShortcut(RN5AWLingCmnInfo* cmn, uint32_t shortcutAt, uint32_t wordAt) {
  const RN5AWSelList& list = *cmn->selList;
  RN5AWCandWord& shortcut = *SelLstWordAt(list, shortcutAt);
  // Read before the move, because afterwards wordAt names another entry.
  const bool chosen = cmn->build.defaultIndex == wordAt;
  shortcut.substLen = 0;
  if (SelLstWordAt(list, wordAt)->priorityClass <= 3 || wordAt < shortcutAt) return;
  // As a stem the shortcut is later trimmed of its completion and dropped if an earlier entry has
  // the same text, both in SettleSubstitutions.
  if (shortcut.priorityClass < 5) {
    shortcut.kindCode = kKindStem;
    shortcut.priorityClass = 1;
  }
  _RN5AWSelLstMoveEntry(cmn, shortcutAt, wordAt);
  if (chosen) cmn->build.defaultIndex = shortcutAt;
}

// ---- Length ----

uint32_t MostShown(const RN5AWListBuild& build) {
  constexpr uint32_t kMostPhonetic = 250;
  const RN5AWLingCmnInfo* cmn = build.cmn;
  if (build.count == 0) return cmn->options.nextWordLimit;
  return LanguageNumber(cmn->primaryLanguage) < kFirstPhonetic ? cmn->selListSize : kMostPhonetic;
}

bool IsKept(const RN5AWCandWord& word) { return IsPinned(word) || IsProtected(word) || KindOf(word) == kKindExplicit; }

// Words that must stay may come late; what is cut is cut before them.
void CutLength(const RN5AWListBuild& build) {
  // Unkept entries go first, from the back. With 12 entries, a limit of 10 and only the last one
  // pinned, positions 10 and 9 go and the pinned word ends at position 9. If too many are kept,
  // the second loop cuts the tail regardless. The limit is at least 1, so a limit of 0 can't empty
  // the list.
  RN5AWLingCmnInfo* cmn = build.cmn;
  const RN5AWSelList& list = *cmn->selList;
  const uint32_t most = std::max(MostShown(build), 1u);
  const auto isKept = [&](uint32_t i) {
    return i == 0 || i == cmn->build.exactIndex || i == cmn->build.defaultIndex || IsKept(*SelLstWordAt(list, i));
  };
  for (uint32_t i = list.count; i > 0 && list.count > most; --i) {
    if (!isKept(i - 1)) _RN5AWSelLstRemoveEntry(cmn, i - 1);
  }
  while (list.count > most) _RN5AWSelLstRemoveEntry(cmn, list.count - 1);
}

void KeepOneSplitWord(RN5AWLingCmnInfo* cmn) {
  const RN5AWSelList& list = *cmn->selList;
  uint32_t first = 0;
  while (first < list.count && !SelLstWordAt(list, first)->fromPieces) ++first;
  // With no split word, first equals the count and the loop doesn't run.
  for (uint32_t i = list.count; i > first + 1; --i) {
    if (SelLstWordAt(list, i - 1)->fromPieces) _RN5AWSelLstRemoveEntry(cmn, i - 1);
  }
}

// Where a mark, a letter or two words are among the first that a trace may mean, what is hardly likely isn't offered.
void Prune(RN5AWLingCmnInfo* cmn) {
  constexpr uint32_t kFirst = 3;
  constexpr float kHardlyLikely = 1e10f;  // so many times less than the best
  const RN5AWSelList& list = *cmn->selList;
  if (!cmn->build.traceInput || list.count < kFirst) return;
  // Takes a slot, not a position, since it is applied to the order array directly; the count test
  // above makes the first three elements valid.
  const auto isFromPieces = [&list](uint32_t slot) {
    return KindOf(list.records[slot]) == kKindFixed && list.records[slot].fromPieces;
  };
  if (std::none_of(list.order, list.order + kFirst, isFromPieces)) return;
  float least = 0;
  for (uint32_t i = 0; i < list.count; ++i) least = std::max(least, SelLstWordAt(list, i)->score);
  least /= kHardlyLikely;
  // Stops before position 0, so the top entry stays whatever its score.
  for (uint32_t i = list.count; i > 1; --i) {
    const RN5AWCandWord& word = *SelLstWordAt(list, i - 1);
    if (!IsPinned(word) && !IsProtected(word) && word.score < least) _RN5AWSelLstRemoveEntry(cmn, i - 1);
  }
}

// ---- What is remembered ----

bool IsCacheable(const RN5AWCandWord& word) {
  // Only whole words that match without correction, shortcut or splitting qualify, and they need a
  // word index or the model kind.
  return word.complLen == 0 && word.substLen == 0 && !IsCorrected(word) && !word.fromPieces &&
         (word.wordIndex != 0 || BaseKind(word) == kKindModel);
}

void RememberLength(const RN5AWListBuild& build) {
  constexpr uint32_t kLookedAt = 8;
  if (build.count >= std::size(build.cmn->build.lengths)) return;
  RN5AWLengthCache& cache = build.cmn->build.lengths[build.count];
  // Cleared before refilling, so nothing from an earlier list of the same input length survives.
  cache = {};
  const RN5AWSelList& list = *build.cmn->selList;
  for (uint32_t i = 0; i < std::min(list.count, kLookedAt) && cache.count < std::size(cache.words); ++i) {
    const RN5AWCandWord& word = *SelLstWordAt(list, i);
    if (!IsCacheable(word)) continue;
    if (IsPinned(word)) {
      cache.hasFixed = 1;
      // A position in the cache, not in the list: if list entry 0 is skipped and entry 1 is
      // pinned, fixedAt is 0.
      cache.fixedAt = cache.count;
    }
    cache.words[cache.count++] = word;
  }
}

void RememberOffered(RN5AWLingCmnInfo* cmn) {
  RN5AWBuildState& state = cmn->build;
  const RN5AWSelList& list = *cmn->selList;
  state.specialCount = 0;
  for (uint32_t i = 0; i < list.count && state.specialCount < kAwMaxSpecialWords; ++i) {
    const uint32_t index = SelLstWordAt(list, i)->wordIndex;
    // Index 0 means no word index, so stored values are one lower. The limit applies in ranked
    // order, before sorting, so the best-ranked words are the ones kept.
    if (index != 0) state.specialWords[state.specialCount++] = index - 1;
  }
  std::sort(state.specialWords, state.specialWords + state.specialCount);
}

// The letters that the listed words go on with, so that a tap between two keys can be told apart.
void PredictLetters(const RN5AWListBuild& build) {
  if (!_RN5_WordSymbHasActiveBuffer(build.info) || build.cmn->build.traceInput) return;
  RN5AWSortBlock letters;
  letters.count = 0;
  const RN5AWSelList& list = *build.cmn->selList;
  for (uint32_t i = 0; i < list.count; ++i) {
    const RN5AWCandWord& word = *SelLstWordAt(list, i);
    const bool goesOn = word.wordLen > build.count && word.matchStats.otherForms == 0;
    if (goesOn) letters.add(word.symbols[build.count], word.score);
  }
  RN5NextLetters& next = build.info->touch.nextLetters;
  next = {};
  // Set even when no letter follows, so the table is then empty but still names the position it is
  // for.
  next.symbolCount = static_cast<uint8_t>(build.count + 1);
  if (letters.count == 0) return;

  // Each letter once, with the scores of all its words.
  _RN5AWSortIndexes(&letters, 0, letters.count - 1, _RN5AWCmpU16KeyAsc);
  // Sorting by letter has put equal letters side by side, so comparing with the last one kept is
  // enough. For "hel" with "hello" 3, "help" 4 and "hell" 2, l gets 5 and p gets 4. Writing into
  // order is fine, as different never passes i.
  uint32_t different = 0;
  for (uint32_t i = 0; i < letters.count; ++i) {
    const uint32_t slot = letters.order[i];
    const uint32_t last = letters.order[different == 0 ? 0 : different - 1];
    if (different != 0 && letters.keys[last] == letters.keys[slot]) {
      letters.values[last] += letters.values[slot];
    } else {
      letters.order[different++] = slot;
    }
  }
  _RN5AWSortIndexes(&letters, 0, different - 1, _RN5AWCmpF64KeyDesc);
  next.count = static_cast<uint8_t>(std::min(different, kMaxNextLetters));
  // The sum covers only the letters kept, so their shares add up to 1: 5/9 and 4/9 in the example.
  // If it isn't positive, they share equally.
  double sum = 0;
  for (uint32_t i = 0; i < next.count; ++i) sum += letters.values[letters.order[i]];
  for (uint32_t i = 0; i < next.count; ++i) {
    next.symbols[i] = letters.keys[letters.order[i]];
    next.probabilities[i] = static_cast<float>(sum > 0 ? letters.values[letters.order[i]] / sum : 1.0 / next.count);
  }
}

void TagWords(const RN5AWListBuild& build) {
  const RN5AWSelList& list = *build.cmn->selList;
  const uint8_t continued = _RN5AWSegmentStart(build.ling) != 0;
  for (uint32_t i = 0; i < list.count; ++i) _RN5AWSetSourceTag(SelLstWordAt(list, i), continued);
}

}  // namespace

// Behind other segments, only exact, stem, appended and mark kinds get their own tag. A nonzero
// wordIndex then overrides anything but the fixed-list tag: a typed word with an index is tagged
// as from the database.
void _RN5AWSetSourceTag(RN5AWCandWord* word, uint8_t continued) {
  RN5AWWordOrigin tag = kAwFromElsewhere;
  switch (KindOf(*word)) {
    case kKindExact:
    case kKindExactLast:
      tag = kAwFromInput;
      break;
    case kKindStem:
    case kKindOfferedStem:
      tag = kAwFromStem;
      break;
    case kKindAppended:
      tag = kAwFromAppending;
      break;
    case kKindTermPunct:
      tag = kAwFromMarks;
      break;
    default:
      break;
  }
  if (!continued) {
    switch (KindOf(*word)) {
      case kKindLdb:
        tag = kAwFromDatabase;
        break;
      case kKindFixed:
        tag = kAwFromFixedList;
        break;
      case kKindUnconfirmedUser:
      case kKindModel:
        tag = kAwFromUser;
        break;
      case kKindUser:
        tag = word->userWordFlag ? kAwFromUser : kAwFromDatabase;
        break;
      case kKindContext:
        tag = kAwFromContext;
        break;
      case kKindMaker:
        tag = kAwFromMaker;
        break;
      case kKindUserSubstitution:
      case kKindLdbSubstitution:
        tag = word->substLen != 0 ? kAwFromShortcut : kAwFromElsewhere;
        break;
      default:
        break;
    }
  }
  word->sourceTag = word->wordIndex != 0 && tag != kAwFromFixedList ? kAwFromDatabase : tag;
}

void RemoveRefused(RN5AWListBuild* build) {
  RN5AWLingCmnInfo* cmn = build->cmn;
  const RN5AWSelList& list = *cmn->selList;
  uint32_t& chosen = cmn->build.defaultIndex;
  // Noted before removal, since afterwards the same position may hold another entry or none.
  const bool corrects = chosen != 0 && IsWordAt(list, chosen);
  RemoveFromEnd(cmn, [](const RN5AWLingCmnInfo* common, uint32_t position) {
    constexpr uint32_t kLastForSplitWords = 4;
    RN5AWCandWord& word = *SelLstWordAt(*common->selList, position);
    if (word.refused) {
      if (!IsPinned(word)) return true;
      // A refused pinned word stays as the typed text. Its refused flag remains set, which lets
      // SkipsFirst make the second word the default.
      word.kindCode = kAwPinned | kKindExact;
      word.priorityClass = 5;
    }
    const bool best = (word.kindCode & kAwSecondTier) && (!common->build.traceInput || position == 0);
    if (word.deleted && !IsPinned(word) && !best) return true;
    // Applies to pinned words too. Positions count from the list before anything ahead is removed,
    // so a split word at position 5 goes even if position 2 goes later in the walk.
    return (position > kLastForSplitWords && word.fromPieces) || word.commandCode != 0;
  });
  if (corrects && !IsWordAt(list, chosen)) chosen = 0;  // the correction went
  if (chosen == 0 && SkipsFirst(list)) chosen = 1;
}

void SettleSubstitutions(const RN5AWListBuild& build) {
  RN5AWLingCmnInfo* cmn = build.cmn;
  const RN5AWSelList& list = *cmn->selList;
  // After the input got shorter, shortcuts lose their substitution and none is joined to its word.
  const bool shrank = build.count < cmn->build.previousLength;
  for (uint32_t i = 0; i < list.count; ++i) {
    if (shrank) SelLstWordAt(list, i)->substLen = 0;
    // Entry i is looked up anew each round, because JoinShortcut clears its substLen or puts the
    // word in its place.
    for (uint32_t k = 0; k < list.count && SelLstWordAt(list, i)->substLen != 0; ++k) {
      if (k != i && SubstitutesFor(*SelLstWordAt(list, i), *SelLstWordAt(list, k))) JoinShortcut(cmn, i, k);
    }
  }
  for (uint32_t i = 0; i < list.count; ++i) {
    RN5AWCandWord& word = *SelLstWordAt(list, i);
    if (word.kindCode != kKindStem || word.complLen == 0) continue;
    // Cuts a stem back to its typed part: length 9 with a completion of 3 becomes 6. The min keeps
    // the unsigned length from wrapping.
    word.wordLen = static_cast<uint16_t>(word.wordLen - std::min(word.complLen, word.wordLen));
    word.complLen = 0;
  }
  // Has to follow the trimming, which can make a stem equal to an earlier entry. If the duplicate
  // was the default, the default passes to that earlier entry.
  for (uint32_t i = list.count; i > 0; --i) {
    const RN5AWCandWord& word = *SelLstWordAt(list, i - 1);
    const auto isSame = [&](uint32_t slot) { return SameText(list.records[slot], word); };
    if (word.kindCode != kKindStem) continue;
    const uint32_t* const same = std::find_if(list.order, list.order + i - 1, isSame);
    if (same == list.order + i - 1) continue;
    if (cmn->build.defaultIndex == i - 1) cmn->build.defaultIndex = static_cast<uint32_t>(same - list.order);
    _RN5AWSelLstRemoveEntry(cmn, i - 1);
  }
}

void FinishList(const RN5AWListBuild& build) {
  RN5AWLingCmnInfo* cmn = build.cmn;
  RN5AWSelList& list = *cmn->selList;
  CutLength(build);
  // Comes before split words and unlikely ones are taken out, so the cache is drawn from the list
  // as cut to length.
  RememberLength(build);
  KeepOneSplitWord(cmn);
  Prune(cmn);
  TagWords(build);
  uint32_t& chosen = cmn->build.defaultIndex;
  if (build.firstChosen && build.exactBelongs && !build.explicitPlaced) chosen = 0;
  RememberOffered(cmn);
  PredictLetters(build);
  if (chosen == 0 && SkipsFirst(list) && !build.info->explicitWordPlaced) chosen = 1;
  // Removals may have left the default past the end; an empty list also gives 0.
  if (chosen >= list.count) chosen = 0;
}
