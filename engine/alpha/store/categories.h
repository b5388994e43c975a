// Categories of words: the user's own, those of the application, and whatever sets the host brings in.
#pragma once

#include <bit>

#include "engine/alpha/store/tables.h"

inline float WeightOf(Le32 stored) { return std::bit_cast<float>(static_cast<uint32_t>(stored)); }
inline uint32_t StoredWeight(float weight) { return std::bit_cast<uint32_t>(weight); }

// Its slot, or kStoreCategories.
uint32_t _RN5AW_DLM_FindCategory(const StoreBuffer& store, uint32_t id);
// The two built-in categories take the first slots.
void _RN5AW_DLM_EnsureDefaultCategories(RN5AWLingCmnInfo* cmn);

struct CategoryFields {
  uint16_t id;
  float firstWeight;
  uint32_t setting;
  float secondWeight;
  uint32_t flags;
  uint8_t state;
  const uint16_t* first;  // names; longer ones are cut
  uint32_t firstLength;
  const uint16_t* second;
  uint32_t secondLength;
};
void WriteCategory(const CategoryFields& fields, StoredCategory* category);

// ---- For the host ----

uint32_t RN5AWDLMGetCategoryCount(RN5AWLingInfo* ling, uint16_t* count);
// `index` counts the host's categories.
uint32_t RN5AWDLMGetCategory(RN5AWLingInfo* ling, uint32_t index, uint16_t* id, uint16_t* first, uint32_t firstRoom,
                             uint16_t* firstLength, uint16_t* second, uint32_t secondRoom, uint16_t* secondLength);
uint32_t RN5AWDLMGetCategoryState(RN5AWLingInfo* ling, uint32_t id, uint8_t* state);
uint32_t RN5AWDLMSetCategoryState(RN5AWLingInfo* ling, uint32_t id, uint8_t state);
uint32_t RN5AWDLMDeleteCategory(RN5AWLingInfo* ling, uint32_t id);
uint32_t RN5AWDLMDeleteCategoryLanguage(RN5AWLingInfo* ling, uint32_t id, uint32_t language);

// Makes a category, or changes it. kRn5CategoriesFull when there are 34.
uint32_t RN5AWDLMAddCategoryInfoFull(RN5AWLingInfo* ling, uint32_t id, float firstWeight, uint32_t setting,
                                     float secondWeight, uint32_t flags, uint8_t state, const uint16_t* first,
                                     uint32_t firstLength, const uint16_t* second, uint32_t secondLength);
uint32_t RN5AWDLMAddCategoryInfo(RN5AWLingInfo* ling, uint32_t id, float firstWeight, uint32_t flags, uint8_t state,
                                 const uint16_t* first, uint32_t firstLength, const uint16_t* second,
                                 uint32_t secondLength);
