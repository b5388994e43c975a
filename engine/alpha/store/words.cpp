#include "engine/alpha/store/words.h"

#include <algorithm>

#include "base/hash.h"
#include "engine/alpha/records/language_tables.h"
#include "engine/core/symbols/class.h"

namespace {

uint16_t FirstFreeId(RN5AWLingCmnInfo* cmn) {
  const StoreBuffer& store = StoreOf(cmn);
  uint32_t& id = cmn->store.firstFreeId;
  while (id < kStoreWords && store.records[id] != kFree) ++id;
  return id < kStoreWords ? static_cast<uint16_t>(id) : kNone;
}

void MarkUnused(StoredWord* record) {
  record->text = kNoText;
  record->id = kFree;
}

}  // namespace

uint32_t _RN5AW_DLM_HashWord(const uint16_t* word, uint32_t length) { return Hash(word, length); }

uint32_t _RN5AW_DLM_HashWordFolded(const uint16_t* word, uint32_t length) {
  uint32_t hash = 0;
  for (uint32_t i = 0; i < length; ++i) hash = HashUnit(hash, _RN5_SymToLowerByLang(word[i], 0));
  return hash;
}

int32_t _RN5AW_DLM_CompareWords(const uint16_t* a, const uint16_t* b, uint32_t length, uint8_t exact,
                                uint32_t language) {
  for (uint32_t i = 0; i < length; ++i) {
    const uint16_t x = exact ? a[i] : _RN5_SymToLowerByLang(a[i], language);
    const uint16_t y = exact ? b[i] : _RN5_SymToLowerByLang(b[i], language);
    if (x != y) return x < y ? -1 : 1;
  }
  return 0;
}

bool IsCapitalised(const uint16_t* word, uint32_t length) {
  const auto isUpper = [](uint16_t unit) { return _RN5_SymIsUpperByLang(unit, 0) != 0; };
  return length > 0 && isUpper(word[0]) && std::none_of(word + 1, word + length, isUpper);
}

bool HasText(const uint16_t* word, uint32_t length) {
  return std::any_of(word, word + length, [](uint16_t unit) {
    const RN5SymbolClass symbolClass = _RN5_GetSymbolClass(unit);
    return symbolClass == kSymbolLetter || symbolClass == kSymbolDigit;
  });
}

StoreText TextOf(const StoreBuffer& store, const StoredWord& word) {
  StoreText text;
  text.length = word.length;
  std::copy_n(store.text + word.text, text.length, text.units);
  return text;
}

bool HasTextOf(const StoreBuffer& store, const StoredWord& word, const uint16_t* text, uint32_t length) {
  return word.length == length && std::equal(text, text + length, store.text + word.text);
}

uint16_t _RN5AW_DLM_FindWordByHash(const RN5AWLingCmnInfo* cmn, uint32_t hash, uint32_t category, uint32_t language) {
  const StoreBuffer& store = StoreOf(cmn);
  const StoredWord* const end = store.words + store.wordCount;
  const StoredWord* const found = std::find_if(store.words, end, [&](const StoredWord& word) {
    return word.hash == hash && word.category == category && word.language == language;
  });
  return found == end ? kNone : static_cast<uint16_t>(found->id);
}

uint32_t _RN5AWDlmHasWord(const RN5AWLingInfo* ling, const uint16_t* symbols, uint32_t length,
                          uint8_t withDatabaseWords, uint8_t exactCase, uint8_t categoriesOnly) {
  const RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  if (!_RN5AWHasLanguageModel(cmn)) return 0;
  if (!symbols) return kRn5NullArgument;
  if (length < 1 || length > kAwMaxWord) return 0;
  const uint32_t folded = _RN5AW_DLM_HashWordFolded(symbols, length);
  uint16_t lower[kAwMaxWord];
  std::copy_n(symbols, length, lower);
  if (!exactCase) _RN5AWLowerString(lower, length, cmn->primaryLanguage);
  const StoreBuffer& store = StoreOf(cmn);
  const auto qualifies = [&](const StoredWord& word) {
    if (word.folded != folded || word.length != length || !IsLanguageInForce(cmn, word.language)) return false;
    if (word.kind < 0 || (!withDatabaseWords && IsFromElsewhere(word.kind))) return false;
    if (categoriesOnly && word.language != kAnyLanguage && IsBuiltIn(word.category)) return false;
    for (uint32_t i = 0; i < length; ++i) {
      const uint16_t unit = store.text[word.text + i];
      if (unit != symbols[i] && (exactCase || unit != lower[i])) return false;
    }
    return true;
  };
  return std::any_of(store.words, store.words + store.wordCount, qualifies);
}

void _RN5AW_DLM_NoteChange(RN5AWLingCmnInfo* cmn) {
  StoreBuffer& store = StoreOf(cmn);
  store.changes = store.changes + 1;
}

uint16_t AppendStoredWord(RN5AWLingCmnInfo* cmn, const NewStoredWord& word) {
  StoreBuffer& store = StoreOf(cmn);
  const uint16_t id = FirstFreeId(cmn);
  if (id == kNone || store.wordCount >= kStoreWords || word.length > store.freeText) return kNone;
  const uint32_t position = store.wordCount;
  StoredWord& record = store.words[position];
  record.hash = _RN5AW_DLM_HashWord(word.text, word.length);
  record.folded = _RN5AW_DLM_HashWordFolded(word.text, word.length);
  record.text = kStoreText - store.freeText;
  record.count = static_cast<uint16_t>(word.count);
  record.id = id;
  record.category = static_cast<uint16_t>(word.category);
  record.language = static_cast<uint16_t>(word.language);
  record.length = static_cast<uint8_t>(word.length);
  record.kind = static_cast<int8_t>(word.kind);
  record.capitalised = IsCapitalised(word.text, word.length);
  std::copy_n(word.text, word.length, store.text + record.text);
  store.freeText = store.freeText - word.length;
  store.records[id] = static_cast<uint16_t>(position);
  Settle(&store.wordCount, position + 1);
  if (word.kind == kDeletedWord) {
    store.hasDeleted = 1;
    ++cmn->store.markers;
  }
  return id;
}

uint16_t CreateStoredWord(RN5AWLingCmnInfo* cmn, const NewStoredWord& word) {
  const uint16_t id = AppendStoredWord(cmn, word);
  _RN5AW_DLM_PromoteRecord(cmn, id);
  return id;
}

void PlaceRecord(StoreBuffer* store, const StoredWord& word, uint32_t position) {
  store->words[position] = word;
  Settle(&store->records[word.id], position);
}

// The moved record waits behind the others, so that each word is whole at any moment. In a full table only a word that
// comes or goes is moved.
void _RN5AW_DLM_MoveRecord(RN5AWLingCmnInfo* cmn, uint32_t id, uint32_t position) {
  StoreBuffer& store = StoreOf(cmn);
  const uint32_t from = store.records[id];
  const uint32_t count = store.wordCount;
  const StoredWord moved = store.words[from];
  if (count < kStoreWords) {
    Settle(&store.wordCount, count + 1);
    PlaceRecord(&store, moved, count);
  }
  for (uint32_t i = from; i > position; --i) PlaceRecord(&store, store.words[i - 1], i);
  for (uint32_t i = from; i < position; ++i) PlaceRecord(&store, store.words[i + 1], i);
  PlaceRecord(&store, moved, position);
  Settle(&store.wordCount, count);
  if (count < kStoreWords) MarkUnused(&store.words[count]);
  _RN5AW_DLM_NoteChange(cmn);
}

void _RN5AW_DLM_PromoteRecord(RN5AWLingCmnInfo* cmn, uint32_t id) {
  constexpr uint32_t kMostLasting = 12600;  // the rest of the table is for words that come and go
  StoreBuffer& store = StoreOf(cmn);
  const StoredWord* promoted = WordOfId(store, id);
  if (!promoted) return;
  if (IsLasting(promoted->kind)) return _RN5AW_DLM_MoveRecord(cmn, id, 0);
  uint32_t lasting = 0;
  uint32_t markers = 0;
  uint8_t hasDeleted = 0;
  for (uint32_t i = 0; i < store.wordCount; ++i) {
    const StoredWord& word = store.words[i];
    if (&word == promoted) continue;
    if (IsLasting(word.kind)) {
      ++lasting;
      hasDeleted |= word.kind == kDeletedWord;
      markers += word.kind == kDeletedWord && IsBuiltIn(word.category);
    } else if (lasting < kMostLasting) {
      break;  // the band ends here
    }
  }
  store.hasDeleted = hasDeleted;
  cmn->store.markers = markers;
  _RN5AW_DLM_MoveRecord(cmn, id, std::min(lasting, kMostLasting));
}

void _RN5AW_DLM_DeleteRecord(RN5AWLingCmnInfo* cmn, uint32_t id) {
  StoreBuffer& store = StoreOf(cmn);
  const StoredWord* word = WordOfId(store, id);
  if (!word || word->id != id) return;
  const uint32_t last = store.wordCount - 1u;
  _RN5AW_DLM_MoveRecord(cmn, id, last);
  StoredWord& gone = store.words[last];
  std::fill_n(store.text + gone.text, gone.length, Le16{});  // a hole, until room is short
  MarkUnused(&gone);
  store.records[id] = kFree;
  store.wordCount = static_cast<uint16_t>(last);
  cmn->store.firstFreeId = std::min(cmn->store.firstFreeId, id);
}
