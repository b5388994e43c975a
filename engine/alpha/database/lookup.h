// Is a word in a language's database, in which case form, and how frequent is it?
#pragma once

#include "engine/alpha/records/engine.h"

enum RN5AWLookupMode : uint32_t {
  kLookupWhole = 0,     // words that stand by themselves
  kLookupEndings = 1,   // also words built of a stem and an ending
  kLookupMainList = 2,  // the main list as it is, stems included
  kLookupJoined = 3,    // what several words begin with that go on with another one: "book" in "bookshop"
  kLookupEnding = 4,    // endings by themselves
};

// kRn5WordFound, also in another case, kRn5NoWord or a status. `index` counts from 1; kLdbUnknownWord when not found.
// `writeBack` copies the database's form over the symbols.
uint32_t _RN5AWLdbFindWord(RN5AWLingInfo* ling, uint32_t language, uint32_t mode, uint16_t* symbols, uint32_t length,
                           uint8_t* exact, uint8_t* allLower, uint32_t* index, uint8_t writeBack);
// The same through the ring of earlier answers.
uint32_t _RN5AWLdbFindWordCached(RN5AWLingInfo* ling, uint32_t language, uint32_t mode, uint16_t* symbols,
                                 uint32_t length, uint8_t* exact, uint8_t* allLower, uint32_t* index,
                                 uint8_t writeBack);
// The same with `index` counting from 0 when found.
uint32_t _RN5AWLdbFindWordIndex(RN5AWLingInfo* ling, uint32_t language, uint32_t mode, const uint16_t* symbols,
                                uint32_t length, uint32_t* index, uint8_t* exact, uint8_t* allLower);
// 1 when the word is there, in its own form or in that of the database. `index` counts from 0.
uint32_t _RN5AWLdbLookupWord(RN5AWLingInfo* ling, uint32_t language, uint16_t* symbols, uint32_t length, uint8_t* exact,
                             uint8_t* allLower, uint32_t* index, uint8_t lowerFirst, uint8_t inPlace);
// Where a word stands in a language, the most frequent one at 0.
struct RN5AWWordPlace {
  uint32_t index = kLdbUnknownWord;
  bool inThisCase = false;
};
RN5AWWordPlace PlaceOfWord(RN5AWLingInfo* ling, uint32_t language, uint32_t mode, const uint16_t* symbols,
                           uint32_t length);
// Whether a language in force has the word, in any case.
bool IsDatabaseWord(RN5AWLingInfo* ling, const uint16_t* symbols, uint32_t length);
// Looks a candidate's word up into its `wordIndex`.
uint32_t _RN5AWLdbLookupRecord(RN5AWLingInfo* ling, uint32_t language, RN5AWCandWord* word, uint8_t* exact,
                               uint8_t* allLower, uint8_t writeBack);
// Forgets all earlier answers, for words and for the second words of split input, and what was decoded.
void _RN5AWLdbClearLookups(RN5AWLingCmnInfo* cmn);

// 1 for digits and for symbols that words of the language may hold.
uint32_t _RN5AWLdbHasSymbol(RN5AWLingInfo* ling, uint32_t language, uint16_t symbol);

// Korean jamo and the phonetic keys of Chinese have no case.
inline uint32_t IsAlphabeticNumber(uint32_t language) {
  const uint32_t number = language & 0xFF;
  return number != 17 && number != 18 && number < 224;
}
// In the language of the candidate; without one, in the primary language.
uint32_t _RN5AWIsAlphabeticLanguage(const RN5AWLingInfo* ling, const RN5AWCandWord* word);
uint32_t _RN5AWIsNonAlphabeticLdb(const RN5AWLingInfo* ling);
