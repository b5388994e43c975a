// Characters of people's names.
#pragma once

struct RN5CPPhraseSearch;

// Adds those that are frequent in names, among what a search of one position asks for.
void RN5_CP_FindNameMatch(const RN5CPPhraseSearch& search);
