// How much ink a recognition takes, and what it answers beside its candidates: a status, and where each character of a
// text was written.
#pragma once

#include <cstdint>

constexpr uint16_t kMaxInkPairs = 4096;

enum HwrStatus : int16_t {
  kHwrOk = 0,
  kHwrNoState = 1,
  kHwrNull = 2,
  kHwrBadDatabase = 4,
  kHwrTooManyPoints = 5,
  kHwrInkNotEnded = 6,
  kHwrNoCandidates = 7,
  kHwrAreaTooLarge = 8,
  kHwrBadDictionary = 9,
  kHwrNoRecogniser = 10,
  kHwrBadWords = 10,  // of a dictionary
  kHwrUnsupported = 17,
  kHwrAreaTooSmall = 18,
  kHwrTooLongText = 19,  // also a line that is too long and can't be read in parts
  kHwrNoReferenceSize = 20,
  kHwrStopped = 21,
  kHwrNotOffered = 22,
  kHwrKoreanModel = 1008,    // a Korean model in a database of another language
  kHwrOtherLanguage = 1008,  // a line of a language that is read in another way
};

// Where a character of a text result was written: the runs of consecutive strokes that make it up.
struct HwrCharInfo {
  const uint16_t* inkRun[8];  // first point of each run, in the caller's ink
  uint16_t runLength[8];      // in pairs, counting the one that ends each stroke
  uint16_t runCount;          // 0 for a space between lines
  uint16_t line;
};
