// Words that no list has, but that are built like those it has. A correction gives way to them.
#pragma once

#include "engine/alpha/list/builder.h"
#include "engine/core/symbols/class.h"

// What a rule looks at that chooses the default.
struct RN5AWChoice {
  const RN5AWListBuild& build;
  const RN5AWCandWord& first;  // of the list: normally the typed word
  const RN5AWCandWord& second;
};

// Joined, in possession of something or quoted: "high-level", "city's".
bool IsMadeOfWords(const RN5AWChoice& c);
bool IsElided(const RN5AWChoice& c);  // "l'arbre"
bool IsPlural(const RN5AWChoice& c);
bool IsStretchedOnPurpose(const RN5AWChoice& c);  // "sooo"
// The second word is another form of the typed one.
bool SecondIsOtherForm(const RN5AWChoice& c);
// The second word is the typed one with an "'s".
bool SecondIsPossessive(const RN5AWChoice& c);
// The second word is the typed one with a space that doesn't belong there: "bit map".
bool SecondPartsWord(const RN5AWChoice& c);

// ---- Comparing words ----

// But for accent and capital.
inline auto SameLetter(const RN5AWListBuild& build) {
  return [locale = build.info->locale](uint16_t a, uint16_t b) { return IsSamePlainLetter(a, b, locale); };
}
// "garçons" for "garcons", "there's" for "theres": few bother to write them.
bool AddsMarksOnly(const RN5AWListBuild& build, const RN5AWCandWord& word);
// But for how often each letter is repeated: "heyy" and "hey".
bool SoundsAlike(const RN5AWListBuild& build, const RN5SymbWord& typed, const RN5AWCandWord& word);
