#include "bridge/files.h"

#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <cstdio>
#include <cstring>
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

// Closes the file, which may be null.
bool WriteAndClose(FILE* file, Bytes bytes) {
  if (!file) return false;
  const bool written = std::fwrite(bytes.data(), 1, bytes.size(), file) == bytes.size() && std::fflush(file) == 0 &&
                       (fsync(fileno(file)) == 0 || errno == EINVAL);  // not every file has a disk under it
  return std::fclose(file) == 0 && written;
}

// A folder without permission, or a name that leaves none for another. Where only room is missing, writing in place
// would empty the file that is there.
bool NothingMayStandBeside(int error) { return error == EACCES || error == EPERM || error == ENAMETOOLONG; }

}  // namespace

Image CopyOf(Bytes bytes) {
  HeapBlock data = NewBlock(bytes.size());
  if (!data) return {};
  if (!bytes.empty()) std::memcpy(data.get(), bytes.data(), bytes.size());
  return {std::move(data), bytes.size()};
}

bool WriteFile(const char* path, Bytes bytes) {
  struct stat info;
  const bool replaceable = lstat(path, &info) != 0 || S_ISREG(info.st_mode);
  const std::string beside = std::string(path) + ".new";
  FILE* file = replaceable ? std::fopen(beside.c_str(), "wb") : nullptr;
  if (!file) return (!replaceable || NothingMayStandBeside(errno)) && WriteAndClose(std::fopen(path, "wb"), bytes);
  if (WriteAndClose(file, bytes) && std::rename(beside.c_str(), path) == 0) return true;
  std::remove(beside.c_str());
  return false;
}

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
