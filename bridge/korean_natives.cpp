// Answers of the Korean natives while no engine stands behind them: every call is refused.
#include "bridge/java_values.h"
#include "bridge/natives.h"
#include "engine/core/symbols/status.h"

void nativePYMKORSetSKBValue(JNIEnv*, jobject, jint, jint) {}
void nativeImPYMKORFreeUdbBuf(JNIEnv*, jobject) {}
jboolean nativeImPYMKOROpenUdbCache(JNIEnv*, jobject, jbyteArray, jint) { return JNI_FALSE; }
jint nativeImPYMKORExportUDB(JNIEnv*, jobject, jstring) { return kRn5NotInitialised; }
jint nativePYMKORSetInputLanguage(JNIEnv*, jobject, jboolean) { return kRn5NotInitialised; }
jint nativePYMKORSetInputMode(JNIEnv*, jobject, jint, jboolean) { return kRn5NotInitialised; }
jint nativePYMKORSearch(JNIEnv*, jobject, jchar) { return kRn5NotInitialised; }
jstring nativePYMKORGetPhrase(JNIEnv* env, jobject, jint, jboolean) { return EmptyJavaText(env); }
jint nativeImPYMKORChoosePhrase(JNIEnv*, jobject, jint) { return kRn5NotInitialised; }
jint nativePYMKORClearInput(JNIEnv*, jobject) { return kRn5NotInitialised; }
jint nativePYMKORDelSearch(JNIEnv*, jobject) { return kRn5NotInitialised; }
jint nativePYMKORGetCompleteLength(JNIEnv*, jobject) { return 0; }
jint nativePYMKORDeletePreSyms(JNIEnv*, jobject, jint) { return kRn5NotInitialised; }
jint nativePYMKORSetShift(JNIEnv*, jobject) { return kRn5NotInitialised; }
jint nativePYMKORSetUnShift(JNIEnv*, jobject) { return kRn5NotInitialised; }
jint nativeImPYMKORGetDefaultActiveIndex(JNIEnv*, jobject) { return 0; }
jstring nativePYMKORDecodeHangul(JNIEnv* env, jobject, jstring) { return EmptyJavaText(env); }
jint nativePYMKORFillContext(JNIEnv*, jobject, jstring) { return kRn5NotInitialised; }
