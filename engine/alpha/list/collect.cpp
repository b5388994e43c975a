// Asks the sources for words, in the order in which an equal word may take over from an earlier one.
#include <algorithm>

#include "engine/alpha/candidates/sel_list.h"
#include "engine/alpha/candidates/trees.h"
#include "engine/alpha/database/lookup.h"
#include "engine/alpha/list/builder.h"
#include "engine/alpha/records/input_checks.h"
#include "engine/alpha/records/language_tables.h"
#include "engine/alpha/records/word_kinds.h"
#include "engine/alpha/search/next_words.h"
#include "engine/alpha/search/search.h"
#include "engine/alpha/search/segments.h"
#include "engine/alpha/search/space_segmentation.h"
#include "engine/alpha/search/word_sources.h"
#include "engine/core/symbols/class.h"

namespace {

constexpr float kHighest = 4294967296.0f;

void AddWhole(const RN5AWListBuild& build, RN5AWCandWord* word) {
  _RN5AWSelLstScoreAndAdd(build.ling, word, build.count, 1);
}

void AddSymbol(const RN5AWListBuild& build, uint16_t symbol, uint8_t kind, float frequency) {
  RN5AWCandWord word = NewWord(build.cmn, kind, frequency);
  word.wordLen = 1;
  word.symbols[0] = symbol;
  AddWhole(build, &word);
}

// How far a search over `length` symbols may go beyond them.
void AllowCompletions(const RN5AWListBuild& build, uint32_t length) {
  const RN5AWOptions& options = build.cmn->options;
  RN5AWBuildState& state = build.cmn->build;
  state.stemsOffered = options.dbStems && length >= options.wordStemsPoint;
  const bool reached = options.dbCompletion && length >= options.wordCompletionPoint;
  const bool completes = length == 0 || (reached && !build.info->explicitWordPlaced);
  state.maxCompletionLength = completes ? kAwMaxWord : static_cast<uint16_t>(length);
}

// ---- What was typed ----

void AddExactWord(RN5AWListBuild* build) {
  RN5AWLingCmnInfo* cmn = build->cmn;
  build->exactBelongs = _RN5AWExactWordInList(build->ling) != 0;
  build->hasExact = _RN5AWExactWord(build->ling, &build->exact) == kRn5Ok && build->count != 0;
  if (!build->exactBelongs || !build->hasExact) return;
  const uint32_t locked = LockedLength(build->info);
  const bool chosen = locked != 0 && build->info->symbols[locked - 1].wordMark == kMarkCandidate;
  const bool first = !cmn->options.exactPlacedLast || chosen;
  RN5AWCandWord word = NewWord(build->cmn, first ? uint8_t{kAwPinned | kKindExact} : uint8_t{kKindExactLast}, 1);
  word.wordLen = build->exact.length;
  std::copy_n(build->exact.symbols, kAwMaxWord, word.symbols);
  AddWhole(*build, &word);
  if (first) cmn->build.exactIndex = 0;
}

// A word that the input buffer holds for the user to get as it is.
void AddExplicitWord(const RN5AWListBuild& build) {
  const RN5SymbWord& held = build.info->explicitWord;
  if (held.length == 0 || held.length != build.count || _RN5AWSegmentStart(build.ling) != 0) return;
  const uint8_t language = static_cast<uint8_t>(LanguageNumber(build.language));
  const RN5AWBuildState& state = build.cmn->build;
  if (_RN5AWSearchSetup(build.ling, 0, build.count, state.correctionFilter, state.searchFlags, language) != 0) return;
  RN5AWCandWord word;
  _RN5AWWordInitFrom(&held, &word);
  word.kindCode = kKindExplicit;
  word.frequency = word.matchProb = 1;
  word.langSource = 1;
  _RN5AWAddWordChecked(build.ling, &word, 0, build.count, 1);
}

// ---- The language databases ----

void SearchDatabases(const RN5AWListBuild& build) {
  uint8_t added = 0;
  const RN5AWLingCmnInfo* cmn = build.cmn;
  const uint8_t filter = cmn->build.correctionFilter;
  _RN5AWLdbSearchWords(build.ling, build.language, 0, build.count, &added, 1, filter, 1);
  if (build.otherLanguage == 0 || (build.count == 1 && cmn->options.niceLatency)) return;
  const bool corrects = cmn->build.traceInput || cmn->options.spellCorrectionMode != 0;
  _RN5AWLdbSearchWords(build.ling, build.otherLanguage, 0, build.count, &added, 2, corrects ? filter : 0, 1);
}

// ---- Segments ----

void AddSegments(const RN5AWListBuild& build) {
  const RN5AWSegment last = _RN5AWFindLastSegment(build.ling);
  if (last.kind != kSegmentJoined && last.kind != kSegmentAfterLocked) return;
  AllowCompletions(build, build.count - last.start);
  _RN5AWAddSegmentWords(build.ling, last, build.language, build.cmn->build.correctionFilter);
  AllowCompletions(build, build.count);
}

// ---- Marks and single letters ----

void AddTermPuncts(const RN5AWListBuild& build, uint32_t language, uint32_t* number) {
  constexpr float kStep = 1000;
  const uint32_t marks = _RN5AWTermPunctCount(build.ling, language);
  for (uint32_t i = 0; i < marks; ++i) {
    AddSymbol(build, _RN5AWTermPuncts(build.ling, language, i), kKindTermPunct,
              kHighest - kStep * static_cast<float>(++*number));
  }
}

// One key may stand for all the marks that end a word. They are offered with that word in front.
void AddMarks(const RN5AWListBuild& build) {
  RN5AWLingCmnInfo* cmn = build.cmn;
  const uint32_t kind = _RN5AWFindLastSegment(build.ling).kind;
  if (kind != kSegmentMarkOnly && kind != kSegmentMark) return;
  if (kind == kSegmentMark) cmn->selList->prefix = SettledPart(build.ling, build.count - 1);
  uint32_t number = 0;
  AddTermPuncts(build, cmn->primaryLanguage, &number);
  if (build.otherLanguage == cmn->secondaryLanguage && build.otherLanguage)
    AddTermPuncts(build, cmn->secondaryLanguage, &number);
  _RN5AWBlankWord(&cmn->selList->prefix);
}

// The letter just typed, so that it can be had by itself; behind a locked word also joined to it.
void AddLastSymbol(const RN5AWListBuild& build) {
  const RN5SymbRecord& last = build.info->symbols[build.count - 1];
  const bool single = last.alternativeCount == 1 && last.alternatives[0].formCount == 1;
  if (last.trace || !single || !build.cmn->change.symbolChanged[build.count - 1]) return;
  const uint16_t symbol = TypedSymbol(last);
  const uint8_t kind = _RN5SymbolClassIsOne(symbol) ? kKindLastPunct : kKindLastSymbol;
  AddSymbol(build, symbol, kind, 1);
  if (build.count < 2 || build.info->symbols[build.count - 2].wordMark == kMarkNone) return;
  RN5AWCandWord word = NewWord(build.cmn, kind, 1);
  word.wordLen = static_cast<uint16_t>(build.count);
  for (uint32_t i = 0; i < build.count; ++i) word.symbols[i] = TypedSymbol(build.info->symbols[i]);
  AddWhole(build, &word);
}

// Whatever else the last key may have meant.
void AppendAlternatives(const RN5AWListBuild& build) {
  constexpr uint32_t kMost = 16;
  constexpr uint32_t kKeptFree = 3;
  constexpr float kStep = 1000;
  const RN5AWLingCmnInfo* cmn = build.cmn;
  if (!cmn->options.autoAppendInList || !cmn->build.altInput) return;
  const RN5SymbRecord& last = build.info->symbols[build.count - 1];
  uint32_t added = 0;
  for (uint32_t a = 0; a < std::min<uint32_t>(last.alternativeCount, kMaxAlternatives); ++a) {
    const RN5SymbAlt& alternative = last.alternatives[a];
    for (uint32_t f = 0; f < std::min<uint32_t>(alternative.formCount, kMaxForms); ++f) {
      if (added == kMost || cmn->selList->count + kKeptFree >= cmn->selList->capacity) return;
      const bool shifted = last.shiftState != kShiftNone || last.wordMark != kMarkNone;
      const uint16_t symbol = shifted ? alternative.upper[f] : alternative.lower[f];
      const uint16_t letter = alternative.lower[f];
      const bool known = _RN5AWLdbHasSymbol(build.ling, build.language, letter) ||
                         (build.otherLanguage && _RN5AWLdbHasSymbol(build.ling, build.otherLanguage, letter));
      if (!known) continue;
      const bool digit = RN5GetSymbolClass(symbol) == kSymbolDigit;
      AddSymbol(build, symbol, kKindAppended,
                digit ? static_cast<float>(symbol) : std::max(1.0f, kHighest - kStep * static_cast<float>(symbol)));
      ++added;
    }
  }
}

// Letters typed behind a traced word are a word of their own, with the space put in for the user.
void AddAutoSpaced(const RN5AWListBuild& build) {
  const RN5WordSymbInfo* info = build.info;
  if (!build.cmn->options.autoSpace || info->explicitWord.length != 0) return;
  uint32_t start = build.count;
  while (start > 0 && info->symbols[start - 1].trace == 0) --start;
  if (start == 0 || start == build.count) return;
  RN5AWCandWord word = NewWord(build.cmn, kKindAutoSpace, kHighest);
  word.langSource = info->secondaryActive ? 2 : 1;
  word.wordLen = static_cast<uint16_t>(build.count - start);
  for (uint32_t i = 0; i < word.wordLen; ++i) word.symbols[i] = TypedSymbol(info->symbols[start + i]);
  AddWhole(build, &word);
}

}  // namespace

bool CollectWords(RN5AWListBuild* build) {
  RN5AWLingInfo* ling = build->ling;
  RN5AWLingCmnInfo* cmn = build->cmn;
  RN5AWSelList& list = *cmn->selList;
  const uint8_t filter = cmn->build.correctionFilter;
  uint8_t added = 0;
  AllowCompletions(*build, build->count);
  AddExactWord(build);
  if (build->count != 0) {
    AddExplicitWord(*build);
  } else if (cmn->options.contextBasedPrediction) {
    _RN5AWLdbPredictNextWords(ling, build->language, 0);
  }
  _RN5AWAddSourceWords(ling, 0, build->count, &added, 1, kSourcesWords | kSourcesTrace, filter);
  if (build->count != 0) {
    SearchDatabases(*build);
    _RN5AWAddSourceWords(ling, 0, build->count, &added, 1, kSourcesShortcuts, filter);
    AddSegments(*build);
    AddMarks(*build);
    AddLastSymbol(*build);
    AppendAlternatives(*build);
    AddAutoSpaced(*build);
  } else if (build->contextModel && list.count < cmn->options.nextWordLimit && !cmn->options.nextWordFlags[1]) {
    _RN5AWPredictFromLm(ling, build->language, cmn->options.nextWordSeeds);
  }
  _RN5AWAddSourceWords(ling, 0, build->count, &added, 1, kSourcesDeleted, filter);
  if (build->count != 0) _RN5AWSpaceSegmentCandidates(ling, filter, 0);
  list.count = _RN5AATreeCollect(list, list.rankRoot, list.order);
  return list.count != 0;
}
