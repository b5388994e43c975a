/*
 * Moves strings and arrays between Java and the engines. JavaText and JavaBytes borrow the
 * elements and give them back in their destructors, so their pointers are good only while the
 * object lives; JavaName keeps a UTF-8 copy of its own. The array copies hold the array critically
 * for one short pass, in which no other JNI call may be made. When Java can't hand out memory, the
 * exception is cleared on the spot, because a pending one forbids most further JNI calls.
 */
#include "bridge/java_values.h"

#include <algorithm>

#include "base/utf8.h"

void ClearException(JNIEnv* env) {
  if (env->ExceptionCheck()) env->ExceptionClear();
}

size_t UsableLength(JNIEnv* env, jarray array, jint sentLength) {
  return array && sentLength > 0 ? static_cast<size_t>(std::min(sentLength, env->GetArrayLength(array))) : 0;
}

size_t UsablePoints(JNIEnv* env, jintArray ink, jint sentCount) {
  // An odd last element belongs to no point: 7 ints hold 3 points, even if Java sent 5.
  return ink && sentCount > 0 ? static_cast<size_t>(std::min(sentCount, env->GetArrayLength(ink) / 2)) : 0;
}

JavaText::JavaText(JNIEnv* env, jstring text)
    : env_(env), text_(text), units_(text ? env->GetStringChars(text, nullptr) : nullptr), length_(0) {
  if (units_) {
    length_ = static_cast<uint32_t>(env->GetStringLength(text));
  } else {
    ClearException(env);
  }
}

JavaText::~JavaText() {
  if (units_) env_->ReleaseStringChars(text_, units_);
}

JavaName::JavaName(JNIEnv* env, jstring name) {
  const JavaText units(env, name);
  text_ = ToUtf8(units.units(), units.length());
  // Cut at the 0, "a\0b" would silently name the file "a".
  there_ = units && text_.find('\0') == text_.npos;
}

JavaBytes::JavaBytes(JNIEnv* env, jbyteArray array, jint sentLength)
    : env_(env), array_(array), bytes_(nullptr), length_(UsableLength(env, array, sentLength)) {
  if (length_ == 0) return;
  bytes_ = env->GetByteArrayElements(array, nullptr);
  if (!bytes_) ClearException(env);
}

JavaBytes::~JavaBytes() {
  // JNI_ABORT frees the elements without copying them back, as nothing was changed.
  if (bytes_) env_->ReleaseByteArrayElements(array_, bytes_, JNI_ABORT);
}

void CopyLow16(JNIEnv* env, jintArray from, size_t count, uint16_t* to) {
  if (count == 0) return;
  auto* values = static_cast<jint*>(env->GetPrimitiveArrayCritical(from, nullptr));
  if (!values) return ClearException(env);
  // The cast keeps the low half: 0x12345 becomes 0x2345, and -1 becomes 0xFFFF.
  for (size_t i = 0; i < count; ++i) to[i] = static_cast<uint16_t>(values[i]);
  env->ReleasePrimitiveArrayCritical(from, values, JNI_ABORT);
}

InkShift CopyInk(JNIEnv* env, jintArray from, size_t pairCount, int margin, uint16_t* to) {
  if (pairCount == 0) return {};
  auto* values = static_cast<jint*>(env->GetPrimitiveArrayCritical(from, nullptr));
  if (!values) {
    ClearException(env);
    return {};
  }
  const InkShift shift = TakeInk(values, pairCount, margin, to);
  env->ReleasePrimitiveArrayCritical(from, values, JNI_ABORT);
  return shift;
}

void CopyWidened(JNIEnv* env, const uint16_t* from, size_t count, jintArray to) {
  if (count == 0) return;
  auto* values = static_cast<jint*>(env->GetPrimitiveArrayCritical(to, nullptr));
  if (!values) return ClearException(env);
  for (size_t i = 0; i < count; ++i) values[i] = from[i];
  // Mode 0, unlike JNI_ABORT above, writes the values back to Java's array.
  env->ReleasePrimitiveArrayCritical(to, values, 0);
}

jstring NewJavaText(JNIEnv* env, const uint16_t* units, int32_t length) {
  // NewString gets a valid pointer even for no units.
  static const jchar nothing = 0;
  const jstring text = units && length > 0 ? env->NewString(units, length) : env->NewString(&nothing, 0);
  if (!text) ClearException(env);
  return text;
}

void SetCandidateDetail(JNIEnv* env, jobject detail, const uint16_t* units, int32_t length, jint contentType) {
  if (!detail) return;
  const jclass type = env->GetObjectClass(detail);
  const jmethodID setContent = env->GetMethodID(type, "setContent", "(Ljava/lang/String;)V");
  // Looked up only if the first method was found, for a failed lookup leaves an exception pending.
  const jmethodID setContentType = setContent ? env->GetMethodID(type, "setContentType", "(I)V") : nullptr;
  env->DeleteLocalRef(type);
  if (!setContentType) return ClearException(env);

  const jstring text = NewJavaText(env, units, length);
  env->CallVoidMethod(detail, setContent, text);
  // Cleared between the calls, so that a setContent that throws doesn't keep the content type from
  // being set.
  ClearException(env);
  env->CallVoidMethod(detail, setContentType, contentType);
  ClearException(env);
  env->DeleteLocalRef(text);
}
