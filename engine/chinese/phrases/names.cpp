// Characters of people's names.
#include "engine/chinese/phrases/names.h"

void RN5_CP_FindNameMatch(const RN5CPPhraseSearch&) {}
