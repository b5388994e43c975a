// Ink of quick screens, brought to the density that the recognisers are made for.
//
// Both work in place and return the number of pairs that stay.
#pragma once

#include <cstddef>
#include <cstdint>

// Leaves points some units apart where they lie much closer; other ink stays as it is.
size_t ThinDenseInk(uint16_t* ink, size_t pairCount);
// Makes ink of any length fit into a recognition, if it does with its points a little farther apart.
size_t ThinLongInk(uint16_t* ink, size_t pairCount);
