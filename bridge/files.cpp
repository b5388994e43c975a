#include "bridge/files.h"

#include <sys/stat.h>

#include <cstdio>
#include <string>
#include <utility>

AssetManager* pAssetMgr = nullptr;

namespace {

// `read(to, size)` returns how many bytes came.
template <typename Read>
bool ReadWhole(size_t length, Read read, Image* image) {
  if (length == 0) return false;
  HeapBlock data = NewBlock(length);
  if (!data) return false;
  const size_t got = read(data.get(), length);
  if (got == 0) return false;
  *image = {std::move(data), got};
  return true;
}

}  // namespace

bool ReadDataFromFile(const char* path, Image* image) {
  FILE* file = path ? std::fopen(path, "rb") : nullptr;
  if (!file) return false;
  // A folder can be opened too, and claims a length beyond all memory.
  struct stat info;
  const size_t length =
      fstat(fileno(file), &info) == 0 && S_ISREG(info.st_mode) ? static_cast<size_t>(info.st_size) : 0;
  const bool done = ReadWhole(
      length, [&](uint8_t* to, size_t size) { return std::fread(to, 1, size, file); }, image);
  std::fclose(file);
  return done;
}

bool ReadDataFromAsset(AssetManager* manager, const char* folder, const char* name, Image* image) {
  if (!manager || !name) return false;
  Asset asset(manager, (std::string(folder ? folder : "") + name).c_str());
  return asset && ReadWhole(
                      asset.length(), [&](uint8_t* to, size_t size) { return asset.read(to, size); }, image);
}
