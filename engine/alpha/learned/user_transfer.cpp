// A record is a type, a length and fields; a field is again a type, a length and its bytes. Numbers are big-endian,
// words UTF-8.
#include "engine/alpha/learned/user_transfer.h"

#include <algorithm>

#include "base/bytes.h"
#include "engine/alpha/learned/substitution_entries.h"
#include "engine/alpha/learned/substitutions.h"
#include "engine/alpha/learned/user_words.h"
#include "engine/alpha/records/call_checks.h"
#include "engine/core/symbols/unit_text.h"

namespace {

// Turns the user dictionary and the substitutions into a flat stream of typed records, and takes
// such a stream back in. On the way out, words come first, then substitution states, then the
// entries. Each finished record goes to a callback, so measuring and writing share the same walks,
// and the position moves on only once a record is accepted, which lets a later call resume. On the
// way in, the fields of a record are gathered by their types, checked and passed to the functions
// that add words and entries. A record that can't be used is counted and passed over, while a
// failed read or a full store ends the import.
enum RecordType : uint8_t {
  kOldUserWord = 1,  // read only
  kUserWordRecord = 3,
  kLanguageWordRecord = 4,
  kSubstitutionState = 5,
  kSubstitution = 6,
};

struct Head {
  uint8_t type;
  Be16 length;
};
// Heads are read straight over the stream's bytes and offsets advance by sizeof(Head), so padding
// would shift everything that follows.
static_assert(sizeof(Head) == 3);

// Field types run from 1 to this. It sizes both the writer's buffer and the reader's slots, so a
// record with a fifth field needs it raised.
constexpr uint32_t kMostFields = 4;
constexpr uint32_t kMostUtf8 = 4;  // bytes of a symbol, when reading; 3 are written at most

// ---- Writing ----

class RecordWriter {
 public:
  explicit RecordWriter(uint8_t type) { bytes_[0] = type; }

  // Writes the lowest `width` bytes, highest first: 160 becomes 00 A0 at width 2 and A0 at width
  // 1. Bits above the width are dropped.
  RecordWriter& number(uint32_t value, uint32_t width = 2) {
    begin();
    for (uint32_t i = width; i > 0; --i) bytes_[size_++] = static_cast<uint8_t>(value >> 8 * (i - 1));
    return end();
  }
  // A symbol takes one to three bytes, so the field's length doesn't tell how many symbols it
  // holds. That is why records carry the count in a field of its own.
  RecordWriter& text(const uint16_t* symbols, uint32_t length) {
    begin();
    for (uint32_t i = 0; i < length; ++i) size_ += _RN5_EncodeUtf8(symbols[i], bytes_ + size_);
    return end();
  }
  RecordWriter& raw(const uint8_t* from, uint32_t count) {
    begin();
    std::copy_n(from, count, bytes_ + size_);
    size_ += count;
    return end();
  }

  const uint8_t* bytes() const { return bytes_; }
  uint32_t size() const { return size_; }

 private:
  static void setLength(uint8_t* head, uint32_t length) {
    head[1] = static_cast<uint8_t>(length >> 8);
    head[2] = static_cast<uint8_t>(length);
  }
  // Fields get the types 1, 2, 3 and so on in the order of the calls, so reordering a chain of
  // calls changes the format.
  void begin() {
    fieldAt_ = size_;
    bytes_[size_] = ++fields_;
    size_ += sizeof(Head);
  }
  // Lengths leave out the head they stand in, and the record's own is renewed after every field.
  // The user word "ab" with frequency 160 has three fields of 3 + 2 bytes: its record length is
  // 15, its size 18.
  RecordWriter& end() {
    setLength(bytes_ + fieldAt_, size_ - fieldAt_ - static_cast<uint32_t>(sizeof(Head)));
    setLength(bytes_, size_ - static_cast<uint32_t>(sizeof(Head)));
    return *this;
  }

  // A substitution sets the bound: five heads, two numbers of two bytes, and two texts of up to
  // kAwMaxWord symbols at three bytes each. The writing calls rely on it, so a larger kind of
  // record needs more room here.
  uint8_t bytes_[(1 + kMostFields) * sizeof(Head) + 4 + 2 * 3 * kAwMaxWord];
  uint32_t size_ = sizeof(Head);
  uint32_t fieldAt_ = 0;
  uint8_t fields_ = 0;
};

// The text is field 3 of a user word but field 4 of a language word, which has its language before
// it. The length is one byte wide in one kind and two in the other; the reader goes by the field's
// size.
RecordWriter WriteWord(const RN5AWUserWord& word) {
  if (word.kind == kUserWord) {
    return RecordWriter(kUserWordRecord).number(word.length).number(word.frequency).text(word.symbols, word.length);
  }
  return RecordWriter(kLanguageWordRecord)
      .number(word.length, 1)
      .number(word.frequency)
      .number(word.language)
      .text(word.symbols, word.length);
}

RecordWriter WriteState(const RN5AWSubstitutionState& state) {
  return RecordWriter(kSubstitutionState)
      .number(state.language)
      .number(state.count)
      .number(state.inForce)
      .raw(state.bits, sizeof(state.bits));
}

RecordWriter WriteSubstitution(const RN5AWSubstitution& entry) {
  return RecordWriter(kSubstitution)
      .number(entry.shortcutLength)
      .text(entry.shortcut, entry.shortcutLength)
      .number(entry.substitutionLength)
      .text(entry.substitution, entry.substitutionLength);
}

// Hands over one record after the other, from where the state stands, until `put` refuses one.
template <typename Put>
bool ExportWords(RN5AWLingInfo* ling, uint16_t* position, Put put) {
  const WordRing ring = UserDictionary(ling);
  // Having no dictionary counts as finished, so that an export still goes on to the substitutions.
  if (!ring) return true;
  RingRecord record;
  RN5AWUserWord word;
  // The place is a sum of record sizes, free ones included. After a first record of 7 bytes was
  // written, the next call passes over it and starts at 7. This holds only while the dictionary
  // stays unchanged between calls.
  uint32_t at = 0;
  for (WordRing::Walk walk = ring.all(); walk.next(&record); at += record.size) {
    if (at < *position || !ReadUserWord(ring, record, &word)) continue;
    if (!put(WriteWord(word))) return false;
    *position = static_cast<uint16_t>(at + record.size);
  }
  return true;
}

// Here the position counts records, not bytes, with states and entries in one sequence. With two
// states and a position of 3, both states and the first entry are passed over.
template <typename Put>
bool ExportSubstitutions(RN5AWLingInfo* ling, uint16_t* position, Put put) {
  const WordRing ring = UserSubstitutions(ling);
  if (!ring) return true;
  uint32_t number = 0;
  const auto putNext = [&](const RecordWriter& record) {
    if (number++ < *position) return true;
    if (!put(record)) return false;
    ++*position;
    return true;
  };
  for (uint32_t i = 0; i < kSubstitutionLanguages; ++i) {
    const RN5AWSubstitutionState state = SubstitutionStateAt(ring, i);
    // Language 0 marks a slot without a state. It isn't counted, so it doesn't shift the position.
    if (state.language != 0 && !putNext(WriteState(state))) return false;
  }
  RingRecord record;
  RN5AWSubstitution entry;
  for (WordRing::Walk walk = ring.all(); walk.next(&record);) {
    if (ReadSubstitution(ring, record, &entry) && !putNext(WriteSubstitution(entry))) return false;
  }
  return true;
}

// ---- Reading ----

// What a record's fields say, by their types; only what it has is marked present.
struct Fields {
  struct Field {
    bool present;
    uint32_t number;
    uint32_t size;
    uint8_t bytes[kMostUtf8 * kAwMaxWord];
  };
  // Slot 0 stays unused, because field types begin at 1.
  Field fields[kMostFields + 1];

  const Field& operator[](uint32_t type) const { return fields[type]; }
  bool has(uint32_t count) const {
    return std::all_of(fields + 1, fields + 1 + count, [](const Field& field) { return field.present; });
  }
};

struct Text {
  uint32_t length = 0;
  uint16_t symbols[kAwMaxWord];
};

// False unless the field holds just as many symbols as the record says.
bool ReadText(const Fields::Field& field, uint32_t length, Text* text) {
  const uint8_t* next = field.bytes;
  const uint8_t* const end = next + field.size;
  while (next < end) {
    uint16_t symbol = 0;
    const uint8_t read = _RN5_DecodeUtf8(next, end, &symbol);
    // Reading no bytes must end the loop, which would otherwise stay at the same place. The last
    // test keeps the text within its array.
    if (read == 0 || symbol == 0 || text->length == kAwMaxWord) return false;
    text->symbols[text->length++] = symbol;
    next += read;
  }
  return text->length == length;
}

class Importer {
 public:
  Importer(RN5AWLingInfo* ling, const uint8_t* from, uint32_t size, RN5AWTransferData readData)
      : ling_(ling), from_(from), size_(size), readData_(readData) {}

  // Makes one pass over the stream. `at` never passes size_, so the subtractions can't wrap, and
  // fewer than three bytes left at the end are ignored.
  uint32_t run() {
    Head head;
    for (uint32_t at = 0; size_ - at >= sizeof(head);) {
      if (const uint32_t status = read(&head, sizeof(head), at)) return status;
      at += sizeof(head);
      // A record that claims more than is left gives no place for a next one, so it counts as one
      // skipped and the import ends without an error.
      if (head.length > size_ - at) {
        Count(&skipped);
        return kRn5Ok;
      }
      // Starts empty for every record; otherwise a missing field would be filled from the record
      // before.
      Fields fields = {};
      if (const uint32_t status = readFields(at, at + head.length, &fields)) return status;
      const uint32_t status = store(head.type, fields);
      // kRn5Failed from storing means there is no room, which ends the import with this record in
      // neither count. Any other status only marks it as skipped.
      if (status == kRn5Failed) return status;
      Count(status == kRn5Ok ? &imported : &skipped);
      // Goes by the head's length, however far the fields were read, so a malformed record doesn't
      // disturb the next.
      at += head.length;
    }
    return kRn5Ok;
  }

  uint16_t imported = 0;
  uint16_t skipped = 0;

 private:
  // As a result of `store` it only makes `run` count a skip; it isn't passed on to the caller.
  static constexpr uint32_t kMalformed = kRn5DatabaseDamaged;

  // Stays at 65535 instead of starting again from 0.
  static void Count(uint16_t* counter) {
    if (*counter != UINT16_MAX) ++*counter;
  }

  // With a callback, `from_` is only handed through and not read here.
  uint32_t read(void* to, uint32_t count, uint32_t at) const {
    uint8_t* bytes = static_cast<uint8_t*>(to);
    if (readData_) return readData_(bytes, count, at, from_);
    std::copy_n(from_ + at, count, bytes);
    return kRn5Ok;
  }

  // Stops at a field that does not fit; what is missing then makes the record malformed.
  uint32_t readFields(uint32_t at, uint32_t end, Fields* fields) const {
    Head head;
    while (end - at >= sizeof(head)) {
      if (const uint32_t status = read(&head, sizeof(head), at)) return status;
      at += sizeof(head);
      if (head.type == 0 || head.length > end - at) return kRn5Ok;
      // Fields of unknown types are passed over by their length. One that is too long for its slot
      // stays absent, and if a type comes twice, the later one counts.
      Fields::Field* field = head.type <= kMostFields ? &fields->fields[head.type] : nullptr;
      if (field && head.length <= sizeof(field->bytes)) {
        field->size = head.length;
        if (const uint32_t status = read(field->bytes, field->size, at)) return status;
        // Takes a number at either width: 05 and 00 05 both give 5.
        field->number = field->size == 1 ? field->bytes[0] : Bytes(field->bytes, field->size).be16(0);
        field->present = true;
      }
      at += head.length;
    }
    return kRn5Ok;
  }

  uint32_t store(uint8_t type, const Fields& fields) const {
    switch (type) {
      case kOldUserWord:
      case kUserWordRecord:
        return storeUserWord(type, fields);
      case kLanguageWordRecord:
        return storeLanguageWord(fields);
      case kSubstitutionState:
        return storeState(fields);
      case kSubstitution:
        return storeSubstitution(fields);
      default:
        return kMalformed;
    }
  }

  uint32_t storeUserWord(uint8_t type, const Fields& fields) const {
    const uint32_t textField = type == kOldUserWord ? 4 : 3;
    Text word;
    // Only the two numbers must be present. A missing text reads as no symbols, which fits only a
    // stated length of 0, and the import refuses words that short.
    if (!fields.has(2) || !ReadText(fields[textField], fields[1].number, &word)) return kMalformed;
    const uint16_t frequency = static_cast<uint16_t>(fields[2].number);
    // One that is here already, too, was used once more.
    const bool usedAgain =
        type == kOldUserWord && _RN5AWRUDBFind(ling_, word.symbols, word.length, kWordsOfBoth, kUserWord, 1, 0) != 0;
    // The search has already raised the stored word, so the record's own frequency is dropped. It
    // also accepts a lower-case form, whereas the import below tells cases apart.
    if (usedAgain) return kRn5Ok;
    return _RN5AWRUDBImportWord(ling_, word.symbols, word.length, frequency);
  }

  // Goes the way of ordinary adding: a word already there is raised by one use, and the record's
  // frequency matters only for a new one.
  uint32_t storeLanguageWord(const Fields& fields) const {
    Text word;
    if (!fields.has(4) || !ReadText(fields[4], fields[1].number, &word) || word.length < 2) return kMalformed;
    return _RN5AWRUDBAddLanguageWord(ling_, word.symbols, word.length, static_cast<uint16_t>(fields[2].number),
                                     static_cast<uint8_t>(fields[3].number));
  }

  uint32_t storeState(const Fields& fields) const {
    RN5AWSubstitutionState state = {};
    // The database may still have to come. One that turns out to have another list has all of it in force.
    if (!ling_->lingCmnInfo->asdbData) return kRn5NoSubstitutions;
    if (!fields.has(4) || fields[4].size != sizeof(state.bits)) return kMalformed;
    state.language = fields[1].number;
    state.count = static_cast<uint16_t>(fields[2].number);
    state.inForce = static_cast<uint16_t>(fields[3].number);
    std::copy_n(fields[4].bytes, sizeof(state.bits), state.bits);
    RN5AWSubstitutionState present;
    if (LanguageNumber(state.language) == 0 || state.count > kRemovableSubstitutions) return kMalformed;
    // Where a state for the language is kept already, the counts must agree; without one the
    // record is taken as it is.
    if (FindSubstitutionState(ling_, state.language, &present) && present.count != state.count) return kMalformed;
    KeepSubstitutionState(ling_, state);
    return kRn5Ok;
  }

  uint32_t storeSubstitution(const Fields& fields) const {
    Text shortcut;
    Text substitution;
    if (!fields.has(4) || !ReadText(fields[2], fields[1].number, &shortcut) ||
        !ReadText(fields[4], fields[3].number, &substitution)) {
      return kMalformed;
    }
    const uint32_t status =
        RN5AWASDBAddEntry(ling_, shortcut.symbols, substitution.symbols, shortcut.length, substitution.length);
    // Becomes the one status that makes `run` stop rather than count a skip.
    return status == kRn5SubstitutionsFull ? kRn5Failed : status;
  }

  RN5AWLingInfo* ling_;
  const uint8_t* from_;
  uint32_t size_;
  RN5AWTransferData readData_;
};

}  // namespace

uint32_t RN5AWTUDBGetSize(RN5AWLingInfo* ling, uint32_t* bytes, uint32_t* records) {
  if (const uint32_t status = _RN5AW_SysBasicCheck(ling)) return status;
  if (!bytes || !records) return kRn5NullArgument;
  *bytes = *records = 0;
  const auto count = [&](const RecordWriter& record) {
    *bytes += record.size();
    ++*records;
    return true;
  };
  RN5AWExportState from = {};
  ExportWords(ling, &from.position, count);
  // The words leave a byte offset behind, while the substitutions count records, so the position
  // has to start over.
  from = {};
  ExportSubstitutions(ling, &from.position, count);
  // One word of 18 bytes still asks for 256, because the export refuses a smaller buffer.
  if (*records != 0) *bytes = std::max(*bytes, kTudbMinSize);
  return kRn5Ok;
}

uint32_t RN5AWTUDBExport(RN5AWLingInfo* ling, uint8_t* to, uint32_t size, uint32_t* written,
                         RN5AWTransferData writeData, RN5AWExportState* state, uint16_t* records) {
  if (const uint32_t status = _RN5AW_SysBasicCheck(ling)) return status;
  if (!to || !written || !state || !records) return kRn5NullArgument;
  *written = 0;
  *records = 0;
  if (size < kTudbMinSize) return kRn5BufferTooSmall;
  if (state->phase > kExportDone) return kRn5Failed;

  uint32_t status = kRn5Ok;
  const auto put = [&](const RecordWriter& record) {
    // A full buffer only ends the walk. The status stays kRn5Ok and the position still points to
    // this record for the next call.
    if (record.size() > size - *written) return false;
    if (writeData) {
      status = writeData(to, record.size(), *written, record.bytes());
    } else {
      std::copy_n(record.bytes(), record.size(), to + *written);
    }
    if (status != kRn5Ok) return false;
    *written += record.size();
    ++*records;
    return true;
  };
  if (state->phase == kExportNotBegun) *state = {kExportWords, 0};
  // One call can run through both phases, each starting only when the one before has finished. The
  // position goes back to 0 because its unit changes.
  if (state->phase == kExportWords && ExportWords(ling, &state->position, put)) *state = {kExportSubstitutions, 0};
  if (state->phase == kExportSubstitutions && ExportSubstitutions(ling, &state->position, put)) {
    *state = {kExportDone, 0};
  }
  // A record that does not fit an empty buffer never will.
  const bool stuck = status == kRn5Ok && state->phase != kExportDone && *records == 0;
  return stuck ? kRn5BufferTooSmall : status;
}

uint32_t RN5AWTUDBImport(RN5AWLingInfo* ling, const uint8_t* from, uint32_t size, RN5AWTransferData readData,
                         uint16_t* imported, uint16_t* skipped) {
  if (const uint32_t status = _RN5AW_SysBasicCheck(ling)) return status;
  if (!from || !imported || !skipped) return kRn5NullArgument;
  Importer importer(ling, from, size, readData);
  const uint32_t status = importer.run();
  *imported = importer.imported;
  *skipped = importer.skipped;
  // Seals after a failed import as well, since words taken in before the failure have changed the
  // dictionary.
  WordRing dictionary = UserDictionary(ling);
  if (dictionary) dictionary.seal();
  return status;
}
