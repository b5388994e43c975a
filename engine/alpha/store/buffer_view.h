// The buffers of all versions, seen through one set of eyes. Older ones are never bound and so never checked: whatever
// leads outside of their tables reads as nothing.
#pragma once

#include "engine/alpha/store/tables.h"

// Where each version keeps its tables.
struct BufferLayout {
  uint32_t size;
  uint32_t rooms;       // offset of the capacities: [categories], words, text, contexts, blocks
  uint32_t categories;  // capacity, 0 without categories
  uint32_t words;
  uint32_t text;
  uint32_t contexts;
  uint32_t blocks;
  uint8_t wideText;  // the text's capacity and offsets have 32 bits
  uint32_t changesAt;
  uint32_t groups;  // sets of contexts with blocks of their own
  uint32_t groupsAt;
  uint32_t entrySize;
  uint32_t textAt;
  uint32_t wordsAt;  // their count, then the records
  uint32_t wordSize;
  uint32_t textField;  // in a word's record
  uint32_t idsAt;
  uint32_t categoriesAt;
  uint32_t seenAt;  // 0 without a ring
};

struct ViewedWord {
  uint32_t text;
  uint16_t count;
  uint16_t category;
  uint16_t language;
  uint8_t length;
  uint8_t kind;
  uint8_t capitalised;
};
struct ViewedContext {
  uint8_t kind;
  uint32_t hash;
  uint32_t first;
  uint32_t linkCount;
  uint32_t group;
};

class BufferView {
 public:
  BufferView(const uint8_t* buffer, uint8_t version);
  static uint32_t SizeOf(uint8_t version);
  // Marker, size and capacities are those of the version.
  bool isSound() const;

  uint8_t version() const { return version_; }
  const BufferLayout& layout() const { return layout_; }
  uint32_t changes() const { return bytes_.le32(layout_.changesAt); }

  uint32_t categoryCount() const;
  const StoredCategory& category(uint32_t i) const;

  uint32_t wordCount() const;
  // False for a record whose text can't be read.
  bool word(uint32_t i, ViewedWord* word) const;
  uint16_t unit(uint32_t at) const { return bytes_.le16(layout_.textAt + 2 * at); }

  uint32_t contextCount(uint32_t group) const;
  ViewedContext context(uint32_t group, uint32_t i) const;
  // Calls `visit(record, count)` for each link, with the word's place in the table; a context with a single word counts
  // it once. Words that aren't there are passed over.
  template <typename Visit>
  void forEachLink(const ViewedContext& context, Visit visit) const;

  uint32_t seenCount() const;
  uint32_t nextSeen() const { return bytes_.le16(layout_.seenAt + 2); }
  uint32_t seen(uint32_t i) const { return bytes_.le32(layout_.seenAt + 4 + 4 * i); }

 private:
  uint32_t groupAt(uint32_t group) const;
  uint32_t recordOf(uint32_t id) const;

  uint8_t version_;
  const BufferLayout& layout_;
  Bytes bytes_;
};

template <typename Visit>
void BufferView::forEachLink(const ViewedContext& context, Visit visit) const {
  const auto visitLink = [&](uint32_t id, uint16_t count) {
    const uint32_t record = recordOf(id);
    if (record != kNone) visit(record, count);
  };
  if (context.linkCount == 0) return visitLink(context.first, 1);
  const uint32_t blocksAt = groupAt(context.group) + 2 + layout_.contexts * layout_.entrySize + 2;
  uint32_t left = context.linkCount < kMaxLinks ? context.linkCount : kMaxLinks;
  for (uint32_t block = context.first; left != 0 && block < layout_.blocks;) {
    const LinkBlock* links = bytes_.as<LinkBlock>(blocksAt + block * sizeof(LinkBlock));
    for (uint32_t i = 0; i < kBlockLinks && left != 0; ++i, --left)
      visitLink(links->links[i].word, links->links[i].count);
    block = links->next;
  }
}
