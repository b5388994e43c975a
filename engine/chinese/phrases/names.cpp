// Characters of people's names.
#include "engine/chinese/phrases/names.h"

#include "base/halving.h"
#include "base/numbers.h"
#include "engine/chinese/database/chars.h"
#include "engine/chinese/database/ldb.h"
#include "engine/chinese/database/pids.h"
#include "engine/chinese/phrases/match.h"
#include "engine/chinese/phrases/score.h"
#include "engine/chinese/state/sel_list.h"

namespace {

// Adds single characters from the name list of database slot 0 that fit the first position of a
// filter, raised by a fixed bonus. The ids are read as an ascending list, so each range is entered
// by a search for its start and left at the first id beyond it. AddName then tests the id, turns
// it into a pid where needed, scores it and adds the item.
constexpr uint32_t kNameBonus = 3584;

void AddName(const RN5CPPhraseSearch& search, const RN5CPNameSet& names, uint16_t id, uint8_t frequency) {
  RN5CPLingInfo* ling = search.ling;
  RN5CPPhraseFound found = {};
  found.length = 1;
  found.ids[0] = found.pids[0] = id;
  const RN5CPFit fit = RN5_CP_FilterID(search, 0, id, &found.tones[0]);
  if (fit == kCpNoFit) return;
  // A list by stroke ids needs the pid for the score and the character, while the item keeps the
  // id itself.
  if (!names.byPid && RN5_CP_LookupID(ling, found.pids, id, 0, 1, kCpStrokeToPid) == 0) return;

  bool reject = false;
  const uint32_t exponent = fit == kCpFits ? 3 : 0;
  const uint32_t score =
      search.spell != nullptr
          ? RN5_CP_EncodeFreq(ling, &search.filter, search.spell, found.pids, 1, frequency, false, false, &reject)
          : RN5_CP_ScorePhrase(frequency, exponent, false, 0, 1, 1, search.db().priority);
  if (reject) return;
  RN5CPSelItem item = {};
  // A score may already be near the top of 16 bits, where the bonus would wrap it.
  item.score = Clamp<uint16_t>(score + kNameBonus);
  item.chars[0] = RN5_CP_PidToChar(ling, 0, found.pids[0]);
  item.pids[0] = id;
  item.length = 1;
  item.source = kCpFromDatabase;
  item.rank = frequency;
  RN5_CP_CopySearchedSpell(search, found, &item);
  RN5_CP_AddSelItem(search.list, item);
}

}  // namespace

void RN5_CP_FindNameMatch(const RN5CPPhraseSearch& search) {
  if (search.filter.slot != 0) return;
  const RN5CPLingInfo* ling = search.ling;
  const RN5CPNameSet names = RN5_CP_NamesOf(ling);
  const auto idAt = [&](uint32_t i) { return RN5_CP_LdbReadWord(ling, 0, names.ids + 2 * i); };
  const RN5CPFilterPosition& wanted = search.filter.positions[0];
  for (uint32_t r = 0; r < wanted.count; ++r) {
    const RN5CPPidRange& range = wanted.ranges[r];
    for (uint32_t i = SortedPlace(0, names.count, range.start, idAt); i < names.count; ++i) {
      const uint16_t id = idAt(i);
      if (id >= range.partialEnd) break;
      if (id < range.start) continue;
      // The frequencies follow all ids, one byte each: with 100 ids, entry 5 has its id at offset
      // 10 and its frequency at 205.
      AddName(search, names, id, RN5_CP_LdbReadByte(ling, 0, names.ids + 2 * names.count + i));
    }
  }
}
