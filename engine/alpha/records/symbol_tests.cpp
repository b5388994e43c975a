#include "engine/alpha/records/symbol_tests.h"

#include <algorithm>
#include <iterator>

#include "base/hash.h"
#include "engine/core/symbols/class.h"
#include "engine/core/symbols/status.h"

namespace {

// Faces and figures with digits or letters in them; those without either are always accepted.
constexpr const char* kEyes[] = {":", ";", "=", ":-", ";-", "=-", ":'", ":'-", ":o", ":^", ";^"};
constexpr const char* kMouths[] = {"D", "P", "p", "O", "o", "0", "3", "S", "s", "X", "x", "b", "c", "L"};
constexpr const char* kTokens[] = {
    "8)",    "8-)",   "8(",    "8-(",    "B)",     "B-)",   "<3",      "</3",   "<33",     "<333", "(y)",
    "(n)",   "0:)",   "0:-)",  "O:)",    "O:-)",   "3:)",   "3:-)",    ">:O",   ">:o",     ">:P",  ">:D",
    "D:",    "D-:",   "o_o",   "O_O",    "o_O",    "O_o",   "o.o",     "O.O",   "T_T",     "T.T",  "-_-zZ",
    "u_u",   "v_v",   "x_x",   "X_X",    "=^.^=b", "+1",    "-1",      "#1",    "1/2",     "1/4",  "3/4",
    "1/3",   "2/3",   "24/7",  "50/50",  "9/11",   "4-2",   "1-0",     "2-0",   "c/o",     "w/o",  "w/",
    "n/a",   "a/c",   "p/s",   "@1",     "$$1",    "100%",  "110%",    "50%",   "0%",      "1:1",  "2:1",
    "16:9",  "4:3",   "(c)",   "(r)",    "(tm)",   "*u*",   "^o^",     "^_^b",  "d(^_^)b", "\\o/", "<o>",
    "(o_o)", "(O_O)", "(T_T)", "(>_<)o", "(^o^)",  "(-o-)", "o(^_^)o", "(;o;)", "(x_x)",
};

// Letters and digits stand for themselves, upper and lower case apart.
bool Matches(const char* text, const uint16_t* symbols, uint32_t length) {
  uint32_t i = 0;
  while (i < length && text[i] && static_cast<uint8_t>(text[i]) == symbols[i]) ++i;
  return i == length && text[i] == 0;
}

bool IsFace(const uint16_t* symbols, uint32_t length) {
  const auto isMouth = [&](const char* mouth) { return static_cast<uint8_t>(mouth[0]) == symbols[length - 1]; };
  const auto isEyes = [&](const char* eyes) { return Matches(eyes, symbols, length - 1); };
  return std::any_of(std::begin(kMouths), std::end(kMouths), isMouth) &&
         std::any_of(std::begin(kEyes), std::end(kEyes), isEyes);
}

}  // namespace

uint32_t _RN5AWIsAllDigits(const uint16_t* symbols, uint32_t length) {
  return length > 0 &&
         std::all_of(symbols, symbols + length, [](uint16_t s) { return _RN5_GetSymbolClass(s) == kSymbolDigit; });
}

uint32_t _RN5AWIsPunctOrDigit(uint16_t symbol) {
  const RN5SymbolClass symbolClass = _RN5_GetSymbolClass(symbol);
  return symbolClass == kSymbolPunctuation || symbolClass == kSymbolDigit;
}

uint32_t _RN5AWIsNumberWithPunct(const uint16_t* symbols, uint32_t length) {
  return std::all_of(symbols, symbols + length, [](uint16_t s) { return _RN5AWIsPunctOrDigit(s) != 0; }) &&
         std::any_of(symbols, symbols + length, [](uint16_t s) { return _RN5_GetSymbolClass(s) == kSymbolDigit; });
}

uint32_t _RN5AWIsKnownSymbolToken(const uint16_t* symbols, uint32_t length) {
  if (length < 2) return 0;
  uint32_t letters = 0;
  uint32_t digits = 0;
  for (uint32_t i = 0; i < length; ++i) {
    const RN5SymbolClass symbolClass = _RN5_GetSymbolClass(symbols[i]);
    if (symbolClass == kSymbolSpace || symbolClass == kSymbolOther) return 0;
    letters += symbolClass == kSymbolLetter;
    digits += symbolClass == kSymbolDigit;
  }
  if (2 * letters > length) return 0;
  if (letters == 0 && digits == 0) return 1;
  return IsFace(symbols, length) || std::any_of(std::begin(kTokens), std::end(kTokens),
                                                [&](const char* token) { return Matches(token, symbols, length); });
}

uint32_t _RN5AWWordShapeCheck(const uint16_t* symbols, uint32_t length) {
  constexpr uint32_t kFew = 6;
  const uint32_t marks = static_cast<uint32_t>(
      std::count_if(symbols, symbols + length, [](uint16_t symbol) { return _RN5AWIsPunctOrDigit(symbol) != 0; }));
  return marks >= length - marks && marks < kFew ? kRn5NoWordShape : kRn5Ok;
}

uint32_t _RN5AWIsWebPrefix(const uint16_t* symbols, uint32_t length) {
  constexpr uint32_t kThreeLetters = 0x32AE4A62;
  constexpr uint32_t kFourLetters[] = {0x2057F108, 0xDBBB5B37};
  uint32_t hash = 0;
  for (uint32_t i = 0; i < std::min(length, 4u); ++i) {
    hash = HashUnit(hash, _RN5_SymToLowerByLang(symbols[i], 0));
    if (i == 2 && hash == kThreeLetters) return 1;
    if (i == 3 && std::find(std::begin(kFourLetters), std::end(kFourLetters), hash) != std::end(kFourLetters)) return 1;
  }
  return 0;
}
