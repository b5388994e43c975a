// The vocabulary of XML keyboards: elements, attributes, and the words that values may be.
#pragma once

#include <cstdint>

#include "engine/core/keyboards/xml_workspace.h"
#include "engine/core/layouts/hashed_words.h"

// Attributes, in the order of the rules below.
enum RN5XmlAttribute : uint8_t {
  kAttrAddAltChars,
  kAttrConditionValue,
  kAttrDefaultWidth,
  kAttrDefaultHeight,
  kAttrHorizontalBorder,
  kAttrHorizontalGap,
  kAttrKeyTop,
  kAttrKeyLeft,
  kAttrKeyWidth,
  kAttrKeyHeight,
  kAttrIcon,
  kAttrCodes,
  kAttrShiftedCodes,
  kAttrLabel,
  kAttrShiftedLabel,
  kAttrMultitapChars,
  kAttrShiftedMultitapChars,
  kAttrMultitapCodes,
  kAttrShiftedMultitapCodes,
  kAttrKeyName,
  kAttrPopupChars,
  kAttrShiftedPopupChars,
  kAttrPopupCodes,
  kAttrShiftedPopupCodes,
  kAttrKeyType,
  kAttrMajorVersion,
  kAttrMinorVersion,
  kAttrTouchAreaFactor,
  kAttrVerticalBorder,
  kAttrVerticalGap,
  kAttrVoidSize,
  kAttrPrimaryId,
  kAttrSecondaryId,
  kAttrTouchModel,
  kAttrCustomFlag,
  kXmlAttributes
};

enum RN5XmlValueKind : uint8_t {
  kValueFlag,       // "true" or "false"
  kValueKeyType,    // one of the key types
  kValueKeyName,    // a function key
  kValueInteger,    // decimal or 0x hexadecimal
  kValueDimension,  // a number with "%" (of the layout's size) or "dp" (pixels)
  kValueFactor,     // 0 to 1
  kValueString,     // characters as they stand
  kValueCodes,      // characters as numbers
};

enum RN5XmlElement : uint8_t {
  kOnKeyboard = 1,
  kOnArea = 2,
  kOnRow = 4,
  kOnVoidLine = 8,
  kOnKey = 16,
  kOnVoidKey = 32,
};

struct RN5XmlRule {
  uint32_t hash;
  RN5XmlValueKind kind;
  uint32_t limit;    // largest integer, or greatest number of characters
  uint8_t elements;  // that may carry it

  constexpr RN5XmlRule(const char* name, RN5XmlValueKind valueKind, uint32_t valueLimit, unsigned on)
      : hash(HashName(name)), kind(valueKind), limit(valueLimit), elements(static_cast<uint8_t>(on)) {}
};

constexpr RN5XmlRule kXmlRules[] = {
    {"addAltChars", kValueFlag, 0, kOnKeyboard | kOnArea},
    {"conditionValue", kValueInteger, 65534, kOnArea | kOnRow | kOnVoidLine},
    {"defaultLayoutWidth", kValueInteger, 65535, kOnKeyboard},
    {"defaultLayoutHeight", kValueInteger, 65535, kOnKeyboard},
    {"horizontalBorder", kValueDimension, 0, kOnKeyboard},
    {"horizontalGap", kValueDimension, 0, kOnKeyboard | kOnRow | kOnKey},
    {"keyTop", kValueDimension, 0, kOnKey},
    {"keyLeft", kValueDimension, 0, kOnKey},
    {"keyWidth", kValueDimension, 0, kOnKeyboard | kOnArea | kOnRow | kOnKey},
    {"keyHeight", kValueDimension, 0, kOnKeyboard | kOnArea | kOnRow | kOnKey},
    {"keyIcon", kValueString, 32, kOnKey},
    {"keyCodes", kValueCodes, 100, kOnKey},
    {"keyCodesShifted", kValueCodes, 100, kOnKey},
    {"keyLabel", kValueString, 16, kOnKey},
    {"keyLabelShifted", kValueString, 16, kOnKey},
    {"keyMultitapChars", kValueString, 32, kOnKey},
    {"keyMultitapCharsShifted", kValueString, 32, kOnKey},
    {"keyMultitapCodes", kValueCodes, 32, kOnKey},
    {"keyMultitapCodesShifted", kValueCodes, 32, kOnKey},
    {"keyName", kValueKeyName, 0, kOnKey},
    {"keyPopupChars", kValueString, 32, kOnKey},
    {"keyPopupCharsShifted", kValueString, 32, kOnKey},
    {"keyPopupCodes", kValueCodes, 32, kOnKey},
    {"keyPopupCodesShifted", kValueCodes, 32, kOnKey},
    {"keyType", kValueKeyType, 0, kOnKey},
    {"majorVersion", kValueInteger, 255, kOnKeyboard},
    {"minorVersion", kValueInteger, 255, kOnKeyboard},
    {"touchAreaFactor", kValueFactor, 0, kOnKeyboard},
    {"verticalBorder", kValueDimension, 0, kOnKeyboard},
    {"verticalGap", kValueDimension, 0, kOnKeyboard | kOnRow},
    {"voidSize", kValueDimension, 0, kOnVoidLine | kOnVoidKey},
    {"primaryId", kValueInteger, 255, kOnKeyboard},
    {"secondaryId", kValueInteger, 255, kOnKeyboard},
    {"touchModel", kValueFlag, 0, kOnKeyboard},
    {"customFlag", kValueFlag, 0, kOnKeyboard},  // nothing here reads it
};
static_assert(sizeof kXmlRules / sizeof *kXmlRules == kXmlAttributes);

enum RN5XmlFlag : uint8_t { kFlagAbsent = 0, kFlagFalse = 1, kFlagTrue = 2 };
constexpr RN5HashedWord kXmlFlagWords[] = {{"false", kFlagFalse}, {"true", kFlagTrue}};

constexpr RN5HashedWord kXmlKeyTypes[] = {
    {"regional", kXmlRegional}, {"nonRegional", kXmlNonRegional}, {"smartPunct", kXmlSmartPunctuation},
    {"string", kXmlString},     {"function", kXmlFunction},
};
