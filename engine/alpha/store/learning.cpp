/*
 * Learns words and what they followed. _RN5AW_DLM_LearnWord cuts the word out of the text, turns
 * away unlikely ones, deals with deletion markers, and lets LookUp settle language and kind; then
 * it raises the record there is or makes a new one. EnterWord is the shorter way for words whose
 * category, language and kind are settled. _RN5AW_DLM_LearnLinks works on the id of a stored word
 * and ties it to the application and the words before it. Kinds are ordered numbers, so the
 * stronger one is mostly found with std::max, and changes to words, counts and links are sent out
 * as events.
 */
#include "engine/alpha/store/learning.h"

#include <algorithm>
#include <cstdlib>

#include "engine/alpha/database/lookup.h"
#include "engine/alpha/records/language_tables.h"
#include "engine/alpha/records/symbol_tests.h"
#include "engine/alpha/store/contexts.h"
#include "engine/alpha/store/explicit_words.h"
#include "engine/alpha/store/room.h"
#include "engine/alpha/store/sent_events.h"
#include "engine/alpha/store/word_forms.h"
#include "engine/alpha/store/word_shapes.h"
#include "engine/core/symbols/class.h"

namespace {

// The starting value of the searches, from which std::max moves up to a stored kind.
constexpr int kUnknownKind = -99;
constexpr uint32_t kLeastFreeText = 64;

bool IsScanned(const StoreUse& use) { return use.source == kStoreScanned || use.source == kStoreScannedAsTyped; }

// ---- What is known of a word ----

struct KnownWord {
  int kind = kUnknownKind;
  uint32_t language;
  // A record of the same text is of kind kAddedWord, in whatever category or language.
  bool isAdded = false;
};

// The database's own form tells a name from a word.
int KindInDatabase(RN5AWLingInfo* ling, uint32_t language, const StoreUse& use) {
  uint16_t form[kAwMaxWord];
  // The lookup gets a copy to work on, and the capitals are read from that copy afterwards.
  std::copy_n(use.text, use.length, form);
  uint8_t exact = 0;
  uint8_t allLower = 0;
  uint32_t index = 0;
  if (LanguageNumber(language) == 0 || _RN5AWLdbFindWord(ling, language, kLookupEndings, form, use.length, &exact,
                                                         &allLower, &index, 1) != kRn5WordFound) {
    return kUnknownKind;
  }
  // A capital in front but none at the end makes a name: a form like "Paris" is one, "NATO" isn't,
  // nor is a single capital letter.
  const bool isName =
      _RN5_SymIsUpperByLang(form[0], language) && !_RN5_SymIsUpperByLang(form[use.length - 1], language);
  return isName ? kKnownElsewhere : kDatabaseWord;
}

// The strongest kinds found for one text in the category of the use, apart for the language asked
// for, the second one and all others.
struct StoredKinds {
  int current = kUnknownKind;
  int second = kUnknownKind;
  int other = kUnknownKind;
  uint32_t otherLanguage = 0;
  bool isAdded = false;
};

StoredKinds FindStoredKinds(const RN5AWLingCmnInfo* cmn, const StoreUse& use, uint32_t language, uint32_t second) {
  const StoreBuffer& store = StoreOf(cmn);
  const uint32_t hash = _RN5AW_DLM_HashWord(use.text, use.length);
  StoredKinds kinds;
  for (uint32_t i = 0; i < store.wordCount; ++i) {
    const StoredWord& word = store.words[i];
    // Different words can share a hash, so the text decides.
    if (word.hash != hash || !HasTextOf(store, word, use.text, use.length)) continue;
    // Stands before the category test on purpose: `isAdded` holds across categories and languages.
    kinds.isAdded |= word.kind == kAddedWord;
    if (word.category != use.category || word.kind == kDeletedWord) continue;
    if (word.language == language) {
      kinds.current = std::max<int>(kinds.current, word.kind);
    } else if (second != 0 && word.language == second) {
      kinds.second = std::max<int>(kinds.second, word.kind);
    } else if (word.kind > kinds.other) {
      kinds.other = word.kind;
      kinds.otherLanguage = word.language;
    }
  }
  return kinds;
}

// The marker that keeps the word or its lower-case form away.
uint16_t FindMarker(const RN5AWLingCmnInfo* cmn, const uint16_t* text, uint32_t length) {
  const StoreBuffer& store = StoreOf(cmn);
  // Spares the walk through all words when there is no marker.
  if (!store.hasDeleted) return kNone;
  const uint32_t folded = _RN5AW_DLM_HashWordFolded(text, length);
  uint16_t lower[kAwMaxWord];
  std::copy_n(text, length, lower);
  _RN5AWLowerString(lower, length, 0);
  for (uint32_t i = 0; i < store.wordCount; ++i) {
    const StoredWord& word = store.words[i];
    if (word.kind != kDeletedWord || word.folded != folded) continue;
    // The folded hash only narrows the search. For "Paris" a marker "Paris" or "paris" counts,
    // while one for "PARIS" doesn't.
    if (HasTextOf(store, word, text, length) || HasTextOf(store, word, lower, length)) return word.id;
  }
  return kNone;
}

KnownWord LookUp(RN5AWLingInfo* ling, const StoreUse& use, uint32_t language) {
  const RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  KnownWord known;
  known.language = language;
  if (use.source == kStoreAdded) {
    known.kind = kAddedWord;
    return known;
  }
  // The other one of the two languages; without a secondary language it becomes 0, which switches
  // off the second search.
  const uint32_t second = language == cmn->primaryLanguage ? cmn->secondaryLanguage : cmn->primaryLanguage;
  const uint32_t secondSet = LanguageNumber(cmn->secondaryLanguage) != 0 ? second : 0;
  const StoredKinds kinds = FindStoredKinds(cmn, use, language, secondSet);
  known.isAdded = kinds.isAdded;
  const auto choose = [&known](int kind, uint32_t in) {
    known.kind = kind;
    known.language = in;
    return known;
  };
  // Stored words of kind 1 and up go before the database, and the language asked for wins a tie.
  // With kinds 1 here and 2 in the second language, the second is chosen.
  if (kinds.current >= 1 && kinds.current >= kinds.second) return choose(kinds.current, language);
  if (kinds.second >= 1) return choose(kinds.second, secondSet);
  for (uint32_t in : {language, secondSet}) {
    const int kind = KindInDatabase(ling, in, use);
    if (kind != kUnknownKind) return choose(kind, in);
  }
  // Weaker records, still on their way to being confirmed, count only when neither database has
  // the word.
  if (kinds.current != kUnknownKind || kinds.second != kUnknownKind) {
    return kinds.current >= kinds.second ? choose(kinds.current, language) : choose(kinds.second, secondSet);
  }
  // The last resort for scanned text without a language of its own: the word may be stored under a
  // third one. Added words are left out of this.
  if (IsScanned(use) && use.language == 0 && kinds.other != kUnknownKind && kinds.other < kAddedWord) {
    return choose(kinds.other, kinds.otherLanguage);
  }
  return known;
}

bool IsInUserCategory(const RN5AWLingCmnInfo* cmn, const StoreUse& use) {
  const StoreBuffer& store = StoreOf(cmn);
  const uint32_t hash = _RN5AW_DLM_HashWord(use.text, use.length);
  // Asks for a category that isn't built in, so for the sets that the host brings.
  return std::any_of(store.words, store.words + store.wordCount, [&](const StoredWord& word) {
    return word.hash == hash && !IsBuiltIn(word.category) && HasTextOf(store, word, use.text, use.length);
  });
}

// ---- Kinds ----

int SourceKind(const RN5AWOptions& options, uint32_t source) {
  const int first = options.udbDelayedReorder[0];
  const int second = options.udbDelayedReorder[1];
  switch (source) {
    case kStoreScanned:
      return second != 0 ? kUnconfirmedWord : kConfirmedWord;
    case kStoreScannedAsTyped:
      // A negative kind counts the uses still to wait for. With an option of 2 the word begins at
      // -2, and RaisedKind brings it up by one for each typed use.
      return -second;
    case kStoreTyped:
      return -first;
    case kStoreAdded:
      return kAddedWord;
    default:
      return kConfirmedWord;
  }
}

// A word that was seen before comes nearer to being confirmed.
int RaisedKind(const RN5AWOptions& options, const StoreUse& use, const StoredWord& word) {
  constexpr uint32_t kOften = 5;
  int kind = word.kind;
  // The capital came from the start of a sentence. Seen in another place, the word goes on as an
  // unconfirmed one through the tests below.
  if (kind == kCapitalisedWord && !use.opensSentence) kind = kUnconfirmedWord;
  // A marker is only turned back into a word by sources from kStoreScannedAsTyped on.
  if (kind == kDeletedWord) return use.source >= kStoreScannedAsTyped ? -1 : kind;
  if (kind >= kConfirmedWord || kind == kCapitalisedWord) return kind;
  const bool typed = use.source == kStoreTyped;
  // An option of 0 means no waiting, and sources above kStoreTyped confirm at once.
  if (use.source > kStoreTyped || options.udbDelayedReorder[IsScanned(use) ? 1 : 0] == 0) return kConfirmedWord;
  // An unconfirmed word first has to be typed or reach a count of 5. Only then does it start on
  // the negative countdown.
  if (kind == kUnconfirmedWord) return typed || word.count >= kOften ? -options.udbDelayedReorder[1] : kind;
  return typed ? kind + 1 : kind;
}

void SetKind(RN5AWLingInfo* ling, StoredWord* word, int kind) {
  // No event goes out for a kind that stays as it was.
  if (word->kind == kind) return;
  word->kind = static_cast<int8_t>(kind);
  SendKind(ling, kSyncKindRaised, *word);
}

// ---- New words ----

// Sets of words that the host brings in take at most half of the table.
bool IsRoomForCategory(RN5AWLingInfo* ling, uint32_t category, uint32_t language) {
  constexpr int kMost = 7000;
  if (IsBuiltIn(category)) return true;
  const StoreBuffer& store = StoreOf(ling->lingCmnInfo);
  const auto count = [&store] {
    return std::count_if(store.words, store.words + store.wordCount,
                         [](const StoredWord& word) { return !IsBuiltIn(word.category); });
  };
  if (count() < kMost) return true;
  const uint32_t before = store.wordCount;
  // The host's consent isn't enough: it must have deleted words before it answered, which shows in
  // a lower word count.
  return AskForFewerCategoryWords(ling, category, language) && store.wordCount < before;
}

uint16_t Create(RN5AWLingInfo* ling, const NewStoredWord& word) {
  if (!IsRoomForCategory(ling, word.category, word.language)) return kNone;
  const uint16_t id = CreateStoredWord(ling->lingCmnInfo, word);
  // A deletion marker is stored like a word but not sent as a new one.
  if (id != kNone && word.kind != kDeletedWord) {
    SendWord(ling, IsBuiltIn(word.category) ? kSyncWordAdded : kSyncWordSet, *WordOfId(StoreOf(ling->lingCmnInfo), id),
             word.count);
  }
  return id;
}

// Writing a word again undoes its deletion.
void DeleteMarkers(RN5AWLingCmnInfo* cmn, const uint16_t* text, uint32_t length) {
  // Goes round again because markers for the word and for its lower-case form can both exist. The
  // links to a deleted id are dropped at once.
  for (uint16_t marker; (marker = FindMarker(cmn, text, length)) != kNone;) {
    _RN5AW_DLM_DeleteRecord(cmn, marker);
    _RN5AW_DLM_PruneAllContexts(cmn);
  }
}

uint16_t LearnKnown(RN5AWLingInfo* ling, const StoreUse& use, const KnownWord& known, uint16_t id) {
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  // Adding a word again changes its kind and leaves its count alone.
  if (use.source == kStoreAdded) {
    SetKind(ling, WordOfId(StoreOf(cmn), id), kAddedWord);
  } else {
    _RN5AW_DLM_AddToCount(ling, id, use.count, false);
    // Looked up by id only after the count has changed, not carried over from before.
    StoredWord* word = WordOfId(StoreOf(cmn), id);
    int kind = RaisedKind(cmn->options, use, *word);
    // What LookUp found, perhaps in the database, may lift the kind further, but not for one below
    // kUnconfirmedWord.
    if (kind >= kUnconfirmedWord) kind = std::max(kind, known.kind);
    if (kind == kConfirmedWord && IsInUserCategory(cmn, use)) kind = kKnownElsewhere;
    SetKind(ling, word, kind);
  }
  _RN5AW_DLM_PromoteRecord(cmn, id);
  return id;
}

uint16_t LearnNew(RN5AWLingInfo* ling, const StoreUse& use, const KnownWord& known, bool needsApproval) {
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  // A use that takes away from a count can't create a word; an added word may come with a count of
  // 0.
  if (use.count < 1 && use.source != kStoreAdded) return kNone;
  // The stronger of what the source allows and what is known already. A typed word that would
  // begin at -2 starts with the database kind when the database has it.
  int kind = std::max(known.isAdded ? int{kConfirmedWord} : SourceKind(cmn->options, use.source), known.kind);
  if (kind == kConfirmedWord && IsInUserCategory(cmn, use)) kind = kKnownElsewhere;
  // Kinds above kConfirmedWord need no consent.
  if (needsApproval && kind <= kConfirmedWord) {
    if (!_RN5AW_DLM_RequestExplicitAdd(ling, use.text, use.length, use.category, known.language)) return kNone;
    const uint32_t hash = _RN5AW_DLM_HashWord(use.text, use.length);
    const uint16_t id = _RN5AW_DLM_FindWordByHash(cmn, hash, use.category, known.language);
    if (id != kNone) return id;  // the host added it before it answered
    kind = std::max<int>(kind, kConfirmedWord);
  }
  // A capital at the start of a sentence says nothing about the word. The special kind keeps this
  // open until RaisedKind sees the word elsewhere.
  if (use.opensSentence && kind <= 1 && IsBuiltIn(use.category) && IsCapitalised(use.text, use.length)) {
    kind = kCapitalisedWord;
  }
  // The count is at least 1, also for an added word that came with 0.
  return Create(
      ling, {use.text, use.length, static_cast<uint32_t>(std::max(use.count, 1)), use.category, known.language, kind});
}

}  // namespace

StoreLearned _RN5AW_DLM_LearnWord(RN5AWLingInfo* ling, const StoreUse& given) {
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  const bool needsApproval = cmn->options.explicitLearning[IsScanned(given) ? 1 : 0] != 0;
  StoreLearned learned = {kNone, 0, 0, kAnyLanguage};
  // Refused early when the text space is nearly used up, before markers or records are touched.
  if (given.length < 1 || given.length > kAwMaxWord || StoreOf(cmn).freeText < kLeastFreeText) return learned;
  StoreUse use = given;
  const uint32_t language = given.language != 0 ? given.language : CurrentLanguage(cmn);
  // Words added on purpose are taken as they are, without being cut or judged.
  if (use.source != kStoreAdded) {
    if (!IsStoreLanguage(language)) return learned;
    const ShapedWord word = CutWord(given.text, given.length);
    // Filled in before the tests below, so the caller learns what was cut off even when the word
    // is refused.
    learned.leading = word.leading;
    learned.trailing = word.trailing;
    if (word.length == 0) return learned;
    use.text = word.text;
    use.length = word.length;
    const bool odd = !word.isWhole && !IsTag(use.text, use.length) && _RN5AW_DLM_IsOddToken(use.text, use.length);
    // An odd token still gets through when the database or the store already has it.
    if (odd && use.source < kStoreOther && !IsDatabaseWord(ling, use.text, use.length) &&
        !_RN5AWDlmHasWord(ling, use.text, use.length, 1, 0, 0)) {
      return learned;
    }
    // The guess at unlikely words is skipped where consent is needed, as the host is asked about
    // the word then.
    const bool judged = use.source != kStoreScannedAsTyped && use.source < kStoreOther && !needsApproval;
    if (!word.isWhole && judged && IsUnlikelyWord(use.text, use.length)) return learned;
  }
  // This holds for added words too.
  if (!MayBeStored(use.text, use.length)) return learned;

  if (use.source == kStoreScanned) {
    // A text that merely has a deleted word doesn't bring it back.
    const uint16_t marker = FindMarker(cmn, use.text, use.length);
    if (marker != kNone) {
      // The use is counted on the marker itself, which moves up like a word in use.
      _RN5AW_DLM_AddToCount(ling, marker, use.count, false);
      _RN5AW_DLM_PromoteRecord(cmn, marker);
      learned.id = marker;
      return learned;
    }
  } else {
    // Comes before the lookup, so that the kinds are found without the markers.
    DeleteMarkers(cmn, use.text, use.length);
  }
  const KnownWord known = LookUp(ling, use, language);
  learned.language = known.language;
  // Searched under the language that LookUp settled on, which may differ from the one asked for.
  const uint16_t id =
      _RN5AW_DLM_FindWordByHash(cmn, _RN5AW_DLM_HashWord(use.text, use.length), use.category, known.language);
  learned.id = id != kNone ? LearnKnown(ling, use, known, id) : LearnNew(ling, use, known, needsApproval);
  return learned;
}

uint16_t EnterWord(RN5AWLingInfo* ling, const StoreEntry& entry, bool setsCount) {
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  // Sets from the host leave the markers in place, and so does entering a marker.
  if (entry.kind != kDeletedWord && IsBuiltIn(entry.category)) DeleteMarkers(cmn, entry.text, entry.length);
  const uint32_t hash = _RN5AW_DLM_HashWord(entry.text, entry.length);
  const uint16_t id = _RN5AW_DLM_FindWordByHash(cmn, hash, entry.category, entry.language);
  if (id == kNone) {
    return Create(ling,
                  {entry.text, entry.length, std::max(entry.count, 1u), entry.category, entry.language, entry.kind});
  }
  StoredWord* word = WordOfId(StoreOf(cmn), id);
  const int32_t count = static_cast<int32_t>(entry.count);
  // For a set from the host, or with `setsCount`, the entry gives a total: a record of 5 and an
  // entry of 8 add 3. An entry of 3 gives -2 and changes nothing, as a count is never lowered
  // here.
  const int32_t more = setsCount || !IsBuiltIn(entry.category) ? count - word->count : count;
  if (more > 0) _RN5AW_DLM_AddToCount(ling, id, more, false);
  word = WordOfId(StoreOf(cmn), id);
  // The kind can rise here but not fall.
  SetKind(ling, word, std::max<int>(word->kind, entry.kind));
  _RN5AW_DLM_PromoteRecord(cmn, id);
  return id;
}

bool _RN5AW_DLM_AddToCount(RN5AWLingInfo* ling, uint32_t id, int32_t delta, bool deletes) {
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  StoredWord* word = WordOfId(StoreOf(cmn), id);
  // The result tells whether the word is still there, so a change of 0 is true for a word that
  // exists.
  if (!word || delta == 0) return word != nullptr;
  if (delta > 0) {
    // 65000 + 1000 would pass 65535, so the counts are aged first. If the sum is still too large,
    // it is capped.
    if (word->count + delta > UINT16_MAX) _RN5AW_DLM_AgeCounts(cmn);
    const int32_t sum = std::min<int32_t>(word->count + delta, UINT16_MAX);
    word->count = static_cast<uint16_t>(sum);
    const bool added = IsBuiltIn(word->category);
    // Built-in categories send what was added, the host's sets the new total.
    SendCount(ling, *word,
              {added ? kSyncCountAdded : kSyncCountSet, 0, 0, static_cast<uint32_t>(added ? delta : sum), 1});
    return true;
  }
  // With `deletes` a count that falls to 0 or below takes the record along: 3 with -3 is gone, 4
  // with -3 stays at 1.
  if (deletes && word->count <= -delta) {
    _RN5AW_DLM_DeleteRecord(cmn, id);
    return false;
  }
  // Otherwise 1 is the least. The event gives the amount asked for, even when the floor held back
  // part of it: 2 with -5 becomes 1 and sends 5.
  word->count = static_cast<uint16_t>(std::max(word->count + delta, 1));
  SendCount(ling, *word, {kSyncCountLowered, 0, 0, static_cast<uint32_t>(-delta), 1});
  return true;
}

// ---- Links ----

bool LearnLink(RN5AWLingInfo* ling, uint32_t id, uint8_t contextKind, uint32_t contextHash, int32_t count, bool set) {
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  bool isNew = false;
  // No event is sent when the link didn't change.
  if (count == 0 || !ChangeLink(cmn, {contextKind, contextHash, static_cast<uint16_t>(id), count, set}, &isNew)) {
    return false;
  }
  const StoredWord& word = *WordOfId(StoreOf(cmn), id);
  uint8_t type = count < 0 ? kSyncCountLowered : set ? kSyncCountSet : kSyncCountAdded;
  // The first link to an application item has an event type of its own; later ones are sent as
  // plain additions.
  if (type == kSyncCountAdded && isNew && contextKind == kApplicationContext) type = kSyncFirstApplicationLink;
  SendCount(ling, word, {type, contextKind, contextHash, static_cast<uint32_t>(std::abs(count)), 0});
  return true;
}

void _RN5AW_DLM_LearnLinks(RN5AWLingInfo* ling, uint32_t id, const ContextList& context, uint32_t item, int32_t count) {
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  const RN5AWApplicationContext& application = cmn->applicationContext;
  const StoredWord* word = WordOfId(StoreOf(cmn), id);
  if (!word || count == 0) return;
  // For words of the host's sets the count is the least that a link shall have, so learning the
  // same again doesn't add up.
  const bool set = !IsBuiltIn(word->category);
  // Made before the context is looked at, so a word without any before it is still tied to its
  // application.
  if (item != kNoItem) LearnLink(ling, id, kApplicationContext, HashApplicationItem(application, item), count, set);
  if (context.count == 0 || context.words[0].endsLinks) return;
  const StoreText text = TextOf(StoreOf(cmn), *word);
  // "3" and "3.5" are no sequence.
  const bool hasMarks = _RN5AWIsNumberWithPunct(text.units, text.length) && !_RN5AWIsAllDigits(text.units, text.length);
  // A plain "35" behind a number is still linked; only numbers with marks are held back.
  if (hasMarks && context.words[0].isNumber) return;
  // One link for each length of context: with five words before and a depth of 3, the last word
  // and the last two are linked. Each length has its own kind.
  for (uint32_t words = 1; words <= std::min(context.count, ContextDepth(cmn) - 1); ++words) {
    LearnLink(ling, id, ContextKind(words), _RN5AW_DLM_HashContext(application, item, context, words), count, set);
  }
}
