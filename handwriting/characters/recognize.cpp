// Recognises a character: the matcher, upright and at other slants while the result is unsure, then the rules of the
// model's script, then the scores in the order of the codes.
#include <algorithm>

#include "handwriting/characters/matcher.h"
#include "handwriting/characters/rules.h"

namespace {

constexpr int32_t kSure = 50;
constexpr int32_t kMaxSlant = 45;  // of the matcher
constexpr int32_t kMinSlant = 5;   // less is taken for upright

bool IsControlCode(uint16_t code) { return IsListed(code, u"\r \b\x1E\x02\t"); }

// What WTRemoveControlCodes takes out of the codes leaves the results, too, or the codes behind it get wrong scores.
void RemoveControlResults(WTRecogState* memory) {
  WTResult* end = memory->results + memory->resultCount;
  WTResult* kept =
      std::remove_if(memory->results + 1, end, [](const WTResult& result) { return IsControlCode(result.code); });
  memory->resultCount = static_cast<uint16_t>(kept - memory->results);
}

bool IsEmpty(const uint8_t* ink) { return ink[0] == 255 && ink[1] == 255; }

// How far the best result stands out from the next, in percent of its score.
int32_t ConfidenceOf(const WTRecogState& memory) {
  if (memory.resultCount == 0) return 0;
  const int32_t best = memory.results[0].score, next = memory.results[1].score;
  if (memory.resultCount == 1 || best == 0) return 100;
  return best > next ? -100 : std::min((next - best) * 100 / best, 100);
}

// The slants worth a try, in ascending order; 0 stands for none. `angles` takes five.
void ListSlants(int32_t base, int32_t mode, int32_t* angles) {
  std::fill(angles, angles + 5, 0);
  angles[2] = std::clamp(base, -kMaxSlant, kMaxSlant);
  if (mode == 100) return;
  const int32_t less = std::max(base - 10, -kMaxSlant), more = std::min(base + 10, kMaxSlant);
  if (less <= base - 5) angles[1] = less;
  if (more >= base + 5) angles[3] = more;
  if (mode >= 50) return;
  if (base - 20 >= -kMaxSlant) angles[0] = base - 20;
  if (base + 20 <= kMaxSlant) angles[4] = base + 20;
}

// Leaves the results of the surest slant in the memory, the upright one included.
bool SearchSlants(WTRecogState* memory, uint8_t* ink, int32_t pairCount) {
  int32_t confidence = ConfidenceOf(*memory);
  if (confidence >= kSure) return true;
  WTResult best[kWTResultSlots];
  uint16_t bestCount = memory->resultCount;
  std::copy(memory->results, memory->results + kWTResultSlots, best);

  int32_t angles[5];
  ListSlants(memory->baseSlant, memory->slantMode, angles);
  for (int32_t angle : angles) {
    if (angle > -kMinSlant && angle < kMinSlant) continue;
    if (RecognizeOneCharacter(memory, ink, pairCount, angle) != kWTMatched) return false;
    const int32_t here = ConfidenceOf(*memory);
    if (here <= confidence) continue;
    confidence = here;
    bestCount = memory->resultCount;
    std::copy(memory->results, memory->results + kWTResultSlots, best);
    if (confidence >= kSure) break;
  }
  std::copy(best, best + kWTResultSlots, memory->results);
  memory->resultCount = bestCount;
  return true;
}

// Gives each code its own score again after `before` was reordered to `after`. The rules put codes of their own in
// front; those share half the score of the first code behind them.
void RepairScores(uint16_t* before, const uint16_t* after, uint16_t* scores, int32_t n) {
  int32_t added = 0;
  for (int32_t i = 0; i < n; ++i) {
    const auto j = static_cast<int32_t>(std::find(before, before + n, after[i]) - before);
    if (j == n) {
      ++added;
    } else {
      std::swap(scores[i], scores[j]);
      std::swap(before[i], before[j]);
    }
  }
  if (added > 0) std::fill(scores, scores + added, static_cast<uint16_t>(scores[std::min(added, n - 1)] / 2));
}

}  // namespace

int16_t WTRecognize(uint16_t* ink, int32_t pointCount, uint16_t* codes, WTRecogState* memory) {
  if (!ink || !codes || !memory || pointCount < 1) return kWTBadArgument;
  auto* pairs = reinterpret_cast<uint8_t*>(ink);
  if (IsEmpty(pairs)) return kWTEmptyInk;
  if (RecognizeOneCharacter(memory, pairs, pointCount, 0) != kWTMatched) return kWTNotMatched;
  const bool upright = memory->baseSlant == 0 && (memory->slantMode >= 100 || memory->modelKind == 5);
  if (!upright && !SearchSlants(memory, pairs, pointCount)) return kWTNotMatched;

  const int32_t count = memory->resultCount;
  for (int32_t i = 0; i < count; ++i) codes[i] = memory->results[i].code;
  if (count < memory->candNumber) codes[count] = 0xFFFF;
  if (count < 1) return kWTNoCandidate;
  RemoveControlResults(memory);
  return WTRemoveControlCodes(codes, count);
}

int16_t WTRecognizeEx2(uint16_t* ink, const uint16_t* areaInk, int32_t pointCount, int32_t candidateCount,
                       uint16_t* codes, uint16_t* scores, const uint16_t* preferred, int32_t preferredCount,
                       WTRecogState* memory) {
  if (!ink || !codes || !scores || !memory || candidateCount < 1 || pointCount < 1) return kWTBadArgument;
  if (IsEmpty(reinterpret_cast<uint8_t*>(ink))) return kWTEmptyInk;
  const uint32_t kind = memory->modelKind;
  if (kind < 1 || kind > 8 || kind == 2) return kWTNoModel;

  WTSetCandidateNumber(static_cast<uint16_t>(std::min(candidateCount, kWTMaxCandidates)), memory);
  if (WTRecognize(ink, pointCount, codes, memory) == kWTOk) {
    const int32_t n = std::min<int32_t>(candidateCount, memory->resultCount);
    for (int32_t i = 0; i < n; ++i) scores[i] = memory->results[i].score;
    if (areaInk && kind != 5) {
      const WTAreaInk area(reinterpret_cast<const uint8_t*>(areaInk), pointCount);
      WTCodeList list(codes, n);
      const bool korean = kind == 3 || kind == 4;
      (korean ? WTKoreanPostProcessBST : WTChinesePostProcessBST)(list, scores, area, {preferred, preferredCount},
                                                                  *memory);
      RepairScores(codes, list.codes, scores, n);
      std::copy(list.codes, list.codes + n, codes);
    }
  }
  return WTRemoveControlCodes(codes, candidateCount);
}

int16_t WTRemoveControlCodes(uint16_t* codes, int32_t count) {
  int32_t kept = std::min(count, 1);
  for (int32_t i = 1; i < count; ++i) {
    if (!IsControlCode(codes[i])) codes[kept++] = codes[i];
  }
  for (; kept < count; ++kept) codes[kept] = 0xFFFF;
  return kWTOk;
}
