// Binds the buffer of the user dictionary, and lists its words.
#include "engine/alpha/learned/user_dictionary.h"

#include <algorithm>

#include "engine/alpha/learned/user_words.h"
#include "engine/alpha/records/call_checks.h"

namespace {

constexpr uint8_t kLanguageBits = 0xC0;  // open a language word
constexpr uint8_t kLanguageLength = 0x3F;

uint32_t RecordSize(const uint8_t* head) {
  if (head[0] <= kAwMaxWord) return 2u * head[0] + 3;
  return head[0] >= kLanguageBits ? 2u * (head[0] & kLanguageLength) + 4 : 0;
}

uint32_t SumOfFields(const WordRing& ring) {
  return uint32_t{ring.field(kRudbUserWords)} + ring.field(kRudbLanguageWords) + ring.field(kRudbFloor);
}

constexpr WordRingFormat kFormat = {kRudbRing, 10, kRudbFreeBytes, 0xA0, 0x80, RecordSize, SumOfFields};

void CountWords(WordRing* ring) {
  uint32_t counts[3] = {};
  RingRecord record;
  RN5AWUserWord word;
  for (WordRing::Walk walk = ring->all(); walk.next(&record);) {
    if (ReadUserWord(*ring, record, &word)) ++counts[word.kind];
  }
  ring->setField(kRudbUserWords, counts[kUserWord]);
  ring->setField(kRudbLanguageWords, counts[kLanguageWord]);
}

// A stored dictionary with words. The checksum alone would let a damaged one pass now and then; counts that are wrong
// are no reason to lose the words.
bool TakeStored(WordRing* ring) {
  if (!ring->isSealed()) return false;
  CountWords(ring);
  ring->countFreeBytes();
  ring->seal();
  return ring->field(kRudbUserWords) != 0 || ring->field(kRudbLanguageWords) != 0;
}

bool IsConfirmed(const RN5AWUserWord& word) {
  return word.kind == kUserWord && word.length != 0 && word.frequency <= kRudbHighestFrequency;
}

// The confirmed word behind this one, or before it; the first one when this one isn't there. False past the ends.
bool NextWord(const WordRing& ring, const uint16_t* symbols, uint32_t length, bool backwards, RN5AWUserWord* next) {
  RN5AWUserWord first = {};
  RN5AWUserWord before = {};
  bool found = false;
  RingRecord record;
  for (WordRing::Walk walk = ring.all(); walk.next(&record);) {
    if (!ReadUserWord(ring, record, next) || !IsConfirmed(*next)) continue;
    if (found) return true;
    if (first.kind == 0) first = *next;
    found = next->length == length && std::equal(symbols, symbols + length, next->symbols);
    if (found && backwards) {
      *next = before;
      return before.kind != 0;
    }
    before = *next;
  }
  if (found || first.kind == 0) return false;
  *next = first;
  return true;
}

}  // namespace

WordRing UserDictionary(RN5AWLingInfo* ling) {
  return WordRing(ling, ling->rudbWriteData, ling->lingCmnInfo->rudbData, kFormat);
}

bool ReadUserWord(const WordRing& ring, const RingRecord& record, RN5AWUserWord* word) {
  if (record.free) return false;
  const uint8_t head = ring.byte(record.at);
  const bool ofLanguage = head >= kLanguageBits;
  word->record = record;
  word->kind = ofLanguage ? kLanguageWord : kUserWord;
  word->length = ofLanguage ? head & kLanguageLength : head;
  word->frequency = ring.number(record.at + 1);
  word->language = ofLanguage ? ring.byte(record.at + 3) : uint8_t{0};
  const uint32_t text = record.at + (ofLanguage ? 4 : 3);
  for (uint32_t i = 0; i < word->length; ++i) word->symbols[i] = ring.number(text + 2 * i);
  return true;
}

uint32_t RN5AWRUDBInit(RN5AWLingInfo* ling, uint8_t* buffer, uint16_t size, RN5AWWriteData writeData) {
  if (const uint32_t status = _RN5AW_SysBasicCheck(ling)) return status;
  if ((buffer == nullptr) != (size == 0)) return kRn5NullArgument;
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  if (buffer && cmn->dlmData) return kRn5UserWordsBound;
  if (buffer && size < kRudbMinSize) return kRn5SizeWrong;

  const bool replaces = buffer && cmn->rudbData && (cmn->rudbData != buffer || WordRing::StoredSize(buffer) != size);
  const uint32_t status = replaces ? kRn5AlreadyAttached : kRn5Ok;
  ling->rudbWriteData = writeData;
  cmn->rudbData = buffer;
  cmn->listsUserWords = 0;
  cmn->options.enabledDatabases &= static_cast<uint8_t>(~kAwUserDictionary);
  if (!buffer) return status;
  cmn->options.enabledDatabases |= kAwUserDictionary;
  if (WordRing::StoredSize(buffer) == size) {
    WordRing stored = UserDictionary(ling);
    if (TakeStored(&stored)) return status;
  }
  WriteLearnedData(ling, writeData, buffer, reinterpret_cast<const uint8_t*>(&size), sizeof(size));
  RN5AWRUDBReset(ling);
  return status;
}

uint32_t RN5AWRUDBReset(RN5AWLingInfo* ling) {
  if (const uint32_t status = _RN5AW_SysBasicCheck(ling)) return status;
  WordRing ring = UserDictionary(ling);
  if (!ring) return kRn5NotAttached;
  ring.setField(kRudbUserWords, 0);
  ring.setField(kRudbLanguageWords, 0);
  ring.setField(kRudbFloor, kRudbHighestFloor);
  ring.clear();
  _RN5AWRUDBMaintain(ling, 0);
  ring.seal();
  ling->lingCmnInfo->listsUserWords = 0;
  return kRn5Ok;
}

uint32_t RN5AWUDBOnlyReset(RN5AWLingInfo* ling) {
  if (const uint32_t status = _RN5AW_SysBasicCheck(ling)) return status;
  WordRing ring = UserDictionary(ling);
  if (!ring) return kRn5NotAttached;
  if (ring.field(kRudbUserWords) == 0) return kRn5NoWord;
  _RN5AWRUDBMaintain(ling, 1);
  RingRecord record;
  RN5AWUserWord word;
  for (WordRing::Walk walk = ring.all(); walk.next(&record);) {
    if (ReadUserWord(ring, record, &word) && word.kind == kUserWord) EraseUserWord(&ring, word);
  }
  ring.seal();
  return kRn5Ok;
}

uint32_t RN5AWUDBGetWordCount(RN5AWLingInfo* ling, uint16_t* count) {
  if (const uint32_t status = _RN5AW_SysBasicCheck(ling)) return status;
  if (!count) return kRn5NullArgument;
  const WordRing ring = UserDictionary(ling);
  if (!ring) return kRn5NotAttached;
  *count = 0;
  RingRecord record;
  RN5AWUserWord word;
  for (WordRing::Walk walk = ring.all(); walk.next(&record);) {
    if (ReadUserWord(ring, record, &word) && IsConfirmed(word)) ++*count;
  }
  return kRn5Ok;
}

uint32_t RN5AWUDBGetWord(RN5AWLingInfo* ling, uint16_t* word, uint32_t capacity, uint8_t backwards) {
  if (const uint32_t status = _RN5AW_SysBasicCheck(ling)) return status;
  if (!word) return kRn5NullArgument;
  if (capacity < kAwMaxWord) return kRn5BufferTooSmall;
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  const WordRing ring = UserDictionary(ling);
  if (!ring) return kRn5NotAttached;
  if (word[0] > kAwMaxWord) return kRn5OutOfRange;
  // An empty word is none of the dictionary's, so the list begins anew.
  const uint32_t length = cmn->listsUserWords ? word[0] : 0;
  RN5AWUserWord next;
  if (!NextWord(ring, word + 1, length, backwards, &next)) return kRn5NoWord;
  word[0] = next.length;
  std::copy_n(next.symbols, next.length, word + 1);
  cmn->listsUserWords = 1;
  return kRn5Ok;
}

uint32_t RN5AWUDBFindWord(RN5AWLingInfo* ling, const uint16_t* word, uint32_t length) {
  if (const uint32_t status = _RN5AW_SysBasicCheck(ling)) return status;
  if (!word) return kRn5NullArgument;
  if (!ling->lingCmnInfo->rudbData) return kRn5NotAttached;
  if (length < 2 || length > kAwMaxWord) return kRn5OutOfRange;
  return _RN5AWRUDBFind(ling, word, length, kWordsOfBoth, kEitherWord, 0, 0) ? kRn5Ok : kRn5NoWord;
}
