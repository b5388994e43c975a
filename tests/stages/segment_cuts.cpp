// How the runs of groups are read and scored.
#include "handwriting/segment/scoring/segmenter.h"
#include "tests/stages/segment_line.h"

namespace {

uint32_t Mix(uint32_t i, uint32_t seed) {
  uint32_t h = (i + 1) * 2654435761u + seed * 40503u;
  h ^= h >> 15;
  h *= 2246822519u;
  h ^= h >> 13;
  return h % 1024;
}

std::vector<uint8_t> MakeModel(const GmmSize& size, uint32_t seed) {
  std::vector<float> values;
  const uint32_t rows = size.mixtures * size.features;
  const auto add = [&](uint32_t count, auto value) {
    for (uint32_t end = static_cast<uint32_t>(values.size()) + count; values.size() < end;) {
      values.push_back(value(static_cast<float>(Mix(static_cast<uint32_t>(values.size()), seed))));
    }
  };
  add(size.features, [](float h) { return static_cast<float>(static_cast<int>(h) % 128); });
  add(size.features, [](float) { return 1.0f / 64; });
  const auto small = [](float h) { return static_cast<float>(static_cast<int>(h) % 64) / 16; };
  for (int c = 0; c < 2; ++c) {
    add(size.mixtures, small);
    add(rows, [](float h) { return (h - 512) / 256; });
    add(rows, [](float h) { return static_cast<float>(1 + static_cast<int>(h) % 16) / 16; });
    add(size.mixtures, small);
  }
  const auto* bytes = reinterpret_cast<const uint8_t*>(values.data());
  return {bytes, bytes + 4 * values.size()};
}

void Cuts(const StageCase& c) {
  StageLine s(c, MakeModel(StageLine::cutModelSize(c), static_cast<uint32_t>(c.number("model"))));
  s.useGroups(c);
  std::string features;
  const auto see = [](void* who, const ScoredRun& run) {
    if (run.isTooWide) return;
    std::string& text = *static_cast<std::string*>(who);
    text += "features";
    for (int i = 0; i < run.featureCount; ++i) text += " " + std::to_string(run.features[i]);
    text += "\n";
  };
  const int status = SegmentAndShow(s.line, see, &features);
  printf("status %d\n", status);
  if (status) return;
  printf("boxes");
  const HcrPreSegTable& table = s.groups();
  for (const HcrPreSegRecord* g = table.groups; g < table.groups + table.groupCount; ++g) {
    printf(" %d,%d,%d,%d", g->x0, g->x1, g->y0, g->y1);
  }
  printf("\nread");
  const int longest = s.state().olMode ? kOnLineRunGroups : kRunGroups;
  for (int i = 0; i < table.groupCount; ++i) {
    for (int k = 0; k < longest && i + k < table.groupCount; ++k) {
      printf(" %d", CountCandidates(s.line.candRecogs[i * longest + k].codes));
    }
  }
  printf("\nscores");
  const int32_t* score = s.line.candScores;
  do printf(" %d", *score);
  while (*score++ != kScoresEnd);
  printf("\n%s", features.c_str());
}

const Stage cuts("segment", "cuts", Cuts);

}  // namespace
