#include "platform/device_paths.h"

#include <cstdlib>

std::string DevicePath(const char* absolutePath) {
#ifndef __ANDROID__
  // Elsewhere the phone's files lie below a folder.
  if (const char* root = std::getenv("ORBE_DEVICE_ROOT")) return std::string(root) + absolutePath;
#endif
  return absolutePath;
}
