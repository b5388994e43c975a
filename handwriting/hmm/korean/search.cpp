/*
 * Carries scored tokens through the network of a model, one frame at a time.
 * KhwHmmStartRecognition puts a token of score 0 into the first node and spreads it. Each
 * KhwHmmDoRecognition first moves tokens inside the nodes with a state model, then derives the
 * thresholds from the best scores, and only then lets PropagateAll carry the exit tokens from node
 * to node. That walk changes the list of active nodes while it runs, so the helpers keep
 * s->current fit to go on from. All records come from pools of fixed size, which
 * KhwHmmEndRecognition resets.
 */
#include "handwriting/hmm/korean/search.h"

#include <algorithm>
#include <iterator>

#include "base/bytes.h"
#include "handwriting/hmm/korean/api.h"
#include "handwriting/hmm/korean/model.h"
#include "handwriting/hmm/korean/pools.h"
#include "handwriting/hmm/korean/readings.h"
#include "handwriting/hmm/korean/records.h"

namespace {

// Also the capacity of each pool of token arrays. The pool of single tokens serves every exit and
// the nodes without a model, so it may run out first: 300 nodes with a model and 63 without need
// 300 + 2 * 63 = 426.
constexpr uint32_t kInstances = 425;
// Each token in a node takes one element when readings are kept; a node with five states takes
// five, its exit included.
constexpr uint32_t kReadings = 1001;
constexpr uint32_t kAltPaths = 7001;
constexpr uint32_t kPaths = 2905;

constexpr int32_t kReadingFloor = -500000;  // no reading below it is ever taken over
constexpr int32_t kExitFloor = -999999;
// Divided by 100 in StepThroughHmm this is -10000000, as low as kKhwNoScore.
constexpr int32_t kWorstOutput = -1000000000;
constexpr int32_t kFirstDimensions = 12;  // after which a component is given up that can't win any more

using Token = KhwHmmToken;

// ---- Active nodes ----

Token* TakeTokens(KhwHmmSearch* s, KhwHmmPool* pool, int32_t count) {
  // What was taken before a pool ran out is not given back here: the failure ends the character,
  // and KhwHmmEndRecognition resets the pools.
  auto* tokens = Take<Token>(s, pool);
  for (int32_t i = 0; tokens && i < count; ++i) {
    tokens[i].readings = {};
    if (s->kept > 0) {
      auto* readings = Take<KhwHmmRelToken>(s, &s->readings);
      if (!readings) return nullptr;
      tokens[i].readings = Ref<KhwHmmRelToken>::to(s, readings);
    }
    ClearToken(&tokens[i]);
  }
  return tokens;
}

void FreeTokens(KhwHmmSearch* s, KhwHmmPool* pool, Token* tokens, int32_t count) {
  // The readings go first, because the references to them lie in the array that is freed next.
  for (int32_t i = 0; i < count && s->kept > 0; ++i) FreeAItem_HWR(s, &s->readings, tokens[i].readings.in(s));
  FreeAItem_HWR(s, pool, tokens);
}

int32_t TokenCount(const KhwHmmSearch* s, const KhwHmmNode& node) {
  // The last state has no place in the array, since its token is the exit. Five states make four
  // tokens, which come from s->tokens[3].
  return node.hmm ? node.hmm.in(s)->stateCount - 1 : 1;
}

void Unlink(KhwHmmSearch* s, KhwHmmInst* instance) {
  // When the first instance goes while it is the current one, s->current becomes null, and
  // PropagateAll then starts from s->first, which is the instance that followed.
  KhwHmmInst *previous = instance->previous.in(s), *next = instance->next.in(s);
  (previous ? previous->next : s->first) = instance->next;
  (next ? next->previous : s->last) = instance->previous;
  // The walk that passes tokens on goes on from here.
  if (s->current.in(s) == instance) s->current = instance->previous;
}

// In front of another one; at the end when that is null.
void Insert(KhwHmmSearch* s, KhwHmmInst* instance, KhwHmmInst* next) {
  const Ref<KhwHmmInst> self = Ref<KhwHmmInst>::to(s, instance);
  instance->next = Ref<KhwHmmInst>::to(s, next);
  instance->previous = next ? next->previous : s->last;
  (instance->previous ? instance->previous.in(s)->next : s->first) = self;
  (next ? next->previous : s->last) = self;
}

// Moves the active nodes that a token could reach from `node` within the frame to the end of the list, each behind
// those that lead to it. `behind` is the first of the moved ones.
void MoveFollowersBack(KhwHmmSearch* s, const KhwHmmNode& node, KhwHmmInst** behind) {
  const Ref<KhwHmmNode>* links = node.links.in(s);
  // Counting stops at the first node with a state model, so the links have to name the nodes
  // without one first. Only those are crossed within a frame.
  uint32_t count = 0;
  while (count < node.linkCount && !links[count].in(s)->hmm) ++count;
  // Each follower is put in front of all that were moved before it, and after its own followers
  // were moved. With links to A and B, and C behind both, B goes first and gives B, C; then A
  // gives A, B, C.
  while (count > 0) {
    KhwHmmNode* follower = links[--count].in(s);
    // A marked node was moved in this pass already and lies far enough back. An inactive one needs
    // no place yet; its own Activate will order what follows it.
    if (!follower->instance || follower->mark == s->lastMark) continue;
    follower->mark = s->lastMark;
    MoveFollowersBack(s, *follower, behind);
    KhwHmmInst* instance = follower->instance.in(s);
    Unlink(s, instance);
    Insert(s, instance, *behind);
    *behind = instance;
  }
}

KhwHmmInst* Activate(KhwHmmSearch* s, KhwHmmNode* node) {
  auto* instance = Take<KhwHmmInst>(s, &s->instances);
  if (!instance) return nullptr;
  const int32_t count = TokenCount(s, *node);
  Token* tokens = TakeTokens(s, &s->tokens[count - 1], count);
  Token* exit = tokens ? TakeTokens(s, &s->tokens[0], 1) : nullptr;
  if (!exit) return nullptr;
  instance->node = Ref<KhwHmmNode>::to(s, node);
  instance->tokens = Ref<Token>::to(s, tokens);
  instance->exit = Ref<Token>::to(s, exit);
  instance->bestScore = kKhwNoScore;
  node->instance = Ref<KhwHmmInst>::to(s, instance);
  // At the end of the list the walk in PropagateAll still reaches it within this frame.
  Insert(s, instance, nullptr);
  // A new number for each pass spares clearing the marks that earlier passes left in the nodes.
  ++s->lastMark;
  KhwHmmInst* behind = nullptr;
  // Followers that already had their turn in this walk get another one behind the new node, so
  // what it passes to them isn't lost.
  MoveFollowersBack(s, *node, &behind);
  return instance;
}

void Deactivate(KhwHmmSearch* s, KhwHmmInst* instance) {
  KhwHmmNode* node = instance->node.in(s);
  // Must be the same count as in Activate, as it selects the pool that the array goes back to.
  const int32_t count = TokenCount(s, *node);
  FreeTokens(s, &s->tokens[count - 1], instance->tokens.in(s), count);
  FreeTokens(s, &s->tokens[0], instance->exit.in(s), 1);
  Unlink(s, instance);
  FreeAItem_HWR(s, &s->instances, instance);
  // Propagate takes an empty reference as the sign to activate the node again.
  node->instance = {};
}

// ---- From state to state ----

// How well the state fits a frame: its best component.
int32_t OutputScore(const KhwHmmModel& model, uint32_t start, uint32_t count, const int16_t* features) {
  const Le16* rows[kKhwDimensions];
  // A feature is added unscaled, as the offset of a row in the table of its dimension: 128 in
  // dimension 1 leads to entry 4096 + 128, and codeword 3 from there to entry 4227.
  for (int32_t d = 0; d < kKhwDimensions; ++d) {
    rows[d] =
        reinterpret_cast<const Le16*>(model.bytes + model.outputTables) + d * kKhwLevels * kKhwLevels + features[d];
  }
  constexpr int32_t kMostWeight = 2000000000;  // all output values together can't lead over 32 bits from there
  // A component owns 23 bytes of codewords and one weight, so `start` counts components in both
  // tables.
  const uint8_t* codewords = model.bytes + model.codewords + start * kKhwDimensions;
  const Le32* weights = reinterpret_cast<const Le32*>(model.bytes + model.weights) + start;
  int32_t best = kWorstOutput;
  for (uint32_t k = 0; k < count; ++k, codewords += kKhwDimensions) {
    int32_t score = std::clamp(static_cast<int32_t>(uint32_t{weights[k]}), -kMostWeight, kMostWeight);
    for (int32_t d = 0; d < kFirstDimensions; ++d) score += static_cast<int16_t>(rows[d][codewords[d]]);
    // The rest is skipped on the premise that further dimensions don't raise a score. Table values
    // above zero there would let a component be given up that could still win.
    if (score <= best) continue;
    for (int32_t d = kFirstDimensions; d < kKhwDimensions; ++d) score += static_cast<int16_t>(rows[d][codewords[d]]);
    best = std::max(best, score);
  }
  return best;
}

// The token that arrives in a state from those before it. `tokens` begin with state 1.
void Arrive(KhwHmmSearch* s, const KhwHmmDef& hmm, const Token* tokens, int32_t state, Token* arrived) {
  // Sources begin with state 2 and tokens with state 1, hence the two offsets. For state 4 with
  // sources 2 to 4, tokens[1] is copied over whatever `arrived` held, then tokens[2] and tokens[3]
  // are merged in.
  const auto [first, last] = hmm.sources[state - 2];
  for (int32_t from = first; from <= last; ++from) {
    const Token& token = tokens[from - 1];
    const int32_t score = AddScores(token.score, KhwTransition(s->model, hmm, from, state));
    from == first ? CopyToken(s, token, score, arrived) : MergeToken(s, token, score, arrived);
  }
}

void StepThroughHmm(KhwHmmSearch* s, const KhwHmmDef& hmm, const int16_t* features, KhwHmmInst* instance) {
  Token *tokens = instance->tokens.in(s), *exit = instance->exit.in(s);
  const int32_t n = hmm.stateCount;
  instance->bestScore = kKhwNoScore;
  Ref<KhwHmmPath> bestPath;
  for (int32_t state = 2; state < n; ++state) {
    // Results wait in s->working, because later states still have to read the tokens of the
    // previous frame; writing in place would let a token advance several states at once.
    Token* arrived = &s->working[state - 2];
    Arrive(s, hmm, tokens, state, arrived);
    // This is still the threshold of the previous frame. States below it are spared the costly
    // output score.
    if (arrived->score <= s->mainThreshold) {
      ClearToken(arrived);
      continue;
    }
    const auto [start, count] = hmm.components[state - 2];
    arrived->score = AddScores(arrived->score, OutputScore(s->model, start, count, features) / 100);
    if (arrived->score > instance->bestScore) {
      instance->bestScore = arrived->score;
      bestPath = arrived->path;
    }
  }
  for (int32_t state = 2; state < n; ++state) {
    const Token& arrived = s->working[state - 2];
    CopyToken(s, arrived, arrived.score, &tokens[state - 1]);
  }
  // Emptied before the exit is filled, so that a token can't pass from entry to exit without
  // spending a frame in a state between.
  ClearToken(&tokens[0]);
  Arrive(s, hmm, tokens, n, exit);
  if (exit->score < kExitFloor) {
    ClearToken(exit);
  } else {
    s->bestExitScore = std::max(s->bestExitScore, exit->score);
  }
  if (instance->bestScore > s->bestScore) {
    s->bestScore = instance->bestScore;
    s->bestPath = bestPath;
  }
}

// ---- From node to node ----

// A letter ends here: from now on it lies on the token's way. False when a pool is empty.
bool EndWord(KhwHmmSearch* s, const KhwHmmInst& instance) {
  // An entry of -200 with a penalty of -10 gives the path -210; a reading 30 worse than the token
  // becomes an alternative of -240.
  const Token& entry = *instance.tokens.in(s);
  Token* exit = instance.exit.in(s);
  auto* path = Take<KhwHmmPath>(s, &s->paths);
  if (!path) return false;
  *path = {entry.path, {}, instance.node, AddScores(entry.score, s->wordPenalty), static_cast<uint16_t>(s->frame), 0};
  Ref<KhwHmmAltPath>* link = &path->alternatives;
  // Reading 0 is the token itself, which path->previous already stands for.
  for (int32_t i = 1; i < entry.readingCount; ++i) {
    const KhwHmmRelToken& reading = entry.readings.in(s)[i];
    auto* alternative = Take<KhwHmmAltPath>(s, &s->altPaths);
    if (!alternative) return false;
    *alternative = {reading.path, {}, AddScores(path->score, reading.score)};
    *link = Ref<KhwHmmAltPath>::to(s, alternative);
    link = &alternative->next;
  }
  exit->score = path->score;
  exit->path = Ref<KhwHmmPath>::to(s, path);
  // The token starts again with a single reading: all its ways now end in the same letter, and the
  // others hang on the path as alternatives.
  if (s->kept > 0) {
    *exit->readings.in(s) = {0, exit->path};
    exit->readingCount = 1;
  }
  return true;
}

bool Propagate(KhwHmmSearch* s, KhwHmmInst* instance) {
  const KhwHmmNode& node = *instance->node.in(s);
  Token* exit = instance->exit.in(s);
  // With a state model the exit was filled by StepThroughHmm. Without one it is made now from what
  // arrived in this frame, so all nodes leading here must have had their turn.
  if (!node.hmm) {
    const Token& entry = *instance->tokens.in(s);
    if (!node.word) {
      CopyToken(s, entry, entry.score, exit);
    } else if (!EndWord(s, *instance)) {
      return false;
    }
    if (exit->score < s->wordEndThreshold) return true;
  }
  if (exit->score <= s->mainThreshold) return true;
  for (uint32_t i = 0; i < node.linkCount; ++i) {
    KhwHmmNode* next = node.links.in(s)[i].in(s);
    KhwHmmInst* target = next->instance ? next->instance.in(s) : Activate(s, next);
    if (!target) return false;
    Token* entry = target->tokens.in(s);
    MergeToken(s, *exit, exit->score, entry);
    // Raises the score at once, or PropagateAll would drop the target when the walk gets there.
    target->bestScore = std::max(target->bestScore, entry->score);
  }
  return true;
}

// Drops the nodes that have fallen behind and passes the tokens of the others on. Nodes that become active on the way
// are visited too.
int16_t PropagateAll(KhwHmmSearch* s) {
  s->current = {};
  // The next instance is looked up only after the work on the current one, which may have added,
  // moved or removed nodes.
  while (KhwHmmInst* instance = (s->current ? s->current.in(s)->next : s->first).in(s)) {
    s->current = Ref<KhwHmmInst>::to(s, instance);
    // Nodes without a model had their score reset for this frame, so they go here unless a token
    // reached them earlier in the walk.
    if (instance->bestScore < s->mainThreshold) {
      Deactivate(s, instance);
    } else if (!Propagate(s, instance)) {
      return kKhwNoRoom;
    }
  }
  return kKhwOk;
}

}  // namespace

void KhwHmmInitRecognizer(const KhwHmmState& state, KhwHmmSearch* s, KhwCarver* carve) {
  // A setting of 1 becomes 0 as well, since the token alone already is its one reading.
  s->kept = state.keptReadings < 2 ? 0 : std::min(state.keptReadings, kKhwMaxKept);
  InitPool<KhwHmmInst>(&s->instances, kInstances, 1, carve);
  InitPool<KhwHmmPath>(&s->paths, kPaths, 1, carve);
  InitPool<KhwHmmAltPath>(&s->altPaths, kAltPaths, 1, carve);
  if (s->kept > 0) InitPool<KhwHmmRelToken>(&s->readings, kReadings, static_cast<uint32_t>(s->kept), carve);

  // Arrays of tokens in the lengths that some node needs.
  bool needed[kKhwMaxStates - 1] = {true};
  const KhwHmmNode* nodes = s->model.nodes.in(s);
  // Length 1 is needed in any case, for the exits.
  for (uint32_t i = 0; i < s->model.nodeCount; ++i) needed[TokenCount(s, nodes[i]) - 1] = true;
  for (uint32_t i = 0; i < std::size(needed); ++i) {
    if (needed[i]) InitPool<Token>(&s->tokens[i], kInstances, i + 1, carve);
  }
  // The working tokens have readings of their own outside the pools, so they outlast the reset
  // after each character.
  for (Token& token : s->working) {
    token.readings = carve->ref(carve->take<KhwHmmRelToken>(static_cast<uint64_t>(s->kept)));
  }
}

int16_t KhwHmmStartRecognition(const KhwHmmState& state, KhwHmmSearch* s) {
  s->wordPenalty = state.wordPenalty;
  s->mainBeam = state.mainBeam;
  s->readingBeam = state.readingBeam;
  s->wordEndBeam = state.wordEndBeam;
  KhwHmmNode* nodes = s->model.nodes.in(s);
  // References from the last character point into pools that were reset; left in place, they would
  // keep nodes from being activated.
  for (uint32_t i = 0; i < s->model.nodeCount; ++i) nodes[i].instance = {};
  s->first = s->last = s->current = {};
  s->frame = 0;
  s->bestScore = s->bestExitScore = kKhwNoScore;
  s->bestPath = {};
  s->mainThreshold = s->readingThreshold = s->wordEndThreshold = kKhwDeadScore;

  KhwHmmInst* entry = Activate(s, &nodes[0]);
  if (!entry) return kKhwNoRoom;
  Token* token = entry->tokens.in(s);
  token->score = entry->bestScore = 0;
  if (s->kept > 0) {
    *token->readings.in(s) = {};
    token->readingCount = 1;
  }
  return PropagateAll(s);
}

int16_t KhwHmmDoRecognition(KhwHmmSearch* s, const int16_t* features) {
  ++s->frame;
  s->bestScore = s->bestExitScore = kKhwNoScore;
  s->bestPath = {};
  for (KhwHmmInst* instance = s->first.in(s); instance; instance = instance->next.in(s)) {
    const KhwHmmNode& node = *instance->node.in(s);
    if (node.hmm) {
      StepThroughHmm(s, *node.hmm.in(s), features, instance);
    } else {
      // Such nodes hold tokens only within a frame, so each frame begins with them empty.
      ClearToken(instance->tokens.in(s));
      ClearToken(instance->exit.in(s));
      instance->bestScore = kKhwNoScore;
    }
  }
  // The beams hang from the best scores of all nodes, so this has to wait for the loop above. A
  // best score of -500 with a beam of 80 gives -580; when no state is left alive, the floor holds.
  s->mainThreshold = std::max(AddScores(s->bestScore, -s->mainBeam), kKhwDeadScore);
  s->wordEndThreshold = std::max(AddScores(s->bestExitScore, -s->wordEndBeam), kKhwDeadScore);
  s->readingThreshold = std::max(AddScores(s->bestScore, -s->readingBeam), kReadingFloor);
  return PropagateAll(s);
}

void KhwHmmEndRecognition(KhwHmmSearch* s) {
  for (KhwHmmPool* pool : {&s->instances, &s->readings, &s->paths, &s->altPaths}) ResetMem_HWR(s, pool);
  for (KhwHmmPool& pool : s->tokens) ResetMem_HWR(s, &pool);
}
