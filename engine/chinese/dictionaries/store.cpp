// Learning: a phrase that is used is stored, or becomes more frequent. When room is short the least frequent ones make
// way, and from time to time all frequencies are lowered, so that what was in fashion once doesn't stay on top.
//
// What the database has, too, is kept for how often it was taken: people write hundreds of such phrases a day, and lose
// no more than their place in the lists when they make way. The user's own phrases would be lost themselves. So they
// have half of the area for sure; only when they take more, they make way like the others.
#include <algorithm>
#include <iterator>
#include <utility>

#include "engine/chinese/database/chars.h"
#include "engine/chinese/database/ldb.h"
#include "engine/chinese/database/pids.h"
#include "engine/chinese/dictionaries/dictionary.h"
#include "engine/chinese/dictionaries/edit.h"
#include "engine/chinese/phrases/search.h"
#include "engine/chinese/spelling/spell.h"

namespace {

constexpr uint8_t kNoType = 255;
constexpr uint32_t kMakerFrequency = 60;
constexpr uint32_t kUseBonus = 22;
constexpr uint32_t kUsesBeforeDecay = 1000;
constexpr uint32_t kRepeatsBeforeDecay = 500;
constexpr uint32_t kDecay = 32;         // the part that frequencies lose
constexpr uint32_t kDecayByRoom = 320;  // and what they lose when room is made
constexpr uint32_t kLowestThreshold = 10;
constexpr uint32_t kReserve = 20;  // the part of the area that is kept free

// Tuned on weeks of simulated typing. [own names in `bench/accuracy.sh chinese`, against sentences by their initials]
constexpr uint32_t kOfferedSentence = 30;

uint8_t TypeOfSource(uint32_t source) {
  constexpr uint8_t kTypes[] = {kNoType,         kCpEntryKnown,     kCpEntryKnown,   kCpEntryKnown,   kCpEntryKnown,
                                kCpEntryLearned, kCpEntryUserAdded, kCpEntryLearned, kCpEntryLearned, kCpEntryLearned,
                                kNoType};
  return source < std::size(kTypes) ? kTypes[source] : kNoType;
}

// A sentence that was taken as offered comes again by itself, so it makes way before what the user put together.
uint32_t FirstFrequency(uint8_t type, uint32_t source) {
  constexpr uint32_t kFrequencies[] = {kCpTakenOnce, 60, 400};
  return type == kCpEntryLearned && source == kCpSentence ? kOfferedSentence : kFrequencies[type];
}

uint16_t Lowered(uint32_t value, uint32_t part) {
  return static_cast<uint16_t>(std::max(1u, value - (value + part - 1) / part));
}

// ---- Making room ----

using Which = bool (*)(const RN5CPDictionaryEntry& entry);

bool IsKnown(const RN5CPDictionaryEntry& entry) { return entry.type == kCpEntryKnown; }
bool IsOwn(const RN5CPDictionaryEntry& entry) { return !IsKnown(entry); }
bool IsAny(const RN5CPDictionaryEntry&) { return true; }

// Phrases that only this dictionary has count as if used once more, and those that the user added on purpose twice.
uint32_t WorthOf(const RN5CPDictionaryEntry& entry) {
  const uint32_t uses = entry.frequency + (IsOwn(entry) ? kUseBonus : 0);
  return std::min(entry.type == kCpEntryUserAdded ? 2 * uses + 1 : uses, kCpMaxFrequency);
}

constexpr uint32_t kAboveAll = kCpMaxFrequency + 1;

// What those below a worth take.
uint32_t BytesBelow(const RN5CPUdbInfo& dictionary, Which which, uint32_t worth) {
  uint32_t bytes = 0;
  for (uint32_t zone = 0; zone < kCpDictionaryZones; ++zone) {
    RN5CPDictionaryZone phrases(dictionary, zone);
    for (RN5CPDictionaryEntry entry; phrases.next(&entry);) {
      if (which(entry) && WorthOf(entry) < worth) bytes += entry.length;
    }
  }
  return bytes;
}

// Frees a part of the area and no more: the least used phrases go, and what stays beside them fades a little, so that
// the newest stand above the others. Of those that are used alike any may go; the walk begins in another zone each
// time, so that no sound loses all of its phrases.
void Evict(const RN5CPLingInfo* ling, const RN5CPUdbInfo& dictionary) {
  const uint32_t area = DictionaryAreaSize(dictionary);
  const uint32_t wanted = area / kReserve;
  const Which which = BytesBelow(dictionary, IsOwn, kAboveAll) > area / 2 ? IsAny : IsKnown;
  uint32_t threshold = 0;
  for (uint32_t step = (kCpMaxFrequency + 1) / 2; step != 0; step /= 2) {
    if (BytesBelow(dictionary, which, threshold + step) < wanted) threshold += step;
  }
  const uint32_t below = BytesBelow(dictionary, which, threshold);
  uint32_t missing = wanted > below ? wanted - below : 0;  // to be taken from those at the threshold

  RN5CPDictionaryEdit edit = RN5_CP_BeginEdit(ling, dictionary);
  const uint32_t firstZone = edit.head.updateCounter % kCpDictionaryZones;
  uint32_t least = kCpMaxFrequency;
  for (uint32_t i = 0; i < kCpDictionaryZones; ++i) {
    const uint32_t zone = (firstZone + i) % kCpDictionaryZones;
    RN5CPDictionaryZone phrases(dictionary, zone);
    for (RN5CPDictionaryEntry entry; phrases.next(&entry);) {
      if (!which(entry)) continue;
      const uint32_t worth = WorthOf(entry);
      if (worth > threshold || (worth == threshold && missing == 0)) {
        least = std::min(least, worth);
        RN5_CP_SetEntry(&edit, phrases.offset(), entry, entry.type, Lowered(entry.frequency, kDecayByRoom));
        continue;
      }
      if (worth == threshold) missing -= std::min(missing, entry.length);
      RN5_CP_FreeEntry(&edit, zone, phrases.offset(), entry);
    }
  }
  edit.head.threshold = static_cast<uint16_t>(least);
  RN5_CP_FinishEdit(&edit);
}

void LowerThose(RN5CPDictionaryEdit* edit, Which which) {
  for (uint32_t zone = 0; zone < kCpDictionaryZones; ++zone) {
    RN5CPDictionaryZone phrases(edit->dictionary, zone);
    for (RN5CPDictionaryEntry entry; phrases.next(&entry);) {
      if (which(entry)) RN5_CP_SetEntry(edit, phrases.offset(), entry, entry.type, Lowered(entry.frequency, kDecay));
    }
  }
}

// What is free or makes way before a phrase that the user puts together for the first time. A sentence taken as offered
// is given no more room: the user's names would fade for it.
uint32_t RoomBeforeNewPhrase(const RN5CPUdbInfo& dictionary) {
  const uint32_t first = FirstFrequency(kCpEntryLearned, kCpFromSelection) + kUseBonus;  // its worth
  const uint32_t half = DictionaryAreaSize(dictionary) / 2;
  const uint32_t own = BytesBelow(dictionary, IsOwn, kAboveAll);
  return BytesBelow(dictionary, IsOwn, first) +
         std::max(HeadOf(dictionary).freeBytes + BytesBelow(dictionary, IsKnown, first), half - std::min(own, half));
}

// Most phrases are written once. Beside too many that were written twice, a new one would be the first to make way: the
// user's own fade until it stands high enough among them to stay for some weeks.
void LowerForNewPhrase(const RN5CPLingInfo* ling, const RN5CPUdbInfo& dictionary) {
  while (RoomBeforeNewPhrase(dictionary) < DictionaryAreaSize(dictionary) / 5) {
    RN5CPDictionaryEdit edit = RN5_CP_BeginEdit(ling, dictionary);
    LowerThose(&edit, IsOwn);
    RN5_CP_FinishEdit(&edit);
  }
}

// ---- Using ----

// Where a phrase is, or where it belongs.
struct Place {
  uint32_t offset;
  bool first;  // no phrase of its zone stands before it
  bool found;
  RN5CPDictionaryEntry entry;  // when found
};

Place Locate(const RN5CPUdbInfo& dictionary, uint32_t zone, const uint16_t* ids, uint32_t count) {
  RN5CPDictionaryZone phrases(dictionary, zone);
  Place place = {phrases.end(), true, false, {}};
  while (phrases.next(&place.entry)) {
    const RN5CPDictionaryEntry& entry = place.entry;
    if (!std::lexicographical_compare(entry.ids, entry.ids + entry.count, ids, ids + count)) {
      place.found = std::equal(entry.ids, entry.ids + entry.count, ids, ids + count);
      if (place.found) place.offset = phrases.offset();
      break;
    }
    place.offset = phrases.end();
    place.first = false;
  }
  return place;
}

void Decay(RN5CPDictionaryEdit* edit) {
  LowerThose(edit, IsAny);
  edit->head.threshold = std::max<uint16_t>(Lowered(edit->head.threshold, kDecay), kLowestThreshold);
  edit->head.useCounter = 0;
}

void CountUse(const RN5CPLingInfo* ling, const RN5CPUdbInfo& dictionary, bool existed) {
  RN5CPDictionaryEdit edit = RN5_CP_BeginEdit(ling, dictionary);
  const uint32_t uses = edit.head.useCounter + 1u;
  edit.head.useCounter = static_cast<uint16_t>(uses);
  if (uses >= kUsesBeforeDecay || (existed && uses >= kRepeatsBeforeDecay)) Decay(&edit);
  RN5_CP_FinishEdit(&edit);
}

// A phrase under one spelling.
bool RN5_CP_UdbUsePhrase_Base(RN5CPLingInfo* ling, RN5CPUdbInfo* dictionary, const uint16_t* ids, uint32_t count,
                              RN5CPIdKind kind, uint32_t source, uint32_t frequency, bool force) {
  if (dictionary->buffer == nullptr || count == 0 || count > kCpMaxDictPhrase) return false;
  const uint16_t knownPids = ling->slots[0]->knownPids;
  if (kind != kCpStrokeIds && std::any_of(ids, ids + count, [&](uint16_t id) { return id >= knownPids; })) return false;
  const uint32_t zone = RN5_CP_DictionaryZoneOf(ling, ids[0], kind == kCpStrokeIds);
  if (zone == kCpDictionaryZones) return false;

  uint16_t chars[kCpMaxDictPhrase];
  RN5_CP_IdsToChars(ling, 0, ids, count, kind == kCpStrokeIds, chars);
  const bool known =
      count == 1 || (count <= kCpMaxDbPhrase && RN5_CP_LdbHasPhrase(ling, chars, count, kind == kCpStrokeIds));
  const uint8_t type = known ? uint8_t{kCpEntryKnown} : TypeOfSource(source);
  if (type == kNoType) return false;

  const uint32_t length = kCpEntryHead + 2 * count;
  // Taking phrases over with their frequency is no use of them: it happens with every change of the language.
  const bool isUse = frequency == 0;
  const bool maker = dictionary == &ling->mdb;
  if (maker) {
    if ((known && !force) || HeadOf(*dictionary).freeBytes <= length) return false;
    frequency = kMakerFrequency;
  }
  Place place = Locate(*dictionary, zone, ids, count);
  if (place.found) {
    if (!maker) {
      const uint32_t old = place.entry.frequency;
      const uint32_t raised = frequency == 0 ? old + kUseBonus : std::max(frequency, old);
      const bool added = type == kCpEntryUserAdded && place.entry.type == kCpEntryLearned;
      RN5CPDictionaryEdit edit = RN5_CP_BeginEdit(ling, *dictionary);
      RN5_CP_SetEntry(&edit, place.offset, place.entry, added ? type : place.entry.type,
                      static_cast<uint16_t>(std::min(raised, kCpMaxFrequency)));
      RN5_CP_FinishEdit(&edit);
    }
    if (isUse) CountUse(ling, *dictionary, true);
    return true;
  }

  if (isUse && type == kCpEntryLearned && !maker) LowerForNewPhrase(ling, *dictionary);
  // What is taken over may fill the dictionary: it comes from one that had room for all of it.
  const uint32_t needed = isUse ? DictionaryAreaSize(*dictionary) / kReserve : length + 1;
  if (!maker && HeadOf(*dictionary).freeBytes < needed) {
    Evict(ling, *dictionary);
    place = Locate(*dictionary, zone, ids, count);
  }
  RN5CPDictionaryEntry entry = {length, true, type, 0, static_cast<uint8_t>(count), {}};
  entry.frequency =
      static_cast<uint16_t>(std::min(frequency == 0 ? FirstFrequency(type, source) : frequency, kCpMaxFrequency));
  std::copy_n(ids, count, entry.ids);
  RN5CPDictionaryEdit edit = RN5_CP_BeginEdit(ling, *dictionary);
  if (!RN5_CP_InsertEntry(&edit, zone, place.offset, place.first, entry)) return false;
  RN5_CP_FinishEdit(&edit);
  dictionary->strokeScanBound = kCpNoStrokeScan;
  if (isUse) CountUse(ling, *dictionary, false);
  return true;
}

// ---- Spellings that people mix up ----

// The reading of the same character under the other spelling of the sound, which has one as "ve" and one as "ue"; or
// kCpNoPid.
uint16_t OtherSpelling(RN5CPLingInfo* ling, uint16_t pid) {
  constexpr uint8_t kPairs[2][2][3] = {{{'L', 'v', 'e'}, {'L', 'u', 'e'}}, {{'N', 'v', 'e'}, {'N', 'u', 'e'}}};
  for (const auto& pair : kPairs) {
    for (uint32_t i : {0, 1}) {
      RN5CPPidRange range;
      if (!RN5_CP_SyllableToPidRange(ling, 0, pair[i], 3, false, &range)) continue;
      if (pid < range.start || pid >= range.exactEnd) continue;
      return RN5_CP_SyllableToPidOfChar(ling, 0, RN5_CP_PidToChar(ling, 0, pid), pair[1 - i], 3);
    }
  }
  return kCpNoPid;
}

}  // namespace

bool RN5_CP_UdbUsePhrase(RN5CPLingInfo* ling, RN5CPUdbInfo* dictionary, const uint16_t* ids, uint32_t count,
                         RN5CPIdKind kind, uint32_t source, uint32_t frequency, bool force) {
  constexpr uint32_t kMaxVaried = 3;
  std::pair<uint32_t, uint16_t> varied[kMaxVaried];  // position, the other reading
  uint32_t variedCount = 0;
  if (source == kCpFromUserAdded && kind == kCpPinyinIds && ling->ldbNumber == kCpLdbMainland) {
    for (uint32_t i = 0; i < std::min(count, kCpMaxDictPhrase) && variedCount < kMaxVaried; ++i) {
      if (const uint16_t other = OtherSpelling(ling, ids[i]); other != kCpNoPid) varied[variedCount++] = {i, other};
    }
  }
  if (variedCount == 0) return RN5_CP_UdbUsePhrase_Base(ling, dictionary, ids, count, kind, source, frequency, force);

  for (uint32_t variant = 0; variant < 1u << variedCount; ++variant) {
    uint16_t spelled[kCpMaxDictPhrase];
    std::copy_n(ids, std::min(count, kCpMaxDictPhrase), spelled);
    for (uint32_t i = 0; i < variedCount; ++i) {
      if ((variant >> i & 1) != 0) spelled[varied[i].first] = varied[i].second;
    }
    if (!RN5_CP_UdbUsePhrase_Base(ling, dictionary, spelled, count, kind,
                                  variant == 0 ? source : uint32_t{kCpFromSelection}, frequency, force)) {
      return false;
    }
  }
  return true;
}
