// How frequent a text is as a phrase, and texts cut into the phrases that the database knows.
#include <algorithm>
#include <initializer_list>

#include "engine/chinese/database/phrase_records.h"
#include "engine/chinese/database/pids.h"
#include "engine/chinese/phrases/make_filter.h"
#include "engine/chinese/phrases/search.h"

namespace {

constexpr uint32_t kMaxReadingsAsked = 8;
constexpr uint32_t kMaxText = 256;

struct Readings {
  uint16_t pids[kMaxReadingsAsked];
  uint32_t count;

  bool has(uint16_t pid) const { return std::find(pids, pids + count, pid) != pids + count; }
};

Readings ReadingsOf(RN5CPLingInfo* ling, uint32_t slot, uint16_t character) {
  const RN5CPCharPids& known = RN5_CP_CharToPids(ling, slot, character);
  Readings readings;
  readings.count = std::min<uint32_t>(known.count, kMaxReadingsAsked);
  std::copy_n(known.pids, readings.count, readings.pids);
  return readings;
}

void Raise(int32_t* frequency, int32_t other) { *frequency = std::max(*frequency, other); }

// The first entry of a length whose further characters are the given ones.
void RaiseByEntries(const RN5CPPhraseRecord& record, const Readings* readings, uint32_t length, int32_t* frequency) {
  const RN5CPPhraseEntries entries = record.entriesOf(length);
  for (uint32_t e = 0; e < entries.count; ++e) {
    uint32_t same = 2;
    while (same < length && readings[same].has(entries.pid(e, same))) ++same;
    if (same == length) return Raise(frequency, entries.frequency(e));
  }
}

}  // namespace

RN5Status RN5_CP_SubstringFreqs(RN5CPLingInfo* ling, const uint16_t* chars, uint32_t count,
                                int32_t frequencies[kCpMaxDbPhrase], bool allLengths, bool mainOnly) {
  std::fill_n(frequencies, kCpMaxDbPhrase, -1);
  if (count == 0 || count > kCpMaxDbPhrase) return kRn5NotInDatabase;
  for (uint32_t slot = 0; slot < (mainOnly ? 1u : ling->slotCount); ++slot) {
    Readings readings[kCpMaxDbPhrase];
    for (uint32_t i = 0; i < count; ++i) readings[i] = ReadingsOf(ling, slot, chars[i]);
    for (uint32_t r = 0; r < readings[0].count; ++r) {
      const uint16_t first = readings[0].pids[r];
      Raise(&frequencies[0], RN5_CP_FreqLookup(ling, slot, first));
      if (count == 1) continue;
      RN5CPPhraseRecords records(ling, slot, first);
      for (RN5CPPhraseRecord record; records.next(&record);) {
        if (!readings[1].has(record.second)) continue;
        if (record.hasPair) Raise(&frequencies[1], record.pairFrequency);
        for (uint32_t n = allLengths ? kCpMinLongPhrase : std::max(count, kCpMinLongPhrase); n <= count; ++n) {
          RaiseByEntries(record, readings, n, &frequencies[n - 1]);
        }
      }
    }
  }
  return frequencies[allLengths ? 0 : count - 1] < 0 ? kRn5NotInDatabase : kRn5Ok;
}

bool RN5_CP_LdbHasPhrase(RN5CPLingInfo* ling, const uint16_t* chars, uint32_t count, bool strokeIds) {
  if (count == 1) return true;
  if (count == 0 || count > kCpMaxDbPhrase) return false;
  RN5CPPhraseFilter filter;
  if (RN5_CP_UniPhraseToFilter(ling, 0, chars, count, strokeIds, &filter) == 0) return false;
  bool matched = false;
  RN5_CP_GetLdbPhrases(ling, &filter, nullptr, nullptr, &matched, nullptr);
  return matched;
}

RN5Status RN5CPGetPhraseFreq(RN5CPLingInfo* ling, const RN5CPPhrase* phrase, uint32_t* frequency) {
  if (!IsReady(ling)) return kRn5NotInitialised;
  if (phrase == nullptr || frequency == nullptr) return kRn5OutOfRange;
  if (phrase->count == 0 || phrase->count > kCpMaxDbPhrase) return kRn5PhraseLength;
  int32_t frequencies[kCpMaxDbPhrase];
  RN5_CP_SubstringFreqs(ling, phrase->chars, phrase->count, frequencies, false, false);
  const int32_t whole = frequencies[phrase->count - 1];
  if (whole < 0) return kRn5PhraseLength;
  *frequency = static_cast<uint32_t>(whole);
  return kRn5Ok;
}

RN5Status RN5CPSegmentPhrase(RN5CPLingInfo* ling, const uint16_t* text, uint32_t length, uint16_t* out,
                             uint32_t* capacity) {
  if (!IsReady(ling)) return kRn5NotInitialised;
  if (text == nullptr || out == nullptr || capacity == nullptr) return kRn5OutOfRange;
  if (length == 0 || length > kMaxText || *capacity < length) return kRn5OutOfRange;

  uint32_t written = 0;
  bool lastUnknown = false;
  for (uint32_t at = 0; at < length;) {
    const uint32_t ahead = std::min(length - at, kCpMaxDbPhrase);
    int32_t frequencies[kCpMaxDbPhrase];
    const RN5Status status = RN5_CP_SubstringFreqs(ling, text + at, ahead, frequencies, true, true);
    const bool unknown = status == kRn5NotInDatabase;
    if (status != kRn5Ok && !unknown) return status;
    uint32_t word = 1;
    for (uint32_t n = ahead; n > 1 && !unknown; --n) {
      if (frequencies[n - 1] >= 0) word = n;
    }
    // Characters that the database lacks stay together.
    const bool goesOn = unknown && lastUnknown;
    if (written + (written != 0 && !goesOn ? 1 : 0) + word > *capacity) return kRn5OutOfRange;
    if (written != 0 && !goesOn) out[written++] = '_';
    std::copy_n(text + at, word, out + written);
    written += word;
    at += word;
    lastUnknown = unknown;
  }
  *capacity = written;
  return kRn5Ok;
}
