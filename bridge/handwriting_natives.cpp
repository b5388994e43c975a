// Handwriting: chooses and loads the databases of a locale, owns the recogniser's block, and carries ink in and
// candidates out.
#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <cstring>
#include <mutex>
#include <string>
#include <string_view>
#include <utility>

#include "base/numbers.h"
#include "bridge/files/files.h"
#include "bridge/java_values.h"
#include "bridge/natives.h"
#include "handwriting/front/hwr_api.h"
#include "platform/device_paths.h"

namespace {

constexpr jint kNoMemoryForResult = -2;
constexpr jint kVersionsApart = 26;  // a European database that this engine can't read

constexpr size_t kMaxPrevious = 5;

constexpr const char* kSystemFolder = "/system/chn_sipdb/hwrdb/";
constexpr const char* kAssetFolder = "hwrdb/";
constexpr const char* kInkDump = "/data/data/com.varnok.inputmethod/files/pointData.txt";

struct LocaleDatabase {
  const char* locale;
  uint16_t language;  // for the size of the block
  const char* database;
  const char* dictionary;
};

constexpr LocaleDatabase kLocaleDatabases[] = {
    {"zh_CN", 0, "Handwriting_ZHsbUNps_db.dat", "Handwriting_ZHsbUNps_dict.dict"},
    {"zh_TW", 2, "Handwriting_ZHtbUNps_db.dat", "Handwriting_ZHtbUNps_dict.dict"},
    {"zh_HK", 2, "Handwriting_ZHtbUNps_db.dat", "Handwriting_ZHtbUNps_dict.dict"},
    {"ko", 1, "Handwriting_KOusUN_db.dat", "Handwriting_KOusUN_dict.dict"},
};
constexpr uint16_t kEuropean = 10;  // every other locale
constexpr const char* kSmallEuropean = "Handwriting_ENubUN_curve_sml_db.dat";
constexpr const char* kBigEuropean = "Handwriting_ENubUN_curve_big_db.dat";

// The engine works on the two images in place, so they live as long as its block.
struct Loaded {
  Image database;
  Image dictionary;
  HeapBlock block;
};
Loaded& loaded = Lasting<Loaded>();
// A stop comes from another thread, while the block may be about to go. Nothing else is called from there.
Lock blockChange;

const LocaleDatabase* FindLocale(std::string_view locale) {
  for (const LocaleDatabase& row : kLocaleDatabases) {
    if (locale == row.locale) return &row;
  }
  return nullptr;
}

bool ReadSystemFile(const char* name, Image* image) {
  return ReadDataFromFile((DevicePath(kSystemFolder) + name).c_str(), image);
}

bool ReadAssetFile(const char* name, Image* image) {
  const std::lock_guard<Lock> reading(assetsInUse);
  return ReadDataFromAsset(pAssetMgr, kAssetFolder, name, image);
}

Image ReadEither(const char* name) {
  Image image;
  if (!ReadSystemFile(name, &image)) ReadAssetFile(name, &image);
  return image;
}

// The system image ships the small one; what an application brings along is preferably the big one.
Image ReadEuropean() {
  Image image;
  ReadSystemFile(kSmallEuropean, &image) || ReadSystemFile(kBigEuropean, &image) ||
      ReadAssetFile(kBigEuropean, &image) || ReadAssetFile(kSmallEuropean, &image);
  return image;
}

// Databases and engines changed their common format after version 20204.
bool SameFormat(uint32_t databaseVersion) { return (databaseVersion > 20204) == (HwrGetVersion() > 20204); }

void Release() {
  const std::lock_guard<Lock> lock(blockChange);
  HwrReleaseDB(loaded.block.get());
  loaded = {};
}

struct Ink {
  HeapBlock block;
  uint16_t pointCount = 0;

  uint16_t* values() const { return reinterpret_cast<uint16_t*>(block.get()); }
};

// Leaves the ink of the last recognition as C source, for those who tune the recognisers.
void DumpInk(const Ink& ink) {
  static constexpr char kDigits[] = "0123456789abcdef";
  const int count = 2 * ink.pointCount;
  std::string text = "char pointData[" + std::to_string(count) + "]={\r\n";
  text.reserve(text.size() + 9 * static_cast<size_t>(count));
  for (int i = 0; i < count; ++i) {
    const uint16_t value = ink.values()[i];
    text += "0x";
    for (int shift = value >= 0x1000 ? 12 : value >= 0x100 ? 8 : value >= 0x10 ? 4 : 0; shift >= 0; shift -= 4) {
      text += kDigits[(value >> shift) & 15];
    }
    text += ", ";
    if (i % 16 == 15) text += "\r\n";
  }
  text += "};";

  const std::string path = DevicePath(kInkDump);
  const int file = open(path.c_str(), O_WRONLY | O_CREAT | O_CLOEXEC, 0666);
  if (file < 0) return;
  // The old text is cut off last. Where a file was emptied first, closing it waits for the disk: that takes far longer
  // than to recognise the character.
  const auto size = static_cast<ssize_t>(text.size());
  const bool whole = write(file, text.data(), text.size()) == size && ftruncate(file, size) == 0;
  close(file);
  if (!whole) std::remove(path.c_str());
}

// Without memory for it there is no ink.
Ink TakeInk(JNIEnv* env, jintArray from, jint sentCount) {
  const size_t sent = UsablePoints(env, from, sentCount);
  Ink ink{NewBlock(2 * sizeof(uint16_t) * sent)};
  if (!ink.block) return ink;
  CopyInk(env, from, sent, 0, ink.values());
  const size_t count = HwrThinInk(ink.values(), sent);
  ink.pointCount = static_cast<uint16_t>(std::min<size_t>(count, kMaxInkPairs));
  DumpInk(ink);
  return ink;
}

// The last characters before the cursor.
struct Previous {
  uint16_t units[kMaxPrevious] = {};
  uint16_t length = 0;

  Previous(JNIEnv* env, jcharArray from, jint sentLength) {
    const size_t usable = UsableLength(env, from, sentLength);
    length = static_cast<uint16_t>(std::min(usable, kMaxPrevious));
    if (length) env->GetCharArrayRegion(from, static_cast<jsize>(usable - length), length, units);
  }
};

// Where the recogniser writes its candidates.
//
// Java is given as many units as belong to the candidates it asked for. A text recognition may write more than that,
// ten candidates of 96 units with their marks, so the buffer always has room for them.
struct Candidates {
  static constexpr size_t kLeastUnits = 974;

  size_t statedUnits;
  size_t javaUnits;
  HeapBlock buffer;

  Candidates(JNIEnv* env, jcharArray result, jint count, size_t unitsEach)
      : statedUnits(static_cast<size_t>(std::max(count, 0)) * unitsEach + 1),
        javaUnits(result ? static_cast<size_t>(env->GetArrayLength(result)) : 0),
        buffer(NewBlock(sizeof(uint16_t) * std::clamp(statedUnits, kLeastUnits, std::max(kLeastUnits, javaUnits)))) {}

  uint16_t* units() { return reinterpret_cast<uint16_t*>(buffer.get()); }

  void copyAll(JNIEnv* env, jcharArray result) { copy(env, result, std::min(statedUnits, javaUnits)); }
  // The list is closed by 0. Of a longer one Java gets the texts that fit, of a single one as much as does.
  void copyText(JNIEnv* env, jcharArray result) {
    const size_t most = std::min(statedUnits, javaUnits);
    size_t length = static_cast<size_t>(std::find(units(), units() + most, 0) - units());
    if (length == most && most > 0) {
      size_t whole = --length;
      while (whole > 0 && units()[whole - 1] != 0xFFFF) --whole;
      if (whole > 0) length = whole;
      units()[length] = 0;
    }
    copy(env, result, std::min(length + 1, most));
  }

 private:
  void copy(JNIEnv* env, jcharArray result, size_t count) {
    if (count) env->SetCharArrayRegion(result, 0, static_cast<jsize>(count), units());
  }
};

}  // namespace

jint nativeHWLoadDB(JNIEnv* env, jobject, jstring locale, jint loadFlag) {
  Release();

  const LocaleDatabase* row = FindLocale(JavaName(env, locale).textOrEmpty());
  uint32_t size = 0;
  const int16_t sizeStatus = HwrGetRamSize(&size, row ? row->language : kEuropean);
  Loaded next;
  if (row) {
    next.database = ReadEither(row->database);
    next.dictionary = ReadEither(row->dictionary);
  } else {
    next.database = ReadEuropean();
    if (next.database.data && !SameFormat(HwrGetDbVersion(next.database.bytes()))) return kVersionsApart;
  }
  if (sizeStatus != kHwrOk) return sizeStatus;
  if (size) next.block = NewBlock(size);
  if (!next.block) return kHwrNull;

  const std::lock_guard<Lock> lock(blockChange);
  loaded = std::move(next);
  return HwrLoadDB(loaded.database.bytes(), loaded.dictionary.bytes(), loaded.block.get(),
                   static_cast<uint16_t>(loadFlag));
}

void nativeHWReleaseDB(JNIEnv*, jobject) { Release(); }

jint nativeHWSetRange(JNIEnv*, jobject, jchar range, jstring) { return HwrSetRange(range, loaded.block.get()); }

jint nativeHWSetRect(JNIEnv*, jobject, jint width, jint height, jint referenceSize) {
  return HwrSetRect(static_cast<uint16_t>(width), static_cast<uint16_t>(height), static_cast<uint16_t>(referenceSize),
                    loaded.block.get());
}

jint nativeHWRecogChar(JNIEnv* env, jobject, jintArray ink, jint pointCount, jcharArray result, jint candidateCount,
                       jcharArray previous, jint previousLength) {
  Candidates candidates(env, result, candidateCount, 25);
  if (!candidates.buffer) return kNoMemoryForResult;
  const Ink taken = TakeInk(env, ink, pointCount);
  const Previous before(env, previous, previousLength);
  const int16_t status = HwrRecogChar(taken.values(), taken.pointCount, loaded.block.get(), candidates.units(),
                                      Clamp<uint16_t>(candidateCount), before.units, before.length);
  candidates.copyAll(env, result);
  return status;
}

jint nativeHWRecogText(JNIEnv* env, jobject, jintArray ink, jint pointCount, jint textMode, jint candidateCount,
                       jcharArray result, jcharArray previous, jint previousLength) {
  const bool isLine = textMode >= 1;
  Candidates candidates(env, result, candidateCount, isLine ? 73 : 25);
  if (!candidates.buffer) return kNoMemoryForResult;
  const Ink taken = TakeInk(env, ink, pointCount);
  const Previous before(env, previous, previousLength);
  const int16_t status = HwrRecogText(taken.values(), taken.pointCount, isLine, loaded.block.get(), candidates.units(),
                                      Clamp<uint16_t>(candidateCount), nullptr, nullptr, before.units, before.length);
  candidates.copyText(env, result);
  return status;
}

jint nativeHWRStopRecog(JNIEnv*, jobject) {
  const std::lock_guard<Lock> lock(blockChange);
  return HwrStopRecog(loaded.block.get());
}

jlong nativeHWGetEngineVer(JNIEnv*, jobject) { return HwrGetVersion(); }

// Looks only at what the system image ships. The European one is the small one where the working folder has it, too.
jlong nativeHwrGetDbVer(JNIEnv* env, jobject, jstring locale) {
  const JavaName name(env, locale);
  const char* database = nullptr;
  if (const LocaleDatabase* row = FindLocale(name.textOrEmpty())) {
    database = row->database;
  } else if (std::strcmp(name.textOrEmpty(), "en") == 0) {
    FILE* small = std::fopen(kSmallEuropean, "rb");
    database = small ? kSmallEuropean : kBigEuropean;
    if (small) std::fclose(small);
  }
  Image image;
  return database && ReadSystemFile(database, &image) ? HwrGetDbVersion(image.bytes()) : 0;
}
