// The recogniser of Korean strokes: preparation, features, search, and the order of the candidates.
#include <algorithm>

#include "handwriting/ground/records/seg_line.h"
#include "handwriting/hmm/korean/candidates.h"
#include "handwriting/hmm/korean/recognition.h"
#include "tests/stages/stages.h"
#include "tests/support/khw_recogniser.h"

namespace {

// With the model that a case names.
struct Recogniser : KhwRecogniser {
  explicit Recogniser(const StageCase& c) {
    if (c.find("model")) status = bind(StageImage(c.text("model")));
  }
  // Prepares the ink of a case and says how that went.
  bool prepareInk(const StageCase& c) {
    const int result = prepare(c.ink().end());
    printf("prepared %d\n", result);
    return result == 0;
  }
  int status = 0;
};

void PrintInk(const char* key, const KhwInk& ink) {
  printf("%s", key);
  for (const HmmPoint* p = ink.points; p != ink.points + ink.count; ++p) {
    IsPenUp(*p) ? printf(IsInkEnd(*p) ? " ." : " ;") : printf(" %d,%d", p->x, p->y);
  }
  printf("\n");
}

void PrintCodes(const uint16_t* codes, int count) {
  printf("codes");
  for (int i = 0; i < count; ++i) printf(" %X", codes[i]);
  printf("\n");
}

std::vector<uint16_t> Codes(const std::string& text) {
  std::vector<uint16_t> codes;
  for (int code : StageNumbers(text, 16)) codes.push_back(static_cast<uint16_t>(code));
  return codes;
}

const Stage init("korean_hmm", "KhwHmmApiInit",
                 [](const StageCase& c) { printf("result %d\n", Recogniser(c).status); });

const Stage preparation("korean_hmm", "KhwHmmPreproc", [](const StageCase& c) {
  Recogniser recogniser(c);
  if (!recogniser.prepareInk(c)) return;
  const KhwInk dense = recogniser.dense();
  PrintInk("dense", dense);
  PrintInk("points", recogniser.ink());
});

const Stage features("korean_hmm", "KhwHmmExtractFixedFeature", [](const StageCase& c) {
  Recogniser recogniser(c);
  if (!recogniser.prepareInk(c)) return;
  KhwFrame* frames = recogniser.state()->frames.in(recogniser.state());
  const int count = KhwHmmExtractFixedFeature(recogniser.ink(), recogniser.dense(), recogniser.model(), frames);
  for (int f = 0; f < count; ++f) {
    printf("frame");
    for (int16_t value : frames[f]) printf(" %d", value / kKhwLevels);
    printf("\n");
  }
});

const Stage recognition("korean_hmm", "KhwHmmApiRecog", [](const StageCase& c) {
  Recogniser recogniser(c);
  if (!recogniser.prepareInk(c)) return;
  std::vector<uint16_t> codes = Codes(c.text("codes"));
  codes.resize(kKhwMaxCandidates + 1, 0xFFFF);
  auto close = static_cast<uint16_t>(c.number("close"));
  KhwHmmNBestEntry rows[kKhwMaxPaths];
  int32_t rowCount;
  KhwHmmRecog(recogniser.state(), recogniser.ink(), recogniser.dense(), rows, &rowCount);
  HcrSegLineInfo line = {};
  line.engine = recogniser.engine();
  const int result = KhwHmmApiRecog(line, recogniser.points.data(), recogniser.count, codes.data(), &close);
  printf("result %d\n", result);
  for (int i = 0; i < rowCount; ++i) {
    printf("best");
    for (int u = 0; u < rows[i].count; ++u) printf(" %d", rows[i].units[u]);
    printf("\n");
  }
  PrintCodes(codes.data(), static_cast<int>(std::find(codes.begin(), codes.end(), 0xFFFF) - codes.begin()));
});

const Stage syllables("korean_hmm", "KhwHmmPostproc", [](const StageCase& c) {
  Recogniser recogniser(c);
  KhwHmmNBestEntry rows[kKhwMaxPaths];
  int count = 0;
  for (const auto& [key, value] : c.lines) {
    if (key != "units") continue;
    KhwHmmNBestEntry& row = rows[count++];
    row.count = 0;
    for (int unit : StageNumbers(value)) row.units[row.count++] = static_cast<uint16_t>(unit);
  }
  uint16_t codes[kKhwMaxPaths];
  PrintCodes(codes, KhwHmmPostproc(recogniser.model().syllables, rows, count, codes));
});

const Stage merge("korean_hmm", "KhwHmmMergeCand", [](const StageCase& c) {
  const std::vector<uint16_t> first = Codes(c.text("first")), second = Codes(c.text("second"));
  uint16_t merged[2 * kKhwMaxCandidates];
  PrintCodes(merged, KhwHmmMergeCand(first.data(), static_cast<int32_t>(first.size()), second.data(),
                                     static_cast<int32_t>(second.size()), merged));
});

}  // namespace
