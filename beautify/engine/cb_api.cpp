// Answers for the engine while it is not built: there is no engine block, and every call says so.
#include "beautify/engine/cb_api.h"

int CbInitEngine(void*) { return kCbNull; }
int CbLoadPDB(uint32_t, void*, void*) { return kCbNull; }
int CbSetStyle(uint32_t, void*) { return kCbNull; }
int CbSetStyleParam(uint32_t, uint16_t, void*) { return kCbNull; }
int CbGetStyleParam(int, uint32_t, uint16_t*, void*) { return kCbNull; }
int CbGetStyleParams(uint32_t, uint16_t*, uint32_t*, void*) { return kCbNull; }
int CbSetRect(uint32_t, uint32_t, uint32_t, void*) { return kCbNull; }
int CbSetSlantDir(uint8_t, void*) { return kCbNull; }
int CbGetSlantDir(uint8_t*, void*) { return kCbNull; }
int CbSetBeautifyMode(uint8_t, void*) { return kCbNull; }
int CbSetDistortLevel(uint8_t, void*) { return kCbNull; }
int CbSetDealLittleStrokeFlag(uint32_t, void*) { return kCbNull; }
int CbBeautifyHwr(uint16_t*, int, void*, uint16_t*, uint32_t*) { return kCbNull; }
