// The phrases of the user's and the maker's dictionary, read against the input like those of a trie.
#pragma once

#include "engine/chinese/segments/walk.h"

void _RN5_CS_SearchUserPhrases(RN5CSWalk* walk);
