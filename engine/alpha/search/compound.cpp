// Searches a database that lists stems and endings apart.
//
// Endings are listed backwards, from their last letter on. Those that may close the input are found first; then every
// stem that may open it is joined with each of them that it takes, and the whole is measured like any other word. Since
// stems of one search share their columns, joining costs little more than the ending.
#include <algorithm>
#include <cmath>
#include <tuple>

#include "engine/alpha/database/endings.h"
#include "engine/alpha/database/walk.h"
#include "engine/alpha/records/search_filter.h"
#include "engine/alpha/search/search.h"
#include "engine/alpha/search/walk_matches.h"
#include "engine/core/symbols/class.h"

namespace {

using Ending = RN5AWFoundEndings::Ending;

// The edits between an ending and the end of the input, wherever that begins. What the full measure lets pass for
// nothing costs nothing here.
uint8_t EditsToInputEnd(const RN5AWLingCmnInfo* cmn, const uint16_t* backwards, uint32_t length) {
  const RN5AWSearchState& search = cmn->search;
  uint8_t column[kMaxInputSymbols + 1];
  const auto isNeeded = [&search](uint32_t i) {  // no key that a finger only crossed
    return !(search.optionalPositions >> (search.symbolCount - i) & 1);
  };
  column[0] = 0;
  for (uint32_t i = 1; i <= search.symbolCount; ++i) column[i] = static_cast<uint8_t>(column[i - 1] + isNeeded(i));
  for (uint32_t j = 0; j < length; ++j) {
    const bool free = _RN5_IsFreeChar(backwards[j]) || (j > 0 && backwards[j] == backwards[j - 1]);
    uint8_t diagonal = column[0];
    column[0] = static_cast<uint8_t>(column[0] + !free);
    for (uint32_t i = 1; i <= search.symbolCount; ++i) {
      const bool match = search.accepted[search.symbolCount - i].find(backwards[j]) != nullptr;
      const int edits = std::min({diagonal + !match, column[i] + !free, column[i - 1] + isNeeded(i)});
      diagonal = column[i];
      column[i] = static_cast<uint8_t>(edits);
    }
  }
  return *std::min_element(column, column + search.symbolCount + 1);
}

bool RanksAhead(const Ending& a, const Ending& b) { return std::tie(a.edits, a.index) < std::tie(b.edits, b.index); }

void Note(RN5AWFoundEndings* found, const Ending& ending) {
  if (found->count < kMaxEndings) {
    found->endings[found->count++] = ending;
    return;
  }
  Ending* worst = std::max_element(found->endings, found->endings + kMaxEndings, RanksAhead);
  if (RanksAhead(ending, *worst)) *worst = ending;
}

// A bit for each tag, some of which share one: a stem and an ending without a common bit don't go together.
Ending::Tags TagBits(const RN5AWWordSearch& search, uint32_t list, uint32_t word) {
  Ending::Tags bits;
  for (LdbTagReader tags = _RN5AWLdbTags(search.ling, list, word); tags.next();) bits.set(tags.tag % bits.size());
  return bits;
}

void FindEndings(const RN5AWWordSearch& search) {
  RN5AWLingCmnInfo* cmn = search.cmn;
  RN5AWFoundEndings& found = cmn->search.found;
  RN5AWLdbMasks& masks = cmn->ldb.masks;
  found.count = 0;
  // The walk looks at the first listed letter, which is the last one typed.
  const uint32_t last = masks.inputLength - 1;
  masks.stemAny = masks.anyForm[last];
  masks.stemAny.add(cmn->ldb.symbols.freeCodes);
  masks.stemPrimary = masks.primaryForm[last];
  masks.stemPrimary.add(cmn->ldb.symbols.freeCodes);
  if (cmn->search.swappablePositions && cmn->search.maxEdits != 0) {  // it may be wrong, or yet to come
    masks.stemAny.addAll();
    masks.stemPrimary.addAll();
  }
  masks.minLength = 1;
  _RN5AWLdbSelectWordList(search.ling, kLdbEndingList);
  uint16_t word[kLdbMaxPositions];
  uint16_t length = 0;
  for (_RN5AWLdbStartWalk(search.ling, word, &length, 1); !LdbWalkEnded(cmn); _RN5AWLdbNextStemWord(search.ling)) {
    const uint8_t edits = EditsToInputEnd(cmn, word, length);
    if (edits > cmn->search.maxEdits) continue;
    const uint32_t index = LdbWalkIndex(cmn);
    Ending ending = {TagBits(search, kLdbEndingList, index), index, edits, static_cast<uint8_t>(length), {}};
    std::reverse_copy(word, word + length, ending.symbols);
    Note(&found, ending);
  }
  _RN5AWLdbSelectWordList(search.ling, kLdbMainList);
  std::sort(found.endings, found.endings + found.count, RanksAhead);
}

// Each class halves how common a word is; its ranks in the two lists order the words of one class.
float FrequencyOfClass(uint32_t tagClass, uint32_t stemRank, uint32_t endingRank) {
  constexpr double kStep = 392.15686;
  constexpr uint32_t kMostCommon = 14;
  const double place = std::ldexp(kStep, static_cast<int>(kMostCommon - std::min(tagClass, kMostCommon)));
  const double inClass = (1 - 1 / (stemRank + 1.0) - 0.5 / (endingRank + 1.0)) * place;
  return static_cast<float>(4294967296.0 / std::max(1.0, place - kStep + 1 + inClass));
}

void OfferInClass(const RN5AWWordSearch& search, RN5AWListedWord word, uint32_t tagClass, uint32_t endingRank,
                  const RN5AWMeasure& measure) {
  constexpr uint32_t kFrequent = 10;
  word.frequency = FrequencyOfClass(tagClass, word.index + 1, endingRank);
  word.frequent = tagClass > kFrequent;
  OfferWord(search, word, measure);
}

void JoinEndings(const RN5AWWordSearch& search, uint32_t stem, uint16_t* word, uint32_t length) {
  RN5AWLingCmnInfo* cmn = search.cmn;
  const RN5AWFoundEndings& found = cmn->search.found;
  const Ending::Tags tags = TagBits(search, kLdbMainList, stem);
  RN5AWMeasure measure;
  for (uint32_t i = 0; i < found.count; ++i) {
    const Ending& ending = found.endings[i];
    if ((ending.tags & tags).none()) continue;
    const uint32_t tagClass = _RN5AWLdbSharedClass(search.ling, stem, ending.index);
    if (tagClass == kNoSharedTag) continue;
    const uint32_t whole = length + ending.length;
    std::copy_n(ending.symbols, ending.length, word + length);
    if (!MeasureFull(cmn, word, whole, &measure)) continue;
    OfferInClass(search, {word, whole, stem, 0, false}, tagClass, ending.index + 1, measure);
  }
}

}  // namespace

void _RN5AWLdbSearchCompound(const RN5AWWordSearch& search) {
  RN5AWLingCmnInfo* cmn = search.cmn;
  const uint8_t flags = cmn->build.searchFlags ? cmn->build.searchFlags : uint8_t{kSearchPrepared};
  _RN5AWSearchSetup(search.ling, search.start, search.count, search.correctionMode, flags,
                    static_cast<uint8_t>(LanguageNumber(cmn->ldbLanguage)));
  _RN5AWBuildPositionMasks(search.ling);
  FindEndings(search);

  _RN5AWBuildPositionMasks(search.ling);
  RN5AWLdbMasks& masks = cmn->ldb.masks;
  masks.stemSwitch = 1;
  const bool mayBeSwapped = cmn->search.swappablePositions >> 1 & 1 && cmn->search.maxEdits != 0;
  if (mayBeSwapped && !(FirstSymbolFilter(cmn->options) & kFirstFromFirstKey)) {
    masks.stemAny.add(masks.anyForm[1]);
    masks.stemPrimary.add(masks.primaryForm[1]);
  }
  uint16_t word[2 * kLdbMaxPositions];
  uint16_t length = 0;
  RN5AWMeasure measure;
  for (_RN5AWLdbStartWalk(search.ling, word, &length, 1); !LdbWalkEnded(cmn); _RN5AWLdbNextStemWord(search.ling)) {
    const uint32_t stem = LdbWalkIndex(cmn);
    uint32_t last = 0;
    if (!MayBeginWord(cmn, word, length, &last)) continue;
    LdbTagReader tags = _RN5AWLdbTags(search.ling, kLdbMainList, stem);
    if (_RN5AWLdbStandsAlone(search.ling, stem) && tags.next() && MeasureFull(cmn, word, length, &measure)) {
      OfferInClass(search, {word, length, stem, 0, false}, tags.tagClass, 0, measure);
    }
    JoinEndings(search, stem, word, length);
  }
}
