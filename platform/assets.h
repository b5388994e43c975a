// The files that ship inside the application.
//
// Java grants access to them with an object. A manager made from it keeps that object alive, so it can be
// used after the call that brought it.
#pragma once

#include <jni.h>

#include <cstddef>

struct AssetManager;

// Null when the object isn't one that grants access.
AssetManager* OpenAssetManager(JNIEnv* env, jobject javaManager);
// Null is ignored.
void CloseAssetManager(JNIEnv* env, AssetManager* manager);

// One open file, closed when it goes out of scope.
class Asset {
 public:
  Asset(AssetManager* manager, const char* path);
  ~Asset();
  Asset(const Asset&) = delete;
  Asset& operator=(const Asset&) = delete;

  // False when there is no such file.
  explicit operator bool() const { return file_ != nullptr; }
  size_t length() const;
  // Returns how many bytes came.
  size_t read(void* to, size_t size);

 private:
  void* file_;
};
