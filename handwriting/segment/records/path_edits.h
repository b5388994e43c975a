// Copies paths and joins characters of a path.
#pragma once

#include "handwriting/ground/records/seg_path.h"

struct HcrPreSegRecord;
struct HcrSegCandRecog;

// A character without strokes. Whatever is joined to it gives it its box and its centre.
void ClearSegment(HcrPathSeg* seg);

// The closed characters of a path; the others of the copy have no strokes.
void CopyWordPath(const HcrWordPath& from, HcrWordPath* to);
// And the open one behind them, which the search still extends.
void CopyWordPathForBeamSearch(const HcrWordPath& from, HcrWordPath* to);

// Joins strokes to a character, which has to be read again then. It keeps the numbers of the first 32 strokes; box,
// centre and point count are those of all. Scores and `groupSpan` are the caller's.
void AddTempl(HcrPathSeg* seg, const HcrPathSeg& other);
void AddPreSegTempl(HcrPathSeg* seg, const HcrPreSegRecord& group);

// One character of all those of a path. Its scores are those of the first.
void JoinSegments(const HcrWordPath& from, HcrWordPath* to);

// Gives a character the candidates that were read in a run.
void TakeReading(const HcrSegCandRecog& reading, HcrPathSeg* seg);
void ClearCandidates(HcrPathSeg* seg);

// Moves a path to the front or to another place; those it passes move up.
void MovePath(HcrWordPath* paths, int from, int to);
