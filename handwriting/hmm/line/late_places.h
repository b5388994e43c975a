// Finds the place among the strokes where a late mark goes.
//
// Place k means before the stroke that is now at k. Several looks at the mark and its neighbours give points to places;
// the one with the most wins.
#pragma once

#include "handwriting/hmm/line/late_strokes.h"

class LatePlaces {
 public:
  LatePlaces(const HmmPoint* points, const HcrHmmStroke* pieces, int pieceCount, const HcrLineRect& rect,
             const StrokeList& ordered)
      : points_(points), pieces_(pieces), pieceCount_(pieceCount), rect_(rect), ordered_(ordered) {}

  // For the mark of `size` pieces from `index` on. The first piece has the box of all.
  int find(int index, int size);

 private:
  enum MarkClass { kSmall = 1, kRising = 2, kFalling = 4, kHat = 8, kShaped = 16 };

  int HatClassification(int index, int size, HmmPoint* apex) const;
  int classOfOne(const HcrHmmStroke& piece, HmmPoint* apex) const;
  int classOfJoined(int index, int size, HmmPoint* apex) const;
  int classOfPair(const HcrHmmStroke& a, const HcrHmmStroke& b, HmmPoint* apex) const;
  HmmPoint apexOf(int index, int size) const;

  int bestPlace() const;
  int CrossScore(const HcrHmmStroke& mark);
  void XOrderInsert(const HcrHmmStroke& mark, int markClass, HmmPoint apex);
  bool placeUnderHighMark(const HcrHmmStroke& mark);
  bool placeByClass(const HcrHmmStroke& mark, int markClass, HmmPoint apex);
  void OverlapScore(const HcrHmmStroke& mark);
  void CentPointdisScore(const HcrHmmStroke& mark);
  int TwoPointHatScore(const HcrHmmStroke& mark);
  void NewStrokeScore();
  void LastStrokeScore(const HcrHmmStroke& mark, int crossings);
  void EndStrokeSearch(const HcrHmmStroke& mark);
  int targetFor(int place, const HcrHmmStroke& mark) const;
  int findPiece(const HcrHmmStroke& stroke) const;
  int FixInsertPos(const HcrHmmStroke& mark, int place, int twin) const;
  bool FixInsertPosLongPoint(int place) const;

  const HmmPoint* points_;
  const HcrHmmStroke* pieces_;
  int pieceCount_;
  const HcrLineRect& rect_;
  const StrokeList& ordered_;
  int scores_[kMaxPieces + 1];
};
