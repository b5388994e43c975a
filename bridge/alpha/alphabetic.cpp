#include "bridge/alpha/alphabetic.h"

#include <algorithm>
#include <utility>

#include "base/clear.h"
#include "bridge/files/databases.h"
#include "bridge/touch/builtin_keyboard.h"
#include "bridge/touch/trace_keyboard.h"
#include "engine/alpha/choice/word_choice.h"
#include "engine/alpha/database/image.h"
#include "engine/alpha/database/languages.h"
#include "engine/alpha/learned/context_database.h"
#include "engine/alpha/learned/substitutions.h"
#include "engine/alpha/learned/user_dictionary.h"
#include "engine/alpha/learned/user_transfer.h"
#include "engine/alpha/list/builder.h"
#include "engine/alpha/setup/options.h"
#include "engine/alpha/setup/system.h"
#include "engine/core/input/key_input.h"
#include "engine/core/layouts/builtin_keyboards.h"
#include "engine/core/symbols/class.h"

namespace {

constexpr uint32_t kEnglish = 9;
constexpr uint8_t kListSize = 32;

enum Mode : uint32_t { kRegional = 6, kDiscrete = 7, kPhoneKeypad = 8 };

struct {
  RN5AWLingInfo ling;
  RN5WordSymbInfo input;
  RN5KDBInfo keyboard;
  alignas(4) uint8_t userDictionary[20480];
  alignas(4) uint8_t contextDatabase[2048];
  alignas(4) uint8_t substitutionDatabase[10240];
  uint8_t candidateCount;
  uint8_t defaultIndex;
  uint16_t commandCode;
  uint8_t substitutionTakenBack;  // by a backspace that removed nothing yet
  RN5AWLingCmnInfo common;
} sAwIME;

// The user's words as they were loaded or last exported: what goes into a file when the dictionary itself is empty.
Image& gpExportedUdbBuf = Lasting<Image>();
bool gpExportedUdbWaits;  // loaded after the start: the dictionary doesn't have its words yet

uint16_t PYMENGXmlLayoutWidth;
uint16_t PYMENGXmlLayoutHeight;

RN5Status ReadKeyboard(RN5KDBInfo* keyboard, uint32_t number, uint16_t page) {
  return ReadBuiltinKeyboard(keyboard, number, page, PYMENGXmlLayoutWidth, PYMENGXmlLayoutHeight);
}

// A path is read on the keys that it was drawn over. A key that was pressed since has put the built-in ones in their
// place.
void BringBackDrawnKeys() {
  RN5KDBInfo* keyboard = KeyboardOfTaps(&sAwIME.input);
  if (!keyboard || !_RN5WordSymbHasFlaggedSymb(&sAwIME.input)) return;
  _RN5KDB_ReadPage(keyboard, keyboard->primaryNumber, keyboard->primaryPage, nullptr);
}

RN5Status BuildList() {
  BringBackDrawnKeys();
  return RN5AWSelLstBuild(&sAwIME.ling, &sAwIME.candidateCount, &sAwIME.defaultIndex, &sAwIME.commandCode);
}

// A shift key alone makes the list stale, though the input is as it was: the list is built again for whoever asks.
RN5Status ListedWord(uint32_t index, const RN5AWCandWord** word) {
  const RN5Status status = RN5AWSelLstGetWord(&sAwIME.ling, word, index & 0xFF);
  if (status != kRn5ListStale) return status;
  BuildList();
  return RN5AWSelLstGetWord(&sAwIME.ling, word, index & 0xFF);
}

// For a trace or a tap: gives up the last symbol, then all, when nothing comes of them.
RN5Status ENG_BuildSpell() {
  if (BuildList() == kRn5Ok) return kRn5Ok;
  RN5ClearOneSymb(&sAwIME.input);
  if (BuildList() == kRn5Ok) return kRn5Ok;
  RN5ClearAllSymbs(&sAwIME.input);
  return BuildList();
}

// ---- Keys ----

bool BelongsToWords(uint16_t character) {
  constexpr uint16_t kFirstSurrogate = 0xD800, kLastPrivate = 0xF8FF;  // halves of emoji, and what has no meaning here
  if (IsApostrophe(character) || character == '-') return true;
  return RN5GetSymbolClass(character) == kSymbolLetter && !RN5IsFunctionKeySymbol(character) &&
         (character < kFirstSurrogate || character > kLastPrivate);
}

// What was drawn becomes the word that a space would take.
void SettleDrawnWord() {
  const RN5AWCandWord* preselected = nullptr;
  if (!_RN5WordSymbHasFlaggedSymb(&sAwIME.input) || ListedWord(sAwIME.defaultIndex, &preselected) != kRn5Ok) return;
  RN5SymbWord word = {};
  word.length = static_cast<uint16_t>(preselected->wordLen);
  std::copy_n(preselected->symbols, preselected->wordLen, word.symbols);
  RN5LockWord(&sAwIME.input, &word);
}

// A letter with an accent, or of another script, that Java's keyboard has and the built-in one doesn't.
void AddWithoutKey(uint16_t character) {
  constexpr uint8_t kWholeWeight = 255;
  SettleDrawnWord();  // no path leads over such a character
  RN5WordSymbInfo& input = sAwIME.input;
  const uint32_t shifted = input.inputFlags & kFlagShift ? kShiftOnce : kShiftNone;
  const uint32_t shift = input.inputFlags & kFlagCapsLock ? uint32_t{kShiftCapsLock} : shifted;
  const uint8_t wordSymbolsOnly = std::exchange(input.wordSymbolsOnly, uint8_t{0});  // an apostrophe is no letter
  const RN5Status status = RN5AddCustomSymbolSet(&input, &character, &kWholeWeight, 1, 0, shift, sAwIME.defaultIndex);
  input.wordSymbolsOnly = wordSymbolsOnly;
  if (status == kRn5Ok) input.inputFlags &= ~uint32_t{kFlagShift};
}

// ---- The user's words ----

bool HasWordsToExport(uint32_t* size) {
  uint32_t records = 0;
  RN5AWTUDBGetSize(&sAwIME.ling, size, &records);
  return *size != 0 && records != 0;
}

void ImportHeldWords() {
  uint16_t imported = 0;
  uint16_t skipped = 0;
  RN5AWTUDBImport(&sAwIME.ling, gpExportedUdbBuf.data.get(), static_cast<uint32_t>(gpExportedUdbBuf.size), nullptr,
                  &imported, &skipped);
  gpExportedUdbWaits = false;
}

// An image whose words still wait for the next start would be lost with it, so they join the dictionary first.
void ENG_ExportUdbToBuf() {
  if (gpExportedUdbWaits) ImportHeldWords();
  uint32_t size = 0;
  if (!HasWordsToExport(&size)) return;
  gpExportedUdbBuf = {NewBlock(size), 0};
  RN5AWExportState state = {};
  uint32_t written = 0;
  uint16_t records = 0;
  uint8_t* to = gpExportedUdbBuf.data.get();
  if (RN5AWTUDBExport(&sAwIME.ling, to, size, &written, nullptr, &state, &records) != kRn5Ok) gpExportedUdbBuf = {};
  if (gpExportedUdbBuf.data) gpExportedUdbBuf.size = written;
}

// The image still has the last word when that is deleted, and would bring it back. A record that says nothing takes its
// place.
void ForgetExportedWords() {
  constexpr uint8_t kNothing[3] = {};
  uint32_t size = 0;
  if (gpExportedUdbBuf.size != 0 && !HasWordsToExport(&size)) {
    gpExportedUdbBuf = CopyOf(Bytes(kNothing, sizeof(kNothing)));
  }
}

void LeaveDatabase() {
  ENG_ExportUdbToBuf();
  _RN5AWLdbForget(&sAwIME.ling);
}

}  // namespace

RN5Status PYM_ENG_Init() {
  ENG_ExportUdbToBuf();  // keeps the words of a service that is started again without an end
  ClearAllBut(&sAwIME, sAwIME.common.keptCodes);
  setLDBFreeFunc(kDbAlphabetic, LeaveDatabase);
  RN5AWSysInit(&sAwIME.ling, &sAwIME.common, &sAwIME.input, 1, kListSize, nullptr);
  RN5AWLdbInit(&sAwIME.ling, RN5EngLdbReadData);
  RN5AWRUDBInit(&sAwIME.ling, sAwIME.userDictionary, sizeof(sAwIME.userDictionary), nullptr);
  RN5AWCDBInit(&sAwIME.ling, sAwIME.contextDatabase, sizeof(sAwIME.contextDatabase), nullptr);
  RN5AWASDBInit(&sAwIME.ling, sAwIME.substitutionDatabase, sizeof(sAwIME.substitutionDatabase), nullptr);
  if (gpExportedUdbBuf.size != 0) ImportHeldWords();  // shortcuts, too

  RN5AWSetUDBDelayedReorder(&sAwIME.ling, 0, 0);
  RN5AWSetWordCompletionPoint(&sAwIME.ling, 2);
  RN5AWSetSpellCorrectionMode(&sAwIME.ling, 2, 0);
  RN5AWSetSelectionListMode(&sAwIME.ling, 2);

  RN5KDB_Init(&sAwIME.keyboard, &sAwIME.input, kEnglishKeyboard, 0, 0, 0, ReadKeyboard, nullptr, &sAwIME);
  RN5KDB_Validate(&sAwIME.keyboard, kEnglishKeyboard, ReadKeyboard);
  RN5KDB_Validate(&sAwIME.keyboard, kEnglishKeypad, ReadKeyboard);
  RN5KDB_SetRegionalMode(&sAwIME.keyboard);
  RN5KDB_SetAmbigMode(&sAwIME.keyboard, 0, 0);
  return RN5AWSetNextWordPrediction(&sAwIME.ling, 1, 0);
}

void PYM_ENG_Exit() {
  gpExportedUdbBuf = {};
  gpExportedUdbWaits = false;
  ClearAllBut(&sAwIME, sAwIME.common.keptCodes);
}

RN5Status PYM_ENG_SetLanguage(bool force) {
  const bool ready = sAwIME.ling.ldbMarker == kRn5InitMarker;
  if (!force && ready && ActiveDatabase() == kDbAlphabetic) return kRn5Ok;
  return RN5AWLdbSetLanguage(&sAwIME.ling, kEnglish, 0);
}

RN5Status PYM_ENG_SetInputMode(uint32_t mode, bool keypad) {
  uint16_t page = 0;
  uint16_t secondaryPage = 0;
  RN5Status status = RN5KDB_GetPageNum(&sAwIME.keyboard, &page, &secondaryPage);
  uint32_t number = kEnglishKeyboard;
  if (mode == kRegional || mode == kDiscrete) {
    RN5KDB_SetKdbNum(&sAwIME.keyboard, kEnglishKeyboard, page, 0, secondaryPage);
    status = mode == kRegional ? RN5KDB_SetRegionalMode(&sAwIME.keyboard) : RN5KDB_SetDiscreteMode(&sAwIME.keyboard);
  } else if (mode == kPhoneKeypad && keypad) {
    number = kEnglishKeypad;
    status = RN5KDB_SetKdbNum(&sAwIME.keyboard, kEnglishKeypad, page, 0, secondaryPage);
  }
  setTraceInfo(number, {&sAwIME.input, ENG_BuildSpell, nullptr, nullptr}, keypad);
  return status;
}

void PYM_ENG_SetXMLLayoutValue(uint16_t width, uint16_t height) {
  PYMENGXmlLayoutWidth = width;
  PYMENGXmlLayoutHeight = height;
  setKBDSize(width, height);
}

RN5Status PYM_ENG_AddOneChar(uint16_t character) {
  uint16_t functionKey = 0;
  const bool typesItself = sAwIME.keyboard.primaryNumber == kEnglishKeyboard && BelongsToWords(character);
  const RN5Status pressed =
      RN5KDB_ProcessKeyBySymbol(&sAwIME.keyboard, character, 0, sAwIME.defaultIndex, &functionKey, typesItself);
  if (pressed == kRn5NoKey && typesItself) AddWithoutKey(character);
  const RN5Status status = BuildList();
  sAwIME.substitutionTakenBack = 0;
  return status;
}

RN5Status PYM_ENG_ProcessBackspace() {
  if (sAwIME.input.count == 0) {
    sAwIME.candidateCount = 0;
    return kRn5Ok;
  }
  const RN5AWCandWord* word = nullptr;
  ListedWord(sAwIME.defaultIndex, &word);
  if (!sAwIME.substitutionTakenBack && word && word->substLen != 0) {
    sAwIME.substitutionTakenBack = 1;
    return kRn5Ok;
  }
  sAwIME.substitutionTakenBack = 0;
  RN5ClearOneSymb(&sAwIME.input);
  return BuildList();
}

RN5Status PYM_ENG_Reset() { return RN5ClearAllSymbs(&sAwIME.input); }

RN5WordSymbInfo* PYM_ENG_Input() { return &sAwIME.input; }

uint8_t PYM_ENG_DefaultIndex() { return sAwIME.defaultIndex; }

RN5Status PYM_ENG_GetPhrase(uint32_t index, const RN5AWCandWord** word) {
  *word = nullptr;
  return sAwIME.candidateCount == 0 ? kRn5NothingToRemove : ListedWord(index, word);
}

RN5Status PYM_ENG_ChoosePhrase(uint32_t index) {
  const RN5AWCandWord* chosen = nullptr;
  if (const RN5Status status = ListedWord(index, &chosen)) return status;
  const RN5AWCandWord word = *chosen;  // selecting it may change the list
  RN5AWSelLstSelWord(&sAwIME.ling, index & 0xFF, 0);
  RN5AWNoteWordDone(&sAwIME.ling, word.symbols, word.wordLen, word.wordLen);
  if (sAwIME.input.count == 0) sAwIME.input.inputFlags &= ~uint32_t{kFlagShift};  // the foretold word took the capital
  RN5ClearAllSymbs(&sAwIME.input);
  return BuildList();
}

RN5Status PYM_ENG_PostShift(uint32_t mode) {
  const auto shift = [mode] {
    return RN5AWSelLstPostShift(&sAwIME.ling, mode, &sAwIME.candidateCount, &sAwIME.defaultIndex);
  };
  const RN5Status status = shift();
  return status == kRn5ListStale && BuildList() == kRn5Ok ? shift() : status;
}

RN5Status PYM_ENG_DelUDBPhrase(uint32_t index) {
  uint16_t count = 0;
  RN5AWUDBGetWordCount(&sAwIME.ling, &count);
  if (count < 1) return kRn5NothingToRemove;
  const RN5AWCandWord* word = nullptr;
  if (const RN5Status status = ListedWord(index, &word)) return status;
  const bool foretold = word->sourceTag == kAwFromContext;  // the user's or the database's
  if (word->sourceTag != kAwFromUser && !foretold) return kRn5Ok;
  if (gpExportedUdbWaits) ImportHeldWords();  // it may be among these, too
  const RN5Status status = RN5AWUDBDeleteWord(&sAwIME.ling, word->symbols, word->wordLen);
  if (status == kRn5Ok) ForgetExportedWords();
  if (status != kRn5Ok && !(foretold && status == kRn5NoWord)) return status;  // the database's is just not foretold
  BuildList();  // the old one still offers the word, and taking it would teach it again
  return kRn5Ok;
}

bool PYM_ENG_Load_ExportUdb(Bytes image) {
  if (image.empty()) return true;
  gpExportedUdbBuf = CopyOf(image);
  gpExportedUdbWaits = gpExportedUdbBuf.data != nullptr;
  return gpExportedUdbWaits;
}

RN5Status ENG_ExportUdbToFile(const char* path) {
  return SaveFile(typingCalls, path, [](std::string* words) {
    ENG_ExportUdbToBuf();
    if (gpExportedUdbBuf.size == 0) return kRn5Failed;
    words->assign(gpExportedUdbBuf.data.get(), gpExportedUdbBuf.data.get() + gpExportedUdbBuf.size);
    return kRn5Ok;
  });
}
