/*
 * Corrects what the store has learned when a word of a finished text changes, or when the user
 * kept a word despite a proposal. Both entry points check all their input before the first change,
 * then lower the links from the text before the place to the old word, and go through the words
 * behind it, whose contexts hold the changed word. Contexts are built by handing text to the
 * engine, which replaces cmn->context, so each entry point has to settle what stands there
 * afterwards.
 */
#include "engine/alpha/store/changed_words.h"

#include <algorithm>

#include "engine/alpha/records/call_checks.h"
#include "engine/alpha/records/context_words.h"
#include "engine/alpha/store/explicit_words.h"
#include "engine/alpha/store/kept_context.h"
#include "engine/alpha/store/learning.h"
#include "engine/alpha/store/room.h"
#include "engine/alpha/store/word_shapes.h"
#include "engine/core/symbols/class.h"

namespace {

// A place in a text, where one word stands and another one might.
struct Place {
  const uint16_t* text;
  uint32_t length;
  uint32_t begin;
  uint32_t end;
};
struct Word {
  const uint16_t* text;
  uint32_t length;
};

// The end of the text separates too, and is tested first so that text[at] is not read there.
bool IsSeparator(const uint16_t* text, uint32_t length, uint32_t at) {
  return at >= length || _RN5_IsWhitespaceSymbol(text[at]);
}

// What stands before `at`, behind the place, when `word` stands in it.
ContextList ContextWith(RN5AWLingInfo* ling, const Place& place, const Word& word, uint32_t at) {
  // Filled from the back, nearest piece first, so that the oldest symbols fall away when it is
  // full: with room for 10 left, a piece of 25 gives its last 10. The position at must not lie
  // before place.end, or the first count wraps.
  uint16_t text[kAwContextText];
  uint32_t length = 0;
  const auto prepend = [&](const uint16_t* from, uint32_t count) {
    const uint32_t taken = std::min(count, kAwContextText - length);
    length += taken;
    std::copy_n(from + (count - taken), taken, text + kAwContextText - length);
  };
  prepend(place.text + place.end, at - place.end);
  prepend(word.text, word.length);
  prepend(place.text, place.begin);
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  _RN5AWTakeContext(cmn, text + kAwContextText - length, length);
  ContextList context;
  _RN5AW_DLM_BuildContext(ling, cmn->context.words, &context);
  return context;
}

// The newest record of a word in a language in force.
uint16_t FindWord(const RN5AWLingCmnInfo* cmn, const Word& word) {
  const StoreBuffer& store = StoreOf(cmn);
  const ShapedWord cut = CutWord(word.text, word.length);
  for (uint32_t i = 0; i < store.wordCount; ++i) {
    const StoredWord& stored = store.words[i];
    if (stored.kind != kDeletedWord && IsBuiltIn(stored.category) && IsLanguageInForce(cmn, stored.language) &&
        HasTextOf(store, stored, cut.text, cut.length)) {
      return stored.id;
    }
  }
  return kNone;
}

void LowerLinks(RN5AWLingInfo* ling, const Place& place, const Word& word) {
  const RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  // With an empty word and the end of the place as position, only the text before the place is
  // left.
  const ContextList context = ContextWith(ling, place, {nullptr, 0}, place.end);
  const uint16_t id = FindWord(cmn, word);
  if (id != kNone)
    ForEachItem(cmn->applicationContext, [&](uint32_t item) { _RN5AW_DLM_LearnLinks(ling, id, context, item, -1); });
}

// The words behind the place follow one word less and the other one more.
void MoveFollowers(RN5AWLingInfo* ling, const Place& place, const Word& from, const Word* to) {
  const RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  const uint32_t depth = ContextDepth(cmn) - 1;
  uint32_t at = place.end;
  for (uint32_t distance = 1; distance <= depth; ++distance) {
    while (at < place.length && _RN5_IsWhitespaceSymbol(place.text[at])) ++at;
    uint32_t end = at;
    while (!IsSeparator(place.text, place.length, end)) ++end;
    if (end == at || end - at > kAwMaxWord) return;
    // A follower without a record changes no links, but the walk goes on, since the contexts of
    // later words reach across it.
    const uint16_t id = FindWord(cmn, {place.text + at, end - at});
    const ContextList before = ContextWith(ling, place, from, at);
    const ContextList after = to ? ContextWith(ling, place, *to, at) : ContextList{};
    // Shorter contexts of this follower do not reach back to the changed word. With a depth of 3,
    // the first follower has contexts of 1, 2 and 3 words to change, the second those of 2 and 3,
    // the third only that of 3.
    for (uint32_t words = distance; id != kNone && words <= depth; ++words) {
      const auto link = [&](const ContextList& context, int32_t count) {
        // The list is shorter when a sentence or the text begins within reach, and entries past
        // its count must not be hashed.
        if (words > context.count) return;
        ForEachItem(cmn->applicationContext, [&](uint32_t item) {
          const uint32_t hash = _RN5AW_DLM_HashContext(cmn->applicationContext, item, context, words);
          LearnLink(ling, id, ContextKind(words), hash, count, false);
        });
      };
      if (from.length != 0) link(before, -1);
      if (to) link(after, 1);
    }
    at = end;
  }
}

}  // namespace

uint32_t RN5AWNoteWordChanged(RN5AWLingInfo* ling, const uint16_t* text, uint32_t length, uint32_t position,
                              uint32_t oldLength, const uint16_t* newWord, const uint16_t* replacedWord,
                              uint32_t newLength) {
  if (const uint32_t status = CheckStoreChange(ling)) return status;
  if (!text) return kRn5NullArgument;
  if (newWord && replacedWord) return kRn5OutOfRange;
  const uint32_t present = replacedWord ? newLength : oldLength;  // what stands in the text
  // The first test keeps length - position from wrapping. With 10 symbols and position 8, a
  // present word of 3 is refused because only 2 are left.
  if (position > length || present > length - position) return kRn5IndexPastEnd;
  if (oldLength == 0 && newLength == 0) return kRn5OutOfRange;
  if (!newWord && !replacedWord && newLength != 0) return kRn5NullArgument;
  if (present == 0 && !IsSeparator(text, length, position)) return kRn5OutOfRange;
  const Word standing = {text + position, present};
  const Word other = replacedWord ? Word{replacedWord, oldLength} : Word{newWord, newLength};
  const Word before = replacedWord ? other : standing;
  const Word after = replacedWord ? standing : other;
  for (const Word& word : {before, after}) {
    if (word.length > kAwMaxWord) return kRn5OutOfRange;
    if (word.length != 0 && !MayBeStored(word.text, word.length)) return kRn5SymbolNotAllowed;
  }

  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  _RN5AW_DLM_NoteChange(cmn);
  _RN5AW_DLM_ResetDeniedExplicitAddHistory(ling);
  // Has to be made before LowerLinks, the first step that replaces cmn->context.
  const KeptContext kept(cmn);
  // For "a cat sat" with position 2, oldLength 3 and newWord "dog", the place is 2 to 5: "cat" is
  // lowered behind "a", "dog" is learned there, and "sat" loses a count behind "cat" and gains one
  // behind "dog".
  const Place place = {text, length, position, position + present};
  if (before.length != 0) LowerLinks(ling, place, before);
  if (after.length != 0) {
    _RN5AWTakeContext(cmn, text, position);
    _RN5AW_DLM_LearnText(ling, after.text, after.length, 1, kStoreTyped, 0);
  }
  MoveFollowers(ling, place, before, after.length != 0 ? &after : nullptr);
  return kRn5Ok;
}

uint32_t RN5AWSmartEditorNoteWordsUncorrected(RN5AWLingInfo* ling, const uint16_t* text, uint32_t length,
                                              const uint32_t* starts, const uint32_t* lengths, uint32_t count) {
  if (const uint32_t status = CheckStoreChange(ling)) return status;
  if (!text || !starts || !lengths) return kRn5NullArgument;
  if (count == 0) return kRn5Ok;
  if (length == 0) return kRn5IndexPastEnd;
  uint32_t end = 0;
  for (uint32_t i = 0; i < count; ++i) {
    // Words come in ascending order with at least one symbol between them: after one that ends at
    // 3, the next may begin at 4 but not at 3.
    const bool behind = i == 0 || starts[i] > end;
    if (lengths[i] == 0 || !behind || starts[i] >= length || lengths[i] > length - starts[i]) return kRn5IndexPastEnd;
    if (lengths[i] > kAwMaxWord || !MayBeStored(text + starts[i], lengths[i])) return kRn5SymbolNotAllowed;
    end = starts[i] + lengths[i];
  }
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  _RN5AW_DLM_NoteChange(cmn);
  for (uint32_t i = 0; i < count; ++i) {
    const Word word = {text + starts[i], lengths[i]};
    const Place place = {text, length, starts[i], starts[i] + lengths[i]};
    LowerLinks(ling, place, word);
    MoveFollowers(ling, place, word, nullptr);
  }
  // The earlier context was not kept, so the engine is left with that of an empty text instead of
  // one from the last place.
  _RN5AWTakeContext(cmn, nullptr, 0);
  _RN5AWMarkLanguageChanged(cmn->wordSymbInfo);
  return kRn5Ok;
}
