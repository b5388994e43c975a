#include "engine/core/layouts/xml_key.h"

#include <cstring>
#include <initializer_list>

#include "engine/core/symbols/class.h"

namespace {

bool HasAny(const XmlAttributes& key, std::initializer_list<RN5XmlAttribute> attributes) {
  for (const RN5XmlAttribute attribute : attributes) {
    if (key.has(attribute)) return true;
  }
  return false;
}

struct Pair {
  RN5XmlAttribute first, second;
};

// The first one can't stand without the second.
constexpr Pair kPartners[] = {
    {kAttrShiftedLabel, kAttrLabel},
    {kAttrShiftedCodes, kAttrCodes},
    {kAttrShiftedMultitapChars, kAttrMultitapChars},
    {kAttrShiftedMultitapCodes, kAttrMultitapCodes},
};

// One list in two forms.
constexpr Pair kEitherOr[] = {
    {kAttrPopupChars, kAttrPopupCodes},
    {kAttrShiftedPopupChars, kAttrShiftedPopupCodes},
    {kAttrMultitapChars, kAttrMultitapCodes},
    {kAttrShiftedMultitapChars, kAttrShiftedMultitapCodes},
};

RN5Status CheckFunctionKey(const XmlAttributes& key) {
  if (HasAny(key, {kAttrShiftedCodes, kAttrShiftedLabel, kAttrPopupChars, kAttrShiftedPopupChars, kAttrPopupCodes,
                   kAttrShiftedPopupCodes, kAttrMultitapChars, kAttrShiftedMultitapChars, kAttrMultitapCodes,
                   kAttrShiftedMultitapCodes})) {
    return kRn5AttributeNotAllowed;
  }
  return HasAny(key, {kAttrKeyName, kAttrCodes}) ? kRn5Ok : kRn5AttributeMissing;
}

// In a row the row places the keys; in an area each key says where it lies.
RN5Status CheckPlace(const XmlAttributes& key, RN5XmlLineKind lineKind) {
  if (lineKind == kLineRow) {
    return HasAny(key, {kAttrKeyTop, kAttrKeyLeft, kAttrKeyHeight}) ? kRn5AttributeNotAllowed : kRn5Ok;
  }
  for (const RN5XmlAttribute attribute : {kAttrKeyTop, kAttrKeyLeft, kAttrKeyWidth, kAttrKeyHeight}) {
    if (!key.dimension(attribute).given()) return kRn5AttributeMissing;
  }
  return kRn5Ok;
}

RN5Status CheckKey(const XmlAttributes& key, RN5XmlLineKind lineKind) {
  if (!key.has(kAttrKeyType)) return kRn5AttributeMissing;
  for (const Pair& pair : kPartners) {
    if (key.has(pair.first) && !key.has(pair.second)) return kRn5AttributeMissing;
  }
  for (const Pair& pair : kEitherOr) {
    if (key.has(pair.first) && key.has(pair.second)) return kRn5AttributeNotAllowed;
  }
  if (key.integer(kAttrKeyType) == kXmlFunction) {
    const RN5Status status = CheckFunctionKey(key);
    if (status != kRn5Ok) return status;
  } else if (key.has(kAttrKeyName)) {
    return kRn5AttributeNotAllowed;
  }
  return CheckPlace(key, lineKind);
}

void _RN5KDB_XmlStartCharList(RN5XmlWorkspace* work, RN5XmlList* list) {
  *list = {static_cast<uint16_t>(work->storeFill), 0};
  work->filter.clear();
}

RN5Status _RN5KDB_XmlAppendChars(RN5XmlWorkspace* work, RN5XmlList* list, const uint16_t* units, uint32_t count) {
  if (uint32_t{list->start} + list->count != work->storeFill) return kRn5Failed;  // another list was opened
  if (count > kMaxXmlStore - work->storeFill) return kRn5CharacterPoolFull;
  if (count > kMaxCharsOnKey - list->count) return kRn5TooManyCharacters;
  std::memcpy(work->store + work->storeFill, units, count * sizeof *units);
  work->storeFill += count;
  list->count = static_cast<uint16_t>(list->count + count);
  return kRn5Ok;
}

// Builds one list of a key from several sources, each character once. The first failure stays.
class CharCollector {
 public:
  CharCollector(XmlParse* parse, RN5XmlList* list) : parse_(parse), list_(list) {
    _RN5KDB_XmlStartCharList(parse->work, list);
  }

  void add(uint16_t unit) {
    if (status_ != kRn5Ok) return;
    const RN5CharFilter::Result result = parse_->work->filter.add(unit);
    if (result == RN5CharFilter::kPresent) return;
    status_ =
        result == RN5CharFilter::kFull ? kRn5TooManyCharacters : _RN5KDB_XmlAppendChars(parse_->work, list_, &unit, 1);
  }
  void add(const XmlChars& chars) {
    for (uint32_t i = 0; i < chars.count; ++i) add(chars.units[i]);
  }
  void addLower(const XmlChars& chars) {
    for (uint32_t i = 0; i < chars.count; ++i) add(_RN5_SymToLowerByLang(chars.units[i], parse_->locale));
  }
  // Adds the accented relatives of what is there.
  void addFamilies(const char16_t* (*familyOf)(uint16_t)) {
    const uint32_t count = list_->count;
    for (uint32_t i = 0; i < count; ++i) {
      const char16_t* family = familyOf(parse_->work->store[list_->start + i]);
      for (; family && *family; ++family) add(static_cast<uint16_t>(*family));
    }
    if (list_->count != count) parse_->work->hasAltChars = 1;
  }

  RN5Status status() const { return status_; }

 private:
  XmlParse* parse_;
  RN5XmlList* list_;
  RN5Status status_ = kRn5Ok;
};

RN5Status CopyTexts(XmlParse* parse, RN5XmlKey* key) {
  const XmlKeyText& text = parse->text;
  const struct {
    RN5XmlListName list;
    const XmlChars& chars;
  } copies[] = {
      {kListIcon, text.icon},
      {kListLabel, text.label},
      {kListShiftedLabel, text.shiftedLabel},
      {kListPopup, text.popup},
      {kListShiftedPopup, text.shiftedPopup},
      {kListMultitap, text.multitap},
      {kListShiftedMultitap, text.shiftedMultitap},
  };
  for (const auto& copy : copies) {
    RN5XmlList* list = &key->lists[copy.list];
    *list = {static_cast<uint16_t>(parse->work->storeFill), 0};
    const RN5Status status = _RN5KDB_XmlAppendChars(parse->work, list, copy.chars.units, copy.chars.count);
    if (status != kRn5Ok) return status;
  }
  return kRn5Ok;
}

// What the key enters: its label in lower case first, then everything else that it can give.
RN5Status CollectChars(XmlParse* parse, RN5XmlKey* key, bool addFamilies) {
  const XmlKeyText& text = parse->text;
  CharCollector chars(parse, &key->lists[kListChars]);
  if (key->kind == kXmlString) {
    chars.add(text.label);
  } else if (key->kind != kXmlFunction) {
    chars.addLower(text.label);
  }
  if (key->kind != kXmlFunction) chars.addLower(text.shiftedLabel);
  chars.add(text.multitap);
  chars.addLower(text.shiftedMultitap);
  chars.add(text.codes);
  chars.addLower(text.shiftedCodes);
  chars.add(text.popup);
  chars.addLower(text.shiftedPopup);
  if (addFamilies) chars.addFamilies(_RN5_BaseLetterTextA);
  return chars.status();
}

RN5Status CollectShiftedChars(XmlParse* parse, RN5XmlKey* key, bool addFamilies) {
  const XmlKeyText& text = parse->text;
  CharCollector chars(parse, &key->lists[kListShiftedChars]);
  if (key->kind != kXmlFunction) chars.add(text.shiftedLabel);
  chars.add(text.shiftedMultitap);
  chars.add(text.shiftedCodes);
  chars.add(text.shiftedPopup);
  if (addFamilies) chars.addFamilies(_RN5_BaseLetterTextB);
  return chars.status();
}

bool OnPage(const XmlParse& parse, const XmlAttributes& line) {
  return line.integer(kAttrConditionValue) == parse.page;
}

// A place behind the last line's keys, or null when the page is full.
RN5XmlKey* NewKey(XmlParse* parse, const XmlAttributes& attributes, uint32_t textLine, RN5XmlKeyKind kind) {
  RN5XmlWorkspace* work = parse->work;
  if (work->keyCount == kMaxKeys) return nullptr;
  RN5XmlKey* key = &work->keys[work->keyCount++];
  ++work->lines[work->lineCount - 1].keyCount;
  *key = {};
  key->kind = kind;
  key->textLine = textLine;
  key->keyTop = attributes.dimension(kAttrKeyTop);
  key->keyLeft = attributes.dimension(kAttrKeyLeft);
  key->keyWidth = attributes.dimension(kAttrKeyWidth);
  key->keyHeight = attributes.dimension(kAttrKeyHeight);
  key->voidSize = attributes.dimension(kAttrVoidSize);
  key->horizontalGap = attributes.dimension(kAttrHorizontalGap);
  return key;
}

bool TakesAccents(const RN5XmlKey& key) { return key.kind == kXmlRegional || key.kind == kXmlNonRegional; }

}  // namespace

RN5Status _RN5KDB_XmlReadKey(XmlParse* parse, const XmlAttributes& line, RN5XmlLineKind lineKind) {
  const uint32_t textLine = parse->reader.line();
  XmlAttributes attributes = line.forChild();
  XmlToken close;
  parse->text = {};
  RN5Status status = ReadXmlAttributes(parse, kOnKey, &attributes, &close);
  if (status == kRn5Ok) status = CheckKey(attributes, lineKind);
  if (status != kRn5Ok) return status;
  if (close != XmlToken::kEmptyClose) return kRn5Syntax;
  if (!OnPage(*parse, line)) return kRn5Ok;

  const RN5XmlKeyKind kind = static_cast<RN5XmlKeyKind>(attributes.integer(kAttrKeyType));
  RN5XmlKey* key = NewKey(parse, attributes, textLine, kind);
  if (!key) return kRn5TooManyKeys;
  if (attributes.has(kAttrKeyName)) {
    parse->text.codes = {1, {static_cast<uint16_t>(attributes.integer(kAttrKeyName))}};
  }
  const bool addFamilies = TakesAccents(*key) && attributes.integer(kAttrAddAltChars) != kFlagFalse;
  status = CopyTexts(parse, key);
  if (status == kRn5Ok) status = CollectChars(parse, key, addFamilies);
  if (status == kRn5Ok) status = CollectShiftedChars(parse, key, addFamilies);
  if (status != kRn5Ok) return status;
  return key->lists[kListChars].count != 0 ? kRn5Ok : kRn5KeyWithoutCharacters;
}

RN5Status ReadXmlVoidKey(XmlParse* parse, const XmlAttributes& line) {
  const uint32_t textLine = parse->reader.line();
  XmlAttributes attributes = line.forChild();
  XmlToken close;
  const RN5Status status = ReadXmlAttributes(parse, kOnVoidKey, &attributes, &close);
  if (status != kRn5Ok) return status;
  if (close != XmlToken::kEmptyClose) return kRn5Syntax;
  if (!OnPage(*parse, line)) return kRn5Ok;
  return NewKey(parse, attributes, textLine, kXmlVoid) ? kRn5Ok : kRn5TooManyKeys;
}

void RemoveLettersOfOtherKeys(RN5XmlWorkspace* work) {
  work->filter.clear();
  for (uint32_t i = 0; i < work->keyCount; ++i) {
    const RN5XmlKey& key = work->keys[i];
    if (TakesAccents(key)) work->filter.add(work->store[key.lists[kListChars].start]);
  }
  for (uint32_t i = 0; i < work->keyCount; ++i) {
    if (!TakesAccents(work->keys[i])) continue;
    RN5XmlList* list = &work->keys[i].lists[kListChars];
    uint16_t* chars = work->store + list->start;
    for (uint32_t at = 1; at < list->count;) {
      if (work->filter.has(chars[at])) {
        chars[at] = chars[--list->count];
      } else {
        ++at;
      }
    }
  }
}
