/*
 * Binds a language's model from a database image and runs lines of ink through it. Binding picks
 * the search settings for the language, loads the sections of the image in order and builds the
 * search instance on top of them. All of it hangs on the one static `bound`, which each public
 * function reads or changes. Decoding needs the Gaussian tables as well, so they have to be bound
 * after the model and before the first line. The result container and the lattice in the settings
 * are what the two result functions read afterwards.
 */
#include "handwriting/hmm/decoder/decoder.h"

#include "handwriting/hmm/decoder/instance.h"
#include "handwriting/hmm/decoder/log_math.h"
#include "handwriting/hmm/decoder/module.h"
#include "handwriting/hmm/decoder/nbest.h"
#include "handwriting/hmm/decoder/stream.h"

namespace {

constexpr size_t kHeapBlock = 819200;

struct Preset {
  int32_t languageId;
  float beam, wordEndBeam, wordPenalty, acousticScale, lmScale, beamStep, beamStepFloor, predictMargin;
};

// The row with id 0 must stay last: it ends the search in ConfigFor and serves each language that
// has no row. Language 17, for example, gets a beam of 80 and a word penalty of -6.
constexpr Preset kPresets[] = {
    {10, 95, 90, -6, 0.005f, 6, -0.3f, -10, 8},    {11, 140, 120, -13, 0.008f, 9, -0.3f, -10, 8},
    {12, 160, 140, -9, 0.008f, 9, -0.3f, -10, 8},  {13, 110, 90, -9, 0.006f, 7, 0, -5, kLogZero},
    {14, 90, 80, -7, 0.006f, 7, 0.2f, -5, 5},      {15, 120, 100, -6, 0.008f, 9, 0, -10, kLogZero},
    {16, 90, 70, -8, 0.006f, 6, 0, -10, kLogZero}, {0, 80, 65, -6, 0.0058f, 6, 0, -10, kLogZero},  // any other
};

HwrDecMod bound;

HwrDecConfig ConfigFor(int32_t languageId) {
  const Preset* preset = kPresets;
  while (preset->languageId != languageId && preset->languageId != 0) ++preset;
  HwrDecConfig config{};
  config.maxActive = 3000;
  config.beam = preset->beam;
  config.wordEndBeam = preset->wordEndBeam;
  config.negBeam = -preset->beam;
  config.maxCharSegments = 16;
  config.exitLead = 1;
  config.exitLag = 0;
  config.beamStep = preset->beamStep;
  config.beamStepFloor = preset->beamStepFloor;
  config.predictMargin = preset->predictMargin;
  config.tokensPerState = 4;
  config.wordPenalty = preset->wordPenalty;
  config.acousticScale = preset->acousticScale;
  config.lmScale = preset->lmScale;
  config.latticeWanted = true;
  config.lineEndOnly = false;
  config.forceLineEnd = true;
  config.charTrace = true;
  config.languageId = languageId;
  return config;
}

// Binds the four sections one behind the other; adds their sizes to `consumed`.
int32_t LoadSections(Bytes image, HwrDecMod* mod, uint32_t* consumed) {
  const uint32_t flag = image.le32(0);
  if (image.size() < 4 || flag > 1) return kDecBadHmmSet;
  size_t at = 4;
  // A loader returns the bytes that its section took, 0 when it failed. The sum tells where the
  // next section begins, so the order of the calls below is the order in the image.
  const auto isLoaded = [&at](uint32_t size) {
    at += size;
    return size != 0;
  };
  if (!isLoaded(LoadHmmSetApkBin(image.from(at), mod->heap, &mod->hmmSet))) return kDecBadHmmSet;
  if (!isLoaded(LoadLexTreeApkBin(image.from(at), &mod->hmmSet, &mod->lexTree))) return kDecBadLexTree;
  if (!isLoaded(LoadNGramApkBin(image.from(at), &mod->nGramLm))) return kDecBadNGram;
  // Both sections may be sound by themselves and still not belong together; the mismatch is
  // reported as a bad tree.
  if (!KnowsWordsOf(&mod->nGramLm, &mod->lexTree)) return kDecBadLexTree;
  if (!isLoaded(LoadLMlaNGramApkBin(image.from(at), &mod->lmLookAhead))) return kDecBadLookAhead;
  // An image may have been prepared: then its scores are scaled already.
  if (flag == 0) ApplyLmScaleNGram(&mod->nGramLm, mod->config.lmScale, 0);
  *consumed += static_cast<uint32_t>(at);
  return kDecBound;
}

// The container comes from the heap and goes with it, while the lattice is made apart from it and
// must be destroyed by itself.
int32_t CreateResultContainer(MemHeap* heap, HwrDecConfig* config) {
  config->resultContainer = MemHeapRecords<HwrResultContainer>(heap);
  if (!config->resultContainer) return kDecNoContainer;
  config->lattice = CreateLattice(0, 0);
  if (!config->lattice) return kDecNoLattice;
  config->lattice->acousticScale = config->acousticScale;
  config->lattice->lmScale = config->lmScale;
  config->lattice->wordPenalty = config->wordPenalty;
  return kDecBound;
}

// Stops at the first step that fails and leaves what was made so far in `mod`; the caller releases
// it.
int32_t Bind(Bytes image, HwrDecMod* mod, uint32_t* consumed) {
  InitMath();
  mod->heap = CreateMemHeap(kHeapBlock);
  if (!mod->heap) return kDecNoHeap;
  // kDecBound is 0, so any other status ends the binding.
  if (const int32_t status = LoadSections(image, mod, consumed)) return status;
  HwrDecConfig& config = mod->config;
  config.hmmSet = &mod->hmmSet;
  config.lexTree = &mod->lexTree;
  config.nGramLm = &mod->nGramLm;
  config.lmLookAhead = &mod->lmLookAhead;
  config.gaussTables = &mod->gaussTables;
  // The instance is made from the settings, so the container, the lattice and the pointers above
  // must be in them first.
  if (const int32_t status = CreateResultContainer(mod->heap, &config)) return status;
  mod->inst = CreateDecInst(mod->heap, config);
  return mod->inst ? kDecBound : kDecNoInstance;
}

}  // namespace

// The instance is the last thing that Bind makes, so having one means that the sections, the
// container and the lattice are there too.
const HwrDecMod* BoundHWRDecMod() { return bound.inst ? &bound : nullptr; }

int32_t InitHWRDecModFromBuffer(Bytes image, uint32_t* consumed, int32_t languageId, const uint16_t* stopFlag) {
  // Also the model of the same address: another file may lie there by now.
  ReleaseHWRDecMod();
  if (!image.data()) return kDecNoImage;
  bound.config = ConfigFor(languageId);
  // ConfigFor starts from an empty record, so the flag has to be set after it.
  bound.config.stopFlag = stopFlag;
  const int32_t status = Bind(image, &bound, consumed);
  if (status != kDecBound) ReleaseHWRDecMod();
  return status;
}

// Tables that fail take the whole model with them, and it must then be bound again from its image.
bool BindHwrGaussTables(Bytes tables) {
  if (bound.inst && LoadGaussTables(tables, bound.hmmSet.stateCount, &bound.gaussTables)) return true;
  ReleaseHWRDecMod();
  return false;
}

int32_t DecodeHWRDecMod(const float* frames, int32_t frameCount, const int16_t* bounds, int32_t boundCount,
                        int32_t flags) {
  HwrDecInst* inst = bound.inst;
  if (!inst || !bound.gaussTables.constants) return kDecodeRefused;
  int32_t status = 0;
  // A new line empties the container and the lattice; without this flag the results of the earlier
  // pieces stay and grow.
  if (flags & kHwrLineStart) {
    bound.config.resultContainer->wordEndCount = bound.config.resultContainer->unitCount = 0;
    ClearLattice(bound.config.lattice);
    status = StreamDecodeStart(inst);
  }
  // No frames are needed: a call with kHwrLineEnd alone closes a line whose pieces were all fed
  // before.
  if (frameCount != 0 && status == 0) status = StreamDecodeProcFeaBlk(inst, frames, frameCount, bounds, boundCount);
  if (status != 0) return status;
  if (flags & kHwrLineEnd) return StreamDecodeEnd(inst);
  if (frameCount != 0) LineEndPruneWordSeperate(inst);
  return 0;
}

// The instance and the lattice go before the heap. Clearing the record afterwards leaves null
// pointers, by which the other functions see that nothing is bound.
int32_t ReleaseHWRDecMod() {
  DestroyDecInst(bound.inst);
  DestroyLattice(bound.config.lattice);
  DestroyMemHeap(bound.heap);
  bound = {};
  return 0;
}

int32_t CvtResultHWRDecMod(const uint16_t* ink, int32_t pointCount, HwrHmmLineResult* lineResult,
                           HwrHmmSentence* slot) {
  const HwrResultContainer* container = bound.config.resultContainer;
  return slot && container ? WriteBestPath(container, ink, pointCount, lineResult, slot) : -1;
}

// Returns 0 when no lattice is there.
int32_t ProcessLattice(const uint16_t* ink, int32_t pointCount, HwrHmmLineResult* lineResult) {
  HwrLattice* lattice = bound.config.lattice;
  return lattice ? WriteSentences(ink, pointCount, lineResult, lattice) : 0;
}
