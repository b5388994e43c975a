// What is written replaces a file or leaves it as it was, wherever that is and whoever owns it. Others call meanwhile.
#include "bridge/files/files.h"

#include <gtest/gtest.h>
#include <pthread.h>
#include <signal.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <sys/syscall.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <filesystem>
#include <fstream>
#include <functional>
#include <future>
#include <limits>
#include <mutex>
#include <string>
#include <tuple>
#include <utility>

#include "bridge/alpha/alphabetic.h"
#include "bridge/alpha/korean.h"
#include "bridge/files/databases.h"
#include "bridge/natives.h"

namespace fs = std::filesystem;

static bool hurried = false;
// What happens when this thread writes next, or waits for another one.
static thread_local std::function<void()> onWriting, onWaiting;

// In place of the system's. In a hurry it takes a few bytes, or is called away before it took any.
extern "C" ssize_t write(int file, const void* bytes, size_t size) {
  if (const auto happens = std::exchange(onWriting, nullptr)) happens();
  static bool calledAway = false;
  calledAway = hurried && !calledAway;
  if (!calledAway) return syscall(SYS_write, file, bytes, hurried ? std::min<size_t>(size, 4) : size);
  errno = EINTR;
  return -1;
}

extern "C" int pthread_cond_wait(pthread_cond_t* condition, pthread_mutex_t* mutex) {
  constexpr timespec kNever = {std::numeric_limits<time_t>::max(), 0};
  if (const auto happens = std::exchange(onWaiting, nullptr)) happens();
  return pthread_cond_timedwait(condition, mutex, &kNever);
}

namespace {

// A folder of its own, which is gone afterwards.
class Files : public testing::Test {
 protected:
  void SetUp() override { fs::create_directory(kFolder); }
  void TearDown() override { fs::remove_all(kFolder); }

  static bool write(const fs::path& path, const std::string& text) {
    return WriteFile(path.c_str(), Bytes(text.data(), text.size()));
  }
  static std::string read(const fs::path& path) {
    Image image;
    return ReadDataFromFile(path.c_str(), &image) ? std::string(image.data.get(), image.data.get() + image.size) : "";
  }
  // Root may write to everything. Its folder goes to somebody who may not.
  bool writeAsUser(const fs::path& path, const std::string& text) const {
    constexpr uid_t kUser = 1234;
    if (geteuid() != 0) return write(path, text);
    if (chown(kFolder.c_str(), kUser, -1) != 0 || seteuid(kUser) != 0) return false;
    const bool written = write(path, text);
    return seteuid(0) == 0 && written;
  }
  size_t count() const { return std::distance(fs::directory_iterator(kFolder), fs::directory_iterator()); }

  const fs::path kFolder = "files_test.folder";
  const fs::path kPlain = kFolder / "words";
  const fs::path kLink = kFolder / "link";
  const fs::path kLongest = kFolder / std::string(255, 'n');  // leaves no name for a file beside it
};

TEST_F(Files, AreReplacedWhereverTheyAre) {
  fs::create_symlink("further", kLink);
  fs::create_symlink("../" + kPlain.string(), kFolder / "further");
  for (const fs::path& path : {kPlain, kLink, kLongest}) {
    for (const char* text : {"old", "newer", "short"}) {
      EXPECT_TRUE(write(path, text));
      EXPECT_EQ(read(path), text);
    }
  }
  EXPECT_TRUE(fs::is_symlink(kLink));
  EXPECT_EQ(read(kPlain), "short") << "it is where the link leads";
  EXPECT_EQ(count(), 4u) << "nothing is left beside them";
  EXPECT_FALSE(write(kFolder / "nowhere" / "file", "new"));
  EXPECT_FALSE(write("/dev/full", "new"));
}

TEST_F(Files, AreWrittenWholeHoweverLittleTheSystemTakesAtOnce) {
  hurried = true;
  const bool written = write(kPlain, "the user's words");
  hurried = false;
  EXPECT_TRUE(written);
  EXPECT_EQ(read(kPlain), "the user's words");
}

TEST_F(Files, KeepTheirOwnerAndWhoMayReadThem) {
  const auto access = [this] {
    struct stat info = {};
    stat(kPlain.c_str(), &info);
    return std::tuple(info.st_uid, info.st_gid, info.st_mode);
  };
  write(kPlain, "private");
  EXPECT_EQ(chown(kPlain.c_str(), 1234, 2345), geteuid() == 0 ? 0 : -1) << "only root gives files away";
  EXPECT_EQ(chmod(kPlain.c_str(), 0640), 0);
  const auto before = access();
  EXPECT_TRUE(write(kPlain, "as private"));
  EXPECT_EQ(access(), before);
}

// A restored backup may leave a file to another user, in a folder of the application's.
TEST_F(Files, OfAnotherUserAreReplaced) {
  if (geteuid() != 0) GTEST_SKIP() << "only root can make them";
  write(kPlain, "old");
  EXPECT_TRUE(writeAsUser(kPlain, "new"));
  EXPECT_EQ(read(kPlain), "new");
}

// The new file is as closed as the old one from its first byte on.
TEST_F(Files, AreReplacedAfterAProcessThatWasStopped) {
  const fs::path left = kFolder / "words.new";
  write(kPlain, "old");
  write(left, "ne");
  for (const fs::path& path : {kPlain, left}) fs::permissions(path, fs::perms::owner_read);
  EXPECT_TRUE(writeAsUser(kPlain, "new"));
  EXPECT_EQ(read(kPlain), "new");
  EXPECT_EQ(count(), 1u);
}

// Room for files runs out as on a full disk.
TEST_F(Files, StayAsTheyAreWhenThereIsNoRoomForTheNewOne) {
  write(kPlain, "the user's words");
  write(kLongest, "the user's words");
  fs::create_symlink("words", kLink);
  rlimit before;
  getrlimit(RLIMIT_FSIZE, &before);
  const rlimit little = {10000, before.rlim_max};
  signal(SIGXFSZ, SIG_IGN);
  setrlimit(RLIMIT_FSIZE, &little);
  for (const fs::path& path : {kPlain, kLink, kLongest}) EXPECT_FALSE(write(path, std::string(20000, 'n')));
  setrlimit(RLIMIT_FSIZE, &before);
  signal(SIGXFSZ, SIG_DFL);
  for (const fs::path& path : {kPlain, kLink, kLongest}) EXPECT_EQ(read(path), "the user's words");
  EXPECT_EQ(count(), 3u);
}

// The disk is a pipe here, which takes nothing before somebody reads. Who waits for that never ends.
TEST_F(Files, AreSavedInTheOrderOfTheCallsWhileOthersType) {
  const auto save = [](const fs::path& path, const std::string& text) {
    std::promise<void> called;
    std::future<RN5Status> saved = std::async(std::launch::async, [=, &called] {
      return SaveFile(typingCalls, path.c_str(), [&](std::string* bytes) {
        called.set_value();
        *bytes = text;
        return kRn5Ok;
      });
    });
    called.get_future().wait();
    const std::lock_guard<Lock> typing(typingCalls);
    return saved;
  };
  const fs::path disk = kFolder / "disk";
  ASSERT_EQ(mkfifo(disk.c_str(), 0666), 0);
  std::future<RN5Status> saves[] = {save(disk, "words"), save(kPlain, "old"), save(kPlain, "new")};
  std::string words(5, ' ');
  std::ifstream(disk).read(words.data(), 5);
  for (std::future<RN5Status>& saved : saves) EXPECT_EQ(saved.get(), kRn5Ok);
  EXPECT_EQ(words, "words");
  EXPECT_EQ(read(kPlain), "new");
}

TEST_F(Files, AreSavedAsTheWordsWereWhateverIsLearnedMeanwhile) {
  const struct {
    std::function<void(Bytes)> load;
    RN5Status (*save)(const char* path);
  } languages[] = {{PYM_ENG_Load_ExportUdb, ENG_ExportUdbToFile}, {PYM_KOR_InitUdb, KOR_ExportUdb}};
  for (const auto& words : languages) {
    words.load(Bytes("old", 3));
    onWriting = [&] { words.load(Bytes("new", 3)); };
    EXPECT_EQ(words.save(kPlain.c_str()), kRn5Ok);
    EXPECT_FALSE(onWriting);
    EXPECT_EQ(read(kPlain).substr(0, 3), "old");
  }
}

TEST_F(Files, AreGatheredWhileNobodyTypes) {
  const auto mayType = [] {
    auto* const service = reinterpret_cast<pthread_mutex_t*>(&typingCalls);
    return pthread_mutex_trylock(service) == 0 && pthread_mutex_unlock(service) == 0;
  };
  SaveFile(typingCalls, kPlain.c_str(), [&](std::string*) {
    EXPECT_FALSE(std::async(std::launch::async, mayType).get());
    return kRn5Failed;
  });
  EXPECT_TRUE(std::async(std::launch::async, mayType).get());
}

// The call comes while they are written. That goes on when the call waits, or when it is done too early.
TEST_F(Files, AreThereForACallThatNeedsThemOnTheDisk) {
  const auto save = [this](const char* text) {
    return SaveFile(typingCalls, kPlain.c_str(), [=](std::string* bytes) {
      *bytes = text;
      return kRn5Ok;
    });
  };
  const std::function<bool()> calls[] = {
      [this] { return nativeImPYMExit(nullptr, nullptr) && read(kPlain) == "words"; },
      [this] {
        Image imported;
        return LoadMdbFile(kPlain.c_str(), &imported);
      },
      [&] { return save("newer words") == kRn5Ok && read(kPlain) == "newer words"; },
  };
  for (const auto& call : calls) {
    std::promise<void> goOn;
    std::future<bool> found;
    onWriting = [&] {
      found = std::async(std::launch::async, [&] {
        onWaiting = [&] { goOn.set_value(); };
        const bool isThere = call();
        if (onWaiting) onWaiting();
        return isThere;
      });
      goOn.get_future().wait();
    };
    EXPECT_EQ(save("words"), kRn5Ok);
    EXPECT_TRUE(found.valid() && found.get());
    fs::remove(kPlain);
  }
}

TEST_F(Files, OfAnAbsurdLengthAreNotRead) {
  write(kPlain, "a database");
  fs::resize_file(kPlain, 1u << 30);
  EXPECT_EQ(read(kPlain), "");
}

}  // namespace
