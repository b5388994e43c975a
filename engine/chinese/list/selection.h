// Turning a long input into text piece by piece: each choice takes symbols from the front, the list is built again for
// the rest, and a commit learns what was chosen.
#pragma once

#include "engine/chinese/state/record.h"

// Chooses a candidate. kRn5AllSelected when that took the last of the input: the caller commits. kRn5ComponentChosen
// when it was a stroke component, which joins the input. `spell` may be null.
RN5Status RN5CPSelectPhrase(RN5CPLingInfo* ling, uint32_t index, RN5CPExternalSpell* spell);
// Takes the last choice back, or all. kRn5NothingToDo when there is none.
RN5Status RN5CPUnselectPhrase(RN5CPLingInfo* ling);
RN5Status RN5CPUnselectAll(RN5CPLingInfo* ling);

// What was chosen so far, and how many symbols that took. Each may be null. kRn5HistoryEmpty when there is nothing.
RN5Status RN5CPGetSelection(RN5CPLingInfo* ling, RN5CPPhrase* phrase, RN5CPExternalSpell* spell,
                            uint8_t* unselectedStart);
// Learns it and makes it the context of what comes next. The input is the caller's to clear.
RN5Status RN5CPCommitSelection(RN5CPLingInfo* ling);

// Changes of the maker dictionary that another device sent: events one after another, containers among them.
// No Java method leads here.
RN5Status RN5CPSyncHandleEvents(RN5CPLingInfo* ling, const uint8_t* events, uint32_t length);
RN5Status RN5CPSyncDeleteCategory(RN5CPLingInfo* ling);
