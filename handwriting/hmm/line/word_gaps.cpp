/*
 * Finds the words of a line from the gaps between groups of strokes. Each gap is scored from its
 * features, by fixed weights for three languages and by comparing two mixtures for the others. The
 * score is stored at the last stroke before the gap, and a score above kWordGap ends a word there.
 * The resulting words are then counted in frames, and the line's cut entries are shared out among
 * them. The model is read where it lies, so it must pass IsGapModel before any scoring.
 */
#include "handwriting/hmm/line/word_gaps.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <limits>

#include "base/numbers.h"

namespace {

// Raw bytes, copied out on reading: the model may lie at any address, and a plain float would
// demand alignment.
struct LeFloat {
  uint8_t raw[4];
  operator float() const {
    float value;
    std::memcpy(&value, raw, sizeof(value));
    return value;
  }
};

constexpr int kMaxComponents = 256;

struct HcrGapClass {
  Le32 componentCount;
  LeFloat weight[kMaxComponents];
  LeFloat mean[kMaxComponents][kGapFeatures];
  LeFloat inverseVariance[kMaxComponents][kGapFeatures];
  LeFloat constant[kMaxComponents];
};

// Overlaid on the bytes of the model, so the order and size of the fields are its format.
struct HcrGapModel {
  LeFloat mean[kGapFeatures];
  LeFloat scale[kGapFeatures];
  HcrGapClass withinWord, betweenWords;
};
static_assert(sizeof(HcrGapModel) == kGapModelBytes && alignof(HcrGapModel) == 1);

// One weight per feature, in the order of HcrGap::features and for values already normalised by
// the model's mean and scale.
constexpr double kItalianWeights[kGapFeatures] = {
    -0.3705919729560278,  -0.01563239057136595,  -0.0684323461663667,  0.2750305795910446,   -0.0229718703023158,
    -0.04231503049555926, -0.002981985676032746, -0.06327461131380913, 0.001653667382740509, 0.2524497699916809,
    0.1112384672118501,   -0.009304341638160686, 0.02371973806359583,  -1.085838922310294,   -0.0112776406822537,
    0.1436156014548928,   0.06214380910207638,   -0.3904467511422997,  0.1107000154953179,   0.1498759802876733,
    0.0586624814433867,   -0.1204605650626629,   -0.2089561104490811,  -0.2104163005239416};
constexpr double kSpanishWeights[kGapFeatures] = {
    -0.03368634527314403, -0.03832313474437184,  -0.03357869606997019, 0.1616561308306639,   -0.0299235033844114,
    -0.03261430619406383, 2.744312680753825e-05, -0.08973398560160412, 0.006750959414349944, 0.2207355598518445,
    0.08002677010662373,  -0.01371830708745423,  -0.01675632728676447, -1.003946729149539,   -0.01277765236391444,
    -0.1299686702370532,  0.02824628392902489,   -0.303090350451985,   0.1349294325058787,   0.1971287612305082,
    0.01515265248447488,  -0.175731094921773,    -0.1896316016187318,  -0.3473639903478571};
constexpr double kRussianWeights[kGapFeatures] = {
    -0.168774380948074,   -0.07406494027133509,   -0.02582335416406091, 0.2488461003917082,   -0.02911419622844678,
    -0.01697429622209366, -0.0009406944828647993, -0.155453490061658,   -0.03266217264688477, 0.1137487539085628,
    -0.2146556442343833,  -0.01034280682437439,   -0.09845733552507878, -0.4092104117448229,  0.00209233239702188,
    -0.1969670935793322,  0.05962797893396996,    -0.4419945968637334,  0.2605561114771087,   0.40134537837814,
    0.0211947409607504,   -0.4353360199567944,    -0.08497849202914605, -0.1565750517544468};
// Sums below it mean a gap between words.
constexpr float kLinearThreshold = -1.3f;

// Null where the mixture decides.
const double* LinearWeights(uint16_t language) {
  switch (language) {
    case 13:
      return kItalianWeights;
    case 15:
      return kSpanishWeights;
    case 16:
      return kRussianWeights;
    default:
      return nullptr;
  }
}

// A hundred times the distance to the nearest component.
int64_t DistanceTo(const HcrGapClass& gapClass, const float* values) {
  const uint32_t count = gapClass.componentCount;
  // A class without components is as far away as can be, so it never wins against one that has a
  // near component.
  if (count < 1) return std::numeric_limits<int32_t>::max();
  float best = 1e10f;
  for (uint32_t m = 0; m < count; ++m) {
    float distance = gapClass.constant[m] - gapClass.weight[m];
    // Stops as soon as the component can't be the nearest any more. This holds as long as the
    // inverse variances aren't negative.
    for (int i = 0; i < kGapFeatures && distance < best; ++i) {
      const float off = values[i] - gapClass.mean[m][i];
      distance += off * off * gapClass.inverseVariance[m][i];
    }
    best = std::min(best, distance);
  }
  return Saturate<int32_t>(100 * best);
}

// Short lines are one word; one with two gaps must have a wide first one.
bool IsOneWord(const HcrGapLine& line, const int* scores, const HcrLineRect& rect) {
  // Under 7 characters, the scores don't matter. Over 9, they stand as they are. From 7 to 9, only
  // a line with exactly two gaps is looked at more closely.
  if (line.characters < 7) return true;
  const auto isGap = [](int score) { return score > kWordGap; };
  const int* end = scores + line.strokeCount;
  if (line.characters > 9 || std::count_if(scores, end, isGap) != 2) return false;
  const auto stroke = std::find_if(scores, end, isGap) - scores;
  for (int k = 0; k + 1 < line.groupCount; ++k) {
    const HcrGapGroup &left = line.groups[k], &right = line.groups[k + 1];
    if (left.firstStroke != stroke) continue;
    return !(line.gaps[k].ratio > 0.85 && right.minX - left.maxX > 1.8 * (rect.baseLine - rect.upperLine + 1));
  }
  return false;
}

}  // namespace

bool IsGapModel(Bytes model) {
  const HcrGapModel* gaps = model.as<HcrGapModel>();
  // The counts bound the loops over the components, so a larger one would lead past the arrays.
  // Zero is allowed.
  return gaps && gaps->withinWord.componentCount <= kMaxComponents &&
         gaps->betweenWords.componentCount <= kMaxComponents;
}

int ScoreGap(uint16_t language, Bytes image, const HcrGap& gap) {
  const HcrGapModel& model = *image.as<HcrGapModel>();
  float values[kGapFeatures];
  for (int i = 0; i < kGapFeatures; ++i) {
    const int16_t f = gap.features[i];
    // A feature at kGapLimit is replaced by 0, the value of an average gap, so it speaks for
    // neither side through the weights.
    values[i] = f == kGapLimit ? 0 : (static_cast<float>(f) - model.mean[i]) * model.scale[i];
  }
  if (const double* weights = LinearWeights(language)) {
    double sum = 0;
    for (int i = 0; i < kGapFeatures; ++i) sum += values[i] * weights[i];
    // There is no graded score here, just one value on each side of the test against kWordGap.
    // looksNarrow has no say in this branch.
    return sum < kLinearThreshold ? 2 * kWordGap : 0;
  }
  // Positive when the gap is nearer to those between words: distances of 5.0 within and 2.0
  // between give 500 - 200 = 300. The difference is taken in 64 bits, as each part may use the
  // whole range of 32.
  const int64_t score = DistanceTo(model.withinWord, values) - DistanceTo(model.betweenWords, values);
  return score > kWordGap && gap.looksNarrow ? 0 : Clamp<int32_t>(score);
}

int HWR_SpaceSegmentation(uint16_t language, Bytes model, const HmmPoint* points, int count, const HcrLineRect& rect,
                          int crossings, HcrGapLine* line, int* wordEnds) {
  constexpr int kNoGap = -10000;
  line->characters = 0;
  if (!FindGapStrokes(points, count, line)) return 0;
  GroupGapStrokes(line);
  // Scores and results share the caller's array, which needs a place for each stroke; the last
  // loop turns each score into 1 or -1 in place.
  int* scores = wordEnds;
  std::fill_n(scores, line->strokeCount, kNoGap);
  if (line->groupCount > 1) {
    ExtractGmmFeature(points, rect, crossings, line);
    for (int k = 0; k + 1 < line->groupCount; ++k) {
      // The stroke before the next group's first one is the last before the gap.
      scores[line->groups[k + 1].firstStroke - 1] = ScoreGap(language, model, line->gaps[k]);
    }
    if (IsOneWord(*line, scores, rect)) std::fill_n(scores, line->strokeCount, kNoGap);
  }
  for (int i = 0; i < line->strokeCount; ++i) wordEnds[i] = scores[i] > kWordGap ? 1 : -1;
  // The line's end always closes a word, whatever the score.
  wordEnds[line->strokeCount - 1] = 1;
  return line->strokeCount;
}

void FindWords(uint16_t language, Bytes model, const HmmPoint* points, int count, HcrHmmLineRec* line) {
  constexpr int kMaxWords = 32;
  line->wordCount = 0;
  // For other languages, or without a model, the line is left with no words at all.
  if (!model || language < 10 || language > 16) return;
  HcrGapLine gaps;
  int wordEnds[kMaxGapStrokes];
  const int strokes = HWR_SpaceSegmentation(language, model, points, count, line->geom->rect,
                                            line->geom->letterCrossings, &gaps, wordEnds);
  int frames = 0;
  for (int i = 0; i < strokes; ++i) {
    // Strokes are counted by their points, so frames without an end of word add up until the next
    // one.
    frames += gaps.strokes[i].pointCount;
    // The last place takes all that is left.
    if (wordEnds[i] < 0 || (line->wordCount == kMaxWords - 1 && i + 1 < strokes)) continue;
    line->wordFrames[line->wordCount++] = static_cast<int16_t>(frames);
    frames = 0;
  }
  if (line->wordCount == 0) return;

  std::fill_n(line->wordEntries, line->wordCount, 0);
  int word = 0, end = line->wordFrames[0];
  for (int i = 0; i < line->overSegEntryCount; ++i) {
    // `end` is the sum of the frames up to and including the present word; the sign of an entry is
    // ignored. Words of 40 and 60 frames with entries 20, -40 and 90 get one and two entries. An
    // entry moves on by one word at most, and the last word takes all that lie beyond it.
    if (std::abs(line->overSegEntries[i]) >= end && word + 1 < line->wordCount) end += line->wordFrames[++word];
    ++line->wordEntries[word];
  }
}
