// Loading, checking and naming the main database, and the categories beside it.
//
// The read callback may come back into the engine before it answers: the bridge saves the learned words and closes the
// categories while the old image still exists. So nothing that the old database needs is touched until the new image
// is there.
#include "engine/chinese/database/ldb.h"

#include <algorithm>

#include "base/hash.h"
#include "engine/chinese/database/header.h"
#include "engine/chinese/database/tries.h"
#include "engine/chinese/state/build_cache.h"
#include "engine/core/symbols/unit_text.h"

namespace {

constexpr uint32_t kMinVersionRoom = 100;
constexpr uint32_t kChecksumAt = 38;

bool IsChineseNumber(uint32_t ldbNumber) { return ldbNumber >= kCpLdbTaiwan && ldbNumber <= kCpLdbHongKong; }

// Everything but the checksum itself.
uint16_t Checksum(Bytes image) {
  const size_t behind = kChecksumAt + 2;
  const uint32_t head = Hash(image.data(), std::min<size_t>(image.size(), kChecksumAt));
  const Bytes rest = image.from(behind);
  return static_cast<uint16_t>(Hash(rest.data(), rest.size(), head));
}

// Requests the image of a slot with the given category named.
RN5Status RequestImage(RN5CPLingInfo* ling, uint32_t slot, uint16_t categoryId) {
  const uint16_t before = ling->loadingCategory;
  ling->loadingCategory = categoryId;
  const RN5Status status = RN5_CP_InitDirectLdbAccess(ling, slot);
  ling->loadingCategory = before;
  return status;
}

RN5Status CheckHeader(RN5CPLingInfo* ling, uint32_t slot, uint16_t categoryId) {
  if (slot == 0) {
    if (const RN5Status status = RequestImage(ling, slot, categoryId)) return status;
  }
  const CpLdbHeader header = ReadCpLdbHeader(LdbImage(ling, slot));
  if (header.type == 0) return kRn5DatabaseEmpty;
  if (header.type != kCpDatabaseType) return kRn5DatabaseKind;
  if (header.layout != kCpDatabaseLayout) return kRn5DatabaseHeader;
  if (header.magic != kCpDatabaseMagic) return kRn5DatabaseMagic;
  if (header.ldbNumber != ling->ldbNumber) return kRn5DatabaseLanguage;
  const bool namesCategory = header.length > offsetof(CpLdbHeader, categoryId);
  if (namesCategory && (header.categoryId != categoryId || (slot != 0 && categoryId < kCpFirstCategoryId))) {
    return kRn5CategoryNumber;
  }
  return header.format == kCpDatabaseFormat ? kRn5Ok : kRn5DatabaseNumber;
}

void FreeSlot(RN5CPLdbSlot* slot) { *slot = {}; }

void FreeCategories(RN5CPLingInfo* ling) {
  for (uint32_t i = 1; i < kCpSlots; ++i) FreeSlot(ling->slots[i]);
  ling->slotCount = 1;
}

// The slot that a category takes, or kCpSlots.
uint32_t SlotOfCategory(const RN5CPLingInfo* ling, uint16_t categoryId) {
  for (uint32_t i = 1; i < ling->slotCount; ++i) {
    if (ling->slots[i]->categoryId == categoryId) return i;
  }
  return kCpSlots;
}

RN5Status CheckCategoryCall(const RN5CPLingInfo* ling, uint32_t ldbNumber, uint16_t categoryId) {
  if (!IsReady(ling)) return kRn5NotInitialised;
  if (ldbNumber != ling->ldbNumber) return kRn5DatabaseLanguage;
  return categoryId < kCpFirstCategoryId ? kRn5CategoryNumber : kRn5Ok;
}

void ListChanged(RN5CPLingInfo* ling) {
  ForgetLookups(ling);
  RN5_CP_Invalidate(ling);
  RN5_CP_ClearSelectionHist(ling);
}

// Writes a version text: the template's letters stay, each byte becomes two digits.
struct VersionWriter {
  uint16_t* text;
  uint16_t count = 0;

  VersionWriter& words(const char* ascii) {
    for (; *ascii != 0; ++ascii) text[count++] = static_cast<uint8_t>(*ascii);
    return *this;
  }
  VersionWriter& hex(uint8_t byte) {
    _RN5_ByteToHexText(byte, text + count);
    count += 2;
    return *this;
  }
  VersionWriter& hex16(uint16_t value) {
    return hex(static_cast<uint8_t>(value >> 8)).hex(static_cast<uint8_t>(value));
  }
};

}  // namespace

RN5Status RN5_CP_InitDirectLdbAccess(RN5CPLingInfo* ling, uint32_t slot) {
  const uint8_t* image = nullptr;
  uint32_t size = 0;
  if (const RN5Status status = ling->read(ling, &image, &size)) return status;
  ling->slots[slot]->image = image;
  ling->slots[slot]->size = image != nullptr ? size : 0;
  return kRn5Ok;
}

// ---- The main database ----

RN5Status _RN5CPLdbLoad(RN5CPLingInfo* ling, uint32_t ldbNumber, RN5CPLdbReadCallback read) {
  if (ling == nullptr || ling->systemMark != kRn5InitMarker) return kRn5NotInitialised;
  if (!IsChineseNumber(ldbNumber)) return kRn5DatabaseNumber;
  if (read == nullptr) return kRn5OutOfRange;
  ling->read = read;
  if (ldbNumber != ling->ldbNumber) FreeCategories(ling);
  ling->ldbNumber = ldbNumber;

  RN5Status status = CheckHeader(ling, 0, 0);
  if (status == kRn5Ok) status = RN5_CP_LdbLoadDirectory(ling, 0);
  if (status != kRn5Ok) {
    ling->databaseMark = 0;
    RN5_CS_ResetSBI(&ling->sbi);
    return status;
  }
  ling->databaseMark = kRn5InitMarker;
  return kRn5Ok;
}

RN5Status RN5CPLdbValidate(RN5CPLingInfo* ling, uint32_t ldbNumber, RN5CPLdbReadCallback read) {
  if (ling == nullptr || ling->systemMark != kRn5InitMarker) return kRn5NotInitialised;
  if (!IsChineseNumber(ldbNumber & 0xFF)) return kRn5DatabaseLanguage;
  if (read == nullptr) return kRn5OutOfRange;
  const RN5CPLdbReadCallback usedRead = ling->read;
  const uint32_t usedNumber = ling->ldbNumber;
  const uint16_t usedMark = ling->databaseMark;
  const Bytes usedImage = LdbImage(ling, 0);
  const size_t usedSize = usedImage.size();
  const uint16_t usedChecksum = usedMark != 0 ? usedImage.be16(kChecksumAt) : uint16_t{0};

  ling->read = read;
  ling->ldbNumber = ldbNumber;
  RN5Status status = RequestImage(ling, 0, 0);
  const bool replaced = status == kRn5Ok;
  if (replaced) {
    const Bytes image = LdbImage(ling, 0);
    const uint16_t stored = image.be16(kChecksumAt);
    status = stored == 0 ? kRn5DatabaseEmpty : stored != Checksum(image) ? kRn5DatabaseDamaged : kRn5Ok;
  }
  ling->read = usedRead;
  ling->ldbNumber = usedNumber;
  if (!replaced) return status;

  // The slot must not keep a foreign image under the directory of the database in use.
  const bool back = usedRead != nullptr && RequestImage(ling, 0, 0) == kRn5Ok && LdbImage(ling, 0).size() == usedSize &&
                    LdbImage(ling, 0).be16(kChecksumAt) == usedChecksum;
  if (back) {
    ling->databaseMark = usedMark;
  } else {
    _RN5CPLdbForget(ling);
  }
  return status;
}

void _RN5CPLdbForget(RN5CPLingInfo* ling) {
  if (ling == nullptr || ling->systemMark != kRn5InitMarker) return;
  if (ling->databaseMark != 0) ling->databaseMark = kCpDatabaseAway;
  ling->slots[0]->image = nullptr;
  ling->slots[0]->size = 0;
  FreeCategories(ling);
}

RN5Status RN5CPLdbGetVersion(RN5CPLingInfo* ling, uint16_t categoryId, uint16_t* text, uint32_t capacity,
                             uint16_t* length) {
  if (!IsReady(ling)) return kRn5NotInitialised;
  if (text == nullptr || length == nullptr) return kRn5NullArgument;
  if (capacity < kMinVersionRoom) return kRn5BufferTooSmall;
  const uint32_t slot = categoryId == 0 ? 0 : SlotOfCategory(ling, categoryId);
  if (slot == kCpSlots) return kRn5CategoryNumber;
  const Bytes image = LdbImage(ling, slot);
  const CpLdbHeader header = ReadCpLdbHeader(image);
  if (header.format == 0) return kRn5NotInitialised;

  VersionWriter out{text};
  out.words("PYM LDB T").hex(header.type).words(".").hex(header.typeMinor);
  out.words(" L").hex(header.ldbNumber & 0xFF).words(".").hex(static_cast<uint8_t>(header.ldbNumber >> 8));
  out.words(" V").hex(header.version[0]);
  for (uint32_t i = 1; i < 4; ++i) out.words(".").hex(header.version[i]);
  out.words(" C").hex16(header.categoryId).words(".").hex16(header.categoryVersion);
  if (header.nlm != 0) out.words(" ALMv").hex(image.u8(header.nlm));
  if (const Bytes english = header.bilingual != 0 ? image.from(header.bilingual) : Bytes(); english.u8(4) == 1) {
    out.words(" BL L").hex(english.u8(0)).words(".").hex(english.u8(1));
    out.words(" V").hex(english.u8(4)).words(".").hex16(english.be16(2));
  }
  *length = out.count;
  return kRn5Ok;
}

// ---- Categories ----

RN5Status RN5CPActivateCatDB(RN5CPLingInfo* ling, uint32_t ldbNumber, uint16_t categoryId) {
  if (const RN5Status status = CheckCategoryCall(ling, ldbNumber, categoryId)) return status;
  uint32_t slot = SlotOfCategory(ling, categoryId);
  if (slot == kCpSlots) {
    if (ling->slotCount == kCpSlots) return kRn5CategorySlotsFull;
    slot = ling->slotCount++;
  }
  ling->slots[slot]->categoryId = categoryId;

  RN5Status status = RequestImage(ling, slot, categoryId);
  if (status == kRn5Ok) status = CheckHeader(ling, slot, categoryId);
  if (status == kRn5Ok) status = RN5_CP_LdbLoadDirectory(ling, slot);
  if (status == kRn5Ok && IsPhonetic(ling->inputMode)) status = RN5_CS_SBIInit(&ling->sbi, ling->inputMode, slot);
  if (status != kRn5Ok) {
    RN5CPDeactivateCatDB(ling, ldbNumber, categoryId);
    return status == kRn5NoTableForMode ? kRn5CategoryUnusable : status;
  }
  ListChanged(ling);
  return kRn5Ok;
}

RN5Status RN5CPDeactivateCatDB(RN5CPLingInfo* ling, uint32_t ldbNumber, uint16_t categoryId) {
  if (const RN5Status status = CheckCategoryCall(ling, ldbNumber, categoryId)) return status;
  const uint32_t slot = SlotOfCategory(ling, categoryId);
  if (slot == kCpSlots) return kRn5NothingToDo;
  FreeSlot(ling->slots[slot]);
  std::rotate(ling->slots + slot, ling->slots + slot + 1, ling->slots + ling->slotCount);
  --ling->slotCount;
  ListChanged(ling);
  return kRn5Ok;
}

RN5Status RN5CPSetPriorityCatDB(RN5CPLingInfo* ling, uint32_t ldbNumber, uint16_t categoryId, uint32_t priority) {
  if (const RN5Status status = CheckCategoryCall(ling, ldbNumber, categoryId)) return status;
  const uint32_t slot = SlotOfCategory(ling, categoryId);
  if (slot == kCpSlots) return kRn5CategoryNumber;
  if (ling->slots[slot]->priority == priority) return kRn5NothingToDo;
  ling->slots[slot]->priority = priority;
  ListChanged(ling);
  return kRn5Ok;
}

RN5Status RN5CPGetActivatedCatID(const RN5CPLingInfo* ling, uint16_t* count, uint16_t* ids) {
  if (!IsReady(ling)) return kRn5NotInitialised;
  if (count == nullptr) return kRn5OutOfRange;
  *count = static_cast<uint16_t>(ling->slotCount - 1);
  for (uint32_t i = 1; ids != nullptr && i < ling->slotCount; ++i) ids[i - 1] = ling->slots[i]->categoryId;
  return kRn5Ok;
}
