// Lists the user's own words.
#include <algorithm>

#include "engine/alpha/store/context_list.h"
#include "engine/alpha/store/contexts.h"
#include "engine/alpha/store/store.h"

namespace {

bool IsListed(const RN5AWLingCmnInfo* cmn, const StoredWord& word) {
  return word.kind >= 0 && !IsFromElsewhere(word.kind) && IsLanguageInForce(cmn, word.language);
}

bool IsStale(const RN5AWLingCmnInfo* cmn) {
  const RN5AWWordListing& listing = cmn->store.listing;
  const StoreBuffer& store = StoreOf(cmn);
  return !listing.built || listing.wordCount != store.wordCount || listing.changes != store.changes ||
         listing.languages[0] != cmn->primaryLanguage || listing.languages[1] != cmn->secondaryLanguage;
}

void Collect(RN5AWLingCmnInfo* cmn, RN5AWWordListing* listing) {
  const StoreBuffer& store = StoreOf(cmn);
  const auto add = [&](const StoredWord& word) {
    if (listing->count < kListedWords && IsListed(cmn, word)) listing->words[listing->count++] = word.id;
  };
  for (uint32_t i = 0; i < store.wordCount; ++i) {
    if (store.words[i].category == kUserCategory) add(store.words[i]);
  }
  for (uint32_t item = 0; item < cmn->applicationContext.count; ++item) {
    const uint32_t hash = HashApplicationItem(cmn->applicationContext, item);
    const uint32_t index = _RN5AW_DLM_FindContext(cmn, kApplicationContext, item, hash);
    if (index == kNone) continue;
    ContextLinks links;
    ReadLinks(store, store.contexts[index], &links);
    for (uint32_t i = 0; i < links.count; ++i) {
      if (const StoredWord* word = WordOfId(store, links.links[i].word)) add(*word);
    }
  }
}

}  // namespace

void _RN5AW_DLM_BuildWordListing(RN5AWLingInfo* ling) {
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  if (!IsStale(cmn)) return;
  RN5AWWordListing& listing = cmn->store.listing;
  const StoreBuffer& store = StoreOf(cmn);
  listing.count = 0;
  Collect(cmn, &listing);
  const auto wordOf = [&](uint16_t id) -> const StoredWord& { return *WordOfId(store, id); };
  uint16_t* const begin = listing.words;
  std::sort(begin, begin + listing.count, [&](uint16_t a, uint16_t b) { return wordOf(a).hash < wordOf(b).hash; });
  uint16_t* const end = std::unique(begin, begin + listing.count,
                                    [&](uint16_t a, uint16_t b) { return wordOf(a).hash == wordOf(b).hash; });
  listing.count = static_cast<uint32_t>(end - begin);
  std::sort(begin, end, [&](uint16_t a, uint16_t b) {
    const Le16* x = store.text + wordOf(a).text;
    const Le16* y = store.text + wordOf(b).text;
    return std::lexicographical_compare(x, x + wordOf(a).length, y, y + wordOf(b).length);
  });
  listing.built = 1;
  listing.walked = 0;
  listing.wordCount = store.wordCount;
  listing.changes = store.changes;
  listing.languages[0] = cmn->primaryLanguage;
  listing.languages[1] = cmn->secondaryLanguage;
}

uint32_t RN5AWDLMGetWordCount(RN5AWLingInfo* ling, uint32_t* count) {
  if (const uint32_t status = CheckStore(ling)) return status;
  if (!count) return kRn5NullArgument;
  _RN5AW_DLM_BuildWordListing(ling);
  *count = ling->lingCmnInfo->store.listing.count;
  return kRn5Ok;
}

uint32_t RN5AWDLMGetWord(RN5AWLingInfo* ling, uint16_t* word, uint32_t room, uint16_t* length, uint8_t forward) {
  if (const uint32_t status = CheckStore(ling)) return status;
  if (!word || !length) return kRn5NullArgument;
  if (room < kAwMaxWord) return kRn5BufferTooSmall;
  if (*length > kAwMaxWord) return kRn5OutOfRange;
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  _RN5AW_DLM_BuildWordListing(ling);
  RN5AWWordListing& listing = cmn->store.listing;
  const bool rebuilt = *length != 0 && !listing.walked;
  if (listing.count == 0) return kRn5NoWord;
  if (*length == 0 || rebuilt) {
    listing.position = forward ? 0 : listing.count - 1;
  } else {
    listing.position += forward ? 1 : UINT32_MAX;  // before the first one it is past the end, too
  }
  if (listing.position >= listing.count) return kRn5NoWord;
  listing.walked = 1;
  const StoreBuffer& store = StoreOf(cmn);
  const StoreText text = TextOf(store, *WordOfId(store, listing.words[listing.position]));
  std::copy_n(text.units, text.length, word);
  *length = static_cast<uint16_t>(text.length);
  return rebuilt ? kRn5ListingRebuilt : kRn5Ok;
}
