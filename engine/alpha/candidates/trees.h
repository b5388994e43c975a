// Balanced trees over the records of a list: one finds an equal word, one the worst.
//
// They are AA trees (Andersson, "Balanced search trees made simple"): a node's level is that of its height counting
// horizontal right links as none. The order of the rank tree isn't transitive, so a record is found by its order and,
// if that leads astray, by looking everywhere. A record must leave a tree before any of its fields changes.
#pragma once

#include "engine/alpha/records/engine.h"

// Negative when `a` goes to the left of `b`.
using RN5AWTreeCompare = int32_t (*)(const RN5AWLingCmnInfo* cmn, const RN5AWCandWord* a, const RN5AWCandWord* b);
using RN5AWTreePredicate = bool (*)(const RN5AWCandWord* word);

void _RN5AATreeInsert(const RN5AWLingCmnInfo* cmn, RN5AWTreeNode** root, RN5AWTreeNode* node, RN5AWCandWord* word,
                      RN5AWTreeCompare compare);
// Returns the node that is free now, which need not be the one that held the word; null when it wasn't there.
RN5AWTreeNode* _RN5AATreeDelete(const RN5AWLingCmnInfo* cmn, RN5AWTreeNode** root, const RN5AWCandWord* word,
                                RN5AWTreeCompare compare);
// The first word from the left that the predicate accepts; null when none is.
RN5AWCandWord* _RN5AATreeFindFirst(const RN5AWTreeNode* root, RN5AWTreePredicate accepts);
// Writes the slots of all words from right to left and returns their number.
uint32_t _RN5AATreeCollect(const RN5AWSelList& list, const RN5AWTreeNode* root, uint32_t* order);

// The orders: equal words meet; the worst word stands to the left.
int32_t _RN5AWWordIdentityCmp(const RN5AWLingCmnInfo* cmn, const RN5AWCandWord* a, const RN5AWCandWord* b);
int32_t _RN5AWWordRankCmp(const RN5AWLingCmnInfo* cmn, const RN5AWCandWord* a, const RN5AWCandWord* b);

// The list's record of the same word; null when there is none.
RN5AWCandWord* FindSameWord(const RN5AWLingCmnInfo* cmn, const RN5AWCandWord& word);

// Nodes of a record that left its trees, to be used again when it returns.
struct RN5AWTreePlaces {
  RN5AWTreeNode* identity;
  RN5AWTreeNode* rank;
};
// `both`: also in the identity tree.
RN5AWTreePlaces _RN5AWSelLstUnlinkWord(RN5AWLingCmnInfo* cmn, const RN5AWCandWord* word, bool both);
void _RN5AWSelLstRelinkWord(RN5AWLingCmnInfo* cmn, RN5AWCandWord* word, const RN5AWTreePlaces& places);
