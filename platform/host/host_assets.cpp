// On the host the Java object names a folder in its field `root`, and the assets are the files below it.
#include <sys/stat.h>

#include <cstdio>
#include <new>
#include <string>

#include "base/utf8.h"
#include "platform/assets.h"

struct AssetManager {
  std::string root;
};

AssetManager* OpenAssetManager(JNIEnv* env, jobject javaManager) {
  if (!javaManager) return nullptr;
  const jclass type = env->GetObjectClass(javaManager);
  const jfieldID field = env->GetFieldID(type, "root", "Ljava/lang/String;");
  env->DeleteLocalRef(type);
  if (!field) {
    env->ExceptionClear();
    return nullptr;
  }
  const auto root = static_cast<jstring>(env->GetObjectField(javaManager, field));
  const jchar* path = root ? env->GetStringChars(root, nullptr) : nullptr;
  const size_t length = path ? static_cast<size_t>(env->GetStringLength(root)) : 0;
  AssetManager* manager = path ? new (std::nothrow) AssetManager{ToUtf8(path, length)} : nullptr;
  if (path) env->ReleaseStringChars(root, path);
  if (env->ExceptionCheck()) env->ExceptionClear();
  env->DeleteLocalRef(root);
  return manager;
}

void CloseAssetManager(JNIEnv*, AssetManager* manager) { delete manager; }

Asset::Asset(AssetManager* manager, const char* path)
    : file_(manager && path ? std::fopen((manager->root + "/" + path).c_str(), "rb") : nullptr) {}

Asset::~Asset() {
  if (file_) std::fclose(static_cast<FILE*>(file_));
}

size_t Asset::length() const {
  struct stat info;
  const int file = fileno(static_cast<FILE*>(file_));
  return fstat(file, &info) == 0 && S_ISREG(info.st_mode) ? static_cast<size_t>(info.st_size) : 0;
}

size_t Asset::read(void* to, size_t size) { return std::fread(to, 1, size, static_cast<FILE*>(file_)); }
