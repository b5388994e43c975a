// The keyboard as Java draws it, and the finger on it.
#include "bridge/files/files.h"
#include "bridge/java_values.h"
#include "bridge/natives.h"
#include "bridge/touch/trace_keyboard.h"

namespace {

KeyRectangle Rectangle(jint left, jint top, jint right, jint bottom) {
  return {static_cast<uint16_t>(left), static_cast<uint16_t>(top), static_cast<uint16_t>(right),
          static_cast<uint16_t>(bottom)};
}

}  // namespace

void nativeResetTracePoint(JNIEnv*, jobject) { resetTracePoint(); }
jboolean nativeAddTracePoint(JNIEnv*, jobject, jint x, jint y) { return addTracePoint(x, y); }
jint nativeProcessTrace(JNIEnv*, jobject) { return static_cast<jint>(ProcessTrace()); }
jint nativeProcessTap(JNIEnv*, jobject, jint x, jint y) {
  return static_cast<jint>(ProcessTap(static_cast<uint32_t>(x), static_cast<uint32_t>(y)));
}
jint nativeGetTapKeyIndex(JNIEnv*, jobject, jint x, jint y) {
  return getTapKeyIndex(static_cast<uint32_t>(x), static_cast<uint32_t>(y));
}

jint nativeAddKDBKey(JNIEnv* env, jobject, jint left, jint top, jint right, jint bottom, jstring characters,
                     jint type) {
  const JavaText text(env, characters);
  return static_cast<jint>(
      addKDBKey(Rectangle(left, top, right, bottom), text.units(), text.length(), static_cast<uint32_t>(type)));
}

jint nativeAddKDBKeyChar(JNIEnv*, jobject, jint left, jint top, jint right, jint bottom, jchar character, jint type) {
  return static_cast<jint>(addKDBKey(Rectangle(left, top, right, bottom), &character, 1, static_cast<uint32_t>(type)));
}

jint nativeAddKDBKeySequence(JNIEnv* env, jobject, jint left, jint top, jint right, jint bottom, jintArray characters,
                             jint type) {
  const size_t count = characters ? static_cast<size_t>(env->GetArrayLength(characters)) : 0;
  const HeapBlock copy = NewBlock(count * sizeof(uint16_t));
  if (!copy) return static_cast<jint>(kRn5Failed);
  uint16_t* units = reinterpret_cast<uint16_t*>(copy.get());
  CopyLow16(env, characters, count, units);
  return static_cast<jint>(
      addKDBKey(Rectangle(left, top, right, bottom), units, static_cast<uint32_t>(count), static_cast<uint32_t>(type)));
}

void nativeImPYMResetKDBInfo(JNIEnv*, jobject) { keyboardInfoInit(); }
jint nativeITraceKDBInit(JNIEnv*, jobject) { return static_cast<jint>(InitTraceKdb()); }
void nativeKeylearnSetRegional(JNIEnv*, jobject, jboolean regional) { setRegionalKeyboard(regional); }
