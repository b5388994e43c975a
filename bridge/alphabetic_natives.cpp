// Answers of the alphabetic natives while no engine stands behind them: every call is refused.
#include "bridge/java_values.h"
#include "bridge/natives.h"
#include "engine/core/status.h"

jstring nativePYMAWGetPhrase(JNIEnv* env, jobject, jint) { return EmptyJavaText(env); }
void nativePYMAWGetPhraseInfo(JNIEnv* env, jobject, jint, jobject detail) {
  SetCandidateDetail(env, detail, nullptr, 0, 0);
}
jboolean nativePYMAWDelUDBPhrase(JNIEnv*, jobject, jint) { return JNI_FALSE; }
jint nativePYMAWSearch(JNIEnv*, jobject, jchar) { return kRn5NotInitialised; }
jint nativePYMAWClearInput(JNIEnv*, jobject) { return kRn5NotInitialised; }
jint nativePYMAWDelSearch(JNIEnv*, jobject) { return kRn5NotInitialised; }
jint nativePYMAWGetNumSymbs(JNIEnv*, jobject) { return 0; }
jint nativePYMAWSetShift(JNIEnv*, jobject) { return kRn5NotInitialised; }
jint nativePYMAWSetUnShift(JNIEnv*, jobject) { return kRn5NotInitialised; }
jint nativePYMAWSetShiftMode(JNIEnv*, jobject, jint) { return kRn5NotInitialised; }
jint nativePYMAWSetCapsLock(JNIEnv*, jobject) { return kRn5NotInitialised; }
jint nativePYMAWSetInputLanguage(JNIEnv*, jobject, jboolean) { return kRn5NotInitialised; }
jint nativePYMAWSetInputMode(JNIEnv*, jobject, jint, jboolean) { return kRn5NotInitialised; }
void nativePYMAWSetSKBValue(JNIEnv*, jobject, jint, jint) {}
void nativeImPYMAWReset(JNIEnv*, jobject) {}
jint nativeImPYMAWChoosePhrase(JNIEnv*, jobject, jint) { return kRn5NotInitialised; }
jint nativeImPYMAWGetDefaultActiveIndex(JNIEnv*, jobject) { return 0; }
jboolean nativeImPYMAWLoadExportUdb(JNIEnv*, jobject, jbyteArray, jint) { return JNI_FALSE; }
jint nativeImPYMAWExportUDBToFile(JNIEnv*, jobject, jstring) { return kRn5NotInitialised; }
