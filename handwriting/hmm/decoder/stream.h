// Decodes a line as a stream: a start, one piece of ink after the other, and an end that writes the results.
#pragma once

#include "handwriting/hmm/decoder/frame.h"
#include "handwriting/hmm/decoder/instance.h"

int32_t StreamDecodeStart(HwrDecInst* inst);
// `frames` are rows of 40 features. `bounds` count from the line's start; their sign doesn't matter.
int32_t StreamDecodeProcFeaBlk(HwrDecInst* inst, const float* frames, int32_t frameCount, const int16_t* bounds,
                               int32_t boundCount);
// Between two pieces lies a gap: what goes on begins a new word.
void LineEndPruneWordSeperate(HwrDecInst* inst);
int32_t StreamDecodeEnd(HwrDecInst* inst);

// How the line's end hands on what was found (stream_results.cpp). `last` is the line's last word end.
void WriteWordEnds(const HwrDecInst* inst, HwrWordLink* last, HwrResultContainer* container);
void WriteLattice(const HwrDecInst* inst, HwrWordLink* last, HwrLattice* lattice);
