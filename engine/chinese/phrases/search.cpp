// Phrases of a database that fit a filter.
//
// All searches walk the same way: the readings that the first position allows, the records under each, the positions
// behind. Where the filter holds stroke ids each reading is tested by the ids of its character.
#include "engine/chinese/phrases/search.h"

#include <algorithm>
#include <bitset>
#include <cstring>

#include "engine/chinese/database/phrase_records.h"
#include "engine/chinese/database/pids.h"
#include "engine/chinese/phrases/match.h"
#include "engine/chinese/phrases/names.h"
#include "engine/chinese/phrases/score.h"
#include "engine/chinese/spelling/spell.h"
#include "engine/chinese/state/sel_list.h"

namespace {

constexpr uint32_t kMaxIds = 8;  // stroke ids of a reading, readings of a stroke id
constexpr uint32_t kExactExponent = 3;

uint8_t SourceOf(uint32_t slot) {
  return static_cast<uint8_t>(slot << 4 | (slot == 0 ? kCpFromDatabase : kCpFromCategory));
}

// Tests one more character.
bool Take(const RN5CPPhraseSearch& search, uint32_t position, uint16_t pid, RN5CPPhraseFound* found) {
  RN5CPFit best = kCpNoFit;
  found->pids[position] = found->ids[position] = pid;
  found->tones[position] = 0;
  if (search.filter.strokeIds == 0) {
    best = RN5_CP_FilterID(search, position, pid, &found->tones[position]);
  } else {
    uint16_t ids[kMaxIds];
    const uint32_t count = search.strokeIds.find(pid, ids, kMaxIds);
    for (uint32_t i = 0; i < count && best != kCpFits; ++i) {
      const RN5CPFit fit = RN5_CP_FilterID(search, position, ids[i], &found->tones[position]);
      if (fit <= best) continue;
      best = fit;
      found->ids[position] = ids[i];
    }
  }
  found->fits = (found->fits & ~(1u << position)) | (best == kCpFits ? 1u << position : 0);
  return best != kCpNoFit;
}

// A character that people write in several orders has several ids in a run: the first one stands for all.
bool StandsInRun(const RN5CPPhraseSearch& search, uint16_t pid, uint32_t start, uint32_t id) {
  uint16_t ids[kMaxIds];
  const uint32_t count = search.strokeIds.find(pid, ids, kMaxIds);
  return std::any_of(ids, ids + count, [=](uint16_t other) { return other >= start && other < id; });
}

// Calls `use(pid)` for each reading that the first position allows, until it returns false.
template <typename Use>
void ForEachFirst(const RN5CPPhraseSearch& search, const Use& use) {
  const RN5CPFilterPosition& first = search.filter.positions[0];
  const uint8_t wanted = search.tonesAt(0);
  const RN5CPIdMap toPid(search.ling, search.filter.slot, kCpStrokeToPid);
  for (uint32_t i = 0; i < first.count; ++i) {
    const RN5CPPidRange& range = first.ranges[i];
    const uint32_t end = wanted != 0 && wanted != kCpAllTones ? range.exactEnd : range.partialEnd;
    for (uint32_t id = range.start; id < end; ++id) {
      if (search.filter.strokeIds == 0) {
        if (!use(static_cast<uint16_t>(id))) return;
        continue;
      }
      uint16_t pids[kMaxIds];
      const uint32_t count = toPid.find(static_cast<uint16_t>(id), pids, kMaxIds);
      for (uint32_t p = 0; p < count; ++p) {
        if (!StandsInRun(search, pids[p], range.start, id) && !use(pids[p])) return;
      }
    }
  }
}

// Adds a phrase, or notes that there is one. False when the search may end.
bool Report(const RN5CPPhraseSearch& search, const RN5CPPhraseFound& found, uint32_t frequency) {
  if (search.matched != nullptr) {
    *search.matched = true;
    return false;
  }
  const uint32_t level = RN5_CP_MatchLevel(found);
  bool reject = false;
  uint16_t score = 0;
  if (search.spell != nullptr) {
    score = RN5_CP_EncodeFreq(search.ling, &search.filter, search.spell, found.pids, found.length, frequency, false,
                              false, &reject);
  } else {
    const uint32_t exponent = search.filter.strokeIds != 0 ? level : level == 3 ? kExactExponent : 0;
    score = RN5_CP_ScorePhrase(static_cast<int32_t>(frequency), exponent, false, search.filter.contextLength,
                               found.length, search.filter.length, search.db().priority);
  }
  if (reject || RN5_CP_RefuseScore(search.list, score)) return true;
  RN5CPSelItem item = {};
  item.score = score;
  for (uint32_t i = 0; i < found.length; ++i) {
    item.chars[i] = RN5_CP_PidToChar(search.ling, search.filter.slot, found.pids[i]);
    item.pids[i] = found.ids[i];
  }
  item.length = static_cast<uint8_t>(found.length);
  item.source = SourceOf(search.filter.slot);
  item.rank = static_cast<uint8_t>(frequency);
  RN5_CP_CopySearchedSpell(search, found, &item);
  RN5_CP_AddSelItem(search.list, item);
  return true;
}

void SearchCharacters(const RN5CPPhraseSearch& search) {
  ForEachFirst(search, [&](uint16_t pid) {
    RN5CPPhraseFound found = {};
    found.length = 1;
    if (!Take(search, 0, pid, &found)) return true;
    return Report(search, found, RN5_CP_FreqLookup(search.ling, search.filter.slot, pid));
  });
}

// Ids of one position are characters already: the first reading of each is the most frequent one.
void SearchCharactersById(const RN5CPPhraseSearch& search) {
  const RN5CPLingInfo* ling = search.ling;
  const uint32_t slot = search.filter.slot;
  const RN5CPFilterPosition& allowed = search.filter.positions[0];
  const RN5CPIdMap toPid(ling, slot, kCpStrokeToPid);
  for (uint32_t i = 0; i < allowed.count; ++i) {
    for (uint32_t id = allowed.ranges[i].start; id < allowed.ranges[i].partialEnd; ++id) {
      RN5CPPhraseFound found = {};
      found.length = 1;
      found.ids[0] = static_cast<uint16_t>(id);
      found.fits = id < allowed.ranges[i].exactEnd;
      if (toPid.find(found.ids[0], found.pids, 1) == 0) continue;
      if (found.pids[0] >= search.db().totalPids && ling->stroke.offersComponents == 0) continue;
      if (!Report(search, found, RN5_CP_FreqLookup(ling, slot, found.pids[0]))) return;
    }
  }
}

// Where the second readings begin and end that any range allows; stroke ids say nothing about them.
RN5CPPidRange BoundsOfSecond(const RN5CPPhraseFilter& filter) {
  if (filter.strokeIds != 0) return {0, kCpNoPid, kCpNoPid};
  RN5CPPidRange bounds = {kCpNoPid, 0, 0};
  for (uint32_t i = 0; i < filter.positions[1].count; ++i) {
    bounds.start = std::min(bounds.start, filter.positions[1].ranges[i].start);
    bounds.partialEnd = std::max(bounds.partialEnd, filter.positions[1].ranges[i].partialEnd);
  }
  return bounds;
}

// Whether a longer phrase fits from its third reading up to `end`.
bool TakeRest(const RN5CPPhraseSearch& search, const RN5CPPhraseEntries& entries, uint32_t number, uint32_t end,
              RN5CPPhraseFound* found) {
  uint32_t position = 2;
  while (position < end && Take(search, position, entries.pid(number, position), found)) ++position;
  return position >= end;
}

// What a phrase has behind the positions that were looked for.
void TakeAnyRest(const RN5CPPhraseSearch& search, const RN5CPPhraseEntries& entries, uint32_t number,
                 RN5CPPhraseFound* found) {
  found->length = entries.length;
  for (uint32_t i = search.filter.length; i < entries.length; ++i) {
    found->pids[i] = found->ids[i] = entries.pid(number, i);
    if (search.filter.strokeIds == 0) continue;
    found->ids[i] = kCpNoPid;
    search.strokeIds.find(found->pids[i], &found->ids[i], 1);
  }
}

// Phrases under a record that are longer than the positions.
bool ReportLonger(const RN5CPPhraseSearch& search, const RN5CPPhraseRecord& record, RN5CPPhraseFound found) {
  const uint32_t positions = search.filter.length;
  for (uint32_t length = positions + 1; length <= kCpMaxDbPhrase; ++length) {
    const RN5CPPhraseEntries entries = record.entriesOf(length);
    for (uint32_t e = 0; e < entries.count; ++e) {
      if (!TakeRest(search, entries, e, positions, &found)) continue;
      TakeAnyRest(search, entries, e, &found);
      if (!Report(search, found, entries.frequency(e))) return false;
    }
  }
  return true;
}

// Whether a record has phrases of the length that is looked for. Most don't, so this comes before any test of theirs.
bool HasWantedLength(const RN5CPPhraseFilter& filter, const RN5CPPhraseRecord& record) {
  if (filter.goesOn != 0) return record.lengths >> (filter.length + 1 - kCpMinLongPhrase) != 0;
  return filter.length == 2 ? record.hasPair : (record.lengths >> (filter.length - kCpMinLongPhrase) & 1) != 0;
}

// The phrases under a record whose first two readings fit. False when the search may end.
bool SearchRecord(const RN5CPPhraseSearch& search, const RN5CPPhraseRecord& record, RN5CPPhraseFound* found) {
  const uint32_t length = search.filter.length;
  if (search.filter.goesOn != 0) return ReportLonger(search, record, *found);
  if (length == 2) return Report(search, *found, record.pairFrequency);
  const RN5CPPhraseEntries entries = record.entriesOf(length);
  for (uint32_t e = 0; e < entries.count; ++e) {
    if (TakeRest(search, entries, e, length, found) && !Report(search, *found, entries.frequency(e))) return false;
  }
  return true;
}

// Calls `use(record, place)` for the records under a first reading that have a second one within bounds, until it
// returns false.
template <typename Use>
bool ForEachRecord(const RN5CPPhraseSearch& search, uint16_t first, const RN5CPPidRange& second, const Use& use) {
  RN5CPPhraseRecords records(search.ling, search.filter.slot, first);
  RN5CPPhraseRecord record;
  for (uint32_t place = records.place(); records.next(&record) && record.second < second.partialEnd;
       place = records.place()) {
    if (record.second >= second.start && !use(record, place)) return false;
  }
  return true;
}

// ---- Pairs of syllables ----
//
// Every key press searches all beginnings of the input, and most of them were there before the key. Looking through
// the records of each character that the first syllable may be takes far longer than testing the few that fit: their
// places are kept.

bool SamePosition(const RN5CPFilterPosition& a, const RN5CPFilterPosition& b) {
  return a.count == b.count && std::memcmp(a.ranges, b.ranges, a.count * sizeof(RN5CPPidRange)) == 0;
}

bool IsPairOf(const RN5CPPhraseSearch& search, const RN5CPKnownPair& pair) {
  return pair.slot == search.filter.slot && pair.tones[0] == search.tonesAt(0) && pair.tones[1] == search.tonesAt(1) &&
         SamePosition(pair.positions[0], search.filter.positions[0]) &&
         SamePosition(pair.positions[1], search.filter.positions[1]);
}

// The pair that a search begins with, while none of its places is overwritten.
const RN5CPKnownPair* FindPair(const RN5CPPhraseSearch& search) {
  const RN5CPKnownPairs& known = search.ling->knownPairs;
  const RN5CPKnownPair* end = known.pairs + std::min(known.pairsMade, kCpKnownPairs);
  const RN5CPKnownPair* pair = std::find_if(known.pairs, end, [&](const RN5CPKnownPair& p) {
    return known.placesMade - p.firstPlace <= kCpPhrasePlaces && IsPairOf(search, p);
  });
  return pair != end ? pair : nullptr;
}

// Null when there are more places than room.
const RN5CPKnownPair* MakePair(const RN5CPPhraseSearch& search) {
  RN5CPKnownPairs& known = search.ling->knownPairs;
  RN5CPKnownPair& pair = known.pairs[known.pairsMade++ % kCpKnownPairs];
  std::copy_n(search.filter.positions, 2, pair.positions);
  pair.tones[0] = search.tonesAt(0);
  pair.tones[1] = search.tonesAt(1);
  pair.slot = search.filter.slot;
  pair.firstPlace = known.placesMade;
  const RN5CPPidRange second = BoundsOfSecond(search.filter);
  RN5CPPhraseFound found = {};
  ForEachFirst(search, [&](uint16_t first) {
    return ForEachRecord(search, first, second, [&](const RN5CPPhraseRecord& record, uint32_t place) {
      if (Take(search, 1, record.second, &found)) known.places[known.placesMade++ % kCpPhrasePlaces] = {place, first};
      return true;
    });
  });
  pair.placeCount = known.placesMade - pair.firstPlace;
  return pair.placeCount <= kCpPhrasePlaces ? &pair : nullptr;
}

void SearchPair(const RN5CPPhraseSearch& search, const RN5CPKnownPair& pair, RN5CPPhraseFound* found) {
  const RN5CPKnownPairs& known = search.ling->knownPairs;
  for (uint32_t i = 0; i < pair.placeCount; ++i) {
    const RN5CPPhrasePlace& place = known.places[(pair.firstPlace + i) % kCpPhrasePlaces];
    RN5CPPhraseRecords records(search.ling, search.filter.slot, place);
    RN5CPPhraseRecord record;
    if (!records.next(&record) || !HasWantedLength(search.filter, record)) continue;
    if (!Take(search, 0, place.first, found) || !Take(search, 1, record.second, found)) continue;
    if (!SearchRecord(search, record, found)) return;
  }
}

void SearchPhrases(const RN5CPPhraseSearch& search) {
  RN5CPPhraseFound found = {};  // for all: each position is taken anew
  found.length = search.filter.length;
  if (search.spell != nullptr) {  // else nobody is typing it
    const RN5CPKnownPair* pair = FindPair(search);
    if (pair == nullptr) pair = MakePair(search);
    if (pair != nullptr) return SearchPair(search, *pair, &found);
  }
  const RN5CPPidRange second = BoundsOfSecond(search.filter);
  std::bitset<0x10000> refused;  // the same second readings stand under many first ones
  ForEachFirst(search, [&](uint16_t first) {
    if (!Take(search, 0, first, &found)) return true;
    return ForEachRecord(search, first, second, [&](const RN5CPPhraseRecord& record, uint32_t) {
      if (refused[record.second] || !HasWantedLength(search.filter, record)) return true;
      refused[record.second] = !Take(search, 1, record.second, &found);
      return refused[record.second] || SearchRecord(search, record, &found);
    });
  });
}

void AddContinuation(const RN5CPPhraseSearch& search, const uint16_t* pids, uint32_t length, uint32_t frequency) {
  RN5CPSelItem item = {};
  item.score = RN5_CP_ScorePhrase(static_cast<int32_t>(frequency), 0, false, search.filter.contextLength, length,
                                  search.filter.length, search.db().priority);
  for (uint32_t i = 0; i < length; ++i) {
    item.pids[i] = pids[i];
    item.chars[i] = RN5_CP_PidToChar(search.ling, search.filter.slot, pids[i]);
    if (search.filter.strokeIds != 0) search.strokeIds.find(pids[i], &item.pids[i], 1);
  }
  item.length = static_cast<uint8_t>(length);
  item.source = static_cast<uint8_t>(search.filter.slot << 4 | kCpSpecial);
  item.rank = static_cast<uint8_t>(frequency);
  RN5_CP_AddSelItem(search.list, item);
}

// The phrases of one length under a record.
void ContinueWith(const RN5CPPhraseSearch& search, uint16_t first, const RN5CPPhraseRecord& record, uint32_t length) {
  const uint32_t known = search.filter.contextLength;
  const RN5CPPhraseEntries entries = record.entriesOf(length);
  RN5CPPhraseFound found = {};
  for (uint32_t e = 0; e < entries.count; ++e) {
    if (!TakeRest(search, entries, e, known, &found)) continue;
    uint16_t pids[kCpMaxDbPhrase] = {first, record.second};
    for (uint32_t i = 2; i < length; ++i) pids[i] = entries.pid(e, i);
    AddContinuation(search, pids + known, length - known, entries.frequency(e));
  }
}

// What may follow the known characters.
void SearchContinuations(const RN5CPPhraseSearch& search) {
  const uint32_t known = search.filter.contextLength;
  ForEachFirst(search, [&](uint16_t first) {
    RN5CPPhraseFound found = {};
    RN5CPPhraseRecords records(search.ling, search.filter.slot, first);
    for (RN5CPPhraseRecord record; records.next(&record);) {
      if (known > 1 && !Take(search, 1, record.second, &found)) continue;
      if (known == 1 && record.hasPair) AddContinuation(search, &record.second, 1, record.pairFrequency);
      for (uint32_t length = std::max(known + 1, kCpMinLongPhrase); length <= kCpMaxDbPhrase; ++length) {
        ContinueWith(search, first, record, length);
      }
    }
    return true;
  });
}

}  // namespace

void RN5_CP_GetLdbPhrases(RN5CPLingInfo* ling, const RN5CPPhraseFilter* filter, const RN5CPSpellInfo* spell,
                          const uint8_t* tones, bool* matched, RN5CPSelList* list) {
  if (filter->contextLength >= kCpMaxDbPhrase || filter->length > kCpMaxDbPhrase || filter->length == 0) return;
  const RN5CPPhraseSearch search = {ling, *filter, spell, tones, matched, list};
  if (filter->contextLength != 0) {
    if (list != nullptr) SearchContinuations(search);
  } else if (filter->length == 1) {
    if (HasOption(ling, kCpOptionNameInput) && matched == nullptr) RN5_CP_FindNameMatch(search);
    if (filter->strokeIds != 0) return SearchCharactersById(search);
    SearchCharacters(search);
  } else {
    SearchPhrases(search);
  }
}
