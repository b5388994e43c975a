#include "engine/core/layouts/text_keyboard.h"

#include "base/numbers.h"
#include "engine/core/layouts/text_tokens.h"

namespace {

constexpr uint32_t kFormatMajorVersion = 3;
constexpr uint32_t kSymbolBytes = 2;
constexpr uint32_t kSymbolClass = 15;
constexpr uint32_t kMaxTextChars = 100;  // on one key
constexpr uint32_t kMaxLeft = 65534;

struct Header {
  uint32_t major, minor;
  uint32_t primaryId, secondaryId;
  uint32_t sourceId;  // nothing here reads it
  uint32_t pages, width, height;
};

// Past everything up to the next "["; false at the end of the text.
bool SkipToSection(TextReader* reader) {
  while (reader->token() != TextToken::kOpen) {
    if (reader->token() == TextToken::kEnd) return false;
    reader->next();
  }
  return true;
}

bool TakeValue(TextReader* reader, uint32_t* value) {
  return reader->take(TextToken::kEquals) && reader->takeNumber(value);
}

RN5Status ReadFormatLine(TextReader* reader, Header* header) {
  if (reader->take(TextWord::kMajor)) {
    if (!reader->take(TextWord::kVersion) || !TakeValue(reader, &header->major)) return kRn5Syntax;
    return header->major == kFormatMajorVersion ? kRn5Ok : kRn5FormatVersion;
  }
  const bool minor = reader->take(TextWord::kMinor) && reader->take(TextWord::kVersion);
  return minor && TakeValue(reader, &header->minor) ? kRn5Ok : kRn5Syntax;
}

RN5Status ReadSymbolLine(TextReader* reader) {
  uint32_t wanted = kSymbolBytes, value = 0;
  if (!reader->take(TextWord::kBytes)) {
    if (!reader->take(TextWord::kClass)) return kRn5Syntax;
    wanted = kSymbolClass;
  }
  if (!TakeValue(reader, &value)) return kRn5Syntax;
  return value == wanted ? kRn5Ok : kRn5BadValue;
}

// Lines of two words and a number.
struct Setting {
  TextWord first, second;
  uint32_t Header::*value;
};
constexpr Setting kSettings[] = {
    {TextWord::kPrimary, TextWord::kId, &Header::primaryId},
    {TextWord::kSecondary, TextWord::kId, &Header::secondaryId},
    {TextWord::kSource, TextWord::kId, &Header::sourceId},
    {TextWord::kTotal, TextWord::kPages, &Header::pages},
    {TextWord::kLayout, TextWord::kWidth, &Header::width},
    {TextWord::kLayout, TextWord::kHeight, &Header::height},
};

RN5Status ReadHeaderLine(TextReader* reader, Header* header) {
  if (reader->take(TextWord::kFormat)) return ReadFormatLine(reader, header);
  if (reader->take(TextWord::kSymbol)) return ReadSymbolLine(reader);
  const TextWord first = reader->word();
  if (first == TextWord::kNone || !reader->take(first)) return kRn5Syntax;
  for (const Setting& setting : kSettings) {
    if (setting.first != first || !reader->take(setting.second)) continue;
    return TakeValue(reader, &(header->*setting.value)) ? kRn5Ok : kRn5Syntax;
  }
  return kRn5Syntax;
}

RN5Status ReadHeader(TextReader* reader, Header* header) {
  if (!SkipToSection(reader)) return kRn5Syntax;
  if (!reader->take(TextToken::kOpen) || !reader->take(TextWord::kLayout) || !reader->take(TextWord::kHeader) ||
      !reader->take(TextToken::kClose)) {
    return kRn5Syntax;
  }
  while (reader->token() != TextToken::kOpen) {
    const RN5Status status = ReadHeaderLine(reader, header);
    if (status != kRn5Ok) return status;
  }
  return kRn5Ok;
}

// "total keys" or "total chars", and how many.
bool TakeTotal(TextReader* reader, TextWord what, uint32_t* count) {
  return reader->take(TextWord::kTotal) && reader->take(what) && TakeValue(reader, count);
}

// Goes to the page's section and reads how many keys it has.
RN5Status FindPage(TextReader* reader, uint32_t page, uint32_t* keyCount) {
  uint32_t number = 0;
  do {
    if (!SkipToSection(reader)) return kRn5NoSuchSection;
    reader->next();
    if (!reader->take(TextWord::kPage) || !reader->takeNumber(&number)) return kRn5Syntax;
  } while (number < page);
  if (number > page) return kRn5NoSuchSection;

  uint32_t unused = 0;
  if (!reader->take(TextToken::kStop) || !reader->takeNumber(&unused) || !reader->take(TextToken::kClose)) {
    return kRn5Syntax;
  }
  return TakeTotal(reader, TextWord::kKeys, keyCount) ? kRn5Ok : kRn5Syntax;
}

bool TakeKeyIndex(TextReader* reader, uint32_t index) {
  return reader->take(TextWord::kKey) && reader->takeIndex(index);
}

// Four lines, one for each edge, in any order.
RN5Status ReadEdges(TextReader* reader, uint32_t index, uint32_t (&edges)[4]) {
  constexpr TextWord kEdges[] = {TextWord::kLeft, TextWord::kTop, TextWord::kRight, TextWord::kBottom};
  bool given[4] = {};
  for (int line = 0; line < 4; ++line) {
    if (!TakeKeyIndex(reader, index)) return kRn5Syntax;
    int edge = 0;
    while (edge < 4 && !reader->take(kEdges[edge])) ++edge;
    if (edge == 4 || given[edge] || !TakeValue(reader, &edges[edge])) return kRn5Syntax;
    given[edge] = true;
  }
  return edges[0] <= kMaxLeft ? kRn5Ok : kRn5Syntax;
}

RN5Status ReadType(TextReader* reader, uint32_t index, uint32_t* type) {
  if (!TakeKeyIndex(reader, index) || !reader->take(TextWord::kType) || !reader->take(TextToken::kEquals)) {
    return kRn5Syntax;
  }
  // In the order of the types. Any other word makes a function key.
  constexpr TextWord kTypes[] = {TextWord::kRegional, TextWord::kNonRegional, TextWord::kSmartPunct, TextWord::kString};
  *type = kTypeRegional;
  while (*type < kTypeFunction && !reader->take(kTypes[*type])) ++*type;
  const bool known = *type < kTypeFunction;
  return known || reader->take(TextToken::kWord) || reader->take(TextToken::kKeyName) ? kRn5Ok : kRn5Syntax;
}

RN5Status ReadChars(TextReader* reader, uint32_t index, uint32_t type, uint32_t* count, uint16_t* chars) {
  if (!TakeKeyIndex(reader, index) || !TakeTotal(reader, TextWord::kChars, count)) {
    return kRn5Syntax;
  }
  if (*count == 0) return kRn5KeyWithoutCharacters;
  if (*count > (type == kTypeFunction ? 1 : kMaxTextChars)) return kRn5TooManyCharacters;
  for (uint32_t i = 0; i < *count; ++i) {
    if (!TakeKeyIndex(reader, index) || !reader->take(TextWord::kChar) || !reader->takeIndex(i) ||
        !reader->take(TextToken::kEquals)) {
      return kRn5Syntax;
    }
    const uint32_t symbol = reader->number();
    const bool keyName = type == kTypeFunction && reader->take(TextToken::kKeyName);
    if (!keyName && !reader->take(TextToken::kNumber)) return kRn5Syntax;
    if (symbol > 0xFFFF) return kRn5BadValue;
    chars[i] = static_cast<uint16_t>(symbol);
  }
  return kRn5Ok;
}

RN5Status ReadKey(RN5KDBInfo* kdb, TextReader* reader, uint32_t index, uint32_t* failedLine) {
  const uint32_t firstLine = reader->line();
  uint32_t edges[4] = {}, type = 0, count = 0;
  uint16_t chars[kMaxTextChars];
  RN5Status status = ReadEdges(reader, index, edges);
  if (status == kRn5Ok) status = ReadType(reader, index, &type);
  if (status == kRn5Ok) status = ReadChars(reader, index, type, &count, chars);
  *failedLine = reader->line();
  if (status != kRn5Ok) return status;
  *failedLine = firstLine;
  return RN5KDB_Load_AddKey(kdb, kNoKey, type, Clamp<uint16_t>(edges[0]), Clamp<uint16_t>(edges[1]),
                            Clamp<uint16_t>(edges[2]), Clamp<uint16_t>(edges[3]), count, chars);
}

RN5Status LoadText(RN5KDBInfo* kdb, TextReader* reader, uint32_t page, uint32_t* failedLine) {
  Header header = {};
  RN5Status status = ReadHeader(reader, &header);
  if (status == kRn5Ok) {
    status = RN5KDB_Load_SetProperties(kdb, static_cast<uint8_t>(header.major), static_cast<uint8_t>(header.minor),
                                       static_cast<uint8_t>(header.primaryId), static_cast<uint8_t>(header.secondaryId),
                                       Clamp<uint16_t>(header.width), Clamp<uint16_t>(header.height),
                                       Clamp<uint16_t>(header.pages));
  }
  if (status == kRn5Ok && header.pages <= page) status = kRn5PageOutOfRange;
  uint32_t keyCount = 0;
  if (status == kRn5Ok) status = FindPage(reader, page, &keyCount);
  *failedLine = reader->line();
  for (uint32_t i = 0; i < keyCount && status == kRn5Ok; ++i) status = ReadKey(kdb, reader, i, failedLine);
  if (status != kRn5Ok) return status;

  *failedLine = reader->line();
  const bool ended = reader->token() == TextToken::kEnd || reader->token() == TextToken::kOpen;
  return ended ? kRn5Ok : kRn5MixedLines;
}

}  // namespace

RN5Status RN5KDB_Load_TextKDB(RN5KDBInfo* kdb, uint32_t page, const uint8_t* text, size_t length,
                              uint32_t* failedLine) {
  const RN5Status check = _RN5KDB_LoadCheck(kdb);
  if (check != kRn5Ok) return check;
  if (!text || length == 0) return kRn5OutOfRange;
  if (IsUtf16Text(text, length)) return kRn5Utf16Text;
  if (failedLine) *failedLine = 0;
  TextReader reader(text, length);
  uint32_t line = 0;
  const RN5Status status = LoadText(kdb, &reader, page, &line);
  if (failedLine && status != kRn5Ok) *failedLine = line;
  return status;
}
