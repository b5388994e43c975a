// What each symbol of the input may mean in a spelling, and how well the tap fits each meaning.
#include "engine/chinese/segments/keys.h"

#include <algorithm>
#include <array>
#include <bitset>

#include "engine/chinese/spelling/spell.h"
#include "engine/chinese/state/input.h"

namespace {

// The natural logarithm for 0 < x <= 1. Worked out here, so that the table is the same on every machine.
constexpr double Ln(double x) {
  int halvings = 0;
  for (; x < 0.5; x *= 2) ++halvings;
  const double ratio = (x - 1) / (x + 1);
  double power = ratio;
  double sum = 0;
  for (int i = 1; i < 40; i += 2, power *= ratio * ratio) sum += power / i;
  constexpr double kLn2 = 0.69314718055994530942;
  return 2 * sum - halvings * kLn2;
}

// 249 ln(p / 255), towards zero.
constexpr std::array<int16_t, 256> MakeLogProb() {
  std::array<int16_t, 256> table = {};
  table[0] = -5000;
  table[1] = -1380;  // the only one that is rounded away from zero
  for (int p = 2; p < 256; ++p) table[p] = static_cast<int16_t>(249 * Ln(p / 255.0));
  return table;
}
constexpr std::array<int16_t, 256> kLogProb = MakeLogProb();
static_assert(kLogProb[2] == -1207 && kLogProb[10] == -806 && kLogProb[128] == -171 && kLogProb[254] == 0);

// The code of a character inside a syllable, 0 when it has none in this mode.
uint8_t CodeOf(uint32_t mode, uint16_t character) {
  if (mode == kCpPinyin) return IsPinyinInside(character) ? static_cast<uint8_t>(character) : uint8_t{0};
  if (mode == kCpBopomofo) return static_cast<uint8_t>(BopomofoCode(character) & ~0x40);
  return DoublePinyinCode(character);
}

void AddMeaning(uint16_t pairs, uint8_t code, uint8_t group, RN5CSKey* key) {
  const auto add = [&](uint8_t meaning) {
    if (key->group[meaning] != 0) return;
    key->group[meaning] = group;
    key->read[meaning] = code;
  };
  add(code);
  if (pairs == 0 || code < 'F' || code > 'R') return;
  for (uint8_t other = 'F'; other <= 'R'; ++other) {
    if (RN5_CP_SymbMohuEqual(pairs, code, other)) add(other);
  }
}

// A letter and its capital are one.
uint8_t CountLetters(uint32_t mode, const RN5SymbAlt& group) {
  std::bitset<256> codes;
  for (uint32_t i = 0; i < group.formCount && i < kMaxForms; ++i) {
    const uint16_t plain = group.lower[i] >= 'A' && group.lower[i] <= 'Z' ? group.lower[i] | 0x20 : group.lower[i];
    codes.set(CodeOf(mode, plain));
  }
  return static_cast<uint8_t>(codes.reset(0).count());  // 0 is no letter
}

uint32_t GroupWeight(const RN5SymbRecord& symbol, uint32_t group) {
  const uint32_t weight = symbol.alternatives[group].weight;
  return group == 0 ? 3 * weight + 1 : weight & ~1u;
}

uint32_t TotalWeight(const RN5SymbRecord& symbol) {
  uint32_t total = GroupWeight(symbol, 0);
  for (uint32_t g = 1; g < RN5_CP_GetNumBaseSymsToMatch(symbol); ++g) {
    // A full group of the same weight as the one before it is the rest of that one.
    const bool continued = symbol.alternatives[g].weight == symbol.alternatives[g - 1].weight &&
                           symbol.alternatives[g].formCount >= kMaxForms;
    if (!continued) total += GroupWeight(symbol, g);
  }
  return total;
}

void ReadKey(const RN5CPLingInfo* ling, const RN5SymbRecord& symbol, RN5CSKey* key) {
  *key = {};
  key->mark = MarkOf(symbol);
  key->isTone = IsToneMask(key->mark);
  if (key->mark != 0) return;
  const uint16_t first = symbol.alternatives[0].lower[0];
  key->isDigit = IsSingleCharSymbol(symbol) && first >= '0' && first <= '9';
  key->digit = static_cast<uint8_t>(first);
  constexpr uint32_t kPlainKeyForms = 2;
  if (symbol.alternatives[0].formCount > kPlainKeyForms) {
    key->kind = std::min<uint8_t>(CountLetters(ling->inputMode, symbol.alternatives[0]), kCpSeveralLetters);
  }
  key->isShifted = symbol.shiftState != kShiftNone;
  const uint16_t pairs = ActiveMohuPairs(ling);
  const uint32_t total = TotalWeight(symbol);
  for (uint32_t g = 0; g < RN5_CP_GetNumBaseSymsToMatch(symbol); ++g) {
    const RN5SymbAlt& group = symbol.alternatives[g];
    key->tapScore[g] = static_cast<int16_t>(RN5_CP_SymFreqToLogTapProb(GroupWeight(symbol, g), total));
    const uint8_t number = static_cast<uint8_t>(g + 1);
    for (uint32_t i = 0; i < group.formCount && i < kMaxForms; ++i) {
      if (const uint32_t letter = (group.lower[i] | 0x20u) - 'a'; letter < 26 && key->latinGroup[letter] == 0) {
        key->latinGroup[letter] = key->isShifted && g > 0 ? uint8_t{0} : number;
      }
      if (key->isShifted) continue;
      const uint8_t code = CodeOf(ling->inputMode, group.lower[i]);
      if (code != 0) AddMeaning(pairs, code, number, key);
      if (ling->inputMode == kCpPinyin && IsPinyinStart(group.upper[i])) {
        AddMeaning(pairs, static_cast<uint8_t>(group.upper[i]), number, key);
      } else if (ling->inputMode == kCpBopomofo && code != 0) {
        AddMeaning(pairs, static_cast<uint8_t>(code + 0x40), number, key);
      }
    }
  }
}

}  // namespace

uint32_t RN5_CP_GetNumBaseSymsToMatch(const RN5SymbRecord& symbol) {
  return symbol.explicitSymbol != 0 ? 1 : std::min<uint32_t>(symbol.alternativeCount, kCsMatchGroups);
}

int32_t RN5_CP_SymFreqToLogTapProb(uint32_t weight, uint32_t total) {
  const uint32_t share = (255 * weight + total / 2) / total;
  return 4 * kLogProb[std::clamp(share, 1u, 255u)];
}

uint32_t InputKindOf(const RN5CSKeys& keys, uint32_t first, uint32_t end) {
  uint32_t kind = kCpOneLetter;
  for (uint32_t i = first; i < end; ++i) kind = std::max<uint32_t>(kind, keys.keys[i].kind);
  return kind;
}

void _RN5_CS_ReadKeys(const RN5CSSbiInfo* sbi, RN5CSKeys* keys) {
  const RN5CPUnselected input = UnselectedInput(sbi->ling);
  keys->count = std::min(input.count, kCsColumns);
  keys->toneCount = 0;
  for (uint32_t i = 0; i < keys->count; ++i) {
    ReadKey(sbi->ling, input.symbols[i], &keys->keys[i]);
    keys->toneCount += keys->keys[i].isTone;
  }
}

void FixKeys(const RN5CPLingInfo* ling, const uint8_t* codes, uint32_t count, RN5CSKeys* keys) {
  RN5CSKey* key = keys->keys;
  for (uint32_t i = 0; i < count; ++i) {
    if (codes[i] == kCpSegmentMark) continue;
    if (key->mark == 0) {
      std::fill(key->group, key->group + 256, uint8_t{0});
      AddMeaning(ActiveMohuPairs(ling), codes[i], 1, key);
      key->tapScore[0] = 0;
    }
    ++key;
  }
}
