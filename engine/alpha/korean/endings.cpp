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
     u"은/는 이/가 을/를 과/와 의 도 이나/나 이랑/랑 이라도/라도 이야/야 이에요/예요 이라서/라서 이든/든"},
    {kWord, kWhole,
     u"보다 처럼 마다 밖에 조차 마저 대로 만큼 뿐 씩 쯤 같은 같이 /고 /지 /면 /며 /네 /니까 /지만 /ㅂ니다"},
    {kWord, kPlace, u"에 에서 에게 한테 께 께서 으로/로 까지 부터 만 하고"},
    {kWord, kPlace, u"에서부터 에게서 한테서 으로서/로서 으로써/로써 으로부터/로부터"},
    {kPlace, kWhole, u"는 도 만 은 의 이 을 요 /ㄴ"},
    {kWord, kWord, u"들 봐 줘"},
    {kWord, kStem, u"이 ㅆ 이었/였 야겠 보 주"},
    {kWord, kStatement, u"이라/라 /다"},
    {kWord, kClause, u"서 ㅆ어 이었어/였어 야지 야죠 /ㄴ데 /ㄴ지 /ㄴ가 /ㄹ까 /래"},
    {kWord, kWhole, u"요 야 라 ㅆ어도 ㅆ어야"},
    {kStem, kStem, u"으시/시 겠"},
    {kStem, kWord, u"으셔/셔 기 음/ㅁ"},
    {kStem, kClause, u"고 지 네 게 나 는데 는지 은데/ㄴ데 은지/ㄴ지 을까/ㄹ까 을게/ㄹ게 을래/ㄹ래 거든 던데 더라고"},
    {kStem, kClause,
     u"는대/ㄴ대 대 으래/래 으니까/니까 으세/세 으려고/려고 잖아 겠어 는걸 을걸/ㄹ걸 을지/ㄹ지 군 는군"},
    {kStem, kWhole, u"는 던 거나 더라 더니 도록 니 지만 죠 다가 든지 구나 는구나 길래 느라 느라고 자마자 은/ㄴ 을/ㄹ"},
    {kStem, kWhole, u"으면/면 으면서/면서 으러/러 으려면/려면 으며/며 으니/니 으나/나 으므로/므로 을수록/ㄹ수록"},
    {kStem, kWhole, u"습니다/ㅂ니다 습니까/ㅂ니까 읍시다/ㅂ시다 으십시오/십시오"},
    {kStem, kStatement, u"다 는다/ㄴ다 자 냐 으라/라"},
    {kStatement, kWhole, u"고 면 는 며 면서 니 던데 /ㄴ"},
    {kClause, kWhole, u"요 도 는"},
};

constexpr uint32_t kLongestWord = 16;  // syllables

struct Syllables {
  uint32_t length = 0;
  uint16_t units[kLongestWord + 1];
};

bool IsListed(RN5KLingInfo* korean, const Syllables& text) {
  RN5SymbWord keys;
  return _RN5K_Hangul2Jamo(text.units, text.length, &keys, true, korean->trikey) == kRn5Ok &&
         IsKoreanWord(korean, keys.symbols, keys.length);
}

// Lists have verbs as 가다. `final`: what the last syllable of the stem has there, 0 for what it has here.
bool IsListedStem(RN5KLingInfo* korean, Syllables stem, uint16_t final = 0) {
  uint16_t& last = stem.units[stem.length - 1];
  if (final != 0) last = static_cast<uint16_t>(WithoutFinal(last) + final - kNoFinal);
  stem.units[stem.length++] = u'다';
  return IsListed(korean, stem);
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

constexpr uint16_t kFinalD = 0x11AE, kFinalL = 0x11AF, kFinalB = 0x11B8;  // ㄷ ㄹ ㅂ

// Whether the forms for vowels stand behind it. So they do behind ㄹ where the others begin with 으: 서울로.
bool EndsAsVowel(const Syllables& text, Form behindConsonant) {
  const uint16_t final = FinalOfSyllable(text.units[text.length - 1]);
  return final == 0 || (final == kFinalL && behindConsonant.starts_with(u'으'));
}

// Some verbs change before an ending: 들으면 is of 듣다, 만드는 of 만들다, 더우면 of 덥다.
bool IsChangedStem(RN5KLingInfo* korean, Syllables stem, Form ending, Form behindConsonant) {
  constexpr Form kSoften = u"으은을음읍";                 // ㄷ to ㄹ, and ㅂ to 우
  constexpr Form kTakeL = u"ㄴㄹㅂ나냐네느는니셔세시십";  // the ㄹ is gone
  const uint16_t last = stem.units[stem.length - 1], final = FinalOfSyllable(last);
  if (final == kFinalL) return ending.find_first_of(kSoften) == 0 && IsListedStem(korean, stem, kFinalD);
  if (final != 0) return false;
  if (ending.find_first_of(kTakeL) == 0 && IsListedStem(korean, stem, kFinalL)) return true;
  if (last != u'우' || --stem.length == 0 || FinalOfSyllable(stem.units[stem.length - 1]) != 0) return false;
  return behindConsonant.find_first_of(kSoften) == 0 && IsListedStem(korean, stem, kFinalB);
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
      const Form ending = vowel ? behindVowel : behindConsonant;
      const Syllables rest = Without(text, ending);
      if (rest.length == 0) continue;
      if (EndsAsVowel(rest, behindConsonant) == vowel && IsPart(korean, rest, endings.behind)) return true;
      if (endings.behind == kStem && IsChangedStem(korean, rest, ending, behindConsonant)) return true;
    }
  }
  return false;
}

bool IsPart(RN5KLingInfo* korean, const Syllables& text, Part wanted) {
  if (wanted == kStem && IsListedStem(korean, text)) return true;
  if ((wanted == kWord || wanted == kWhole) && IsListed(korean, text)) return true;
  const auto serves = [wanted](Part part) { return part == wanted || (wanted == kWhole && part != kStem); };
  return std::any_of(std::begin(kEndings), std::end(kEndings),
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
