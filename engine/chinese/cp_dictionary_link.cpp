// How a dictionary stays in step with the database and with the list built from it.
#include <initializer_list>

#include "base/bytes.h"
#include "engine/chinese/cp_dictionary.h"
#include "engine/chinese/cp_ldb.h"
#include "engine/chinese/cp_system.h"

namespace {

constexpr uint32_t kUpdateCounterAt = 4;
constexpr uint32_t kTagAt = 14;
constexpr uint16_t kCurrentForm = 0x0080;
constexpr uint16_t kLanguageBits = 0x000C;
constexpr uint16_t kIgnoredBits = 0x0050;  // which tables there are besides the one that orders the ids

// Dictionaries of the first releases name the database by its version.
uint16_t EarlierTag(const RN5CPLingInfo* ling) {
  const Bytes image = LdbImage(ling, 0);
  const uint32_t language = image.u8(40) - 224u;
  return static_cast<uint16_t>((RN5_CP_LdbCompatTag(ling) & 0x0073) | (language << 2 & kLanguageBits) |
                               (image.u8(43) & 0x0F) << 8 | (image.u8(42) & 0x0F) << 12);
}

bool Changed(const RN5CPUdbInfo& dictionary) {
  return dictionary.buffer != nullptr && RN5_CP_UdbUpdateCounter(dictionary) != dictionary.buildCounter;
}

}  // namespace

uint32_t RN5_CP_UdbUpdateCounter(const RN5CPUdbInfo& dictionary) {
  return Bytes(dictionary.buffer, dictionary.size).be32(kUpdateCounterAt);
}

bool RN5_CP_DictionariesChanged(const RN5CPLingInfo* ling) { return Changed(ling->udb) || Changed(ling->mdb); }

RN5Status RN5_CP_CheckUdbCompat(RN5CPLingInfo* ling, RN5CPUdbInfo* dictionary) {
  if (dictionary->buffer == nullptr) return kRn5Ok;
  const uint16_t stored = Bytes(dictionary->buffer, dictionary->size).be16(kTagAt);
  const uint16_t expected = (stored & kCurrentForm) != 0 ? RN5_CP_LdbCompatTag(ling) : EarlierTag(ling);
  const uint16_t difference = stored ^ expected;
  if ((difference & ~kIgnoredBits) == 0) return kRn5Ok;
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
