/*
 * Gives a matched word the capitals that the path of the finger asks for, and rates how odd they
 * look. With capsGesture on, a circle above the keys raises the whole word at no cost. Otherwise,
 * with shiftGesture on, a start above the keys raises the first letter and each kEventLeft event
 * raises the letter whose stretch of the path it falls in. The word is changed in place before
 * Pattern counts its capitals, so those it already had count as well.
 */
#include "engine/alpha/list/trace_capitals.h"

#include <algorithm>

#include "engine/alpha/database/lookup.h"
#include "engine/alpha/records/language_tables.h"
#include "engine/core/symbols/class.h"

namespace {

// Which letters of a word are capitals now.
struct Pattern {
  uint32_t length;
  uint32_t inner = 0;  // capitals behind the first letter
  bool first, last, second, third;

  Pattern(const RN5AWCandWord& word, uint32_t language) : length(std::min<uint32_t>(word.wordLen, kAwMaxWord)) {
    const auto isCapital = [&](uint32_t i) { return i < length && RN5SymIsUpper(word.symbols[i], language); };
    for (uint32_t i = 1; i < length; ++i) inner += isCapital(i);
    first = isCapital(0);
    second = isCapital(1);
    third = isCapital(2);
    last = isCapital(length - 1);
  }

  // Words are written small, with a capital in front, or in capitals.
  float penalty(bool beginsWithI) const {
    constexpr uint32_t kShort = 4;
    // The case of no inner capitals comes first below, so a word of one letter or none gets 0
    // whatever this yields.
    const uint32_t innerLetters = length - 1;
    if (inner == 0 || (first && inner == innerLetters)) return 0;
    if (!first) {
      // "polisH" costs 2.5, "iDea" 0.25, "pOlish" and "pOLISH" 3.5, "pOLish" 4.5.
      if (inner == 1 && last) return 2.5f;
      if (inner == 1 && beginsWithI && second) return 0.25f;
      return inner == 1 || inner == innerLetters ? 3.5f : 4.5f;
    }
    // Capital in front: "PoLISH" costs 3.25, "POLISh" 7.5, "PoLish" 4.5 and "POlish" 10.
    if (inner + 1 == innerLetters && last) return 2 + 1.25f;
    if (inner + 1 == innerLetters && length > kShort && second) return 2 + 5.5f;
    return inner == 1 && length > kShort && third ? 2 + 2.5f : 2 + 8.0f;
  }
};

}  // namespace

float _VkSearch_TraceCapitals(const RN5AWLingInfo* ling, const VkTraceSearch& search, const VkWordQuery& query,
                              const uint8_t* cuts, RN5AWCandWord* word) {
  const RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  const RN5WordSymbInfo* info = cmn->wordSymbInfo;
  if (query.count == 0 || !_RN5AWIsAlphabeticLanguage(ling, word)) return 0;
  const uint32_t language = word->langSource == 2 ? cmn->secondaryLanguage : cmn->primaryLanguage;
  const auto raise = [&](uint32_t i) { word->symbols[i] = RN5SymToUpper(word->symbols[i], language); };
  const VkPathState& path = search.path;
  if (path.circledAbove && info->capsGesture) {
    if (word->wordLen == 1 && !_RN5AWListHasSymbol(language, word->symbols[0])) return 0;
    for (uint32_t i = 0; i < std::min<uint32_t>(word->wordLen, kAwMaxWord); ++i) raise(i);
    return 0;
  }
  if (!info->shiftGesture) return 0;
  bool any = path.points[0].at.y < 0;
  if (any) raise(0);
  for (uint32_t i = 0; i < path.eventCount; ++i) {
    if (path.events[i].kind != kEventLeft) continue;
    const uint32_t place = path.events[i].index / search.matcher.stride;
    // Finds the last key whose cut isn't behind the place: with cuts at 0, 3 and 7, place 5
    // belongs to key 1. The query may skip symbols of the word, so `characters` leads back to the
    // position in the word.
    uint32_t key = 0;
    while (key + 1 < query.count && cuts[key + 1] <= place) ++key;
    raise(query.characters[key]);
    any = true;
  }
  // A word that the path didn't change costs nothing, however its capitals are spread.
  return any ? Pattern(*word, language).penalty(word->symbols[0] == 'i') : 0;
}
