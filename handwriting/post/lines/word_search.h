// Reads Korean and Japanese lines as words of a dictionary.
#pragma once

struct HcrDictStructW;
struct HcrPostInput;
struct HcrSegCandRecord;

void PostProcForWord2LM(const HcrPostInput& input, const HcrDictStructW& dict, HcrSegCandRecord* record);
