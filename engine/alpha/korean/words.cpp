#include "engine/alpha/korean/words.h"

#include <algorithm>
#include <string_view>

#include "engine/alpha/choice/word_choice.h"
#include "engine/alpha/choice/word_history.h"
#include "engine/alpha/database/image.h"
#include "engine/alpha/database/languages.h"
#include "engine/alpha/korean/compose.h"
#include "engine/alpha/korean/input.h"
#include "engine/alpha/korean/jamo.h"
#include "engine/alpha/learned/context_database.h"
#include "engine/alpha/learned/user_dictionary.h"
#include "engine/core/symbols/class.h"

namespace {

uint32_t KeysOfWord(const RN5KLingInfo* korean, const uint16_t* word, uint32_t length, RN5SymbWord* keys) {
  if (const uint32_t status = _RN5K_BasicCheck(korean)) return status;
  return _RN5K_Hangul2Jamo(word, length, keys, true, korean->trikey);
}

// ---- Context ----

// Words with one space between them, written from the end of the buffer to its front.
struct ContextText {
  static constexpr uint32_t kCapacity = 10000;
  uint32_t start = kCapacity;
  uint16_t units[kCapacity];
};

bool PutInFront(ContextText* context, const RN5SymbWord& word) {
  const bool separated = context->start != ContextText::kCapacity;
  if (word.length + (separated ? 1u : 0u) > context->start) return false;
  if (separated) context->units[--context->start] = ' ';
  context->start -= word.length;
  std::copy_n(word.symbols, word.length, context->units + context->start);
  return true;
}

void CollectContext(const RN5KLingInfo* korean, const uint16_t* text, uint32_t length, ContextText* context) {
  constexpr uint32_t kWords = 7;
  const auto separates = [](uint16_t unit) { return _RN5_IsWhitespaceSymbol(unit) != 0; };
  uint32_t end = length;
  for (uint32_t words = 0; words < kWords;) {
    while (end > 0 && separates(text[end - 1])) {
      if (_RN5IsLineBreakChar(text[--end])) return;
    }
    if (end == 0) return;
    uint32_t start = end;
    while (start > 0 && !separates(text[start - 1])) --start;
    RN5SymbWord keys;
    // What goes before a word that can't be typed says little about the next one.
    if (_RN5K_Hangul2Jamo(text + start, end - start, &keys, true, korean->trikey) != kRn5Ok) return;
    if (!PutInFront(context, keys)) return;
    end = start;
    ++words;
  }
}

// ---- Words taken back ----

// Letters that share a key with their plain form.
bool IsShiftedLetter(uint16_t letter) {
  constexpr char16_t kLetters[] = u"\u1101\u1104\u1108\u110A\u110D\u1164\u1168";  // ㄲ ㄸ ㅃ ㅆ ㅉ ㅒ ㅖ
  return letter != 0 && std::u16string_view(kLetters).find(WithoutMark(letter)) != std::u16string_view::npos;
}

void KeepShiftedLetters(RN5SymbRecord* symbol) {
  const auto isOther = [](const RN5SymbAlt& alternative) { return !IsShiftedLetter(alternative.lower[0]); };
  RN5SymbAlt* const end = symbol->alternatives + symbol->alternativeCount;
  RN5SymbAlt* const kept = std::remove_if(symbol->alternatives, end, isOther);
  if (kept == symbol->alternatives) return;
  std::fill(kept, end, RN5SymbAlt{});
  symbol->alternativeCount = static_cast<uint8_t>(kept - symbol->alternatives);
}

// ---- The maker's words ----

uint32_t ReadMakerWord(RN5AWLingInfo* ling, uint32_t, uint32_t minLength, uint32_t maxLength, uint16_t* symbols,
                       RN5AWCandWord* word, uint32_t* index) {
  const RN5LingChange* module = ling->lingCmnInfo->wordSymbInfo->modules[kSlotKorean];
  const RN5KLingInfo* korean = reinterpret_cast<const RN5KLingInfo*>(module);
  if (!korean || !korean->mdbReadData) return kRn5NotInitialised;
  for (;;) {
    uint16_t hangul[kKoMaxKeys] = {};
    uint16_t length = kKoMaxKeys;
    if (const uint32_t status = korean->mdbReadData(korean->mdbData, 1, kKoMaxKeys, hangul, &length, index)) {
      return status;
    }
    RN5SymbWord keys;
    if (length > kKoMaxKeys || _RN5K_Hangul2Jamo(hangul, length, &keys, true, korean->trikey) != kRn5Ok) continue;
    if (keys.length < minLength || keys.length > maxLength) continue;
    std::copy_n(keys.symbols, keys.length, symbols);
    word->wordLen = keys.length;
    return kRn5Ok;
  }
}

}  // namespace

uint32_t RN5KNoteHangulDone(RN5KLingInfo* korean, const uint16_t* word, uint32_t length) {
  RN5SymbWord keys;
  if (const uint32_t status = KeysOfWord(korean, word, length, &keys)) return status;
  const uint32_t status = RN5AWNoteWordDone(&korean->ling, keys.symbols, keys.length, keys.length);
  _RN5K_ResetDeletion(korean);
  return status;
}

uint32_t RN5KFillContextBuffer(RN5KLingInfo* korean, const uint16_t* text, uint32_t length) {
  if (const uint32_t status = _RN5K_BasicCheck(korean)) return status;
  if (!text && length != 0) return kRn5NullArgument;
  uint32_t language = 0;
  ContextText context;
  if (RN5AWLdbGetActiveLanguage(&korean->ling, &language) == kRn5Ok) CollectContext(korean, text, length, &context);
  return RN5AWFillContextBuffer(&korean->ling, context.units + context.start, ContextText::kCapacity - context.start);
}

uint32_t RN5KReselectHangul(RN5KLingInfo* korean, RN5KDBInfo* kdb, const uint16_t* word, uint32_t length) {
  RN5SymbWord keys;
  const uint32_t converted = KeysOfWord(korean, word, length, &keys);
  if (converted == kRn5TooManyKeysComposed || (converted == kRn5Ok && keys.length == 0)) return kRn5IndexPastEnd;
  if (converted != kRn5Ok) return converted;
  uint8_t count = 0;
  uint8_t defaultIndex = 0;
  const uint32_t status =
      RN5AWReselectWord(&korean->ling, kdb, keys.symbols, keys.length, &count, &defaultIndex, nullptr, nullptr);
  if (status != kRn5Ok) return status;
  RN5WordSymbInfo* info = korean->wordSymbInfo;
  std::for_each(info->symbols, info->symbols + info->count, [](RN5SymbRecord& s) { KeepShiftedLetters(&s); });
  _RN5K_ResetDeletion(korean);
  return kRn5Ok;
}

uint32_t RN5KDecodeHangul(RN5KLingInfo* korean, const uint16_t* text, uint32_t length, RN5SymbWord* jamo,
                          uint8_t trikey) {
  if (const uint32_t status = _RN5K_BasicCheck(korean)) return status;
  if (length > kKoMaxKeys) return kRn5TooManyKeysComposed;
  if (const uint32_t status = _RN5K_Hangul2Jamo(text, length, jamo, false, trikey != 0)) return status;
  if (korean->compatibilityJamo) RN5KJamoToCompatibilityJamo(jamo->symbols, jamo->length);
  return kRn5Ok;
}

uint32_t RN5KUDBAddWord(RN5KLingInfo* korean, const uint16_t* word, uint32_t length) {
  RN5SymbWord keys;
  if (const uint32_t status = KeysOfWord(korean, word, length, &keys)) return status;
  return RN5AWUDBAddWord(&korean->ling, keys.symbols, keys.length);
}

uint32_t RN5KUDBDeleteWord(RN5KLingInfo* korean, const uint16_t* word, uint32_t length) {
  RN5SymbWord keys;
  if (const uint32_t status = KeysOfWord(korean, word, length, &keys)) return status;
  return RN5AWUDBDeleteWord(&korean->ling, keys.symbols, keys.length);
}

uint32_t RN5KUDBGetWord(RN5KLingInfo* korean, uint16_t* text, uint32_t capacity, uint32_t* length, uint8_t backwards) {
  if (const uint32_t status = _RN5K_BasicCheck(korean)) return status;
  if (!text || !length) return kRn5NullArgument;
  if (capacity < kKoMaxKeys) return kRn5BufferTooSmall;
  if (*length > kKoMaxKeys) return kRn5OutOfRange;
  RN5SymbWord keys;
  if (const uint32_t status = KeysOfWord(korean, text, *length, &keys)) return status;
  uint16_t word[1 + kAwMaxWord];
  word[0] = keys.length;
  std::copy_n(keys.symbols, keys.length, word + 1);
  if (const uint32_t status = RN5AWUDBGetWord(&korean->ling, word, kAwMaxWord, backwards)) return status;
  const uint32_t status = _RN5K_CaseJamo2Hangul(word + 1, word[0], text, capacity, length);
  if (status == kRn5Ok && korean->compatibilityJamo) RN5KJamoToCompatibilityJamo(text, *length);
  return status;
}

uint32_t RN5KRegisterMDB(RN5KLingInfo* korean, RN5KMdbReadData readData, void* data) {
  if (const uint32_t status = _RN5K_BasicCheck(korean)) return status;
  if (!readData) return kRn5NullArgument;
  korean->mdbReadData = readData;
  korean->mdbData = data;
  return RN5AWRegisterMDB(&korean->ling, ReadMakerWord);
}

uint32_t RN5KUnregisterMDB(RN5KLingInfo* korean) {
  if (const uint32_t status = _RN5K_BasicCheck(korean)) return status;
  korean->mdbReadData = nullptr;
  korean->mdbData = nullptr;
  return RN5AWUnregisterMDB(&korean->ling);
}
