#include "engine/core/buffer/touch_model.h"

#include <algorithm>
#include <cstring>
#include <numbers>

#include "base/numbers.h"
#include "engine/core/buffer/tap_records.h"
#include "engine/core/symbols/class.h"

namespace {

constexpr uint8_t kVersion = 2;
constexpr uint32_t kHighestStamp = 65519;

uint32_t NextStamp(RN5KeylearnData* data) {
  uint32_t stamp = data->useCounter + 1u;
  if (stamp > kHighestStamp) {
    RN5KeylearnEntry* byAge[kTouchEntries];
    for (uint32_t i = 0; i < kTouchEntries; ++i) byAge[i] = &data->entries[i];
    std::sort(byAge, byAge + kTouchEntries, [](const RN5KeylearnEntry* a, const RN5KeylearnEntry* b) {
      return a->stamp != b->stamp ? a->stamp < b->stamp : a < b;
    });
    for (uint32_t i = 0; i < kTouchEntries; ++i) byAge[i]->stamp = static_cast<uint16_t>(i);
    stamp = kTouchEntries;
  }
  data->useCounter = static_cast<uint16_t>(stamp);
  return stamp;
}

bool IsOfCurrentKeyboard(const RN5WordSymbInfo* info, const RN5KeylearnEntry& entry) {
  const RN5KeyboardIdentity& current = info->keyboard;
  return entry.number == current.number && entry.page == current.page &&
         entry.layoutHash == info->pageCopy.page.layoutHash && entry.width == current.width &&
         entry.height == current.height;
}

void NotePace(RN5KeylearnPace* pace, uint32_t time, bool insideWord) {
  constexpr float kFast = 0.1f;
  constexpr float kSlow = 0.01f;
  const uint32_t last = pace->lastTime;
  if (insideWord && last != 0 && last < time) {
    const float interval = static_cast<float>(time - last);
    if (pace->slow == 0.0f) {
      pace->fast = pace->slow = interval;
    } else {
      pace->fast = kFast * interval + (1 - kFast) * pace->fast;
      pace->slow = kSlow * interval + (1 - kSlow) * pace->slow;
    }
  }
  pace->lastTime = time;
}

uint8_t IndexOf(const RN5WordSymbInfo* info, const RN5KeylearnEntry* entry) {
  return static_cast<uint8_t>(entry - info->touch.data->entries);
}

// ---- Biasing ----

// How far from a tap the earlier ones still count.
struct Reach {
  float wide;
  float narrow;

  explicit Reach(const RN5KDBPage& page) {
    const float box = static_cast<float>(uint64_t{page.regionalBoxWidth} + page.regionalBoxHeight) / 2;
    narrow = static_cast<float>((uint64_t{page.medianKeyWidth} + page.medianKeyHeight) / 3);
    wide = std::max(page.neighbourDistance > 0 ? page.neighbourDistance : box, narrow);
  }
};

float FourthPower(float value) { return value * value * (value * value); }

// What a tap at a distance says for its key.
float BiasOf(uint8_t kind, float distance, const Reach& reach, bool* counts) {
  const bool refused = kind == kTapRefused || kind == kTapDeleted;
  const float threshold = refused ? reach.narrow : reach.wide;
  *counts = kind != kTapUnused && kind <= kTapCorrected && distance < threshold;
  const float factor = refused ? -100.0f : kind == kTapExpected ? 10.0f : 100.0f;
  return *counts ? factor * FourthPower(threshold - distance) : 0;
}

// As if where nobody tapped yet had been tapped for no key at all: few taps don't outweigh the geometry.
void AddMissingTaps(const RN5KDBPage& page, const Reach& reach, uint32_t matched, RN5KeyCandidates* found) {
  const float area = static_cast<float>(page.layoutWidth) * static_cast<float>(page.layoutHeight);
  const float circle = reach.wide * reach.wide * std::numbers::pi_v<float>;
  const uint32_t expected = area > 0 ? Saturate<uint32_t>(circle * kTouchTaps / area) : 0;
  if (matched == 0 || matched >= expected) return;
  found->residual.learnedBias = 10 * FourthPower(0.75f * reach.wide) * static_cast<float>(found->count);
}

void Normalise(RN5KeyCandidates* found) {
  float smallest = 0;
  for (uint32_t i = 0; i < found->count; ++i) smallest = std::min(smallest, found->keys[i].learnedBias);
  float sum = 0;
  ForEachShare(found, [&](RN5KeyCandidate& key) { sum += key.learnedBias -= smallest; });
  if (sum == 0) return;
  ForEachShare(found, [sum](RN5KeyCandidate& key) { key.learnedBias = sum < 1 ? 0 : key.learnedBias / sum; });
}

}  // namespace

uint32_t RN5KeylearnGetDataSize() { return sizeof(RN5KeylearnData); }

RN5Status RN5KeylearnInit(RN5WordSymbInfo* info, void* image, uint32_t size) {
  if (const RN5Status status = _RN5_WordSymbBasicCheck(info)) return status;
  if ((image == nullptr) != (size == 0)) return kRn5NullArgument;
  if (image && info->touch.data) return kRn5AlreadyAttached;
  if (image && size != sizeof(RN5KeylearnData)) return kRn5SizeWrong;
  RN5KeylearnData* data = static_cast<RN5KeylearnData*>(image);
  info->touch.data = data;
  info->touch.currentEntry = kNoTouchEntry;
  if (!data) return kRn5Ok;
  if (data->version != kVersion || data->marker != kRn5InitMarker) RN5KeylearnReset(info);
  for (RN5KeylearnEntry& entry : data->entries) {
    if (entry.next >= kTouchTaps) entry.next = 0;
  }
  RN5SetUserAdaptation(info);
  return kRn5Ok;
}

RN5Status RN5KeylearnReset(RN5WordSymbInfo* info) {
  if (const RN5Status status = _RN5_WordSymbBasicCheck(info)) return status;
  RN5KeylearnData* data = info->touch.data;
  if (!data) return kRn5NoTouchModel;
  std::memset(data, 0, sizeof(*data));
  data->version = kVersion;
  data->marker = kRn5InitMarker;
  data->size = sizeof(*data);
  info->touch.nextLetters = {};
  info->touch.currentEntry = kNoTouchEntry;
  return kRn5Ok;
}

uint8_t _RN5_WordSymbHasActiveBuffer(const RN5WordSymbInfo* info) {
  return _RN5_WordSymbBasicCheck(info) == kRn5Ok && info->touch.data && info->touch.active;
}

uint8_t _RN5_KLN_UAIsActive(const RN5WordSymbInfo* info) {
  return _RN5_WordSymbHasActiveBuffer(info) && info->userAdaptation;
}

RN5KeylearnEntry* _RN5_KLN_FindEntry(const RN5WordSymbInfo* info) {
  if (!_RN5_WordSymbHasActiveBuffer(info) || !info->keyboard.valid || !info->pageCopy.valid) return nullptr;
  RN5KeylearnData* data = info->touch.data;
  RN5KeylearnEntry* const end = data->entries + kTouchEntries;
  RN5KeylearnEntry* entry =
      std::find_if(data->entries, end, [info](const RN5KeylearnEntry& e) { return IsOfCurrentKeyboard(info, e); });
  if (entry != end) {
    if (entry->stamp != data->useCounter) entry->stamp = static_cast<uint16_t>(NextStamp(data));
    return entry;
  }
  entry = std::min_element(data->entries, end,
                           [](const RN5KeylearnEntry& a, const RN5KeylearnEntry& b) { return a.stamp < b.stamp; });
  std::memset(entry, 0, sizeof(*entry));
  entry->number = info->keyboard.number;
  entry->page = info->keyboard.page;
  entry->layoutHash = info->pageCopy.page.layoutHash;
  entry->width = info->keyboard.width;
  entry->height = info->keyboard.height;
  entry->stamp = static_cast<uint16_t>(NextStamp(data));
  return entry;
}

void _RN5_KLN_StoreRecord(RN5KeylearnEntry* entry, uint16_t x, uint16_t y, uint16_t keyId, uint8_t kind) {
  const uint32_t next = entry->next;
  RN5KeylearnTap& last = entry->taps[next == 0 ? kTouchTaps - 1 : next - 1];
  const bool replaces = last.kind == kTapDeleted;
  RN5KeylearnTap& tap = replaces ? last : entry->taps[next];
  tap.kind = kind;
  tap.x = x;
  tap.y = y;
  tap.keyId = keyId;
  if (!replaces) entry->next = static_cast<uint16_t>((next + 1) % kTouchTaps);
}

bool WasEnteredOn(const RN5SymbRecord& symbol, const RN5KeylearnEntry& entry) {
  return (symbol.keyboard == entry.number && symbol.page == entry.page) ||
         (symbol.secondaryKeyboard == entry.number && symbol.secondaryPage == entry.page);
}

void _RN5_TypingRhythmEvent(RN5WordSymbInfo* info, uint32_t kind, uint32_t time) {
  RN5TypingRhythm& rhythm = info->rhythm;
  if (kind == kTypingDeletion && rhythm.lastEvent == kTypingInput) ++rhythm.deletionsAfterInput;
  rhythm.lastEvent = kind;
  if (kind != kTypingInput || time == 0 || !_RN5_KLN_UAIsActive(info)) return;
  RN5KeylearnEntry* entry = _RN5_KLN_FindEntry(info);
  if (!entry) return;
  NotePace(&entry->pace, time, info->count > 1);
  NotePace(&info->touch.data->pace, time, info->count > 1);
}

void _RN5_KLN_LearnFromDeletedSymbol(RN5WordSymbInfo* info, const RN5SymbRecord& symbol) {
  info->touch.currentEntry = kNoTouchEntry;
  if (symbol.trace != 0 || symbol.tapX == kNoPosition || !IsLiveKey(symbol.key) || !_RN5_KLN_UAIsActive(info)) return;
  RN5KeylearnEntry* entry = _RN5_KLN_FindEntry(info);
  if (!entry) return;
  info->touch.currentEntry = IndexOf(info, entry);
  if (WasEnteredOn(symbol, *entry)) {
    _RN5_KLN_StoreRecord(entry, symbol.tapX, symbol.tapY, symbol.key->id, kTapDeleted);
  }
}

void _RN5_KLN_NoteNewInput(RN5WordSymbInfo* info) {
  const uint8_t current = info->touch.currentEntry;
  info->touch.currentEntry = kNoTouchEntry;
  if (current >= kTouchEntries || !_RN5_KLN_UAIsActive(info)) return;
  RN5KeylearnEntry& entry = info->touch.data->entries[current];
  if (!info->keyboard.valid || !info->pageCopy.valid || !IsOfCurrentKeyboard(info, entry)) return;
  info->touch.currentEntry = current;
  RN5KeylearnTap& last = entry.taps[entry.next == 0 ? kTouchTaps - 1 : entry.next - 1];
  if (last.kind == kTapDeleted) last.kind = kTapRefused;
}

bool _RN5_KLN_BiasCandidates(RN5WordSymbInfo* info, const RN5TapRecord& tap, RN5KeyCandidates* found) {
  const RN5KeylearnEntry* entry = _RN5_KLN_UAIsActive(info) ? _RN5_KLN_FindEntry(info) : nullptr;
  if (!entry) return false;
  const RN5KDBPage& page = info->pageCopy.page;
  const Reach reach(page);
  uint32_t counts[kMaxKeyCandidates] = {};
  uint32_t matched = 0;
  for (const RN5KeylearnTap& earlier : entry->taps) {
    if (earlier.kind == kTapUnused) continue;
    const float dx = static_cast<float>(int64_t{earlier.x} - tap.x);
    const float dy = static_cast<float>(int64_t{earlier.y} - tap.y);
    if (dx > reach.wide || dx < -reach.wide || dy > reach.wide || dy < -reach.wide) continue;
    bool count = false;
    const float bias = BiasOf(earlier.kind, _RN5_sqrt(dx * dx + dy * dy), reach, &count);
    if (!count) continue;
    for (uint32_t i = 0; i < found->count; ++i) {
      if (found->keys[i].key->id != earlier.keyId) continue;
      found->keys[i].learnedBias += bias;
      ++counts[i];
      ++matched;
      break;
    }
  }
  for (uint32_t i = 0; i < found->count; ++i) {
    if (counts[i] != 0) found->keys[i].learnedBias /= static_cast<float>(counts[i]);
  }
  AddMissingTaps(page, reach, matched, found);
  Normalise(found);
  return true;
}
