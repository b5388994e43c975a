/*
 * Walks once through the best text of a line and lists the stretches that hold Latin letters, with
 * their ink, in the engine's word regions. A stretch grows over spaces, digits and other signs and
 * ends when a second CJK character follows the first without a letter between them. The regions
 * are appended to those already listed, up to the capacity of the array.
 */
#include "handwriting/post/lines/latin_words.h"

#include <iterator>
#include <string_view>

#include "handwriting/characters/candidates.h"
#include "handwriting/ground/codes/letter_checks.h"
#include "handwriting/ground/engine_state.h"
#include "handwriting/post/lines/line_records.h"
#include "handwriting/post/lines/line_texts.h"
#include "handwriting/post/lines/text_ink.h"

namespace {

bool IsCjkCharacter(uint16_t code) {
  return (code >= 0x4E00 && code <= 0x9FFF) || (code >= 0xF900 && code <= 0xFAFF) ||
         (code >= 0x3001 && code <= 0x30FE) || IsHangul(code);
}

// What may stand before the first letter of a word.
bool OpensWord(uint16_t code) {
  constexpr std::u16string_view kMarks = u",.':;()…";
  return IsDigit(code) || kMarks.find(static_cast<char16_t>(code)) != kMarks.npos;
}

}  // namespace

void ListLatinWords(const HcrPostInput& input, const HcrSegCandRecord& record, const TextPlaces& places) {
  HwrEngineState* state = input.engine;
  const uint16_t* text = record.cand[0];
  const int length = LengthOf(text);
  HwrWordRegion word = {};
  // A word that doesn't fit any more is not listed. False when the list is full.
  const auto list = [&] {
    if (state->wordRegionCount == std::size(state->wordRegions)) return false;
    // The free slot is filled first and counted only if its ink is found; otherwise the next word
    // overwrites it.
    HwrWordRegion* slot = state->wordRegions + state->wordRegionCount;
    *slot = word;
    if (hcrPostGetWordInk(input, places, slot)) ++state->wordRegionCount;
    return true;
  };

  enum { kOutside, kInside, kBehindCjk } where = kOutside;
  for (int i = 0; i < length; ++i) {
    const bool isLetter = IsLatinLetter(text[i]), isCjk = IsCjkCharacter(text[i]);
    if (where == kOutside && isLetter) {
      int start = i;
      while (start > 0 && OpensWord(text[start - 1])) --start;
      word.line = input.lineIndex;
      word.start = static_cast<uint16_t>(start);
      word.span = static_cast<uint16_t>(i + 1 - start);
      where = kInside;
    } else if (where == kInside && isCjk) {
      where = kBehindCjk;
    } else if (where == kInside) {
      ++word.span;
    } else if (where == kBehindCjk && isLetter) {
      // Measured from the start, so the character passed over is included: ab中c grows from 2 to 4,
      // while ab中文 is listed with 2.
      word.span = static_cast<uint16_t>(i + 1 - word.start);
      where = kInside;
    } else if (where == kBehindCjk && isCjk) {
      if (!list()) return;
      where = kOutside;
    }
  }
  // A word still open at the end is listed without a CJK character that follows it.
  if (where != kOutside) list();
}
