// Which strokes stand behind the characters of a line's text.
#pragma once

#include <cstdint>

#include "handwriting/post/input/post_input.h"

// The characters of the path that the first text was read from. Two of them may have been joined to one (over_split.h);
// whatever stands behind them then moves up.
struct TextPlaces {
  const HcrWordPath& path;
  int joined = -1;

  int count() const { return path.segCount - (joined >= 0); }
  const HcrPathSeg& at(int place) const { return path.segs[place + (joined >= 0 && place > joined)]; }

  // The strokes of a character. Returns their number.
  int strokesAt(int place, uint16_t (&strokes)[2 * kMaxSegStrokes]) const;
};

// Writes strokes one behind the other, each closed by its end pair.
class InkWriter {
 public:
  InkWriter(uint16_t* out, int roomPairs) : out_(out), room_(roomPairs) {}

  void add(const uint16_t* points, const HcrStrokeInfo& stroke);
  // Ends the ink. Returns the number of pairs; 0 when they didn't fit.
  int end();

 private:
  void put(const uint16_t* points, int pairs);

  uint16_t* out_;
  int room_;
  int pairs_ = 0;
};

struct HcrSegCandRecord;
struct HwrEngineState;
struct HwrWordRegion;

// Tells the caller where each character was written, if it asked for that.
void hcrPostFillCharInfo(const HcrPostInput& input, const TextPlaces& places);

// Copies the ink of a Latin word behind that of the words before it. A space at its end is left out. False when there
// is no room.
bool hcrPostGetWordInk(const HcrPostInput& input, const TextPlaces& places, HwrWordRegion* word);
