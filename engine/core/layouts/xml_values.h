// Reads the attributes of XML keyboards: checks each value by the attribute's rule and keeps what elements pass on
// to their children.
#pragma once

#include <cstdint>

#include "engine/core/layouts/xml_tokens.h"
#include "engine/core/symbols/status.h"

constexpr uint32_t kMaxXmlChars = 100;  // of one attribute

struct XmlValue {
  uint32_t integer;  // also a flag, a key type, a key's symbol
  RN5XmlDimension dimension;
};

// The attributes that hold for an element: its own and those of the elements around it.
struct XmlAttributes {
  uint64_t own;  // a bit for each attribute that stands on the element itself
  XmlValue values[kXmlAttributes];

  bool has(RN5XmlAttribute attribute) const { return own >> attribute & 1; }
  uint32_t integer(RN5XmlAttribute attribute) const { return values[attribute].integer; }
  RN5XmlDimension dimension(RN5XmlAttribute attribute) const { return values[attribute].dimension; }
  XmlAttributes forChild() const {
    XmlAttributes child = *this;
    child.own = 0;
    return child;
  }
};

struct XmlChars {
  uint32_t count;
  uint16_t units[kMaxXmlChars];
};

// The characters that stand on a key, by attribute.
struct XmlKeyText {
  XmlChars icon, label, shiftedLabel, codes, shiftedCodes;
  XmlChars popup, shiftedPopup, multitap, shiftedMultitap;  // given as characters or as codes
};

struct XmlParse {
  RN5XmlWorkspace* work;
  uint32_t page;  // that is asked for
  uint32_t unknownAttributes;
  uint32_t lastCondition;  // the largest number of a page met anywhere
  uint32_t locale;
  XmlReader reader;
  XmlKeyText text;  // of the key that is being read
};

// Reads attributes up to ">" or "/>" and tells which one it was.
RN5Status ReadXmlAttributes(XmlParse* parse, RN5XmlElement element, XmlAttributes* attributes, XmlToken* close);
