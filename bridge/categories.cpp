#include "bridge/categories.h"

#include "bridge/databases.h"
#include "engine/chinese/state/record.h"

RN5Status RN5CDBReadData(RN5CPLingInfo* ling, const uint8_t** image, uint32_t* size) {
  if (ling->loadingCategory != 0) return kRn5CategoryNumber;  // none can be installed yet
  return RN5CPLdbReadData(ling, image, size);
}
