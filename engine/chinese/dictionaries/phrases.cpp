// Whole phrases of the dictionaries: adding them with their spelling, deleting them, listing them.
#include <algorithm>

#include "engine/chinese/database/chars.h"
#include "engine/chinese/database/pids.h"
#include "engine/chinese/dictionaries/dictionary.h"
#include "engine/chinese/dictionaries/edit.h"
#include "engine/chinese/spelling/spell.h"

namespace {

// ---- Adding ----

// One syllable for each character; a tone or a delimiter only in front of another syllable.
bool SpellsCharacters(const RN5CPSpell& spell, uint32_t characters) {
  // As the first code starts a syllable, `letters` and `most` are set before a code from inside
  // one is counted.
  if (spell.count == 0 || !IsSyllableStart(spell.codes[0])) return false;
  uint32_t syllables = 0;
  uint32_t letters = 0;
  uint32_t most = 0;
  for (uint32_t i = 0; i < spell.count; ++i) {
    const uint8_t code = spell.codes[i];
    if (IsSyllableStart(code)) {
      ++syllables;
      letters = 1;
      most = IsBopomofoStart(code) ? kCpBopomofoSyllable : kCpPinyinSyllable;
    } else if (IsPinyinInside(code) || IsBopomofoInside(code)) {
      // The start counts as the first letter, so `most` limits the whole syllable.
      if (++letters > most) return false;
    } else if ((!IsToneCode(code) && code != kCpDelimiter) || i + 1 == spell.count ||
               !IsSyllableStart(spell.codes[i + 1])) {
      return false;
    }
  }
  // "Ni'Hao" has two starts and fits two characters, but not three.
  return syllables == characters;
}

// The codes of an external spelling, double pinyin spelled out. False for one that doesn't fit the characters.
bool ToCodes(const RN5CPLingInfo* ling, const RN5CPExternalSpell& external, uint32_t characters, RN5CPSpell* spell) {
  // The count is checked before the loop, which fills the fixed array of `spell`.
  if (!IsPhonetic(ling->inputMode) || external.count > kCpMaxSpell) return false;
  spell->count = external.count;
  for (uint32_t i = 0; i < external.count; ++i) {
    spell->codes[i] = RN5_CP_ExternalSpellCodeToInternal(ling, external.symbols[i]);
  }
  if (ling->inputMode == kCpDoublePinyin) {
    // A copy, because `spell` takes the result while the keys are still being read.
    const RN5CPSpell keys = *spell;
    if (!RN5_CP_IsValidDoublePinyin(keys.codes, keys.count, true) ||
        !RN5_CP_DoublePinyinInternalSpellToPinyinSpell(keys.codes, keys.count, spell)) {
      return false;
    }
  }
  // Checked last, since it counts the starts and letters of full syllables, which double pinyin
  // keys don't show until they are spelled out.
  return SpellsCharacters(*spell, characters);
}

RN5Status AddPhrase(RN5CPLingInfo* ling, RN5CPUdbInfo* dictionary, const RN5CPPhrase* phrase,
                    const RN5CPExternalSpell* external, bool force) {
  if (!IsReady(ling)) return kRn5NotInitialised;
  if (dictionary->buffer == nullptr) return kRn5NotAttached;
  // The upper limit also protects the id arrays below, which have room for kCpMaxDictPhrase
  // characters.
  if (phrase == nullptr || phrase->count == 0 || phrase->count > kCpMaxDictPhrase) return kRn5OutOfRange;
  // Stays empty when the caller gives no spelling or one without symbols.
  RN5CPSpell spell = {};
  if (external != nullptr && external->count != 0 && !ToCodes(ling, *external, phrase->count, &spell)) {
    return kRn5OutOfRange;
  }

  const RN5CPLdbSlot& db = *ling->slots[0];
  const bool strokes = db.tables.stroke != 0;
  uint16_t pids[kCpMaxDictPhrase];
  uint16_t strokeIds[kCpMaxDictPhrase];
  // Both lists of ids are made before anything is stored, so a failure here leaves the dictionary
  // as it was.
  if (const RN5Status status = RN5_CP_CharsWithSpellToIds(ling, phrase->chars, phrase->count, spell.codes, spell.count,
                                                          pids, strokes ? strokeIds : nullptr)) {
    return status;
  }
  // Phonetic and stroke ids make separate records. Both are tried even if the first is stored, and
  // one success is enough. The frequency of 0 makes it count as a use: in the user's dictionary a
  // phrase that is there already becomes more frequent.
  bool stored = false;
  if (HasPhoneticTable(db)) {
    stored |=
        RN5_CP_UdbUsePhrase(ling, dictionary, pids, phrase->count, PhoneticIdKind(ling), kCpFromUserAdded, 0, force);
  }
  if (strokes) {
    stored |= RN5_CP_UdbUsePhrase(ling, dictionary, strokeIds, phrase->count, kCpStrokeIds, kCpFromUserAdded, 0, force);
  }
  if (stored) return kRn5Ok;
  // A record needs more free bytes than its length: three characters take 9 bytes, so with 9 free
  // there is no room. Only the mdb reports this, as the other dictionary makes room by evicting
  // phrases.
  const bool full = HeadOf(*dictionary).freeBytes <= kCpEntryHead + 2u * phrase->count;
  return dictionary == &ling->mdb && full ? kRn5DictionaryFull : kRn5PhraseNotAdded;
}

// ---- Deleting ----

RN5Status DeletePhrase(RN5CPLingInfo* ling, RN5CPUdbInfo* dictionary, const RN5CPPhrase* phrase) {
  if (!IsReady(ling)) return kRn5NotInitialised;
  if (dictionary->buffer == nullptr) return kRn5NotAttached;
  if (phrase == nullptr || phrase->count == 0) return kRn5OutOfRange;
  if (RN5_CP_CharToPids(ling, 0, phrase->chars[0]).count == 0) return kRn5NothingDeleted;

  // Works on a copy of the head, so returning without RN5_CP_FinishEdit when nothing matched
  // writes nothing.
  RN5CPDictionaryEdit edit = RN5_CP_BeginEdit(ling, *dictionary);
  uint32_t deleted = 0;
  // The same characters may be stored under several readings and as strokes, so every zone is
  // searched and characters are compared, not ids.
  for (uint32_t zone = 0; zone < kCpDictionaryZones; ++zone) {
    RN5CPDictionaryZone phrases(*dictionary, zone);
    for (RN5CPDictionaryEntry entry; phrases.next(&entry);) {
      // The type has two bits, so 3 can be read although no such type exists. Equal counts also
      // keep the comparison below within both arrays, whatever length the caller gives.
      if (entry.count != phrase->count || entry.type > kCpEntryUserAdded) continue;
      uint16_t chars[kCpMaxDictPhrase];
      RN5_CP_IdsToChars(ling, 0, entry.ids, entry.count, zone >= kCpPhoneticZones, chars);
      if (!std::equal(chars, chars + entry.count, phrase->chars)) continue;
      // The walk has already moved past this record and holds its own count of phrases left, so
      // freeing it doesn't disturb the search.
      RN5_CP_FreeEntry(&edit, zone, phrases.offset(), entry);
      ++deleted;
    }
  }
  if (deleted == 0) return kRn5NothingDeleted;
  // Goes up by records, not by calls: two readings and one stroke record add 3. This is what makes
  // the builders and a running listing notice the change.
  edit.head.updateCounter = edit.head.updateCounter + deleted;
  RN5_CP_FinishEdit(&edit);
  dictionary->strokeScanBound = kCpNoStrokeScan;
  return kRn5Ok;
}

// ---- Listing ----

RN5Status CheckListing(const RN5CPLingInfo* ling, uint32_t kinds, const void* out) {
  if (!IsReady(ling)) return kRn5NotInitialised;
  if (ling->udb.buffer == nullptr) return kRn5NotAttached;
  // One of the two kinds is enough, and other bits are ignored. Phrases of type kCpEntryKnown
  // can't be listed.
  return out != nullptr && (kinds & (kCpUserAdded | kCpLearned)) != 0 ? kRn5Ok : kRn5OutOfRange;
}

RN5CPListedPhrase StartOfZone(const RN5CPUdbInfo& dictionary, uint32_t zone, uint32_t index) {
  const RN5CPDictionaryHead& head = HeadOf(dictionary);
  // The index is carried over from the zones before, so it counts through the whole list.
  return {head.updateCounter, index, static_cast<uint16_t>(zone), head.zoneStarts[zone], head.zoneCounts[zone]};
}

// In the mode's zones.
RN5CPListedPhrase StartOfList(const RN5CPLingInfo* ling) {
  // A phrase stored by sound and by strokes thus appears once, in the list of the current mode.
  return StartOfZone(ling->udb, IsPhonetic(ling->inputMode) ? 0 : kCpPhoneticZones, 0);
}

// Goes on to the phrase with this index among those of the kinds. Past the last one `at` tells how many there are.
bool GoTo(const RN5CPUdbInfo& dictionary, uint32_t kinds, uint32_t index, RN5CPListedPhrase* at,
          RN5CPDictionaryEntry* entry) {
  const uint32_t end = at->zone < kCpPhoneticZones ? kCpPhoneticZones : kCpDictionaryZones;
  for (;;) {
    // Starts at the zone's beginning or, when a search is resumed, at the phrase found last.
    RN5CPDictionaryZone phrases(dictionary, at->offset, at->count);
    while (phrases.next(entry)) {
      const bool wanted = (entry->type == kCpEntryUserAdded && (kinds & kCpUserAdded) != 0) ||
                          (entry->type == kCpEntryLearned && (kinds & kCpLearned) != 0);
      if (wanted && at->index == index) {
        at->offset = static_cast<uint16_t>(phrases.offset());
        // The phrase itself is counted again, because its record will be read again: at the third
        // of five, 2 are left and 3 are kept. Asking for the same index twice therefore works.
        at->count = static_cast<uint16_t>(phrases.left() + 1);
        return true;
      }
      // Adds 1 for a phrase of the wanted kinds and 0 for the others.
      at->index += wanted;
    }
    // A zone's walk also ends at a record that can't be read; the search then goes on in the next
    // zone.
    if (at->zone + 1u == end) return false;
    *at = StartOfZone(dictionary, at->zone + 1u, at->index);
  }
}

// Phrases are asked for in turn, so the search goes on from the last one. Only a list of both kinds does: a phrase may
// become one of the other kind where it is.
bool FindPhrase(RN5CPLingInfo* ling, uint32_t kinds, uint32_t index, RN5CPDictionaryEntry* entry) {
  RN5CPListedPhrase* last = &ling->udb.listed;
  RN5CPListedPhrase at = StartOfList(ling);
  const bool both = (kinds & kCpUserAdded) != 0 && (kinds & kCpLearned) != 0;
  const bool sameZones = (last->zone < kCpPhoneticZones) == (at.zone < kCpPhoneticZones);
  // After index 7, a search for 8 resumes at that phrase, while one for 3 starts over. A changed
  // counter means the kept offset may no longer fit, and a changed mode means other zones.
  if (both && sameZones && last->updateCounter == at.updateCounter && last->index <= index) at = *last;
  if (!GoTo(ling->udb, kinds, index, &at, entry)) return false;
  // Kept only after a success, so asking past the end doesn't lose the place.
  if (both) *last = at;
  return true;
}

}  // namespace

RN5Status RN5CPUdbAddPhrase(RN5CPLingInfo* ling, const RN5CPPhrase* phrase, const RN5CPExternalSpell* spell,
                            bool force) {
  return AddPhrase(ling, &ling->udb, phrase, spell, force);
}

RN5Status RN5CPMdbAddPhrase(RN5CPLingInfo* ling, const RN5CPPhrase* phrase, const RN5CPExternalSpell* spell,
                            bool force) {
  return AddPhrase(ling, &ling->mdb, phrase, spell, force);
}

RN5Status RN5CPUdbDeletePhrase(RN5CPLingInfo* ling, const RN5CPPhrase* phrase) {
  return DeletePhrase(ling, &ling->udb, phrase);
}

RN5Status RN5CPMdbDeletePhrase(RN5CPLingInfo* ling, const RN5CPPhrase* phrase) {
  return DeletePhrase(ling, &ling->mdb, phrase);
}

RN5Status RN5CPUdbGetPhraseCount(RN5CPLingInfo* ling, uint32_t kinds, uint32_t* count) {
  if (const RN5Status status = CheckListing(ling, kinds, count)) return status;
  RN5CPDictionaryEntry entry;
  RN5CPListedPhrase end = StartOfList(ling);
  // No index gets this high in an area of less than 64 KB, so the walk runs to the end and leaves
  // the total in `end.index`. Its result, false, isn't needed.
  GoTo(ling->udb, kinds, UINT32_MAX, &end, &entry);
  *count = end.index;
  return kRn5Ok;
}

RN5Status RN5CPUdbGetPhrase(RN5CPLingInfo* ling, uint32_t kinds, uint32_t index, RN5CPPhrase* phrase,
                            RN5CPExternalSpell* spell) {
  if (const RN5Status status = CheckListing(ling, kinds, phrase)) return status;
  RN5CPDictionaryEntry entry;
  if (!FindPhrase(ling, kinds, index, &entry)) return kRn5IndexPastEnd;
  const bool phonetic = IsPhonetic(ling->inputMode);
  phrase->count = entry.count;
  RN5_CP_IdsToChars(ling, 0, entry.ids, entry.count, !phonetic, phrase->chars);
  if (spell != nullptr) {
    // Stays empty for strokes, so the caller gets a spelling without symbols.
    RN5CPSpell codes = {};
    if (phonetic) RN5_CP_PidsToTypedSpelling(ling, entry.ids, entry.count, &codes);
    RN5_CP_ToExternalSpellInfo(ling, codes.codes, codes.count, spell);
  }
  const uint32_t counter = RN5_CP_UdbUpdateCounter(ling->udb);
  // Index 0 begins a listing and never warns. If the counter was 40 then and one deleted record
  // makes it 41, the next call returns kRn5DictionaryChanged, though with the phrase filled in. As
  // the new counter is noted, the call after that returns kRn5Ok, so a caller has to act on the
  // first warning.
  const bool changed = index != 0 && counter != ling->udb.enumerationCounter;
  ling->udb.enumerationCounter = counter;
  return changed ? kRn5DictionaryChanged : kRn5Ok;
}
