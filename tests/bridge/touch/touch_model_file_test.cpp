// What taps taught outlives a system that refuses to open or to write its file for a while.
#include "bridge/touch/touch_model_file.h"

#include <fcntl.h>
#include <gtest/gtest.h>
#include <sys/syscall.h>
#include <unistd.h>

#include <cerrno>
#include <cstdarg>
#include <cstdlib>
#include <filesystem>
#include <memory>

#include "bridge/files/files.h"
#include "engine/core/buffer/touch_model.h"

static bool refuses = false;

// In place of the system's.
extern "C" int open(const char* path, int flags, ...) {
  va_list arguments;
  va_start(arguments, flags);
  const int mode = va_arg(arguments, int);
  va_end(arguments);
  if (!refuses) return static_cast<int>(syscall(SYS_openat, AT_FDCWD, path, flags, mode));
  errno = EMFILE;
  return -1;
}

namespace {

namespace fs = std::filesystem;

class TouchModelFile : public testing::Test {
 protected:
  void SetUp() override {
    setenv("ORBE_DEVICE_ROOT", kRoot, 1);
    fs::create_directories(fs::path(kRoot) / "data/data/com.varnok.inputmethod");
    RN5WordSymbInit(input.get(), 0);
    ASSERT_EQ(PYM_Keylearn_Init(), kRn5Ok);
  }
  void TearDown() override {
    refuses = false;
    PYM_Keylearn_Exit();
    fs::remove_all(kRoot);
  }

  // A tap leaves its time in the model, which is enough to know it by. 0 without a model.
  RN5KeylearnData* model() {
    AttachTouchModel(input.get());
    return input->touch.data;
  }
  void tap(uint32_t time) { model()->pace.lastTime = time; }
  uint32_t lastTap() { return model() ? uint32_t{model()->pace.lastTime} : 0; }

  static constexpr const char* kRoot = "touch_model_file_test";
  std::unique_ptr<RN5WordSymbInfo> input = std::make_unique<RN5WordSymbInfo>();
};

TEST_F(TouchModelFile, IsNotEmptiedWhenItCannotBeOpened) {
  tap(77);
  PYM_Keylearn_Exit();
  refuses = true;
  EXPECT_NE(PYM_Keylearn_Init(), kRn5Ok);
  EXPECT_EQ(lastTap(), 0u);
  refuses = false;
  PYM_Keylearn_Exit();
  EXPECT_EQ(PYM_Keylearn_Init(), kRn5Ok);
  EXPECT_EQ(lastTap(), 77u);
}

TEST_F(TouchModelFile, WaitsUntilItCanBeWritten) {
  tap(77);
  refuses = true;
  PYM_Keylearn_Exit();
  EXPECT_EQ(PYM_Keylearn_Init(), kRn5Ok);
  EXPECT_EQ(lastTap(), 77u);
  refuses = false;
  PYM_Keylearn_Exit();
  PYM_Keylearn_Init();
  EXPECT_EQ(lastTap(), 77u);
}

}  // namespace
