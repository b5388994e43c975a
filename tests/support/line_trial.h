// Fresh lines of text that a database is tried on.
#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "handwriting/characters/model.h"
#include "handwriting/front/hwr_api.h"
#include "tests/support/drawn_line.h"
#include "tests/support/stroke_data.h"

// The characters that a database can read, as far as the folder has their strokes.
inline std::vector<DrawnCharacter> KnownCharacters(const std::string& folder, const std::vector<uint8_t>& database) {
  const Bytes bytes(database.data(), database.size());
  const uint32_t start = bytes.le32(4), end = bytes.le32(8);
  WTModel model;
  std::vector<DrawnCharacter> characters;
  if (end <= start || !LayOutModel(bytes.part(start, end - start), &model)) return characters;
  for (int i = 0; i < model.classCount; ++i) {
    characters.push_back(ReadStrokeData(folder, static_cast<char16_t>(model.classCodes[i])));
    if (characters.back().strokes.empty()) characters.pop_back();
  }
  return characters;
}

// What was written, and what is read of it.
class LineTrial {
 public:
  void read(DrawnLine drawn, const std::u16string& text, void* block) {
    uint16_t result[974];
    HwrRecogText(drawn.ink.data(), static_cast<uint16_t>(drawn.ink.pairs()), 0, block, result, 1, nullptr, nullptr,
                 nullptr, 0);
    std::u16string read;
    for (const uint16_t* at = result; *at && *at != 0xFFFF; ++at) read += static_cast<char16_t>(*at);
    add(text, read);
  }
  void add(const std::u16string& text, const std::u16string& read) {
    total_ += text.size();
    wrong_ += Differences(text, read);
  }
  double percentRight() const { return 100 - 100. * static_cast<double>(wrong_) / static_cast<double>(total_); }

 private:
  // Characters that must be changed, added or left out to make one text of the other.
  static size_t Differences(const std::u16string& a, const std::u16string& b) {
    std::vector<size_t> row(b.size() + 1);
    for (size_t j = 0; j <= b.size(); ++j) row[j] = j;
    for (size_t i = 1; i <= a.size(); ++i) {
      size_t diagonal = row[0]++;
      for (size_t j = 1; j <= b.size(); ++j) {
        const size_t next = std::min({row[j] + 1, row[j - 1] + 1, diagonal + (a[i - 1] != b[j - 1])});
        diagonal = row[j];
        row[j] = next;
      }
    }
    return row[b.size()];
  }

  size_t total_ = 0, wrong_ = 0;
};
