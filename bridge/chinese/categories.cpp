#include "bridge/chinese/categories.h"

#include <algorithm>
#include <array>
#include <iterator>
#include <optional>
#include <string>
#include <utility>

#include "bridge/chinese/chinese.h"
#include "bridge/files/databases.h"
#include "bridge/files/files.h"
#include "engine/chinese/database/ldb.h"

namespace {

struct Category {
  uint32_t database;  // 0: free
  uint16_t number;
  std::optional<std::string> name;
  Image image;
};
auto& categories = Lasting<std::array<Category, 8>>();

Category* Find(uint32_t database, uint16_t number) {
  const auto found = std::find_if(std::begin(categories), std::end(categories), [=](const Category& category) {
    return category.database == database && category.number == number;
  });
  return found != std::end(categories) ? found : nullptr;
}

RN5Status installCateDB(RN5CPLingInfo* ling, uint16_t number, uint32_t database, const char* fileName, const char* name,
                        bool enable) {
  Category* own = database != 0 ? Find(database, number) : nullptr;
  const bool installed = own != nullptr;
  if (!own) own = Find(0, 0);
  if (!own) return kRn5Failed;
  if (!enable) {
    const RN5Status status = RN5CPDeactivateCatDB(ling, database, number);
    *own = {};
    return status;
  }
  if (!fileName) return kRn5Failed;
  std::optional<std::string> newName;
  if (name) newName = name;
  if (installed && own->name == newName) return kRn5Failed;

  // Before its image goes.
  if (installed) RN5CPDeactivateCatDB(ling, database, number);
  *own = {};
  Image image;
  if (!ReadDataFromFile(fileName, &image) && !ReadDataFromAsset(pAssetMgr, nullptr, fileName, &image)) {
    return kNotServed;
  }
  *own = {database, number, std::move(newName), std::move(image)};
  const RN5Status status = RN5CPActivateCatDB(ling, database, number);
  if (status != kRn5Ok) *own = {};
  return status;
}

}  // namespace

RN5Status PYM_CHN_EnableCDB(uint32_t category, uint32_t database, const char* fileName, const char* name, bool enable) {
  return installCateDB(PYM_CHN_Ling(), static_cast<uint16_t>(category), database, fileName, name, enable);
}

void FreeAllXCatDBs(RN5CPLingInfo* ling) {
  for (Category& category : categories) {
    if (category.database != 0) RN5CPDeactivateCatDB(ling, category.database, category.number);
    category = {};
  }
}

RN5Status RN5CDBReadData(RN5CPLingInfo* ling, const uint8_t** image, uint32_t* size) {
  if (ling->loadingCategory == 0) return RN5CPLdbReadData(ling, image, size);
  const Category* category = Find(ling->ldbNumber, ling->loadingCategory);
  if (!category) return kRn5CategoryNumber;
  *image = category->image.data.get();
  *size = static_cast<uint32_t>(category->image.size);
  return kRn5Ok;
}
