// Start and end of the predictive service, and the names of its databases.
#include "bridge/files.h"
#include "bridge/natives.h"

jboolean nativeImPYMInit(JNIEnv* env, jobject, jobject assets, jchar, jchar) {
  AssetManager* const previous = pAssetMgr;
  pAssetMgr = OpenAssetManager(env, assets);
  CloseAssetManager(env, previous);
  return JNI_TRUE;
}

jboolean nativeImPYMExit(JNIEnv*, jobject) { return JNI_TRUE; }

void nativeImPYMInitDBNameInfo(JNIEnv*, jobject) {}
void nativeImPYMSetDBName(JNIEnv*, jobject, jint, jint, jstring) {}
