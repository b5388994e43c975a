// Finds the key of a character on the buffer's copy of the page. The word engines ask for every letter of every
// candidate, so the answers are kept.

#include <algorithm>

#include "engine/core/buffer/input_symbols.h"
#include "engine/core/symbols/class.h"

namespace {

constexpr uint8_t kLetter = 1, kFreeCharacter = 2;

// Index of the key that carries the character first, else of the last one that carries it; -1 for none.
int FindKey(const RN5KDBPage& page, uint16_t symbol, uint16_t lower) {
  int found = -1;
  for (uint32_t i = 0; i < page.keyCount; ++i) {
    const RN5KDBChars& chars = page.keys[i].chars;
    if (chars.count == 0) continue;
    const auto matches = [symbol, lower](uint16_t unit) { return unit == symbol || unit == lower; };
    if (matches(chars.units[0])) return static_cast<int>(i);
    if (std::any_of(chars.begin(), chars.end(), matches)) found = static_cast<int>(i);
  }
  return found;
}

}  // namespace

const RN5KDBKey* _RN5KDBFindKeyForChar(RN5WordSymbInfo* info, uint16_t symbol) {
  RN5PageCopy& copy = info->pageCopy;
  if (!copy.valid) return nullptr;
  const uint8_t slot = static_cast<uint8_t>(symbol);
  if (copy.cachedFree[slot] == 0 || copy.cachedChar[slot] != symbol) {
    copy.cachedChar[slot] = symbol;
    copy.cachedFree[slot] = _RN5_IsFreeChar(symbol) ? kFreeCharacter : kLetter;
    copy.cachedKey[slot] = static_cast<uint8_t>(FindKey(copy.page, symbol, RN5SymToLower(symbol, info->locale)) + 1);
  }
  return copy.cachedKey[slot] ? &copy.page.keys[copy.cachedKey[slot] - 1] : nullptr;
}
