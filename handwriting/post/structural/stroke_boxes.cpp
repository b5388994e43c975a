#include "handwriting/post/structural/stroke_boxes.h"

#include <algorithm>

#include "handwriting/ground/engine_state.h"
#include "handwriting/post/structural/letter_sets.h"

namespace {

void FindBox(const StruUnit& unit, HcrPathSeg* seg) {
  if (static_cast<int16_t>(seg->prims[0]) < 0) return;  // the box was set by hand
  int left = 4096, right = 0, top = 4096, bottom = 0;
  for (int i = 0; i < seg->primCount; ++i) {
    const HcrStrokeBox& box = unit.boxes[seg->prims[i]];
    left = std::min<int>(left, box.left);
    right = std::max<int>(right, box.right);
    top = std::min<int>(top, box.top);
    bottom = std::max<int>(bottom, box.bottom);
  }
  seg->left = static_cast<int16_t>(left);
  seg->right = static_cast<int16_t>(right);
  seg->top = static_cast<int16_t>(top);
  seg->bottom = static_cast<int16_t>(bottom);
}

// A capital of nearly the full height tells the letter size at once.
bool BandFromCapital(StruUnit* unit, const HcrWordPath& path) {
  int tallest = 0, smallest = 32767;
  for (int i = 0; i < path.segCount; ++i) {
    tallest = std::max(tallest, SegHeight(path.segs[i]));
    smallest = std::min(smallest, SegHeight(path.segs[i]));
  }
  if (2 * smallest <= tallest) return false;
  for (int i = 0; i < path.segCount; ++i) {
    const HcrPathSeg& seg = path.segs[i];
    const int height = SegHeight(seg);
    const uint16_t code = seg.candCode[0];
    if (!hcrIsCapitalLetter(code) || 2 * height <= unit->extentHeight() || 10 * height <= 7 * tallest) continue;
    unit->bandTop = seg.top;
    unit->bandBottom = seg.bottom;
    unit->bandHeight = code >= 'A' && code <= 'Z' ? -1 : -2;
    return true;
  }
  return false;
}

// The small letters of a path without ascender or descender, as far as the recogniser is sure of the case.
struct SmallLetters {
  int count = 0, heightSum = 0;
  int largest = 0, largestAt = -1;
  int second = 0, secondAt = -1;
  int smallest = 4096;

  void add(int height, int at) {
    ++count;
    heightSum += height;
    smallest = std::min(smallest, height);
    if (height > largest) {
      if (largest > 0 && largest > second) {
        second = largest;
        secondAt = largestAt;
      }
      largest = height;
      largestAt = at;
    } else if (height > second && height < largest) {
      second = height;
      secondAt = at;
    }
  }

  // Takes out one or two that are too large to be small letters; `-1` names those that stay.
  void dropOutliers(int extent) {
    const bool dropLargest =
        (2 * largest > 3 * second && largest < 5 * second) || (2 * largest > 5 * smallest && 5 * smallest > extent);
    const bool dropSecond = (5 * smallest < 2 * second && 5 * smallest > extent) ||
                            (10 * second > 9 * largest && dropLargest && 5 * second > extent);
    drop(dropLargest, largest, &largestAt);
    drop(dropSecond, second, &secondAt);
  }

 private:
  void drop(bool really, int height, int* at) {
    if (!really) {
      *at = -1;
      return;
    }
    --count;
    heightSum -= height;
  }
};

bool IsSureSmallLetter(const HcrPathSeg& seg) {
  return hcrIsXHeightLetter(seg.candCode[0]) && seg.candCode[1] != seg.candCode[0] - 0x20;
}

void BandFromSmallLetters(StruUnit* unit, const HcrWordPath& path) {
  SmallLetters letters;
  for (int i = 1; i < path.segCount; ++i) {
    if (IsSureSmallLetter(path.segs[i])) letters.add(SegHeight(path.segs[i]), i);
  }
  letters.dropOutliers(unit->extentHeight());
  for (int i = 1; i < path.segCount; ++i) {
    const HcrPathSeg& seg = path.segs[i];
    if (!IsSureSmallLetter(seg) || i == letters.largestAt || i == letters.secondAt) continue;
    unit->bandTop = std::min<int>(unit->bandTop, seg.top);
    unit->bandBottom = std::max<int>(unit->bandBottom, seg.bottom);
  }
  if (letters.heightSum != 0 && letters.count > 0) unit->bandHeight = letters.heightSum / letters.count;
}

}  // namespace

void FillStrokeBoxes(StruUnit* unit, const HcrStrokeInfo* strokes, int count) {
  // A character may have more strokes than the boxes hold; the rules look at the first ones.
  unit->boxCount = std::min<int>(count, kLineStrokes);
  for (int i = 0; i < unit->boxCount; ++i) {
    const HcrStrokeInfo& s = strokes[i];
    unit->boxes[i] = {s.x0,         s.x1,  s.y0, s.y1, s.lastX, s.lastY, s.firstX, s.firstY, s.lineFirstPoint,
                      s.pointCount, s.flag};
  }
}

void ParaCal(StruUnit* unit, int pathIndex) {
  HcrWordPath& path = unit->input->paths[pathIndex];
  for (int i = 0; i < path.segCount; ++i) FindBox(*unit, path.segs + i);
  for (int i = 0; i < unit->boxCount; ++i) {
    unit->extentTop = std::min<int>(unit->extentTop, unit->boxes[i].top);
    unit->extentBottom = std::max<int>(unit->extentBottom, unit->boxes[i].bottom);
  }
  // The band lives on from path to path: one that tells nothing keeps it.
  if (path.segCount < 2) return;
  if (!BandFromCapital(unit, path)) BandFromSmallLetters(unit, path);
}

int SeparateCharIdxData(const StruUnit& unit, const HcrPathSeg& seg, uint16_t* out) {
  int length = 0;
  for (int i = 0; i < seg.primCount; ++i) {
    const HcrStrokeBox& box = unit.boxes[seg.prims[i]];
    const int pairs = box.pointCount + 1;  // with the mark that ends the stroke
    std::copy_n(unit.ink + 2 * box.firstPoint, 2 * pairs, out + 2 * length);
    length += pairs;
  }
  out[2 * length] = out[2 * length + 1] = 0xFFFF;
  return length + 1;
}
