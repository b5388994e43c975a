// From ink to outlines: the roads through the engine, joints, damaged ink.
#include <random>

#include "tests/support/cb_engine.h"

namespace {

Ink TenStrokes() {
  Ink ink;
  ink.line(300, 150, 700, 140).up().line(500, 60, 495, 500).up().line(480, 160, 250, 420).up();
  ink.line(510, 170, 760, 400).up().line(350, 500, 650, 495).up().line(200, 600, 800, 590).up();
  ink.line(500, 500, 500, 800).up().line(300, 650, 250, 760).up().arc(650, 700, 90, 180, 420).up();
  return ink.line(350, 850, 700, 845).line(700, 845, 690, 950).line(690, 950, 640, 920).up().end();
}

}  // namespace

TEST(CbBeautify, ATapBecomesARoundDot) {
  Engine engine;
  EXPECT_EQ(engine.beautify(Ink().point(300, 400).up().end()), kCbOk);
  EXPECT_EQ(engine.bytes(), 72u);
  EXPECT_EQ(engine.state().segmentCount, 4);
  EXPECT_EQ(engine.contours().at(0)[0][0], (CbPoint{312, 400}));
  // A mark before the tap is not the tap.
  EXPECT_EQ(engine.beautify(Ink().up().point(300, 400).up().end()), kCbOk);
  EXPECT_EQ(engine.contours().at(0)[0][0], (CbPoint{312, 400}));

  for (const Ink& nothing : {Ink(), Ink().end(), Ink().up().up().end()}) {
    EXPECT_EQ(engine.beautify(nothing), kCbNoInk);
  }
  EXPECT_EQ(CbBeautifyHwr(nullptr, 1, engine.block(), nullptr, nullptr), kCbNull);
}

TEST(CbBeautify, OneContourAStroke) {
  Engine engine;
  for (int style : {25, 18}) {
    engine.style(style, 50);
    EXPECT_EQ(engine.beautify(TenStrokes()), kCbOk);
    EXPECT_EQ(engine.contours().size(), 10u);
  }
}
