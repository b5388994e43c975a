// Points of a European line.
#pragma once

struct HcrPostInput;

// A point is hardly anything else: half of its other candidates go.
void TrustPoints(HcrPostInput* input);
// Three points in a row are one ellipsis.
void JoinPoints(HcrPostInput* input);
