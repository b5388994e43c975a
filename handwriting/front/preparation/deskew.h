// Makes a line of Chinese, Japanese or Korean level that was written on a slope.
#pragma once

struct HcrPrepLineInfo;

// True when the line's output points hold the levelled line, with as many points as it had. False when it is level
// already or its slope is unclear; the output points then hold nothing of use.
bool NormalizeRotate(HcrPrepLineInfo* line);
