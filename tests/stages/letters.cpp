// From the letters of a European line to the texts of the page.
#include <cstdio>
#include <cstdlib>
#include <memory>

#include "handwriting/post/latin/accents.h"
#include "handwriting/post/latin/letter_rules.h"
#include "handwriting/post/latin/marks.h"
#include "handwriting/post/lines/dictionary_section.h"
#include "handwriting/post/lines/european_words.h"
#include "handwriting/post/lines/point_rows.h"
#include "tests/stages/judged_line.h"
#include "tests/stages/stages.h"
#include "tests/support/dictionary_image.h"
#include "tests/support/recognised_page.h"

namespace {

constexpr uint16_t kUnwritten = 1;  // no score of a case gives this confidence

template <typename... Values>
void Fill(const std::vector<int>& numbers, Values*... values) {
  size_t i = 0;
  ((*values = static_cast<Values>(numbers[i++])), ...);
}

std::unique_ptr<RecognisedPage> PageOf(const StageCase& c) {
  const std::vector<int> line = c.numbers("line");
  auto page = std::make_unique<RecognisedPage>(c.ink(), c.ink("raw"), static_cast<uint16_t>(line[0]));
  HcrHmmLineRec& record = page->record;
  record.setAsideBefore = 0;
  page->state.rangeFlags = static_cast<uint16_t>(StageNumbers(c.text("line"), 16)[1]);
  page->state.recogKind = static_cast<uint16_t>(line[line.size() - 2]);
  page->state.refSize = static_cast<uint16_t>(c.number("size", 100));
  page->state.candCount = static_cast<uint16_t>(c.number("want", 10));
  std::fill_n(page->state.candScores, kMaxCandidates, kUnwritten);
  if (c.find("strokes")) {
    record.lineCount = 0;
    for (int count : c.numbers("strokes")) record.lineStrokeCounts[record.lineCount++] = static_cast<uint16_t>(count);
  }
  if (c.find("piece")) record.overSegIndex = 0;
  for (const auto& [key, value] : c.lines) {
    const std::vector<int> numbers = StageNumbers(value);
    if (key == "piece") {
      HcrHmmStroke& piece = page->pieces[record.overSegIndex++];
      Fill(numbers, &piece.firstPoint, &piece.pointCount, &piece.sourceStroke, &piece.sourceOffset);
    } else if (key == "aside") {
      HcrSetAsideMark& mark = record.setAside[record.setAsideBefore++];
      Fill(numbers, &mark.minX, &mark.maxX, &mark.minY, &mark.maxY, &mark.line, &mark.stroke);
    } else if (key == "dot") {
      HcrDotLine& dot = record.dotLines[record.dotLineCount++];
      Fill(numbers, &dot.stroke, &dot.point, &dot.line);
    } else if (key == "text") {
      page->text(std::strtof(value.c_str(), nullptr));
    } else if (key == "word") {
      page->word();
    } else if (key == "letter") {
      page->letter(static_cast<uint16_t>(std::strtol(value.c_str(), nullptr, 16)), numbers[numbers.size() - 2],
                   numbers.back());
    }
  }
  if (c.find("spare")) {
    page->result[0].rowCapacity = static_cast<uint16_t>(page->result[0].rowCount + c.number("spare"));
  }
  return page;
}

template <void (*... kRules)(HcrLatinText*)>
void ApplyRules(const StageCase& c) {
  const auto page = PageOf(c);
  const auto layout = std::make_unique<HcrLatinLineLayout>();
  HwrHmmSentence& sentence = page->sentence();
  HwrHmmWordEntry* end = std::remove_if(sentence.words, sentence.words + sentence.wordCount,
                                        [](const HwrHmmWordEntry& word) { return word.rowCount == 0; });
  sentence.wordCount = static_cast<uint32_t>(end - sentence.words);
  HcrLatinText text{page->result[0], sentence, *layout, page->record};
  if (sentence.wordCount >= kTextLetters || !DescribeText(&text)) {
    printf("status 19\n");
    return;
  }
  if (text.wordCount() > 0) (kRules(&text), ...);
  printf("text %g\n", sentence.posterior);
  for (int w = 0; w < text.wordCount(); ++w) {
    printf("word\n");
    for (int i = 0; i < text.length(w); ++i) {
      const HwrHmmCharRow& l = text.letter(w, i);
      const bool hasInk = text.hasInk(l);
      printf("letter %04X %d %d", l.code, hasInk ? static_cast<int>(l.run[0]) : 0, l.runLength[0]);
      for (int edge : {l.minX, l.maxX, l.minY, l.maxY}) printf(" %d", hasInk ? edge : 0);
      printf(" %d\n", text.strokeCount(l));
    }
  }
}

const Stage kRuleStages[] = {
    {"letters", "hcrLatinCharRuleDispatch", ApplyRules<hcrLatinCharRuleDispatch>},
    {"letters", "passes", ApplyRules<hcrLatinPreGroupWords, TakeEdgeMarks, PartMarksFromLetters, ReadDotsOfDash>},
    {"letters", "hcrLatinPreGroupWords", ApplyRules<hcrLatinPreGroupWords>},
    {"letters", "hcrLatinJoinCloseWords", ApplyRules<hcrLatinJoinCloseWords>},
    {"letters", "hcrLatinPunctuationRule", ApplyRules<hcrLatinPunctuationRule>},
    {"letters", "hcrLatinDigitContextRule", ApplyRules<hcrLatinDigitContextRule>},
    {"letters", "hcrLatinLetterShapeRule", ApplyRules<hcrLatinLetterShapeRule>},
    {"letters", "hcrLatinCaseRule", ApplyRules<hcrLatinCaseRule>},
};

const Stage wholeRoad("letters", "hcrStructuralPostProc_LatinNew", [](const StageCase& c) {
  const auto page = PageOf(c);
  HwrEngineState& state = page->state;
  std::vector<HwrCharInfo> places(kTextLetters);
  if (c.find("ranges")) state.charInfoOut = places.data();
  printf("status %d\n", page->correct());
  for (const std::u16string& text : page->texts()) {
    printf("text");
    for (char16_t code : text) printf(" %04X", code);
    printf("\n");
  }
  if (state.candScores[0] != kUnwritten) printf("confidence");
  for (uint16_t score : state.candScores) {
    if (score != kUnwritten) printf(" %d", score);
  }
  if (state.candScores[0] != kUnwritten) printf("\n");
  for (int i = 0; i < state.charInfoCount; ++i) {
    printf("range %d %d", places[i].line, places[i].runCount);
    for (int run = 0; run < places[i].runCount; ++run) {
      printf(" %d+%d", static_cast<int>(places[i].inkRun[run] - page->ink.data()) / 2, places[i].runLength[run]);
    }
    printf("\n");
  }
  if (!state.wordTablePresent) return;
  const auto* rect = AreaOf<uint16_t>(&state, kAreaWordRects);
  for (int w = 0; w < state.wordCount; ++w, rect += 4) {
    printf("rect %d %d %d %d", rect[0], rect[2], rect[1], rect[3]);
    printf(" %d %d\n", AreaOf<uint16_t>(&state, kAreaWordInkStart)[w], AreaOf<uint16_t>(&state, kAreaWordInkLength)[w]);
  }
});

const Stage accents("letters", "accents", [](const StageCase& c) {
  Ink ink = c.ink();
  const std::span<const HmmPoint> points(PointsOf(ink.data()), ink.pairs() - 1);
  HcrLatinStrokeBox stroke = {};
  const auto place = [](uint16_t value) { return static_cast<int16_t>(value); };
  stroke.startX = place(points.front().x);
  stroke.startY = place(points.front().y);
  stroke.endX = place(points.back().x);
  stroke.endY = place(points.back().y);
  const uint16_t language = static_cast<uint16_t>(c.number("line"));
  const uint16_t code = static_cast<uint16_t>(std::strtol(c.text("code").c_str(), nullptr, 16));
  const HcrAccent kind = hcrLatinClassifyAccentStroke(stroke, points);
  printf("kind %d\ncode %X\ndegrees", kind, hcrLatinApplyAccent(language, code, kind));
  for (size_t i = 1; i < points.size(); ++i) {
    printf(" %d", hcrIntAtan2Deg(points[i].x - points[i - 1].x, points[i].y - points[i - 1].y));
  }
  printf("\n");
});

// Lines that the character recogniser read.

struct ReadingList {
  explicit ReadingList(JudgedLine* line) : list(AreaOf<HcrWordCand>(line->input.engine, kAreaWordCands)) {}

  void print(const HcrPostInput& input) const {
    for (int i = 0; i < list.count; ++i) {
      const HcrWordCand& reading = list.at(i);
      printf("%d:%d:", reading.score, reading.path);
      for (int k = 0; k < input.paths[reading.path].segCount; ++k) printf(k ? ",%d" : "%d", reading.choice[k]);
      printf("\n");
    }
  }

  HcrWordCandList list;
};

const Stage dots("letters", "dots", [](const StageCase& c) {
  JudgedLine line(c);
  line.input.engine->segPathLimit = 16;
  TrustPoints(&line.input);
  if (line.input.engine->rangeFlags & kRangeMoreSymbols) JoinPoints(&line.input);
  for (const HcrWordPath* path = line.input.paths; path < line.input.paths + line.input.pathCount; ++path) {
    printf("path\n");
    for (const HcrPathSeg* s = path->segs; s < path->segs + path->segCount; ++s) {
      JudgedLine::printCharacter(*s);
      if (s->candCode[0] != u'…') continue;
      printf("box %d %d %d %d %d %d %d %d %d\n", s->left, s->right, s->top, s->bottom, s->width, s->height,
             s->centroidX, s->centroidY, s->pointCount);
    }
  }
});

const Stage dictionaryPass("letters", "dictionaryPass", [](const StageCase& c) {
  JudgedLine line(c);
  HwrEngineState* state = line.input.engine;
  state->rescoreSteps[10] = 70;
  DictionaryImage words;
  std::istringstream text(c.text("words"));
  for (std::string word; text >> word;) words.word({word.begin(), word.end()}, 1);
  const std::vector<uint8_t> image = words.narrow();
  const std::vector<uint8_t> section = ByteWriter().le32(static_cast<uint32_t>(image.size())).add(image).take();
  hcrPostLoadDict({section.data(), section.size()}, state);
  ReadingList readings(&line);
  ReadDictionaryWords(line.input, *LetterWordsOf(state), &readings.list);
  readings.print(line.input);
});

const Stage mixedWordPenalty("letters", "mixedWordPenalty", [](const StageCase& c) {
  JudgedLine line(c);
  ReadingList readings(&line);
  std::istringstream entries(c.text("entries"));
  for (std::string entry; entries >> entry;) {
    const std::vector<int> numbers = StageNumbers(entry);
    HcrWordCand* reading = readings.list.current;
    *reading = {};
    reading->score = numbers[0];
    reading->path = static_cast<uint8_t>(numbers[1]);
    reading->length = static_cast<uint8_t>(numbers.size() - 2);
    std::copy(numbers.begin() + 2, numbers.end(), reading->choice);
    hcrPostInsertCandWord(&readings.list);
  }
  PenaliseMixedWords(line.input, &readings.list);
  readings.print(line.input);
});

const Stage contractionPass("letters", "contractionPass", [](const StageCase& c) {
  uint16_t text[kMaxPathSegs + 1];
  std::fill(std::begin(text), std::end(text), uint16_t{0xFFFF});
  const std::vector<int> codes = StageNumbers(c.text("text"), 16);
  std::copy(codes.begin(), codes.end(), text);
  RestoreApostrophes(text);
  printf("text");
  for (const uint16_t* at = text; *at != 0xFFFF; ++at) printf(" %04X", *at);
  printf("\n");
});

}  // namespace
