// Learns whole texts, and words that the host gives.
#include <algorithm>

#include "base/hash.h"
#include "engine/alpha/records/call_checks.h"
#include "engine/alpha/records/context_words.h"
#include "engine/alpha/records/language_match.h"
#include "engine/alpha/store/categories.h"
#include "engine/alpha/store/explicit_words.h"
#include "engine/alpha/store/kept_context.h"
#include "engine/alpha/store/learning.h"
#include "engine/alpha/store/room.h"
#include "engine/alpha/store/word_forms.h"
#include "engine/alpha/store/word_shapes.h"
#include "engine/core/symbols/class.h"

namespace {

constexpr uint32_t kShortestAdded = 2;

// Looks at words[0] alone. An empty context gives false, so a text with nothing before it doesn't
// count as the start of a sentence.
bool OpensSentence(const ContextList& context) {
  return context.count != 0 && context.words[0].length == 1 && EndsSentence(context.words[0].text[0]);
}

// A word, or a mark, behind what was learned before it.
struct TextLearner {
  RN5AWLingInfo* ling;
  // LearnText lets through 0 or 1. With 0 a mark is still entered with a count of 1, while its
  // links get 0.
  uint32_t count;
  uint32_t source;
  // kNoItem files words under the user's category, any other item under the application's.
  uint32_t item;
  RN5AWContextWord before[kAwContextWords];

  // The run is pushed into `before` as the last step. Pushed sooner, the word would stand in its
  // own context, and so would the marks and the other form that are learned from the same
  // `before`.
  void learn(const uint16_t* word, uint32_t length, bool keepsMarks) {
    ContextList context;
    _RN5AW_DLM_BuildContext(ling, before, &context);
    const uint32_t category = item == kNoItem ? kUserCategory : kApplicationCategory;
    const StoreUse use = {word, length, category, 0, static_cast<int32_t>(count), source, OpensSentence(context)};
    const StoreLearned learned = _RN5AW_DLM_LearnWord(ling, use);
    if (learned.id != kNone) {
      _RN5AW_DLM_LearnLinks(ling, learned.id, context, item, static_cast<int32_t>(count));
      // Only the core goes on to the other form. For 6 symbols with one leading and one trailing
      // mark that is 4 symbols from offset 1.
      learnOtherForm(word + learned.leading, length - learned.leading - learned.trailing, learned.language, use);
    }
    if (keepsMarks) learnMarks(word, length, learned);
    _RN5AWPushContextWord(word, length, 0, before);
  }

 private:
  // Behind the other forms of the words before it, too.
  void learnOtherForm(const uint16_t* word, uint32_t length, uint32_t language, StoreUse use) {
    RN5AWWordForm form;
    if (!GetFormToLearn(ling, word, length, language, &form)) return;
    use.text = form.text;
    use.length = form.length;
    use.language = form.language;
    const StoreLearned learned = _RN5AW_DLM_LearnWord(ling, use);
    if (learned.id == kNone) return;
    ContextList context;
    _RN5AW_DLM_BuildContext(ling, before, &context, form.language);
    _RN5AW_DLM_LearnLinks(ling, learned.id, context, item, static_cast<int32_t>(count));
  }

  // A mark in front of a word, behind it or by itself is the word that was written there.
  void learnMarks(const uint16_t* word, uint32_t length, const StoreLearned& learned) {
    // A single mark is reported as trailing, not leading, so it needs a case of its own to be
    // learned behind `before`.
    const bool alone = length == 1 && learned.trailing == 1;
    if (learned.leading == 1 || alone) learnMark(word[0], before);
    // Goes on only if something stands between the marks. A lone mark has 0 + 1 >= 1 and is not
    // learned twice; two marks without a word have 1 + 1 >= 2 and stop here as well.
    if (learned.trailing != 1 || learned.leading + 1 >= length) return;
    RN5AWContextWord history[kAwContextWords];
    // The trailing mark follows the word, not what came before it, so the word is pushed into a
    // copy first. For 5 symbols with one trailing mark the copy gets the first 4. `before` must
    // stay as it is, since learn() pushes the whole run there itself.
    std::copy_n(before, kAwContextWords, history);
    _RN5AWPushContextWord(word + learned.leading, length - learned.leading - 1, 0, history);
    learnMark(word[length - 1], history);
  }

  // Enters the mark as a confirmed word in the current language, and once more in the language of
  // its other form if there is one. Each entry gets links from a context built in its own
  // language.
  void learnMark(uint16_t mark, const RN5AWContextWord* history) {
    const auto learnIn = [&](uint32_t language) {
      const uint32_t category = item == kNoItem ? kUserCategory : kApplicationCategory;
      const uint16_t id = EnterWord(ling, {&mark, 1, category, language, std::max(count, 1u), kConfirmedWord});
      if (id == kNone) return;
      ContextList context;
      _RN5AW_DLM_BuildContext(ling, history, &context, language);
      _RN5AW_DLM_LearnLinks(ling, id, context, item, static_cast<int32_t>(count));
    };
    const uint32_t language = WithVariant(CurrentLanguage(ling->lingCmnInfo));
    learnIn(language);
    RN5AWWordForm form;
    if (GetFormToLearn(ling, &mark, 1, language, &form)) learnIn(form.language);
  }
};

// Calls `visit(begin, length)` for each run of symbols without white space that begins in text[start, end).
template <typename Visit>
void ForEachRun(const uint16_t* text, uint32_t start, uint32_t end, Visit visit) {
  // With two letters, two spaces and a letter in [0, 5) the visits are (0, 2) and (4, 1). A run
  // that goes on past `end` is visited only up to it, and trailing white space leads to no visit.
  for (uint32_t at = start; at < end;) {
    while (at < end && _RN5_IsWhitespaceSymbol(text[at])) ++at;
    const uint32_t begin = at;
    while (at < end && !_RN5_IsWhitespaceSymbol(text[at])) ++at;
    if (at != begin) visit(begin, at - begin);
  }
}

// While a text is scanned its language is the only one, and no other list of words learns.
class ScanSettings {
 public:
  // The initialisers save the four values before the body overwrites them, so the order matters.
  ScanSettings(RN5AWLingCmnInfo* cmn, uint32_t language)
      : cmn_(cmn),
        primary_(cmn->primaryLanguage),
        secondary_(cmn->secondaryLanguage),
        enabled_(cmn->options.enabledDatabases),
        secondaryActive_(cmn->wordSymbInfo->secondaryActive) {
    cmn->primaryLanguage = language;
    cmn->secondaryLanguage = 0;
    cmn->wordSymbInfo->secondaryActive = 0;
    cmn->options.enabledDatabases &= static_cast<uint8_t>(~kAwContextDatabase);
  }
  ~ScanSettings() {
    cmn_->primaryLanguage = primary_;
    cmn_->secondaryLanguage = secondary_;
    cmn_->wordSymbInfo->secondaryActive = secondaryActive_;
    // The whole byte is put back, not just the one bit, so a change to the enabled databases made
    // during a scan is lost.
    cmn_->options.enabledDatabases = enabled_;
  }
  ScanSettings(const ScanSettings&) = delete;
  ScanSettings& operator=(const ScanSettings&) = delete;

 private:
  RN5AWLingCmnInfo* cmn_;
  uint32_t primary_;
  uint32_t secondary_;
  uint8_t enabled_;
  uint8_t secondaryActive_;
};

}  // namespace

uint32_t _RN5AW_DLM_LearnText(RN5AWLingInfo* ling, const uint16_t* text, uint32_t length, uint32_t count,
                              uint32_t source, uint8_t keepsMarks) {
  constexpr uint32_t kWordAndMarks = 3;
  if (!text) return kRn5NullArgument;
  // Takes a count of 0 or 1. The limit on the length also keeps the copy below within `kept`.
  if (length < 1 || length > kAwMaxWord || count > 1) return kRn5OutOfRange;
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  if (ReportsChange(cmn)) return kRn5Failed;
  uint16_t kept[kAwMaxWord];  // the text may stand in a list, and the host makes another one before it answers
  std::copy_n(text, length, kept);
  _RN5AW_DLM_NoteChange(cmn);
  ForEachItem(cmn->applicationContext, [&](uint32_t item) {
    TextLearner learner = {ling, count, source, item, {}};
    // Each item starts from its own copy of the current context, so the runs learned for one item
    // don't turn up as context for the next. The shared context itself isn't moved on; that is
    // left to the caller.
    std::copy_n(cmn->context.words, kAwContextWords, learner.before);
    ForEachRun(kept, 0, length, [&](uint32_t begin, uint32_t run) {
      _RN5AW_DLM_MakeRoom(cmn, kWordAndMarks);
      learner.learn(kept + begin, run, keepsMarks != 0);
    });
  });
  return kRn5Ok;
}

// Enters the word without a context, so no links are learned. What LearnWord answers isn't passed
// on: kRn5Ok tells that the arguments were accepted and the store could be changed.
uint32_t RN5AWDLMAddWord(RN5AWLingInfo* ling, const uint16_t* word, uint32_t length) {
  if (const uint32_t status = CheckStoreChange(ling)) return status;
  if (!word) return kRn5NullArgument;
  if (length < kShortestAdded || length > kAwMaxWord) return kRn5OutOfRange;
  if (!MayBeStored(word, length)) return kRn5SymbolNotAllowed;
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  _RN5AW_DLM_NoteChange(cmn);
  _RN5AW_DLM_MakeRoom(cmn, 1);
  _RN5AW_DLM_LearnWord(ling, {word, length, kUserCategory, kAnyLanguage, 0, kStoreAdded, false});
  RN5AWWordForm form;
  // The word itself goes in for kAnyLanguage, its alternate form for the language of that form.
  if (_RN5AW_DLM_GetAlternateForm(ling, word, length, CurrentLanguage(cmn), &form)) {
    _RN5AW_DLM_LearnWord(ling, {form.text, form.length, kUserCategory, form.language, 0, kStoreAdded, false});
  }
  return kRn5Ok;
}

uint32_t RN5AWDLMScanBuf(RN5AWLingInfo* ling, const uint16_t* text, uint32_t length, uint32_t start, uint32_t end,
                         uint32_t language, uint8_t asTyped, uint8_t keepsMarks, uint8_t onlyOnce,
                         uint8_t checksLanguage) {
  if (const uint32_t status = CheckStoreChange(ling)) return status;
  if (!text) return kRn5NullArgument;
  if (length == 0 || start >= length || end < start) return kRn5OutOfRange;
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  // An end past the text is cut, not refused: with length 10, start 4 and end 50 the symbols 4 to
  // 9 are scanned. A start at or past the length was refused above.
  end = std::min(end, length);
  const uint32_t full = WithVariant(language != 0 ? language : CurrentLanguage(cmn));
  if (checksLanguage && !MayBeInLanguage(ling, text + start, end - start, full)) return kRn5SymbolNotAllowed;
  // The call stands left of the && so that the text is noted in either case. With `onlyOnce`, a
  // slice that was seen before then returns kRn5Ok without being learned again.
  if (_RN5AW_DLM_NoteSeenText(ling, Hash(text + start, end - start)) && onlyOnce) return kRn5Ok;
  _RN5AW_DLM_ResetDeniedExplicitAddHistory(ling);
  {
    // Lives to the end of this block only, so the calls behind it work with the host's languages
    // again.
    const ScanSettings settings(cmn, full);
    const uint32_t source = asTyped && LanguageNumber(full) != 0 ? kStoreScannedAsTyped : kStoreScanned;
    ForEachRun(text, start, end, [&](uint32_t begin, uint32_t run) {
      if (run > kAwMaxWord) return;
      // LearnText reads the shared context but doesn't move it on, so it is set from the text
      // before each run. Without this every word would be learned behind the same context.
      _RN5AWTakeContext(cmn, text, begin);
      _RN5AW_DLM_LearnText(ling, text + begin, run, 1, source, keepsMarks);
    });
  }
  _RN5AWTakeContext(cmn, text, end);
  _RN5AWMarkLanguageChanged(cmn->wordSymbInfo);
  return kRn5Ok;
}

// Enters a word in a category that the host made, and from order 2 on also links it to the words
// before it. The arguments are checked before anything is changed.
uint32_t RN5AWDLMAddCategoryPrediction(RN5AWLingInfo* ling, uint32_t category, uint32_t language, uint32_t order,
                                       const uint16_t* context, uint32_t contextLength, const uint16_t* word,
                                       uint32_t length, uint32_t count, uint32_t type) {
  if (const uint32_t status = CheckStoreChange(ling)) return status;
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  const StoreBuffer& store = StoreOf(cmn);
  const uint32_t slot = _RN5AW_DLM_FindCategory(store, category);
  if (IsBuiltIn(category) || slot >= kStoreCategories) return kRn5NoUserCategory;
  if (language == 0 || language == kAnyLanguage || length == 0 || length > kAwMaxWord) return kRn5OutOfRange;
  // Orders 0 and 1 mean the word by itself. The range of `type` also keeps the index into kKinds
  // below within its three entries.
  if ((order >= 2 && contextLength == 0) || type < kPredictPlainly || type > kPredictUnconfirmed) return kRn5OutOfRange;
  if (!word || (!context && contextLength != 0)) return kRn5NullArgument;
  // A category whose lowest flag bit is set takes plain predictions only.
  if (type != kPredictPlainly && (store.categories[slot].flags & 1) != 0) return kRn5OutOfRange;
  if (!MayBeStored(word, length)) return kRn5SymbolNotAllowed;

  language = WithVariant(language);
  constexpr int kKinds[] = {kKnownElsewhere, -1, kUnconfirmedWord};
  const int kind = kKinds[type - kPredictPlainly];
  count = std::min<uint32_t>(count, UINT16_MAX);
  // Below order 2 the count is the word's own. From there on it belongs to the link, and the word
  // is entered with 1. A count of 70000 was cut to 65535 above.
  const uint32_t uses = order < 2 ? count : 1;
  const KeptContext kept(cmn);
  if (contextLength != 0) _RN5AWTakeContext(cmn, context, contextLength);
  _RN5AW_DLM_NoteChange(cmn);
  _RN5AW_DLM_MakeRoom(cmn, 1);
  const auto learn = [&](const uint16_t* text, uint32_t textLength, uint32_t in) -> uint32_t {
    const uint16_t id = EnterWord(ling, {text, textLength, category, in, uses, kind});
    if (id == kNone) return kRn5Failed;
    if (order < 2) return kRn5Ok;
    ContextList list;
    _RN5AW_DLM_BuildContext(ling, cmn->context.words, &list, in);
    // Order 3 needs two words of context. With only one, 1 + 1 < 3, so the word stays without a
    // link and the answer is still kRn5Ok.
    if (list.count + 1 < order) return kRn5Ok;
    const uint32_t hash = _RN5AW_DLM_HashContext(cmn->applicationContext, kNoItem, list, order - 1);
    LearnLink(ling, id, ContextKind(order - 1), hash, static_cast<int32_t>(count), true);
    return kRn5Ok;
  };
  // The other form is tried only after the word itself went in. If that form then fails, its
  // status is returned though the word stays.
  if (const uint32_t status = learn(word, length, language)) return status;
  RN5AWWordForm form;
  return GetFormToLearn(ling, word, length, language, &form) ? learn(form.text, form.length, form.language) : kRn5Ok;
}

uint32_t RN5AWDLMAddCategoryWord(RN5AWLingInfo* ling, uint32_t category, uint32_t language, const uint16_t* word,
                                 uint32_t length, uint32_t count, uint32_t type) {
  // Order 0 without a context takes the path that gives the count to the word and makes no link.
  return RN5AWDLMAddCategoryPrediction(ling, category, language, 0, nullptr, 0, word, length, count, type);
}
