// Files that lie at a fixed place of the phone.
#pragma once

#include <string>

// Where the file with this absolute path of the phone is found.
std::string DevicePath(const char* absolutePath);
