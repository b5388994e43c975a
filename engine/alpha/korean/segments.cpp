#include "engine/alpha/korean/segments.h"

#include <algorithm>

#include "engine/alpha/database/lookup.h"
#include "engine/alpha/korean/jamo.h"
#include "engine/alpha/learned/user_words.h"

namespace {

// A key that goes on with the syllable before it has no mark.
bool BeginsUnit(uint16_t key) { return !IsConsonantKey(key) && !IsVowelKey(key) && !IsDotKey(key); }

// Where the last unit before `end` begins.
uint32_t StepBack(const uint16_t* keys, uint32_t end) {
  while (end > 0 && !BeginsUnit(keys[--end])) {
  }
  return end;
}

bool AddSegment(RN5KSegments* segments, const uint16_t* keys, uint32_t count) {
  if (segments->count == kKoMaxSegments || count == 0 || count > kKoMaxKeys) return false;
  auto& segment = segments->list[segments->count++];
  segment.length = static_cast<uint16_t>(count);
  std::copy_n(keys, count, segment.keys);
  return true;
}

}  // namespace

bool IsKoreanWord(RN5KLingInfo* korean, const uint16_t* keys, uint32_t count) {
  if (count == 0 || count > kKoMaxKeys) return false;
  return IsDatabaseWord(&korean->ling, keys, count) ||
         _RN5AWRUDBFind(&korean->ling, keys, count, kWordsOfBoth, kUserWord, 0, 0) != 0;
}

void _RN5K_SegmentFromEnd(RN5KLingInfo* korean, const uint16_t* keys, uint32_t count, RN5KSegments* segments) {
  segments->count = 0;
  while (count > 0) {
    const uint32_t lastUnit = StepBack(keys, count);
    uint32_t start = IsKoreanWord(korean, keys, count) ? 0 : lastUnit;
    for (uint32_t at = lastUnit; start == lastUnit && at > 0;) {
      at = StepBack(keys, at);
      if (IsKoreanWord(korean, keys + at, count - at)) start = at;
    }
    if (!AddSegment(segments, keys + start, count - start)) return;
    count = start;
  }
}

void _RN5K_SegmentFromStart(RN5KLingInfo* korean, const uint16_t* keys, uint32_t count, RN5KSegments* segments) {
  constexpr uint32_t kShortestHead = 3;  // keys
  segments->count = 0;
  while (count > 0) {
    uint32_t length = count;
    while (length != 0 && !IsKoreanWord(korean, keys, length)) {
      length = StepBack(keys, length);
      if (length < kShortestHead) return;
    }
    if (!AddSegment(segments, keys, length)) return;
    keys += length;
    count -= length;
  }
}
