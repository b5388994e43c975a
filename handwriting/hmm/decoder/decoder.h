// The decoder of European lines: frames of ink go in, words with their letters come out.
//
// A line is decoded in one call or piece by piece, a gap between words behind each piece:
//
//   InitHWRDecModFromBuffer(image, &consumed, language, &stopFlag);  // once a database, then the tables behind it
//   BindHwrGaussTables(image.from(consumed));
//   DecodeHWRDecMod(frames, frameCount, bounds, boundCount, kHwrLineStart | kHwrLineEnd);
//   CvtResultHWRDecMod(ink, pointCount, result, spareSentence);  // the best reading
//   ProcessLattice(ink, pointCount, result);                     // the ten best ones
//
// The model is a tree of words whose branches are letters, each letter a chain of states that explain frames, and a
// language model (model.h). The search moves tokens along all branches at once (instance.h); what it leaves is the best
// path (results.h) and a lattice (lattice.h) from which the sentences are chosen (nbest.h). One model is bound at a
// time, for the whole process.
#pragma once

#include <cstdint>

#include "base/bytes.h"

struct HwrHmmLineResult;
struct HwrHmmSentence;

enum HwrDecFlags : int32_t {
  kHwrLineStart = 1,
  kHwrLineGoesOn = 2,  // neither its start nor its end
  kHwrLineEnd = 4,
};

enum HwrDecStatus : int32_t {
  kDecBound = 0,
  kDecNoImage = -1,
  kDecNoHeap = -21,
  kDecBadHmmSet = -32,  // or the flag before it
  kDecBadLexTree = -33,
  kDecBadNGram = -34,
  kDecBadLookAhead = -35,
  kDecNoContainer = -41,
  kDecNoLattice = -42,
  kDecNoInstance = -53,
};

// Adds the length of the model to `consumed`; the Gaussian tables begin there. Below 0 nothing is bound. The image must
// live as long as it is bound, and so must `stopFlag`, which may be null: decoding ends with 2017 when it is 1.
int32_t InitHWRDecModFromBuffer(Bytes image, uint32_t* consumed, int32_t languageId, const uint16_t* stopFlag);
// False for tables that don't fit the model, which is released then.
bool BindHwrGaussTables(Bytes tables);

// `frames` has 40 features a frame. `bounds` are the frames, counted from the line's start, behind which a letter may
// end; negative ones lie within a stroke. 0; 2 when nothing is bound; 2000 without memory; 2017 when stopped.
int32_t DecodeHWRDecMod(const float* frames, int32_t frameCount, const int16_t* bounds, int32_t boundCount,
                        int32_t flags);
int32_t ReleaseHWRDecMod();

// Both append rows behind those in use. `ink` is pairs of (x, y) with (0xFFFF, 0) behind each stroke; `pointCount` is
// without the end pair.
//
// The best path as one sentence: 1; 0 when it has no word; -1 when nothing is bound.
int32_t CvtResultHWRDecMod(const uint16_t* ink, int32_t pointCount, HwrHmmLineResult* lineResult, HwrHmmSentence* slot);
// The best sentences, from the first place on: their number; below 0 when there is none. Only once a line, for the
// lattice's frames become points of the ink.
int32_t ProcessLattice(const uint16_t* ink, int32_t pointCount, HwrHmmLineResult* lineResult);
