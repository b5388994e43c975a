// Pinyin syllables in bopomofo letters, numbered from 0 in the order of Unicode.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

// Empty for a syllable that bopomofo doesn't write.
inline std::vector<uint8_t> BopomofoLetters(const std::string& pinyin) {
  // The numbers matter further down: 11 to 13 and 14 upwards are tested as ranges, so an initial
  // can't change its place here without changing those tests.
  static const std::map<std::string, uint8_t> initials = {
      {"b", 0},   {"p", 1},   {"m", 2},   {"f", 3},  {"d", 4},  {"t", 5},  {"n", 6},
      {"l", 7},   {"g", 8},   {"k", 9},   {"h", 10}, {"j", 11}, {"q", 12}, {"x", 13},
      {"zh", 14}, {"ch", 15}, {"sh", 16}, {"r", 17}, {"z", 18}, {"c", 19}, {"s", 20}};
  // Goes on where the initials stop, so that one row of numbers runs from 0 to 36, which is V.
  enum : uint8_t { A = 21, O, E, EH, AI, EI, AO, OU, AN, EN, ANG, ENG, ER, I, U, V };
  static const std::map<std::string, std::vector<uint8_t>> finals = {
      {"a", {A}},         {"o", {O}},        {"e", {E}},         {"ai", {AI}},      {"ei", {EI}},       {"ao", {AO}},
      {"ou", {OU}},       {"an", {AN}},      {"en", {EN}},       {"ang", {ANG}},    {"eng", {ENG}},     {"er", {ER}},
      {"i", {I}},         {"ia", {I, A}},    {"io", {I, O}},     {"ie", {I, EH}},   {"iao", {I, AO}},   {"iu", {I, OU}},
      {"ian", {I, AN}},   {"in", {I, EN}},   {"iang", {I, ANG}}, {"ing", {I, ENG}}, {"iong", {V, ENG}}, {"u", {U}},
      {"ua", {U, A}},     {"uo", {U, O}},    {"uai", {U, AI}},   {"ui", {U, EI}},   {"uan", {U, AN}},   {"un", {U, EN}},
      {"uang", {U, ANG}}, {"ong", {U, ENG}}, {"v", {V}},         {"ve", {V, EH}},   {"van", {V, AN}},   {"vn", {V, EN}},
      {"ue", {V, EH}}};
  // What a "y" or "w" stands for when it begins the syllable.
  static const std::map<std::string, std::string> bare = {
      {"yi", "i"},    {"ya", "ia"},    {"yo", "io"},     {"ye", "ie"},    {"yao", "iao"},   {"you", "iu"},
      {"yan", "ian"}, {"yin", "in"},   {"yang", "iang"}, {"ying", "ing"}, {"yong", "iong"}, {"yu", "v"},
      {"yue", "ve"},  {"yuan", "van"}, {"yun", "vn"},    {"wu", "u"},     {"wa", "ua"},     {"wo", "uo"},
      {"wai", "uai"}, {"wei", "ui"},   {"wan", "uan"},   {"wen", "un"},   {"wang", "uang"}, {"weng", "ong"}};

  std::vector<uint8_t> letters;
  std::string final = pinyin;
  // These are looked up whole because they have no initial: "yuan" becomes "van" and gives {36,
  // 29}.
  if (const auto found = bare.find(pinyin); found != bare.end()) {
    final = found->second;
  } else {
    // In the table only zh, ch and sh have an h in second place, so "shang" is cut into "sh" and
    // "ang".
    const size_t length = pinyin.size() > 1 && pinyin[1] == 'h' ? 2 : 1;
    if (const auto initial = initials.find(pinyin.substr(0, length)); initial != initials.end()) {
      letters.push_back(initial->second);
      final = pinyin.substr(length);
      const uint8_t i = initial->second;
      // Has to come before the lookup of finals, which would add the letter of i: "shi" gives
      // {16}, not {16, 34}.
      if (i >= 14 && final == "i") return letters;  // zhi, chi, shi, ri, zi, ci, si
      // After j, q and x a written u means v: "juan" gives {11, 36, 29}, while "guan" keeps its u
      // and gives {8, 35, 29}.
      if (i >= 11 && i <= 13 && final[0] == 'u') final[0] = 'v';
    }
  }
  const auto found = finals.find(final);
  // An initial found before is dropped as well, so the caller gets a whole syllable or nothing.
  if (found == finals.end()) return {};
  letters.insert(letters.end(), found->second.begin(), found->second.end());
  return letters;
}
