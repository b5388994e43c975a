// Characters of people's names.
#include "engine/chinese/cp_names.h"

void RN5_CP_FindNameMatch(const RN5CPPhraseSearch&) {}
