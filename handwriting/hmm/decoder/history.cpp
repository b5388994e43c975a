/*
 * Makes the records of where tokens have been and frees those that nothing reaches any more. A new
 * record goes unmarked to the head of the chain of its kind; CollectDecGarbage marks what the
 * roots lead to and then sweeps the three chains. A record held only in a local variable is no
 * root, so a collection must not run between making a record and hanging it on a token, a link or
 * a line end. CloseOpenWord and RecordLineEnds turn tokens that are still within a word into word
 * ends of the current frame.
 */
#include "handwriting/hmm/decoder/history.h"

#include <algorithm>

#include "handwriting/hmm/decoder/log_math.h"

namespace {

// Puts a copy of `values` at the head of the chain of all such records.
template <typename Record>
Record* NewRecord(HwrDecInst* inst, MemPool* pool, Record** chain, const Record& values) {
  Record* record = static_cast<Record*>(MemPoolAlloc(pool));
  if (!record) {
    inst->outOfMemory = true;
    return nullptr;
  }
  *record = values;
  // `values` may be a copy of a living record, as in CloseOpenWord. Its mark and its place in the
  // chain must not come along, or the records between would drop out of the chain.
  record->marked = false;
  record->chainNext = *chain;
  *chain = record;
  return record;
}

// A word of one letter that no dictionary knows.
HwrWordLink* NewPseudoWord(HwrDecInst* inst, const HwrCharTrace& letter) {
  // The copy is cut off from the letters before it, since those become words of their own. The
  // caller strings the word ends together.
  HwrCharTrace alone = letter;
  alone.prev = nullptr;
  HwrCharTrace* chars = NewCharTrace(inst, alone);
  if (!chars) return nullptr;
  HwrWordLink link{};
  link.chars = chars;
  link.node = kPseudoWord;
  link.key = kHistoryNone;
  link.segment = letter.segment;
  link.endFrame = letter.endFrame;
  link.score = letter.score;
  link.lmPart = GetZeroNGramScore(inst->config.nGramLm);
  return NewWordLink(inst, link);
}

// Marking runs to the end of a chain, so behind a marked letter all are marked already. Tokens
// that share their older letters cost one walk over them.
void MarkChars(HwrCharTrace* trace) {
  for (; trace && !trace->marked; trace = trace->prev) trace->marked = true;
}

// A stack threaded through walkBack takes the place of recursion. A link is marked when it is
// pushed, so it is pushed once at most and its one walkBack field is enough.
void MarkWordLinks(HwrWordLink* link) {
  HwrWordLink* pending = nullptr;  // marked, but not what they lead to
  const auto mark = [&pending](HwrWordLink* found) {
    if (!found || found->marked) return;
    found->marked = true;
    found->walkBack = pending;
    pending = found;
  };
  mark(link);
  while (pending) {
    const HwrWordLink* at = pending;
    // The link is taken off before its neighbours are looked at, because mark() pushes onto the
    // same stack.
    pending = at->walkBack;
    MarkChars(at->chars);
    mark(at->prev);
    for (HwrLinkAlt* alt = at->alts; alt; alt = alt->next) {
      alt->marked = true;
      MarkChars(alt->chars);
      mark(alt->link);
    }
  }
}

// Looks at all states rather than from lowest to highest, for that range leaves out the exit.
void MarkTokens(const HwrNodeInst* nodeInst) {
  for (int32_t i = 0; i < nodeInst->hmm->states; ++i) {
    const HwrNodeState& state = nodeInst->states[i];
    for (const HwrToken* token = state.tokens; token != state.tokens + state.count; ++token) {
      MarkWordLinks(token->link);
      MarkChars(token->chars);
    }
  }
}

template <typename Record>
void Sweep(Record** chain, MemPool* pool) {
  // `chain` is the address of the pointer that leads to the record, so the head is unlinked like
  // any other. Marks are taken back on the way, ready for the next collection.
  while (Record* record = *chain) {
    if (record->marked) {
      record->marked = false;
      chain = &record->chainNext;
    } else {
      *chain = record->chainNext;
      MemPoolFree(pool, record);
    }
  }
}

}  // namespace

HwrWordLink* NewWordLink(HwrDecInst* inst, const HwrWordLink& link) {
  return NewRecord(inst, inst->linkPool, &inst->linkChain, link);
}

HwrLinkAlt* NewLinkAlt(HwrDecInst* inst, const HwrLinkAlt& alt) {
  return NewRecord(inst, inst->altPool, &inst->altChain, alt);
}

HwrCharTrace* NewCharTrace(HwrDecInst* inst, const HwrCharTrace& trace) {
  return NewRecord(inst, inst->charPool, &inst->charChain, trace);
}

HwrCharTrace* EndLetter(HwrDecInst* inst, const HwrNodeInst* nodeInst, const HwrNodeState* state,
                        const HwrToken* token) {
  HwrCharTrace trace{};
  trace.prev = token->chars;
  trace.hmm = nodeInst->hmm->id;
  trace.segment = static_cast<uint16_t>(inst->segment);
  trace.endFrame = static_cast<uint16_t>(inst->frame);
  // A token's score is relative to its state's best. With a best of -120, a token at -5 and -15
  // from the language model, the letter gets -120 - 5 + 15 = -110.
  trace.score = state->best + token->score - token->lmPart;
  return NewCharTrace(inst, trace);
}

// Stops at the root even though it has no letters; null only when the chain ends before either is
// found.
HwrWordLink* WrittenWord(const HwrDecInst* inst, HwrWordLink* link) {
  while (link && !link->chars && link->node != inst->config.lexTree->rootNode) link = link->prev;
  return link;
}

// Returns the token's last word end if that already closes it here, else a new one; null when an
// argument or memory is missing. Only the case of a whole word changes the token.
HwrWordLink* CloseOpenWord(HwrDecInst* inst, const HwrNodeInst* nodeInst, const HwrNodeState* state, HwrToken* token) {
  if (!nodeInst || !state || !token) return nullptr;
  HwrWordLink* last = token->link;
  // Records keep frames in 16 bits, so the current frame must be cut the same way before it is
  // compared.
  const uint16_t now = static_cast<uint16_t>(inst->frame);
  if (!inst->config.lexTree->isLetter(nodeInst->node) || (last->chars && last->endFrame == now)) return last;

  // A token on its way out of the letter has the letter's record already.
  HwrCharTrace* letter = token->chars;
  if (!letter || letter->hmm != nodeInst->hmm->id || letter->endFrame != now) {
    letter = EndLetter(inst, nodeInst, state, token);
    if (!letter) return nullptr;
  }

  if (!last->chars && last->node != inst->config.lexTree->rootNode) {
    // Words of the model that no gap parts make one written word with the letters begun.
    HwrWordLink whole = *last;
    // The copy keeps the way back of `last`, so the whole word takes its place in the history
    // instead of following it.
    whole.chars = letter;
    whole.endFrame = letter->endFrame;
    whole.segment = letter->segment;
    whole.score = state->best + token->score;
    whole.node = kPseudoWord;
    whole.key = kHistoryNone;
    HwrWordLink* link = NewWordLink(inst, whole);
    if (!link) return nullptr;
    // The letters now belong to the link, so the token gives them up. A second call in this frame
    // finds the link closed and returns it at once.
    token->link = link;
    token->lmPart = 0;
    token->chars = nullptr;
    return link;
  }

  // No word was found: each letter is one of its own.
  HwrWordLink* newest = nullptr;
  // `before` is where the next older word end has to go. Letters c, b, a behind a word end W
  // become c -> b -> a -> W.
  HwrWordLink** before = &newest;
  for (; letter; letter = letter->prev) {
    *before = NewPseudoWord(inst, *letter);
    // The word ends made so far hang on nothing, and the next collection frees them.
    if (!*before) return nullptr;
    before = &(*before)->prev;
  }
  *before = last;
  return newest;
}

void RecordLineEnds(HwrDecInst* inst, const HwrNodeInst* nodeInst, const HwrNodeState* state, bool withLm) {
  if (!state) return;
  const HwrLexTree* tree = inst->config.lexTree;
  for (HwrToken* token = state->tokens; token != state->tokens + state->count; ++token) {
    HwrWordLink* link = token->link;
    if (link->endFrame != static_cast<uint16_t>(inst->frame)) link = CloseOpenWord(inst, nodeInst, state, token);
    if (!link) return;
    float lm = GetZeroNGramScore(inst->config.nGramLm);
    if (withLm) lm = LmTransScore(inst, link->key, tree->words[tree->lineEndNode], tree->lowByte(tree->lineEndNode));
    // Written this way round, the test also drops a score that is not a number.
    if (!(lm > kLogDead)) continue;
    HwrLinkAlt end{};
    end.next = inst->lineEndHyps;
    end.link = link;
    // The end's own score replaces what the model had added ahead: with -120, -5, -15 and an end
    // of -9 the total is -119.
    end.score = lm + state->best + token->score - token->lmPart;
    end.lmPart = lm;
    HwrLinkAlt* recorded = NewLinkAlt(inst, end);
    if (!recorded) return;
    inst->lineEndHyps = recorded;
  }
}

const HwrNodeState* FindBestLiveState(const HwrDecInst* inst) {
  const HwrNodeInst* nodeInst = inst->bestInst;
  const HwrNodeState* best = nullptr;
  if (!nodeInst) return nullptr;
  // State 0 is passed over, so the result is also null when only that one holds tokens.
  for (int32_t i = 1; i < nodeInst->hmm->states; ++i) {
    const HwrNodeState* state = &nodeInst->states[i];
    if (state->count > 0 && (!best || state->best > best->best)) best = state;
  }
  return best;
}

HwrToken* BestToken(const HwrNodeState* state) {
  if (!state || state->count == 0) return nullptr;
  return std::max_element(state->tokens, state->tokens + state->count,
                          [](const HwrToken& a, const HwrToken& b) { return a.score < b.score; });
}

// The list of word-end nodes is not walked, so this must run when none of them but the line end's
// holds tokens still needed.
void CollectDecGarbage(HwrDecInst* inst) {
  for (const HwrNodeInst* list : {inst->hmmNodes, inst->otherNodes}) {
    for (; list; list = list->next) MarkTokens(list);
  }
  if (const HwrNodeInst* lineEnd = inst->nodeInst[inst->config.lexTree->lineEndNode]) MarkTokens(lineEnd);
  MarkWordLinks(inst->lastLineEndLink);
  for (HwrLinkAlt* end = inst->lineEndHyps; end; end = end->next) {
    // Ways to end the line come from the same pool as a link's alternatives, and the sweep would
    // free them unmarked.
    end->marked = true;
    MarkChars(end->chars);
    MarkWordLinks(end->link);
  }
  Sweep(&inst->linkChain, inst->linkPool);
  Sweep(&inst->altChain, inst->altPool);
  Sweep(&inst->charChain, inst->charPool);
}
