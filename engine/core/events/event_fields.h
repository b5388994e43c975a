// The fields of every type of event, in the order in which they are written.
//
// A coder is whatever takes them one by one: it writes them, reads them, or does something else with them. Lengths come
// as bytes before the texts that they belong to. False for a type that there is none of.
#pragma once

#include "engine/core/events/sync_event.h"

template <typename Coder, typename Record>
bool ForEachSyncField(Coder& coder, Record& record) {
  switch (record.type) {
    case kSyncEnvelope:
      coder.rest(record.bytes, record.byteCount);
      return true;
    case kSyncCategory:
      coder.u16(record.category);
      coder.real(record.weights[0]);
      coder.u32(record.setting);
      coder.real(record.weights[1]);
      coder.u32(record.flags);
      coder.u8(record.state);
      coder.length(record.textLength, kMaxSyncFirstName);
      coder.length(record.secondLength, kMaxSyncWord);
      coder.units(record.text, record.textLength);
      coder.units(record.second, record.secondLength);
      return true;
    case kSyncWordAdded:
    case kSyncWordSet:
      coder.u16(record.category);
      coder.u16(record.language);
      coder.u16(record.count);
      coder.u8(record.kind);
      coder.length(record.textLength, kMaxSyncWord);
      coder.units(record.text, record.textLength);
      return true;
    case kSyncWordDeleted:
      coder.length(record.textLength, kMaxSyncWord);
      coder.units(record.text, record.textLength);
      return true;
    case kSyncCountAdded:
    case kSyncCountLowered:
    case kSyncCountSet:
    case kSyncFirstApplicationLink:
      coder.u8(record.contextKind);
      coder.u32(record.contextHash);
      coder.u32(record.wordHash);
      coder.u16(record.category);
      coder.u16(record.language);
      coder.u16(record.count);
      coder.u8(record.flag);
      return true;
    case kSyncWordRejected:
    case kSyncKindRaised:
      coder.u32(record.wordHash);
      coder.u16(record.category);
      coder.u16(record.language);
      if (record.type == kSyncKindRaised) coder.u8(record.kind);
      return true;
    case kSyncStoreReset:
      return true;
    case kSyncCategoryDeleted:
      coder.u16(record.category);
      return true;
    case kSyncLanguageDeleted:
      coder.u16(record.language);
      return true;
    case kSyncCategoryLanguageDeleted:
      coder.u16(record.category);
      coder.u16(record.language);
      return true;
    case kSyncPhrase: {
      constexpr uint32_t kMaxCodes = 160;
      coder.u16(record.category);
      coder.u16(record.language);
      coder.u16(record.count);
      coder.u8(record.kind);
      coder.u8(record.flag);
      coder.length(record.textLength, kMaxSyncFirstName);
      coder.length(record.byteCount, kMaxCodes);
      coder.units(record.text, record.textLength);
      coder.codes(record.bytes, record.byteCount);
      return true;
    }
    case kSyncTextSeen:
      coder.u32(record.wordHash);
      return true;
    case kSyncSupport:
      coder.u16(record.category);
      coder.u16(record.language);
      coder.u8(record.kind);
      coder.u8(record.flag);
      coder.scrambled(record.text, record.textLength);
      return true;
    default:
      return false;
  }
}
