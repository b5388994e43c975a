// Double pinyin: one key for a syllable's initial, one for its final.
#include <algorithm>
#include <cstddef>
#include <string_view>

#include "engine/chinese/spelling/spell.h"

namespace {

constexpr uint8_t kFirstInitial = 48;
constexpr uint8_t kFirstFinal = 80;
constexpr char kOpenVowel = '*';

constexpr const char* kInitials[] = {"A", "B", "C", "Ch", "D", "E",  "F", "G", "H", "J", "K", "L",  "M", "N",
                                     "O", "P", "Q", "R",  "S", "Sh", "T", "W", "X", "Y", "Z", "Zh", "*"};
constexpr const char* kFinals[] = {"a",   "ai",   "an",  "ang",  "ao", "e",   "ei",   "en", "eng", "er",  "i",  "ia",
                                   "ian", "iang", "iao", "ie",   "in", "ing", "iong", "iu", "o",   "ong", "ou", "u",
                                   "ua",  "uai",  "uan", "uang", "ue", "ui",  "un",   "uo", "v",   "ve"};
static_assert(std::size(kInitials) == 27 && std::size(kFinals) == 34);

// The code of a text, or 0.
template <size_t kCount>
uint8_t CodeOf(const char* const (&texts)[kCount], uint8_t first, std::string_view text) {
  const auto found = std::find(texts, texts + kCount, text);
  return found == texts + kCount ? uint8_t{0} : static_cast<uint8_t>(first + (found - texts));
}

bool Append(RN5CPSpell* out, uint8_t code) {
  if (out->count == kCpMaxSpell) return false;
  out->codes[out->count++] = code;
  return true;
}

}  // namespace

const char* RN5_CP_DoublePinyinInternalToPinyin(uint8_t code) {
  if (IsDoubleInitial(code)) return kInitials[code - kFirstInitial];
  return IsDoubleFinal(code) ? kFinals[code - kFirstFinal] : nullptr;
}

bool RN5_CP_DoublePinyinInternalSpellToPinyinSpell(const uint8_t* codes, uint32_t count, RN5CPSpell* out) {
  out->count = 0;
  bool startsSyllable = false;  // the final takes the place of the missing initial
  for (uint32_t i = 0; i < count; ++i) {
    const char* letters = RN5_CP_DoublePinyinInternalToPinyin(codes[i]);
    bool fits = true;
    if (letters == nullptr) {
      fits = Append(out, codes[i]);
    } else if (codes[i] == kCpNoInitial && i + 1 < count) {
      startsSyllable = true;
      continue;
    } else {
      for (; *letters != 0 && fits; ++letters) {
        const uint8_t letter = static_cast<uint8_t>(*letters);
        fits = Append(out, startsSyllable ? static_cast<uint8_t>(letter & ~0x20) : letter);
        startsSyllable = false;
      }
    }
    startsSyllable = false;
    if (!fits) {
      out->count = 0;
      return false;
    }
  }
  return true;
}

bool RN5_CP_PinyinSpellToDoublePinyinSpell(const uint8_t* codes, uint32_t count, RN5CPSpell* out) {
  out->count = 0;
  for (uint32_t i = 0; i < count;) {
    if (!IsPinyinStart(codes[i])) {
      if (!Append(out, codes[i++])) return false;
      continue;
    }
    char letters[kCpMaxSpell];
    uint32_t length = 0;
    do letters[length++] = static_cast<char>(codes[i++]);
    while (i < count && IsPinyinInside(codes[i]));

    const bool vowel = StartsWithVowel(static_cast<uint8_t>(letters[0]));
    const uint32_t initialLength = vowel ? 0 : length > 1 && letters[1] == 'h' ? 2 : 1;
    if (vowel) letters[0] = static_cast<char>(letters[0] | 0x20);
    const uint8_t initial =
        vowel ? kCpNoInitial : CodeOf(kInitials, kFirstInitial, std::string_view(letters, initialLength));
    const std::string_view rest(letters + initialLength, length - initialLength);
    const uint8_t final = rest.empty() ? uint8_t{0} : CodeOf(kFinals, kFirstFinal, rest);
    if (initial == 0 || (final == 0 && !rest.empty()) || !Append(out, initial) || (final != 0 && !Append(out, final))) {
      out->count = 0;
      return false;
    }
  }
  return true;
}

bool RN5_CP_DoublePinyinSegmentsToPinyin(const uint8_t* codes, uint32_t count, const uint8_t* segmentAlphabetic,
                                         uint32_t segmentCount, RN5CPSpell* out) {
  out->count = 0;
  const uint8_t* end = codes + count;
  for (uint32_t segment = 0; codes != end; ++segment) {
    const uint8_t* segmentEnd = std::find(codes, end, kCpSegmentMark);
    RN5CPSpell part = {};
    if (segment < segmentCount && segmentAlphabetic[segment] != 0) {
      part.count = static_cast<uint8_t>(std::min<ptrdiff_t>(segmentEnd - codes, kCpMaxSpell));
      std::copy_n(codes, part.count, part.codes);
    } else if (!RN5_CP_DoublePinyinInternalSpellToPinyinSpell(codes, static_cast<uint32_t>(segmentEnd - codes),
                                                              &part)) {
      out->count = 0;
      return false;
    }
    if (segmentEnd != end) part.codes[part.count++] = kCpSegmentMark;
    for (uint32_t i = 0; i < part.count; ++i) {
      if (!Append(out, part.codes[i])) {
        out->count = 0;
        return false;
      }
    }
    codes = segmentEnd == end ? end : segmentEnd + 1;
  }
  return true;
}

bool RN5_CP_IsValidDoublePinyin(const uint8_t* codes, uint32_t count, bool complete) {
  for (uint32_t i = 1; i < count; ++i) {
    if (IsDoubleInitial(codes[i - 1]) && IsDoubleInitial(codes[i])) return false;
  }
  return !complete || count == 0 || !IsDoubleInitial(codes[count - 1]);
}

bool RN5_CP_HasOpenVowel(const uint8_t* pinyin, uint32_t count) {
  return std::find(pinyin, pinyin + count, static_cast<uint8_t>(kOpenVowel)) != pinyin + count;
}
