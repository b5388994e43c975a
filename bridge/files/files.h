// Databases and models as images in memory, read whole from a file or from the application's assets.
#pragma once

#include <cstdint>
#include <cstdlib>
#include <functional>
#include <memory>
#include <string>

#include "base/bytes.h"
#include "bridge/files/lasting.h"
#include "engine/core/symbols/status.h"
#include "platform/assets.h"

struct FreeBlock {
  void operator()(void* block) const { std::free(block); }
};
using HeapBlock = std::unique_ptr<uint8_t[], FreeBlock>;

// Zeroed; null when there is no memory for it.
inline HeapBlock NewBlock(size_t size) { return HeapBlock(static_cast<uint8_t*>(std::calloc(size ? size : 1, 1))); }

struct Image {
  HeapBlock data;
  size_t size = 0;

  Bytes bytes() const { return Bytes(data.get(), size); }
};

// Empty when there is no memory for it.
Image CopyOf(Bytes bytes);

// Both leave the image as it was when they fail. A file without bytes counts as missing.
bool ReadDataFromFile(const char* path, Image* image);
// The asset's path is the folder, when there is one, followed by the name.
bool ReadDataFromAsset(AssetManager* manager, const char* folder, const char* name, Image* image);

// Writes a whole file. Whoever stops the process in the middle finds the old one, unless its folder takes no second one
// beside it: then it is written over.
bool WriteFile(const char* path, Bytes bytes);

// Held while a call of the typing service runs. A Java method that such a call uses may itself call the service.
extern Lock typingCalls;

// Writes a file with the bytes that `gather` hands over; without any there is nothing to write. The lock of the service
// is held while they are gathered. Then others go on, for a disk may take long: only the next save waits, so that the
// newer file stays.
using Gather = std::function<RN5Status(std::string* bytes)>;
RN5Status SaveFile(Lock& service, const char* path, const Gather& gather);
// For a call that needs all of them on the disk.
void WaitForSaves();

// The assets as the typing service brought them at its last start. Handwriting reads its databases through them, too,
// and holds the lock meanwhile: that service may start again.
extern AssetManager* pAssetMgr;
extern Lock assetsInUse;
