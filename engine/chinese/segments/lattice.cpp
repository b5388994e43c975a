// The lattice, column by column.
//
// A column's paths are those of an earlier column, each with one more phrase for the symbols between the two. Only
// paths that end with a whole phrase go on. A span is not searched again once nothing in the tries could reach its
// end: most of a long input costs nothing.
#include "engine/chinese/segments/lattice.h"

#include <algorithm>
#include <cstring>

#include "engine/chinese/segments/paths.h"
#include "engine/chinese/segments/segment_spell.h"
#include "engine/chinese/segments/span.h"
#include "engine/chinese/spelling/spell.h"
#include "engine/chinese/state/build_cache.h"
#include "engine/chinese/state/input.h"

namespace {

constexpr uint32_t kApproxTrieReads = 50000;
constexpr uint32_t kLongSentence = 9;  // syllables
constexpr uint8_t kToneMark = 128;
constexpr uint8_t kDigitMark = 2;
constexpr uint8_t kEnglishBeginningMark = 3;  // nothing but English words begin so
constexpr uint32_t kAllStarts = 0xFFFFFFFF;

// Symbols of a span when a long sentence is only approximated.
uint32_t ShortSpan(uint32_t mode) { return mode == kCpPinyin ? 6 : mode == kCpBopomofo ? 3 : 2; }

bool HasPaths(const RN5CSColumn& column) { return column.bestKind != kCsNone; }

void CopyPathList(RN5CSPathList* to, const RN5CSPathList& from) {
  std::copy_n(from.paths, from.count, to->paths);
  to->count = from.count;
  to->matchClass = from.matchClass;
}

// The best path of a column; null when it has none.
const RN5CSPath* BestPath(const RN5CSColumn& column) {
  if (column.complete.count != 0) return &column.complete.paths[0];
  return column.partial.count != 0 ? &column.partial.paths[0] : nullptr;
}

void SetBestKind(RN5CSColumn* column) {
  column->bestKind = column->complete.count != 0 ? kCsComplete : column->partial.count != 0 ? kCsPartial : kCsNone;
}

// The phrases of a span after one another: the first group, then the second.
template <typename Do>
void ForEachPhrase(const RN5CSPathList& span, Do use) {
  for (uint32_t i = 0; i < span.groupCounts[0]; ++i) use(span.paths[i]);
  for (uint32_t i = 0; i < span.groupCounts[1]; ++i) use(span.paths[3 + i]);
}

bool OnlyBeginsEnglish(const RN5CPLingInfo* ling, const RN5CSColumn& span) {
  bool english = span.bestKind == kCsPartial;
  ForEachPhrase(span.partial, [&](const RN5CSPath& phrase) {
    english = english && RN5_CS_IsAlphabeticTrie(ling, phrase.slots[0], phrase.tries[0]);
  });
  return english;
}

// Taps beside their keys explain almost any span: those don't count.
uint8_t KindAsTyped(const RN5CSColumn& span) {
  uint8_t kind = kCsNone;
  const auto note = [&](const RN5CSPathList& phrases, uint8_t found) {
    ForEachPhrase(phrases, [&](const RN5CSPath& phrase) {
      if (phrase.correctedKeys == 0) kind = found;
    });
  };
  note(span.partial, kCsPartial);
  note(span.complete, kCsComplete);
  return kind;
}

// A phrase with syllables typed as their initial alone counts like two: nearly all keys can be read so.
void NoteChinesePhrases(const RN5CPLingInfo* ling, const RN5CSColumn& span, uint32_t start, RN5CSColumn* column) {
  const auto note = [&](const RN5CSPathList& phrases, int32_t* best) {
    ForEachPhrase(phrases, [&](const RN5CSPath& phrase) {
      if (RN5_CS_IsAlphabeticTrie(ling, phrase.slots[0], phrase.tries[0])) return;
      *best = std::max(*best, Rank(phrase) - (phrase.matchClass == kCsWellMatched ? 0 : kCsJoinCost));
    });
  };
  note(span.complete, &column->chineseRanks[0][start]);
  note(span.partial, &column->chineseRanks[1][start]);
}

// A column under construction.
struct Build {
  RN5CSSbiInfo* sbi;
  const RN5CSKeys& keys;
  uint32_t at;  // its position
  RN5CSColumn* column;
  uint32_t selected;  // phrases chosen earlier; all together there may be 32
};

bool FitsCondition(const Build& build, const RN5CSPath& path) {
  const uint32_t fixed = build.sbi->conditionColumn;
  if (fixed == 0) return true;
  const uint32_t length = build.sbi->columns[fixed - 1].complete.paths[0].spellLength;
  uint32_t first = std::min<uint32_t>(path.spellLength, 1);
  while (first < path.spellLength && path.spell[first] != kCpSegmentMark &&
         !IsSyllableStartOf(build.sbi->ling->inputMode, path.spell[first])) {
    ++first;
  }
  return first == length;
}

void JoinSpan(const Build& build, const RN5CSColumn& span, const RN5CSColumn* before) {
  const RN5CPLingInfo* ling = build.sbi->ling;
  const auto add = [&](const RN5CSPath* head, const RN5CSPathList& phrases, RN5CSPathList* list) {
    ForEachPhrase(phrases, [&](const RN5CSPath& phrase) {
      const uint32_t count = phrase.phraseCount + build.selected + (head != nullptr ? head->phraseCount : 0);
      if (count <= kCsPhrases) _RN5_CS_InsertPath(ling, {head, &phrase, kCsJoinCost}, list);
    });
  };
  if (before == nullptr) {
    add(nullptr, span.complete, &build.column->complete);
    add(nullptr, span.partial, &build.column->partial);
  } else {
    for (uint32_t i = 0; i < before->complete.count; ++i) {
      const RN5CSPath& path = before->complete.paths[i];
      if (!FitsCondition(build, path)) continue;
      add(&path, span.complete, &build.column->complete);
      add(&path, span.partial, &build.column->partial);
    }
  }
}

// A digit goes on with the digits before it, or begins a phrase of its own.
void AddDigit(const Build& build, uint8_t digit) {
  const RN5CSPath* best = build.at != 0 ? BestPath(build.sbi->columns[build.at - 1]) : nullptr;
  if (build.at != 0 && best == nullptr) return;
  RN5CSPath path = {};
  if (best != nullptr) path = *best;
  const bool goesOn = path.phraseCount != 0 && RN5_CS_IsDigitTrie(path.tries[path.phraseCount - 1]);
  if (!goesOn) {
    if (path.phraseCount + build.selected >= kCsPhrases) return;
    if (path.phraseCount != 0) path.spell[path.spellLength++] = kCpSegmentMark;
    path.slots[path.phraseCount] = 0;
    path.tries[path.phraseCount++] = kCsDigitTrie;
  }
  path.spell[path.spellLength++] = digit;
  ++path.syllableCount;
  ++path.exactKeys;
  path.matchClass = kCsCorrected;
  _RN5_CS_InsertPath(build.sbi->ling, {nullptr, &path, 0}, &build.column->complete);
}

enum class DelimiterColumn { kDone, kNeedsMarks, kLikeAnyOther };

// Behind a delimiter everything is as before it, unless the input ended inside a phrase there.
DelimiterColumn TakeDelimiter(const Build& build) {
  const RN5CSColumn* before = build.at != 0 ? build.column - 1 : nullptr;
  const RN5CSKey* keyBefore = build.at != 0 ? &build.keys.keys[build.at - 1] : nullptr;
  if (before == nullptr || keyBefore->mark != 0 || keyBefore->isDigit != 0 || !HasPaths(*before)) {
    build.sbi->activePrefix.length = 0;
    return DelimiterColumn::kDone;
  }
  if (before->complete.count == 0) return DelimiterColumn::kLikeAnyOther;
  CopyPathList(&build.column->complete, before->complete);
  SetBestKind(build.column);
  if (!PartialSpellOn(build.sbi->ling)) return DelimiterColumn::kNeedsMarks;
  std::memcpy(build.column->marks, before->marks, sizeof(before->marks));
  build.column->marks[0][build.at] = kCpDelimiter;
  build.column->openInTries = before->openInTries;
  build.column->openInDictionaries = before->openInDictionaries;
  return DelimiterColumn::kDone;
}

bool IsLongSentence(const Build& build) {
  if (build.at == 0 || !HasOption(build.sbi->ling, kCpOptionSentenceApprox)) return false;
  const RN5CSPath* best = BestPath(build.sbi->columns[build.at - 1]);
  if (best == nullptr) return false;
  const uint32_t syllables = RN5_CS_UpperCaseCount(build.sbi->ling->inputMode, best->spell, best->spellLength);
  return syllables > kLongSentence;
}

void _RN5_CS_BuildColumn(RN5CSSbiInfo* sbi, const RN5CSKeys& keys) {
  const uint32_t at = sbi->columnCount;
  RN5CPLingInfo* ling = sbi->ling;
  const Build build = {sbi, keys, at, &sbi->columns[at], ling->history.count};
  _RN5_CS_ClearColumn(build.column);
  sbi->trieReads = 0;
  ++sbi->columnCount;
  const bool isDelimiter = keys.keys[at].mark == kCpDelimiter && keys.keys[at].isTone == 0;
  const DelimiterColumn kind = isDelimiter ? TakeDelimiter(build) : DelimiterColumn::kLikeAnyOther;
  if (kind == DelimiterColumn::kDone) return;

  sbi->activePrefix.length = 0;
  ling->inputKind = ling->inputMode == kCpDoublePinyin ? uint32_t{kCpSeveralLetters} : InputKindOf(keys, 0, at + 1);
  ling->toneCount = static_cast<uint8_t>(
      std::count_if(keys.keys, keys.keys + at + 1, [](const RN5CSKey& key) { return key.isTone != 0; }));
  const bool approximate = HasOption(ling, kCpOptionSentenceApprox);
  const bool longSentence = IsLongSentence(build);
  const bool bilingual = ling->inputMode == kCpPinyin && HasOption(ling, kCpOptionBilingual);
  // Of the starts that aren't looked at nothing is known.
  build.column->openInTries = build.column->openInDictionaries = kAllStarts;

  for (uint32_t start = at + 1; start-- > 0;) {
    const RN5CSColumn* before = start != 0 ? &sbi->columns[start - 1] : nullptr;
    if (before != nullptr && !HasPaths(*before)) continue;
    if (approximate && sbi->trieReads > kApproxTrieReads) break;
    if (longSentence && at + 1 - start > ShortSpan(ling->inputMode) && HasPaths(*build.column)) continue;

    uint8_t* marks[2] = {&build.column->marks[0][start], &build.column->marks[1][start]};
    const RN5CSKey& first = keys.keys[start];
    if (first.mark != 0) {
      *marks[0] = first.isTone != 0 ? static_cast<uint8_t>(first.mark | kToneMark) : first.mark;
      build.column->openInTries &= ~(1u << start);
      build.column->openInDictionaries &= ~(1u << start);
      continue;
    }
    if (bilingual && first.isDigit != 0) {
      *marks[0] = kDigitMark;
      *marks[1] = kCsCorrected;
      if (start == at) AddDigit(build, first.digit);
      SetBestKind(build.column);
      continue;
    }
    RN5CSColumn span;
    span.complete.count = span.partial.count = 0;
    span.complete.groupCounts[0] = span.complete.groupCounts[1] = 0;
    span.partial.groupCounts[0] = span.partial.groupCounts[1] = 0;
    span.complete.matchClass = span.partial.matchClass = 0;
    _RN5_CS_SearchSpan(sbi, keys, start, at, &span);
    SetBestKind(&span);
    if (bilingual) NoteChinesePhrases(ling, span, start, build.column);
    *marks[0] = OnlyBeginsEnglish(ling, span) ? kEnglishBeginningMark : KindAsTyped(span);
    *marks[1] = static_cast<uint8_t>(std::max(span.complete.matchClass, span.partial.matchClass));
    if (kind != DelimiterColumn::kNeedsMarks && span.bestKind != kCsNone) JoinSpan(build, span, before);
    SetBestKind(build.column);
  }
}

// Builds the columns up to `end`, and sees which of the last one's paths is the active prefix.
void _RN5_CS_AddColumns(RN5CSSbiInfo* sbi, const RN5CSKeys& keys, uint32_t end) {
  while (sbi->columnCount < std::min(end, keys.count)) _RN5_CS_BuildColumn(sbi, keys);

  RN5CSActivePrefix& active = sbi->activePrefix;
  active.position = kCsNotFound;
  if (active.length == 0 || sbi->columnCount == 0) return;
  const RN5CSPathList& last = sbi->columns[sbi->columnCount - 1].complete;
  for (uint8_t i = 0; i < last.count; ++i) {
    const RN5CSPath& path = last.paths[i];
    if (std::equal(path.spell, path.spell + path.spellLength, active.spell, active.spell + active.length)) {
      active.position = i;
      break;
    }
  }
}

void _RN5_CS_AddColumns(RN5CSSbiInfo* sbi, uint32_t end) {
  RN5CSKeys keys;
  _RN5_CS_ReadKeys(sbi, &keys);
  _RN5_CS_AddColumns(sbi, keys, end);
}

uint32_t LastKind(const RN5CSSbiInfo* sbi) {
  return sbi->columnCount != 0 ? sbi->columns[sbi->columnCount - 1].bestKind : uint32_t{kCsNone};
}

uint32_t _RN5_CS_RebuildColumns(RN5CSSbiInfo* sbi, uint32_t count) {
  sbi->columnCount = 0;
  sbi->conditionColumn = 0;
  sbi->activePrefix.length = 0;
  _RN5_CS_AddColumns(sbi, count);
  return LastKind(sbi);
}

// Delimiters and tones belong behind a letter, one at a time, and not into double pinyin.
bool MarksAreSound(const RN5CPLingInfo* ling, const RN5CPUnselected& input) {
  bool afterLetter = false;
  for (uint32_t i = 0; i < input.count; ++i) {
    const bool mark = MarkOf(input.symbols[i]) != 0;
    if (mark && (!afterLetter || ling->inputMode == kCpDoublePinyin)) return false;
    afterLetter = !mark;
  }
  return true;
}

// Reads a spelling against the input. Returns how many symbols it covers, 0 when it doesn't fit.
uint32_t CoveredSymbols(const RN5CSSbiInfo* sbi, const RN5CSKeys& keys, const uint8_t* codes, uint32_t count) {
  uint32_t symbol = 0;
  bool starts = true;
  for (uint32_t i = 0; i < count; ++i) {
    if (codes[i] == kCpSegmentMark) {
      starts = true;
      continue;
    }
    if (symbol == keys.count) return 0;
    const RN5CSKey& key = keys.keys[symbol++];
    if (key.isTone != 0) {
      if ((TonesOf(codes[i]) & key.mark) == 0) return 0;
    } else if (key.mark != 0) {
      if (codes[i] != kCpDelimiter) return 0;
    } else {
      if (key.group[codes[i]] == 0 || (starts && !IsSyllableStartOf(sbi->ling->inputMode, codes[i]))) return 0;
      starts = false;
    }
  }
  return symbol;
}

// Whether phrases and words lead from `start` to the end of the input. The last one may still be typed.
bool CanBeRead(const RN5CSSbiInfo* sbi, const RN5CPUnselected& input, uint32_t start, uint32_t symbols) {
  bool readable[kCsColumns + 1];
  readable[symbols] = true;
  for (uint32_t i = symbols; i-- > start;) {
    readable[i] = MarkOf(input.symbols[i]) != 0 && readable[i + 1];
    for (uint32_t end = i + 1; MarkOf(input.symbols[i]) == 0 && !readable[i] && end <= symbols; ++end) {
      const uint8_t mark = sbi->columns[end - 1].marks[0][i];
      readable[i] = mark == kCsComplete ? readable[end] : mark == kCsNoMark || (mark != kCsNone && end == symbols);
    }
  }
  return readable[start];
}

void FixColumn(RN5CSColumn* column, const uint8_t* codes, uint32_t count, uint32_t syllables, int32_t score,
               int32_t tapScore) {
  column->bestKind = kCsComplete;
  column->openInTries = column->openInDictionaries = kAllStarts;
  column->partial.count = 0;
  column->partial.matchClass = 0;
  column->complete.count = 1;
  column->complete.matchClass = kCsWellMatched;
  RN5CSPath& path = column->complete.paths[0];
  path = {};
  path.score = score;
  path.tapScore = tapScore;
  path.matchClass = kCsWellMatched;
  path.spellLength = static_cast<uint8_t>(count);
  std::copy_n(codes, count, path.spell);
  path.phraseCount = 1;
  path.syllableCount = static_cast<uint8_t>(syllables);
  path.exactKeys = static_cast<uint8_t>(count);
}

}  // namespace

uint32_t RN5_CS_BuildCandidates(RN5CSSbiInfo* sbi) {
  if (sbi->marker != kRn5InitMarker) return kCsNone;
  RN5CPLingInfo* ling = sbi->ling;
  const RN5CPUnselected input = UnselectedInput(ling);
  if (ling->info->count > kCsColumns || input.count == 0 || !MarksAreSound(ling, input)) return kCsNone;

  const uint32_t start = RN5_CP_SelectionHistUnselectedStart(ling);
  const uint32_t unchanged = RN5_CP_WSIValidLen(ling);
  uint32_t valid = unchanged > start ? unchanged - start : 0;
  if (sbi->columnCount < valid) return _RN5_CS_RebuildColumns(sbi, input.count);

  if (sbi->conditionColumn > valid) sbi->conditionColumn = 0;
  if (ling->history.count != 0 || sbi->activePrefix.length > valid) sbi->activePrefix.length = 0;
  if (valid == input.count && ling->change.changed != 0 && valid > sbi->conditionColumn) {
    --valid;
    // Behind a delimiter everything is as before it: the active prefix, too, which is found with that column.
    if (valid > sbi->conditionColumn && IsApostropheSymbol(input.symbols[valid])) --valid;
  }
  sbi->columnCount = static_cast<uint8_t>(valid);
  _RN5_CS_AddColumns(sbi, input.count);
  return LastKind(sbi);
}

RN5Status RN5_CS_SetCondition(RN5CSSbiInfo* sbi, const uint8_t* codes, uint32_t count, int32_t score,
                              int32_t tapScore) {
  if (sbi->marker != kRn5InitMarker) return kRn5NotInitialised;
  const uint32_t built = sbi->columnCount;
  // A delimiter or tone behind the prefix has a column of its own.
  while (codes != nullptr && count > 1 && (codes[count - 1] == kCpDelimiter || TonesOf(codes[count - 1]) != 0)) --count;
  if (codes == nullptr || count == 0) {
    if (sbi->conditionColumn == 0) return kRn5NothingToDo;
    return _RN5_CS_RebuildColumns(sbi, built) != kCsNone ? kRn5Ok : kRn5NotMatched;
  }

  // An earlier choice doesn't bind the new one.
  const uint8_t before = sbi->conditionColumn;
  sbi->conditionColumn = 0;
  RN5CSKeys keys;
  _RN5_CS_ReadKeys(sbi, &keys);
  const uint32_t covered = count <= kCsSpell ? CoveredSymbols(sbi, keys, codes, count) : 0;
  if (covered == 0) {
    sbi->conditionColumn = before;
    return kRn5InputNotBuildable;
  }
  const uint32_t syllables = RN5_CS_UpperCaseCount(sbi->ling->inputMode, codes, count);
  sbi->activePrefix.length = 0;
  FixColumn(&sbi->columns[covered - 1], codes, count, syllables, score, tapScore);
  sbi->columnCount = sbi->conditionColumn = static_cast<uint8_t>(covered);
  FixKeys(sbi->ling, codes, count, &keys);
  _RN5_CS_AddColumns(sbi, keys, keys.count);
  return kRn5Ok;
}

void RN5_CS_MarkDelimiters(RN5CSSbiInfo* sbi, const uint8_t* codes, uint32_t count) {
  std::fill(sbi->delimiterMarks, sbi->delimiterMarks + kCsColumns, kCsNoMark);
  const RN5CPUnselected input = UnselectedInput(sbi->ling);
  const uint32_t symbols = std::min<uint32_t>(input.count, sbi->columnCount);
  const auto skipMarks = [&](uint32_t symbol) {
    while (symbol < symbols && MarkOf(input.symbols[symbol]) != 0) ++symbol;
    return symbol;
  };
  uint32_t at = 0;
  uint32_t symbol = 0;
  while (at < count && symbol < symbols) {
    const uint32_t first = symbol;  // of a phrase, which takes the delimiter or tone behind it
    uint32_t syllables = 0;
    for (; at < count && codes[at] != kCpSegmentMark && symbol < symbols; ++at) {
      if (codes[at] == kCpDelimiter || TonesOf(codes[at]) != 0) continue;
      if (IsSyllableStartOf(sbi->ling->inputMode, codes[at])) syllables |= 1u << symbol;
      symbol = skipMarks(symbol + 1);
    }
    while (at < count && codes[at] == kCpSegmentMark) ++at;
    if (symbol == first) break;
    for (uint32_t i = first; i < symbol; ++i) {
      // The path itself goes on from here, whether or not one phrase does.
      const bool cut = (syllables >> i & 1) != 0;
      const uint8_t mark = sbi->columns[symbol - 1].marks[0][i];
      const bool unfinished = mark == kEnglishBeginningMark && !CanBeRead(sbi, input, i, symbols);
      sbi->delimiterMarks[i] = cut ? kCsNoMark : unfinished ? uint8_t{0} : mark;
    }
  }
}
