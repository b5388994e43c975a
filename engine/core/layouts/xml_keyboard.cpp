/*
 * Turns the text of an XML keyboard into the keys of a keyboard that is being loaded. The text is
 * read in one pass: first the keyboard element, then its lines with their keys, which gather in
 * the workspace. Only when the whole text has been read and checked are the keys laid out in
 * pixels and passed on through the RN5KDB_Load_... calls. The steps share one XmlParse, which
 * holds the reader's place in the text, the page asked for and the workspace. The first status
 * other than kRn5Ok ends the load.
 */
#include "engine/core/layouts/xml_keyboard.h"

#include <algorithm>
#include <cstring>

#include "engine/core/buffer/input_symbols.h"
#include "engine/core/layouts/xml_key.h"
#include "engine/core/layouts/xml_layout.h"
#include "engine/core/layouts/xml_values.h"

namespace {

// Reads the opening element and settles the layout size that percentages refer to. Default width
// and height, like touch model and area factor, are accepted only as pairs.
RN5Status ReadKeyboardElement(XmlParse* parse, XmlAttributes* keyboard, uint16_t width, uint16_t height) {
  if (_RN5KDB_XmlNextToken(&parse->reader) != XmlToken::kKeyboard) return kRn5Syntax;
  XmlToken close;
  const RN5Status status = ReadXmlAttributes(parse, kOnKeyboard, keyboard, &close);
  if (status != kRn5Ok) return status;
  if (close != XmlToken::kClose) return kRn5Syntax;
  if (!keyboard->has(kAttrPrimaryId) || !keyboard->has(kAttrSecondaryId)) return kRn5AttributeMissing;
  if (keyboard->has(kAttrDefaultWidth) != keyboard->has(kAttrDefaultHeight)) return kRn5AttributeMissing;
  if (keyboard->has(kAttrTouchModel) != keyboard->has(kAttrTouchAreaFactor)) return kRn5AttributeMissing;

  RN5XmlWorkspace* work = parse->work;
  // Only two zeros select the text's own size. If just one of them is 0, both are used as the
  // caller gave them.
  const bool ownSize = width == 0 && height == 0;
  work->layoutWidth = ownSize ? static_cast<uint16_t>(keyboard->integer(kAttrDefaultWidth)) : width;
  work->layoutHeight = ownSize ? static_cast<uint16_t>(keyboard->integer(kAttrDefaultHeight)) : height;
  work->horizontalBorder = keyboard->dimension(kAttrHorizontalBorder);
  work->verticalBorder = keyboard->dimension(kAttrVerticalBorder);
  work->customFlag = static_cast<uint8_t>(keyboard->integer(kAttrCustomFlag));
  return kRn5Ok;
}

// Makes the record of a line that belongs to the page asked for; keys are added to the last one made.
RN5Status AddLine(XmlParse* parse, const XmlAttributes& attributes, RN5XmlLineKind kind) {
  RN5XmlWorkspace* work = parse->work;
  // A line of another page leaves no record, but its keys are still read, because the single pass
  // has to get beyond them. A line without a condition passes this test through the value that
  // LoadXml presets.
  if (attributes.integer(kAttrConditionValue) != parse->page) return kRn5Ok;
  if (work->lineCount == kMaxXmlLines) return kRn5TooManyLines;
  RN5XmlLine* line = &work->lines[work->lineCount++];
  *line = {};
  line->kind = kind;
  // The keys of a line lie side by side in the key array, so a start and a count are enough to
  // find them. The line therefore has to be added before its first key is read.
  line->firstKey = work->keyCount;
  line->keyHeight = attributes.dimension(kAttrKeyHeight);
  line->voidSize = attributes.dimension(kAttrVoidSize);
  line->verticalGap = attributes.dimension(kAttrVerticalGap);
  return kRn5Ok;
}

// Reads a line's attributes, then insists on the fitting mark: ">" for areas and rows, whose keys
// follow, and "/>" for a void line, which has none.
RN5Status ReadLineStart(XmlParse* parse, XmlAttributes* attributes, RN5XmlLineKind kind, RN5XmlElement element,
                        XmlToken expectedClose) {
  XmlToken close;
  const RN5Status status = ReadXmlAttributes(parse, element, attributes, &close);
  if (status != kRn5Ok) return status;
  return close == expectedClose ? AddLine(parse, *attributes, kind) : kRn5Syntax;
}

RN5Status ReadKeys(XmlParse* parse, const XmlAttributes& line, RN5XmlLineKind kind, XmlToken end) {
  for (;;) {
    const XmlToken token = _RN5KDB_XmlNextToken(&parse->reader);
    if (token == end) break;
    // Stays a syntax error unless a key, or a void inside a row, replaces it. A void in an area, a
    // stray mark or the end of the text thus ends the loop with kRn5Syntax.
    RN5Status status = kRn5Syntax;
    if (token == XmlToken::kKey) status = _RN5KDB_XmlReadKey(parse, line, kind);
    if (token == XmlToken::kVoid && kind == kLineRow) status = ReadXmlVoidKey(parse, line);
    if (status != kRn5Ok) return status;
  }
  // The end token covers only "</row" or "</area"; the ">" behind it is a token of its own.
  return _RN5KDB_XmlNextToken(&parse->reader) == XmlToken::kClose ? kRn5Ok : kRn5Syntax;
}

RN5Status ReadLine(XmlParse* parse, const XmlAttributes& keyboard, XmlToken token) {
  // Each line gets its own copy of the keyboard's values, so what one row sets doesn't carry over
  // to the next.
  XmlAttributes line = keyboard.forChild();
  RN5Status status = kRn5Syntax;
  switch (token) {
    case XmlToken::kArea:
      status = ReadLineStart(parse, &line, kLineArea, kOnArea, XmlToken::kClose);
      return status == kRn5Ok ? ReadKeys(parse, line, kLineArea, XmlToken::kAreaEnd) : status;
    case XmlToken::kRow:
      status = ReadLineStart(parse, &line, kLineRow, kOnRow, XmlToken::kClose);
      return status == kRn5Ok ? ReadKeys(parse, line, kLineRow, XmlToken::kRowEnd) : status;
    case XmlToken::kVoid:
      return ReadLineStart(parse, &line, kLineVoid, kOnVoidLine, XmlToken::kEmptyClose);
    default:
      return kRn5Syntax;
  }
}

RN5Status ReadLines(XmlParse* parse, const XmlAttributes& keyboard) {
  for (;;) {
    const XmlToken token = _RN5KDB_XmlNextToken(&parse->reader);
    if (token == XmlToken::kKeyboardEnd) break;
    const RN5Status status = ReadLine(parse, keyboard, token);
    if (status != kRn5Ok) return status;
  }
  if (_RN5KDB_XmlNextToken(&parse->reader) != XmlToken::kClose) return kRn5Syntax;
  return _RN5KDB_XmlNextToken(&parse->reader) == XmlToken::kEnd ? kRn5Ok : kRn5MixedLines;
}

// Runs after all lines are read, when the key counts are final. Void lines may stand among rows
// but not among areas: two areas and one void line make 2 areas in 3 lines, neither none nor all,
// which gives kRn5MixedLines.
RN5Status CheckLines(const RN5XmlWorkspace& work) {
  if (work.lineCount == 0) return kRn5NoLineOnPage;
  const RN5XmlLine* end = work.lines + work.lineCount;
  const auto areas = std::count_if(work.lines, end, [](const RN5XmlLine& line) { return line.kind == kLineArea; });
  const bool withoutKeys =
      std::any_of(work.lines, end, [](const RN5XmlLine& line) { return line.kind != kLineVoid && line.keyCount == 0; });
  if (withoutKeys) return kRn5LineWithoutKeys;
  return areas == 0 || areas == end - work.lines ? kRn5Ok : kRn5MixedLines;
}

// The last pixel of a stretch, cut at 16 bits. A size of 0 gives the pixel before it, which no key may end on.
uint16_t LastPixel(int32_t first, int32_t size) { return static_cast<uint16_t>(std::min(first + size - 1, 0xFFFF)); }

RN5Status HandOverKey(RN5KDBInfo* kdb, const RN5XmlKey& key) {
  // The lists are only a start and a count into this store, so it has to stay unchanged until the
  // last key has been handed over.
  const uint16_t* store = kdb->xml.store;
  const RN5XmlList& chars = key.lists[kListChars];
  const RN5XmlList& shifted = key.lists[kListShiftedChars];
  const RN5XmlList& multitap = key.lists[kListMultitap];
  const RN5XmlList& shiftedMultitap = key.lists[kListShiftedMultitap];
  RN5Status status =
      RN5KDB_Load_AddKey(kdb, kNoKey, key.kind - 1u, static_cast<uint16_t>(std::min(key.left, 0xFFFF)),
                         static_cast<uint16_t>(std::min(key.top, 0xFFFF)), LastPixel(key.left, key.width),
                         LastPixel(key.top, key.height), chars.count, store + chars.start);
  // The attach calls name no key, so they directly follow the RN5KDB_Load_AddKey call of the key
  // they belong to.
  if (status == kRn5Ok) status = RN5KDB_Load_AttachShiftedChars(kdb, shifted.count, store + shifted.start);
  if (status == kRn5Ok) {
    status = RN5KDB_Load_AttachMultitapInfo(kdb, multitap.count, store + multitap.start, shiftedMultitap.count,
                                            store + shiftedMultitap.start);
  }
  return status;
}

// Function keys come last: the identifiers count the keys that type before them.
RN5Status HandOverKeys(RN5KDBInfo* kdb, uint32_t* failedLine) {
  for (const bool functionKeys : {false, true}) {
    for (uint32_t i = 0; i < kdb->xml.keyCount; ++i) {
      const RN5XmlKey& key = kdb->xml.keys[i];
      if ((key.kind == kXmlFunction) != functionKeys) continue;
      // The reader is at the end of the text by now, so a key that is refused is reported with the
      // line kept in its own record.
      const RN5Status status = HandOverKey(kdb, key);
      if (status == kRn5Ok) continue;
      *failedLine = key.textLine;
      return status;
    }
  }
  return kRn5Ok;
}

RN5Status HandOver(RN5KDBInfo* kdb, const XmlAttributes& keyboard, uint32_t* failedLine) {
  const RN5XmlWorkspace& work = kdb->xml;
  RN5Status status = RN5KDB_Load_SetProperties(
      kdb, static_cast<uint8_t>(keyboard.integer(kAttrMajorVersion)),
      static_cast<uint8_t>(keyboard.integer(kAttrMinorVersion)), static_cast<uint8_t>(keyboard.integer(kAttrPrimaryId)),
      static_cast<uint8_t>(keyboard.integer(kAttrSecondaryId)), work.layoutWidth, work.layoutHeight,
      static_cast<uint16_t>(work.pageCount));
  // ReadKeyboardElement lets the touch model through only together with the area factor, so one
  // test covers both.
  if (status == kRn5Ok && keyboard.has(kAttrTouchModel)) {
    status = RN5KDB_Load_SetKeylearn(kdb, keyboard.integer(kAttrTouchModel) == kFlagTrue,
                                     keyboard.dimension(kAttrTouchAreaFactor).value);
  }
  return status == kRn5Ok ? HandOverKeys(kdb, failedLine) : status;
}

RN5Status LoadXml(RN5KDBInfo* kdb, XmlParse* parse, uint16_t width, uint16_t height, RN5XmlWorkspace* workspaceOut,
                  uint32_t* failedLine) {
  RN5XmlWorkspace* work = parse->work;
  XmlAttributes keyboard = {};
  keyboard.values[kAttrConditionValue].integer = parse->page;  // a line without a condition is on every page
  RN5Status status = ReadKeyboardElement(parse, &keyboard, width, height);
  if (status == kRn5Ok) status = ReadLines(parse, keyboard);
  *failedLine = parse->reader.line();
  if (status == kRn5Ok) status = CheckLines(*work);
  if (status != kRn5Ok) return status;

  // Conditions of lines that AddLine left out count too, so this is the number of pages in the
  // whole text: a highest conditionValue of 2 gives 3 pages, 0 to 2. It is final only after
  // ReadLines.
  work->pageCount = parse->lastCondition + 1;
  if (work->hasAltChars) RemoveLettersOfOtherKeys(work);
  LayOutXmlKeyboard(work);
  // Copied before the hand-over, so the caller gets the laid-out keys even if one of them is
  // refused afterwards.
  if (workspaceOut) *workspaceOut = *work;
  return HandOver(kdb, keyboard, failedLine);
}

}  // namespace

RN5Status RN5KDB_Load_XmlKDB(RN5KDBInfo* kdb, uint16_t layoutWidth, uint16_t layoutHeight, uint32_t page,
                             const uint8_t* text, size_t length, RN5XmlWorkspace* workspaceOut,
                             uint32_t* unknownAttributes, uint32_t* failedLine) {
  const RN5Status check = _RN5KDB_LoadCheck(kdb);
  if (check != kRn5Ok) return check;
  if (!text || length == 0) return kRn5OutOfRange;
  if (IsUtf16Text(text, length)) return kRn5Utf16Text;

  // AddLine appends behind the counts it finds, so those of an earlier load have to go first.
  std::memset(&kdb->xml, 0, sizeof kdb->xml);
  XmlParse parse = {};
  parse.work = &kdb->xml;
  parse.page = page;
  parse.locale = kdb->buffer->locale;
  StartXmlReader(&parse.reader, text, length);
  uint32_t line = 0;
  const RN5Status status = LoadXml(kdb, &parse, layoutWidth, layoutHeight, workspaceOut, &line);
  if (unknownAttributes) *unknownAttributes = parse.unknownAttributes;
  // After a success the workspace is emptied again. After a failure it keeps what was gathered so
  // far, and the caller learns the line instead.
  if (status == kRn5Ok) {
    std::memset(&kdb->xml, 0, sizeof kdb->xml);
  } else if (failedLine) {
    *failedLine = line;
  }
  return status;
}
