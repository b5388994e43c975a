// Answers of the trace natives while no engine stands behind them: every call is refused.
#include "bridge/natives.h"
#include "engine/core/symbols/status.h"

void nativeResetTracePoint(JNIEnv*, jobject) {}
jboolean nativeAddTracePoint(JNIEnv*, jobject, jint, jint) { return JNI_FALSE; }
jint nativeProcessTrace(JNIEnv*, jobject) { return kRn5NotInitialised; }
jint nativeProcessTap(JNIEnv*, jobject, jint, jint) { return kRn5NotInitialised; }
jint nativeGetTapKeyIndex(JNIEnv*, jobject, jint, jint) { return -1; }
jint nativeAddKDBKey(JNIEnv*, jobject, jint, jint, jint, jint, jstring, jint) { return kRn5NotInitialised; }
jint nativeAddKDBKeyChar(JNIEnv*, jobject, jint, jint, jint, jint, jchar, jint) { return kRn5NotInitialised; }
jint nativeAddKDBKeySequence(JNIEnv*, jobject, jint, jint, jint, jint, jintArray, jint) { return kRn5NotInitialised; }
void nativeImPYMResetKDBInfo(JNIEnv*, jobject) {}
jint nativeITraceKDBInit(JNIEnv*, jobject) { return kRn5NotInitialised; }
void nativeKeylearnSetRegional(JNIEnv*, jobject, jboolean) {}
