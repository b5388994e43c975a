// Stands in for the handwriting and the calligraphy engine: writes down what the natives hand over, and answers
// what the test has laid ready. The Java class Recording reads the one and sets the other.
#include <jni.h>

#include <algorithm>
#include <cstdlib>
#include <string>
#include <type_traits>
#include <vector>

#include "beautify/engine/cb_api.h"
#include "handwriting/front/hwr_api.h"

namespace {

std::string calls;
int status = 0;
uint32_t blockSize = 64;
std::vector<uint16_t> answer;
const uint8_t* styles = nullptr;  // read where they lie, as the engine does

std::string Text(Bytes image) {
  std::string text;
  for (size_t i = 0; i < image.size(); ++i) text += image.u8(i) ? std::string(1, image.u8(i)) : "\\0";
  return "'" + text + "'";
}

std::string Text(const uint16_t* units, size_t count) {
  std::string text = "[";
  for (size_t i = 0; i < count; ++i) text += (i ? " " : "") + std::to_string(units[i]);
  return text + "]";
}

template <typename Part>
std::string Text(const Part& part) {
  if constexpr (std::is_arithmetic_v<Part>) {
    return std::to_string(part);
  } else {
    return part;
  }
}

template <typename... Parts>
int Record(const char* name, const Parts&... parts) {
  calls += name;
  ((calls += " " + Text(parts)), ...);
  calls += "\n";
  return status;
}

const char* Block(const void* block) { return block ? "block" : "no block"; }

// The ends of long ink tell whether the right part was taken.
std::string Ink(const uint16_t* ink, size_t count) {
  return std::to_string(count) + " points " +
         (count <= 5 ? Text(ink, 2 * count) : Text(ink, 2) + ".." + Text(ink + 2 * count - 2, 2));
}

}  // namespace

uint32_t HwrGetVersion() { return 20302; }
// An image of the tests begins with its version in digits.
uint32_t HwrGetDbVersion(Bytes database) { return std::strtoul(Text(database).c_str() + 1, nullptr, 10); }

int16_t HwrGetRamSize(uint32_t* size, uint16_t language) {
  *size = blockSize;
  return Record("HwrGetRamSize", language);
}
int16_t HwrLoadDB(Bytes database, Bytes dictionary, void* block, uint16_t olMode) {
  return Record("HwrLoadDB", Text(database), Text(dictionary), Block(block), olMode);
}
void HwrReleaseDB(void* block) {
  if (block) Record("HwrReleaseDB");
}
int16_t HwrSetRange(uint16_t range, void* block) { return Record("HwrSetRange", range, Block(block)); }
int16_t HwrSetRect(uint16_t width, uint16_t height, uint16_t referenceSize, void* block) {
  return Record("HwrSetRect", width, height, referenceSize, Block(block));
}
size_t HwrThinInk(uint16_t*, size_t pairCount) { return pairCount; }
int16_t HwrRecogChar(uint16_t* ink, uint16_t pointCount, void* block, uint16_t* candidates, uint16_t candidateCount,
                     const uint16_t* previous, uint16_t previousLength) {
  std::copy(answer.begin(), answer.end(), candidates);
  return Record("HwrRecogChar", Ink(ink, pointCount), Block(block), candidateCount, Text(previous, previousLength));
}
int16_t HwrRecogText(uint16_t* ink, uint16_t pointCount, uint16_t textFlag, void* block, uint16_t* candidates,
                     uint16_t candidateCount, HwrCharInfo*, uint16_t*, const uint16_t* previous,
                     uint16_t previousLength) {
  std::copy(answer.begin(), answer.end(), candidates);
  return Record("HwrRecogText", Ink(ink, pointCount), textFlag, Block(block), candidateCount,
                Text(previous, previousLength));
}
int16_t HwrStopRecog(void* block) { return Record("HwrStopRecog", Block(block)); }

int CbInitEngine(void*) { return Record("CbInitEngine"); }
int CbLoadPDB(uint32_t size, void* image, void* block) {
  if (status == 0) styles = static_cast<const uint8_t*>(image);
  return Record("CbLoadPDB", size, Text(Bytes(image, size)), Block(block));
}
int CbSetStyle(uint32_t style, void*) { return Record("CbSetStyle", style); }
int CbSetStyleParam(uint32_t index, uint16_t value, void*) { return Record("CbSetStyleParam", index, value); }
int CbGetStyleParam(int style, uint32_t index, uint16_t* value, void*) {
  *value = styles[0];
  return Record("CbGetStyleParam", style, index);
}
int CbGetStyleParams(uint32_t style, uint16_t* values, uint32_t* count, void*) {
  *count = 8;
  for (uint16_t i = 0; i < 8; ++i) values[i] = 65500 + i;
  return Record("CbGetStyleParams", style);
}
int CbSetRect(uint32_t width, uint32_t height, uint32_t density, void*) {
  return Record("CbSetRect", width, height, density);
}
int CbSetSlantDir(uint8_t direction, void*) { return Record("CbSetSlantDir", direction); }
int CbGetSlantDir(uint8_t* direction, void*) {
  *direction = 200;
  return Record("CbGetSlantDir");
}
int CbSetBeautifyMode(uint8_t mode, void*) { return Record("CbSetBeautifyMode", mode); }
int CbSetDistortLevel(uint8_t level, void*) { return Record("CbSetDistortLevel", level); }
int CbSetDealLittleStrokeFlag(uint32_t flag, void*) { return Record("CbSetDealLittleStrokeFlag", flag); }
int CbBeautifyHwr(uint16_t* points, int count, void*, uint16_t* result, uint32_t* bytes) {
  Record("CbBeautifyHwr", Ink(points, static_cast<size_t>(count)), *bytes);
  if (status != 0) return status;  // the length stays as it came
  std::copy(answer.begin(), answer.end(), result);
  *bytes = static_cast<uint32_t>(answer.size() * sizeof(uint16_t));
  return 0;
}
void CbMoveBack(InkShift, uint16_t*, uint32_t*) {}

extern "C" {

JNIEXPORT jstring JNICALL Java_Recording_takeCalls(JNIEnv* env, jclass) {
  const jstring text = env->NewStringUTF(calls.c_str());
  calls.clear();
  return text;
}

JNIEXPORT void JNICALL Java_Recording_answer(JNIEnv* env, jclass, jint newStatus, jcharArray units) {
  status = newStatus;
  answer.resize(static_cast<size_t>(env->GetArrayLength(units)));
  env->GetCharArrayRegion(units, 0, static_cast<jsize>(answer.size()), answer.data());
}

JNIEXPORT void JNICALL Java_Recording_blockSize(JNIEnv*, jclass, jint size) { blockSize = static_cast<uint32_t>(size); }

}  // extern "C"
