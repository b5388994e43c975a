#include "engine/alpha/search/space_segmentation.h"

#include <algorithm>

#include "base/hash.h"
#include "engine/alpha/candidates/sel_list.h"
#include "engine/alpha/database/image.h"
#include "engine/alpha/database/language_model.h"
#include "engine/alpha/database/languages.h"
#include "engine/alpha/database/lookup.h"
#include "engine/alpha/database/walk.h"
#include "engine/alpha/records/input_checks.h"
#include "engine/alpha/records/language_tables.h"
#include "engine/alpha/records/word_kinds.h"
#include "engine/alpha/search/correct.h"
#include "engine/alpha/search/model_words.h"
#include "engine/alpha/search/search.h"
#include "engine/alpha/store/prediction.h"
#include "engine/core/symbols/class.h"

namespace {

struct Typed {
  uint32_t language;
  uint32_t length;
  const uint16_t* symbols;
  uint32_t nearestWord;  // place of the most frequent word that one slip explains
};

// A word and its number in the database, counted from 0.
struct Half {
  uint32_t index = kLdbUnknownWord;
  uint8_t langSource = 3;  // 1 or 2 when only one language has it
  bool fixed = false;      // the exact word, whatever the list says
  RN5AWContextWord text{};
};

struct Pair {
  float score = 0;
  float chance = 0;  // the score, and how well the letters were hit
  uint8_t order = 0;
  bool learned = false;  // the store knew more of it than the database
  RN5AWContextWord first;
  RN5AWContextWord second;
};

RN5AWContextWord Text(const uint16_t* symbols, uint32_t length) {
  RN5AWContextWord word{};
  word.length = static_cast<uint16_t>(std::min(length, kAwMaxWord));
  std::copy_n(symbols, word.length, word.symbols);
  return word;
}

// ---- Second words, kept from one key to the next ----

struct SecondWords {
  bool found;  // one of them is what was typed
  uint32_t best;
  uint32_t count;
  const RN5AWSecondWord* words[kLdbMaxFoundWords];
};

bool ReadCache(RN5AWSecondWordCache& cache, const RN5AWSecondWordSlot& wanted, uint32_t at, SecondWords* out) {
  const RN5AWSecondWordSlot& slot = cache.slots[at];
  if (slot.length == 0 || slot.language != wanted.language || slot.hash != wanted.hash ||
      slot.length != wanted.length || slot.split != wanted.split) {
    return false;
  }
  for (uint32_t i = 0; i < slot.count; ++i) {
    out->words[i] = &cache.words[(slot.first + i) % kSecondWords];
    if (out->words[i]->slot != at) return false;  // overwritten since
  }
  out->found = slot.found != 0;
  out->best = slot.best;
  out->count = slot.count;
  return true;
}

SecondWords FindSecondWords(RN5AWLingInfo* ling, const Typed& typed, uint32_t split) {
  RN5AWSecondWordCache& cache = ling->lingCmnInfo->ldb.secondWords;
  const uint16_t* rest = typed.symbols + split;
  RN5AWSecondWordSlot slot{};
  slot.language = typed.language;
  slot.length = static_cast<uint8_t>(typed.length - split);
  slot.split = static_cast<uint8_t>(split);
  slot.hash = Hash(rest, slot.length);
  const uint32_t at = slot.hash % kSecondWordSlots;
  SecondWords second{};
  if (ReadCache(cache, slot, at, &second)) return second;

  RN5AWLdbFoundWord words[kLdbMaxFoundWords];
  uint32_t indexes[kLdbMaxFoundWords];
  _RN5AWLdbFindInputWords(ling, typed.language, rest, slot.length, words, split, &slot.found, indexes, &slot.count,
                          &slot.best);
  slot.first = cache.next;
  for (uint32_t i = 0; i < slot.count; ++i) {
    RN5AWSecondWord& word = cache.words[cache.next];
    word.slot = static_cast<uint16_t>(at);
    word.length = words[i].length;
    word.index = indexes[i];
    std::copy_n(words[i].symbols, word.length, word.symbols);
    cache.next = static_cast<uint16_t>((cache.next + 1) % kSecondWords);
  }
  cache.slots[at] = slot;
  ReadCache(cache, slot, at, &second);
  return second;
}

// ---- First words ----

bool HasEndings(const RN5AWLingInfo* ling) { return ling->lingCmnInfo->ldb.endings.present != 0; }

// In the case that the database has: "Blumen" for "blumen".
Half LookUp(RN5AWLingInfo* ling, uint32_t language, const uint16_t* symbols, uint32_t length) {
  Half part;
  part.text = Text(symbols, length);
  uint8_t exact = 0;
  uint8_t allLower = 0;
  if (_RN5AWLdbLookupWord(ling, language, part.text.symbols, length, &exact, &allLower, &part.index, 0, 1)) return part;
  const auto findForm = [&](uint8_t writeBack) {
    return _RN5AWLdbFindWordCached(ling, language, kLookupEndings, part.text.symbols, length, &exact, &allLower,
                                   &part.index, writeBack) == kRn5WordFound;
  };
  if (HasEndings(ling) && findForm(0) && (exact || findForm(1))) --part.index;
  return part;
}

// The best words that the list had when the input was that short, and the typed one when it is a word.
constexpr uint32_t kMostFirstWords = 5;
uint32_t FindFirstWords(RN5AWLingInfo* ling, const Typed& typed, uint32_t split, Half* halves) {
  const RN5AWLengthCache& cache = ling->lingCmnInfo->build.lengths[split];
  uint32_t count = 0;
  for (uint32_t i = 0; i < std::min<uint32_t>(cache.count, kMostFirstWords - 1); ++i) {
    const RN5AWCandWord& word = cache.words[i];
    Half& part = halves[count++];
    if (word.wordIndex != 0) part.index = word.wordIndex - 1;
    part.langSource = word.langSource;
    part.fixed = cache.hasFixed && cache.fixedAt == i;
    part.text = Text(word.symbols, word.wordLen);
  }
  halves[count] = LookUp(ling, typed.language, typed.symbols, split);
  return halves[count].index == kLdbUnknownWord ? count : count + 1;
}

// ---- Pairs ----

// A single letter counts only where the language has it as a word.
bool MayStandAlone(uint32_t language, const RN5AWContextWord& word) {
  return word.length > 1 || (word.length == 1 && _RN5AWListHasSymbol(language, word.symbols[0]));
}

// Lists have hundreds of two letters that are hardly words: "th", "mm", "js".
bool IsFragment(const Half& half) {
  constexpr uint32_t kCommonWords = 800;
  return half.text.length == 2 && half.index >= kCommonWords;
}

// "aand" is no "a and".
bool IsDoubledLetter(const Typed& typed, const Half& first, const Half& second) {
  const auto lower = [&typed](uint16_t letter) { return _RN5_SymToLowerByLang(letter, typed.language); };
  return first.text.length == 1 && lower(first.text.symbols[0]) == lower(second.text.symbols[0]);
}

// Two words stand in many a slip by chance: nobody means "net worn" by "networn". The further behind a single word they
// are, the rather that was meant.
bool MeetByChance(const Typed& typed, const Half& first, const Half& second) {
  constexpr double kTimesBehindWord = 30;
  if (first.index == kLdbUnknownWord || second.index == kLdbUnknownWord) return false;
  if (IsFragment(first) || IsFragment(second) || IsDoubledLetter(typed, first, second)) return true;
  return (first.index + 1.0) * (second.index + 1.0) > kTimesBehindWord * typed.nearestWord;
}

// A language model doesn't have all words that may stand in a row. Those that it has go first.
float ByThemselves(uint32_t first, uint32_t second) {
  constexpr double kCertain = 0x1p32;
  constexpr double kStrangers = 0.01;
  if (first == kLdbUnknownWord || second == kLdbUnknownWord) return 0;
  return static_cast<float>(kStrangers * kCertain / ((first + 1.0) * (second + 1.0)));
}

// What the database and the store say of the two words in a row. The other language's word says nothing about this
// one's next.
Pair Judge(RN5AWLingInfo* ling, const Typed& typed, const Half& first, const Half& second) {
  const RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  const uint8_t source = typed.language == cmn->secondaryLanguage ? 2 : 1;
  float listed = 0;
  uint8_t listedOrder = 0;
  if (first.langSource & source && !_RN5AWLdbIsLMEntriesByIndex(ling, typed.language, &first.text, first.index,
                                                                second.index, &listed, &listedOrder)) {
    listed = ByThemselves(first.index, second.index);
  }
  Pair pair;
  pair.first = first.text;
  pair.second = second.text;
  pair.score = listed;
  pair.order = listedOrder;
  if (!_RN5AWHasLanguageModel(cmn)) return pair;
  uint8_t order = 0;
  const float learned = _RN5AWDlmPairScore(ling, first.text, second.text, &order);
  const float weight = _RN5AWDlmWeight(ling, 0);
  if (cmn->options.contextBasedPrediction) {
    pair.score = weight * learned + (1 - weight) * listed;
  } else if (order != 0) {
    pair.score = learned;
  }
  pair.learned = order > listedOrder;
  pair.order = std::max(order, listedOrder);
  return pair;
}

// But for accents and capitals.
bool IsAsTyped(const Typed& typed, const Pair& pair) {
  const auto same = [&typed](uint16_t a, uint16_t b) { return IsSamePlainLetter(a, b, typed.language); };
  const uint16_t* const rest = typed.symbols + pair.first.length;
  return pair.first.length + pair.second.length == typed.length &&
         std::equal(typed.symbols, rest, pair.first.symbols, same) &&
         std::equal(rest, typed.symbols + typed.length, pair.second.symbols, same);
}

// Who forgets a space rarely taps beside a key, too: "would be" rather than "would he".
void Consider(RN5AWLingInfo* ling, const Typed& typed, const Half& first, const Half& second, Pair* best) {
  if (!MayStandAlone(typed.language, first.text) || !MayStandAlone(typed.language, second.text)) return;
  if (first.text.length + second.text.length + 1u > kAwMaxWord) return;
  constexpr float kTimesAsTyped = 100;
  Pair pair = Judge(ling, typed, first, second);
  if (pair.order == 0 && MeetByChance(typed, first, second)) return;
  pair.chance = pair.score * (IsAsTyped(typed, pair) ? kTimesAsTyped : 1);
  if (pair.chance > best->chance) *best = pair;
}

// The words exactly as typed, up to `end` and from `begin` on.
void ConsiderTyped(RN5AWLingInfo* ling, const Typed& typed, uint32_t end, uint32_t begin, Pair* best) {
  if (begin >= typed.length) return;
  const Half first = LookUp(ling, typed.language, typed.symbols, end);
  if (first.index == kLdbUnknownWord) return;
  const Half second = LookUp(ling, typed.language, typed.symbols + begin, typed.length - begin);
  if (second.index != kLdbUnknownWord) Consider(ling, typed, first, second, best);
}

// The second words are searched for only where some first word is one: the search reads the whole list.
void ConsiderSplit(RN5AWLingInfo* ling, const Typed& typed, uint32_t split, Pair* best) {
  Half firsts[kMostFirstWords];
  const uint32_t count = FindFirstWords(ling, typed, split, firsts);
  if (count == 0) return;
  const SecondWords seconds = FindSecondWords(ling, typed, split);
  for (uint32_t i = 0; i < count; ++i) {
    for (uint32_t k = 0; k < seconds.count; ++k) {
      if (firsts[i].fixed && seconds.found && k != seconds.best) continue;  // typed goes with typed
      Half second;
      second.index = seconds.words[k]->index - 1;
      second.text = Text(seconds.words[k]->symbols, seconds.words[k]->length);
      Consider(ling, typed, firsts[i], second, best);
    }
  }
  // More frequent words may have left no place for the typed one, or it has an ending.
  if (!seconds.found && (seconds.count == kLdbMaxFoundWords || HasEndings(ling))) {
    ConsiderTyped(ling, typed, split, split, best);
  }
}

// The space bar lies below the last row of letters and is easily missed.
bool MayBeSpace(const RN5SymbRecord& symbol) {
  const uint32_t count = std::min<uint32_t>(symbol.alternativeCount, kMaxAlternatives);
  return std::any_of(symbol.alternatives, symbol.alternatives + count, [](const RN5SymbAlt& alternative) {
    const uint16_t* end = alternative.lower + std::min<uint32_t>(alternative.formCount, kMaxForms);
    return std::find(alternative.lower, end, ' ') != end;
  });
}

// ---- The candidate ----

void Offer(RN5AWLingInfo* ling, const Typed& typed, const Pair& pair) {
  const RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  const RN5WordSymbInfo& info = *cmn->wordSymbInfo;
  RN5AWCandWord word;
  _RN5AWBlankWord(&word);
  std::copy_n(pair.first.symbols, pair.first.length, word.symbols);
  word.symbols[pair.first.length] = ' ';
  std::copy_n(pair.second.symbols, pair.second.length, word.symbols + pair.first.length + 1);
  word.wordLen = static_cast<uint16_t>(pair.first.length + 1 + pair.second.length);
  word.complLen = kNoCompletion;

  const bool lower = cmn->options.downshiftAllLdbWords && info.asksLowerCase;
  for (uint32_t i = 0; i < word.wordLen; ++i) {
    const uint32_t key = i > pair.first.length ? i - 1 : i;  // the space has none
    if (lower) word.symbols[i] = _RN5_SymToLowerByLang(word.symbols[i], typed.language);
    if (key < info.count && info.symbols[key].shiftState != kShiftNone) {
      word.symbols[i] = _RN5_SymToUpperByLang(word.symbols[i], typed.language);
    }
  }
  word.isExact = 1;
  word.matchStats.freeSteps = 1;
  word.fromPieces = 1;
  word.matchProb = 1;
  word.contextOrder = pair.order;
  word.langSource = typed.language == cmn->secondaryLanguage ? 2 : 1;
  word.kindCode = pair.learned ? kKindModel : kKindLdb;
  word.frequency = pair.score;
  // Matched with the input like any other word, the space being a symbol that may be left out.
  _RN5AWSearchSetup(ling, 0, info.count, cmn->build.correctionFilter, cmn->build.searchFlags,
                    static_cast<uint8_t>(LanguageNumber(typed.language)));
  _RN5AWAddWordChecked(ling, &word, 0, info.count, 1);
}

bool IsLocked(const RN5WordSymbInfo& info) {
  return std::any_of(info.symbols, info.symbols + info.count,
                     [](const RN5SymbRecord& symbol) { return symbol.lockedSymbol != 0; });
}

// "adress" for "address".
bool DoublesLetter(const Typed& typed, const RN5AWCandWord& word) {
  if (word.wordLen != typed.length + 1) return false;
  const auto same = [&typed](uint16_t a, uint16_t b) {
    return _RN5_SymToLowerByLang(a, typed.language) == _RN5_SymToLowerByLang(b, typed.language);
  };
  const uint16_t* const end = typed.symbols + typed.length;
  const auto [rest, missing] = std::mismatch(typed.symbols, end, word.symbols, same);
  return missing != word.symbols && same(missing[-1], missing[0]) && std::equal(rest, end, missing + 1, same);
}

// Behind all others when there is none. Contractions don't count: "I am" is as good as "I'm". That a letter is doubled
// is forgotten more often than a space.
uint32_t PlaceOfNearestWord(const Typed& typed, const RN5AWSelList& list) {
  constexpr uint32_t kTimesAsOften = 30;
  uint32_t place = UINT32_MAX;
  for (const RN5AWCandWord* word = list.records; word != list.records + list.count; ++word) {
    const bool isNear = word->complLen == 0 && word->matchStats.edits <= 1 && word->matchStats.otherForms <= 1;
    const uint16_t* const end = word->symbols + word->wordLen;
    if (word->wordIndex == 0 || !isNear || std::any_of(word->symbols, end, IsApostrophe)) continue;
    place = std::min(place, DoublesLetter(typed, *word) ? word->wordIndex / kTimesAsOften : word->wordIndex);
  }
  return place;
}

bool EndsWord(const RN5WordSymbInfo& info) {
  const uint8_t kind = info.symbols[info.count - 1].kind;
  return kind == kKeyPunctuation || kind == kKeySmartPunctuation;
}

}  // namespace

void _RN5AWSpaceSegmentCandidates(RN5AWLingInfo* ling, uint32_t /*correctionMode*/, uint8_t always) {
  constexpr uint32_t kShortest = 3;
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  const RN5WordSymbInfo& info = *cmn->wordSymbInfo;
  if (!cmn->options.spaceSegmentation || info.count < kShortest) return;
  if (!_RN5WordSymbHasAltInput(&info) || _RN5WordSymbHasFlaggedSymb(&info) || IsLocked(info)) return;
  if (!always && EndsWord(info)) return;
  RN5SymbWord exact;
  Typed typed{};
  if (_RN5AWExactWord(ling, &exact) != kRn5Ok || RN5AWLdbGetActiveLanguage(ling, &typed.language) != kRn5Ok) return;
  if (_RN5AWLdbEnsureLanguage(ling, typed.language) != kRn5Ok || _RN5AWLanguageNoSpaces(cmn)) return;
  typed.length = std::min<uint32_t>(exact.length, info.count);
  typed.symbols = exact.symbols;
  typed.nearestWord = PlaceOfNearestWord(typed, *cmn->selList);

  Pair best;
  for (uint32_t split = 1; split < typed.length; ++split) {
    ConsiderSplit(ling, typed, split, &best);
    if (MayBeSpace(info.symbols[split])) ConsiderTyped(ling, typed, split, split + 1, &best);
  }
  if (best.score > 0) Offer(ling, typed, best);
}
