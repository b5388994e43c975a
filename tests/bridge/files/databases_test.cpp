// Which files the engines' read callbacks take, and what becomes of the image that was held before.
#include "bridge/files/databases.h"

#include <gtest/gtest.h>

#include <cstdio>
#include <memory>
#include <string>

#include "engine/alpha/records/engine.h"
#include "engine/chinese/state/record.h"

namespace {

// Drives the read callbacks of the Chinese, English, Korean and trace engines against one small
// file registered under many numbers. The fixture puts the wanted number into the engine's record,
// calls the callback and turns its answer into text. Functions registered with setLDBFreeFunc
// append to this string when their database is replaced, so a test can read off who was told and
// in which order.
std::string left;  // what was told to let go of its database

class Databases : public testing::Test {
 protected:
  void SetUp() override {
    left.clear();
    PYM_LDB_Init();
    PYM_LDB_resetDBFileNameInfo();
    ASSERT_TRUE(WriteFile(kFile, Bytes("image", 5)));
    for (int32_t number : {224, 225, 226, 265, 274, 1505, 1760, 1810, 2529})
      PYM_LDB_setDBFileName(false, number, kFile);
    // Notes the number active at the time of the call, which proves that the old database is still
    // in place when its user is told.
    setLDBFreeFunc(kDbMainland, [] { left += "C" + std::to_string(ActiveDatabase()) + " "; });
    setLDBFreeFunc(kDbAlphabetic, [] { left += "A" + std::to_string(ActiveDatabase()) + " "; });
    ling->lingCmnInfo = common.get();
  }
  void TearDown() override {
    // Taken out before PYM_LDB_Exit, which would otherwise call them once more.
    for (int32_t number : {kDbMainland, kDbAlphabetic}) setLDBFreeFunc(number, nullptr);
    PYM_LDB_Exit();
    FreeTraceDatabase();
    std::remove(kFile);
  }

  std::string read(RN5Status (*callback)(RN5AWLingInfo*, const uint8_t**, uint32_t*), uint32_t number) {
    common->ldbLanguage = number;
    return answer(callback(ling.get(), &image, &size));
  }
  std::string readChinese(uint32_t number) {
    chinese->ldbNumber = number;
    return answer(RN5CPLdbReadData(chinese.get(), &image, &size));
  }

  static constexpr const char* kFile = "databases_test.ldb";

 private:
  // Gives the image as text on success and the status as a number otherwise, so "10" and "1" in
  // the tests are failures.
  std::string answer(RN5Status status) const {
    return status == kRn5Ok ? std::string(reinterpret_cast<const char*>(image), size) : std::to_string(status);
  }

  std::unique_ptr<RN5AWLingInfo> ling = std::make_unique<RN5AWLingInfo>();
  std::unique_ptr<RN5AWLingCmnInfo> common = std::make_unique<RN5AWLingCmnInfo>();
  std::unique_ptr<RN5CPLingInfo> chinese = std::make_unique<RN5CPLingInfo>();
  const uint8_t* image = nullptr;
  uint32_t size = 0;
};

TEST_F(Databases, EachCallbackServesItsOwn) {
  for (uint32_t number : {224, 225, 226}) EXPECT_EQ(readChinese(number), "image") << number;
  for (uint32_t number : {274, 1810}) EXPECT_EQ(read(RN5KorLdbReadData, number), "image") << number;
  for (uint32_t number : {1505, 1760, 2529}) EXPECT_EQ(read(RN5LoadTraceLDB, number), "image") << number;
  EXPECT_EQ(read(RN5EngLdbReadData, 265), "image");

  // These numbers have a readable file too; they are refused because they belong to another
  // callback.
  EXPECT_EQ(readChinese(265), "10");
  EXPECT_EQ(read(RN5KorLdbReadData, 1505), "10");
  EXPECT_EQ(read(RN5LoadTraceLDB, 274), "10");
}

TEST_F(Databases, WhoIsReplacedIsToldWhileItsImageIsThere) {
  readChinese(kDbMainland);
  readChinese(kDbTaiwan);
  read(RN5LoadTraceLDB, 1505);
  EXPECT_EQ(ActiveDatabase(), kDbTaiwan) << "traces have an image of their own";
  read(RN5EngLdbReadData, kDbAlphabetic);
  read(RN5KorLdbReadData, kDbKorean);
  // 224 replaces 225, English replaces 224 and Korean replaces English, each time telling the one
  // before. Korean has no function registered, so Hong Kong replacing it adds nothing.
  EXPECT_EQ(left, "C225 C224 A265 ");
  readChinese(kDbHongKong);
  PYM_LDB_Exit();
  EXPECT_EQ(left, "C225 C224 A265 C226 ");
  read(RN5KorLdbReadData, kDbKorean);

  PYM_LDB_resetDBFileNameInfo();
  EXPECT_EQ(readChinese(kDbMainland), "1");
  EXPECT_EQ(ActiveDatabase(), kDbKorean) << "what can't be read replaces nothing";
}

TEST_F(Databases, AMakersDictionaryComesFromItsPathOrFromTheActiveDatabase) {
  Image text;
  EXPECT_TRUE(LoadMdbFile(kFile, &text));
  // The negative number of a database names its maker's dictionary. It serves when the given path
  // cannot be read and that database is active, but not for a null path.
  PYM_LDB_setDBFileName(false, -kDbTaiwan, kFile);
  EXPECT_FALSE(LoadMdbFile("nowhere", &text)) << "no Chinese database is active";
  readChinese(kDbTaiwan);
  EXPECT_TRUE(LoadMdbFile("nowhere", &text));
  EXPECT_FALSE(LoadMdbFile(nullptr, &text));
}

}  // namespace
