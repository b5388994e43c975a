// Follows the cheapest sequence of characters along a path.
#pragma once

struct HcrSegLineInfo;
struct HcrWordPath;

// Fills the costs of the character at `index`, from those of the one before it. The search calls it each time that it
// closes a character.
void hcrSegBigramSearch_PartCand(const HcrSegLineInfo& line, HcrWordPath* path, int index);
