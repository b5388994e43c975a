// The Korean natives, and their answers to Java.
#include "bridge/alpha/korean.h"
#include "bridge/java_values.h"
#include "bridge/natives.h"
#include "engine/core/buffer/input_symbols.h"

// The engine takes 16-bit sizes, so only the low 16 bits of each value count.
void nativePYMKORSetSKBValue(JNIEnv*, jobject, jint width, jint height) {
  PYM_KOR_SetXMLLayoutValue(static_cast<uint16_t>(width), static_cast<uint16_t>(height));
}
jint nativePYMKORSetInputLanguage(JNIEnv*, jobject, jboolean force) {
  return static_cast<jint>(PYM_KOR_SetLanguage(force));
}
jint nativePYMKORSetInputMode(JNIEnv*, jobject, jint prediction, jboolean keypad) {
  return static_cast<jint>(PYM_KOR_SetInputMode(static_cast<uint8_t>(prediction), keypad));
}

jint nativePYMKORSearch(JNIEnv*, jobject, jchar key) {
  // A key of 0 is answered here with -1 and never reaches the engine.
  return key == 0 ? -1 : static_cast<jint>(PYM_KOR_AddOneChar(key));
}
jint nativePYMKORDelSearch(JNIEnv*, jobject) { return static_cast<jint>(PYM_KOR_ProcessBackspace()); }
jint nativePYMKORClearInput(JNIEnv*, jobject) { return static_cast<jint>(PYM_KOR_Reset()); }
jint nativePYMKORSetShift(JNIEnv*, jobject) { return static_cast<jint>(PYM_KOR_SetShift()); }
jint nativePYMKORSetUnShift(JNIEnv*, jobject) { return static_cast<jint>(PYM_KOR_SetUnShift()); }

jstring nativePYMKORGetPhrase(JNIEnv* env, jobject, jint index, jboolean listed) {
  uint16_t text[kKoreanText];
  // Starts at 0 because `text` is not initialised: if the call sets no length, Java gets the empty
  // string and no unit is read.
  uint32_t length = 0;
  // A negative index turns into a huge one, -1 into 4294967295, so a range check needs to look
  // only at the upper end.
  PYM_KOR_GetPhrase(static_cast<uint32_t>(index), text, &length, listed);
  return NewJavaText(env, text, static_cast<int32_t>(length));
}
jint nativeImPYMKORChoosePhrase(JNIEnv*, jobject, jint index) {
  return static_cast<jint>(PYM_KOR_ChoosePhrase(static_cast<uint32_t>(index)));
}
jint nativeImPYMKORGetDefaultActiveIndex(JNIEnv*, jobject) { return PYM_KOR_DefaultIndex(); }
jint nativePYMKORGetCompleteLength(JNIEnv*, jobject) { return static_cast<jint>(PYM_KOR_CompleteLength()); }
jint nativePYMKORDeletePreSyms(JNIEnv*, jobject, jint count) { return static_cast<jint>(PYM_KOR_DeletePreSyms(count)); }

jstring nativePYMKORDecodeHangul(JNIEnv* env, jobject, jstring text) {
  const JavaText hangul(env, text);
  RN5SymbWord jamo = {};
  // A failed decoding and a result without jamo look the same to Java: both are the empty string.
  // A null string is passed on as no units with length 0.
  if (PYMKORDecodeHangul(hangul.units(), hangul.length(), &jamo) != kRn5Ok) return EmptyJavaText(env);
  return NewJavaText(env, jamo.symbols, jamo.length);
}
jint nativePYMKORFillContext(JNIEnv* env, jobject, jstring context) {
  const JavaText text(env, context);
  return static_cast<jint>(PYMKORFillContext(text.units(), text.length()));
}

// ---- The user's words ----

void nativeImPYMKORFreeUdbBuf(JNIEnv*, jobject) { PYM_KOR_FreeUdbBuf(); }
// True when the image was refused, false when it was taken: the callers know it this way round.
jboolean nativeImPYMKOROpenUdbCache(JNIEnv* env, jobject, jbyteArray image, jint length) {
  // The temporary JavaBytes lives until the whole expression is evaluated, so the bytes stay valid
  // during the call and are released right after it. A null array arrives as an empty image.
  return PYM_KOR_InitUdb(JavaBytes(env, image, length).bytes()) != kRn5Ok;
}
jint nativeImPYMKORExportUDB(JNIEnv* env, jobject, jstring path) {
  // The temporary name, too, lasts just for this call. A null path, or one with a 0 in it, is
  // handed on as a null pointer.
  return static_cast<jint>(KOR_ExportUdb(JavaName(env, path).text()));
}
