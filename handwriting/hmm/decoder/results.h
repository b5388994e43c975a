// The best reading of a line: its words and letters in frames, and their way into rows over the ink.
#pragma once

#include <cstdint>

#include "handwriting/hmm/records/result.h"

constexpr int32_t kMostWordEnds = 256;
constexpr int32_t kMostUnits = 256;

// A letter. Segments are the pieces between the places where a letter may end.
struct HwrResultUnit {
  uint16_t hmm;
  uint16_t code;
  uint16_t startFrame, endFrame;
  uint16_t startSegment, endSegment;
  float score;
};

struct HwrWordEnd {
  float score;  // its part of the path's score
  float lmScore;
  int32_t word;  // the word end's node in the lexical tree; -1 for letters that make no word
  uint16_t startFrame, endFrame;
  uint16_t startSegment, endSegment;
  const HwrResultUnit* units;
  int32_t unitCount;
};

struct HwrResultContainer {
  int32_t wordEndCount;
  HwrWordEnd wordEnds[kMostWordEnds];
  int32_t unitCount;
  HwrResultUnit units[kMostUnits];
};

// Writes one sentence of a line's result, letter after letter, along the ink.
//
// A word of more than 32 letters goes on in the next entry. When the entries or the rows are used up, the sentence
// ends.
class SentenceWriter {
 public:
  SentenceWriter(const uint16_t* ink, int32_t pointCount, HwrHmmLineResult* result, HwrHmmSentence* sentence);

  void beginWord(float acousticScore, float lmScore, float posterior);
  // The next `frames` points that aren't pen lifts.
  void addLetter(uint16_t code, float score, int32_t frames);
  // Moves the letters' bounds onto pen lifts nearby.
  void finish();

 private:
  bool openEntry();

  const uint16_t* ink_;
  int32_t pointCount_;
  HwrHmmLineResult* result_;
  HwrHmmSentence* sentence_;
  HwrHmmWordEntry* entry_ = nullptr;
  float acousticScore_ = 0, lmScore_ = 0, posterior_ = 0;  // of a word that has no entry yet
  int32_t firstRow_;
  int32_t point_ = 0;
};

struct HwrInkRun {
  int32_t end;
  uint16_t firstPenUp, lastPenUp;  // 0xFFFF: none
};
// The run of ink from `start` that has `count` points besides pen lifts.
HwrInkRun GetActualEndPoint(const uint16_t* ink, int32_t pointCount, int32_t start, int32_t count);
void AdjustBoundary(const uint16_t* ink, int32_t pointCount, HwrHmmCharRow* row, HwrHmmCharRow* previous);

// The best path as one sentence. 1; 0 when it has no word.
int32_t WriteBestPath(const HwrResultContainer* container, const uint16_t* ink, int32_t pointCount,
                      HwrHmmLineResult* result, HwrHmmSentence* sentence);
