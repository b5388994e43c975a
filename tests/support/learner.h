// A typist whose engine learns: with a user dictionary, a context database and room for shortcuts.
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "engine/alpha/learned/context_database.h"
#include "engine/alpha/learned/substitutions.h"
#include "engine/alpha/learned/user_dictionary.h"
#include "engine/alpha/learned/user_words.h"
#include "tests/support/typist.h"

class Learner : public Typist {
 public:
  explicit Learner(std::vector<uint8_t> database = {}) : Typist(std::move(database)) {
    RN5AWRUDBInit(ling(), words.data(), static_cast<uint16_t>(words.size()), nullptr);
    RN5AWCDBInit(ling(), context.data(), static_cast<uint16_t>(context.size()), nullptr);
    RN5AWASDBInit(ling(), shortcuts.data(), static_cast<uint16_t>(shortcuts.size()), nullptr);
    RN5AWSetUDBDelayedReorder(ling(), 0, 0);
  }

  // Takes a word as the application does. False when it isn't offered.
  bool choose(const std::string& word) {
    const int index = find(word);
    if (index < 0) return false;
    const std::vector<uint16_t> text(word.begin(), word.end());
    RN5AWSelLstSelWord(ling(), static_cast<uint32_t>(index), 0);
    RN5AWNoteWordDone(ling(), text.data(), static_cast<uint32_t>(text.size()), static_cast<uint32_t>(text.size()));
    RN5ClearAllSymbs(&info());
    build();
    return true;
  }
  bool writeAndChoose(const std::string& word) {
    write(word);
    return choose(word);
  }

  uint32_t add(const std::u16string& word) { return RN5AWUDBAddWord(ling(), Units(word), Length(word)); }
  uint32_t remove(const std::u16string& word) { return RN5AWUDBDeleteWord(ling(), Units(word), Length(word)); }
  bool has(const std::u16string& word) { return RN5AWUDBFindWord(ling(), Units(word), Length(word)) == kRn5Ok; }

  // As the dictionary keeps it; -1 for a word that it doesn't have.
  int frequency(const std::u16string& word) {
    RN5AWUserWord stored;
    return findStored(word, &stored) ? stored.frequency : -1;
  }
  void setFrequency(const std::u16string& word, uint32_t frequency) {
    RN5AWUserWord stored;
    if (!findStored(word, &stored)) return;
    WordRing ring = UserDictionary(ling());
    ring.setNumber(stored.record.at + 1, frequency);
    ring.seal();
  }
  uint32_t userWords() {
    uint16_t count = 0;
    RN5AWUDBGetWordCount(ling(), &count);
    return count;
  }

  static uint32_t Length(const std::u16string& text) { return static_cast<uint32_t>(text.size()); }

  std::vector<uint8_t> words = std::vector<uint8_t>(kRudbMinSize);
  std::vector<uint8_t> context = std::vector<uint8_t>(kCdbMinSize);
  std::vector<uint8_t> shortcuts = std::vector<uint8_t>(kAsdbMinSize);

 private:
  bool findStored(const std::u16string& word, RN5AWUserWord* stored) {
    const WordRing ring = UserDictionary(ling());
    RingRecord record;
    for (WordRing::Walk walk = ring.all(); walk.next(&record);) {
      if (ReadUserWord(ring, record, stored) && stored->length == word.size() &&
          std::equal(word.begin(), word.end(), stored->symbols)) {
        return true;
      }
    }
    return false;
  }
};
