// Walks the word list of a language for the input.
//
// Most searches run fast: the walk's masks let few words through, and those are compared in a narrow band. A build that
// wants symbols left out or letters typed once for two asks for the detailed search.
#include "engine/alpha/search/search.h"

#include <algorithm>

#include "base/hash.h"
#include "engine/alpha/candidates/insert.h"
#include "engine/alpha/candidates/sel_list.h"
#include "engine/alpha/candidates/trees.h"
#include "engine/alpha/database/image.h"
#include "engine/alpha/database/language_model.h"
#include "engine/alpha/database/lookup.h"
#include "engine/alpha/database/walk.h"
#include "engine/alpha/records/language_tables.h"
#include "engine/alpha/records/word_kinds.h"
#include "engine/alpha/search/next_words.h"
#include "engine/alpha/search/walk_matches.h"

namespace {

constexpr float kHighest = 4294967296.0f;

uint8_t KindInPass(uint32_t langPass) {
  const uint32_t later = langPass == 2 || langPass == 3 ? langPass - 1 : 0;
  return static_cast<uint8_t>(kKindLdb + kPassKinds * later);
}

void Prepare(const RN5AWWordSearch& search, uint8_t flags) {
  const uint8_t language = static_cast<uint8_t>(LanguageNumber(search.cmn->ldbLanguage));
  _RN5AWSearchSetup(search.ling, search.start, search.count, search.correctionMode, flags, language);
  _RN5AWBuildPositionMasks(search.ling);
}

void Offer(const RN5AWWordSearch& search, const uint16_t* symbols, uint32_t length, const RN5AWMeasure& measure) {
  const uint32_t index = LdbWalkIndex(search.cmn);
  const float frequency = kHighest / static_cast<float>(index + 1);
  const bool frequent = index < search.cmn->ldb.lists[kLdbMainList].frequentCount;
  OfferWord(search, {symbols, length, index, frequency, frequent}, measure);
}

// Behind a single key words are cut to its letter, so that all of one letter become one candidate. They come most
// frequent first: of the later ones only a shorter word can still change it.
class CutWords {
 public:
  explicit CutWords(const RN5AWWordSearch& search)
      : cuts_(search.count == 1 && search.cmn->build.maxCompletionLength == 1 && !search.cmn->build.stemsOffered) {}

  bool adds(const RN5AWLingCmnInfo* cmn, uint16_t first, uint16_t length) {
    if (!cuts_) return true;
    const uint32_t code = _RN5AWLdbSymbolToCode(cmn, first);
    if (code >= kLdbMaxCodes) return true;
    const bool isNew = shortest_[code] == 0 || length < shortest_[code];
    if (isNew) shortest_[code] = length;
    return isNew;
  }

 private:
  bool cuts_;
  uint16_t shortest_[kLdbMaxCodes] = {};
};

// What follows the words before has a place in a full list, however rare it is by itself. Where the user taught the
// word, that already says more.
bool DeservesPlace(const RN5AWWordSearch& search, uint32_t index, RN5AWCandWord* word) {
  if (!LmFollowedWords(search.ling, index)) return false;
  HashWord(word);
  return !FindSameWord(search.cmn, *word);
}

// Whether completions come into the list as the database spells them, and without the part that was typed. Words of
// Korean have no case.
bool KeepsSpelling(const RN5AWWordSearch& search) {
  const RN5AWBuildState& build = search.cmn->build;
  return search.cmn->search.marksSyllables && build.maxCompletionLength == kAwMaxWord && !build.stemsOffered &&
         !search.ling->convertSymb && search.cmn->selList->prefix.wordLen == 0;
}

// Words come most frequent first, so of completions that are as long and match the keys alike each ranks below the one
// before. When a full list has no room for one, it has none for the later ones until it changes. A word that another
// source gave is offered all the same: the list adds to it what the database knows. So is one that follows the context.
class RefusedWords {
 public:
  explicit RefusedWords(const RN5AWWordSearch& search)
      : list_(*search.cmn->selList), applies_(KeepsSpelling(search)), changes_(list_.changes) {
    for (uint32_t i = 0; i < list_.count; ++i) listed_[list_.records[i].wordHash % kPlaces] = true;
  }

  bool have(const uint16_t* word, uint32_t length, const RN5AWMeasure& measure) const {
    return (lengths_ >> length & 1) && measures_[length] == measure && !listed_[Hash(word, length) % kPlaces];
  }

  // The word was offered.
  void note(uint32_t length, const RN5AWMeasure& measure) {
    const bool completes = measure.completion != 0 && measure.completion != kNoCompletion;
    if (list_.changes != changes_) {
      changes_ = list_.changes;
      lengths_ = 0;
    } else if (applies_ && completes && list_.count == list_.capacity) {
      lengths_ |= uint64_t{1} << length;
      measures_[length] = measure;
    }
  }

 private:
  static constexpr uint32_t kPlaces = 1024;
  const RN5AWSelList& list_;
  const bool applies_;
  uint32_t changes_;
  bool listed_[kPlaces] = {};  // by hash
  uint64_t lengths_ = 0;       // of refused words, a bit each
  RN5AWMeasure measures_[kLdbMaxPositions + 1];
};

}  // namespace

void OfferWord(const RN5AWWordSearch& search, const RN5AWListedWord& listed, const RN5AWMeasure& measure) {
  const RN5AWLingCmnInfo* cmn = search.cmn;
  RN5AWCandWord word;
  _RN5AWBlankWord(&word);
  word.wordLen = static_cast<uint16_t>(listed.length);
  std::copy_n(listed.symbols, listed.length, word.symbols);
  if (search.lowers) _RN5AWLowerString(word.symbols, listed.length, cmn->ldbLanguage);
  StoreMeasure(cmn->search, measure, &word);
  word.kindCode = KindInPass(search.langPass);
  word.langSource = search.langSource;
  word.contextOrder = _RN5AWLmTagWord(search.ling, listed.index);
  if (_RN5AWApplyInputCase(search.ling, &word, search.start, search.count, kNoSkippedPosition) != 0) return;
  word.complLen = measure.completion;
  word.wordIndex = listed.index + 1;
  word.frequency = listed.frequency;
  word.frequentWord = listed.frequent;
  word.exactBoost = DeservesPlace(search, listed.index, &word);
  _RN5AWSelLstScoreAndAdd(search.ling, &word, search.count, search.langPass);
}

static void _RN5AWLdbSearchFast(const RN5AWWordSearch& search) {
  constexpr uint32_t kLimit = 32;  // symbols
  RN5AWLingCmnInfo* cmn = search.cmn;
  if (search.count >= kLimit) return;
  Prepare(search, 0);
  uint16_t word[kLdbMaxPositions];
  uint16_t length = 0;
  RN5AWMeasure measure;
  CutWords cut(search);
  RefusedWords refused(search);
  for (_RN5AWLdbStartWalk(search.ling, word, &length, 0); !LdbWalkEnded(cmn); _RN5AWLdbNextWord(search.ling)) {
    if (!cut.adds(cmn, word[0], length)) continue;
    if (!MeasureFast(cmn, word, length, &measure)) continue;
    if (refused.have(word, length, measure) && !LmFollowedWords(search.ling, LdbWalkIndex(cmn))) continue;
    Offer(search, word, length, measure);
    refused.note(length, measure);
  }
}

// Where nothing is corrected, the second symbol already rules out most words.
static void FilterSecondSymbols(RN5AWLingCmnInfo* cmn) {
  const RN5AWSearchState& search = cmn->search;
  if (search.maxEdits != 0 || search.symbolCount < 2 || search.significantCount != search.symbolCount) return;
  RN5AWLdbMasks& masks = cmn->ldb.masks;
  masks.filtersSecond = 1;
  masks.second = masks.anyForm[1];
  if (search.flags & kSearchFreeSymbols) masks.second.add(cmn->ldb.symbols.freeCodes);
  if (search.flags & kSearchDoubledSymbols) masks.second.add(masks.anyForm[0]);
}

static void _RN5AWLdbSearchDetailed(const RN5AWWordSearch& search) {
  RN5AWLingCmnInfo* cmn = search.cmn;
  Prepare(search, cmn->build.searchFlags);
  FilterSecondSymbols(cmn);
  uint16_t word[kLdbMaxPositions];
  uint16_t length = 0;
  RN5AWMeasure measure;
  for (_RN5AWLdbStartWalk(search.ling, word, &length, 1); !LdbWalkEnded(cmn); _RN5AWLdbNextStemWord(search.ling)) {
    if (MeasureFull(cmn, word, length, &measure)) Offer(search, word, length, measure);
  }
}

void _RN5AWLdbSearchWords(RN5AWLingInfo* ling, uint32_t language, uint32_t start, uint32_t count, uint8_t* added,
                          uint32_t langPass, uint8_t correctionMode, uint8_t nextWordFirst) {
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  *added = 0;
  if (count == 0 || count > kMaxInputSymbols || start > kMaxInputSymbols - count || LanguageNumber(language) == 0)
    return;
  if (!(cmn->options.enabledDatabases & kAwLdb) || _RN5AWLdbEnsureLanguage(ling, language) != kRn5Ok) return;
  const uint32_t before = cmn->selList->accepted;
  _RN5AWLmCloseSuccessors(cmn);
  if (nextWordFirst) _RN5AWLdbPredictNextWords(ling, language, 1);

  const RN5AWLdbSymbols& symbols = cmn->ldb.symbols;
  RN5AWWordSearch search = {ling, cmn, start, count, langPass, correctionMode, 1, false};
  if (cmn->secondaryLanguage && language == cmn->secondaryLanguage) search.langSource = 2;
  search.lowers =
      symbols.upperCase != 0 && !_RN5AWIsNonAlphabeticLdb(ling) && (start != 0 || cmn->options.downshiftAllLdbWords);

  const uint8_t flags = cmn->build.searchFlags;
  if (cmn->ldb.endings.present) {
    _RN5AWLdbSearchCompound(search);
  } else if (flags == 0 || (flags & kSearchFast)) {
    _RN5AWLdbSearchFast(search);
  } else {
    _RN5AWLdbSearchDetailed(search);
  }
  cmn->search.flags = 0;
  *added = SelLstAddedSince(*cmn->selList, before);
}
