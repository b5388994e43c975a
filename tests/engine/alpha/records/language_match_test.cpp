#include "engine/alpha/records/language_match.h"

#include <gtest/gtest.h>

#include <string>

#include "tests/support/aw_engine.h"

namespace {

constexpr uint8_t kNo = 0;
constexpr uint8_t kYes = 1;
constexpr uint8_t kUndecided = 2;

uint8_t Match(const std::u16string& text, uint32_t language) {
  static AwEngine engine;
  uint8_t match = kUndecided;
  const uint32_t status = RN5AWIsLanguageMatch(engine.ling(), reinterpret_cast<const uint16_t*>(text.data()),
                                               static_cast<uint16_t>(text.size()), language, &match);
  EXPECT_TRUE(status == (match == kUndecided ? kRn5NotMatched : kRn5Ok));
  return match;
}

TEST(LanguageMatch, TellsLanguagesByTheirLetterSequences) {
  const struct {
    uint32_t language;
    const char16_t* text;
  } kTexts[] = {
      {9,
       u"When we came home from the garden there was nobody in the house, but somebody had left the light on and "
       u"there was a letter on the table which told us where the others were."},
      {7,
       u"Als wir aus dem Garten nach Hause kamen, war niemand da, aber jemand hatte das Licht brennen lassen, und "
       u"auf dem Tisch lag ein Brief, in dem stand, wo die anderen waren."},
      {12,
       u"Quand nous sommes rentrés du jardin, il n'y avait personne dans la maison, mais quelqu'un avait laissé la "
       u"lumière allumée et sur la table il y avait une lettre qui disait où étaient les autres."},
      {10,
       u"Cuando volvimos del jardín no había nadie en la casa, pero alguien había dejado la luz encendida y sobre "
       u"la mesa había una carta que decía dónde estaban los demás."},
      {21,
       u"Kiedy wróciliśmy z ogrodu, w domu nie było nikogo, ale ktoś zostawił zapalone światło, a na stole leżał "
       u"list, w którym było napisane, gdzie są pozostali."},
  };
  for (const auto& text : kTexts) {
    for (const auto& other : kTexts) {
      EXPECT_EQ(Match(text.text, other.language), text.language == other.language ? kYes : kNo)
          << text.language << " as " << other.language;
    }
    EXPECT_EQ(Match(text.text, 88), kUndecided) << "nothing is known of that language";
    EXPECT_EQ(Match(text.text, 200), kNo);
  }
}

TEST(LanguageMatch, TellsSomeLanguagesByTheirScriptAlone) {
  EXPECT_EQ(Match(u"\u0531\u0532", 90), kYes);
  EXPECT_EQ(Match(u"\u0531\u0532", 9), kNo);
  EXPECT_EQ(Match(u"\uD55C\uAD6D", 18 + 256), kYes) << "only the language's number counts";
  EXPECT_EQ(Match(u"\u0531 and more", 90), kNo) << "of two scripts";
  EXPECT_EQ(Match(u"12 + 3", 9), kNo);
}

}  // namespace
