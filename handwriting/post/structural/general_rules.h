// Rules for the scripts that are neither Chinese, Japanese nor Korean: letters, digits and marks by their size and
// place in the line.
#pragma once

#include "handwriting/post/structural/stroke_boxes.h"

// The rules for symbols and digits that the range asks for, in any script.
void RunSymbolRules(const StruChar& character);

// Runs them, and those for look-alikes, as well.
void CommonPostProcbyChar(StruChar* character);
