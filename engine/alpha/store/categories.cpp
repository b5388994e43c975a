#include "engine/alpha/store/categories.h"

#include <algorithm>
#include <cmath>
#include <string_view>

#include "engine/alpha/store/sent_events.h"
#include "engine/alpha/store/words.h"

namespace {

constexpr uint32_t kBuiltInCategories = 2;

// Puts a built-in category into its slot. Whatever stood there moves to the end.
void EnsureCategory(StoreBuffer* store, uint16_t id, std::u16string_view name) {
  const uint32_t slot = id;
  const uint32_t found = _RN5AW_DLM_FindCategory(*store, id);
  if (found == slot) return;
  if (found < kStoreCategories) {
    std::swap(store->categories[slot], store->categories[found]);
    return;
  }
  const uint32_t count = store->categoryCount;
  if (count > slot && count < kStoreCategories) store->categories[count] = store->categories[slot];
  store->categoryCount = static_cast<uint16_t>(std::min(count + 1, kStoreCategories));
  uint16_t text[kFirstName];
  std::copy(name.begin(), name.end(), text);
  const uint32_t length = static_cast<uint32_t>(name.size());
  WriteCategory({id, 1, 0, 1, 0, 1, text, length, text, length}, &store->categories[slot]);
}

void CopyName(const Le16* name, uint32_t length, uint16_t* to, uint32_t room, uint16_t* outLength) {
  *outLength = static_cast<uint16_t>(std::min(length, room));
  std::copy_n(name, *outLength, to);
}

}  // namespace

uint32_t _RN5AW_DLM_FindCategory(const StoreBuffer& store, uint32_t id) {
  for (uint32_t i = 0; i < store.categoryCount; ++i) {
    if (store.categories[i].id == id) return i;
  }
  return kStoreCategories;
}

void _RN5AW_DLM_EnsureDefaultCategories(RN5AWLingCmnInfo* cmn) {
  EnsureCategory(&StoreOf(cmn), kUserCategory, u"User");
  EnsureCategory(&StoreOf(cmn), kApplicationCategory, u"UserApp");
}

void WriteCategory(const CategoryFields& fields, StoredCategory* category) {
  *category = {};
  category->id = fields.id;
  category->firstLength = static_cast<uint8_t>(std::min(fields.firstLength, kFirstName));
  category->secondLength = static_cast<uint8_t>(std::min(fields.secondLength, kSecondName));
  std::copy_n(fields.first, category->firstLength, category->first);
  std::copy_n(fields.second, category->secondLength, category->second);
  category->firstWeight = StoredWeight(fields.firstWeight);
  category->setting = fields.setting;
  category->secondWeight = StoredWeight(fields.secondWeight);
  category->flags = fields.flags;
  category->state = fields.state;
}

uint32_t RN5AWDLMGetCategoryCount(RN5AWLingInfo* ling, uint16_t* count) {
  if (const uint32_t status = CheckStore(ling)) return status;
  if (!count) return kRn5NullArgument;
  const uint32_t all = StoreOf(ling->lingCmnInfo).categoryCount;
  *count = static_cast<uint16_t>(all - std::min(all, kBuiltInCategories));
  return kRn5Ok;
}

uint32_t RN5AWDLMGetCategory(RN5AWLingInfo* ling, uint32_t index, uint16_t* id, uint16_t* first, uint32_t firstRoom,
                             uint16_t* firstLength, uint16_t* second, uint32_t secondRoom, uint16_t* secondLength) {
  if (const uint32_t status = CheckStore(ling)) return status;
  if (!id || !first || !firstLength || !second || !secondLength) return kRn5NullArgument;
  const StoreBuffer& store = StoreOf(ling->lingCmnInfo);
  if (firstRoom == 0 || secondRoom == 0 || index >= store.categoryCount) return kRn5OutOfRange;
  if (index + kBuiltInCategories >= store.categoryCount) return kRn5OutOfRange;
  const StoredCategory& category = store.categories[index + kBuiltInCategories];
  *id = category.id;
  CopyName(category.first, category.firstLength, first, firstRoom, firstLength);
  CopyName(category.second, category.secondLength, second, secondRoom, secondLength);
  return kRn5Ok;
}

uint32_t RN5AWDLMGetCategoryState(RN5AWLingInfo* ling, uint32_t id, uint8_t* state) {
  if (const uint32_t status = CheckStore(ling)) return status;
  if (!state) return kRn5NullArgument;
  const StoreBuffer& store = StoreOf(ling->lingCmnInfo);
  const uint32_t slot = _RN5AW_DLM_FindCategory(store, id);
  *state = slot < kStoreCategories ? store.categories[slot].state : uint8_t{0};
  return slot < kStoreCategories ? kRn5Ok : kRn5NoUserCategory;
}

uint32_t RN5AWDLMSetCategoryState(RN5AWLingInfo* ling, uint32_t id, uint8_t state) {
  if (const uint32_t status = CheckStoreChange(ling)) return status;
  StoreBuffer& store = StoreOf(ling->lingCmnInfo);
  const uint32_t slot = _RN5AW_DLM_FindCategory(store, id);
  if (slot >= kStoreCategories) return kRn5NoUserCategory;
  store.categories[slot].state = state;
  return kRn5Ok;
}

uint32_t RN5AWDLMDeleteCategory(RN5AWLingInfo* ling, uint32_t id) {
  if (const uint32_t status = CheckStoreChange(ling)) return status;
  if (IsBuiltIn(id)) return kRn5NoUserCategory;
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  DeleteWords(cmn, [id](const StoredWord& word) { return word.category == id; });
  StoreBuffer& store = StoreOf(cmn);
  const uint32_t slot = _RN5AW_DLM_FindCategory(store, id);
  if (slot >= kStoreCategories) return kRn5Ok;
  std::copy(store.categories + slot + 1, store.categories + store.categoryCount, store.categories + slot);
  store.categoryCount = static_cast<uint16_t>(store.categoryCount - 1);
  store.categories[store.categoryCount] = {};
  _RN5AW_DLM_NoteChange(cmn);
  return kRn5Ok;
}

uint32_t RN5AWDLMDeleteCategoryLanguage(RN5AWLingInfo* ling, uint32_t id, uint32_t language) {
  if (const uint32_t status = CheckStoreChange(ling)) return status;
  if (IsBuiltIn(id)) return kRn5NoUserCategory;
  const uint32_t full = WithVariant(language);
  DeleteWords(ling->lingCmnInfo,
              [id, full](const StoredWord& word) { return word.category == id && word.language == full; });
  return kRn5Ok;
}

uint32_t RN5AWDLMAddCategoryInfoFull(RN5AWLingInfo* ling, uint32_t id, float firstWeight, uint32_t setting,
                                     float secondWeight, uint32_t flags, uint8_t state, const uint16_t* first,
                                     uint32_t firstLength, const uint16_t* second, uint32_t secondLength) {
  constexpr uint32_t kMostName = 255;
  if (const uint32_t status = CheckStoreChange(ling)) return status;
  if (IsBuiltIn(id)) return kRn5NoUserCategory;
  if (firstLength > kMostName || secondLength > kMostName || flags > 1) return kRn5OutOfRange;
  if ((!first && firstLength != 0) || (!second && secondLength != 0)) return kRn5NullArgument;
  if (!(firstWeight > 0) || !std::isfinite(firstWeight) || !std::isfinite(secondWeight)) return kRn5OutOfRange;
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  StoreBuffer& store = StoreOf(cmn);
  uint32_t slot = _RN5AW_DLM_FindCategory(store, id);
  if (slot >= kStoreCategories) {
    if (store.categoryCount >= kStoreCategories) return kRn5CategoriesFull;
    slot = store.categoryCount;
    store.categoryCount = static_cast<uint16_t>(slot + 1);
  }
  WriteCategory({static_cast<uint16_t>(id), firstWeight, setting, secondWeight, flags, state, first, firstLength,
                 second, secondLength},
                &store.categories[slot]);
  _RN5AW_DLM_NoteChange(cmn);
  SendCategory(ling, store.categories[slot]);
  return kRn5Ok;
}

uint32_t RN5AWDLMAddCategoryInfo(RN5AWLingInfo* ling, uint32_t id, float firstWeight, uint32_t flags, uint8_t state,
                                 const uint16_t* first, uint32_t firstLength, const uint16_t* second,
                                 uint32_t secondLength) {
  return RN5AWDLMAddCategoryInfoFull(ling, id, firstWeight, 0, 1, flags, state, first, firstLength, second,
                                     secondLength);
}
