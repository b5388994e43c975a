/*
 * Turns readings, which hold only choices for each place of a path, into the closed texts of a
 * line record. hcrPostMakeLineCands merges two lists by score, spells out each reading through
 * CodeOf, settles its case and leaves out texts it already has. TakeCharacter fills the record
 * straight from the candidates of a single character.
 */
#include "handwriting/post/lines/line_texts.h"

#include <algorithm>

#include "handwriting/ground/codes/letter_checks.h"
#include "handwriting/ground/engine_state.h"
#include "handwriting/post/input/post_input.h"
#include "handwriting/post/input/word_case.h"
#include "handwriting/post/lines/line_records.h"

namespace {

constexpr int32_t kWorstLineScore = 20000;

uint16_t CodeOf(const HcrWordCand& reading, const HcrWordPath& path, int i) {
  constexpr char16_t kLookAlikes[] = u"OoIlZzОоЗзЬь";
  const uint8_t choice = reading.choice[i];
  // This origin gives the upper choices a meaning of their own, so it must be asked before the
  // general ranges.
  if (reading.origin == kOriginLookAlikes && choice >= kChoiceLetters) return kLookAlikes[choice - kChoiceLetters];
  if (choice < kChoiceDigits) return path.segs[i].candCode[choice];
  if (choice < kChoiceHyphen) return static_cast<uint16_t>('0' + choice - kChoiceDigits);
  if (choice == kChoiceHyphen) return '-';
  return choice == kChoiceSpace ? uint16_t{' '} : static_cast<uint16_t>(choice + 0x20);
}

}  // namespace

void ClearLineRecord(HcrSegCandRecord* record) {
  record->cand[0][0] = 0xFFFF;
  record->candCount = 0;
  record->candPath = -1;
}

void TakeCharacter(const HcrPathSeg& seg, int wanted, HcrSegCandRecord* record) {
  int count = 0;
  for (; count < wanted && seg.candCode[count] != 0xFFFF; ++count) {
    record->cand[count][0] = seg.candCode[count];
    record->cand[count][1] = 0xFFFF;
    record->candScore[count] = seg.candDist[count];
  }
  record->candCount = static_cast<int16_t>(count);
  record->candPath = 0;
}

void hcrPostMakeLineCands(const HcrPostInput& input, const HcrWordCandList& a, const HcrWordCandList& b, int wanted,
                          HcrSegCandRecord* record) {
  ClearLineRecord(record);
  int count = 0, fromA = 0, fromB = 0;
  while (count < wanted && (fromA < a.count || fromB < b.count)) {
    // Both lists must be in order of score; on a tie the first one goes ahead.
    const bool takesA = fromB == b.count || (fromA < a.count && a.at(fromA).score <= b.at(fromB).score);
    const HcrWordCand& reading = takesA ? a.at(fromA++) : b.at(fromB++);
    uint16_t* text = record->cand[count];
    for (int i = 0; i < reading.length; ++i) text[i] = CodeOf(reading, input.paths[reading.path], i);
    text[reading.length] = 0xFFFF;
    hcrPostFixWordCase(text, reading.length, *input.engine);
    // The case is settled before this, so texts that differed only there fall together. The
    // closing mark is compared as well, or a text that merely begins another would count as known.
    const bool isKnown = std::any_of(record->cand, record->cand + count, [&](const uint16_t(&other)[kMaxPathSegs + 1]) {
      return std::equal(text, text + LengthOf(text) + 1, other);
    });
    // The count stays, so the next reading overwrites this text, and the earlier one keeps its
    // better score.
    if (isKnown) continue;
    // Word bonuses can push a score below zero, which would wrap round in 16 bits.
    record->candScore[count] = static_cast<uint16_t>(std::clamp(reading.score, 0, kWorstLineScore));
    if (count++ == 0) record->candPath = reading.path;
  }
  record->candCount = static_cast<int16_t>(count);
}

void hcrPostFixWordCase(uint16_t* text, int length, const HwrEngineState& state) {
  if (!IsCjkLanguage(state.language) && state.language != 3) return;
  // Every letter range must be allowed, or a changed case could leave what the caller permits.
  if ((state.rangeFlags & kRangeLetters) != kRangeLetters) return;
  FollowWordCase(text, length, 0, [](uint16_t code) { return !IsLatinLetter(code) ? 0 : code <= 'Z' ? 1 : 2; });
}
