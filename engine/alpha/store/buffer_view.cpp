#include "engine/alpha/store/buffer_view.h"

#include <algorithm>

namespace {

constexpr BufferLayout kLayouts[] = {
    // clang-format off
    {1121032, 7,  0,  7000, 49000, 20000, 12000, 0, 15, 2, 19, 7,  904030, 1002030, 15, 4, 1107032,       0,       0},
    {1169852, 7, 32,  7000, 49000, 20000, 12000, 0, 17, 2, 21, 7,  904032, 1002032, 21, 8, 1149034, 1163034,       0},
    {1249856, 7, 32,  7000, 49000, 20000, 12000, 0, 17, 2, 21, 7,  904032, 1002032, 21, 8, 1149034, 1163034, 1169852},
    {2109282, 7, 34, 14000, 98000, 60000, 36000, 1, 19, 1, 23, 9, 1476032, 1672032, 23, 8, 1994034, 2022034, 2029278},
    // clang-format on
};
constexpr uint8_t kFirstOldKind = 2;  // of the first group

}  // namespace

BufferView::BufferView(const uint8_t* buffer, uint8_t version)
    : version_(version), layout_(kLayouts[version - 1]), bytes_(buffer, layout_.size) {}

uint32_t BufferView::SizeOf(uint8_t version) { return kLayouts[version - 1].size; }

bool BufferView::isSound() const {
  if (bytes_.le16(1) != kRn5InitMarker || bytes_.le32(3) != layout_.size) return false;
  uint32_t at = layout_.rooms;
  if (layout_.categories != 0) {
    if (version_ != kStoreVersion && bytes_.le16(at) != layout_.categories) return false;
    at += 2;
  }
  const uint32_t text = layout_.wideText ? bytes_.le32(at + 2) : bytes_.le16(at + 2);
  const uint32_t behind = at + 2 + (layout_.wideText ? 4 : 2);
  return bytes_.le16(at) == layout_.words && text == layout_.text && bytes_.le16(behind) == layout_.contexts &&
         bytes_.le16(behind + 2) == layout_.blocks;
}

uint32_t BufferView::categoryCount() const {
  const uint32_t count = layout_.categories != 0 ? bytes_.le16(layout_.categoriesAt) : 0;
  return count <= layout_.categories ? count : 0;
}

const StoredCategory& BufferView::category(uint32_t i) const {
  return *bytes_.as<StoredCategory>(layout_.categoriesAt + 2 + i * sizeof(StoredCategory));
}

uint32_t BufferView::wordCount() const { return std::min<uint32_t>(bytes_.le16(layout_.wordsAt), layout_.words); }

bool BufferView::word(uint32_t i, ViewedWord* word) const {
  const Bytes record = bytes_.part(layout_.wordsAt + 2 + i * layout_.wordSize, layout_.wordSize);
  uint32_t at = layout_.textField;
  word->text = layout_.wideText ? record.le32(at) : record.le16(at);
  at += layout_.wideText ? 4 : 2;
  word->count = record.le16(at);
  at += 4;  // the id is between
  word->category = layout_.categories != 0 ? record.le16(at) : uint16_t{0};
  at += layout_.categories != 0 ? 2 : 0;
  word->language = record.le16(at);
  word->length = record.u8(at + 2);
  word->kind = record.u8(at + 3);
  word->capitalised = record.u8(at + 4);
  return word->length >= 1 && word->length <= kAwMaxWord && word->text < layout_.text &&
         word->length <= layout_.text - word->text;
}

uint32_t BufferView::groupAt(uint32_t group) const {
  const uint32_t size = 4 + layout_.contexts * layout_.entrySize + layout_.blocks * uint32_t{sizeof(LinkBlock)};
  return layout_.groupsAt + group * size;
}

uint32_t BufferView::contextCount(uint32_t group) const {
  const uint32_t count = bytes_.le16(groupAt(group));
  return count <= layout_.contexts ? count : 0;
}

ViewedContext BufferView::context(uint32_t group, uint32_t i) const {
  const uint32_t at = groupAt(group) + 2 + i * layout_.entrySize;
  const bool current = version_ == kStoreVersion;
  const uint32_t links = current ? bytes_.le16(at + 6) : bytes_.u8(at + 6);
  const uint8_t kind = current ? bytes_.u8(at + 8) : static_cast<uint8_t>(kFirstOldKind + group);
  return {kind, bytes_.le32(at), bytes_.le16(at + 4), links, group};
}

uint32_t BufferView::recordOf(uint32_t id) const {
  if (id >= layout_.words) return kNone;
  const uint32_t record = bytes_.le16(layout_.idsAt + 2 * id);
  return record < wordCount() ? record : kNone;
}

uint32_t BufferView::seenCount() const {
  const uint32_t count = layout_.seenAt != 0 ? bytes_.le16(layout_.seenAt) : 0;
  return count <= kStoreSeenTexts ? count : 0;
}
