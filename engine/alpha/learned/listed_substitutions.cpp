// The list of shortcuts that a language database brings.
//
// An entry is a shortcut and its substitution, each a byte for the length and big-endian symbols.
#include <algorithm>

#include "engine/alpha/database/image.h"
#include "engine/alpha/learned/substitution_entries.h"
#include "engine/core/symbols/class.h"

namespace {

bool IsInForce(const RN5AWSubstitutionState& state, uint32_t number) {
  return number >= kRemovableSubstitutions || (state.bits[number / 8] >> (number % 8) & 1) != 0;
}

// Everything is in force until the user takes it out. A list of another length is another list.
void KeepBits(RN5AWLingInfo* ling, uint32_t language, uint32_t listed) {
  const uint16_t count = static_cast<uint16_t>(std::min(listed, kRemovableSubstitutions));
  RN5AWSubstitutionState state;
  if (!FindSubstitutionState(ling, language, &state) || state.count != count) {
    state = {language, count, count, {}};
    for (uint32_t i = 0; i < count; ++i) state.bits[i / 8] |= static_cast<uint8_t>(1u << i % 8);
  }
  KeepSubstitutionState(ling, state);
}

}  // namespace

void KeepListedBits(RN5AWLingInfo* ling) {
  const RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  const RN5AWAutoSubstitutions& list = cmn->autoSubstitutions;
  if (UsesSubstitutions(cmn) && list.ldbCount != 0) KeepBits(ling, list.ldbLanguage, list.ldbCount);
}

LdbSubstitutions::LdbSubstitutions(RN5AWLingInfo* ling) : image_(_RN5AWLdbImage(ling)) {
  const RN5AWAutoSubstitutions& list = ling->lingCmnInfo->autoSubstitutions;
  at_ = list.ldbFirst;
  end_ = list.ldbLast;
  count_ = list.ldbHasList ? list.ldbCount : 0;
  hasState_ = FindSubstitutionState(ling, list.ldbLanguage, &state_);
}

bool LdbSubstitutions::readWord(uint16_t* symbols, uint32_t* length) {
  *length = image_.u8(at_++);
  if (*length > kAwMaxWord || !_RN5AWLdbReadSymbols(image_, at_, *length, symbols)) return false;
  at_ += 2 * *length;
  return at_ <= end_;
}

bool LdbSubstitutions::read(RN5AWSubstitution* entry) {
  entry->number = number_++;
  return readWord(entry->shortcut, &entry->shortcutLength) && readWord(entry->substitution, &entry->substitutionLength);
}

bool LdbSubstitutions::next(RN5AWSubstitution* entry) {
  while (number_ < count_ && at_ < end_) {
    if (!read(entry)) count_ = 0;
    if (count_ != 0 && (!hasState_ || IsInForce(state_, entry->number))) return true;
  }
  return false;
}

bool FindLdbSubstitution(RN5AWLingInfo* ling, const uint16_t* shortcut, uint32_t length, RN5AWSubstitution* entry) {
  for (LdbSubstitutions list(ling); list.next(entry);) {
    if (IsEntryOf(ling, *entry, shortcut, length)) return true;
  }
  return false;
}

uint32_t _RN5AWLdbAutoSubstFindShortcut(RN5AWLingInfo* ling, uint32_t language, uint16_t* symbols, uint32_t length,
                                        uint8_t exactCase) {
  const RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  if (length == 0 || length > kAwMaxWord || LanguageNumber(language) == 0) return 0;
  if (!cmn->options.ldbAutoSubstitution || !(cmn->options.enabledDatabases & kAwAutoSubstitutions)) return 0;
  if (_RN5AWLdbEnsureLanguage(ling, language) != kRn5Ok) return 0;
  const auto same = [&](uint16_t typed, uint16_t listed) {
    if (ling->convertSymb) ling->convertSymb(ling->convertSymbData, &listed);
    return typed == listed || (!exactCase && RN5SymToOther(typed, language) == listed);
  };
  RN5AWSubstitution entry;
  for (LdbSubstitutions list(ling); list.next(&entry);) {
    if (entry.shortcutLength != length || !std::equal(symbols, symbols + length, entry.shortcut, same)) continue;
    std::copy_n(entry.shortcut, length, symbols);
    return length;
  }
  return 0;
}
