// Writes the image of a store, of the present version or an older one.
#include <algorithm>

#include "base/hash.h"
#include "engine/alpha/store/buffer_view.h"
#include "engine/alpha/store/categories.h"
#include "engine/alpha/store/image.h"
#include "engine/core/events/sync_event.h"

namespace {

// An upper bound: it counts all that the tables hold, whether or not it can be read.
uint32_t MostSize(const BufferView& view) {
  const bool current = view.version() == kStoreVersion;
  // Version byte, change counter and category count make 1 + 4 + 2 = 7 bytes; the word count takes
  // the other 2.
  uint32_t size = 7 + 2;
  for (uint32_t i = 0; i < view.categoryCount(); ++i) {
    size += 25 + 2u * (view.category(i).firstLength + view.category(i).secondLength);
  }
  for (uint32_t i = 0; i < view.wordCount(); ++i) {
    ViewedWord word;
    view.word(i, &word);
    // Count, category, language, length, kind and capital take 2 + 2 + 2 + 1 + 1 + 1 = 9 bytes;
    // version 1 has no category. A word of five units thus needs 9 + 10 = 19.
    size += (view.version() == 1 ? 7 : 9) + 2u * word.length;
  }
  // Older versions write the number of context groups in one byte.
  size += current ? 0 : 1;
  for (uint32_t group = 0; group < view.layout().groups; ++group) {
    size += 2;
    for (uint32_t i = 0; i < view.contextCount(group); ++i) {
      // Kind, hash and link count take 1 + 4 + 2 bytes, in older versions hash and count 4 + 1.
      // Each link adds 4. The clamp keeps a wild link count in the buffer from driving up the
      // size.
      size += (current ? 7 : 5) + 4 * std::clamp(view.context(group, i).linkCount, 1u, kMaxLinks);
    }
  }
  // The hash at the end.
  size += 4;
  if (view.layout().seenAt != 0) size += 4 + 4 * view.seenCount();
  // Rounds up to whole kibibytes and adds one more: 1024 bytes give 2048, and 1500 give 3072.
  return (size / 1024 + 1 + (size % 1024 != 0)) * 1024;
}

// Appends big-endian values to a buffer. Bytes that don't fit are dropped without a sign, so the
// caller compares the room with MostSize before it starts.
class ImageWriter {
 public:
  ImageWriter(uint8_t* buffer, uint32_t room) : buffer_(buffer), room_(room) {}
  uint32_t size() const { return size_; }

  void u8(uint32_t value) {
    if (size_ < room_) buffer_[size_++] = static_cast<uint8_t>(value);
  }
  void u16(uint32_t value) {
    u8(value >> 8);
    u8(value);
  }
  void u32(uint32_t value) {
    u16(value >> 16);
    u16(value);
  }
  void real(float value) {
    uint8_t bytes[kFloat5Size];
    _RN5PackFloat5(bytes, 0, value);
    for (uint8_t byte : bytes) u8(byte);
  }
  void name(const Le16* units, uint32_t length, uint32_t most) {
    // Cut before the length byte is written, so that the byte agrees with the number of units
    // behind it.
    length = std::min(length, most);
    u8(length);
    for (uint32_t i = 0; i < length; ++i) u16(units[i]);
  }
  // A count that is only known behind what it counts.
  uint32_t leaveCount() {
    u16(0);
    return size_ - 2;
  }
  void setCount(uint32_t at, uint32_t count) {
    buffer_[at] = static_cast<uint8_t>(count >> 8);
    buffer_[at + 1] = static_cast<uint8_t>(count);
  }
  void finish() {
    // The hash covers all bytes before it, the counts filled in by setCount too, so this has to be
    // the last step. The rest of the buffer is zeroed because ImageReader::closes accepts nothing
    // but zeros behind the hash.
    u32(Hash(buffer_, size_));
    std::fill(buffer_ + size_, buffer_ + room_, uint8_t{0});
  }

 private:
  uint8_t* buffer_;
  uint32_t room_;
  uint32_t size_ = 0;
};

void WriteCategories(const BufferView& view, ImageWriter* out) {
  out->u16(view.categoryCount());
  for (uint32_t i = 0; i < view.categoryCount(); ++i) {
    const StoredCategory& category = view.category(i);
    // ReadCategories takes the fields in this same order; a change here needs one there.
    out->u16(category.id);
    out->real(WeightOf(category.firstWeight));
    out->u32(category.setting);
    out->real(WeightOf(category.secondWeight));
    out->u32(category.flags);
    out->u8(category.state);
    out->name(category.first, category.firstLength, kFirstName);
    out->name(category.second, category.secondLength, kSecondName);
  }
}

// `places`: of each record in the image.
void WriteWords(const BufferView& view, ImageWriter* out, uint16_t* places) {
  const uint32_t countAt = out->leaveCount();
  uint32_t written = 0;
  for (uint32_t i = 0; i < view.wordCount(); ++i) {
    ViewedWord word;
    places[i] = kNone;
    // A record that can't be read gets no place, and those behind it move up: of records 0, 1 and
    // 2 with 1 unreadable, the places are 0, kNone and 1.
    if (!view.word(i, &word)) continue;
    places[i] = static_cast<uint16_t>(written++);
    out->u16(word.count);
    if (view.version() > 1) out->u16(word.category);
    out->u16(word.language);
    out->u8(word.length);
    out->u8(word.kind);
    out->u8(word.capitalised);
    for (uint32_t k = 0; k < word.length; ++k) out->u16(view.unit(word.text + k));
  }
  out->setCount(countAt, written);
}

void WriteContext(const BufferView& view, const ViewedContext& context, const uint16_t* places, ImageWriter* out) {
  uint32_t links = 0;
  const auto isWritten = [&](uint32_t record) { return places[record] != kNone; };
  // The count stands before the links, so they are walked twice. Both walks must use the same
  // test, or the reader would lose its position.
  view.forEachLink(context, [&](uint32_t record, uint16_t) { links += isWritten(record); });
  const bool current = view.version() == kStoreVersion;
  if (current) out->u8(context.kind);
  out->u32(context.hash);
  // The link count has two bytes in the present version and one in the older ones.
  current ? out->u16(links) : out->u8(links);
  view.forEachLink(context, [&](uint32_t record, uint16_t count) {
    if (!isWritten(record)) return;
    out->u16(places[record]);
    out->u16(count);
  });
}

uint32_t WriteImage(const BufferView& view, uint8_t* buffer, uint32_t room) {
  ImageWriter out(buffer, room);
  uint16_t places[kStoreWords];
  out.u8(view.version());
  out.u32(view.changes());
  if (view.layout().categories != 0) WriteCategories(view, &out);
  // Words go before contexts, as the links name a word by its place in the image and `places` is
  // filled here.
  WriteWords(view, &out, places);
  if (view.version() != kStoreVersion) out.u8(view.layout().groups);
  // The present version writes its contexts as one run with a kind for each; in older ones the
  // kind follows from the group.
  for (uint32_t group = 0; group < view.layout().groups; ++group) {
    out.u16(view.contextCount(group));
    for (uint32_t i = 0; i < view.contextCount(group); ++i) WriteContext(view, view.context(group, i), places, &out);
  }
  if (view.layout().seenAt != 0) {
    out.u16(view.seenCount());
    out.u16(view.seenCount() != 0 ? view.nextSeen() : 0);
    for (uint32_t i = 0; i < view.seenCount(); ++i) out.u32(view.seen(i));
  }
  out.finish();
  return out.size();
}

BufferView ViewOf(const RN5AWLingInfo* ling) { return BufferView(ling->lingCmnInfo->dlmData, kStoreVersion); }

}  // namespace

uint32_t RN5AWDLMGetExportMaxDataSize(RN5AWLingInfo* ling) {
  return CheckStore(ling) == kRn5Ok ? MostSize(ViewOf(ling)) : 0;
}

uint32_t RN5AWDLMExport(RN5AWLingInfo* ling, uint8_t* buffer, uint32_t room, uint32_t* size) {
  // Cleared first, so that a failed call reports a size of 0.
  if (size) *size = 0;
  if (const uint32_t status = CheckStore(ling)) return status;
  if (!buffer || !size) return kRn5NullArgument;
  const BufferView view = ViewOf(ling);
  // Compared with the upper bound and not with the true size: a buffer that would just hold the
  // image is still refused.
  if (room < MostSize(view)) return kRn5OutOfRange;
  *size = WriteImage(view, buffer, room);
  return kRn5Ok;
}

uint32_t RN5AWDLMGetExportMaxDataSizeOldVersion(const uint8_t* oldBuffer, uint32_t oldSize) {
  if (!oldBuffer) return kRn5NullArgument;
  if (oldSize == 0) return kRn5SizeWrong;
  const uint8_t version = oldBuffer[0];
  if (version == 0 || version > kLastImageVersion) return 0;
  // The first byte says which layout the buffer has. The size must match that layout exactly
  // before a view is laid over it.
  if (oldSize != BufferView::SizeOf(version)) return kRn5SizeWrong;
  const BufferView view(oldBuffer, version);
  return view.isSound() ? MostSize(view) : kRn5DatabaseDamaged;
}

uint32_t RN5AWDLMExportOldVersion(const uint8_t* oldBuffer, uint32_t oldSize, uint8_t* buffer, uint32_t room,
                                  uint32_t* size) {
  if (!oldBuffer) return kRn5NullArgument;
  if (oldSize == 0) return kRn5SizeWrong;
  const uint8_t version = oldBuffer[0];
  if (version == 0 || version > kLastImageVersion) return kRn5OldLanguageModel;
  if (oldSize != BufferView::SizeOf(version)) return kRn5SizeWrong;
  const BufferView view(oldBuffer, version);
  if (!view.isSound()) return kRn5DatabaseDamaged;
  // Checked after the old buffer, so a damaged one is reported even when no output was given.
  if (!buffer || !size) return kRn5NullArgument;
  if (room < MostSize(view)) return kRn5OutOfRange;
  *size = WriteImage(view, buffer, room);
  return kRn5Ok;
}
