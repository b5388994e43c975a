// The last look at a sorted list, for callers who ask for it: forms of the default word come right behind it.
//
// "Polish" and "polish", "dont" and "don't", "com" and ".com": who wanted one of them may well have meant the other.
#include <algorithm>
#include <string>

#include "engine/alpha/candidates/sel_list.h"
#include "engine/alpha/candidates/selection_history.h"
#include "engine/alpha/list/passes.h"
#include "engine/alpha/records/input_checks.h"
#include "engine/alpha/records/language_tables.h"
#include "engine/alpha/records/word_kinds.h"
#include "engine/alpha/store/words.h"
#include "engine/core/symbols/class.h"

namespace {

bool Holds(const char16_t* family, uint16_t letter) {
  return family && std::u16string_view(family).find(static_cast<char16_t>(letter)) != std::u16string_view::npos;
}

// The same letter, whatever its case and accents.
bool SameFamily(uint16_t a, uint16_t b, uint32_t language) {
  a = _RN5_SymToLowerByLang(a, language);
  b = _RN5_SymToLowerByLang(b, language);
  return a == b || Holds(_RN5_BaseLetterTextA(a), b) || Holds(_RN5_BaseLetterTextA(b), a);
}

// The letters of a word, without its marks and digits.
uint32_t LettersOf(const RN5AWCandWord& word, uint16_t* letters) {
  const uint16_t* const end = std::remove_copy_if(word.symbols, word.symbols + word.wordLen, letters, _RN5_IsFreeChar);
  return static_cast<uint32_t>(end - letters);
}

bool IsMovable(const RN5AWCandWord& word) { return !IsPinned(word) && !IsProtected(word) && word.substLen == 0; }

bool SpellsInLowerCase(const RN5AWCandWord& word, const RN5AWCandWord& of, uint32_t language) {
  const auto lowers = [language](uint16_t a, uint16_t b) { return _RN5_SymToLowerByLang(a, language) == b; };
  return word.wordLen == of.wordLen && std::equal(of.symbols, of.symbols + of.wordLen, word.symbols, lowers);
}

// A word with marks or digits among the letters of the other.
bool IsMarkedForm(const RN5AWCandWord& word, const RN5AWCandWord& of, uint32_t language) {
  uint16_t letters[2][kAwMaxWord];
  const uint32_t count = LettersOf(word, letters[0]);
  if (count == 0 || count == word.wordLen || count != LettersOf(of, letters[1])) return false;
  const auto same = [language](uint16_t a, uint16_t b) { return SameFamily(a, b, language); };
  return std::equal(letters[0], letters[0] + count, letters[1], same);
}

// Who took this very form the last time doesn't look for another.
bool WasSelectedLast(const RN5AWLingInfo* ling, const RN5AWCandWord& word) {
  RN5AWCandWord last;
  return _RN5AWSelHistLastWord(ling, &last) && SameText(last, word);
}

}  // namespace

void _RN5AWPostSort(RN5AWLingInfo* ling) {
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  const RN5AWSelList& list = *cmn->selList;
  const uint32_t chosen = cmn->build.defaultIndex;
  if (chosen >= list.count || cmn->wordSymbInfo->count == 0) return;
  const RN5AWCandWord& current = *SelLstWordAt(list, chosen);
  const uint32_t language = cmn->primaryLanguage;
  uint32_t next = chosen + 1;
  for (uint32_t i = next; i < list.count; ++i) {
    const RN5AWCandWord& word = *SelLstWordAt(list, i);
    if (!IsMovable(word) || !SpellsInLowerCase(word, current, language)) continue;
    _RN5AWSelLstMoveEntry(cmn, next++, i);
    break;
  }
  // Who types after traces corrects them letter by letter: the order stays as it is.
  if (_RN5AWLanguageNoSpaces(cmn) || TypesAfterTraces(cmn->wordSymbInfo) || WasSelectedLast(ling, current)) return;
  for (uint32_t i = next; i < list.count; ++i) {
    const RN5AWCandWord& word = *SelLstWordAt(list, i);
    if (!IsMovable(word) || !IsMarkedForm(word, current, language)) continue;
    if (_RN5AWDlmHasWord(ling, word.symbols, word.wordLen, 0, 0, 0)) continue;
    // What the keys say exactly comes before the rest.
    _RN5AWSelLstMoveEntry(cmn, _RN5AWCaseFormMatches(ling, word) ? chosen + 1 : next, i);
    ++next;
  }
}
