#include "engine/alpha/learned/context_database.h"

#include <cstring>

#include "engine/alpha/learned/context_log.h"
#include "engine/alpha/learned/word_ring.h"
#include "engine/alpha/records/call_checks.h"
#include "engine/alpha/records/context_words.h"

namespace {

// The head: size in bytes, a counter of changes, the place in the ring that is written next.
constexpr uint32_t kSizeAt = 0;
constexpr uint32_t kChangesAt = 2;
constexpr uint32_t kPositionAt = 4;
constexpr uint32_t kRingAt = 12;

uint16_t Field(const uint8_t* buffer, uint32_t at) {
  uint16_t value = 0;
  std::memcpy(&value, buffer + at, sizeof(value));
  return value;
}

void SetField(RN5AWLingInfo* ling, uint8_t* buffer, uint32_t at, uint32_t value) {
  const uint16_t narrow = static_cast<uint16_t>(value);
  WriteLearnedData(ling, ling->cdbWriteData, buffer + at, reinterpret_cast<const uint8_t*>(&narrow), sizeof(narrow));
}

// ---- The context ----

void LogContext(RN5AWLingInfo* ling) {
  ContextLog log(ling);
  if (!log) return;
  const RN5AWContextWord* words = ling->lingCmnInfo->context.words;
  // The same context again is no news.
  if (words[0].length != 0 && _RN5AWCdbEndsWithContext(ling)) return;
  log.endWith(2);
  for (uint32_t i = kAwContextWords; i > 0; --i) {
    const RN5AWContextWord& word = words[i - 1];
    if (word.length == 0) continue;
    log.append(word.symbols, word.length);
    log.endWith(1);
  }
}

}  // namespace

// ---- The ring ----

ContextLog::ContextLog(RN5AWLingInfo* ling) : ling_(ling) {
  const RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  if (!UsesContextDatabase(cmn)) return;
  buffer_ = cmn->cdbData;
  size_ = (Field(buffer_, kSizeAt) - kRingAt) / 2;
}

uint32_t ContextLog::position() const { return Field(buffer_, kPositionAt); }

uint16_t ContextLog::before(uint32_t back) const {
  return Field(buffer_, kRingAt + 2 * ((position() + size_ - back % size_) % size_));
}

uint32_t ContextLog::wordBefore(uint32_t back, uint16_t* word) const {
  uint32_t length = 0;
  while (back + length < size_ && length < kAwMaxWord && before(back + length + 1) != ' ') ++length;
  for (uint32_t i = 0; i < length; ++i) word[i] = before(back + length - i);
  return length;
}

void ContextLog::set(uint32_t at, uint16_t symbol) { SetField(ling_, buffer_, kRingAt + 2 * (at % size_), symbol); }

void ContextLog::append(const uint16_t* symbols, uint32_t length) {
  const uint32_t start = position();
  for (uint32_t i = 0; i < length; ++i) set(start + i, symbols[i]);
  // The rest of an old word would look like a word.
  const auto isText = [&](uint32_t at) { return Field(buffer_, kRingAt + 2 * (at % size_)) != ' '; };
  for (uint32_t at = start + length; at < start + size_ && isText(at); ++at) set(at, ' ');
  SetField(ling_, buffer_, kChangesAt, Field(buffer_, kChangesAt) + 1u);
  SetField(ling_, buffer_, kPositionAt, (start + length) % size_);
}

void ContextLog::endWith(uint32_t spaces) {
  constexpr uint16_t kSpace = ' ';
  uint32_t present = 0;
  while (present < spaces && before(present + 1) == kSpace) ++present;
  for (; present < spaces; ++present) append(&kSpace, 1);
}

void ContextLog::blank(const RN5AWLingCmnInfo* cmn, const uint16_t* word, uint32_t length) {
  uint16_t logged[kAwMaxWord];
  for (uint32_t back = 0; back < size_;) {
    const uint32_t found = wordBefore(back, logged);
    if (found == length && IsSameWord(cmn, logged, word, length)) {
      for (uint32_t i = 1; i <= length; ++i) set(position() + size_ - back - i, ' ');
    }
    back += found + 1;
  }
}

// ---- Calls ----

uint32_t RN5AWCDBInit(RN5AWLingInfo* ling, uint8_t* buffer, uint16_t size, RN5AWWriteData writeData) {
  if (const uint32_t status = _RN5AW_SysBasicCheck(ling)) return status;
  if ((buffer == nullptr) != (size == 0)) return kRn5NullArgument;
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  if (buffer && (size < kCdbMinSize || size % 2 != 0)) return kRn5SizeWrong;
  if (buffer && cmn->dlmData) return kRn5UserWordsBound;

  const uint32_t status = buffer && cmn->cdbData && cmn->cdbData != buffer ? kRn5AlreadyAttached : kRn5Ok;
  ling->cdbWriteData = writeData;
  cmn->cdbData = buffer;
  cmn->options.enabledDatabases &= static_cast<uint8_t>(~kAwContextDatabase);
  if (!buffer) return status;
  cmn->options.enabledDatabases |= kAwContextDatabase;
  if (Field(buffer, kSizeAt) != size || Field(buffer, kPositionAt) >= (size - kRingAt) / 2) {
    SetField(ling, buffer, kSizeAt, size);
    RN5AWCDBReset(ling);
  }
  ContextLog(ling).endWith(2);
  return status;
}

uint32_t RN5AWCDBReset(RN5AWLingInfo* ling) {
  if (const uint32_t status = _RN5AW_SysBasicCheck(ling)) return status;
  uint8_t* buffer = ling->lingCmnInfo->cdbData;
  if (!buffer) return kRn5NoContextDatabase;
  SetField(ling, buffer, kChangesAt, 0);
  SetField(ling, buffer, kPositionAt, 0);
  const uint32_t size = Field(buffer, kSizeAt);
  for (uint32_t at = kRingAt; at + 1 < size; at += 2) SetField(ling, buffer, at, ' ');
  if (UsesContextDatabase(ling->lingCmnInfo)) LogContext(ling);
  return kRn5Ok;
}

uint32_t RN5AWFillContextBuffer(RN5AWLingInfo* ling, const uint16_t* text, uint32_t length) {
  if (const uint32_t status = _RN5AW_SysBasicCheck(ling)) return status;
  if (!text && length != 0) return kRn5NullArgument;
  _RN5AWTakeContext(ling->lingCmnInfo, text, length);
  LogContext(ling);
  _RN5AWMarkLanguageChanged(ling->lingCmnInfo->wordSymbInfo);
  return kRn5Ok;
}

void _RN5AWCdbBlankWord(RN5AWLingInfo* ling, const uint16_t* word, uint32_t length) {
  ContextLog log(ling);
  if (log) log.blank(ling->lingCmnInfo, word, length);
}
