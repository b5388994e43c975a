// Candidates, prefixes and the spelling above them, as Java shows them.
#include <algorithm>
#include <cstring>

#include "bridge/chinese/keyboard.h"
#include "bridge/files/databases.h"
#include "engine/chinese/database/chars.h"
#include "engine/chinese/list/candidates.h"
#include "engine/chinese/list/selection.h"
#include "engine/chinese/spelling/spell.h"
#include "engine/chinese/state/context.h"
#include "engine/chinese/system.h"
#include "platform/log.h"

namespace {

constexpr const char* kLogTag = "PYM_CHN";
constexpr uint16_t kSyllableMark = '_';
constexpr uint16_t kNoInitialKey = 0xF24A;  // double pinyin: the syllable begins with its vowel

constexpr uint16_t kStrokes[] = {0x4E00, 0x4E28, 0x4E3F, 0x4E36, 0x4E5B, 0xFF1F};
constexpr char16_t kRadicals[] = u"日月金木水火土竹戈十大中一弓人心手口尸廿山女田難卜重";  // A to Z
static_assert(std::size(kRadicals) == 'Z' - 'A' + 2);

uint16_t Radical(uint16_t letter) {
  if (letter >= 'a' && letter <= 'z') return kRadicals[letter - 'a'];
  return letter >= 'A' && letter <= 'Z' ? kRadicals[letter - 'A'] : letter;
}

// How a symbol of a spelling is shown; 0 for one that isn't.
uint16_t Shown(uint16_t symbol) {
  if (symbol == kSyllableMark) return 0;
  if (symbol == kNoInitialKey) return '*';
  if (CHN_IsInMode(kJavaStroke)) return symbol >= 1 && symbol <= std::size(kStrokes) ? kStrokes[symbol - 1] : symbol;
  if (IsInCangjie()) return Radical(symbol);
  constexpr uint16_t kFirstStart = 0xF205;
  constexpr uint16_t kFirstLetter = 0x3105;
  const bool start = symbol >= kFirstStart && symbol < kFirstStart + kCpBopomofoLetters;
  return start && CHN_IsInMode(kJavaBopomofo) ? static_cast<uint16_t>(symbol - kFirstStart + kFirstLetter) : symbol;
}

void AddToSpelling(uint16_t unit) {
  if (unit != 0 && sCPIME.spellingLength < kCpMaxSpell) sCPIME.spelling[sCPIME.spellingLength++] = unit;
}

void SetSpelling(const RN5CPPhrase& phrase) {
  std::memset(sCPIME.spelling, 0, sizeof(sCPIME.spelling));
  sCPIME.spellingLength = 0;
  for (uint32_t i = 0; i < phrase.count; ++i) AddToSpelling(phrase.chars[i]);
}

// The engine's spelling, of a list that is up to date.
RN5Status FetchSpelling(RN5CPExternalSpell* spell) {
  const RN5Status status = RN5CPGetSpell(&sCPIME.ling, spell);
  if (status != kRn5ListStale) return status;
  const RN5Status built = BuildChineseList();
  return built == kRn5Ok ? RN5CPGetSpell(&sCPIME.ling, spell) : built;
}

RN5CPExternalSpell InPinyin(const RN5CPExternalSpell& spell) {
  if (!CHN_IsInMode(kJavaDoublePinyin)) return spell;
  RN5CPExternalSpell pinyin = {};
  RN5CPDoublePinyinToPinyin(&sCPIME.ling, &spell, &pinyin);
  return pinyin;
}

bool HasDatabase() { return IsReady(&sCPIME.ling) && IsChineseDatabase(ActiveDatabase()); }

// What a conversion of characters needs and leaves in the log. Which characters the user wrote is nobody's business.
bool MayConvert(const char* name, uint32_t count) {
  if (!HasDatabase()) {
    LogInfo(kLogTag, "%s : chn engine hasnot init!!", name);
    return false;
  }
  LogInfo(kLogTag, "PYM_CHN_%s, uniCodeLen = %d, inputMode = %d, ldbNum = %d", name, count, sCPIME.ling.inputMode,
          ActiveDatabase());
  return true;
}

}  // namespace

RN5Status PYM_CHN_GetPhrase(uint32_t index, ChineseText* text, uint32_t* type) {
  *text = {};
  *type = 0;
  sCPIME.phrase = {};
  const RN5Status status = RN5CPGetPhrase(&sCPIME.ling, index & 0xFFFF, &sCPIME.phrase, nullptr, type);
  if (status == kRn5ListStale) return BuildChineseList();  // the caller asks again
  if (status == kRn5Ok) *text = {sCPIME.phrase.chars, sCPIME.phrase.count};
  return status;
}

RN5Status PYM_CHN_ChoosePhrase(uint32_t index) {
  const RN5Status chosen = RN5CPSelectPhrase(&sCPIME.ling, index & 0xFFFF, nullptr);
  if (chosen != kRn5Ok && chosen != kRn5AllSelected) return chosen;
  RN5CPPhrase phrase = {};
  uint8_t covered = 0;
  const RN5Status selection = RN5CPGetSelection(&sCPIME.ling, &phrase, nullptr, &covered);
  if (selection != kRn5Ok && selection != kRn5HistoryEmpty) return chosen;

  if (covered == sCPIME.input.count) {
    SetSpelling(phrase);
    const bool committed = RN5CPCommitSelection(&sCPIME.ling) == kRn5Ok;
    if (committed && RN5ClearAllSymbs(&sCPIME.input) == kRn5Ok) BuildChineseList();
    return kRn5AllSelected;
  }
  RN5CPExternalSpell spell;
  if (RN5CPGetSpell(&sCPIME.ling, &spell) != kRn5ListStale) return kRn5Ok;
  return BuildChineseList();
}

ChineseText PYM_CHN_GetSpell() {
  SetSpelling({});
  RN5CPExternalSpell spell = {};
  if (FetchSpelling(&spell) != kRn5Ok || spell.count == 0) return {};
  RN5CPPhrase selected = {};
  RN5CPGetSelection(&sCPIME.ling, &selected, nullptr, nullptr);
  SetSpelling(selected);
  if (uint32_t{selected.count} + spell.count < kCpMaxSpell) {
    const RN5CPExternalSpell rest = InPinyin(spell);
    for (uint32_t i = 0; i < rest.count; ++i) AddToSpelling(Shown(rest.symbols[i]));
  }
  return PYM_CHN_RefinedSpell();
}

ChineseText PYM_CHN_RefinedSpell() { return {sCPIME.spelling, static_cast<int32_t>(sCPIME.spellingLength)}; }

ChineseText PYM_CHN_DoublePY_GetLastInitial() {
  constexpr ChineseText kNone = {nullptr, -1};
  if (!CHN_IsInMode(kJavaDoublePinyin)) return kNone;
  RN5CPExternalSpell spell = {};
  if (RN5CPGetSpell(&sCPIME.ling, &spell) != kRn5Ok || spell.count == 0) return kNone;
  uint32_t keys = 0;  // of the last syllable
  while (keys < spell.count) {
    const uint16_t symbol = spell.symbols[spell.count - 1 - keys];
    if (symbol == kSyllableMark || symbol == kCpDelimiter) break;
    ++keys;
  }
  if (keys % 2 == 0 || sCPIME.spellingLength == 0) return {};
  const uint32_t last = std::min(sCPIME.spellingLength, kCpMaxSpell) - 1;
  const uint32_t letters = last > 0 && sCPIME.spelling[last] == 'h' ? 2 : 1;  // zh, ch, sh
  return {sCPIME.spelling + last + 1 - letters, static_cast<int32_t>(letters)};
}

ChineseText PYM_CHN_GetPrefix(uint32_t index) {
  std::memset(sCPIME.prefix, 0, sizeof(sCPIME.prefix));
  RN5CPExternalSpell spell = {};
  if (index == RN5CPGetPrefixCount(&sCPIME.ling)) return {};
  if (RN5CPGetPrefix(&sCPIME.ling, index & 0xFF, &spell) != kRn5Ok) return {};
  const RN5CPExternalSpell shown = InPinyin(spell);
  std::replace_copy(shown.symbols, shown.symbols + shown.count, sCPIME.prefix, kNoInitialKey, uint16_t{'*'});
  return {sCPIME.prefix, shown.count};
}

RN5Status PYM_CHN_SetActivePrefix(uint32_t index) {
  const RN5Status status = RN5CPSetActivePrefix(&sCPIME.ling, index & 0xFF);
  const bool bilingual = status == kRn5IndexPastEnd && RN5CPHasBilingualPrefix(&sCPIME.ling);
  return bilingual ? RN5CPSetActivePrefix(&sCPIME.ling, kCpBilingualPrefix) : status;
}

RN5Status PYM_CHN_PreparePrediction(const uint16_t* context, uint32_t length) {
  if (length == 0) return kRn5Failed;
  if (const RN5Status status = RN5CPSetContext(&sCPIME.ling, context, length)) return status;
  RN5Status status = RN5ClearAllSymbs(&sCPIME.input);
  RN5CPPhrase first;
  if (status == kRn5Ok) status = RN5CPGetPhrase(&sCPIME.ling, 0, &first, nullptr, nullptr);
  return status == kRn5ListStale ? BuildChineseList() : status;
}

RN5Status PYM_CHN_EnableFullSentence(bool on) {
  if (!IsPhonetic(sCPIME.ling.inputMode)) return kRn5NoTableForMode;
  return on ? RN5CPSetFullSentence(&sCPIME.ling) : RN5CPClearFullSentence(&sCPIME.ling);
}

RN5Status PYM_CHN_GetSpelling(uint16_t character, uint32_t index, RN5CPExternalSpell* spelling) {
  if (!HasDatabase()) {
    LogInfo(kLogTag, "PYM_CHN_GetSpelling : bad param or chn engine hasnot init!!");
    return kRn5NotInitialised;
  }
  LogInfo(kLogTag, "get char spell: index = %d, inputMode = %d ldbNum = %d", index, sCPIME.ling.inputMode,
          ActiveDatabase());
  return RN5CPGetCharSpell(&sCPIME.ling, character, index, false, spelling);
}

RN5Status PYM_CHN_SimplifiedToTraditional(uint16_t* units, uint32_t count) {
  if (!MayConvert("SimplifiedToTraditional", count)) return kRn5NotInitialised;
  return RN5CPSimplifiedToTraditional(&sCPIME.ling, units, count);
}

RN5Status PYM_CHN_TraditionalToSimplified(uint16_t* units, uint32_t count) {
  if (!MayConvert("TraditionalToSimplified", count)) return kRn5NotInitialised;
  return RN5CPTraditionalToSimplified(&sCPIME.ling, units, count);
}
