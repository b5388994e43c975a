#include "bridge/chinese/instance.h"

#include "engine/chinese/list/candidates.h"
#include "engine/chinese/state/context.h"

ChineseInstance sCPIME;

RN5CPLingInfo* PYM_CHN_Ling() { return &sCPIME.ling; }

RN5Status BuildChineseList() { return RN5CPBuildSelectionList(&sCPIME.ling, nullptr); }

RN5Status StartChineseInput() {
  sCPIME.spellingLength = 0;
  RN5ClearAllSymbs(&sCPIME.input);
  BuildChineseList();
  return RN5CPClearContext(&sCPIME.ling);
}
