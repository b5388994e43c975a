// Reads a span of the input as a phrase.
//
// The nodes of a trie lie in preorder: the first child follows its parent, the next sibling lies a distance ahead that
// a table gives. Both only lead forwards, and a phrase has few letters, so a damaged trie can't hold the walk.
#include "engine/chinese/segments/walk.h"

#include "engine/chinese/database/ldb.h"
#include "engine/chinese/spelling/spell.h"

namespace {

constexpr uint32_t kFirstNode = 4;
constexpr uint32_t kMaxLetters = 64;
constexpr uint32_t kMaxRun = 17;  // letters of a string node

struct Trie {
  Bytes nodes;
  Bytes strings;
  Bytes skips;
  Bytes stringOffsets;
  const uint8_t* codeMap;  // null when letters are stored as they are
};

struct Node {
  const uint8_t* letters;  // one letter, or the run of a string node
  uint32_t letterCount;
  uint32_t child;    // 0 for none
  uint32_t sibling;  // 0 for none
  RN5CSPhrasePoint point;
  uint8_t room[kMaxRun];
};

// What follows a letter: the rest of a run, or the children of a node.
struct Rest {
  const uint8_t* run;
  uint32_t runLength;
  uint32_t frequency;  // of the phrase that the run ends
  uint32_t child;
};

Trie OpenTrie(const RN5CSSbiInfo* sbi, uint32_t slot, const RN5CSTrieInfo& info) {
  const Bytes image = LdbImage(sbi->ling, slot);
  return {image.part(info.nodes, info.nodeBytes), image.part(info.strings, info.stringBytes),
          image.part(info.skips, size_t{4} * info.skipCount),
          image.part(info.stringOffsets, size_t{4} * info.stringOffsetCount),
          info.encoding == kCsEncodingMapped ? sbi->codeMap : nullptr};
}

uint8_t Letter(const Trie& trie, uint8_t stored) { return trie.codeMap != nullptr ? trie.codeMap[stored] : stored; }

bool ReadNode(const Trie& trie, uint32_t at, Node* node) {
  if (!trie.nodes.has(at, 4)) return false;
  const uint8_t* b = trie.nodes.data() + at;
  node->letters = node->room;
  node->child = node->sibling = 0;
  if ((b[0] & 0x80) != 0) {
    const uint32_t offset = trie.stringOffsets.be32(4 * ((b[0] & 0x3Fu) << 8 | b[1]));
    const Bytes run = trie.strings.part(offset, (b[2] >> 4) + 2u);
    node->letterCount = static_cast<uint32_t>(run.size());
    for (uint32_t i = 0; i < node->letterCount; ++i) node->room[i] = Letter(trie, run.data()[i]);
    if ((b[0] & 0x40) != 0) node->sibling = at + 4;
    node->point = {(b[2] & 0x0Fu) << 8 | b[3], true, true};
    return true;
  }
  const uint32_t link = (b[1] & 0x7Fu) << 7 | b[2] >> 1;
  const bool large = (b[1] & 0x80) != 0 && trie.nodes.has(at, 6);
  node->room[0] = Letter(trie, b[0]);
  node->letterCount = 1;
  if (link >= 3) node->child = at + (large ? 6 : 4);
  if (link != 0 && link != 3) {
    const uint32_t distance = trie.skips.be32(4 * size_t{link});
    if (distance >= 4 && distance < trie.nodes.size() - at) node->sibling = at + distance;
  }
  node->point.frequency = large ? (b[4] & 0x0Fu) << 8 | b[5] : b[3] * 16u + 15;
  node->point.whole = large;
  node->point.marked = (b[2] & 1) != 0;
  return true;
}

uint32_t ModeOf(const RN5CSWalk& walk) { return walk.sbi->ling->inputMode; }

// Whether a new syllable may follow: the only place for a delimiter or a tone.
bool SyllableMayEnd(const RN5CSWalk& walk, const Trie& trie, const RN5CSReading& at, const RN5CSPhrasePoint& point,
                    const Rest& rest) {
  if (point.whole || (walk.partial && at.initialOnly && !at.skipped)) return true;
  if (rest.runLength != 0) return IsSyllableStartOf(ModeOf(walk), rest.run[0]);
  for (uint32_t child = rest.child; child != 0;) {
    Node node;
    if (!ReadNode(trie, child, &node) || node.letterCount == 0) return false;
    if (IsSyllableStartOf(ModeOf(walk), node.letters[0])) return true;
    child = node.sibling;
  }
  return rest.child == 0;
}

// ---- Fuzzy pairs ----

// "zi" may mean "zhi", and the other way round.
bool HMayDiffer(const RN5CSWalk& walk, uint8_t letter) {
  return (letter == 'Z' && (walk.pairs & kCpMohuZZh) != 0) || (letter == 'C' && (walk.pairs & kCpMohuCCh) != 0) ||
         (letter == 'S' && (walk.pairs & kCpMohuSSh) != 0);
}
// "shan" may mean "shang"; `vowel` is the letter before the "n".
bool GMayDiffer(const RN5CSWalk& walk, uint8_t vowel) {
  vowel |= 0x20;
  return (vowel == 'a' && (walk.pairs & kCpMohuAnAng) != 0) || (vowel == 'e' && (walk.pairs & kCpMohuEnEng) != 0) ||
         (vowel == 'i' && (walk.pairs & kCpMohuInIng) != 0);
}
// The letter that may be there or not after what was typed last; 0 for none.
uint8_t OptionalLetter(const RN5CSWalk& walk, const RN5CSReading& at) {
  if (walk.pairs == 0 || walk.alphabetic || at.completed || at.skipped || at.afterMark || at.input == 0 ||
      at.letter != at.typed)
    return 0;
  if (HMayDiffer(walk, at.letter)) return 'h';
  return at.letter == 'n' && at.input >= 2 && GMayDiffer(walk, walk.codes[at.input - 2]) ? 'g' : 0;
}

// ---- The walk ----

void GoOn(RN5CSWalk* walk, const Trie& trie, const Rest& rest, const RN5CSReading& at);

void CountKey(const RN5CSKey& key, uint8_t group, RN5CSReading* reading) {
  ++(group > 1 ? reading->correctedKeys : reading->exactKeys);
  reading->tapScore += key.tapScore[group - 1];
}

// A letter was read. Reports what is found here, takes a delimiter, and goes on.
void Arrive(RN5CSWalk* walk, const Trie& trie, const RN5CSPhrasePoint& point, const Rest& rest, RN5CSReading at) {
  if (walk->prefixes && !at.completed && SyllableMayEnd(*walk, trie, at, point, rest)) {
    walk->report(walk->to, *walk, at, point);
  }
  if (at.input < walk->count) {
    const uint8_t mark = walk->keys->keys[walk->first + at.input].mark;
    if (mark != 0) {
      if (OptionalLetter(*walk, at) == 'g') GoOn(walk, trie, rest, at);  // the "g" stands before the mark
      if (at.completed || !SyllableMayEnd(*walk, trie, at, point, rest)) return;
      walk->codes[at.input++] = mark;
      at.afterMark = true;
    }
  }
  if (at.input == walk->count) {
    walk->reached = true;
    if (!walk->prefixes) walk->report(walk->to, *walk, at, point);
    if (OptionalLetter(*walk, at) == 0) return;
  } else if (const uint8_t optional = OptionalLetter(*walk, at); optional != 0) {
    // The user may have typed it although the phrase doesn't have it.
    const RN5CSKey& key = walk->keys->keys[walk->first + at.input];
    if (key.group[optional] != 0) {
      RN5CSReading other = at;
      walk->codes[other.input++] = optional;
      other.typed = optional;
      other.initialOnly = at.initialOnly && optional == 'h';
      CountKey(key, key.group[optional], &other);
      Arrive(walk, trie, point, rest, other);
    }
  }
  GoOn(walk, trie, rest, at);
}

// All ways to read one letter of a phrase.
void ReadLetter(RN5CSWalk* walk, const Trie& trie, uint8_t letter, const RN5CSPhrasePoint& point, const Rest& rest,
                const RN5CSReading& at) {
  if (at.letters == kMaxLetters) return;
  const bool starts = IsSyllableStartOf(ModeOf(*walk), letter);
  RN5CSReading next = at;
  ++next.letters;
  next.letter = letter;
  next.completed = next.skipped = false;
  const bool optional = letter != 0 && letter == OptionalLetter(*walk, at);
  if (optional) {
    next.skipped = true;
    Arrive(walk, trie, point, rest, next);
    next.skipped = false;
  }
  if (at.input == walk->count) return;

  const RN5CSKey& key = walk->keys->keys[walk->first + at.input];
  if (walk->alphabetic) {
    const uint32_t latin = (letter | 0x20u) - 'a';
    const uint8_t latinGroup = latin < 26 ? key.latinGroup[latin] : uint8_t{0};
    if (latinGroup == 0) return;
    walk->codes[next.input++] = static_cast<uint8_t>(latin + (key.isShifted ? 'A' : 'a'));
    next.afterMark = false;
    CountKey(key, latinGroup, &next);
    Arrive(walk, trie, point, rest, next);
    return;
  }
  const uint8_t group = key.group[letter];
  const bool again = letter == at.letter || ((letter == 'g' || letter == 'h') && letter == at.typed);
  const bool refused = !starts && (at.completed || at.afterMark || again);
  if (group != 0 && !refused) {
    walk->codes[at.input] = key.read[letter];
    ++next.input;
    next.typed = letter;
    next.afterMark = false;
    next.initialOnly =
        starts || (letter == 'h' && at.initialOnly && (at.typed == 'Z' || at.typed == 'C' || at.typed == 'S'));
    CountKey(key, group, &next);
    Arrive(walk, trie, point, rest, next);
  } else if (!starts && !optional && walk->partial && at.initialOnly) {
    next.completed = next.hasCompleted = true;
    Arrive(walk, trie, point, rest, next);
  }
}

void ReadRun(RN5CSWalk* walk, const Trie& trie, const Rest& rest, const RN5CSReading& at) {
  const bool last = rest.runLength == 1;
  const bool meant = last || (rest.run >= walk->lastInitial && rest.run < walk->lastInitialEnd);
  ReadLetter(walk, trie, rest.run[0], {rest.frequency, last, meant},
             {rest.run + 1, rest.runLength - 1, rest.frequency, 0}, at);
}

void ReadChain(RN5CSWalk* walk, const Trie& trie, uint32_t first, const RN5CSReading& at) {
  Node node;
  for (uint32_t offset = first; offset != 0; offset = node.sibling) {
    if (++walk->sbi->trieReads > kCsMaxTrieReads || !ReadNode(trie, offset, &node) || node.letterCount == 0) return;
    if (node.letterCount == 1) {
      ReadLetter(walk, trie, node.letters[0], node.point, {nullptr, 0, 0, node.child}, at);
    } else {
      ReadRun(walk, trie, {node.letters, node.letterCount, node.point.frequency, 0}, at);
    }
  }
}

void GoOn(RN5CSWalk* walk, const Trie& trie, const Rest& rest, const RN5CSReading& at) {
  if (rest.runLength != 0) {
    ReadRun(walk, trie, rest, at);
  } else if (rest.child != 0) {
    ReadChain(walk, trie, rest.child, at);
  }
}

}  // namespace

void _RN5_CS_WalkPhraseTrie(RN5CSWalk* walk, uint32_t slot, uint32_t trie) {
  const RN5CPLdbSlot& db = *walk->sbi->ling->slots[slot];
  if (trie >= db.trieCount) return;
  const RN5CSTrieInfo& info = db.tries[trie];
  walk->alphabetic = info.encoding == kCsEncodingAlphabetic;
  ReadChain(walk, OpenTrie(walk->sbi, slot, info), kFirstNode, {});
}

void _RN5_CS_MatchSyllables(RN5CSWalk* walk, const uint8_t* letters, uint32_t count, uint32_t frequency) {
  if (count == 0) return;
  walk->alphabetic = false;
  const uint8_t* start = letters + count - 1;
  while (start != letters && !IsSyllableStartOf(ModeOf(*walk), *start)) --start;
  walk->lastInitial = start;
  walk->lastInitialEnd = start + (start + 1 != letters + count && start[1] == 'h' ? 2 : 1);
  ReadRun(walk, {}, {letters, count, frequency, 0}, {});
  walk->lastInitial = walk->lastInitialEnd = nullptr;
}
