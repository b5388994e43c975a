// Cuts an XML keyboard into tokens: the marks, element names, attribute names and quoted values.
#pragma once

#include <cstddef>
#include <cstdint>

#include "engine/core/layouts/text_reading.h"
#include "engine/core/layouts/xml_words.h"

enum class XmlToken : uint8_t {
  kEnd,
  kError,
  kEquals,
  kClose,       // >
  kEmptyClose,  // />
  kValue,
  kAttribute,
  kKeyboard,
  kKeyboardEnd,
  kArea,
  kAreaEnd,
  kRow,
  kRowEnd,
  kKey,
  kVoid,
};

constexpr uint32_t kMaxXmlValue = 1023;

struct XmlReader {
  const uint8_t* at;
  const uint8_t* end;
  LineCounter lines;
  bool ended;           // the end of the text was reported
  uint8_t attribute;    // RN5XmlAttribute of the last name, or kXmlAttributes for one that isn't known
  uint32_t valueCount;  // the last quoted value, as UTF-16 units
  uint16_t value[kMaxXmlValue];

  uint32_t line() const { return lines.line; }
  size_t left() const { return static_cast<size_t>(end - at); }
};

void StartXmlReader(XmlReader* reader, const uint8_t* text, size_t length);
XmlToken _RN5KDB_XmlNextToken(XmlReader* reader);
