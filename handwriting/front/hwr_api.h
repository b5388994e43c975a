// The handwriting engine as its host sees it: size a block, bind a database to it, recognise ink.
//
// The host owns the block and the images; both must live while they are bound. Ink is pairs of (x, y) from 0 to 32,767:
// (0xFFFF, 0) ends a stroke, (0xFFFF, 0xFFFF) ends the ink, as `TakeInk` (base/sent_ink.h) makes it. The point count
// includes these marks and is kMaxInkPairs at most. A mark that ends nothing is passed over.
// A result is a list of candidates, best first, each closed by 0xFFFF, the list by 0.
//
// The way of the ink: preparation/ answers dots and gestures at once, cuts pages into lines (line_split.h, and
// page_cut.h for European ones, where late_marks.h puts late commas back) and describes all other ink (preprocess.h).
// drivers/ leads that through recognisers, segmentation and post-processing, a file for each kind of result. These are
// the other folders of handwriting/, and each uses only those named behind it:
//   post/text_post.h         corrects what was read, and makes texts of it
//   segment/segment.h        cuts a line into characters; its grouping/ joins strokes first (groups.h)
//   hmm/line/recogniser.h    reads European lines; hmm/korean/api.h tells Korean characters apart that look alike
//   characters/api.h         recognises single characters
//   ground/engine_state.h    holds what they share: the engine's block, strokes, lines
#pragma once

#include <cstddef>
#include <cstdint>

#include "base/bytes.h"
#include "handwriting/ground/memory/results.h"

uint32_t HwrGetVersion();
// The version of a database image; 0 when it has none.
uint32_t HwrGetDbVersion(Bytes database);

int16_t HwrGetRamSize(uint32_t* size, uint16_t language);
int16_t HwrLoadDB(Bytes database, Bytes dictionary, void* block, uint16_t olMode);
void HwrReleaseDB(void* block);

int16_t HwrSetRange(uint16_t range, void* block);
int16_t HwrSetRect(uint16_t width, uint16_t height, uint16_t referenceSize, void* block);

// Quick screens may send more ink than recognition takes. Leaves out points that it doesn't need, in place, and returns
// the number of pairs that stay.
size_t HwrThinInk(uint16_t* ink, size_t pairCount);
// Recognition works on the ink in place: what it holds afterwards is nobody's business.
// `candidates` takes 25 units a candidate and one more.
int16_t HwrRecogChar(uint16_t* ink, uint16_t pointCount, void* block, uint16_t* candidates, uint16_t candidateCount,
                     const uint16_t* previous, uint16_t previousLength);
// `candidates` takes up to 10 candidates of 96 units and a mark each, and one unit more.
int16_t HwrRecogText(uint16_t* ink, uint16_t pointCount, uint16_t textFlag, void* block, uint16_t* candidates,
                     uint16_t candidateCount, HwrCharInfo* characters, uint16_t* characterCount,
                     const uint16_t* previous, uint16_t previousLength);
// The same with weights for the recognition and the language model in cutting a line; each counts when above -0.1,
// for this call and the later ones. No Java method leads here.
int16_t HwrRecogText1(uint16_t* ink, uint16_t pointCount, uint16_t textFlag, void* block, uint16_t* candidates,
                      uint16_t candidateCount, HwrCharInfo* characters, uint16_t* characterCount,
                      const uint16_t* previous, uint16_t previousLength, float recognitionWeight, float modelWeight);
int16_t HwrRecogString();

// Reads the Latin words of the last Chinese, Japanese or Korean text once more with a European database, and puts the
// text with these words in front of the others. `characters` are the places that came with the text, or null.
// No Java method leads here.
int16_t HwrRecogEngWords(Bytes database, void* block, uint16_t* text, HwrCharInfo* characters,
                         uint16_t* characterCount);
// The box and the prepared ink of a word of the last European text. kHwrNoState: there is no such word.
// No Java method leads here.
int16_t HwrGetWordRect(uint16_t index, uint16_t* left, uint16_t* top, uint16_t* right, uint16_t* bottom,
                       uint16_t* points, uint16_t* pointCount, void* block);
// Ends a running text recognition at the next line. May be called from another thread.
int16_t HwrStopRecog(void* block);
