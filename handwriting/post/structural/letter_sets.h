// Sets of characters that look alike in size or shape.
#pragma once

#include <cstdint>
#include <string_view>

#include "handwriting/ground/codes/letter_checks.h"

// Two gestures that stand among the candidates.
constexpr uint16_t kBackspace = 0x0008, kReturn = 0x000D;

inline bool IsIn(std::u16string_view set, uint16_t code) {
  return code != 0 && set.find(static_cast<char16_t>(code)) != std::u16string_view::npos;
}

// Small letters without ascender or descender.
inline bool hcrIsXHeightLetter(uint16_t code) { return IsIn(u"acemnorsuvwxzавгежзиклмнопстхчшъыьэюяё", code); }

inline bool hcrIsCapitalLetter(uint16_t code) {
  return (code >= 'A' && code <= 'Z') || (code >= 0x0410 && code <= 0x042F) || code == 0x0401 ||
         IsIn(u"ÄÑÖÕÚÉÁÀÍÊÂËÈÎÏÇŸÙÔÜÛÒÌÃÓ", code);
}

// Characters that a common symbol is taken for, by the strokes that were written.
inline bool hcrInComSymCharSet(uint16_t code, int strokeCount) {
  if (!IsLatinLetter(code) && !IsDigit(code) && !IsIn(u",-.'&@($/)+\\#*}{£~«€<»>", code)) return false;
  return !IsIn(u"jiFEgGpqQPMIJKTRZzyrY", code) && !(strokeCount == 2 && IsIn(u"589<>", code));
}
