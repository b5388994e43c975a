/*
 * Turns the ink of one character into candidate codes, and binds the model that this needs.
 * KhwHmmApiInit has to succeed before KhwHmmApiRecog does any work; the state between them holds
 * references to the search, the frames and the lattice memory. Control then runs from
 * KhwHmmApiRecog through KhwHmmRecog, which makes frames of the ink, to Decode, which drives the
 * search and leaves a lattice. The best paths of that lattice come back as rows of units, which
 * are looked up as syllables and handed on with the codes that the caller already has.
 */
#include "handwriting/hmm/korean/recognition.h"

#include <algorithm>

#include "handwriting/ground/engine_state.h"
#include "handwriting/ground/records/seg_line.h"
#include "handwriting/hmm/korean/api.h"
#include "handwriting/hmm/korean/candidates.h"
#include "handwriting/hmm/korean/carver.h"
#include "handwriting/hmm/korean/model.h"
#include "handwriting/hmm/korean/records.h"
#include "handwriting/hmm/korean/search.h"

namespace {

// Ink with fewer frames is no failure: it gives kKhwOk and no entries.
constexpr int32_t kMinFrames = 3;

// Marks the recogniser as busy until the end of a block.
class BusyMark {
 public:
  // The destructor takes the mark back, so the early returns of KhwHmmApiRecog can't leave it set.
  explicit BusyMark(KhwHmmState* state) : state_(state) { state_->busy = 1; }
  ~BusyMark() { state_->busy = 0; }
  BusyMark(const BusyMark&) = delete;
  BusyMark& operator=(const BusyMark&) = delete;

 private:
  KhwHmmState* state_;
};

// Runs the search over all frames and leaves the lattice of what it found.
int16_t Decode(const KhwHmmState& state, KhwHmmSearch* search, const KhwFrame* frames, int32_t frameCount,
               KhwCarver* area, KhwHmmLattice* lattice) {
  int16_t status = KhwHmmStartRecognition(state, search);
  for (int32_t f = 0; f < frameCount && status == kKhwOk; ++f) {
    status = KhwHmmDoRecognition(search, frames[f]);
    // A step that fails for lack of room is reported as kKhwFailed too; only the status of the
    // start is passed on as it is.
    if (status != kKhwOk) status = kKhwFailed;
  }
  // The lattice has to be traced before the search ends, since the paths lie in pools that the end
  // resets.
  if (status == kKhwOk && !KhwHmmTrace2Lat(search, area, lattice)) status = kKhwFailed;
  // Runs after a failure as well, so that the next character finds its pools reset.
  KhwHmmEndRecognition(search);
  return status;
}

}  // namespace

int16_t KhwHmmRecog(KhwHmmState* state, const KhwInk& ink, const KhwInk& dense, KhwHmmNBestEntry* entries,
                    int32_t* entryCount) {
  *entryCount = 0;
  KhwHmmSearch* search = state->search.in(state);
  KhwFrame* frames = state->frames.in(state);
  const int32_t frameCount = KhwHmmExtractFixedFeature(ink, dense, search->model, frames);
  if (frameCount < kMinFrames) return kKhwOk;
  // Lattice and best paths draw on this one carver, so together they have to fit into latticeSize.
  KhwCarver area(state->lattice.in(state), state->latticeSize);
  KhwHmmLattice lattice;
  const int16_t status = Decode(*state, search, frames, frameCount, &area, &lattice);
  // An incomplete lattice returns kKhwOk with no entries.
  if (status != kKhwOk || !lattice.complete) return status;
  const int32_t wanted = std::min(state->bestPaths, kKhwMaxPaths);
  return KhwHmmLat2NBest(lattice, &area, wanted, entries, entryCount) == kKhwOk ? kKhwOk : kKhwFailed;
}

int16_t KhwHmmApiInit(Bytes model, KhwHmmState* state, void* constArea, void* featureArea, void* latticeArea,
                      uint32_t constSize, uint32_t latticeSize) {
  *state = {};
  state->frames = Ref<KhwFrame>::to(state, static_cast<KhwFrame*>(featureArea));
  state->lattice = Ref<uint8_t>::to(state, static_cast<uint8_t*>(latticeArea));
  state->latticeSize = latticeSize;
  state->keptReadings = 4;
  state->bestPaths = 10;
  state->wordPenalty = -10;
  state->mainBeam = 80;
  state->readingBeam = 80;
  state->wordEndBeam = 10000000;

  KhwCarver carve(constArea, constSize);
  auto* search = carve.take<KhwHmmSearch>();
  if (!search) return kKhwNoRoom;
  const int16_t status = KhwHmmLoadModel(model, search, &carve);
  if (status != kKhwOk) return status;
  KhwHmmInitRecognizer(*state, search, &carve);
  // KhwHmmInitRecognizer returns nothing; whether its pools found room shows only here.
  if (carve.full()) return kKhwNoRoom;
  // Set last: after a failed binding the reference stays empty and KhwHmmApiRecog returns at once.
  state->search = Ref<KhwHmmSearch>::to(state, search);
  return kKhwOk;
}

void KhwHmmRelease(KhwHmmState* state) { *state = {}; }

int16_t KhwHmmApiRecog(const HcrSegLineInfo& line, const uint16_t* points, uint16_t pointCount, uint16_t* codes,
                       uint16_t* count) {
  auto* state = AreaOf<KhwHmmState>(line.engine, kAreaHmmParams);
  if (!state->search) return kKhwOk;
  if (std::max({pointCount, state->denseCount, line.primPointCount}) > kKhwMaxPoints) return kKhwTooManyPoints;
  const BusyMark busy(state);
  const KhwInk dense = {AreaOf<HmmPoint>(line.engine, kAreaKhwDense), state->denseCount};
  KhwHmmNBestEntry entries[kKhwMaxPaths];
  int32_t entryCount;
  const int16_t status = KhwHmmRecog(state, {PointsOf(points), pointCount}, dense, entries, &entryCount);
  if (status != kKhwOk) return status;
  uint16_t syllables[kKhwMaxPaths];
  const KhwHmmDictStruct& table = state->search.in(state)->model.syllables;
  const int32_t found = KhwHmmPostproc(table, entries, entryCount, syllables);
  // The count goes in as the number of codes already there and comes out as the new one; when
  // nothing was found, both stay untouched.
  if (found > 0) *count = static_cast<uint16_t>(KhwHmmUpdateCandidates(syllables, found, *count, codes));
  return kKhwOk;
}
