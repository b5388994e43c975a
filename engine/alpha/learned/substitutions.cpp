#include "engine/alpha/learned/substitutions.h"

#include <algorithm>
#include <cstring>

#include "engine/alpha/database/image.h"
#include "engine/alpha/learned/substitution_entries.h"
#include "engine/alpha/learned/user_words.h"
#include "engine/alpha/records/call_checks.h"
#include "engine/core/symbols/class.h"

namespace {

// The head: size, checksum, entries, free bytes; the languages that have slots, the one used last in front; the slots.
constexpr uint32_t kEntriesAt = 4;
constexpr uint32_t kFreeBytesAt = 6;
constexpr uint32_t kGroups = 6;
constexpr uint32_t kLanguagesAt = 32;
constexpr uint32_t kSlotsAt = 72;
constexpr uint32_t kHeadSize = 472;
static_assert(kHeadSize == kSlotsAt + kSubstitutionLanguages * sizeof(RN5AWSubstitutionState));

// An entry: this byte, a 0, the lengths of shortcut and substitution, their symbols.
constexpr uint8_t kEntry = 0x80;
constexpr uint8_t kEntryBits = 0xE0;

uint32_t RecordSize(const uint8_t* head) {
  if ((head[0] & kEntryBits) != kEntry || head[2] > kAwMaxWord || head[3] > kAwMaxWord) return 0;
  return 2u * (head[2] + head[3]) + 4;
}

uint32_t SumOfFields(const WordRing& ring) {
  uint32_t sum = ring.field(kEntriesAt);
  for (uint32_t i = 0; i < kSubstitutionLanguages; ++i) {
    const RN5AWSubstitutionState state = SubstitutionStateAt(ring, i);
    uint32_t language = 0;
    std::memcpy(&language, ring.head() + kLanguagesAt + 4 * i, sizeof(language));
    sum += state.language + state.count + state.inForce + language;
    for (uint8_t bits : state.bits) sum += bits;
  }
  return sum;
}

constexpr WordRingFormat kFormat = {kHeadSize, kGroups, kFreeBytesAt, 0x40, 0x60, RecordSize, SumOfFields};

uint32_t GroupOf(uint32_t length) { return length <= 2 ? 0 : std::min(length - 2, kGroups - 1); }

// Wrong counts are no reason to lose the entries.
bool TakeStored(WordRing* ring) {
  if (!ring->isSealed()) return false;
  uint32_t entries = 0;
  RingRecord record;
  for (WordRing::Walk walk = ring->all(); walk.next(&record);) entries += !record.free;
  ring->setField(kEntriesAt, entries);
  ring->countFreeBytes();
  ring->seal();
  return true;
}

// The sources use what is in force from the next list on.
void TurnOn(RN5AWLingCmnInfo* cmn) {
  cmn->options.userAutoSubstitution = cmn->asdbData != nullptr;
  cmn->options.ldbAutoSubstitution = 1;
  cmn->autoSubstitutions.positions[0] = cmn->autoSubstitutions.positions[1] = 0;
  _RN5AWMarkOptionsChanged(cmn->wordSymbInfo);
}

bool FindUserEntry(RN5AWLingInfo* ling, const uint16_t* shortcut, uint32_t length, RN5AWSubstitution* entry,
                   RingRecord* record) {
  const WordRing ring = UserSubstitutions(ling);
  if (!ring) return false;
  for (WordRing::Walk walk = ring.group(GroupOf(length)); walk.next(record);) {
    if (ReadSubstitution(ring, *record, entry) && IsEntryOf(ling, *entry, shortcut, length)) return true;
  }
  return false;
}

// What reading needs: somewhere to look, and the database whose list is meant.
uint32_t CheckReading(RN5AWLingInfo* ling) {
  const RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  if (!cmn->asdbData && !cmn->options.ldbAutoSubstitution) return kRn5NoSubstitutions;
  return _RN5AWLdbEnsureLanguage(ling, cmn->primaryLanguage);
}

uint32_t SlotOf(const WordRing& ring, uint32_t language) {
  uint32_t slot = 0;
  while (slot < kSubstitutionLanguages && SubstitutionStateAt(ring, slot).language != language) ++slot;
  return slot;
}

// Takes an entry of the database's list out of force.
uint32_t RemoveListed(RN5AWLingInfo* ling, const uint16_t* shortcut, uint32_t length) {
  const RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  RN5AWSubstitution entry;
  RN5AWSubstitutionState state;
  if (!cmn->options.ldbAutoSubstitution || _RN5AWLdbEnsureLanguage(ling, cmn->primaryLanguage) != kRn5Ok ||
      !FindLdbSubstitution(ling, shortcut, length, &entry) || entry.number >= kRemovableSubstitutions ||
      !FindSubstitutionState(ling, cmn->autoSubstitutions.ldbLanguage, &state)) {
    return kRn5NoWord;
  }
  state.bits[entry.number / 8] &= static_cast<uint8_t>(~(1u << entry.number % 8));
  if (state.inForce > 0) --state.inForce;
  KeepSubstitutionState(ling, state);
  return kRn5Ok;
}

// ---- Listing ----

// The user's entries, then those of the database that the user has no other meaning for.
class AllSubstitutions {
 public:
  explicit AllSubstitutions(RN5AWLingInfo* ling) : ling_(ling), user_(UserSubstitutions(ling)), listed_(ling) {
    const RN5AWOptions& options = ling->lingCmnInfo->options;
    readsUser_ = user_ && options.userAutoSubstitution;
    readsListed_ = options.ldbAutoSubstitution;
    if (readsUser_) walk_ = user_.all();
  }
  AllSubstitutions(const AllSubstitutions&) = delete;
  AllSubstitutions& operator=(const AllSubstitutions&) = delete;

  bool next(RN5AWSubstitution* entry) {
    RingRecord record;
    while (readsUser_ && walk_.next(&record)) {
      if (ReadSubstitution(user_, record, entry)) return true;
    }
    RN5AWSubstitution own;
    while (readsListed_ && listed_.next(entry)) {
      if (!FindUserSubstitution(ling_, entry->shortcut, entry->shortcutLength, &own)) return true;
    }
    return false;
  }

 private:
  RN5AWLingInfo* ling_;
  WordRing user_;
  LdbSubstitutions listed_;
  WordRing::Walk walk_ = {};
  bool readsUser_;
  bool readsListed_;
};

// The entry behind a shortcut, or before it; the first one when there is no such shortcut. False past the ends.
bool NextEntry(RN5AWLingInfo* ling, const uint16_t* shortcut, uint32_t length, bool backwards,
               RN5AWSubstitution* next) {
  RN5AWSubstitution first = {};
  RN5AWSubstitution before = {};
  bool found = false;
  for (AllSubstitutions all(ling); all.next(next); before = *next) {
    if (found) return true;
    if (first.shortcutLength == 0) first = *next;
    found = next->shortcutLength == length && std::equal(shortcut, shortcut + length, next->shortcut);
    if (!found || !backwards) continue;
    *next = before;
    return before.shortcutLength != 0;
  }
  *next = first;
  return !found && first.shortcutLength != 0;
}

}  // namespace

bool IsEntryOf(const RN5AWLingInfo* ling, const RN5AWSubstitution& entry, const uint16_t* shortcut, uint32_t length) {
  const uint32_t locale = ling->lingCmnInfo->wordSymbInfo->locale;
  const auto same = [locale](uint16_t a, uint16_t b) {
    return a == b || _RN5_SymToLowerByLang(a, locale) == _RN5_SymToLowerByLang(b, locale);
  };
  return entry.shortcutLength == length && std::equal(shortcut, shortcut + length, entry.shortcut, same);
}

WordRing UserSubstitutions(RN5AWLingInfo* ling) {
  return WordRing(ling, ling->asdbWriteData, ling->lingCmnInfo->asdbData, kFormat);
}

uint32_t UserSubstitutionCount(const WordRing& ring) { return ring.field(kEntriesAt); }

bool ReadSubstitution(const WordRing& ring, const RingRecord& record, RN5AWSubstitution* entry) {
  if (record.free) return false;
  entry->number = 0;
  entry->shortcutLength = ring.byte(record.at + 2);
  entry->substitutionLength = ring.byte(record.at + 3);
  const uint32_t text = record.at + 4;
  for (uint32_t i = 0; i < entry->shortcutLength; ++i) entry->shortcut[i] = ring.number(text + 2 * i);
  const uint32_t rest = text + 2 * entry->shortcutLength;
  for (uint32_t i = 0; i < entry->substitutionLength; ++i) entry->substitution[i] = ring.number(rest + 2 * i);
  return true;
}

bool FindUserSubstitution(RN5AWLingInfo* ling, const uint16_t* shortcut, uint32_t length, RN5AWSubstitution* entry) {
  RingRecord record;
  return ling->lingCmnInfo->options.userAutoSubstitution && FindUserEntry(ling, shortcut, length, entry, &record);
}

// ---- Slots ----

RN5AWSubstitutionState SubstitutionStateAt(const WordRing& ring, uint32_t index) {
  RN5AWSubstitutionState state;
  std::memcpy(&state, ring.head() + kSlotsAt + index * sizeof(state), sizeof(state));
  return state;
}

bool FindSubstitutionState(RN5AWLingInfo* ling, uint32_t language, RN5AWSubstitutionState* state) {
  const WordRing ring = UserSubstitutions(ling);
  if (!ring || language == 0) return false;
  const uint32_t slot = SlotOf(ring, language);
  if (slot == kSubstitutionLanguages) return false;
  *state = SubstitutionStateAt(ring, slot);
  return true;
}

void KeepSubstitutionState(RN5AWLingInfo* ling, const RN5AWSubstitutionState& state) {
  WordRing ring = UserSubstitutions(ling);
  uint32_t languages[kSubstitutionLanguages];
  std::memcpy(languages, ring.head() + kLanguagesAt, sizeof(languages));
  uint32_t* const end = languages + kSubstitutionLanguages;
  uint32_t* known = std::find(languages, end, state.language);
  if (known == end) known = std::find(languages, end, 0u);
  if (known == end) --known;

  uint32_t slot = SlotOf(ring, state.language);
  if (slot == kSubstitutionLanguages) slot = SlotOf(ring, *known);
  if (slot == kSubstitutionLanguages) --slot;
  std::copy_backward(languages, known, known + 1);
  languages[0] = state.language;
  ring.setHead(kLanguagesAt, languages, sizeof(languages));
  ring.setHead(kSlotsAt + slot * static_cast<uint32_t>(sizeof(state)), &state, sizeof(state));
  ring.seal();
}

// ---- Calls ----

uint32_t RN5AWASDBInit(RN5AWLingInfo* ling, uint8_t* buffer, uint16_t size, RN5AWWriteData writeData) {
  if (const uint32_t status = _RN5AW_SysBasicCheck(ling)) return status;
  if ((buffer == nullptr) != (size == 0)) return kRn5NullArgument;
  if (buffer && size < kAsdbMinSize) return kRn5SizeWrong;

  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  const bool replaces = buffer && cmn->asdbData && (cmn->asdbData != buffer || WordRing::StoredSize(buffer) != size);
  ling->asdbWriteData = writeData;
  cmn->asdbData = buffer;
  cmn->autoSubstitutions.listFound = buffer ? KeepListedBits : nullptr;
  cmn->options.enabledDatabases |= kAwAutoSubstitutions;
  bool taken = !buffer;
  if (buffer && WordRing::StoredSize(buffer) == size) {
    WordRing stored = UserSubstitutions(ling);
    taken = TakeStored(&stored);
  }
  if (!taken) {
    WriteLearnedData(ling, writeData, buffer, reinterpret_cast<const uint8_t*>(&size), sizeof(size));
    RN5AWASDBReset(ling);
  }
  _RN5AWSetUpLdbSubstitutions(ling);
  TurnOn(cmn);
  return replaces ? kRn5AlreadyAttached : kRn5Ok;
}

uint32_t RN5AWASDBReset(RN5AWLingInfo* ling) {
  constexpr uint8_t kNothing[kHeadSize - kLanguagesAt] = {};
  if (const uint32_t status = _RN5AW_SysBasicCheck(ling)) return status;
  WordRing ring = UserSubstitutions(ling);
  if (!ring) return kRn5NoSubstitutions;
  ring.setField(kEntriesAt, 0);
  ring.setHead(kLanguagesAt, kNothing, sizeof(kNothing));
  ring.clear();
  ring.seal();
  _RN5AWSetUpLdbSubstitutions(ling);
  TurnOn(ling->lingCmnInfo);
  return kRn5Ok;
}

uint32_t RN5AWASDBAddEntry(RN5AWLingInfo* ling, const uint16_t* shortcut, const uint16_t* substitution,
                           uint32_t shortcutLength, uint32_t substitutionLength) {
  if (const uint32_t status = _RN5AW_SysBasicCheck(ling)) return status;
  if (!shortcut || !substitution) return kRn5NullArgument;
  WordRing ring = UserSubstitutions(ling);
  if (!ring) return kRn5NoSubstitutions;
  if (!ling->lingCmnInfo->options.userAutoSubstitution) return kRn5SubstitutionsOff;
  const auto fits = [](uint32_t length) { return length >= 1 && length <= kAwMaxWord; };
  if (!fits(shortcutLength) || !fits(substitutionLength)) return kRn5OutOfRange;
  const uint16_t* const end = substitution + substitutionLength;
  if (!std::all_of(shortcut, shortcut + shortcutLength, MayLearnSymbol) || std::find(substitution, end, 0) != end) {
    return kRn5SymbolNotAllowed;
  }
  RN5AWSubstitution present;
  if (FindUserSubstitution(ling, shortcut, shortcutLength, &present)) return kRn5ShortcutPresent;

  uint8_t bytes[4 * kAwMaxWord + 4] = {kEntry, 0, static_cast<uint8_t>(shortcutLength),
                                       static_cast<uint8_t>(substitutionLength)};
  uint8_t* next = bytes + 4;
  const auto number = [&next](uint16_t symbol) {
    *next++ = static_cast<uint8_t>(symbol >> 8);
    *next++ = static_cast<uint8_t>(symbol);
  };
  std::for_each(shortcut, shortcut + shortcutLength, number);
  std::for_each(substitution, end, number);
  const uint32_t size = static_cast<uint32_t>(next - bytes);
  const uint32_t at = ring.take(GroupOf(shortcutLength), size);
  if (at == kRingNoPlace) return kRn5SubstitutionsFull;
  ring.write(at, bytes, size);
  ring.setField(kEntriesAt, ring.field(kEntriesAt) + 1u);
  ring.seal();
  return kRn5Ok;
}

uint32_t RN5AWASDBFindEntry(RN5AWLingInfo* ling, const uint16_t* shortcut, uint32_t length, uint16_t* substitution,
                            uint32_t capacity, uint16_t* substitutionLength) {
  if (const uint32_t status = _RN5AW_SysBasicCheck(ling)) return status;
  if (!shortcut) return kRn5NullArgument;
  if (const uint32_t status = CheckReading(ling)) return status;
  if (length < 1 || length > kAwMaxWord) return kRn5OutOfRange;
  if (substitution && capacity < kAwMaxWord) return kRn5BufferTooSmall;
  RN5AWSubstitution entry;
  const bool found =
      FindUserSubstitution(ling, shortcut, length, &entry) ||
      (ling->lingCmnInfo->options.ldbAutoSubstitution && FindLdbSubstitution(ling, shortcut, length, &entry));
  if (!found) return kRn5NoWord;
  if (substitution) std::copy_n(entry.substitution, entry.substitutionLength, substitution);
  if (substitutionLength) *substitutionLength = static_cast<uint16_t>(entry.substitutionLength);
  return kRn5Ok;
}

uint32_t RN5AWASDBDeleteEntry(RN5AWLingInfo* ling, const uint16_t* shortcut, uint32_t length) {
  if (const uint32_t status = _RN5AW_SysBasicCheck(ling)) return status;
  if (!shortcut) return kRn5NullArgument;
  if (length < 1 || length > kAwMaxWord) return kRn5OutOfRange;
  WordRing ring = UserSubstitutions(ling);
  if (!ring) return kRn5NoSubstitutions;
  uint32_t status = kRn5Ok;
  RN5AWSubstitution entry;
  RingRecord record;
  if (FindUserEntry(ling, shortcut, length, &entry, &record)) {
    ring.erase(record);
    ring.setField(kEntriesAt, ring.field(kEntriesAt) - 1u);
    ring.seal();
  } else {
    status = RemoveListed(ling, shortcut, length);
  }
  _RN5AWRUDBDeleteLanguageWord(ling, shortcut, length);
  return status;
}

uint32_t RN5AWASDBGetEntryCount(RN5AWLingInfo* ling, uint16_t* count) {
  if (const uint32_t status = _RN5AW_SysBasicCheck(ling)) return status;
  if (!count) return kRn5NullArgument;
  if (const uint32_t status = CheckReading(ling)) return status;
  const RN5AWOptions& options = ling->lingCmnInfo->options;
  const WordRing ring = UserSubstitutions(ling);
  uint32_t entries = ring && options.userAutoSubstitution ? UserSubstitutionCount(ring) : 0;
  RN5AWSubstitution entry;
  for (LdbSubstitutions list(ling); options.ldbAutoSubstitution && list.next(&entry);) ++entries;
  *count = static_cast<uint16_t>(std::min(entries, 0xFFFFu));
  return kRn5Ok;
}

uint32_t RN5AWASDBGetEntry(RN5AWLingInfo* ling, uint16_t* shortcut, uint32_t shortcutCapacity, uint16_t* shortcutLength,
                           uint16_t* substitution, uint32_t substitutionCapacity, uint16_t* substitutionLength,
                           uint8_t backwards) {
  if (const uint32_t status = _RN5AW_SysBasicCheck(ling)) return status;
  if (!shortcut || !shortcutLength || !substitution || !substitutionLength) return kRn5NullArgument;
  if (shortcutCapacity < kAwMaxWord || substitutionCapacity < kAwMaxWord) return kRn5BufferTooSmall;
  if (const uint32_t status = CheckReading(ling)) return status;
  if (*shortcutLength > kAwMaxWord) return kRn5OutOfRange;
  RN5AWSubstitution entry;
  if (!NextEntry(ling, shortcut, *shortcutLength, backwards, &entry)) return kRn5NoWord;
  std::copy_n(entry.shortcut, entry.shortcutLength, shortcut);
  std::copy_n(entry.substitution, entry.substitutionLength, substitution);
  *shortcutLength = static_cast<uint16_t>(entry.shortcutLength);
  *substitutionLength = static_cast<uint16_t>(entry.substitutionLength);
  return kRn5Ok;
}
