// Changes of the maker dictionary that another device sent.
#include <algorithm>

#include "base/bytes.h"
#include "engine/chinese/dictionaries/dictionary.h"
#include "engine/chinese/list/selection.h"
#include "engine/chinese/spelling/spell.h"
#include "engine/core/events/sync_event.h"

namespace {

RN5Status ResetFor(RN5CPLingInfo* ling, uint32_t ldbNumber) {
  return ldbNumber == ling->ldbNumber ? RN5CPMdbReset(ling) : kRn5DatabaseNumber;
}

RN5Status AddPhrase(RN5CPLingInfo* ling, const RN5SyncEventRecord& event) {
  constexpr uint32_t kMaxCodes = 112;
  if (event.language != ling->ldbNumber) return kRn5DatabaseNumber;
  if (ling->mdb.buffer == nullptr) return kRn5NotAttached;
  if (event.textLength > kCpMaxDictPhrase || event.byteCount > kMaxCodes) return kRn5SizeWrong;

  RN5CPPhrase phrase = {};
  RN5CPExternalSpell spell = {};
  phrase.count = event.textLength;
  std::copy_n(event.text, phrase.count, phrase.chars);
  if (IsPhonetic(ling->inputMode)) {
    RN5_CP_ToExternalSpellInfo(ling, event.bytes, event.byteCount, &spell);
    if (std::count(spell.symbols, spell.symbols + spell.count, 0) != 0) return kRn5PhraseNotAdded;
  }
  return RN5CPMdbAddPhrase(ling, &phrase, &spell, true);
}

// Events for others are passed over.
RN5Status HandleEvent(RN5CPLingInfo* ling, Bytes bytes) {
  const uint8_t type = bytes.u8(0);
  if (type != kSyncPhrase && (type < kSyncCategoryDeleted || type > kSyncCategoryLanguageDeleted)) return kRn5Ok;
  RN5SyncEventRecord event = {};
  const uint32_t size = static_cast<uint32_t>(bytes.size());
  if (const RN5Status status = RN5_SYNC_ConvertEventToStruct(bytes.data(), size, &event)) return status;
  switch (type) {
    case kSyncCategoryDeleted:
      return RN5CPMdbReset(ling);
    case kSyncLanguageDeleted:
      return ResetFor(ling, event.language & 0xFFu);  // names the database by the low byte of its number
    case kSyncCategoryLanguageDeleted:
      return ResetFor(ling, event.language);
    default:
      return AddPhrase(ling, event);
  }
}

// A container lies inside its event's size, so nesting ends.
RN5Status HandleEvents(RN5CPLingInfo* ling, Bytes events) {
  while (!events.empty()) {
    const uint32_t size = events.u8(1);
    if (size < kSyncHead || size > events.size()) return kRn5OutOfRange;
    const Bytes event = events.part(0, size);
    const RN5Status status =
        event.u8(0) == kSyncEnvelope ? HandleEvents(ling, event.from(kSyncHead)) : HandleEvent(ling, event);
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
