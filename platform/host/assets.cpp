// On the host the Java object names a folder in its field `root`, and the assets are the files below it.
#include <android/asset_manager.h>
#include <android/asset_manager_jni.h>
#include <sys/stat.h>

#include <cstdio>
#include <string>

#include "base/utf8.h"

// The phone's lives as long as the Java object. This one stays: nobody says when that goes.
struct AAssetManager {
  std::string root;
};

AAssetManager* AAssetManager_fromJava(JNIEnv* env, jobject javaManager) {
  const jclass type = env->FindClass("android/content/res/AssetManager");
  const jfieldID field = env->GetFieldID(type, "root", "Ljava/lang/String;");
  env->DeleteLocalRef(type);
  const auto root = static_cast<jstring>(env->GetObjectField(javaManager, field));
  const jchar* path = root ? env->GetStringChars(root, nullptr) : nullptr;
  const size_t length = path ? static_cast<size_t>(env->GetStringLength(root)) : 0;
  AAssetManager* manager = path ? new AAssetManager{ToUtf8(path, length)} : nullptr;
  if (path) env->ReleaseStringChars(root, path);
  env->DeleteLocalRef(root);
  return manager;
}

namespace {

FILE* FileOf(AAsset* asset) { return reinterpret_cast<FILE*>(asset); }

}  // namespace

AAsset* AAssetManager_open(AAssetManager* manager, const char* path, int) {
  return reinterpret_cast<AAsset*>(std::fopen((manager->root + "/" + path).c_str(), "rb"));
}

off_t AAsset_getLength(AAsset* asset) {
  struct stat info;
  return fstat(fileno(FileOf(asset)), &info) == 0 && S_ISREG(info.st_mode) ? info.st_size : 0;
}

int AAsset_read(AAsset* asset, void* to, size_t size) {
  return static_cast<int>(std::fread(to, 1, size, FileOf(asset)));
}

void AAsset_close(AAsset* asset) { std::fclose(FileOf(asset)); }
