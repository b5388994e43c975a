// The engine block as the host uses it: settings, styles, the pool.
#include "tests/support/cb_engine.h"

TEST(CbSettings, DefaultsAndRanges) {
  Engine engine;
  uint16_t width, height, density;
  EXPECT_EQ(CbGetRect(&width, &height, &density, engine.block()), kCbOk);
  EXPECT_EQ(width, 1280);
  EXPECT_EQ(height, 1024);
  EXPECT_EQ(density, 38);
  uint8_t slant, level, mode;
  CbGetSlantDir(&slant, engine.block());
  CbGetDistortLevel(&level, engine.block());
  CbGetBeautifyMode(&mode, engine.block());
  EXPECT_EQ(slant, 1);  // ink leans unless told otherwise
  EXPECT_EQ(level, 2);
  EXPECT_EQ(mode, 0);

  EXPECT_EQ(CbSetRect(8000, 8000, 512, engine.block()), kCbOk);
  // The limit is on the side, not on the product: 8001 by 100 is far smaller than the 8000 by 8000
  // just accepted, yet it is refused and the stored width stays 8000.
  EXPECT_EQ(CbSetRect(8001, 100, 38, engine.block()), kCbAreaTooLarge);
  CbGetRect(&width, nullptr, nullptr, engine.block());
  EXPECT_EQ(width, 8000);
  // A refused density does not undo the rectangle of the same call: width becomes 100 while
  // density keeps its 512. A caller cannot take this error to mean that nothing changed.
  EXPECT_EQ(CbSetRect(100, 100, 513, engine.block()), kCbDensityTooLarge);
  CbGetRect(&width, nullptr, &density, engine.block());
  EXPECT_EQ(width, 100);
  EXPECT_EQ(density, 512);

  uint32_t flag;
  CbSetOutContourFlag(5, engine.block());
  CbGetOutContourFlag(&flag, engine.block());
  EXPECT_EQ(flag, 1u);
  CbSetPenTipDir(4, engine.block());
  EXPECT_EQ(engine.state().penTipSin, -0.5);
  CbSetPenTipDir(8, engine.block());
  EXPECT_EQ(engine.state().penTipCos, 1.0);
  // EXPECT_EQ holds 0.0 and -0.0 equal, so the sign has to be asked for separately.
  EXPECT_TRUE(std::signbit(engine.state().penTipSin));
}

TEST(CbSettings, ANewStartKeepsTheStyles) {
  Engine engine;
  engine.style(3);
  CbSetSlantDir(2, engine.block());
  // Starting a block already in use resets the slant from 2 to its default 1 but leaves style 3
  // selected.
  EXPECT_EQ(CbInitEngine(engine.block()), kCbOk);
  EXPECT_EQ(engine.state().currentStyle, 3);
  EXPECT_EQ(engine.state().slantDir, 1);
  EXPECT_EQ(CbInitEngine(nullptr), kCbNull);
}

TEST(CbStyles, UserSlots) {
  // Four slots, of which the first two belong to the database: user styles get 2 and 3, and the
  // next request finds no room.
  Engine engine(StyleDb(4, 2));
  const uint16_t style[8] = {1, 2, 3, 4, 5, 6, 7, 8};
  uint32_t index = 99;
  EXPECT_EQ(CbAddStyle(&index, style, engine.block()), kCbOk);
  EXPECT_EQ(index, 2u);
  EXPECT_EQ(CbAddStyle(&index, style, engine.block()), kCbOk);
  EXPECT_EQ(index, 3u);
  EXPECT_EQ(CbAddStyle(&index, style, engine.block()), kCbStylesFull);
  EXPECT_EQ(CbRemoveStyle(2, engine.block()), kCbOk);
  EXPECT_EQ(CbAddStyle(&index, style, engine.block()), kCbOk);
  EXPECT_EQ(index, 2u);
  // Removing what was never added must not close the slots for ever.
  for (uint32_t i : {2, 3, 3, 3}) CbRemoveStyle(i, engine.block());
  EXPECT_EQ(CbAddStyle(&index, style, engine.block()), kCbOk);
}

TEST(CbStyles, SetAndGet) {
  Engine engine(StyleDb(4, 2).record(1, {1, 2, 3, 4, 50, 6, 7, 65535}));
  EXPECT_EQ(engine.state().currentStyle, 25);
  EXPECT_EQ(CbSetStyle(4, engine.block()), kCbNoStyle);
  EXPECT_EQ(engine.state().currentStyle, 25);
  EXPECT_EQ(CbSetStyle(1, engine.block()), kCbOk);
  EXPECT_EQ(CbSetStyleParam(4, 60, engine.block()), kCbOk);
  EXPECT_EQ(CbSetStyleParam(8, 60, engine.block()), kCbNoParameter);
  uint16_t values[8];
  uint32_t count = 0;
  // Asking for 0 brings back the working set: the 60 set just now, and the 65535 that came from
  // record 1.
  EXPECT_EQ(CbGetStyleParams(0, values, &count, engine.block()), kCbOk);
  EXPECT_EQ(count, 8u);
  EXPECT_EQ(values[4], 60);
  EXPECT_EQ(values[7], 65535);
  uint16_t value;
  EXPECT_EQ(CbGetStyleParam(1, 4, &value, engine.block()), kCbOk);
  EXPECT_EQ(value, 50);  // the stored style is not the working set
  EXPECT_EQ(CbGetStyleParam(-1, 4, &value, engine.block()), kCbNoStyle);
  EXPECT_EQ(CbGetStyleParam(1, 8, &value, engine.block()), kCbNoParameter);
}

TEST(CbStyles, ADatabaseCutShortIsRefusedAndChangesNothing) {
  Engine engine(StyleDb(2).record(1, {0, 0, 0, 0, 77}));
  const std::vector<uint8_t> whole = StyleDb(3).bytes();
  for (size_t size = 0; size < whole.size(); ++size) {
    std::vector<uint8_t> cut(whole.begin(), whole.begin() + static_cast<long>(size));
    EXPECT_EQ(CbLoadPDB(static_cast<uint32_t>(size), cut.data(), engine.block()), kCbNull);
  }
  EXPECT_EQ(CbLoadPDB(6, nullptr, engine.block()), kCbNull);
  uint16_t value = 0;
  EXPECT_EQ(CbGetStyleParam(1, 4, &value, engine.block()), kCbOk);
  EXPECT_EQ(value, 77);
}

TEST(CbStyles, WithoutADatabaseThereIsNoStyle) {
  Engine engine(StyleDb(0));
  EXPECT_EQ(CbSetStyle(0, engine.block()), kCbNoStyle);
  EXPECT_EQ(CbSetStyleParam(0, 1, engine.block()), kCbNoStyle);
  // The parameter number is checked before the style, so 8 gives kCbNoParameter though there is no
  // style either.
  EXPECT_EQ(CbSetStyleParam(8, 1, engine.block()), kCbNoParameter);
  EXPECT_EQ(engine.beautify(Ink().line(100, 100, 400, 100).up().end()), kCbNoStyle);
}

TEST(CbPool, LastInFirstOut) {
  Engine engine;
  EXPECT_EQ(cb_malloc(1506140), nullptr);
  EXPECT_NE(cb_malloc(1506139), nullptr);
  EXPECT_EQ(cb_free(1506139), 0);

  cb_malloc(1);  // the pool starts at a multiple of 4
  void* aligned;
  // The result is the amount taken, 8 bytes plus 3 for alignment. Giving the block back takes this
  // 11, not the 8 asked for.
  EXPECT_EQ(cb_malloc_new(&aligned, 8), 11);
  EXPECT_EQ(reinterpret_cast<uintptr_t>(aligned) & 3, 0u);
  EXPECT_EQ(cb_free(100), 100);  // more than was taken empties it
  EXPECT_EQ(CbPoolTop(), 0);

  {
    PoolArray<double> a(3), b(5);
    ASSERT_TRUE(a && b);
    EXPECT_EQ(reinterpret_cast<uintptr_t>(a.data()) % 8, 0u);
    EXPECT_EQ(reinterpret_cast<uintptr_t>(b.data()) % 8, 0u);
    EXPECT_GE(b.data(), a.data() + 3);
    // 188267 doubles are 1506136 bytes, which is below the limit tested above, but a and b already
    // hold part of the pool.
    EXPECT_FALSE(PoolArray<double>(1506139 / 8));
    // Eight times this count is SIZE_MAX - 7, so adding room for alignment could wrap round to a
    // small amount that seems to fit.
    EXPECT_FALSE(PoolArray<double>(SIZE_MAX / 8));
  }
  EXPECT_EQ(CbPoolTop(), 0);
}

TEST(CbRandom, FollowsItsSeed) {
  cb_srand(1);
  EXPECT_EQ(cb_rand(), 16838);
  cb_srand(1);
  double sum = 0;
  for (int i = 0; i < 100000; ++i) {
    const double value = CbeGetGaussValue(5, 2);
    ASSERT_TRUE(std::isfinite(value));
    sum += value;
  }
  // With a deviation of 2 the mean of 100000 draws strays by about 2 / 316 = 0.006, so 0.05 leaves
  // wide room, and the fixed seed repeats the same draws.
  EXPECT_NEAR(sum / 100000, 5, 0.05);
}
