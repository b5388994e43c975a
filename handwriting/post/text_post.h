// From the paths of each line to the text of a page.
//
// Each character comes with its candidates. rescoring.h makes their distances comparable, structural/ judges them by
// the strokes, and lines/ by what stands beside them: it reads a line in several ways, ranks these, and keeps the texts
// of the line until the page is joined. input/ is what all of them know of a line.
#pragma once

#include <cstdint>

struct HcrHmmLineRec;
struct HcrPostInput;
struct HwrEngineState;

// Before each line: tells it the last character of the line before.
void hcrPostGetLastCharOfLastLine(HwrEngineState* state);
// Behind each line: chooses its texts.
int16_t hcrPostprocForTextCK(HcrPostInput* input);
int16_t hcrPostprocForTextEur(HcrPostInput* input);  // ids 3 to 9
// In their place, for a line that is known to be one character; 0xFFFF: to be empty.
void hcrPostprocSpecifiedResult(const HcrPostInput& input, uint16_t character);
// At the end: joins the lines to the candidates of the page.
int16_t hcrPostprocForLines(HwrEngineState* state, int16_t lineCount);

// What the European line recogniser read of a page becomes its candidates: latin/ puts words, letters and marks right.
int16_t hcrStructuralPostProc_LatinNew(HcrHmmLineRec* line);
