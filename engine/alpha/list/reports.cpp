// What the engine is and how it is set, as candidates: for who has the phone in hand and not its makers.
//
// The reports answer inputs that nobody types otherwise: "q" 32 times for the settings, "w" 32 times for the word
// store.
#include <algorithm>
#include <string_view>

#include "engine/alpha/candidates/sel_list.h"
#include "engine/alpha/database/image.h"
#include "engine/alpha/list/builder.h"
#include "engine/alpha/records/input_checks.h"
#include "engine/alpha/store/validation.h"
#include "engine/core/buffer/code_version.h"
#include "engine/core/buffer/touch_model.h"
#include "engine/core/symbols/class.h"

namespace {

constexpr uint32_t kTriggerLength = 32;
constexpr uint32_t kJamo = 17;

// Puts fields together to lines; a field is never cut.
class Report {
 public:
  explicit Report(RN5AWLingInfo* ling) : ling_(ling) {}

  // The same counter goes along with each call, so the numbering runs on through all texts of one
  // Report.
  void add(const uint16_t* text, uint32_t length) { _RN5AWAddTextLines(ling_, text, length, &number_); }

  // The 1 stands for the space behind each field. With 52 characters in the line, "NLock:" and its
  // "Y" still fit, since 52 + 6 + 1 + 1 is 60; with 53 the line is sent first. A single field with
  // its space must not be longer than kLine, because it is copied whole.
  void field(std::u16string_view name, std::u16string_view value) {
    if (length_ + name.size() + value.size() + 1 > kLine) endLine();
    for (std::u16string_view part : {name, value, std::u16string_view(u" ")}) {
      length_ = static_cast<uint32_t>(std::copy(part.begin(), part.end(), line_ + length_) - line_);
    }
  }
  void flag(std::u16string_view name, bool on) { field(name, on ? u"Y" : u"N"); }
  // Nothing sends a started line by itself: whoever adds fields has to call this at the end. An
  // empty line is not sent, so a call too many does no harm.
  void endLine() {
    if (length_ != 0) add(line_, length_);
    length_ = 0;
  }

 private:
  static constexpr uint32_t kLine = 60;

  RN5AWLingInfo* ling_;
  uint16_t number_ = 0;
  uint16_t line_[kLine];
  uint32_t length_ = 0;
};

// A few characters, put together on the way.
struct Value {
  // Callers keep within these 12 units, as the appending methods don't check. The longest values
  // put together here have six.
  char16_t text[12];
  uint32_t length = 0;

  Value& operator<<(char16_t unit) {
    text[length++] = unit;
    return *this;
  }
  // Writes from the last place to the first, so there are exactly `count` digits: 7 in two places
  // gives "07", and 123 in two places keeps only "23".
  Value& digits(uint32_t number, uint32_t count) {
    for (uint32_t i = count; i > 0; --i, number /= 10) text[length + i - 1] = static_cast<char16_t>(u'0' + number % 10);
    length += count;
    return *this;
  }
  // The view points into this object. A temporary Value may be handed to field() all the same,
  // because it lives until the call is over and field() copies the characters.
  operator std::u16string_view() const { return {text, length}; }
};

// A setting beyond the known letters shows as a question mark instead of reading past the text.
char16_t Choice(std::u16string_view letters, uint32_t value) { return value < letters.size() ? letters[value] : u'?'; }

void AddListSettings(const RN5AWLingCmnInfo* cmn, Report* report) {
  const RN5AWOptions& options = cmn->options;
  const RN5WordSymbInfo* info = cmn->wordSymbInfo;
  const auto yes = [](bool on) { return on ? u'Y' : u'N'; };
  Value list;
  // Build mode 1, list mode 0 and a list of 5 words give "CL.05".
  list << Choice(u"ACPM", options.buildMode) << Choice(u"LMH", options.selectionListMode) << u'.';
  report->field(u"List:", list.digits(cmn->selListSize, 2));
  report->flag(u"Bilingual:", LanguageNumber(cmn->secondaryLanguage) != 0);
  report->flag(u"NWP:", options.nextWordPrediction != 0);
  Value exact;
  exact << yes(options.exactInList);
  if (options.exactInList) exact << (options.exactPlacedLast ? u'L' : u'F');
  report->field(u"Exact:", exact);
  Value touch;
  touch << yes(_RN5_WordSymbHasActiveBuffer(info)) << u'.';
  // The clamp keeps the number between 0 and 900, so that three digits are enough: a share of 0.25
  // is written as "025".
  report->field(u"KLN:",
                touch.digits(static_cast<uint32_t>(100 * std::clamp(info->touch.learnedShare, 0.0f, 9.0f)), 3));
  report->flag(u"AAppend:", options.autoAppendInList != 0);
  // A yes or no and two digits in one field: switched on with a point of 3 reads "Y03".
  report->field(u"Stems:", (Value() << yes(options.dbStems)).digits(options.wordStemsPoint, 2));
  report->field(u"Comps:", (Value() << yes(options.dbCompletion)).digits(options.wordCompletionPoint, 2)
                               << u'.' << u'x' << u'x');
}

void AddLearningSettings(const RN5AWLingInfo* ling, Report* report) {
  const RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  const RN5AWOptions& options = cmn->options;
  report->flag(u"NLock:", (cmn->wordSymbInfo->inputFlags & kFlagNextLocks) != 0);
  report->flag(u"PSort:", options.postSort != 0);
  report->field(u"QUDB:", Value().digits(options.udbDelayedReorder[0], 1).digits(options.udbDelayedReorder[1], 1));
  const uint32_t mode = options.spellCorrectionMode;
  const uint32_t filter = options.searchFilter;
  Value correction;
  // One letter for the mode, then two for the filter. Without a filter these are "-U"; otherwise
  // bit 1 decides between "1" and "2", and bit 0 between "X" and "R". Mode 1 with filter 3 gives
  // "E1X", mode 0 with filter 1 gives "N2X".
  correction << (mode == 0   ? u'N'
                 : mode == 1 ? u'E'
                             : u'R')
             << (filter == 0  ? u'-'
                 : filter & 2 ? u'1'
                              : u'2')
             << (filter == 0  ? u'U'
                 : filter & 1 ? u'X'
                              : u'R')
             << u'.' << u'x' << u'x';
  report->field(u"SPC:", correction);
  report->flag(u"UAS:", options.userAutoSubstitution != 0);
  report->flag(u"LAS:", options.ldbAutoSubstitution != 0);
  report->flag(u"OTFM:", ling->convertSymb != nullptr);
  report->flag(u"ALS:", options.activeLanguageSwitch != 0);
  Value databases;
  constexpr char16_t kLetters[] = u"LDCRAM";  // in the order of the bits
  // A capital means that the bit is set, a small letter that it isn't: the value 5, with bits 0
  // and 2, gives "LdCram".
  for (uint32_t i = 0; i < 6; ++i) {
    const bool on = (options.enabledDatabases >> i & 1) != 0;
    databases << (on ? kLetters[i] : static_cast<char16_t>(kLetters[i] + u'a' - u'A'));
  }
  report->field(u"DB:", databases);
  report->flag(u"CBP:", options.contextBasedPrediction != 0);
}

void AddSettings(const RN5AWListBuild& build) {
  constexpr uint32_t kLongestVersion = 1000;  // of two language databases
  // One Report for everything, so that version texts, keyboard text and fields share one
  // numbering.
  Report report(build.ling);
  uint16_t text[kLongestVersion];
  uint16_t length = 0;
  // Both version calls write to the same buffer, so the first text has to be added before the
  // second call. A call that fails leaves out its text and nothing else.
  if (RN5GetCodeVersion(text, kLongestVersion, &length) == kRn5Ok) report.add(text, length);
  if (RN5AWLdbGetVersion(build.ling, text, kLongestVersion, &length) == kRn5Ok) report.add(text, length);
  // The length is held to the size of the array that the text is stored in.
  report.add(build.info->keyboardText, std::min<uint32_t>(build.info->keyboardTextLength, kKeyboardTextSize));
  AddListSettings(build.cmn, &report);
  AddLearningSettings(build.ling, &report);
  report.flag(u"DBG:", false);
  report.flag(u"XDBG:", false);
  report.flag(u"STDLIB:", true);
  report.flag(u"DLDB:", true);
  report.field(u"TRACE:", build.cmn->options.spmScoring ? u"3.41+" : u"3.41 ");
  // Sends the fields that are still waiting in the last line.
  report.endLine();
}

void AddStoreReport(const RN5AWListBuild& build) {
  constexpr uint32_t kCapacity = 200;
  uint16_t text[kCapacity];
  uint16_t length = 0;
  _RN5AW_DLM_GetMagicString(build.ling, text, kCapacity, &length);
  Report(build.ling).add(text, length);
}

}  // namespace

void AddReports(const RN5AWListBuild& build) {
  // The count must match exactly: 31 or 33 letters bring no report. As it is 32 from here on, the
  // test below never runs over an empty input, for which all_of would be true.
  if (build.full || build.count != kTriggerLength || LanguageNumber(build.language) == kJamo) return;
  // The symbols are lowered first, so capitals count like small letters and a mix of both works
  // too.
  const auto isAll = [&build](uint16_t letter) {
    return std::all_of(build.info->symbols, build.info->symbols + build.count, [letter](const RN5SymbRecord& symbol) {
      return _RN5_SymToLowerByLang(TypedSymbol(symbol), 0) == letter;
    });
  };
  if (isAll('q')) AddSettings(build);
  if (isAll('w')) AddStoreReport(build);
}
