// The phrases of the user's and the maker's dictionary, read against the input like those of a trie.
//
// A dictionary keeps them by their first sound, and within a sound by their ids. So most of them are passed over: by
// zone when the first letter was not typed, by reading when the first syllable wasn't.
#include "engine/chinese/segments/user_phrases.h"

#include <initializer_list>

#include "engine/chinese/database/pids.h"
#include "engine/chinese/dictionaries/entries.h"

namespace {

constexpr uint32_t kMakerFrequency = 1024;

uint32_t FrequencyOf(const RN5CSWalk& walk, const RN5CPDictionaryEntry& entry, bool maker) {
  if (maker) return kMakerFrequency;
  if (walk.prefixes) return entry.frequency + (entry.type != 0 ? 224u : 0u);
  return entry.frequency + (entry.type == kCpEntryLearned ? 512u : 224u);
}

// Among many candidates a wrong one is easily taken once. A phrase that no database has was meant.
uint32_t TakenOf(const RN5CPDictionaryEntry& entry) {
  return entry.type == kCpEntryKnown && entry.frequency <= kCpTakenOnce ? 0u : entry.frequency;
}

// Whether the first syllable alone agrees with the input as far as it goes.
bool MayBeginWith(const RN5CSWalk& walk, uint16_t pid) {
  RN5CPSpell spell;
  RN5_CP_PidsToTypedSpelling(walk.sbi->ling, &pid, 1, &spell);
  return spell.count != 0 && walk.keys->keys[walk.first].group[spell.codes[0]] != 0;
}

void SearchZone(RN5CSWalk* walk, const RN5CPUdbInfo& dictionary, uint32_t zone, bool maker) {
  const RN5CPLingInfo* ling = walk->sbi->ling;
  RN5CPDictionaryZone phrases(dictionary, zone);
  uint16_t lastPid = kCpNoPid;
  bool fits = false;
  for (RN5CPDictionaryEntry entry; phrases.next(&entry);) {
    if (entry.ids[0] != lastPid) {
      lastPid = entry.ids[0];
      fits = MayBeginWith(*walk, lastPid);
      // All of a zone begin with the same letter; in double pinyin with one of two.
      if (!fits && ling->inputMode != kCpDoublePinyin) return;
    }
    if (!fits) continue;
    walk->wholeOnly = !maker && entry.type == kCpEntryLearned;
    if (walk->wholeOnly && !walk->prefixes && entry.count > walk->count) {
      walk->reached = true;  // a longer span may hold it
      continue;
    }
    walk->taken = maker ? 0 : TakenOf(entry);
    RN5CPSpell spell;
    RN5_CP_PidsToTypedSpelling(ling, entry.ids, entry.count, &spell);
    _RN5_CS_MatchSyllables(walk, spell.codes, spell.count, FrequencyOf(*walk, entry, maker));
  }
}

}  // namespace

void _RN5_CS_SearchUserPhrases(RN5CSWalk* walk) {
  const RN5CPLingInfo* ling = walk->sbi->ling;
  for (const RN5CPUdbInfo* dictionary : {&ling->udb, &ling->mdb}) {
    if (dictionary->buffer == nullptr) continue;
    for (uint32_t zone = 0; zone < kCpPhoneticZones; ++zone)
      SearchZone(walk, *dictionary, zone, dictionary == &ling->mdb);
  }
  walk->wholeOnly = false;
  walk->taken = 0;
}
