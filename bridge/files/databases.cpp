#include "bridge/files/databases.h"

#include <array>
#include <iterator>
#include <optional>
#include <string>
#include <utility>

#include "base/hash.h"
#include "engine/alpha/records/engine.h"
#include "engine/chinese/state/record.h"

namespace {

constexpr const char* kAssetFolder = "pymdb/";

enum class Family : uint8_t { kChinese, kAlphabetic, kKorean, kTrace, kMaker };

constexpr struct {
  int32_t number;
  Family family;
} kSlots[] = {
    {kDbMainland, Family::kChinese}, {kDbHongKong, Family::kChinese},
    {kDbTaiwan, Family::kChinese},   {kDbAlphabetic, Family::kAlphabetic},
    {kDbKorean, Family::kKorean},    {kDbKoreanKeypad, Family::kKorean},
    {1505, Family::kTrace},          {2529, Family::kTrace},
    {1760, Family::kTrace},          {-kDbMainland, Family::kMaker},
    {-kDbHongKong, Family::kMaker},  {-kDbTaiwan, Family::kMaker},
};
constexpr size_t kNoSlot = std::size(kSlots);

// Empty for a database that Java didn't name.
using FileNames = std::array<std::string, std::size(kSlots)>;
FileNames& gpymDownloadDBFileNameInfo = Lasting<FileNames>();
FileNames& gpymDefaultDBFileNameInfo = Lasting<FileNames>();

struct ActiveDatabaseInfo {
  int32_t number;
  Image image;
  std::optional<uint32_t> hash;  // once somebody asked
};
ActiveDatabaseInfo& gpymActiveLDBInfo = Lasting<ActiveDatabaseInfo>();

Image& traceImage = Lasting<Image>();

LDBFreeFunc ldbFreeFuncs[3];  // by family

size_t SlotOf(int32_t number) {
  size_t slot = 0;
  while (slot < kNoSlot && kSlots[slot].number != number) ++slot;
  return slot;
}

bool ReadNamed(const std::string& name, Image* image) {
  return !name.empty() &&
         (ReadDataFromFile(name.c_str(), image) || ReadDataFromAsset(pAssetMgr, kAssetFolder, name.c_str(), image));
}

RN5Status ReadDatabase(int32_t number, Family family, Image* image) {
  const size_t slot = SlotOf(number);
  if (slot == kNoSlot || kSlots[slot].family != family) return kNotServed;
  const bool read =
      ReadNamed(gpymDownloadDBFileNameInfo[slot], image) || ReadNamed(gpymDefaultDBFileNameInfo[slot], image);
  return read ? kRn5Ok : kRn5Failed;
}

// The engine keeps the address, so the image goes where it stays until it is replaced.
void HandOut(Image image, Image* keeper, const uint8_t** data, uint32_t* size) {
  *keeper = std::move(image);
  *data = keeper->data.get();
  *size = static_cast<uint32_t>(keeper->size);
}

// No image goes before its owner was told.
void FreeActiveImage() {
  if (gpymActiveLDBInfo.image.data) {
    const Family outgoing = kSlots[SlotOf(gpymActiveLDBInfo.number)].family;
    if (const LDBFreeFunc hook = ldbFreeFuncs[static_cast<size_t>(outgoing)]) hook();
  }
  gpymActiveLDBInfo = {};
}

RN5Status Activate(int32_t number, Family family, const uint8_t** data, uint32_t* size) {
  Image image;
  if (const RN5Status status = ReadDatabase(number, family, &image)) return status;
  FreeActiveImage();
  gpymActiveLDBInfo.number = number;
  HandOut(std::move(image), &gpymActiveLDBInfo.image, data, size);
  return kRn5Ok;
}

}  // namespace

void PYM_LDB_resetDBFileNameInfo() {
  gpymDownloadDBFileNameInfo = {};
  gpymDefaultDBFileNameInfo = {};
}

void PYM_LDB_setDBFileName(bool downloaded, int32_t number, const char* fileName) {
  const size_t slot = SlotOf(number);
  if (slot == kNoSlot || !fileName) return;
  (downloaded ? gpymDownloadDBFileNameInfo : gpymDefaultDBFileNameInfo)[slot] = fileName;
}

void PYM_LDB_Init() { PYM_LDB_Exit(); }

void PYM_LDB_Exit() { FreeActiveImage(); }

int32_t ActiveDatabase() { return gpymActiveLDBInfo.number; }

uint32_t ActiveDatabaseHash() {
  const Image& image = gpymActiveLDBInfo.image;
  // Four bytes at a time: every change of the language waits for it.
  const uint32_t* units = reinterpret_cast<const uint32_t*>(image.data.get());
  if (!gpymActiveLDBInfo.hash) gpymActiveLDBInfo.hash = Hash(units, image.size / sizeof(*units));
  return *gpymActiveLDBInfo.hash;
}

void setLDBFreeFunc(int32_t number, LDBFreeFunc hook) {
  const size_t slot = SlotOf(number);
  if (slot == kNoSlot || static_cast<size_t>(kSlots[slot].family) >= std::size(ldbFreeFuncs)) return;
  ldbFreeFuncs[static_cast<size_t>(kSlots[slot].family)] = hook;
}

RN5Status RN5CPLdbReadData(RN5CPLingInfo* ling, const uint8_t** image, uint32_t* size) {
  return Activate(static_cast<int32_t>(ling->ldbNumber), Family::kChinese, image, size);
}

RN5Status RN5EngLdbReadData(RN5AWLingInfo*, const uint8_t** image, uint32_t* size) {
  return Activate(kDbAlphabetic, Family::kAlphabetic, image, size);
}

RN5Status RN5KorLdbReadData(RN5AWLingInfo* ling, const uint8_t** image, uint32_t* size) {
  return Activate(static_cast<int32_t>(ling->lingCmnInfo->ldbLanguage), Family::kKorean, image, size);
}

RN5Status RN5LoadTraceLDB(RN5AWLingInfo* ling, const uint8_t** image, uint32_t* size) {
  Image read;
  const int32_t number = static_cast<int32_t>(ling->lingCmnInfo->ldbLanguage);
  if (const RN5Status status = ReadDatabase(number, Family::kTrace, &read)) return status;
  HandOut(std::move(read), &traceImage, image, size);
  return kRn5Ok;
}

void FreeTraceDatabase() { traceImage = {}; }

bool LoadMdbFile(const char* path, Image* image) {
  if (!path) return false;
  WaitForSaves();  // it may be among them
  if (ReadDataFromFile(path, image)) return true;
  return IsChineseDatabase(ActiveDatabase()) && ReadNamed(gpymDefaultDBFileNameInfo[SlotOf(-ActiveDatabase())], image);
}
