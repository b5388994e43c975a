// A European page as the recogniser leaves it to the letter rules: prepared ink, texts, words and letters.
//
//   RecognisedPage page(ink);
//   page.text(-5).word().letter('a', 0, 12).letter('b', 12, 9);
//
// The ink is written and prepared at once, in one line, until a test says otherwise.
#pragma once

#include <string>
#include <vector>

#include "handwriting/hmm/line/stroke_records.h"
#include "handwriting/hmm/records/result.h"
#include "handwriting/post/latin/text.h"
#include "handwriting/post/text_post.h"
#include "tests/support/european_line.h"

struct RecognisedPage : EuropeanLine {
  // Neither ink has its end pair.
  explicit RecognisedPage(const Ink& prepared, uint16_t language = 10) : RecognisedPage(prepared, prepared, language) {}
  RecognisedPage(const Ink& prepared, const Ink& written, uint16_t language) : EuropeanLine(written, language) {
    state.rangeFlags = 0x1F;
    state.candCount = kMaxCandidates;
    state.resultBuffer = answer.data();
    for (int area : {kAreaWordInk, kAreaWordInkStart, kAreaWordInkLength, kAreaWordRects}) {
      state.memMap[area] = state.scratch.top;
      state.scratch.top += 8192;
      state.scratch.free -= 8192;
    }
    HcrInkSet page{ink.data(), strokes.data(), static_cast<int16_t>(ink.pairs() - 1), 0};
    hcrScanStrokeBoxes(&page, &stats, kPageStrokes, InkScan::kPage);
    record.pageStrokeCount = static_cast<int16_t>(page.strokeCount);
    Ink copy = prepared;
    copy.end();
    points.assign(PointsOf(copy.data()), PointsOf(copy.data()) + copy.pairs());
    record.resultInk = &points[0].x;
    record.resultInkCount = static_cast<uint16_t>(copy.pairs());
    hcrGetStroStruInfo(points.data(), geom.strokes, &geom.strokeCount);
    std::copy_n(geom.strokes, geom.strokeCount, pieces.begin());
    for (int i = 0; i < geom.strokeCount; ++i) pieces[i].sourceStroke = static_cast<uint16_t>(i);
    record.overSegIndex = static_cast<int16_t>(geom.strokeCount);
    record.lineCount = 1;
    record.lineStrokeCounts[0] = geom.strokeCount;
    record.lineResult = result.data();
    result[0].rowCapacity = kHmmRows;
    result[0].sentenceCapacity = kHmmSentences;
  }

  RecognisedPage& text(float score) {
    result[0].sentences[record.sentenceCount++].posterior = score;
    return *this;
  }
  RecognisedPage& word() {
    ++sentence().wordCount;
    return *this;
  }
  // With `count` pairs of the prepared ink.
  RecognisedPage& letter(uint16_t code, int first, int count) {
    HwrHmmWordEntry& entry = sentence().words[sentence().wordCount - 1];
    HwrHmmCharRow& row = result[0].rows[result[0].rowCount];
    row.code = code;
    row.runCount = 1;
    row.run[0] = static_cast<uint32_t>(first);
    row.runLength[0] = static_cast<uint16_t>(count);
    entry.rows[entry.rowCount++] = static_cast<int16_t>(result[0].rowCount++);
    return *this;
  }

  int16_t correct() { return hcrStructuralPostProc_LatinNew(&record); }

  std::vector<std::u16string> texts() const {
    std::vector<std::u16string> texts;
    for (const uint16_t* at = answer.data(); *at != 0; ++at) {
      texts.emplace_back();
      for (; *at != 0xFFFF; ++at) texts.back() += static_cast<char16_t>(*at);
    }
    return texts;
  }

  HwrHmmSentence& sentence() { return result[0].sentences[record.sentenceCount - 1]; }

  std::vector<HwrHmmLineResult> result = std::vector<HwrHmmLineResult>(1);
  std::vector<uint16_t> answer = std::vector<uint16_t>(kMaxCandidates * (kTextLetters + 1) + 1);
};
