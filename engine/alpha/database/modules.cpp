// What the modules of a language database say: parameters of its language model, its endings, its version.
#include <algorithm>
#include <cmath>

#include "engine/alpha/database/image.h"
#include "engine/alpha/database/language_model.h"
#include "engine/alpha/database/languages.h"
#include "engine/alpha/database/layout.h"
#include "engine/alpha/database/walk.h"
#include "engine/alpha/records/call_checks.h"
#include "engine/alpha/records/language_tables.h"

namespace {

// ---- Language model ----

constexpr uint32_t kClassModelDecimals[2] = {21, 26};  // of the block that closes module 5
constexpr uint32_t kNgramIdentifier = 3;

// The sign is a flag of its own, since the integer part of -0.5 is 0 and cannot carry it. `digits`
// says how many decimal places the fraction has: integer 1 and fraction 25 give 1.25 with 2
// digits, but 1.025 with 3.
float Decimal(const LdbDecimal& decimal, uint32_t digits) {
  double unit = 1;
  for (uint32_t i = 0; i < digits; ++i) unit *= 10;
  const double value = decimal.integer + decimal.fraction / unit;
  return static_cast<float>(decimal.negative ? -value : value);
}

// A scale of 0 would make every value infinite: such a model says nothing, so its values all become 0.
RN5AWLmQuantiser Quantiser(float offset, float scale) {
  // Infinite or NaN input takes the same way out. The infinite scale works because a finite value
  // divided by it is 0.
  if (scale == 0 || !std::isfinite(scale) || !std::isfinite(offset)) return {0, INFINITY};
  return {offset, scale};
}

// Offsets and scales are written for values of 8 bits; narrower values have coarser steps, wider ones stay as they are.
float StepFactor(uint32_t bits) {
  // For 4 bits the step is 16 and the factor 256. A width of 0 gives 256 * 256, which the cast to
  // 16 bits turns into 0, so the scale in ReadOrders becomes 0 too and Quantiser returns the model
  // that says nothing.
  const uint32_t step = bits < 8 ? 256u >> bits : 1;
  return static_cast<float>(static_cast<uint16_t>(step * step));
}

// Serves both the separate class module and the block that closes an n-gram module, so a second
// call replaces what the first one wrote. A module too short for the header leaves `classes` as it
// was.
void ReadClasses(Bytes module, RN5AWLmClasses* classes) {
  const LdbClassModel* model = module.as<LdbClassModel>();
  if (!model) return;
  classes->version = model->version;
  classes->wordClasses = model->offsets[0];
  classes->pairs = model->offsets[1];
  classes->count = model->values[0];
  classes->probability = Quantiser(module.u8(sizeof(LdbClassModel)), module.u8(sizeof(LdbClassModel) + 1));
  classes->present = 1;
}

// Walks the module with a running offset: behind the head come the blocks of the orders, each
// followed by its tables, then the class model. A block is found only by adding up the sizes
// before it. Orders read before a failure stay filled in, so the status decides whether the model
// counts.
uint32_t ReadOrders(Bytes module, uint32_t moduleAt, const LdbNgramModel& head, RN5AWLdbLanguageModel* model) {
  const float probabilityStep = StepFactor(head.probabilityBits);
  const float backoffStep = StepFactor(head.backoffBits);
  const uint32_t digits = head.decimalDigits;
  size_t at = sizeof(LdbNgramModel);
  // Written as o + 1 so that a maxOrder of 0 runs no round instead of wrapping around. A maxOrder
  // of 3 fills orders[0] and orders[1].
  for (uint32_t o = 0; o + 1 < model->maxOrder; ++o) {
    const LdbNgramOrder* block = module.as<LdbNgramOrder>(at);
    if (!block) return kRn5DatabaseVersion;
    RN5AWLmOrder& order = model->orders[o];
    order.probability = Quantiser(Decimal(block->probability[0], digits) * probabilityStep,
                                  Decimal(block->probability[1], digits) * probabilityStep);
    order.backoff =
        Quantiser(Decimal(block->backoff[0], digits) * backoffStep, Decimal(block->backoff[1], digits) * backoffStep);
    at += sizeof(LdbNgramOrder);
    // Counted from the start of the image, while `at` counts from the module: a module at 1000
    // whose tables begin at 40 gives 1040.
    order.tables = moduleAt + static_cast<uint32_t>(at);
    order.tableCount = block->tableCount;
    at += size_t{block->tableCount} * sizeof(LdbNgramTable);
  }
  const Bytes last = module.from(at);
  if (last.u8(kModuleVersion) != 2) return kRn5DatabaseVersion;
  ReadClasses(last, &model->classes);
  // The decimals replace the two bytes that ReadClasses took as offset and scale, without a
  // StepFactor. If either lies outside the block, the byte values stay.
  const LdbDecimal* offset = last.as<LdbDecimal>(kClassModelDecimals[0]);
  const LdbDecimal* scale = last.as<LdbDecimal>(kClassModelDecimals[1]);
  if (offset && scale) model->classes.probability = Quantiser(Decimal(*offset, digits), Decimal(*scale, digits));
  return kRn5Ok;
}

bool IsKnownNgramModel(const LdbNgramModel& m) {
  // The bound on the order has to hold before ReadOrders uses it to index model->orders. A module
  // that sets one of the bytes expected to be 0 is refused as well, rather than read by a layout
  // that may not be its own.
  return m.version[0] == 1 && m.version[1] == 0 && m.order <= kLmMaxOrder && m.identifier == kNgramIdentifier &&
         m.zeros[0] == 0 && m.zeros[1] == 0 && m.zeros[2] == 0 && m.zero24 == 0 && (m.keySize == 2 || m.keySize == 3) &&
         m.highBits <= 2 && m.zero27 == 0;
}

uint32_t ReadNgrams(Bytes image, Bytes module, RN5AWLdbLanguageModel* model) {
  const LdbNgramModel* head = module.as<LdbNgramModel>();
  if (!head || !IsKnownNgramModel(*head)) return kRn5DatabaseVersion;
  model->ngrams = 1;
  // Has to be set before ReadOrders, which takes its number of rounds from the model and not from
  // the head.
  model->maxOrder = head->order;
  model->probabilityBits = head->probabilityBits;
  model->backoffBits = head->backoffBits;
  model->keySize = head->keySize;
  model->highBits = head->highBits;
  return ReadOrders(module, static_cast<uint32_t>(module.data() - image.data()), *head, model);
}

// With both modules present, the class model inside the n-gram module is read last and wins. With
// neither, the result is kRn5Ok and the model stays empty.
uint32_t ReadLanguageModel(RN5AWLingInfo* ling) {
  RN5AWLdbLanguageModel* model = &ling->lingCmnInfo->ldb.model;
  const Bytes classes = _RN5AWLdbModule(ling, kLdbContextModel);
  const Bytes ngrams = _RN5AWLdbModule(ling, kLdbNgramModel);
  if (classes) {
    const uint8_t version = classes.u8(kModuleVersion);
    if (version != 1 && version != 2) return kRn5DatabaseVersion;
    ReadClasses(classes, &model->classes);
  }
  if (ngrams) return ReadNgrams(_RN5AWLdbImage(ling), ngrams, model);
  // A class module of version 2 is accepted only beside an n-gram module; alone it is reported as
  // an unsupported version.
  return classes && classes.u8(kModuleVersion) != 1 ? kRn5DatabaseVersion : kRn5Ok;
}

// ---- Endings ----

// Two counts, each in front of its list: offsets of 3 bytes, then what they point into. Moves behind both.
bool _RN5AWLdbReadSectionCounts(Bytes image, size_t* at, RN5AWLdbTagTable* table) {
  // With *at = 100 and a count of 10, the offsets begin at 103 and the size stands at 133; a size
  // of 50 then gives base 136 and moves *at to 186. All of these are places in the image.
  table->count = image.be24(*at);
  table->offsets = static_cast<uint32_t>(*at) + 3;
  const size_t sizeAt = *at + 3 + 3 * size_t{table->count};
  table->size = image.be24(sizeAt);
  table->base = static_cast<uint32_t>(sizeAt) + 3;
  *at = size_t{table->base} + table->size;
  // The end is the highest place computed, so this one comparison covers both counts and both
  // lists. On false, `at` and `table` have already been changed.
  return *at <= image.size();
}

// Needs two modules: `tags` holds the tag sections, kLdbEndings the word list they belong to.
// `present` is raised only after both have been read, so a failure on the way does not announce
// endings.
uint32_t ReadEndings(RN5AWLingInfo* ling, Bytes tags) {
  if (tags.u8(kModuleVersion) != 1) return kRn5DatabaseVersion;
  const Bytes image = _RN5AWLdbImage(ling);
  const Bytes words = _RN5AWLdbModule(ling, kLdbEndings);
  const LdbEndingTags* head = tags.as<LdbEndingTags>();
  if (!words || !head || head->classWidth > 8) return kRn5DatabaseDamaged;

  RN5AWLdbState& ldb = ling->lingCmnInfo->ldb;
  const size_t wordsAt = static_cast<size_t>(words.data() - image.data()) + kEndingListAt;
  RN5AWLdbWordList* list = &ldb.lists[kLdbEndingList];
  if (const uint32_t status = _RN5AWLdbReadSymbolTables(image, wordsAt, 0, list, nullptr)) return status;

  RN5AWLdbEndings& endings = ldb.endings;
  // The section of the main list comes first and the one of the endings right behind it; the
  // shared `at` carries the place from one call to the next.
  size_t at = static_cast<size_t>(tags.data() - image.data()) + sizeof(LdbEndingTags);
  if (!_RN5AWLdbReadSectionCounts(image, &at, &endings.tags[kLdbMainList]) ||
      !_RN5AWLdbReadSectionCounts(image, &at, &endings.tags[kLdbEndingList])) {
    return kRn5DatabaseDamaged;
  }
  endings.classWidth = head->classWidth;
  endings.threshold = head->twoByteThreshold;
  endings.tagCount = head->tagCount;
  endings.present = 1;
  // The words are counted while the ending list is selected. The main list has to be selected
  // again afterwards, because a walk reads whichever list is current.
  _RN5AWLdbSelectWordList(ling, kLdbEndingList);
  _RN5AWLdbCountWords(ling);
  _RN5AWLdbSelectWordList(ling, kLdbMainList);
  return kRn5Ok;
}

// ---- Version ----

// Text that stops at the end of the caller's buffer and remembers that it had to.
struct VersionText {
  uint16_t* text;
  uint32_t capacity;
  uint32_t length = 0;
  bool overflow = false;

  // `overflow` stays set once raised. The text is then cut short, and RN5AWLdbGetVersion returns
  // an error instead of a length.
  void unit(uint32_t value) {
    if (length < capacity) {
      text[length++] = static_cast<uint16_t>(value);
    } else {
      overflow = true;
    }
  }
  void ascii(const char* words) {
    for (; *words; ++words) unit(static_cast<uint8_t>(*words));
  }
  void digit(uint32_t value) { unit(static_cast<uint8_t>("0123456789ABCDEF"[value & 15])); }
  void hex(uint32_t byte) {
    digit(byte >> 4);
    digit(byte);
  }
  // Covers 16 bits: 0x0409 becomes "409", as the inner 0 is kept because value >> 4 is not 0. The
  // last digit is written unconditionally, so 0 becomes "0".
  void hexNumber(uint32_t value) {  // without leading zeros
    for (uint32_t shift = 12; shift > 0; shift -= 4) {
      if (value >> shift != 0) digit(value >> shift);
    }
    digit(value);
  }
};

// The first byte of a module is its kind; kinds not listed add nothing. An n-gram module with
// identifier 0x0409, version 1 and revision 0 adds " ALM409v01.00".
void AddModule(Bytes module, VersionText* text) {
  constexpr uint32_t kIdentifierAt = 17;
  switch (module.u8(0)) {
    case kLdbAutoSubstitutions:
      text->ascii(" ASv");
      break;
    case kLdbContextModel:
      text->ascii(" LMv");
      break;
    case kLdbNgramModel:
      text->ascii(" ALM");
      text->hexNumber(module.be16(kIdentifierAt));
      text->ascii("v");
      break;
    case kLdbEndings:
      text->ascii(" APPv");
      break;
    case kLdbEndingTags:
      text->ascii(" HCv");
      break;
    default:
      return;
  }
  text->hex(module.u8(kModuleVersion));
  if (module.u8(0) != kLdbNgramModel) return;
  text->ascii(".");
  text->hex(module.u8(kModuleRevision));
}

// The language has to be made current before the image is asked for. A language number of 0 loads
// nothing and gives " none".
uint32_t AddDatabase(RN5AWLingInfo* ling, uint32_t language, VersionText* text) {
  if (LanguageNumber(language) != 0) {
    if (const uint32_t status = _RN5AWLdbEnsureLanguage(ling, language)) return status;
  }
  const LdbHead* head = _RN5AWLdbImage(ling).as<LdbHead>();
  if (LanguageNumber(language) == 0 || !head) {
    text->ascii(" none");
    return kRn5Ok;
  }
  text->ascii(" T");
  text->hex(head->databaseType);
  text->ascii(".");
  text->hex(head->formatVersion);
  text->ascii(" L");
  text->hex(head->language);
  text->ascii(".");
  text->hex(head->variant);
  for (uint32_t i = 0; i < 4; ++i) {
    text->ascii(i == 0 ? " V" : ".");
    text->hex(head->databaseVersion[i]);
  }
  uint32_t number = 0;
  while (const Bytes module = _RN5AWLdbModuleAt(ling, number++)) AddModule(module, text);
  return kRn5Ok;
}

}  // namespace

// The model is emptied first, so nothing of an earlier language remains when prediction is
// switched off. Endings are read whatever that option says, but not after an error in the language
// model.
uint32_t _RN5AWLdbReadModules(RN5AWLingInfo* ling) {
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  cmn->ldb.model = {};
  _RN5AWLmCloseSuccessors(cmn);
  if (cmn->options.contextBasedPrediction) {
    if (const uint32_t status = ReadLanguageModel(ling)) return status;
  }
  const Bytes tags = _RN5AWLdbModule(ling, kLdbEndingTags);
  return tags ? ReadEndings(ling, tags) : kRn5Ok;
}

void _RN5AWSetUpLdbSubstitutions(RN5AWLingInfo* ling) {
  constexpr uint32_t kCountAt = 6;  // in the module
  constexpr uint32_t kEntriesAt = 8;
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  RN5AWAutoSubstitutions& list = cmn->autoSubstitutions;
  list.ldbHasList = 0;
  list.ldbCount = 0;
  const Bytes module = ling->ldbData ? _RN5AWLdbModule(ling, kLdbAutoSubstitutions) : Bytes();
  // Also catches the empty module of a language without substitutions; the list was reset above,
  // so it then counts as absent.
  if (module.size() < kEntriesAt) return;
  list.ldbHasList = 1;
  list.ldbLanguage = cmn->ldbLanguage;
  list.ldbCount = module.be16(kCountAt);
  list.ldbFirst = static_cast<uint32_t>(module.data() - ling->ldbData) + kEntriesAt;
  // One past the last byte: a module of 40 bytes at 500 gives ldbFirst 508 and ldbLast 540.
  list.ldbLast = list.ldbFirst + static_cast<uint32_t>(module.size()) - kEntriesAt;
  // Comes last because the callback is handed only `ling` and has to find the list complete there.
  if (list.listFound) list.listFound(ling);
}

uint32_t RN5AWLdbGetVersion(RN5AWLingInfo* ling, uint16_t* text, uint32_t capacity, uint16_t* length) {
  constexpr uint32_t kLeastCapacity = 100;
  if (const uint32_t status = _RN5AW_SysBasicCheck(ling)) return status;
  if (!text || !length) return kRn5NullArgument;
  if (capacity < kLeastCapacity) return kRn5TextBufferTooSmall;
  const RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  // Capped so that the length fits into the 16 bits of `length`.
  VersionText version{text, std::min<uint32_t>(capacity, 0xFFFF)};
  version.ascii("PYM LDB");
  if (const uint32_t status = AddDatabase(ling, cmn->primaryLanguage, &version)) return status;
  if (LanguageNumber(cmn->secondaryLanguage) != 0) {
    if (const uint32_t status = AddDatabase(ling, cmn->secondaryLanguage, &version)) return status;
  }
  // The least capacity does not guarantee success: two databases with one module of each listed
  // kind can take 7 + 2 * 66 = 139 units. `length` is written only on success.
  if (version.overflow) return kRn5TextBufferTooSmall;
  *length = static_cast<uint16_t>(version.length);
  return kRn5Ok;
}

uint32_t _RN5AWLdbHasLmModules(RN5AWLingInfo* ling) {
  const RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  if (!cmn->options.contextBasedPrediction) return 0;
  if (_RN5AWLdbEnsureLanguage(ling, cmn->primaryLanguage) != kRn5Ok) return 0;
  return _RN5AWLdbModule(ling, kLdbContextModel) || _RN5AWLdbModule(ling, kLdbNgramModel);
}

// One reason is enough for a 1. The check for modules may have to load the primary language, so it
// comes after the tests that only read fields.
uint32_t _RN5AWLdbLmUnavailable(RN5AWLingInfo* ling) {
  const RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  if (_RN5AWLanguageNoSpaces(cmn)) return 1;
  if (cmn->rudbData || cmn->cdbData || !(cmn->options.enabledDatabases & kAwDynamicModel)) return 1;
  return !_RN5AWLdbHasLmModules(ling) || LanguageNumber(cmn->secondaryLanguage) != 0;
}

uint32_t _RN5AWLdbSupportsNextWord(RN5AWLingInfo* ling) {
  uint32_t language = 0;
  if (_RN5AW_SysRecordCheck(ling) != kRn5Ok || !ling->lingCmnInfo->options.contextBasedPrediction) return 0;
  if (RN5AWLdbGetActiveLanguage(ling, &language) != kRn5Ok) return 0;
  if (_RN5AWLdbEnsureLanguage(ling, language) != kRn5Ok) return 0;
  // Version 1 is asked for because a class module of version 2 does not work alone, as
  // ReadLanguageModel shows.
  return _RN5AWLdbModule(ling, kLdbContextModel).u8(kModuleVersion) == 1 ||
         _RN5AWLdbModule(ling, kLdbNgramModel).u8(kModuleVersion) == 1;
}
