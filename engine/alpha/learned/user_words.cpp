// Finds, adds, ages and forgets the words of the user dictionary.
#include "engine/alpha/learned/user_words.h"

#include <algorithm>

#include "engine/alpha/learned/context_log.h"
#include "engine/alpha/learned/user_dictionary.h"
#include "engine/alpha/records/call_checks.h"
#include "engine/alpha/store/learning.h"
#include "engine/core/symbols/class.h"

namespace {

// Keeps the user's words as records in a ring, sorted into ten groups by length and ranked by
// frequency. A lookup walks only the group of the wanted length and can raise what it finds.
// Ordinary adding counts the update, raises a word that is there already, and otherwise lets
// others fade or be forgotten until a new record fits. Changes are made in the ring itself, so a
// path that changes it has to end with sealing; import and aging leave that to their callers.
constexpr uint32_t kMostLanguageWord = 63;  // symbols

// Lengths up to 3 share group 0, 4 to 8 have one each, 9 and 10 share 6, 11 and 12 share 7, 13 to
// 15 share 8, and longer ones go to 9. Storing and searching both use this, so a change would hide
// words stored before.
uint32_t GroupOf(uint32_t length) {
  if (length <= 3) return 0;
  if (length <= 8) return length - 3;
  return length <= 10 ? 6 : length <= 12 ? 7 : length <= 15 ? 8 : 9;
}

// One byte for the length, two for the frequency, one more for a language, and two per symbol:
// five symbols take 13 bytes as a user word and 14 as a language word. It must agree with what
// Insert writes.
uint32_t RecordSize(uint8_t kind, uint32_t length) { return 2 * length + (kind == kUserWord ? 3 : 4); }

uint32_t CountField(uint8_t kind) { return kind == kUserWord ? kRudbUserWords : kRudbLanguageWords; }

void Count(WordRing* ring, uint8_t kind, int32_t change) {
  const uint32_t at = CountField(kind);
  ring->setField(at, static_cast<uint32_t>(ring->field(at) + change));
}

// ---- Frequencies ----

constexpr uint32_t kUse = 64;
constexpr uint32_t kWrittenOnce = kRudbNewFrequency + kUse;  // learned when it was chosen, used when it stood there

// An unconfirmed word drops to the value of one learned normally and used once: 64010 becomes 224,
// and so does 160. Confirmed ones stop at the top, so 63990 becomes 64000 and doesn't turn into an
// unconfirmed one.
uint32_t Raised(uint32_t frequency) {
  if (frequency > kRudbHighestFrequency) return kWrittenOnce;
  return std::min<uint32_t>(frequency + kUse, kRudbHighestFrequency);
}

// These are divisors, so the smaller one takes more: 3200 falls to 3100 with 32, but only to 3190
// with 320.
constexpr uint32_t kShare = 32;  // what frequencies lose at a time
constexpr uint32_t kShareWithRoom = 320;

uint32_t Faded(uint32_t frequency, uint32_t share) {
  constexpr uint32_t kNeverFades = 64001;
  if (frequency == 0 || frequency == kNeverFades) return frequency;
  // Below the share the division would give 0 and the word would stop fading, so it loses 1
  // instead: 20 becomes 19. Unconfirmed words also lose 1 at a time and halt at 64001. One step
  // further they would count as confirmed, with the highest frequency of all.
  if (frequency > kRudbHighestFrequency || frequency < share) return frequency - 1;
  return frequency - frequency / share;
}

// The frequency stands right behind the length byte. Only the ring is changed; `word` keeps the
// old value.
void SetFrequency(WordRing* ring, const RN5AWUserWord& word, uint32_t frequency) {
  if (frequency != word.frequency) ring->setNumber(word.record.at + 1, frequency);
}

void FadeAll(WordRing* ring, uint32_t share) {
  RingRecord record;
  RN5AWUserWord word;
  for (WordRing::Walk walk = ring->all(); walk.next(&record);) {
    if (ReadUserWord(*ring, record, &word)) SetFrequency(ring, word, Faded(word.frequency, share));
  }
  // The floor fades along with the words, so that it stays comparable with their frequencies.
  ring->setField(kRudbFloor, Faded(ring->field(kRudbFloor), share));
}

// ---- Looking words up ----

struct Wanted {
  const uint16_t* symbols;
  uint32_t length;
  // For user words this doesn't limit the search; it only helps to choose the language for lower
  // case.
  uint8_t languages;
  uint8_t kind;
  bool exactCase;
};

bool IsInLanguages(const RN5AWLingCmnInfo* cmn, const RN5AWUserWord& word, uint8_t languages) {
  // A language without a number matches nothing, not even a record whose language is 0.
  const auto is = [&](uint32_t language) { return word.language != 0 && word.language == LanguageNumber(language); };
  return ((languages & kPrimaryWords) && is(cmn->primaryLanguage)) ||
         ((languages & kSecondaryWords) && is(cmn->secondaryLanguage));
}

bool IsWanted(const RN5AWLingCmnInfo* cmn, const Wanted& wanted, const RN5AWUserWord& word) {
  if (word.length != wanted.length || (wanted.kind != kEitherWord && word.kind != wanted.kind)) return false;
  if (word.kind == kLanguageWord && !IsInLanguages(cmn, word, wanted.languages)) return false;
  // The secondary language's rules apply only when it alone is asked for; with both, the primary's
  // do.
  const uint32_t language = wanted.languages == kSecondaryWords ? cmn->secondaryLanguage : cmn->primaryLanguage;
  for (uint32_t i = 0; i < word.length; ++i) {
    const uint16_t symbol = wanted.symbols[i];
    if (word.symbols[i] == symbol) continue;
    // Works in one direction, since only the wanted symbol is lowered: "Haus" finds a stored
    // "haus", but "haus" doesn't find a stored "Haus".
    if (wanted.exactCase || word.symbols[i] != _RN5_SymToLowerByLang(symbol, language)) return false;
  }
  return true;
}

// `word` is overwritten by each record tried, so it means something only after true. Where several
// forms match, the first in the walk is taken.
bool Find(const RN5AWLingCmnInfo* cmn, const WordRing& ring, const Wanted& wanted, RN5AWUserWord* word) {
  RingRecord record;
  for (WordRing::Walk walk = ring.group(GroupOf(wanted.length)); walk.next(&record);) {
    if (ReadUserWord(ring, record, word) && IsWanted(cmn, wanted, *word)) return true;
  }
  return false;
}

// The upper limit also protects the fixed arrays that the symbols are copied into later.
uint32_t CheckNewWord(const uint16_t* symbols, uint32_t length) {
  if (length < 2 || length > kAwMaxWord) return kRn5OutOfRange;
  return std::all_of(symbols, symbols + length, MayLearnSymbol) ? kRn5Ok : kRn5SymbolNotAllowed;
}

// ---- Making room ----

constexpr uint32_t kNoFrequency = 0x10000;

// The lowest frequency from `least` on that a word of the kind has.
uint32_t LowestFrequency(const WordRing& ring, uint8_t kind, uint32_t least) {
  // Lies above every 16-bit frequency, so getting it back means that no such word is left.
  uint32_t lowest = kNoFrequency;
  RingRecord record;
  RN5AWUserWord word;
  for (WordRing::Walk walk = ring.all(); walk.next(&record);) {
    if (!ReadUserWord(ring, record, &word) || word.kind != kind || word.frequency < least) continue;
    lowest = std::min<uint32_t>(lowest, word.frequency);
  }
  return lowest;
}

void ForgetUpTo(WordRing* ring, uint8_t kind, uint32_t frequency, uint32_t wanted) {
  RingRecord record;
  RN5AWUserWord word;
  // Free space is checked before each step, so the walk ends as soon as enough is free, and words
  // of the same frequency further on survive.
  for (WordRing::Walk walk = ring->all(); ring->freeBytes() < wanted && walk.next(&record);) {
    if (!ReadUserWord(*ring, record, &word) || word.kind != kind) continue;
    // Unconfirmed words go in any pass over user words, although their stored numbers are the
    // highest.
    const bool unconfirmed = kind == kUserWord && word.frequency > kRudbHighestFrequency;
    if (word.frequency <= frequency || unconfirmed) EraseUserWord(ring, word);
  }
}

// Forgets the rarest words. Those of a language go when they are used less than half as often as the user's own.
void Compact(RN5AWLingInfo* ling, WordRing* ring, uint32_t wanted) {
  uint32_t own = LowestFrequency(*ring, kUserWord, 0);
  uint32_t languages = LowestFrequency(*ring, kLanguageWord, 0);
  uint32_t reached = 0;
  while (ring->freeBytes() < wanted && (own != kNoFrequency || languages != kNoFrequency)) {
    // With 160 as the lowest own frequency, language words at 79 go first, as 160 is above 158. At
    // 80 the user's own word goes.
    if (languages != kNoFrequency && (own == kNoFrequency || own > 2 * languages)) {
      ForgetUpTo(ring, kLanguageWord, languages, wanted);
      // Searching from one above the last level makes every round move upwards, so the loop ends
      // even if the room is never reached.
      languages = LowestFrequency(*ring, kLanguageWord, languages + 1);
      continue;
    }
    reached = own;
    ForgetUpTo(ring, kUserWord, own, wanted);
    own = LowestFrequency(*ring, kUserWord, own + 1);
  }
  // Only levels of user words are recorded, so the floor is 0 when language words alone made the
  // room. The cap also catches the high numbers of unconfirmed words.
  ring->setField(kRudbFloor, std::min<uint32_t>(reached, kRudbHighestFloor));
  ling->lingCmnInfo->listsUserWords = 0;
}

// What is free, and what the words take that are forgotten before one that was written just now.
uint32_t RoomBeforeNewWord(const WordRing& ring) {
  uint32_t bytes = ring.freeBytes();
  RingRecord record;
  RN5AWUserWord word;
  for (WordRing::Walk walk = ring.all(); walk.next(&record);) {
    if (!ReadUserWord(ring, record, &word)) continue;
    // Unconfirmed words count too, because ForgetUpTo drops them together with the rarest.
    if (word.frequency < kWrittenOnce || word.frequency > kRudbHighestFrequency) bytes += record.size;
  }
  return bytes;
}

// Most words are written once. What is there fades a little whenever a new one needs room, so that the newest stand
// above the others. And beside too many that were written twice a new one would be the first to go: they fade until
// enough of them would go before it. That keeps it for some weeks. The more must go, the fewer words stay that come
// back once a month.
void FadeForNewWord(WordRing* ring, uint32_t leastFree) {
  // In a ring of 10000 bytes, fewer than 500 free bring one light fading. The loop then goes on
  // until 4000 bytes are free or held by words that would go first. A word at 230 falls to 223 in
  // one round, below kWrittenOnce, and counts from then on.
  if (ring->freeBytes() < leastFree) FadeAll(ring, kShareWithRoom);
  while (RoomBeforeNewWord(*ring) < ring->size() * 2 / 5) FadeAll(ring, kShare);
}

// ---- Adding ----

// `leastFree`: with fewer bytes free the dictionary makes room first, even if the word would still fit, and for some
// more words. With 0 none goes that needn't.
uint32_t Insert(RN5AWLingInfo* ling, WordRing* ring, const RN5AWUserWord& word, uint32_t leastFree) {
  const uint32_t size = RecordSize(word.kind, word.length);
  if (ring->freeBytes() < std::max(leastFree, size)) {
    constexpr uint32_t kSpare = 10;
    // When called with a reserve, it clears an eighth of the ring, so that the next words don't
    // each need another clearing: 1260 bytes of 10000. Without one, it clears only what this
    // record takes and the spare.
    Compact(ling, ring, std::max(leastFree != 0 ? ring->size() / 8 : 0, size) + kSpare);
  }
  const uint32_t at = ring->take(GroupOf(word.length), size);
  // Reached when even forgetting words has left no place for the record.
  if (at == kRingNoPlace) return kRn5Failed;

  // Fits the largest record, a language word of kAwMaxWord symbols with its four leading bytes.
  uint8_t bytes[2 * kAwMaxWord + 4];
  uint8_t* next = bytes;
  const auto number = [&next](uint16_t value) {
    *next++ = static_cast<uint8_t>(value >> 8);
    *next++ = static_cast<uint8_t>(value);
  };
  // The two top bits of the length byte mark a language word, so five symbols give C5. That leaves
  // six bits for the length, which is why such words are cut at 63 symbols.
  constexpr uint8_t kLanguageBits = 0xC0;
  *next++ = static_cast<uint8_t>(word.length | (word.kind == kLanguageWord ? kLanguageBits : 0));
  number(word.frequency);
  if (word.kind == kLanguageWord) *next++ = word.language;
  std::for_each(word.symbols, word.symbols + word.length, number);
  ring->write(at, bytes, size);
  Count(ring, word.kind, 1);
  return kRn5Ok;
}

// A word that is there already, in any case, is raised instead.
uint32_t Add(RN5AWLingInfo* ling, const Wanted& wanted, uint16_t frequency, uint8_t language) {
  WordRing ring = UserDictionary(ling);
  if (!ring) return kRn5NotAttached;
  if (const uint32_t status = CheckNewWord(wanted.symbols, wanted.length)) return status;
  // Has to come before the search. Fading afterwards would be undone when the raise writes back a
  // frequency read earlier: at the thousandth update, 3200 first falls to 3100 and is then raised
  // to 3164.
  _RN5AWRUDBMaintain(ling, 1);
  RN5AWUserWord word;
  uint32_t status = kRn5Ok;
  if (Find(ling->lingCmnInfo, ring, wanted, &word)) {
    SetFrequency(&ring, word, Raised(word.frequency));
  } else {
    word = {{}, wanted.kind, language, frequency, static_cast<uint16_t>(wanted.length), {}};
    std::copy_n(wanted.symbols, wanted.length, word.symbols);
    const uint32_t leastFree = ring.size() / 20;
    // Only a new user word makes the others fade; a language word just has Insert make room.
    if (word.kind == kUserWord) FadeForNewWord(&ring, leastFree);
    status = Insert(ling, &ring, word, leastFree);
  }
  // Needed even when Insert failed, because aging and forgetting may already have changed the
  // ring.
  ring.seal();
  return status;
}

uint32_t LearnOne(RN5AWLingInfo* ling, const uint16_t* symbols, uint32_t length) {
  const RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  if (length < 2) return kRn5Ok;
  // The search raises a word it finds, so meeting a known word again counts as a use.
  if (_RN5AWRUDBFind(ling, symbols, length, kWordsOfBoth, kEitherWord, 1, 0)) return kRn5Ok;
  if (IsDatabaseWord(ling, symbols, length)) return kRn5Ok;
  // With the delayed option a new word starts unconfirmed at 64010, and its next use sets it to
  // 224.
  return _RN5AWRUDBAddWord(ling, symbols, length,
                           cmn->options.udbDelayedReorder[0] ? kRudbUnconfirmedFrequency : kRudbNewFrequency);
}

}  // namespace

bool MayLearnSymbol(uint16_t symbol) {
  return symbol != 0 && _RN5_GetFullSymbolKeyAndClass(symbol, nullptr, nullptr) && !RN5IsFunctionKeySymbol(symbol);
}

void EraseUserWord(WordRing* ring, const RN5AWUserWord& word) {
  ring->erase(word.record);
  Count(ring, word.kind, -1);
}

// Needs a bound dictionary, and leaves sealing to the caller.
void _RN5AWRUDBMaintain(RN5AWLingInfo* ling, uint32_t updates) {
  constexpr uint32_t kUpdates = 1000;
  WordRing ring = UserDictionary(ling);
  const uint32_t counted = ring.field(kRudbUpdates) + updates;
  // Starts again from 0 and drops any excess: 990 and 20 more give one fading, not a remainder of
  // 10.
  ring.setField(kRudbUpdates, counted < kUpdates ? counted : 0);
  if (counted >= kUpdates) FadeAll(&ring, kShare);
}

uint32_t _RN5AWRUDBFind(RN5AWLingInfo* ling, const uint16_t* symbols, uint32_t length, uint8_t languages, uint8_t kind,
                        uint8_t raise, uint8_t exactCase) {
  const RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  // Gives 0 while the user dictionary is switched off, although words may still be stored in it.
  if (!UsesUserDictionary(cmn) || length < 2 || length > kAwMaxWord) return 0;
  WordRing ring = UserDictionary(ling);
  RN5AWUserWord word;
  if (!Find(cmn, ring, {symbols, length, languages, kind, exactCase != 0}, &word)) return 0;
  if (raise) {
    SetFrequency(&ring, word, Raised(word.frequency));
    // A plain lookup changes nothing, so only a raise needs sealing.
    ring.seal();
  }
  return length;
}

// A longer word is cut to its first kAwMaxWord symbols here, whereas the import refuses it.
uint32_t _RN5AWRUDBAddWord(RN5AWLingInfo* ling, const uint16_t* symbols, uint32_t length, uint16_t frequency) {
  return Add(ling, {symbols, std::min(length, kAwMaxWord), kWordsOfBoth, kUserWord, false}, frequency, 0);
}

uint32_t _RN5AWRUDBAddLanguageWord(RN5AWLingInfo* ling, const uint16_t* symbols, uint32_t length, uint16_t frequency,
                                   uint8_t language) {
  const RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  const bool secondary = language == LanguageNumber(cmn->secondaryLanguage);
  const uint8_t languages = secondary ? kSecondaryWords : kPrimaryWords;
  return Add(ling, {symbols, std::min(length, kMostLanguageWord), languages, kLanguageWord, false}, frequency,
             language);
}

uint32_t _RN5AWRUDBImportWord(RN5AWLingInfo* ling, const uint16_t* symbols, uint32_t length, uint16_t frequency) {
  WordRing ring = UserDictionary(ling);
  if (!ring) return kRn5NotAttached;
  if (const uint32_t status = CheckNewWord(symbols, length)) return status;
  RN5AWUserWord word;
  // Forms that differ in case are words of their own here, as they were where they come from.
  if (!Find(ling->lingCmnInfo, ring, {symbols, length, kWordsOfBoth, kUserWord, true}, &word)) {
    word = {{}, kUserWord, 0, frequency, static_cast<uint16_t>(length), {}};
    std::copy_n(symbols, length, word.symbols);
    return Insert(ling, &ring, word, 0);  // an almost full dictionary comes back whole
  }
  const bool higher = frequency > word.frequency;
  const bool confirmed = frequency <= kRudbHighestFrequency;
  // A confirmed frequency gives way only to a higher confirmed one; an unconfirmed one gives way
  // to any confirmed one. Stored 500 stays when 64010 comes in, but stored 64010 becomes 160 when
  // 160 does.
  if (word.frequency <= kRudbHighestFrequency ? higher && confirmed : higher || confirmed) {
    SetFrequency(&ring, word, frequency);
  }
  return kRn5Ok;
}

void _RN5AWRUDBDeleteLanguageWord(RN5AWLingInfo* ling, const uint16_t* symbols, uint32_t length) {
  WordRing ring = UserDictionary(ling);
  RN5AWUserWord word;
  if (!ring || !Find(ling->lingCmnInfo, ring, {symbols, length, kWordsOfBoth, kLanguageWord, false}, &word)) return;
  EraseUserWord(&ring, word);
  ring.seal();
}

uint32_t _RN5AWRUDBLearn(RN5AWLingInfo* ling, const RN5AWLearnedWord& learned) {
  if (!ling->lingCmnInfo->rudbData) return kRn5NotAttached;
  const auto separates = [](uint16_t symbol) { return symbol == ' ' || symbol == 0; };
  const uint16_t* const end = learned.symbols + learned.length;
  uint32_t status = kRn5Ok;
  for (const uint16_t* word = learned.symbols; word < end;) {
    const uint16_t* const next = std::find_if(word, end, separates);
    // A failure doesn't stop the words after it; the last one is what the caller gets. Empty
    // stretches between two spaces pass as kRn5Ok.
    if (const uint32_t failed = LearnOne(ling, word, static_cast<uint32_t>(next - word))) status = failed;
    word = next + 1;
  }
  return status;
}

uint32_t RN5AWUDBAddWord(RN5AWLingInfo* ling, const uint16_t* word, uint32_t length) {
  if (const uint32_t status = _RN5AW_SysBasicCheck(ling)) return status;
  if (!word) return kRn5NullArgument;
  if (_RN5AWHasLanguageModel(ling->lingCmnInfo)) return RN5AWDLMAddWord(ling, word, length);  // in its place
  return _RN5AWRUDBAddWord(ling, word, length, kRudbNewFrequency);
}

uint32_t RN5AWUDBDeleteWord(RN5AWLingInfo* ling, const uint16_t* word, uint32_t length) {
  if (const uint32_t status = _RN5AW_SysBasicCheck(ling)) return status;
  if (!word) return kRn5NullArgument;
  if (length < 1 || length > kAwMaxWord) return kRn5OutOfRange;
  const RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  if (_RN5AWHasLanguageModel(cmn)) return RN5AWDLMDeleteWord(ling, word, length);
  // Done before the dictionary is looked for, so it also happens when none is bound.
  _RN5AWCdbBlankWord(ling, word, length);
  WordRing ring = UserDictionary(ling);
  if (!ring) return kRn5NotAttached;

  const auto same = [cmn](uint16_t a, uint16_t b) { return IsSameLetter(cmn, a, b); };
  uint32_t status = kRn5NoWord;
  RingRecord record;
  RN5AWUserWord stored;
  // Goes on after a match, because an import can leave several forms that differ only in case, and
  // all of them must go.
  for (WordRing::Walk walk = ring.all(); walk.next(&record);) {
    if (!ReadUserWord(ring, record, &stored) || stored.kind != kUserWord || stored.length != length) continue;
    if (!std::equal(word, word + length, stored.symbols, same)) continue;
    EraseUserWord(&ring, stored);
    status = kRn5Ok;
  }
  ring.seal();
  return status;
}
