/*
 * Hands the dictionary image behind a four-byte length to the 16-bit or the 8-bit loader, chosen
 * by language, and later gives out what was bound. Both layouts share one area, so WordsOf and
 * LetterWordsOf must be picked by the same language test.
 */
#include "handwriting/post/lines/dictionary_section.h"

#include "handwriting/ground/engine_state.h"
#include "handwriting/hmm/dictionary/dictionary.h"

int16_t hcrPostLoadDict(Bytes section, HwrEngineState* state) {
  const Bytes image = section.part(4, section.le32(0));
  const int32_t bound = IsCjkLanguage(state->language)
                            ? InitDictStructW(AreaOf<HcrDictStructW>(state, kAreaPostDict), image)
                            : InitDictStruct(AreaOf<HcrDictStruct>(state, kAreaPostDict), image);
  return bound < 1 ? kHwrBadWords : kHwrOk;
}

const HcrDictStructW* WordsOf(HwrEngineState* state) {
  const auto* dict = AreaOf<HcrDictStructW>(state, kAreaPostDict);
  // The area is there even when no dictionary was bound, so the lengths pointer has to tell.
  return dict->lengths ? dict : nullptr;
}

const HcrDictStruct* LetterWordsOf(HwrEngineState* state) {
  const auto* dict = AreaOf<HcrDictStruct>(state, kAreaPostDict);
  return dict->lengths ? dict : nullptr;
}
