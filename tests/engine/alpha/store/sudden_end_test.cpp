// The store may lie in mapped memory, and the process may end at any moment: no word may be missing then.
#include <gtest/gtest.h>
#include <sys/mman.h>
#include <sys/ptrace.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>

#include "engine/alpha/store/room.h"
#include "tests/support/store_typist.h"

namespace {

class StoreSuddenEnd : public testing::Test {
 protected:
  StoreSuddenEnd() {
    RN5AWDLMInit(typist.ling(), nullptr, 0);
    RN5AWDLMInit(typist.ling(), static_cast<uint8_t*>(memory), sizeof(StoreBuffer));
  }
  ~StoreSuddenEnd() override { munmap(memory, sizeof(StoreBuffer)); }

  // What the next start finds: the words whose ids lead to them.
  bool hasAll(const std::vector<std::u16string>& words) {
    const auto isText = [this](const StoredWord& word, const std::u16string& text) {
      return word.text < kStoreText - store.freeText &&
             HasTextOf(store, word, Units(text), static_cast<uint32_t>(text.size()));
    };
    return std::all_of(words.begin(), words.end(), [&](const std::u16string& text) {
      return std::any_of(store.words, store.words + store.wordCount, [&](const StoredWord& word) {
        return WordOfId(store, word.id) == &word && isText(word, text);
      });
    });
  }

  // Another process makes the change, and stops after each of its instructions. `look` tells whether to go on. False
  // where nobody may be watched.
  template <typename Change, typename Look>
  bool watch(Change change, Look look) {
    const pid_t other = fork();
    if (other == 0) {
      if (ptrace(PTRACE_TRACEME, 0, nullptr, nullptr) != 0) _exit(1);
      raise(SIGSTOP);
      change();
      _exit(0);
    }
    int status = 0;
    waitpid(other, &status, 0);
    if (WIFEXITED(status)) return false;
    while (WIFSTOPPED(status) && (WSTOPSIG(status) == SIGTRAP || WSTOPSIG(status) == SIGSTOP) && look()) {
      ptrace(PTRACE_SINGLESTEP, other, nullptr, nullptr);
      waitpid(other, &status, 0);
    }
    if (WIFSTOPPED(status)) {
      kill(other, SIGKILL);
      waitpid(other, &status, 0);
    }
    return true;
  }

  StoreTypist typist;
  void* memory = mmap(nullptr, sizeof(StoreBuffer), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
  StoreBuffer& store = *static_cast<StoreBuffer*>(memory);
};

TEST_F(StoreSuddenEnd, LosesNoWordThatMoves) {
  const std::vector<std::u16string> words = {u"marzipan", u"zorbling", u"quorble", u"vlim"};
  for (const std::u16string& word : words) typist.add(word);
  for (char16_t i = 0; i < 254; ++i) typist.add({u'a', static_cast<char16_t>(0x4E00 + i)});  // both bytes count
  const auto isThere = [&] { return hasAll(words); };
  for (const uint32_t from : {257u, 254u}) {
    const uint32_t to = 254 + 257 - from;
    const uint16_t id = store.words[from].id;
    if (!watch([&] { _RN5AW_DLM_MoveRecord(&typist.cmn(), id, to); }, isThere)) GTEST_SKIP();
    EXPECT_TRUE(isThere());
    EXPECT_EQ(store.records[id], to);
  }
}

// The first word has no text, so the others move up; the last one belongs to the front.
TEST_F(StoreSuddenEnd, LosesNoWordThatIsMended) {
  const std::vector<std::u16string> words = {u"marzipan", u"zorbling", u"quorble"};
  for (const std::u16string& word : words) typist.add(word);
  typist.add(u"vlim");
  store.words[0].length = 0;
  store.words[2].kind = kConfirmedWord;
  store.words[2].language = 265;
  const auto mend = [this] { _RN5AW_DLM_RepairContent(&typist.cmn()); };
  const auto areDone = [this] { return store.wordCount == 3 && store.words[2].kind == kConfirmedWord; };
  if (!watch(mend, [&] { return hasAll(words) && !areDone(); })) GTEST_SKIP();
  EXPECT_TRUE(hasAll(words));
  EXPECT_TRUE(areDone());
}

// A full store has no record where the moved word could wait.
TEST_F(StoreSuddenEnd, LosesNoAddedWordOfAFullStore) {
  constexpr uint16_t kFirst = 0x4E00;
  for (uint32_t i = 0; i < kStoreWords; ++i) {
    const uint16_t text = static_cast<uint16_t>(kFirst + i);
    AppendStoredWord(&typist.cmn(), {&text, 1, 1, kUserCategory, 265, kConfirmedWord});
  }
  constexpr uint16_t kAdded = kStoreWords - 2;
  store.words[kAdded].kind = kAddedWord;
  _RN5AW_DLM_RepairContent(&typist.cmn());
  EXPECT_EQ(store.wordCount, kStoreWords - 1) << "the oldest word made way";
  EXPECT_EQ(WordOfId(store, kStoreWords - 1), nullptr);
  EXPECT_EQ(store.text[store.words[0].text], kFirst + kAdded);
}

TEST_F(StoreSuddenEnd, LosesNoTextThatMoves) {
  const std::vector<std::u16string> words = {u"zorbling", u"quorble", u"marzipan"};
  typist.add(u"ab");
  for (const std::u16string& word : words) typist.add(word);
  _RN5AW_DLM_DeleteRecord(&typist.cmn(), store.words[3].id);
  store.freeText = 0;  // the process ended while texts moved before
  const auto isMoved = [this] { return store.words[0].text == 15; };
  const auto makeRoom = [this] { _RN5AW_DLM_MakeRoom(&typist.cmn(), 2); };
  if (!watch(makeRoom, [&] { return hasAll(words) && !isMoved(); })) GTEST_SKIP();
  EXPECT_TRUE(hasAll(words));
  EXPECT_TRUE(isMoved());
}

}  // namespace
