// Beautification: owns the calligraphy engine's blocks and its style database, and carries ink in and outlines out.
#include <cstring>
#include <utility>

#include "beautify/engine/cb_api.h"
#include "bridge/files/files.h"
#include "bridge/java_values.h"
#include "bridge/natives.h"

namespace {

constexpr uint8_t kDistortLevel = 2;
constexpr const char* kStyleAsset = "cbdb/ChnTrial.pdb";

HeapBlock& engineBlock = Lasting<HeapBlock>();
HeapBlock& resultBlock = Lasting<HeapBlock>();
HeapBlock& styleImage = Lasting<HeapBlock>();  // the engine reads the styles in place

// The old image is freed only when the engine has let go of it.
jint BindStyles(HeapBlock image, size_t size) {
  const int status = CbLoadPDB(static_cast<uint32_t>(size), image.get(), engineBlock.get());
  if (status == kCbOk) styleImage = std::move(image);
  return status;
}

// What a beautification hands back: an object of Java's class ReturnInfo.
class ReturnInfo {
 public:
  explicit ReturnInfo(JNIEnv* env) : env_(env) {
    const jclass type = env->FindClass("com/varnok/inputmethod/handwriting/ReturnInfo");
    const jmethodID create = type ? env->GetMethodID(type, "<init>", "()V") : nullptr;
    status_ = create ? env->GetFieldID(type, "resultValue", "I") : nullptr;
    length_ = status_ ? env->GetFieldID(type, "contourNum", "I") : nullptr;
    if (length_) object_ = env->NewObject(type, create);
  }

  // Null when Java lacks the memory, or when a shrinking build removed the class or a part of it. The exception that
  // says what is missing then waits for Java: a null alone would look like ink that nothing could be made of.
  jobject object() const { return object_; }

  void setStatus(jint status) { env_->SetIntField(object_, status_, status); }
  void setLength(jint length) { env_->SetIntField(object_, length_, length); }

 private:
  JNIEnv* env_;
  jfieldID status_, length_;
  jobject object_ = nullptr;
};

}  // namespace

jint nativeCBInitEngine(JNIEnv*, jobject) {
  if (!engineBlock) engineBlock = NewBlock(kCbEngineRamSize);
  if (!engineBlock) return kCbNull;
  if (!resultBlock) resultBlock = NewBlock(kCbResultSize);
  if (!resultBlock) {
    engineBlock.reset();
    return kCbNull;
  }
  const int status = CbInitEngine(engineBlock.get());
  if (status != kCbOk) return status;
  CbSetDistortLevel(kDistortLevel, engineBlock.get());
  return kCbOk;
}

void nativeCBCloseEngine(JNIEnv*, jobject) {
  engineBlock.reset();
  styleImage.reset();
  resultBlock.reset();
}

jint nativeCBLoadPDB(JNIEnv* env, jobject, jint size, jbyteArray bytes) {
  const size_t usable = UsableLength(env, bytes, size);
  HeapBlock image = NewBlock(usable);
  if (!image) return kCbNull;
  if (usable) env->GetByteArrayRegion(bytes, 0, static_cast<jsize>(usable), reinterpret_cast<jbyte*>(image.get()));
  return BindStyles(std::move(image), usable);
}

jint nativeCBLoadPDBEx(JNIEnv* env, jobject, jobject assets) {
  AssetManager* manager = OpenAssetManager(env, assets);
  HeapBlock image;
  size_t length = 0;
  if (Asset asset(manager, kStyleAsset); asset) {
    length = asset.length();
    image = NewBlock(length + 1);  // the engine is given a 0 behind the last style
    if (image && asset.read(image.get(), length) != length) image.reset();
  }
  CloseAssetManager(env, manager);
  return image ? BindStyles(std::move(image), length + 1) : kCbNull;
}

jint nativeCBSetCbRect(JNIEnv*, jobject, jint width, jint height, jint density) {
  return CbSetRect(static_cast<uint16_t>(width), static_cast<uint16_t>(height), static_cast<uint32_t>(density),
                   engineBlock.get());
}

jint nativeCBSetLittleStorkeFlag(JNIEnv*, jobject, jint flag) {
  return CbSetDealLittleStrokeFlag(static_cast<uint32_t>(flag), engineBlock.get());
}

jint nativeCBSetSlantValue(JNIEnv*, jobject, jint slant) {
  return CbSetSlantDir(static_cast<uint8_t>(slant), engineBlock.get());
}

jint nativeCBSetStyle(JNIEnv*, jobject, jint style) {
  return CbSetStyle(static_cast<uint32_t>(style), engineBlock.get());
}

jint nativeCBSetStyleParam(JNIEnv*, jobject, jint index, jint value) {
  return CbSetStyleParam(static_cast<uint32_t>(index), static_cast<uint16_t>(value), engineBlock.get());
}

jint nativeCBGetSlantDir(JNIEnv*, jobject) {
  uint8_t slant = 0;
  return CbGetSlantDir(&slant, engineBlock.get()) == kCbOk ? slant : 0;
}

jint nativeCBGetStyleParam(JNIEnv*, jobject, jint style, jint index) {
  uint16_t value = 0;
  return CbGetStyleParam(style, static_cast<uint32_t>(index), &value, engineBlock.get()) == kCbOk ? value : 0;
}

jint nativeCBGetStyleParams(JNIEnv* env, jobject, jint style, jintArray values) {
  uint16_t parameters[8] = {};
  uint32_t count = 0;
  const int status = CbGetStyleParams(static_cast<uint32_t>(style), parameters, &count, engineBlock.get());
  if (status == kCbOk) CopyWidened(env, parameters, UsableLength(env, values, 8), values);
  return status;
}

jobject nativeCBBeautifyStrokes(JNIEnv* env, jobject, jintArray ink, jint pointCount, jintArray result,
                                jint resultCapacity) {
  ReturnInfo info(env);
  if (!info.object()) return nullptr;

  const size_t count = UsablePoints(env, ink, pointCount > 0 ? pointCount & 0xFFFF : 0);
  const HeapBlock points = NewBlock(count * 2 * sizeof(uint16_t));
  if (!points || !engineBlock) {
    info.setStatus(kCbNull);
    return info.object();
  }
  auto* values = reinterpret_cast<uint16_t*>(points.get());
  const InkShift inset = CopyInk(env, ink, count, kCbInkMargin, values);

  CbSetBeautifyMode(0, engineBlock.get());
  std::memset(resultBlock.get(), 0, kCbResultSize);
  auto* contours = reinterpret_cast<uint16_t*>(resultBlock.get());
  uint32_t bytes = kCbResultSize;
  const int status = CbBeautifyHwr(values, static_cast<int>(count), engineBlock.get(), contours, &bytes);
  if (status == kCbOk) CbMoveBack(inset, contours, &bytes);
  const uint32_t contourNum = status == kCbOk ? bytes / sizeof(uint16_t) : 0;

  info.setStatus(status);
  info.setLength(static_cast<jint>(contourNum));
  // An outline cut short is of no use: Java asks again with a longer array.
  if (contourNum <= UsableLength(env, result, resultCapacity)) CopyWidened(env, contours, contourNum, result);
  return info.object();
}
