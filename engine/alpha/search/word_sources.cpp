#include "engine/alpha/search/word_sources.h"

#include <algorithm>
#include <string>

#include "engine/alpha/candidates/ranking.h"
#include "engine/alpha/candidates/sel_list.h"
#include "engine/alpha/records/call_checks.h"
#include "engine/alpha/records/input_checks.h"
#include "engine/alpha/records/language_tables.h"
#include "engine/alpha/records/word_kinds.h"
#include "engine/alpha/search/learned_sources.h"
#include "engine/alpha/search/model_words.h"
#include "engine/alpha/search/search.h"
#include "engine/alpha/store/words.h"
#include "engine/core/symbols/class.h"

namespace {

constexpr uint32_t kJamo = 17;
constexpr uint32_t kKorean = 18;
constexpr uint32_t kFirstPhonetic = 224;
constexpr uint32_t kTwoTo30 = 1u << 30;

bool HasMakerWords(const RN5AWLingInfo* ling) {
  return ling->mdbRegistered && ling->mdbReadData &&
         (ling->lingCmnInfo->options.enabledDatabases & kAwMakerDatabase) != 0;
}

bool ReadMakerWord(RN5AWLingInfo* ling, uint32_t shortest, RN5AWCandWord* word, uint32_t* index) {
  constexpr uint32_t kNextWord = 2;
  *word = NewWord(ling->lingCmnInfo, kKindMaker, 0);
  return ling->mdbReadData(ling, kNextWord, shortest, kAwMaxWord, word->symbols, word, index) == 0;
}

void AddWords(RN5AWLingInfo* ling, uint32_t start, uint32_t inputLen, uint32_t langPass, uint32_t* status) {
  const RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  const uint32_t language = LanguageNumber(cmn->primaryLanguage);
  const bool model = _RN5AWHasLanguageModel(cmn);
  if (language != kJamo && cmn->context.words[0].length != 0 && (model || *status == 0)) {
    *status = _RN5AWAddContextWords(ling, start, inputLen, langPass);
  }
  if (inputLen != 0 && (*status != 0 || !model)) *status = _RN5AWAddUdbWords(ling, start, inputLen, langPass);
  if (*status == 0) *status = _RN5AW_DLM_AddCategoryCandidates(ling, start, inputLen, langPass);
  if (*status == 0) *status = _RN5AWAddMdbWords(ling, start, inputLen, langPass);
  if (*status == 0 && language != kJamo && language != kKorean && language < kFirstPhonetic) {
    _RN5AWAddPunctAndDomains(ling, start, inputLen, langPass);
  }
}

// The characters that the first key may stand for.
void AddFirstKey(RN5AWLingInfo* ling, const RN5SymbRecord& key, uint32_t inputLen, uint32_t langPass) {
  const RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  const auto add = [&](uint16_t symbol, uint8_t kind, float frequency) {
    RN5AWCandWord word = NewWord(cmn, kind, frequency);
    word.wordLen = 1;
    word.symbols[0] = symbol;
    _RN5AWSelLstScoreAndAdd(ling, &word, inputLen, langPass);
  };
  const uint32_t alternatives = std::min<uint32_t>(key.alternativeCount, kMaxAlternatives);
  uint32_t forms = 0;
  for (uint32_t i = 0; i < alternatives; ++i) forms += key.alternatives[i].formCount;
  const uint32_t highest = _RN5AWUsesTraceRanking(cmn) ? forms : 1000;
  uint32_t number = 0;
  for (uint32_t i = 0; i < alternatives; ++i) {
    const RN5SymbAlt& alternative = key.alternatives[i];
    for (uint32_t k = 0; k < std::min<uint32_t>(alternative.formCount, kMaxForms); ++k) {
      if (!_RN5SymbolClassIsOne(alternative.lower[k])) continue;
      add(alternative.lower[k], kKindKeyPunct, static_cast<float>(highest - std::min(highest, number++)));
    }
  }
  if (key.kind != kKeyLetter && key.kind != kSymbolKindOther) return;
  const uint16_t own = TypedSymbol(key);
  const uint8_t symbolClass = RN5GetSymbolClass(own);
  if (own == 0 || symbolClass == kSymbolPunctuation || symbolClass == kSymbolDigit) return;
  add(own, kKindLdb, 0);
}

// ---- Traces ----

void AddTraceText(RN5AWLingInfo* ling, std::u16string_view text, float frequency, uint32_t inputLen,
                  uint32_t langPass) {
  RN5AWCandWord word = NewWord(ling->lingCmnInfo, kKindFixed, frequency);
  word.wordLen = static_cast<uint16_t>(text.size());
  std::copy(text.begin(), text.end(), word.symbols);
  word.fromPieces = 1;
  _RN5AWSelLstScoreAndAdd(ling, &word, inputLen, langPass);
}

constexpr uint32_t kCommandWordSize = 68;
constexpr uint32_t kLongestCommand = 32;

// The caller's table holds 16-bit values in the machine's order.
uint16_t UnitAt(const uint8_t* record, uint32_t at) {
  uint16_t unit = 0;
  std::copy_n(record + at, sizeof(unit), reinterpret_cast<uint8_t*>(&unit));
  return unit;
}

}  // namespace

void _RN5AWAddSourceWords(RN5AWLingInfo* ling, uint32_t start, uint32_t inputLen, uint8_t* added, uint32_t langPass,
                          uint32_t flags, uint8_t correctionMode) {
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  const uint32_t before = cmn->selList->accepted;
  uint32_t status = _RN5AWSearchSetup(ling, start, inputLen, correctionMode, cmn->build.searchFlags,
                                      static_cast<uint8_t>(LanguageNumber(cmn->ldbLanguage)));
  if (flags & kSourcesWords) AddWords(ling, start, inputLen, langPass, &status);
  if ((flags & kSourcesShortcuts) && start == 0 && inputLen != 0) {
    if (cmn->options.userAutoSubstitution && status == 0) {
      status = _RN5AWAddUserSubstitutions(ling, start, inputLen, langPass);
    }
    if (cmn->options.ldbAutoSubstitution && status == 0) {
      _RN5AWAddLdbSubstitutions(ling, start, inputLen, langPass);
    }
  }
  if (flags & kSourcesDeleted) _RN5AW_DLM_AddDeletedWordMarkers(ling, start, inputLen, langPass);
  const bool trace = cmn->build.traceInput && cmn->options.traceSources && cmn->wordSymbInfo->count != 0;
  if ((flags & kSourcesTrace) && inputLen != 0 && trace) {
    _RN5AWAddTracePunct(ling, start, inputLen, langPass);
    _RN5AWAddGdbWords(ling, start, inputLen, langPass);
  }
  *added = SelLstAddedSince(*cmn->selList, before);
  cmn->search.startIndex = cmn->search.symbolCount = cmn->search.significantCount = 0;
}

uint32_t _RN5AWAddMdbWords(RN5AWLingInfo* ling, uint32_t start, uint32_t inputLen, uint32_t langPass) {
  const RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  if (!HasMakerWords(ling)) return 0;
  if (inputLen == 0 && !(cmn->options.enabledDatabases & kAwDynamicModel)) return 0;
  const uint32_t shortest = cmn->search.minWordLength;
  RN5AWCandWord word;
  for (uint32_t index = 0; ReadMakerWord(ling, shortest, &word, &index);) {
    if (word.wordLen < shortest || word.wordLen == 0 || word.wordLen > kAwMaxWord) continue;
    word.frequency = index < kTwoTo30 ? static_cast<float>(kTwoTo30 - index) : 1;
    if (word.kindCode == 6) word.frequency *= 10;
    if (word.kindCode == kKindMaker) word.frequency = std::max(1.0f, word.frequency / 10);
    const uint32_t status = _RN5AWAddWordChecked(ling, &word, start, inputLen, langPass);
    if (status != kRn5Ok && status != kRn5NotMatched) return status;
  }
  return 0;
}

uint32_t _RN5AWMdbHasWord(RN5AWLingInfo* ling, const uint16_t* symbols, uint32_t length) {
  if (!HasMakerWords(ling)) return kRn5NoWord;
  const uint32_t language = ling->lingCmnInfo->primaryLanguage;
  const auto same = [language](uint16_t typed, uint16_t listed) {
    return typed == listed || RN5SymToOther(typed, language) == listed;
  };
  RN5AWCandWord word;
  for (uint32_t index = 0; ReadMakerWord(ling, length, &word, &index);) {
    if (word.wordLen == length && std::equal(symbols, symbols + length, word.symbols, same)) return kRn5WordFound;
  }
  return kRn5NoWord;
}

uint32_t _RN5AWAddFixedText(RN5AWLingInfo* ling, uint32_t start, uint32_t inputLen, uint32_t langPass,
                            const char16_t* text, float frequency) {
  RN5AWCandWord word = NewWord(ling->lingCmnInfo, kKindLdb, frequency);
  const std::u16string_view all = text;
  word.wordLen = static_cast<uint16_t>(std::min<size_t>(all.size(), kAwMaxWord));
  std::copy_n(all.begin(), word.wordLen, word.symbols);
  return _RN5AWAddWordChecked(ling, &word, start, inputLen, langPass);
}

uint32_t _RN5AWAddPunctAndDomains(RN5AWLingInfo* ling, uint32_t start, uint32_t inputLen, uint32_t langPass) {
  constexpr uint32_t kLongestForDomains = 4;
  const RN5WordSymbInfo* info = ling->lingCmnInfo->wordSymbInfo;
  if (inputLen == 1 && start < info->count) AddFirstKey(ling, info->symbols[start], inputLen, langPass);
  if (inputLen == 0 || inputLen > kLongestForDomains) return 0;
  _RN5AWAddFixedText(ling, start, inputLen, langPass, u".com", 99);
  _RN5AWAddFixedText(ling, start, inputLen, langPass, u".net", 98);
  _RN5AWAddFixedText(ling, start, inputLen, langPass, u".org", 97);
  return 0;
}

// A trace that ends on the space bar may be a one-letter word, or a mark behind the word before.
uint32_t _RN5AWAddTracePunct(RN5AWLingInfo* ling, uint32_t start, uint32_t inputLen, uint32_t langPass) {
  constexpr float kLetterFrequency = 3435973888.0f;
  constexpr float kMarkFrequency = 2576980480.0f;
  constexpr uint8_t kWithoutSpaces[] = {30, 43, 44, 110, 196};
  constexpr char16_t kNoBreakSpace = 0xA0;
  const RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  const uint32_t language = cmn->ldbLanguage;
  const uint32_t number = LanguageNumber(language);
  if (inputLen < 2 || start + inputLen > cmn->wordSymbInfo->count || number >= kFirstPhonetic) return 0;
  if (std::find(std::begin(kWithoutSpaces), std::end(kWithoutSpaces), number) != std::end(kWithoutSpaces)) return 0;
  const RN5SymbRecord* symbols = cmn->wordSymbInfo->symbols + start;
  if (symbols[inputLen - 1].alternatives[0].lower[0] != ' ') return 0;

  uint16_t letters[kMaxOneLetterWords];
  uint32_t count = 0;
  _RN5AWOneLetterWords(language, letters, &count);
  for (uint32_t i = 0; i < count; ++i) {
    const char16_t text[] = {letters[i], u' '};
    AddTraceText(ling, {text, 2}, kLetterFrequency, inputLen, langPass);
  }
  const bool spaceFirst = symbols[0].alternatives[0].lower[0] == ' ';
  const char16_t before = number == 12 || number == 90 ? kNoBreakSpace : u' ';
  const uint32_t marks = _RN5AWTermPunctCount(ling, language);
  for (uint32_t i = 0; i < marks; ++i) {
    const char16_t text[] = {before, _RN5AWTermPuncts(ling, language, i), u' '};
    const float frequency = kMarkFrequency + 100.0f * static_cast<float>(marks - i);
    AddTraceText(ling, {text + 1, 2}, frequency, inputLen, langPass);
    if (spaceFirst) AddTraceText(ling, {text, 3}, frequency, inputLen, langPass);
  }
  return 0;
}

uint32_t _RN5AWAddGdbWords(RN5AWLingInfo* ling, uint32_t start, uint32_t inputLen, uint32_t langPass) {
  const RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  if (inputLen < 2) return 0;
  for (uint32_t i = 0; i < cmn->commandWords.count; ++i) {
    const uint8_t* record = cmn->commandWords.records + size_t{i} * kCommandWordSize;
    RN5AWCandWord word = NewWord(cmn, kKindFixed, 0);
    word.wordLen = std::min<uint16_t>(record[0], kLongestCommand);
    for (uint32_t k = 0; k < word.wordLen; ++k) word.symbols[k] = UnitAt(record, 4 + 2 * k);
    word.commandCode = UnitAt(record, 2);
    word.langSource = cmn->wordSymbInfo->secondaryActive ? 2 : 1;
    _RN5AWAddWordChecked(ling, &word, start, inputLen, langPass);
  }
  return 0;
}

uint32_t RN5AWGDBInit(RN5AWLingInfo* ling, const uint8_t* records, uint32_t count) {
  if (const uint32_t status = _RN5AW_SysBasicCheck(ling)) return status;
  if (!records) return kRn5NullArgument;
  if (count == 0) return kRn5OutOfRange;
  for (uint32_t i = 0; i < count; ++i) {
    const uint8_t* record = records + size_t{i} * kCommandWordSize;
    if (record[0] < 1 || record[0] > kLongestCommand || UnitAt(record, 2) == 0) return kRn5DatabaseDamaged;
  }
  ling->lingCmnInfo->commandWords = {records, count};
  return kRn5Ok;
}

uint32_t RN5AWGDBReset(RN5AWLingInfo* ling) {
  if (const uint32_t status = _RN5AW_SysBasicCheck(ling)) return status;
  if (!ling->lingCmnInfo->commandWords.records) return kRn5NoCommandWords;
  ling->lingCmnInfo->commandWords.count = 0;
  return kRn5Ok;
}
