// What a Japanese character may be instead: one row for each confusion.
#pragma once

#include "handwriting/post/structural/char_measures.h"
#include "handwriting/post/structural/stroke_shapes.h"

// A character among Japanese ones.
struct JapaneseChar : CharMeasures {
  explicit JapaneseChar(const StruChar& character);

  bool afterHiragana, afterKatakana, afterDigit;
  bool beforeHiragana, beforeKatakana, beforeDigit;
  int drop, dropToNext;  // how far its top lies below that of the previous character, and of the next
  WritePosition position;

  bool isFirst() const { return place == 0; }
  bool isBetweenHiragana() const { return afterHiragana && beforeHiragana; }
  bool isBetweenKatakana() const { return afterKatakana && beforeKatakana; }
  bool isNearHiragana() const { return afterHiragana || beforeHiragana; }
  bool isNearKatakana() const { return afterKatakana || beforeKatakana; }
  bool isAfterKana() const { return afterHiragana || afterKatakana; }
  bool isBeforeKana() const { return beforeHiragana || beforeKatakana; }
  // Height and drop, against one another: `a` times the one is less than `b` times the other.
  bool isTiny(int a, int b) const { return a * height < b * areaHeight; }
  bool isSmall(int a, int b) const { return a * height < b * previous.height; }
  bool isTall(int a, int b) const { return a * previous.height < b * height; }
  bool isLow(int a, int b) const { return a * height < b * drop; }
  bool isHigh(int a, int b) const { return a * drop < b * height; }
  bool isLevel(int a, int b) const { return a * drop < b * previous.height; }
  bool isSmallBefore(int a, int b) const { return a * height < b * next.height; }
  bool isTallBefore(int a, int b) const { return a * next.height < b * height; }
  bool isLowBefore(int a, int b) const { return a * height < b * dropToNext; }
  bool startsCrossed() const { return strokes > 1 && CalCrossPoint(unit, first.index, second.index); }
};

enum class Confusion {
  kGoesOn,  // nothing more to say
  kDemote,  // it isn't the candidate
  kSplit,   // it is two digits
};

// Asks all rows about the candidate at a place, which they may exchange for another.
Confusion JudgeConfusions(const JapaneseChar& c, int place, uint16_t* code);
