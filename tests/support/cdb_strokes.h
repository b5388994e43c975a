// The stroke table of a Chinese database: how characters are written, and the components that they share.
//
//   CdbStrokes().character(u'木', "1234").component(u'⺅', "32", u"你他")
//
// Characters get ids in the order of their strokes, one for each way to write them. Components have ids among them.
#pragma once

#include <algorithm>
#include <cstdint>
#include <cstdio>
#include <cstdlib>
#include <map>
#include <set>
#include <string>
#include <tuple>
#include <vector>

#include "tests/support/byte_writer.h"

// Keeps every way to write a character or component in one sorted set and turns it into three
// parts: a tree over the first five strokes, a table from components to characters, and the
// strokes after the fifth. An entry's place in the set is its id, so a later addition can shift
// the ids behind it; take them from `forEach` once everything has been added. Where strokes are
// equal, characters come before components.
class CdbStrokes {
 public:
  // 1 to 5; a second call gives the character another order.
  CdbStrokes& character(char16_t c, const std::string& strokes) {
    entries_.insert({strokes, false, c});
    return *this;
  }
  // Of the characters, those count that begin with its strokes.
  CdbStrokes& component(char16_t c, const std::string& strokes, const std::u16string& characters) {
    entries_.insert({strokes, true, c});
    components_[c] = {strokes, characters};
    return *this;
  }

  bool empty() const { return entries_.empty(); }
  uint32_t count() const { return static_cast<uint32_t>(entries_.size()); }
  // Calls `use(id, character, isComponent)` in the order of the ids.
  template <typename Use>
  void forEach(const Use& use) const {
    uint32_t id = 0;
    for (const auto& [strokes, isComponent, c] : entries_) use(id++, c, isComponent);
  }
  bool hasComponents() const { return !components_.empty(); }
  // Needs at least one component, as does `lastComponent`; ask `hasComponents` first.
  char16_t firstComponent() const { return components_.begin()->first; }
  char16_t lastComponent() const { return components_.rbegin()->first; }

  std::vector<uint8_t> bytes() const {
    ByteWriter out;
    // The zeros are two offsets of 16 bits: the component table's at 2, the extra strokes' at 4.
    out.be16(count()).zeros(4);
    const std::vector<Entry> entries(entries_.begin(), entries_.end());
    writeNode(entries, 0, entries.size(), 0, &out);
    setOffset(2, &out);
    out.add(componentTable());
    setOffset(4, &out);
    return out.add(extraStrokes(entries)).take();
  }

 private:
  static constexpr size_t kIndexed = 5;
  using Entry = std::tuple<std::string, bool, char16_t>;  // strokes, whether it is a component, the character
  struct Component {
    std::string strokes;
    std::u16string characters;
  };

  static const std::string& strokesOf(const Entry& entry) { return std::get<0>(entry); }
  [[noreturn]] static void fail(const char* what) {
    std::fprintf(stderr, "CdbStrokes: %s\n", what);
    std::abort();
  }

  static void setOffset(size_t at, ByteWriter* out) {
    if (out->size() > 0xFFFF) fail("too many strokes for the table's head");
    out->setBe16(at, static_cast<uint32_t>(out->size()));
  }

  // The entries [first, end) have `depth` strokes in common.
  static void writeNode(const std::vector<Entry>& entries, size_t first, size_t end, size_t depth, ByteWriter* out) {
    const size_t at = out->size();
    out->zeros(6);
    // Shorter strokes sort before longer ones that begin with them, so the entries that end at
    // this node come first and all others have a stroke at `depth`.
    size_t below = first;
    while (below < end && strokesOf(entries[below]).size() == depth) ++below;
    uint32_t children = 0;
    // The tree stops at five strokes. Longer entries still count as below their last node, but get
    // no child there.
    for (size_t i = below; i < end && depth < kIndexed;) {
      const char stroke = strokesOf(entries[i])[depth];
      size_t next = i;
      while (next < end && strokesOf(entries[next])[depth] == stroke) ++next;
      // Children that start with strokes 1 and 3 set bits 0 and 2, which makes 5.
      children |= 1u << (stroke - '1');
      writeNode(entries, i, next, depth + 1, out);
      i = next;
    }
    if (below - first > 31) fail("too many characters with the same strokes");  // a count of five bits
    // The head can only be filled in now that the children are written. The size includes the node
    // itself, so a node without children says 6.
    out->setU8(at, children).setBe16(at + 1, static_cast<uint32_t>(end - below));
    out->setU8(at + 3, static_cast<uint32_t>(below - first)).setBe16(at + 4, static_cast<uint32_t>(out->size() - at));
  }

  std::vector<uint8_t> componentTable() const {
    ByteWriter out;
    if (components_.empty()) return out.be16(0).be16(0).take();
    out.be16(firstComponent()).be16(lastComponent());
    const size_t range = size_t{lastComponent()} - firstComponent() + 1;
    out.zeros(4 * range);
    // Codes in the range that aren't components get an empty list, with begin and end equal.
    // Positions count units of two bytes from the table's start: with 4 codes the lists begin at
    // byte 20, which is 10, and three ids end at 13.
    for (size_t i = 0; i < range; ++i) {
      out.setBe16(4 + 4 * i, static_cast<uint32_t>(out.size() / 2));
      const auto found = components_.find(static_cast<char16_t>(firstComponent() + i));
      if (found != components_.end()) {
        const Component& component = found->second;
        uint32_t id = 0;
        // `id` moves on for components too, which keeps it equal to the ids of `forEach`. A
        // character with two stroke orders is listed once for each that begins with the
        // component's.
        for (const auto& [strokes, isComponent, c] : entries_) {
          const bool begins = strokes.compare(0, component.strokes.size(), component.strokes) == 0;
          if (!isComponent && begins && component.characters.find(c) != std::u16string::npos) out.be16(id);
          ++id;
        }
      }
      out.setBe16(4 + 4 * i + 2, static_cast<uint32_t>(out.size() / 2));
    }
    return out.take();
  }

  static std::vector<uint8_t> extraStrokes(const std::vector<Entry>& entries) {
    const auto isLong = [](const Entry& entry) { return strokesOf(entry).size() > kIndexed; };
    // The head has one byte for this id, so it stops at 255. Entries from there on with five
    // strokes or fewer get a length of 0.
    const size_t first = std::min<size_t>(std::find_if(entries.begin(), entries.end(), isLong) - entries.begin(), 255);
    ByteWriter out;
    ByteWriter packed;
    out.u8(0).be16(static_cast<uint32_t>(entries.size() - first)).u8(static_cast<uint32_t>(first)).be16(0);
    for (size_t i = first; i < entries.size(); ++i) {
      const std::string extra = isLong(entries[i]) ? strokesOf(entries[i]).substr(kIndexed) : "";
      out.u8(static_cast<uint32_t>(extra.size()));
      uint32_t bits = 0;
      uint32_t value = 0;
      for (const char stroke : extra) {
        value = value << 3 | static_cast<uint32_t>(stroke - '0');
        // Each stroke takes three bits, highest first, and each entry starts on a new byte: "311"
        // is 011 001 001 and becomes 0x64, 0x80.
        for (bits += 3; bits >= 8; bits -= 8) packed.u8(value >> (bits - 8) & 255);
      }
      if (bits != 0) packed.u8(value << (8 - bits) & 255);
    }
    return out.add(packed.bytes()).take();
  }

  std::set<Entry> entries_;
  std::map<char16_t, Component> components_;
};
