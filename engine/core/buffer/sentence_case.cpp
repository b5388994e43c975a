// Whether the text before the cursor calls for a capital letter.

#include <algorithm>
#include <iterator>

#include "engine/core/buffer/input_symbols.h"
#include "engine/core/symbols/class.h"

namespace {

constexpr uint16_t kContextSize = 20;

// Languages with marks of their own: the one ends questions with a semicolon, the other sentences with a colon.
constexpr uint8_t kGreek = 8, kArmenian = 90;

constexpr uint16_t kInitialMarks[] = {0x0022, 0x0028, 0x005B, 0x007B, 0x00A1, 0x00A7, 0x00AB, 0x00B6,
                                      0x00BF, 0x17D9, 0x201E, 0x2022, 0x3008, 0x300A, 0x300C, 0x300E,
                                      0x3010, 0x3014, 0x3016, 0x3018, 0x301A, 0x301D};

constexpr uint16_t kTerminalMarks[] = {
    0x0021, 0x002E, 0x003F, 0x037E, 0x0589, 0x061F, 0x06D4, 0x0700, 0x0701, 0x0702, 0x0964, 0x0965, 0x0DF4, 0x0E5A,
    0x0E5B, 0x0F0D, 0x0F0E, 0x104A, 0x104B, 0x10FB, 0x1362, 0x1366, 0x1367, 0x1368, 0x166E, 0x17D4, 0x17D5, 0x17DA,
    0x1803, 0x1809, 0x203C, 0x203D, 0x2047, 0x2048, 0x2049, 0x3002, 0xFE52, 0xFE57, 0xFF01, 0xFF0E, 0xFF1F, 0xFF61};

}  // namespace

uint8_t RN5IsSentenceInitPunct(uint16_t symbol, uint32_t /*locale*/) {
  return std::binary_search(std::begin(kInitialMarks), std::end(kInitialMarks), symbol);
}

uint8_t RN5IsSentenceTermPunct(uint16_t symbol, uint32_t locale) {
  const uint8_t language = static_cast<uint8_t>(locale);
  if (language == kGreek && symbol == ';') return 1;
  if (language == kArmenian && (symbol == ':' || symbol == '.')) return symbol == ':';
  return std::binary_search(std::begin(kTerminalMarks), std::end(kTerminalMarks), symbol);
}

// Walks back from the cursor: over a mark that opens what comes next, over white space, over marks like quotes that
// close the sentence, to the mark that ends it. A letter on the way means that the sentence goes on.
uint8_t _RN5_AutoCapFromContext(const RN5WordSymbInfo* info, const uint16_t* text, uint32_t length) {
  bool opened = false, spaced = false, otherMark = false;
  for (uint32_t i = length; i-- > 0;) {
    const uint16_t symbol = text[i];
    switch (_RN5_GetSymbolClass(symbol)) {
      case kSymbolSpace:
        if (otherMark) return 0;
        spaced = true;
        if (i == 0) return 1;
        break;
      case kSymbolPunctuation:
        if (spaced) {
          if (RN5IsSentenceTermPunct(symbol, info->locale)) return 1;
          otherMark = true;
        } else {
          if (opened || !RN5IsSentenceInitPunct(symbol, info->locale)) return 0;
          if (length == 1) return 1;
          opened = true;
        }
        break;
      default:
        return 0;
    }
  }
  return 0;
}

uint8_t _RN5_FindSentenceStart(const uint16_t* text, uint32_t length, uint32_t locale) {
  for (uint32_t i = length; i-- > 0;) {
    if (_RN5IsLineBreakChar(text[i])) return 1;
    if (_RN5_IsWhitespaceSymbol(text[i])) continue;
    return RN5IsSentenceInitPunct(text[i], locale) || RN5IsSentenceTermPunct(text[i], locale);
  }
  return 1;
}

RN5Status RN5GetAutoCapSituation(RN5WordSymbInfo* info, uint8_t* situation, RN5ContextCallback context, void* data) {
  if (const RN5Status status = _RN5_WordSymbBasicCheck(info)) return status;
  if (!situation || !context) return kRn5NullArgument;
  *situation = 0;
  if (info->count >= 2 || (info->inputFlags & kFlagCapsLock)) return kRn5Ok;

  uint16_t text[kContextSize] = {};
  uint16_t length = 0;
  if (const RN5Status status = context(data, kContextSize, text, &length)) return status;
  length = std::min(length, kContextSize);
  *situation = length == 0 ? 1 : _RN5_AutoCapFromContext(info, text, length);
  if (*situation) {
    info->autoCapState = kAutoCapWanted;
  } else if (length > 0 && info->count == 0 && info->recaseRequest == kRecaseNone) {
    info->attachedToPrevious = !_RN5_IsWhitespaceSymbol(text[length - 1]);
  }
  return kRn5Ok;
}
