#include "bridge/alpha/korean.h"

#include <algorithm>

#include "base/clear.h"
#include "bridge/files/databases.h"
#include "bridge/touch/builtin_keyboard.h"
#include "bridge/touch/trace_keyboard.h"
#include "engine/alpha/choice/word_choice.h"
#include "engine/alpha/database/image.h"
#include "engine/alpha/korean/input.h"
#include "engine/alpha/korean/jamo.h"
#include "engine/alpha/korean/list.h"
#include "engine/alpha/korean/system.h"
#include "engine/alpha/korean/words.h"
#include "engine/core/input/key_input.h"
#include "engine/core/layouts/builtin_keyboards.h"
#include "platform/one_shot_timer.h"

namespace {

constexpr uint16_t kDictionarySize = 20480;

struct {
  RN5KDBInfo keyboard;
  RN5WordSymbInfo input;
  RN5KHangul composed;  // the last text, for taking units out of the input
  uint8_t candidateCount;
  uint8_t defaultIndex;
  uint8_t prediction;
  uint8_t candidatesComplete;  // a tap or trace left no input, but words that may follow
  uint8_t modeWaits;           // changed within a word
  RN5KLingInfo ling;
} g_KoreanIME;

// Words in the engine's own form. Java keeps it between two runs.
HeapBlock& m_pacKoreanLingUdb = Lasting<HeapBlock>();
uint16_t m_pacKoreanLingUdbSize = kDictionarySize;

uint16_t PYMKORXmlLayoutWidth;
uint16_t PYMKORXmlLayoutHeight;

OneShotTimer keyTimer;

RN5Status ReadKeyboard(RN5KDBInfo* keyboard, uint32_t number, uint16_t page) {
  return ReadBuiltinKeyboard(keyboard, number, page, PYMKORXmlLayoutWidth, PYMKORXmlLayoutHeight);
}

bool UsesKeypad() { return g_KoreanIME.keyboard.primaryNumber == kKoreanKeypad; }

// What a mode asks of the engine: the keys that words are made of, and how they are taken back. A word keeps both.
RN5Status FollowMode() {
  const bool keypad = UsesKeypad();
  const RN5Status scheme = keypad ? RN5KEnableTrikey(&g_KoreanIME.ling) : RN5KDisableTrikey(&g_KoreanIME.ling);
  const RN5Status deletion = keypad || g_KoreanIME.prediction ? RN5KEnableFullHangulDeletion(&g_KoreanIME.ling)
                                                              : RN5KDisableFullHangulDeletion(&g_KoreanIME.ling);
  g_KoreanIME.modeWaits = g_KoreanIME.input.count != 0;
  return deletion != kRn5Ok ? deletion : scheme;
}

// With the last of its keys goes the word that a new mode waits for.
RN5Status AfterRemoval(RN5Status status) {
  if (g_KoreanIME.modeWaits && g_KoreanIME.input.count == 0) FollowMode();
  return status;
}

RN5Status BuildList() {
  uint16_t commandCode = 0;
  return RN5KBuildSelectionList(&g_KoreanIME.ling, &g_KoreanIME.candidateCount, &g_KoreanIME.defaultIndex,
                                &commandCode);
}

// After a choice the list is another one, and so is what it preselects.
void RenewList() {
  const RN5AWCandWord* word = nullptr;
  if (RN5AWSelLstGetWord(&g_KoreanIME.ling.ling, &word, 0) == kRn5ListStale) BuildList();
}

// ---- The second after a consonant of the keypad, in which its key changes it ----

// The keyboard whose key still changes the last symbol, null when there is none: the built-in one or that of taps,
// which Java may describe anew within a word.
RN5KDBInfo* PendingKeyboard() {
  for (RN5KDBInfo* keyboard : {KeyboardOfTaps(&g_KoreanIME.input), &g_KoreanIME.keyboard}) {
    if (keyboard && _RN5KDB_IsKeyPending(keyboard)) return keyboard;
  }
  return nullptr;
}

bool IsVowelStroke(uint16_t letter) { return letter == kJamoDot || letter == kJamoUpright || letter == kJamoFlat; }

// A stroke has none: pressed again it is another one, also where its key has a digit.
void StartSecondOfKey() {
  RN5KDBInfo* const keyboard = PendingKeyboard();
  if (!keyboard) return;
  const RN5SymbRecord& last = g_KoreanIME.input.symbols[g_KoreanIME.input.count - 1];
  if (IsVowelStroke(last.alternatives[0].lower[0])) {
    RN5KDB_TimeOut(keyboard);
  } else {
    StartOneShotTimer(&keyTimer);
  }
}

// A path is read as a word also where letters are only put together.
bool IsReadAsWord() { return g_KoreanIME.prediction || _RN5WordSymbHasFlaggedSymb(&g_KoreanIME.input); }

// For a trace or a tap: gives up symbols until something comes of the rest.
RN5Status KOR_BuildSpell() {
  StartSecondOfKey();
  g_KoreanIME.candidatesComplete = 0;
  if (!IsReadAsWord()) return kRn5Ok;
  RN5Status status = BuildList();
  while (status != kRn5Ok || g_KoreanIME.candidateCount == 0) {
    if (g_KoreanIME.input.count == 0) {
      g_KoreanIME.candidatesComplete = status == kRn5Ok;
      return status;
    }
    AfterRemoval(RN5ClearOneSymb(&g_KoreanIME.input));
    status = BuildList();
  }
  g_KoreanIME.candidatesComplete = g_KoreanIME.input.count == 0;
  return kRn5Ok;
}

int32_t NumberOfDatabase(bool keypad) { return keypad ? kDbKoreanKeypad : kDbKorean; }
RN5Status ReadDatabase(bool keypad) {
  return RN5KLdbInit(&g_KoreanIME.ling, RN5KorLdbReadData, static_cast<uint32_t>(NumberOfDatabase(keypad)), 0);
}
void LeaveDatabase() { _RN5AWLdbForget(&g_KoreanIME.ling.ling); }

// 끈 and ㅅ become 끊 when the key is pressed again, so a text that ends so isn't done with 끈.
void CountPendingConsonant(RN5KHangul* hangul) {
  if (!PendingKeyboard() || hangul->length == 0 || hangul->completeLength == 0) return;
  uint16_t last = hangul->text[hangul->length - 1];
  RN5KCompatibilityJamoToJamo(&last, 1);
  if (IsConsonantKey(last)) --hangul->completeLength;
}

// The input was put together anew. The key that is being pressed still changes its last symbol.
void GoOnWithKey(RN5KDBInfo* keyboard, const RN5SymbRecord& last) {
  g_KoreanIME.input.symbols[g_KoreanIME.input.count - 1] = last;
  keyboard->multitap.inputLength = g_KoreanIME.input.count;
}

void BindDictionary() { RN5KRUDBInit(&g_KoreanIME.ling, m_pacKoreanLingUdb.get(), m_pacKoreanLingUdbSize, nullptr); }

}  // namespace

void EndKoreanKeyWhenDue() {
  if (!OneShotTimerRang(&keyTimer) || !UsesKeypad()) return;
  RN5KDB_TimeOut(&g_KoreanIME.keyboard);
  RN5KDB_TimeOut(KeyboardOfTaps(&g_KoreanIME.input));
}

RN5Status PYM_KOR_Init() {
  setLDBFreeFunc(kDbKoreanKeypad, LeaveDatabase);
  if (const RN5Status status = RN5KSysInit(&g_KoreanIME.ling, &g_KoreanIME.input, nullptr)) return status;
  if (!m_pacKoreanLingUdb) {
    m_pacKoreanLingUdb = NewBlock(kDictionarySize);
    m_pacKoreanLingUdbSize = kDictionarySize;
  }
  if (m_pacKoreanLingUdb) BindDictionary();

  RN5KDB_Init(&g_KoreanIME.keyboard, &g_KoreanIME.input, kKoreanKeyboard, 0, 0, 0, ReadKeyboard, nullptr, nullptr);
  RN5KDB_SetMultiTapMode(&g_KoreanIME.keyboard, 0, 0);

  RN5KEnableCompatibilityJamo(&g_KoreanIME.ling);
  RN5KEnableNextWordPrediction(&g_KoreanIME.ling, 1, 0);
  RN5KEnableFullHangulDeletion(&g_KoreanIME.ling);
  RN5KDisableInitialConsonantJoin(&g_KoreanIME.ling);
  const RN5Status status = RN5KSetExactInList(&g_KoreanIME.ling, 1);
  g_KoreanIME.candidatesComplete = g_KoreanIME.modeWaits = 0;
  g_KoreanIME.prediction = 1;
  return status;
}

void PYM_KOR_Exit() {
  PYM_KOR_FreeUdbBuf();
  ClearAllBut(&g_KoreanIME, g_KoreanIME.ling.cmn.keptCodes);
}

// The database of the keyboard, whose mode could not be entered before there was any. A word keeps the keys that it was
// begun with, and so does a keyboard whose own database can't be read.
RN5Status PYM_KOR_SetLanguage(bool force) {
  const bool inForce = g_KoreanIME.ling.trikey;
  g_KoreanIME.modeWaits = g_KoreanIME.input.count != 0;
  const bool keypad = g_KoreanIME.modeWaits ? inForce : UsesKeypad();
  const bool ready = g_KoreanIME.ling.ling.ldbMarker == kRn5InitMarker;
  if (!force && ready && ActiveDatabase() == NumberOfDatabase(keypad)) return kRn5Ok;
  const RN5Status status = ReadDatabase(keypad);
  return status != kRn5Ok && keypad != inForce ? ReadDatabase(inForce) : status;
}

RN5Status PYM_KOR_SetInputMode(uint8_t prediction, bool keypad) {
  EndKoreanKeyWhenDue();
  RN5SetLocale(&g_KoreanIME.input, kKoLanguage);
  const uint32_t number = keypad ? kKoreanKeypad : kKoreanKeyboard;
  RN5KDB_SetKdbNum(&g_KoreanIME.keyboard, number, 0, number, 0);
  keypad ? RN5KDB_SetMultiTapMode(&g_KoreanIME.keyboard, 0, 0) : RN5KDB_SetAmbigMode(&g_KoreanIME.keyboard, 0, 0);
  g_KoreanIME.prediction = prediction;
  const RN5Status status = FollowMode();
  setTraceInfo(number, {&g_KoreanIME.input, KOR_BuildSpell, [] { return true; }, EndKoreanKeyWhenDue}, keypad);
  return status;
}

void PYM_KOR_SetXMLLayoutValue(uint16_t width, uint16_t height) {
  PYMKORXmlLayoutWidth = width;
  PYMKORXmlLayoutHeight = height;
  setKBDSize(width, height);
}

RN5Status PYM_KOR_AddOneChar(uint16_t letter) {
  EndKoreanKeyWhenDue();
  RN5KCompatibilityJamoToJamo(&letter, 1);
  uint16_t functionKey = 0;
  const RN5Status status = RN5KDB_ProcessKeyBySymbol(&g_KoreanIME.keyboard, letter, 0, kAcceptDefault, &functionKey, 0);
  StartSecondOfKey();
  return status == kRn5Ok && g_KoreanIME.prediction ? BuildList() : status;
}

RN5Status PYM_KOR_ProcessBackspace() {
  EndKoreanKeyWhenDue();
  if (!g_KoreanIME.prediction) {
    return g_KoreanIME.input.count == 0 ? kRn5Ok : AfterRemoval(RN5KClearOneSymb(&g_KoreanIME.ling));
  }
  g_KoreanIME.candidatesComplete = 0;
  if (g_KoreanIME.input.count == 0) {
    g_KoreanIME.candidateCount = 0;
    return kRn5Ok;
  }
  AfterRemoval(RN5KClearOneSymb(&g_KoreanIME.ling));
  return BuildList();
}

RN5Status PYM_KOR_Reset() {
  EndKoreanKeyWhenDue();
  return AfterRemoval(RN5KClearAllSymbs(&g_KoreanIME.ling));
}

RN5Status PYM_KOR_SetShift() {
  return g_KoreanIME.input.inputFlags & kFlagShift ? kRn5Ok : RN5SetShift(&g_KoreanIME.input);
}
RN5Status PYM_KOR_SetUnShift() { return RN5SetUnShift(&g_KoreanIME.input); }

RN5Status PYM_KOR_GetPhrase(uint32_t index, uint16_t* text, uint32_t* length, bool listed) {
  *length = 0;
  RN5Status status = kRn5Ok;
  RN5KHangul hangul = {};
  if (listed || IsReadAsWord()) {
    if (!listed) g_KoreanIME.composed = {};  // a word doesn't tell what its units are made of
    if (!listed && g_KoreanIME.input.count == 0 && !g_KoreanIME.candidatesComplete) return kRn5NothingToRemove;
    RenewList();
    uint32_t units = 0;
    status = RN5KGetHangul(&g_KoreanIME.ling, index & 0xFF, hangul.text, kKoMaxKeys, &units, nullptr);
    hangul.length = static_cast<uint16_t>(units);
  } else {
    status = RN5KBuildHangul(&g_KoreanIME.ling, &hangul);
    CountPendingConsonant(&hangul);
    g_KoreanIME.composed = hangul;
    if (index > 0) status = kRn5Failed;
  }
  if (status == kRn5Failed || status == kRn5IndexPastEnd) {
    g_KoreanIME.candidatesComplete = 0;
    return status;
  }
  std::copy_n(hangul.text, hangul.length, text);
  *length = hangul.length;
  text[hangul.length] = 0;
  return status;
}

// Selecting an entry changes the list, so its text is fetched first.
RN5Status PYM_KOR_ChoosePhrase(uint32_t index) {
  uint16_t text[kKoMaxKeys];
  uint32_t length = 0;
  RenewList();
  if (const RN5Status status = RN5KGetHangul(&g_KoreanIME.ling, index & 0xFF, text, kKoMaxKeys, &length, nullptr)) {
    return status;
  }
  RN5KSelectHangul(&g_KoreanIME.ling, index & 0xFF, 0);
  return RN5KNoteHangulDone(&g_KoreanIME.ling, text, length);
}

// Letters that are only put together make one text, whatever list stood there before.
uint8_t PYM_KOR_DefaultIndex() {
  if (!IsReadAsWord()) return 0;
  RenewList();
  return g_KoreanIME.defaultIndex;
}

uint32_t PYM_KOR_CompleteLength() { return g_KoreanIME.composed.completeLength; }

RN5Status PYM_KOR_DeletePreSyms(int32_t count) {
  EndKoreanKeyWhenDue();
  const RN5KHangul& composed = g_KoreanIME.composed;
  const uint32_t units = count < 0 ? composed.completeLength : std::min<uint32_t>(count, composed.length);
  uint32_t taken = 0;
  for (uint32_t i = 0; i < units; ++i) taken += composed.keyCounts[i];

  RN5SymbWord keys = {};
  RN5GetExactWord(&g_KoreanIME.input, &keys, nullptr, nullptr);
  if (taken >= keys.length) return PYM_KOR_Reset();
  RN5KDBInfo* const pending = PendingKeyboard();
  const RN5SymbRecord last = g_KoreanIME.input.symbols[pending ? g_KoreanIME.input.count - 1 : 0];
  RN5Status status = RN5KClearAllSymbs(&g_KoreanIME.ling);
  for (uint32_t i = taken; i < keys.length; ++i) {
    status = RN5AddExplicitSymb(&g_KoreanIME.input, keys.symbols[i], 0, kShiftNone, kAcceptDefault);
  }
  if (pending && status == kRn5Ok) GoOnWithKey(pending, last);
  return status;
}

RN5Status PYMKORDecodeHangul(const uint16_t* text, uint32_t length, RN5SymbWord* jamo) {
  return RN5KDecodeHangul(&g_KoreanIME.ling, text, length, jamo, g_KoreanIME.ling.trikey);
}

RN5Status PYMKORFillContext(const uint16_t* text, uint32_t length) {
  return RN5KFillContextBuffer(&g_KoreanIME.ling, text, length);
}

// ---- The user's words ----

// Before the start the engine takes nothing; it will find the dictionary then.
RN5Status PYM_KOR_InitUdb(Bytes image) {
  if (image.empty()) return kRn5NotAttached;
  PYM_KOR_FreeUdbBuf();
  m_pacKoreanLingUdb = NewBlock(kDictionarySize);
  if (!m_pacKoreanLingUdb) return kRn5TextBufferTooSmall;
  std::copy_n(image.data(), std::min<size_t>(image.size(), kDictionarySize), m_pacKoreanLingUdb.get());
  m_pacKoreanLingUdbSize = kDictionarySize;
  BindDictionary();
  return kRn5Ok;
}

void PYM_KOR_FreeUdbBuf() {
  RN5KRUDBInit(&g_KoreanIME.ling, nullptr, 0, nullptr);
  m_pacKoreanLingUdb.reset();
  m_pacKoreanLingUdbSize = 0;
}

RN5Status KOR_ExportUdb(const char* path) {
  return SaveFile(typingCalls, path, [](std::string* words) {
    if (!m_pacKoreanLingUdb) return kRn5Failed;
    words->assign(m_pacKoreanLingUdb.get(), m_pacKoreanLingUdb.get() + m_pacKoreanLingUdbSize);
    return kRn5Ok;
  });
}
