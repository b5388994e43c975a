// Start and end of the predictive service, and the names of its databases.
#include <mutex>
#include <utility>

#include "bridge/alpha/alphabetic.h"
#include "bridge/alpha/korean.h"
#include "bridge/chinese/chinese.h"
#include "bridge/files/databases.h"
#include "bridge/files/files.h"
#include "bridge/java_values.h"
#include "bridge/natives.h"
#include "bridge/touch/touch_model_file.h"

// An engine that doesn't start refuses its calls; the others go on without it.
jboolean nativeImPYMInit(JNIEnv* env, jobject, jobject assets, jchar, jchar) {
  AssetManager* manager = OpenAssetManager(env, assets);
  {
    const std::lock_guard<Lock> change(assetsInUse);
    std::swap(pAssetMgr, manager);
  }
  CloseAssetManager(env, manager);
  PYM_LDB_Init();
  PYM_CHN_Init();
  PYM_ENG_Init();
  PYM_KOR_Init();
  PYM_Keylearn_Init();
  return JNI_TRUE;
}

jboolean nativeImPYMExit(JNIEnv*, jobject) {
  // First, while its engine still runs: the user's Chinese phrases are kept in memory for the next start. What is to
  // last longer, and all other words, Java has exported before.
  PYM_LDB_Exit();
  PYM_CHN_Exit();
  PYM_KOR_Exit();
  PYM_ENG_Exit();
  PYM_Keylearn_Exit();
  WaitForSaves();  // the process may be stopped now
  return JNI_TRUE;
}

void nativeImPYMInitDBNameInfo(JNIEnv*, jobject) { PYM_LDB_resetDBFileNameInfo(); }

void nativeImPYMSetDBName(JNIEnv* env, jobject, jint downloaded, jint database, jstring fileName) {
  PYM_LDB_setDBFileName(downloaded != 0, database, JavaName(env, fileName).text());
}
