// The context database from the inside: a ring of text, words with a space behind each.
//
// One space between two words says that they followed one another, two that they did not.
#pragma once

#include <algorithm>

#include "engine/alpha/records/engine.h"
#include "engine/core/symbols/class.h"

inline bool UsesContextDatabase(const RN5AWLingCmnInfo* cmn) {
  return cmn->cdbData && (cmn->options.enabledDatabases & kAwContextDatabase) != 0;
}

// One letter in either case, by the rules of one of the languages in force.
inline bool IsSameLetter(const RN5AWLingCmnInfo* cmn, uint16_t a, uint16_t b) {
  const auto same = [a, b](uint32_t language) {
    return _RN5_SymToLowerByLang(a, language) == _RN5_SymToLowerByLang(b, language);
  };
  return a == b || same(cmn->primaryLanguage) || (cmn->secondaryLanguage != 0 && same(cmn->secondaryLanguage));
}
inline bool IsSameWord(const RN5AWLingCmnInfo* cmn, const uint16_t* a, const uint16_t* b, uint32_t length) {
  return std::equal(a, a + length, b, [cmn](uint16_t x, uint16_t y) { return IsSameLetter(cmn, x, y); });
}

class ContextLog {
 public:
  // The bound database; false when there is none or it is disabled.
  explicit ContextLog(RN5AWLingInfo* ling);
  explicit operator bool() const { return buffer_ != nullptr; }

  // Symbols that the ring holds, and the one written `back` places ago, from 1.
  uint32_t size() const { return size_; }
  uint16_t before(uint32_t back) const;
  // The word that ends before the last `back` symbols; its length, 0 when a space stands there. Longer ones are cut.
  uint32_t wordBefore(uint32_t back, uint16_t* word) const;

  void append(const uint16_t* symbols, uint32_t length);
  // Adds what is missing to end on so many spaces.
  void endWith(uint32_t spaces);
  // Writes spaces over every occurrence of a word.
  void blank(const RN5AWLingCmnInfo* cmn, const uint16_t* word, uint32_t length);

 private:
  uint32_t position() const;
  void set(uint32_t at, uint16_t symbol);

  RN5AWLingInfo* ling_;
  uint8_t* buffer_ = nullptr;
  uint32_t size_ = 0;
};

void _RN5AWCdbBlankWord(RN5AWLingInfo* ling, const uint16_t* word, uint32_t length);

// ---- Noting words that the user committed ----

void _RN5AWCdbNoteWord(RN5AWLingInfo* ling, const RN5AWCandWord& word);
// Also as the follower of the word before it.
void _RN5AWCdbNoteWordAfterSpace(RN5AWLingInfo* ling, const RN5AWCandWord& word);
// 1 when the last words logged are those of the context.
uint32_t _RN5AWCdbEndsWithContext(RN5AWLingInfo* ling);
// Logs a word of the list as the follower of the last one.
void _RN5AWCdbNoteSelectedWord(RN5AWLingInfo* ling, const uint16_t* symbols, uint32_t length);
// The chosen word becomes the context of the next.
void _RN5AWLearnAfterSelection(RN5AWLingInfo* ling, uint32_t index);
