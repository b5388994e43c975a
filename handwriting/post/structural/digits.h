// Tells digits from letters by size and by how a single stroke was drawn, and offers each beside its look-alike.
#pragma once

#include "handwriting/post/structural/stroke_boxes.h"

void NumPost(const StruChar& character);
