#include "engine/alpha/choice/text_scan.h"

#include <algorithm>

#include "engine/alpha/learned/context_database.h"
#include "engine/alpha/learned/user_words.h"
#include "engine/alpha/list/builder.h"
#include "engine/alpha/records/call_checks.h"
#include "engine/alpha/records/symbol_tests.h"
#include "engine/alpha/records/word_kinds.h"
#include "engine/alpha/search/word_sources.h"
#include "engine/alpha/store/learning.h"
#include "engine/core/symbols/class.h"

namespace {

bool Separates(uint16_t symbol) { return !_RN5_GetFullSymbolKeyAndClass(symbol, nullptr, nullptr); }

struct Run {
  const uint16_t* begin;
  uint32_t length;
};

// The next run of text, at most 64 symbols long; moves the text behind it.
bool NextRun(const uint16_t** text, uint32_t* length, Run* run) {
  const uint16_t* const end = *text + *length;
  for (const uint16_t* next = *text; next != end;) {
    run->begin = std::find_if_not(next, end, Separates);
    next = std::find_if(run->begin, end, Separates);
    run->length = static_cast<uint32_t>(next - run->begin);
    *text = next;
    *length = static_cast<uint32_t>(end - next);
    if (run->length != 0 && run->length <= kAwMaxWord) return true;
  }
  return false;
}

bool IsNew(RN5AWLingInfo* ling, const Run& run, bool asksMaker, bool keepsAllShapes) {
  if (run.length < 2 || (!keepsAllShapes && _RN5AWIsWebPrefix(run.begin, run.length))) return false;
  if (IsDatabaseWord(ling, run.begin, run.length)) return false;
  if (asksMaker && _RN5AWMdbHasWord(ling, run.begin, run.length) == kRn5WordFound) return false;
  return _RN5AWRUDBFind(ling, run.begin, run.length, kWordsOfBoth, kEitherWord, 0, 0) == 0;
}

// ---- Corrections ----

// Restores the options on every way out.
class ScanOptions {
 public:
  explicit ScanOptions(RN5AWLingCmnInfo* cmn) : cmn_(cmn), saved_(cmn->options) {
    cmn->options.exactInList = 1;
    cmn->options.spellCorrectionMode = std::max(cmn->options.spellCorrectionMode, 1u);
  }
  ~ScanOptions() { cmn_->options = saved_; }
  ScanOptions(const ScanOptions&) = delete;
  ScanOptions& operator=(const ScanOptions&) = delete;

 private:
  RN5AWLingCmnInfo* cmn_;
  RN5AWOptions saved_;
};

uint32_t Enter(RN5AWLingInfo* ling, const Run& run) {
  RN5WordSymbInfo* info = ling->lingCmnInfo->wordSymbInfo;
  RN5ClearAllSymbs(info);
  for (uint32_t i = 0; i < run.length; ++i) {
    const uint8_t shift = RN5SymIsUpper(run.begin[i], info->locale) ? kShiftOnce : kShiftNone;
    if (const uint32_t status = RN5AddExplicitSymb(info, run.begin[i], 0, shift, kAcceptDefault)) return status;
  }
  return kRn5Ok;
}

// The best word that is not the one typed, when no source knows that.
const RN5AWCandWord* BestCorrection(const RN5AWSelList& list) {
  if (list.count < 2 || !IsExactKind(KindOf(*SelLstWordAt(list, 0)))) return nullptr;
  for (uint32_t i = 1; i < list.count; ++i) {
    const RN5AWCandWord* word = SelLstWordAt(list, i);
    if (IsCorrected(*word)) return word;
  }
  return nullptr;
}

}  // namespace

uint32_t RN5AWScanBufForNextCustomWord(RN5AWLingInfo* ling, const uint16_t** text, uint32_t* length, uint16_t* word,
                                       uint16_t capacity, uint16_t* wordLength, uint8_t asksMaker,
                                       uint8_t keepsAllShapes) {
  if (const uint32_t status = _RN5AW_SysBasicCheck(ling)) return status;
  if (!text || !*text || !length || !word || !wordLength) return kRn5NullArgument;
  if (*length == 0) return kRn5OutOfRange;
  const RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  if (!cmn->rudbData && !cmn->dlmData) return kRn5NotAttached;
  if (capacity < kAwMaxWord) return kRn5BufferTooSmall;
  for (Run run; NextRun(text, length, &run);) {
    if (!IsNew(ling, run, asksMaker, keepsAllShapes)) continue;
    if (const uint32_t status = _RN5AWWordShapeCheck(run.begin, run.length)) return status;
    std::copy_n(run.begin, run.length, word);
    *wordLength = static_cast<uint16_t>(run.length);
    return kRn5Ok;
  }
  return kRn5NoWord;
}

uint32_t RN5AWScanBufForCustomWords(RN5AWLingInfo* ling, const uint16_t* text, uint32_t length, uint32_t start,
                                    uint32_t end, uint8_t asksMaker, uint8_t asTyped) {
  constexpr uint32_t kBefore = 128;  // enough to see where the first word begins
  if (const uint32_t status = _RN5AW_SysBasicCheck(ling)) return status;
  if (!text) return kRn5NullArgument;
  if (start >= length || end < start) return kRn5OutOfRange;
  const RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  if (!cmn->rudbData && !cmn->dlmData) return kRn5NothingLearns;

  const uint16_t* next = text + (start > kBefore ? start - kBefore : 0);
  uint32_t left = static_cast<uint32_t>(text + length - next);
  uint32_t status = kRn5Ok;
  while (left != 0 && (status == kRn5Ok || status == kRn5NotAttached)) {
    uint16_t word[kAwMaxWord];
    uint16_t wordLength = 0;
    const uint32_t found =
        RN5AWScanBufForNextCustomWord(ling, &next, &left, word, kAwMaxWord, &wordLength, asksMaker, asTyped);
    if (found == kRn5NoWordShape) continue;
    const uint32_t wordEnd = static_cast<uint32_t>(next - text);
    if (found != kRn5Ok || wordEnd > end) break;
    if (wordEnd - wordLength < start) continue;
    if (_RN5AWHasLanguageModel(cmn)) {
      RN5AWFillContextBuffer(ling, text, wordEnd - wordLength);
      status = _RN5AW_DLM_LearnText(ling, word, wordLength, 1, asTyped ? kStoreScannedAsTyped : kStoreScanned, 0);
    } else {
      status = _RN5AWRUDBAddWord(ling, word, wordLength, kRudbUnconfirmedFrequency);
    }
  }
  RN5AWFillContextBuffer(ling, nullptr, 0);
  return status;
}

uint32_t RN5AWScanBufForNextSpellCorrection(RN5AWLingInfo* ling, const uint16_t* text, uint32_t length, uint8_t* count,
                                            const RN5AWCandWord** correction, const uint16_t** wordStart,
                                            uint32_t* wordLength) {
  if (const uint32_t status = _RN5AW_SysBasicCheck(ling)) return status;
  if (!text || !count || !correction) return kRn5NullArgument;
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  const ScanOptions options(cmn);
  *count = 0;
  *correction = nullptr;
  for (Run run; NextRun(&text, &length, &run);) {
    if (_RN5AWIsAllDigits(run.begin, run.length) || _RN5AWWordShapeCheck(run.begin, run.length) != kRn5Ok) continue;
    if (Enter(ling, run) != kRn5Ok) return kRn5TooManySymbols;
    _RN5AWBuildScanList(ling, cmn->primaryLanguage, count);
    *correction = BestCorrection(*cmn->selList);
    if (!*correction) continue;
    if (wordStart) *wordStart = run.begin;
    if (wordLength) *wordLength = run.length;
    return kRn5Ok;
  }
  RN5ClearAllSymbs(cmn->wordSymbInfo);
  *count = 0;
  return kRn5NoWord;
}
