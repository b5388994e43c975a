// Which words followed which: contexts and their links.
#pragma once

#include "engine/alpha/store/words.h"

// The links of a context, most recent first.
struct ContextLinks {
  uint32_t count;
  struct Link {
    uint16_t word;  // id
    uint16_t count;
  } links[kMaxLinks + 1];  // with room for a new one
};
void ReadLinks(const StoreBuffer& store, const StoredContext& context, ContextLinks* out);

// Index, or kNone. `slot` tells apart contexts of one kind that are asked for in turn.
uint16_t _RN5AW_DLM_FindContext(RN5AWLingCmnInfo* cmn, uint32_t kind, uint32_t slot, uint32_t hash);

struct LinkChange {
  uint8_t contextKind;
  uint32_t contextHash;
  uint16_t word;  // id
  int32_t count;  // to add, or with `set` the least that the link shall have
  bool set;
};
// Makes or changes a link; false when nothing came of it. `isNew`: there was none.
bool ChangeLink(RN5AWLingCmnInfo* cmn, const LinkChange& change, bool* isNew);

void _RN5AW_DLM_RemoveContext(RN5AWLingCmnInfo* cmn, uint32_t index);
void _RN5AW_DLM_FreeBlockChain(RN5AWLingCmnInfo* cmn, uint32_t first);
// Drops the links to words that are gone. True when none was left, and the context went too.
bool _RN5AW_DLM_PruneContext(RN5AWLingCmnInfo* cmn, uint32_t index);

// Removes the contexts that were used longest ago until so many blocks are free. Those without a block stay: thousands
// of them would go for nothing, and with them all that was learned lately.
void FreeOldestBlocks(RN5AWLingCmnInfo* cmn, uint32_t count);

// Puts a context behind the others, with its links; false when there is no room. Of an import.
bool AppendContext(RN5AWLingCmnInfo* cmn, uint8_t kind, uint32_t hash, const ContextLinks& links);

// Forgets all about contexts that was worked out from the tables.
void ResetContextState(RN5AWLingCmnInfo* cmn);
