// The passes over a sorted list, in the order in which they run (order.cpp).
#pragma once

#include "engine/alpha/list/builder.h"

// Another word that is just what the keys say ("ain't" for "aint", one of the words of an ambiguous key) comes right
// behind the typed one. Works on a list that isn't sorted yet.
struct RN5AWPassing {
  RN5AWCandWord* fixed;  // the word as typed
  RN5AWCandWord* best;   // the best of the others
};
RN5AWPassing MarkBestPassing(const RN5AWLingInfo* ling);
// What ranks no higher than the typed part of a completion is treated as one.
void MarkStems(const RN5AWSelList& list);

// 0 keeps the first word, normally the one typed; 1 takes the second, which corrects it.
uint32_t ChooseDefault(const RN5AWListBuild& build);

// Takes out refused words.
void RemoveRefused(RN5AWListBuild* build);
// A shortcut whose text is in the list too is offered once.
void SettleSubstitutions(const RN5AWListBuild& build);
void _RN5AWPostSort(RN5AWLingInfo* ling);
// Cuts the list, remembers its best words, tags every entry and tells the keyboard which letters may follow.
void FinishList(const RN5AWListBuild& build);

// Where a word comes from, for the adapter. `continued`: behind other segments of the input.
void _RN5AWSetSourceTag(RN5AWCandWord* word, uint8_t continued);
