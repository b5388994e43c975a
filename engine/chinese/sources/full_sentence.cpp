// Whole sentences for the input.
//
// Each of the best segmentations gives one or more: the phrases of its segments are searched, and either the n-gram
// model chooses among them or the best of each stand side by side. How likely the segmentation is goes into the score.
#include "engine/chinese/sources/full_sentence.h"

#include <algorithm>

#include "engine/chinese/database/chars.h"
#include "engine/chinese/database/nlm.h"
#include "engine/chinese/segments/readings.h"
#include "engine/chinese/segments/segment_spell.h"
#include "engine/chinese/sources/english_words.h"
#include "engine/chinese/sources/nlm_path.h"
#include "engine/chinese/sources/spelled_phrases.h"
#include "engine/chinese/spelling/spell.h"
#include "engine/chinese/state/input.h"
#include "engine/chinese/state/sel_list.h"

namespace {

constexpr uint32_t kReadings = 3;
constexpr uint32_t kSentencesOfReading = 4;
constexpr uint32_t kSegmentPhrases = 15;
constexpr uint32_t kStrongScore = 28672;
constexpr uint32_t kWeakSentence = 14848;
constexpr uint64_t kWorstCost = 40960;
constexpr uint8_t kOpenVowel = '*';  // double pinyin: the vowel isn't typed yet

using SentenceList = RN5CPSelListOf<kSentencesOfReading>;
using SegmentList = RN5CPSelListOf<kSegmentPhrases>;

// One segmentation of the input.
struct Reading {
  RN5CSPath path;
  uint32_t kind;
  bool endsAlphabetic;
  RN5CPSpell spell;  // with the delimiters and tones of the input; pinyin in double pinyin
  int32_t weight;    // of its taps
  uint8_t correctedKeys;
  bool dropped;
};

bool IsAlphabeticPhrase(const RN5CPLingInfo* ling, const RN5CSPath& path, uint32_t phrase) {
  return RN5_CS_IsAlphaDigitTrie(ling, path.slots[phrase], path.tries[phrase]);
}

// ---- What speaks against a phrase ----

int32_t PenaltyOfEnglish(uint32_t letters, bool severalLetters) {
  const int32_t penalty = letters == 1 ? 2000 : letters <= 3 ? 1200 : 800;
  return severalLetters ? 2 * penalty : penalty;
}

// The syllables that were typed as their initial alone.
struct Syllables {
  uint32_t count = 0;
  uint32_t abbreviated = 0;
  bool fullBeforeInner = false;  // one of them follows a full one, inside the phrase
  bool lastAbbreviated = false;
};

// Vowels are syllables by themselves. So are, in bopomofo, the letters from "zhi" on: seven initials that need no
// final, then finals and medials.
bool StandsAlone(uint32_t mode, uint8_t code) {
  constexpr uint8_t kZhi = 0xC0 + 14;
  if (mode == kCpBopomofo) return code >= kZhi;
  return mode == kCpPinyin && StartsWithVowel(code);
}

Syllables ReadSyllables(uint32_t mode, const uint8_t* codes, uint32_t count) {
  Syllables syllables;
  bool fullBefore = false;
  for (uint32_t i = 0; i < count;) {
    const uint32_t start = i++;
    while (i < count && !IsSyllableStartOf(mode, codes[i])) ++i;
    const bool onlyInitial = i - start == 1 || (mode == kCpPinyin && i - start == 2 && codes[start + 1] == 'h');
    const bool abbreviated = onlyInitial && (i - start > 1 || !StandsAlone(mode, codes[start]));
    ++syllables.count;
    syllables.abbreviated += abbreviated;
    syllables.lastAbbreviated = abbreviated;
    if (abbreviated && fullBefore && i < count) syllables.fullBeforeInner = true;
    fullBefore = !abbreviated;
  }
  return syllables;
}

int32_t PenaltyOfPhrase(uint32_t mode, const uint8_t* codes, uint32_t count) {
  const Syllables syllables = ReadSyllables(mode, codes, count);
  if (mode == kCpDoublePinyin) {
    const bool mixed = syllables.abbreviated != 0 && syllables.abbreviated != syllables.count;
    return mixed && syllables.lastAbbreviated ? 1800 : 0;
  }
  if (syllables.abbreviated == syllables.count) return 800;
  if (syllables.fullBeforeInner) return 3000;
  if (syllables.lastAbbreviated) return 800;
  return syllables.abbreviated != 0 ? 1000 : 0;
}

int32_t PenaltyOf(const RN5CPLingInfo* ling, const RN5CSPath& path) {
  int32_t penalty = 0;
  bool english = false;
  const uint8_t* codes = path.spell;
  const uint8_t* end = path.spell + path.spellLength;
  for (uint32_t phrase = 0; phrase < path.phraseCount; ++phrase) {
    const uint8_t* phraseEnd = std::find(codes, end, kCpSegmentMark);
    const uint32_t length = static_cast<uint32_t>(phraseEnd - codes);
    if (IsAlphabeticPhrase(ling, path, phrase)) {
      penalty += PenaltyOfEnglish(length, ling->inputKind == kCpSeveralLetters);
      english = true;
    } else {
      penalty += PenaltyOfPhrase(ling->inputMode, codes, length);
    }
    codes = phraseEnd == end ? end : phraseEnd + 1;
  }
  return english ? penalty + 400 : penalty;
}

// ---- Joining phrases ----

void Append(RN5CPLingInfo* ling, const RN5CPSelItem& item, RN5CPSelItem* sentence) {
  const uint32_t at = sentence->length;
  const uint32_t count = std::min<uint32_t>(item.length, kCpMaxPhrase - at);
  std::copy_n(item.chars, count, sentence->chars + at);
  if (SlotOf(item) == 0) {
    std::copy_n(item.pids, count, sentence->pids + at);
  } else if (!RN5_CP_CategoryPidsToMain(ling, SlotOf(item), item.chars, item.pids, count, sentence->pids + at)) {
    std::fill_n(sentence->pids + at, count, kCpNoPid);
  }
  sentence->length = static_cast<uint8_t>(at + count);
  sentence->rank = std::max(sentence->rank, item.rank);
  if (sentence->spellLength != 0 && sentence->spellLength < kCpItemSpell) {
    sentence->spell[sentence->spellLength++] = kCpSegmentMark;
  }
  const uint32_t codes = std::min<uint32_t>(item.spellLength, kCpItemSpell - sentence->spellLength);
  std::copy_n(item.spell, codes, sentence->spell + sentence->spellLength);
  sentence->spellLength = static_cast<uint8_t>(sentence->spellLength + codes);
}

uint16_t Less(uint64_t score, int32_t offset) {
  return static_cast<uint16_t>(std::clamp<int64_t>(static_cast<int64_t>(score) - offset, 0, 0xFFFF));
}

// ---- One segmentation ----

// Searches a segment, with looser rules each time nothing is found. Returns how often the rules were loosened.
uint32_t SearchSegment(RN5CPLingInfo* ling, const Reading& reading, const uint8_t* codes, uint32_t count, bool last,
                       SegmentList* list) {
  RN5CPSpellInfo info = {};
  info.kind = kCpSpellTyped;
  info.spell.count = static_cast<uint8_t>(count);
  std::copy_n(codes, count, info.spell.codes);
  info.pinyin = info.spell;
  info.asLongAsInput = info.coversSyllable = info.coversInput = info.aligned = 1;
  info.endsWithInitial = RN5_CP_EndsWithInitial(kCpPinyin, codes, count);
  info.weight = reading.weight;
  info.correctedKeys = reading.correctedKeys;
  info.followed = !last;
  info.alone = reading.path.phraseCount == 1;
  constexpr struct { bool partialAllowed, lastPartial; } kRules[] = {{false, false}, {true, false}, {true, true}};
  RN5_CP_InitSelList(list);
  uint32_t loosened = 0;
  for (const auto& rule : kRules) {
    RN5_CP_GetPhraseFromSpell(ling, &info, codes, count, list, kCpSearchAll, rule.partialAllowed, rule.lastPartial);
    if (list->count != 0) break;
    ++loosened;
  }
  RN5_CP_SortSelList(list);
  return loosened;
}

// The same for an English word, which only the end of the input may cut short.
uint32_t SearchEnglish(RN5CPLingInfo* ling, const RN5CPLatinLetters& letters, bool last, SegmentList* list) {
  RN5_CP_InitSelList(list);
  RN5_CP_BILING_PhraseSearch(ling, list, letters, false);
  const bool unfinished = list->count == 0 && last;
  if (unfinished) RN5_CP_BILING_PhraseSearch(ling, list, letters, true);
  RN5_CP_SortSelList(list);
  return unfinished;
}

// A dictionary may have found more than the input asks for.
void DropLonger(SegmentList* list, uint32_t syllables) {
  const SegmentList all = *list;
  RN5_CP_InitSelList(list);
  for (uint32_t i = 0; i < all.count; ++i) {
    if (SelItemAt(&all, i).length <= syllables) RN5_CP_AddSelItem(list, SelItemAt(&all, i));
  }
  if (list->count == 0) *list = all;
}

uint32_t SyllableCount(const uint8_t* codes, uint32_t count) {
  return static_cast<uint32_t>(std::count_if(codes, codes + count, IsSyllableStart));
}

void AddModelSentences(RN5CPLingInfo* ling, RN5CPNlmSausage* sausage, uint64_t base, int32_t offset,
                       RN5CPSelList* out) {
  RN5_CP_NLM_FindBestPath(ling, sausage);
  for (uint32_t p = 0; p < sausage->pathCount; ++p) {
    const RN5CPNlmPath& path = sausage->paths[p];
    RN5CPSelItem sentence = {};
    for (uint32_t s = ling->history.count; s < sausage->slotCount; ++s) {
      Append(ling, sausage->slots[s].items[path.chosen[s]], &sentence);
    }
    sentence.source = kCpSentence;
    sentence.score = path.cost >= kWorstCost ? uint16_t{0} : Less(base * (kWorstCost - path.cost) / kWorstCost, offset);
    RN5_CP_AddSelItem(out, sentence);
  }
}

void RN5_CP_AddFullSentence(RN5CPLingInfo* ling, const Reading& reading, const RN5CPSpell& spell, uint64_t base,
                            int32_t offset, RN5CPSelList* out) {
  const bool useModel = UsesNlm(ling);
  RN5CPNlmSausage sausage;
  RN5_CP_NLM_InitSausage(&sausage);
  if (useModel) RN5_CP_NLM_AppendSelHistToSausage(ling, &sausage);

  RN5CPSelItem sentence = {};
  SegmentList list;
  const uint8_t* codes = spell.codes;
  const uint8_t* end = spell.codes + spell.count;
  uint32_t segments = 0;
  for (; codes != end; ++segments) {
    const uint8_t* segmentEnd = std::find(codes, end, kCpSegmentMark);
    const uint32_t length = static_cast<uint32_t>(segmentEnd - codes);
    if (segments < reading.path.phraseCount && IsAlphabeticPhrase(ling, reading.path, segments)) {
      base >>= SearchEnglish(ling, {codes, length, length, 0, 0}, segmentEnd == end, &list);
    } else {
      base >>= SearchSegment(ling, reading, codes, length, segmentEnd == end, &list);
    }
    if (list.count == 0) return;
    if (useModel) {
      if (segmentEnd == end) DropLonger(&list, SyllableCount(codes, length));
      RN5_CP_NLM_AppendSelListToSausage(ling, &sausage, &list);
    } else {
      Append(ling, SelItemAt(&list, 0), &sentence);
    }
    codes = segmentEnd == end ? end : segmentEnd + 1;
  }
  if (segments == 1 && (!useModel || ling->history.count == 0)) {
    const uint32_t offered = useModel ? list.count : 1;
    for (uint32_t i = 0; i < offered; ++i) RN5_CP_AddSelItem(out, SelItemAt(&list, i));
  } else if (useModel) {
    AddModelSentences(ling, &sausage, base, offset, out);
  } else {
    sentence.source = kCpSentence;
    sentence.score = Less(base, offset);
    RN5_CP_AddSelItem(out, sentence);
  }
}

// Calls `use(spell)` for what a reading may be spelled like: in double pinyin the last vowel may still be open.
template <typename Use>
void ForEachSpelling(const RN5CPLingInfo* ling, const Reading& reading, const Use& use) {
  if (ling->inputMode != kCpDoublePinyin || !RN5_CP_HasOpenVowel(reading.spell.codes, reading.spell.count)) {
    use(reading.spell);
    return;
  }
  for (uint8_t vowel : {'A', 'E', 'O'}) {
    RN5CPSpell spell = reading.spell;
    std::replace(spell.codes, spell.codes + spell.count, kOpenVowel, vowel);
    use(spell);
  }
}

void _RN5_CP_SentenceFromPath(RN5CPLingInfo* ling, const Reading& reading, bool rivalEndsAlphabetic,
                              RN5CPSelList* out) {
  const RN5CSPath& path = reading.path;
  const uint64_t base = ling->inputKind == kCpSeveralLetters ? 17408 : 18944;
  int32_t offset = PenaltyOf(ling, path) - path.score / 20 - path.tapScore / 2;
  if (reading.kind == kCsPartial) offset += reading.endsAlphabetic && rivalEndsAlphabetic ? 3275 : 275;
  ForEachSpelling(ling, reading,
                  [&](const RN5CPSpell& spell) { RN5_CP_AddFullSentence(ling, reading, spell, base, offset, out); });
}

// ---- The readings ----

void SpellOut(const RN5CPLingInfo* ling, Reading* reading) {
  const RN5CPUnselected input = UnselectedInput(ling);
  uint8_t alphabetic[kCsPhrases];
  for (uint32_t i = 0; i < reading->path.phraseCount; ++i) alphabetic[i] = IsAlphabeticPhrase(ling, reading->path, i);
  RN5CPSpell& spell = reading->spell;
  spell.count = static_cast<uint8_t>(RN5_CP_CopyAddDelimiter(spell.codes, kCpMaxSpell, reading->path.spell,
                                                             reading->path.spellLength, input.symbols, input.count));
  reading->correctedKeys = static_cast<uint8_t>(
      RN5_CP_RegionalCorrectedCount(ling, spell.codes, spell.count, alphabetic, input.symbols, input.count));
  reading->weight = RN5_CP_TapProbToSpellWeight(reading->path.tapScore, reading->correctedKeys);
  if (ling->inputMode == kCpDoublePinyin) {
    const RN5CPSpell keys = spell;
    RN5_CP_DoublePinyinSegmentsToPinyin(keys.codes, keys.count, alphabetic, reading->path.phraseCount, &spell);
  }
}

// Completes what follows from a reading's path. False when there is none.
bool Describe(const RN5CPLingInfo* ling, uint32_t kind, Reading* reading) {
  if (kind == kCsNone) return false;
  reading->kind = kind;
  reading->endsAlphabetic = IsAlphabeticPhrase(ling, reading->path, reading->path.phraseCount - 1u);
  reading->dropped = false;
  SpellOut(ling, reading);
  return true;
}

// The best readings of the input; without a model only the first. Returns how many there are.
uint32_t TakeReadings(const RN5CSSbiInfo* sbi, Reading* readings) {
  const uint32_t wanted = UsesNlm(sbi->ling) ? kReadings : 1;
  uint32_t count = 0;
  while (count < wanted &&
         Describe(sbi->ling, RN5_CS_GetCandidate(sbi, count, &readings[count].path), &readings[count])) {
    ++count;
  }
  return count;
}

// A reading that only begins its last phrase and cuts the same letters into more syllables says nothing new. Returns
// how many are left.
uint32_t DropRepeated(const RN5CPLingInfo* ling, Reading* readings, uint32_t count) {
  for (uint32_t i = 0; i < count; ++i) {
    for (uint32_t j = i + 1; j < count && !readings[i].dropped; ++j) {
      Reading& earlier = readings[i];
      Reading& later = readings[j];
      if (later.dropped || earlier.kind == later.kind ||
          !_RN5_CS_SameLetters(ling, SegmentsOf(earlier.path), SegmentsOf(later.path))) {
        continue;
      }
      if (later.kind == kCsPartial && later.path.syllableCount > earlier.path.syllableCount) {
        later.dropped = true;
      } else if (earlier.kind == kCsPartial && earlier.path.syllableCount > later.path.syllableCount &&
                 (i != 0 || ling->sbi.activePrefix.length == 0)) {
        earlier.dropped = true;
      }
    }
  }
  const auto dropped = [](const Reading& reading) { return reading.dropped; };
  return static_cast<uint32_t>(std::remove_if(readings, readings + count, dropped) - readings);
}

// Whether a candidate is spelled like this reading. A set of tones allows each of them.
bool Spells(const Reading& reading, const RN5CPSelItem& item) {
  uint32_t i = 0;
  uint32_t j = 0;
  const RN5CPSpell& spell = reading.spell;
  while (true) {
    while (i < spell.count && spell.codes[i] == kCpSegmentMark) ++i;
    while (j < item.spellLength && item.spell[j] == kCpSegmentMark) ++j;
    if (i == spell.count || j == item.spellLength) return i == spell.count && j == item.spellLength;
    const uint8_t a = spell.codes[i++];
    const uint8_t b = item.spell[j++];
    if (a != b && (TonesOf(a) & TonesOf(b)) == 0) return false;
  }
}

// ---- The list ----

// One phrase alone is no sentence, but with a model it competes with them. A single letter doesn't.
bool MakesSentences(const RN5CPLingInfo* ling, const Reading& reading) {
  if (reading.path.phraseCount != 1) return true;
  return UsesNlm(ling) && !(reading.endsAlphabetic && reading.path.spellLength == 1);
}

void Merge(const Reading& reading, const RN5CPSelList* from, uint32_t count, RN5CPSelList* to) {
  for (uint32_t i = 0; i < std::min<uint32_t>(from->count, count); ++i) {
    RN5CPSelItem item = SelItemAt(from, i);
    if (SourceOf(item) == kCpSentence) {
      if (!reading.endsAlphabetic && item.length < reading.path.syllableCount) item.score /= 8;
      if (item.score < kWeakSentence) item.score = static_cast<uint16_t>(item.score * 3 / 4);
    }
    RN5_CP_AddSelItem(to, item);
  }
}

void AddSentences(RN5CPLingInfo* ling, const Reading& reading, bool rivalEndsAlphabetic, uint32_t most,
                  RN5CPSelList* list) {
  SentenceList found;
  RN5_CP_InitSelList(&found);
  _RN5_CP_SentenceFromPath(ling, reading, rivalEndsAlphabetic, &found);
  RN5_CP_SortSelList(&found);
  Merge(reading, &found, most, list);
}

// Where the last phrase begins.
const uint8_t* LastPhrase(const RN5CPSpell& spell) {
  const uint8_t* phrase = spell.codes + spell.count;
  while (phrase != spell.codes && phrase[-1] != kCpSegmentMark) --phrase;
  return phrase;
}

// What a reading says of the input. A phrase that is only begun may have no text for what was typed of it: it is known
// as a whole, and from a dictionary it comes as a whole. Those before it are whole.
enum class Text { kNone, kLonger, kAsTyped };
Text TextOf(RN5CPLingInfo* ling, const Reading& reading) {
  if (reading.kind == kCsComplete || reading.endsAlphabetic) return Text::kAsTyped;
  Text text = Text::kNone;
  ForEachSpelling(ling, reading, [&](const RN5CPSpell& spell) {
    const uint8_t* begun = LastPhrase(spell);
    const uint32_t length = static_cast<uint32_t>(spell.codes + spell.count - begun);
    SegmentList found;
    SearchSegment(ling, reading, begun, length, true, &found);
    if (UsesNlm(ling)) DropLonger(&found, SyllableCount(begun, length));
    if (found.count == 0) return;
    const bool asTyped = SelItemAt(&found, 0).length == SyllableCount(begun, length);
    text = std::max(text, asTyped ? Text::kAsTyped : Text::kLonger);
  });
  return text;
}

// Whether what was typed isn't offered, or only behind more than that.
bool MissesWhatWasTyped(RN5CPLingInfo* ling, const Reading* readings, uint32_t count) {
  const Text first = TextOf(ling, readings[0]);
  if (first != Text::kNone) return first == Text::kLonger;
  return std::all_of(readings + 1, readings + count,
                     [=](const Reading& reading) { return TextOf(ling, reading) != Text::kAsTyped; });
}

// The best reading that has a text for what was typed, where the first one lacks it: so do all that end with the same
// phrase. When none of the few that the lattice offers has one, whole phrases do.
bool FindWhatWasTyped(const RN5CSSbiInfo* sbi, const Reading& first, Reading* reading) {
  RN5CPLingInfo* ling = sbi->ling;
  const RN5CPSpell& lacking = first.spell;
  const RN5CPSpell& spell = reading->spell;
  for (uint32_t i = 1; Describe(ling, RN5_CS_GetCandidate(sbi, i, &reading->path), reading); ++i) {
    const bool endsAlike =
        std::equal(LastPhrase(lacking), lacking.codes + lacking.count, LastPhrase(spell), spell.codes + spell.count);
    if (!endsAlike && TextOf(ling, *reading) == Text::kAsTyped) return true;
  }
  return Describe(ling, RN5_CS_GetWholeCandidate(sbi, &reading->path), reading);
}

// The first reading's sentences stay in front. Those of one that spells a phrase do so as far as they are strong.
void KeepInFront(RN5CPSelList* list, bool spellsPhrase) {
  uint32_t stable = list->count;
  for (uint32_t i = 1; spellsPhrase && i < stable; ++i) {
    if (SelItemAt(list, i).score < kStrongScore) stable = i;
  }
  RN5_CP_SetStableCount(list, stable);
}

// The others end where they get much worse than those in front.
void CutWeakEnd(RN5CPSelList* list) {
  if (list->stableCount == 0) return;
  const uint32_t least = SelItemAt(list, list->stableCount - 1u).score / 10u;
  uint32_t end = list->stableCount;
  while (end < list->count && SelItemAt(list, end).score / 9u >= least) ++end;
  list->count = static_cast<uint16_t>(end);
}

}  // namespace

uint32_t _RN5_CP_BuildFullSentences(RN5CSSbiInfo* sbi, RN5CPSelList* list, RN5CSPath* spelled, RN5CSPath* cut) {
  RN5CPLingInfo* ling = sbi->ling;
  Reading readings[kReadings];
  const uint32_t count = DropRepeated(ling, readings, TakeReadings(sbi, readings));
  if (count == 0) return kCsNone;
  Reading* const end = readings + count;
  const bool wholeEndsAlphabetic = std::any_of(
      readings, end, [](const Reading& reading) { return reading.kind == kCsComplete && reading.endsAlphabetic; });

  // What was typed goes first, then whatever only begins so.
  Reading typed;
  const bool addsTyped = MissesWhatWasTyped(ling, readings, count) && FindWhatWasTyped(sbi, readings[0], &typed);
  if (addsTyped) AddSentences(ling, typed, wholeEndsAlphabetic, 1, list);

  const bool firstSpellsPhrase = sbi->activePrefix.length != 0;
  for (uint32_t i = 0; i < count; ++i) {
    const bool spellsPhrase = i == 0 && firstSpellsPhrase;
    if (spellsPhrase || addsTyped || MakesSentences(ling, readings[i])) {
      AddSentences(ling, readings[i], wholeEndsAlphabetic, kSentencesOfReading, list);
    }
    if (i == 0) KeepInFront(list, spellsPhrase);
  }
  RN5_CP_SortSelList(list);
  CutWeakEnd(list);

  const auto spellsFirst = [list](const Reading& reading) {
    return list->count != 0 && Spells(reading, SelItemAt(list, 0));
  };
  const Reading* found = std::find_if(readings, end, spellsFirst);
  const bool showsTyped = found == end && addsTyped && spellsFirst(typed);
  const Reading& best = found == end ? readings[0] : *found;
  const Reading& shown = showsTyped ? typed : best;
  *spelled = shown.path;
  *cut = best.path;
  return shown.kind;
}
