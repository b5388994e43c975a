// Java values in, Java values out.
//
// The natives never raise, but where calligraphy misses the class of its result: whatever a call into Java throws is
// cleared where it was made, and null counts as empty unless a native says otherwise. A length that Java sends beside
// an array is not trusted.
#pragma once

#include <jni.h>

#include <cstddef>
#include <cstdint>
#include <string>

#include "base/bytes.h"
#include "base/sent_ink.h"

static_assert(sizeof(jchar) == sizeof(uint16_t));

void ClearException(JNIEnv* env);

// How many of an array's elements a native may touch: the smaller of its length and the one Java sent.
// 0 for a null array and for a negative length.
size_t UsableLength(JNIEnv* env, jarray array, jint sentLength);
// The same for points of ink, two elements each.
size_t UsablePoints(JNIEnv* env, jintArray ink, jint sentCount);

// The UTF-16 units of a string, for phrases, spellings and contexts. They don't end with a 0.
class JavaText {
 public:
  JavaText(JNIEnv* env, jstring text);
  ~JavaText();
  JavaText(const JavaText&) = delete;
  JavaText& operator=(const JavaText&) = delete;

  // False for a null string; an empty one is there.
  explicit operator bool() const { return units_ != nullptr; }
  const uint16_t* units() const { return units_; }
  uint32_t length() const { return length_; }

 private:
  JNIEnv* env_;
  jstring text_;
  const jchar* units_;
  uint32_t length_;
};

// A string as the system has it, for file names and locales.
class JavaName {
 public:
  JavaName(JNIEnv* env, jstring name);

  // Null for a null string, and for one with a 0 in it, which no file is named.
  const char* text() const { return there_ ? text_.c_str() : nullptr; }
  const char* textOrEmpty() const { return there_ ? text_.c_str() : ""; }

 private:
  std::string text_;
  bool there_;
};

// The bytes of an array, as many of them as Java said. They are read only.
class JavaBytes {
 public:
  JavaBytes(JNIEnv* env, jbyteArray array, jint sentLength);
  ~JavaBytes();
  JavaBytes(const JavaBytes&) = delete;
  JavaBytes& operator=(const JavaBytes&) = delete;

  Bytes bytes() const { return Bytes(bytes_, length_); }

 private:
  JNIEnv* env_;
  jbyteArray array_;
  jbyte* bytes_;
  size_t length_;
};

// The low 16 bits of the first `count` ints; `count` may not pass the array's length.
void CopyLow16(JNIEnv* env, jintArray from, size_t count, uint16_t* to);

// Ink of so many pairs for an engine, see TakeInk; `pairCount` may not pass half the array's length.
InkShift CopyInk(JNIEnv* env, jintArray from, size_t pairCount, int margin, uint16_t* to);

// `count` units, zero-extended, into the first ints; `count` may not pass the array's length.
void CopyWidened(JNIEnv* env, const uint16_t* from, size_t count, jintArray to);

// Never null while Java has memory: a negative length, the engines' sign of a failure, gives the empty string.
jstring NewJavaText(JNIEnv* env, const uint16_t* units, int32_t length);
inline jstring EmptyJavaText(JNIEnv* env) { return NewJavaText(env, nullptr, 0); }

// Hands a candidate's text and kind to an OrbeCandDetailInfo object.
void SetCandidateDetail(JNIEnv* env, jobject detail, const uint16_t* units, int32_t length, jint contentType);
