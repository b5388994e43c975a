// The current input of one keyboard: up to 64 symbols, each with the characters it may stand for.
//
// Keyboards append symbols (a key, a tap, a trace); the word engines read them and turn them into candidates.
// Engines attach themselves to a slot of the buffer, and every change of the input is written into the change
// block at the head of their records, so that they know what of their lists still holds.
// The caller owns the record; it is plain memory, zero before RN5WordSymbInit.
//
// This room holds the buffer and what works on it without a keyboard at hand: adding and removing symbols, its options,
// the start of sentences, the touch model. The buffer carries a copy of the current page (keyboard_page.h) for them.
// Where pages come from is said in keyboards/keyboard.h, how keys and taps become symbols in input/key_input.h.
#pragma once

#include <cstdint>

#include "engine/core/buffer/keyboard_page.h"
#include "engine/core/symbols/status.h"

struct RN5KDBInfo;
struct RN5KeylearnData;
struct RN5WordSymbInfo;

constexpr uint32_t kMaxInputSymbols = 64;
constexpr uint32_t kMaxAlternatives = 16;  // of a symbol
constexpr uint32_t kMaxForms = 16;         // of an alternative
constexpr uint16_t kNoPosition = 0xFFFF;   // the symbol came from no tap
constexpr uint8_t kAcceptDefault = 255;    // accept index: the list's default candidate
constexpr uint32_t kMaxStoredTracePoints = 250;

// ---- What the buffer tells the engines ----

// Heads every linguistic record that is attached to a buffer: RN5AWLingCmnInfo, RN5CPLingInfo, RN5KLingInfo.
struct RN5LingChange {
  uint8_t inputReplaced;  // by a word that was taken back; also: the language changed
  uint8_t dirty;          // an option changed: the list is stale and must be built again
  uint8_t changed;        // the input changed
  uint8_t symbolChanged[kMaxInputSymbols];
  uint8_t symbolLocked[kMaxInputSymbols];
};
static_assert(sizeof(RN5LingChange) == 131);

constexpr uint32_t kModuleSlots = 6;
enum RN5ModuleSlot : uint32_t {
  kSlotAlpha = 0,
  kSlotSecondAlpha = 1,  // when the first one belongs to another alphabetic record
  kSlotChinese = 2,
  kSlotKorean = 4,
};

// A word and how many of its last symbols were completed, not typed.
struct RN5SymbWord {
  uint16_t length;
  uint16_t completionLength;
  uint16_t symbols[kMaxInputSymbols];
};

// What the buffer must know of an alphabetic engine's list to accept a candidate before the next symbol.
struct RN5AlphaList {
  uint8_t mode;
  uint8_t defaultIndex;
  uint8_t selectedIndex;
  uint16_t count;
  uint32_t language;
  RN5SymbWord word;  // of the candidate asked for; length 0 past the list
};
// Set by the alphabetic engine when it takes a slot; null as long as none is attached.
using RN5ReadAlphaList = void (*)(const RN5LingChange* module, uint32_t index, RN5AlphaList* out);

// ---- A symbol ----

enum RN5InputKind : uint32_t {
  kInputKey = 0,
  kInputRegional = 1,  // a tap that may have meant a neighbouring key
  kInputMultitap = 3,
  kInputReserved = 4,  // no keyboard gives it; the word engines know it
  kInputExplicit = 5,
  kInputStringKey = 6,  // one character of a string key
};

enum RN5ShiftState : uint32_t { kShiftNone = 0, kShiftOnce = 1, kShiftCapsLock = 2 };

// The kinds of keys (RN5KDBKeyKind) and one more, for explicit symbols that are no text.
constexpr uint8_t kSymbolKindOther = 7;

enum RN5WordMark : uint8_t { kMarkNone = 0, kMarkLockedWord = 1, kMarkCandidate = 2 };

// In place of an alternative's flag: the symbol gives no exact word.
constexpr uint8_t kNoExactForm = 0xFF;

enum RN5AltSource : uint8_t { kSourceKey = 1, kSourceSecondary = 2 };

// The characters that one key gives. Form i of `upper` is the other case of form i of `lower`.
struct RN5SymbAlt {
  uint16_t lower[kMaxForms];
  uint16_t upper[kMaxForms];
  uint8_t weight;  // the key's share of the tap in 255ths
  uint8_t formCount;
  uint8_t kindDiffers;  // the key is of another kind than the best one; or kNoExactForm
  uint8_t source;       // RN5AltSource
};

struct RN5SymbRecord {
  RN5SymbAlt alternatives[kMaxAlternatives];
  uint16_t lockedSymbol;  // fixed by RN5LockWord
  uint32_t inputKind;     // RN5InputKind
  uint32_t shiftState;    // RN5ShiftState
  uint16_t group;         // symbols entered together are removed together; 0 for none
  uint8_t explicitSymbol;
  uint8_t alternativeCount;
  uint8_t kind;                 // RN5KDBKeyKind or kSymbolKindOther
  uint8_t wordMark;             // RN5WordMark: the last symbol of a locked word
  uint8_t lowerCaseFixed;       // made lower case on request, and stays so
  uint8_t keyPoint;             // score of a trace's key point
  uint8_t trace;                // 1 to 255 for the symbols of one trace, else 0
  uint8_t continuation;         // 1 for explicit symbols: a list may go on from the one before
  uint8_t alternativesChanged;  // written since the word engine last made their weights distinct
  uint32_t traceLength;         // on the first symbol of a trace, layout units
  const RN5KDBKey* key;         // may outlive its page: ask IsLiveKey before reading characters
  uint16_t tapX, tapY;          // layout units, or kNoPosition
  uint16_t keyId;               // kNoKey for a tap
  uint32_t keyboard;            // the keyboard and page it was entered on
  uint16_t page;
  uint32_t secondaryKeyboard;
  uint16_t secondaryPage;
};

// ---- What is remembered of earlier input ----

constexpr uint32_t kWordHistorySize = 64;
constexpr uint32_t kInputLogSize = 512;
constexpr uint16_t kFreeHistoryEntry = 0xFFFF;

// A committed word, for taking it back: where its keys and the candidates offered with it lie in the input log.
struct RN5WordHistoryEntry {
  uint32_t wordHash;
  uint32_t contextHash;  // over the words before it
  uint16_t firstSlot;    // kFreeHistoryEntry while the entry is free
  uint16_t slotCount;
  uint8_t language;
  uint8_t exactIndex;
  uint8_t defaultIndex;
  uint8_t selectedIndex;
  uint8_t selectionFlag;  // as the caller gave it
};

enum RN5InputLogKind : uint8_t {
  kLogUnused = 1,
  kLogKey = 2,
  kLogTraceSegment = 3,
  kLogWord = 4,
  kLogWordContinued = 5,
};

struct RN5InputLogSlot {
  uint8_t kind;  // RN5InputLogKind
  uint8_t reserved[3];
  uint8_t data[45];
};
static_assert(sizeof(RN5InputLogSlot) == 49);

struct RN5StoredTracePoint {
  float x, y;  // layout units
  uint32_t callerValue;
  uint8_t trace;  // that of the symbols it led to
};

struct RN5TraceStore {
  RN5StoredTracePoint points[kMaxStoredTracePoints];
  uint16_t count;
  uint8_t overflow;  // a trace had more points than there was room for
};

enum RN5TypingEvent : uint32_t { kTypingNone = 0, kTypingDeletion = 1, kTypingInput = 2 };

constexpr uint32_t kClearHistorySize = 5;
enum RN5ClearedInput : uint32_t { kClearedTyped = 1, kClearedTrace = 2 };

struct RN5TypingRhythm {
  uint32_t lastEvent;                  // RN5TypingEvent
  uint8_t deletionsAfterInput;         // the word engine's measure of how often its choices are refused
  uint8_t clearIndex;                  // where the next entry goes
  uint32_t clears[kClearHistorySize];  // RN5ClearedInput
};

// ---- The touch model's side of the buffer ----

// Which keyboard the input comes from; refreshed by the keyboard, read by the touch model.
struct RN5KeyboardIdentity {
  RN5KDBInfo* keyboard;
  uint16_t width, height;  // on the screen
  uint8_t valid;
  uint32_t number;
  uint16_t page;
};

// The current page, held here for those who see the buffer only, and what was looked up on it. The caches are
// indexed by a character's low byte.
struct RN5PageCopy {
  uint8_t valid;
  RN5KDBPage page;
  uint16_t cachedChar[256];
  uint8_t cachedKey[256];   // index of the key + 1; 0 for "no key has it"
  uint8_t cachedFree[256];  // 2 for a free character, 1 for a letter, 0 for an unused place
};

constexpr uint32_t kMaxNextLetters = 10;
struct RN5NextLetters {
  uint8_t count;
  uint8_t symbolCount;  // the input's length once the letter is there
  uint16_t symbols[kMaxNextLetters];
  float probabilities[kMaxNextLetters];
};

constexpr uint8_t kNoTouchEntry = 255;
struct RN5TouchLink {
  RN5KeylearnData* data;  // the caller's; null when no model is attached
  uint8_t active;         // the current page may be learned
  uint8_t currentEntry;   // the keyboard whose last record is a deletion, or kNoTouchEntry
  float learnedShare;     // of the learned taps in a key's weight, as last used
  RN5NextLetters nextLetters;
};

// How far the word engine trusts corrections and completions, learned from what was chosen.
struct RN5ScoringWeights {
  float spelling;
  float edits;
  float completion;
  uint16_t stamp;  // of the touch model when they were worked out
  uint16_t counter;
};

// ---- The buffer ----

enum RN5InputFlag : uint32_t { kFlagNextLocks = 1, kFlagShift = 2, kFlagCapsLock = 4 };

enum RN5RecaseRequest : uint32_t { kRecaseLower = 0, kRecaseCapital = 1, kRecaseUpper = 2, kRecaseNone = 3 };

enum RN5AutoCapState : uint32_t { kAutoCapNone = 0, kAutoCapWanted = 1, kAutoCapShifted = 2 };

struct RN5Reselection {
  uint8_t takenBack;
  uint8_t active;  // option setters are refused
  uint8_t locked;  // so are partial edits
};

constexpr uint32_t kKeyboardTextSize = 100;

struct RN5WordSymbInfo {
  uint16_t marker;      // kRn5InitMarker once initialised
  uint32_t inputFlags;  // RN5InputFlag bits
  uint8_t count;
  RN5SymbRecord symbols[kMaxInputSymbols];  // zero from `count` on
  uint32_t nextShiftState;                  // RN5ShiftState of the next symbol
  uint32_t recaseRequest;                   // RN5RecaseRequest, applied before the next symbol
  uint32_t locale;
  uint8_t localeSet;           // by somebody who meant it: a language database no longer changes it
  uint8_t acceptIndex;         // of the candidate to accept before the next symbol
  uint8_t attachedToPrevious;  // the character before the cursor is no white space
  uint32_t autoCapState;       // RN5AutoCapState

  RN5SymbWord reselectWord;  // the word taken back
  RN5Reselection reselect;

  uint16_t historyHead;
  RN5WordHistoryEntry history[kWordHistorySize];
  RN5InputLogSlot inputLog[kInputLogSize];
  RN5TraceStore trace;

  uint8_t wordSymbolsOnly;  // no white space in explicit symbols and locked words
  uint8_t capsGesture;
  uint8_t shiftGesture;
  uint32_t freeSymbols;        // 2 to 4
  uint32_t freeDoubleLetters;  // 2 to 4
  uint8_t userAdaptation;      // the touch model learns and biases taps
  RN5TypingRhythm rhythm;

  RN5LingChange* modules[kModuleSlots];  // RN5ModuleSlot
  RN5ReadAlphaList readAlphaList;

  RN5KeyboardIdentity keyboard;
  RN5PageCopy pageCopy;
  RN5TouchLink touch;

  // What a caller may ask for; nothing in this library does.
  uint8_t clearReselectedWord;     // removing a symbol of a word taken back clears the input
  uint8_t secondaryKeyboardFirst;  // taps go to the secondary keyboard first
  uint8_t asksLowerCase;           // unshifted symbols lower the word's own case
  uint8_t defaultCheckAsked;       // question the default candidate even when the input has no alternatives
  RN5SymbWord explicitWord;        // offered as it is and made the default
  uint8_t explicitWordRetry;       // build the list again with the explicit word as input

  // Kept here by the word engines, for one another and for the keyboard.
  uint8_t secondaryActive;  // words are looked up in the secondary language first
  uint8_t listBuilt;        // a list stands for the input: option setters are refused until it changes
  uint8_t explicitWordPlaced;
  RN5ScoringWeights weights;

  uint16_t keyboardTextLength;  // of the keyboard's version, shown on request
  uint16_t keyboardText[kKeyboardTextSize];
};

// ---- Calls ----

RN5Status _RN5_WordSymbBasicCheck(const RN5WordSymbInfo* info);

// Keeps an initialised buffer unless `reinit` is set, which is refused while engines are attached.
RN5Status RN5WordSymbInit(RN5WordSymbInfo* info, uint8_t reinit);
// For the engines: initialises a buffer that isn't yet.
RN5Status _RN5_WordSymbInitInfo(RN5WordSymbInfo* info);

// Adding symbols. Times are in milliseconds.
RN5Status RN5AddExplicitSymb(RN5WordSymbInfo* info, uint16_t symbol, uint32_t time, uint32_t shiftState,
                             uint8_t acceptIndex);
// One symbol that stands for all the given ones, those of the highest rank before all others.
RN5Status RN5AddCustomSymbolSet(RN5WordSymbInfo* info, const uint16_t* symbols, const uint8_t* ranks, uint32_t count,
                                uint32_t time, uint32_t shiftState, uint8_t acceptIndex);
// Fixes the input to a word; symbols that aren't there yet are added.
RN5Status RN5LockWord(RN5WordSymbInfo* info, const RN5SymbWord* word);

// Removing them.
RN5Status RN5DeleteSymbs(RN5WordSymbInfo* info, uint32_t first, uint32_t count);
RN5Status RN5ClearOneSymb(RN5WordSymbInfo* info);
RN5Status RN5ClearAllSymbs(RN5WordSymbInfo* info);

using RN5ConvertSymbol = void (*)(void* argument, uint16_t* symbol);
// The input as it was typed. `convert` may be null.
RN5Status RN5GetExactWord(RN5WordSymbInfo* info, RN5SymbWord* word, RN5ConvertSymbol convert, void* argument);

// Shift, locale, options.
RN5Status RN5SetShift(RN5WordSymbInfo* info);
RN5Status RN5SetUnShift(RN5WordSymbInfo* info);
RN5Status RN5SetCapsLock(RN5WordSymbInfo* info);
RN5Status RN5SetNextLocking(RN5WordSymbInfo* info);
RN5Status RN5ClearNextLocking(RN5WordSymbInfo* info);
RN5Status RN5SetLocale(RN5WordSymbInfo* info, uint32_t locale);
RN5Status RN5GetLocale(const RN5WordSymbInfo* info, uint32_t* locale);
RN5Status RN5SetCapsGesture(RN5WordSymbInfo* info);
RN5Status RN5ClearCapsGesture(RN5WordSymbInfo* info);
RN5Status RN5SetShiftGesture(RN5WordSymbInfo* info);
RN5Status RN5ClearShiftGesture(RN5WordSymbInfo* info);
RN5Status RN5SetUserAdaptation(RN5WordSymbInfo* info);
RN5Status RN5ClearUserAdaptation(RN5WordSymbInfo* info);
// The next two change no result.
RN5Status RN5SetFreeSymbols(RN5WordSymbInfo* info, uint32_t count);
RN5Status RN5SetFreeDoubleLetters(RN5WordSymbInfo* info, uint32_t count);

// Fills `text` with up to `capacity` units before the cursor.
using RN5ContextCallback = RN5Status (*)(void* data, uint16_t capacity, uint16_t* text, uint16_t* length);
RN5Status RN5GetAutoCapSituation(RN5WordSymbInfo* info, uint8_t* situation, RN5ContextCallback context, void* data);
// 1 when the text before the cursor calls for a capital letter.
uint8_t _RN5_AutoCapFromContext(const RN5WordSymbInfo* info, const uint16_t* text, uint32_t length);
uint8_t _RN5_FindSentenceStart(const uint16_t* text, uint32_t length, uint32_t locale);
uint8_t RN5IsSentenceInitPunct(uint16_t symbol, uint32_t locale);
uint8_t RN5IsSentenceTermPunct(uint16_t symbol, uint32_t locale);

// ---- For the other parts of the engine; the buffer is known to be initialised ----

void _RN5_WordSymbMarkSymbolChanged(RN5WordSymbInfo* info, uint32_t index);
void _RN5_WordSymbMarkAllLingsChanged(RN5WordSymbInfo* info);
void _RN5_WordSymbMarkAllLingsDirty(RN5WordSymbInfo* info);

// What must happen before a symbol is added: accept a candidate, re-case what is there.
void _RN5_ApplyPendingCase(RN5WordSymbInfo* info, uint8_t acceptIndex, bool punctuation, bool apply);
void _RN5_ClearAllInput(RN5WordSymbInfo* info, bool full, bool resetAutoCap);
void _RN5_ResetInputState(RN5WordSymbInfo* info, bool full, bool resetAutoCap);
// An empty word clears the input, and so does a failure.
RN5Status _RN5_ReplaceInputByWord(RN5WordSymbInfo* info, const RN5SymbWord* word);
// Fixes the input to entry `index` of an alphabetic engine's list.
RN5Status _RN5_AddCandidateAsExplicit(RN5WordSymbInfo* info, const RN5LingChange* module, uint32_t index);
// Moves a run of symbols to the front.
RN5Status _RN5_WordSymbReplaceSymbols(RN5WordSymbInfo* info, uint32_t first, uint32_t count);

// Questions about an input; 0 for a buffer that isn't initialised.
uint8_t _RN5WordSymbHasFlaggedSymb(const RN5WordSymbInfo* info);  // some symbol comes from a trace
uint8_t _RN5WordSymbHasAltInput(const RN5WordSymbInfo* info);     // some symbol may stand for another key
uint8_t _RN5WordSymbAllPlain(const RN5WordSymbInfo* info);        // every symbol is exactly the key pressed

// The key of the page copy that carries a character, or its lower-case form; null when none does. The copy's
// caches answer when they can.
const RN5KDBKey* _RN5KDBFindKeyForChar(RN5WordSymbInfo* info, uint16_t symbol);
