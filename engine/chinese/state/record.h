// The record of the Chinese engine: everything it knows lies in here or in buffers that the caller handed in.
// This room has the parts of the record and what keeps them consistent: input.h tells what is still to be read,
// build_cache.h forgets what no longer holds, sel_list.h ranks candidates.
//
// The caller owns the record, binds it to an input buffer with RN5CPSysInit and gives it a language database with
// RN5CPLdbInit. A record is ready once both marks are set. Nothing is allocated, and all calls come on one thread.
//
// Words used throughout: a pid is one reading of one character, numbered by syllable; a slot is one loaded database,
// slot 0 the main one. A spelling is a string of one-byte codes (spelling/spell.h).
#pragma once

#include <cstdint>

#include "engine/chinese/state/dictionary_records.h"
#include "engine/chinese/state/ldb_records.h"
#include "engine/chinese/state/list_records.h"
#include "engine/chinese/state/segment_records.h"
#include "engine/chinese/state/text.h"
#include "engine/core/buffer/input_symbols.h"
#include "engine/core/symbols/status.h"

struct RN5AWLingInfo;
struct RN5CPLingInfo;

enum RN5CPInputMode : uint32_t {
  kCpPinyin = 0,
  kCpBopomofo = 1,
  kCpStroke = 2,
  kCpDoublePinyin = 3,  // two keys a syllable
  kCpCangjie = 4,
  kCpQuickCangjie = 5,  // first and last letter of the code
};

// How many letters the keys of an input stand for.
enum RN5CPInputKind : uint32_t {
  kCpOneLetter = 0,
  kCpOneAmongOthers = 1,  // one letter and other characters
  kCpSeveralLetters = 2,
};

enum RN5CPOption : uint32_t {
  kCpOptionComponent = 0x001,
  kCpOptionSmartPunct = 0x002,
  kCpOptionNameInput = 0x004,
  kCpOptionPartialSpell = 0x008,  // pinyin
  kCpOptionCommonChar = 0x010,
  kCpOptionFullSentence = 0x020,
  kCpOptionPartialBopomofo = 0x040,
  kCpOptionAlm = 0x080,  // sentences and predictions by the n-gram model
  kCpOptionBilingual = 0x100,
  kCpOptionSentenceApprox = 0x200,
};
constexpr uint32_t kCpDefaultOptions = 187;

enum RN5CPLdbNumber : uint32_t { kCpLdbTaiwan = 224, kCpLdbMainland = 225, kCpLdbHongKong = 226 };

// Pairs of sounds that many speakers don't tell apart; bits of the pair set.
enum RN5CPMohuPair : uint16_t {
  kCpMohuZZh = 0x001,
  kCpMohuCCh = 0x002,
  kCpMohuSSh = 0x004,
  kCpMohuNL = 0x008,
  kCpMohuRL = 0x010,
  kCpMohuFH = 0x020,
  kCpMohuAnAng = 0x040,
  kCpMohuEnEng = 0x080,
  kCpMohuInIng = 0x100,
};

// What the last build of the stroke mode leaves behind.
struct RN5CPStrokeState {
  uint16_t component;        // the one that the input begins with
  uint8_t offersComponents;  // candidates may be components
};

constexpr uint32_t kCpContextUnits = 15;
constexpr uint32_t kCpContextSegments = 4;

// The committed text before the input.
struct RN5CPContext {
  uint16_t units[kCpContextUnits];
  uint8_t segments[kCpContextSegments];  // lengths; 0 ends the list
  uint8_t fromCaller;                    // set by RN5CPSetContext, not by a commit
};

constexpr uint8_t kCpNoPrefix = 255;
constexpr uint8_t kCpBilingualPrefix = 254;
constexpr uint32_t kCpMaxPrefixGroups = 254;  // higher indexes have the meanings above

// Spelling prefixes as the user sees them.
struct RN5CPPrefixGroup {
  uint16_t group;
  uint16_t prefix;  // index in the prefix buffer
  uint16_t length;  // pinyin letters
  uint16_t merged;  // longer prefixes that belong to it
  int32_t score;
};

// The last character looked up.
constexpr uint32_t kCpMaxReadings = 16;
struct RN5CPCharPids {
  uint16_t character;  // 0: none
  uint8_t slot;
  uint8_t count;
  uint16_t pids[kCpMaxReadings];  // the main reading first
};

constexpr uint8_t kCpNoTracePrefix = 255;

struct RN5CPTraceState {
  RN5CPLingInfo* ling;
  RN5AWLingInfo* alpha;  // searches the traces; null while none is bound
  uint8_t ready;         // its database matches the Chinese one
  RN5CPSpell spell;      // the current reading
  uint8_t wordCount;     // spellings that the finger may have drawn
  uint8_t activePrefix;  // or kCpNoTracePrefix
};

// Hands out the whole image of the database that `ldbNumber` and `loadingCategory` name.
using RN5CPLdbReadCallback = RN5Status (*)(RN5CPLingInfo* ling, const uint8_t** image, uint32_t* size);

constexpr uint32_t kCpMainListSlots = 500;
constexpr uint32_t kCpSentenceListSlots = 12;

struct RN5CPKnownSpell {
  uint8_t count;  // 0: unused
  uint8_t namesPhrase;
  uint8_t codes[30];
};
constexpr uint32_t kCpKnownSpells = 256;

constexpr uint16_t kCpDatabaseAway = 1;  // another language has the keyboard

struct RN5CPLingInfo {
  RN5LingChange change;
  RN5WordSymbInfo* info;
  uint16_t systemMark;    // kRn5InitMarker after RN5CPSysInit
  uint16_t databaseMark;  // kRn5InitMarker while a main database is loaded, kCpDatabaseAway until it comes back
  RN5CPStrokeState stroke;
  RN5CPCangjieHead cangjie;
  uint8_t toneCount;  // tone symbols up to the column that is being built

  RN5CPLdbSlot slotRecords[kCpSlots];
  RN5CPLdbSlot* slots[kCpSlots];  // in order of priority; a slot's number is its place here
  uint8_t slotCount;
  uint16_t mohuPairs;  // RN5CPMohuPair bits

  uint32_t inputKind;  // RN5CPInputKind
  RN5CPContext context;
  uint8_t builtSymbols;  // of the last build
  uint8_t activePrefix;  // group index, kCpBilingualPrefix or kCpNoPrefix
  uint8_t keepActivePrefix;
  uint8_t prefixGroupCount;
  RN5CPPrefixGroup prefixGroups[kCpMaxPrefixGroups];
  RN5CPSpell spell;  // the current spelling, '~' between segments
  uint8_t segmentCount;
  uint8_t segmentAlphabetic[kCsPhrases];  // the segment is English or digits

  RN5CPSelListOf<kCpMainListSlots> mainList;
  RN5CPSelListOf<kCpSentenceListSlots> sentenceList;

  uint32_t inputMode;  // RN5CPInputMode
  uint32_t options;    // RN5CPOption bits
  void* writeData;     // handed to the dictionaries' write callbacks
  uint32_t ldbNumber;
  uint16_t loadingCategory;  // 0 except while a category database is requested
  RN5CPLdbReadCallback read;

  RN5CPUdbInfo udb;
  RN5CPUdbInfo mdb;
  uint8_t mdbPriority;
  RN5CPSelectionHist history;
  RN5CSSbiInfo sbi;
  RN5CPKnownSpell knownSpells[kCpKnownSpells];  // by the hash of their codes; see RN5_CP_ValidateToneSpell
  RN5CPVariants variants;
  RN5CPTraceState trace;
  uint16_t traceCommand;  // the last trace ended on a command word
  RN5CPNlmHead nlm;
  RN5CPCharPids charCache;
  RN5CPKnownPairs knownPairs;
};

inline bool IsReady(const RN5CPLingInfo* ling) {
  return ling != nullptr && ling->systemMark == kRn5InitMarker && ling->databaseMark == kRn5InitMarker;
}
// Who types English may switch an option for Chinese, too.
inline bool TakesOptions(const RN5CPLingInfo* ling) {
  return ling != nullptr && ling->systemMark == kRn5InitMarker && ling->databaseMark != 0;
}

// Only these modes have syllables, sentences and traces.
inline bool IsPhonetic(uint32_t mode) { return mode == kCpPinyin || mode == kCpBopomofo || mode == kCpDoublePinyin; }
inline bool HasOption(const RN5CPLingInfo* ling, uint32_t option) { return (ling->options & option) != 0; }
inline bool HasPhoneticTable(const RN5CPLdbSlot& slot) { return slot.tables.pinyin != 0 || slot.tables.bopomofo != 0; }
// Fuzzy pairs that apply now: the mainland's database knows them, and only pinyin.
inline uint16_t ActiveMohuPairs(const RN5CPLingInfo* ling) {
  return ling->ldbNumber == kCpLdbMainland && ling->inputMode == kCpPinyin ? ling->mohuPairs : uint16_t{0};
}
// Partial spelling: a syllable may be typed as its initial alone.
inline bool PartialSpellOn(const RN5CPLingInfo* ling) {
  if (ling->inputMode == kCpDoublePinyin) return false;
  return HasOption(ling, ling->inputMode == kCpBopomofo ? kCpOptionPartialBopomofo : kCpOptionPartialSpell);
}
