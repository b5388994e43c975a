// Starts the Chinese engine, and chooses its database, input mode and keyboard.
#include <cstring>
#include <iterator>

#include "bridge/chinese/categories.h"
#include "bridge/chinese/instance.h"
#include "bridge/files/databases.h"
#include "bridge/touch/trace_keyboard.h"
#include "engine/chinese/database/ldb.h"
#include "engine/chinese/list/candidates.h"
#include "engine/chinese/state/context.h"
#include "engine/chinese/system.h"
#include "engine/core/layouts/builtin_keyboards.h"
#include "engine/core/layouts/xml_keyboard.h"

ChineseInstance sCPIME;

namespace {

uint16_t RN5XmlLayoutWidth;
uint16_t RN5XmlLayoutHeight;

constexpr struct {
  uint32_t engineMode;
  uint32_t keyboard;  // without the keypad
} kModes[] = {
    {kCpBopomofo, kBopomofoKeyboard},         {kCpPinyin, kPinyinKeyboard},  {kCpStroke, kChineseKeypad},
    {kCpDoublePinyin, kDoublePinyinKeyboard}, {kCpCangjie, kPinyinKeyboard}, {kCpQuickCangjie, kPinyinKeyboard},
};

RN5Status ReadKeyboard(RN5KDBInfo* keyboard, uint32_t number, uint16_t page) {
  constexpr struct {
    uint32_t number;
    const RN5KeyboardText& layout;
  } kLayouts[] = {{kPinyinKeyboard, pinyinDB},
                  {kChineseKeypad, padDB},
                  {kBopomofoKeyboard, bpmfDB},
                  {kDoublePinyinKeyboard, doublepinyinDB}};
  for (const auto& [known, layout] : kLayouts) {
    if (known != number) continue;
    return RN5KDB_Load_XmlKDB(keyboard, RN5XmlLayoutWidth, RN5XmlLayoutHeight, page, layout.text, layout.length,
                              nullptr, nullptr, nullptr);
  }
  return kNotServed;
}

RN5Status StartKeyboard(uint32_t number) {
  return RN5KDB_Init(&sCPIME.keyboard, &sCPIME.input, number, 0, 0, 0, ReadKeyboard, nullptr, nullptr);
}

RN5Status ChangeKeyboard(uint32_t number) {
  RN5KDB_SetKdbNum(&sCPIME.keyboard, number, 0, 0, 0);
  return StartKeyboard(number);
}

// A syllable may be typed as its initial alone; the engine forgets that with a new database or mode.
void ApplyPartialSpelling() {
  const uint32_t mode = sCPIME.ling.inputMode;
  const uint32_t option = mode == kCpBopomofo ? kCpOptionPartialBopomofo : kCpOptionPartialSpell;
  if (mode == kCpDoublePinyin || !HasOption(&sCPIME.ling, option)) RN5CPSetPartialSpell(&sCPIME.ling);
}

RN5Status EnterMode(uint32_t mode, bool keypad) {
  RN5Status status = SetUpChineseKeyboard(mode, keypad);
  if (status == kRn5Ok) status = RN5ClearAllSymbs(&sCPIME.input);
  if (status == kRn5Ok) sCPIME.mode = mode;
  return status;
}

// Makes keyboard and mode follow the one that the engine chose for a database.
RN5Status FollowEngineMode() {
  uint32_t mode = 0;
  while (mode < std::size(kModes) && kModes[mode].engineMode != sCPIME.ling.inputMode) ++mode;
  if (mode == std::size(kModes)) {
    mode = kJavaBopomofo;
    RN5CPSetInputMode(&sCPIME.ling, kCpBopomofo);
  }
  const RN5Status status = EnterMode(mode, mode == kJavaStroke);
  ApplyPartialSpelling();
  return status;
}

// A dictionary of the last database doesn't fit the new one, and the engine says so; the database is ready all the
// same.
bool IsLoaded(RN5Status status) {
  return status == kRn5Ok || status == kRn5UserDictionaryMismatch || status == kRn5MakerDictionaryMismatch ||
         status == kRn5DictionaryLanguage;
}

// For a trace or a tap: gives up the last symbol, then all, when nothing comes of them.
RN5Status CHN_BuildSpell() {
  RN5Status status = BuildChineseList();
  if (status != kRn5ListStale) return status;
  status = BuildChineseList();
  if (status == kRn5Ok) return status;
  RN5ClearOneSymb(&sCPIME.input);
  status = BuildChineseList();
  if (status == kRn5Ok) return status;
  RN5ClearAllSymbs(&sCPIME.input);
  return BuildChineseList();
}

bool CyclesLetters() { return CHN_IsInMode(kJavaCangjie) || CHN_IsInMode(kJavaQuickCangjie); }

constexpr TypingLanguage kTyping = {&sCPIME.input, CHN_BuildSpell, CyclesLetters, nullptr};

void LeaveDatabase() {
  KeepUserPhrases();
  FreeAllXCatDBs(&sCPIME.ling);
  _RN5CPLdbForget(&sCPIME.ling);
}

}  // namespace

RN5Status PYM_CHN_Init() {
  std::memset(static_cast<void*>(&sCPIME), 0, sizeof(sCPIME));
  setLDBFreeFunc(kDbMainland, LeaveDatabase);
  if (const RN5Status status = RN5CPSysInit(&sCPIME.ling, &sCPIME.input, nullptr)) return status;
  initTraceAWLingInfo(&sCPIME.input);
  if (const RN5Status status = StartKeyboard(kPinyinKeyboard)) return status;
  sCPIME.ling.read = RN5CDBReadData;
  AllocateDictionaries();
  return kRn5Ok;
}

void PYM_CHN_Exit() {
  PYM_CHN_Reset();
  FreeAllXCatDBs(&sCPIME.ling);
  PYM_TRACE_Exit();
  FreeMakerDictionaries();
}

bool CHN_IsInMode(uint32_t mode) {
  if (mode == kJavaTrace) return sCPIME.mode == kJavaTrace;
  return mode < std::size(kModes) && sCPIME.mode == mode && sCPIME.ling.inputMode == kModes[mode].engineMode;
}

RN5Status SetUpChineseKeyboard(uint32_t mode, bool keypad) {
  if (mode >= std::size(kModes)) return kRn5Ok;  // traces are drawn over the keyboard that is there
  const uint32_t wanted = keypad ? kChineseKeypad : kModes[mode].keyboard;
  const bool multitap = keypad && (mode == kJavaCangjie || mode == kJavaQuickCangjie);
  uint32_t number = 0;
  uint32_t secondary = 0;
  RN5Status status = RN5KDB_GetKdbNum(&sCPIME.keyboard, &number, &secondary);
  if (number != wanted) status = ChangeKeyboard(wanted);
  const bool inMultitap = (sCPIME.keyboard.mode & kModeMultitap) != 0;
  if (multitap && !inMultitap) return RN5KDB_SetMultiTapMode(&sCPIME.keyboard, 1, 0);
  if (!multitap && inMultitap) return RN5KDB_SetAmbigMode(&sCPIME.keyboard, 0, 0);
  return status;
}

RN5Status PYM_CHN_SetLanguage(int32_t database, bool force) {
  EndMultitapWhenDue();
  const bool ready = IsReady(&sCPIME.ling);
  if (!force && ready && !IsChineseDatabase(database)) return kRn5DatabaseNumber;

  RN5Status status = kRn5Ok;
  if (force || !ready || database != ActiveDatabase()) {
    sCPIME.spellingLength = 0;
    // Before it is known whether another one can be read: afterwards no word could be exported.
    if (IsChineseDatabase(database)) LeaveDatabase();
    status = RN5CPLdbInit(&sCPIME.ling, static_cast<uint32_t>(database), sCPIME.ling.read);
    setTraceActive(&sCPIME.ling);
    if (!IsLoaded(status)) return status;
    status = FollowEngineMode();
  }
  AttachDictionaries(database);
  return status;
}

RN5Status PYM_CHN_SetInputMode(uint32_t mode, bool keypad) {
  EndMultitapWhenDue();
  if (mode == kJavaTrace) {
    sCPIME.mode = mode;
    setTraceInfo(keypad ? kChineseKeypad : kPinyinKeyboard, kTyping, keypad);
    return kRn5Ok;
  }
  const bool known = mode < std::size(kModes);
  RN5Status status = known ? kRn5Ok : kRn5Failed;
  if (known) {
    if (kModes[mode].engineMode != sCPIME.ling.inputMode) {
      status = RN5CPSetInputMode(&sCPIME.ling, kModes[mode].engineMode);
    }
    if (status == kRn5Ok) status = EnterMode(mode, keypad);
    ApplyPartialSpelling();
  }
  const uint32_t traceKeyboard = keypad ? kChineseKeypad : known ? kModes[mode].keyboard : kPinyinKeyboard;
  setTraceInfo(traceKeyboard, kTyping, keypad);
  return status;
}

void PYM_CHN_SetXMLLayoutValue(uint16_t width, uint16_t height) {
  RN5XmlLayoutWidth = width;
  RN5XmlLayoutHeight = height;
  setKBDSize(width, height);
}

void PYM_CHN_DoublePY_SetSolution(uint32_t scheme) {
  EndMultitapWhenDue();
  sCPIME.doublePinyinScheme = scheme;
  uint32_t number = 0;
  uint32_t secondary = 0;
  if (RN5KDB_GetKdbNum(&sCPIME.keyboard, &number, &secondary) == kRn5Ok) ChangeKeyboard(number);
}

RN5Status PYM_CHN_EnableErrorCorrect(bool on) {
  EndMultitapWhenDue();
  return on ? RN5KDB_SetRegionalMode(&sCPIME.keyboard) : RN5KDB_SetDiscreteMode(&sCPIME.keyboard);
}

RN5Status BuildChineseList() { return RN5CPBuildSelectionList(&sCPIME.ling, nullptr); }

RN5Status StartChineseInput() {
  sCPIME.spellingLength = 0;
  RN5ClearAllSymbs(&sCPIME.input);
  BuildChineseList();
  return RN5CPClearContext(&sCPIME.ling);
}
