// Answers of the Chinese natives while no engine stands behind them: every call is refused.
#include "bridge/java_values.h"
#include "bridge/natives.h"
#include "engine/core/status.h"

void nativeImPYMCHNReset(JNIEnv*, jobject) {}
void nativeImPYMCHNLoadLDBNum(JNIEnv*, jobject, jint, jboolean) {}
void nativeImPYMCHNSetSentenceApprox(JNIEnv*, jobject, jboolean) {}
jint nativeImPYMCHNSetInputMode(JNIEnv*, jobject, jint, jboolean) { return kRn5NotInitialised; }
void nativeImPYMCHNSetSKBValue(JNIEnv*, jobject, jint, jint) {}
jint nativeImPYMCHNAddOneChar(JNIEnv*, jobject, jchar) { return kRn5NotInitialised; }
jint nativeImPYMCHNProcessBackspace(JNIEnv*, jobject) { return 0; }
jstring nativeImPYMCHNGetSpell(JNIEnv* env, jobject) { return EmptyJavaText(env); }
jstring nativeImPYMCHNGetDoublePYLastInitial(JNIEnv* env, jobject) { return EmptyJavaText(env); }
void nativeImPYMCHNSetDoublePYSolutiion(JNIEnv*, jobject, jint) {}
jint nativeImPYMCHNGetPrefixCount(JNIEnv*, jobject) { return 0; }
jstring nativeImPYMCHNGetPrefix(JNIEnv* env, jobject, jint) { return EmptyJavaText(env); }
jint nativeImPYMCHNSetActivePrefix(JNIEnv*, jobject, jint) { return kRn5NotInitialised; }
jboolean nativeImPYMCHNHasBilingualPrefix(JNIEnv*, jobject) { return JNI_FALSE; }
jstring nativeImPYMCHNGetPhrase(JNIEnv* env, jobject, jint) { return EmptyJavaText(env); }
jint nativeImPYMCHNChoosePhrase(JNIEnv*, jobject, jint) { return kRn5NotInitialised; }
jstring nativeImPYMCHNGetRefinedSpell(JNIEnv* env, jobject) { return EmptyJavaText(env); }
jint nativeImPYMCHNPreparePrediction(JNIEnv*, jobject, jstring) { return kRn5NotInitialised; }
jint nativeImPYMCHNPYEnableMohuPairs(JNIEnv*, jobject, jint) { return kRn5NotInitialised; }
jint nativeImPYMCHNSTREnableComponent(JNIEnv*, jobject, jboolean) { return kRn5NotInitialised; }
jint nativeImPYMCHNEnableErrorCorrect(JNIEnv*, jobject, jboolean) { return kRn5NotInitialised; }
jint nativeImPYMCHNSetMdbPriorityHigh(JNIEnv*, jobject, jboolean) { return kRn5NotInitialised; }
jint nativeImPYMCHNEnableFullSentence(JNIEnv*, jobject, jboolean) { return kRn5NotInitialised; }
jint nativeImPYMCHNEnableBilingual(JNIEnv*, jobject, jboolean) { return kRn5NotInitialised; }
jint nativeImPYMCHNEnableCommonChar(JNIEnv*, jobject, jboolean) { return kRn5NotInitialised; }
void nativeImPYMCHNFreeUdbBuf(JNIEnv*, jobject) {}
jboolean nativeImPYMCHNOpenUdbCache(JNIEnv*, jobject, jint, jbyteArray, jint) { return JNI_FALSE; }
jboolean nativeImPYMCHNLoadExportUdb(JNIEnv*, jobject, jint, jbyteArray, jint) { return JNI_FALSE; }
jint nativeImPYMCHNExportUDB(JNIEnv*, jobject, jint, jstring) { return kRn5NotInitialised; }
void nativeImPYMCHNGetPhraseInfo(JNIEnv* env, jobject, jint, jobject detail) {
  SetCandidateDetail(env, detail, nullptr, 0, 0);
}
jstring nativeImPYMCHNGetSpelling(JNIEnv* env, jobject, jchar, jbyte) { return EmptyJavaText(env); }
jstring nativeImPYMCHNSimplifiedToTraditional(JNIEnv* env, jobject, jchar, jbyte) { return EmptyJavaText(env); }
jstring nativeImPYMCHNTraditionalToSimplified(JNIEnv* env, jobject, jchar, jbyte) { return EmptyJavaText(env); }
jboolean nativeImPYMCHNDelUDBPhrase(JNIEnv*, jobject, jint) { return JNI_FALSE; }
jint nativeImPYMCHNGetSelectionLength(JNIEnv*, jobject) { return 0; }
jint nativeImPYMAddMdb(JNIEnv*, jobject, jstring, jstring) { return kRn5NotInitialised; }
jint nativeImPYMDeleteMdb(JNIEnv*, jobject, jstring) { return kRn5NotInitialised; }
jint nativeImPYMImportMdb(JNIEnv*, jobject, jstring) { return kRn5NotInitialised; }
jint nativeImPYMExportMdb(JNIEnv*, jobject, jstring) { return kRn5NotInitialised; }
jint nativeImPYMResetMdb(JNIEnv*, jobject) { return kRn5NotInitialised; }
jint nativeImPYMCHNEnableCDB(JNIEnv*, jobject, jint, jint, jstring, jstring, jboolean) { return kRn5NotInitialised; }
