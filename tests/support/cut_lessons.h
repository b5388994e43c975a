// Teaches the cut model by lines whose characters are known.
#pragma once

#include <string>
#include <vector>

#include "handwriting/segment/grouping/groups.h"
#include "handwriting/segment/scoring/segmenter.h"
#include "tests/support/cut_trainer.h"
#include "tests/support/drawn_line.h"
#include "tests/support/text_line.h"

// Writes lines of 4 to 10 of the characters.
struct LineWriter {
  std::vector<DrawnCharacter> characters;
  bool staysInPlace;
  std::mt19937 random{1};

  DrawnLine write(std::u16string* text) {
    std::vector<DrawnCharacter> chosen;
    text->clear();
    for (size_t count = 4 + random() % 7; chosen.size() < count;) {
      chosen.push_back(characters[random() % characters.size()]);
      *text += static_cast<char16_t>(chosen.back().code);
    }
    LineHand hand;
    hand.staysInPlace = staysInPlace;
    return DrawLine(chosen, hand, random);
  }
};

// Every run of a line is an example: it is one character, or it isn't.
struct CutExamples {
  CutTrainer* trainer;
  const HcrPreSegTable* table;
  const DrawnLine* drawn;

  static void see(void* who, const ScoredRun& run) {
    if (run.isTooWide) return;
    const auto& self = *static_cast<CutExamples*>(who);
    const int first = self.table->groups[run.first].firstStroke, end = self.table->groups[run.last + 1].firstStroke;
    int start = 0;
    bool isCharacter = false;
    for (int characterEnd : self.drawn->ends) {
      isCharacter |= start == first && characterEnd == end;
      start = characterEnd;
    }
    self.trainer->add(run.features, isCharacter);
  }
};

// A cut model for the language and mode of an engine that can read the characters already.
inline std::vector<uint8_t> TrainCuts(LineWriter writer, HwrEngineState* state, int lineCount) {
  CutTrainer trainer(GmmSizeOf(state->language, state->olMode), state->olMode);
  std::u16string text;
  for (int i = 0; i < lineCount; ++i) {
    DrawnLine drawn = writer.write(&text);
    TextLine line(state, drawn.ink);
    hcrPreSegmentChnKorJap(&line.line, state->language);
    CutExamples examples{&trainer, &line.groups(), &drawn};
    SegmentAndShow(line.line, CutExamples::see, &examples);
  }
  return trainer.train();
}
