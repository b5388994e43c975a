#include "handwriting/post/structural/language_rules.h"

#include "handwriting/ground/engine_state.h"
#include "handwriting/post/input/post_input.h"
#include "handwriting/post/structural/structural_post.h"

void JudgeStrokes(HcrPostInput* input) {
  const uint16_t language = input->engine->language;
  if (IsChineseLanguage(language)) return hcrStructuralPostProcChn(input);
  if (language == kLanguageJapanese) return hcrStructuralPostProcJpn(input);
  if (language == kLanguageKorean) return hcrStructuralPostProcKor(input);
  hcrStructuralPostProc(input);
}
