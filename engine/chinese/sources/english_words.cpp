// English words among the Chinese candidates.
//
// The words with the same first letter are one block, sorted by length and then by their letters. A record has a
// frequency and the letters behind the first one.
#include "engine/chinese/sources/english_words.h"

#include <algorithm>
#include <bit>

#include "base/halving.h"
#include "engine/chinese/database/ldb.h"
#include "engine/chinese/phrases/score.h"
#include "engine/chinese/spelling/spell.h"
#include "engine/chinese/state/input.h"
#include "engine/chinese/state/sel_list.h"

namespace {

constexpr uint32_t kLengthBits = 8;  // bytes
constexpr uint8_t kDigitsFrequency = 128;

bool IsDigit(uint8_t code) { return code >= '0' && code <= '9'; }
bool IsUpper(uint8_t code) { return code >= 'A' && code <= 'Z'; }
uint8_t ToLower(uint8_t code) { return IsUpper(code) ? static_cast<uint8_t>(code | 0x20) : code; }
uint8_t ToUpper(uint8_t code) { return code >= 'a' && code <= 'z' ? static_cast<uint8_t>(code & ~0x20) : code; }

struct EnglishSearch {
  RN5CPLingInfo* ling;
  RN5CPSelList* list;
  const RN5CPLatinLetters& letters;
  bool completes;
  uint32_t input;  // letters that no selection has taken
  uint8_t typed[kCpMaxPhrase];
  uint32_t count;
};

uint32_t InputLetters(const RN5CPLingInfo* ling) {
  const RN5CPUnselected input = UnselectedInput(ling);
  return static_cast<uint32_t>(std::count_if(input.symbols, input.symbols + input.count,
                                             [](const RN5SymbRecord& symbol) { return MarkOf(symbol) == 0; }));
}

// `rest` is the word without its first letter.
void AddWord(const EnglishSearch& search, uint32_t slot, uint8_t first, const uint8_t* rest, uint32_t length,
             uint8_t frequency) {
  RN5CPSelItem item = {};
  for (uint32_t i = 0; i < length; ++i) {
    const uint8_t letter = i == 0 ? first : rest[i - 1];
    item.chars[i] = i < search.count && IsUpper(search.typed[i]) ? ToUpper(letter) : letter;
    item.pids[i] = kCpNoPid;
  }
  item.length = static_cast<uint8_t>(length);
  std::copy_n(search.typed, search.count, item.spell);
  item.spellLength = static_cast<uint8_t>(search.count);
  item.source = static_cast<uint8_t>(slot << 4 | kCpBilingual);
  item.rank = frequency;
  const RN5CPWordMatch match = {static_cast<uint8_t>(length),
                                static_cast<uint8_t>(search.count),
                                static_cast<uint8_t>(search.letters.segment),
                                static_cast<uint8_t>(search.letters.meant ? search.count : search.input),
                                static_cast<uint8_t>(search.letters.corrected),
                                search.completes};
  item.score = RN5_CP_ScoreWord(frequency, search.letters.bonus, search.ling->slots[slot]->priority, match,
                                search.ling->inputKind == kCpSeveralLetters);
  RN5_CP_AddSelItem(search.list, item);
}

// Compares a record with the letters typed behind the first one.
int Compare(const EnglishSearch& search, const uint8_t* rest) {
  for (uint32_t i = 1; i < search.count; ++i) {
    const int difference = ToLower(rest[i - 1]) - ToLower(search.typed[i]);
    if (difference != 0) return difference;
  }
  return 0;
}

void SearchBlock(const EnglishSearch& search, uint32_t slot, uint8_t first, Bytes block) {
  uint64_t lengths = 0;
  for (uint32_t i = 0; i < kLengthBits; ++i) lengths = lengths << 8 | block.u8(i);
  block = block.from(kLengthBits);
  const uint32_t longest = search.completes ? kCpMaxPhrase : search.count;
  for (uint32_t length = 2; length <= longest; ++length) {
    if ((lengths >> (length - 1) & 1) == 0) continue;
    const uint32_t count = block.be16(0);
    const Bytes words = block.part(2, size_t{count} * length);
    block = block.from(2 + size_t{count} * length);
    if (length < search.count || !words) continue;
    const auto restOf = [&](uint32_t i) { return words.data() + size_t{i} * length + 1; };
    const auto compare = [&](uint32_t i) { return Compare(search, restOf(i)); };
    for (uint32_t i = SortedPlace(0, count, 0, compare); i < count && compare(i) == 0; ++i) {
      AddWord(search, slot, first, restOf(i), length, restOf(i)[-1]);
    }
  }
}

void SearchSlot(const EnglishSearch& search, uint32_t slot) {
  const RN5CPBilingualHead& head = search.ling->slots[slot]->bilingual;
  if (head.version == 0) return;
  const Bytes image = LdbImage(search.ling, slot);
  uint64_t block = head.blocks;
  for (uint32_t i = 0; i < head.letterCount && block < image.size(); ++i) {
    const uint8_t first = image.u8(head.letters + i);
    const uint32_t size = image.be32(head.blockSizes + 4 * i);
    if (ToLower(first) == ToLower(search.typed[0])) {
      const uint8_t alone = image.u8(head.frequencies + i);
      if (search.count == 1 && alone != 0) {
        AddWord(search, slot, first, nullptr, 1, alone);
      } else {
        SearchBlock(search, slot, first, image.part(static_cast<size_t>(block), size));
      }
    }
    block += size;
  }
}

}  // namespace

void RN5_CP_BILING_PhraseSearch(RN5CPLingInfo* ling, RN5CPSelList* list, const RN5CPLatinLetters& letters,
                                bool completes) {
  EnglishSearch search = {ling, list, letters, completes, InputLetters(ling), {}, 0};
  for (uint32_t i = 0; i < letters.count; ++i) {
    const uint8_t code = letters.codes[i];
    if (!IsDigit(code) && !IsUpper(code) && !IsUpper(ToUpper(code))) continue;
    if (search.count == kCpMaxPhrase) return;  // no word is as long
    search.typed[search.count++] = code;
  }
  if (search.count == 0) return;
  if (IsDigit(search.typed[0])) {
    return AddWord(search, 0, search.typed[0], search.typed + 1, search.count, kDigitsFrequency);
  }
  for (uint32_t slot = 0; slot < ling->slotCount; ++slot) SearchSlot(search, slot);
}
