// The version texts that the settings page shows. Java binds these natives by their exported names.
#include <jni.h>

#include <cstdio>

#include "handwriting/front/hwr_api.h"

extern "C" {

JNIEXPORT jstring JNICALL Java_com_varnok_inputmethod_setting_OrbeVersionInfo_nativeGetLastBuiltTime(JNIEnv* env,
                                                                                                     jobject) {
  return env->NewStringUTF(__DATE__ " " __TIME__);
}

JNIEXPORT jstring JNICALL Java_com_varnok_inputmethod_setting_OrbeVersionInfo_nativeGetPymVersion(JNIEnv* env,
                                                                                                  jobject) {
  return env->NewStringUTF("9.7.2.0");
}

JNIEXPORT jstring JNICALL Java_com_varnok_inputmethod_setting_OrbeVersionInfo_nativeGetHwVersion(JNIEnv* env, jobject) {
  const uint32_t version = HwrGetVersion();
  if (version == 0) return env->NewStringUTF("2.0.4");
  char text[12];
  std::snprintf(text, sizeof(text), "%u", version);
  return env->NewStringUTF(text);
}

}  // extern "C"
