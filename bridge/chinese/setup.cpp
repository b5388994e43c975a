// Starts the Chinese engine, and chooses its database and input mode.
#include <cstring>

#include "bridge/chinese/categories.h"
#include "bridge/chinese/dictionaries.h"
#include "bridge/chinese/keyboard.h"
#include "bridge/files/databases.h"
#include "bridge/touch/trace_keyboard.h"
#include "engine/chinese/database/ldb.h"
#include "engine/chinese/system.h"

namespace {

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
  while (mode < std::size(kChineseModes) && kChineseModes[mode].engineMode != sCPIME.ling.inputMode) ++mode;
  if (mode == std::size(kChineseModes)) {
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

constexpr TypingLanguage kTyping = {&sCPIME.input, CHN_BuildSpell, IsInCangjie, EndMultitapWhenDue};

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
  if (const RN5Status status = StartChineseKeyboard(kPinyinKeyboard)) return status;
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
  const bool known = mode < std::size(kChineseModes);
  RN5Status status = known ? kRn5Ok : kRn5Failed;
  if (known) {
    if (kChineseModes[mode].engineMode != sCPIME.ling.inputMode) {
      status = RN5CPSetInputMode(&sCPIME.ling, kChineseModes[mode].engineMode);
    }
    if (status == kRn5Ok) status = EnterMode(mode, keypad);
    ApplyPartialSpelling();
  }
  const uint32_t traceKeyboard = keypad ? kChineseKeypad : known ? kChineseModes[mode].keyboard : kPinyinKeyboard;
  setTraceInfo(traceKeyboard, kTyping, keypad);
  return status;
}
