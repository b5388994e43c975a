// A word is taken apart from its end. Each ending says what it stands behind and what it makes of that: in 갔어요 it is
// 요 behind 갔어, then ㅆ어 behind 가, which is a word.
#include "engine/alpha/korean/endings.h"

#include <algorithm>
#include <string_view>

#include "engine/alpha/korean/jamo.h"
#include "engine/alpha/korean/segments.h"

namespace {

using Form = std::u16string_view;

enum Part {
  kWord,       // of the database or the user: 집, 가다, and 가, 먹어 or 해 of a verb
  kPlace,      // 집에, which may be stressed: 집에는
  kStem,       // 가 of 가다, 갔 of 갔다
  kStatement,  // 간다, which may be reported: 간다고
  kClause,     // 가지, which may be polite: 가지요
  kWhole,      // any but a stem
};

struct Endings {
  Part behind;
  Part makes;
  Form forms;  // 은/는: one behind a consonant, one behind a vowel. ㄴ: in the last syllable
};

constexpr Endings kEndings[] = {
    {kWord, kWhole,
     u"은/는 이/가 을/를 과/와 의 도 이나/나 이랑/랑 이라도/라도 이야/야 이에요/예요 이라서/라서 이라고/라고"},
    {kWord, kWhole, u"보다 처럼 마다 밖에 조차 마저 대로 만큼 뿐 씩 /고 /지 /면 /네 /니까"},
    {kWord, kPlace, u"에 에서 에게 한테 께 께서 으로/로 까지 부터 들 만 하고"},
    {kPlace, kWhole, u"는 도 만 은 의 이 을 요"},
    {kWord, kStem, u"이 ㅆ"},
    {kWord, kClause, u"서 ㅆ어"},
    {kWord, kWhole, u"요 야 라 ㅆ어도 ㅆ어야"},
    {kStem, kStem, u"으시/시 겠"},
    {kStem, kWord, u"으셔/셔"},
    {kStem, kClause, u"고 지 네 게 나 는데 는지 은데/ㄴ데 은지/ㄴ지 을까/ㄹ까 을게/ㄹ게 을래/ㄹ래 거든 던데 더라고"},
    {kStem, kClause, u"는대/ㄴ대 대 으니까/니까 으세/세 으려고/려고 잖아 겠어"},
    {kStem, kWhole, u"자 기 는 던 거나 더라 도록 냐 니 지만 죠 다가 은/ㄴ 을/ㄹ 음/ㅁ"},
    {kStem, kWhole, u"으면/면 으러/러 으려면/려면 으며/며 습니다/ㅂ니다 읍시다/ㅂ시다 으십시오/십시오"},
    {kStem, kStatement, u"다 는다/ㄴ다 자 으라/라"},
    {kStatement, kWhole, u"고 면 는"},
    {kClause, kWhole, u"요"},
};

constexpr uint32_t kLongestWord = 16;  // syllables

struct Syllables {
  uint32_t length = 0;
  uint16_t units[kLongestWord + 1];
};

bool IsListed(RN5KLingInfo* korean, Syllables text, Part wanted) {
  if (wanted != kWord && wanted != kWhole && wanted != kStem) return false;
  if (wanted == kStem) text.units[text.length++] = u'다';
  RN5SymbWord keys;
  return _RN5K_Hangul2Jamo(text.units, text.length, &keys, true, korean->trikey) == kRn5Ok &&
         IsKoreanWord(korean, keys.symbols, keys.length);
}

// Empty when the text has another ending, or nothing else.
Syllables Without(Syllables text, Form ending) {
  if (ending.empty()) return {};
  const bool joins = !IsSyllable(ending[0]);
  const Form behind = ending.substr(joins);
  if (text.length <= behind.size()) return {};
  text.length -= static_cast<uint32_t>(behind.size());
  if (!std::equal(behind.begin(), behind.end(), text.units + text.length)) return {};
  if (!joins) return text;
  uint16_t& last = text.units[text.length - 1];
  uint16_t final = FinalOfSyllable(last);
  last = WithoutFinal(last);
  RN5KJamoToCompatibilityJamo(&final, 1);
  return final == ending[0] ? text : Syllables{};
}

// Whether the forms for vowels stand behind it. So they do behind ㄹ where the others begin with 으: 서울로.
bool EndsAsVowel(const Syllables& text, Form behindConsonant) {
  constexpr uint16_t kFinalL = 0x11AF;
  const uint16_t final = FinalOfSyllable(text.units[text.length - 1]);
  return final == 0 || (final == kFinalL && behindConsonant.starts_with(u'으'));
}

Form TakeUpTo(char16_t separator, Form* rest) {
  const size_t end = std::min(rest->find(separator), rest->size());
  const Form first = rest->substr(0, end);
  rest->remove_prefix(std::min(end + 1, rest->size()));
  return first;
}

bool IsPart(RN5KLingInfo* korean, const Syllables& text, Part wanted);

bool HasEnding(RN5KLingInfo* korean, const Syllables& text, const Endings& endings) {
  for (Form forms = endings.forms; !forms.empty();) {
    Form behindVowel = TakeUpTo(u' ', &forms);
    const Form behindConsonant = TakeUpTo(u'/', &behindVowel);
    if (behindVowel.empty()) behindVowel = behindConsonant;
    for (const bool vowel : {false, true}) {
      const Syllables rest = Without(text, vowel ? behindVowel : behindConsonant);
      if (rest.length == 0 || EndsAsVowel(rest, behindConsonant) != vowel) continue;
      if (IsPart(korean, rest, endings.behind)) return true;
    }
  }
  return false;
}

bool IsPart(RN5KLingInfo* korean, const Syllables& text, Part wanted) {
  const auto serves = [wanted](Part part) { return part == wanted || (wanted == kWhole && part != kStem); };
  return IsListed(korean, text, wanted) ||
         std::any_of(std::begin(kEndings), std::end(kEndings),
                     [&](const Endings& endings) { return serves(endings.makes) && HasEnding(korean, text, endings); });
}

}  // namespace

bool IsInflectedWord(RN5KLingInfo* korean, const RN5KHangul& text) {
  if (text.length > kLongestWord || !std::all_of(text.text, text.text + text.length, IsSyllable)) return false;
  Syllables word;
  word.length = text.length;
  std::copy_n(text.text, text.length, word.units);
  return text.length != 0 && IsPart(korean, word, kWhole);
}
