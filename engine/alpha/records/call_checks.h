// What opens a call and what closes it: are the records usable, and does the list still hold?
#pragma once

#include "engine/alpha/records/engine.h"

// Opens nearly every call. `_RN5AW_SysRecordCheck` does without the input buffer.
uint32_t _RN5AW_SysBasicCheck(const RN5AWLingInfo* ling);
uint32_t _RN5AW_SysRecordCheck(const RN5AWLingInfo* ling);

// kRn5ListBuilt while a list is built for input that is not empty.
uint32_t _RN5AWInvalidateSelList(const RN5WordSymbInfo* info);
// What a changed option does: stale lists everywhere, and options may be set again.
void _RN5AWMarkOptionsChanged(RN5WordSymbInfo* info);
// What a changed language or context does: every engine on this input builds its list anew, even for a word that was
// taken back.
void _RN5AWMarkLanguageChanged(RN5WordSymbInfo* info);
