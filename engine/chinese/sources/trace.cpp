// Binds the alphabetic engine that reads traces to the Chinese one.
#include "engine/chinese/sources/trace.h"
#include "engine/alpha/database/languages.h"
#include "engine/alpha/records/call_checks.h"

#include <algorithm>

#include "engine/alpha/database/image.h"
#include "engine/alpha/records/list_state.h"
#include "engine/alpha/setup/options.h"
#include "engine/alpha/setup/system.h"
#include "engine/chinese/database/ldb.h"
#include "engine/chinese/dictionaries/dictionary.h"
#include "engine/chinese/spelling/spell.h"
#include "engine/chinese/state/build_cache.h"

namespace {

// Lets an alphabetic engine read traces as Chinese spellings. Binding stores that engine in the
// trace state, registers a callback that feeds it the user's phrases as words, and in a phonetic
// mode selects the matching spelling database. `trace.ready` is set only once the versions of both
// databases agree. From then on the engine pulls words through the callback, which finds its way
// back to the Chinese record through the module table.
constexpr uint32_t kVersionUnits = 100;
constexpr uint16_t kFirstPrivateForm = 0xF200;  // letters that start a bopomofo syllable have forms of their own
constexpr uint32_t kComparedUnits = 8;          // "01.02.03": the two databases were made together

// The version behind the first V of a version text; empty when there isn't enough of it.
struct VersionText {
  uint16_t units[kVersionUnits];
  uint16_t length = 0;

  const uint16_t* number() const {
    const uint16_t* end = units + length;
    const uint16_t* v = std::find(units, end, uint16_t{'V'});
    // Needs the V and eight units behind it: "V01.02.03" has 9 > 8 and passes, one unit less gives
    // null. A text without a V gives null as well, since the difference is then 0.
    return end - v > static_cast<ptrdiff_t>(kComparedUnits) ? v + 1 : nullptr;
  }
};

// Keeps the low byte of the database number and adds the variant of the mode: 0x12E1 with bopomofo
// gives 0xE1 + 0x600 = 0x6E1.
uint32_t SpellingLanguage(uint32_t ldbNumber, uint32_t mode) {
  const uint32_t variant = mode == kCpBopomofo ? 0x600 : mode == kCpDoublePinyin ? 0x900 : 0x500;
  return (ldbNumber & 0xFF) + variant;
}

// Of an external spelling.
bool IsInsideSyllable(uint16_t symbol) { return !IsPinyinStart(symbol) && symbol < kFirstPrivateForm; }

}  // namespace

// Drops what was read but keeps the binding: `alpha`, `ling` and `ready` stay as they are.
void RN5_CP_Trace_Clear(RN5CPTraceState* trace) {
  trace->spell.count = 0;
  trace->wordCount = 0;
  trace->activePrefix = kCpNoTracePrefix;
}

RN5Status RN5_CP_Trace_LdbSync(RN5CPLingInfo* ling, uint32_t mode) {
  RN5CPTraceState& trace = ling->trace;
  // Cleared first, so that each early return below leaves traces switched off.
  trace.ready = 0;
  const RN5Status chosen = RN5AWLdbSetLanguage(trace.alpha, SpellingLanguage(ling->ldbNumber, mode), 0);
  if (chosen != kRn5Ok) return chosen == kRn5DatabaseLanguage ? kRn5DatabaseNumber : chosen;

  VersionText chinese;
  VersionText spelling;
  if (const RN5Status status = RN5CPLdbGetVersion(ling, 0, chinese.units, kVersionUnits, &chinese.length)) {
    return status;
  }
  if (const RN5Status status = RN5AWLdbGetVersion(trace.alpha, spelling.units, kVersionUnits, &spelling.length)) {
    return status;
  }
  const uint16_t* a = chinese.number();
  const uint16_t* b = spelling.number();
  if (a == nullptr || b == nullptr || !std::equal(a, a + kComparedUnits, b)) return kRn5DatabaseNumber;
  trace.ready = 1;
  return kRn5Ok;
}

// Each phrase is two words, its initials and its whole spelling; in double pinyin, where all syllables are short, only
// the spelling. `index` counts the words.
uint32_t RN5_CP_Trace_MDBCallback(RN5AWLingInfo* alpha, uint32_t request, uint32_t minLength, uint32_t maxLength,
                                  uint16_t* symbols, RN5AWCandWord* word, uint32_t* index) {
  constexpr uint32_t kExactLength = 1;
  RN5LingChange* module = alpha->lingCmnInfo->wordSymbInfo->modules[kSlotChinese];
  if (module == nullptr) return kRn5IndexPastEnd;
  RN5CPLingInfo* ling = reinterpret_cast<RN5CPLingInfo*>(module);  // it heads the record
  if (request == kExactLength) maxLength = minLength;
  const uint32_t wordsOfPhrase = ling->inputMode == kCpDoublePinyin ? 1 : 2;
  for (;;) {
    RN5CPPhrase phrase;
    RN5CPExternalSpell spell;
    // With two words for each phrase, indexes 6 and 7 both fetch phrase 3: first its initials,
    // then its whole spelling. In double pinyin index 7 is simply phrase 7.
    const RN5Status status =
        RN5CPUdbGetPhrase(ling, kCpUserAdded | kCpLearned, *index / wordsOfPhrase, &phrase, &spell);
    if (status != kRn5Ok && status != kRn5DictionaryChanged) return status;
    const bool initials = wordsOfPhrase == 2 && *index % 2 == 0;
    // Moves on before the length is checked, so a word that doesn't fit isn't met again, and the
    // next call continues behind the one returned.
    ++*index;
    const uint16_t* end = spell.symbols + spell.count;
    // Closes the gaps in place without touching spell.count; from here on only `end` tells the
    // length.
    if (initials) end = std::remove_if(spell.symbols, spell.symbols + spell.count, IsInsideSyllable);
    const uint32_t length = static_cast<uint32_t>(end - spell.symbols);
    if (length == 0 || length < minLength || length > std::min(maxLength, kAwMaxWord)) continue;
    std::copy_n(spell.symbols, length, symbols);
    word->wordLen = static_cast<uint16_t>(length);
    return kRn5Ok;
  }
}

RN5Status RN5CPTraceInit(RN5CPLingInfo* ling, RN5AWLingInfo* alpha) {
  if (!IsReady(ling)) return kRn5NotInitialised;
  RN5CPTraceState& trace = ling->trace;
  if (alpha == nullptr) {
    // The old engine has to lose its option before the pointer to it is dropped.
    if (trace.alpha != nullptr) trace.alpha->lingCmnInfo->options.tracesForChinese = 0;
    trace.alpha = nullptr;
    trace.ready = 0;
    RN5_CP_Trace_Clear(&trace);
    RN5_CP_Invalidate(ling);
    return kRn5Ok;
  }
  if (_RN5AW_SysBasicCheck(alpha) != kRn5Ok || alpha->ldbReadData == nullptr) return kRn5OutOfRange;
  alpha->lingCmnInfo->options.tracesForChinese = 1;
  RN5ClearDownshiftDefault(alpha);
  // Must be set before the database is chosen, because RN5_CP_Trace_LdbSync works on trace.alpha.
  trace.alpha = alpha;
  trace.ling = ling;
  RN5Status status = RN5AWRegisterMDB(alpha, RN5_CP_Trace_MDBCallback);
  if (status == kRn5Ok && IsPhonetic(ling->inputMode)) status = RN5_CP_Trace_LdbSync(ling, ling->inputMode);
  // Runs after a failure too: the binding has already changed by then.
  RN5_CP_Invalidate(ling);
  return status;
}
