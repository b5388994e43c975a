// The text that precedes the input.
#include "engine/chinese/state/context.h"

#include <algorithm>

#include "engine/chinese/state/build_cache.h"

RN5Status RN5CPClearContext(RN5CPLingInfo* ling) {
  if (!IsReady(ling)) return kRn5NotInitialised;
  RN5_CP_Invalidate(ling);
  ling->context.segments[0] = 0;
  ling->context.fromCaller = 0;
  return kRn5Ok;
}

RN5Status RN5CPSetContext(RN5CPLingInfo* ling, const uint16_t* units, uint32_t count) {
  if (!IsReady(ling)) return kRn5NotInitialised;
  if (count != 0 && units == nullptr) return kRn5OutOfRange;
  RN5CPClearContext(ling);
  if (count == 0) return kRn5Ok;
  constexpr uint32_t kKept = 3;
  const uint32_t kept = std::min(count, kKept);
  RN5CPContext& context = ling->context;
  context.fromCaller = 1;
  std::copy_n(units + count - kept, kept, context.units);
  std::fill_n(context.segments, kept, uint8_t{1});
  context.segments[kept] = 0;
  return kRn5Ok;
}

void RN5_CP_UpdateContextBuf(RN5CPLingInfo* ling, const uint16_t* units, uint32_t count) {
  RN5CPContext& context = ling->context;
  if (context.fromCaller != 0 || count > kCpContextUnits) context.segments[0] = 0;
  context.fromCaller = 0;
  if (count == 0 || count > kCpContextUnits) return;

  uint32_t segments = 0;
  uint32_t stored = 0;
  while (segments < kCpContextSegments && context.segments[segments] != 0) stored += context.segments[segments++];
  // The newest two stay, as far as they leave room.
  constexpr uint32_t kOlder = 2;
  uint32_t kept = 0;
  uint32_t keptUnits = 0;
  while (kept < kOlder && kept < segments) {
    const uint32_t next = context.segments[segments - 1 - kept];
    if (count + keptUnits + next >= kCpContextUnits) break;
    keptUnits += next;
    ++kept;
  }
  std::copy_n(context.units + stored - keptUnits, keptUnits, context.units);
  std::copy_n(context.segments + segments - kept, kept, context.segments);
  std::copy_n(units, count, context.units + keptUnits);
  context.segments[kept] = static_cast<uint8_t>(count);
  context.segments[kept + 1] = 0;
}
