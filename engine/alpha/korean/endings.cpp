// A word is taken apart from its end. Each ending says what it stands behind and what it makes of that: 갔어요 is 요
// behind 갔어, that is 어 behind 갔, and that is ㅆ behind 가, which is of the verb 가다.
#include "engine/alpha/korean/endings.h"

#include <algorithm>
#include <string_view>

#include "engine/alpha/korean/jamo.h"
#include "engine/alpha/korean/segments.h"

namespace {

using Form = std::u16string_view;

enum Part {
  kWord,        // of the database or the user: 집
  kShort,       // 그거, 여기 or 가기, which take a particle in: 그건
  kPlace,       // 집에, which may be stressed: 집에는
  kStem,        // 가 of 가다, 갔 of 갔다
  kInfinitive,  // 먹어 of 먹다, 가 of 가다
  kModifier,    // 갈, which may stand before a thing: 갈거
  kStatement,   // 간다, which may be reported: 간다고
  kClause,      // 가지, which may be stressed: 가지도
  kWhole,       // any but a stem
};

struct Endings {
  Part behind;
  Part makes;
  // 은/는: one behind a consonant, one behind a vowel, and either may be missing. ㄴ: in the last syllable.
  Form forms;
};

constexpr Endings kEndings[] = {
    {kWord, kWord, u"들 님 씨 쯤 씩 뿐 마다 까지 부터 만 꺼 이/"},
    {kWord, kPlace,
     u"에 에서 에게 에게서 한테 한테서 께 께서 으로/로 으로서/로서 으로써/로써 에다 에다가 하고 /서 보다 만큼 까지 "
     u"부터"},
    {kPlace, kWhole, u"는 도 만 은 의 이 을 부터 까지 /ㄴ"},
    {kWord, kWhole,
     u"은/는 이/가 을/를 과/와 의 도 두 이나/나 이랑/랑 이라도/라도 이야/야 아/야 이에요/예요 이라서/라서 이든/든"},
    {kShort, kWhole, u"ㄴ ㄹ"},
    {kWord, kWhole, u"처럼 조차 마저 대로 밖에 같은 같이"},
    {kWord, kWhole, u"/고 /지 /면 /며 /네 /니 /니까 /지만 /죠 /잖아 /거든 /구나 /세요 /신지 /ㅂ니다 /ㅂ니까"},
    {kWord, kClause, u"/ㄴ데 /ㄴ지 /ㄴ가 /ㄹ까 /래"},
    {kWord, kStatement, u"이라/라 /다"},
    {kWord, kStem, u"이 /였 주 드리"},
    {kInfinitive, kStem, u"ㅆ 보 주 지 버리 드리 야겠 야하 야되 도되"},
    {kInfinitive, kClause, u"서 야지"},
    {kInfinitive, kWhole, u"도 야 라 야죠"},
    {kStem, kStem, u"으시/시 겠"},
    {kStem, kWord, u"기 음/ㅁ"},
    {kStem, kModifier, u"는 던 은/ㄴ 을/ㄹ 으려는/려는"},
    {kModifier, kWord, u"거 것 꺼 때 줄"},
    {kModifier, kClause, u"게 데 텐데 테니까"},
    {kStem, kClause,
     u"고 지 네 게 나 는데 는지 은데/ㄴ데 은지/ㄴ지 은가/ㄴ가 을까/ㄹ까 을게/ㄹ게 을께/ㄹ께 을래/ㄹ래 을라/ㄹ라"},
    {kStem, kClause,
     u"거든 던데 더라고 는대/ㄴ대 대 으래/래 으니까/니까 으세/세 으려고/려고 잖아 는걸 을걸/ㄹ걸 을지/ㄹ지"},
    {kStem, kClause, u"군 는군 더군 나봐 을까봐/ㄹ까봐 지마"},
    {kStem, kWhole,
     u"거나 더라 더니 더라도 도록 니 지만 죠 다가 든지 구나 는구나 길래 느라 느라고 자마자 듯이 고서 고자 곤"},
    {kStem, kWhole,
     u"으면/면 으면서/면서 으러/러 으려/려 으려면/려면 으며/며 으니/니 으나/나 으므로/므로 을수록/ㄹ수록"},
    {kStem, kWhole, u"지말고 지마세요 습니다/ㅂ니다 습니다만/ㅂ니다만 습니까/ㅂ니까 읍시다/ㅂ시다 으십시오/십시오"},
    {kStem, kStatement, u"다 는다/ㄴ다 자 냐 으라/라"},
    {kStatement, kWhole, u"고 면 는 며 면서 니 니까 더라 던데 /ㄴ /ㅂ니다"},
    {kClause, kWhole, u"도 는"},
    {kWhole, kWhole, u"요"},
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

char16_t AsLetter(uint16_t jamo) {
  RN5KJamoToCompatibilityJamo(&jamo, 1);
  return jamo;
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
  const char16_t final = AsLetter(FinalOfSyllable(last));
  last = WithoutFinal(last);
  return final == ending[0] ? text : Syllables{};
}

// ㄷ ㄹ ㅂ ㅅ ㅆ ㅎ
constexpr uint16_t kFinalD = 0x11AE, kFinalL = 0x11AF, kFinalB = 0x11B8, kFinalS = 0x11BA, kFinalSs = 0x11BB,
                   kFinalH = 0x11C2;

// Whether the forms for vowels stand behind it. So they do behind ㄹ where the others begin with 으: 서울로.
bool EndsAsVowel(const Syllables& text, Form behindConsonant) {
  const uint16_t final = FinalOfSyllable(text.units[text.length - 1]);
  return final == 0 || (final == kFinalL && behindConsonant.starts_with(u'으'));
}

// 잇다 has 이어 and 이으면: 잇어 is 있어 without shift.
bool LosesS(const Syllables& stem, Form ending) {
  return Form(u"잇짓낫붓긋젓").find(stem.units[stem.length - 1]) != Form::npos &&
         ending.find_first_of(u"으은을음읍아어") == 0;
}

// Some verbs change before an ending: 만드는 is of 만들다, 들으면 of 듣다, 지으면 of 짓다, 어떨까 of 어떻다, 더우면 of
// 덥다.
bool IsChangedStem(RN5KLingInfo* korean, Syllables stem, Form ending, Form behindConsonant) {
  constexpr Form kSoften = u"으은을음읍";
  constexpr Form kTakeL = u"ㄴㄹㅂ나냐네느는니셔세시십";
  const uint16_t last = stem.units[stem.length - 1], final = FinalOfSyllable(last);
  const bool softens = behindConsonant.find_first_of(kSoften) == 0;
  if (final == kFinalL) return softens && ending == behindConsonant && IsListedStem(korean, stem, kFinalD);
  if (final != 0) return false;
  if (ending.find_first_of(kTakeL) == 0 && IsListedStem(korean, stem, kFinalL)) return true;
  if (!softens) return false;
  if (IsListedStem(korean, stem, ending == behindConsonant ? kFinalS : kFinalH)) return true;
  return last == u'우' && --stem.length != 0 && FinalOfSyllable(stem.units[stem.length - 1]) == 0 &&
         IsListedStem(korean, stem, kFinalB);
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
    const bool oneForBoth = behindVowel.find(u'/') == Form::npos;
    const Form behindConsonant = TakeUpTo(u'/', &behindVowel);
    if (oneForBoth) behindVowel = behindConsonant;
    for (const bool vowel : {false, true}) {
      const Form ending = vowel ? behindVowel : behindConsonant;
      const Syllables rest = Without(text, ending);
      if (rest.length == 0 || (endings.behind == kStem && LosesS(rest, ending))) continue;
      if (EndsAsVowel(rest, behindConsonant) == vowel && IsPart(korean, rest, endings.behind)) return true;
      if (endings.behind == kStem && IsChangedStem(korean, rest, ending, behindConsonant)) return true;
    }
  }
  return false;
}

// 잡다 has 잡아, but 먹다 has 먹어, and 갔다 has 갔어.
bool TakesA(const Syllables& stem) {
  const uint16_t last = stem.units[stem.length - 1], vowel = AsLetter(VowelOfSyllable(last));
  return (vowel == u'ㅏ' || vowel == u'ㅗ') && FinalOfSyllable(last) != kFinalSs;
}

// 떠올라 is of 떠오르다.
bool IsOfReu(RN5KLingInfo* korean, Syllables text) {
  uint16_t* const last = text.units + text.length - 1;
  if (text.length < 2 || (*last != u'라' && *last != u'러') || FinalOfSyllable(last[-1]) != kFinalL) return false;
  last[-1] = WithoutFinal(last[-1]);
  *last = u'르';
  return IsListedStem(korean, text);
}

// What 먹어 is to 먹다. The last vowel of a stem may have taken the ending in: 봐 is of 보다, 해 of 하다.
bool IsInfinitive(RN5KLingInfo* korean, const Syllables& text) {
  constexpr Form kVowels = u"ㅏㅏㅐㅐㅓㅓㅔㅕㅕㅘㅝㅙ";   // what it ends in
  constexpr Form kOfStems = u"ㅏㅡㅐㅏㅓㅡㅔㅕㅣㅗㅜㅚ";  // and what the stem may have there
  const uint16_t last = text.units[text.length - 1], vowel = AsLetter(VowelOfSyllable(last));
  if (FinalOfSyllable(last) != 0 || last == u'하' || kVowels.find(vowel) == Form::npos) return false;
  if (IsListed(korean, text)) return true;  // 불러 of 부르다; lists don't tell it from a noun
  Syllables stem = text;
  if (last == u'아' || last == u'어') {
    if (--stem.length == 0 || LosesS(stem, u"어")) return false;
    return TakesA(stem) == (last == u'아') && IsPart(korean, stem, kStem);
  }
  for (size_t i = 0; i < kVowels.size(); ++i) {
    if (kVowels[i] != vowel) continue;
    stem.units[stem.length - 1] = WithVowel(last, kOfStems[i]);
    // 이 makes a stem of every word, but not all of them go on with 여.
    if (last == u'여' ? IsListedStem(korean, stem) : IsPart(korean, stem, kStem)) return true;
  }
  return IsOfReu(korean, text);
}

bool IsPart(RN5KLingInfo* korean, const Syllables& text, Part wanted) {
  if (wanted == kShort) {
    return Form(u"거기너나저제구디").find(text.units[text.length - 1]) != Form::npos && IsPart(korean, text, kWord);
  }
  if (wanted == kStem && IsListedStem(korean, text)) return true;
  if ((wanted == kWord || wanted == kWhole) && IsListed(korean, text)) return true;
  if ((wanted == kInfinitive || wanted == kWhole) && IsInfinitive(korean, text)) return true;
  const auto serves = [wanted](Part part) { return part == wanted || (wanted == kWhole && part != kStem); };
  return std::any_of(std::begin(kEndings), std::end(kEndings),
                     [&](const Endings& endings) { return serves(endings.makes) && HasEnding(korean, text, endings); });
}

}  // namespace

bool IsInflectedWord(RN5KLingInfo* korean, const RN5KHangul& text) {
  if (text.length == 0 || text.length > kLongestWord) return false;
  if (!std::all_of(text.text, text.text + text.length, IsSyllable)) return false;
  const auto isWhole = [&](uint32_t from) {
    Syllables word;
    word.length = text.length - from;
    std::copy_n(text.text + from, word.length, word.units);
    return IsPart(korean, word, kWhole);
  };
  // Short adverbs are often written with their verb: 안돼요, 왜그래.
  return isWhole(0) || (text.length > 1 && Form(u"안못잘왜").find(text.text[0]) != Form::npos && isWhole(1));
}
