// Tells look-alike Korean syllables apart by the order and direction of their strokes.
//
// The character recogniser goes by shapes and names several close candidates. This one follows the pen through a
// network of small models, one for each letter that a syllable is built of, and puts its own answers and those
// candidates in a common order.
//
// It owns no memory: the front end lends areas of the handwriting block. They lie behind the KhwHmmState, that of the
// model first. The model is read where it lies and must stay there. For each character call `KhwHmmPreproc` and, when
// that returned 0, `KhwHmmApiRecog`.
//
// The way of the ink: preparation.cpp, features.h, search.h, lattice.h, candidates.h. What a model holds is in model.h.
#pragma once

#include <cstdint>

#include "base/bytes.h"

struct HcrSegLineInfo;
struct HwrEngineState;
struct KhwHmmState;

enum KhwHmmStatus : int16_t {
  kKhwOk = 2000,
  kKhwTooManyPoints = 2006,
  kKhwNoRoom = 2009,  // in the area of the model
  kKhwNoLatticeRoom = 2010,
  kKhwFailed = 2100,  // initialise the recogniser again
  kKhwBadModel = 2107,
  kKhwUnknownWord = 2108,
  kKhwBadLattice = 2109,
};

// Of the preparation.
constexpr int16_t kKhwInkTooLong = 1000;
constexpr int16_t kKhwInkTooSmall = 1009;

constexpr uint32_t kKhwMaxPoints = 4096;
constexpr uint32_t KhwHmmGetPrepRamSize() { return 4 * kKhwMaxPoints; }
constexpr uint32_t KhwHmmApiGetParamRamSize() { return 116; }
constexpr uint32_t KhwHmmApiGetConstRamSize() { return 324936; }
constexpr uint32_t KhwHmmApiGetFeatureRamSize(uint32_t frames) { return (46 * frames + 3) & ~3u; }
constexpr uint32_t KhwHmmApiGetResultRamSize() { return 20520; }
constexpr uint32_t KhwHmmApiGetLatRamSize() { return 0x40000; }

// Binds a model. A KhwHmmStatus.
int16_t KhwHmmApiInit(Bytes model, KhwHmmState* state, void* constArea, void* featureArea, void* latticeArea,
                      uint32_t constSize, uint32_t latticeSize);
// Leaves the recogniser without a model: candidates then stay as they are.
void KhwHmmRelease(KhwHmmState* state);

// Scales the ink of one character to a height of 64 and spaces its points evenly, in place; the count includes the end
// pair. 0, or a status from 1000 on, with which the character is left to the other recogniser.
int16_t KhwHmmPreproc(uint16_t* points, uint16_t* pointCount, HwrEngineState* engine);

// Reads the prepared ink and writes the common order into `codes`: up to ten, then 0xFFFF. `count` holds how many of
// the candidates are close, and then how many there are; it stays when nothing was recognised. A KhwHmmStatus.
int16_t KhwHmmApiRecog(const HcrSegLineInfo& line, const uint16_t* points, uint16_t pointCount, uint16_t* codes,
                       uint16_t* count);

// Binds the model of Korean strokes, at the load and after a recognition that failed. Without one, Korean characters
// are told by their shape alone.
int16_t hcrResetHmm(Bytes database, HwrEngineState* state);
