#include "handwriting/front/setup/layout.h"

#include <algorithm>
#include <initializer_list>

#include "handwriting/characters/api.h"
#include "handwriting/ground/records/seg_path.h"
#include "handwriting/hmm/dictionary/closest_words.h"
#include "handwriting/hmm/dictionary/dictionary.h"
#include "handwriting/hmm/korean/api.h"
#include "handwriting/post/lines/line_records.h"
#include "handwriting/post/lines/readings.h"
#include "handwriting/post/structural/stroke_boxes.h"

namespace {

// What the recognisers behind the front end ask for.
constexpr uint32_t kPostDictBytes = 192;
constexpr uint32_t kWordCandsBytes = (HcrWordCandList::capacity + 1) * sizeof(HcrWordCand);
constexpr uint32_t kDtwStateBytes = 8;
constexpr uint32_t kLanguageModelBytes = 65536;
constexpr uint32_t kPreSegmentsBytes = 4228;
constexpr uint32_t kHmmParamBytes = 8;
constexpr uint32_t kHmmScratchBytes = 1900544;  // the decoder's features; every other use needs less

constexpr uint32_t kStrokeTableBytes = kPageStrokes * sizeof(HcrStrokeInfo);
static_assert(sizeof(HcrDictStructW) <= kPostDictBytes);
static_assert(kWordPathBytes < kInkAreaBytes, "the spare path lies in an ink area");

// Areas in a row, each a multiple of 4 bytes long.
struct Areas {
  uint32_t* map;
  uint32_t end;

  void add(uint32_t size, std::initializer_list<int> entries) {
    for (int entry : entries) map[entry] = end;
    end += (size + 3) & ~3u;
  }
};

}  // namespace

uint32_t hcrLayoutCJK(uint32_t* map, uint16_t language) {
  const bool korean = language == kLanguageKorean;
  if (!IsCjkLanguage(language) && language != 3) return 0;

  map[kAreaBlock] = map[2] = 0;
  Areas areas{map, kHwrStateBytes};
  areas.add(kInkAreaBytes, {kAreaTextWork});
  areas.add(WTGetRamSize(), {kAreaRecogniser});
  if (korean) {
    areas.add(KhwHmmApiGetParamRamSize(), {kAreaHmmParams});
    areas.add(KhwHmmApiGetConstRamSize(), {kAreaKhwModel});
    map[kAreaKhwModelSize] = KhwHmmApiGetConstRamSize();
  }
  areas.add(kPostDictBytes, {kAreaPostDict});
  areas.add(kInkAreaBytes, {4, kAreaLinePoints, 9});
  areas.add(kInkAreaBytes, {kAreaInkWork, kAreaCharInk, kAreaSparePath});
  areas.add(kInkAreaBytes, {kAreaGesture, 11});
  areas.add(kStrokeTableBytes, {kAreaPageStrokes});
  areas.add(kStrokeTableBytes, {kAreaLineStrokes});
  areas.add(kLinePaths * kWordPathBytes, {kAreaPaths});
  areas.add(kMaxLines * sizeof(HcrSegCandRecord), {kAreaLineResults});
  areas.add(sizeof(HcrPostState), {kAreaPostState});
  areas.add(kDtwStateBytes, {kAreaDtwState});
  areas.add(12288, {kAreaCandScores});
  areas.add(122880, {kAreaCandRecogs});
  areas.add(12288, {kAreaRunReadings});
  areas.add(12288, {26});
  areas.add(49152, {kAreaRunHeaders});
  map[kAreaLanguageModel] = 0;
  if (IsCjkLanguage(language)) areas.add(kLanguageModelBytes, {kAreaLanguageModel});

  // A line is segmented first and post-processed then, so both work in the same memory.
  Areas post = areas;
  areas.add(kBeamPaths * kWordPathBytes, {kAreaBeamStore});
  areas.add(kPreSegmentsBytes, {kAreaPreSegments});
  if (korean) {
    areas.add(kInkAreaBytes, {kAreaKhwDense});
    areas.add(KhwHmmApiGetFeatureRamSize(kMaxInkPairs), {kAreaKhwPoints, kAreaKhwFeatures, kAreaKhwResult});
    areas.add(KhwHmmApiGetLatRamSize(), {kAreaKhwLattice});
    map[kAreaKhwLatticeSize] = KhwHmmApiGetLatRamSize();
  }
  post.add(kWordCandsBytes, {kAreaWordCands});
  post.add(kWordCandsBytes, {kAreaMoreWordCands});
  post.add(hcrPostGetMemSizeOfStruPost(kLineStrokes), {kAreaStrokeBoxes});
  post.add(kDtwRamSize, {kAreaDtwData});
  post.add(hcrPostInitGlobalDs(nullptr, 0, kMaxPathSegs), {kAreaPostData});

  return map[kAreaEnd] = std::max(areas.end, post.end);
}

uint32_t hcrLayoutEur(uint32_t* map, HwrMemStack* scratch) {
  map[kAreaBlock] = map[2] = 0;
  Areas areas{map, kHwrStateBytes};
  areas.add(kInkAreaBytes, {kAreaTextWork});
  areas.add(kHmmParamBytes, {kAreaHmmParams});
  areas.add(8192, {kAreaWordInk});
  areas.add(192, {kAreaWordInkStart});
  areas.add(192, {kAreaWordInkLength});
  areas.add(768, {kAreaWordRects});
  areas.add(kInkAreaBytes, {4, kAreaCharInk});
  areas.add(kInkAreaBytes, {kAreaInkWork});
  areas.add(hcrGetGestureFeatRamSize(8192), {kAreaGesture});
  map[kAreaEnd] = areas.end;
  *scratch = {areas.end, areas.end, kHmmScratchBytes, kHmmScratchBytes};
  return areas.end + kHmmScratchBytes;
}

uint32_t hcrGetGlobalMemSizeCJK(uint16_t language) {
  uint32_t map[kAreaCount];
  return hcrLayoutCJK(map, language);
}

uint32_t hcrGetGlobalMemSizeEur() {
  uint32_t map[kAreaCount];
  HwrMemStack scratch;
  return hcrLayoutEur(map, &scratch);
}
