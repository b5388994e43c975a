// A letter knows the points of its prepared ink. The stroke map leads from there to a part of a written stroke, told in
// fractions of its length, since the prepared stroke has other points. These parts are measured along the written
// stroke.
#include "handwriting/post/latin/ink_places.h"

#include "base/numbers.h"
#include "handwriting/ground/ink/fast_sqrt.h"

namespace {

constexpr int kWhole = 1024;  // of the length of a written stroke
constexpr int kMostPieces = 2048;

// A stroke of the prepared ink on the written stroke that it comes from.
struct Share {
  int stroke, start, length;
};

struct Piece {
  int character;
  int stroke;
  int start, end;  // first in fractions, then as points; both belong to it
};

// The letters of a sentence and the spaces between them, as they stand in the text.
class Places {
 public:
  Places(const HcrHmmLineRec& line, const HcrWrittenText& text)
      : line_(line), text_(text), out_(line.state->charInfoOut) {}

  int16_t find() {
    const HwrHmmSentence& sentence = line_.lineResult->sentences[text_.source];
    shareStrokes();
    int letters = 0;
    for (uint32_t w = 0; w < sentence.wordCount; ++w) {
      if (count_ < text_.length && w > 0 && text_.codes[count_] == ' ') addCharacter();
      for (uint32_t i = 0; i < sentence.words[w].rowCount; ++i, ++letters) {
        if (count_ >= text_.length || !addLetter(line_.lineResult->rows[sentence.words[w].rows[i]])) return 1;
      }
    }
    if (count_ != text_.length) return 1;
    for (int i = 0; i < pieceCount_; ++i) {
      if (!isMeasured(i)) measure(pieces_[i].stroke);
    }
    for (int i = 0; i < pieceCount_; ++i) write(pieces_[i]);
    line_.state->charInfoCount = static_cast<uint16_t>(count_);
    return 0;
  }

 private:
  HwrCharInfo& addCharacter() {
    HwrCharInfo& info = out_[count_++];
    info = {};
    info.line = static_cast<uint16_t>(lineIndex_);
    return info;
  }

  // The pieces of one written stroke follow one another; each reaches to the next.
  void shareStrokes() {
    const int count = line_.overSegIndex;
    const HcrHmmStroke* map = line_.overSegRecs;
    for (int i = 0; i < count; ++i) {
      int length = 1, next = -1;
      bool isOnly = true;
      for (int k = 0; k < count; ++k) {
        if (map[k].sourceStroke != map[i].sourceStroke) continue;
        length = std::max(length, map[k].sourceOffset + map[k].pointCount);
        isOnly &= k == i;
      }
      for (int k = 0; k < count; ++k) {
        if (k == i || map[k].sourceStroke != map[i].sourceStroke) continue;
        const bool isBehind =
            map[k].sourceOffset > map[i].sourceOffset || (map[k].sourceOffset == map[i].sourceOffset && k > i);
        if (isBehind && (next < 0 || map[k].sourceOffset < map[next].sourceOffset)) next = k;
      }
      const int start = map[i].sourceOffset * kWhole / length;
      const int end = next < 0 ? kWhole : map[next].sourceOffset * kWhole / length;
      shares_[i] = {map[i].sourceStroke, start, isOnly ? kWhole : end - start};
    }
  }

  bool addLetter(const HwrHmmCharRow& letter) {
    if (letter.run[0] == kNoInk) {
      ++lineIndex_;
      addCharacter();
      return addPiece(letter.runCount, 0, kWhole);
    }
    int first = static_cast<int>(letter.run[0]), last = first + letter.runLength[0] - 1;
    const HmmPoint* ink = PointsOf(line_.resultInk);
    while (first <= last && IsPenUp(ink[first])) ++first;
    while (last >= first && IsPenUp(ink[last])) --last;
    if (first > last) {  // nothing was written for it
      addCharacter();
      return true;
    }
    const int from = strokeWith(first, 0), to = from < 0 ? -1 : strokeWith(last, from);
    if (to < 0) return false;
    while (passed_ + 1 < line_.lineCount && from >= lineEnd_ + line_.lineStrokeCounts[passed_]) {
      lineIndex_ += !line_.lineGoesOn[passed_];
      lineEnd_ += line_.lineStrokeCounts[passed_++];
    }
    addCharacter();
    for (int k = from; k <= to; ++k) {
      const HcrHmmStroke& stroke = line_.overSegRecs[k];
      const Share& share = shares_[k];
      const int begin = k == from ? first - stroke.firstPoint : 0;
      const int end = k == to ? last - stroke.firstPoint : stroke.pointCount - 1;
      if (!addPiece(share.stroke, share.start + begin * share.length / stroke.pointCount,
                    share.start + share.length * (end + 1) / stroke.pointCount)) {
        return false;
      }
    }
    return true;
  }

  int strokeWith(int point, int from) const {
    for (int k = from; k < line_.overSegIndex; ++k) {
      const HcrHmmStroke& stroke = line_.overSegRecs[k];
      if (point >= stroke.firstPoint && point < stroke.firstPoint + stroke.pointCount) return k;
    }
    return -1;
  }

  bool addPiece(int stroke, int start, int end) {
    if (pieceCount_ == kMostPieces || stroke < 0 || stroke >= line_.pageStrokeCount) return false;
    pieces_[pieceCount_++] = {count_ - 1, stroke, start, end};
    return true;
  }

  bool isMeasured(int piece) const {
    return std::any_of(pieces_, pieces_ + piece,
                       [stroke = pieces_[piece].stroke](const Piece& p) { return p.stroke == stroke; });
  }

  // Turns the fractions of a written stroke into its points.
  void measure(int stroke) {
    const int count = line_.pageStrokes[stroke].pointCount;
    const bool isOnly =
        std::count_if(pieces_, pieces_ + pieceCount_, [stroke](const Piece& p) { return p.stroke == stroke; }) == 1;
    const bool hasLength = !isOnly && measureWay(stroke);
    Piece* before = nullptr;
    for (Piece& piece : std::span(pieces_, pieceCount_)) {
      if (piece.stroke != stroke) continue;
      if (!hasLength) {
        piece.start = 0;
        piece.end = count - 1;
        continue;
      }
      const int start = pointAt(piece.start, 0, count);
      piece.end = pointAt(piece.end, start, count);
      piece.start = start;
      if (before && piece.start == before->end) {
        if (piece.end > piece.start) {
          ++piece.start;
        } else if (before->end > before->start) {
          --before->end;
        }
      }
      before = &piece;
    }
  }

  // How far along the stroke each point lies. False: they all lie in one place.
  bool measureWay(int stroke) {
    const HcrStrokeInfo& written = line_.pageStrokes[stroke];
    const HmmPoint* points = PointsOf(line_.pageInk) + written.pageFirstPoint;
    uint32_t longest = 0;
    const auto squared = [points](int i) {
      const int dx = points[i + 1].x - points[i].x;
      const int dy = points[i + 1].y - points[i].y;
      return static_cast<uint32_t>(int64_t{dx} * dx + int64_t{dy} * dy);
    };
    for (int i = 0; i + 1 < written.pointCount; ++i) longest = std::max(longest, squared(i));
    if (longest == 0) return false;
    int shift = 0;  // short steps are made longer: their root is a whole number
    while (longest << shift < 4096) ++shift;
    int64_t length = 0;
    for (int i = 0; i + 1 < written.pointCount; ++i) {
      way_[i] = static_cast<int>(length);
      length += FastSqrt2(squared(i) << shift);
    }
    way_[written.pointCount - 1] = static_cast<int>(length);
    for (int i = 0; i < written.pointCount; ++i) way_[i] = static_cast<int>(way_[i] * int64_t{kWhole} / length);
    return true;
  }

  // The point nearest to a fraction, at or behind `from`.
  int pointAt(int fraction, int from, int count) const {
    for (int i = from; i + 1 < count; ++i) {
      if (fraction <= way_[i + 1]) return 2 * fraction > way_[i] + way_[i + 1] ? i + 1 : i;
    }
    return count - 1;
  }

  void write(const Piece& piece) {
    HwrCharInfo& info = out_[piece.character];
    const HcrStrokeInfo& stroke = line_.pageStrokes[piece.stroke];
    const uint16_t* start = line_.pageInk + 2 * (stroke.pageFirstPoint + piece.start);
    int length = piece.end - piece.start + 1;
    const int behind = stroke.pageFirstPoint + piece.end + 1;
    if (behind < line_.pagePointCount && line_.pageInk[2 * behind] == 0xFFFF) ++length;  // with the pen lift
    constexpr int kMostRuns = std::size(HwrCharInfo{}.inkRun);
    const int last = info.runCount - 1;
    if (last >= 0 && (start == info.inkRun[last] + 2 * info.runLength[last] || info.runCount == kMostRuns)) {
      info.runLength[last] = static_cast<uint16_t>(info.runLength[last] + length);
      return;
    }
    info.inkRun[info.runCount] = start;
    info.runLength[info.runCount++] = static_cast<uint16_t>(length);
  }

  const HcrHmmLineRec& line_;
  const HcrWrittenText& text_;
  HwrCharInfo* out_;
  int count_ = 0;
  int lineIndex_ = 0;             // grows with each line and with each dot that was put back
  int passed_ = 0, lineEnd_ = 0;  // lines behind the current letter, and their strokes
  Share shares_[kPreparedStrokes];
  Piece pieces_[kMostPieces];
  int pieceCount_ = 0;
  int way_[kMaxInkPairs];
};

}  // namespace

int16_t GetInputRangeForChar(const HcrHmmLineRec& line, const HcrWrittenText& text) {
  line.state->charInfoCount = 0;
  return Places(line, text).find();
}

bool GetWrodRect(const HcrHmmLineRec& line) {
  HwrEngineState* state = line.state;
  const HwrHmmSentence& sentence = line.lineResult->sentences[0];
  if (line.sentenceCount == 0 || sentence.wordCount < 1 || sentence.wordCount >= kTextLetters) return false;
  auto* ink = AreaOf<uint16_t>(state, kAreaWordInk);
  auto* starts = AreaOf<uint16_t>(state, kAreaWordInkStart);
  auto* lengths = AreaOf<uint16_t>(state, kAreaWordInkLength);
  auto* rects = AreaOf<uint16_t>(state, kAreaWordRects);
  constexpr int kInkRoom = 4096;
  int used = 0;
  for (uint32_t w = 0; w < sentence.wordCount; ++w) {
    HcrLatinBox box = kNoBox;
    starts[w] = static_cast<uint16_t>(used);
    for (uint32_t i = 0; i < sentence.words[w].rowCount; ++i) {
      const HwrHmmCharRow& letter = line.lineResult->rows[sentence.words[w].rows[i]];
      if (letter.minX <= letter.maxX) WidenBox(&box, letter);  // else nothing was written for it
      if (letter.run[0] == kNoInk) continue;
      const int count = std::min(2 * letter.runLength[0], kInkRoom - used);
      std::copy_n(line.resultInk + 2 * letter.run[0], count, ink + used);
      used += count;
    }
    lengths[w] = static_cast<uint16_t>(used - starts[w]);
    for (int16_t edge : {box.minX, box.minY, box.maxX, box.maxY}) *rects++ = static_cast<uint16_t>(edge);
  }
  state->wordCount = static_cast<uint16_t>(sentence.wordCount);
  return true;
}
