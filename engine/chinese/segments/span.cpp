// The phrases that a span of the input may spell.
#include "engine/chinese/segments/span.h"

#include <algorithm>

#include "engine/chinese/segments/paths.h"
#include "engine/chinese/segments/segment_spell.h"
#include "engine/chinese/segments/tone_spell.h"
#include "engine/chinese/segments/user_phrases.h"
#include "engine/chinese/segments/walk.h"
#include "engine/chinese/spelling/spell.h"

namespace {

// Travels through the walk as its untyped `to` and comes back in ScoreSpanPhrase. Slot and trie
// stay 0 while the dictionaries are searched, and are set anew before each trie.
struct Span {
  RN5CSColumn* found;
  uint8_t slot;
  uint8_t trie;
};

// The last syllable stands for itself; the others may have been typed as their initial alone.
bool HasOpenSyllables(uint32_t mode, const RN5CSPath& phrase) {
  // Two starts side by side mean that the first syllable has nothing but its initial: "NHao" is
  // open, "NiH" is not. Writing `i + 1 <` keeps an empty spelling from wrapping around.
  for (uint32_t i = 0; i + 1 < phrase.spellLength; ++i) {
    if (IsSyllableStartOf(mode, phrase.spell[i]) && IsSyllableStartOf(mode, phrase.spell[i + 1])) return true;
  }
  return false;
}

bool OnlyInitialsTyped(uint32_t mode, const RN5CSPath& phrase) {
  // In pinyin an 'h' passes as well, so that "ZhG" counts as initials alone.
  return std::all_of(phrase.spell, phrase.spell + phrase.spellLength,
                     [&](uint8_t code) { return IsSyllableStartOf(mode, code) || (mode == kCpPinyin && code == 'h'); });
}

// Turns a frequency into a score by the rank of the database: 1000 gives 1300 at priority 1 and
// 700 at 5 or above. The division rounds down.
int32_t ScaleByPriority(uint32_t priority, uint32_t frequency) {
  static constexpr uint8_t kPercent[] = {100, 130, 115, 100, 85, 70};
  return static_cast<int32_t>(frequency * kPercent[std::min<uint32_t>(priority, 5)] / 100);
}

// Which of two phrases that spell the whole input comes first: a Chinese one before an English one, then what the user
// takes more often, whatever the databases say, then one syllable before several. Letters that are one syllable mean it
// all the same; the keys of a keypad may as well mean another phrase.
bool GoesBefore(const RN5CSWalk& walk, const RN5CSPath& phrase, RN5CSPrefixSource source,
                const RN5CSActivePrefix& active) {
  const int32_t rank = Rank(phrase);
  const int32_t activeRank = active.score + active.tapScore;
  // An English phrase can only displace another English one, and only with a higher rank. On a tie
  // the earlier one stays.
  if (source == kCsFromAlphabeticTrie) return active.source == source && rank > activeRank;
  if (active.source == kCsFromAlphabeticTrie) return true;
  const bool keypad = walk.sbi->ling->inputKind == kCpSeveralLetters;
  const bool oneIsSyllable = (phrase.syllableCount == 1) != (active.syllableCount == 1);
  if (walk.taken != active.taken && (keypad || !oneIsSyllable)) return walk.taken > active.taken;
  if (phrase.syllableCount == 1 && active.syllableCount > 1) return true;
  // With equal rank fewer syllables win. If these are equal too, the phrase found first stays.
  return rank != activeRank ? rank > activeRank : phrase.syllableCount < active.syllableCount;
}

// A phrase that spells the whole input goes before everything else that does.
void OfferActivePrefix(const RN5CSWalk& walk, const RN5CSPath& phrase, RN5CSPrefixSource source) {
  // Shared by all spans of the build; a length of 0 means that nothing has been offered yet.
  RN5CSActivePrefix& active = walk.sbi->activePrefix;
  if (active.length != 0 && !GoesBefore(walk, phrase, source, active)) return;
  active.length = phrase.spellLength;
  active.score = phrase.score;
  active.tapScore = phrase.tapScore;
  std::copy_n(phrase.spell, phrase.spellLength, active.spell);
  active.slots[0] = phrase.slots[0];
  active.tries[0] = phrase.tries[0];
  active.phraseCount = 1;
  active.source = source;
  // Kept so that GoesBefore can weigh later phrases against this one.
  active.taken = walk.taken;
  active.syllableCount = phrase.syllableCount;
  active.position = kCsNotFound;
}

// What a reading says, without a score yet.
RN5CSPath PhraseOf(const Span& span, const RN5CSWalk& walk, const RN5CSReading& reading) {
  RN5CSPath phrase = {};
  phrase.spellLength = static_cast<uint8_t>(RN5_CP_CopyExcludeDelimiter(phrase.spell, walk.codes, reading.input));
  phrase.slots[0] = span.slot;
  phrase.tries[0] = span.trie;
  phrase.phraseCount = 1;
  phrase.tapScore = reading.tapScore;
  phrase.correctedKeys = reading.correctedKeys;
  phrase.exactKeys = reading.exactKeys;
  return phrase;
}

void AddAlphabeticPhrase(Span* span, const RN5CSWalk& walk, const RN5CSReading& reading,
                         const RN5CSPhrasePoint& point) {
  constexpr uint32_t kMinActiveLetters = 4;
  const RN5CPLingInfo* ling = walk.sbi->ling;
  RN5CSPath phrase = PhraseOf(*span, walk, reading);
  phrase.syllableCount = phrase.spellLength;
  // A word that merely begins like this gets a third of what a whole one gets: a frequency of 1200
  // counts as 600 when whole, else as 200, before priority is applied.
  phrase.score = ScaleByPriority(ling->slots[span->slot]->priority, point.frequency / (point.whole ? 2 : 6));
  phrase.matchClass = MatchClassOf(reading.correctedKeys, reading.exactKeys, false);
  // Only a well matched phrase is renamed; a weaker class has to stay visible.
  if (phrase.matchClass == kCsWellMatched) phrase.matchClass = point.whole ? kCsAlphabetic : kCsOpen;
  _RN5_CS_InsertSpanPhrase(ling, phrase, point.whole ? &span->found->complete : &span->found->partial);
  if (point.whole && walk.first == 0 && reading.correctedKeys == 0 && phrase.spellLength >= kMinActiveLetters) {
    OfferActivePrefix(walk, phrase, kCsFromAlphabeticTrie);
  }
}

void ScoreSpanPhrase(void* to, const RN5CSWalk& walk, const RN5CSReading& reading, const RN5CSPhrasePoint& point) {
  Span* span = static_cast<Span*>(to);
  RN5CPLingInfo* ling = walk.sbi->ling;
  // The condition concerns the beginning of the input, so phrases that start later are not held to
  // it.
  if (walk.first == 0 && !RN5_CP_MeetsCondition(ling, walk.codes, reading.input)) return;
  if (walk.alphabetic) return AddAlphabeticPhrase(span, walk, reading, point);

  const uint32_t mode = ling->inputMode;
  // With partial spelling a marked point is enough. For "NiHao" from a dictionary, that is already
  // so at the 'H' of "NiH", though `point.whole` is still false there.
  const bool complete = walk.partial ? point.marked : point.whole;
  RN5CSPath phrase = PhraseOf(*span, walk, reading);
  const bool toned = std::any_of(walk.codes, walk.codes + reading.input, [](uint8_t c) { return TonesOf(c) != 0; });
  // Asked only when a tone was typed, since it may search all sources. It gets the codes with
  // their marks, which `phrase.spell` no longer has.
  if (toned && !RN5_CP_ValidateToneSpell(ling, walk.codes, reading.input)) return;

  // The less was typed of what the phrase holds, the less it counts. A frequency of 900 becomes
  // 450 for an incomplete phrase, 600 when only initials were typed, 450 when other letters had to
  // be completed, and 675 when it ends at a marked point that isn't whole.
  uint32_t frequency = point.frequency;
  if (!complete) {
    // Set for phrases the user's dictionary has learned: they are not offered by their beginning.
    if (walk.wholeOnly) return;
    frequency /= 2;
  } else if (reading.hasCompleted) {
    frequency = OnlyInitialsTyped(mode, phrase) ? frequency * 2 / 3 : frequency / 2;
  } else if (!point.whole) {
    frequency = frequency * 3 / 4;
  }
  phrase.score = ScaleByPriority(ling->slots[span->slot]->priority, frequency);
  phrase.syllableCount = static_cast<uint8_t>(RN5_CS_UpperCaseCount(mode, phrase.spell, phrase.spellLength));
  phrase.matchClass = MatchClassOf(reading.correctedKeys, reading.exactKeys, HasOpenSyllables(mode, phrase));
  _RN5_CS_InsertSpanPhrase(ling, phrase, complete ? &span->found->complete : &span->found->partial);
  // Stricter than `complete`: letters that were filled in or keys that were corrected keep a
  // phrase from becoming the active prefix.
  if (point.whole && !reading.hasCompleted && walk.first == 0 && reading.correctedKeys == 0) {
    OfferActivePrefix(walk, phrase, kCsFromPhraseTrie);
  }
}

// A trie has no phrase for more letters than this.
bool MayHold(const RN5CSTrieInfo& trie, const RN5CSKeys& keys, uint32_t first, uint32_t end) {
  // Delimiters and tones take up no letter of a trie and are not counted.
  const auto letters = std::count_if(keys.keys + first, keys.keys + end, [](const RN5CSKey& k) { return k.mark == 0; });
  return letters <= trie.maxSpan;
}

}  // namespace

uint32_t UsableTries(const RN5CSSbiInfo* sbi, uint32_t slot) {
  const RN5CPLingInfo* ling = sbi->ling;
  // Without the bilingual option, or outside pinyin, only the first trie of a slot is used.
  const bool bilingual = ling->inputMode == kCpPinyin && HasOption(ling, kCpOptionBilingual);
  return std::min<uint32_t>(ling->slots[slot]->trieCount, bilingual ? kCsTriesPerSlot : 1);
}

void _RN5_CS_SearchSpan(RN5CSSbiInfo* sbi, const RN5CSKeys& keys, uint32_t first, uint32_t last, RN5CSColumn* found) {
  Span span = {found, 0, 0};
  RN5CSWalk walk = {};
  walk.sbi = sbi;
  walk.keys = &keys;
  walk.first = first;
  // `last` is included: from 2 to 4 makes 3 symbols.
  walk.count = last + 1 - first;
  walk.partial = PartialSpellOn(sbi->ling);
  walk.pairs = ActiveMohuPairs(sbi->ling);
  walk.report = ScoreSpanPhrase;
  walk.to = &span;
  // Each start position has one bit in the masks of a column, so `first` must stay below 32.
  const uint32_t bit = 1u << first;
  RN5CSColumn& column = sbi->columns[last];
  // A span of one symbol has no shorter one to ask. This also keeps `last - 1` from being
  // evaluated when `last` is 0.
  const bool fresh = first == last;
  if (fresh || (sbi->columns[last - 1].openInDictionaries & bit) != 0) _RN5_CS_SearchUserPhrases(&walk);
  // `reached` is still false when the search was skipped, so a start once closed stays closed in
  // later columns. Bits are only cleared here; they must be set before the call.
  if (!walk.reached) column.openInDictionaries &= ~bit;

  // Otherwise a hit in the dictionaries would keep the tries open as well.
  walk.reached = false;
  const bool open = fresh || (sbi->columns[last - 1].openInTries & bit) != 0;
  for (uint32_t slot = 0; slot < sbi->ling->slotCount && open; ++slot) {
    for (uint32_t trie = 0; trie < UsableTries(sbi, slot); ++trie) {
      span.slot = static_cast<uint8_t>(slot);
      span.trie = static_cast<uint8_t>(trie);
      // Once tones were typed, English words are out of the question.
      const bool spoken = sbi->ling->toneCount != 0 && RN5_CS_IsAlphabeticTrie(sbi->ling, span.slot, span.trie);
      if (spoken || !MayHold(sbi->ling->slots[slot]->tries[trie], keys, first, last + 1)) continue;
      _RN5_CS_WalkPhraseTrie(&walk, slot, trie);
    }
  }
  if (!walk.reached) column.openInTries &= ~bit;
}
