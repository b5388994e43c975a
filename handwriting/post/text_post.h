// From the paths of each line to the text of a page.
#pragma once

#include <cstdint>

struct HcrPostInput;
struct HwrEngineState;

// Before each line: tells it the last character of the line before.
void hcrPostGetLastCharOfLastLine(HwrEngineState* state);
// Behind each line: chooses its characters.
int16_t hcrPostprocForTextCK(HcrPostInput* input);
int16_t hcrPostprocForTextEur(HcrPostInput* input);  // ids 3 to 9
// At the end: joins the lines to the candidates of the page.
int16_t hcrPostprocForLines(HwrEngineState* state, int16_t lineCount);
