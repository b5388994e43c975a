// Between callers' symbols and spelling codes, and questions about a spelling.
#include "engine/chinese/spelling/spell.h"

#include <algorithm>
#include <functional>

namespace {

constexpr uint16_t kWideQuestionMark = 0xFF1F;

// A component character of any database in use.
bool IsComponentSymbol(const RN5CPLingInfo* ling, uint16_t symbol) {
  for (uint32_t i = 0; i < ling->slotCount; ++i) {
    const RN5CPLdbSlot& slot = *ling->slots[i];
    if (slot.tables.stroke != 0 && symbol >= slot.stroke.firstComponent && symbol <= slot.stroke.lastComponent) {
      return true;
    }
  }
  return false;
}

bool IsMark(uint8_t code) { return code == kCpDelimiter || code == kCpSegmentMark || TonesOf(code) != 0; }

// Compares the letters of b with as many of a, which may go on.
template <typename Fits>
bool EachLetterFits(const uint8_t* a, uint32_t aCount, const uint8_t* b, uint32_t bCount, Fits fits) {
  uint32_t i = 0;
  for (uint32_t j = 0; j < bCount; ++j) {
    if (IsMark(b[j])) continue;
    while (i < aCount && IsMark(a[i])) ++i;
    if (i == aCount || !fits(a[i], b[j])) return false;
    ++i;
  }
  return true;
}

// A code without its mark that it starts a syllable, and without case.
uint16_t PlainSymbol(const RN5CPLingInfo* ling, uint8_t code, bool alphabetic) {
  if (alphabetic || ling->inputMode == kCpPinyin) {
    return IsPinyinStart(code) ? static_cast<uint16_t>(code | 0x20) : code;
  }
  if (ling->inputMode == kCpBopomofo && IsBopomofoStart(code)) code -= 0x40;
  return RN5_CP_InternalSpellCodeToExternal(ling, code);
}

bool KeyHas(const RN5SymbRecord& symbol, uint16_t wanted) {
  const RN5SymbAlt& key = symbol.alternatives[0];
  for (uint32_t i = 0; i < key.formCount && i < kMaxForms; ++i) {
    uint16_t form = key.lower[i];
    if (IsBopomofoStart(BopomofoCode(form))) form = form - kCpBopomofoStartSymbol + kCpBopomofoSymbol;
    if (form == wanted) return true;
  }
  return false;
}

}  // namespace

// ---- Calls ----

RN5Status RN5CPDoublePinyinToPinyin(RN5CPLingInfo* ling, const RN5CPExternalSpell* in, RN5CPExternalSpell* out) {
  if (!IsReady(ling)) return kRn5NotInitialised;
  if (in == nullptr || out == nullptr || in->count > kCpMaxSpell) return kRn5OutOfRange;

  RN5CPSpell keys = {};
  bool pending = false;  // an initial waits for its final
  for (uint32_t i = 0; i < in->count; ++i) {
    const uint16_t symbol = in->symbols[i];
    const uint8_t code = DoublePinyinCode(symbol);
    if (IsDoubleInitial(code)) {
      if (pending) return kRn5InputNotBuildable;
      pending = true;
    } else if (IsDoubleFinal(code)) {
      if (!pending && in->count != 1) return kRn5InputNotBuildable;
      pending = false;
    } else if (symbol != '_' || pending || i == 0 || in->symbols[i - 1] == '_') {
      return kRn5InputNotBuildable;
    }
    keys.codes[keys.count++] = symbol == '_' ? kCpSegmentMark : code;
  }

  RN5CPExternalSpell text = {};
  for (uint32_t i = 0; i < keys.count; ++i) {
    const uint8_t code = keys.codes[i];
    const char marks[2] = {'_', 0};
    const char* letters = code == kCpSegmentMark ? marks : RN5_CP_DoublePinyinInternalToPinyin(code);
    for (; *letters != 0; ++letters) {
      if (text.count == kCpMaxSpell) return kRn5InputNotBuildable;
      text.symbols[text.count++] =
          *letters == '*' ? uint16_t{kCpDoublePinyinSymbols + kCpNoInitial} : static_cast<uint8_t>(*letters);
    }
  }
  *out = text;
  return kRn5Ok;
}

// ---- Between callers' symbols and codes ----

uint16_t RN5_CP_InternalSpellCodeToExternal(const RN5CPLingInfo* ling, uint8_t code) {
  // First: the code of the initial P is that of the wildcard.
  if (ling->inputMode == kCpDoublePinyin && (IsDoubleInitial(code) || IsDoubleFinal(code))) {
    return static_cast<uint16_t>(kCpDoublePinyinSymbols + code);
  }
  switch (code) {
    case kCpComponentCode:
      return ling->stroke.component;
    case kCpSegmentMark:
      return '_';
    case kCpWildcard:
      return kWideQuestionMark;
  }
  if (ling->inputMode != kCpBopomofo) return code;
  if (IsBopomofoInside(code)) return static_cast<uint16_t>(kCpBopomofoSymbol + code - 0x80);
  if (IsBopomofoStart(code)) return static_cast<uint16_t>(kCpBopomofoStartSymbol + code - 0xC0);
  return code == kCpDelimiter || IsToneCode(code) ? code : uint16_t{0};
}

void RN5_CP_ToExternalSpellInfo(const RN5CPLingInfo* ling, const uint8_t* codes, uint32_t count,
                                RN5CPExternalSpell* out) {
  out->count = static_cast<uint8_t>(std::min(count, kCpMaxSpell));
  for (uint32_t i = 0; i < out->count; ++i) out->symbols[i] = RN5_CP_InternalSpellCodeToExternal(ling, codes[i]);
}

uint8_t RN5_CP_ExternalSpellCodeToInternal(const RN5CPLingInfo* ling, uint16_t symbol) {
  if (const uint8_t code = BopomofoCode(symbol); code != 0) return code;
  if (const uint8_t code = DoublePinyinCode(symbol); code != 0) return code;
  return IsComponentSymbol(ling, symbol) ? kCpComponentCode : static_cast<uint8_t>(symbol);
}

void RN5_CP_SymbolsToSpellCodes(const uint16_t* symbols, uint32_t count, RN5CPSpell* out) {
  out->count = static_cast<uint8_t>(std::min(count, kCpMaxSpell));
  for (uint32_t i = 0; i < out->count; ++i) {
    const uint8_t bopomofo = BopomofoCode(symbols[i]);
    out->codes[i] = bopomofo != 0 ? bopomofo : static_cast<uint8_t>(symbols[i]);
  }
}

// ---- Tones ----

uint8_t RN5_CP_SymbToToneMask(const RN5SymbRecord& symbol) {
  const RN5SymbAlt& key = symbol.alternatives[0];
  if (symbol.alternativeCount == 0 || key.formCount == 0 || !IsToneCode(key.lower[0])) return 0;
  uint32_t mask = 0;
  for (uint32_t i = 0; i < key.formCount && i < kMaxForms; ++i) {
    if (IsToneCode(key.lower[i])) mask |= 1u << (key.lower[i] - kCpFirstTone);
  }
  return static_cast<uint8_t>(mask);
}

uint32_t RN5_CP_SpellTones(const uint8_t* codes, uint32_t count, uint8_t* tones, uint32_t capacity) {
  uint32_t syllables = 0;
  bool toned = false;
  for (uint32_t i = 0; i < count; ++i) {
    if (IsSyllableStart(codes[i])) {
      if (syllables == capacity) return 0;
      tones[syllables++] = kCpAllTones;
    } else if (syllables > 0 && TonesOf(codes[i]) != 0) {
      tones[syllables - 1] = TonesOf(codes[i]);
      toned = true;
    }
  }
  return toned ? syllables : 0;
}

uint8_t RN5_CP_BestToneMatch(uint8_t wanted, uint8_t toneByte) {
  const uint32_t common = wanted & toneByte & kCpAllTones;
  if (common == 0) return 0;
  const uint32_t mainTone = toneByte >> 5;
  const bool several = (common & (common - 1)) != 0;
  if (several && mainTone != 0 && (wanted >> (mainTone - 1) & 1) != 0) {
    return static_cast<uint8_t>(kCpFirstTone + mainTone - 1);
  }
  uint8_t tone = kCpFirstTone;
  for (uint32_t rest = common; (rest & 1) == 0; rest >>= 1) ++tone;
  return tone;
}

// ---- Questions about a spelling ----

uint32_t RN5_CP_FirstSyllableLength(const uint8_t* codes, uint32_t count, bool insideOnly) {
  uint32_t length = 0;
  if (insideOnly) {
    while (length < count && (IsPinyinInside(codes[length]) || IsBopomofoInside(codes[length]))) ++length;
    return length;
  }
  length = std::min(count, 1u);
  while (length < count && !IsSyllableStart(codes[length])) ++length;
  return length;
}

uint32_t RN5_CP_CutAfterFirstSyllable(const RN5CPLingInfo* ling, const uint8_t* codes, uint32_t count) {
  uint32_t length = std::min(count, 1u);
  while (length < count && !IsSyllableStartOf(ling->inputMode, codes[length])) ++length;
  return length;
}

bool RN5_CP_EndsWithInitial(uint32_t mode, const uint8_t* codes, uint32_t count) {
  if (count > 1 && codes[count - 1] == kCpDelimiter) --count;
  if (count == 0) return false;
  const uint8_t last = codes[count - 1];
  return mode == kCpDoublePinyin ? IsDoubleInitial(last) : last == 'h' || IsSyllableStart(last);
}

bool RN5_CP_HasPartialSyllable(const RN5CPLingInfo* ling, const uint8_t* codes, uint32_t count) {
  const uint32_t mode = ling->inputMode;
  if (mode != kCpPinyin && mode != kCpBopomofo) return false;
  for (uint32_t i = 0; i < count; ++i) {
    const bool ends = i + 1 == count || IsSyllableStartOf(mode, codes[i + 1]);
    if (!ends) continue;
    if (mode == kCpBopomofo) {
      if (IsBopomofoStart(codes[i])) return true;
      continue;
    }
    if (IsPinyinStart(codes[i]) && !StartsWithVowel(codes[i])) return true;
    if (codes[i] == 'h' && i > 0 && IsPinyinStart(codes[i - 1])) return true;
  }
  return false;
}

bool RN5_CP_SyllablesAligned(uint32_t mode, const uint8_t* a, uint32_t aCount, const uint8_t* b, uint32_t bCount) {
  return EachLetterFits(a, aCount, b, bCount,
                        [=](uint8_t x, uint8_t y) { return IsSyllableStartOf(mode, x) == IsSyllableStartOf(mode, y); });
}

bool RN5_CP_BeginsWith(const uint8_t* a, uint32_t aCount, const uint8_t* b, uint32_t bCount) {
  return EachLetterFits(a, aCount, b, bCount, std::equal_to<uint8_t>());
}

uint32_t RN5_CP_SpellDistance(const uint8_t* a, uint32_t aCount, const uint8_t* b, uint32_t bCount) {
  constexpr uint32_t kLeftOver = 16;
  uint32_t distance = 0;
  uint32_t i = 0;
  uint32_t j = 0;
  while (true) {
    while (i < aCount && IsMark(a[i])) ++i;
    while (j < bCount && IsMark(b[j])) ++j;
    if (i == aCount || j == bCount) break;
    distance += a[i++] != b[j++];
  }
  return distance + kLeftOver * (aCount - i + bCount - j);
}

bool RN5_CP_SameSpell(const uint8_t* a, uint32_t aCount, const uint8_t* b, uint32_t bCount) {
  return std::equal(a, a + aCount, b, b + bCount,
                    [](uint8_t x, uint8_t y) { return x == y || (TonesOf(x) != 0 && TonesOf(x) == TonesOf(y)); });
}

bool RN5_CP_GoesOnFrom(uint32_t mode, const uint8_t* codes, uint32_t count, const uint8_t* beginning, uint32_t length) {
  if (count < length || !std::equal(beginning, beginning + length, codes)) return false;
  return count == length || IsMark(codes[length]) || IsSyllableStartOf(mode, codes[length]);
}

bool RN5_CP_MeetsCondition(const RN5CPLingInfo* ling, const uint8_t* codes, uint32_t count) {
  const uint32_t column = ling->sbi.conditionColumn;
  if (column == 0) return true;
  const RN5CSPath& condition = ling->sbi.columns[column - 1].complete.paths[0];
  return RN5_CP_GoesOnFrom(ling->inputMode, codes, count, condition.spell, condition.spellLength);
}

// ---- Taps ----

int32_t RN5_CP_TapProbToSpellWeight(int32_t tapScore, uint32_t correctedSymbols) {
  const int32_t corrected = static_cast<int32_t>(correctedSymbols);
  return 48 * corrected + 512 + tapScore / (corrected + 8);
}

uint32_t RN5_CP_RegionalCorrectedCount(const RN5CPLingInfo* ling, const uint8_t* codes, uint32_t count,
                                       const uint8_t* segmentAlphabetic, const RN5SymbRecord* symbols,
                                       uint32_t symbolCount) {
  uint32_t corrected = 0;
  uint32_t segment = 0;
  uint32_t symbol = 0;
  for (uint32_t i = 0; i < count; ++i) {
    if (codes[i] == kCpSegmentMark) {
      ++segment;
      continue;
    }
    if (IsMark(codes[i])) continue;
    while (symbol < symbolCount && MarkOf(symbols[symbol]) != 0) ++symbol;
    if (symbol == symbolCount) break;
    const bool alphabetic = segmentAlphabetic != nullptr && segment < kCsPhrases && segmentAlphabetic[segment] != 0;
    corrected += !KeyHas(symbols[symbol++], PlainSymbol(ling, codes[i], alphabetic));
  }
  return corrected;
}
