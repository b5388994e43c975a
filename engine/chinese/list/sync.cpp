// Changes of the maker dictionary that another device sent.
//
// An event begins with its type and its size in bytes, both included. A container holds events.
#include <algorithm>

#include "base/bytes.h"
#include "engine/chinese/dictionaries/dictionary.h"
#include "engine/chinese/list/selection.h"
#include "engine/chinese/spelling/spell.h"

namespace {

enum EventType : uint8_t {
  kContainer = 1,
  kCategoryDeleted = 41,
  kLanguageDeleted = 42,
  kCategoryLanguageDeleted = 43,
  kPhraseAdded = 60,
};
constexpr uint32_t kEventHead = 2;

struct PhraseAdded {
  uint8_t type;
  uint8_t size;
  Be16 category;
  Be16 ldbNumber;
  Be16 uses;
  uint8_t kind;
  uint8_t flags;
  uint8_t characters;  // the phrase follows, then its spelling in codes
  uint8_t codes;
};
static_assert(sizeof(PhraseAdded) == 12);

RN5Status ResetFor(RN5CPLingInfo* ling, uint32_t ldbNumber) {
  return ldbNumber == ling->ldbNumber ? RN5CPMdbReset(ling) : kRn5DatabaseNumber;
}

RN5Status AddPhrase(RN5CPLingInfo* ling, Bytes event) {
  constexpr uint32_t kMaxEventCodes = 160;
  constexpr uint32_t kMaxCodes = 112;
  const PhraseAdded* added = event.as<PhraseAdded>();
  if (added == nullptr || event.size() != sizeof(PhraseAdded) + 2u * added->characters + added->codes) {
    return kRn5EventFieldLimit;
  }
  if (added->characters > kCpMaxPhrase || added->codes > kMaxEventCodes) return kRn5EventFieldLimit;
  if (added->ldbNumber != ling->ldbNumber) return kRn5DatabaseNumber;
  if (ling->mdb.buffer == nullptr) return kRn5NotAttached;
  if (added->characters > kCpMaxDictPhrase || added->codes > kMaxCodes) return kRn5SizeWrong;

  RN5CPPhrase phrase = {};
  RN5CPExternalSpell spell = {};
  phrase.count = added->characters;
  for (uint32_t i = 0; i < phrase.count; ++i) phrase.chars[i] = event.be16(sizeof(PhraseAdded) + 2 * i);
  if (IsPhonetic(ling->inputMode)) {
    const Bytes codes = event.from(sizeof(PhraseAdded) + 2 * phrase.count);
    RN5_CP_ToExternalSpellInfo(ling, codes.data(), added->codes, &spell);
    if (std::count(spell.symbols, spell.symbols + spell.count, 0) != 0) return kRn5PhraseNotAdded;
  }
  return RN5CPMdbAddPhrase(ling, &phrase, &spell, true);
}

// Events for others are passed over.
RN5Status HandleEvent(RN5CPLingInfo* ling, Bytes event) {
  switch (event.u8(0)) {
    case kCategoryDeleted:
      return event.size() == 4 ? RN5CPMdbReset(ling) : kRn5EventSize;
    case kLanguageDeleted:
      // Names the database by the low byte of its number.
      return event.size() == 4 ? ResetFor(ling, event.be16(2) & 0xFFu) : kRn5EventSize;
    case kCategoryLanguageDeleted:
      return event.size() == 6 ? ResetFor(ling, event.be16(4)) : kRn5EventSize;
    case kPhraseAdded:
      return AddPhrase(ling, event);
    default:
      return kRn5Ok;
  }
}

// A container lies inside its event's size, so nesting ends.
RN5Status HandleEvents(RN5CPLingInfo* ling, Bytes events) {
  while (!events.empty()) {
    const uint32_t size = events.u8(1);
    if (size < kEventHead || size > events.size()) return kRn5OutOfRange;
    const Bytes event = events.part(0, size);
    const RN5Status status =
        event.u8(0) == kContainer ? HandleEvents(ling, event.from(kEventHead)) : HandleEvent(ling, event);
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
