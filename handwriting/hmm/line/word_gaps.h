// Finds where the words of a line end, from the gaps between its strokes.
//
// A mixture of Gaussians, trained with the database, or a linear classifier tells the two kinds of gaps apart; which
// one depends on the language.
#pragma once

#include "base/bytes.h"
#include "handwriting/hmm/line/gap_features.h"
#include "handwriting/hmm/records/line.h"

constexpr uint32_t kGapModelBytes = 102600;

// Whether the section of a database can be used.
bool IsGapModel(Bytes model);

// Fills the word table of the line: the frames and the boundaries of each word. It stays empty when the line is to be
// read in one piece: its strokes are too many, or there is no model or no classifier for the language.
void FindWords(uint16_t language, Bytes model, const HmmPoint* points, int count, HcrHmmLineRec* line);

// 1 for each stroke that ends a word, else -1. Returns the number of strokes, 0 when they are too many.
int HWR_SpaceSegmentation(uint16_t language, Bytes model, const HmmPoint* points, int count, const HcrLineRect& rect,
                          int crossings, HcrGapLine* line, int* wordEnds);
// The score of a gap; above kWordGap it parts two words.
constexpr int kWordGap = 1700;
int ScoreGap(uint16_t language, Bytes model, const HcrGap& gap);
