#include "bridge/files/files.h"

#include <fcntl.h>
#include <limits.h>
#include <pthread.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <cerrno>
#include <cstdio>
#include <cstring>
#include <mutex>
#include <string>
#include <utility>

AssetManager* pAssetMgr;
Lock assetsInUse;
Lock typingCalls;

namespace {

// Files are written one after another, in the order of the calls that save them.
std::atomic<uint32_t> savesBegun{0};
uint32_t savesDone = 0;
pthread_mutex_t doneLock = PTHREAD_MUTEX_INITIALIZER;
pthread_cond_t oneMoreDone = PTHREAD_COND_INITIALIZER;

void WaitForSavesBefore(uint32_t turn) {
  pthread_mutex_lock(&doneLock);
  while (static_cast<int32_t>(turn - savesDone) > 0) pthread_cond_wait(&oneMoreDone, &doneLock);
  pthread_mutex_unlock(&doneLock);
}

void EndSave() {
  pthread_mutex_lock(&doneLock);
  ++savesDone;
  pthread_cond_broadcast(&oneMoreDone);
  pthread_mutex_unlock(&doneLock);
}

// No database comes near it. Of a file that somebody lengthened nothing is read.
constexpr size_t kLongestImage = size_t{256} << 20;

// `read(to, size)` returns how many bytes came.
template <typename Read>
bool ReadWhole(size_t length, Read read, Image* image) {
  if (length == 0 || length > kLongestImage) return false;
  HeapBlock data = NewBlock(length);
  if (!data) return false;
  const size_t got = read(data.get(), length);
  if (got == 0) return false;
  *image = {std::move(data), got};
  return true;
}

// Where a file is, or will be, that a link leads to.
std::string FollowLinks(std::string path) {
  constexpr int kMostLinks = 40;
  char target[PATH_MAX];
  for (int i = 0; i < kMostLinks; ++i) {
    const ssize_t length = readlink(path.c_str(), target, sizeof(target));
    if (length <= 0) break;
    const size_t name = target[0] == '/' ? 0 : path.rfind('/') + 1;
    path.replace(name, path.npos, target, static_cast<size_t>(length));
  }
  return path;
}

bool WriteAll(int file, Bytes bytes) {
  while (!bytes.empty()) {
    const ssize_t written = write(file, bytes.data(), bytes.size());
    if (written < 0 && errno == EINTR) continue;
    if (written <= 0) return false;
    bytes = bytes.from(static_cast<size_t>(written));
  }
  return true;
}

// Writes over what a file has. What goes beyond that comes first: if there is no room for it, the old bytes stand.
bool WriteOver(int file, Bytes bytes) {
  struct stat info;
  if (fstat(file, &info) != 0) return false;
  if (!S_ISREG(info.st_mode)) return WriteAll(file, bytes);
  const size_t present = static_cast<size_t>(info.st_size);
  const size_t over = std::min(present, bytes.size());
  const bool written = lseek(file, static_cast<off_t>(over), SEEK_SET) >= 0 && WriteAll(file, bytes.from(over)) &&
                       lseek(file, 0, SEEK_SET) == 0 && WriteAll(file, bytes.part(0, over));
  return ftruncate(file, static_cast<off_t>(written ? bytes.size() : present)) == 0 && written;
}

bool WriteAndClose(int file, Bytes bytes) {
  const bool written =
      file >= 0 && WriteOver(file, bytes) && (fsync(file) == 0 || errno == EINVAL);  // not every file has a disk
  return file >= 0 && close(file) == 0 && written;
}

// What it has stays, until something is written.
int OpenForWriting(const char* path, int flags = 0) { return open(path, O_WRONLY | O_CREAT | O_CLOEXEC | flags, 0666); }

// What a process left there that was stopped in the middle goes first: it may be closed to writing, as the old file is.
int CreateBeside(const std::string& path) {
  if (unlink(path.c_str()) != 0 && errno != ENOENT) return -1;
  return OpenForWriting(path.c_str(), O_EXCL);
}

// A folder without permission, or a name that leaves none for another.
bool NothingMayStandBeside(int error) { return error == EACCES || error == EPERM || error == ENAMETOOLONG; }

// A device is no file, and some links of the system lead to a file that has no name.
bool MayBeReplaced(const char* path, const std::string& target) {
  struct stat named;
  struct stat found;
  if (stat(path, &named) != 0) return true;  // there is nothing yet
  return S_ISREG(named.st_mode) && stat(target.c_str(), &found) == 0 && found.st_dev == named.st_dev &&
         found.st_ino == named.st_ino;
}

// The new file is open to the same as the old one, and belongs to the same if the system lets us give it away.
void TakeAccess(int file, const std::string& target) {
  struct stat old;
  if (stat(target.c_str(), &old) != 0) return;  // there is nothing yet
  const bool given = fchown(file, old.st_uid, old.st_gid) == 0;
  fchmod(file, old.st_mode & (given ? 07777 : 0777));
}

}  // namespace

Image CopyOf(Bytes bytes) {
  HeapBlock data = NewBlock(bytes.size());
  if (!data) return {};
  if (!bytes.empty()) std::memcpy(data.get(), bytes.data(), bytes.size());
  return {std::move(data), bytes.size()};
}

bool WriteFile(const char* path, Bytes bytes) {
  const std::string target = FollowLinks(path);
  const bool replaceable = MayBeReplaced(path, target);
  const std::string beside = target + ".new";
  const int file = replaceable ? CreateBeside(beside) : -1;
  if (file < 0) return (!replaceable || NothingMayStandBeside(errno)) && WriteAndClose(OpenForWriting(path), bytes);
  TakeAccess(file, target);
  if (WriteAndClose(file, bytes) && std::rename(beside.c_str(), target.c_str()) == 0) return true;
  std::remove(beside.c_str());
  return false;
}

RN5Status SaveFile(Lock& service, const char* path, const Gather& gather) {
  if (!path) return kRn5Failed;
  std::string bytes;
  uint32_t turn;
  {
    const std::lock_guard<Lock> call(service);
    const RN5Status status = gather(&bytes);
    if (status != kRn5Ok || bytes.empty()) return status;
    turn = savesBegun++;  // before the next call can save
  }
  WaitForSavesBefore(turn);
  const bool written = WriteFile(path, Bytes(bytes.data(), bytes.size()));
  EndSave();
  return written ? kRn5Ok : kRn5Failed;
}

void WaitForSaves() { WaitForSavesBefore(savesBegun); }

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
