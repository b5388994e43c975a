// The keyboard of one engine instance: which layout is selected, the pages read so far, and the calls that
// select, load and ask it.
//
// A keyboard is read when it is needed: the record asks its read callback for a keyboard number and a page, and
// the callback answers by loading that page key by key through the RN5KDB_Load_... calls, which work only then.
// The keyboard number is the layout's secondary id * 256 + its primary id.
//
// This room selects, reads and measures pages. Callbacks seldom load keys one by one: the loaders for keyboards written
// as XML or as plain text are in layouts/xml_keyboard.h. Keys are pressed in input/key_input.h.
#pragma once

#include <cstdint>

#include "engine/core/buffer/keyboard_page.h"
#include "engine/core/keyboards/char_filter.h"
#include "engine/core/keyboards/trace_points.h"
#include "engine/core/keyboards/xml_workspace.h"
#include "engine/core/symbols/status.h"

struct RN5KDBInfo;
struct RN5WordSymbInfo;

enum RN5KDBMode : uint32_t {
  kModeAmbiguous = 1,  // a press stands for all characters of the key
  kModeMultitap = 2,   // repeated presses cycle through the key's characters
  kModeMultitapPending = 4,
  kModeDiscrete = 8,  // neighbouring keys are not suggested
};

enum RN5KDBLoadState : uint32_t { kLoadNothing = 0, kLoadProperties = 1, kLoadKeys = 2 };

enum RN5KDBKeyType : uint32_t {
  kTypeRegional = 0,
  kTypeNonRegional = 1,
  kTypeSmartPunctuation = 2,
  kTypeString = 3,
  kTypeFunction = 4,
};

enum RN5KDBRequestType : uint32_t { kRequestMultitap = 1, kRequestKeyboardLoaded = 2, kRequestGeometryChanged = 3 };

struct RN5KDBRequest {
  uint32_t type;    // RN5KDBRequestType
  uint32_t number;  // of the keyboard loaded, else 0
  uint16_t page;
  void* callerData;
};

using RN5KDBReadCallback = RN5Status (*)(RN5KDBInfo* kdb, uint32_t number, uint16_t page);
using RN5KDBRequestCallback = void (*)(RN5KDBInfo* kdb, RN5Status status, const RN5KDBRequest* request);
using RN5KDBConvertCallback = void (*)(void* argument, uint16_t* symbol);

// The last event, kept so that it can be entered again with the next diacritic.
struct RN5KDBLastEvent {
  uint32_t symbolHash;
  uint8_t isKey;  // a key press, not a tap
  uint16_t key;
  uint32_t x, y;
};

constexpr uint32_t kMaxMultitapChars = 32;

struct RN5KDBMultitap {
  uint16_t key;          // first character of the key that is being pressed again and again
  uint32_t inputLength;  // with the symbol that is being changed
  uint32_t shiftState;   // with which the sequence was built
  uint32_t index;
  uint32_t count;
  uint16_t sequence[kMaxMultitapChars];
  uint32_t rawCount;
  uint16_t raw[kMaxMultitapChars];  // lower-case forms of the symbol that the first press gave
};

// Hooks for scripts with diacritics. Nothing in this library sets them.
struct RN5KDBHooks {
  bool (*acceptsChar)(void* argument, uint16_t symbol);
  void (*keyboardChanged)(void* argument);
  uint32_t (*diacriticCount)(void* argument);
  void (*nextDiacritic)(void* argument);
  void* argument;
};

constexpr uint32_t kPageSlots = 4;
constexpr uint32_t kNoTap = 0xFFFFFFFF;

struct RN5KDBInfo {
  uint32_t mode;  // RN5KDBMode bits
  uint32_t primaryNumber;
  uint16_t primaryPage;
  uint32_t secondaryNumber;
  uint16_t secondaryPage;
  uint32_t lastReadNumber;
  uint16_t lastReadPageCount;

  void* callerData;
  RN5KDBReadCallback read;
  RN5KDBRequestCallback request;
  RN5WordSymbInfo* buffer;

  uint8_t loading;
  uint32_t loadState;  // RN5KDBLoadState

  RN5KDBConvertCallback convertSymbol;
  void* convertArgument;
  uint32_t regionality;  // 1: the regional box keeps its full size
  RN5KDBLastEvent lastEvent;

  uint8_t currentPageValid;
  uint16_t marker;          // kRn5InitMarker once initialised
  uint16_t pageMarker;      // kRn5InitMarker while the current page is read and sound
  RN5KDBPage* currentPage;  // never null once initialised
  RN5KDBPage* lastSlot;
  RN5KDBPage slots[kPageSlots];

  // The keyboard on the screen; a width or height of 0 means the layout's own.
  uint16_t offsetX, offsetY;
  uint16_t screenWidth, screenHeight;
  uint32_t cachedLocale;

  RN5CharFilter keyChars;  // of the key that is being added
  RN5XmlWorkspace xml;

  RN5KDBMultitap multitap;
  RN5KDBHooks hooks;
  uint32_t lastTapX, lastTapY;  // layout units; kNoTap for none
  uint32_t snapRadiusSquared;

  uint32_t traceCount;    // so that a replay notices when another one begins meanwhile
  RN5KDBTraceList trace;  // the last one, as it was replayed
};

// What the caller may know about a key, in screen coordinates.
struct RN5KDBKeyPosition {
  uint32_t kind;
  uint32_t regional;
  uint16_t id;
  uint16_t firstChar;
  uint32_t charCount;
  const uint16_t* chars;
  uint32_t centreX, centreY;
  uint32_t left, top, right, bottom;
};

// Two keyboards in the order in which input is run on them; the second number is 0 when there is one only.
struct RN5KDBPagePair {
  uint32_t firstNumber;
  uint16_t firstPage;
  uint32_t secondNumber;
  uint16_t secondPage;
};

// Checks that open every call. The basic check also notices that the buffer's locale has changed and reads the
// keyboard again for it.
RN5Status _RN5KDB_BasicCheck(RN5KDBInfo* kdb, bool testPage);
RN5Status _RN5KDB_LoadCheck(const RN5KDBInfo* kdb);

RN5Status RN5KDB_Init(RN5KDBInfo* kdb, RN5WordSymbInfo* buffer, uint32_t primaryNumber, uint16_t primaryPage,
                      uint32_t secondaryNumber, uint16_t secondaryPage, RN5KDBReadCallback read,
                      RN5KDBRequestCallback request, void* callerData);

// Selecting a keyboard, a page, a mode.
RN5Status RN5KDB_SetKdbNum(RN5KDBInfo* kdb, uint32_t primaryNumber, uint16_t primaryPage, uint32_t secondaryNumber,
                           uint16_t secondaryPage);
RN5Status RN5KDB_SetPageNum(RN5KDBInfo* kdb, uint16_t primaryPage, uint16_t secondaryPage);
RN5Status RN5KDB_GetKdbNum(RN5KDBInfo* kdb, uint32_t* primaryNumber, uint32_t* secondaryNumber);
RN5Status RN5KDB_GetPageNum(RN5KDBInfo* kdb, uint16_t* primaryPage, uint16_t* secondaryPage);
RN5Status RN5KDB_SetMultiTapMode(RN5KDBInfo* kdb, uint16_t primaryPage, uint16_t secondaryPage);
RN5Status RN5KDB_SetAmbigMode(RN5KDBInfo* kdb, uint16_t primaryPage, uint16_t secondaryPage);
RN5Status RN5KDB_SetDiscreteMode(RN5KDBInfo* kdb);
RN5Status RN5KDB_SetRegionalMode(RN5KDBInfo* kdb);
RN5Status RN5KDB_SetRegionality(RN5KDBInfo* kdb, uint32_t regionality);
RN5Status RN5KDB_GetRegionality(RN5KDBInfo* kdb, uint32_t* regionality);
RN5Status RN5KDB_InvalidateLoadedKdbInfo(RN5KDBInfo* kdb);
RN5Status RN5KDB_SetConvertSymb(RN5KDBInfo* kdb, RN5KDBConvertCallback convert, void* argument);

// The keyboard on the screen.
RN5Status RN5KDB_SetKeyboardOffset(RN5KDBInfo* kdb, uint16_t x, uint16_t y);
RN5Status RN5KDB_SetKeyboardSize(RN5KDBInfo* kdb, uint16_t width, uint16_t height);
RN5Status RN5KDB_GetKeyboardSize(RN5KDBInfo* kdb, uint16_t* width, uint16_t* height);
RN5Status RN5KDB_GetKeyboardDefaultSize(RN5KDBInfo* kdb, uint16_t* width, uint16_t* height);
RN5Status RN5KDB_GetKeyPositions(RN5KDBInfo* kdb, RN5KDBKeyPosition* positions, uint32_t capacity, uint32_t* count);
RN5Status RN5KDB_SetTopOfShiftGestureMargin(RN5KDBInfo* kdb, uint32_t screenY);
RN5Status RN5KDB_GetTopOfShiftGestureMargin(RN5KDBInfo* kdb, uint32_t* screenY);

// "PYM KDB Taa.bb Lcc.dd.ee Vff.gg", with a second group for the secondary keyboard; not terminated.
RN5Status RN5KDB_GetKdbVersion(RN5KDBInfo* kdb, uint16_t* text, uint32_t capacity, uint32_t* count);
// Reads every page of a keyboard through the given callback, to learn whether it would load.
RN5Status RN5KDB_Validate(RN5KDBInfo* kdb, uint32_t number, RN5KDBReadCallback read);

// Loading a page, from inside the read callback: properties first, then the keys, each with what is attached to it.
RN5Status RN5KDB_Load_Reset(RN5KDBInfo* kdb);
RN5Status RN5KDB_Load_SetProperties(RN5KDBInfo* kdb, uint8_t layoutMajor, uint8_t layoutMinor, uint8_t primaryId,
                                    uint8_t secondaryId, uint16_t width, uint16_t height, uint16_t pageCount);
RN5Status RN5KDB_Load_SetKeylearn(RN5KDBInfo* kdb, uint8_t touchModelOn, float touchAreaFactor);
RN5Status RN5KDB_Load_AddKey(RN5KDBInfo* kdb, uint16_t id, uint32_t type, uint16_t left, uint16_t top, uint16_t right,
                             uint16_t bottom, uint32_t count, const uint16_t* chars);
RN5Status RN5KDB_Load_AttachShiftedChars(RN5KDBInfo* kdb, uint32_t count, const uint16_t* chars);
RN5Status RN5KDB_Load_AttachMultitapInfo(RN5KDBInfo* kdb, uint32_t count, const uint16_t* chars, uint32_t shiftedCount,
                                         const uint16_t* shiftedChars);

// For the other parts of the engine.

// A secondary keyboard counts when its number names one: the low byte is neither 0 nor 255.
inline bool HasSecondaryKeyboard(const RN5KDBInfo* kdb) {
  const uint8_t id = static_cast<uint8_t>(kdb->secondaryNumber);
  return id != 0 && id != 255;
}

// Makes a page the current one, reading it when it isn't held. `keyCount` may be null.
RN5Status _RN5KDB_ReadPage(RN5KDBInfo* kdb, uint32_t number, uint16_t page, uint32_t* keyCount);
// Loads a page into the next slot, held or not, and leaves the buffer's copy as it is.
RN5Status LoadKeyboardPage(RN5KDBInfo* kdb, uint32_t number, uint16_t page);
// Copies the current page and the keyboard's size on the screen into the buffer, when there is a sound one.
void RefreshPageCopy(RN5KDBInfo* kdb);
RN5KDBPagePair _RN5KDB_GetKdbPagePair(const RN5KDBInfo* kdb);
uint32_t _RN5KDB_LayoutHash(const RN5KDBInfo* kdb, bool withGeometry);
// Forgets the pages read so far and, when asked, reads the current keyboards again.
RN5Status _RN5KDB_ResetPagesForLocale(RN5KDBInfo* kdb, bool reload);

// The key of the current page with this identifier, or null.
const RN5KDBKey* FindKeyById(const RN5KDBInfo* kdb, uint16_t id);

// Screen to layout units. A point above or left of the keyboard gives kOutsideKeyboard, which no key reaches.
constexpr uint32_t kOutsideKeyboard = 0xF000;
uint32_t ScreenToLayoutX(const RN5KDBInfo* kdb, uint32_t x);
uint32_t ScreenToLayoutY(const RN5KDBInfo* kdb, uint32_t y);
// The way back.
uint32_t LayoutToScreenX(const RN5KDBInfo* kdb, uint32_t x);
uint32_t LayoutToScreenY(const RN5KDBInfo* kdb, uint32_t y);
RN5KDBKeyPosition KeyPositionOnScreen(const RN5KDBInfo* kdb, const RN5KDBKey& key);
