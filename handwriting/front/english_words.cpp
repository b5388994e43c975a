// Reads the Latin words of a Chinese, Japanese or Korean text once more, with the European model: the character
// recogniser sees letters, this one words.
//
// Both databases take turns in the same block. The ink of the words lies in an area that both leave where it is.
#include <algorithm>
#include <iterator>

#include "handwriting/front/hwr_api.h"
#include "handwriting/ground/engine_state.h"
#include "handwriting/ground/memory/sections.h"

namespace {

constexpr int kTextRoom = 96;  // the mark at the end included

// The units of a text up to its end mark.
int LengthOf(const uint16_t* text) {
  int length = 0;
  while (text[length] != 0 && text[length] != 0xFFFF) ++length;
  return length;
}

// The database that a block had, to be bound again with all its settings.
class BoundDatabase {
 public:
  explicit BoundDatabase(HwrEngineState* state)
      : state_(state),
        database_(state->dbImage),
        dictionary_(state->dictImage),
        olMode_(state->olMode),
        range_(state->rangeFlags),
        sentenceStart_(state->sentenceStart) {}

  int16_t restore() {
    int16_t status = HwrLoadDB(database_, dictionary_, state_, olMode_);
    if (status == kHwrOk) status = HwrSetRange(range_, state_);
    if (status == kHwrOk && state_->areaWidth > 0) {
      status = HwrSetRect(state_->areaWidth, state_->areaHeight, state_->refSize, state_);
      if (status == kHwrNoReferenceSize) status = kHwrOk;  // there was none before
    }
    state_->sentenceStart = sentenceStart_;
    return status;
  }

  // What the European model may answer with.
  uint16_t rangeOfWords() const {
    constexpr uint16_t kSame = kRangeLetters | kRangeDigits | kRangeSymbols;
    if (state_->language == kLanguageKorean) return range_ & (kSame | kRangeMoreSymbols);
    return (range_ & kSame) | (range_ & kRangeMoreSymbols ? kRangeSymbols : 0);
  }

 private:
  HwrEngineState* state_;
  Bytes database_, dictionary_;
  uint16_t olMode_, range_, sentenceStart_;
};

// A text with the place of each character.
struct PlacedText {
  uint16_t codes[kTextRoom];
  HwrCharInfo places[kTextRoom];
  int length = 0;

  bool add(const uint16_t* text, const HwrCharInfo* where, int count) {
    if (length + count >= kTextRoom) return false;
    std::copy_n(text, count, codes + length);
    if (where) std::copy_n(where, count, places + length);
    length += count;
    return true;
  }
};

struct ReadWords {
  static constexpr int kMost = std::size(HwrEngineState{}.wordRegions);
  HwrWordRegion regions[kMost];
  int count;
  int length[kMost] = {};
  PlacedText words;  // one behind the other

  // Another database makes the state forget them.
  explicit ReadWords(const HwrEngineState& state) : count(state.wordRegionCount) {
    std::copy_n(state.wordRegions, count, regions);
  }

  int16_t read(HwrEngineState* state) {
    for (int i = 0; i < count; ++i) {
      const HwrWordRegion& region = regions[i];
      state->sentenceStart = region.line == 0 && region.start == 0;
      uint16_t candidates[5 * (kTextRoom + 1) + 1];
      HwrCharInfo places[kTextRoom] = {};
      const int16_t status =
          HwrRecogText(region.ink.in(state), region.pointCount, 0, state, candidates, 5, places, nullptr, nullptr, 0);
      if (status != kHwrOk) return status;
      const int read = LengthOf(candidates);
      for (int k = 0; k < read; ++k) places[k].line = region.line;
      if (words.add(candidates, places, read)) length[i] = read;
    }
    return kHwrOk;
  }
};

// The first candidate with the new words. Where none was read the old one stays. False: the text gets too long.
bool Splice(const ReadWords& read, const uint16_t* text, const HwrCharInfo* characters, PlacedText* out) {
  const int length = LengthOf(text);
  int at = 0, word = 0;
  const auto copyUntil = [&](int end) {
    end = std::clamp(end, at, length);
    const bool fits = out->add(text + at, characters ? characters + at : nullptr, end - at);
    at = end;
    return fits;
  };
  for (int i = 0; i < read.count; word += read.length[i++]) {
    const HwrWordRegion& region = read.regions[i];
    if (!copyUntil(region.start)) return false;
    if (read.length[i] == 0) continue;
    if (!out->add(read.words.codes + word, read.words.places + word, read.length[i])) return false;
    at = std::min(at + region.span, length);
  }
  return copyUntil(length);
}

// Puts a candidate in front. The last of several makes room for it.
void PutInFront(const PlacedText& first, uint16_t* text) {
  uint16_t *end = text, *last = text;
  int count = 0;
  for (uint16_t* at = text; *at != 0; ++count) {
    last = at;
    end = at = std::find(at, at + kTextRoom, 0xFFFF) + 1;
  }
  if (count >= 2) end = last;
  std::copy_backward(text, end, end + first.length + 1);
  std::copy_n(first.codes, first.length, text);
  text[first.length] = 0xFFFF;
  end[first.length + 1] = 0;
}

}  // namespace

int16_t HwrRecogEngWords(Bytes database, void* block, uint16_t* text, HwrCharInfo* characters,
                         uint16_t* characterCount) {
  if (!block || !database.data() || !text) return kHwrNull;
  HwrEngineState* state = static_cast<HwrEngineState*>(block);
  if (state->wordRegionCount == 0) return kHwrOk;
  if (!IsCjkLanguage(state->language)) return kHwrBadDatabase;
  if (!IsLineEuropean(HwrImageLanguage(database))) return kHwrUnsupported;

  BoundDatabase bound(state);
  const uint16_t range = bound.rangeOfWords();
  ReadWords words(*state);
  int16_t status = HwrLoadDB(database, {}, block, 0);
  if (status == kHwrOk) {
    HwrSetRange(range, block);
    status = words.read(state);
  }
  const int16_t restored = bound.restore();
  if (status != kHwrOk || restored != kHwrOk) return status != kHwrOk ? status : restored;

  PlacedText spliced;
  if (!Splice(words, text, characters, &spliced)) return kHwrOk;
  PutInFront(spliced, text);
  if (characters) std::copy_n(spliced.places, spliced.length, characters);
  if (characterCount) *characterCount = static_cast<uint16_t>(spliced.length);
  return kHwrOk;
}
