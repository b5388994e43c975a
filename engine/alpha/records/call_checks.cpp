#include "engine/alpha/records/call_checks.h"

uint32_t _RN5AW_SysRecordCheck(const RN5AWLingInfo* ling) {
  if (!ling) return kRn5NullArgument;
  if (ling->initMarker != kRn5InitMarker) return kRn5NotInitialised;
  if (!ling->lingCmnInfo) return kRn5NullArgument;
  return ling->lingCmnInfo->initMarker == kRn5InitMarker ? kRn5Ok : kRn5NotInitialised;
}

uint32_t _RN5AW_SysBasicCheck(const RN5AWLingInfo* ling) {
  if (const uint32_t status = _RN5AW_SysRecordCheck(ling)) return status;
  return _RN5_WordSymbBasicCheck(ling->lingCmnInfo->wordSymbInfo);
}

uint32_t _RN5AWInvalidateSelList(const RN5WordSymbInfo* info) {
  if (const uint32_t status = _RN5_WordSymbBasicCheck(info)) return status;
  return info->count > 0 && info->listBuilt ? kRn5ListBuilt : kRn5Ok;
}

void _RN5AWMarkOptionsChanged(RN5WordSymbInfo* info) {
  _RN5_WordSymbMarkAllLingsDirty(info);
  _RN5_WordSymbMarkAllLingsChanged(info);
}

void _RN5AWMarkLanguageChanged(RN5WordSymbInfo* info) {
  for (RN5LingChange* module : info->modules) {
    if (module) module->inputReplaced = 1;
  }
}
