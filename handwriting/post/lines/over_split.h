// Joins a Chinese character that was taken for two.
#pragma once

struct HcrPostInput;
struct HcrSegCandRecord;

// Looks at the first two neighbours that overlap and have too many strokes for two characters, and reads them as one.
// When that is as good, it takes their place in the first text. Returns the place; -1 when nothing was joined.
int JoinOverSplitPair(const HcrPostInput& input, HcrSegCandRecord* record);
