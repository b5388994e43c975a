// Fills a keyboard page key by key.
//
// The characters of a key follow one another in the page's pool, and only the last key may still grow: what is
// attached to it joins its own characters, and the lists behind them move up.
#include <cstring>
#include <initializer_list>

#include "engine/core/buffer/input_symbols.h"
#include "engine/core/keyboards/geometry.h"
#include "engine/core/keyboards/keyboard.h"
#include "engine/core/symbols/class.h"

namespace {

// Builds the current page in place from the calls a read callback makes, with loadState guarding
// their order: a reset, the properties once, then keys, each followed by its attached lists. A new
// key is checked against the page's size, its pool and the keys already there before it enters the
// page. Attached characters are merged in lower case into the key's own and are also kept as given
// in separate lists. The keyChars filter carries a key's characters from RN5KDB_Load_AddKey to the
// attach calls, which work on the key added last.
constexpr uint32_t kMaxMergedChars = 100;
// What stands on a key after its first five characters can't change its kind.
constexpr uint32_t kCharsThatTellTheKind = 5;

// No key but a function key gives one of these; the space is both.
bool IsControlSymbol(uint16_t symbol) { return symbol == 0 || (symbol > 0x20 && RN5IsFunctionKeySymbol(symbol)); }

// An empty list passes without chars being read, so a null pointer is fine when count is 0;
// RN5KDB_Load_AttachMultitapInfo relies on that.
bool HasControlSymbol(uint32_t count, const uint16_t* chars) {
  for (uint32_t i = 0; i < count; ++i) {
    if (IsControlSymbol(chars[i])) return true;
  }
  return false;
}

struct CharSurvey {
  RN5SymbolClass usual;  // the most frequent class. Of equals the lower one, but "l0" is a key of letters.
  RN5SymbolClass first;
  bool hasBopomofo;
};

// Reads chars[0] at once, so count must be at least 1; CheckNewKey has refused empty keys before.
CharSurvey Survey(uint32_t count, const uint16_t* chars) {
  uint32_t counts[5] = {};
  const RN5SymbolClass first = _RN5_GetSymbolClass(chars[0]);
  CharSurvey survey = {first == kSymbolLetter ? first : kSymbolSpace, first, false};
  for (uint32_t i = 0; i < count && i < kCharsThatTellTheKind; ++i) {
    ++counts[_RN5_GetSymbolClass(chars[i])];
    if (chars[i] >= 0x3105 && chars[i] <= 0x312D) survey.hasBopomofo = true;
  }
  for (uint8_t symbolClass = 1; symbolClass < 5; ++symbolClass) {
    // Only a strictly greater count replaces the class: "l0" has one letter and one digit and
    // stays with letters, while "l12" has two digits against one letter and becomes digits.
    if (counts[symbolClass] > counts[survey.usual]) survey.usual = static_cast<RN5SymbolClass>(symbolClass);
  }
  return survey;
}

// The kind of a key of this type with these characters; 0 when they don't go together.
uint32_t KindOf(uint32_t type, const CharSurvey& chars) {
  const bool punctuation = chars.usual == kSymbolPunctuation;
  const bool digits = chars.usual == kSymbolDigit;
  switch (type) {
    case kTypeRegional:
      // The first character can save a key: "l12" counts as digits but begins with a letter and
      // becomes a letter key, whereas "12l" is refused.
      if ((punctuation || (digits && !chars.hasBopomofo)) && chars.first != kSymbolLetter) return 0;
      return kKeyLetter;
    case kTypeNonRegional:
      return punctuation ? kKeyPunctuation : digits ? kKeyDigit : kKeyLetter;
    case kTypeSmartPunctuation:
      if (!punctuation && !digits && !chars.hasBopomofo) return 0;
      return kKeySmartPunctuation;
    case kTypeString:
      return kKeyString;
    default:
      return kKeyFunction;
  }
}

RN5Status CheckNewKey(const RN5KDBInfo* kdb, uint32_t type, const RN5KDBRect& rect, uint32_t count,
                      const uint16_t* chars) {
  const RN5KDBPage& page = *kdb->currentPage;
  if (kdb->loadState != kLoadProperties && kdb->loadState != kLoadKeys) return kRn5LoadOrder;
  if (rect.bottom < rect.top || rect.right < rect.left) return kRn5KeyInverted;
  const bool function = type == kTypeFunction;
  // Has to come before the next test, which reads chars[0].
  if (count == 0 || type > kTypeFunction || !chars || (function && count > 1)) return kRn5OutOfRange;
  if (function && !RN5IsFunctionKeySymbol(chars[0])) return kRn5SymbolNotAllowed;
  // Edges are inclusive: on a layout 100 wide, a right edge of 99 fits and 100 doesn't.
  if (rect.right >= page.layoutWidth || rect.bottom >= page.layoutHeight) return kRn5KeyOutsideKeyboard;
  if (!function && HasControlSymbol(count, chars)) return kRn5SymbolNotAllowed;
  if (page.keyCount >= kMaxKeys) return kRn5TooManyKeys;
  if (count > kMaxCharsOnKey) return kRn5TooManyCharacters;
  // Written as a subtraction so that a huge count can't wrap round; this needs poolFill to stay
  // within kMaxPoolUnits.
  if (count > kMaxPoolUnits - page.poolFill) return kRn5CharacterPoolFull;
  return kRn5Ok;
}

RN5Status CheckAgainstOthers(const RN5KDBPage& page, uint16_t id, const RN5KDBRect& rect) {
  for (uint32_t i = 0; i < page.keyCount; ++i) {
    if (page.keys[i].id == id) return kRn5KeyIdentifierTwice;
  }
  for (uint32_t i = 0; i < page.keyCount; ++i) {
    if (OverlapArea(page.keys[i].rect, rect) != 0) return kRn5KeysOverlap;
  }
  return kRn5Ok;
}

// Copies characters to the end of the pool; the caller has checked that they fit.
RN5KDBChars AddToPool(RN5KDBPage* page, uint32_t count, const uint16_t* chars) {
  uint16_t* units = page->pool + page->poolFill;
  // An empty list may come with a null pointer, which memcpy must not be given. The list returned
  // still has non-null units, at the end of the pool.
  if (count != 0) std::memcpy(units, chars, count * sizeof *chars);
  page->poolFill += count;
  return {count, units};
}

bool FitsPool(const RN5KDBPage& page, uint64_t count) { return count <= kMaxPoolUnits - page.poolFill; }

RN5KDBKey* LastKey(RN5KDBPage* page) { return &page->keys[page->keyCount - 1]; }

// Makes room for one more character behind the last key's own ones.
void InsertOwnChar(RN5KDBPage* page, RN5KDBKey* key, uint16_t character) {
  // With own characters at 10 and 11, shifted ones at 12 and 13 and poolFill 14, the place is 12,
  // two units move to 13 and 14, and the shifted list then starts at 13.
  uint16_t* place = key->chars.units + key->chars.count;
  const size_t behind = static_cast<size_t>(page->pool + page->poolFill - place);
  std::memmove(place + 1, place, behind * sizeof *place);
  *place = character;
  ++key->chars.count;
  ++page->poolFill;
  // Lists attached earlier lie behind the insertion point, so their starts move along; one not
  // attached yet is null and stays so. No other key's list is behind the last key.
  for (RN5KDBChars* list : {&key->shiftedChars, &key->multitapChars, &key->shiftedMultitapChars}) {
    if (list->units) ++list->units;
  }
}

// What a key can give by any means is among its own characters, so that a search finds it there.
RN5Status _RN5KDB_MergeAttachedChars(RN5KDBInfo* kdb, uint32_t count, const uint16_t* chars) {
  RN5KDBPage* page = kdb->currentPage;
  RN5KDBKey* key = LastKey(page);
  uint32_t merged = 0;
  for (uint32_t i = 0; i < count; ++i) {
    // On a key with "a", an attached "A" brings nothing new, while "B" adds "b".
    const uint16_t lower = _RN5_SymToLowerByLang(chars[i], kdb->buffer->locale);
    const RN5CharFilter::Result result = kdb->keyChars.add(lower);
    if (result == RN5CharFilter::kPresent) continue;
    // The count is per call, so the 101st new character fails. Those inserted before a failure
    // stay on the key; LoadKeyboardPage empties the slot when the callback returns the failure.
    if (result == RN5CharFilter::kFull || ++merged > kMaxMergedChars || !FitsPool(*page, 1)) {
      return kRn5CharacterPoolFull;
    }
    InsertOwnChar(page, key, lower);
  }
  return kRn5Ok;
}

}  // namespace

RN5Status RN5KDB_Load_Reset(RN5KDBInfo* kdb) {
  const RN5Status status = _RN5KDB_LoadCheck(kdb);
  if (status != kRn5Ok) return status;
  RN5KDBPage* page = kdb->currentPage;
  page->pageCount = page->layoutWidth = page->layoutHeight = 0;
  page->keyCount = page->poolFill = 0;
  // Symbols entered on the page that was here may still point to its keys.
  std::memset(page->keys, 0, sizeof page->keys);
  page->version = {};
  page->version.symbolClass = 15;
  // Lets RN5KDB_Load_SetKeylearn be called once; without that call the factor below stays in
  // force.
  page->touchModel = kTouchModelNotGiven;
  page->touchAreaFactor = 0.8f;
  kdb->loadState = kLoadNothing;
  return kRn5Ok;
}

RN5Status RN5KDB_Load_SetProperties(RN5KDBInfo* kdb, uint8_t layoutMajor, uint8_t layoutMinor, uint8_t primaryId,
                                    uint8_t secondaryId, uint16_t width, uint16_t height, uint16_t pageCount) {
  const RN5Status status = _RN5KDB_LoadCheck(kdb);
  if (status != kRn5Ok) return status;
  // Properties come once per reset and before the first key, because CheckNewKey measures keys
  // against the layout's size.
  if (kdb->loadState != kLoadNothing) return kRn5LoadOrder;
  if (width == 0 || height == 0) return kRn5KeyboardWithoutSize;
  if (pageCount == 0) return kRn5KeyboardWithoutPages;
  RN5KDBPage* page = kdb->currentPage;
  page->version.layoutMajor = layoutMajor;
  page->version.layoutMinor = layoutMinor;
  page->version.primaryId = primaryId;
  page->version.secondaryId = secondaryId;
  page->layoutWidth = width;
  page->layoutHeight = height;
  page->pageCount = pageCount;
  kdb->loadState = kLoadProperties;
  return kRn5Ok;
}

RN5Status RN5KDB_Load_SetKeylearn(RN5KDBInfo* kdb, uint8_t touchModelOn, float touchAreaFactor) {
  const RN5Status status = _RN5KDB_LoadCheck(kdb);
  if (status != kRn5Ok) return status;
  if (kdb->loadState != kLoadProperties && kdb->loadState != kLoadKeys) return kRn5LoadOrder;
  // Put as a negated range test so that a NaN, for which both comparisons are false, is refused
  // too.
  if (!(touchAreaFactor >= 0 && touchAreaFactor <= 1)) return kRn5OutOfRange;
  RN5KDBPage* page = kdb->currentPage;
  if (page->touchModel != kTouchModelNotGiven) return kRn5AlreadyGiven;
  page->touchModel = touchModelOn ? kTouchModelOn : kTouchModelOff;
  page->touchAreaFactor = touchAreaFactor;
  return kRn5Ok;
}

RN5Status RN5KDB_Load_AddKey(RN5KDBInfo* kdb, uint16_t id, uint32_t type, uint16_t left, uint16_t top, uint16_t right,
                             uint16_t bottom, uint32_t count, const uint16_t* chars) {
  RN5Status status = _RN5KDB_LoadCheck(kdb);
  if (status != kRn5Ok) return status;
  RN5KDBPage* page = kdb->currentPage;
  const RN5KDBRect rect = {left, top, right, bottom};
  status = CheckNewKey(kdb, type, rect, count, chars);
  if (status != kRn5Ok) return status;
  // A key without an identifier takes its index, 3 for the fourth key. The check follows, as that
  // index may already be another key's identifier.
  if (id == kNoKey) id = static_cast<uint16_t>(page->keyCount);
  status = CheckAgainstOthers(*page, id, rect);
  if (status != kRn5Ok) return status;

  kdb->keyChars.clear();
  for (uint32_t i = 0; i < count; ++i) {
    if (kdb->keyChars.add(chars[i]) != RN5CharFilter::kAdded) return kRn5CharacterTwice;
  }
  const uint32_t kind = KindOf(type, Survey(count, chars));
  if (kind == 0) return kRn5KeyTypeMismatch;

  RN5KDBKey key = {};
  key.id = id;
  key.kind = kind;
  key.regional = type == kTypeRegional || type == kTypeFunction;
  // The sum is formed as int, so two 16-bit edges can't overflow, and halves round down: 10 and 19
  // give 14.
  key.centreX = (left + right) / 2;
  key.centreY = (top + bottom) / 2;
  key.rect = rect;
  key.chars = AddToPool(page, count, chars);
  page->keys[page->keyCount++] = key;
  kdb->loadState = kLoadKeys;
  return kRn5Ok;
}

RN5Status RN5KDB_Load_AttachShiftedChars(RN5KDBInfo* kdb, uint32_t count, const uint16_t* chars) {
  RN5Status status = _RN5KDB_LoadCheck(kdb);
  if (status != kRn5Ok) return status;
  if (kdb->loadState != kLoadKeys) return kRn5LoadOrder;
  // An empty list is no error and doesn't count as given, so a filled one may still follow.
  if (count == 0) return kRn5Ok;
  if (!chars) return kRn5OutOfRange;
  if (HasControlSymbol(count, chars)) return kRn5SymbolNotAllowed;
  RN5KDBPage* page = kdb->currentPage;
  RN5KDBKey* key = LastKey(page);
  if (key->kind == kKeyFunction) return kRn5NotOnFunctionKey;
  if (key->shiftedChars.count != 0) return kRn5AlreadyGiven;
  if (!FitsPool(*page, count)) return kRn5CharacterPoolFull;

  status = _RN5KDB_MergeAttachedChars(kdb, count, chars);
  if (status != kRn5Ok) return status;
  // Merging may have used up the room found before: with 5 units free, 3 new characters leave 2,
  // too few for the list of 3.
  if (!FitsPool(*page, count)) return kRn5CharacterPoolFull;
  key->shiftedChars = AddToPool(page, count, chars);
  return kRn5Ok;
}

RN5Status RN5KDB_Load_AttachMultitapInfo(RN5KDBInfo* kdb, uint32_t count, const uint16_t* chars, uint32_t shiftedCount,
                                         const uint16_t* shiftedChars) {
  RN5Status status = _RN5KDB_LoadCheck(kdb);
  if (status != kRn5Ok) return status;
  if (kdb->loadState != kLoadKeys) return kRn5LoadOrder;
  if (count == 0 && shiftedCount == 0) return kRn5Ok;
  if ((count != 0 && !chars) || (shiftedCount != 0 && !shiftedChars)) return kRn5OutOfRange;
  if (HasControlSymbol(count, chars) || HasControlSymbol(shiftedCount, shiftedChars)) return kRn5SymbolNotAllowed;
  RN5KDBPage* page = kdb->currentPage;
  RN5KDBKey* key = LastKey(page);
  if (key->kind == kKeyFunction) return kRn5NotOnFunctionKey;
  if (key->multitapChars.count != 0 || key->shiftedMultitapChars.count != 0) return kRn5AlreadyGiven;
  // Added in 64 bits, since two 32-bit counts could wrap to a small sum.
  const uint64_t both = uint64_t{count} + shiftedCount;
  if (!FitsPool(*page, both)) return kRn5CharacterPoolFull;

  // Both lists are merged before either is stored, so the single check afterwards covers the two
  // copies together.
  status = _RN5KDB_MergeAttachedChars(kdb, count, chars);
  if (status == kRn5Ok) status = _RN5KDB_MergeAttachedChars(kdb, shiftedCount, shiftedChars);
  if (status != kRn5Ok) return status;
  if (!FitsPool(*page, both)) return kRn5CharacterPoolFull;
  key->multitapChars = AddToPool(page, count, chars);
  key->shiftedMultitapChars = AddToPool(page, shiftedCount, shiftedChars);
  return kRn5Ok;
}
