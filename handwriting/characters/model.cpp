/*
 * Turns a section's bytes into a WTModel whose pointers lead into those bytes, then decides
 * whether the matcher may use it. LayOutModel checks the header and walks the arrays in their
 * stored order, ending with those of type A or type B. PrepareRecogLibrary calls it first, because
 * the later checks index arrays that must already be known to lie inside the section. Those checks
 * build on each other too: clusters are read through prototypes, and prototypes through classes.
 */
#include "handwriting/characters/model.h"

#include <bit>

#include "base/array_walk.h"

static_assert(std::endian::native == std::endian::little, "the model's arrays are used in place");

namespace {

constexpr uint32_t kMaxSectionSize = 0x10000000;
constexpr uint32_t kMaxClasses = 20000;
constexpr uint32_t kMaxPrototypes = 60000;
constexpr uint32_t kMaxPrototypesPerClass = 20;
constexpr uint32_t kMaxClusters = 880;

struct SectionHead {
  Le32 size;
  Le32 kind;
  Le16 rawDim, projDim, clusterDim, refineDim;
  Le16 classCount, protoCount;
};
static_assert(sizeof(SectionHead) == 20);

void LayOutTypeA(ArrayWalk& walk, WTModel* m) {
  const uint64_t classes = m->classCount, dim = m->projDim, vectors = m->refineDim;
  m->mqdfMeans = walk.next<int8_t>(classes * dim);
  m->mqdfEigenValues = walk.next<int16_t>(classes * vectors);
  m->mqdfEigenVectors = walk.next<int8_t>(classes * vectors * dim);
  m->mqdfClassConst = walk.next<int16_t>(classes);
  // These two are copied, not pointed at, hence the test for null. When the section runs out they
  // keep the 0 that LayOutModel set, and its test of the walk reports the failure.
  if (const uint16_t* scales = walk.next<uint16_t>(2)) {
    m->mqdfScaleA = scales[0];
    m->mqdfScaleB = scales[1];
  }
  m->mqdfDivisor = walk.value<float>();
}

void LayOutTypeB(ArrayWalk& walk, WTModel* m) {
  const uint64_t classes = m->classCount;
  if (const uint16_t* sizes = walk.next<uint16_t>(2)) {
    m->gmmDim = static_cast<int16_t>(sizes[0]);
    m->gmmCompTotal = sizes[1];
  }
  // A negative dimension counts as 0 here, since -1 converted to 64 unsigned bits would ask for an
  // enormous array. TypeBIsSound refuses such a model later, as projDim is at least 1.
  const uint64_t dim = m->gmmDim > 0 ? m->gmmDim : 0, components = m->gmmCompTotal;
  m->gmmCompCount = walk.next<uint16_t>(classes);
  m->gmmCompStart = walk.next<uint16_t>(classes);
  m->gmmMeans = walk.next<int16_t>(components * dim);
  m->gmmDeviations = walk.next<int16_t>(components * dim);
  m->gmmWeights = walk.next<int16_t>(components);
  m->gmmTransforms = walk.next<int8_t>(classes * dim * dim);
  m->gmmDivisors = walk.next<int16_t>(classes);
}

template <typename Number>
bool AllWithin(const Number* numbers, uint64_t count, int32_t low, int32_t high) {
  for (uint64_t i = 0; i < count; ++i) {
    if (numbers[i] < low || numbers[i] > high) return false;
  }
  return true;
}

// Codes must rise strictly, so testing the first for 0 and the last for 0xFFFF keeps both values
// out of the whole table. The layout guarantees at least one class.
bool ClassesAreSound(const WTModel& m) {
  if (m.classCodes[0] == 0 || m.classCodes[m.classCount - 1] == 0xFFFF) return false;
  for (int32_t c = 0; c < m.classCount; ++c) {
    if (m.classMasks[c] == 0) return false;
    if (c > 0 && m.classCodes[c] <= m.classCodes[c - 1]) return false;
  }
  return true;
}

bool PrototypesAreSound(const WTModel& m) {
  if (m.protoClass[0] != 0 || m.protoClass[m.protoCount - 1] != m.classCount - 1) return false;
  for (int32_t p = 1; p < m.protoCount; ++p) {
    if (m.protoClass[p] < m.protoClass[p - 1]) return false;
  }
  return true;  // the last one being the highest, all are classes
}

// Starts come first: the members are read through them.
bool ClustersAreSound(const WTModel& m) {
  if (m.clusterStarts[0] != 0 || m.clusterStarts[m.clusterCount] != m.memberCount) return false;
  for (int32_t k = 0; k < m.clusterCount; ++k) {
    if (m.clusterStarts[k + 1] <= m.clusterStarts[k]) return false;
  }
  // This needs a pass of its own. A start is known to be within the members only once all of them
  // are seen to rise to memberCount: with starts 0, 9, 5 and five members, the first cluster alone
  // looks fine but would be read past the end.
  for (int32_t k = 0; k < m.clusterCount; ++k) {
    uint32_t mask = 0;
    for (uint32_t i = m.clusterStarts[k]; i < m.clusterStarts[k + 1]; ++i) {
      const uint16_t member = m.clusterMembers[i];
      if (member >= m.protoCount) return false;
      // Rising members also mean that no prototype occurs twice in one cluster, though it may be
      // in several clusters.
      if (i > m.clusterStarts[k] && member <= m.clusterMembers[i - 1]) return false;
      mask |= m.classMasks[m.protoClass[member]];
    }
    // The stored mask must be exactly the union of its members' class masks: 0x1 and 0x4 need 0x5,
    // and a spare bit fails as well as a lacking one.
    if (mask != m.clusterMasks[k]) return false;
  }
  return true;
}

bool TypeAIsSound(const WTModel& m) {
  for (int32_t c = 0; c < m.classCount; ++c) {
    if (m.mqdfEigenValues[c * m.refineDim] <= 0 || m.mqdfClassConst[c] < 0) return false;
  }
  // Written so that a divisor that is not a number fails too.
  return m.mqdfScaleA >= 256 && m.mqdfScaleA <= 49999 && m.mqdfScaleB >= 127 && m.mqdfScaleB <= 255 &&
         m.mqdfDivisor >= 0.1f;
}

bool TypeBIsSound(const WTModel& m) {
  // The class transforms are square, and the matcher applies them to a whole projected character.
  if (m.gmmDim != m.projDim) return false;
  if (m.gmmCompTotal < m.classCount || m.gmmCompTotal > 8 * m.classCount) return false;
  int32_t start = 0;
  for (int32_t c = 0; c < m.classCount; ++c) {
    // Components lie class after class without gaps, so each start is the sum of the counts before
    // it: counts 2, 3, 1 need starts 0, 2, 5 and a total of 6.
    if (m.gmmCompCount[c] < 1 || m.gmmCompCount[c] > 8 || m.gmmCompStart[c] != start) return false;
    start += m.gmmCompCount[c];
  }
  const uint64_t values = uint64_t(m.gmmCompTotal) * uint64_t(m.gmmDim);
  return start == m.gmmCompTotal && AllWithin(m.gmmMeans, values, -3000, 3000) &&
         AllWithin(m.gmmDeviations, values, 1, 2560) && AllWithin(m.gmmDivisors, uint64_t(m.classCount), 127, 5000);
}

}  // namespace

// The model is cleared first and may be partly filled on failure, so use it only after true. Its
// pointers need the section to stay in place.
bool LayOutModel(Bytes section, WTModel* m) {
  *m = {};
  const SectionHead* head = section.as<SectionHead>();
  if (!head || head->size < 1 || head->size > kMaxSectionSize || head->size % 4 || head->size > section.size()) {
    return false;
  }
  const auto projDim = static_cast<int16_t>(head->projDim), clusterDim = static_cast<int16_t>(head->clusterDim);
  const auto refineDim = static_cast<int16_t>(head->refineDim);
  if (head->kind < 1 || head->kind > 8 || head->rawDim != kWTFeatureCount) return false;
  if (projDim < 1 || projDim > kWTFeatureCount || clusterDim < 1 || clusterDim > projDim) return false;
  // Only 0 and values above projDim are refused. A negative value passes, is stored as 0 below and
  // selects type B, as does one equal to projDim: with projDim 100, 40 gives type A, while 100 and
  // 0xFFFF (read as -1) give type B.
  if (refineDim == 0 || refineDim > projDim) return false;
  if (head->classCount < 1 || head->classCount > kMaxClasses) return false;
  if (head->protoCount < head->classCount || head->protoCount > kMaxPrototypes ||
      head->protoCount > kMaxPrototypesPerClass * head->classCount) {
    return false;
  }

  m->kind = head->kind;
  m->classCount = head->classCount;
  m->protoCount = head->protoCount;
  m->projDim = projDim;
  m->clusterDim = clusterDim;
  m->refineDim = refineDim > 0 ? refineDim : 0;
  const uint64_t classes = head->classCount, prototypes = head->protoCount, dim = static_cast<uint64_t>(projDim);

  // The order of these reads is the format itself: each array is found from where the last one
  // ended, so moving a line shifts everything behind it.
  ArrayWalk walk(section.part(0, head->size), sizeof(SectionHead));
  m->classCodes = walk.next<uint16_t>(classes);
  m->classMasks = walk.next<uint32_t>(classes);
  m->protoClass = walk.next<uint16_t>(prototypes);
  m->protoVectors = walk.next<int8_t>(prototypes * dim);
  m->projMatrix = walk.next<int16_t>(dim * kWTFeatureCount);
  m->projShift = walk.value<int16_t>();
  m->clusterCount = walk.value<int16_t>();
  m->memberCount = walk.value<uint32_t>();
  const uint64_t clusters = m->clusterCount > 0 ? m->clusterCount : 0;
  m->clusterCentres = walk.next<int8_t>(clusters * static_cast<uint64_t>(clusterDim));
  m->clusterMasks = walk.next<uint32_t>(clusters);
  // One entry more than there are clusters, so that the end of cluster k is always entry k + 1.
  m->clusterStarts = walk.next<uint32_t>(clusters + 1);
  m->clusterMembers = walk.next<uint16_t>(m->memberCount);
  if (m->isTypeA()) {
    LayOutTypeA(walk, m);
  } else {
    LayOutTypeB(walk, m);
  }
  return !walk.failed() && walk.end() == head->size;
}

int32_t PrepareRecogLibrary(Bytes section, WTModel* model) {
  if (!section.data() || reinterpret_cast<uintptr_t>(section.data()) % 4 || !model) return 0;
  if (!LayOutModel(section, model)) return -10;
  const WTModel& m = *model;
  // A negative cluster count becomes huge here, but the signed test for less than 1 refuses it
  // before the number matters.
  const auto prototypes = static_cast<uint32_t>(m.protoCount), clusters = static_cast<uint32_t>(m.clusterCount);
  if (!ClassesAreSound(m)) return -20;
  if (!PrototypesAreSound(m)) return -30;
  if (m.projShift < -80 || m.projShift > 80) return -40;
  if (m.clusterCount < 1 || clusters > prototypes || clusters > kMaxClusters) return -50;
  // With 1000 prototypes and 50 clusters, 1000 to 12800 members pass: 256 a cluster is then a
  // tighter limit than 16 a prototype.
  if (m.memberCount < prototypes || m.memberCount > 16 * prototypes || m.memberCount > 256 * clusters) return -60;
  if (!ClustersAreSound(m)) return -70;
  if (!(m.isTypeA() ? TypeAIsSound(m) : TypeBIsSound(m))) return -80;
  return 100;
}
