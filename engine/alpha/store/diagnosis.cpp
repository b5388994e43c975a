// The store in one line.
#include <algorithm>
#include <string_view>

#include "engine/alpha/store/validation.h"
#include "engine/core/symbols/unit_text.h"

namespace {

struct Line {
  uint16_t* text;
  uint32_t capacity;
  uint32_t length = 0;

  // Strictly less, so one unit is still free behind the part. Neither `add` checks the room
  // itself: callers ask here or compare the capacity first.
  bool hasRoomFor(uint32_t units) const { return length + units < capacity; }
  void add(std::u16string_view part) {
    std::copy(part.begin(), part.end(), text + length);
    length += static_cast<uint32_t>(part.size());
  }
  void add(uint32_t number) {
    uint32_t digits = 0;
    _RN5_UIntToDecimalText(number, text + length, &digits);
    length += digits;
  }
};

// One unit per count keeps the field at a fixed width: 7 gives `7`, 10 to 100 give `H`, 101 to
// 1000 `T`, and more `M`.
char16_t Amount(uint32_t faults) {
  if (faults < 10) return static_cast<char16_t>(u'0' + faults);
  return faults <= 100 ? u'H' : faults <= 1000 ? u'T' : u'M';
}

void AddFaults(RN5AWLingInfo* ling, Line* line) {
  uint32_t faults[kStoreFaults];
  if (_RN5AW_DLM_ValidateAllContent(ling, faults, 0, nullptr) == 0) {
    line->add(u"V+ ");
    return;
  }
  line->add(u"V-");
  for (uint32_t count : faults) line->text[line->length++] = Amount(count);
  line->add(u" ");
}

void AddContexts(const StoreBuffer& store, Line* line) {
  constexpr uint32_t kKinds = 8;
  constexpr uint32_t kRoom = 15;
  uint32_t counts[kKinds] = {};
  // The count is capped because this also runs on a store that has just failed validation.
  for (uint32_t i = 0; i < std::min<uint32_t>(store.contextCount, kStoreContexts); ++i) {
    if (store.contexts[i].kind < kKinds) ++counts[store.contexts[i].kind];
  }
  uint32_t first = 0;
  uint32_t last = kKinds;
  while (first < kKinds && counts[first] == 0) ++first;
  while (last > first && counts[last - 1] == 0) --last;
  // Unused kinds are cut off at both ends only: counts of 0, 0, 3, 0, 5, 0, 0, 0 give `PC2.3 PC3.0
  // PC4.5 `.
  for (uint32_t kind = first; kind < last && line->hasRoomFor(kRoom); ++kind) {
    line->add(u"PC");
    line->add(kind);
    line->add(u".");
    line->add(counts[kind]);
    line->add(u" ");
  }
}

}  // namespace

void _RN5AW_DLM_GetMagicString(RN5AWLingInfo* ling, uint16_t* text, uint32_t capacity, uint16_t* length) {
  constexpr uint32_t kNameRoom = 4;
  constexpr uint32_t kFaultRoom = 30;
  // `UC.`, the ten digits of the largest uint32_t and a space come to 14 units.
  constexpr uint32_t kFieldRoom = 14;
  *length = 0;
  if (CheckStore(ling) != kRn5Ok || !_RN5AWHasLanguageModel(ling->lingCmnInfo)) return;
  const RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  const StoreBuffer& store = StoreOf(cmn);
  Line line = {text, capacity};
  if (capacity > kNameRoom) line.add(u"DLM ");
  if (capacity > kFaultRoom) AddFaults(ling, &line);
  const auto addField = [&line](std::u16string_view name, uint32_t number, std::u16string_view end) {
    // A field goes in whole or not at all. A miss leaves the length as it was, so the later
    // fields, and the contexts that ask for one unit more, are left out too.
    if (!line.hasRoomFor(kFieldRoom)) return;
    line.add(name);
    line.add(number);
    line.add(end);
  };
  addField(u"UC.", store.changes, u" ");
  addField(u"AC.", cmn->applicationContext.count, cmn->applicationContext.plainToo ? u".Y " : u".N ");
  addField(u"WC.", store.wordCount, u" ");
  AddContexts(store, &line);
  *length = static_cast<uint16_t>(line.length);
}
