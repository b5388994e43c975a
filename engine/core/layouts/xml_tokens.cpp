/*
 * Splits the text into tokens, one for each call, without copying the text. A call first passes
 * blanks, comments and XML declarations, then chooses by the next byte what to read: a mark, an
 * element name with its "<", an attribute name or a whole quoted value. Names are recognized by
 * their hash. The token tells only the sort of thing found; the attribute's number and the decoded
 * value stay in the reader until the next ones replace them.
 */
#include "engine/core/layouts/xml_tokens.h"

#include <cstring>

#include "engine/core/layouts/xml_entities.h"
#include "engine/core/symbols/unit_text.h"

namespace {

constexpr uint8_t kBlank = 32;  // and everything below
constexpr size_t kMaxElementName = 31;
constexpr size_t kMaxAttributeName = 63;

struct Element {
  uint32_t hash;
  XmlToken token;

  constexpr Element(const char* name, XmlToken elementToken) : hash(HashName(name)), token(elementToken) {}
};

// Keys and voids have no closing entry, so "</key>" gives kError.
constexpr Element kElements[] = {
    {"keyboard", XmlToken::kKeyboard}, {"/keyboard", XmlToken::kKeyboardEnd},
    {"area", XmlToken::kArea},         {"/area", XmlToken::kAreaEnd},
    {"row", XmlToken::kRow},           {"/row", XmlToken::kRowEnd},
    {"key", XmlToken::kKey},           {"void", XmlToken::kVoid},
};

void Step(XmlReader* reader) { reader->lines.pass(*reader->at++); }

void StepTo(XmlReader* reader, const uint8_t* to) {
  while (reader->at < to) Step(reader);
}

bool StartsWith(const XmlReader* reader, const char* text) {
  const size_t length = std::strlen(text);
  return reader->left() >= length && std::memcmp(reader->at, text, length) == 0;
}

// Skips what stands between two marks; to the end of the text when the second one is missing.
bool SkipBetween(XmlReader* reader, const char* open, const char* close) {
  if (!StartsWith(reader, open)) return false;
  // The search starts behind the opening mark, so "<!-->" isn't a complete comment: its end would
  // overlap its beginning.
  StepTo(reader, reader->at + std::strlen(open));
  while (reader->at < reader->end && !StartsWith(reader, close)) Step(reader);
  if (reader->at < reader->end) StepTo(reader, reader->at + std::strlen(close));
  return true;
}

void SkipUnread(XmlReader* reader) {
  // A skipped comment may be followed by more blanks or another comment, so this repeats until
  // nothing more is skipped.
  do {
    while (reader->at < reader->end && *reader->at <= kBlank) Step(reader);
  } while (SkipBetween(reader, "<!--", "-->") || SkipBetween(reader, "<?xml", "?>"));
}

// Hashes a name up to one of the bytes that end it; 0 when there is none or it is too long.
uint32_t ReadName(XmlReader* reader, size_t longest, const char* enders) {
  uint32_t hash = 0;
  // Moves on without the line counter. No line end is missed, since a name stops at any byte up to
  // 32 and leaves that byte for the next token.
  for (size_t length = 0; reader->at < reader->end; ++length, ++reader->at) {
    const uint8_t byte = *reader->at;
    if (byte <= kBlank || std::strchr(enders, byte)) return hash;
    if (length == longest) return 0;
    hash = HashUnit(hash, byte);
  }
  return 0;
}

XmlToken ReadElement(XmlReader* reader) {
  Step(reader);
  // Only ">" and blanks end an element's name, so a slash belongs to it: "</row>" is found as
  // "/row", and "<void />" needs its blank, as "void/" is no element.
  const uint32_t hash = ReadName(reader, kMaxElementName, ">");
  for (const Element& element : kElements) {
    if (element.hash == hash) return element.token;
  }
  return XmlToken::kError;
}

XmlToken ReadAttributeName(XmlReader* reader) {
  reader->lines.lineEnd = 0;
  const uint32_t hash = ReadName(reader, kMaxAttributeName, "=/>");
  if (hash == 0) return XmlToken::kError;
  uint8_t number = 0;
  while (number < kXmlAttributes && kXmlRules[number].hash != hash) ++number;
  // A name that isn't in the table ends the search at kXmlAttributes. It is still a valid token,
  // and the caller decides what to do with it.
  reader->attribute = number;
  return XmlToken::kAttribute;
}

// "&name;" or "&#decimal;"; 0 when it is none. What isn't a digit doesn't count.
uint16_t ReadReference(XmlReader* reader, const uint8_t* quote) {
  // Searched only as far as the closing quote, so a lone "&" can't pair with a semicolon further
  // on in the text.
  const uint8_t* semicolon =
      static_cast<const uint8_t*>(std::memchr(reader->at, ';', static_cast<size_t>(quote - reader->at)));
  if (!semicolon) return 0;
  const uint8_t* name = reader->at + 1;
  StepTo(reader, semicolon + 1);
  if (*name != '#') {
    const RN5HashedWord* entity = FindWord(kXmlEntities, Hash(name, static_cast<size_t>(semicolon - name)));
    return entity ? entity->value : 0;
  }
  uint16_t value = 0;
  for (const uint8_t* digit = name + 1; digit < semicolon; ++digit) {
    // "&#233;" grows from 2 to 23 to 233.
    if (IsDigit(*digit)) value = static_cast<uint16_t>(value * 10 + (*digit - '0'));
  }
  return value;
}

uint16_t ReadUnit(XmlReader* reader, const uint8_t* quote) {
  const uint8_t byte = *reader->at;
  if (byte == '&') return ReadReference(reader, quote);
  uint16_t unit = byte;
  size_t length = 1;
  // A byte below 192 stands for itself. From there on it has to begin a UTF-8 sequence that ends
  // before the quote.
  if (byte >= 192) length = _RN5_DecodeUtf8(reader->at, quote, &unit);
  if (length == 0) return 0;
  StepTo(reader, reader->at + length);
  return unit;
}

XmlToken ReadQuotedValue(XmlReader* reader) {
  Step(reader);
  // The closing quote is found first and bounds all reading below, so a quote inside a value has
  // to be written as a reference.
  const uint8_t* quote = static_cast<const uint8_t*>(std::memchr(reader->at, '"', reader->left()));
  if (!quote) return XmlToken::kError;
  reader->valueCount = 0;
  while (reader->at < quote) {
    const uint16_t unit = ReadUnit(reader, quote);
    // 0 is how ReadUnit reports a failure, so no value can contain it. An empty value is accepted,
    // with a count of 0.
    if (unit == 0 || reader->valueCount == kMaxXmlValue) return XmlToken::kError;
    reader->value[reader->valueCount++] = unit;
  }
  Step(reader);
  return XmlToken::kValue;
}

}  // namespace

void StartXmlReader(XmlReader* reader, const uint8_t* text, size_t length) {
  reader->at = text;
  reader->end = text + length;
  reader->lines = {};
  reader->ended = false;
  reader->attribute = kXmlAttributes;
  reader->valueCount = 0;
}

XmlToken _RN5KDB_XmlNextToken(XmlReader* reader) {
  SkipUnread(reader);
  if (reader->at == reader->end) {
    // The end is reported once; asking again is an error.
    if (reader->ended) return XmlToken::kError;
    reader->ended = true;
    return XmlToken::kEnd;
  }
  switch (*reader->at) {
    case '=':
      Step(reader);
      return XmlToken::kEquals;
    case '>':
      Step(reader);
      return XmlToken::kClose;
    case '"':
      return ReadQuotedValue(reader);
    case '<':
      return ReadElement(reader);
    default:
      break;
  }
  // Tested before names, because a name can't begin with "/": it would have length 0 and give
  // kError.
  if (StartsWith(reader, "/>")) {
    StepTo(reader, reader->at + 2);
    return XmlToken::kEmptyClose;
  }
  return ReadAttributeName(reader);
}
