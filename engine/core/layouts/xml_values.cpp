/*
 * Reads the attributes of one element, checks them and converts their values. ReadXmlAttributes
 * takes tokens up to the element's closing mark; for each known name the rule table says which
 * elements may have it, how its text is converted and which limit applies. Numbers, words and
 * dimensions go to XmlAttributes, strings and lists of codes to the buffers in parse->text. The
 * parsers work on Units, a window on the reader's last value, so each value has to be converted
 * before the next one is read.
 */
#include "engine/core/layouts/xml_values.h"

#include "engine/core/layouts/key_names.h"

namespace {

constexpr uint32_t kTooLarge = 0xFFFFFFFF;  // past every limit
constexpr uint32_t kMaxWhole = 1000000;     // a dimension is cut here: no layout is that large
constexpr uint32_t kMaxDecimals = 9;

// A part of the value that has not been read yet.
struct Units {
  const uint16_t* at;
  const uint16_t* end;

  bool done() const { return at == end; }
  bool take(uint16_t unit) {
    if (done() || *at != unit) return false;
    ++at;
    return true;
  }
};

Units ValueOf(const XmlReader& reader) { return {reader.value, reader.value + reader.valueCount}; }

// Takes digits from the front and leaves the rest, so that a list can go on at its comma. It fails
// when there is no digit: "0x1F" gives 31, "0xG" fails. A bare "0x" is too short for the prefix
// and gives 0 with the "x" left over.
bool _RN5KDB_XmlParseInteger(Units* units, uint32_t* value) {
  uint32_t base = 10;
  if (units->end - units->at > 2 && units->at[0] == '0' && (units->at[1] == 'x' || units->at[1] == 'X')) {
    units->at += 2;
    base = 16;
  }
  uint64_t sum = 0;
  const uint16_t* first = units->at;
  for (; !units->done(); ++units->at) {
    const uint32_t digit = DigitValue(*units->at, base);
    if (digit == base) break;
    sum = sum * base + digit;
    // Cutting the sum in every round keeps it within 64 bits, and a number that is too long stays
    // too large instead of wrapping round to a small one.
    if (sum > kTooLarge) sum = kTooLarge;
  }
  *value = static_cast<uint32_t>(sum);
  return units->at != first;
}

bool _RN5KDB_XmlWholeInteger(Units units, uint32_t* value) {
  return _RN5KDB_XmlParseInteger(&units, value) && units.done();
}

// Digits, and behind a point at least one more.
bool ParseNumber(Units* units, float* value) {
  if (units->done() || !IsDigit(*units->at)) return false;
  uint32_t whole = 0;
  for (; !units->done() && IsDigit(*units->at); ++units->at) {
    // Once kMaxWhole is reached, a further digit only sets the number back to it, so 32 bits are
    // enough for digits of any length.
    whole = whole < kMaxWhole ? whole * 10 + (*units->at - '0') : kMaxWhole;
  }
  uint32_t decimals = 0, scale = 1, count = 0;
  if (units->take('.')) {
    if (units->done() || !IsDigit(*units->at)) return false;
    for (; !units->done() && IsDigit(*units->at); ++units->at) {
      // Further decimals are passed over: nine digits and their scale still fit in 32 bits.
      // "12.50" becomes 12 + 50 / 100.
      if (++count > kMaxDecimals) continue;
      decimals = decimals * 10 + (*units->at - '0');
      scale *= 10;
    }
  }
  *value = static_cast<float>(whole + static_cast<double>(decimals) / scale);
  return true;
}

// The unit is required and has to come last: "9%" and "10dp" are read, while "10" and "10 dp" are
// refused.
bool _RN5KDB_XmlParseDimension(Units units, RN5XmlDimension* dimension) {
  if (!ParseNumber(&units, &dimension->value)) return false;
  if (units.take('%')) {
    dimension->unit = kUnitPercent;
  } else if (units.take('d') && units.take('p')) {
    dimension->unit = kUnitPixels;
  } else {
    return false;
  }
  return units.done();
}

template <size_t kCount>
bool _RN5KDB_XmlValueWord(const RN5HashedWord (&words)[kCount], uint32_t hash, uint32_t* value) {
  const RN5HashedWord* word = FindWord(words, hash);
  if (word) *value = word->value;
  return word;
}

// Numbers with commas between them; blanks may follow a comma.
bool ParseCodes(Units units, uint32_t limit, XmlChars* chars) {
  chars->count = 0;
  do {
    while (chars->count != 0 && !units.done() && *units.at <= ' ') ++units.at;
    uint32_t code = 0;
    // The limit is tested before the code is stored. A comma calls for another number, so "65,
    // 0x42" gives 65 and 66, but "65," is refused.
    if (!_RN5KDB_XmlParseInteger(&units, &code) || code == 0 || code > 0xFFFF || chars->count == limit) return false;
    chars->units[chars->count++] = static_cast<uint16_t>(code);
  } while (units.take(','));
  return units.done();
}

bool TakeString(Units units, uint32_t limit, XmlChars* chars) {
  // Tested before the copy, so a string that is too long fails as a whole and isn't cut.
  if (units.end - units.at > static_cast<ptrdiff_t>(limit)) return false;
  chars->count = 0;
  while (!units.done()) chars->units[chars->count++] = *units.at++;
  return true;
}

// The chars and the codes of a popup or multitap list share one buffer. Both parsers start again
// at count 0, so if an element has both, the later one replaces the earlier.
XmlChars* CharsOf(XmlKeyText* text, uint8_t attribute) {
  switch (attribute) {
    case kAttrIcon:
      return &text->icon;
    case kAttrLabel:
      return &text->label;
    case kAttrShiftedLabel:
      return &text->shiftedLabel;
    case kAttrCodes:
      return &text->codes;
    case kAttrShiftedCodes:
      return &text->shiftedCodes;
    case kAttrPopupChars:
    case kAttrPopupCodes:
      return &text->popup;
    case kAttrShiftedPopupChars:
    case kAttrShiftedPopupCodes:
      return &text->shiftedPopup;
    case kAttrMultitapChars:
    case kAttrMultitapCodes:
      return &text->multitap;
    default:
      return &text->shiftedMultitap;
  }
}

bool ConvertValue(XmlParse* parse, uint8_t attribute, XmlValue* value) {
  const RN5XmlRule& rule = kXmlRules[attribute];
  const Units units = ValueOf(parse->reader);
  const uint32_t hash = Hash(parse->reader.value, parse->reader.valueCount);
  *value = {};
  switch (rule.kind) {
    case kValueFlag:
      return _RN5KDB_XmlValueWord(kXmlFlagWords, hash, &value->integer);
    case kValueKeyType:
      return _RN5KDB_XmlValueWord(kXmlKeyTypes, hash, &value->integer);
    case kValueKeyName:
      value->integer = SymbolOfKeyName(hash);
      return value->integer != 0;
    case kValueInteger:
      return _RN5KDB_XmlWholeInteger(units, &value->integer) && value->integer <= rule.limit;
    case kValueDimension:
      return _RN5KDB_XmlParseDimension(units, &value->dimension);
    // A factor has no unit and lies between 0 and 1. ParseNumber wants a digit first, so a sign is
    // refused.
    case kValueFactor: {
      Units rest = units;
      return ParseNumber(&rest, &value->dimension.value) && rest.done() && value->dimension.value <= 1;
    }
    case kValueString:
      return TakeString(units, rule.limit, CharsOf(&parse->text, attribute));
    default:
      return ParseCodes(units, rule.limit, CharsOf(&parse->text, attribute));
  }
}

// The part behind an attribute's name. One that isn't known is passed over.
RN5Status _RN5KDB_XmlReadAttribute(XmlParse* parse, RN5XmlElement element, XmlAttributes* attributes) {
  const uint8_t attribute = parse->reader.attribute;
  if (_RN5KDB_XmlNextToken(&parse->reader) != XmlToken::kEquals) return kRn5Syntax;
  if (_RN5KDB_XmlNextToken(&parse->reader) != XmlToken::kValue) return kRn5Syntax;
  // An unknown attribute still needs its "=" and a readable quoted value; then it is counted and
  // the load goes on.
  if (attribute == kXmlAttributes) {
    ++parse->unknownAttributes;
    return kRn5Ok;
  }
  if ((kXmlRules[attribute].elements & element) == 0) return kRn5AttributeNotAllowed;
  // The bit is tested and not the value, since a value may be there without having been written,
  // such as the condition that LoadXml presets.
  if (attributes->own >> attribute & 1) return kRn5AttributeTwice;
  if (!ConvertValue(parse, attribute, &attributes->values[attribute])) return kRn5BadValue;
  attributes->own |= uint64_t{1} << attribute;
  // Noted before the line is matched with the page asked for, so that LoadXml can count the pages
  // from the lines of all of them.
  if (attribute == kAttrConditionValue) {
    const uint32_t condition = attributes->integer(kAttrConditionValue);
    if (condition > parse->lastCondition) parse->lastCondition = condition;
  }
  return kRn5Ok;
}

}  // namespace

// Changes only the attributes it finds, so the caller fills in presets and inherited values
// beforehand. The closing mark is handed back unjudged, because it depends on the element which
// one is right.
RN5Status ReadXmlAttributes(XmlParse* parse, RN5XmlElement element, XmlAttributes* attributes, XmlToken* close) {
  for (;;) {
    *close = _RN5KDB_XmlNextToken(&parse->reader);
    if (*close == XmlToken::kClose || *close == XmlToken::kEmptyClose) return kRn5Ok;
    if (*close != XmlToken::kAttribute) return kRn5Syntax;
    const RN5Status status = _RN5KDB_XmlReadAttribute(parse, element, attributes);
    if (status != kRn5Ok) return status;
  }
}
