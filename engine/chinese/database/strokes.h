// How characters are written: their strokes, and the components that many of them share.
//
// Characters are numbered by their strokes (stroke ids). What begins with the same strokes is one run of ids, in which
// a shorter character stands before those that go on from it. A character that people write in several orders has an
// id for each. Components have ids of their own among them.
#pragma once

#include "base/bytes.h"
#include "engine/chinese/database/pids.h"
#include "engine/chinese/state/record.h"

constexpr uint8_t kCpAnyStroke = 6;
constexpr uint32_t kCpMaxStrokes = 55;     // of one character
constexpr uint32_t kCpIndexedStrokes = 5;  // the first ones, which the trie knows
constexpr uint32_t kCpPackedStrokes = 19;  // bytes for the others, 3 bits each

// ---- Calls ----

// Whether a database in use has characters with this component.
uint8_t RN5CPIsComponent(const RN5CPLingInfo* ling, uint16_t character);
// The range of characters that may be components.
RN5Status RN5CPGetFirstComponent(const RN5CPLingInfo* ling, uint16_t* character);
RN5Status RN5CPGetLastComponent(const RN5CPLingInfo* ling, uint16_t* character);
// `length` is the room, then the number of strokes (1 to 5). A character may be written in several orders.
RN5Status RN5CPGetCharStrokes(RN5CPLingInfo* ling, uint16_t character, uint8_t* strokes, uint32_t* length,
                              uint32_t order);

// ---- For the other parts of the engine ----

// The strokes of an id, at most `capacity`. Returns how many.
uint32_t RN5_CP_StrokeLookup(const RN5CPLingInfo* ling, uint32_t slot, uint16_t strokeId, uint8_t* strokes,
                             uint32_t capacity);
// The id that a component has in a database, or kCpNoPid.
uint16_t RN5_CP_ComponentStrokeId(const RN5CPLingInfo* ling, uint32_t slot, uint16_t component);
// The ids (u16) of the characters with a component, ascending.
Bytes RN5_CP_CharsWithComponent(const RN5CPLingInfo* ling, uint32_t slot, uint16_t component);

// What was typed of a character. Strokes that may be any leave no bits in the mask.
struct RN5CPStrokeKeys {
  uint32_t count;
  uint8_t first[kCpIndexedStrokes];
  uint8_t mask[kCpPackedStrokes];
  uint8_t value[kCpPackedStrokes];
};
// Appends a stroke or kCpAnyStroke. False when there are more than a character can have.
bool RN5_CP_StrokeSetupKey(RN5CPStrokeKeys* keys, uint8_t stroke);

// The strokes beyond the fifth. They have no index: where those of an id lie is found by walking on from the last one.
class RN5CPExtraStrokes {
 public:
  RN5CPExtraStrokes(const RN5CPLingInfo* ling, uint32_t slot);
  // Ids are asked for in ascending order.
  void moveTo(uint32_t id);
  uint32_t count() const { return id_ >= first_ ? counts_.u8(id_ - first_) : 0u; }
  const Bytes& packed() const { return packed_; }

 private:
  Bytes counts_;
  Bytes packed_;
  uint32_t first_;
  uint32_t id_;
};

// The ids whose strokes begin with those typed, run by run in ascending order. The exact part of a run has no others.
class RN5CPStrokeRuns {
 public:
  RN5CPStrokeRuns(const RN5CPLingInfo* ling, uint32_t slot, const RN5CPStrokeKeys& keys);
  bool next(RN5CPPidRange* run);

 private:
  struct Level {
    uint32_t at;       // the next child
    uint8_t children;  // those left, a bit for each stroke
    uint32_t id;       // of the next child
    uint32_t end;
  };
  bool nextNode(RN5CPPidRange* run);
  bool nextAmongLonger(RN5CPPidRange* run);

  const RN5CPStrokeKeys& keys_;
  Bytes table_;
  RN5CPExtraStrokes extra_;
  Level levels_[kCpIndexedStrokes];
  uint32_t depth_ = 0;  // levels that are open
  uint32_t id_ = 0;     // with more than five strokes: the characters of the last node that are still to be compared
  uint32_t idEnd_ = 0;
};
