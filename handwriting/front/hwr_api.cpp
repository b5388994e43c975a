// Answers for the engine while it is not built: nothing is recognised, and every call says so.
#include "handwriting/front/hwr_api.h"

uint32_t HwrGetVersion() { return 20302; }

uint32_t HwrGetDbVersion(Bytes database) {
  // The head is a table of section offsets; section 5, when it is 4 bytes long, is the version.
  const uint32_t start = database.le32(5 * 4);
  return database.le32(6 * 4) - start == 4 ? database.le32(start) : 0;
}

int16_t HwrGetRamSize(uint32_t*, uint16_t) { return kHwrUnsupported; }
int16_t HwrLoadDB(Bytes, Bytes, void*, uint16_t) { return kHwrNull; }
void HwrReleaseDB(void*) {}
int16_t HwrSetRange(uint16_t, void*) { return kHwrNull; }
int16_t HwrSetRect(uint16_t, uint16_t, uint16_t, void*) { return kHwrNull; }
int16_t HwrRecogChar(uint16_t*, uint16_t, void*, uint16_t*, uint16_t, const uint16_t*, uint16_t) { return kHwrNull; }
int16_t HwrRecogText(uint16_t*, uint16_t, uint16_t, void*, uint16_t*, uint16_t, HwrCharInfo*, uint16_t*,
                     const uint16_t*, uint16_t) {
  return kHwrNull;
}
int16_t HwrStopRecog(void*) { return kHwrNoState; }
