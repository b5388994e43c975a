#include <android/asset_manager.h>
#include <android/asset_manager_jni.h>

#include <new>

#include "platform/assets.h"

// The native manager lives as long as the Java object, which the global reference keeps.
struct AssetManager {
  AAssetManager* native;
  jobject javaManager;
};

namespace {

// Java may send any object where a native takes one. The phone would read it as a manager all the same.
bool IsManager(JNIEnv* env, jobject object) {
  const jclass type = env->FindClass("android/content/res/AssetManager");
  const bool is = type && object && env->IsInstanceOf(object, type);
  env->DeleteLocalRef(type);
  return is;
}

}  // namespace

AssetManager* OpenAssetManager(JNIEnv* env, jobject javaManager) {
  AAssetManager* native = IsManager(env, javaManager) ? AAssetManager_fromJava(env, javaManager) : nullptr;
  if (!native) return nullptr;
  auto* manager = new (std::nothrow) AssetManager{native, nullptr};
  if (manager) manager->javaManager = env->NewGlobalRef(javaManager);
  return manager;
}

void CloseAssetManager(JNIEnv* env, AssetManager* manager) {
  if (!manager) return;
  env->DeleteGlobalRef(manager->javaManager);
  delete manager;
}

Asset::Asset(AssetManager* manager, const char* path)
    : file_(manager && path ? AAssetManager_open(manager->native, path, AASSET_MODE_BUFFER) : nullptr) {}

Asset::~Asset() {
  if (file_) AAsset_close(static_cast<AAsset*>(file_));
}

size_t Asset::length() const {
  const off_t length = AAsset_getLength(static_cast<AAsset*>(file_));
  return length > 0 ? static_cast<size_t>(length) : 0;
}

size_t Asset::read(void* to, size_t size) {
  size_t done = 0;
  while (done < size) {
    const int got = AAsset_read(static_cast<AAsset*>(file_), static_cast<char*>(to) + done, size - done);
    if (got <= 0) break;
    done += static_cast<size_t>(got);
  }
  return done;
}
