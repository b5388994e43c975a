#include "handwriting/ground/char_pairs.h"

#include <algorithm>

#include "handwriting/ground/codes/letter_checks.h"
#include "handwriting/ground/engine_state.h"

namespace {

constexpr uint32_t kShortLineCap = 4500;

struct LmHead {
  Le16 unused;
  Le16 defaultCost;
  Le16 unused2;
  Le16 firstCount;
  uint8_t unused3[8];
};
static_assert(sizeof(LmHead) == 16);

struct LmFirst {
  Le16 code;
  Le16 secondCount;
  Le32 secondStart;  // in the list of all that follow
};

struct LmSecond {
  Le16 code;
  Le16 cost;
};

// Of two in the middle it looks at the second: a damaged list may hold a code twice.
template <typename Entry>
const Entry* Find(const Entry* entries, uint32_t count, uint16_t code) {
  while (entries && count > 0) {
    const uint32_t half = count / 2;
    const Entry* middle = entries + half;
    if (middle->code == code) return middle;
    if (middle->code < code) {
      entries = middle + 1;
      count -= half + 1;
    } else {
      count = half;
    }
  }
  return nullptr;
}

uint16_t Fold(uint16_t code, uint16_t language) {
  if (code >= 'A' && code <= 'Z') return static_cast<uint16_t>(code + 0x20);
  return language == kLanguageSimplified && IsDigit(code) ? static_cast<uint16_t>(kNumerals[code - '0']) : code;
}

}  // namespace

HcrCharLmState* CharLmOf(HwrEngineState* state) {
  return state->memMap[kAreaLanguageModel] ? AreaOf<HcrCharLmState>(state, kAreaLanguageModel) : nullptr;
}
const HcrCharLmState* CharLmOf(const HwrEngineState* state) { return CharLmOf(const_cast<HwrEngineState*>(state)); }

void hcrSegLoadLm(Bytes image, HcrCharLmState* model) {
  model->image = image.data();
  model->length = static_cast<uint32_t>(image.size());
}

uint32_t hcrLmSearchBigram(const HcrCharLmState& model, uint16_t first, uint16_t second) {
  const Bytes image(model.image, model.length);
  const LmHead* head = image.as<LmHead>();
  if (!head) return 0;
  const size_t listEnd = sizeof(LmHead) + head->firstCount * sizeof(LmFirst);
  const LmFirst* entry = Find(image.all<LmFirst>(sizeof(LmHead), head->firstCount), head->firstCount, first);
  if (!entry) return head->defaultCost;
  const size_t start = listEnd + size_t{entry->secondStart} * sizeof(LmSecond);
  const LmSecond* pair = Find(image.all<LmSecond>(start, entry->secondCount), entry->secondCount, second);
  return pair ? pair->cost : head->defaultCost;
}

uint32_t hcrGetBigramProbS(const HcrCharLmState& model, uint16_t previous, uint16_t current, uint16_t language,
                           int groups) {
  if (!IsCjkLanguage(language)) return hcrLmSearchBigram(model, previous, current);
  const uint32_t cost = hcrLmSearchBigram(model, Fold(previous, language), Fold(current, language));
  const bool isShort = language == kLanguageSimplified && groups >= 1 && groups <= 9;
  return isShort ? std::min(cost, kShortLineCap) : cost;
}
