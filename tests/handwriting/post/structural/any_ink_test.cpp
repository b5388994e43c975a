// Whatever is written and whatever the recogniser makes of it, the rules stay within their records. The checkers of the
// sanitize build see to the memory: ink, strokes and paths lie in pieces of their own, each as long as it has to be.
#include <gtest/gtest.h>

#include <random>

#include "handwriting/post/structural/structural_post.h"
#include "tests/support/post_unit.h"

namespace {

// Characters that the rules have something to say about.
constexpr std::u16string_view kKnown =
    u"0123456789abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ,.-_'`\"/\\|()[]{}<>!?:;+=*&%@^~\b\r "
    u"·…、。，．’‚¡¿￥〈〉《》一二三人十口日曰了工丁士七匕川乙四干才夫女心机子éÉèÈêÊëËáàâäãíìîïóòôöõúùûüñÿŸőĂěñ"
    u"ОоСсРрНнЛлЫыУуГгПпЁёЙйИХхабв이무두려자폭언라던디는들글늘클니키끼세내대네케데늬듸게긔기시히해햐도토논르누우눈운"
    u"지러명년노하아여오인안연간가어에은바사새나다그にんぺてしえぇうぅつっおぉリりーやゃべベあぁへヘペコユぃいフせさま"
    u"ロソ"
    u"ノンこオナレトきよょのるじどめくゥウエェイィアヤヨひらがな";

class AnyInk {
 public:
  AnyInk(PostUnit* unit, uint32_t seed) : random_(seed), input_(&unit->input()) {
    HwrEngineState& state = unit->state();
    constexpr uint16_t kLanguages[] = {0, 1, 2, 3, 9, 18, 29, 36, 61, 83, 84};
    state.language = kLanguages[upTo(10)];
    state.rangeFlags = static_cast<uint16_t>(upTo(2) ? upTo(0xFFFF) : 0x20 << upTo(5));
    state.areaWidth = static_cast<uint16_t>(32 + upTo(4064));
    state.areaHeight = static_cast<uint16_t>(32 + upTo(4064));
    state.refSize = static_cast<uint16_t>(upTo(upTo(4096)));
    const int kind = upTo(3);
    draw(kind == 0 ? 1 + upTo(31) : 1 + upTo(kLineStrokes - 2));
    for (int i = kind == 0 ? 0 : upTo(kLinePaths - 1); i >= 0; --i) paths_.push_back(cut(kind == 0));
    input_->recogKind = static_cast<uint16_t>(kind);
    input_->strokePoints = input_->primPoints = ink_.data();
    input_->strokePointCount = input_->primPointCount = static_cast<uint16_t>(ink_.size() / 2 - 1);
    input_->strokes = input_->prims = strokes_.data();
    input_->strokeCount = input_->primCount = static_cast<int16_t>(strokes_.size());
    input_->paths = paths_.data();
    input_->pathCount = static_cast<int16_t>(paths_.size());
  }

  const std::vector<HcrWordPath>& paths() const { return paths_; }

 private:
  int upTo(int most) { return std::uniform_int_distribution<int>(0, most)(random_); }

  void draw(int count) {
    const int budget = (kMaxInkPairs - 2) / count - 1, scale = 1 + upTo(upTo(1) ? 30 : 400);
    Ink ink;
    int x = upTo(500), y = upTo(500);
    for (int i = 0; i < count; ++i) {
      const int points = upTo(2) ? 1 + upTo(std::min(budget, 40) - 1) : 1 + upTo(1);
      const int dx = upTo(2 * scale) - scale, dy = upTo(2 * scale) - scale, bend = upTo(8) - 4;
      for (int k = 0; k < points; ++k) {
        x = std::clamp(x + dx / 8 + bend * k / 4, 0, 4095);
        y = std::clamp(y + dy / 8 - bend * (points - k) / 4, 0, 4095);
        ink.point(x, y);
      }
      ink.up();
      if (!upTo(2)) x = std::min(x + upTo(scale), 4095), y = upTo(500);
    }
    strokes_.resize(static_cast<size_t>(count) + 1);
    HcrInkSet set = {ink.data(), strokes_.data(), static_cast<int16_t>(ink.pairs()), 0};
    HcrStrokeStats stats;
    hcrClearStrokeStats(&stats);
    hcrScanStrokeBoxes(&set, &stats, static_cast<int16_t>(count + 1), InkScan::kLine);
    strokes_.resize(set.strokeCount);
    ink_ = ink.words();
    ink_.resize(ink_.size() + 2);  // room for the end pair
  }

  HcrWordPath cut(bool whole) {
    HcrWordPath path = {};
    const int count = static_cast<int>(strokes_.size());
    int stroke = 0;
    while (stroke < count && path.segCount < kMaxPathSegs) {
      HcrPathSeg& seg = path.segs[path.segCount++];
      const int most = std::min(count - stroke, kMaxSegStrokes);
      seg.primCount = static_cast<int16_t>(whole ? most : 1 + upTo(std::min(most, upTo(2) ? 4 : 32) - 1));
      for (int i = 0; i < seg.primCount; ++i) seg.prims[i] = static_cast<uint16_t>(stroke++);
      seg.pointCount = static_cast<int16_t>(upTo(8));
      seg.candCount = static_cast<int16_t>(upTo(3) ? upTo(kMaxSegCands) : kMaxSegCands);
      for (int i = 0; i < kMaxSegCands; ++i) {
        seg.candCode[i] = i < seg.candCount || !upTo(3) ? kKnown[upTo(static_cast<int>(kKnown.size()) - 1)] : 0xFFFF;
        seg.candDist[i] = static_cast<uint16_t>(upTo(3) ? upTo(3000) : 0xFFFF);
      }
    }
    return path;
  }

  std::mt19937 random_;
  HcrPostInput* input_;
  std::vector<uint16_t> ink_;
  std::vector<HcrStrokeInfo> strokes_;
  std::vector<HcrWordPath> paths_;
};

TEST(StructuralRules, AnyInk) {
  PostUnit unit(0);
  const HcrPostInput input = unit.input();
  for (uint32_t seed = 0; seed < 1000; ++seed) {
    const AnyInk line(&unit, seed);
    for (auto* rules :
         {hcrStructuralPostProcChn, hcrStructuralPostProcJpn, hcrStructuralPostProcKor, hcrStructuralPostProc}) {
      rules(&unit.input());
    }
    for (const HcrWordPath& path : line.paths()) {
      ASSERT_LE(path.segCount, kMaxPathSegs) << seed;
      for (int i = 0; i < path.segCount; ++i) {
        ASSERT_GE(path.segs[i].candCount, 0) << seed;
        ASSERT_LE(path.segs[i].candCount, kMaxSegCands) << seed;
      }
    }
  }
  unit.input() = input;
}

}  // namespace
