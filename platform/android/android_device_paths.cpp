#include "platform/device_paths.h"

std::string DevicePath(const char* absolutePath) { return absolutePath; }
