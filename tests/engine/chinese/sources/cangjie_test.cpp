// Characters by their Cangjie code.
#include <gtest/gtest.h>

#include <string>
#include <vector>

#include "engine/chinese/dictionaries/dictionary.h"
#include "tests/support/cp_typist.h"
#include "tests/support/written_cdb.h"

namespace {

using Words = std::vector<std::u16string>;

Words Write(CpTypist& typist, const std::u16string& keys) {
  return typist.write(keys) == kRn5Ok ? typist.offered() : Words();
}

TEST(CpCangjie, CodesAsTypedThenLongerOnes) {
  CpTypist typist(WrittenCdb().bytes(), kCpCangjie);
  const struct {
    std::u16string keys;
    Words offered;
    std::string spelling;
  } cases[] = {
      {u"o", {u"人", u"你", u"他", u"会"}, "o"},  // each letter that is missing costs more than any frequency
      {u"on", {u"你"}, "on"},
      {u"ONF", {u"你"}, "onf"},
      {u"onfg", {}, ""},
      {u"z", {}, ""},
      {u"\xFF1F", {u"一", u"人"}, "?"},
      {u"\xFF1Fnd", {u"好"}, "?nd"},
      {u"wmgi", {u"国"}, "wmgi"},
      {u"wmgiaa", {}, ""},
  };
  for (const auto& test : cases) {
    Words offered = Write(typist, test.keys);
    if (test.spelling == "?") offered.resize(2);  // all characters, the shortest codes first
    EXPECT_EQ(offered, test.offered) << test.spelling;
    if (offered.empty()) continue;
    std::string spelling = typist.spelling();
    for (char& c : spelling) c = c == '\x1F' ? '?' : static_cast<char>(c | 0x20);
    EXPECT_EQ(spelling, test.spelling);
  }
}

TEST(CpCangjie, QuickTakesTheFirstAndTheLastLetter) {
  CpTypist typist(WrittenCdb().bytes(), kCpQuickCangjie);
  EXPECT_EQ(Write(typist, u"o"), (Words{u"人", u"你", u"他", u"会"}));
  EXPECT_EQ(typist.spelling(), "O");
  EXPECT_EQ(Write(typist, u"of"), (Words{u"你"}));
  EXPECT_EQ(typist.spelling(), "OF");
  EXPECT_EQ(Write(typist, u"oo"), Words()) << "人 has one letter only";
  EXPECT_EQ(typist.write(u"ofx"), kRn5InputNotBuildable);
  CpTypist without(SmallCdb().bytes());
  EXPECT_EQ(RN5CPSetInputMode(without.ling(), kCpQuickCangjie), kRn5NoTableForMode);
}

TEST(CpCangjie, WhatWasChosenStandsHigher) {
  std::vector<uint8_t> buffer(16384);
  CpTypist typist(WrittenCdb().bytes(), kCpCangjie);
  RN5CPUdbActivate(typist.ling(), nullptr, buffer.data(), static_cast<uint32_t>(buffer.size()));
  EXPECT_EQ(typist.commit(u"o", {u"他"}), kRn5Ok);
  EXPECT_EQ(Write(typist, u"o"), (Words{u"人", u"他", u"你", u"会"}));
  uint32_t source = 0;
  RN5CPPhrase phrase;
  RN5CPGetPhrase(typist.ling(), 1, &phrase, nullptr, &source);
  EXPECT_EQ(source, kCpFromUser);
}

}  // namespace
