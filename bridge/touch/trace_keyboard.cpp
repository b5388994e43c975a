#include "bridge/touch/trace_keyboard.h"

#include <algorithm>
#include <cstdlib>
#include <iterator>
#include <utility>

#include "bridge/files/databases.h"
#include "bridge/touch/touch_model_file.h"
#include "engine/alpha/database/image.h"
#include "engine/alpha/korean/jamo.h"
#include "engine/alpha/setup/system.h"
#include "engine/chinese/sources/trace.h"
#include "engine/core/input/key_input.h"
#include "engine/core/layouts/builtin_keyboards.h"
#include "engine/core/symbols/class.h"
#include "engine/core/traces/trace_input.h"

namespace {

constexpr uint32_t kMaxCharacters = 10;  // of a key
constexpr uint8_t kListSize = 32;
constexpr uint32_t kMostPoints = 1000;  // of a finger's way; even, so that every second one can go

struct TraceKey {
  KeyRectangle rectangle;
  uint16_t characters[kMaxCharacters];
  uint32_t count;
  uint16_t shifted;  // 0 for none
  uint32_t type;     // RN5KDBKeyType
};

struct TracePoint {
  uint32_t x, y;
};

struct {
  uint32_t number;
  TraceKey keys[kMaxKeys];
  uint32_t keyCount;
  RN5KDBInfo keyboard;
  TypingLanguage language;
  bool keypad;
  uint16_t width, height;

  uint32_t pointCount;
  TracePoint points[kMostPoints];
  uint32_t reported;  // points since the finger came down
  uint32_t spacing;   // of so many of them one is kept

  RN5AWLingInfo ling;  // reads traces of Chinese spellings
  RN5AWLingCmnInfo common;
} traceData;

// Java may describe a keyboard as it is drawn, in capitals. A key writes its first letter, so "Ee" becomes "eE".
void MakeSmall(TraceKey* key, uint32_t locale) {
  uint16_t* const end = key->characters + key->count;
  for (uint16_t* c = key->characters; c != end; ++c) {
    const uint16_t small = RN5SymToLower(*c, locale);
    uint16_t* const known = std::find(key->characters, end, small);
    if (known == end) {
      *c = small;
    } else if (known > c) {
      std::swap(*c, *known);
    }
  }
}

bool HasKey(uint16_t letter) {
  const auto shows = [letter](const TraceKey& key) { return key.characters[0] == letter; };
  return std::any_of(traceData.keys, traceData.keys + traceData.keyCount, shows);
}

RN5Status ReadKeyboard(RN5KDBInfo* keyboard, uint32_t number, uint16_t) {
  constexpr uint32_t kTurkish = 31;
  const uint32_t locale = HasKey(u'İ') ? kTurkish : keyboard->buffer->locale;  // beside "İ", "I" is "ı"
  RN5Status status = RN5KDB_Load_Reset(keyboard);
  if (status == kRn5Ok) {
    status = RN5KDB_Load_SetProperties(keyboard, 0, 0, static_cast<uint8_t>(number), static_cast<uint8_t>(number >> 8),
                                       traceData.width, traceData.height, 1);
  }
  for (uint32_t i = 0; i < traceData.keyCount && status == kRn5Ok; ++i) {
    TraceKey key = traceData.keys[i];
    MakeSmall(&key, locale);
    const KeyRectangle& at = key.rectangle;
    status =
        RN5KDB_Load_AddKey(keyboard, kNoKey, key.type, at.left, at.top, at.right, at.bottom, key.count, key.characters);
    if (status != kRn5Ok) {
      keyboardInfoInit();
    } else if (key.shifted != 0) {
      status = RN5KDB_Load_AttachShiftedChars(keyboard, 1, &key.shifted);
    }
  }
  return status;
}

// Java knows letters as they stand alone, the engine as keys. On the full keyboard some have a second one.
void MakeKorean(TraceKey* key) {
  constexpr char16_t kPlain[] = u"ㅂㅈㄷㄱㅅㅐㅔ";
  constexpr char16_t kShifted[] = u"ㅃㅉㄸㄲㅆㅒㅖ";
  const char16_t* found = std::find(kPlain, std::end(kPlain) - 1, key->characters[0]);
  if (traceData.number == kKoreanKeyboard) key->shifted = kShifted[found - kPlain];  // ends with 0, too
  RN5KCompatibilityJamoToJamo(&key->shifted, 1);
  RN5KCompatibilityJamoToJamo(key->characters, key->count);
}

bool HasRepeated(const uint16_t* characters, uint32_t count) {
  for (uint32_t i = 1; i < count; ++i) {
    if (std::find(characters, characters + i, characters[i]) != characters + i) return true;
  }
  return false;
}

// After a change of language the keyboard still fills the old one's input, until Java has it made anew.
bool IsBound() { return traceData.language.input && traceData.keyboard.buffer == traceData.language.input; }

// False when there is nobody to type for.
bool BeginInput() {
  if (!IsBound()) return false;
  if (traceData.language.beforeInput) traceData.language.beforeInput();
  return true;
}

}  // namespace

void setTraceInfo(uint32_t keyboard, const TypingLanguage& language, bool keypad) {
  traceData.number = keyboard;
  traceData.language = language;
  traceData.keypad = keypad;
  traceData.pointCount = 0;
}

void setKBDSize(uint16_t width, uint16_t height) {
  traceData.width = width;
  traceData.height = height;
}

// ---- The keyboard ----

void keyboardInfoInit() {
  std::fill_n(traceData.keys, kMaxKeys, TraceKey{});
  traceData.keyCount = 0;
}

RN5Status addKDBKey(const KeyRectangle& rectangle, const uint16_t* characters, uint32_t count, uint32_t javaType) {
  constexpr uint32_t kLetter = 1;
  constexpr uint32_t kFirstFunction = 3;
  constexpr uint16_t kFunctions[] = {0x0FF6, 0x0FF4, 0x0FF4, 0x0FE4, 0x193E, 0x000D, 0x0008, 0x0FE5, 0x0FE6};
  TraceKey key = {rectangle, {}, 0, 0, kTypeNonRegional};
  if (javaType == kLetter) {
    if (!traceData.keypad) key.type = kTypeRegional;
  } else if (javaType - kFirstFunction < std::size(kFunctions)) {
    key.type = kTypeFunction;
    characters = &kFunctions[javaType - kFirstFunction];
    count = 1;
  } else if (HasRepeated(characters, count)) {
    count = 1;
  }
  if (traceData.keyCount == kMaxKeys) return kRn5TooManyKeys;
  key.count = std::min(count, kMaxCharacters);  // without the rest it is still the key of its letter
  std::copy_n(characters, key.count, key.characters);
  const bool korean = traceData.number == kKoreanKeyboard || traceData.number == kKoreanKeypad;
  if (korean && javaType == kLetter) MakeKorean(&key);
  traceData.keys[traceData.keyCount++] = key;
  return kRn5Ok;
}

RN5Status InitTraceKdb() {
  RN5KDBInfo* keyboard = &traceData.keyboard;
  const TypingLanguage& language = traceData.language;
  RN5KDB_Init(keyboard, language.input, traceData.number, 0, 0, 0, ReadKeyboard, nullptr, nullptr);
  const bool cyclesLetters = traceData.keypad && language.cyclesLetters && language.cyclesLetters();
  const RN5Status status = (cyclesLetters ? RN5KDB_SetMultiTapMode : RN5KDB_SetAmbigMode)(keyboard, 0, 0);
  AttachTouchModel(language.input);
  return status;
}

RN5KDBInfo* KeyboardOfTaps(const RN5WordSymbInfo* input) {
  return traceData.keyboard.buffer == input ? &traceData.keyboard : nullptr;
}

void setRegionalKeyboard(bool on) {
  on ? RN5KDB_SetRegionalMode(&traceData.keyboard) : RN5KDB_SetDiscreteMode(&traceData.keyboard);
}

// ---- The finger ----

void resetTracePoint() { traceData.pointCount = 0; }

// A slow finger leaves more points than there is room for, but its word goes on: then they get fewer all along the way.
// The last one always stays, for the word may end there.
bool addTracePoint(int32_t x, int32_t y) {
  TracePoint* const points = traceData.points;
  uint32_t& count = traceData.pointCount;
  if (count == 0) {
    traceData.reported = 0;
    traceData.spacing = 1;
  } else {
    const TracePoint& last = points[count - 1];
    const auto near = [](int32_t a, uint32_t b) { return std::abs(int64_t{a} - static_cast<int32_t>(b)) <= 1; };
    if (near(x, last.x) && near(y, last.y)) return false;
    if ((traceData.reported - 1) % traceData.spacing != 0) --count;
  }
  if (count == kMostPoints) {
    for (uint32_t i = 0; i < kMostPoints / 2; ++i) points[i] = points[2 * i];
    count = kMostPoints / 2;
    traceData.spacing *= 2;
  }
  points[count++] = {static_cast<uint32_t>(x), static_cast<uint32_t>(y)};
  ++traceData.reported;
  return true;
}

RN5Status ProcessTrace() {
  const uint32_t count = std::exchange(traceData.pointCount, 0);
  if (!BeginInput()) return kRn5NotInitialised;
  uint16_t functionKey = 0;
  const RN5Status status =
      RN5KDB_ProcessTrace(&traceData.keyboard, &traceData.points[0].x, count, nullptr, kAcceptDefault, &functionKey);
  return status == kRn5Ok ? traceData.language.build() : status;
}

RN5Status ProcessTap(uint32_t x, uint32_t y) {
  traceData.pointCount = 0;
  if (!BeginInput()) return kRn5NotInitialised;
  uint16_t functionKey = 0;
  const RN5Status status =
      RN5KDB_ProcessTap(&traceData.keyboard, x & 0xFFFF, y & 0xFFFF, 0, kAcceptDefault, &functionKey);
  return status == kRn5Ok ? traceData.language.build() : status;
}

int32_t getTapKeyIndex(uint32_t x, uint32_t y) {
  RN5KDBKeyPosition position;
  const RN5Status status = RN5KDB_GetKeyPositionByTap(&traceData.keyboard, x & 0xFFFF, y & 0xFFFF, &position);
  return status == kRn5Ok ? position.id : -1;
}

// ---- Traces of Chinese spellings ----

RN5Status initTraceAWLingInfo(RN5WordSymbInfo* input) {
  PYM_TRACE_Exit();
  traceData.ling = {};
  const RN5Status status = RN5AWSysInit(&traceData.ling, &traceData.common, input, 1, kListSize, nullptr);
  return status == kRn5Ok ? RN5AWLdbInit(&traceData.ling, RN5LoadTraceLDB) : status;
}

void setTraceActive(RN5CPLingInfo* ling) {
  traceData.pointCount = 0;
  if (!ling || !ling->trace.alpha || !ling->trace.ready) RN5CPTraceInit(ling, &traceData.ling);
}

void PYM_TRACE_Exit() {
  _RN5AWLdbForget(&traceData.ling);
  FreeTraceDatabase();
  keyboardInfoInit();
}
