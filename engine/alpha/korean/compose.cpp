#include "engine/alpha/korean/compose.h"

#include <algorithm>

#include "engine/alpha/korean/jamo.h"

namespace {

// Where a composition stands: the keys that come in, and the syllable that takes them.
struct Composition {
  const uint16_t* keys;
  uint32_t count;
  bool joinsInitials;
  const bool* cuts;
  RN5KHangul* out;

  // Two finals without a vowel are two consonants that joined.
  struct {
    uint16_t initial, vowel, finals[2];
    uint32_t keys;
    bool fromStrokes;  // the vowel
    bool takesBack;    // dots behind a final: the stroke that makes them a vowel takes it along
  } syllable;
};

uint16_t LetterAt(const Composition& c, uint32_t at) {
  uint16_t key = WithoutMark(c.keys[at]);
  RN5KCompatibilityJamoToJamo(&key, 1);
  return key;
}

// Behind a cut, a vowel can't take the final along, but a consonant may join it: 업 and ㅅ are 없.
bool BeginsUnit(const Composition& c, uint32_t at) {
  return IsMarked(c.keys[at]) || (c.cuts && c.cuts[at] && !IsConsonantKey(LetterAt(c, at)));
}

void Emit(Composition& c, uint16_t unit, uint32_t keys) {
  RN5KHangul& out = *c.out;
  if (out.length == kKoMaxKeys) return;
  out.text[out.length] = unit;
  out.keyCounts[out.length++] = static_cast<uint16_t>(keys);
}

void CloseSyllable(Composition& c) {
  const auto done = c.syllable;
  c.syllable = {};
  if (done.keys == 0) return;
  c.out->completeLength = c.out->length;
  uint16_t final = done.finals[0] ? FinalOfKey(done.finals[0]) : uint16_t{0};
  if (done.finals[1]) final = _RN5K_Compose(kJoinedFinals, done.finals[0], done.finals[1]);
  if (done.initial && IsDotKey(done.vowel)) {
    Emit(c, done.initial, 1);
    Emit(c, done.vowel, done.keys - 1);
  } else if (done.initial && done.vowel) {
    Emit(c, SyllableOf(done.initial, done.vowel, final), done.keys);
  } else {
    Emit(c, done.initial ? done.initial : done.vowel ? done.vowel : final, done.keys);
  }
}

void AddOther(Composition& c, uint16_t unit) {
  CloseSyllable(c);
  c.out->completeLength = c.out->length;
  Emit(c, unit, 1);
}

// ---- Vowels ----

// Dots are no vowel yet: what they belong to depends on the stroke behind them.
bool StrokeFollows(const Composition& c, uint32_t at) {
  while (at < c.count && !BeginsUnit(c, at) && IsDotKey(LetterAt(c, at))) ++at;
  if (at == c.count || BeginsUnit(c, at)) return false;
  return LetterAt(c, at) == kJamoUpright || LetterAt(c, at) == kJamoFlat;
}

// The last consonant of the syllable opens the next one.
void TakeLastConsonant(Composition& c) {
  auto& s = c.syllable;
  uint16_t& last = s.finals[1] ? s.finals[1] : s.finals[0];
  const uint16_t initial = last;
  last = 0;
  --s.keys;
  if (!s.vowel) {  // one consonant is left of two that joined
    s.initial = s.finals[0];
    s.finals[0] = 0;
  }
  CloseSyllable(c);
  s.initial = initial;
  s.keys = 1;
}

// Only strokes make vowels by strokes: ㅏ and ㅣ of their own keys stay apart.
bool JoinVowel(Composition& c, uint16_t key) {
  auto& s = c.syllable;
  uint16_t joined = _RN5K_Compose(kJoinedVowels, s.vowel, key);
  if (!joined && (IsDotKey(key) || IsDotKey(s.vowel) || s.fromStrokes)) {
    joined = _RN5K_Compose(kJoinedStrokes, s.vowel, key);
    s.fromStrokes = true;
  }
  if (!joined) return false;
  s.vowel = joined;
  ++s.keys;
  return true;
}

void AddVowel(Composition& c, uint16_t key, uint32_t at) {
  auto& s = c.syllable;
  if (s.finals[0]) {
    if (!IsDotKey(key) || StrokeFollows(c, at + 1)) {
      TakeLastConsonant(c);
    } else {
      CloseSyllable(c);
      s.takesBack = true;
    }
  } else if (s.vowel) {
    if (JoinVowel(c, key)) return;
    CloseSyllable(c);
  }
  s.vowel = key;
  ++s.keys;
}

// ---- Consonants ----

void AddConsonant(Composition& c, uint16_t key) {
  auto& s = c.syllable;
  if (s.initial && !s.vowel && c.joinsInitials && _RN5K_Compose(kJoinedFinals, s.initial, key)) {
    s.finals[0] = s.initial;
    s.finals[1] = key;
    s.initial = 0;
  } else if (s.finals[0] && !s.finals[1] && _RN5K_Compose(kJoinedFinals, s.finals[0], key)) {
    s.finals[1] = key;
  } else if (s.initial && s.vowel && !IsDotKey(s.vowel) && !s.finals[0] && FinalOfKey(key)) {
    s.finals[0] = key;
  } else {
    CloseSyllable(c);
    s.initial = key;
  }
  ++s.keys;
}

void _EncodeJamo(Composition& c) {
  for (uint32_t i = 0; i < c.count; ++i) {
    if (BeginsUnit(c, i)) CloseSyllable(c);
    const uint16_t key = LetterAt(c, i);
    if (IsConsonantKey(key)) {
      AddConsonant(c, key);
    } else if (IsVowelKey(key) || IsDotKey(key)) {
      AddVowel(c, key, i);
    } else {
      AddOther(c, key);
    }
  }
  const bool takesBack = c.syllable.takesBack;
  CloseSyllable(c);
  if (takesBack) --c.out->completeLength;
}

}  // namespace

uint32_t _RN5K_Jamo2Hangul(const uint16_t* keys, uint32_t count, RN5KHangul* hangul, bool joinsInitials,
                           const bool* cuts) {
  if (!keys || !hangul) return kRn5OutOfRange;
  *hangul = {};
  Composition composition = {keys, std::min(count, kKoMaxKeys), joinsInitials, cuts, hangul, {}};
  _EncodeJamo(composition);
  return kRn5Ok;
}

uint32_t _RN5K_CaseJamo2Hangul(const uint16_t* keys, uint32_t count, uint16_t* text, uint32_t capacity,
                               uint32_t* length) {
  if (!text || !length) return kRn5OutOfRange;
  RN5KHangul hangul;
  if (const uint32_t status = _RN5K_Jamo2Hangul(keys, count, &hangul, true, nullptr)) return status;
  if (hangul.length > capacity) return kRn5BufferTooSmall;
  std::copy_n(hangul.text, hangul.length, text);
  *length = hangul.length;
  return kRn5Ok;
}
