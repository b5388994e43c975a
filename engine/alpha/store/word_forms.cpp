#include "engine/alpha/store/word_forms.h"

#include <algorithm>

namespace {

bool AskForForm(const RN5AWLingInfo* ling, const uint16_t* word, uint32_t length, uint32_t language,
                RN5AWWordForm* form) {
  const RN5AWStoreState& state = ling->lingCmnInfo->store;
  if (!state.wordForm || state.applying || length == 0) return false;
  *form = {};
  const uint32_t status = state.wordForm(state.wordFormData, word, static_cast<uint16_t>(length), language, form->text,
                                         &form->length, &form->language);
  return status == kRn5Ok && form->length != 0 && form->length <= kStoreWordLength;
}

}  // namespace

bool _RN5AW_DLM_GetAlternateForm(const RN5AWLingInfo* ling, const uint16_t* word, uint32_t length, uint32_t language,
                                 RN5AWWordForm* form) {
  return GetFormToLearn(ling, word, length, language, form) &&
         !std::equal(word, word + length, form->text, form->text + form->length);
}

bool GetFormToLearn(const RN5AWLingInfo* ling, const uint16_t* word, uint32_t length, uint32_t language,
                    RN5AWWordForm* form) {
  return AskForForm(ling, word, length, language, form) && form->language != language;
}

void TakeFormOf(const RN5AWLingInfo* ling, uint32_t language, uint16_t* word, uint32_t* length) {
  RN5AWWordForm form;
  if (!AskForForm(ling, word, *length, language, &form) || form.language != language) return;
  *length = form.length;
  std::copy_n(form.text, form.length, word);
}

uint32_t CurrentLanguage(const RN5AWLingCmnInfo* cmn) {
  const bool second = cmn->wordSymbInfo->secondaryActive && LanguageNumber(cmn->secondaryLanguage) != 0;
  return second ? cmn->secondaryLanguage : cmn->primaryLanguage;
}
