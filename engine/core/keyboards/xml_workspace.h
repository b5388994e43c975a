// What the XML loader knows of a keyboard while it lays it out: lines, keys and their characters.
//
// The workspace is part of the keyboard record, so that loading allocates nothing. Lists of characters name their
// place in the store by number: a copy of the workspace is whole by itself.
#pragma once

#include <cstdint>

#include "engine/core/buffer/keyboard_page.h"
#include "engine/core/keyboards/char_filter.h"

constexpr uint32_t kMaxXmlLines = 8;
constexpr uint32_t kMaxXmlStore = 2048;

enum RN5XmlUnit : uint8_t { kUnitNone = 0, kUnitPercent = 1, kUnitPixels = 2 };

struct RN5XmlDimension {
  float value;
  uint8_t unit;  // RN5XmlUnit; kUnitNone: not given

  bool given() const { return unit != kUnitNone; }
  bool inPixels() const { return unit == kUnitPixels; }
};

struct RN5XmlList {
  uint16_t start;
  uint16_t count;
};

enum RN5XmlListName : uint32_t {
  kListIcon,
  kListLabel,
  kListShiftedLabel,
  kListChars,
  kListShiftedChars,
  kListPopup,
  kListShiftedPopup,
  kListMultitap,
  kListShiftedMultitap,
  kXmlLists
};

enum RN5XmlLineKind : uint8_t { kLineArea = 1, kLineRow = 2, kLineVoid = 3 };

enum RN5XmlKeyKind : uint8_t {
  kXmlRegional = 1,
  kXmlNonRegional = 2,
  kXmlSmartPunctuation = 3,
  kXmlString = 4,
  kXmlFunction = 5,
  kXmlVoid = 6,
};

struct RN5XmlLine {
  uint8_t kind;  // RN5XmlLineKind
  int32_t height, topGap, bottomGap;
  RN5XmlDimension keyHeight, voidSize, verticalGap;
  uint32_t keyCount;
  uint32_t firstKey;
};

struct RN5XmlKey {
  uint8_t kind;  // RN5XmlKeyKind
  int32_t left, top, width, height, leftGap, rightGap;
  uint32_t textLine;  // where the key stands in the text
  RN5XmlDimension keyTop, keyLeft, keyWidth, keyHeight, voidSize, horizontalGap;
  RN5XmlList lists[kXmlLists];
};

struct RN5XmlWorkspace {
  uint16_t layoutWidth, layoutHeight;
  uint32_t pageCount;
  uint8_t customFlag;   // as the text gives it: 0 not given, 1 false, 2 true
  uint8_t hasAltChars;  // accented letters were added to some key
  RN5XmlDimension horizontalBorder, verticalBorder;
  uint32_t lineCount;
  RN5XmlLine lines[kMaxXmlLines];
  uint32_t keyCount;  // voids included
  RN5XmlKey keys[kMaxKeys];
  uint32_t storeFill;
  uint16_t store[kMaxXmlStore];
  RN5CharFilter filter;
};
