// The phone's assets, as far as they are used here.
#pragma once

#include <sys/types.h>

#include <cstddef>

struct AAssetManager;
struct AAsset;

enum { AASSET_MODE_BUFFER };

extern "C" {
AAsset* AAssetManager_open(AAssetManager* manager, const char* path, int mode);
off_t AAsset_getLength(AAsset* asset);
int AAsset_read(AAsset* asset, void* to, size_t size);
void AAsset_close(AAsset* asset);
}
