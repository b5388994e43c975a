#include "engine/alpha/korean/word_store.h"

#include <algorithm>

#include "base/bytes.h"
#include "engine/alpha/korean/compose.h"
#include "engine/alpha/korean/input.h"
#include "engine/alpha/korean/jamo.h"
#include "engine/alpha/records/language_match.h"
#include "engine/alpha/store/categories.h"
#include "engine/alpha/store/image.h"
#include "engine/alpha/store/learning.h"
#include "engine/alpha/store/sent_events.h"
#include "engine/alpha/store/store.h"
#include "engine/alpha/store/taken_events.h"
#include "engine/core/symbols/class.h"

namespace {

uint32_t LanguageOfScheme(bool trikey) { return trikey ? kKoTrikeyDatabase : kKoStandardDatabase; }

uint32_t KeysOf(const uint16_t* word, uint32_t length, bool trikey, RN5SymbWord* keys) {
  if (!word) return kRn5NullArgument;
  return _RN5K_Hangul2Jamo(word, length, keys, true, trikey);
}

bool IsSame(const RN5SymbWord& keys, const uint16_t* word, uint32_t length) {
  return keys.length == length && std::equal(word, word + length, keys.symbols);
}

// ---- Both forms of a word ----

// The keys of a word on the keypad in force, or, when it is in these, on the other one. Where both have the same keys
// for it, the language tells whose they are.
uint32_t _RN5K_DLM_WordFormCallback(void* data, const uint16_t* word, uint16_t length, uint32_t language,
                                    uint16_t* form, uint16_t* formLength, uint32_t* formLanguage) {
  const RN5KLingInfo* korean = static_cast<const RN5KLingInfo*>(data);
  if (!korean || !word || !form || !formLength || !formLanguage) return kRn5NullArgument;
  if (length < 1 || length > kKoMaxKeys) return kRn5SizeWrong;
  uint16_t text[kKoMaxKeys];
  uint32_t textLength = 0;
  uint32_t status = _RN5K_CaseJamo2Hangul(word, length, text, kKoMaxKeys, &textLength);
  const bool current = korean->trikey != 0;
  for (const bool trikey : {current, !current}) {
    RN5SymbWord keys;
    if (status == kRn5Ok) status = KeysOf(text, textLength, trikey, &keys);
    if (status != kRn5Ok) return status;
    if (IsSame(keys, word, length)) continue;
    std::copy_n(keys.symbols, keys.length, form);
    *formLength = keys.length;
    *formLanguage = LanguageOfScheme(trikey);
    return kRn5Ok;
  }
  if (language != kKoStandardDatabase && language != kKoTrikeyDatabase) return kRn5NoWord;  // it is in any language
  std::copy_n(word, length, form);
  *formLength = length;
  *formLanguage = LanguageOfScheme(language == kKoStandardDatabase);
  return kRn5Ok;
}

// ---- Texts ----

struct ScanOptions {
  uint8_t asTyped;
  uint8_t keepsMarks;
  uint8_t onlyOnce;
};

uint32_t ScanBuffered(RN5KLingInfo* korean, const ScanOptions& options) {
  RN5KScanBuffer& scan = korean->scan;
  if (scan.start >= scan.length) return kRn5Ok;
  const uint32_t status = RN5AWDLMScanBuf(&korean->ling, scan.units, scan.length, scan.start, scan.length, 0,
                                          options.asTyped, options.keepsMarks, options.onlyOnce, 0);
  if (status == kRn5Ok) scan.start = scan.length = 0;
  return status;
}

uint32_t _RN5K_DLM_BufferScanText(RN5KLingInfo* korean, const uint16_t* text, uint32_t length,
                                  const ScanOptions& options) {
  RN5KScanBuffer& scan = korean->scan;
  if (length > kKoScanSize - scan.length) {
    if (const uint32_t status = ScanBuffered(korean, options)) return status;
  }
  std::copy_n(text, length, scan.units + scan.length);
  scan.length += length;
  return kRn5Ok;
}

// Converts the words of a text. One that can't be typed ends what stands before it, like a new line.
uint32_t BufferWords(RN5KLingInfo* korean, const uint16_t* text, uint32_t begin, uint32_t end,
                     const ScanOptions& options) {
  constexpr uint16_t kLineFeed = '\n';
  for (uint32_t at = begin; at < end;) {
    uint32_t next = at;
    while (next < end && !_RN5_IsWhitespaceSymbol(text[next])) ++next;
    if (next == at) {
      if (const uint32_t status = _RN5K_DLM_BufferScanText(korean, text + at++, 1, options)) return status;
      continue;
    }
    RN5SymbWord keys;
    const bool typeable = KeysOf(text + at, next - at, korean->trikey != 0, &keys) == kRn5Ok;
    const uint32_t status = typeable ? _RN5K_DLM_BufferScanText(korean, keys.symbols, keys.length, options)
                                     : _RN5K_DLM_BufferScanText(korean, &kLineFeed, 1, options);
    if (status != kRn5Ok) return status;
    at = next;
  }
  return kRn5Ok;
}

// A little text before the part that is learned says what its first words follow.
uint32_t ContextStart(const uint16_t* text, uint32_t start) {
  constexpr uint32_t kMost = 128;
  uint32_t begin = start - std::min(start, kMost);
  while (begin != 0 && begin < start && !_RN5_IsWhitespaceSymbol(text[begin])) ++begin;
  return begin;
}

// ---- Events ----

bool CarriesHangul(const RN5SyncEventRecord& event) {
  const bool isWord = event.type == kSyncWordAdded || event.type == kSyncWordSet;
  return isWord && event.textLength <= kKoMaxKeys && std::any_of(event.text, event.text + event.textLength, IsSyllable);
}

uint32_t HandleHangul(RN5KLingInfo* korean, const RN5SyncEventRecord& event) {
  const bool current = korean->trikey != 0;
  for (const bool trikey : {current, !current}) {
    RN5SymbWord keys;
    if (KeysOf(event.text, event.textLength, trikey, &keys) != kRn5Ok) continue;
    RN5SyncEventRecord converted = event;
    converted.language = static_cast<uint16_t>(LanguageOfScheme(trikey));
    converted.textLength = static_cast<uint8_t>(keys.length);
    std::copy_n(keys.symbols, keys.length, converted.text);
    uint8_t bytes[kMaxSyncEvent];
    uint32_t size = 0;
    if (RN5_SYNC_ConvertStructToEvent(&converted, bytes, sizeof(bytes), &size) != kRn5Ok) continue;
    if (const uint32_t status = RN5AWDLMHandleEvents(&korean->ling, bytes, size)) return status;
  }
  return kRn5Ok;
}

uint32_t HandleEvents(RN5KLingInfo* korean, Bytes events) {
  for (; !events.empty(); events = events.from(events.u8(1))) {
    const uint32_t size = events.u8(1);
    if (size < kSyncHead || size > events.size()) return kRn5OutOfRange;
    RN5SyncEventRecord event = {};
    const bool readable = RN5_SYNC_ConvertEventToStruct(events.data(), size, &event) == kRn5Ok;
    uint32_t status = kRn5Ok;
    if (readable && event.type == kSyncEnvelope) {
      status = HandleEvents(korean, Bytes(event.bytes, event.byteCount));
    } else if (readable && CarriesHangul(event)) {
      status = HandleHangul(korean, event);
    } else {
      status = RN5AWDLMHandleEvents(&korean->ling, events.data(), size);
    }
    if (status != kRn5Ok) return status;
  }
  return kRn5Ok;
}

// ---- Calls that need no Hangul ----

template <typename Call, typename... Arguments>
uint32_t Forward(RN5KLingInfo* korean, Call call, Arguments... arguments) {
  const uint32_t status = _RN5K_BasicCheck(korean);
  return status != kRn5Ok ? status : call(&korean->ling, arguments...);
}

// And those that take one word.
template <typename Call>
uint32_t ForwardWord(RN5KLingInfo* korean, Call call, const uint16_t* word, uint32_t length) {
  if (const uint32_t status = _RN5K_BasicCheck(korean)) return status;
  RN5SymbWord keys;
  if (const uint32_t status = KeysOf(word, length, korean->trikey != 0, &keys)) return status;
  return call(&korean->ling, keys.symbols, keys.length);
}

}  // namespace

uint32_t RN5KDLMGetDataSize() { return RN5AWDLMGetDataSize(); }

uint32_t RN5KDLMInit(RN5KLingInfo* korean, uint8_t* buffer, uint32_t size) {
  const uint32_t status = Forward(korean, RN5AWDLMInit, buffer, size);
  if (status != kRn5Ok) return status;
  korean->cmn.store.wordForm = buffer ? _RN5K_DLM_WordFormCallback : nullptr;
  korean->cmn.store.wordFormData = korean;
  return kRn5Ok;
}

uint32_t RN5KDLMReset(RN5KLingInfo* korean) { return Forward(korean, RN5AWDLMReset); }

uint32_t RN5KDLMAddWord(RN5KLingInfo* korean, const uint16_t* word, uint32_t length) {
  return ForwardWord(korean, RN5AWDLMAddWord, word, length);
}

uint32_t RN5KDLMDeleteWord(RN5KLingInfo* korean, const uint16_t* word, uint32_t length) {
  return ForwardWord(korean, RN5AWDLMDeleteWord, word, length);
}

uint32_t RN5KDLMFindWord(RN5KLingInfo* korean, const uint16_t* word, uint32_t length) {
  if (const uint32_t status = _RN5K_BasicCheck(korean)) return status;
  uint32_t status = kRn5Ok;
  for (const bool trikey : {false, true}) {
    RN5SymbWord keys;
    status = KeysOf(word, length, trikey, &keys);
    if (status == kRn5Ok) status = RN5AWDLMFindWord(&korean->ling, keys.symbols, keys.length);
    if (status == kRn5Ok) break;
  }
  return status;
}

uint32_t RN5KDLMGetWordCount(RN5KLingInfo* korean, uint32_t* count) {
  return Forward(korean, RN5AWDLMGetWordCount, count);
}

uint32_t RN5KDLMGetWord(RN5KLingInfo* korean, uint16_t* text, uint32_t capacity, uint32_t* length, uint8_t forward) {
  if (const uint32_t status = _RN5K_BasicCheck(korean)) return status;
  if (!text || !length) return kRn5NullArgument;
  if (capacity < kKoMaxKeys) return kRn5BufferTooSmall;
  if (*length > kKoMaxKeys) return kRn5OutOfRange;
  uint16_t keys[kAwMaxWord];
  uint16_t count = static_cast<uint16_t>(*length);
  const uint32_t found = RN5AWDLMGetWord(&korean->ling, keys, kAwMaxWord, &count, forward);
  if (found != kRn5Ok && found != kRn5ListingRebuilt) return found;
  const uint32_t status = _RN5K_CaseJamo2Hangul(keys, count, text, capacity, length);
  if (status != kRn5Ok) return status;
  if (korean->compatibilityJamo) RN5KJamoToCompatibilityJamo(text, *length);
  return found;
}

uint32_t RN5KDLMScanBuf(RN5KLingInfo* korean, const uint16_t* text, uint32_t length, uint32_t start, uint32_t end,
                        uint8_t asTyped, uint8_t keepsMarks, uint8_t onlyOnce, uint8_t checksLanguage) {
  if (const uint32_t status = _RN5K_BasicCheck(korean)) return status;
  if (const uint32_t status = CheckStoreChange(&korean->ling)) return status;
  if (!text) return kRn5NullArgument;
  if (start >= length || end < start) return kRn5OutOfRange;
  end = std::min(end, length);
  if (checksLanguage && !MayBeInLanguage(&korean->ling, text + start, end - start, kKoLanguage)) {
    return kRn5SymbolNotAllowed;
  }
  const ScanOptions options = {asTyped, keepsMarks, onlyOnce};
  korean->scan.start = kKoScanSize;  // nothing is learned yet
  korean->scan.length = 0;
  uint32_t status = BufferWords(korean, text, ContextStart(text, start), start, options);
  korean->scan.start = korean->scan.length;
  if (status == kRn5Ok) status = BufferWords(korean, text, start, end, options);
  return status != kRn5Ok ? status : ScanBuffered(korean, options);
}

uint32_t RN5KDLMGetCategoryCount(RN5KLingInfo* korean, uint16_t* count) {
  return Forward(korean, RN5AWDLMGetCategoryCount, count);
}

uint32_t RN5KDLMGetCategory(RN5KLingInfo* korean, uint32_t index, uint16_t* id, uint16_t* first, uint32_t firstRoom,
                            uint16_t* firstLength, uint16_t* second, uint32_t secondRoom, uint16_t* secondLength) {
  return Forward(korean, RN5AWDLMGetCategory, index, id, first, firstRoom, firstLength, second, secondRoom,
                 secondLength);
}

uint32_t RN5KDLMGetCategoryState(RN5KLingInfo* korean, uint32_t id, uint8_t* state) {
  return Forward(korean, RN5AWDLMGetCategoryState, id, state);
}

uint32_t RN5KDLMSetCategoryState(RN5KLingInfo* korean, uint32_t id, uint8_t state) {
  return Forward(korean, RN5AWDLMSetCategoryState, id, state);
}

uint32_t RN5KDLMDeleteCategory(RN5KLingInfo* korean, uint32_t id) {
  return Forward(korean, RN5AWDLMDeleteCategory, id);
}

uint32_t RN5KDLMAddCategoryInfo(RN5KLingInfo* korean, uint32_t id, float firstWeight, uint32_t flags, uint8_t state,
                                const uint16_t* first, uint32_t firstLength, const uint16_t* second,
                                uint32_t secondLength) {
  return Forward(korean, RN5AWDLMAddCategoryInfo, id, firstWeight, flags, state, first, firstLength, second,
                 secondLength);
}

uint32_t RN5KDLMAddCategoryWord(RN5KLingInfo* korean, uint32_t category, uint32_t language, const uint16_t* word,
                                uint32_t length, uint32_t count, uint32_t type) {
  return RN5KDLMAddCategoryPrediction(korean, category, language, 0, nullptr, 0, word, length, count, type);
}

uint32_t RN5KDLMAddCategoryPrediction(RN5KLingInfo* korean, uint32_t category, uint32_t language, uint32_t order,
                                      const uint16_t* context, uint32_t contextLength, const uint16_t* word,
                                      uint32_t length, uint32_t count, uint32_t type) {
  if (const uint32_t status = _RN5K_BasicCheck(korean)) return status;
  if (!word || (!context && contextLength != 0)) return kRn5NullArgument;
  if (length > kKoMaxKeys) return kRn5BufferTooSmall;
  const bool trikey = language == kKoTrikeyDatabase;
  RN5SymbWord keys;
  if (const uint32_t status = KeysOf(word, length, trikey, &keys)) return status;

  // As much of the context as there is room for, from its end.
  uint16_t before[kAwContextText];
  uint32_t start = kAwContextText;
  for (uint32_t end = contextLength; end > 0;) {
    uint32_t begin = end - 1;
    const bool separator = _RN5_IsWhitespaceSymbol(context[begin]);
    while (!separator && begin > 0 && !_RN5_IsWhitespaceSymbol(context[begin - 1])) --begin;
    RN5SymbWord part;
    part.length = 1;
    part.symbols[0] = context[begin];
    if (!separator && KeysOf(context + begin, end - begin, trikey, &part) != kRn5Ok) break;
    if (part.length > start) break;
    start -= part.length;
    std::copy_n(part.symbols, part.length, before + start);
    end = begin;
  }
  return RN5AWDLMAddCategoryPrediction(&korean->ling, category, language, order, before + start, kAwContextText - start,
                                       keys.symbols, keys.length, count, type);
}

uint32_t RN5KDLMGetExportMaxDataSize(RN5KLingInfo* korean, uint32_t* size) {
  if (const uint32_t status = _RN5K_BasicCheck(korean)) return status;
  if (!size) return kRn5NullArgument;
  *size = RN5AWDLMGetExportMaxDataSize(&korean->ling);
  return kRn5Ok;
}

uint32_t RN5KDLMExport(RN5KLingInfo* korean, uint8_t* buffer, uint32_t room, uint32_t* size) {
  return Forward(korean, RN5AWDLMExport, buffer, room, size);
}

uint32_t RN5KDLMImport(RN5KLingInfo* korean, const uint8_t* image, uint32_t length) {
  return Forward(korean, RN5AWDLMImport, image, length);
}

uint32_t RN5KDLMRegisterForEvents(RN5KLingInfo* korean, RN5AWEventCallback send, void* data) {
  return Forward(korean, RN5AWDLMRegisterForEvents, send, data);
}

uint32_t RN5KDLMExportAsEvents(RN5KLingInfo* korean, uint8_t filter, uint32_t category) {
  return Forward(korean, RN5AWDLMExportAsEvents, filter, category);
}

uint32_t RN5KDLMHandleEvents(RN5KLingInfo* korean, const uint8_t* events, uint32_t length) {
  if (const uint32_t status = _RN5K_BasicCheck(korean)) return status;
  if (const uint32_t status = CheckStore(&korean->ling)) return status;
  if (!events) return kRn5NullArgument;
  if (length == 0) return kRn5OutOfRange;
  return HandleEvents(korean, Bytes(events, length));
}
