// Reads an image into the store. Nothing in it is trusted: whatever doesn't fit its table, or is cut off, makes the
// whole image worthless.
#include <algorithm>
#include <cmath>

#include "base/hash.h"
#include "engine/alpha/records/call_checks.h"
#include "engine/alpha/store/categories.h"
#include "engine/alpha/store/contexts.h"
#include "engine/alpha/store/image.h"
#include "engine/alpha/store/store.h"
#include "engine/alpha/store/word_shapes.h"
#include "engine/core/events/sync_event.h"

namespace {

// Reads big-endian values with a lasting failure: once a read runs past the end, the position
// stays put and later integers come back as 0. Callers can therefore read a whole record and ask
// ok() once.
class ImageReader {
 public:
  ImageReader(const uint8_t* image, uint32_t length) : bytes_(image, length) {}
  bool ok() const { return ok_; }
  void fail() { ok_ = false; }

  // take() moves the position first, so the value lies behind it.
  uint8_t u8() { return take(1) ? bytes_.u8(at_ - 1) : uint8_t{0}; }
  uint16_t u16() { return take(2) ? bytes_.be16(at_ - 2) : uint16_t{0}; }
  uint32_t u32() { return take(4) ? bytes_.be32(at_ - 4) : 0; }
  float real() {
    float value = 0;
    if (take(kFloat5Size)) _RN5_ReadBigEndianFloat(bytes_.data(), static_cast<uint32_t>(at_ - kFloat5Size), &value);
    // An infinity or NaN fails the whole image, just as a short read does.
    ok_ &= std::isfinite(value);
    return value;
  }
  // As many units as there is room for; the others are passed over.
  uint32_t units(uint32_t length, uint16_t* text, uint32_t room) {
    for (uint32_t i = 0; i < length && ok_; ++i) {
      const uint16_t unit = u16();
      // Units beyond the room are still read, so that the position ends up at the next field.
      if (i < room) text[i] = unit;
    }
    return std::min(length, room);
  }
  bool closes() {
    // The hash is worked out before u32() moves on, over all bytes up to the stored one. Zeros may
    // follow, as an export clears the rest of its buffer.
    const uint32_t check = Hash(bytes_.data(), at_);
    if (u32() != check || !ok_) return false;
    return std::all_of(bytes_.data() + at_, bytes_.data() + bytes_.size(), [](uint8_t byte) { return byte == 0; });
  }

 private:
  bool take(size_t size) {
    ok_ = ok_ && bytes_.has(at_, size);
    if (ok_) at_ += size;
    return ok_;
  }

  Bytes bytes_;
  size_t at_ = 0;
  bool ok_ = true;
};

void ReadCategories(ImageReader* in, StoreBuffer* store) {
  for (uint32_t left = in->u16(); left != 0 && in->ok(); --left) {
    CategoryFields fields = {};
    uint16_t first[kFirstName];
    uint16_t second[kSecondName];
    fields.id = in->u16();
    fields.firstWeight = in->real();
    fields.setting = in->u32();
    fields.secondWeight = in->real();
    fields.flags = in->u32();
    fields.state = in->u8();
    fields.first = first;
    fields.firstLength = in->units(in->u8(), first, kFirstName);
    fields.second = second;
    fields.secondLength = in->units(in->u8(), second, kSecondName);
    // A category that is already in the table is passed over; its fields were read above, so the
    // next one starts at the right byte.
    if (!in->ok() || _RN5AW_DLM_FindCategory(*store, fields.id) < kStoreCategories) continue;
    if (store->categoryCount >= kStoreCategories) return in->fail();
    WriteCategory(fields, &store->categories[store->categoryCount]);
    store->categoryCount = static_cast<uint16_t>(store->categoryCount + 1);
  }
}

// `ids`: of the words by their place in the image, kNone for those left out.
uint32_t ReadWords(ImageReader* in, RN5AWLingCmnInfo* cmn, uint8_t version, uint16_t* ids) {
  const uint32_t count = in->u16();
  // `ids` has kStoreWords entries. After the failure neither this loop nor those of the contexts
  // run.
  if (count > kStoreWords) in->fail();
  bool full = false;
  for (uint32_t i = 0; i < count && in->ok(); ++i) {
    uint16_t text[kAwMaxWord];
    NewStoredWord word = {};
    word.text = text;
    word.count = in->u16();
    // Version 1 wrote no category; its words all go to kUserCategory.
    word.category = version > 1 ? in->u16() : uint32_t{kUserCategory};
    word.language = in->u16();
    const uint32_t length = in->u8();
    word.kind = static_cast<int8_t>(in->u8());
    in->u8();  // the capital shows in the text
    word.length = in->units(length, text, kAwMaxWord);
    ids[i] = kNone;
    // A word that is left out keeps kNone and so loses its links later, but the image stays valid.
    if (!in->ok() || full || length > kAwMaxWord || !MayBeRecord(text, word.length)) continue;
    ids[i] = AppendStoredWord(cmn, word);
    // When the store takes no more, the remaining words are only read to get past them.
    full = ids[i] == kNone;
  }
  return count;
}

void ReadContext(ImageReader* in, RN5AWLingCmnInfo* cmn, uint8_t kind, uint32_t linkCount, uint32_t hash,
                 const uint16_t* ids, uint32_t wordCount) {
  constexpr uint8_t kLastKind = 7;
  ContextLinks links;
  links.count = 0;
  for (uint32_t i = 0; i < linkCount && in->ok(); ++i) {
    const uint32_t word = in->u16();
    const uint16_t count = in->u16();
    // Links name places in the image, so they are translated: place 4 becomes the id in ids[4].
    // Links to words left out and those beyond kMaxLinks are read and dropped.
    if (word < wordCount && ids[word] != kNone && links.count < kMaxLinks) {
      links.links[links.count++] = {ids[word], count};
    }
  }
  // An unknown kind drops this context alone, after its bytes were consumed. The same goes for a
  // context that finds no room.
  if (in->ok() && kind >= 1 && kind <= kLastKind) AppendContext(cmn, kind, hash, links);
}

void ReadContexts(ImageReader* in, RN5AWLingCmnInfo* cmn, uint8_t version, const uint16_t* ids, uint32_t wordCount) {
  constexpr uint8_t kFirstOldKind = 2;
  const bool current = version == kStoreVersion;
  const uint32_t groups = current ? 1 : in->u8();
  for (uint32_t group = 0; group < groups; ++group) {
    for (uint32_t left = in->u16(); left != 0 && in->ok(); --left) {
      // Older versions have a group for each kind, beginning at 2: group 0 is kind 2 and group 5
      // is kind 7. Later groups are dropped by ReadContext.
      const uint32_t kind = current ? in->u8() : kFirstOldKind + group;
      const uint32_t hash = in->u32();
      const uint32_t links = current ? in->u16() : in->u8();
      ReadContext(in, cmn, static_cast<uint8_t>(kind), links, hash, ids, wordCount);
    }
  }
}

void ReadSeenTexts(ImageReader* in, StoreBuffer* store) {
  const uint32_t count = in->u16();
  const uint32_t next = in->u16();
  if (count > kStoreSeenTexts) return in->fail();
  for (uint32_t i = 0; i < count && in->ok(); ++i) store->seen[i] = in->u32();
  store->seenCount = static_cast<uint16_t>(count);
  store->nextSeen = static_cast<uint16_t>(next);
}

}  // namespace

uint32_t RN5AWDLMImport(RN5AWLingInfo* ling, const uint8_t* image, uint32_t length) {
  if (const uint32_t status = _RN5AW_SysBasicCheck(ling)) return status;
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  if (!cmn->dlmData) return kRn5NoLanguageModel;
  if (!image) return kRn5NullArgument;
  if (length == 0) return kRn5OutOfRange;
  // From here on the old content is gone, even if the version turns out to be unknown.
  if (const uint32_t status = RN5AWDLMReset(ling)) return status;
  ImageReader in(image, length);
  const uint8_t version = in.u8();
  if (version < 1 || version > kLastImageVersion) return kRn5OldLanguageModel;

  StoreBuffer& store = StoreOf(cmn);
  // The image's own categories fill the table from the start. The defaults are seen to afterwards,
  // also for version 1, which brings none.
  store.categoryCount = 0;
  store.changes = in.u32();
  if (version > 1) ReadCategories(&in, &store);
  _RN5AW_DLM_EnsureDefaultCategories(cmn);
  // Filled only as far as ReadWords gets, which is why ReadContext compares with the word count
  // before it looks here.
  uint16_t ids[kStoreWords];
  const uint32_t words = ReadWords(&in, cmn, version, ids);
  ReadContexts(&in, cmn, version, ids, words);
  if (version > 2) ReadSeenTexts(&in, &store);
  // The hash stands at the end, so the tables are already filled when it is checked. A mismatch
  // has to empty the store again.
  if (!in.ok() || !in.closes()) {
    RN5AWDLMReset(ling);
    return kRn5DatabaseDamaged;
  }
  _RN5AW_DLM_RepairContent(cmn);
  return kRn5Ok;
}
