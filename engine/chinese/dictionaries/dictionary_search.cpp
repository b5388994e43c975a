// Phrases of a dictionary that fit a filter.
//
// The first id of a phrase names its zone, and zones are sorted: a search reads only what begins as the filter's first
// position does.
#include "engine/chinese/dictionaries/dictionary_search.h"

#include <algorithm>

#include "engine/chinese/database/chars.h"
#include "engine/chinese/database/pids.h"
#include "engine/chinese/dictionaries/entries.h"
#include "engine/chinese/phrases/match.h"
#include "engine/chinese/phrases/score.h"
#include "engine/chinese/state/sel_list.h"

namespace {

// Searches a dictionary and lists the fitting phrases with a score. RN5_CP_GetUdbPhrases takes the
// id ranges of the filter's first position in turn; ScanRange reads the zones of a range,
// TestEntry checks each phrase it is given, and Report lists it or, when only existence is asked,
// sets a flag. False from these three ends the whole search. Stroke searches leave a mark in the
// dictionary from which a later one can go on. Separately, _RN5_CP_CangjieMergeUdb copies the
// user's frequencies into Cangjie candidates.
constexpr uint32_t kExactExponent = 3;
constexpr uint32_t kNameBonus = 256;
constexpr uint32_t kMakerFirst = 0xFF00;

// What goes on behind the characters that were looked for counts as a partial match.
uint8_t SourceOf(const RN5CPDictionaryEntry& entry, bool maker, bool partial) {
  const bool known = entry.type != kCpEntryLearned && entry.type != kCpEntryUserAdded;
  if (partial) return maker || known ? kCpSpecial : kCpFromUserPartial;
  if (maker) return kCpFromMaker;
  return known ? kCpFromUser : entry.type == kCpEntryLearned ? kCpFromSelection : kCpFromUserAdded;
}

uint32_t FrequencyOf(const RN5CPPhraseSearch& search, const RN5CPDictionaryEntry& entry, bool maker) {
  const RN5CPLingInfo* ling = search.ling;
  // Only the low byte still tells such phrases apart: frequencies 0x0305 and 5 both become 0xFF05.
  if (maker && ling->mdbPriority != 0) return entry.frequency | kMakerFirst;
  const bool name = HasOption(ling, kCpOptionNameInput) && entry.count == 1 && search.filter.length == 1 &&
                    IsCommonNameCharacter(ling, entry.ids[0]);
  return entry.frequency + (name ? kNameBonus : 0);
}

// Adds the phrase, or notes that there is one. False when the search may end.
bool Report(const RN5CPPhraseSearch& search, const RN5CPDictionaryEntry& entry, const RN5CPPhraseFound& found,
            bool maker) {
  // Only existence is asked: the first phrase that passes TestEntry settles it, without a score or
  // a rejection by spelling.
  if (search.matched != nullptr) {
    *search.matched = true;
    return false;
  }
  const RN5CPPhraseFilter& filter = search.filter;
  const uint32_t known = filter.contextLength;
  // At least 1, as TestEntry drops phrases no longer than the context. Of 4 ids behind a context
  // of 2, the item gets the last 2.
  const uint32_t length = entry.count - known;
  const uint32_t frequency = FrequencyOf(search, entry, maker);
  bool reject = false;
  RN5CPSelItem item = {};
  if (search.spell != nullptr) {
    item.score = RN5_CP_EncodeFreq(search.ling, &filter, search.spell, entry.ids, entry.count, frequency, !maker, maker,
                                   &reject);
  } else {
    const uint32_t level = RN5_CP_MatchLevel(found);
    // Strokes use the match level as it is; for sounds, only level 3 gives an exponent. Behind a
    // context it is 0 for both.
    const uint32_t exponent = filter.strokeIds != 0 ? level : level == 3 ? kExactExponent : 0;
    item.score = RN5_CP_ScorePhrase(static_cast<int32_t>(frequency), known != 0 ? 0 : exponent, true, known, length,
                                    filter.length, search.db().priority);
  }
  if (reject) return true;
  std::copy_n(entry.ids + known, length, item.pids);
  RN5_CP_IdsToChars(search.ling, 0, item.pids, length, filter.strokeIds != 0, item.chars);
  item.length = static_cast<uint8_t>(length);
  item.source = SourceOf(entry, maker, known != 0 || entry.count > filter.length);
  // The stored frequency, without bonus or priority, capped: 300 becomes 255.
  item.rank = static_cast<uint8_t>(std::min<uint32_t>(entry.frequency, 0xFF));
  RN5_CP_CopySearchedSpell(search, found, &item);
  RN5_CP_AddSelItem(search.list, item);
  return true;
}

// Phrases that go on are wanted behind a context, and where nothing of the input stands behind the spelling.
bool MayGoOn(const RN5CPPhraseSearch& search) {
  const RN5CPSpellInfo* spell = search.spell;
  return search.filter.contextLength != 0 || (spell != nullptr && spell->coversInput != 0 && spell->followed == 0);
}

bool TestEntry(const RN5CPPhraseSearch& search, const RN5CPDictionaryEntry& entry, bool maker) {
  const RN5CPPhraseFilter& filter = search.filter;
  if (entry.count < filter.length || entry.count <= filter.contextLength) return true;
  // For a filter of 2 ids, a phrase of 3 passes only if MayGoOn agrees. With goesOn set, a phrase
  // of 2 is refused and one of 3 passes without asking.
  if (filter.goesOn != 0 ? entry.count == filter.length : entry.count > filter.length && !MayGoOn(search)) return true;
  if (filter.strokeIds != 0 && entry.count == 1 && search.ling->stroke.offersComponents == 0 &&
      RN5_CP_IsComponentStrokeId(search.ling, 0, entry.ids[0])) {
    return true;
  }
  RN5CPPhraseFound found = {};
  found.length = entry.count;
  // Ids behind the filter's length aren't compared. A position that fits less than fully keeps the
  // phrase but leaves its bit in fits at 0.
  for (uint32_t i = 0; i < filter.length; ++i) {
    const RN5CPFit fit = RN5_CP_FilterID(search, i, entry.ids[i], &found.tones[i]);
    if (fit == kCpNoFit) return true;
    if (fit == kCpFits) found.fits |= 1u << i;
  }
  return Report(search, entry, found, maker);
}

// The phrases of a zone, or those that the last stroke search had not passed yet.
RN5CPDictionaryZone PhrasesFrom(const RN5CPPhraseSearch& search, const RN5CPUdbInfo& dictionary, uint32_t zone,
                                uint16_t id) {
  // The mark points at the first phrase whose id isn't below the bound. As ids rise within a zone,
  // a search from the same or a higher id misses nothing by starting there: a bound of 40 serves
  // id 45, but id 35 needs the zone from its start.
  const uint16_t bound = dictionary.strokeScanBound;
  if (search.filter.strokeIds != 0 && bound != kCpNoStrokeScan && bound <= id &&
      RN5_CP_DictionaryZoneOf(search.ling, bound, true) == zone) {
    return {dictionary, dictionary.strokeScanStart, dictionary.strokeScanCount};
  }
  return {dictionary, zone};
}

// Phrases whose first id lies in a range. False when the search may end.
bool ScanRange(const RN5CPPhraseSearch& search, RN5CPUdbInfo* dictionary, const RN5CPPidRange& range) {
  if (range.start >= range.partialEnd) return true;
  const bool maker = dictionary == &search.ling->mdb;
  const bool strokes = search.filter.strokeIds != 0;
  const uint32_t firstZone = RN5_CP_DictionaryZoneOf(search.ling, range.start, strokes);
  // partialEnd itself is outside the range: 100 to 120 ends in the zone of 119.
  const uint32_t lastZone = RN5_CP_DictionaryZoneOf(search.ling, static_cast<uint16_t>(range.partialEnd - 1), strokes);
  if (lastZone == kCpDictionaryZones) return true;
  for (uint32_t zone = firstZone; zone <= lastZone; ++zone) {
    RN5CPDictionaryZone phrases = PhrasesFrom(search, *dictionary, zone, range.start);
    bool reached = zone != firstZone;
    for (RN5CPDictionaryEntry entry; phrases.next(&entry);) {
      if (entry.ids[0] < range.start) continue;
      // Marks the first phrase not below the range, even one beyond its end. left() no longer
      // counts the phrase just read, hence the 1: the third of 10 saves 8.
      if (strokes && !reached) {
        dictionary->strokeScanStart = static_cast<uint16_t>(phrases.offset());
        dictionary->strokeScanCount = static_cast<uint16_t>(phrases.left() + 1);
        dictionary->strokeScanBound = range.start;
      }
      reached = true;
      // Ids are sorted, so nothing later in this zone or the next ones can fit.
      if (entry.ids[0] >= range.partialEnd) return true;
      if (!TestEntry(search, entry, maker)) return false;
    }
  }
  return true;
}

}  // namespace

// Never sets matched to false, so the caller has to clear it before the search.
void RN5_CP_GetUdbPhrases(RN5CPLingInfo* ling, RN5CPUdbInfo* dictionary, const RN5CPPhraseFilter* filter,
                          const RN5CPSpellInfo* spell, const uint8_t* tones, bool* matched, RN5CPSelList* list) {
  if (dictionary->buffer == nullptr || filter->slot != 0 || filter->length == 0) return;
  if (filter->length > kCpFilterPositions || filter->contextLength >= kCpFilterPositions) return;
  const RN5CPPhraseSearch search = {ling, *filter, spell, tones, matched, list};
  const RN5CPFilterPosition& first = filter->positions[0];
  for (uint32_t i = 0; i < first.count; ++i) {
    if (!ScanRange(search, dictionary, first.ranges[i])) return;
  }
}

void _RN5_CP_CangjieMergeUdb(const RN5CPLingInfo* ling, RN5CPCangjieCandidate* candidates, uint32_t count) {
  if (ling->udb.buffer == nullptr) return;
  for (uint32_t zone = kCpPhoneticZones; zone < kCpDictionaryZones; ++zone) {
    RN5CPDictionaryZone phrases(ling->udb, zone);
    for (RN5CPDictionaryEntry entry; phrases.next(&entry);) {
      const uint16_t id = entry.ids[0];
      if (entry.count != 1 || RN5_CP_IsComponentStrokeId(ling, 0, id)) continue;
      // A character may have several codes.
      RN5CPCangjieCandidate* end = candidates + count;
      // Needs the candidates sorted by stroke id. With ids 5, 9, 9, 12 and a phrase of id 9 it
      // finds the second, and the loop sets both scores. Candidates without such a phrase keep
      // theirs.
      RN5CPCangjieCandidate* found = std::partition_point(
          candidates, end, [&](const RN5CPCangjieCandidate& candidate) { return candidate.strokeId < id; });
      for (; found != end && found->strokeId == id; ++found) found->score = entry.frequency;
    }
  }
}
