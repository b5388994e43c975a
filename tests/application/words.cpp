// Uses an engine without Java.
#include "engine/alpha/setup/system.h"

uint32_t StartWords(RN5AWLingInfo* ling, RN5AWLingCmnInfo* common, RN5WordSymbInfo* input) {
  return RN5AWSysInit(ling, common, input, 1, 32, nullptr);
}
