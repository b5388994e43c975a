// Notes the words that the user committed in the context database.
#include "engine/alpha/learned/context_log.h"
#include "engine/alpha/learned/substitution_entries.h"
#include "engine/alpha/records/context_words.h"
#include "engine/core/symbols/class.h"

namespace {

// A shortcut is logged in the form that its list has.
void TakeShortcutForm(RN5AWLingInfo* ling, RN5AWCandWord* word) {
  const RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  RN5AWSubstitution entry;
  if (FindUserSubstitution(ling, word->symbols, word->wordLen, &entry)) {
    std::copy_n(entry.shortcut, entry.shortcutLength, word->symbols);
    return;
  }
  if (_RN5AWLdbAutoSubstFindShortcut(ling, cmn->primaryLanguage, word->symbols, word->wordLen, 1)) return;
  if (cmn->secondaryLanguage == 0) return;
  _RN5AWLdbAutoSubstFindShortcut(ling, cmn->secondaryLanguage, word->symbols, word->wordLen, 1);
}

uint32_t LanguageOf(const RN5AWLingCmnInfo* cmn, const RN5AWCandWord& word) {
  return word.langSource == 2 ? cmn->secondaryLanguage : cmn->primaryLanguage;
}

}  // namespace

void _RN5AWCdbNoteWord(RN5AWLingInfo* ling, const RN5AWCandWord& word) {
  ContextLog log(ling);
  if (!log) return;
  RN5AWCandWord noted = word;
  TakeShortcutForm(ling, &noted);
  log.append(noted.symbols, noted.wordLen);
  log.endWith(1);
}

void _RN5AWCdbNoteWordAfterSpace(RN5AWLingInfo* ling, const RN5AWCandWord& word) {
  ContextLog log(ling);
  if (!log || log.before(1) != ' ') return;
  uint16_t previous[kAwMaxWord];
  const uint32_t length = log.wordBefore(1, previous);
  if (length == 0) return;
  _RN5AWCdbNoteWord(ling, word);
  // The log ends on the context that still holds.
  log.endWith(2);
  log.append(previous, length);
  log.endWith(1);
}

void _RN5AWCdbNoteSelectedWord(RN5AWLingInfo* ling, const uint16_t* symbols, uint32_t length) {
  const RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  if (cmn->change.dirty) return;
  const RN5AWSelList& list = *cmn->selList;
  const RN5AWCandWord* first = nullptr;  // of the slots
  for (uint32_t i = 0; i < list.count; ++i) {
    const RN5AWCandWord& word = *SelLstWordAt(list, i);
    const uint32_t language = LanguageOf(cmn, word);
    const auto same = [language](uint16_t a, uint16_t b) {
      return _RN5_SymToLowerByLang(a, language) == _RN5_SymToLowerByLang(b, language);
    };
    if (word.wordLen != length || !std::equal(symbols, symbols + length, word.symbols, same)) continue;
    if (!first || &word < first) first = &word;
  }
  if (first) _RN5AWCdbNoteWordAfterSpace(ling, *first);
}

uint32_t _RN5AWCdbEndsWithContext(RN5AWLingInfo* ling) {
  const ContextLog log(ling);
  if (!log) return 0;
  const RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  const uint32_t locale = cmn->wordSymbInfo->locale;
  const auto matches = [cmn, locale](uint16_t logged, uint16_t symbol) {
    if (cmn->secondaryLanguage) return IsSameLetter(cmn, logged, symbol);
    return _RN5_SymToLowerByLang(logged, locale) == _RN5_SymToLowerByLang(symbol, locale);
  };
  uint32_t back = 0;
  for (const RN5AWContextWord& word : cmn->context.words) {
    if (word.length == 0) break;
    if (!matches(log.before(++back), ' ')) return 0;
    for (uint32_t i = word.length; i > 0; --i) {
      if (!matches(log.before(++back), word.symbols[i - 1])) return 0;
    }
  }
  return matches(log.before(back + 1), ' ');
}

void _RN5AWLearnAfterSelection(RN5AWLingInfo* ling, uint32_t index) {
  const RN5AWSelList& list = *ling->lingCmnInfo->selList;
  if (index >= list.count) return;
  const RN5AWCandWord word = *SelLstWordAt(list, index);
  _RN5AWCdbNoteWordAfterSpace(ling, word);
  _RN5AWSetContextWord(ling, word.symbols, word.wordLen, 0);
}
