// Follows the pen through the network of a model: for every state a token that tells how well the ink so far fits a way
// that ends there, and which letters lie on that way.
//
// A token keeps several readings, the best ways whose last letters differ. Letters end in nodes without a state model,
// which a token crosses within a frame; so these nodes always stand behind the ones that lead to them in the list of
// active nodes.
#pragma once

#include <cstdint>

class KhwCarver;
struct KhwHmmSearch;
struct KhwHmmState;

// Carves the memory of the search.
void KhwHmmInitRecognizer(const KhwHmmState& state, KhwHmmSearch* search, KhwCarver* carve);

// Each character goes through start, a step for each frame, and end. A KhwHmmStatus: kKhwNoRoom when a pool is empty.
int16_t KhwHmmStartRecognition(const KhwHmmState& state, KhwHmmSearch* search);
int16_t KhwHmmDoRecognition(KhwHmmSearch* search, const int16_t* features);
void KhwHmmEndRecognition(KhwHmmSearch* search);
