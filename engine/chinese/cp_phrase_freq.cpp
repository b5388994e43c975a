// The frequency of a phrase, for callers.
#include "engine/chinese/cp_chars.h"
#include "engine/chinese/cp_phrase_search.h"

RN5Status RN5CPGetPhraseFreq(RN5CPLingInfo* ling, const RN5CPPhrase* phrase, uint32_t* frequency) {
  if (!IsReady(ling)) return kRn5NotInitialised;
  if (phrase == nullptr || frequency == nullptr) return kRn5OutOfRange;
  if (phrase->count == 0 || phrase->count > kCpMaxDbPhrase) return kRn5PhraseLength;
  int32_t frequencies[kCpMaxDbPhrase];
  RN5_CP_SubstringFreqs(ling, phrase->chars, phrase->count, frequencies, false, false);
  const int32_t whole = frequencies[phrase->count - 1];
  if (whole < 0) return kRn5PhraseLength;
  *frequency = static_cast<uint32_t>(whole);
  return kRn5Ok;
}
