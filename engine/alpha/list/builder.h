// Builds the selection list: the ranked candidates for what was typed.
//
// A build runs once for every input length that changed, so a key press is one build of the new length. Each build
// asks all sources for words, scores and sorts them, chooses the word that a space would take, and cuts the list.
//
// This room is that build, a file for each step: collect, scores, order, default, finish.
#pragma once

#include "engine/alpha/records/engine.h"

// `count`: entries to show; `defaultIndex`: the one to preselect; `code`: of a command that a trace spelled, else 0.
// kRn5NoWord when there is nothing to show, kRn5TooManySymbols beyond 64 of them.
uint32_t RN5AWSelLstBuild(RN5AWLingInfo* ling, uint8_t* count, uint8_t* defaultIndex, uint16_t* code);

// Lists what a finished word of a text may have been meant to be; the word is the input. For those who check a text.
void _RN5AWBuildScanList(RN5AWLingInfo* ling, uint32_t language, uint8_t* count);

// How a single build runs. The passes below read it and keep their notes here; it lives no longer than the build.
struct RN5AWListBuild {
  RN5AWLingInfo* ling;
  RN5AWLingCmnInfo* cmn;
  RN5WordSymbInfo* info;
  uint32_t count;          // input symbols
  uint8_t full;            // a length on the way to the present one
  uint32_t language;       // searched first
  uint32_t otherLanguage;  // 0 for none
  uint8_t contextModel;    // the database knows about context
  uint8_t contextData;     // the dynamic model has learned enough
  float ownWeight;         // share of a word's own frequency beside that of the language model
  uint8_t exactBelongs;    // the word as typed is in the list
  uint8_t hasExact;
  RN5SymbWord exact;
  uint16_t code;  // of a command

  // Notes of the ordering.
  RN5AWCandWord fixed;  // the exact word, as it was before the list was sorted
  uint8_t hasFixed;
  uint8_t fixedPreferred;
  uint8_t hasPassing;  // some other word is just what the keys say, and not the same in another case
  uint8_t firstChosen;
  uint8_t explicitPlaced;
};

// Adds a report when the input asks for one.
void AddReports(const RN5AWListBuild& build);
// Asks every source for words. False when the build ends with what there is.
bool CollectWords(RN5AWListBuild* build);
// Gives the collected words the scores they are sorted by. False when a command ends the build.
bool ScoreList(RN5AWListBuild* build);
// Sorts the list, chooses the default and leaves what is to be shown.
void OrderList(RN5AWListBuild* build);

// 1 for the ranking that counts scores before kinds in a finished list.
inline bool RanksByScore(const RN5AWSelList& list) { return list.rankingMode >= 3; }
