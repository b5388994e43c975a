/*
 * Reads a model once from front to back and binds it into the search: state models, dictionary,
 * network, centres and the table of syllables. The order matters, because the network's nodes
 * refer to state models and words that the earlier blocks entered into two hash tables. One Loader
 * carries the reader, the carver and these tables from block to block. Names, weights and tables
 * stay in the model's bytes and are held as offsets or pointers, so those bytes must outlive the
 * search.
 */
#include "handwriting/hmm/korean/model.h"

#include <algorithm>
#include <cmath>
#include <cstring>

#include "base/numbers.h"
#include "handwriting/hmm/dictionary/word_rows.h"
#include "handwriting/hmm/korean/api.h"
#include "handwriting/hmm/korean/carver.h"
#include "handwriting/hmm/korean/records.h"

namespace {

constexpr uint32_t kHashSize = 137;
// The entry, the exit and at least one state between them that has components.
constexpr int32_t kMinStates = 3;
constexpr uint32_t kMaxPhones = 6;

enum NodeFlag : uint32_t { kNodeHmm = 2, kNodeWord = 4 };

// Walks through the model. What doesn't fit fails the walk for good; look at the end of each block.
class ModelReader {
 public:
  explicit ModelReader(Bytes model) : model_(model) {}

  // Passes over some bytes and tells where they begin.
  uint32_t skip(uint64_t bytes) {
    const uint32_t start = at_;
    // `at_` stays within the model, so the subtraction can't wrap, and sizes come in 64 bits to
    // keep large products whole. The 0 returned on failure is also a real offset: ask failed()
    // before using it.
    if (failed_ || bytes > model_.size() - at_) {
      failed_ = true;
      return 0;
    }
    at_ += static_cast<uint32_t>(bytes);
    return start;
  }
  uint32_t number() { return model_.le32(skip(4)); }
  // Takes four bytes but keeps the lower 16 bits, so that a count fits the uint16_t fields it ends
  // up in.
  uint32_t count() { return number() & 0xFFFF; }
  // A text of up to `size` bytes with its closing 0.
  uint32_t name(uint32_t size) {
    const uint32_t start = skip(size);
    // Without a 0 inside the field, the strcmp in FindNamed could run past the end of the model.
    if (!failed_ && !std::memchr(model_.data() + start, 0, size)) failed_ = true;
    return start;
  }
  // Goes on to the next multiple of 4 from the model's start: 3 bytes at offset 5, none at offset
  // 8.
  void align() { skip(-at_ & 3); }
  bool failed() const { return failed_; }
  Bytes rest() const { return failed_ ? Bytes() : model_.from(at_); }

 private:
  Bytes model_;
  uint32_t at_ = 0;
  bool failed_ = false;
};

// Binding in progress.
struct Loader {
  ModelReader read;
  KhwCarver& carve;
  KhwHmmSearch* search;
  Ref<KhwHmmDef>* hmms = nullptr;  // by the hash of their names
  Ref<KhwHmmWord>* words = nullptr;

  const char* text(uint32_t name) const { return reinterpret_cast<const char*>(search->model.bytes) + name; }
  // When both have happened, the lack of room is what gets reported.
  int16_t status() const { return carve.full() ? kKhwNoRoom : read.failed() ? kKhwBadModel : kKhwOk; }
};

// "ab" gives 97 * 31 + 98 = 3105, which is bucket 91 of 137. Longer names wrap around in 32 bits,
// which does no harm.
uint32_t Bucket(const char* name) {
  uint32_t hash = 0;
  for (; *name; ++name) hash = hash * 31 + static_cast<uint8_t>(*name);
  return hash % kHashSize;
}

template <typename Record>
Record* FindNamed(const Loader& load, const Ref<Record>* table, const char* name) {
  Record* record = table[Bucket(name)].in(load.search);
  while (record && std::strcmp(load.text(record->name), name) != 0) record = record->next.in(load.search);
  return record;
}

// The record of that name; a new one when there is none, null when that doesn't fit.
template <typename Record>
Record* GetNamed(Loader* load, Ref<Record>* table, uint32_t name) {
  if (Record* known = FindNamed(*load, table, load->text(name))) return known;
  auto* record = load->carve.take<Record>();
  if (!record) return nullptr;
  Ref<Record>& bucket = table[Bucket(load->text(name))];
  // Only the offset of the text is kept. FindNamed reads the name from the model's bytes each
  // time.
  record->name = name;
  record->next = bucket;
  bucket = load->carve.ref(record);
  return record;
}

// The matrix lies row by row, one row for each state left. With 5 states, the way from 2 to 3 is
// entry 1 * 5 + 2 = 7, at byte 28. The copy avoids reading a float from an address that may not be
// aligned.
float TransitionWeight(const KhwHmmModel& model, const KhwHmmDef& hmm, int32_t from, int32_t to) {
  float weight;
  std::memcpy(&weight, model.bytes + hmm.transitions + 4 * ((from - 1) * hmm.stateCount + to - 1), sizeof(weight));
  return weight;
}

// Where the tokens of each state may come from.
void FindSources(const KhwHmmModel& model, KhwHmmDef* hmm) {
  const int32_t n = hmm->stateCount;
  for (int32_t to = 2; to <= n; ++to) {
    const auto open = [&](int32_t from) { return TransitionWeight(model, *hmm, from, to) > kKhwDeadScore; };
    // The exit looks for sources from state 2 on, so a direct way from the entry to the exit is
    // left out.
    const int32_t start = to == n ? 2 : 1;
    int32_t first = start, last = n - 1;
    while (first < n && !open(first)) ++first;
    while (last > 1 && !open(last)) --last;
    // No way leads here. The full range is stored instead, so that first <= last holds for every
    // state.
    if (last < first) {
      first = start;
      last = n - 1;
    }
    // With ways into state 3 from 2 and 3 only, sources[1] becomes {2, 3}. Closed states may lie
    // between the two ends, so the range alone doesn't prove that a way is open.
    hmm->sources[to - 2] = {static_cast<uint8_t>(first), static_cast<uint8_t>(last)};
  }
}

int16_t LoadDefinition(Loader* load, uint16_t index, uint32_t componentCount, uint32_t* component) {
  ModelReader& read = load->read;
  const uint32_t name = read.name(4);
  const uint32_t states = read.count();
  if (read.failed() || states < kMinStates || states > kKhwMaxStates) return kKhwBadModel;
  // A second definition of a name takes the place of the first.
  KhwHmmDef* hmm = GetNamed(load, load->hmms, name);
  if (!hmm) return kKhwNoRoom;
  // After a repeated name the record answers to the later index only; a node that asks for the
  // earlier one fails in FindHmm.
  hmm->index = index;
  hmm->stateCount = static_cast<uint16_t>(states);
  for (uint32_t s = 0; s < states - 2; ++s) {
    const uint32_t count = read.count();
    // The states of all definitions share one row of components, each taking the next `count` of
    // them. The total is at most 65535, so the casts below lose nothing.
    if (*component + count > componentCount) return kKhwBadModel;
    hmm->components[s] = {static_cast<uint16_t>(*component), static_cast<uint16_t>(count)};
    *component += count;
  }
  if (read.count() != states) return kKhwBadModel;
  hmm->transitions = read.skip(4 * states * states);
  if (read.failed()) return kKhwBadModel;
  for (int32_t from = 1; from <= hmm->stateCount; ++from) {
    for (int32_t to = 1; to <= hmm->stateCount; ++to) {
      // A NaN would make every comparison with kKhwDeadScore false, so such weights are refused
      // before FindSources and KhwTransition meet them.
      if (!std::isfinite(TransitionWeight(load->search->model, *hmm, from, to))) return kKhwBadModel;
    }
  }
  FindSources(load->search->model, hmm);
  return kKhwOk;
}

int16_t KhwHmmLoadHMM(Loader* load) {
  ModelReader& read = load->read;
  KhwHmmModel& model = load->search->model;
  const uint32_t components = read.count();
  model.outputTables = read.skip(uint64_t{2} * kKhwDimensions * kKhwLevels * kKhwLevels);
  model.codewords = read.skip(components * kKhwDimensions);
  // The codewords are single bytes and may end anywhere, while the numbers that follow begin at a
  // multiple of 4.
  read.align();
  const uint32_t weights = read.number();
  model.weights = read.skip(uint64_t{4} * weights);
  read.skip(uint64_t{4} * read.count());  // values that nobody uses
  const uint32_t count = read.count();
  // Must come before the codewords are looked at: after a failed walk their offset is 0 and their
  // number unproven.
  if (read.failed() || weights != components) return kKhwBadModel;
  const uint8_t* codewords = model.bytes + model.codewords;
  // Codewords serve as places in the output tables, so one of kKhwLevels or more would read
  // outside its table.
  if (std::any_of(codewords, codewords + components * kKhwDimensions, [](uint8_t c) { return c >= kKhwLevels; })) {
    return kKhwBadModel;
  }
  uint32_t component = 0;
  // Nodes refer to definitions by this number, counted from 1; 0 finds none.
  for (uint32_t i = 1; i <= count; ++i) {
    const int16_t status = LoadDefinition(load, static_cast<uint16_t>(i), components, &component);
    if (status != kKhwOk) return status;
  }
  return kKhwOk;
}

int16_t KhwHmmLoadDict(Loader* load) {
  ModelReader& read = load->read;
  // Read as signed, so a count with the top bit set means no entries.
  const auto count = static_cast<int32_t>(read.number());
  for (int32_t i = 0; i < count; ++i) {
    const uint32_t unit = read.number(), name = read.name(16), phones = read.number();
    // Checked before the loop, which would otherwise run as often as a damaged number says.
    if (phones > kMaxPhones) return kKhwBadModel;
    for (uint32_t p = 0; p < phones; ++p) read.name(4);
    if (read.failed()) return kKhwBadModel;
    // Further entries of a name are other ways to build it: the unit is that of the first.
    if (FindNamed(*load, load->words, load->text(name))) continue;
    KhwHmmWord* word = GetNamed(load, load->words, name);
    if (!word) return kKhwNoRoom;
    word->unit = unit;
  }
  return load->status();
}

// The table is arranged by name but nodes give a number, so this goes through every chain.
KhwHmmDef* FindHmm(const Loader& load, uint32_t index) {
  for (uint32_t bucket = 0; bucket < kHashSize; ++bucket) {
    for (KhwHmmDef* hmm = load.hmms[bucket].in(load.search); hmm; hmm = hmm->next.in(load.search)) {
      if (hmm->index == index) return hmm;
    }
  }
  return nullptr;
}

int16_t LoadInnerNode(Loader* load, KhwHmmNode* node) {
  ModelReader& read = load->read;
  const uint32_t flags = read.number();
  node->id = read.number();
  read.skip(4);
  // When both flags are set, the HMM counts and the word is not read.
  if (flags & kNodeHmm) {
    const KhwHmmDef* hmm = FindHmm(*load, read.number());
    if (!hmm) return kKhwBadModel;
    node->hmm = load->carve.ref(hmm);
  } else if (flags & kNodeWord) {
    const uint32_t name = read.name(8);
    if (read.failed()) return kKhwBadModel;
    // Such a node gets neither an HMM nor a word; tokens just pass through it.
    if (std::strcmp(load->text(name), "NULL") == 0) return kKhwOk;
    const KhwHmmWord* word = FindNamed(*load, load->words, load->text(name));
    if (!word) return kKhwUnknownWord;
    node->word = load->carve.ref(word);
  }
  return load->status();
}

int16_t LoadLinks(Loader* load, KhwHmmNode* nodes, uint32_t nodeCount, KhwHmmNode* node) {
  const uint32_t count = load->read.number();
  // Taken before the skip, which moves the reader past the targets. They are read only once that
  // skip has succeeded.
  const Bytes targets = load->read.rest().part(0, uint64_t{4} * count);
  load->read.skip(uint64_t{4} * count);
  auto* links = load->read.failed() ? nullptr : load->carve.take<Ref<KhwHmmNode>>(count);
  if (!links) return load->status();
  for (uint32_t i = 0; i < count; ++i) {
    const uint32_t id = targets.le32(4 * i);
    KhwHmmNode *inner = nodes + 2, *end = nodes + nodeCount;
    KhwHmmNode* target = std::find_if(inner, end, [id](const KhwHmmNode& other) { return other.id == id; });
    // An id that no inner node has stands for the exit. Of equal ids the first node wins.
    links[i] = load->carve.ref(target != end ? target : &nodes[1]);
  }
  node->links = load->carve.ref(links);
  node->linkCount = count;
  return kKhwOk;
}

// A token runs through nodes without an HMM within one frame, so these must not lead back to themselves: taking away
// those that nothing leads to, again and again, has to leave none.
bool HasCircle(Loader* load, KhwHmmNode* nodes, uint32_t nodeCount) {
  // False also when there is no room for the list, so KhwHmmLoadNet still asks for the status at
  // its end.
  auto* open = load->carve.scratch<uint32_t>(nodeCount);
  if (!open) return false;
  const auto eachTarget = [&](const KhwHmmNode& node, auto visit) {
    for (uint32_t i = 0; i < node.linkCount; ++i) {
      KhwHmmNode* target = node.links.in(load->search)[i].in(load->search);
      if (!target->hmm) visit(target);
    }
  };
  uint32_t passing = 0, openCount = 0, taken = 0;
  for (uint32_t i = 0; i < nodeCount; ++i) {
    // `mark` counts the links from nodes without an HMM. Two such nodes that lead to each other
    // both have 1, so neither is ever opened: 0 taken of 2 is a circle.
    if (!nodes[i].hmm) eachTarget(nodes[i], [](KhwHmmNode* target) { ++target->mark; });
  }
  for (uint32_t i = 0; i < nodeCount; ++i) {
    if (nodes[i].hmm) continue;
    ++passing;
    if (nodes[i].mark == 0) open[openCount++] = i;
  }
  for (; openCount > 0; ++taken) {
    eachTarget(nodes[open[--openCount]], [&](KhwHmmNode* target) {
      // Each node gets here at 0 once, so `open` needs no more than nodeCount places.
      if (--target->mark == 0) open[openCount++] = static_cast<uint32_t>(target - nodes);
    });
  }
  return taken < passing;
}

int16_t KhwHmmLoadNet(Loader* load) {
  ModelReader& read = load->read;
  const auto announced = static_cast<int32_t>(read.number());
  read.skip(12);
  const auto count = static_cast<uint32_t>(std::max(announced, 3));  // there is always an inner node
  auto* nodes = read.failed() ? nullptr : load->carve.take<KhwHmmNode>(count);
  if (!nodes) return load->status();
  read.skip(24);  // the entry and the exit are what their places say
  for (uint32_t i = 2; i < count; ++i) {
    if (const int16_t status = LoadInnerNode(load, &nodes[i]); status != kKhwOk) return status;
  }
  // Links may lead to later nodes, so every id has to be read first.
  for (uint32_t i = 0; i < count; ++i) {
    if (const int16_t status = LoadLinks(load, nodes, count, &nodes[i]); status != kKhwOk) return status;
  }
  if (HasCircle(load, nodes, count)) return kKhwBadModel;
  load->search->model.nodes = load->carve.ref(nodes);
  load->search->model.nodeCount = count;
  return load->status();
}

int16_t KhwHmmInitDictStruct(Loader* load) {
  ModelReader& read = load->read;
  KhwHmmDictStruct& table = load->search->model.syllables;
  const uint8_t* bytes = load->search->model.bytes;
  read.skip(4);
  table.minLength = read.number();
  table.maxLength = read.number();
  table.groupCount = read.number();
  read.skip(4);
  // Besides limiting the lengths, this keeps maxLength - minLength + 1 from wrapping. It also
  // catches a failure while skipping the centres.
  if (read.failed() || table.maxLength > kKhwMaxUnits || table.minLength > table.maxLength) return kKhwBadModel;
  // After a failure this gives the start of the model, so the pointers count only once `whole` is
  // known.
  const auto next = [&](uint64_t size) { return bytes + read.skip(size); };
  const uint64_t groups = table.groupCount;
  table.lengths = reinterpret_cast<const HcrWordLength*>(next(4 * (table.maxLength - table.minLength + 1)));
  table.firstLetters = reinterpret_cast<const Le16*>(next(2 * groups));
  table.rowCounts = reinterpret_cast<const Le16*>(next(2 * groups));
  table.rowStarts = reinterpret_cast<const Le32*>(next(4 * groups));
  table.rows = reinterpret_cast<const Le16*>(next(0));
  const bool whole = !read.failed() && RowsFit(table, read.rest().size() / 2, [](uint64_t length) { return length; });
  return whole ? kKhwOk : kKhwBadModel;
}

}  // namespace

int16_t KhwHmmLoadModel(Bytes model, KhwHmmSearch* search, KhwCarver* carve) {
  // Set first, because the names are looked up through it while loading.
  search->model.bytes = model.data();
  Loader load{ModelReader(model), *carve, search};
  load.hmms = carve->take<Ref<KhwHmmDef>>(kHashSize);
  load.words = carve->take<Ref<KhwHmmWord>>(kHashSize);
  if (carve->full()) return kKhwNoRoom;
  for (auto* block : {KhwHmmLoadHMM, KhwHmmLoadDict, KhwHmmLoadNet}) {
    if (const int16_t status = block(&load); status != kKhwOk) return status;
  }
  search->model.centres = load.read.skip(uint64_t{4} * kKhwDimensions * kKhwLevels);
  return KhwHmmInitDictStruct(&load);
}

// Weights below kKhwDeadScore are raised to it, so a closed way has one value to compare with.
int32_t KhwTransition(const KhwHmmModel& model, const KhwHmmDef& hmm, int32_t from, int32_t to) {
  return Saturate<int32_t>(std::max(TransitionWeight(model, hmm, from, to), static_cast<float>(kKhwDeadScore)));
}
