// Runs the structural rules over a unit, a character or a text line, by the group of its script. The candidate lists of
// its characters change in place.
#pragma once

struct HcrPostInput;

void hcrStructuralPostProcChn(HcrPostInput* input);
void hcrStructuralPostProcJpn(HcrPostInput* input);
void hcrStructuralPostProcKor(HcrPostInput* input);
// All other languages.
void hcrStructuralPostProc(HcrPostInput* input);
