// The score that a phrase gets.
#include "engine/chinese/phrases/score.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "base/numbers.h"
#include "engine/chinese/spelling/spell.h"

namespace {

// Gives a candidate a 16-bit score from its frequency and from how well it fits the input.
// RN5_CP_EncodeFreq first finds which syllables were only begun, then scores a traced spelling by
// its probability and any other by bonuses for what it covers, less a penalty for corrected keys.
// Only the second way can reject a phrase. RN5_CP_ScorePhrase and RN5_CP_ScoreWord take no
// spelling and go by lengths instead. Sums are signed, since penalties can push them below zero
// before the end.
bool OnlyBegins(const RN5CPFilterPosition& position, uint16_t pid) {
  return std::any_of(position.ranges, position.ranges + position.count,
                     [&](const RN5CPPidRange& range) { return pid >= range.exactEnd && pid < range.partialEnd; });
}

// How a phrase goes beyond what was typed.
struct RN5CPCompletion {
  bool inside;  // a syllable before the end, or an initial that ends the spelling, was only begun
  bool last;    // the last syllable was only begun
  bool longer;  // the phrase has more characters than the filter
};
// Only positions that both have are tested: three characters for two syllables set longer, and a
// begun second syllable sets last, or inside when the spelling ends with an initial.
RN5CPCompletion RN5_CP_FindCompletionType(const RN5CPPhraseFilter* filter, const uint16_t* pids, uint32_t count,
                                          bool endsWithInitial) {
  RN5CPCompletion completion = {false, false, filter->length < count};
  for (uint32_t i = 0; i < std::min<uint32_t>(count, filter->length); ++i) {
    if (!OnlyBegins(filter->positions[i], pids[i])) continue;
    const bool last = i + 1 == filter->length && !endsWithInitial;
    (last ? completion.last : completion.inside) = true;
  }
  return completion;
}

constexpr int32_t kMostFrequent = 256;  // no phrase of a database reaches it

struct Phrase {
  int32_t frequency;
  int32_t length;
  int32_t positions;  // of the filter
  RN5CPCompletion completion;
};

// What the match is worth. The whole input, read exactly, stands above everything else.
int32_t MatchBonus(const RN5CPLingInfo* ling, const RN5CPSpellInfo& info, const Phrase& phrase, int32_t value) {
  const int32_t codes = info.spell.count;
  const int32_t corrected = info.correctedKeys;
  const bool inside = phrase.completion.inside;
  const bool sameLength = phrase.length == phrase.positions;
  if (!phrase.completion.last) {
    if (sameLength && info.coversInput != 0 && (phrase.length >= 2 || !inside)) {
      // With 8 codes and nothing cut inside, two corrected keys keep 16384 and a third lowers it
      // to 9216; below 4 codes the quotient is 0 and one is enough.
      if (corrected != 0) return value + (inside ? 8192 : corrected > codes / 4 ? 9216 : 16384);
      if (!inside) return value | 0x8000;
      return value + (ling->inputKind == kCpSeveralLetters ? 12288 : 16384);
    }
    if (sameLength && info.coversInput == 0 && !inside && corrected == 0) return value + 8192;
    if (sameLength && (info.coversInput != 0 || inside) && info.asLongAsInput == 0) {
      // Longer spellings gain more: 6 codes add 4192, 3 add 4096.
      return corrected == 0 ? value + 32 * codes + 4000 : value;
    }
    if (sameLength && info.aligned != 0 && info.asLongAsInput != 0) return value + 32 * codes + 8096;
    if (!sameLength && !inside && info.aligned != 0 && info.asLongAsInput != 0) return value + 8192;
    if (sameLength || !inside) return value + 32 * codes + 4000;
  }
  return info.coversInput != 0 && !phrase.completion.longer ? value + 8192 : value;
}

// A character found by nothing but its initial is offered only when it is frequent, or when hardly more was typed.
bool MayStandForInitial(const RN5CPSpellInfo& info, int32_t frequency) {
  constexpr int32_t kVeryFrequent = 224;
  constexpr int32_t kFrequent = 144;
  const bool oneKey = info.spell.count == 1;
  if (frequency >= kVeryFrequent && oneKey && info.correctedKeys == 1) return true;
  return frequency >= kFrequent && (info.coversSyllable != 0 || (oneKey && info.correctedKeys == 0));
}

// On a keypad, where many phrases share their keys, what the user takes again and again comes first.
bool StandsAboveDatabases(const RN5CPLingInfo* ling, const RN5CPSpellInfo& info, const Phrase& phrase) {
  const bool keypad = ling->inputKind == kCpSeveralLetters && ling->inputMode != kCpDoublePinyin;
  return keypad && info.alone != 0 && !phrase.completion.inside && !phrase.completion.last &&
         phrase.frequency > static_cast<int32_t>(kCpTakenOnce);
}

uint16_t RN5_CP_SBI_ScorePhrase(const RN5CPLingInfo* ling, const RN5CPPhraseFilter* filter, const RN5CPSpellInfo& info,
                                const Phrase& phrase, bool fromUser, bool fromMaker, bool* reject) {
  const RN5CPCompletion& completion = phrase.completion;
  // An ending may be guessed only when the spelling covers the whole input.
  if (completion.last && info.coversInput == 0) {
    *reject = true;
    return 0;
  }
  int32_t value = phrase.frequency;
  if (phrase.length > 1) value = RN5_CP_AdjustFreq(value, ling->slots[filter->slot]->priority);
  if (fromMaker) value += 224;
  if (!completion.inside && info.aligned != 0) value += 96;
  value = MatchBonus(ling, info, phrase, value);

  const int32_t codes = info.spell.count;
  const int32_t corrected = info.correctedKeys;
  // The extra 256 exceeds the frequency of any database phrase, so frequency alone can't put one
  // back on top.
  if (fromUser) value += StandsAboveDatabases(ling, info, phrase) ? 96 + kMostFrequent : 96;
  value -= 1024 * corrected;
  // Three corrected keys of 4 cost 3072 and another 5376, together more than a bonus of 8192.
  if (corrected > codes / 2) value -= 5376;
  if (phrase.positions == 1 && completion.inside && info.asLongAsInput == 0 && info.prefixActive == 0) {
    if (!MayStandForInitial(info, phrase.frequency)) {
      *reject = true;
      return 0;
    }
    // Drops the bonuses and penalties gathered so far, so that a character found by its initial
    // ranks by frequency.
    value = phrase.frequency;
  }
  const int32_t beyond = phrase.length - phrase.positions;
  value += beyond > 0 ? -beyond * (fromMaker ? 2048 : 80) : 1024;
  // Example without weight, user or maker: a two-syllable phrase of frequency 200 at priority 0,
  // aligned and covering the whole input exactly, has 200 + 96 = 296, then 33064 with the top bit
  // set, and 34088 with the 1024 for its length.
  return Clamp<uint16_t>(value + info.weight);
}

// How likely the finger drew the spelling, then how frequent the phrase is. Whole syllables stand above cut ones.
uint16_t RN5_CP_Trace_ScorePhrase(const RN5CPLingInfo* ling, const RN5CPSpellInfo& info,
                                  const RN5CPCompletion& completion, uint32_t frequency, bool fromUser,
                                  bool fromMaker) {
  const uint32_t own = (fromMaker ? frequency / 8 + 256 : frequency) + (fromUser ? 64 : 0);
  // The logarithm of 0 would be minus infinity; the smallest normal float limits the loss to about
  // 1747 points.
  const float probability = std::max(info.probability, std::numeric_limits<float>::min());
  int32_t score = Saturate<int32_t>(std::floor(8192 + 20 * std::log(double{probability}) + own));
  // Below, codes[drawn] is the first code that was added rather than drawn; min keeps the unsigned
  // difference from wrapping.
  const uint32_t drawn = info.spell.count - std::min<uint32_t>(info.completed, info.spell.count);
  if (info.completed == 0) {
    score += 180;
  } else if (IsSyllableStartOf(ling->inputMode, info.spell.codes[drawn]) || info.spell.codes[drawn] == 'h') {
    score += 90;
  }
  // This is more than an unlikely drawing can lose above, so a whole last syllable outranks a cut
  // one of like frequency.
  if (!completion.last) score += 12288;
  if (!completion.inside) score += 48;
  return static_cast<uint16_t>(score);
}

}  // namespace

// A null info returns the bare frequency. The reject flag is cleared first, so callers needn't set
// it.
uint16_t RN5_CP_EncodeFreq(const RN5CPLingInfo* ling, const RN5CPPhraseFilter* filter, const RN5CPSpellInfo* info,
                           const uint16_t* pids, uint32_t count, uint32_t frequency, bool fromUser, bool fromMaker,
                           bool* reject) {
  *reject = false;
  if (info == nullptr) return Clamp<uint16_t>(frequency);
  const RN5CPCompletion completion = RN5_CP_FindCompletionType(filter, pids, count, info->endsWithInitial != 0);
  if (info->kind == kCpSpellTraced) {
    return RN5_CP_Trace_ScorePhrase(ling, *info, completion, frequency, fromUser, fromMaker);
  }
  const Phrase phrase = {static_cast<int32_t>(frequency), static_cast<int32_t>(count), filter->length, completion};
  return RN5_CP_SBI_ScorePhrase(ling, filter, *info, phrase, fromUser, fromMaker, reject);
}

// ---- Without a spelling ----

int32_t RN5_CP_AdjustFreq(int32_t frequency, uint32_t priority) {
  // Percent by priority: a frequency of 100 becomes 140 at priority 1 and 60 at 5; from 6 on it
  // stays as it is.
  static constexpr uint8_t kPercent[] = {100, 140, 120, 100, 80, 60};
  if (frequency < 0) return 0;
  return frequency * (priority < sizeof(kPercent) ? kPercent[priority] : 100) / 100;
}

uint16_t RN5_CP_ScorePhrase(int32_t frequency, uint32_t exponent, bool fromDictionary, uint32_t weight, uint32_t length,
                            uint32_t reference, uint32_t priority) {
  constexpr int32_t kMatch = 4096;
  int32_t score = length >= 2 ? RN5_CP_AdjustFreq(frequency, priority) : frequency;
  if (fromDictionary) score += 224;
  if (weight != 0) {
    // Each further character costs 128: after 2 known ones, one character adds 384 and two add
    // 256.
    score += 256 * static_cast<int32_t>(weight) - 128 * static_cast<int32_t>(length);
  } else if (reference != 0 && length >= reference) {
    // Exponent 3 makes an equal length worth 32768; one character more gives 2048, two give 1024,
    // and a shorter phrase gets nothing.
    score += length == reference ? kMatch << exponent : kMatch >> (length - reference);
  }
  return Clamp<uint16_t>(score);
}

uint16_t RN5_CP_ScoreWord(uint32_t frequency, int32_t bonus, uint32_t priority, const RN5CPWordMatch& match,
                          bool severalLetters) {
  constexpr int32_t kLetter = 4096;
  uint32_t base = 0;
  if (match.typed == match.input) {
    base = severalLetters ? 16384 : 20480;
  } else if (match.typed == match.segment) {
    base = 13568;
  } else if (match.completes) {
    base = 8192;
  }
  const uint8_t beyond = static_cast<uint8_t>(match.length - match.typed);
  // A word of 6 letters for an input of 5, all typed on single-letter keys without correction,
  // with frequency 100 and no bonus, gets 20580 - 6144 - 4096 = 10340. A frequency below 256
  // shares no bits with the base, so the OR adds it.
  const int32_t score = static_cast<int32_t>(frequency | base) - 6144 - kLetter * (match.corrected + beyond) + bonus;
  return Clamp<uint16_t>(RN5_CP_AdjustFreq(score, priority));
}
