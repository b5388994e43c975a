// Ink of quick screens, brought to the density that the recognisers are made for.
//
// All work in place and return the number of pairs that stay.
#pragma once

#include <cstddef>
#include <cstdint>

// Leaves points some units apart where they lie much closer, and no more than `widest`; other ink stays as it is. Where
// characters are read one by one, a ring must stay round: as a polygon "0" is a full stop.
constexpr int kWidestInCharacters = 3, kWidestInWords = INT16_MAX;
size_t ThinDenseInk(uint16_t* ink, size_t pairCount, int widest);
// Leaves one point where the finger rests and trembles. All others stay.
size_t JoinRests(uint16_t* ink, size_t pairCount);
// Leaves one point of each tap, however long the finger rests, where the ink is nothing but taps.
size_t ThinTaps(uint16_t* ink, size_t pairCount);
// Joins all points that lie closer together than `spacing`. A stroke still begins and ends where it did.
size_t JoinClosePoints(uint16_t* ink, size_t pairCount, int spacing);
// A second round for European text, which is read as well from usual ink with fewer points, and better where the hand
// trembles. The quick looks at the ink come before it.
size_t ThinEuropeanInk(uint16_t* ink, size_t pairCount);
// Makes ink of any length fit into a recognition, if it does with its points a little farther apart.
size_t ThinLongInk(uint16_t* ink, size_t pairCount);
