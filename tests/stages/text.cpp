// What becomes of the paths of a line: its readings, its texts, and the text of the page.
#include "handwriting/post/text_post.h"

#include <iterator>

#include "handwriting/ground/char_pairs.h"
#include "handwriting/ground/codes/letter_checks.h"
#include "handwriting/ground/ink/pre_segment.h"
#include "handwriting/hmm/dictionary/dictionary.h"
#include "handwriting/post/lines/cand_passes.h"
#include "handwriting/post/lines/char_search.h"
#include "handwriting/post/lines/dictionary_section.h"
#include "handwriting/post/lines/line_records.h"
#include "handwriting/post/lines/line_texts.h"
#include "handwriting/post/lines/word_passes.h"
#include "handwriting/post/lines/word_search.h"
#include "handwriting/post/structural/language_rules.h"
#include "handwriting/post/structural/structural_post.h"
#include "tests/stages/judged_line.h"
#include "tests/stages/segment_stand_ins.h"

namespace {

// Runs the steps that turn the paths of a line into readings, texts and the text of a page, and
// prints what they leave behind. Where a stage needs an engine, Line fills its settings, models,
// records and words from the case before the step is called. Readings is the list that the passes
// fill and from which hcrPostMakeLineCands makes texts. This flag and nextReadings outlive a
// stage, so the stage that changes them puts them back before it ends. JudgeStrokes reads the flag
// and then chooses the rules by language.
bool judgesStrokes = true;

std::vector<uint8_t> BytesOf(const std::string& hex) {
  std::vector<uint8_t> bytes;
  // Two hex digits make one byte, and a last digit without a partner is dropped: 0AFF3 gives 0A
  // and FF.
  for (size_t i = 0; i + 1 < hex.size(); i += 2) {
    bytes.push_back(static_cast<uint8_t>(std::stoi(hex.substr(i, 2), nullptr, 16)));
  }
  return bytes;
}

std::vector<uint16_t> Codes(const std::string& text) {
  std::vector<uint16_t> codes;
  for (int code : StageNumbers(text, 16)) codes.push_back(static_cast<uint16_t>(code));
  return codes;
}

std::vector<std::string> Words(const std::string& text) {
  std::istringstream words(text);
  return {std::istream_iterator<std::string>(words), {}};
}

class Line : public JudgedLine {
 public:
  explicit Line(const StageCase& c) : JudgedLine(c), pairs_(BytesOf(c.text("pairs"))) {
    HwrEngineState& s = state();
    const Ink raw = c.ink("raw");
    raw_ = raw.words();
    input.strokePoints = raw_.data();
    // Counts points, not words: each point takes two entries of raw_.
    input.strokePointCount = static_cast<uint16_t>(raw.pairs());
    input.primaryPass = c.number("reading", 1) == 1;
    s.lineIndex = input.lineIndex = static_cast<uint16_t>(c.number("index"));
    s.candCount = static_cast<uint16_t>(c.number("wanted", 10));
    s.contextChar = s.lineContextChar = static_cast<uint16_t>(std::strtol(c.text("before", "0").c_str(), nullptr, 16));
    // These defaults stand wherever the case is silent. The settings overwrite them from the
    // front, and a list that ends early leaves the later fields as they are here.
    s.postParams = {200, 0, 0, 0, 0, 0, 0, -1, 5};
    HwrPostParams& p = s.postParams;
    std::istringstream settings(c.text("settings"));
    settings >> p.letterThreshold >> p.textThreshold >> p.stepFactor >> p.lmWeight >> p.scoreFactor >> p.bigramCap >>
        p.pathLimit;
    const std::vector<int> steps = c.numbers("steps");
    // Any other count of numbers leaves both steps as the engine has them.
    if (steps.size() == 2) {
      s.rescoreSteps[10] = static_cast<uint16_t>(steps[0]);
      s.rescoreSteps[12] = static_cast<uint16_t>(steps[1]);
    }
    AreaOf<HcrPreSegTable>(&s, kAreaPreSegments)->groupCount = static_cast<uint16_t>(c.number("groups"));
    if (!pairs_.empty()) hcrSegLoadLm({pairs_.data(), pairs_.size()}, CharLmOf(&s));
    // Asks whether the entry is there, not whether it holds bytes, so an empty dictionary is still
    // handed to hcrPostLoadDict. Empty pairs, in contrast, are not loaded.
    if (c.find("dictionary")) {
      dictionary_ = BytesOf(c.text("dictionary"));
      hcrPostLoadDict({dictionary_.data(), dictionary_.size()}, &s);
    }
    // With records set to 0 the engine gets no place for character records, and the code that
    // fills or prints them here has to check for null.
    s.charInfoOut = c.number("records", 1) ? characters_ : nullptr;
    s.charInfoCount = 0;
    std::fill(std::begin(s.pageCounters), std::end(s.pageCounters), uint16_t{0});
    // Must come before fillWords, which lays the ink of the given words from this offset on.
    s.textWorkArea = {s.memMap[kAreaTextWork]};
    ClearLineRecord(&record());
    fillPaths(c);
    fillWords(c);
  }

  HwrEngineState& state() { return *input.engine; }
  HcrSegCandRecord& record() { return *LineRecordOf(input.engine, input.lineIndex); }
  const uint16_t* ink() const { return raw_.data(); }

  void printResult() {
    printf("from %d\n", record().candPath);
    for (int i = 0; i < record().candCount; ++i) {
      printf("candidate %d", record().candScore[i]);
      for (int k = 0; k < LengthOf(record().cand[i]); ++k) printf(" %04X", record().cand[i][k]);
      printf("\n");
    }
  }
  void printRecords(const HwrCharInfo* first, int count) const {
    for (const HwrCharInfo* info = first; info < first + count; ++info) {
      printf("record %d", info->line);
      for (int i = 0; i < info->runCount; ++i) {
        // inkRun points into raw_, so the distance from its start is in words and is halved to
        // give a point. A run at ink() + 10 with length 4 prints as 5+4.
        printf(" %d+%d", static_cast<int>(info->inkRun[i] - ink()) / 2, info->runLength[i]);
      }
      printf("\n");
    }
  }
  void printLineRecords() {
    if (state().charInfoOut) {
      // Each line owns a block of kMaxPathSegs records, and pageCounters tells how many of them
      // are in use. The array has four blocks, so the line index must stay within 0 to 3.
      printRecords(characters_ + kMaxPathSegs * input.lineIndex, state().pageCounters[input.lineIndex]);
    }
  }
  void printWord(const HwrWordRegion& word) {
    printf("word %d %d %d %d\n", word.line, word.start, word.span, word.pointCount);
  }

 private:
  void fillPaths(const StageCase& c) {
    const std::vector<int> costs = c.numbers("costs"), covers = c.numbers("covers");
    const std::vector<std::string> spans = Words(c.text("spans"));
    for (int i = 0; i < input.pathCount; ++i) {
      const auto p = static_cast<size_t>(i);
      HcrWordPath& path = input.paths[i];
      path.gmmSum = p < costs.size() ? costs[p] : 0;
      // Cutting starts from the end and stops at the first usable distance: 5, FFFF, 9, FFFF
      // leaves a count of 3, with the unusable one in the middle still counted.
      for (int k = 0; k < path.segCount; ++k) {  // cut candidates keep their codes
        HcrPathSeg& seg = path.segs[k];
        while (seg.candCount > 0 && seg.candDist[seg.candCount - 1] == 0xFFFF) --seg.candCount;
      }
      if (p < spans.size()) {
        const std::vector<int> own = StageNumbers(spans[p]);
        // The sum starts afresh, so the path covers just the groups that its spans name: spans 2
        // and 1 give a groupCount of 3.
        path.groupCount = 0;
        for (size_t k = 0; k < own.size(); ++k) {
          path.segs[k].groupSpan = static_cast<int16_t>(own[k]);
          path.groupCount = static_cast<int16_t>(path.groupCount + own[k]);
        }
      }
      // Comes after the spans so that a case can give a path a cover that differs from their sum.
      if (p < covers.size()) path.groupCount = static_cast<int16_t>(covers[p]);
    }
  }
  void fillWords(const StageCase& c) {
    HwrEngineState& s = state();
    s.wordRegionCount = 0;
    s.placedWordCount = static_cast<uint16_t>(c.number("placed"));
    uint32_t at = s.textWorkArea.offset;
    for (const std::string& text : Words(c.text("words"))) {
      const std::vector<int> word = StageNumbers(text);
      // A word is written as four numbers, and the last is its count of points; fewer than four
      // would be read past the end.
      const auto field = [&](size_t i) { return static_cast<uint16_t>(word[i]); };
      s.wordRegions[s.wordRegionCount++] = {{at}, field(3), field(0), field(1), field(2)};
      // A point is two 16-bit numbers, so it takes 4 bytes. Words lie end to end: after one of 5
      // points the next starts 20 bytes further on.
      at += 4u * field(3);
    }
  }

  std::vector<uint8_t> pairs_, dictionary_;
  std::vector<uint16_t> raw_;
  HwrCharInfo characters_[4 * kMaxPathSegs] = {};
};

struct Readings : HcrWordCandList {
  // One entry beyond the capacity, since a new reading is written through current before
  // hcrPostInsertCandWord decides whether it goes in.
  HcrWordCand memory[capacity + 1];

  // A slash may set the choices apart from the four leading numbers and counts as a comma.
  // 120,0,1,0/2,1 becomes score 120, path 0, origin 1, flag 0 and the choices 2 and 1.
  Readings(const StageCase& c, const char* key) : HcrWordCandList(memory) {
    for (const std::string& text : Words(c.text(key))) {
      std::string numbers = text;
      std::replace(numbers.begin(), numbers.end(), '/', ',');
      const std::vector<int> fields = StageNumbers(numbers);
      *current = {};
      current->score = fields[0];
      current->path = static_cast<uint8_t>(fields[1]);
      current->origin = static_cast<uint8_t>(fields[2]);
      current->flag = static_cast<uint8_t>(fields[3]);
      // Relies on the entry having been cleared above, as length is both the place to write and
      // the count so far.
      for (size_t i = 4; i < fields.size(); ++i) current->choice[current->length++] = static_cast<uint8_t>(fields[i]);
      hcrPostInsertCandWord(this);
    }
  }
  void print() const {
    for (int i = 0; i < count; ++i) {
      const HcrWordCand& r = at(i);
      printf("reading %d %d %d %d ", r.score, r.path, r.origin, r.flag);
      for (int k = 0; k < r.length; ++k) printf(k ? ",%d" : "%d", r.choice[k]);
      printf("\n");
    }
  }
};

const Stage pairs("text", "hcrGetBigramProbS", [](const StageCase& c) {
  Line line(c);
  const std::vector<uint16_t> ask = Codes(c.text("ask"));
  printf("costs");
  // Codes are asked about in twos, the earlier one first; an odd one at the end is ignored.
  for (size_t i = 0; i + 1 < ask.size(); i += 2) {
    printf(" %u",
           hcrGetBigramProbS(*CharLmOf(&line.state()), ask[i], ask[i + 1], line.state().language, c.number("groups")));
  }
  printf("\n");
});

const Stage section("text", "hcrPostLoadDict", [](const StageCase& c) {
  Line line(c);
  const std::vector<uint8_t> bytes = BytesOf(c.text("section"));
  printf("status %d\n", hcrPostLoadDict({bytes.data(), bytes.size()}, &line.state()));
});

const Stage layout("text", "hcrPostInitGlobalDs", [](const StageCase& c) {
  HcrPostState s;
  // Called in a statement of its own because the order in which printf's arguments are evaluated
  // is not fixed: the offsets could otherwise be read before they are set.
  const uint32_t size = hcrPostInitGlobalDs(&s, 0, static_cast<uint32_t>(c.number("slots")));
  printf("offsets %u %u %u %u %u\nsize %u\nwork %u\nchain %d\n", s.letterWork1, s.letterCands, s.letterChain,
         s.letterWork2, s.wordMatrix, size, s.letterWork1Size, s.letterChainCap);
});

const Stage insertion("text", "hcrPostInsertCandWord", [](const StageCase& c) {
  Readings readings(c, "none");
  // Numbers the readings as they are offered, refused ones included, so that equal scores can
  // still be told apart in the output.
  uint8_t number = 0;
  // A word is either a score to insert or move:PLACE:LESS, which lowers the score at a place and
  // then lets the reading move forward. With a single reading of 30, move:0:5 makes it 25.
  for (const std::string& word : Words(c.text("do"))) {
    int place, less;
    if (std::sscanf(word.c_str(), "move:%d:%d", &place, &less) == 2) {
      // Only the change of score is guarded. A place outside the list still reaches the function,
      // so a case can show what it does with one.
      if (place >= 0 && place < readings.count) readings.at(place).score -= less;
      hcrPostMoveForwardCandWord(&readings, place);
      continue;
    }
    *readings.current = {std::stoi(word), {number++}, 1, 0, 0, 0};
    printf(hcrPostInsertCandWord(&readings) ? "in\n" : "out\n");
  }
  readings.print();
});

// The pass is a template argument, so each instance is a plain function of the case that a Stage
// can take, and no pass has to be looked up at run time.
template <void (*kPass)(const HcrPostInput&, HcrWordCandList*)>
void Pass(const StageCase& c) {
  Line line(c);
  Readings readings(c, "none");
  kPass(line.input, &readings);
  readings.print();
}
const Stage characters("text", "hcrPostCharLm", Pass<hcrPostCharLm>);
const Stage averages("text", "hcrPostPathAvgWords", Pass<hcrPostPathAvgWords>);
const Stage lookAlikes("text", "hcrPostLookalikeWords", Pass<hcrPostLookalikeWords>);

const Stage numbers("text", "hcrPostNumberWords", [](const StageCase& c) {
  Line line(c);
  // This list starts with the readings of the case, not empty as in Pass, so the number words meet
  // entries that are already there.
  Readings readings(c, "lista");
  hcrPostNumberWords(line.input, &readings, static_cast<NumberScore>(c.number("mode")));
  readings.print();
});

const Stage words("text", "PostProcForWord2LM", [](const StageCase& c) {
  Line line(c);
  PostProcForWord2LM(line.input, *WordsOf(&line.state()), &line.record());
  line.printResult();
});

const Stage texts("text", "hcrPostMakeLineCands", [](const StageCase& c) {
  Line line(c);
  const Readings a(c, "lista"), b(c, "listb");
  // The texts go into the record that Line cleared, which is where printResult looks for them.
  hcrPostMakeLineCands(line.input, a, b, c.number("wanted"), &line.record());
  line.printResult();
});

const Stage widening("text", "hcrPostWidenCands", [](const StageCase& c) {
  Line line(c);
  hcrPostWidenCands(&line.input);
  line.printPaths();
});

const Stage spaces("text", "hcrPostInsertSpaces", [](const StageCase& c) {
  Line line(c);
  printf("changed %d\n", hcrPostInsertSpaces(&line.input));
  line.printPaths();
});

const Stage wordCase("text", "hcrPostFixWordCase", [](const StageCase& c) {
  Line line(c);
  std::vector<uint16_t> text = Codes(c.text("text"));
  // The text is changed in place and its length is passed along, so it needs no end mark and keeps
  // its number of codes.
  hcrPostFixWordCase(text.data(), static_cast<int>(text.size()), line.state());
  printf("text");
  for (uint16_t code : text) printf(" %04X", code);
  printf("\n");
});

const Stage letterCase("text", "hcrFoldCaseByLang", [](const StageCase& c) {
  const Line line(c);
  const std::vector<uint16_t> text = Codes(c.text("text"));
  const auto print = [&](const char* key, auto map) {
    printf("%s", key);
    for (uint16_t code : text) printf(" %04X", map(code));
    printf("\n");
  };
  print("latinlower", hcrLatinToLower);
  print("latinupper", hcrLatinToUpper);
  print("cyrilliclower", hcrCyrillicToLower);
  print("cyrillicupper", hcrCyrillicToUpper);
  // This function writes through a pointer, unlike the four before it. The lambda gives it a copy
  // of the code, so text stays as it was.
  print("folded", [&](uint16_t code) {
    hcrFoldCaseByLang(&code, line.input.engine->language);
    return code;
  });
});

// What the recogniser says to the ink that it is asked about, in turn.
void UseJudgements(const StageCase& c) {
  nextReadings.clear();
  // A word is a hex code and a decimal distance, as in 4E00:120, and fills only the first place of
  // its reading. A dash gives a cleared reading that still takes its turn.
  for (const std::string& word : Words(c.text("judged"))) {
    HcrSegCandRecog reading;
    ClearReading(&reading);
    if (word != "-") {
      reading.codes[0] = Codes(word.substr(0, word.find(':')))[0];
      reading.dists[0] = static_cast<uint16_t>(std::stoi(word.substr(word.find(':') + 1)));
    }
    nextReadings.push_back(reading);
  }
}

const Stage textLine("text", "hcrPostprocForTextCK", [](const StageCase& c) {
  Line line(c);
  UseJudgements(c);
  // With structure set to 0, JudgeStrokes returns at once and the paths keep their candidates. The
  // flag has to be true again afterwards, or later stages would go unjudged too.
  judgesStrokes = c.number("structure", 1);
  HwrEngineState& s = line.state();
  // Taken before the call so that only the words that it adds are printed, not those that the case
  // placed.
  const int known = s.wordRegionCount;
  printf("status %d\n", hcrPostprocForTextCK(&line.input));
  judgesStrokes = true;
  nextReadings.clear();
  line.printResult();
  line.printLineRecords();
  for (const HwrWordRegion* word = s.wordRegions + known; word < s.wordRegions + s.wordRegionCount; ++word) {
    line.printWord(*word);
    printf("wordink");
    const uint16_t* ink = word->ink.in(&s);
    for (int i = 0; i < word->pointCount; ++i) {
      // An x of FFFF is no point but a break in the ink, and prints as a semicolon.
      ink[2 * i] == 0xFFFF ? printf(" ;") : printf(" %d,%d", ink[2 * i], ink[2 * i + 1]);
    }
    printf("\n");
  }
});

// A line's texts: SCORE:CODE.CODE...
void FillRecord(const std::string& texts, HcrSegCandRecord* record) {
  *record = {};
  for (const std::string& word : Words(texts)) {
    const size_t colon = word.find(':');
    uint16_t* text = record->cand[record->candCount];
    // Filling the whole text with FFFF first gives it its end mark, whatever its length. For
    // 80:48.69 the text is 0048, 0069, FFFF and the score 80. At most kMaxPathSegs codes fit if a
    // mark is to remain.
    std::fill_n(text, kMaxPathSegs + 1, uint16_t{0xFFFF});
    std::string codes = word.substr(colon + 1);
    std::replace(codes.begin(), codes.end(), '.', ' ');
    const std::vector<uint16_t> units = Codes(codes);
    std::copy(units.begin(), units.end(), text);
    record->candScore[record->candCount++] = static_cast<uint16_t>(std::stoi(word.substr(0, colon)));
  }
}

const Stage lastCharacter("text", "hcrPostGetLastCharOfLastLine", [](const StageCase& c) {
  Line line(c);
  // Filled after Line is built, because its constructor clears the record of the current line,
  // which may be this one.
  FillRecord(c.text("line0"), LineRecordOf(&line.state(), 0));
  hcrPostGetLastCharOfLastLine(&line.state());
  printf("before %04X\n", line.state().lineContextChar);
});

const Stage specified("text", "hcrPostprocSpecifiedResult", [](const StageCase& c) {
  Line line(c);
  // Has to follow the constructor, which sets the count to 0.
  line.state().charInfoCount = static_cast<uint16_t>(c.number("known"));
  hcrPostprocSpecifiedResult(line.input, Codes(c.text("character"))[0]);
  line.printResult();
  line.printLineRecords();
});

const Stage page("text", "hcrPostprocForLines", [](const StageCase& c) {
  Line line(c);
  HwrEngineState& s = line.state();
  const std::vector<int> counts = c.numbers("counts");
  for (size_t i = 0; i < 4; ++i) {
    FillRecord(c.text("line" + std::to_string(i)), LineRecordOf(&s, static_cast<int>(i)));
    if (i < counts.size()) s.pageCounters[i] = static_cast<uint16_t>(counts[i]);
    for (uint16_t k = 0; s.charInfoOut && k < s.pageCounters[i]; ++k) {
      s.charInfoOut[kMaxPathSegs * i + k] = {
          {line.ink() + 2 * k}, {static_cast<uint16_t>(k + 1)}, 1, static_cast<uint16_t>(i)};
    }
  }
  // A local array is enough, since the engine's pointer to it is used only until this stage ends.
  uint16_t result[974];
  s.resultBuffer = result;
  hcrPostprocForLines(&s, static_cast<int16_t>(c.number("lines")));
  int texts = 0;  // a page of several lines has a first score even without text
  printf("text");
  for (const uint16_t* at = result;; ++at) {
    printf(" %04X", *at);
    // FFFF closes a text and 0 closes the page. 0041 FFFF 0042 FFFF 0000 counts two texts, and two
    // scores are printed.
    texts += *at == 0xFFFF;
    if (*at == 0) break;
  }
  printf("\nscores");
  for (int i = 0; i < std::max(texts, c.number("lines") > 1 ? 1 : 0); ++i) printf(" %d", s.candScores[i]);
  printf("\n");
  if (s.charInfoOut) line.printRecords(s.charInfoOut, s.charInfoCount);
  for (int i = 0; i < s.wordRegionCount; ++i) line.printWord(s.wordRegions[i]);
});

}  // namespace

// Stands outside the unnamed namespace because the structure stage calls it from another source
// file. The tests run from special to general and each returns, so exactly one set of rules sees
// the line, and a language that is not Chinese, Japanese or Korean gets the general one.
void JudgeStrokes(HcrPostInput* input) {
  const uint16_t language = input->engine->language;
  if (!judgesStrokes) return;
  if (IsChineseLanguage(language)) return hcrStructuralPostProcChn(input);
  if (language == kLanguageJapanese) return hcrStructuralPostProcJpn(input);
  if (language == kLanguageKorean) return hcrStructuralPostProcKor(input);
  hcrStructuralPostProc(input);
}
