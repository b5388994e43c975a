/*
 * Finds typed words in a language database by walking the entries that a set of masks lets through
 * and comparing their spelling. Depending on the mode, a match is a main list entry, a stem plus
 * an ending, an ending alone, or a beginning that several longer words share. The public functions
 * stack up: the basic search makes the language's database ready and picks the strategy, a ring of
 * earlier answers sits in front of it, and the rest adapt indexes and case. Masks and walk
 * position live in the shared engine state, so one walk must be finished before another search
 * starts.
 */
#include "engine/alpha/database/lookup.h"

#include <algorithm>
#include <cstring>

#include "base/hash.h"
#include "engine/alpha/database/endings.h"
#include "engine/alpha/database/image.h"
#include "engine/alpha/database/walk.h"
#include "engine/core/symbols/class.h"

namespace {

// The defaults are the answer for a word that is not there; searches change them only on a match.
struct Answer {
  uint32_t result = kRn5NoWord;
  uint32_t index = kLdbUnknownWord;  // counted from 1
  uint8_t exact = 0;
  uint8_t allLower = 0;
};

// A word as the database spells it.
struct Spelling {
  uint16_t length = 0;
  uint16_t symbols[kAwMaxWord];
};

bool HasUpperCase(const RN5AWLingInfo* ling, const uint16_t* symbols, uint32_t length) {
  const uint32_t language = ling->lingCmnInfo->ldbLanguage;
  return std::any_of(symbols, symbols + length, [language](uint16_t s) { return RN5SymIsUpper(s, language) != 0; });
}

bool IsSameText(const RN5AWLingInfo* ling, const uint16_t* database, const uint16_t* word, uint32_t length) {
  for (uint32_t i = 0; i < length; ++i) {
    // Only the database's symbol is converted; the typed one is compared as it stands.
    if (_RN5AWConvertedSymbol(ling, database[i]) != word[i]) return false;
  }
  return true;
}

// Takes a word that equals the one looked up but for case. True when it equals it altogether: nothing beats that.
bool Take(RN5AWLingInfo* ling, const uint16_t* word, uint32_t length, const Spelling& found, Spelling* spelling,
          Answer* answer) {
  const bool exact = IsSameText(ling, found.symbols, word, length);
  // Without case, a difference is a different word, so only an exact match counts.
  if (!exact && _RN5AWIsNonAlphabeticLdb(ling)) return false;
  answer->result = kRn5WordFound;
  answer->index = LdbWalkIndex(ling->lingCmnInfo) + 1;
  answer->exact = exact;
  // Describes the database's form, not the typed one: a match on "London" gives 0 even when
  // "london" was typed.
  answer->allLower = !HasUpperCase(ling, found.symbols, length);
  *spelling = found;
  return exact;
}

void FindInMainList(RN5AWLingInfo* ling, const uint16_t* word, uint32_t length, Spelling* spelling, Answer* answer) {
  if (_RN5AWLdbSetLookupMasks(ling, word, length, 0, 0) != kRn5Ok) return;
  Spelling found;
  for (_RN5AWLdbStartWalk(ling, found.symbols, &found.length, 0); !LdbWalkEnded(ling->lingCmnInfo);
       _RN5AWLdbNextWord(ling)) {
    // Goes on after a match in another case, since an exact one may follow. Each further variant
    // replaces the one before.
    if (found.length == length && Take(ling, word, length, found, spelling, answer)) return;
  }
}

// The endings that a text has, by their length.
struct Endings {
  uint32_t longest = 0;
  // The slot is the ending's length, so the rest behind a stem finds its ending without a search.
  uint32_t index[kLdbMaxPositions + 1] = {};  // counted from 1; 0 for none
  uint16_t symbols[kLdbMaxPositions + 1][kLdbMaxPositions];
};

// They are listed backwards, so that those of one word begin alike.
void FindEndings(RN5AWLingInfo* ling, const uint16_t* text, uint32_t length, Endings* endings) {
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  _RN5AWLdbSelectWordList(ling, kLdbEndingList);
  const uint32_t longest = std::min<uint32_t>(length, cmn->ldb.lists[kLdbEndingList].positionCount);
  // Only the tail can match: with 12 symbols and endings of at most 8, the search starts at symbol
  // 4.
  if (_RN5AWLdbSetLookupMasks(ling, text + length - longest, longest, 1, 1) == kRn5Ok) {
    Spelling found;
    for (_RN5AWLdbStartWalk(ling, found.symbols, &found.length, 0); !LdbWalkEnded(cmn); _RN5AWLdbNextWord(ling)) {
      // The first ending of each length is kept and later ones of that length are passed over.
      if (endings->index[found.length] != 0) continue;
      endings->index[found.length] = LdbWalkIndex(cmn) + 1;
      endings->longest = std::max<uint32_t>(endings->longest, found.length);
      std::reverse_copy(found.symbols, found.symbols + found.length, endings->symbols[found.length]);
    }
  }
  // Done also when the masks could not be set, because callers go on to walk the main list.
  _RN5AWLdbSelectWordList(ling, kLdbMainList);
}

void FindWithEndings(RN5AWLingInfo* ling, uint32_t mode, const uint16_t* word, uint32_t length, Spelling* spelling,
                     Answer* answer) {
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  const bool mayEnd = mode == kLookupEndings && length >= 2;
  Endings endings;
  // Starts at the second symbol, as a stem needs at least one: for "walking" the endings are
  // sought in "alking".
  if (mayEnd) FindEndings(ling, word + 1, length - 1, &endings);
  const uint32_t longest = std::min<uint32_t>(length, cmn->ldb.lists[kLdbMainList].positionCount);
  // With no ending to make up the rest, a word longer than the list's positions cannot be in it.
  if (!mayEnd && longest < length) return;
  if (_RN5AWLdbSetLookupMasks(ling, word, longest, mayEnd, 0) != kRn5Ok) return;
  Spelling found;
  for (_RN5AWLdbStartWalk(ling, found.symbols, &found.length, 0); !LdbWalkEnded(cmn); _RN5AWLdbNextWord(ling)) {
    const uint32_t stem = LdbWalkIndex(cmn);
    const uint32_t rest = length - found.length;
    // A found word longer than the typed one makes the unsigned rest wrap to a huge number, which
    // the first test drops too. With nothing left over, the entry must be a word by itself and not
    // merely a stem.
    if (rest > endings.longest || (rest == 0 && !_RN5AWLdbStandsAlone(ling, stem))) continue;
    if (rest > 0) {
      const uint32_t ending = endings.index[rest];
      // Stem and ending must share a tag to form a word. The table counts endings from 1, the tag
      // check from 0.
      if (ending == 0 || _RN5AWLdbSharedClass(ling, stem, ending - 1) == kNoSharedTag) continue;
      std::copy_n(endings.symbols[rest], rest, found.symbols + found.length);
    }
    // A copy gets the full length, so that the walk's own length stays that of the stem. The index
    // taken is also the stem's: "walking" answers with the place of "walk".
    Spelling whole = found;
    whole.length = static_cast<uint16_t>(length);
    if (Take(ling, word, length, whole, spelling, answer)) return;
  }
}

void FindEnding(RN5AWLingInfo* ling, const uint16_t* text, uint32_t length, Answer* answer) {
  Endings endings;
  if (ling->lingCmnInfo->ldb.endings.present) FindEndings(ling, text, length, &endings);
  // Without an ending module the table stays empty and ends here as not found. The ending must
  // cover the whole text, not just its tail.
  if (endings.index[length] == 0) return;
  answer->result = kRn5WordFound;
  answer->index = endings.index[length];
}

// The first words of the list that begin so tell enough.
void FindJoined(RN5AWLingInfo* ling, const uint16_t* word, uint32_t length, Answer* answer) {
  constexpr uint32_t kAsked = 12;
  constexpr uint32_t kEnough = 3;
  constexpr uint32_t kShortestRest = 4;  // fewer letters are rather an ending
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  if (_RN5AWLdbSetLookupMasks(ling, word, length, 0, 0) != kRn5Ok) return;
  cmn->ldb.masks.checkedPositions = length;  // whatever follows
  // The rests are gathered before any is looked up, because each lookup sets masks and starts a
  // walk of its own and would destroy this one.
  Spelling rests[kAsked];
  uint32_t count = 0;
  Spelling found;
  for (_RN5AWLdbStartWalk(ling, found.symbols, &found.length, 0); !LdbWalkEnded(cmn) && count < kAsked;
       _RN5AWLdbNextWord(ling)) {
    // For "book", "bookshop" leaves 4 letters and counts, while "booked" leaves 2 and is skipped
    // without using up one of the 12 places.
    if (found.length < length + kShortestRest) continue;
    rests[count].length = static_cast<uint16_t>(found.length - length);
    std::copy(found.symbols + length, found.symbols + found.length, rests[count++].symbols);
  }
  uint32_t joined = 0;
  for (uint32_t i = 0; i < count && joined < kEnough; ++i) {
    const Spelling& rest = rests[i];
    // Asks in a mode that never leads back here, so the nesting ends after one level.
    joined += PlaceOfWord(ling, cmn->ldbLanguage, kLookupEndings, rest.symbols, rest.length).index != kLdbUnknownWord;
  }
  if (joined < kEnough) return;
  answer->result = kRn5WordFound;
  // Says only that the beginning was found; it is no word's place in the list.
  answer->index = 1;
}

void Write(const Answer& answer, uint8_t* exact, uint8_t* allLower, uint32_t* index) {
  *exact = answer.exact;
  *allLower = answer.allLower;
  *index = answer.index;
}

}  // namespace

uint32_t _RN5AWLdbFindWord(RN5AWLingInfo* ling, uint32_t language, uint32_t mode, uint16_t* symbols, uint32_t length,
                           uint8_t* exact, uint8_t* allLower, uint32_t* index, uint8_t writeBack) {
  Answer answer;
  // Written before the first check, so that every early return leaves the outputs as not found.
  Write(answer, exact, allLower, index);
  const RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  if (LanguageNumber(language) == 0 || !(cmn->options.enabledDatabases & kAwLdb)) return kRn5NoWord;
  if (length == 0 || length > kLdbMaxPositions) return kRn5NoWord;
  if (const uint32_t status = _RN5AWLdbEnsureLanguage(ling, language)) return status;

  Spelling spelling;
  if (mode == kLookupJoined) {
    FindJoined(ling, symbols, length, &answer);
  } else if (mode == kLookupEnding) {
    FindEnding(ling, symbols, length, &answer);
  } else if (mode == kLookupMainList || !cmn->ldb.endings.present) {
    // A database without endings has no stems to treat apart, so the main list answers for whole
    // words as well.
    FindInMainList(ling, symbols, length, &spelling, &answer);
  } else {
    FindWithEndings(ling, mode, symbols, length, &spelling, &answer);
  }
  if (writeBack && answer.result == kRn5WordFound) std::copy_n(spelling.symbols, length, symbols);
  Write(answer, exact, allLower, index);
  return answer.result;
}

uint32_t _RN5AWLdbFindWordCached(RN5AWLingInfo* ling, uint32_t language, uint32_t mode, uint16_t* symbols,
                                 uint32_t length, uint8_t* exact, uint8_t* allLower, uint32_t* index,
                                 uint8_t writeBack) {
  // The ring keeps no spelling and so cannot serve a caller who wants the database's form written
  // back.
  if (writeBack || length > kAwMaxWord) {
    return _RN5AWLdbFindWord(ling, language, mode, symbols, length, exact, allLower, index, writeBack);
  }
  RN5AWLdbLookupRing& ring = ling->lingCmnInfo->ldb.lookups;
  // A word in another mode is another question.
  const uint32_t hash = HashUnit(Hash(symbols, length), mode);
  // Goes from the newest answer backwards and wraps from slot 0 to the last one.
  for (uint32_t i = 0, at = ring.last; i < kLdbLookups; ++i, at = at == 0 ? kLdbLookups - 1 : at - 1) {
    const RN5AWLdbLookup& known = ring.slots[at];
    // A result of kRn5Ok marks a slot as unused, since only found and not found are ever stored.
    if (known.language != language || known.hash != hash || known.result == kRn5Ok) continue;
    Write({known.result, known.index, known.exact, known.allLower}, exact, allLower, index);
    return known.result;
  }
  const uint32_t result = _RN5AWLdbFindWord(ling, language, mode, symbols, length, exact, allLower, index, 0);
  // A failure may be mended by the time the word is looked up again.
  if (result != kRn5WordFound && result != kRn5NoWord) return result;
  ring.last = (ring.last + 1) % kLdbLookups;
  // Overwrites the oldest answer once the ring is full.
  ring.slots[ring.last] = {language, hash, *index, result, *exact, *allLower};
  return result;
}

uint32_t _RN5AWLdbFindWordIndex(RN5AWLingInfo* ling, uint32_t language, uint32_t mode, const uint16_t* symbols,
                                uint32_t length, uint32_t* index, uint8_t* exact, uint8_t* allLower) {
  uint16_t copy[kAwMaxWord];
  std::copy_n(symbols, std::min(length, kAwMaxWord), copy);
  const uint32_t result = _RN5AWLdbFindWordCached(ling, language, mode, copy, length, exact, allLower, index, 0);
  // Only a found index is shifted; kLdbUnknownWord must stay recognisable.
  if (result == kRn5WordFound) --*index;
  return result;
}

uint32_t _RN5AWLdbLookupWord(RN5AWLingInfo* ling, uint32_t language, uint16_t* symbols, uint32_t length, uint8_t* exact,
                             uint8_t* allLower, uint32_t* index, uint8_t lowerFirst, uint8_t inPlace) {
  Write({}, exact, allLower, index);
  if (length == 0 || length > kLdbMaxPositions) return 0;
  uint16_t copy[kLdbMaxPositions];
  std::copy_n(symbols, length, copy);
  // Everything below works on this pointer, so case changes reach the caller's symbols only with
  // `inPlace`.
  uint16_t* word = inPlace ? symbols : copy;
  const auto lower = [&] {
    for (uint32_t i = 0; i < length; ++i) word[i] = _RN5_SymToLowerByLang(symbols[i], language);
  };
  const auto find = [&](uint32_t mode, uint8_t writeBack) {
    return _RN5AWLdbFindWordCached(ling, language, mode, word, length, exact, allLower, index, writeBack) ==
           kRn5WordFound;
  };

  if (lowerFirst) {
    uint16_t typed[kLdbMaxPositions];
    // In place, lowering overwrites the typed symbols, so they are saved and put back when the
    // lower-case form is not found.
    std::copy_n(symbols, length, typed);
    lower();
    if (find(kLookupWhole, 0)) {
      --*index;
      return 1;
    }
    std::copy_n(typed, length, word);
  }
  if (!find(kLookupWhole, 0)) return 0;
  // The word exists only in another case. If the database has it in lower case, the word is
  // lowered before asking again; otherwise, as with "london" for "London", the second search
  // writes the database's capitals over it.
  if (!*exact) {
    if (_RN5AWIsNonAlphabeticLdb(ling)) return 0;
    if (*allLower) lower();
    if (!find(kLookupEndings, 1)) return 0;
  }
  --*index;
  return 1;
}

uint32_t _RN5AWLdbLookupRecord(RN5AWLingInfo* ling, uint32_t language, RN5AWCandWord* word, uint8_t* exact,
                               uint8_t* allLower, uint8_t writeBack) {
  // The candidate's index counts from 1 here, unlike in the two functions above.
  return _RN5AWLdbFindWordCached(ling, language, kLookupEndings, word->symbols, word->wordLen, exact, allLower,
                                 &word->wordIndex, writeBack);
}

void _RN5AWLdbClearLookups(RN5AWLingCmnInfo* cmn) {
  cmn->ldb.lookups = {};
  // A room of 0 leaves nothing of the decoded data to be used.
  cmn->ldb.kept[0].room = cmn->ldb.kept[1].room = 0;
  std::memset(&cmn->ldb.secondWords, 0, sizeof(cmn->ldb.secondWords));
}

uint32_t _RN5AWLdbHasSymbol(RN5AWLingInfo* ling, uint32_t language, uint16_t symbol) {
  if (_RN5_GetSymbolClass(symbol) == kSymbolDigit) return 1;
  // When the database cannot be made ready, plain a to z is the fallback.
  if (_RN5AWLdbEnsureLanguage(ling, language) != kRn5Ok) return symbol >= 'a' && symbol <= 'z';
  return _RN5AWLdbSymbolToCode(ling->lingCmnInfo, symbol) < kLdbMaxCodes;
}

uint32_t _RN5AWIsAlphabeticLanguage(const RN5AWLingInfo* ling, const RN5AWCandWord* word) {
  const RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  return IsAlphabeticNumber(word && word->langSource == 2 ? cmn->secondaryLanguage : cmn->primaryLanguage);
}

uint32_t _RN5AWIsNonAlphabeticLdb(const RN5AWLingInfo* ling) {
  // Goes by the database active now, which need not be the primary language's.
  return !IsAlphabeticNumber(ling->lingCmnInfo->ldbLanguage);
}

RN5AWWordPlace PlaceOfWord(RN5AWLingInfo* ling, uint32_t language, uint32_t mode, const uint16_t* symbols,
                           uint32_t length) {
  uint32_t index = 0;
  uint8_t exact = 0;
  uint8_t allLower = 0;
  const uint32_t result = _RN5AWLdbFindWordIndex(ling, language, mode, symbols, length, &index, &exact, &allLower);
  // A failure status looks the same as a missing word to callers.
  return result == kRn5WordFound ? RN5AWWordPlace{index, exact != 0} : RN5AWWordPlace{};
}

bool IsDatabaseWord(RN5AWLingInfo* ling, const uint16_t* symbols, uint32_t length) {
  const RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  const auto has = [=](uint32_t language) {
    return PlaceOfWord(ling, language, kLookupEndings, symbols, length).index != kLdbUnknownWord;
  };
  // The secondary language is asked only when the primary one lacks the word; an unset one finds
  // nothing, as number 0 is turned away.
  return has(cmn->primaryLanguage) || has(cmn->secondaryLanguage);
}
