// The converter of hotwords: lists of new phrases become a maker's dictionary, a file that the input method imports.
//
// It has a Chinese engine of its own, with a database and an empty maker's dictionary. Java binds these natives by
// their exported names. Each waits until no other one is running.
#include <algorithm>
#include <cstring>
#include <iterator>
#include <mutex>
#include <string>
#include <utility>

#include "bridge/chinese/chinese.h"
#include "bridge/chinese/phrase_texts.h"
#include "bridge/files/databases.h"
#include "bridge/java_values.h"
#include "bridge/natives.h"
#include "engine/chinese/database/ldb.h"
#include "engine/chinese/system.h"

#define HOTWORD_NATIVE(name) \
  extern "C" JNIEXPORT jint JNICALL Java_com_varnok_inputmethod_dbmanager_hotword_OrbeHotwordConvert_##name

namespace {

// This is the length of the maker's block wherever it is allocated, zeroed and handed to the
// engine, so those three uses must stay equal.
constexpr uint32_t kMakerSize = 40960;

// Guards gpymHotwordData and the file names in the table below. It is recursive, so a function
// that is handed this lock may take it again while a native's own guard still holds it.
Lock converterCalls;
using Alone = std::lock_guard<Lock>;

// Being static, it starts out zeroed: before the first start there are no assets, no maker's block
// and nothing is ready. The references keep the members with destructors alive past the end of the
// process.
struct {
  RN5WordSymbInfo input;
  RN5CPLingInfo ling;
  // The engine gets a pointer into this image, not a copy, so it may be replaced or freed only
  // when the engine no longer works in it.
  Image& image = Lasting<Image>();
  HeapBlock& maker = Lasting<HeapBlock>();
  std::string& refused = Lasting<std::string>();  // lines of imported texts, for the next export
  AssetManager* assets;
  // Set once a database is loaded and validated, cleared by Close. Adding, exporting and importing
  // are refused without it.
  bool ready;
} gpymHotwordData;

// Java names a database by its number when it sets the file, but by its locale when it switches.
// File names outlive Close, and the mainland one has to be set before the start, which opens that
// database at once.
struct {
  uint32_t database;
  const char* locale;
  std::string& fileName = Lasting<std::string>();
} databases[] = {{kDbMainland, "zh_CN"}, {kDbHongKong, "zh_HK"}, {kDbTaiwan, "zh_TW"}};

// The file, else the asset of the same name.
bool Read(const char* fileName, Image* image) {
  // A failed read leaves the image as it was, so the second attempt starts clean. For
  // "/data/a/b.dat" it looks for the asset "pymdb/b.dat"; a name without a slash has no second
  // attempt.
  if (ReadDataFromFile(fileName, image)) return true;
  const char* slash = std::strrchr(fileName, '/');
  return slash && ReadDataFromAsset(gpymHotwordData.assets, "pymdb/", slash + 1, image);
}

RN5Status HandOut(const uint8_t** image, uint32_t* size) {
  const Image& held = gpymHotwordData.image;
  if (held.size == 0) return kNotServed;
  *image = held.data.get();
  *size = static_cast<uint32_t>(held.size);
  return kRn5Ok;
}

// Called back by RN5CPLdbInit, which tells through ldbNumber which database it wants. A database
// whose file name was never set counts as failed.
RN5Status ReadDatabase(RN5CPLingInfo* ling, const uint8_t** image, uint32_t* size) {
  const auto named = std::find_if(std::begin(databases), std::end(databases),
                                  [=](const auto& database) { return database.database == ling->ldbNumber; });
  if (named == std::end(databases)) return kNotServed;
  Image read;
  if (named->fileName.empty() || !Read(named->fileName.c_str(), &read)) return kRn5Failed;
  // Only a complete read gets here, so a missing file leaves the held image alone. The assignment
  // frees the previous image.
  gpymHotwordData.image = std::move(read);
  return HandOut(image, size);
}

// Validation looks at the image that ReadDatabase has just stored, without reading the file a
// second time.
RN5Status CheckHeldImage(RN5CPLingInfo*, const uint8_t** image, uint32_t* size) { return HandOut(image, size); }

// The refused lines go together with the dictionary they were imported for; otherwise the next
// export would mix them into another one's phrases.
RN5Status AttachEmptyMaker() {
  gpymHotwordData.refused.clear();
  std::memset(gpymHotwordData.maker.get(), 0, kMakerSize);
  return RN5CPMdbActivate(&gpymHotwordData.ling, nullptr, gpymHotwordData.maker.get(), kMakerSize);
}

// Opens a database with an empty dictionary. The last one's dictionary may not fit it.
RN5Status Open(uint32_t database) {
  RN5CPLingInfo* ling = &gpymHotwordData.ling;
  _RN5CPForgetDictionary(ling, gpymHotwordData.maker.get());
  RN5Status status = RN5CPLdbInit(ling, database, ReadDatabase);
  if (status == kRn5Ok) status = RN5CPLdbValidate(ling, database, CheckHeldImage);
  if (status != kRn5Ok) return status;
  gpymHotwordData.ready = true;
  // The block is missing after Close and after a start that failed early; then no dictionary is
  // attached.
  return gpymHotwordData.maker ? AttachEmptyMaker() : kRn5Ok;
}

// The engine forgets what it works in first.
void Close() {
  _RN5CPLdbForget(&gpymHotwordData.ling);
  // Needs the block's address, so it comes before the reset below. The assets stay open here: the
  // next Start exchanges them.
  _RN5CPForgetDictionary(&gpymHotwordData.ling, gpymHotwordData.maker.get());
  gpymHotwordData.image = {};
  gpymHotwordData.maker.reset();
  gpymHotwordData.ready = false;
}

RN5Status Start(JNIEnv* env, jobject assets) {
  Close();
  // The new manager is opened and stored before the old one is closed. This has to precede Open,
  // which may read the database from these assets.
  CloseAssetManager(env, std::exchange(gpymHotwordData.assets, OpenAssetManager(env, assets)));
  std::memset(static_cast<void*>(&gpymHotwordData.input), 0, sizeof(gpymHotwordData.input));
  // Zeroed only after Close, which still hands the old contents to the engine.
  std::memset(static_cast<void*>(&gpymHotwordData.ling), 0, sizeof(gpymHotwordData.ling));
  gpymHotwordData.maker = NewBlock(kMakerSize);
  if (!gpymHotwordData.maker) return kRn5InputFull;
  if (const RN5Status status = RN5CPSysInit(&gpymHotwordData.ling, &gpymHotwordData.input, nullptr)) {
    // Without the block, a later reset answers kRn5Failed instead of reaching an engine that
    // didn't start.
    gpymHotwordData.maker.reset();
    return status;
  }
  return Open(kDbMainland);
}

}  // namespace

HOTWORD_NATIVE(pymHotwordInit)(JNIEnv* env, jobject, jobject assets) {
  const Alone alone(converterCalls);
  return static_cast<jint>(Start(env, assets));
}

HOTWORD_NATIVE(pymHotwordExit)(JNIEnv*, jobject) {
  const Alone alone(converterCalls);
  Close();
  return kRn5Ok;
}

HOTWORD_NATIVE(pymHotwordSetLDBFileName)(JNIEnv* env, jobject, jint number, jstring fileName) {
  const Alone alone(converterCalls);
  const JavaName name(env, fileName);
  for (auto& database : databases) {
    // A null name or an unknown number changes nothing, yet the answer is kRn5Ok. A new name takes
    // effect when that database is next opened.
    if (name.text() && database.database == static_cast<uint32_t>(number)) database.fileName = name.text();
  }
  return kRn5Ok;
}

HOTWORD_NATIVE(pymHotwordSetLanguage)(JNIEnv* env, jobject, jstring locale) {
  const Alone alone(converterCalls);
  const JavaName name(env, locale);
  for (const auto& database : databases) {
    // Switching empties the dictionary, so phrases that are to be kept must be exported before. A
    // null locale is compared as "" and matches no row.
    if (std::strcmp(name.textOrEmpty(), database.locale) == 0) return static_cast<jint>(Open(database.database));
  }
  return kRn5Failed;
}

HOTWORD_NATIVE(pymHotwordAddMdbPhrase)(JNIEnv* env, jobject, jstring phrase, jstring spelling) {
  const Alone alone(converterCalls);
  if (!gpymHotwordData.ready) return kRn5NotInitialised;
  const JavaText text(env, phrase);
  const JavaText spell(env, spelling);
  return static_cast<jint>(
      AddMakerPhrase(&gpymHotwordData.ling, text.units(), text.length(), spell.units(), spell.length(), false));
}

// From the dictionary of the input method, where somebody may be typing.
HOTWORD_NATIVE(pymHotwordDeletePhrase)(JNIEnv* env, jobject, jstring phrase, jint) {
  const Alone alone(typingCalls);
  const JavaText text(env, phrase);
  return static_cast<jint>(CHN_MdbDeletePhrase(text.units(), text.length()));
}

HOTWORD_NATIVE(pymHotwordExport)(JNIEnv* env, jobject, jstring path) {
  const Alone alone(converterCalls);  // until the file is there: the next call may import it
  const JavaName name(env, path);
  if (!name.text()) return kRn5Failed;
  if (!gpymHotwordData.ready) return kRn5NotInitialised;
  return static_cast<jint>(SaveFile(converterCalls, name.text(), [](std::string* text) {
    return ExportMakerPhrases(&gpymHotwordData.ling, gpymHotwordData.refused, text);
  }));
}

HOTWORD_NATIVE(pymHotwordImport)(JNIEnv* env, jobject, jstring path) {
  const Alone alone(converterCalls);
  const JavaName name(env, path);
  if (!name.text()) return kRn5Failed;
  if (!gpymHotwordData.ready) return kRn5NotInitialised;
  Image text;
  // The result isn't looked at: after a failed read the text is still empty, and
  // ImportMakerPhrases decides what to answer to that.
  Read(name.text(), &text);
  return static_cast<jint>(ImportMakerPhrases(&gpymHotwordData.ling, text.bytes(), &gpymHotwordData.refused));
}

HOTWORD_NATIVE(pymHotwordReset)(JNIEnv*, jobject) {
  const Alone alone(converterCalls);
  gpymHotwordData.refused.clear();
  // Asks for the block, not for `ready`, since the block is what the engine resets.
  return static_cast<jint>(gpymHotwordData.maker ? RN5CPMdbReset(&gpymHotwordData.ling) : kRn5Failed);
}
