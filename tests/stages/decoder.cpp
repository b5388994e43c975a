// Frames of European writing become words.
#include "handwriting/hmm/decoder/decoder.h"

#include <algorithm>
#include <cstring>
#include <memory>
#include <sstream>
#include <string>
#include <vector>

#include "handwriting/hmm/decoder/log_math.h"
#include "handwriting/hmm/decoder/module.h"
#include "handwriting/hmm/decoder/nbest.h"
#include "handwriting/hmm/decoder/results.h"
#include "handwriting/hmm/decoder/tokens.h"
#include "tests/stages/stages.h"

namespace {

// Blanks in a row count as one, since empty pieces are dropped. A text without any words gives an
// empty list, so callers that take words[0] need a value in the case.
std::vector<std::string> Words(const std::string& text, char gap = ' ') {
  std::vector<std::string> words;
  std::istringstream in(text);
  for (std::string word; std::getline(in, word, gap);) {
    if (!word.empty()) words.push_back(word);
  }
  return words;
}

// Reads the number at the head of each word and gives 0 where there is none. The results keep the
// places of the words, so n[2] belongs to words[2].
std::vector<float> Floats(const std::string& text) {
  std::vector<float> floats;
  for (const std::string& word : Words(text)) floats.push_back(std::strtof(word.c_str(), nullptr));
  return floats;
}

// Binds the image that a case names, for the language behind its name. Each is read once.
int32_t BindImage(const std::string& value, uint32_t* consumed) {
  // Kept between cases, because Bytes only looks at the image and doesn't own it.
  static std::string bound;
  static std::vector<uint8_t> image;
  const std::vector<std::string> words = Words(value);
  if (bound != words[0]) {
    // The old binding goes first, as the next line replaces the bytes it was made from.
    ReleaseHWRDecMod();
    image = StageImage(words[0]);
    bound = words[0];
  }
  // A bare name means language 11. Binding is done again on every call, so the same image can
  // follow in another language without being read anew.
  const int language = words.size() > 1 ? std::atoi(words[1].c_str()) : 11;
  const Bytes bytes(image.data(), image.size());
  const int32_t status = InitHWRDecModFromBuffer(bytes, consumed, language, nullptr);
  // The tables lie behind the part that the module has used up, so they can only be found once
  // consumed is known.
  if (status == kDecBound) BindHwrGaussTables(bytes.from(*consumed));
  return status;
}

// A point for each frame, and the pen lifted after some of them.
std::vector<uint16_t> InkOf(const StageCase& c) {
  // The lifts are counted in points from the start of the line, not from the lift before. Lifts of
  // 3 and 5 give three points, a lift, two points, a lift and the end mark: eight pairs. Points
  // behind the last lift aren't written.
  std::vector<uint16_t> ink;
  int points = 0;
  for (int lift : c.numbers("lifts")) {
    for (; points < lift; ++points) ink.insert(ink.end(), {10, 10});
    ink.insert(ink.end(), {0xFFFF, 0});
  }
  ink.insert(ink.end(), {0xFFFF, 0xFFFF});
  return ink;
}

// Leaves out the end mark but counts the lifts: seven for the eight pairs above.
int32_t PointCount(const std::vector<uint16_t>& ink) { return static_cast<int32_t>(ink.size() / 2) - 1; }

void PrintSentence(const char* title, const HwrHmmLineResult& result, const HwrHmmSentence& sentence) {
  printf("%s %.2f %.2f %.2f\n", title, sentence.acousticScore, sentence.lmScore, sentence.posterior);
  for (uint32_t i = 0; i < sentence.wordCount; ++i) {
    const HwrHmmWordEntry& word = sentence.words[i];
    printf("word %.2f %.2f %.2f", word.acousticScore, word.lmScore, word.posterior);
    for (uint32_t k = 0; k < word.rowCount; ++k) {
      // A word holds only the numbers of its rows; the rows themselves lie in the result, so a
      // sentence can't be printed without it.
      const HwrHmmCharRow& row = result.rows[word.rows[k]];
      printf(" %04X:%d-%d:%.2f", row.code, row.runLength[1], row.runLength[2], row.score);
    }
    printf("\n");
  }
}

void PrintSentences(int32_t count, const HwrHmmLineResult& result) {
  printf("sentences %d\n", count);
  for (int32_t i = 0; i < count; ++i) PrintSentence("sentence", result, result.sentences[i]);
}

// Damages a copy of an image as the case tells, then shows whether it is still accepted. The
// changes are made in the order of their lines, so a cut before a patch can put the patch out of
// range.
const Stage bind("decoder", "bind", [](const StageCase& c) {
  std::vector<uint8_t> image = StageImage(c.text("image"));
  for (const auto& [key, value] : c.lines) {
    const std::vector<std::string> words = Words(value);
    // A size beyond the end makes the image longer, with zeros.
    if (key == "cut") image.resize(static_cast<size_t>(std::atoi(value.c_str())));
    const size_t size = key == "byte" ? 1 : key == "half" ? 2 : key == "word" ? 4 : 0;
    if (size == 0) continue;
    const size_t at = std::strtoul(words[0].c_str(), nullptr, 10);
    const unsigned long number = std::strtoul(words[1].c_str(), nullptr, 16);
    // The place is decimal, the number hexadecimal, its lowest byte first: "half 10 1234" puts 34
    // at byte 10 and 12 at byte 11. at() throws if a patch lies outside the image.
    for (size_t i = 0; i < size; ++i) image.at(at + i) = static_cast<uint8_t>(number >> (8 * i));
  }
  // An earlier case may have left a module bound.
  ReleaseHWRDecMod();
  uint32_t consumed = 0;
  const Bytes bytes(image.data(), image.size());
  const int32_t status = InitHWRDecModFromBuffer(bytes, &consumed, 11, nullptr);
  if (status == kDecBound) {
    printf("status 0 %u %s\n", consumed, BindHwrGaussTables(bytes.from(consumed)) ? "tables" : "no tables");
  } else {
    printf("status %d\n", status);
  }
  // The image belongs to this case alone and is gone when it ends, so the binding may not outlast
  // it.
  ReleaseHWRDecMod();
});

const Stage states("decoder", "states", [](const StageCase& c) {
  uint32_t consumed = 0;
  BindImage(c.text("image"), &consumed);
  const HwrDecMod* module = BoundHWRDecMod();
  for (const auto& [key, value] : c.lines) {
    if (key != "frame") continue;
    // Frames aren't filled up here as they are in DecodeChunks, so the line must give all
    // kFrameFeatures numbers.
    int32_t offsets[kFrameFeatures];
    FeatIdx(&module->gaussTables, Floats(value).data(), offsets, 1, kGaussians);
    printf("offsets");
    for (int32_t offset : offsets) printf(" %d", offset);
    printf("\nscores");
    HwrFrameDensities densities;
    // Done once for a frame; the scores of all states are then taken from the same densities.
    TakeDensities(&module->gaussTables, offsets, &densities);
    for (int32_t state = 0; state < module->hmmSet.stateCount; ++state) {
      printf(" %d", TableScore(&module->gaussTables, densities, state));
    }
    printf("\n");
  }
});

// Asks about the same pair twice: for the stored code, and for the score, which also depends on
// the third number.
const Stage ngram("decoder", "ngram", [](const StageCase& c) {
  uint32_t consumed = 0;
  BindImage(c.text("image"), &consumed);
  const HwrDecMod* module = BoundHWRDecMod();
  for (const auto& [key, value] : c.lines) {
    if (key != "ask") continue;
    const std::vector<int> n = StageNumbers(value);
    printf("code %d %.7g\n", NGramTransProb(&module->nGramLm, n[0], n[1]),
           LmTransScore(module->inst, n[0], n[1], static_cast<uint8_t>(n[2])));
  }
});

const Stage logs("decoder", "logs", [](const StageCase& c) {
  // No module is bound in this stage, so the tables of the log functions are set up here.
  InitMath();
  for (const auto& [key, value] : c.lines) {
    const std::vector<float> n = Floats(value);
    printf("sum %.7g %.12g\n", LogAddFast(n[0], n[1]), LogAdd(n[0], n[1]));
  }
});

// Builds two states by hand, without a module, and merges the first into the second. A side can
// hold four tokens, so a case may not name more.
const Stage merge("decoder", "merge", [](const StageCase& c) {
  constexpr int32_t kTokens = 4;
  HwrDecInst inst{};
  // The merge buffer has room for the tokens of both sides.
  HwrToken buffer[2 * kTokens], tokens[2][kTokens];
  HwrWordLink links[2][kTokens] = {};
  HwrNodeState states[2] = {{0, 0, tokens[0]}, {0, 0, tokens[1]}};
  inst.config.tokensPerState = kTokens;
  inst.mergeBuf = buffer;
  for (int side = 0; side < 2; ++side) {
    const std::vector<std::string> words = Words(c.text(side ? "into" : "from"));
    // The first word is the best score, the others are tokens as node:score. "-1 5:-1 7:-2.5"
    // gives a best of -1 and two tokens, for nodes 5 and 7. The best isn't worked out from the
    // tokens, so the case must keep them in step.
    states[side].best = std::strtof(words[0].c_str(), nullptr);
    for (size_t i = 1; i < words.size(); ++i) {
      // Every token has a link of its own from its side's array, which later tells where the token
      // came from.
      HwrWordLink& link = links[side][states[side].count];
      link.node = std::atoi(words[i].c_str());
      const float score = std::strtof(words[i].c_str() + words[i].find(':') + 1, nullptr);
      tokens[side][states[side].count++] = {score, 0, &link, nullptr};
    }
  }
  // In order: the way to merge, the score handed to MergeTokens, the threshold and the beam. 1
  // stands for kInto, any other number for kOutOfLetter.
  const std::vector<float> n = Floats(c.text("merge"));
  inst.threshold = n[2];
  inst.config.negBeam = n[3];
  MergeTokens(&inst, &states[0], &states[1], n[1], n[0] == 1 ? TokenMerge::kInto : TokenMerge::kOutOfLetter);
  printf("into");
  if (states[1].count > 0) printf(" %.7g", states[1].best);
  for (int32_t i = 0; i < states[1].count; ++i) {
    const HwrToken& token = tokens[1][i];
    // A link out of the first array means that the token came over from the other state, and it
    // gets a star. Node numbers wouldn't tell, as both sides may use the same.
    const bool isNew = token.link >= links[0] && token.link < links[0] + kTokens;
    printf(" %d:%.7g%s", token.link->node, token.score, isNew ? "*" : "");
  }
  printf("\n");
});

// Decodes the pieces of a line and returns what each call answered.
std::vector<int32_t> DecodeChunks(const StageCase& c) {
  std::vector<int32_t> statuses;
  for (size_t i = 0; i < c.lines.size(); ++i) {
    if (c.lines[i].first != "chunk") continue;
    std::vector<int16_t> bounds;
    std::vector<float> frames;
    // A chunk owns the lines up to the next one. Its bounds and frames may be mixed, as they are
    // gathered apart.
    for (size_t k = i + 1; k < c.lines.size() && c.lines[k].first != "chunk"; ++k) {
      const auto& [key, value] = c.lines[k];
      if (key == "bounds") {
        for (int bound : StageNumbers(value)) bounds.push_back(static_cast<int16_t>(bound));
      } else if (key == "frame") {
        std::vector<float> frame = Floats(value);
        // Missing features become 0 and surplus ones are dropped. Thus the division below gives
        // the exact number of frames.
        frame.resize(kFrameFeatures);
        frames.insert(frames.end(), frame.begin(), frame.end());
      }
    }
    // The number behind the word "chunk" is passed on as the last argument. A status that reports
    // trouble doesn't end the loop; the next chunk is still decoded.
    statuses.push_back(DecodeHWRDecMod(frames.data(), static_cast<int32_t>(frames.size() / kFrameFeatures),
                                       bounds.data(), static_cast<int32_t>(bounds.size()),
                                       std::atoi(c.lines[i].second.c_str())));
  }
  return statuses;
}

// Follows a line through all steps: the statuses, the word ends in the container, the best path,
// and at last the sentences from the lattice.
const Stage decode("decoder", "decode", [](const StageCase& c) {
  uint32_t consumed = 0;
  BindImage(c.text("image"), &consumed);
  printf("status");
  for (int32_t status : DecodeChunks(c)) printf(" %d", status);
  printf("\n");
  const HwrResultContainer* container = BoundHWRDecMod()->config.resultContainer;
  for (int32_t i = 0; i < container->wordEndCount; ++i) {
    const HwrWordEnd& end = container->wordEnds[i];
    printf("end %d %d-%d %d-%d %.2f %.2f", end.word, end.startFrame, end.endFrame, end.startSegment, end.endSegment,
           end.score, end.lmScore);
    for (const HwrResultUnit* unit = end.units; unit != end.units + end.unitCount; ++unit) {
      printf(" %04X:%d-%d:%d-%d:%.2f", unit->code, unit->startFrame, unit->endFrame, unit->startSegment,
             unit->endSegment, unit->score);
    }
    printf("\n");
  }
  const auto result = std::make_unique<HwrHmmLineResult>();
  const std::vector<uint16_t> ink = InkOf(c);
  // The best path borrows the last sentence of the result. It is printed before ProcessLattice
  // gets the same result to fill.
  HwrHmmSentence* spare = &result->sentences[kHmmSentences - 1];
  if (CvtResultHWRDecMod(ink.data(), PointCount(ink), result.get(), spare) == 1) {
    PrintSentence("path", *result, *spare);
  } else {
    printf("no path\n");
  }
  PrintSentences(ProcessLattice(ink.data(), PointCount(ink), result.get()), *result);
});

// Shows the lattice in the form that the nbest stage reads, so its lines can become a case there.
// Nine digits bring back the same float; the letter scores are cut to two decimals.
const Stage lattice("decoder", "lattice", [](const StageCase& c) {
  uint32_t consumed = 0;
  BindImage(c.text("image"), &consumed);
  DecodeChunks(c);
  const HwrLattice* found = BoundHWRDecMod()->config.lattice;
  printf("scales %.9g %.9g %.9g\n", found->acousticScale, found->lmScale, found->wordPenalty);
  for (int32_t i = 0; i < found->nodeCount; ++i) {
    printf("node %d %d %d\n", found->nodes[i]->word, found->nodes[i]->time, found->nodes[i]->segment);
  }
  for (int32_t i = 0; i < found->arcCount; ++i) {
    // Arcs name their nodes by index, which is the place of the node line above when the nodes are
    // numbered in order.
    const HwrLatArc* arc = found->arcs[i];
    printf("arc %d %d %.9g %.9g", arc->start->index, arc->end->index, arc->acousticScore, arc->lmScore);
    for (int32_t k = 0; k < arc->letterCount; ++k) {
      printf(" %04X:%d:%.2f", arc->letters[k].code, arc->letters[k].frames, arc->letters[k].score);
    }
    printf("\n");
  }
});

const Stage nbest("decoder", "nbest", [](const StageCase& c) {
  InitMath();
  // The lattice is created in its full size, so the lines are counted before any is read.
  const auto countOf = [&c](const char* wanted) {
    return static_cast<int32_t>(
        std::count_if(c.lines.begin(), c.lines.end(), [wanted](const auto& line) { return line.first == wanted; }));
  };
  HwrLattice* given = CreateLattice(countOf("arc"), countOf("node"));
  int32_t arcs = 0, nodes = 0;
  for (const auto& [key, value] : c.lines) {
    const std::vector<std::string> words = Words(value);
    const std::vector<float> n = Floats(value);
    if (key == "scales") {
      given->acousticScale = n[0];
      given->lmScale = n[1];
      given->wordPenalty = n[2];
    } else if (key == "node") {
      HwrLatNode* node = given->nodes[nodes];
      node->word = static_cast<int32_t>(n[0]);
      node->time = static_cast<int16_t>(n[1]);
      node->segment = static_cast<int16_t>(n[2]);
      // Nodes are numbered in the order of their lines, and arcs refer to them by these numbers.
      node->index = nodes++;
    } else if (key == "arc") {
      HwrLatArc* arc = given->arcs[arcs++];
      LinkLatArc(arc, given->nodes[static_cast<int32_t>(n[0])], given->nodes[static_cast<int32_t>(n[1])]);
      arc->acousticScore = n[2];
      arc->lmScore = n[3];
      // Two nodes and two scores come before the letters. "0 1 -5 -2 0061:3:-1.5" has five words,
      // so one letter: code 0x61, 3 frames, score -1.5.
      arc->letterCount = static_cast<int32_t>(words.size()) - 4;
      if (arc->letterCount == 0) continue;
      // Taken from the heap of the lattice itself, so nothing here frees the letters one by one.
      arc->letters = MemHeapRecords<HwrLatLetter>(given->heap, words.size() - 4);
      for (size_t i = 4; i < words.size(); ++i) {
        const std::vector<std::string> parts = Words(words[i], ':');
        arc->letters[i - 4] = {0, static_cast<uint16_t>(std::strtol(parts[0].c_str(), nullptr, 16)),
                               static_cast<int16_t>(std::atoi(parts[1].c_str())), 0,
                               std::strtof(parts[2].c_str(), nullptr)};
      }
    }
  }
  const auto result = std::make_unique<HwrHmmLineResult>();
  const std::vector<uint16_t> ink = InkOf(c);
  PrintSentences(WriteSentences(ink.data(), PointCount(ink), result.get(), given), *result);
  DestroyLattice(given);
});

// Makes word ends whose letters differ only in code and length, to show how frames and pen lifts
// become rows.
const Stage rows("decoder", "rows", [](const StageCase& c) {
  HwrResultContainer container{};
  int frame = 0;
  for (const auto& [key, value] : c.lines) {
    if (key != "units") continue;
    HwrWordEnd& end = container.wordEnds[container.wordEndCount++];
    end.score = -10;
    end.lmScore = -2;
    // The units of all words lie in one array, so a word begins at the first free one.
    end.units = container.units + container.unitCount;
    for (int frames : StageNumbers(value)) {
      // The end of a unit is the start of the next, also across words: "3 2" gives 0-3 and 3-5,
      // and the next line goes on at 5.
      const auto from = static_cast<uint16_t>(frame), to = static_cast<uint16_t>(frame += frames);
      // Letters begin at a in every word and start over after z.
      const auto code = static_cast<uint16_t>('a' + end.unitCount++ % 26);
      container.units[container.unitCount++] = {0, code, from, to, 0, 0, 1};
    }
  }
  const auto result = std::make_unique<HwrHmmLineResult>();
  const std::vector<uint16_t> ink = InkOf(c);
  WriteBestPath(&container, ink.data(), PointCount(ink), result.get(), &result->sentences[0]);
  PrintSentence("path", *result, result->sentences[0]);
  // All rows are shown, not just those that the sentence points to.
  for (int i = 0; i < result->rowCount; ++i) {
    const uint16_t* run = result->rows[i].runLength;
    printf("row %d %d %d %d %d\n", run[1], run[2], run[0], run[3], run[4]);
  }
});

}  // namespace
