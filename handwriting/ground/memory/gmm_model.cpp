/*
 * Chooses the size of a mixture model by language and mode, and notes where each of its arrays
 * starts. The numbers themselves are neither read nor copied here.
 */
#include "handwriting/ground/memory/gmm_model.h"

#include "handwriting/ground/codes/languages.h"

GmmSize GmmSizeOf(uint16_t language, uint16_t olMode) {
  switch (language) {
    case kLanguageSimplified:
      return {olMode ? 42u : 34u, 512};
    case kLanguageKorean:
      return {33, 1000};
    case kLanguageJapanese:
      return {41, 1024};
    case kLanguageTraditional:
    case 84:
    case 85:
      return {olMode ? 42u : 32u, 512};
    default:
      return {35, 512};
  }
}

bool hcrLoadGmmModel(Bytes section, uint32_t start, uint16_t language, uint16_t olMode, HcrGmmModel* model) {
  hcrReleaseGmmModel(model);
  const GmmSize size = GmmSizeOf(language, olMode);
  // The model was released before this test, so a section that is too short leaves no earlier
  // model bound.
  if (section.size() < size.bytes()) return false;
  // Gives out the current offset and steps over the array, 4 bytes a float: 34 floats move it by
  // 136. The calls below must therefore follow the order of the arrays in the image.
  const auto take = [&](uint32_t floats) {
    const uint32_t at = start;
    start += 4 * floats;
    return at;
  };
  const uint32_t rows = size.mixtures * size.features;
  model->offset = take(size.features);
  model->scale = take(size.features);
  model->weightA = take(size.mixtures);
  model->meanA = take(rows);
  model->invVarA = take(rows);
  model->constA = take(size.mixtures);
  model->weightB = take(size.mixtures);
  model->meanB = take(rows);
  model->invVarB = take(rows);
  model->constB = take(size.mixtures);
  return true;
}
