// What the last build left in the record, and how it is forgotten.
#include "engine/chinese/state/build_cache.h"

#include <algorithm>
#include <cstring>
#include <initializer_list>

#include "engine/chinese/state/sel_list.h"

void _RN5_CS_ClearColumn(RN5CSColumn* column) {
  column->bestKind = kCsNone;
  for (RN5CSPathList* list : {&column->complete, &column->partial}) {
    for (RN5CSPath& path : list->paths) path.score = path.tapScore = 0;
    list->groupCounts[0] = list->groupCounts[1] = 0;
    list->count = 0;
    list->matchClass = 0;
  }
  std::memset(column->marks, kCsNoMark, sizeof(column->marks));
  for (auto& ranks : column->chineseRanks) std::fill_n(ranks, kCsColumns, kCsNoPhrase);
  column->openInTries = column->openInDictionaries = 0;
}

void RN5_CS_ResetSBI(RN5CSSbiInfo* sbi) {
  sbi->columnCount = 0;
  sbi->conditionColumn = 0;
  sbi->prefixCount = 0;
  sbi->hasAlphabeticPrefix = 0;
  sbi->prefixEnd = 0;
}

void RN5_CS_ClearPrefixBuf(RN5CSSbiInfo* sbi) {
  sbi->prefixCount = 0;
  sbi->hasAlphabeticPrefix = 0;
  sbi->prefixEnd = 0;
  sbi->ling->activePrefix = kCpNoPrefix;
  sbi->ling->prefixGroupCount = 0;
}

void RN5_CP_StrokeKeysChangeInit(RN5CPLingInfo* ling) {
  ling->udb.strokeScanBound = kCpNoStrokeScan;
  ling->mdb.strokeScanBound = kCpNoStrokeScan;
}

void RN5_CP_ClearBuildCache(RN5CPLingInfo* ling) {
  ling->builtSymbols = 0;
  ling->spell.count = 0;
  ling->segmentCount = 0;
  RN5_CP_ClearSelList(&ling->mainList, kCpMainListSlots);
  ling->stroke = {};
  RN5_CP_StrokeKeysChangeInit(ling);
  RN5_CS_ResetSBI(&ling->sbi);
  RN5_CS_ClearPrefixBuf(&ling->sbi);
  ling->trace.wordCount = 0;
}

void RN5_CP_Invalidate(RN5CPLingInfo* ling) {
  RN5_CP_ClearBuildCache(ling);
  ling->change.dirty = 1;
}

void RN5_CP_ClearSelectionHist(RN5CPLingInfo* ling) { ling->history.count = 0; }

void ForgetLookups(RN5CPLingInfo* ling) {
  ling->charCache = {};
  ling->knownPairs.pairsMade = ling->knownPairs.placesMade = 0;
}
