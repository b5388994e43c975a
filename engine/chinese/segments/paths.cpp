// The few best paths to one position, and the few best phrases of one span.
#include "engine/chinese/segments/paths.h"

#include <algorithm>

#include "engine/chinese/segments/segment_spell.h"
#include "engine/chinese/spelling/spell.h"

namespace {

// A span's list is split in two: paths[0] to paths[2] hold phrases of its best priority, paths[3]
// and paths[4] those one step behind. The first part need not be full: with group counts of 1 and
// 2 the phrases lie at 0, 3 and 4, so the total count is no range to loop over.
constexpr uint32_t kFirstGroup = 3;
constexpr uint32_t kSecondGroup = 2;
constexpr uint32_t kMovedToSecondGroup = 2;

// How many alphabetic phrases a new path has; asked only when ranks are equal.
uint32_t AlphaCount(const RN5CPLingInfo* ling, const RN5CSNewPath& path) {
  const uint32_t tail = _RN5_CS_AlphaDigitPhraseCount(ling, SegmentsOf(*path.tail));
  return path.head != nullptr ? tail + _RN5_CS_AlphaDigitPhraseCount(ling, SegmentsOf(*path.head)) : tail;
}

// What decides whether a path is taken, worked out from its two halves before anything is copied.
struct Measures {
  int32_t rank;
  uint32_t syllables;
  uint32_t correctedKeys;
};
Measures MeasuresOf(const RN5CSNewPath& path) {
  const RN5CSPath& tail = *path.tail;
  if (path.head == nullptr) return {Rank(tail), tail.syllableCount, tail.correctedKeys};
  const RN5CSPath& head = *path.head;
  // Ranks of -2000 and -3000 joined at a cost of 5673 give -10673.
  return {Rank(head) + Rank(tail) - path.joinCost, uint32_t{head.syllableCount} + tail.syllableCount,
          uint32_t{head.correctedKeys} + tail.correctedKeys};
}

// `out` must be neither head nor tail, for both are still read after it is first written. Whatever
// isn't joined below, such as the match class, stays that of the tail.
void WriteOut(const RN5CSNewPath& path, RN5CSPath* out) {
  *out = *path.tail;
  if (path.head == nullptr) return;
  const RN5CSPath& head = *path.head;
  const RN5CSPath& tail = *path.tail;
  out->score = head.score + tail.score - path.joinCost;
  out->tapScore = head.tapScore + tail.tapScore;
  std::copy_n(head.spell, head.spellLength, out->spell);
  out->spell[head.spellLength] = kCpSegmentMark;
  std::copy_n(tail.spell, tail.spellLength, out->spell + head.spellLength + 1);
  // Spellings of 5 and 3 codes make 9, as the mark between them counts.
  out->spellLength = static_cast<uint8_t>(head.spellLength + 1 + tail.spellLength);
  std::copy_n(head.slots, head.phraseCount, out->slots);
  std::copy_n(tail.slots, tail.phraseCount, out->slots + head.phraseCount);
  std::copy_n(head.tries, head.phraseCount, out->tries);
  std::copy_n(tail.tries, tail.phraseCount, out->tries + head.phraseCount);
  out->phraseCount = static_cast<uint8_t>(head.phraseCount + tail.phraseCount);
  out->syllableCount = static_cast<uint8_t>(head.syllableCount + tail.syllableCount);
  out->correctedKeys = static_cast<uint8_t>(head.correctedKeys + tail.correctedKeys);
  out->exactKeys = static_cast<uint8_t>(head.exactKeys + tail.exactKeys);
}

bool SameSpelling(const RN5CSPath& a, const RN5CSPath& b) {
  return a.spellLength == b.spellLength && std::equal(a.spell, a.spell + a.spellLength, b.spell);
}

// Paths `first` to `first` + `count` of an array that has room for `room` of them there.
void InsertOrdered(const RN5CPLingInfo* ling, const RN5CSNewPath& path, uint32_t room, RN5CSPath* paths,
                   uint8_t* count) {
  const Measures fresh = MeasuresOf(path);
  const auto hasMoreSyllables = [&](const RN5CSPath& known) { return known.syllableCount > fresh.syllables; };
  // The list is in order, so its last path has the lowest rank. A worse one must still go on while
  // a known path has more syllables, since it may drive that one out whatever the ranks are.
  if (*count == room && fresh.rank < Rank(paths[room - 1]) && !std::any_of(paths, paths + room, hasMoreSyllables)) {
    return;  // it could neither enter nor drive out another
  }
  RN5CSPath written;
  WriteOut(path, &written);

  enum class Verdict { kBoth, kOnlyKnown, kOnlyNew };
  const auto compare = [&](const RN5CSPath& known) {
    // Of two equal spellings the better rank stays, and the known one when they are equal.
    if (SameSpelling(known, written)) return Rank(known) >= fresh.rank ? Verdict::kOnlyKnown : Verdict::kOnlyNew;
    if (known.syllableCount == fresh.syllables) return Verdict::kBoth;
    const bool uncorrected = known.correctedKeys == 0 && fresh.correctedKeys == 0;
    // Between rivals the number of syllables alone decides, not the rank. Paths that aren't rivals
    // may stand side by side.
    const bool rivals = (ling->inputKind == kCpSeveralLetters && uncorrected) ||
                        _RN5_CS_SameLetters(ling, SegmentsOf(known), SegmentsOf(written));
    if (!rivals) return Verdict::kBoth;
    return known.syllableCount < fresh.syllables ? Verdict::kOnlyKnown : Verdict::kOnlyNew;
  };
  Verdict verdicts[kCsPaths];
  std::transform(paths, paths + *count, verdicts, compare);
  // All verdicts are in before the first path is removed. Otherwise a path that is itself refused
  // could already have driven out others.
  if (std::find(verdicts, verdicts + *count, Verdict::kOnlyKnown) != verdicts + *count) return;
  uint32_t kept = 0;
  for (uint32_t i = 0; i < *count; ++i) {
    if (verdicts[i] == Verdict::kOnlyNew) continue;
    if (kept != i) paths[kept] = paths[i];
    ++kept;
  }
  *count = static_cast<uint8_t>(kept);

  // Rank goes first, then fewer alphabetic phrases, then fewer syllables. A new path that is equal
  // in all three goes behind the known one.
  const auto goesBefore = [&](const RN5CSPath& known) {
    if (Rank(known) != fresh.rank) return fresh.rank > Rank(known);
    const uint32_t alpha = AlphaCount(ling, path);
    const uint32_t knownAlpha = _RN5_CS_AlphaDigitPhraseCount(ling, SegmentsOf(known));
    return alpha != knownAlpha ? alpha < knownAlpha : fresh.syllables < known.syllableCount;
  };
  RN5CSPath* place = std::find_if(paths, paths + kept, goesBefore);
  if (place == paths + room) return;
  // In a full list the last path is overwritten: with room for 3, all taken, and a place at 1,
  // path 1 moves to 2 and the old path 2 is gone.
  std::copy_backward(place, paths + std::min(kept, room - 1), paths + std::min(kept, room - 1) + 1);
  *place = written;
  *count = static_cast<uint8_t>(std::min(kept + 1, room));
}

// Lower is better.
uint32_t PriorityOf(uint32_t matchClass) {
  static constexpr uint8_t kPriorities[] = {2, 1, 1, 1, 0};
  return kPriorities[matchClass];
}

}  // namespace

void _RN5_CS_InsertPath(const RN5CPLingInfo* ling, const RN5CSNewPath& path, RN5CSPathList* list) {
  InsertOrdered(ling, path, kCsPaths, list->paths, &list->count);
}

uint32_t MatchClassOf(uint32_t correctedKeys, uint32_t exactKeys, bool openSyllables) {
  // The division rounds down: 1 corrected key of 4 is still accepted (1 > 1 fails), 1 of 3 is not
  // (1 > 0), nor are 2 of 7.
  if (correctedKeys > (correctedKeys + exactKeys) / 4) return openSyllables ? kCsCorrectedAndOpen : kCsCorrected;
  return openSyllables ? kCsOpen : kCsWellMatched;
}

void _RN5_CS_InsertSpanPhrase(const RN5CPLingInfo* ling, const RN5CSPath& phrase, RN5CSPathList* list) {
  const uint32_t priority = PriorityOf(phrase.matchClass);
  // The list's class is the best it has seen, so this is the priority of its first group. An empty
  // list takes that of the phrase, which then goes into the first group.
  const uint32_t listPriority = list->count == 0 ? priority : PriorityOf(list->matchClass);
  if (priority > listPriority + 1) return;
  RN5CSPath* second = list->paths + kFirstGroup;
  // A better phrase starts a new first group. The best two of the old one become the second group,
  // and what stood there before is lost.
  if (priority < listPriority) {
    const uint32_t moved = std::min<uint32_t>(list->groupCounts[0], kMovedToSecondGroup);
    std::copy_n(list->paths, moved, second);
    list->groupCounts[0] = 0;
    list->groupCounts[1] = static_cast<uint8_t>(moved);
  }
  const RN5CSNewPath path = {nullptr, &phrase, 0};
  // Each group is ordered and cleared of duplicates by itself, so a spelling in one group doesn't
  // keep it out of the other.
  if (priority > listPriority) {
    InsertOrdered(ling, path, kSecondGroup, second, &list->groupCounts[1]);
  } else {
    InsertOrdered(ling, path, kFirstGroup, list->paths, &list->groupCounts[0]);
  }
  list->count = static_cast<uint8_t>(list->groupCounts[0] + list->groupCounts[1]);
  list->matchClass = std::max(list->matchClass, phrase.matchClass);
}
