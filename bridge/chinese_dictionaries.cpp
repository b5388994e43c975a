// The dictionaries of the three Chinese databases. None is attached yet.
#include "bridge/chinese_instance.h"

void AllocateDictionaries() {}
void AttachDictionaries(int32_t) {}
void KeepUserPhrases() {}
void FreeMakerDictionaries() {}
