#include "handwriting/post/structural/structural_post.h"

#include <algorithm>

#include "handwriting/ground/engine_state.h"
#include "handwriting/post/structural/cand_edits.h"
#include "handwriting/post/structural/chinese_rules.h"
#include "handwriting/post/structural/general_rules.h"
#include "handwriting/post/structural/japanese_rules.h"
#include "handwriting/post/structural/korean_rules.h"
#include "handwriting/post/structural/letter_case.h"
#include "handwriting/post/structural/letter_sets.h"
#include "handwriting/post/structural/look_alikes.h"
#include "handwriting/post/structural/stroke_boxes.h"
#include "handwriting/post/structural/stroke_shapes.h"

namespace {

enum class Script { kChinese, kJapanese, kKorean };

StruUnit UnitOf(HcrPostInput* input, int inkLength) {
  StruUnit unit;
  unit.input = input;
  unit.boxes = AreaOf<HcrStrokeBox>(input->engine, kAreaStrokeBoxes);
  unit.ink = input->primPoints;
  unit.inkLength = inkLength;
  return unit;
}

// Gathers the ink of a character. False for a tap, which is settled at once.
bool OpenCharacter(StruUnit* unit, int pathIndex, int segIndex, StruChar* character) {
  HcrPathSeg* seg = unit->input->paths[pathIndex].segs + segIndex;
  auto* ink = AreaOf<uint16_t>(unit->input->engine, kAreaCharInk);
  const int length = SeparateCharIdxData(*unit, *seg, ink);
  if (length == kTapInkLength) {
    SinglePntProcess(seg);
    return false;
  }
  *character = {unit, pathIndex, segIndex, seg, ink, length, hcrGetMaxStrokeLen(*seg, unit->boxes)};
  return true;
}

void RunCjkRules(StruChar* character, Script script) {
  RunSymbolRules(*character);
  if (character->engine().rangeFlags & kRangeLetters && script != Script::kJapanese) {
    CharComSymPost(character);
    StrokeNumBaseProc(character->seg->candCount, *character);
  }
  if (script == Script::kChinese) hcrChnStruRules(*character);
  if (script == Script::kJapanese) hcrJpnStruRules(character);
  if (script == Script::kKorean) hcrKorStruRules(character);
  DotDelInCandBySize(*character->unit->input, character->seg);
}

void RunCjk(HcrPostInput* input, Script script) {
  // The rules walk up to an end pair.
  uint16_t* end = input->primPoints + 2 * input->primPointCount;
  end[0] = end[1] = 0xFFFF;
  StruUnit unit = UnitOf(input, input->primPointCount + 1);
  FillStrokeBoxes(&unit, input->prims, input->primCount);
  for (int p = 0; p < input->pathCount; ++p) {
    if (input->paths[p].segCount < 1) continue;
    ParaCal(&unit, p);
    for (int i = 0; i < input->paths[p].segCount; ++i) {
      StruChar character;
      if (!OpenCharacter(&unit, p, i, &character)) continue;
      RunCjkRules(&character, script);
      i += character.added;
    }
  }
}

// Small letters that differ from their capitals only in size; the capital is at the given distance.
struct SizedLetters {
  std::u16string_view letters;
  int toCapital;
  int part, whole;  // taller than part / whole of the writing area: a capital
};
constexpr SizedLetters kSizedLetters[] = {
    {u"scvuoxçzíìïîóòõôøöúùüû", -0x20, 2, 3},
    {u"čćĩīōőśşšũūůűųŵźżžș", -1, 7, 10},
    {u"ə", 0x018F - 0x0259, 2, 3},
};

void OfferCapitals(HcrPathSeg* seg, int areaHeight) {
  for (int k = 0; k < seg->candCount; ++k) {
    const uint16_t code = seg->candCode[k];
    for (const SizedLetters& sized : kSizedLetters) {
      if (!IsIn(sized.letters, code) || sized.whole * SegHeight(*seg) <= sized.part * areaHeight) continue;
      PutAt(static_cast<uint16_t>(code + sized.toCapital), k, seg);
      break;
    }
  }
}

void ReplaceCyrillicLookAlikes(HcrPathSeg* seg) {
  constexpr std::u16string_view kCyrillic = u"асЕеоРрУух", kLatin = u"acEeoPpYyx";
  for (int k = 0; k < seg->candCount; ++k) {
    const size_t at = kCyrillic.find(static_cast<char16_t>(seg->candCode[k]));
    if (at != std::u16string_view::npos) seg->candCode[k] = kLatin[at];
  }
}

void PostInPostProc(const HwrEngineState& state, HcrPathSeg* seg) {
  if (state.rangeFlags & (kRangeCapitals | kRangeToCapital)) OfferCapitals(seg, state.areaHeight);
  if (state.language == 61) ReplaceCyrillicLookAlikes(seg);
}

int InkHeight(const HcrPostInput& input) {
  int top = 0xFFFF, bottom = 0;
  for (int i = 0; i < input.strokePointCount; ++i) {
    const uint16_t* point = input.strokePoints + 2 * i;
    if (point[0] == 0xFFFF) continue;
    top = std::min<int>(top, point[1]);
    bottom = std::max<int>(bottom, point[1]);
  }
  return bottom - top;
}

// A letter that stands alone has no neighbours to tell its case, but the writing area.
void FixLoneCase(const HwrEngineState& state, HcrPathSeg* seg, int inkHeight) {
  const uint16_t code = seg->candCode[0];
  if (state.rangeFlags & kRangeToCapital && IsIn(u"ocuswvzx", code) && 20 * inkHeight > 11 * state.areaHeight) {
    PutAt(code - 0x20, 0, seg);
  }
  if (state.rangeFlags & kRangeToSmall && IsIn(u"OCUSWVZX", code) && 5 * inkHeight < 2 * state.areaHeight) {
    PutAt(code + 0x20, 0, seg);
  }
}

}  // namespace

void hcrStructuralPostProcChn(HcrPostInput* input) { RunCjk(input, Script::kChinese); }
void hcrStructuralPostProcJpn(HcrPostInput* input) { RunCjk(input, Script::kJapanese); }
void hcrStructuralPostProcKor(HcrPostInput* input) { RunCjk(input, Script::kKorean); }

void hcrStructuralPostProc(HcrPostInput* input) {
  const HwrEngineState& state = *input->engine;
  const int inkHeight = InkHeight(*input);
  StruUnit unit = UnitOf(input, input->primPointCount);
  FillStrokeBoxes(&unit, input->strokes, input->strokeCount);
  for (int p = 0; p < input->pathCount; ++p) {
    HcrWordPath& path = input->paths[p];
    int strokes = 0;
    for (int i = 0; i < path.segCount; ++i) strokes += path.segs[i].primCount;
    if (strokes != input->strokeCount) continue;  // it leaves ink unread
    ParaCal(&unit, p);
    for (int i = 0; i < path.segCount; ++i) {
      StruChar character;
      if (!OpenCharacter(&unit, p, i, &character)) continue;
      CommonPostProcbyChar(&character);
      PostInPostProc(state, character.seg);
      i += character.added;
    }
    if (path.segCount == 1 && path.segs[0].primCount < 5) FixLoneCase(state, path.segs, inkHeight);
  }
}
