#include "engine/core/buffer/keyboard_page.h"

#include <initializer_list>

namespace {

void MoveToPool(RN5KDBChars* chars, const RN5KDBPage& from, RN5KDBPage* to) {
  if (chars->units) chars->units = to->pool + (chars->units - from.pool);
}

}  // namespace

uint16_t TopOfLetters(const RN5KDBPage& page) {
  const RN5KDBKey* highest = nullptr;
  for (uint32_t i = 0; i < page.keyCount; ++i) {
    const RN5KDBKey& key = page.keys[i];
    if (key.kind == kKeyLetter && (!highest || key.rect.top < highest->rect.top)) highest = &key;
  }
  return highest ? highest->rect.top : uint16_t{0};
}

void CopyKeyboardPage(RN5KDBPage* to, const RN5KDBPage& from) {
  *to = from;
  for (RN5KDBKey& key : to->keys) {
    for (RN5KDBChars* chars : {&key.chars, &key.shiftedChars, &key.multitapChars, &key.shiftedMultitapChars}) {
      MoveToPool(chars, from, to);
    }
  }
}
