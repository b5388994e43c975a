#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "handwriting/ground/records/candidates.h"

// What the recogniser reads in exactly this ink, given without the end of the ink.
extern std::map<std::vector<uint16_t>, HcrSegCandRecog> knownInk;
// While there are any, these are what it reads, one after the other, whatever the ink.
extern std::vector<HcrSegCandRecog> nextReadings;
