// Changes of the maker dictionary that another device sent.
//
// An event begins with its type and its size in bytes, both included. A container holds events.
#include "base/bytes.h"
#include "engine/chinese/cp_dictionary.h"
#include "engine/chinese/cp_other_sources.h"
#include "engine/chinese/cp_selection.h"

namespace {

constexpr uint8_t kContainer = 1;
constexpr uint32_t kEventHead = 2;

bool IsForMakerDictionary(uint8_t type) { return (type >= 41 && type <= 43) || type == 60; }

// A container lies inside its event's size, so nesting ends.
RN5Status HandleEvents(RN5CPLingInfo* ling, Bytes events) {
  while (!events.empty()) {
    const uint32_t size = events.u8(1);
    if (size < kEventHead || size > events.size()) return kRn5OutOfRange;
    const Bytes event = events.part(0, size);
    RN5Status status = kRn5Ok;
    if (event.u8(0) == kContainer) {
      status = HandleEvents(ling, event.from(kEventHead));
    } else if (IsForMakerDictionary(event.u8(0))) {
      status = RN5_CP_MdbHandleEvent(ling, event);
    }
    if (status != kRn5Ok) return status;
    events = events.from(size);
  }
  return kRn5Ok;
}

}  // namespace

RN5Status RN5CPSyncHandleEvents(RN5CPLingInfo* ling, const uint8_t* events, uint32_t length) {
  if (!IsReady(ling)) return kRn5NotInitialised;
  if (events == nullptr || length == 0) return kRn5NullArgument;
  return HandleEvents(ling, Bytes(events, length));
}

RN5Status RN5CPSyncDeleteCategory(RN5CPLingInfo* ling) {
  if (!IsReady(ling)) return kRn5NotInitialised;
  return RN5CPMdbReset(ling);
}
