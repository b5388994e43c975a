// Filling the list: the whole sentences, the phrases of the current spelling, then those of the input's beginnings.
#include <algorithm>

#include "engine/chinese/database/nlm.h"
#include "engine/chinese/list/candidates.h"
#include "engine/chinese/list/traced_input.h"
#include "engine/chinese/segments/keys.h"
#include "engine/chinese/segments/meant_word.h"
#include "engine/chinese/segments/readings.h"
#include "engine/chinese/segments/segment_spell.h"
#include "engine/chinese/sources/english_words.h"
#include "engine/chinese/sources/initials.h"
#include "engine/chinese/sources/next_words.h"
#include "engine/chinese/sources/spelled_phrases.h"
#include "engine/chinese/spelling/spell.h"
#include "engine/chinese/state/input.h"
#include "engine/chinese/state/sel_list.h"

namespace {

constexpr uint32_t kPlainCapacity = 200;
constexpr uint32_t kMaxSentences = 2;
constexpr uint32_t kBestPrefixes = 40;
constexpr uint32_t kMaxDbSyllables = kCpMaxDbPhrase;

// Letters alone: no marks between them.
uint32_t LetterCount(const uint8_t* codes, uint32_t count) {
  return static_cast<uint32_t>(std::count_if(codes, codes + count, [](uint8_t code) {
    return code != kCpDelimiter && code != kCpSegmentMark && TonesOf(code) == 0;
  }));
}

struct Fill {
  RN5CPLingInfo* ling;
  RN5CPSelList* list;
  RN5CPUnselected input;
  uint32_t inputLetters;
  uint32_t firstSyllable;  // letters
  uint32_t firstSegment;   // letters
  uint32_t corrected;      // of the current spelling
  uint32_t meantWord;      // letters of the English word that the input begins with, or 0
  RN5CPSpell current;      // with delimiters, tones as sets
  RN5CPSpell usual;        // the best one whatever the user takes: the other phrases are ranked beside it

  bool onlyEnglish() const { return ling->activePrefix == kCpBilingualPrefix; }
  bool hasPrefix() const { return ling->activePrefix != kCpNoPrefix; }
  bool beginsInEnglish() const { return ling->segmentCount != 0 && ling->segmentAlphabetic[0] != 0; }
};

// The prefixes that may be searched: all, or the active one and those that go on from it.
struct PrefixRange {
  uint32_t first;
  uint32_t end;
};
PrefixRange ChosenPrefixes(const Fill& fill) {
  const uint32_t count = RN5_CS_GetPrefixCount(&fill.ling->sbi);
  if (!fill.hasPrefix() || fill.onlyEnglish()) return {0, count};
  const RN5CPPrefixGroup& group = fill.ling->prefixGroups[fill.ling->activePrefix];
  return {group.prefix, std::min<uint32_t>(group.prefix + group.merged, count)};
}

// A spelling with the delimiters and tones that were typed.
void AddMarks(const Fill& fill, const uint8_t* codes, uint32_t count, RN5CPSpell* out) {
  out->count = static_cast<uint8_t>(
      RN5_CP_CopyAddDelimiter(out->codes, kCpMaxSpell, codes, count, fill.input.symbols, fill.input.count));
}

uint32_t CorrectedKeys(const Fill& fill, const RN5CPSpell& spell, const uint8_t* alphabetic) {
  return RN5_CP_RegionalCorrectedCount(fill.ling, spell.codes, spell.count, alphabetic, fill.input.symbols,
                                       fill.input.count);
}

// How a spelling stands to the input. False when it can't be searched.
bool Describe(const Fill& fill, const RN5CPSpell& spell, int32_t tapScore, RN5CPSpellInfo* info) {
  const uint32_t mode = fill.ling->inputMode;
  const uint32_t letters = LetterCount(spell.codes, spell.count);
  info->kind = kCpSpellTyped;
  info->followed = 0;
  info->spell = spell;
  info->pinyin.count = 0;
  info->asLongAsInput = letters == fill.inputLetters;
  info->coversInput = letters == fill.inputLetters;
  info->alone = info->coversInput;
  info->coversSyllable = letters == fill.firstSyllable;
  info->prefixActive = fill.hasPrefix();
  info->endsWithInitial = RN5_CP_EndsWithInitial(mode, spell.codes, spell.count);
  info->aligned = RN5_CP_SyllablesAligned(mode, fill.usual.codes, fill.usual.count, spell.codes, spell.count);
  // What the best reading takes a tap for is settled for the phrases that it begins with, too. Weighed by their taps,
  // they would stand behind every character, which has fewer. But a Chinese reading of all keys that stands beside an
  // English word must fit the taps as well as the word does.
  const bool besideWord = fill.beginsInEnglish() && info->coversInput != 0;
  const bool meant = !besideWord && RN5_CP_BeginsWith(fill.usual.codes, fill.usual.count, spell.codes, spell.count);
  const uint32_t corrected = meant ? 0 : CorrectedKeys(fill, spell, nullptr);
  info->correctedKeys = static_cast<uint8_t>(corrected);
  info->weight = RN5_CP_TapProbToSpellWeight(meant ? 0 : tapScore, corrected);
  return mode != kCpDoublePinyin ||
         RN5_CP_DoublePinyinSegmentsToPinyin(spell.codes, spell.count, nullptr, 0, &info->pinyin);
}

// Whether anything was found, even if the list had no room for it.
bool Search(const Fill& fill, const RN5CPSpellInfo& info, uint32_t sources, bool partialAllowed, bool lastPartial) {
  const RN5CPSpell& spell = info.pinyin.count != 0 ? info.pinyin : info.spell;
  const uint16_t attempts = fill.list->addAttempts;
  RN5_CP_GetPhraseFromSpell(fill.ling, &info, spell.codes, spell.count, fill.list, sources, partialAllowed,
                            lastPartial);
  return fill.list->addAttempts != attempts;
}

void SortByContext(const Fill& fill) {
  RN5_CP_SortSelList(fill.list);
  if (!UsesNlm(fill.ling)) return;
  RN5_CP_NLM_ContextPrediction(fill.ling, fill.list);
  RN5_CP_SortSelList(fill.list);
}

// ---- The current spelling ----

// The taps of the current spelling are those of the prefix that spells the same.
int32_t CurrentTapScore(const Fill& fill) {
  RN5CSPrefix prefix;
  for (uint32_t i = 0; RN5_CS_GetPrefix(&fill.ling->sbi, i, &prefix) == kRn5Ok; ++i) {
    if (RN5_CP_SpellDistance(prefix.spell, prefix.length, fill.current.codes, fill.current.count) == 0) {
      return prefix.tapScore;
    }
  }
  return 0;
}

// An initial by itself stands for all syllables that begin with it, so nothing more is found when it may go on. Vowels
// are syllables of their own.
bool EndsWithInitialAlone(const Fill& fill) {
  const uint8_t last = fill.current.codes[fill.current.count - 1];
  return fill.ling->inputMode == kCpPinyin && (last == 'h' || (IsPinyinStart(last) && !StartsWithVowel(last)));
}

void SearchCurrentSpelling(const Fill& fill) {
  RN5CPSpellInfo info;
  if (fill.current.count == 0 || !Describe(fill, fill.current, CurrentTapScore(fill), &info)) return;
  info.coversSyllable = 1;
  const bool partial = PartialSpellOn(fill.ling);
  if (info.pinyin.count != 0 && RN5_CP_HasOpenVowel(info.pinyin.codes, info.pinyin.count)) {
    // The vowel of a syllable without initial isn't typed yet: it may be any of three.
    const RN5CPSpell open = info.pinyin;
    for (const uint8_t vowel : {'A', 'E', 'O'}) {
      std::replace_copy(open.codes, open.codes + open.count, info.pinyin.codes, uint8_t{'*'}, vowel);
      if (!Search(fill, info, kCpSearchAll, false, false)) Search(fill, info, kCpSearchAll, false, true);
    }
    return;
  }
  bool found = Search(fill, info, kCpSearchAll, false, false);
  const bool mayGoOn = (fill.ling->segmentCount == 1 && !EndsWithInitialAlone(fill)) ||
                       (fill.ling->inputMode == kCpDoublePinyin && info.endsWithInitial != 0);
  if (mayGoOn && (partial || !found)) found |= Search(fill, info, kCpSearchAll, false, true);
  if (!found) Search(fill, info, kCpSearchAll, true, true);
}

RN5CPLatinLetters LatinLetters(const Fill& fill, const uint8_t* codes, uint32_t count, int32_t tapScore,
                               uint32_t corrected) {
  return {codes, count, fill.firstSegment, corrected, RN5_CP_TapProbToSpellWeight(tapScore, corrected)};
}

// Whether there are English words of these letters.
bool SearchEnglish(const Fill& fill, const RN5CPLatinLetters& letters, bool completes) {
  const uint16_t attempts = fill.list->addAttempts;
  RN5_CP_BILING_PhraseSearch(fill.ling, fill.list, letters, completes);
  return fill.list->addAttempts != attempts;
}

void SearchEnglishBeginning(const Fill& fill) {
  const uint8_t* codes = fill.current.codes;
  const uint32_t length = static_cast<uint32_t>(std::find(codes, codes + fill.current.count, kCpSegmentMark) - codes);
  const RN5CPLatinLetters letters = LatinLetters(fill, codes, length, CurrentTapScore(fill), fill.corrected);
  const bool ended = fill.input.count != 0 && IsApostropheSymbol(fill.input.symbols[fill.input.count - 1]);
  if (!SearchEnglish(fill, letters, false) && !ended) SearchEnglish(fill, letters, true);
}

// Phrases are searched by Chinese spellings alone, or one would take the English behind it for its own. The best
// Chinese reading takes the place of one with English; false when there is none, or none is wanted.
bool TakeChineseReading(Fill* fill) {
  const RN5CPLingInfo* ling = fill->ling;
  if (fill->onlyEnglish()) return false;
  const auto isEnglish = [](uint8_t alphabetic) { return alphabetic != 0; };
  if (std::none_of(ling->segmentAlphabetic, ling->segmentAlphabetic + ling->segmentCount, isEnglish)) return true;
  RN5CSPath chinese;
  if (RN5_CS_GetChineseCandidate(&ling->sbi, 0, &chinese) == kCsNone) return false;
  AddMarks(*fill, chinese.spell, chinese.spellLength, &fill->current);
  fill->usual = fill->current;
  return true;
}

// ---- Prefixes ----

struct Ranked {
  uint16_t prefix;
  uint8_t group;  // higher ones go first
  int32_t rank;
};

// The best few of those added, by rank.
struct BestPrefixes {
  Ranked items[kBestPrefixes];
  uint32_t count = 0;

  void add(const Ranked& item) {
    Ranked* place =
        std::upper_bound(items, items + count, item, [](const Ranked& a, const Ranked& b) { return a.rank > b.rank; });
    if (place == items + kBestPrefixes) return;
    std::copy_backward(place, items + std::min(count, kBestPrefixes - 1), items + std::min(count + 1, kBestPrefixes));
    *place = item;
    count = std::min(count + 1, kBestPrefixes);
  }
};

// The databases are searched for prefixes that are phrases of theirs, the dictionaries for all.
enum class Sweep { kDatabases, kDictionaries };

bool IsWorthSearching(const Fill& fill, const RN5CSPrefix& prefix, bool isActive) {
  if (isActive || prefix.alphabetic != 0 || prefix.length < 2) return true;
  if (!IsSyllableStartOf(fill.ling->inputMode, prefix.spell[0])) return false;
  RN5CPSpell spell;
  AddMarks(fill, prefix.spell, prefix.length, &spell);
  return CorrectedKeys(fill, spell, nullptr) <= fill.corrected;
}

// With more behind it a word ranks low, since the keys may spell many. One that is meant doesn't.
void SearchEnglishPrefix(const Fill& fill, const RN5CSPrefix& prefix, const RN5CPSpell& spell) {
  const uint32_t corrected = CorrectedKeys(fill, spell, nullptr);
  RN5CPLatinLetters letters = LatinLetters(fill, spell.codes, spell.count, prefix.tapScore, corrected);
  letters.meant = corrected == 0 && prefix.length == fill.meantWord;
  SearchEnglish(fill, letters, false);
}

void SearchPrefixes(const Fill& fill, bool withPartialSyllable, Sweep sweep) {
  const RN5CPLingInfo* ling = fill.ling;
  const PrefixRange range = ChosenPrefixes(fill);
  const bool oneChosen = fill.hasPrefix() && !fill.onlyEnglish();
  BestPrefixes best;
  RN5CSPrefix prefix;
  for (uint32_t i = range.end; i-- > range.first;) {
    if (RN5_CS_GetPrefix(&ling->sbi, i, &prefix) != kRn5Ok) continue;
    if (sweep == Sweep::kDatabases && prefix.partial != 0) continue;
    if (fill.onlyEnglish() && prefix.alphabetic == 0) continue;
    if (prefix.alphabetic == 0) {
      if (RN5_CP_HasPartialSyllable(ling, prefix.spell, prefix.length) != withPartialSyllable) continue;
      if (RN5_CP_SpellDistance(prefix.spell, prefix.length, fill.current.codes, fill.current.count) == 0) continue;
    }
    if (!IsWorthSearching(fill, prefix, oneChosen && i == range.first)) continue;
    const bool whole = prefix.length == fill.inputLetters;
    uint8_t group = whole;
    if (sweep == Sweep::kDictionaries) {
      const uint32_t syllables = RN5_CS_UpperCaseCount(ling->inputMode, prefix.spell, prefix.length);
      if (syllables > kMaxDbSyllables) continue;
      group = static_cast<uint8_t>(whole ? kMaxDbSyllables + 1 : kMaxDbSyllables - syllables);
    }
    best.add({static_cast<uint16_t>(i), group, prefix.score + prefix.tapScore});
  }
  std::sort(best.items, best.items + best.count, [](const Ranked& a, const Ranked& b) {
    if (a.group != b.group) return a.group > b.group;
    return a.rank != b.rank ? a.rank > b.rank : a.prefix > b.prefix;
  });

  RN5CPSpell spell;
  RN5CPSpellInfo info;
  for (uint32_t i = 0; i < best.count; ++i) {
    RN5_CS_GetPrefix(&ling->sbi, best.items[i].prefix, &prefix);
    AddMarks(fill, prefix.spell, prefix.length, &spell);
    if (prefix.alphabetic != 0) {
      SearchEnglishPrefix(fill, prefix, spell);
      continue;
    }
    if (!Describe(fill, spell, prefix.tapScore, &info)) continue;
    const bool lastPartial = PartialSpellOn(ling) && prefix.partial != 0;
    Search(fill, info, sweep == Sweep::kDatabases ? kCpSearchDatabases : kCpSearchDictionaries, withPartialSyllable,
           lastPartial);
  }
}

// ---- All together ----

void CopySentences(const Fill& fill) {
  const RN5CPSelList& sentences = fill.ling->sentenceList;
  for (uint32_t i = 0; i < std::min<uint32_t>(sentences.count, kMaxSentences); ++i) {
    RN5_CP_AddSelItem(fill.list, SelItemAt(&sentences, i));
  }
  RN5_CP_SetStableCount(fill.list, fill.list->count);
}

// A phrase that the user takes again and again goes first, but it says nothing about the others.
void TakeUsualSpelling(Fill* fill) {
  const RN5CSSbiInfo& sbi = fill->ling->sbi;
  const RN5CSActivePrefix& active = sbi.activePrefix;
  const RN5CPSpell& current = fill->current;
  fill->usual = current;
  RN5CSPath best;
  if (active.length == 0 || active.taken == 0 ||
      RN5_CP_SpellDistance(active.spell, active.length, current.codes, current.count) != 0 ||
      RN5_CS_GetWholeCandidate(&sbi, &best) == kCsNone) {
    return;
  }
  AddMarks(*fill, best.spell, best.spellLength, &fill->usual);
}

bool MakeFill(RN5CPLingInfo* ling, Fill* fill) {
  fill->ling = ling;
  fill->list = &ling->mainList;
  fill->input = UnselectedInput(ling);
  fill->inputLetters = 0;
  for (uint32_t i = 0; i < fill->input.count; ++i) fill->inputLetters += MarkOf(fill->input.symbols[i]) == 0;
  AddMarks(*fill, ling->spell.codes, ling->spell.count, &fill->current);
  TakeUsualSpelling(fill);
  const uint8_t* codes = fill->current.codes;
  const uint32_t segment = static_cast<uint32_t>(std::find(codes, codes + fill->current.count, kCpSegmentMark) - codes);
  fill->firstSegment = LetterCount(codes, segment);
  // An English word behind the segment has no letter that starts a syllable.
  fill->firstSyllable = LetterCount(codes, RN5_CP_CutAfterFirstSyllable(ling, codes, segment));
  fill->corrected = CorrectedKeys(*fill, fill->current, ling->segmentAlphabetic);
  fill->meantWord = HasOption(ling, kCpOptionBilingual) ? MeantWord(&ling->sbi) : 0;
  RN5CPSpell pinyin;
  return ling->inputMode != kCpDoublePinyin ||
         RN5_CP_DoublePinyinSegmentsToPinyin(fill->current.codes, fill->current.count, ling->segmentAlphabetic,
                                             ling->segmentCount, &pinyin);
}

void FillFromSegmentation(RN5CPLingInfo* ling) {
  const bool toned = std::any_of(ling->info->symbols, ling->info->symbols + ling->info->count,
                                 [](const RN5SymbRecord& symbol) { return RN5_CP_SymbToToneMask(symbol) != 0; });
  Fill fill;
  if (ling->mainList.count == 0) {
    const bool all = ling->activePrefix == kCpNoPrefix || ling->activePrefix == kCpBilingualPrefix;
    RN5_CP_ClearSelList(&ling->mainList, all && !toned ? kPlainCapacity : kCpMainListSlots);
  }
  if (!MakeFill(ling, &fill)) return;
  if (HasOption(ling, kCpOptionFullSentence) && !fill.onlyEnglish()) CopySentences(fill);
  if (fill.beginsInEnglish()) SearchEnglishBeginning(fill);
  if (TakeChineseReading(&fill)) SearchCurrentSpelling(fill);
  if (fill.list->count != 0) {
    SortByContext(fill);
    if (fill.list->stableCount == 0) RN5_CP_SetStableCount(fill.list, 1);
  }
  for (const bool withPartialSyllable : {false, true}) {
    SearchPrefixes(fill, withPartialSyllable, Sweep::kDatabases);
    SearchPrefixes(fill, withPartialSyllable, Sweep::kDictionaries);
  }
  SortByContext(fill);
}

bool HasChineseReading(const RN5CPLingInfo* ling) {
  RN5CSPath path;
  return RN5_CS_GetChineseCandidate(&ling->sbi, 0, &path) != kCsNone;
}

void FillFromInput(RN5CPLingInfo* ling) {
  if (RN5_CS_GetCandidateCount(&ling->sbi) == 0) {
    RN5_CP_JianpinFillSelList(ling);
    return;
  }
  FillFromSegmentation(ling);
  if (ling->inputMode == kCpBopomofo && !PartialSpellOn(ling)) RN5_CP_JianpinFillSelList(ling);
  const bool bilingual = ling->inputMode == kCpPinyin && HasOption(ling, kCpOptionBilingual);
  if (ling->activePrefix != kCpNoPrefix || !bilingual || ling->prefixGroupCount != 0 || HasChineseReading(ling)) return;
  // Nothing but English: initials alone may still mean a phrase.
  RN5_CP_ClearSelList(&ling->mainList, kCpMainListSlots);
  RN5_CP_JianpinFillSelList(ling);
  FillFromSegmentation(ling);
}

}  // namespace

bool RN5_CP_FillSelList(RN5CPLingInfo* ling) {
  if (ling->mainList.count != 0) return true;
  if (IsTraceInput(ling)) {
    RN5_CP_Trace_FillSelList(ling);
  } else if (ling->info->count == 0) {
    RN5_CP_ContextFillSelList(ling);
  } else if (IsPhonetic(ling->inputMode)) {
    FillFromInput(ling);
  }
  return ling->mainList.count != 0;
}
