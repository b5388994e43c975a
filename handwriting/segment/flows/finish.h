// Turns the paths that the search found into the line's result.
#pragma once

struct HcrSegLineInfo;

void FinishPaths(HcrSegLineInfo* line);
