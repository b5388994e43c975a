// Is a text a word that people write, though no list has it? 병원 has 병원에, 가다 has 갔어요, and so on without end.
#pragma once

#include "engine/alpha/korean/record.h"

// A word of the database or the user, or one with endings that such words have.
bool IsInflectedWord(RN5KLingInfo* korean, const RN5KHangul& text);
