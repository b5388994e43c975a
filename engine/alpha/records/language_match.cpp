// Many scripts belong to one language. Otherwise the text is compared with profiles: in every language other letter
// sequences are frequent, and their order shows after a sentence or two. The distance of a profile is how far the
// text's sequences stand from their places in it.
#include "engine/alpha/records/language_match.h"

#include <algorithm>
#include <iterator>

#include "base/hash.h"
#include "engine/alpha/records/call_checks.h"
#include "engine/alpha/records/language_profiles.h"
#include "engine/core/symbols/class.h"

// Tells from its script and its letter statistics whether a text may be in a language.
// RN5AWIsLanguageMatch first looks for the one script of the text: without one the answer is no,
// and a script with a single language decides at once. Otherwise Measure ranks the text's
// sequences and keeps the distance to each profile in `languageDistances`, so asking about the
// same text for another language skips that work. Compare then weighs the language's own distance
// against the best one of the script and against close relatives. MayBeInLanguage takes every
// undecided or failed answer as true.
static_assert(std::size(kLanguageProfiles) == kAwLanguageProfiles);

namespace {

constexpr uint32_t kNoDistance = 0xFFFFFFFF;
constexpr uint32_t kPlaces = 400;  // of a profile
constexpr uint32_t kLongest = 5;   // symbols of a sequence
constexpr uint32_t kLongestWord = 32;

// The only language of a script, 0 for a script of several.
uint32_t LanguageOfScript(uint8_t script) {
  // Pairs of script and language number: script 3 gives 8 and the profiles aren't asked.
  constexpr uint8_t kOnly[][2] = {{3, 8},    {5, 90},   {6, 13},  {12, 116}, {13, 87},  {14, 115},
                                  {15, 132}, {16, 133}, {17, 99}, {18, 106}, {19, 124}, {20, 30},
                                  {21, 43},  {24, 96},  {26, 68}, {25, 18},  {31, 44}};
  for (const auto& [of, language] : kOnly) {
    if (of == script) return language;
  }
  return 0;
}

// The script of all symbols that have one; kScriptNone without any, or with several.
uint8_t ScriptOf(const uint16_t* text, uint32_t length) {
  uint8_t script = kScriptNone;
  for (uint32_t i = 0; i < length; ++i) {
    const uint8_t next = _RN5_GetSymbolScript(text[i]);
    if (next <= kScriptCommon) continue;
    if (script != kScriptNone && script != next) return kScriptNone;
    script = next;
  }
  return script;
}

// ---- The letter sequences of a text ----

struct Sequence {
  // Stands in for the letters, which aren't kept: sequences of equal hash and length count as one.
  uint32_t hash;
  uint32_t length;
  uint32_t count;
};

// Built on the stack by Measure: 1200 records of 12 bytes and 4096 slots of 2, about 22 kB.
class Sequences {
 public:
  Sequences(const uint16_t* text, uint32_t length) {
    // Blanks at the end of the text yield an empty word, which addWord drops.
    for (const uint16_t* at = text; at < text + length;) {
      const uint16_t* const begin = std::find_if_not(at, text + length, _RN5_IsWhitespaceSymbol);
      at = std::find_if(begin, text + length, _RN5_IsWhitespaceSymbol);
      if (at - begin <= static_cast<ptrdiff_t>(kLongestWord)) addWord(begin, at);
    }
    places_ = std::min(count_, kPlaces);
    // A selection sort that stops after the first 400 places; the records behind them stay
    // unordered and are no longer used.
    for (uint32_t i = 0; i < places_; ++i) {
      Sequence* const highest = std::max_element(
          all_ + i, all_ + count_, [](const Sequence& a, const Sequence& b) { return a.count < b.count; });
      std::swap(all_[i], *highest);
    }
    // The swaps moved the records, so the old numbers are void. Only ranked records get a slot
    // again, and from here on a number is the place plus 1.
    std::fill(std::begin(slots_), std::end(slots_), uint16_t{0});
    for (uint32_t i = 0; i < places_; ++i) slots_[slotOf(all_[i].hash, all_[i].length)] = static_cast<uint16_t>(i + 1);
  }

  uint32_t distance(const LanguageProfile& profile) const {
    uint32_t found = 0;
    uint32_t distance = 0;
    uint32_t place = 0;
    uint32_t hash = 0;
    uint32_t length = 0;
    // A space closes a sequence, so the last one in a profile counts only with a space behind it.
    for (const char16_t* next = profile.sequences; *next; ++next) {
      if (*next != ' ') {
        // Has to hash as addWord does, from 0 and symbol by symbol, or nothing would be found.
        hash = HashUnit(hash, *next);
        ++length;
        continue;
      }
      if (const uint16_t at = slots_[slotOf(hash, length)]) {
        // Both places count from 0: third in the text and tenth in the profile adds 7.
        distance += at - 1u > place ? at - 1u - place : place - (at - 1u);
        ++found;
      }
      ++place;
      hash = length = 0;
    }
    // Each ranked sequence that the profile lacks costs 400. With 50 ranked, 40 found and 300
    // added up so far, the distance is 300 + 10 * 400 = 4300.
    return place == 0 ? kNoDistance : distance + (places_ - found) * kPlaces;
  }

 private:
  static constexpr uint32_t kMost = 1200;
  static constexpr uint32_t kSlots = 4096;

  void addWord(const uint16_t* begin, const uint16_t* end) {
    // Enough for 32 letters and a `_` at both ends, so the closing one fits for every word the
    // constructor lets through.
    constexpr uint32_t kRoom = 35;
    uint16_t framed[kRoom] = {'_'};
    uint32_t length = 1;
    for (; begin < end; ++begin) {
      const bool letter = _RN5_GetSymbolClass(*begin) == kSymbolLetter || *begin == '\'';
      if (letter && length < kRoom) framed[length++] = *begin;
    }
    if (length == 1) return;
    if (length < kRoom) framed[length++] = '_';
    // "ab" is framed as "_ab_" and gives 4 + 3 + 2 + 1 = 10 sequences, the single `_` twice.
    for (uint32_t at = 0; at < length; ++at) {
      uint32_t hash = 0;
      for (uint32_t n = 1; n <= kLongest && at + n <= length; ++n) {
        hash = HashUnit(hash, framed[at + n - 1]);
        count(hash, n);
      }
    }
  }

  void count(uint32_t hash, uint32_t length) {
    uint16_t& number = slots_[slotOf(hash, length)];
    if (number != 0) {
      ++all_[number - 1].count;
    } else if (count_ < kMost) {
      all_[count_] = {hash, length, 1};
      number = static_cast<uint16_t>(++count_);
    }
  }

  // Where the sequence's number stands, counted from 1, or a 0 when it has none.
  uint32_t slotOf(uint32_t hash, uint32_t length) const {
    uint32_t at = (hash * 0x9E3779B1u + length) % kSlots;
    // At most 1200 of the 4096 slots are taken, so the search always ends at the sequence or at a
    // free slot.
    while (slots_[at] != 0 && (all_[slots_[at] - 1].hash != hash || all_[slots_[at] - 1].length != length)) {
      at = (at + 1) % kSlots;
    }
    return at;
  }

  Sequence all_[kMost];
  uint16_t slots_[kSlots] = {};
  uint32_t count_ = 0;
  uint32_t places_ = 0;
};

void Measure(const uint16_t* text, uint32_t length, RN5AWLanguageDistances* distances) {
  const uint32_t hash = Hash(text, length);
  if (distances->known && distances->textHash == hash) return;
  const Sequences sequences(text, length);
  for (uint32_t i = 0; i < kAwLanguageProfiles; ++i) {
    // Compare pairs distances and profiles by this index. All scripts are measured, since the
    // result is kept for later questions.
    distances->distances[i] = sequences.distance(kLanguageProfiles[i]);
  }
  distances->textHash = hash;
  distances->known = 1;
}

// ---- Languages that are hard to tell apart ----

bool IsSouthSlavic(uint32_t language) {
  return language == 27 || language == 36 || language == 89 || language == 128 || language == 151;
}
bool IsMalay(uint32_t language) { return language == 33 || language == 62 || language == 95 || language == 153; }

// One language number serves for all of these.
constexpr uint32_t kAnySouthSlavic = 26;

bool StandsFor(uint32_t profile, uint32_t language) {
  return profile == language || (language == kAnySouthSlavic && IsSouthSlavic(profile));
}
// For language 26 a profile of the group is both its own and a relative.
bool AreRelated(uint32_t profile, uint32_t language) {
  if (profile == language) return false;
  if (IsSouthSlavic(profile)) return IsSouthSlavic(language) || language == kAnySouthSlavic;
  return IsMalay(profile) && IsMalay(language);
}

// All three are percentages as `above` computes them: below `sure` it matches, above `rejected` it
// doesn't, and between them the text doesn't tell.
struct Limits {
  uint32_t sure;
  uint32_t margin;
  uint32_t rejected;
};
Limits LimitsFor(uint32_t length) {
  if (length < 10) return {2, 20, 16};
  return length < 25 ? Limits{4, 15, 11} : Limits{6, 10, 6};
}

uint32_t Compare(const RN5AWLanguageDistances& distances, uint32_t script, uint32_t length, uint32_t language,
                 uint8_t* match) {
  uint32_t best = kNoDistance;
  uint32_t own = kNoDistance;
  uint32_t related = kNoDistance;
  bool listed = false;
  for (uint32_t i = 0; i < kAwLanguageProfiles; ++i) {
    const LanguageProfile& profile = kLanguageProfiles[i];
    if (profile.script != script) continue;
    const uint32_t distance = distances.distances[i];
    listed |= profile.language == language;
    if (distance == kNoDistance) continue;
    best = std::min(best, distance);
    if (StandsFor(profile.language, language)) own = distance;
    if (AreRelated(profile.language, language)) related = std::min(related, distance);
  }
  if (own == kNoDistance && listed) return kRn5NotMatched;  // nothing is known of it
  // A distance of 0 also comes from a text without any counted sequence, such as a single word of
  // more than 32 symbols.
  if (own == kNoDistance || own == 0) {
    *match = 0;
    return kRn5Ok;
  }
  // By how many percent the best distance is smaller: 100 for a best of 80 gives 20. `best` is the
  // minimum of all that are passed in, so the subtraction can't wrap.
  const auto above = [best](uint32_t distance) { return distance == 0 ? 0 : 100 * (distance - best) / distance; };
  const Limits limits = LimitsFor(length);
  const uint32_t deviation = above(own);
  const uint32_t relatedDeviation = related == kNoDistance ? 100 : above(related);
  // A close relative vouches for the language: with 12 symbols, a relative at 0 and the language
  // at 12 match, as 12 is below the margin of 15. Should the language be nearer than the relative,
  // the difference wraps, but then its own deviation is already below `sure`.
  const bool near = relatedDeviation < limits.sure && deviation - relatedDeviation < limits.margin;
  if (deviation < limits.sure || near) {
    *match = 1;
  } else if (deviation <= limits.rejected) {
    return kRn5NotMatched;
  } else {
    *match = 0;
  }
  return kRn5Ok;
}

}  // namespace

uint32_t RN5AWIsLanguageMatch(RN5AWLingInfo* ling, const uint16_t* text, uint16_t length, uint32_t language,
                              uint8_t* match) {
  if (const uint32_t status = _RN5AW_SysBasicCheck(ling)) return status;
  if (!text || !match) return kRn5NullArgument;
  const uint32_t number = LanguageNumber(language);
  const uint8_t script = ScriptOf(text, length);
  if (script == kScriptNone) {
    *match = 0;
    return kRn5Ok;
  }
  if (const uint32_t only = LanguageOfScript(script)) {
    *match = only == number;
    return kRn5Ok;
  }
  RN5AWLanguageDistances& distances = ling->lingCmnInfo->languageDistances;
  Measure(text, length, &distances);
  return Compare(distances, script, length, number, match);
}

bool MayBeInLanguage(RN5AWLingInfo* ling, const uint16_t* text, uint32_t length, uint32_t language) {
  uint8_t match = 1;
  // The callee takes 16 bits. A plain cast would turn 65536 into 0, and an empty text matches
  // nothing.
  const uint16_t measured = static_cast<uint16_t>(std::min<uint32_t>(length, UINT16_MAX));
  return RN5AWIsLanguageMatch(ling, text, measured, language, &match) != kRn5Ok || match != 0;
}
