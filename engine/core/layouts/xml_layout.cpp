// Places the keys: in an area each where it says, in rows one after another.
//
// Rows are first measured from the percentages, then stretched: what is missing to the layout's width goes to the
// keys, and to voids without a size; what is missing to its height goes to the lines and the gaps between them.
// Keys of all rows grow by the same share, so the voids at the ends of a short row keep its keys as wide as the
// others.
#include "engine/core/layouts/xml_layout.h"

#include <algorithm>

#include "base/numbers.h"

namespace {

constexpr int32_t kDefaultGap = 2;
constexpr int32_t kDefaultKeySize = 10;

// Gaps and positions are rounded, sizes are rounded down except for the last tenth.
constexpr float kRoundPlace = 0.5f;
constexpr float kRoundSize = 0.1f;

int32_t Pixels(const RN5XmlDimension& dimension, int32_t layoutSize, int32_t notGiven, float rounding) {
  if (!dimension.given()) return notGiven;
  if (dimension.inPixels()) return Saturate<uint16_t>(dimension.value);
  return Saturate<uint16_t>(dimension.value * static_cast<float>(layoutSize) / 100.0f + rounding);
}

RN5XmlKey* FirstKey(RN5XmlWorkspace* work, const RN5XmlLine& line) { return work->keys + line.firstKey; }
RN5XmlKey* EndKey(RN5XmlWorkspace* work, const RN5XmlLine& line) { return FirstKey(work, line) + line.keyCount; }

bool IsVoid(const RN5XmlKey& key) { return key.kind == kXmlVoid; }
bool IsVoid(const RN5XmlLine& line) { return line.kind == kLineVoid; }

template <typename Item>
bool IsFlexible(const Item& item) {
  return IsVoid(item) && !item.voidSize.given();
}

// The larger one of two gaps that meet is kept, half on either side.
void MergeGaps(int32_t* before, int32_t* behind) {
  const int32_t gap = std::max(*before, *behind);
  *before = gap / 2;
  *behind = gap - gap / 2;
}

// Sets the gaps between `count` lines or keys that follow one another. A void stands for the gaps on either side.
template <typename Item>
void SetGaps(Item* items, uint32_t count, int32_t layoutSize, const RN5XmlDimension& border,
             RN5XmlDimension Item::*given, int32_t Item::*before, int32_t Item::*behind) {
  if (count == 0) return;
  const uint32_t last = count - 1;
  for (uint32_t i = 0; i <= last; ++i) {
    const int32_t gap = Pixels(items[i].*given, layoutSize, kDefaultGap, kRoundPlace);
    const bool isVoid = IsVoid(items[i]);
    items[i].*before = isVoid || (i > 0 && IsVoid(items[i - 1])) ? 0 : gap;
    items[i].*behind = isVoid || (i < last && IsVoid(items[i + 1])) ? 0 : gap;
  }
  const int32_t edge = Pixels(border, layoutSize, kDefaultGap, kRoundPlace);
  if (!IsVoid(items[0])) items[0].*before = edge;
  if (!IsVoid(items[last])) items[last].*behind = edge;
  for (uint32_t i = 0; i < last; ++i) MergeGaps(&(items[i].*behind), &(items[i + 1].*before));
}

void SetAllGaps(RN5XmlWorkspace* work) {
  SetGaps(work->lines, work->lineCount, work->layoutHeight, work->verticalBorder, &RN5XmlLine::verticalGap,
          &RN5XmlLine::topGap, &RN5XmlLine::bottomGap);
  for (uint32_t i = 0; i < work->lineCount; ++i) {
    const RN5XmlLine& line = work->lines[i];
    SetGaps(FirstKey(work, line), line.keyCount, work->layoutWidth, work->horizontalBorder, &RN5XmlKey::horizontalGap,
            &RN5XmlKey::leftGap, &RN5XmlKey::rightGap);
  }
}

void SetSizes(RN5XmlWorkspace* work) {
  for (uint32_t i = 0; i < work->lineCount; ++i) {
    RN5XmlLine& line = work->lines[i];
    line.height = IsVoid(line) ? Pixels(line.voidSize, work->layoutHeight, 0, kRoundSize)
                               : Pixels(line.keyHeight, work->layoutHeight, kDefaultKeySize, kRoundSize);
    for (RN5XmlKey* key = FirstKey(work, line); key < EndKey(work, line); ++key) {
      key->width = IsVoid(*key) ? Pixels(key->voidSize, work->layoutWidth, 0, kRoundSize)
                                : Pixels(key->keyWidth, work->layoutWidth, kDefaultKeySize, kRoundSize);
      if (line.kind != kLineArea) continue;
      key->top = Pixels(key->keyTop, work->layoutHeight, 0, kRoundPlace);
      key->left = Pixels(key->keyLeft, work->layoutWidth, 0, kRoundPlace);
      key->height = Pixels(key->keyHeight, work->layoutHeight, kDefaultKeySize, kRoundSize);
    }
  }
}

int32_t _RN5KDB_XmlRowWidth(RN5XmlWorkspace* work, const RN5XmlLine& line) {
  int32_t width = 0;
  for (const RN5XmlKey* key = FirstKey(work, line); key < EndKey(work, line); ++key) {
    width += key->leftGap + key->width + key->rightGap;
  }
  return width;
}

bool HasFlexibleVoid(RN5XmlWorkspace* work, const RN5XmlLine& line) {
  return std::any_of(FirstKey(work, line), EndKey(work, line), [](const RN5XmlKey& key) { return IsFlexible(key); });
}

// Widens the keys of a row by `missing` pixels at most. `largest` is what the widest row lacks: keys of one width
// grow alike in every row.
void WidenKeys(RN5XmlWorkspace* work, const RN5XmlLine& line, int32_t missing, int32_t largest) {
  for (int pass = 0; pass < 2; ++pass) {
    for (RN5XmlKey* key = FirstKey(work, line); key < EndKey(work, line) && missing > 0; ++key) {
      if (IsVoid(*key) || key->keyWidth.inPixels()) continue;
      const int32_t share = static_cast<int32_t>(int64_t{largest} * key->width / work->layoutWidth);
      const int32_t added = std::min(std::max(share, 1), missing);
      key->width += added;
      missing -= added;
    }
  }
}

// Divides what is left among the flexible ones of `count` items, the later ones taking the remainder.
template <typename Item>
void FillVoids(Item* items, uint32_t count, int32_t Item::*size, int32_t left) {
  int32_t voids =
      static_cast<int32_t>(std::count_if(items, items + count, [](const Item& item) { return IsFlexible(item); }));
  for (uint32_t i = 0; i < count && left > 0; ++i) {
    if (!IsFlexible(items[i])) continue;
    items[i].*size = left / voids--;
    left -= items[i].*size;
  }
}

void FillWidth(RN5XmlWorkspace* work) {
  const int32_t layoutWidth = work->layoutWidth;
  int32_t largest = 0;
  for (uint32_t i = 0; i < work->lineCount; ++i) {
    const RN5XmlLine& line = work->lines[i];
    if (line.kind != kLineRow || HasFlexibleVoid(work, line)) continue;
    largest = std::max(largest, layoutWidth - _RN5KDB_XmlRowWidth(work, line));
  }
  for (uint32_t i = 0; i < work->lineCount; ++i) {
    const RN5XmlLine& line = work->lines[i];
    WidenKeys(work, line, std::min(layoutWidth - _RN5KDB_XmlRowWidth(work, line), largest), largest);
    FillVoids(FirstKey(work, line), line.keyCount, &RN5XmlKey::width, layoutWidth - _RN5KDB_XmlRowWidth(work, line));
  }
}

int32_t MissingHeight(const RN5XmlWorkspace& work) {
  int32_t height = 0;
  for (uint32_t i = 0; i < work.lineCount; ++i) {
    height += work.lines[i].topGap + work.lines[i].height + work.lines[i].bottomGap;
  }
  return work.layoutHeight - height;
}

// Both give a pixel each as long as some are missing, and return how many still are.
int32_t RaiseLines(RN5XmlWorkspace* work, int32_t missing) {
  for (uint32_t i = 0; i < work->lineCount && missing > 0; ++i) {
    RN5XmlLine& line = work->lines[i];
    if (IsVoid(line) || line.keyHeight.inPixels()) continue;
    ++line.height;
    --missing;
  }
  return missing;
}

int32_t RaiseGaps(RN5XmlWorkspace* work, int32_t missing) {
  for (uint32_t i = 1; i < work->lineCount && missing > 0; ++i) {
    RN5XmlLine& upper = work->lines[i - 1];
    RN5XmlLine& lower = work->lines[i];
    if (IsVoid(upper) || IsVoid(lower)) continue;
    if (upper.verticalGap.inPixels() && lower.verticalGap.inPixels()) continue;
    ++(upper.verticalGap.inPixels() ? lower.topGap : upper.bottomGap);
    --missing;
  }
  return missing;
}

// A few pixels that rounding left over. More than that stays free: the keyboard was meant to be lower.
void FillHeight(RN5XmlWorkspace* work) {
  FillVoids(work->lines, work->lineCount, &RN5XmlLine::height, MissingHeight(*work));
  int32_t missing = RaiseLines(work, MissingHeight(*work));
  missing = RaiseGaps(work, missing);
  missing = RaiseLines(work, missing);
  RaiseLines(work, missing);
}

void PlaceRows(RN5XmlWorkspace* work) {
  int32_t y = 0;
  for (uint32_t i = 0; i < work->lineCount; ++i) {
    const RN5XmlLine& line = work->lines[i];
    int32_t x = 0;
    for (RN5XmlKey* key = FirstKey(work, line); key < EndKey(work, line); ++key) {
      key->left = x + key->leftGap;
      key->top = y + line.topGap;
      key->height = line.height;
      x += key->leftGap + key->width + key->rightGap;
    }
    y += line.topGap + line.height + line.bottomGap;
  }
}

void RemoveVoids(RN5XmlWorkspace* work) {
  uint32_t lines = 0, keys = 0;
  for (uint32_t i = 0; i < work->lineCount; ++i) {
    RN5XmlLine line = work->lines[i];
    if (IsVoid(line)) continue;
    const uint32_t first = keys;
    for (uint32_t at = line.firstKey; at < line.firstKey + line.keyCount; ++at) {
      if (!IsVoid(work->keys[at])) work->keys[keys++] = work->keys[at];
    }
    line.firstKey = first;
    line.keyCount = keys - first;
    work->lines[lines++] = line;
  }
  work->lineCount = lines;
  work->keyCount = keys;
}

}  // namespace

void LayOutXmlKeyboard(RN5XmlWorkspace* work) {
  if (work->lineCount == 0 || work->layoutWidth == 0) return;
  const bool rows = work->lines[0].kind != kLineArea;  // areas and rows don't mix
  if (rows) SetAllGaps(work);
  SetSizes(work);
  if (!rows) return;
  FillWidth(work);
  FillHeight(work);
  PlaceRows(work);
  RemoveVoids(work);
}
