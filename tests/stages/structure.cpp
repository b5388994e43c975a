// Candidates judged by the strokes of their characters: by all rules of a language, or by one family.
#include "handwriting/ground/engine_state.h"
#include "handwriting/post/structural/accent_letters.h"
#include "handwriting/post/structural/accent_pairs.h"
#include "handwriting/post/structural/common_symbols.h"
#include "handwriting/post/structural/digits.h"
#include "handwriting/post/structural/language_rules.h"
#include "handwriting/post/structural/look_alikes.h"
#include "handwriting/post/structural/russian_rules.h"
#include "handwriting/post/structural/special_symbols.h"
#include "handwriting/post/structural/stroke_shapes.h"
#include "tests/stages/judged_line.h"

namespace {

// Judges the candidates of a line by the strokes of their characters and prints how its paths look
// afterwards. Each stage builds a JudgedLine from the case, lets rules change its paths in place,
// and ends with printPaths; two of them also report the segments that were split. The rules come
// from one family chosen here by name, or from JudgeStrokes, which picks them by language. A name
// that matches no family leaves the line unjudged.
void RunFamily(const std::string& name, JudgedLine* line) {
  const bool countsEnd = IsCjkLanguage(line->input.engine->language);
  if (name == "ComSymPost") line->judge([](StruChar* c) { ComSymPost(*c); }, countsEnd);
  if (name == "SpecSymPost") line->judge([](StruChar* c) { SpecSymPost(*c); }, countsEnd);
  if (name == "NumPost") line->judge([](StruChar* c) { NumPost(*c); }, countsEnd);
  if (name == "hcrRusCharRules") line->judge([](StruChar* c) { hcrRusCharRules(*c); }, countsEnd);
  if (name == "hcrHatShapeRules") {
    line->judge(
        [](StruChar* c) {
          for (int i = 0; i < c->seg->candCount; ++i) hcrHatShapeRules(*c, i, c->seg->candCode[i]);
        },
        countsEnd);
  }
}

void Structure(const StageCase& c) {
  JudgedLine line(c);
  const HcrPostInput& input = line.input;
  // The copy must be made before any rule runs, because input refers to the same paths that the
  // rules change.
  const std::vector<HcrWordPath> before(input.paths, input.paths + input.pathCount);
  if (const std::string* family = c.find("rules")) {
    RunFamily(*family, &line);
  } else {
    JudgeStrokes(&line.input);
  }
  for (int p = 0; p < input.pathCount; ++p) {
    const HcrWordPath &was = before[p], &is = input.paths[p];
    // Old and new segments are walked side by side, and a different primCount marks a split. With
    // counts 3,2 before and 1,2,2 after, index 0 is printed, i steps over the second half to 2 and
    // old moves to 1, so both stand at the unsplit segment again.
    for (int i = 0, old = 0; i + 1 < is.segCount && old < was.segCount; ++i, ++old) {
      if (is.segs[i].primCount == was.segs[old].primCount) continue;
      line.printSplit(p, i++);
    }
  }
  line.printPaths();
}

void Confusion(const StageCase& c) {
  JudgedLine line(c);
  const uint16_t language = line.input.engine->language;
  line.judge(
      [&](StruChar* character) {
        CharComSymPost(character);
        const int path = character->pathIndex, i = character->segIndex;
        if (character->added) line.printSplit(path, i);
        if (character->seg->candCount == 0) printf("first %d %d %X\n", path, i, character->seg->candCode[0]);
      },
      language <= 2 || language == 84);
  line.printPaths();
}

void Hats(const StageCase& c) {
  JudgedLine line(c);
  const auto hat = c.number("hat");
  // Any number other than 1 to 4 ends at AddHat6.
  auto* add = hat == 1 ? AddHat1 : hat == 2 ? AddHat2 : hat == 3 ? AddHat3 : hat == 4 ? AddHat4 : AddHat6;
  HcrWordPath& path = line.input.paths[0];
  for (HcrPathSeg* seg = path.segs; seg < path.segs + path.segCount; ++seg) {
    for (int i = 0; i < seg->candCount; ++i) add(seg, i, seg->candCode + i, line.input.engine->language);
  }
  line.printPaths();
}

const Stage structure("structure", "structure", Structure);
const Stage confusion("structure", "confusion", Confusion);
const Stage hats("structure", "hats", Hats);

}  // namespace
