// One page of a keyboard: its keys, their characters, and the geometry that taps and traces are judged by.
//
// All positions are in layout units, the pixels of the layout's own size. Rectangles include their right and
// bottom edge. The characters of all keys lie in one pool of the page and the keys point into it, so a page
// must be copied with CopyKeyboardPage, never by assignment.
#pragma once

#include <cstdint>

constexpr uint32_t kMaxKeys = 70;
constexpr uint32_t kMaxPoolUnits = 2240;   // characters of all keys of a page
constexpr uint32_t kMaxCharsOnKey = 1021;  // prime: also the size of the filters that find a repeated character
constexpr uint16_t kNoKey = 0xFFFF;        // as a key identifier: none, or "choose one" when a key is added

enum RN5KDBKeyKind : uint32_t {
  kKeyLetter = 1,
  kKeyPunctuation = 2,
  kKeyDigit = 3,
  kKeyString = 4,  // enters all its characters at once
  kKeyFunction = 5,
  kKeySmartPunctuation = 6,
};

struct RN5KDBRect {
  uint16_t left, top, right, bottom;

  bool contains(uint32_t x, uint32_t y) const { return x >= left && x <= right && y >= top && y <= bottom; }
};

struct RN5KDBSegment {
  uint16_t x1, y1, x2, y2;
};

struct RN5KDBChars {
  uint32_t count;
  uint16_t* units;  // in the page's pool; don't follow it when the count is 0

  const uint16_t* begin() const { return units; }
  const uint16_t* end() const { return units + count; }
};

struct RN5KDBKey {
  uint16_t id;        // the caller's, or the key's index
  uint32_t kind;      // RN5KDBKeyKind
  uint32_t regional;  // 1 when taps near the key also suggest it
  uint32_t centreX, centreY;
  RN5KDBRect rect;
  RN5KDBRect touchArea;         // a tap inside means the key before all others
  RN5KDBRect neighbourLimits;   // the touch areas around: (0, 0, 0xFFFF, 0xFFFF) where there is none
  RN5KDBSegment centreSegment;  // the middle of a wide or high key is a line, not a point
  RN5KDBChars chars;
  RN5KDBChars shiftedChars;
  RN5KDBChars multitapChars;
  RN5KDBChars shiftedMultitapChars;
};

// Symbols outlive the page their key lay on. A key of a page that was emptied has no characters.
inline bool IsLiveKey(const RN5KDBKey* key) { return key && key->chars.count != 0; }

// The seven bytes of the keyboard's version text, in its order.
struct RN5KDBVersion {
  uint8_t typeMajor, typeMinor;
  uint8_t primaryId, secondaryId;
  uint8_t symbolClass;  // 15 for every layout
  uint8_t layoutMajor, layoutMinor;
};

enum RN5KDBTouchModel : uint8_t { kTouchModelOff = 0, kTouchModelOn = 1, kTouchModelNotGiven = 2 };

struct RN5KDBPage {
  uint8_t loaded;
  uint8_t inUse;
  uint32_t number;
  uint16_t page;
  uint32_t layoutHash;  // with geometry
  uint32_t keysHash;    // also with all characters: keys of two languages may begin with the same letters
  RN5KDBVersion version;
  uint16_t pageCount;
  uint16_t layoutWidth, layoutHeight;
  uint8_t touchModel;  // RN5KDBTouchModel: may taps on this page be learned
  float touchAreaFactor;

  // The strip above the keys in which a gesture means shift.
  uint16_t highestKeyTop, shiftMarginHeight, shiftMarginTop;

  uint32_t minKeyOverlap;
  uint32_t minKeyWidth, minKeyHeight;
  uint32_t medianKeyWidth, medianKeyHeight;
  uint32_t regionalBoxWidth, regionalBoxHeight;  // a tap suggests the keys that this box around it meets
  float neighbourDistance;

  uint32_t keyCount;
  RN5KDBKey keys[kMaxKeys];
  uint32_t poolFill;
  uint16_t pool[kMaxPoolUnits];
};

// Where the letters begin, 0 without any. What lies above them, like a row of digits, is no part of a drawn word.
uint16_t TopOfLetters(const RN5KDBPage& page);

// The keys of the copy point into the copy's own pool.
void CopyKeyboardPage(RN5KDBPage* to, const RN5KDBPage& from);
