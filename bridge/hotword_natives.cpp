// Answers of the hotword converter while no engine stands behind it. Java binds these natives by their exported
// names.
#include <jni.h>

#include "engine/core/symbols/status.h"

#define HOTWORD_NATIVE(name) \
  extern "C" JNIEXPORT jint JNICALL Java_com_varnok_inputmethod_dbmanager_hotword_OrbeHotwordConvert_##name

HOTWORD_NATIVE(pymHotwordInit)(JNIEnv*, jobject, jobject) { return kRn5NotInitialised; }
HOTWORD_NATIVE(pymHotwordExit)(JNIEnv*, jobject) { return kRn5NotInitialised; }
HOTWORD_NATIVE(pymHotwordSetLDBFileName)(JNIEnv*, jobject, jint, jstring) { return kRn5NotInitialised; }
HOTWORD_NATIVE(pymHotwordSetLanguage)(JNIEnv*, jobject, jstring) { return kRn5NotInitialised; }
HOTWORD_NATIVE(pymHotwordAddMdbPhrase)(JNIEnv*, jobject, jstring, jstring) { return kRn5NotInitialised; }
HOTWORD_NATIVE(pymHotwordDeletePhrase)(JNIEnv*, jobject, jstring, jint) { return kRn5NotInitialised; }
HOTWORD_NATIVE(pymHotwordExport)(JNIEnv*, jobject, jstring) { return kRn5NotInitialised; }
HOTWORD_NATIVE(pymHotwordImport)(JNIEnv*, jobject, jstring) { return kRn5NotInitialised; }
HOTWORD_NATIVE(pymHotwordReset)(JNIEnv*, jobject) { return kRn5NotInitialised; }
