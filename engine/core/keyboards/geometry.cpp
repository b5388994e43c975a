// Works out a page's measures from its key rectangles.
//
// Function keys take no part in the measures, for a tap near one hardly ever means it; they get their own fields
// all the same, since a trace may cross them.
#include "engine/core/keyboards/geometry.h"

#include <algorithm>
#include <cmath>

#include "base/numbers.h"

namespace {

constexpr uint32_t kDefaultKeySize = 10;  // of a page that has function keys only

uint32_t Width(const RN5KDBRect& rect) { return rect.right + 1u - rect.left; }
uint32_t Height(const RN5KDBRect& rect) { return rect.bottom + 1u - rect.top; }

// The keys that the measures are taken of.
struct TypingKeys {
  const RN5KDBKey* keys[kMaxKeys];
  uint32_t count = 0;

  explicit TypingKeys(const RN5KDBPage& page) {
    for (uint32_t i = 0; i < page.keyCount; ++i) {
      if (page.keys[i].kind != kKeyFunction) keys[count++] = &page.keys[i];
    }
  }
  const RN5KDBKey* const* begin() const { return keys; }
  const RN5KDBKey* const* end() const { return keys + count; }
};

void SetKeySizes(RN5KDBPage* page, const TypingKeys& typing) {
  uint32_t widths[kMaxKeys], heights[kMaxKeys];
  for (uint32_t i = 0; i < typing.count; ++i) {
    widths[i] = Width(typing.keys[i]->rect);
    heights[i] = Height(typing.keys[i]->rect);
  }
  std::sort(widths, widths + typing.count);
  std::sort(heights, heights + typing.count);
  const bool any = typing.count != 0;
  page->minKeyWidth = any ? widths[0] : kDefaultKeySize;
  page->minKeyHeight = any ? heights[0] : kDefaultKeySize;
  page->medianKeyWidth = any ? widths[typing.count / 2] : kDefaultKeySize;
  page->medianKeyHeight = any ? heights[typing.count / 2] : kDefaultKeySize;
}

RN5KDBRect RegionalBox(const RN5KDBPage& page, const RN5KDBKey& key) {
  return BoxAround(key.centreX, key.centreY, page.regionalBoxWidth, page.regionalBoxHeight);
}

uint32_t DistanceTo(uint32_t at, uint32_t first, uint32_t last) {
  return at < first ? first - at : at > last ? at - last : 0;
}

// Twice the distance with an allowance of 30 %, rounded down.
uint32_t SizeToReach(uint32_t distance) { return distance * 26 / 10 + 1; }

// Twice a key's size, or less when that still reaches every neighbour.
void SetRegionalBox(RN5KDBPage* page, const TypingKeys& typing, bool fullBox) {
  page->regionalBoxWidth = 2 * page->medianKeyWidth - 1;
  page->regionalBoxHeight = 2 * page->medianKeyHeight - 1;
  if (fullBox) return;

  uint32_t across = 0, down = 0;
  for (const RN5KDBKey* key : typing) {
    const RN5KDBRect box = RegionalBox(*page, *key);
    for (const RN5KDBKey* other : typing) {
      if (other == key || other->kind != key->kind || OverlapArea(box, other->rect) == 0) continue;
      across = std::max(across, DistanceTo(key->centreX, other->rect.left, other->rect.right));
      down = std::max(down, DistanceTo(key->centreY, other->rect.top, other->rect.bottom));
    }
  }
  if (across != 0) page->regionalBoxWidth = std::min(page->regionalBoxWidth, SizeToReach(across));
  if (down != 0) page->regionalBoxHeight = std::min(page->regionalBoxHeight, SizeToReach(down));
}

void SetMinKeyOverlap(RN5KDBPage* page, const TypingKeys& typing) {
  uint64_t smallest = 0;
  for (const RN5KDBKey* key : typing) {
    const RN5KDBRect box = RegionalBox(*page, *key);
    for (const RN5KDBKey* other : typing) {
      if (other == key || other->kind != key->kind) continue;
      const uint64_t area = OverlapArea(box, other->rect);
      if (area != 0 && (smallest == 0 || area < smallest)) smallest = area;
    }
  }
  page->minKeyOverlap = Clamp<uint32_t>(smallest / 2);
}

void SetCentreSegment(const RN5KDBPage& page, RN5KDBKey* key) {
  const uint32_t halfWidth = (page.medianKeyWidth + 1) / 2;
  const uint32_t halfHeight = (page.medianKeyHeight + 1) / 2;
  const uint16_t x = static_cast<uint16_t>(key->centreX);
  const uint16_t y = static_cast<uint16_t>(key->centreY);
  RN5KDBSegment segment = {x, y, x, y};
  if (Width(key->rect) > 2 * halfWidth) {
    segment.x1 = static_cast<uint16_t>(key->rect.left + halfWidth);
    segment.x2 = static_cast<uint16_t>(key->rect.right - halfWidth);
  }
  if (Height(key->rect) > 2 * halfHeight) {
    segment.y1 = static_cast<uint16_t>(key->rect.top + halfHeight);
    segment.y2 = static_cast<uint16_t>(key->rect.bottom - halfHeight);
  }
  key->centreSegment = segment;
}

// Keypads have few large keys that are hit for sure; on dense keyboards the edges of a key are left in doubt.
void SetTouchAreaFactor(RN5KDBPage* page, const TypingKeys& typing) {
  uint32_t nonRegional = 0;
  uint64_t keyArea = 0;
  RN5KDBRect bounds = {0xFFFF, 0xFFFF, 0, 0};
  for (const RN5KDBKey* key : typing) {
    const RN5KDBRect& rect = key->rect;
    nonRegional += key->regional == 0;
    keyArea += uint64_t{Width(rect)} * Height(rect);
    bounds = {std::min(bounds.left, rect.left), std::min(bounds.top, rect.top), std::max(bounds.right, rect.right),
              std::max(bounds.bottom, rect.bottom)};
  }
  if (typing.count < 21 && nonRegional * 2 >= typing.count) {
    page->touchAreaFactor = 1.0f;
  } else {
    const uint64_t boundsArea = uint64_t{Width(bounds)} * Height(bounds);
    page->touchAreaFactor = keyArea * 100 <= boundsArea * 85 ? 0.8f : 0.6f;
  }
}

uint16_t TouchMargin(uint32_t size, float factor) {
  const uint32_t kept = Saturate<uint32_t>(factor * static_cast<float>(size));
  return static_cast<uint16_t>((size - std::min(kept, size)) / 2);
}

void SetTouchArea(const RN5KDBPage& page, RN5KDBKey* key) {
  key->touchArea = key->rect;
  if (key->kind == kKeyString || key->kind == kKeyFunction) return;
  const uint16_t across = TouchMargin(Width(key->rect), page.touchAreaFactor);
  const uint16_t down = TouchMargin(Height(key->rect), page.touchAreaFactor);
  key->touchArea.left += across;
  key->touchArea.right -= across;
  key->touchArea.top += down;
  key->touchArea.bottom -= down;
}

void SetNeighbourLimits(const TypingKeys& typing, RN5KDBKey* key) {
  const RN5KDBRect& own = key->touchArea;
  RN5KDBRect limits = {0, 0, 0xFFFF, 0xFFFF};
  for (const RN5KDBKey* other : typing) {
    if (other == key) continue;
    const RN5KDBRect& area = other->touchArea;
    if (OverlapAcross(own, area)) {
      if (area.bottom < own.top) limits.top = std::max(limits.top, area.bottom);
      if (area.top > own.bottom) limits.bottom = std::min(limits.bottom, area.top);
    } else if (OverlapDown(own, area)) {
      if (area.right < own.left) limits.left = std::max(limits.left, area.right);
      if (area.left > own.right) limits.right = std::min(limits.right, area.left);
    }
  }
  key->neighbourLimits = limits;
}

// How far apart keys of one kind may lie and still be taken for one another: that of the letters, or of the first
// kind that has neighbours at all.
void SetNeighbourDistance(RN5KDBPage* page) {
  constexpr uint32_t kOrder[] = {kKeyLetter, kKeyPunctuation, kKeySmartPunctuation,
                                 kKeyDigit,  kKeyString,      kKeyFunction};
  page->neighbourDistance = 1.0f;
  for (const uint32_t kind : kOrder) {
    int64_t largest = 1;
    for (uint32_t i = 0; i < page->keyCount; ++i) {
      const RN5KDBKey& key = page->keys[i];
      if (key.kind != kind) continue;
      const RN5KDBRect box = RegionalBox(*page, key);
      for (uint32_t j = i + 1; j < page->keyCount; ++j) {
        const RN5KDBKey& other = page->keys[j];
        if (other.kind != kind || OverlapArea(box, RegionalBox(*page, other)) == 0) continue;
        const int64_t dx = int64_t{key.centreX} - other.centreX;
        const int64_t dy = int64_t{key.centreY} - other.centreY;
        largest = std::max(largest, dx * dx + dy * dy);
      }
    }
    if (largest > 1) {
      page->neighbourDistance = std::sqrt(static_cast<float>(largest));
      return;
    }
  }
}

void SetShiftMargin(RN5KDBPage* page, const TypingKeys& typing) {
  uint16_t top = 0xFFFF;
  for (const RN5KDBKey* key : typing) top = std::min(top, key->rect.top);
  page->highestKeyTop = typing.count ? top : 0;
  page->shiftMarginHeight = static_cast<uint16_t>(page->medianKeyHeight / 3);
  page->shiftMarginTop = page->highestKeyTop > page->shiftMarginHeight
                             ? static_cast<uint16_t>(page->highestKeyTop - page->shiftMarginHeight)
                             : 0;
}

}  // namespace

RN5KDBRect BoxAround(uint32_t x, uint32_t y, uint32_t width, uint32_t height) {
  const uint32_t left = x > width / 2 ? x - width / 2 : 0;
  const uint32_t top = y > height / 2 ? y - height / 2 : 0;
  return {Clamp<uint16_t>(left), Clamp<uint16_t>(top), Clamp<uint16_t>(uint64_t{left} + width - 1),
          Clamp<uint16_t>(uint64_t{top} + height - 1)};
}

uint64_t OverlapArea(const RN5KDBRect& a, const RN5KDBRect& b) {
  if (!OverlapAcross(a, b) || !OverlapDown(a, b)) return 0;
  const uint64_t width = std::min(a.right, b.right) + 1u - std::max(a.left, b.left);
  const uint64_t height = std::min(a.bottom, b.bottom) + 1u - std::max(a.top, b.top);
  return width * height;
}

void DeriveKeyboardGeometry(RN5KDBPage* page, bool fullBox) {
  const TypingKeys typing(*page);
  SetKeySizes(page, typing);
  SetRegionalBox(page, typing, fullBox);
  SetMinKeyOverlap(page, typing);
  if (page->touchModel == kTouchModelNotGiven) SetTouchAreaFactor(page, typing);
  for (uint32_t i = 0; i < page->keyCount; ++i) {
    SetCentreSegment(*page, &page->keys[i]);
    SetTouchArea(*page, &page->keys[i]);
  }
  for (uint32_t i = 0; i < page->keyCount; ++i) SetNeighbourLimits(typing, &page->keys[i]);
  SetNeighbourDistance(page);
  SetShiftMargin(page, typing);
}
