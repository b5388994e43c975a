#include "engine/core/buffer/keyboard_page.h"

#include <initializer_list>

namespace {

void MoveToPool(RN5KDBChars* chars, const RN5KDBPage& from, RN5KDBPage* to) {
  if (chars->units) chars->units = to->pool + (chars->units - from.pool);
}

}  // namespace

void CopyKeyboardPage(RN5KDBPage* to, const RN5KDBPage& from) {
  *to = from;
  for (RN5KDBKey& key : to->keys) {
    for (RN5KDBChars* chars : {&key.chars, &key.shiftedChars, &key.multitapChars, &key.shiftedMultitapChars}) {
      MoveToPool(chars, from, to);
    }
  }
}
