// The records of the alphabetic word engine.
//
// An engine instance is two records that the caller owns and hands to every call: `RN5AWLingInfo`, the small head
// with the callbacks, and `RN5AWLingCmnInfo`, the large record with options, languages, lists and learned context.
// Both are bound to one input buffer. The engine allocates nothing; all of its state is in here.
//
// A candidate is always an `RN5AWCandWord`, whatever found it, and lives in a slot of the `RN5AWSelList`.
//
// This room holds what all others share: the records, the checks that open a call, and what can be said of languages,
// symbols and the input without a database.
#pragma once

#include <cstdint>

#include "engine/alpha/records/database_state.h"
#include "engine/alpha/records/editor_state.h"
#include "engine/alpha/records/list_state.h"
#include "engine/alpha/records/search_state.h"
#include "engine/alpha/records/store_state.h"
#include "engine/core/buffer/input_symbols.h"

constexpr uint32_t kAwMaxWord = 64;      // symbols of a word or an input
constexpr uint32_t kAwMinListSize = 16;  // entries shown, chosen at init
constexpr uint32_t kAwMaxListSize = 32;
constexpr uint32_t kAwWorkHeapSize = 253952;
constexpr uint32_t kAwContextWords = 6;
constexpr uint32_t kAwContextText = 456;
constexpr uint32_t kAwMaxTermPuncts = 16;

// The low byte of a language id names the language, 0 for none; the second byte is a variant.
inline uint32_t LanguageNumber(uint32_t language) { return language & 0xFF; }
// An id without a variant means the first one.
inline uint32_t WithVariant(uint32_t language) { return (language & 0xFF00) != 0 ? language : language + 0x100; }

struct RN5AWLingInfo;

// Hands out the whole image of the language database that `ldbLanguage` names.
using RN5AWLdbReadData = uint32_t (*)(RN5AWLingInfo* ling, const uint8_t** image, uint32_t* size);
// Writes the maker's next word and its length into the record and its number into `index`, which is handed back with
// the next call and starts at 0; may change the record's kind, preset to 10. Not 0 when there are no more words.
using RN5AWMdbReadData = uint32_t (*)(RN5AWLingInfo* ling, uint32_t request, uint32_t minLength, uint32_t maxLength,
                                      uint16_t* symbols, RN5AWCandWord* word, uint32_t* index);
// Every write into a buffer of learned data. Gets the addresses of the last byte of destination and source.
using RN5AWWriteData = void (*)(RN5AWLingInfo* ling, uint8_t* lastTo, const uint8_t* lastFrom, uint32_t count);
// Replaces one symbol by another form of it; 0 when it did.
using RN5AWConvertSymb = uint32_t (*)(uint32_t data, uint16_t* symbol);

struct RN5AWLingInfo {
  void* ownerData;
  uint32_t mdbRegistered;
  RN5AWMdbReadData mdbReadData;
  RN5AWLdbReadData ldbReadData;
  RN5AWWriteData rudbWriteData;
  RN5AWWriteData cdbWriteData;
  RN5AWWriteData asdbWriteData;
  struct RN5AWLingCmnInfo* lingCmnInfo;
  RN5AWConvertSymb convertSymb;
  uint32_t convertSymbData;
  const uint8_t* ldbData;
  uint32_t ldbSize;
  uint16_t initMarker;
  uint16_t ldbMarker;  // kRn5InitMarker while the database of `ldbLanguage` may be read
};

// Settings that the caller chooses. Flags are 0 or 1.
struct RN5AWOptions {
  uint16_t wordStemsPoint;       // keys from which stems are offered
  uint16_t wordCompletionPoint;  // keys from which completions are offered
  uint32_t selectionListMode;
  uint32_t buildMode;            // the private selection list mode; 0 lets the builder choose
  uint32_t spellCorrectionMode;  // 0 off
  uint32_t searchFilter;         // ties a correction's first letter to the first keys: 0, 2, 3, 4, 5
  uint32_t traceSearchFilter;    // 2 or 3
  uint32_t altMode;
  uint8_t udbDelayedReorder[2];
  uint8_t explicitLearning[2];
  uint8_t dbCompletion;
  uint8_t dbStems;
  uint8_t nextWordPrediction;
  uint8_t nextWordFlags[2];
  uint8_t postSort;
  uint8_t contextBasedPrediction;
  uint8_t contextManualMode;
  uint8_t userAutoSubstitution;
  uint8_t ldbAutoSubstitution;
  uint8_t expandAutoSubstitutions;
  uint8_t autoSpace;
  uint8_t incrementalBuilds;
  uint8_t niceLatency;
  uint8_t fastAdaptation;
  uint8_t spmScoring;
  uint8_t downshiftDefault;
  uint8_t downshiftAllLdbWords;
  uint8_t spaceSegmentation;
  uint8_t primaryFence;
  uint8_t secondaryFence;
  uint8_t activeLanguageSwitch;
  uint8_t exactInList;
  uint8_t exactPlacedLast;
  uint8_t exactStaysDefault;
  uint8_t autoAppendInList;
  uint8_t enabledDatabases;  // RN5AWDatabase bits
  uint8_t contextDepth;      // most words of context that prediction uses
  uint8_t traceSources;      // the trace word sources run
  uint8_t nextWordLimit;     // most predictions without input
  uint8_t nextWordSeeds;
  uint8_t incrementalAlternatives;  // ambiguous input is built length by length too
  uint8_t insertedCorrections;      // finished words may be put into a list
  uint8_t tracesForChinese;         // traces are read for the Chinese engine that bound this record
};

enum RN5AWDatabase : uint8_t {
  kAwLdb = 1,
  kAwDynamicModel = 2,
  kAwContextDatabase = 4,
  kAwUserDictionary = 8,
  kAwAutoSubstitutions = 16,
  kAwMakerDatabase = 32,
};

// What the application says about the place the user writes in.
struct RN5AWApplicationContext {
  uint32_t plainToo;  // words also count by themselves, wherever they are written
  uint32_t count;     // at most 3
  struct {
    uint32_t length;  // 1 to 256
    uint8_t data[256];
  } entries[3];
};
static_assert(sizeof(RN5AWApplicationContext) == 788);

struct RN5AWContextWord {
  uint16_t length;
  uint16_t flag;
  uint16_t symbols[kAwMaxWord];
};

// The text before the cursor, as the application reports it.
struct RN5AWContext {
  RN5AWContextWord words[kAwContextWords];  // newest first; length 0 when there is none
  uint16_t textLength;
  uint16_t text[kAwContextText];
};

// The auto-substitution list of the database in force, and where the two candidate sources stand.
struct RN5AWAutoSubstitutions {
  uint32_t positions[2];
  uint8_t ldbHasList;
  uint32_t ldbLanguage;
  uint32_t ldbCount;
  uint32_t ldbFirst;  // offsets in the image
  uint32_t ldbLast;
  void (*listFound)(RN5AWLingInfo* ling);  // set while somebody keeps what the user took out of such lists
};

// The trace search's corner of the work heap.
struct RN5AWWorkBlock {
  RN5AWLingInfo* lingInfo;
  struct VkTraceSearch* traceSearch;
};

// Words that a trace may spell to give a command, in the caller's memory.
struct RN5AWCommandWords {
  const uint8_t* records;  // 68 bytes each: length, 0, code, up to 32 symbols
  uint32_t count;
};

// How far the text measured last is from each language that there is a profile of.
constexpr uint32_t kAwLanguageProfiles = 70;
struct RN5AWLanguageDistances {
  uint8_t known;
  uint32_t textHash;
  uint32_t distances[kAwLanguageProfiles];
};

struct RN5AWLingCmnInfo {
  // What the input buffer tells every record bound to it; always first. Here `inputReplaced` also says that the
  // language changed or a reselection is pending, and `dirty` that the list is stale.
  RN5LingChange change;
  RN5WordSymbInfo* wordSymbInfo;
  uint32_t ldbLanguage;  // whose database was validated last
  uint32_t primaryLanguage;
  uint32_t secondaryLanguage;  // 0 for none
  uint8_t* dlmData;            // the caller's buffers of learned data, null while not attached
  uint8_t* rudbData;
  uint8_t* cdbData;
  uint8_t* asdbData;
  uint8_t listsUserWords;  // somebody walks the user dictionary word by word
  RN5AWCommandWords commandWords;
  uint16_t initMarker;
  uint8_t customTermPunctCount;  // 0: the language's own
  uint16_t customTermPuncts[kAwMaxTermPuncts];
  uint16_t customEmbeddedPunct;  // 0: the language's own
  RN5AWOptions options;
  uint32_t selListSize;

  RN5AWApplicationContext applicationContext;
  RN5AWContext context;
  RN5AWAutoSubstitutions autoSubstitutions;
  RN5AWStoreState store;
  RN5AWLanguageDistances languageDistances;
  RN5AWEditorState editor;
  RN5AWLdbState ldb;
  RN5AWSearchState search;
  RN5AWBuildState build;
  RN5AWSelHistory selHistory;
  RN5AWSelList lists[2];  // the main list and, while the storage is split, the second one
  RN5AWSelList* selList;  // the active one
  RN5AWSelListStorage selListStorage;

  RN5AWWorkBlock* workBlock;
  uint32_t workHeapUsed;
  alignas(16) uint8_t workHeap[kAwWorkHeapSize];

  uint8_t keptCodes[kLdbKeptCodes];  // of `ldb.kept`; left alone by a start
};
