// On the host the phone's files lie below the folder that the variable ORBE_DEVICE_ROOT names.
#include <cstdlib>

#include "platform/device_paths.h"

std::string DevicePath(const char* absolutePath) {
  const char* root = std::getenv("ORBE_DEVICE_ROOT");
  return std::string(root ? root : "") + absolutePath;
}
