// A calligraphy engine with its block, a style database and a result buffer, each allocated at its exact size so that
// the address checker sees every step beyond. After each call the engine's pool must be empty again.
#pragma once

#include <gtest/gtest.h>

#include <memory>
#include <vector>

#include "beautify/engine/cb_api.h"
#include "beautify/engine/records/memory.h"
#include "tests/support/ink_builder.h"
#include "tests/support/style_db.h"

// The Beziers of each contour of a list. Reports what no list may have: an end too early, an open contour, a Bezier
// that does not start where the last one ended. `chained` false leaves the last out.
inline std::vector<std::vector<CbBezier>> Contours(const uint16_t* words, uint32_t bytes, bool chained = true) {
  std::vector<std::vector<CbBezier>> contours;
  const CbPoint* p = reinterpret_cast<const CbPoint*>(words);
  const CbPoint* end = p + bytes / 4;
  std::vector<CbBezier> contour;
  while (p < end && !(*p == kCbListEnd)) {
    if (*p == kCbOffsetSection) {
      ++p;
    } else if (*p == kCbStrokeEnd) {
      EXPECT_FALSE(contour.empty());
      if (chained && !contour.empty()) {
        EXPECT_EQ(contour.front()[0], contour.back()[3]) << "contour not closed";
      }
      contours.push_back(contour);
      contour.clear();
      ++p;
    } else {
      if (end - p < 4) break;
      CbBezier b;
      for (int i = 0; i < 4; ++i) {
        b[i] = *p++;
        EXPECT_NE(b[i].x, kCbMark) << "a mark inside a Bezier";
      }
      if (chained && !contour.empty()) {
        EXPECT_EQ(contour.back()[3], b[0]) << "gap after Bezier " << contour.size();
      }
      contour.push_back(b);
    }
  }
  EXPECT_EQ(p + 1, end) << "the list ends where its length says";
  EXPECT_TRUE(contour.empty());
  return contours;
}

inline std::ostream& operator<<(std::ostream& out, CbPoint p) { return out << '(' << p.x << ", " << p.y << ')'; }
inline std::ostream& operator<<(std::ostream& out, const CbBezier& b) {
  return out << b[0] << ' ' << b[1] << ' ' << b[2] << ' ' << b[3];
}

class Engine {
 public:
  explicit Engine(const StyleDb& styles = StyleDb(40, 34).penWidths(34, 50)) : image_(styles.bytes()) {
    EXPECT_EQ(CbInitEngine(block()), kCbOk);
    if (image_.size() > 6) {
      EXPECT_EQ(CbLoadPDB(static_cast<uint32_t>(image_.size()), image_.data(), block()), kCbOk);
    }
  }
  ~Engine() { InitGlobalRam(nullptr); }

  void* block() { return block_.get(); }
  CbEngineState& state() { return *CbState(block()); }
  const uint16_t* result() const { return result_.get(); }
  uint32_t bytes() const { return bytes_; }

  Engine& style(int id, int penWidth = -1) {
    EXPECT_EQ(CbSetStyle(static_cast<uint32_t>(id), block()), kCbOk);
    if (penWidth >= 0) {
      EXPECT_EQ(CbSetStyleParam(4, static_cast<uint16_t>(penWidth), block()), kCbOk);
    }
    return *this;
  }
  // As Java's ink is drawn. It is copied: the engine may rescale it, and must not read past its end.
  int beautify(const Ink& sent) {
    InkShift inset;
    const Ink ink = sent.taken(kCbInkMargin, &inset);
    std::unique_ptr<uint16_t[]> copy(new uint16_t[ink.words().size()]);
    std::copy(ink.words().begin(), ink.words().end(), copy.get());
    std::fill_n(result_.get(), kCbResultSize / 2, uint16_t{0});
    bytes_ = kCbResultSize;
    const int status = CbBeautifyHwr(copy.get(), ink.pairs(), block(), result_.get(), &bytes_);
    if (status == kCbOk) CbMoveBack(inset, result_.get(), &bytes_);
    EXPECT_EQ(CbPoolTop(), 0) << "pool memory not given back";
    return status;
  }
  std::vector<std::vector<CbBezier>> contours(bool chained = true) const {
    return Contours(result_.get(), bytes_, chained);
  }

 private:
  struct Free {
    void operator()(void* p) const { std::free(p); }
  };
  std::unique_ptr<void, Free> block_{std::calloc(1, kCbEngineRamSize)};
  std::unique_ptr<uint16_t[]> result_{new uint16_t[kCbResultSize / 2]()};
  std::vector<uint8_t> image_;
  uint32_t bytes_ = 0;
};

// A character as people write it: horizontals, verticals, slants and a hook, several of them touching.
inline Ink TenStrokes() {
  Ink ink;
  ink.line(300, 150, 700, 140).up().line(500, 60, 495, 500).up().line(480, 160, 250, 420).up();
  ink.line(510, 170, 760, 400).up().line(350, 500, 650, 495).up().line(200, 600, 800, 590).up();
  ink.line(500, 500, 500, 800).up().line(300, 650, 250, 760).up().arc(650, 700, 90, 180, 420).up();
  return ink.line(350, 850, 700, 845).line(700, 845, 690, 950).line(690, 950, 640, 920).up().end();
}
