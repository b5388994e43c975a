// The older entry: pens and brushes that draw while the ink is being written, and whole characters.
#include "beautify/engine/pens/tools.h"

#include <random>

#include "beautify/engine/geometry/beziers.h"
#include "tests/support/cb_engine.h"

namespace {

using Words = std::vector<uint16_t>;

// These values are the tool numbers handed to the entry. The gaps matter: 3 is used below as a
// number without a tool.
enum Tool { kPen = 0, kWritingBrush = 1, kCrayon = 2, kPenTip = 5, kCharacter = 7, kZenBrush = 8 };

// Runs the entry on one engine, whose state carries the last speed and width from call to call.
// The result buffer is shared too and isn't cleared in between.
class PenTools : public testing::Test {
 protected:
  Words draw(int tool, const Ink& ink, int width, bool goOn = false, uint32_t room = kCbResultSize) {
    // The entry takes a pointer it may write through, so it gets a copy. A heap block of exactly
    // the ink's size lets a memory checker notice any access past its end.
    std::unique_ptr<uint16_t[]> copy(new uint16_t[ink.words().size()]);
    std::copy(ink.words().begin(), ink.words().end(), copy.get());
    // Goes in as the room in the result and comes back as the bytes written.
    bytes = room;
    status = CbBeautifyTraj(copy.get(), ink.pairs(), tool, width, goOn, engine.block(), result.get(), &bytes);
    // Holds after every call, whatever its status.
    EXPECT_EQ(CbPoolTop(), 0);
    return Words(result.get(), result.get() + bytes / 2);
  }
  void remember(uint16_t speed, uint16_t width) {
    engine.state().penWords[0] = speed;
    engine.state().penWords[1] = width;
  }
  std::pair<int, int> remembered() { return {engine.state().penWords[0], engine.state().penWords[1]}; }

  Engine engine;
  std::unique_ptr<uint16_t[]> result{new uint16_t[kCbResultSize / 2]()};
  uint32_t bytes = 0;
  int status = 0;
};

// At the default density 38 a width of 100 is 38 pixels, between 19 and 76.
TEST_F(PenTools, TheWidthFollowsTheSpeed) {
  // The last leg of the stroke has the given length.
  const auto stroke = [](int points, int leg) {
    // An earlier stroke comes first and must not count. With 4 points and a leg of 12 the last
    // stroke is at x = 100, 101, 102 and 114.
    Ink ink = Ink().point(9, 9).up();
    for (int i = 0; i < points - 1; ++i) ink.point(100 + i, 100);
    return ink.point(100 + points - 2 + leg, 100);
  };
  // A faster leg makes the line one pixel narrower, a slower one a pixel wider, within half and
  // twice the base width. The pen does so from three points on and starts at 38 before that. The
  // writing brush ignores small changes: from 10, legs of 12 and 7 leave the width alone, 13 and 6
  // don't. The nib takes the width of 100 as it is, without the density, so 900 is held at 200.
  const struct {
    int tool, points, leg;
    uint16_t lastSpeed, lastWidth;
    int width;
  } rows[] = {
      {kPen, 4, 12, 10, 40, 39},          {kPen, 4, 8, 10, 40, 41},           {kPen, 4, 10, 10, 40, 40},
      {kPen, 4, 8, 10, 76, 76},           {kPen, 4, 12, 10, 0, 19},           {kPen, 2, 12, 10, 40, 38},
      {kWritingBrush, 3, 12, 10, 40, 40}, {kWritingBrush, 3, 13, 10, 40, 39}, {kWritingBrush, 3, 7, 10, 40, 40},
      {kWritingBrush, 3, 6, 10, 40, 41},  {kWritingBrush, 2, 6, 10, 40, 40},  {kPenTip, 3, 13, 10, 60, 59},
      {kPenTip, 3, 13, 10, 900, 200},     {kPenTip, 2, 13, 10, 60, 60},       {kCrayon, 2, 12, 10, 40, 39},
      {kZenBrush, 2, 8, 10, 40, 41},
  };
  for (const auto& row : rows) {
    SCOPED_TRACE(testing::Message() << "tool " << row.tool << ", leg " << row.leg << ", from " << row.lastWidth);
    remember(row.lastSpeed, row.lastWidth);
    draw(row.tool, stroke(row.points, row.leg), 100, true);
    EXPECT_EQ(remembered(), std::pair(row.leg, row.width));
    // Without goOn the remembered width is dropped for the base width, but the speed is still
    // noted.
    draw(row.tool, stroke(row.points, row.leg), 100, false);
    EXPECT_EQ(remembered(), std::pair(row.leg, row.tool == kPenTip ? 100 : 38));
  }
  remember(10, 2);
  // The speed is unchanged and the width was 2, so only a lower limit can give 3.
  draw(kPenTip, stroke(3, 10), 2, true);
  EXPECT_EQ(remembered().second, 3) << "a nib keeps a width";
}

TEST_F(PenTools, WhatEachToolWrites) {
  const Ink none = Ink().point(5, 5).up(), tap = Ink().point(8, 9), way = Ink().point(1, 1).point(10, 10).point(14, 11);
  const Ink rest = Ink().point(10, 10).point(10, 10);
  const Words end = {0xFFFF, 0xFFFF};
  // The pen's result starts with its size in bytes and its width, then has four points, newest
  // first, with the oldest repeated when there are fewer. A nib takes 36 bytes for each step of
  // the way, and the closing mark 4: four steps give 148. The words compared may reach past the
  // byte count, as in the first two rows.
  const struct {
    const char* name;
    int tool;
    Ink ink;
    uint32_t bytes;
    Words words;  // as the result begins
  } rows[] = {
      {"pen, nothing", kPen, none, 2, {2, 0}},
      {"pen, no ink", kPen, Ink(), 2, {2, 0}},
      {"pen, a tap", kPen, tap, 20, {20, 38, 8, 9, 8, 9, 8, 9, 8, 9}},
      {"pen, three points", kPen, way, 20, {20, 38, 14, 11, 10, 10, 1, 1, 1, 1}},
      {"brush, nothing", kWritingBrush, none, 4, {0, 38}},
      {"brush, a tap", kWritingBrush, tap, 4, {0, 38, 8, 9}},
      {"brush, no way", kWritingBrush, rest, 0, {}},
      {"brush", kWritingBrush, way, 16, {0, 38, 10, 10, 11, 10, 12, 10, 13, 10}},
      {"crayon, nothing", kCrayon, none, 0, {}},
      {"crayon, a tap", kCrayon, tap, 200, {}},
      {"crayon, no way", kCrayon, rest, 0, {}},
      {"crayon", kCrayon, way, 400, {}},
      {"nib, nothing", kPenTip, none, 4, end},
      {"nib, a tap", kPenTip, tap, 40, {8, 9}},
      {"nib, no way", kPenTip, rest, 4, end},
      {"nib", kPenTip, way, 4 * 36 + 4, {10, 10}},
      {"zen, nothing", kZenBrush, none, 0, {}},
      {"zen, a tap", kZenBrush, tap, 400, {20, 9, 8, 9, 20, 9, 8, 9}},  // an end off the edge goes to the middle
      {"zen, no way", kZenBrush, rest, 400, {22, 10, 10, 10}},
      {"zen", kZenBrush, way, 800, {}},
      {"no tool", 3, way, 4, end},
  };
  for (const auto& row : rows) {
    SCOPED_TRACE(row.name);
    draw(row.tool, row.ink, 100);
    EXPECT_EQ(status, 0);
    EXPECT_EQ(bytes, row.bytes);
    EXPECT_EQ(Words(result.get(), result.get() + row.words.size()), row.words);
  }

  CbPoint nib[6];
  MakePenTipShape(nib, {100, 200}, 57);
  EXPECT_EQ(nib[0], (CbPoint{100, 200}));
  EXPECT_EQ(nib[2], (CbPoint{152, 219}));
}

TEST_F(PenTools, StayInTheirRoom) {
  const Ink way = Ink().point(10, 10).point(14, 11), far = Ink().point(0, 0).point(65534, 65535);
  remember(7, 7);
  // The brush needs 16 bytes for this way. With 8 it must leave the remembered speed and width as
  // they were.
  draw(kWritingBrush, way, 100, false, 8);
  EXPECT_EQ(bytes, 8u);
  EXPECT_EQ(remembered(), std::pair(7, 7));
  // Only whole nibs are written, and 4 bytes are kept for the closing mark: 39 holds no nib, 40 to
  // 75 one, 76 two.
  for (auto [room, expected] : {std::pair{39u, 4u}, {40u, 40u}, {75u, 40u}, {76u, 76u}, {1000u, 148u}}) {
    draw(kPenTip, way, 100, false, room);
    EXPECT_EQ(bytes, expected);
    Contours(result.get(), bytes);
  }
  // A way across the whole range asks for more than the buffer holds. The lower bound makes sure
  // that the tools fill much of it and don't just give up.
  for (int tool : {kWritingBrush, kCrayon, kPenTip, kZenBrush}) {
    draw(tool, far, 100, false, kCbResultSize);
    EXPECT_LE(bytes, kCbResultSize);
    EXPECT_GT(bytes, 200000u);
  }
}

TEST_F(PenTools, TexturesDependOnTheInkAlone) {
  for (int tool : {kCrayon, kZenBrush}) {
    const Ink way = Ink().point(300, 300).point(340, 320);
    const Words once = draw(tool, way, 100);
    // Neither a new seed nor an earlier point may change the texture, while moving the leg by a
    // single pixel must.
    cb_srand(99);
    EXPECT_EQ(draw(tool, Ink().point(1, 1).point(300, 300).point(340, 320), 100), once);
    EXPECT_NE(draw(tool, Ink().point(301, 300).point(341, 320), 100), once);
    // The marks lie about the way of the pen.
    for (size_t i = 0; i < once.size(); i += 2) {
      // The middle of the leg is (320, 310). Marks may lie half the leg's extent from it, 20
      // across and 10 down, plus the width of 38.
      EXPECT_NEAR(once[i], 320, 20 + 38);
      EXPECT_NEAR(once[i + 1], 310, 10 + 38);
    }
  }
  double angles[kCbBatch];
  // The y axis points down, so a way towards larger y has a negative angle.
  for (auto [dx, dy, along] :
       {std::tuple{5, 0, 0.0}, {0, 5, -1.5708}, {0, -5, 1.5708}, {5, 5, 0.7854}, {5, -5, -0.7854}}) {
    MakeBristleAngles(100, 100, 100 + dx, 100 + dy, angles);
    // The init capture copies along, because C++17 doesn't let a lambda capture a structured
    // binding by its plain name.
    const auto straight =
        std::count_if(angles, angles + kCbBatch, [along = along](double a) { return std::fabs(a - along) < 0.001; });
    // Some of the batch follow the way exactly, but not too many; the others have to stray.
    EXPECT_GT(straight, 10);
    EXPECT_LT(straight, 40);
  }
}

TEST_F(PenTools, WholeCharacters) {
  engine.style(25, 50);
  const Ink character =
      Ink().line(300, 300, 700, 300).line(700, 310, 700, 700).up().line(300, 500, 600, 500).up().end();
  draw(kCharacter, character, 0);
  ASSERT_EQ(status, kCbOk);
  EXPECT_EQ(Contours(result.get(), bytes).size(), 2u);
  // The box is asked for in words, hence bytes / 2.
  const CbBox drawn = ComputeBoundBox(reinterpret_cast<CbPoint*>(result.get()), static_cast<int>(bytes / 2));
  EXPECT_NEAR(drawn.minX, 300, 30);
  EXPECT_NEAR(drawn.maxX, 700, 30);
  EXPECT_NEAR(drawn.minY, 300, 30);
  EXPECT_NEAR(drawn.maxY, 700, 30);

  // Small ink is enlarged on the way, as far as it can be, and comes back to its place.
  for (const Ink& small : {Ink().line(300, 300, 350, 320, 5).up(), Ink().line(60000, 300, 60050, 320, 5).up(),
                           Ink().point(1200, 900).up()}) {
    draw(kCharacter, small, 0);
    ASSERT_EQ(status, kCbOk);
    const auto contours = Contours(result.get(), bytes);
    ASSERT_EQ(contours.size(), 1u);
    for (const CbBezier& b : contours[0]) {
      // The added 20 and 10 bring the first point near the middle of a 50 by 20 ink, and the wide
      // limit covers the rest of it and the pen's width.
      EXPECT_NEAR(b[0].x, small.words()[0] + 20, 60);
      EXPECT_NEAR(b[0].y, small.words()[1] + 10, 60);
    }
  }

  // The comma operator finishes the draw before status is read.
  EXPECT_EQ((draw(kCharacter, Ink().end(), 0), status), kCbNoInk);
  // Called directly, since draw() would pass a copy and not a null pointer.
  EXPECT_EQ(CbBeautifyTraj(nullptr, 0, kCharacter, 0, 0, engine.block(), result.get(), &bytes), kCbNull);
  CbSetBeautifyMode(2, engine.block());
  draw(kCharacter, character, 0);
  EXPECT_EQ(Contours(result.get(), bytes, false).size(), 2u);
}

TEST_F(PenTools, SecondContoursAreForContoursOnly) {
  const Ink way = Ink().point(10, 10).point(14, 11).point(18, 12);
  CbSetOutContourFlag(1, engine.block());
  // The nib's size doubles, and an unknown tool writes two closing marks instead of one. The other
  // sizes are those without the flag: the last leg is again 4 across and 1 down.
  for (auto [tool, expected] : {std::pair<int, uint32_t>{kPen, 20},
                                {kWritingBrush, 16},
                                {kCrayon, 400},
                                {kPenTip, 2 * 148},
                                {kZenBrush, 800},
                                {3, 8}}) {
    SCOPED_TRACE(tool);
    draw(tool, way, 100);
    EXPECT_EQ(bytes, expected);
  }
  // 200 bytes hold the first 148 but not 296, so the second contours are left out as a whole.
  draw(kPenTip, way, 100, false, 200);
  EXPECT_EQ(bytes, 148u) << "no room for them";
}

TEST_F(PenTools, AnyInkGivesAResultOrAStatus) {
  // The fixed seed lets a failing round come back. All rounds draw from one generator, so a round
  // can't be run alone, and an added draw changes everything after it.
  std::mt19937 random(11);
  // Gives 0 to n - 1, so n must be above 0.
  const auto upTo = [&](int n) { return static_cast<int>(random() % static_cast<unsigned>(n)); };
  for (int round = 0; round < 300; ++round) {
    SCOPED_TRACE(round);
    const int style = upTo(34);
    engine.style(style, upTo(100));
    // Three rounds in four use the default density of 38, the others anything from 0 to 512.
    CbSetRect(1280, 1024, static_cast<uint32_t>(upTo(4) ? 38 : upTo(513)), engine.block());
    // Two thirds of the rounds use ordinary ink; the rest is split between the full range and a
    // tiny one, where points often coincide.
    const int range = upTo(3) ? 1000 : upTo(2) ? 65534 : 20;
    Ink ink;
    for (int strokes = upTo(4); strokes >= 0; --strokes) {
      for (int points = upTo(60); points >= 0; --points) ink.point(upTo(range), upTo(range));
      // About one stroke in eight gets no end, so it runs into the next one or leaves the ink
      // open.
      if (upTo(8)) ink.up();
    }
    const int tool = upTo(2) ? kCharacter : upTo(10);
    // Widths go from -10 to 289, and tool numbers include some that name no tool. For most rounds
    // the check is that the call returns with an empty pool.
    draw(tool, ink, upTo(300) - 10, upTo(2));
    if (tool == kCharacter && status == kCbOk) Contours(result.get(), bytes, style != 20 && style != 21);
  }
}

}  // namespace
