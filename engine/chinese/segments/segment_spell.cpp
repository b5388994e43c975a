// Spellings of several phrases in a row, '~' between them.
#include "engine/chinese/segments/segment_spell.h"

#include <algorithm>

#include "engine/chinese/spelling/spell.h"

namespace {

// Walks the letters of a run of phrases and knows which phrase it is in.
struct LetterWalk {
  const RN5CPLingInfo* ling;
  const RN5CSSegments& segments;
  // Index of the letter to read now. next() only stops at it, so whoever uses the walk must
  // advance `at` after each letter, or the loop stays where it is.
  uint32_t at = 0;
  uint32_t phrase = 0;

  bool alphabetic() const {
    return phrase < segments.phraseCount &&
           RN5_CS_IsAlphaDigitTrie(ling, segments.slots[phrase], segments.tries[phrase]);
  }
  // Goes to the next letter; false behind the last one.
  bool next() {
    while (at < segments.length && segments.codes[at] == kCpSegmentMark) ++at, ++phrase;
    // Spelling left over behind the last phrase ends the walk too, so `slots` and `tries` are not
    // read past `phraseCount`.
    return at < segments.length && phrase < segments.phraseCount;
  }
  bool startsSyllable() const { return alphabetic() || IsSyllableStartOf(ling->inputMode, segments.codes[at]); }
};

// Maps a code that starts a syllable to its plain counterpart, such as 'Z' (0x5A) to 'z' (0x7A).
// Other codes come back unchanged.
uint8_t WithoutCase(uint8_t code) {
  if (IsPinyinStart(code)) return static_cast<uint8_t>(code | 0x20);
  return IsBopomofoStart(code) ? static_cast<uint8_t>(code - 0x40) : code;
}

}  // namespace

uint32_t _RN5_CS_AlphaDigitPhraseCount(const RN5CPLingInfo* ling, const RN5CSSegments& segments) {
  uint32_t count = 0;
  for (uint32_t i = 0; i < segments.phraseCount; ++i) {
    count += RN5_CS_IsAlphaDigitTrie(ling, segments.slots[i], segments.tries[i]);
  }
  return count;
}

uint32_t RN5_CS_UpperCaseCount(uint32_t mode, const uint8_t* codes, uint32_t count) {
  return static_cast<uint32_t>(
      std::count_if(codes, codes + count, [&](uint8_t code) { return IsSyllableStartOf(mode, code); }));
}

uint32_t RN5_CS_UpperCaseCountWithAlpha(const RN5CPLingInfo* ling, const RN5CSSegments& segments) {
  uint32_t count = 0;
  for (LetterWalk walk{ling, segments}; walk.next(); ++walk.at) count += walk.startsSyllable();
  return count;
}

// Walks both runs in step. Each side skips its own '~', so the cuts between phrases may differ as
// long as the kinds agree. "XiAn" and "Xian" match, because 'A' and 'a' fold to the same letter;
// in double pinyin codes must be equal as they stand.
bool _RN5_CS_SameLetters(const RN5CPLingInfo* ling, const RN5CSSegments& a, const RN5CSSegments& b) {
  const bool folds = ling->inputMode != kCpDoublePinyin;
  LetterWalk x{ling, a};
  LetterWalk y{ling, b};
  while (true) {
    const bool more = x.next();
    if (more != y.next()) return false;
    if (!more) return true;
    if (x.alphabetic() != y.alphabetic()) return false;
    const uint8_t p = a.codes[x.at++];
    const uint8_t q = b.codes[y.at++];
    if (p != q && (!folds || WithoutCase(p) != WithoutCase(q))) return false;
  }
}

uint32_t RN5_CS_SegmentationCount(const uint8_t* codes, uint32_t count) {
  if (count == 0) return 0;
  const uint32_t marks = static_cast<uint32_t>(std::count(codes, codes + count, kCpSegmentMark));
  // A closing '~' ends the last segment and opens no new one: "Ni~Hao" and "Ni~Hao~" both give 2.
  return codes[count - 1] == kCpSegmentMark ? marks : marks + 1;
}

// Runs through spelling and symbols together, one symbol for each letter. With the symbols x, i,
// ', a, n the spelling "XiAn" becomes "Xi'An", length 5. Output stops at `capacity`.
uint32_t RN5_CP_CopyAddDelimiter(uint8_t* to, uint32_t capacity, const uint8_t* codes, uint32_t count,
                                 const RN5SymbRecord* symbols, uint32_t symbolCount) {
  uint32_t length = 0;
  uint32_t at = 0;
  uint32_t symbol = 0;
  while (length < capacity && at < count && symbol < symbolCount) {
    if (const uint8_t mark = MarkOf(symbols[symbol]); mark != 0) {
      to[length++] = mark;
      ++symbol;
      // The mark of the input replaces one that the spelling already has here; otherwise it would
      // appear twice.
      if (codes[at] == kCpDelimiter || TonesOf(codes[at]) != 0) ++at;
      continue;
    }
    // '~' was not typed, so it uses up no symbol.
    symbol += codes[at] != kCpSegmentMark;
    to[length++] = codes[at++];
  }
  // The loop ends with the last letter, before a mark typed right behind it. One such mark is
  // still added.
  if (length < capacity && symbol < symbolCount) {
    if (const uint8_t mark = MarkOf(symbols[symbol]); mark != 0) to[length++] = mark;
  }
  return length;
}

// `to` needs room for up to `count` codes and must not overlap `codes`, as std::remove_copy_if
// demands.
uint32_t RN5_CP_CopyExcludeDelimiter(uint8_t* to, const uint8_t* codes, uint32_t count) {
  return static_cast<uint32_t>(
      std::remove_copy_if(codes, codes + count, to,
                          [](uint8_t code) { return code == kCpDelimiter || TonesOf(code) != 0; }) -
      to);
}
