// The alphabetic natives, and their answers to Java.
#include "bridge/alpha/alphabetic.h"
#include "bridge/java_values.h"
#include "bridge/natives.h"
#include "engine/alpha/records/engine.h"
#include "engine/core/symbols/status.h"

jstring nativePYMAWGetPhrase(JNIEnv* env, jobject, jint index) {
  const RN5AWCandWord* word = nullptr;
  PYM_ENG_GetPhrase(static_cast<uint32_t>(index), &word);
  return word ? NewJavaText(env, word->symbols, word->wordLen) : EmptyJavaText(env);
}

void nativePYMAWGetPhraseInfo(JNIEnv* env, jobject, jint index, jobject detail) {
  const RN5AWCandWord* word = nullptr;
  PYM_ENG_GetPhrase(static_cast<uint32_t>(index), &word);
  if (word) return SetCandidateDetail(env, detail, word->symbols, word->wordLen, word->sourceTag);
  SetCandidateDetail(env, detail, nullptr, 0, 0);
}

jint nativePYMAWSearch(JNIEnv*, jobject, jchar key) {
  return key == 0 ? -1 : static_cast<jint>(PYM_ENG_AddOneChar(key));
}
jint nativePYMAWDelSearch(JNIEnv*, jobject) { return static_cast<jint>(PYM_ENG_ProcessBackspace()); }
jint nativePYMAWClearInput(JNIEnv*, jobject) { return static_cast<jint>(PYM_ENG_Reset()); }
void nativeImPYMAWReset(JNIEnv*, jobject) { PYM_ENG_Reset(); }
jint nativePYMAWGetNumSymbs(JNIEnv*, jobject) { return PYM_ENG_Input()->count; }
jint nativeImPYMAWChoosePhrase(JNIEnv*, jobject, jint index) {
  return static_cast<jint>(PYM_ENG_ChoosePhrase(static_cast<uint32_t>(index)));
}
jint nativeImPYMAWGetDefaultActiveIndex(JNIEnv*, jobject) { return PYM_ENG_DefaultIndex(); }

jint nativePYMAWSetShift(JNIEnv*, jobject) { return static_cast<jint>(RN5SetShift(PYM_ENG_Input())); }
jint nativePYMAWSetUnShift(JNIEnv*, jobject) { return static_cast<jint>(RN5SetUnShift(PYM_ENG_Input())); }
jint nativePYMAWSetCapsLock(JNIEnv*, jobject) { return static_cast<jint>(RN5SetCapsLock(PYM_ENG_Input())); }
jint nativePYMAWSetShiftMode(JNIEnv*, jobject, jint mode) {
  return static_cast<jint>(PYM_ENG_PostShift(static_cast<uint32_t>(mode)));
}

jint nativePYMAWSetInputLanguage(JNIEnv*, jobject, jboolean force) {
  return static_cast<jint>(PYM_ENG_SetLanguage(force));
}
jint nativePYMAWSetInputMode(JNIEnv*, jobject, jint mode, jboolean keypad) {
  return static_cast<jint>(PYM_ENG_SetInputMode(static_cast<uint32_t>(mode), keypad));
}
void nativePYMAWSetSKBValue(JNIEnv*, jobject, jint width, jint height) {
  PYM_ENG_SetXMLLayoutValue(static_cast<uint16_t>(width), static_cast<uint16_t>(height));
}

// ---- The user's words ----

jboolean nativePYMAWDelUDBPhrase(JNIEnv*, jobject, jint index) {
  return PYM_ENG_DelUDBPhrase(static_cast<uint32_t>(index)) == kRn5Ok;
}
jboolean nativeImPYMAWLoadExportUdb(JNIEnv* env, jobject, jbyteArray image, jint length) {
  return PYM_ENG_Load_ExportUdb(JavaBytes(env, image, length).bytes());
}
jint nativeImPYMAWExportUDBToFile(JNIEnv* env, jobject, jstring path) {
  return static_cast<jint>(ENG_ExportUdbToFile(JavaName(env, path).text()));
}
