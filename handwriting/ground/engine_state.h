// What all of handwriting stands on. Begin here: the record at the start of the handwriting block, and the map of the
// areas behind it.
//
// The block is one piece of the caller's memory that every recogniser works in. It must have the same size on every
// phone, so whatever lies in it is found by its offset from the start, and what lies in an image by its offset in
// the image. Only what the caller owns has an address here: the two images, the ink, the two result arrays.
// handwriting/front/setup/ divides the block and binds the images to it.
//
// Beside this record, the folder has what the steps of a recognition hand on:
//   ink/strokes.h        what is known of every stroke
//   records/seg_line.h   a line on its way into characters; seg_path.h there, one way to cut it
//   memory/              what the block and the images are made of: stack.h lends scratch memory, sections.h finds the
//                        parts of an image, results.h has the status of a call and the most ink it takes
//   codes/               languages (languages.h), and letters with their case (letter_checks.h)
//   char_pairs.h, look_alikes.h   which character follows which, and which look the same, as the bound images say
#pragma once

#include <cstdint>

#include "base/bytes.h"
#include "base/ref.h"
#include "handwriting/ground/codes/languages.h"
#include "handwriting/ground/ink/strokes.h"
#include "handwriting/ground/memory/gmm_model.h"
#include "handwriting/ground/memory/results.h"
#include "handwriting/ground/memory/stack.h"

constexpr uint32_t kHwrStateBytes = 820;  // kept free for HwrEngineState
constexpr uint32_t kInkAreaBytes = 4 * kMaxInkPairs;
constexpr uint16_t kPageStrokes = 768;  // records of a page
constexpr uint16_t kLineStrokes = 192;  // and of a line
constexpr uint16_t kMaxCandidates = 10;

// Characters that the recognition range lets the front end and the post-processing answer with.
constexpr uint16_t kRangeLetters = 0x0003;
constexpr uint16_t kRangeDigits = 0x0004;
constexpr uint16_t kRangeSymbols = 0x0008;
constexpr uint16_t kRangeMoreSymbols = 0x0010;
constexpr uint16_t kRangeKorean = 0x0600;

// Entries of the memory map. Some areas have several names: they serve one after the other.
enum HwrArea : int {
  kAreaBlock = 0,
  kAreaEnd = 1,
  kAreaTextWork = 3,
  kAreaLinePoints = 8,  // prepared ink of a line (also 4 and 9)
  kAreaInkWork = 5,     // resampled gestures
  kAreaCharInk = 10,    // ink of one character; the same area as 5 for CJK
  kAreaGesture = 6,     // also 11
  kAreaRecogniser = 7,
  kAreaPageStrokes = 12,
  kAreaLineStrokes = 13,
  kAreaWordInk = 14,  // 14 to 17: word tables of European results
  kAreaWordInkStart = 15,
  kAreaWordInkLength = 16,
  kAreaWordRects = 17,
  kAreaPaths = 18,  // kLinePaths HcrWordPath
  kAreaPostDict = 19,
  kAreaLineResults = 20,
  kAreaPostState = 21,   // record of entry 47
  kAreaDtwState = 22,    // record of entry 48
  kAreaCandScores = 23,  // 23 to 27: work of segmentation and post-processing
  kAreaCandRecogs = 24,
  kAreaRunReadings = 25,
  kAreaRunHeaders = 27,
  kAreaKhwModel = 28,  // 28 to 30 and 37 to 43: the Korean recogniser
  kAreaKhwModelSize = 29,
  kAreaHmmParams = 30,
  kAreaLanguageModel = 33,
  kAreaBeamStore = 34,
  kAreaPreSegments = 35,
  kAreaSparePath = 36,
  kAreaKhwLattice = 37,
  kAreaKhwLatticeSize = 38,
  kAreaKhwDense = 39,
  kAreaKhwPoints = 41,
  kAreaKhwFeatures = 42,
  kAreaKhwResult = 43,
  kAreaWordCands = 44,
  kAreaMoreWordCands = 45,
  kAreaStrokeBoxes = 46,
  kAreaPostData = 47,
  kAreaDtwData = 48,
  kAreaCount = 49,
};

// A Latin word found inside a Chinese, Japanese or Korean text.
struct HwrWordRegion {
  Ref<uint16_t> ink;  // its own copy, end pair included
  uint16_t pointCount;
  uint16_t line;
  uint16_t start;  // its first character in the text
  uint16_t span;   // and how many they are
};

struct HwrPostParams {
  uint16_t textThreshold;    // percent of the best distance up to which a candidate is kept
  uint16_t letterThreshold;  // the same behind a letter of the script; 0: none set
  float stepFactor;
  float lmWeight;
  float scoreFactor;  // turns Korean and Japanese distances into scores
  float reserved;
  uint32_t reserved2;
  int16_t bigramCap;  // percent; -1: none
  uint16_t pathLimit;
};

// How recognition, language model and cut weigh in the score of a path.
struct HwrSegParams {
  float pathRecWeight, pathLmWeight;
  float pathGmmMean, pathGmmScale;
  float pathRecMean, pathRecScale;
  float pathLmMean, pathLmScale;
};

constexpr int kRescoreSteps = 13;

struct HwrEngineState {
  HwrMemStack scratch;          // set for European databases only
  uint32_t memMap[kAreaCount];  // offsets from the block; entries 29 and 38 are sizes
  uint32_t lookAlikeTable;      // offset in the database; 0: none
  Bytes dbImage, dictImage;
  uint16_t* inkPoints;  // valid during a call, as the next two
  uint16_t* resultBuffer;
  HwrCharInfo* charInfoOut;
  HcrGmmModel gmmModel;
  HcrStrokeStats pageStats;
  HwrWordRegion wordRegions[12];
  Ref<uint16_t> textWorkArea;
  uint32_t eurAuxData;  // offset in the database; 0: none
  HwrPostParams postParams;
  HwrSegParams segParams;
  uint16_t language;  // 86: no database bound
  uint16_t olMode;
  uint16_t recogKind;  // 0 a character, 2 text, 3 text with the text flag
  uint16_t sentenceStart;
  uint16_t lineIndex;
  uint16_t inkPointCount;
  uint16_t wordRegionCount;
  uint16_t placedWordCount;             // of these, the ones that know their place on the page
  uint16_t candScores[kMaxCandidates];  // of a text result; the smaller the better
  // What post-processing adds to the scores of each path. The database gives entries 0 to 4, 10 and 11; the text
  // drivers write 1 to 10 and 12.
  uint16_t rescoreSteps[kRescoreSteps];
  uint16_t rangeFlags;
  uint16_t areaWidth, areaHeight;
  uint16_t refSize;  // the writer's idea of a character's size
  uint16_t lookAlikeCount;
  uint16_t segPathLimit;  // strokes of a character in a path
  uint16_t segCapacity;
  uint16_t strokeCapacity;
  uint16_t candCount;
  uint16_t charInfoCount;
  uint16_t pageCounters[4];  // characters of each line
  uint16_t stopFlag;         // written by HwrStopRecog, maybe from another thread
  uint16_t contextChar;      // the text before the ink ends with it; 0: none
  uint16_t lineContextChar;  // the same for the line that is being read
  uint16_t wordTablePresent;
  uint16_t wordCount;
};
static_assert(sizeof(HwrEngineState) <= kHwrStateBytes);

template <typename Record>
Record* AreaOf(HwrEngineState* state, HwrArea area) {
  return reinterpret_cast<Record*>(reinterpret_cast<uint8_t*>(state) + state->memMap[area]);
}

inline bool IsStopped(const HwrEngineState& state) { return __atomic_load_n(&state.stopFlag, __ATOMIC_RELAXED) == 1; }
