// How a dictionary is bound to the database that gives its ids, and to the list built from it.
#include <algorithm>
#include <initializer_list>

#include "base/bytes.h"
#include "engine/chinese/database/ldb.h"
#include "engine/chinese/database/pids.h"
#include "engine/chinese/dictionaries/dictionary.h"
#include "engine/chinese/dictionaries/edit.h"
#include "engine/chinese/spelling/spell.h"
#include "engine/chinese/state/build_cache.h"

namespace {

// Tells which of two ways a stored tag is checked: with this bit set it is compared with
// RN5_CP_LdbCompatTag, without it with EarlierTag.
constexpr uint16_t kCurrentForm = 0x0080;
constexpr uint16_t kLanguageBits = 0x000C;
constexpr uint16_t kIgnoredBits = 0x0050;  // which tables there are besides the one that orders the ids

// Dictionaries of the first releases name the database by its version.
uint16_t EarlierTag(const RN5CPLingInfo* ling) {
  const Bytes image = LdbImage(ling, 0);
  // 224 is a multiple of four, so the subtraction doesn't touch the two low bits, and the mask
  // below keeps no others: a byte of 225 gives 1 and so 0x0004.
  const uint32_t language = image.u8(40) - 224u;
  // 0x0073 leaves out the language bits, which are filled in from the image, and kCurrentForm,
  // which is clear in the stored tags that this one is compared with.
  return static_cast<uint16_t>((RN5_CP_LdbCompatTag(ling) & 0x0073) | (language << 2 & kLanguageBits) |
                               (image.u8(43) & 0x0F) << 8 | (image.u8(42) & 0x0F) << 12);
}

// Neither the builders nor whoever lists the phrases have seen this content.
void ForgetSeen(RN5CPUdbInfo* dictionary) {
  const uint32_t counter = RN5_CP_UdbUpdateCounter(*dictionary);
  // A value other than the counter makes Changed true. At 0 the subtraction wraps to the highest
  // number, which differs, too.
  dictionary->buildCounter = counter - 1;
  dictionary->enumerationCounter = counter - 2;
  dictionary->listed.updateCounter = counter - 1;
  dictionary->strokeScanBound = kCpNoStrokeScan;
}

void Format(RN5CPLingInfo* ling, RN5CPUdbInfo* dictionary) {
  RN5_CP_FormatDictionary(ling, *dictionary);
  RN5_CP_Invalidate(ling);
  // Comes after the formatting, as it takes the counter from the head in the buffer.
  ForgetSeen(dictionary);
}

RN5Status Activate(RN5CPLingInfo* ling, RN5CPUdbInfo* dictionary, RN5CPUdbWrite write, uint8_t* buffer, uint32_t size) {
  if (buffer == nullptr) {
    dictionary->buffer = nullptr;
    RN5_CP_Invalidate(ling);
    return kRn5NotAttached;
  }
  // A wrong size is turned down before the structure is cleared, so a dictionary attached earlier
  // stays in use.
  if (size < kCpMinDictionary || size > kCpMaxDictionary) return kRn5SizeWrong;
  *dictionary = {};
  dictionary->buffer = buffer;
  dictionary->write = write;
  dictionary->size = static_cast<uint16_t>(size);
  if (!RN5_CP_IsSoundDictionary(*dictionary)) {
    const Be32 none = {};
    // In an unsound buffer the counter may be anything, so it is zeroed before formatting. The
    // write callback must be set by now.
    RN5_CP_WriteBytes(ling, *dictionary, buffer + offsetof(RN5CPDictionaryHead, updateCounter), &none, sizeof(none));
    Format(ling, dictionary);
    return kRn5Ok;
  }
  // Must come before the check of the tag: that one may detach the buffer, from which the counter
  // is read.
  ForgetSeen(dictionary);
  RN5_CP_Invalidate(ling);
  return RN5_CP_CheckUdbCompat(ling, dictionary);
}

RN5Status Reset(RN5CPLingInfo* ling, RN5CPUdbInfo* dictionary) {
  if (dictionary->buffer == nullptr) return kRn5NotAttached;
  Format(ling, dictionary);
  return kRn5Ok;
}

bool Changed(const RN5CPUdbInfo& dictionary) {
  return dictionary.buffer != nullptr && RN5_CP_UdbUpdateCounter(dictionary) != dictionary.buildCounter;
}

}  // namespace

uint32_t RN5_CP_UdbUpdateCounter(const RN5CPUdbInfo& dictionary) { return HeadOf(dictionary).updateCounter; }

bool RN5_CP_DictionariesChanged(const RN5CPLingInfo* ling) { return Changed(ling->udb) || Changed(ling->mdb); }

RN5Status RN5_CP_CheckUdbCompat(RN5CPLingInfo* ling, RN5CPUdbInfo* dictionary) {
  if (dictionary->buffer == nullptr) return kRn5Ok;
  const uint16_t stored = HeadOf(*dictionary).tag;
  const uint16_t expected = (stored & kCurrentForm) != 0 ? RN5_CP_LdbCompatTag(ling) : EarlierTag(ling);
  const uint16_t difference = stored ^ expected;
  // Stored 0x00D4 against 0x0084 differs by 0x0050 and passes; 0x0088 against 0x0084 differs by
  // 0x000C, which is another language.
  if ((difference & ~kIgnoredBits) == 0) return kRn5Ok;
  // Only the binding is dropped; the buffer keeps its phrases for a database that fits. A second
  // check then finds nothing attached and returns kRn5Ok.
  dictionary->buffer = nullptr;
  return (difference & kLanguageBits) != 0 ? kRn5DictionaryLanguage : kRn5UserDictionaryMismatch;
}

void _RN5CPForgetDictionary(RN5CPLingInfo* ling, const void* buffer) {
  if (ling == nullptr || buffer == nullptr || ling->systemMark != kRn5InitMarker) return;
  for (RN5CPUdbInfo* dictionary : {&ling->udb, &ling->mdb}) {
    if (dictionary->buffer != buffer) continue;
    dictionary->buffer = nullptr;
    RN5_CP_Invalidate(ling);
  }
}

uint32_t RN5_CP_DictionaryZoneOf(const RN5CPLingInfo* ling, uint16_t id, bool strokeId) {
  if (strokeId) {
    constexpr uint32_t kStrokeZones = kCpDictionaryZones - kCpPhoneticZones;
    // With 7000 ordinary ids each of the 7 zones spans 1000: id 2500 goes to zone 39, and ids from
    // 6000 on share zone 43. With fewer than 7 the quotient is 0, and everything goes to the last
    // zone instead of dividing by it.
    const uint32_t zoneIds = ling->slots[0]->stroke.ordinaryIds / kStrokeZones;
    return kCpPhoneticZones + (zoneIds == 0 ? kStrokeZones - 1 : std::min(id / zoneIds, kStrokeZones - 1));
  }
  uint8_t syllable[8];
  if (RN5_CP_PidToNativeSyllable(ling, 0, id, syllable) == 0) return kCpDictionaryZones;
  // 'L' gives 11. A byte below 'A' wraps to a huge number, which the next line turns down. Stored
  // phrases are looked for only in their zone, so another mapping would lose them.
  const uint32_t zone = IsBopomofoStart(syllable[0]) ? syllable[0] - 0xC0u : syllable[0] - uint32_t{'A'};
  return zone < kCpPhoneticZones ? zone : kCpDictionaryZones;  // a damaged syllable may begin with anything
}

RN5Status RN5CPUdbActivate(RN5CPLingInfo* ling, RN5CPUdbWrite write, uint8_t* buffer, uint32_t size) {
  return IsReady(ling) ? Activate(ling, &ling->udb, write, buffer, size) : kRn5NotInitialised;
}

RN5Status RN5CPMdbActivate(RN5CPLingInfo* ling, RN5CPUdbWrite write, uint8_t* buffer, uint32_t size) {
  if (!IsReady(ling)) return kRn5NotInitialised;
  const RN5Status status = Activate(ling, &ling->mdb, write, buffer, size);
  // Only the general mismatch has a code of its own for this dictionary; a wrong language is
  // reported as it is.
  return status == kRn5UserDictionaryMismatch ? kRn5MakerDictionaryMismatch : status;
}

RN5Status RN5CPUdbReset(RN5CPLingInfo* ling) { return IsReady(ling) ? Reset(ling, &ling->udb) : kRn5NotInitialised; }
RN5Status RN5CPMdbReset(RN5CPLingInfo* ling) { return IsReady(ling) ? Reset(ling, &ling->mdb) : kRn5NotInitialised; }
