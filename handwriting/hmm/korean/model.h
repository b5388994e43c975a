// Binds a model: the letters' state models, what the letters are called, and the network that says how they follow one
// another.
//
// A letter is drawn as a row of states. Each says how likely it is that the pen shows certain features there, as a
// mixture of components; a component has one codeword for each feature, with which the output tables are entered.
#pragma once

#include <cstdint>

#include "base/bytes.h"

class KhwCarver;
struct KhwHmmDef;
struct KhwHmmModel;
struct KhwHmmSearch;

// Fills `search->model`. A KhwHmmStatus.
int16_t KhwHmmLoadModel(Bytes model, KhwHmmSearch* search, KhwCarver* carve);

// What it costs to go from a state to another, both counted from 1; kKhwDeadScore: there is no way.
int32_t KhwTransition(const KhwHmmModel& model, const KhwHmmDef& hmm, int32_t from, int32_t to);
