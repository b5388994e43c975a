// Keys of the Chinese keyboards: each adds a symbol to the input, and is taken back when nothing can be made of it.
#include <algorithm>
#include <cstring>
#include <iterator>

#include "bridge/chinese/keyboard.h"
#include "bridge/touch/trace_keyboard.h"
#include "engine/chinese/database/strokes.h"
#include "engine/chinese/list/candidates.h"
#include "engine/chinese/list/selection.h"
#include "engine/chinese/spelling/spell.h"
#include "engine/chinese/state/context.h"
#include "engine/core/input/key_input.h"

namespace {

constexpr uint16_t kToneOfDigit = kCpFirstTone - 1;  // plus the digit
constexpr uint32_t kTones = 5;
constexpr uint16_t kNoDigitKey = 0xFFFF;

bool IsDigit(uint16_t unit) { return unit >= '0' && unit <= '9'; }

bool IsLetter(uint16_t unit) {
  struct Range {
    uint16_t first, last;
  };
  constexpr Range kLetters[] = {
      {'a', 'z'},       {0x3105, 0x3129},  // bopomofo
      {0xF205, 0xF229},                    // the same as starts of syllables
      {0xF230, 0xF24A},                    // initials of double pinyin
      {0xF250, 0xF271},                    // finals
  };
  return std::any_of(std::begin(kLetters), std::end(kLetters),
                     [unit](Range letters) { return unit >= letters.first && unit <= letters.last; });
}

// Spacing tone marks, as some keyboards send them.
uint32_t ToneOfMark(uint16_t unit) {
  switch (unit) {
    case 0x02CA:
      return 2;
    case 0x02C7:
      return 3;
    case 0x02CB:
      return 4;
    case 0x02D9:
      return 5;
    default:
      return 0;
  }
}

RN5Status AddSymbol(uint16_t symbol) {
  return RN5AddExplicitSymb(&sCPIME.input, symbol, 0, kShiftNone, kAcceptDefault);
}

// After a new symbol. One that can't be built is removed, and the list is that of the input before it.
RN5Status BuildOrTakeBack() {
  if (BuildChineseList() == kRn5Ok) {
    ++sCPIME.spellingLength;
    return kRn5Ok;
  }
  RN5ClearOneSymb(&sCPIME.input);
  return BuildChineseList();
}

RN5Status PressKey(uint16_t unit) {
  uint16_t functionKey = 0;
  const RN5Status status = RN5KDB_ProcessKeyBySymbol(&sCPIME.keyboard, unit, 0, kAcceptDefault, &functionKey, 0);
  return status == kRn5Ok ? BuildOrTakeBack() : status;
}

// A key of the phone's keypad left a letter of Cangjie; pressed again within a second it leaves another one. A letter
// that fits no code is passed over, and a key that has no other is taken back.
RN5Status TakeCangjieLetter(RN5KDBInfo* keyboard) {
  StartMultitapSecond();
  uint16_t letters[kMaxMultitapChars];
  uint32_t letterCount = 0;
  uint32_t letter = 0;
  RN5KDB_GetMultiTapSequence(keyboard, letters, kMaxMultitapChars, &letterCount, &letter);
  RN5Status status = BuildChineseList();
  for (uint32_t tried = 1; tried < letterCount && status == kRn5InputNotBuildable; ++tried) {
    if (RN5KDB_PressAgain(keyboard) == kRn5Ok) status = BuildChineseList();
  }
  if (status == kRn5Ok) {
    ++sCPIME.spellingLength;
    return kRn5Ok;
  }
  RN5ClearOneSymb(&sCPIME.input);
  const RN5Status rebuilt = status == kRn5InputNotBuildable ? BuildChineseList() : status;
  RN5KDB_TimeOut(keyboard);
  return rebuilt;
}

RN5Status PressCangjieKey(uint16_t digit) {
  ShowKeysOfDigits();
  uint16_t functionKey = 0;
  const uint16_t key = digit == '0' ? kNoDigitKey : static_cast<uint16_t>(digit - '1');
  const RN5Status status = RN5KDB_ProcessKey(&sCPIME.keyboard, key, 0, kAcceptDefault, &functionKey);
  if (status != kRn5Ok) return status;

  const uint32_t tooMany = sCPIME.mode == kJavaCangjie ? 6 : 3;
  if (digit == '0' || (digit == '1' && sCPIME.spellingLength != 0) || sCPIME.input.count >= tooMany) {
    RN5ClearOneSymb(&sCPIME.input);
    RN5KDB_TimeOut(&sCPIME.keyboard);
    return kRn5InputNotBuildable;
  }
  return TakeCangjieLetter(&sCPIME.keyboard);
}

bool EndsWithPath() {
  const RN5WordSymbInfo& input = sCPIME.input;
  return input.count != 0 && input.symbols[input.count - 1].trace != 0;
}

bool HasPhrase() {
  RN5CPPhrase phrase;
  return RN5CPGetPhrase(&sCPIME.ling, 0, &phrase, nullptr, nullptr) == kRn5Ok;
}

bool IsMark(const RN5SymbRecord& symbol) { return IsToneSymbol(symbol) || IsApostropheSymbol(symbol); }

RN5Status PressDelimiter() {
  sCPIME.validTones = 0;
  const RN5Status status = AddSymbol(kCpDelimiter);
  return status == kRn5Ok ? BuildOrTakeBack() : status;
}

// Whether a letter is more than two thirds as likely as the delimiter whose key was hit. That is enough, since few
// words need a delimiter.
bool IsNearLetter(const RN5SymbRecord& tap) {
  const RN5SymbAlt* const own = tap.alternatives;
  return std::any_of(own + 1, own + tap.alternativeCount,
                     [own](const RN5SymbAlt& letter) { return 3 * letter.weight > 2 * own->weight; });
}

// A tap on the delimiter's key may mean a letter beside it only near that one, or where no delimiter can stand.
void TakeTappedDelimiter() {
  if (sCPIME.ling.inputMode == kCpDoublePinyin || IsInCangjie() || EndsWithPath()) return;
  const uint32_t count = sCPIME.input.count;
  if (count < 2 || IsMark(sCPIME.input.symbols[count - 2])) return;
  RN5SymbRecord& last = sCPIME.input.symbols[count - 1];
  const RN5SymbAlt& own = last.alternatives[0];
  const bool onDelimiter = last.alternativeCount != 0 && own.formCount == 1 && own.lower[0] == kCpDelimiter;
  if (onDelimiter && !IsNearLetter(last)) last.alternativeCount = 1;
}

RN5Status PressTone(uint32_t tone) {
  sCPIME.validTones = 0;
  uint8_t prefix = kCpNoPrefix;
  RN5CPGetActivePrefixIndex(&sCPIME.ling, &prefix);
  if (const RN5Status status = AddSymbol(static_cast<uint16_t>(kToneOfDigit + tone))) return status;
  const uint32_t before = sCPIME.spellingLength;
  const RN5Status status = BuildOrTakeBack();
  const bool refused = sCPIME.spellingLength == before;
  if (refused && prefix < RN5CPGetPrefixCount(&sCPIME.ling)) RN5CPSetActivePrefix(&sCPIME.ling, prefix);
  return status;
}

// ---- The key that goes through the tones ----

// Tries each tone behind the input. False when the list must be built again first.
bool ProbeTones() {
  sCPIME.validTones = 0;
  for (uint32_t tone = 1; tone <= kTones; ++tone) {
    const RN5Status status = AddSymbol(static_cast<uint16_t>(kToneOfDigit + tone));
    if (status != kRn5Ok) return status != kRn5ReselectLocked;
    if (RN5CPReadInput(&sCPIME.ling, nullptr) == kRn5Ok) sCPIME.validTones |= static_cast<uint8_t>(1u << (tone - 1));
    RN5ClearOneSymb(&sCPIME.input);
  }
  return true;
}

// The first valid tone behind `tone`, going round; 0 when there is none.
uint32_t NextTone(uint32_t tone) {
  for (uint32_t step = 0; step < kTones; ++step) {
    const uint32_t next = (tone + step) % kTones + 1;
    if (sCPIME.validTones & 1u << (next - 1)) return next;
  }
  return 0;
}

RN5Status CycleTone() {
  if (sCPIME.input.count == 0) return kRn5InputNotBuildable;
  const RN5SymbRecord& last = sCPIME.input.symbols[sCPIME.input.count - 1];
  const uint16_t mark = IsMark(last) ? last.alternatives[0].lower[0] : uint16_t{0};
  const uint32_t tone = IsToneCode(mark) ? mark - kToneOfDigit : 0;
  if (mark != 0) RN5ClearOneSymb(&sCPIME.input);
  if ((tone == 0 || sCPIME.validTones == 0) && !ProbeTones()) {
    BuildChineseList();
    ProbeTones();
  }

  if (const uint32_t next = NextTone(tone)) {
    const RN5Status status = AddSymbol(static_cast<uint16_t>(kToneOfDigit + next));
    return status == kRn5Ok ? BuildOrTakeBack() : status;
  }
  if (mark != 0) AddSymbol(mark);
  BuildChineseList();
  return kRn5InputNotBuildable;
}

}  // namespace

RN5Status PYM_CHN_AddOneChar(uint16_t unit) {
  EndMultitapWhenDue();
  const bool cangjie = IsInCangjie();
  if (IsDigit(unit)) {
    if (cangjie) return PressCangjieKey(unit);
    ShowKeysOfDigits();
    return PressKey(unit);
  }
  if (unit == '*') return CycleTone();
  if (unit == kCpDelimiter) return PressDelimiter();
  if (unit == 'z' && cangjie) return kRn5Failed;
  if (IsLetter(unit)) {
    ShowKeysOfLetters();
    return PressKey(unit);
  }
  const uint32_t tone = ToneOfMark(unit);
  return tone != 0 && IsPhonetic(sCPIME.ling.inputMode) ? PressTone(tone) : kRn5Failed;
}

RN5Status CHN_BuildSpell() {
  RN5KDBInfo* const keyboard = KeyboardOfTaps(&sCPIME.input);
  if (keyboard && _RN5KDB_IsKeyPending(keyboard)) return TakeCangjieLetter(keyboard);

  TakeTappedDelimiter();
  const bool drawn = EndsWithPath();
  const uint8_t prefix = sCPIME.ling.trace.activePrefix;  // of a path that was drawn before
  RN5Status status = BuildChineseList();
  if (status == kRn5ListStale) status = BuildChineseList();
  if (status == kRn5Ok && drawn && !HasPhrase()) status = kRn5InputNotBuildable;
  if (status == kRn5Ok) {
    sCPIME.spellingLength += sCPIME.input.count != 0;
    return kRn5Ok;
  }
  RN5ClearOneSymb(&sCPIME.input);
  RN5Status rebuilt = BuildChineseList();
  if (rebuilt != kRn5Ok) {
    RN5ClearAllSymbs(&sCPIME.input);
    rebuilt = BuildChineseList();
  }
  if (EndsWithPath() && prefix != kCpNoTracePrefix) RN5CPSetActivePrefix(&sCPIME.ling, prefix);
  return drawn ? status : rebuilt;
}

void PYM_CHN_ProcessBackspace() {
  EndMultitapWhenDue();
  if (sCPIME.spellingLength == 0) return;
  uint8_t prefix = kCpNoPrefix;
  if (RN5CPGetActivePrefixIndex(&sCPIME.ling, &prefix) == kRn5Ok && prefix != kCpNoPrefix) {
    RN5CPClearActivePrefix(&sCPIME.ling);
  }

  uint8_t selected = 0;
  RN5Status status = RN5CPGetSelection(&sCPIME.ling, nullptr, nullptr, &selected);
  if (status != kRn5Ok && status != kRn5HistoryEmpty) return;
  status = selected != 0 ? RN5CPUnselectPhrase(&sCPIME.ling) : RN5ClearOneSymb(&sCPIME.input);
  if (status == kRn5NothingToRemove) return PYM_CHN_Reset();
  if (status != kRn5Ok) return;
  BuildChineseList();
  // A component alone counts as nothing typed until its spelling is read again.
  const RN5SymbRecord& first = sCPIME.input.symbols[0];
  if (sCPIME.ling.inputMode == kCpStroke && sCPIME.input.count == 1 &&
      RN5CPIsComponent(&sCPIME.ling, first.alternatives[0].lower[0]) != 0) {
    sCPIME.spellingLength = 0;
  }
}

void PYM_CHN_Reset() {
  EndMultitapWhenDue();
  sCPIME.spellingLength = 0;
  std::memset(sCPIME.prefix, 0, sizeof(sCPIME.prefix));
  std::memset(sCPIME.spelling, 0, sizeof(sCPIME.spelling));
  RN5ClearAllSymbs(&sCPIME.input);
  RN5CPClearContext(&sCPIME.ling);
  sCPIME.phrase = {};
}
