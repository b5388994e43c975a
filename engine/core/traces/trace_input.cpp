/*
 * Turns a drawn path into input symbols. The path is filtered first; a short one is entered as a
 * single tap, while a longer one is copied to kdb->trace, reduced there to the points to replay
 * and fed point by point through the tap input. Each replay takes a number that links its symbols
 * with the points stored in the buffer; stored points whose number no symbol bears make room at
 * the next replay. Other functions judge whether a trace begins a new word and read the last one
 * back.
 */
#include "engine/core/traces/trace_input.h"

#include <algorithm>
#include <cmath>
#include <iterator>

#include "base/numbers.h"
#include "engine/core/buffer/input_symbols.h"
#include "engine/core/buffer/touch_model.h"
#include "engine/core/input/key_event.h"
#include "engine/core/input/key_input.h"
#include "engine/core/traces/path_keys.h"
#include "engine/core/traces/path_list.h"

namespace {

constexpr uint32_t kTraceNumbers = 255;

uint16_t ToUnit(float value) { return Saturate<uint16_t>(value + 0.5f); }

// ---- The points that stay with the symbols ----

bool HasTrace(const RN5WordSymbInfo* buffer, uint32_t trace) {
  return std::any_of(buffer->symbols, buffer->symbols + buffer->count,
                     [trace](const RN5SymbRecord& symbol) { return symbol.trace == trace; });
}

// 0 marks a symbol without a trace, so numbers begin at 1. With all 255 in use, 1 is shared.
uint8_t FreeTraceNumber(const RN5WordSymbInfo* buffer) {
  for (uint32_t trace = 1; trace <= kTraceNumbers; ++trace) {
    if (!HasTrace(buffer, trace)) return static_cast<uint8_t>(trace);
  }
  return 1;
}

// Points whose symbols were deleted go first.
void Store(RN5WordSymbInfo* buffer, const RN5KDBTraceList& path, uint8_t trace) {
  RN5TraceStore& store = buffer->trace;
  const RN5StoredTracePoint* kept =
      std::remove_if(store.points, store.points + std::min<uint32_t>(store.count, kMaxStoredTracePoints),
                     [buffer](const RN5StoredTracePoint& point) { return !HasTrace(buffer, point.trace); });
  store.count = static_cast<uint16_t>(kept - store.points);
  // Decided before copying, since the loop below stops at the limit and the count alone would not
  // tell a full store from a cut path.
  store.overflow = store.count + path.count > kMaxStoredTracePoints;
  for (uint32_t i = 0; i < path.count && store.count < kMaxStoredTracePoints; ++i) {
    const RN5KDBTracePoint& point = path.points[i];
    store.points[store.count++] = {point.x, point.y, point.callerValue, trace};
  }
}

// ---- Replay ----

// Neither a press nor a key's multitap sequence goes on in a trace. A failure leaves the keyboard in ambiguous mode.
class AmbiguousMode {
 public:
  explicit AmbiguousMode(RN5KDBInfo* kdb) : kdb_(kdb), multitap_((kdb->mode & kModeMultitap) != 0) {
    kdb->mode = (kdb->mode & ~uint32_t{kModeMultitap | kModeMultitapPending}) | kModeAmbiguous;
  }
  void giveBack() {
    if (multitap_) kdb_->mode = (kdb_->mode & ~uint32_t{kModeAmbiguous}) | kModeMultitap;
  }

 private:
  RN5KDBInfo* kdb_;
  bool multitap_;
};

// The finger came from the point before; at the start it leaves for the next one.
void SetDirection(const RN5KDBTraceList& list, uint32_t index, RN5TapRecord* tap) {
  // A point with no score but a merge value belongs to another point's symbol and gives no
  // direction. When no own point follows the first one, its tap goes without a direction.
  const auto isOwn = [&list](uint32_t i) { return list.points[i].score != 0 || list.points[i].merge == 0; };
  uint32_t from = index, to = index;
  if (index == 0) {
    for (to = 1; to < list.count && !isOwn(to);) ++to;
    if (to == list.count) return;
  } else {
    for (from = index - 1; from > 0 && !isOwn(from);) --from;
  }
  tap->x1 = ToUnit(list.points[from].x);
  tap->y1 = ToUnit(list.points[from].y);
  tap->x2 = ToUnit(list.points[to].x);
  tap->y2 = ToUnit(list.points[to].y);
}

// Right on a key's middle it is a good guess, a key away hardly one.
uint8_t WeightOfCrossedKey(uint32_t centreDistance) {
  // The weight falls evenly from 255 at distance 0 to 1 at 1000 and beyond, so it never reaches 0;
  // at 500 it is 255 - 127 = 128.
  constexpr uint32_t kFar = 1000;
  return static_cast<uint8_t>(255 - 254 * std::min(centreDistance, kFar) / kFar);
}

struct TraceNumbers {
  uint16_t group;
  uint8_t trace;
};

RN5Status ReplayPoints(RN5KDBInfo* kdb, const TraceNumbers& numbers, uint8_t acceptIndex, float length) {
  constexpr uint32_t kHighestFlag = 255;
  RN5WordSymbInfo* buffer = kdb->buffer;
  const RN5KDBTraceList& list = kdb->trace;
  const uint32_t first = buffer->count;
  const uint32_t traceCount = kdb->traceCount;
  for (uint32_t i = 0; i < list.count && buffer->count < kMaxInputSymbols; ++i) {
    const RN5KDBTracePoint& point = list.points[i];
    // A crossed key joins the symbol before it, which must be of this trace; until there is one,
    // the point is entered like a tap.
    if (point.score == 0 && point.merge != 0 && buffer->count > first) {
      const RN5KDBKey* key = FindKeyById(kdb, point.keyId);
      if (key) core::JoinLastSymbol(kdb, *key, WeightOfCrossedKey(point.centreDistance));
      continue;
    }
    RN5TapRecord tap;
    tap.x = ToUnit(point.x);
    tap.y = ToUnit(point.y);
    tap.keyHint = point.keyId;
    tap.replay = 1;
    SetDirection(list, i, &tap);
    const uint32_t before = buffer->count;
    uint16_t functionKey = 0;
    // The caller's acceptIndex is meant for the first symbol and stays in force while the taps
    // have added none.
    const RN5Status status =
        _RN5KDB_ProcessPosition(kdb, tap, before == first ? acceptIndex : kAcceptDefault, &functionKey);
    // `list` refers to kdb->trace itself. A different count means that another trace was begun
    // during the tap and may have rewritten the list, so the replay stops.
    if (kdb->traceCount != traceCount) return kRn5InputChanged;
    if (status != kRn5Ok) return status;
    if (functionKey != 0) continue;
    for (uint32_t s = before; s < buffer->count; ++s) {
      RN5SymbRecord& symbol = buffer->symbols[s];
      symbol.group = numbers.group;
      symbol.trace = numbers.trace;
      // Capped before the cast: a score of 300 becomes 255 instead of 44, and one of 256 doesn't
      // turn into 0, which means no key point.
      symbol.keyPoint = static_cast<uint8_t>(std::min(point.score, kHighestFlag));
      if (s == first) symbol.traceLength = Saturate<uint32_t>(length);
    }
  }
  return kRn5Ok;
}

// `path` is the filtered one, of which the list to replay was made.
RN5Status _RN5KDB_ReplayTracePoints(RN5KDBInfo* kdb, const RN5KDBTraceList& path, uint8_t acceptIndex, float length) {
  RN5WordSymbInfo* buffer = kdb->buffer;
  AmbiguousMode mode(kdb);
  _RN5_ApplyPendingCase(buffer, acceptIndex, false, true);
  // Follows the group of the last symbol; after 65535 the sum wraps to 0, which is skipped for 1.
  uint16_t group = buffer->count ? static_cast<uint16_t>(buffer->symbols[buffer->count - 1].group + 1) : uint16_t{1};
  if (group == 0) group = 1;
  const TraceNumbers numbers = {group, FreeTraceNumber(buffer)};
  // No symbol bears the new number yet. Store drops unclaimed points first and appends afterwards,
  // so the new ones survive.
  Store(buffer, path, numbers.trace);
  const RN5Status status = ReplayPoints(kdb, numbers, acceptIndex, length);
  if (status == kRn5Ok) mode.giveBack();
  return status;
}

// ---- Short paths ----

bool StaysOnKey(const RN5KDBInfo* kdb, const RN5KDBTraceList& path) {
  const auto keyAt = [kdb](const RN5KDBTracePoint& point) { return _RN5KDB_KeyAtPoint(kdb, point.x, point.y); };
  const uint16_t first = keyAt(path.points[0]);
  return std::all_of(path.points, path.points + path.count,
                     [&](const RN5KDBTracePoint& point) { return keyAt(point) == first; });
}

// A finger that rests on a key trembles, and one in a hurry slides, but neither gets far: within half a key the path is
// a tap in its middle, and within a whole one when it leaves no key. That is less across than along a narrow key, or
// words between neighbours would be taps.
bool _RN5KDB_IsTapLikeTrace(const RN5KDBInfo* kdb, const RN5KDBTraceList& path, float* x, float* y) {
  const RN5KDBPage& page = *kdb->currentPage;
  float left = path.points[0].x, right = left;
  float top = path.points[0].y, bottom = top;
  for (uint32_t i = 1; i < path.count; ++i) {
    const RN5KDBTracePoint& point = path.points[i];
    left = std::min(left, point.x);
    right = std::max(right, point.x);
    top = std::min(top, point.y);
    bottom = std::max(bottom, point.y);
  }
  *x = (left + right) / 2;
  *y = (top + bottom) / 2;
  // Each side is multiplied by the other key size instead of divided by its own, which compares
  // hypot(dx / width, dy / height) with a half and with 1. For a key of 40 by 60, a box of 12 by
  // 18 gives 1018 < 1200 and is a tap; 18 by 18 gives 1298, below 2400, and is one only if the
  // path stays on its key. With a key size of 0 nothing is a tap.
  const float width = page.medianKeyWidth, height = page.medianKeyHeight;
  const float key = width * height, way = std::hypot((right - left) * height, (bottom - top) * width);
  return way < key / 2 || (way < key && StaysOnKey(kdb, path));
}

// -0.4 rounds to 0, but -0.6 is off the keyboard; saturating alone would pull it onto the edge.
uint32_t TapCoordinate(float value) { return value < -0.5f ? kOutsideKeyboard : Saturate<uint32_t>(value + 0.5f); }

RN5Status ProcessAsTap(RN5KDBInfo* kdb, float x, float y, uint8_t acceptIndex, uint16_t* functionKey) {
  RN5TapRecord tap;
  tap.x = TapCoordinate(x);
  tap.y = TapCoordinate(y);
  if (_RN5KDB_ProcessPosition(kdb, tap, acceptIndex, functionKey) == kRn5Ok) {
    if (*functionKey == 0) _RN5_TypingRhythmEvent(kdb->buffer, kTypingInput, 0);
    return kRn5Ok;
  }
  const uint16_t key = _RN5KDB_KeyAtPoint(kdb, x, y);
  return IsOnKey(key) ? RN5KDB_ProcessKey(kdb, key, 0, acceptIndex, functionKey) : kRn5NoKey;
}

}  // namespace

RN5Status RN5KDB_ProcessTrace(RN5KDBInfo* kdb, const uint32_t* points, uint32_t count, const uint32_t* values,
                              uint8_t acceptIndex, uint16_t* functionKey) {
  if (const RN5Status status = _RN5KDB_BasicCheck(kdb, true)) return status;
  if (!functionKey) return kRn5NullArgument;
  if (kdb->currentPage->keyCount == 0) return kRn5TraceWithoutKeys;
  if (!points) return kRn5NullArgument;
  *functionKey = 0;
  if (count == 0) return kRn5Ok;
  // Counted before any input changes, so that a replay already under way notices that another
  // trace has come.
  ++kdb->traceCount;

  RN5KDBTraceList path;
  _RN5KDB_FilterTracePoints(kdb, &path, points, values, count);
  float x = 0, y = 0;
  if (_RN5KDB_IsTapLikeTrace(kdb, path, &x, &y)) return ProcessAsTap(kdb, x, y, acceptIndex, functionKey);

  // Two lists from here on: kdb->trace is reduced to what gets replayed, while `path` keeps the
  // filtered points for the store. A tap doesn't get here, so kdb->trace then still holds the
  // trace before it.
  kdb->trace = path;
  const float length = SelectKeyPoints(kdb, &kdb->trace);
  if (kdb->trace.count == 0) return kRn5NoKey;
  const RN5Status status = _RN5KDB_ReplayTracePoints(kdb, path, acceptIndex, length);
  _RN5_TypingRhythmEvent(kdb->buffer, kTypingInput, 0);
  return status;
}

uint8_t RN5KDB_ShouldAutoAcceptBeforeTrace(RN5KDBInfo* kdb, const uint32_t* points, uint32_t count, uint8_t* accept) {
  constexpr char16_t kGoesOn[] = {'/', '(', '-', '"', u'\u00A1', u'\u00BF', '@', u'\u201C'};
  if (!accept) return 0;
  *accept = 0;
  if (_RN5KDB_BasicCheck(kdb, true) != kRn5Ok || !points || count == 0) return 0;
  const RN5WordSymbInfo* buffer = kdb->buffer;
  if (buffer->count == 0 || (buffer->clearReselectedWord && buffer->reselect.active)) return 0;
  const uint16_t last = buffer->symbols[buffer->count - 1].alternatives[0].lower[0];
  if (std::find(std::begin(kGoesOn), std::end(kGoesOn), last) != std::end(kGoesOn)) return 0;

  RN5KDBTraceList path;
  _RN5KDB_FilterTracePoints(kdb, &path, points, nullptr, count);
  // The key under the first point decides: a punctuation key gives 0, another key or none gives 1.
  const RN5KDBKey* key = FindKeyById(kdb, PathKeys(kdb, path).atEnd(path.points[0].x, path.points[0].y));
  *accept = !key || (key->kind != kKeyPunctuation && key->kind != kKeySmartPunctuation);
  return *accept;
}

RN5Status _RN5KDB_GetLastTrace(const RN5KDBInfo* kdb, RN5KDBScreenPoint* points, uint32_t capacity, uint32_t* count) {
  if (!kdb || !points || !count) return kRn5NullArgument;
  if (capacity < kMaxInputSymbols) return kRn5OutOfRange;
  const RN5WordSymbInfo* buffer = kdb->buffer;
  *count = 0;
  uint8_t trace = 0;
  for (uint32_t i = 0; buffer && i < buffer->count; ++i) {
    const RN5SymbRecord& symbol = buffer->symbols[i];
    if (symbol.trace == 0) continue;
    // A new number starts the list again, so only the last trace remains: of symbols numbered 1,
    // 1, 0, 2, 2 the points of 2 are left. A symbol without a trace in between doesn't end one.
    if (symbol.trace != trace) *count = 0;
    trace = symbol.trace;
    if (symbol.keyPoint == 0) continue;
    const bool tapped = symbol.tapX != kNoPosition;
    if (!tapped && !IsLiveKey(symbol.key)) continue;
    points[(*count)++] = {LayoutToScreenX(kdb, tapped ? symbol.tapX : symbol.key->centreX),
                          LayoutToScreenY(kdb, tapped ? symbol.tapY : symbol.key->centreY)};
  }
  return kRn5Ok;
}

RN5Status _RN5KDB_GetLastTraceDbg(const RN5KDBInfo* kdb, RN5KDBTraceRecord* records, uint32_t capacity,
                                  uint32_t* count) {
  if (!kdb || !records || !count) return kRn5NullArgument;
  // The list is copied without a further check, so room for a full one is demanded whatever its
  // count.
  if (capacity < kMaxTracePoints) return kRn5OutOfRange;
  *count = kdb->trace.count;
  for (uint32_t i = 0; i < *count; ++i) {
    const RN5KDBTracePoint& point = kdb->trace.points[i];
    records[i] = {LayoutToScreenX(kdb, ToUnit(point.x)), LayoutToScreenY(kdb, ToUnit(point.y)), point.order,
                  point.score >= kKeyPointScore};
  }
  return kRn5Ok;
}
