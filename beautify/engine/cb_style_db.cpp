// The style database, bound where the host keeps it.
//
// The file is three little-endian numbers and the records. It comes from outside: its counts are checked against its
// size once, when it is bound. Without a database there are no records, and every style is out of range.
#include <algorithm>

#include "beautify/engine/cb_api.h"
#include "beautify/engine/records/memory.h"

namespace {

// Binds a style image in place and lets callers choose, read, edit, add and remove its records.
// Record 0 is the working copy: `CbSetStyle` copies the chosen style there, and `CbSetStyleParam`
// changes only that record. `CbLoadPDB` must come first, since the other entries rely on the
// counts and the record pointer it puts into the state.
constexpr uint32_t kParams = 8;
constexpr uint16_t kStyleAfterBinding = 25;  // one that every stroke's default renderer draws

struct StyleDatabase {
  Le16 styleCount;
  Le16 firstUserSlot;
  Le16 userStyleCount;
};

// Eight zeros mark a record as unused, which is the state `CbRemoveStyle` leaves behind.
bool IsFree(const CbStyleRecord& record) {
  return std::all_of(record.params, record.params + kParams, [](uint16_t value) { return value == 0; });
}

}  // namespace

int CbLoadPDB(uint32_t size, void* image, void* block) {
  const Bytes bytes(image, size);
  const auto* head = bytes.as<StyleDatabase>();
  // The header is tested before its count is read, and the records must fit behind it. A failure
  // returns before the state changes, so an earlier binding stays in force.
  if (!block || !head || !bytes.all<CbStyleRecord>(sizeof *head, head->styleCount)) return kCbNull;
  CbEngineState* state = CbState(block);
  state->styleCount = head->styleCount;
  state->firstUserSlot = head->firstUserSlot;
  state->userStyleCount = head->userStyleCount;
  // The records aren't copied: the image must stay in memory and writable as long as the block
  // uses it, and edits land in it.
  state->styleRecords = reinterpret_cast<CbStyleRecord*>(static_cast<uint8_t*>(image) + sizeof *head);
  state->currentStyle = kStyleAfterBinding;
  return kCbOk;
}

int CbSetStyle(uint32_t style, void* block) {
  if (!block) return kCbNull;
  CbEngineState* state = CbState(block);
  if (style >= state->styleCount) return kCbNoStyle;
  state->currentStyle = static_cast<uint16_t>(style);
  // Later edits change this copy, not the style it came from, so choosing the style again undoes
  // them.
  state->styleRecords[0] = state->styleRecords[style];
  return kCbOk;
}

int CbSetStyleParam(uint32_t index, uint16_t value, void* block) {
  if (!block) return kCbNull;
  CbEngineState* state = CbState(block);
  if (index >= kParams) return kCbNoParameter;
  // Record 0 exists only when the database has at least one record.
  if (state->styleCount == 0) return kCbNoStyle;
  state->styleRecords[0].params[index] = value;
  return kCbOk;
}

int CbGetStyleParam(int style, uint32_t index, uint16_t* value, void* block) {
  if (!block || !value) return kCbNull;
  const CbEngineState* state = CbState(block);
  // The sign is tested too, as the index is an int here and would otherwise reach before the
  // records.
  if (style < 0 || style >= state->styleCount) return kCbNoStyle;
  if (index >= kParams) return kCbNoParameter;
  *value = state->styleRecords[style].params[index];
  return kCbOk;
}

int CbGetStyleParams(uint32_t style, uint16_t values[8], uint32_t* count, void* block) {
  if (!block || !values || !count) return kCbNull;
  const CbEngineState* state = CbState(block);
  if (style >= state->styleCount) return kCbNoStyle;
  std::copy_n(state->styleRecords[style].params, kParams, values);
  *count = kParams;
  return kCbOk;
}

int CbAddStyle(uint32_t* style, const uint16_t values[8], void* block) {
  if (!block || !style || !values) return kCbNull;
  CbEngineState* state = CbState(block);
  // With 50 records, a first user slot of 40 and 10 user styles, 40 + 10 >= 50 means full. Passing
  // this test also proves that the first user slot lies before `end`, which the search needs.
  if (state->firstUserSlot + state->userStyleCount >= state->styleCount) return kCbStylesFull;
  CbStyleRecord* end = state->styleRecords + state->styleCount;
  CbStyleRecord* record = std::find_if(state->styleRecords + state->firstUserSlot, end, IsFree);
  if (record == end) return kCbStylesFull;
  std::copy_n(values, kParams, record->params);
  *style = static_cast<uint32_t>(record - state->styleRecords);
  ++state->userStyleCount;
  return kCbOk;
}

int CbRemoveStyle(uint32_t style, void* block) {
  if (!block) return kCbNull;
  CbEngineState* state = CbState(block);
  if (style >= state->styleCount) return kCbNoStyle;
  // The record is cleared where it is and nothing moves up, so the indices of other styles stay
  // valid.
  state->styleRecords[style] = {};
  // The guard keeps the unsigned count from wrapping below 0.
  if (state->userStyleCount > 0) --state->userStyleCount;
  return kCbOk;
}
