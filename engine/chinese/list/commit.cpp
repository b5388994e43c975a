// Committing the selection: the user dictionary learns it, and it becomes the context of what comes next.
//
// What was chosen in several pieces is learned as one phrase, so that it is offered whole the next time. Long texts are
// sentences, which nobody types again: only their pieces are learned.
#include <algorithm>

#include "engine/chinese/database/chars.h"
#include "engine/chinese/database/ldb.h"
#include "engine/chinese/dictionaries/dictionary.h"
#include "engine/chinese/dictionaries/dictionary_search.h"
#include "engine/chinese/list/selection.h"
#include "engine/chinese/phrases/make_filter.h"
#include "engine/chinese/phrases/search.h"
#include "engine/chinese/spelling/spell.h"
#include "engine/chinese/state/build_cache.h"
#include "engine/chinese/state/context.h"
#include "engine/chinese/state/sel_list.h"

namespace {

constexpr uint32_t kLearnedWhole = 8;  // characters
constexpr uint32_t kFoundPhrases = 16;

struct Text {
  uint16_t chars[kCpMaxPhrase];
  uint32_t count = 0;

  void add(const uint16_t* more, uint32_t length) {
    length = std::min(length, kCpMaxPhrase - count);
    std::copy_n(more, length, chars + count);
    count += length;
  }
};

RN5CPIdKind IdKind(const RN5CPLingInfo* ling) {
  return IsPhonetic(ling->inputMode) ? PhoneticIdKind(ling) : kCpStrokeIds;
}

void Learn(RN5CPLingInfo* ling, const uint16_t* ids, uint32_t count, uint32_t source) {
  if (count != 0) RN5_CP_UdbUsePhrase(ling, &ling->udb, ids, count, IdKind(ling), source, 0, false);
}

// Ids of the main database; kCpNoPid where there is none. False when that happens.
bool MainIds(RN5CPLingInfo* ling, const RN5CPSelItem& item, uint16_t* ids) {
  std::copy_n(item.pids, item.length, ids);
  if (SlotOf(item) != 0) {
    if (IsPhonetic(ling->inputMode)) {
      RN5_CP_CategoryPidsToMain(ling, SlotOf(item), item.chars, item.pids, item.length, ids);
    } else if (!RN5_CP_CharsToStrokeIds(ling, 0, item.chars, item.length, ids)) {
      return false;
    }
  }
  return std::find(ids, ids + item.length, kCpNoPid) == ids + item.length;
}

// ---- What was offered as the rest of something ----

bool ContinuesContext(const RN5CPSelItem& item) {
  return SourceOf(item) == kCpFromUserPartial || SourceOf(item) == kCpSpecial;
}

// Uses the phrases again that consist of exactly these characters.
void LearnKnownPhrase(RN5CPLingInfo* ling, const Text& text) {
  const bool strokeIds = !IsPhonetic(ling->inputMode);
  RN5CPSelListOf<kFoundPhrases> found;
  RN5_CP_InitSelList(&found);
  const auto learnFound = [&](bool fromDictionary) {
    for (uint32_t i = 0; i < found.count; ++i) {
      const RN5CPSelItem& item = SelItemAt(&found, i);
      const bool same = item.length == text.count && std::equal(text.chars, text.chars + text.count, item.chars);
      uint16_t ids[kCpMaxPhrase];
      if (!same || (fromDictionary && SourceOf(item) == kCpFromUser) || !MainIds(ling, item, ids)) continue;
      Learn(ling, ids, item.length, SourceOf(item));
    }
    RN5_CP_ClearSelList(&found, kFoundPhrases);
  };
  RN5CPPhraseFilter filter;
  if (text.count <= kCpMaxDictPhrase &&
      RN5_CP_UniPhraseToFilter(ling, 0, text.chars, text.count, strokeIds, &filter) != 0) {
    RN5_CP_GetUdbPhrases(ling, &ling->udb, &filter, nullptr, nullptr, nullptr, &found);
    learnFound(true);
  }
  for (uint32_t slot = 0; slot < ling->slotCount && text.count <= kCpMaxDbPhrase; ++slot) {
    if (RN5_CP_UniPhraseToFilter(ling, slot, text.chars, text.count, strokeIds, &filter) == 0) continue;
    RN5_CP_GetLdbPhrases(ling, &filter, nullptr, nullptr, nullptr, &found);
    learnFound(false);
  }
}

// Together with the context, with less and less of it, and alone.
void LearnInContext(RN5CPLingInfo* ling, const RN5CPSelItem& item) {
  const RN5CPContext context = ling->context;
  uint32_t segments = 0;
  uint32_t units = 0;
  while (segments < kCpContextSegments && context.segments[segments] != 0) units += context.segments[segments++];
  uint32_t first = 0;
  for (uint32_t i = 0; i <= segments; ++i) {
    Text text;
    text.add(context.units + first, units - first);
    text.add(item.chars, item.length);
    LearnKnownPhrase(ling, text);
    if (i < segments) first += context.segments[i];
  }
}

// ---- Long and short selections ----

// Cut where the reading was, each piece with as many characters as syllables.
void LearnPieces(RN5CPLingInfo* ling, const RN5CPSelItem& item, const uint16_t* ids) {
  const uint8_t* codes = item.spell;
  const uint8_t* end = codes + item.spellLength;
  uint32_t first = 0;
  while (first < item.length) {
    const uint8_t* pieceEnd = std::find(codes, end, kCpSegmentMark);
    uint32_t count = static_cast<uint32_t>(std::count_if(codes, pieceEnd, IsSyllableStart));
    if (pieceEnd == end) count = item.length - first;
    if (first + count > item.length) return;
    Learn(ling, ids + first, count, kCpFromUser);
    first += count;
    if (pieceEnd == end) return;
    codes = pieceEnd + 1;
  }
}

void LearnOneByOne(RN5CPLingInfo* ling) {
  const RN5CPSelectionHist& history = ling->history;
  for (uint32_t i = 0; i < history.count; ++i) {
    const RN5CPSelItem& item = history.items[i];
    uint16_t ids[kCpMaxPhrase];
    if (ContinuesContext(item)) {
      LearnInContext(ling, item);
    } else if (!MainIds(ling, item, ids)) {
      // A character that dictionaries can't name.
    } else if (item.length > kLearnedWhole) {
      LearnPieces(ling, item, ids);
    } else {
      Learn(ling, ids, item.length, SourceOf(item));
    }
    RN5_CP_UpdateContextBuf(ling, item.chars, item.length);
  }
}

void LearnJoined(RN5CPLingInfo* ling) {
  const RN5CPSelectionHist& history = ling->history;
  uint16_t joined[kLearnedWhole];
  uint32_t count = 0;
  uint32_t entries = 0;
  uint32_t source = 0;
  const auto learn = [&] {
    Learn(ling, joined, count, entries == 1 ? source : uint32_t{kCpFromSelection});
    count = entries = 0;
  };
  Text all;
  for (uint32_t i = 0; i < history.count; ++i) {
    const RN5CPSelItem& item = history.items[i];
    all.add(item.chars, item.length);
    uint16_t ids[kCpMaxPhrase];
    const bool continues = ContinuesContext(item);
    if (continues || !MainIds(ling, item, ids)) {
      // What stands on both sides of it was never one phrase.
      learn();
      if (continues) LearnInContext(ling, item);
      continue;
    }
    std::copy_n(ids, item.length, joined + count);
    count += item.length;
    source = SourceOf(item);
    ++entries;
  }
  learn();
  RN5_CP_UpdateContextBuf(ling, all.chars, all.count);
}

}  // namespace

RN5Status RN5CPCommitSelection(RN5CPLingInfo* ling) {
  if (!IsReady(ling)) return kRn5NotInitialised;
  const RN5CPSelectionHist& history = ling->history;
  if (history.count == 0) return kRn5HistoryEmpty;
  uint32_t length = 0;
  for (uint32_t i = 0; i < history.count; ++i) length += history.items[i].length;
  if (length > kLearnedWhole) {
    LearnOneByOne(ling);
  } else {
    LearnJoined(ling);
  }
  RN5_CP_ClearSelectionHist(ling);
  std::fill_n(ling->change.symbolChanged, ling->info->count, uint8_t{1});
  ling->change.changed = 1;
  return kRn5Ok;
}
