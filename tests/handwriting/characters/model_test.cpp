// A model comes from a file: whatever breaks a rule that recognition relies on is refused.
#include <gtest/gtest.h>

#include <functional>

#include "handwriting/characters/api.h"
#include "tests/support/wt_trainer.h"

namespace {

// Two letters in 4 dimensions, 3 prototypes.
WTModelImage SmallModel() {
  // The faults below write to fixed places, such as protoClass[2] or clusterMembers[2], so they
  // depend on the size of this model: two classes, three prototypes and a single cluster. Other
  // drawings or trainer settings may change that.
  WTTrainer trainer(4, 2);
  for (int i = 0; i < 4; ++i) trainer.add(u'L', Ink().line(10 * i, 0, 10, 300).line(10, 300, 200, 300).up().end(), 1);
  trainer.add(u'V', Ink().line(0, 0, 150, 300).line(150, 300, 300, 0).up().end(), 2);
  return trainer.train();
}

// Just the status counts here: the working memory is gone on return. It has to be aligned, or the
// call would be refused for that and not for the model.
int16_t Load(const std::vector<uint8_t>& section) {
  alignas(8) uint8_t memory[kWTRamSize];
  return WTRecognizeInit(memory, kWTRamSize, Bytes(section.data(), section.size()));
}

// One broken rule: its name for the failure message, and the change that makes it in an otherwise
// good model. A change should leave the other rules intact, or the refusal proves nothing about
// the one named.
struct Fault {
  const char* what;
  std::function<void(WTModelImage&)> make;
};

const Fault kFaults[] = {
    {"kind 0", [](WTModelImage& m) { m.kind = 0; }},
    {"kind 9", [](WTModelImage& m) { m.kind = 9; }},
    {"other features", [](WTModelImage& m) { m.rawDim = 783; }},
    {"cluster centres longer than prototypes", [](WTModelImage& m) { m.clusterDim = 5; }},
    {"no refinement size", [](WTModelImage& m) { m.refineDim = 0; }},
    {"more refinement than dimensions", [](WTModelImage& m) { m.refineDim = 5; }},
    {"code 0", [](WTModelImage& m) { m.classCodes[0] = 0; }},
    {"codes that don't ascend", [](WTModelImage& m) { m.classCodes[1] = m.classCodes[0]; }},
    {"code 0xFFFF", [](WTModelImage& m) { m.classCodes[1] = 0xFFFF; }},
    {"a class in no range", [](WTModelImage& m) { m.classMasks[0] = m.clusterMasks[0] = 0; }},
    {"first prototype of another class", [](WTModelImage& m) { m.protoClass[0] = 1; }},
    {"prototypes out of order",
     [](WTModelImage& m) {
       m.protoClass = {0, 1, 0};
     }},
    {"a class without prototypes",
     [](WTModelImage& m) {
       // The order is right here, but class 1 has no prototype.
       m.protoClass = {0, 0, 0};
     }},
    {"shift", [](WTModelImage& m) { m.projShift = -81; }},
    {"starts that don't begin at 0", [](WTModelImage& m) { m.clusterStarts[0] = 1; }},
    {"starts that don't end at the last member", [](WTModelImage& m) { m.clusterStarts[1] = 2; }},
    {"fewer members than prototypes",
     [](WTModelImage& m) {
       m.clusterMembers.pop_back();
       // The end of the cluster follows the shorter list. Left at 3, it would break the rule about
       // starts that is tested above.
       m.clusterStarts[1] = 2;
     }},
    {"a member that is no prototype", [](WTModelImage& m) { m.clusterMembers[2] = 3; }},
    {"members that don't ascend",
     [](WTModelImage& m) {
       // The number of members is right and 2 is a prototype, so the repetition is what is wrong.
       m.clusterMembers = {0, 2, 2};
     }},
    {"a cluster's range", [](WTModelImage& m) { m.clusterMasks[0] = 7; }},
    {"eigenvalue 0", [](WTModelImage& m) { m.eigenValues[2] = 0; }},
    {"class constant", [](WTModelImage& m) { m.classConst[1] = -1; }},
    {"scale A", [](WTModelImage& m) { m.scaleA = 50000; }},
    {"scale B", [](WTModelImage& m) { m.scaleB = 126; }},
    {"divisor", [](WTModelImage& m) { m.divisor = 0.09f; }},
    {"divisor that is no number", [](WTModelImage& m) { m.divisor = NAN; }},
};

const Fault kMixtureFaults[] = {
    {"fewer components than classes",
     [](WTModelImage& m) {
       // One component of 4 dimensions is left for two classes. The three arrays shrink together.
       m.gmmWeights.resize(1);
       m.gmmMeans.resize(4);
       m.gmmDeviations.resize(4);
     }},
    {"a class without components",
     [](WTModelImage& m) {
       // The counts still add up to 4, so nothing but the empty class is wrong.
       m.compCount = {0, 4}, m.compStart = {0, 0};
     }},
    {"components that don't follow on", [](WTModelImage& m) { m.compStart[1] = 3; }},
    {"components that don't add up", [](WTModelImage& m) { m.compCount[1] = 1; }},
    {"mean", [](WTModelImage& m) { m.gmmMeans[5] = 3001; }},
    {"deviation", [](WTModelImage& m) { m.gmmDeviations[5] = 0; }},
    {"class divisor", [](WTModelImage& m) { m.gmmDivisors[1] = 126; }},
    {"a transform smaller than the projection",
     [](WTModelImage& m) {
       // The arrays follow the smaller dimension: 4 components of 3 values make 12, and 2 classes
       // with a transform of 3 * 3 make 18.
       m.gmmDim = 3;
       m.gmmMeans.resize(12);
       m.gmmDeviations.resize(12);
       m.gmmTransforms.resize(18);
     }},
};

TEST(WTModel, OfEitherKindLoads) {
  WTModelImage model = SmallModel();
  // One cluster: its start and the end of the last.
  ASSERT_EQ(model.clusterStarts.size(), 2u);
  EXPECT_EQ(Load(model.bytes()), kWTOk);
  // The largest value that loads, as 50000 is among the faults.
  model.scaleA = 49999;  // more than a signed number takes
  EXPECT_EQ(Load(model.bytes()), kWTOk);
  model.useMixture();
  EXPECT_EQ(Load(model.bytes()), kWTOk);
}

TEST(WTModel, ThatBreaksARuleIsRefused) {
  for (const Fault& fault : kFaults) {
    // A new model for each fault, since the fault changes it. In the loop below useMixture comes
    // first, because those faults write to the fields that it fills.
    WTModelImage model = SmallModel();
    fault.make(model);
    EXPECT_EQ(Load(model.bytes()), kWTBadModel) << fault.what;
  }
  for (const Fault& fault : kMixtureFaults) {
    WTModelImage model = SmallModel();
    model.useMixture();
    fault.make(model);
    EXPECT_EQ(Load(model.bytes()), kWTBadModel) << "mixture: " << fault.what;
  }
}

TEST(WTModel, MustFillItsStatedSize) {
  const std::vector<uint8_t> good = SmallModel().bytes();
  // Adds stated to the size that the model gives in its first four bytes, and actual zero bytes to
  // its end. So (0, 60) is a good model in a longer section, while (4, 4) claims four bytes that
  // are really there but belong to no part of it.
  const auto resized = [&](int stated, int actual) {
    ByteWriter w;
    w.add(good);
    if (actual > 0) w.zeros(static_cast<size_t>(actual));
    w.setLe32(0, static_cast<uint32_t>(static_cast<int>(good.size()) + stated));
    return Load(w.bytes());
  };
  EXPECT_EQ(resized(0, 60), kWTOk) << "padding behind the model";
  EXPECT_EQ(resized(4, 4), kWTBadModel);
  EXPECT_EQ(resized(-4, 0), kWTBadModel);
  EXPECT_EQ(resized(2, 4), kWTBadModel);
  EXPECT_EQ(resized(4, 0), kWTBadModel) << "longer than the section";
}

// Each byte in turn is changed, then the section is cut there. What still loads must recognise without harm.
TEST(WTModel, DamagedAnywhereDoesNoHarm) {
  for (const bool mixture : {false, true}) {
    WTModelImage model = SmallModel();
    if (mixture) model.useMixture();
    const std::vector<uint8_t> good = model.bytes();
    const Ink letter = Ink().line(5, 0, 10, 300).line(10, 300, 200, 300).up().end();
    alignas(8) uint8_t memory[kWTRamSize];
    auto* state = reinterpret_cast<WTRecogState*>(memory);
    int loaded = 0;
    for (size_t at = 0; at < good.size(); ++at) {
      std::vector<uint8_t> bad = good;
      // The top bit flips each time, so the byte is sure to change, and the lower seven bits vary
      // with the place: byte 5 is changed by 0x85, byte 130 by 0x83.
      bad[at] ^= static_cast<uint8_t>(0x80 | at % 127);
      if (WTRecognizeInit(memory, kWTRamSize, Bytes(bad.data(), bad.size())) != kWTOk) continue;
      ++loaded;
      // A copy, because WTNormData writes its result over the ink.
      Ink ink = letter;
      uint16_t codes[10], scores[10];
      WTNormData(ink.data(), ink.pairs(), state);
      // Damage that leaves a 2 in byte 4 gets through loading, but recognition then reports that
      // there is no model.
      ASSERT_EQ(WTRecognizeEx2(ink.data(), nullptr, ink.pairs(), 10, codes, scores, nullptr, 0, state),
                bad[4] == 2 ? kWTNoModel : kWTOk);
      // What is left are the bytes in front of the changed one, so this is a good model cut short.
      // Giving up the spare capacity helps a memory checker to notice a read beyond the cut.
      bad.resize(at);
      bad.shrink_to_fit();
      ASSERT_EQ(Load(bad), at == 0 ? kWTBadArgument : kWTBadModel);
    }
    // Shows that the loop did recognise with damaged models and didn't just skip refused ones.
    EXPECT_GT(loaded, 1000);
  }
}

}  // namespace
