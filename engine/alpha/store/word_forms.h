// Words that have another written form: a Korean word is another sequence of keys on each kind of keypad.
//
// The engine for such a language registers a callback; the store then learns and forgets both forms.
#pragma once

#include "engine/alpha/store/tables.h"

// The form that the word has in another language; false when there is none.
bool _RN5AW_DLM_GetAlternateForm(const RN5AWLingInfo* ling, const uint16_t* word, uint32_t length, uint32_t language,
                                 RN5AWWordForm* form);
// The same, also when the word is written alike there: to be known in a language, it must be learned in it.
bool GetFormToLearn(const RN5AWLingInfo* ling, const uint16_t* word, uint32_t length, uint32_t language,
                    RN5AWWordForm* form);
// Writes a word that was written otherwise in the form of a language.
void TakeFormOf(const RN5AWLingInfo* ling, uint32_t language, uint16_t* word, uint32_t* length);

// The language that words are learned in now, with its variant.
uint32_t CurrentLanguage(const RN5AWLingCmnInfo* cmn);
