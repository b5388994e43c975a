// The choice among phrases.
//
// The search goes slot by slot and keeps the four cheapest ways so far. A phrase costs by its own score and by what the
// model says about it after the two before it.
#include "engine/chinese/sources/nlm_path.h"

#include <algorithm>

#include "engine/chinese/database/nlm.h"
#include "engine/chinese/state/sel_list.h"

namespace {

// Looks for cheap chains of phrases through a sentence, one candidate for each slot. The sausage
// holds the shared state: it is reset first, then takes one slot for each selected phrase and one
// for each non-empty candidate list while there is room, and the search writes its paths back into
// it. Slots have to be appended in sentence order, because a phrase is priced by the two before
// it. The paths come out in no order of cost, so whoever wants the best one must compare.
constexpr uint32_t kTopScore = 0xB000;
constexpr uint8_t kMinRank = 64;
constexpr uint32_t kMaxScoreGap = 36;
constexpr uint32_t kNeutralRank = 128;
constexpr uint64_t kTwoTopRanks = 510;

bool FromDatabase(const RN5CPSelItem& item) {
  return SourceOf(item) == kCpFromDatabase || SourceOf(item) == kCpFromCategory;
}

// A character in a reading that hardly anybody means.
bool IsRareForm(const RN5CPLingInfo* ling, const RN5CPSelItem& item) {
  if (SourceOf(item) != kCpFromDatabase || item.length != 1) return false;
  const RN5CPLdbSlot& db = *ling->slots[0];
  return std::binary_search(db.rareAlternates, db.rareAlternates + db.rareAlternateCount, item.pids[0]);
}

// The way to one candidate: what it has cost, and what the next one needs to know.
struct Way {
  RN5CPNlmPath path;
  uint32_t history[2];  // the last two phrases
  uint32_t rank;        // of the last one
  bool strong;          // the last choice was among the leading ones
};

struct Beam {
  Way ways[kNlmPaths];
  uint32_t count;

  void offer(const Way& way) {
    if (count < kNlmPaths) {
      ways[count++] = way;
      return;
    }
    // The ways aren't kept sorted. A full beam looks up its costliest way and gives it up for a
    // strictly cheaper one; on a tie the earlier way stays.
    Way* costliest =
        std::max_element(ways, ways + kNlmPaths, [](const Way& a, const Way& b) { return a.path.cost < b.path.cost; });
    if (way.path.cost < costliest->path.cost) *costliest = way;
  }
};

RN5CPNlmCost CostAfter(const RN5CPLingInfo* ling, const Way& way, uint32_t id) {
  const uint32_t history[] = {way.history[0], way.history[1], id};
  const uint32_t skipped = way.history[0] == 0 ? 1 : 0;  // nothing stands before the sentence
  return _RN5_CP_NLM_Cost(ling, history + skipped, 3 - skipped);
}

uint64_t CostOf(const RN5CPLingInfo* ling, const Way& way, const RN5CPSelItem& item, const RN5CPNlmCost& model) {
  const uint64_t scale = SourceOf(item) == kCpBilingual ? 0x300 : 1024;
  // Scores from kTopScore up cost nothing, which also keeps the subtraction from wrapping. A score
  // of 44616 is 440 short and costs 440 * 1024 / 45056 = 10; from a bilingual source it costs 440
  // * 768 / 45056 = 7.
  const uint64_t own = item.score > kTopScore ? 0 : (kTopScore - item.score) * scale / kTopScore;
  const bool unknown = model.order == 0 && model.cost >= 2 * NlmMaxCost(ling);
  const bool bothFrequent = way.rank > kNeutralRank && item.rank > kNeutralRank && !unknown;
  // Grows as the ranks fall: 200 and 180 leave 510 - 380 = 130. It counts only when the model's
  // order is below 2 and the phrases aren't both frequent.
  const uint64_t ranks = kTwoTopRanks - way.rank - item.rank;
  if (model.order >= 2 || bothFrequent) return own + 16 * model.cost;
  return own + (model.order == 1 ? 8 * (model.backOff + ranks + model.cost) : 16 * (model.backOff + ranks));
}

}  // namespace

void RN5_CP_NLM_InitSausage(RN5CPNlmSausage* sausage) {
  sausage->slotCount = 0;
  sausage->pathCount = 0;
}

void RN5_CP_NLM_AppendSelHistToSausage(const RN5CPLingInfo* ling, RN5CPNlmSausage* sausage) {
  for (uint32_t i = 0; i < ling->history.count && sausage->slotCount < kNlmSlots; ++i) {
    RN5CPNlmSlot& slot = sausage->slots[sausage->slotCount++];
    slot.count = slot.limit = 1;
    slot.items[0] = ling->history.items[i];
    slot.ids[0] = RN5_CP_NLM_FindEntry(ling, slot.items[0].chars, slot.items[0].length);
  }
}

void RN5_CP_NLM_AppendSelListToSausage(const RN5CPLingInfo* ling, RN5CPNlmSausage* sausage, const RN5CPSelList* list) {
  if (sausage->slotCount == kNlmSlots || list->count == 0) return;
  RN5CPNlmSlot& slot = sausage->slots[sausage->slotCount++];
  slot.count = 0;
  const auto take = [&](const RN5CPSelItem& item) {
    slot.items[slot.count] = item;
    slot.ids[slot.count++] = RN5_CP_NLM_FindEntry(ling, item.chars, item.length);
  };
  // Items left out here shift the numbering, so `chosen` of a path is an index into slot.items and
  // not into the list.
  for (uint32_t i = 0; i < list->count && slot.count < kNlmCandidates; ++i) {
    const RN5CPSelItem& item = SelItemAt(list, i);
    if ((FromDatabase(item) && item.rank < kMinRank) || IsRareForm(ling, item)) continue;
    take(item);
  }
  // A slot must hold something, or the search would find no way through it.
  if (slot.count == 0) take(SelItemAt(list, 0));

  // The limit stops at the first database item more than 36 below the first database item. After
  // 40000, a score of 39970 still leads, but 39960 ends the run. Items of other sources in between
  // don't end it.
  slot.limit = 0;
  uint32_t firstScore = 0;
  for (bool seen = false; slot.limit < slot.count; ++slot.limit) {
    const RN5CPSelItem& item = slot.items[slot.limit];
    if (!FromDatabase(item)) continue;
    if (!seen) firstScore = item.score;
    seen = true;
    if (item.score + kMaxScoreGap < firstScore) break;
  }
}

void RN5_CP_NLM_FindBestPath(const RN5CPLingInfo* ling, RN5CPNlmSausage* sausage) {
  Beam beam = {};
  // The search starts from one way that has chosen nothing. Without slots it remains the single
  // path.
  beam.count = 1;
  beam.ways[0].history[1] = kNlmSentenceStart;
  beam.ways[0].rank = kNeutralRank;
  beam.ways[0].strong = true;
  for (uint32_t s = 0; s < sausage->slotCount; ++s) {
    const RN5CPNlmSlot& slot = sausage->slots[s];
    Beam next = {};
    Way cheapest = {};
    cheapest.path.cost = UINT64_MAX;
    for (uint32_t w = 0; w < beam.count; ++w) {
      for (uint32_t k = 0; k < slot.count; ++k) {
        const Way& way = beam.ways[w];
        const RN5CPNlmCost model = CostAfter(ling, way, slot.ids[k]);
        Way longer = way;
        longer.path.cost += CostOf(ling, way, slot.items[k], model);
        longer.path.chosen[s] = static_cast<uint8_t>(k);
        longer.history[0] = way.history[1];
        longer.history[1] = slot.ids[k];
        longer.rank = slot.items[k].rank;
        longer.strong = k < slot.limit;
        const bool backed = model.order >= 2;
        // The mark is copied along with the way, so one unbacked choice marks whatever grows from
        // it. The first slot doesn't set it.
        if (!backed && s > 0) longer.path.weak = 1;
        if (longer.path.cost < cheapest.path.cost) cheapest = longer;
        if (backed || (longer.strong && way.strong)) next.offer(longer);
      }
    }
    // When neither the model nor the leading candidates carry any way on, the cheapest one does,
    // so the beam never runs empty.
    if (next.count == 0) next.offer(cheapest);
    beam = next;
  }
  sausage->pathCount = static_cast<uint8_t>(beam.count);
  for (uint32_t w = 0; w < beam.count; ++w) {
    sausage->paths[w] = beam.ways[w].path;
    // The sentence end is priced after the last pruning: it can change which path is cheapest, but
    // not which ones are left.
    sausage->paths[w].cost += CostAfter(ling, beam.ways[w], kNlmSentenceEnd).cost;
  }
}
