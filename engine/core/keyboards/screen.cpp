// The keyboard on the screen: its place and size there, and positions converted between it and the layout.
#include "base/numbers.h"
#include "engine/core/buffer/input_symbols.h"
#include "engine/core/keyboards/keyboard.h"

namespace {

// value * to / from, rounded half up. A size of 0 means that screen and layout have the same units.
uint32_t Scale(uint32_t value, uint32_t to, uint32_t from) {
  if (to == 0 || from == 0) return value;
  return Clamp<uint32_t>((uint64_t{value} * to + from / 2) / from);
}

uint32_t ToLayout(uint32_t value, uint16_t offset, uint16_t layoutSize, uint16_t screenSize) {
  if (value < offset) return kOutsideKeyboard;
  return screenSize ? Scale(value - offset, layoutSize, screenSize) : value - offset;
}

uint32_t ToScreen(uint32_t value, uint16_t offset, uint16_t layoutSize, uint16_t screenSize) {
  return Clamp<uint32_t>(uint64_t{screenSize ? Scale(value, screenSize, layoutSize) : value} + offset);
}

void RequestGeometry(RN5KDBInfo* kdb) {
  if (!kdb->request) return;
  const RN5KDBRequest request = {kRequestGeometryChanged, 0, 0, kdb->callerData};
  kdb->request(kdb, kRn5Ok, &request);
}

}  // namespace

uint32_t ScreenToLayoutX(const RN5KDBInfo* kdb, uint32_t x) {
  return ToLayout(x, kdb->offsetX, kdb->currentPage->layoutWidth, kdb->screenWidth);
}
uint32_t ScreenToLayoutY(const RN5KDBInfo* kdb, uint32_t y) {
  return ToLayout(y, kdb->offsetY, kdb->currentPage->layoutHeight, kdb->screenHeight);
}

uint32_t LayoutToScreenX(const RN5KDBInfo* kdb, uint32_t x) {
  return ToScreen(x, kdb->offsetX, kdb->currentPage->layoutWidth, kdb->screenWidth);
}
uint32_t LayoutToScreenY(const RN5KDBInfo* kdb, uint32_t y) {
  return ToScreen(y, kdb->offsetY, kdb->currentPage->layoutHeight, kdb->screenHeight);
}

RN5KDBKeyPosition KeyPositionOnScreen(const RN5KDBInfo* kdb, const RN5KDBKey& key) {
  RN5KDBKeyPosition position = {};
  position.kind = key.kind;
  position.regional = key.regional;
  position.id = key.id;
  position.firstChar = key.chars.count ? key.chars.units[0] : 0;
  position.charCount = key.chars.count;
  position.chars = key.chars.units;
  position.centreX = LayoutToScreenX(kdb, key.centreX);
  position.centreY = LayoutToScreenY(kdb, key.centreY);
  position.left = LayoutToScreenX(kdb, key.rect.left);
  position.top = LayoutToScreenY(kdb, key.rect.top);
  position.right = LayoutToScreenX(kdb, key.rect.right);
  position.bottom = LayoutToScreenY(kdb, key.rect.bottom);
  return position;
}

RN5Status RN5KDB_SetKeyboardOffset(RN5KDBInfo* kdb, uint16_t x, uint16_t y) {
  const RN5Status status = _RN5KDB_BasicCheck(kdb, true);
  if (status != kRn5Ok) return status;
  kdb->offsetX = x;
  kdb->offsetY = y;
  RequestGeometry(kdb);
  return kRn5Ok;
}

RN5Status RN5KDB_SetKeyboardSize(RN5KDBInfo* kdb, uint16_t width, uint16_t height) {
  const RN5Status status = _RN5KDB_BasicCheck(kdb, true);
  if (status != kRn5Ok) return status;
  if ((width == 0) != (height == 0)) return kRn5Failed;
  kdb->screenWidth = width;
  kdb->screenHeight = height;
  if (kdb->buffer->keyboard.keyboard == kdb) {  // another keyboard may be the one that types now
    kdb->buffer->keyboard.width = width;
    kdb->buffer->keyboard.height = height;
  }
  RequestGeometry(kdb);
  return kRn5Ok;
}

RN5Status RN5KDB_GetKeyboardSize(RN5KDBInfo* kdb, uint16_t* width, uint16_t* height) {
  const RN5Status status = _RN5KDB_BasicCheck(kdb, true);
  if (status != kRn5Ok) return status;
  if (!width || !height) return kRn5NullArgument;
  *width = kdb->screenWidth ? kdb->screenWidth : kdb->currentPage->layoutWidth;
  *height = kdb->screenHeight ? kdb->screenHeight : kdb->currentPage->layoutHeight;
  return kRn5Ok;
}

RN5Status RN5KDB_GetKeyboardDefaultSize(RN5KDBInfo* kdb, uint16_t* width, uint16_t* height) {
  const RN5Status status = _RN5KDB_BasicCheck(kdb, true);
  if (status != kRn5Ok) return status;
  if (!width || !height) return kRn5NullArgument;
  *width = kdb->currentPage->layoutWidth;
  *height = kdb->currentPage->layoutHeight;
  return kRn5Ok;
}

RN5Status RN5KDB_GetKeyPositions(RN5KDBInfo* kdb, RN5KDBKeyPosition* positions, uint32_t capacity, uint32_t* count) {
  const RN5Status status = _RN5KDB_BasicCheck(kdb, true);
  if (status != kRn5Ok) return status;
  if (!positions || !count) return kRn5NullArgument;
  const RN5KDBPage& page = *kdb->currentPage;
  if (capacity < page.keyCount) return kRn5OutOfRange;
  for (uint32_t i = 0; i < page.keyCount; ++i) positions[i] = KeyPositionOnScreen(kdb, page.keys[i]);
  *count = page.keyCount;
  return kRn5Ok;
}

RN5Status RN5KDB_SetTopOfShiftGestureMargin(RN5KDBInfo* kdb, uint32_t screenY) {
  const RN5Status status = _RN5KDB_BasicCheck(kdb, true);
  if (status != kRn5Ok) return status;
  RN5KDBPage* page = kdb->currentPage;
  const uint32_t top = ScreenToLayoutY(kdb, screenY);
  if (top > page->highestKeyTop) return kRn5OutOfRange;
  page->shiftMarginTop = static_cast<uint16_t>(top);
  page->shiftMarginHeight = static_cast<uint16_t>(page->highestKeyTop - top);
  RefreshPageCopy(kdb);
  return kRn5Ok;
}

RN5Status RN5KDB_GetTopOfShiftGestureMargin(RN5KDBInfo* kdb, uint32_t* screenY) {
  const RN5Status status = _RN5KDB_BasicCheck(kdb, true);
  if (status != kRn5Ok) return status;
  if (!screenY) return kRn5NullArgument;
  *screenY = LayoutToScreenY(kdb, kdb->currentPage->shiftMarginTop);
  return kRn5Ok;
}
