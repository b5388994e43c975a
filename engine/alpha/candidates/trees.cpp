/*
 * Inserts and deletes records in the text tree and the rank tree of a candidate list, and reads
 * them out in order. Insertion goes down by the comparison and rebalances on the way back with
 * Skew and Split. Deletion first finds the way to the record, then follows it and repairs the
 * levels coming back. Empty links lead to one shared nil node of level 0 instead of null. No node
 * is allocated here: the caller hands them in and gets them back, so a record can be unlinked,
 * changed and relinked with the same nodes.
 */
#include "engine/alpha/candidates/trees.h"

#include "engine/alpha/candidates/ranking.h"

namespace {

using Node = RN5AWTreeNode;

bool IsNil(const Node* node) { return node->level == 0; }

// Turns a left child of the same level into the parent, since only right links may join nodes of
// one level.
Node* Skew(Node* top) {
  Node* left = top->left;
  if (IsNil(top) || left->level != top->level) return top;
  top->left = left->right;
  left->right = top;
  return left;
}

// Of three nodes of one level in a row to the right, the middle one rises a level and becomes the
// parent. `right->right` is read even when `right` is nil, so nil's own links must lead to a node
// too.
Node* Split(Node* top) {
  Node* right = top->right;
  if (IsNil(top) || right->right->level != top->level) return top;
  top->right = right->left;
  right->left = top;
  ++right->level;
  return right;
}

// The way from the root to a node: a tree of 256 words is at most 16 levels deep. Bit i: right at depth i.
struct Path {
  uint32_t turns = 0;
  uint32_t depth = 0;

  bool right() const { return turns & 1; }
  Path rest() const { return {turns >> 1, depth - 1}; }
};

bool FindByOrder(const RN5AWLingCmnInfo* cmn, const Node* top, const RN5AWCandWord* word, RN5AWTreeCompare compare,
                 Path* path) {
  for (; !IsNil(top); ++path->depth) {
    if (top->word == word) return true;
    // Equal goes right, as in InsertBelow, or the search would miss a record among its equals.
    const bool right = compare(cmn, word, top->word) >= 0;
    path->turns |= uint32_t{right} << path->depth;
    top = right ? top->right : top->left;
  }
  return false;
}

bool FindAnywhere(const Node* top, const RN5AWCandWord* word, uint32_t depth, Path* path) {
  if (IsNil(top)) return false;
  path->depth = depth;
  if (top->word == word) return true;
  if (FindAnywhere(top->left, word, depth + 1, path)) return true;
  if (!FindAnywhere(top->right, word, depth + 1, path)) return false;
  // Set only while returning from a hit, so sides searched in vain leave no bits behind.
  path->turns |= 1u << depth;
  return true;
}

// Repairs a node after a deletion below it. If a node of level 2 has lost its left side, which is
// now 0, it falls to 1, and a right child of level 2 falls with it. That can leave up to five
// nodes in one row, hence three skews and two splits.
Node* Rebalance(Node* top) {
  const uint32_t level = top->level - 1;
  if (top->left->level >= level && top->right->level >= level) return top;
  top->level = level;
  if (top->right->level > level) top->right->level = level;
  top = Skew(top);
  top->right = Skew(top->right);
  top->right->right = Skew(top->right->right);
  top = Split(top);
  top->right = Split(top->right);
  return top;
}

Node* TakeLeftmost(Node* top, Node** taken) {
  if (IsNil(top->left)) {
    *taken = top;
    return top->right;
  }
  top->left = TakeLeftmost(top->left, taken);
  return Rebalance(top);
}

// Takes out the word at the end of the path. A node with a right side takes over the next word's record, and the next
// word's node is freed.
Node* TakeAt(Node* top, Path path, Node** freed) {
  if (path.depth > 0) {
    Node*& side = path.right() ? top->right : top->left;
    side = TakeAt(side, path.rest(), freed);
    return Rebalance(top);
  }
  // Without a right side the node has level 1, so its left link is nil as well.
  if (IsNil(top->right)) {
    *freed = top;
    return top->left;
  }
  // The next word in order moves up into this node, which keeps the order intact without moving
  // the node itself.
  top->right = TakeLeftmost(top->right, freed);
  top->word = (*freed)->word;
  return Rebalance(top);
}

Node* InsertBelow(const RN5AWLingCmnInfo* cmn, Node* top, Node* node, RN5AWTreeCompare compare) {
  if (IsNil(top)) return node;
  Node*& side = compare(cmn, node->word, top->word) < 0 ? top->left : top->right;
  side = InsertBelow(cmn, side, node, compare);
  return Split(Skew(top));
}

void Collect(const RN5AWSelList& list, const Node* top, uint32_t*& next) {
  if (IsNil(top)) return;
  Collect(list, top->right, next);
  *next++ = static_cast<uint32_t>(top->word - list.records);
  Collect(list, top->left, next);
}

}  // namespace

void _RN5AATreeInsert(const RN5AWLingCmnInfo* cmn, Node** root, Node* node, RN5AWCandWord* word,
                      RN5AWTreeCompare compare) {
  Node* nil = const_cast<Node*>(&cmn->selListStorage.nil);
  *node = {word, nil, nil, 1};
  *root = InsertBelow(cmn, *root, node, compare);
}

Node* _RN5AATreeDelete(const RN5AWLingCmnInfo* cmn, Node** root, const RN5AWCandWord* word, RN5AWTreeCompare compare) {
  Path path;
  if (!FindByOrder(cmn, *root, word, compare, &path)) {
    // The failed descent left its turns in the path, and FindAnywhere only adds bits.
    path = {};
    if (!FindAnywhere(*root, word, 0, &path)) return nullptr;
  }
  Node* freed = nullptr;
  *root = TakeAt(*root, path, &freed);
  return freed;
}

RN5AWCandWord* _RN5AATreeFindFirst(const Node* root, RN5AWTreePredicate accepts) {
  if (IsNil(root)) return nullptr;
  if (RN5AWCandWord* found = _RN5AATreeFindFirst(root->left, accepts)) return found;
  return accepts(root->word) ? root->word : _RN5AATreeFindFirst(root->right, accepts);
}

uint32_t _RN5AATreeCollect(const RN5AWSelList& list, const Node* root, uint32_t* order) {
  uint32_t* next = order;
  Collect(list, root, next);
  return static_cast<uint32_t>(next - order);
}

// Compares the hashes first, so the symbols are read only for words of equal hash and length. The
// hash must therefore match the text, also in a word that is merely looked up.
int32_t _RN5AWWordIdentityCmp(const RN5AWLingCmnInfo*, const RN5AWCandWord* a, const RN5AWCandWord* b) {
  constexpr uint8_t kApart = 3;  // the class of words that equal no other
  if (a->wordHash != b->wordHash) return a->wordHash < b->wordHash ? -1 : 1;
  if (a->wordLen != b->wordLen) return a->wordLen < b->wordLen ? -1 : 1;
  for (uint32_t i = 0; i < a->wordLen; ++i) {
    if (a->symbols[i] != b->symbols[i]) return a->symbols[i] < b->symbols[i] ? -1 : 1;
  }
  return int32_t{a->priorityClass == kApart} - int32_t{b->priorityClass == kApart};
}

int32_t _RN5AWWordRankCmp(const RN5AWLingCmnInfo* cmn, const RN5AWCandWord* a, const RN5AWCandWord* b) {
  if (const int32_t ahead = _RN5AWCompareWords(cmn, a, b, kCompareEvict)) return ahead;
  // Records of equal rank are ordered by address, so that two different ones don't compare as
  // equal here.
  return (a > b) - (a < b);
}

RN5AWCandWord* FindSameWord(const RN5AWLingCmnInfo* cmn, const RN5AWCandWord& word) {
  for (const Node* node = cmn->selList->identityRoot; !IsNil(node);) {
    const int32_t side = _RN5AWWordIdentityCmp(cmn, &word, node->word);
    if (side == 0) return node->word;
    node = side < 0 ? node->left : node->right;
  }
  return nullptr;
}

// Must run while the record still has the fields it was inserted with. A tree that is left out, or
// that doesn't hold the word, gives a null node, and _RN5AWSelLstRelinkWord then passes over that
// tree.
RN5AWTreePlaces _RN5AWSelLstUnlinkWord(RN5AWLingCmnInfo* cmn, const RN5AWCandWord* word, bool both) {
  RN5AWSelList& list = *cmn->selList;
  return {both ? _RN5AATreeDelete(cmn, &list.identityRoot, word, _RN5AWWordIdentityCmp) : nullptr,
          _RN5AATreeDelete(cmn, &list.rankRoot, word, _RN5AWWordRankCmp)};
}

void _RN5AWSelLstRelinkWord(RN5AWLingCmnInfo* cmn, RN5AWCandWord* word, const RN5AWTreePlaces& places) {
  RN5AWSelList& list = *cmn->selList;
  ++list.changes;
  if (places.identity) _RN5AATreeInsert(cmn, &list.identityRoot, places.identity, word, _RN5AWWordIdentityCmp);
  if (places.rank) _RN5AATreeInsert(cmn, &list.rankRoot, places.rank, word, _RN5AWWordRankCmp);
}
