#include "engine/core/buffer/code_version.h"

#include <algorithm>
#include <iterator>

#include "engine/core/buffer/input_symbols.h"

namespace {

// Callers compare the text whole, so it doesn't follow the real time of the build.
constexpr char kVersion[] = "PYM V09.07.02.00 18:28:18 Feb 17 2014 ";

constexpr uint8_t kTypeSizes[] = {1, 2, 4, 4, 1, 2, 4, 4, 2, 1, 4, 4, 4, 4};

template <typename Size>
bool Correct(Size* caller, Size own) {
  const bool wrong = *caller != own;
  *caller = own;
  return wrong;
}

}  // namespace

RN5Status RN5GetCodeVersion(uint16_t* text, uint32_t capacity, uint16_t* count) {
  if (!text || !count) return kRn5NullArgument;
  if (capacity < kMinVersionCapacity) return kRn5TextBufferTooSmall;
  uint16_t* end = std::copy(std::begin(kVersion), std::end(kVersion) - 1, text);
  // Each digit is its value past '0', so the last one shows as '>'.
  for (int shift = 12; shift >= 0; shift -= 4) *end++ = static_cast<uint16_t>('0' + (kRn5BuildTag >> shift & 15));
  *count = static_cast<uint16_t>(end - text);
  return kRn5Ok;
}

uint32_t RN5_CheckCompileParameters(const RN5CompileSizes& caller) {
  if (!caller.symbolRecord || !caller.wordSymbInfo) return kCheckFailed;
  if (std::find(std::begin(caller.types), std::end(caller.types), nullptr) != std::end(caller.types)) {
    return kCheckFailed;
  }
  uint32_t wrong = 0;
  for (uint32_t i = 0; i < std::size(kTypeSizes); ++i) {
    if (Correct(caller.types[i], kTypeSizes[i])) wrong |= 1u << i;
  }
  if (Correct(caller.symbolRecord, static_cast<uint16_t>(sizeof(RN5SymbRecord)))) wrong |= 0x4000;
  if (Correct(caller.wordSymbInfo, static_cast<uint32_t>(sizeof(RN5WordSymbInfo)))) wrong |= 0x8000;
  return wrong;
}
