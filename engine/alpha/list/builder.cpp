#include "engine/alpha/list/builder.h"

#include <algorithm>
#include <iterator>

#include "engine/alpha/candidates/sel_list.h"
#include "engine/alpha/candidates/selection_history.h"
#include "engine/alpha/database/image.h"
#include "engine/alpha/learned/user_adaptation.h"
#include "engine/alpha/records/call_checks.h"
#include "engine/alpha/records/input_checks.h"
#include "engine/alpha/search/segments.h"
#include "engine/alpha/store/prediction.h"
#include "engine/core/symbols/class.h"

namespace {

constexpr uint32_t kNoDefault = 255;  // stored when a build chose none

// The search adapts these for a build; whatever way it ends, the caller finds them as they were.
class BuildSettings {
 public:
  explicit BuildSettings(RN5AWLingCmnInfo* cmn)
      : cmn_(cmn),
        completionPoint_(cmn->options.wordCompletionPoint),
        completion_(cmn->options.dbCompletion),
        searchFlags_(cmn->build.searchFlags) {}
  ~BuildSettings() {
    cmn_->options.wordCompletionPoint = completionPoint_;
    cmn_->options.dbCompletion = completion_;
    cmn_->build.searchFlags = searchFlags_;
  }
  BuildSettings(const BuildSettings&) = delete;
  BuildSettings& operator=(const BuildSettings&) = delete;

 private:
  RN5AWLingCmnInfo* cmn_;
  uint16_t completionPoint_;
  uint8_t completion_;
  uint8_t searchFlags_;
};

const RN5SymbRecord* LastSymbol(const RN5AWListBuild& build) {
  return build.count == 0 ? nullptr : &build.info->symbols[build.count - 1];
}
bool LastIs(const RN5AWListBuild& build, uint32_t inputKind) {
  const RN5SymbRecord* last = LastSymbol(build);
  return last && last->inputKind == inputKind;
}
bool LastIsSmartPunct(const RN5AWListBuild& build) {
  const RN5SymbRecord* last = LastSymbol(build);
  return last && last->kind == kKeySmartPunctuation;
}

// ---- How a build is to run ----

void ChooseLanguages(RN5AWListBuild* build) {
  const RN5AWLingCmnInfo* cmn = build->cmn;
  build->language = cmn->primaryLanguage;
  build->otherLanguage = cmn->secondaryLanguage;
  if (build->info->secondaryActive && cmn->secondaryLanguage) std::swap(build->language, build->otherLanguage);
}

// Two letters are too few for the fast search to correct, but enough to find "i'm" for "im".
uint8_t SearchFlags(const RN5AWListBuild& build) {
  constexpr uint8_t kTrace = 0xEF;
  constexpr uint8_t kTwoLetters = 1 | kSearchFreeSymbols;
  constexpr uint8_t kWithEndings = kTwoLetters | kSearchFast;
  const RN5AWBuildState& state = build.cmn->build;
  if (state.traceInput) return kTrace;
  if (state.searchFlags != 0) return state.searchFlags;
  const uint32_t number = LanguageNumber(build.language);
  const bool shortens = number == 0 || number == 9 || number == 12;  // English and French
  if (build.count == 2 && state.correctionFilter != 0 && shortens) return kTwoLetters;
  return state.endingTags ? kWithEndings : uint8_t{0};
}

void SetCompletion(const RN5AWListBuild& build, bool predictive) {
  RN5AWOptions& options = build.cmn->options;
  if (!LastIs(build, kInputMultitap)) {
    const bool knowsContext = build.contextModel || build.contextData;
    if (predictive && knowsContext) {
      options.wordCompletionPoint = 1;
    } else if (build.cmn->build.traceInput) {
      options.wordCompletionPoint = std::min<uint16_t>(options.wordCompletionPoint, 2);
    } else {
      options.wordCompletionPoint = std::min<uint16_t>(options.wordCompletionPoint, kAwMaxWord);
    }
  }
  if (predictive) options.dbCompletion = 1;
}

uint16_t MarkBefore(const RN5AWContext& context) {
  const uint16_t last = context.textLength == 0 ? uint16_t{0} : context.text[context.textLength - 1];
  return _RN5SymbolClassIsOne(last) ? last : uint16_t{0};
}

void ChooseSearch(RN5AWListBuild* build) {
  constexpr uint8_t kStrong = 2;
  RN5AWLingCmnInfo* cmn = build->cmn;
  RN5AWBuildState& state = cmn->build;
  state.traceInput = _RN5WordSymbHasFlaggedSymb(build->info);
  state.altInput = _RN5WordSymbHasAltInput(build->info);
  ChooseLanguages(build);
  build->contextModel = _RN5AWLdbHasLmModules(build->ling) != 0;
  build->contextData = cmn->options.contextBasedPrediction && _RN5AWDlmMaturity(build->ling) > kMaturityForData;
  _RN5AWLdbEnsureLanguage(build->ling, build->language);  // whose modules the notes below are about
  state.ngramModel = build->contextModel && cmn->ldb.model.ngrams;
  state.contextModel = build->contextModel && cmn->ldb.model.classes.present;
  state.endingTags = cmn->ldb.endings.present;

  const bool knowsContext = build->contextModel || build->contextData;
  const bool predictive = state.traceInput || (knowsContext && !cmn->options.contextManualMode);
  const uint32_t mode = cmn->options.spellCorrectionMode;
  state.correctionFilter = mode == 3 ? 1 : static_cast<uint8_t>(mode);
  if (predictive) state.correctionFilter = kStrong;
  if (build->info->explicitWordPlaced) state.correctionFilter = 0;
  state.searchFlags = SearchFlags(*build);
  SetCompletion(*build, predictive);
  state.fixedPrefixLength = static_cast<uint16_t>(LockedLength(build->info));
  state.markBefore = MarkBefore(cmn->context);
}

// 1: kinds of words first; 2: errors first; 3: scores first.
uint32_t RankingFromOptions(const RN5AWListBuild& build) {
  const RN5AWOptions& options = build.cmn->options;
  if (build.cmn->build.traceInput) return 3;
  if (options.buildMode != 0) return options.buildMode;
  if (build.contextModel || build.contextData) return 3;
  if (options.selectionListMode == 0) return 2;
  return build.cmn->build.altInput && options.altMode != 1 ? 3 : 1;
}

uint32_t RankingFor(const RN5AWListBuild& build, uint32_t fromOptions) {
  const bool knowsContext = build.contextModel || build.contextData;
  const bool multitap = LastIs(build, kInputMultitap);
  uint32_t mode = fromOptions;
  if (build.count == 0) return 3;
  if (!build.cmn->build.traceInput) {
    if (LastIsSmartPunct(build)) {
      mode = 1;
    } else if (multitap || (build.cmn->secondaryLanguage && !knowsContext)) {
      mode = 2;
    }
  }
  const bool keepsScores = knowsContext && !multitap && LastIsSmartPunct(build);
  return build.count == 1 && mode == 3 && !keepsScores ? 1 : mode;
}

void PrepareList(RN5AWListBuild* build) {
  constexpr uint32_t kSmallList = 64;
  RN5AWLingCmnInfo* cmn = build->cmn;
  const uint32_t fromOptions = RankingFromOptions(*build);
  const uint32_t ranking = RankingFor(*build, fromOptions);
  const bool byKind = ranking < 3 && !(build->contextModel && build->contextData);
  const bool quick = !cmn->build.traceInput && cmn->options.niceLatency;
  const bool small = LastIs(*build, kInputMultitap) || quick || byKind;
  _RN5AWSelLstSetup(build->ling, small ? kSmallList : 0, cmn->build.endingTags);
  _RN5AWSelLstClear(build->ling);
  cmn->build.exactIndex = kAwNoIndex;
  cmn->selList->rankingMode = ranking;
  cmn->selList->secondMode = fromOptions;
}

// A detailed search tells a key's alternatives apart by their weights, so no two may be equal. The nearest free weight
// will do, rather above than below.
void SeparateWeights(RN5SymbRecord* symbol) {
  constexpr uint32_t kWeights = 256;
  bool taken[kWeights] = {};
  for (uint32_t i = std::min<uint32_t>(symbol->alternativeCount, kMaxAlternatives); i > 0; --i) {
    uint8_t& weight = symbol->alternatives[i - 1].weight;
    uint32_t free = weight;
    while (free < kWeights && taken[free]) ++free;
    if (free == kWeights) {
      free = weight;
      while (taken[free]) --free;  // 16 alternatives never fill 256 weights
    }
    weight = static_cast<uint8_t>(free);
    taken[free] = true;
  }
}

void SeparateChangedWeights(const RN5AWListBuild& build) {
  if (build.full) return;
  for (uint32_t i = 0; i < build.count; ++i) {
    RN5SymbRecord& symbol = build.info->symbols[i];
    if (!symbol.alternativesChanged) continue;
    symbol.alternativesChanged = 0;
    const bool ambiguous = symbol.inputKind == kInputRegional || symbol.inputKind == 2 || symbol.inputKind >= 5;
    if (build.cmn->build.searchFlags == 0 || !ambiguous || symbol.kind == kKeySmartPunctuation) continue;
    SeparateWeights(&symbol);
  }
}

// ---- One build ----

void BuildForLength(RN5AWLingInfo* ling, uint32_t length, bool full, uint16_t* code) {
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  RN5AWListBuild build = {};
  build.ling = ling;
  build.cmn = cmn;
  build.info = cmn->wordSymbInfo;
  build.count = length;
  build.full = full;
  const uint8_t whole = build.info->count;
  build.info->count = static_cast<uint8_t>(length);
  const BuildSettings settings(cmn);

  ChooseSearch(&build);
  build.ownWeight = _RN5AWDlmWeight(ling, length == 0);
  NotePrefixWord(ling, length, length == cmn->build.previousLength + 1u);
  NoteSegments(ling);
  PrepareList(&build);
  if (length != 0 || cmn->options.nextWordPrediction) {
    _RN5AW_UA_UpdateCache(ling);
    SeparateChangedWeights(build);
    AddReports(build);
    if (CollectWords(&build) && ScoreList(&build)) OrderList(&build);
  }
  *code = build.code;
  build.info->count = whole;
  cmn->build.previousLength = static_cast<uint8_t>(length);
}

// ---- Which lengths ----

// Everything has to be looked up again in another language.
void ForgetOtherLanguage(RN5AWLingCmnInfo* cmn, uint32_t count) {
  RN5AWBuildState& state = cmn->build;
  if (state.primaryLanguage == cmn->primaryLanguage && state.secondaryLanguage == cmn->secondaryLanguage) return;
  std::fill_n(cmn->change.symbolChanged, count, uint8_t{1});
  std::fill_n(cmn->change.symbolLocked, count, uint8_t{0});
  std::fill(std::begin(state.lengths), std::end(state.lengths), RN5AWLengthCache{});
  state.primaryLanguage = cmn->primaryLanguage;
  state.secondaryLanguage = cmn->secondaryLanguage;
}

// How many leading symbols are as they were. Positions that a locked word only fixed need no new list.
uint32_t UnchangedLength(RN5AWLingCmnInfo* cmn, uint32_t count) {
  const uint32_t locked = LockedLength(cmn->wordSymbInfo);
  uint32_t first = count;
  for (uint32_t i = count; i > 0; --i) {
    uint8_t& changed = cmn->change.symbolChanged[i - 1];
    uint8_t& fixed = cmn->change.symbolLocked[i - 1];
    if (fixed && i < locked) changed = 0;
    fixed = 0;
    if (changed) first = i - 1;
  }
  return first;
}

// A trace comes as a whole: no word ends inside it, and nobody sees the lists on its way.
bool IsInsideTrace(const RN5WordSymbInfo* info, uint32_t length) {
  return info->symbols[length - 1].trace != 0 && info->symbols[length - 1].trace == info->symbols[length].trace;
}

// A length on the way is built anew when earlier lists can't be relied on.
bool IsFullBuild(const RN5AWLingCmnInfo* cmn, uint32_t length) {
  const RN5WordSymbInfo* info = cmn->wordSymbInfo;
  const RN5SymbRecord& last = info->symbols[length - 1];
  if (_RN5WordSymbHasAltInput(info) && !cmn->options.incrementalAlternatives) return true;
  return last.inputKind == kInputMultitap || cmn->change.changed != 0;
}

void BuildChangedLengths(RN5AWLingInfo* ling, uint16_t* code) {
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  RN5AWBuildState& state = cmn->build;
  const uint32_t count = cmn->wordSymbInfo->count;
  ForgetOtherLanguage(cmn, count);
  const uint32_t unchanged = UnchangedLength(cmn, count);
  if (unchanged < state.previousLength) _RN5AWSelHistReset(ling, unchanged + 1, kAwMaxWord);
  if (unchanged < state.previousLength && unchanged < count) {
    if (unchanged != 0) BuildForLength(ling, unchanged, false, code);
    state.previousLength = static_cast<uint8_t>(unchanged);
  }
  for (uint32_t length = state.previousLength + 1u; length < count; ++length) {
    if (IsInsideTrace(cmn->wordSymbInfo, length)) {
      state.lengths[length] = {};
    } else {
      BuildForLength(ling, length, IsFullBuild(cmn, length), code);
    }
  }
  BuildForLength(ling, count, false, code);
  std::fill_n(cmn->change.symbolChanged, kMaxInputSymbols, uint8_t{0});
  cmn->change.changed = 0;
}

// The input was replaced by an explicit word, once.
bool TakesExplicitWord(RN5WordSymbInfo* info) {
  if (!info->explicitWordRetry) return false;
  info->explicitWordRetry = 0;
  if (info->explicitWordPlaced || info->explicitWord.length == 0) return false;
  const RN5SymbWord word = info->explicitWord;
  if (_RN5_ReplaceInputByWord(info, &word) != kRn5Ok) return false;
  info->explicitWord = word;
  info->explicitWordPlaced = 1;
  return true;
}

uint32_t Build(RN5AWLingInfo* ling, uint8_t* count, uint8_t* defaultIndex, uint16_t* code) {
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  *count = *defaultIndex = 0;
  *code = 0;
  if (cmn->wordSymbInfo->count > kMaxInputSymbols) {
    _RN5AWSelLstClear(ling);
    return kRn5TooManySymbols;
  }
  if (cmn->change.inputReplaced) {
    cmn->change.inputReplaced = 0;
    _RN5AWReselectSetup(ling);
  }
  cmn->change.dirty = 0;
  BuildChangedLengths(ling, code);
  cmn->wordSymbInfo->listBuilt = 1;

  RN5AWBuildState& state = cmn->build;
  const uint32_t shown = cmn->selList->count;
  const bool predicted = cmn->wordSymbInfo->count == 0;
  *count = static_cast<uint8_t>(predicted ? std::min<uint32_t>(shown, cmn->options.nextWordLimit) : shown);
  if (state.defaultIndex == kAwNoIndex) {
    state.defaultIndex = kNoDefault;
  } else if (state.defaultIndex != kNoDefault) {
    *defaultIndex = static_cast<uint8_t>(state.defaultIndex);
  }
  return shown == 0 && *code == 0 ? kRn5NoWord : kRn5Ok;
}

}  // namespace

uint32_t RN5AWSelLstBuild(RN5AWLingInfo* ling, uint8_t* count, uint8_t* defaultIndex, uint16_t* code) {
  if (const uint32_t status = _RN5AW_SysBasicCheck(ling)) return status;
  if (!count || !defaultIndex || !code) return kRn5NullArgument;
  uint32_t status = Build(ling, count, defaultIndex, code);
  if (TakesExplicitWord(ling->lingCmnInfo->wordSymbInfo)) status = Build(ling, count, defaultIndex, code);
  return status;
}
