// How characters are written.
//
// The first five strokes are a trie. A node counts the characters that end there and those below it, so the way to a
// node gives its ids without a list of them.
#include "engine/chinese/database/strokes.h"

#include <algorithm>
#include <bit>

#include "engine/chinese/database/ldb.h"

namespace {

// Packed strokes run from the highest bit down and may cross a byte: stroke 2, counted from 0,
// takes bits 6 to 8.
constexpr uint32_t kBitsOfStroke = 3;
// The most ids that are fetched for one character; an order of 8 or more is refused because the
// lookup returns at most 8.
constexpr uint32_t kMaxOrders = 8;
constexpr uint32_t kTrie = 6;  // behind the table's head

// Of the two single bytes the lower five bits count.
struct Node {
  uint8_t children;  // bit s - 1: stroke s goes on
  Be16 below;        // characters beneath it
  uint8_t ending;    // characters with no more strokes; their ids come first
  Be16 size;         // bytes, with the node itself and all beneath it
};
static_assert(sizeof(Node) == kTrie);
uint8_t ChildrenOf(const Node& node) { return node.children & 0x1F; }
uint8_t EndingAt(const Node& node) { return node.ending & 0x1F; }

// Heads the strokes beyond the fifth, which are those of all later characters.
struct ExtraHead {
  uint8_t reserved;
  Be16 count;
  uint8_t firstId;
  Be16 reserved2;
};
static_assert(sizeof(ExtraHead) == sizeof(Node));

// Each character's strokes begin on a new byte: 3 strokes take 9 bits and so 2 bytes.
uint32_t PackedSize(uint32_t strokes) { return (kBitsOfStroke * strokes + 7) / 8; }

uint8_t Unpack(const Bytes& packed, uint32_t i) {
  const uint32_t bit = kBitsOfStroke * i;
  return static_cast<uint8_t>(packed.be16(bit / 8) >> (16 - kBitsOfStroke - bit % 8) & 7);
}

// Only sets bits, so the buffer must be zero beforehand. Stroke 5 at place 2 becomes 0x280: 0x02
// goes into byte 0 and 0x80 into byte 1. The second byte is touched only when it gets bits, which
// keeps the last of 50 strokes within 19 bytes.
void Pack(uint8_t value, uint32_t i, uint8_t* packed) {
  const uint32_t bit = kBitsOfStroke * i;
  const uint32_t shifted = uint32_t{value} << (16 - kBitsOfStroke - bit % 8);
  packed[bit / 8] |= static_cast<uint8_t>(shifted >> 8);
  if ((shifted & 0xFF) != 0) packed[bit / 8 + 1] |= static_cast<uint8_t>(shifted);
}

Bytes StrokeTable(const RN5CPLingInfo* ling, uint32_t slot) {
  const RN5CPLdbTables& tables = ling->slots[slot]->tables;
  return tables.stroke != 0 ? LdbImage(ling, slot).from(tables.stroke) : Bytes();
}

// Of each component of the range: where the ids of its characters begin and end, in words.
struct ComponentBlock {
  Be16 start;
  Be16 end;
};

}  // namespace

// ---- Components ----

Bytes RN5_CP_CharsWithComponent(const RN5CPLingInfo* ling, uint32_t slot, uint16_t component) {
  const RN5CPLdbSlot& db = *ling->slots[slot];
  if (db.tables.stroke == 0 || component < db.stroke.firstComponent || component > db.stroke.lastComponent) return {};
  const Bytes table = LdbImage(ling, slot).from(db.stroke.components);
  const uint32_t index = component - uint32_t{db.stroke.firstComponent};
  // One block's length is skipped before the first component, hence index + 1. A block whose end
  // isn't above its start gives an empty result, which also keeps the subtraction from wrapping.
  const ComponentBlock* block = table.as<ComponentBlock>(sizeof(ComponentBlock) * (index + 1));
  return block != nullptr && block->start < block->end ? table.part(2 * block->start, 2 * (block->end - block->start))
                                                       : Bytes();
}

uint8_t RN5CPIsComponent(const RN5CPLingInfo* ling, uint16_t character) {
  if (!IsReady(ling)) return 0;
  // Asks the databases in turn and stops at the first that lists characters for it.
  for (uint32_t slot = 0; slot < ling->slotCount; ++slot) {
    if (RN5_CP_CharsWithComponent(ling, slot, character)) return 1;
  }
  return 0;
}

RN5Status RN5CPGetFirstComponent(const RN5CPLingInfo* ling, uint16_t* character) {
  if (!IsReady(ling)) return kRn5NotInitialised;
  if (character == nullptr) return kRn5OutOfRange;
  *character = ling->slots[0]->stroke.firstComponent;
  return kRn5Ok;
}

RN5Status RN5CPGetLastComponent(const RN5CPLingInfo* ling, uint16_t* character) {
  if (!IsReady(ling)) return kRn5NotInitialised;
  if (character == nullptr) return kRn5OutOfRange;
  *character = ling->slots[0]->stroke.lastComponent;
  return kRn5Ok;
}

uint16_t RN5_CP_ComponentStrokeId(const RN5CPLingInfo* ling, uint32_t slot, uint16_t component) {
  const RN5CPLdbSlot& db = *ling->slots[slot];
  if (!RN5_CP_CharsWithComponent(ling, slot, component)) return kCpNoPid;
  const uint32_t pid = db.totalPids + (component - uint32_t{db.stroke.firstComponent});
  uint16_t id = kCpNoPid;
  // The sum can exceed 16 bits, and kCpNoPid itself is no id. In both cases, and when the lookup
  // finds nothing, the preset kCpNoPid is returned.
  if (pid < kCpNoPid) RN5_CP_LookupID(ling, &id, static_cast<uint16_t>(pid), slot, 1, kCpPidToStroke);
  return id;
}

// ---- Strokes of a character ----

RN5CPExtraStrokes::RN5CPExtraStrokes(const RN5CPLingInfo* ling, uint32_t slot) : first_(0), id_(0) {
  if (ling->slots[slot]->tables.stroke == 0) return;
  const Bytes table = LdbImage(ling, slot).from(ling->slots[slot]->stroke.extraStrokes);
  const ExtraHead* head = table.as<ExtraHead>();
  if (head == nullptr) return;
  // The head is followed by one count byte for each id from firstId on, then by the packed strokes
  // in the same order. Smaller ids have no further strokes, and count() gives 0 for them.
  first_ = id_ = head->firstId;
  counts_ = table.part(sizeof(ExtraHead), head->count);
  packed_ = table.from(sizeof(ExtraHead) + head->count);
}

// Adds up the bytes of the characters passed: counts of 3 and 2 strokes take 2 + 1 bytes. It
// doesn't go back, so for a smaller id a new object is needed.
void RN5CPExtraStrokes::moveTo(uint32_t id) {
  const uint32_t end = first_ + static_cast<uint32_t>(counts_.size());
  uint32_t passed = 0;
  for (; id_ < std::min(id, end); ++id_) passed += PackedSize(counts_.data()[id_ - first_]);
  packed_ = packed_.from(passed);
}

uint32_t RN5_CP_StrokeLookup(const RN5CPLingInfo* ling, uint32_t slot, uint16_t strokeId, uint8_t* strokes,
                             uint32_t capacity) {
  const Bytes table = StrokeTable(ling, slot);
  const Node* node = table.as<Node>(kTrie);
  uint32_t at = kTrie;
  uint32_t id = 0;  // the first one of the node
  uint32_t count = 0;
  // A node's ids begin with those that end there, then come its children's, subtree by subtree. If
  // a node starts at id 10 with 2 ending, a first child with 1 ending and 3 below covers 12 to 15;
  // id 14 goes down into it, id 16 on to the next child.
  while (node != nullptr && strokeId >= id + EndingAt(*node) && count < kCpIndexedStrokes) {
    id += EndingAt(*node);
    at += sizeof(Node);
    uint8_t children = ChildrenOf(*node);
    // The lowest bit left belongs to the child at `at`; clearing it and adding the child's size
    // must go together, or strokes and nodes no longer match.
    for (node = nullptr; children != 0; children &= static_cast<uint8_t>(children - 1)) {
      const Node* child = table.as<Node>(at);
      if (child == nullptr) break;
      const uint32_t end = id + EndingAt(*child) + child->below;
      if (strokeId < end) {
        if (count < capacity) strokes[count] = static_cast<uint8_t>(std::countr_zero(children) + 1);
        ++count;
        node = child;
        break;
      }
      id = end;
      at += child->size;
    }
    // No child covers the id, or the table ends too early: no strokes, even if some were already
    // written.
    if (node == nullptr) return 0;
  }
  // A count of five means that a node was just entered, so `node` isn't null. Ids behind those
  // ending here have more strokes than the trie holds.
  if (count == kCpIndexedStrokes && strokeId >= id + EndingAt(*node)) {
    RN5CPExtraStrokes extra(ling, slot);
    extra.moveTo(strokeId);
    for (uint32_t i = 0; i < extra.count(); ++i, ++count) {
      if (count < capacity) strokes[count] = Unpack(extra.packed(), i);
    }
  }
  // Strokes beyond the room are counted but not written, and the result is cut to the room.
  return std::min(count, capacity);
}

RN5Status RN5CPGetCharStrokes(RN5CPLingInfo* ling, uint16_t character, uint8_t* strokes, uint32_t* length,
                              uint32_t order) {
  if (!IsReady(ling)) return kRn5NotInitialised;
  if (length == nullptr || strokes == nullptr || *length == 0) return kRn5OutOfRange;
  if (ling->inputMode != kCpStroke) return kRn5NoTableForMode;
  const RN5CPCharPids& readings = RN5_CP_CharToPids(ling, 0, character);
  if (readings.count == 0) return kRn5NotInDatabase;
  uint16_t ids[kMaxOrders];
  // Takes the strokes of the first reading only; `order` counts from 0 among its stroke ids.
  if (order >= RN5_CP_LookupID(ling, ids, readings.pids[0], 0, kMaxOrders, kCpPidToStroke)) return kRn5NotInDatabase;
  *length = RN5_CP_StrokeLookup(ling, 0, ids[order], strokes, *length);
  return kRn5Ok;
}

// ---- Characters of strokes ----

bool RN5_CP_StrokeSetupKey(RN5CPStrokeKeys* keys, uint8_t stroke) {
  if (keys->count == kCpMaxStrokes) return false;
  // The keys must start out as zero, as Pack only adds bits. The first five stay whole bytes and
  // may hold kCpAnyStroke; for later ones it leaves mask and value at 0, which fits any stroke.
  if (keys->count < kCpIndexedStrokes) {
    keys->first[keys->count] = stroke;
  } else if (stroke != kCpAnyStroke) {
    Pack(7, keys->count - kCpIndexedStrokes, keys->mask);
    Pack(stroke, keys->count - kCpIndexedStrokes, keys->value);
  }
  ++keys->count;
  return true;
}

RN5CPStrokeRuns::RN5CPStrokeRuns(const RN5CPLingInfo* ling, uint32_t slot, const RN5CPStrokeKeys& keys)
    : keys_(keys), table_(StrokeTable(ling, slot)), extra_(ling, slot) {
  const Node* root = table_.as<Node>(kTrie);
  if (root == nullptr || keys.count == 0) return;
  // Characters that end at the root have the first ids, so its children start behind them. `keys_`
  // is a reference: the keys must live as long as this object and stay unchanged between calls of
  // next().
  levels_[0] = {kTrie + sizeof(Node), ChildrenOf(*root), EndingAt(*root), ling->slots[slot]->stroke.ordinaryIds};
  depth_ = 1;
}

bool RN5CPStrokeRuns::next(RN5CPPidRange* run) {
  if (keys_.count <= kCpIndexedStrokes) return nextNode(run);
  // The trie narrows the search to nodes of five strokes, then their longer characters are
  // compared one by one. At the start id_ and idEnd_ are both 0, so the first round fetches a
  // node.
  while (!nextAmongLonger(run)) {
    RN5CPPidRange node;
    if (!nextNode(&node)) return false;
    // Characters with just five strokes are skipped, as more were typed.
    id_ = node.exactEnd;
    idEnd_ = node.partialEnd;
  }
  return true;
}

// Goes on to the next node that the strokes typed lead to. Each level keeps its ids inside those of the one above:
// numbers of a damaged table can't make a character appear again and again.
bool RN5CPStrokeRuns::nextNode(RN5CPPidRange* run) {
  const uint32_t wantedDepth = std::min(keys_.count, kCpIndexedStrokes);
  while (depth_ > 0) {
    Level& level = levels_[depth_ - 1];
    const Node* node = level.children != 0 ? table_.as<Node>(level.at) : nullptr;
    // This level is used up or the table can't be read there: back to the parent, which already
    // points to its next child.
    if (node == nullptr) {
      --depth_;
      continue;
    }
    const uint32_t stroke = static_cast<uint32_t>(std::countr_zero(level.children)) + 1;
    const uint32_t first = level.id;
    const uint32_t exactEnd = std::min<uint32_t>(first + EndingAt(*node), level.end);
    const uint32_t end = std::min<uint32_t>(exactEnd + node->below, level.end);
    const uint32_t at = level.at;
    // The level moves on before the node is used, so the next call continues with the sibling.
    // With id 20, 2 ending and 5 below, the node is {20, 22, 27} and the sibling starts at 27; a
    // level end of 25 would cut it to {20, 22, 25}.
    level.children &= static_cast<uint8_t>(level.children - 1);
    level.id = end;
    level.at += node->size;

    const uint8_t wanted = keys_.first[depth_ - 1];
    // Siblings that don't fit are passed over only here, after their ids and bytes were counted.
    if ((wanted != kCpAnyStroke && wanted != stroke) || first == end) continue;
    if (depth_ == wantedDepth) {
      *run = {static_cast<uint16_t>(first), static_cast<uint16_t>(exactEnd), static_cast<uint16_t>(end)};
      return true;
    }
    // The children share the ids behind those that end at this node. The return above limits the
    // depth to wantedDepth, so levels_ has room.
    levels_[depth_++] = {at + static_cast<uint32_t>(sizeof(Node)), ChildrenOf(*node), exactEnd, end};
  }
  return false;
}

// The next run of a node's characters that go on as typed.
bool RN5CPStrokeRuns::nextAmongLonger(RN5CPPidRange* run) {
  const uint32_t typed = keys_.count - kCpIndexedStrokes;
  const uint32_t bytes = PackedSize(typed);
  uint32_t exactEnd = 0;
  // A start equal to idEnd_ means that no run has begun.
  uint32_t start = idEnd_;
  for (; id_ < idEnd_; ++id_) {
    extra_.moveTo(id_);
    const uint32_t count = extra_.count();
    // The size is tested before the bytes are compared, so that the loop stays inside the table.
    // Strokes beyond those typed have no mask bits and don't matter.
    bool fits = count >= typed && extra_.packed().size() >= bytes;
    for (uint32_t i = 0; i < bytes && fits; ++i) fits = (extra_.packed().data()[i] & keys_.mask[i]) == keys_.value[i];
    if (start != idEnd_) {
      // A character with just the typed strokes may only follow others of that kind, or the exact
      // part would have gaps. With 2 typed and fitting counts 2, 2, 3, 2, 3 from id 40 on, the
      // first run is {40, 42, 43} and the next {43, 44, 45}.
      const bool goesOn = fits && (count > typed || exactEnd == id_);
      // Leaves id_ on the character that ended the run, so that the next call tests it again as a
      // possible start.
      if (!goesOn) break;
    } else if (!fits) {
      continue;
    } else {
      start = exactEnd = id_;
    }
    if (count == typed) exactEnd = id_ + 1;
  }
  if (start == idEnd_) return false;
  *run = {static_cast<uint16_t>(start), static_cast<uint16_t>(exactEnd), static_cast<uint16_t>(id_)};
  return true;
}
