// The learning word store and its events, call by call.
#include <cmath>
#include <cstring>
#include <iostream>
#include <map>
#include <memory>
#include <sstream>

#include "engine/alpha/choice/smart_editor.h"
#include "engine/alpha/learned/context_database.h"
#include "engine/alpha/store/categories.h"
#include "engine/alpha/store/image.h"
#include "engine/alpha/store/learning.h"
#include "engine/alpha/store/prediction.h"
#include "engine/alpha/store/sent_events.h"
#include "engine/alpha/store/store.h"
#include "engine/alpha/store/taken_events.h"
#include "engine/alpha/store/validation.h"
#include "engine/core/events/event_fields.h"
#include "tests/stages/stages.h"
#include "tests/support/files.h"
#include "tests/support/typist.h"

namespace {

using Text = std::vector<uint16_t>;
using Data = std::vector<uint8_t>;

// ---- How lines are written ----

Text ReadText(const std::string& word) {
  // An underscore stands for a space and a backslash with four hex digits for one code unit, so
  // `a_\00E9` gives 0061 0020 00E9. A lone backslash is the empty text, which otherwise couldn't
  // stand as a word on a line.
  Text text;
  for (size_t i = 0; i < word.size() && word != "\\"; ++i) {
    if (word[i] == '\\') {
      text.push_back(static_cast<uint16_t>(std::stoul(word.substr(i + 1, 4), nullptr, 16)));
      // With the loop's own step this passes the backslash and its four digits.
      i += 4;
    } else {
      // Without the cast to an unsigned byte, a char above 127 would become a unit like FFE9 where
      // char is signed.
      text.push_back(word[i] == '_' ? uint16_t{' '} : static_cast<uint8_t>(word[i]));
    }
  }
  return text;
}

std::string Shown(const uint16_t* text, size_t length) {
  // The reverse of ReadText: an empty text still prints a word, so the words after it keep their
  // places.
  std::string shown = length == 0 ? "\\" : "";
  for (size_t i = 0; i < length; ++i) {
    char code[8];
    std::snprintf(code, sizeof(code), "\\%04X", text[i]);
    // Underscore and backslash have meanings of their own here, so they are written as codes,
    // `\005F` and `\005C`, and read back as themselves.
    const bool plain = text[i] > ' ' && text[i] < 127 && text[i] != '_' && text[i] != '\\';
    shown += text[i] == ' ' ? "_" : plain ? std::string(1, static_cast<char>(text[i])) : code;
  }
  return shown;
}

Data ReadBytes(const std::string& hex) {
  Data bytes;
  // Takes whole pairs only, so a single odd digit at the end is dropped. That also makes "-", the
  // sign for no bytes, read as empty.
  for (size_t i = 0; i + 1 < hex.size(); i += 2) {
    bytes.push_back(static_cast<uint8_t>(std::stoul(hex.substr(i, 2), nullptr, 16)));
  }
  return bytes;
}

std::string Shown(const uint8_t* bytes, size_t size) {
  std::string shown;
  for (size_t i = 0; i < size; ++i) {
    char hex[4];
    std::snprintf(hex, sizeof(hex), "%02X", bytes[i]);
    shown += hex;
  }
  return size == 0 ? "-" : shown;
}
std::string Shown(const Data& bytes) { return Shown(bytes.data(), bytes.size()); }

std::string Shown(float value) {
  char number[40];
  std::snprintf(number, sizeof(number), "%.7g", value);
  // A whole number gets ".0", so 3 prints as 3.0 and can't be taken for a count. The "e" finds
  // exponents, the "n" finds inf and nan, and these stay as they are.
  return std::strpbrk(number, ".en") ? number : std::string(number) + ".0";
}

class Line {
 public:
  explicit Line(const std::string& line) {
    std::istringstream in(line);
    // Splits at white space, which is why texts write their spaces as underscores.
    for (std::string word; in >> word;) words_.push_back(word);
  }
  size_t count() const { return words_.size(); }
  const std::string& word(size_t i) const {
    // A static empty word lets word() return a reference even past the end. Words left out of a
    // line thus read as 0, 0.0, an empty text or no bytes, and callers needn't check the count.
    static const std::string kNone;
    return i < words_.size() ? words_[i] : kNone;
  }
  uint32_t number(size_t i) const { return static_cast<uint32_t>(std::strtoul(word(i).c_str(), nullptr, 10)); }
  float real(size_t i) const { return std::strtof(word(i).c_str(), nullptr); }
  Text text(size_t i) const { return ReadText(word(i)); }
  Data bytes(size_t i) const { return ReadBytes(word(i)); }

 private:
  std::vector<std::string> words_;
};

uint32_t Length(const Text& text) { return static_cast<uint32_t>(text.size()); }

// ---- Fields of events ----

class FieldReader {
 public:
  // Keeps a reference, so the line must outlive the reader. Fields take their words in the order
  // in which ForEachSyncField visits them, starting at word `at`.
  FieldReader(const Line& line, size_t at) : line_(line), at_(at) {}
  template <typename Value>
  void number(Value& value) {
    // Cuts the number to the width of the field: 300 in a u8 becomes 44.
    value = static_cast<Value>(line_.number(at_++));
  }
  void u8(uint8_t& value) { number(value); }
  void u16(uint16_t& value) { number(value); }
  void u32(uint32_t& value) { number(value); }
  void real(float& value) { value = line_.real(at_++); }
  // Lengths come from the texts, which stand further on: with several, as the lengths do.
  void length(uint8_t& value, uint32_t) {
    // Looks ahead without moving at_, so the text is still there for units() or codes(). With at_
    // at 4, the first length measures word 4 and the second word 5. ahead_ is never set back, so
    // the lengths must be visited together, right before their texts.
    const std::string& word = line_.word(at_ + ahead_++);
    // ahead_ has already moved on, so equality means that this word is the last one. For type 60
    // that word is hex, where two digits make one byte, and so its length is half its digits.
    const bool bytes = at_ + ahead_ == line_.count() && line_.word(1) == "60";
    value = static_cast<uint8_t>(bytes ? ReadBytes(word).size() : ReadText(word).size());
  }
  void units(uint16_t* text, uint32_t) {
    const Text read = line_.text(at_++);
    // The cap limits the copy alone. The length field was measured on the whole word, so it can be
    // larger than the number of units copied.
    std::copy_n(read.begin(), std::min<size_t>(read.size(), kMaxSyncWord), text);
  }
  void codes(uint8_t* bytes, uint32_t) {
    const Data read = line_.bytes(at_++);
    std::copy_n(read.begin(), std::min<size_t>(read.size(), kMaxSyncBytes), bytes);
  }
  void rest(uint8_t* bytes, uint8_t& count) {
    // The count has to be taken first, because codes() moves on to the next word.
    count = static_cast<uint8_t>(line_.bytes(at_).size());
    codes(bytes, count);
  }
  void scrambled(uint16_t* text, uint8_t& count) {
    const Text read = line_.text(at_++);
    // The count is that of the whole text, cut to a byte, even where the copy below stops at
    // kMaxSyncSupport.
    count = static_cast<uint8_t>(read.size());
    std::copy_n(read.begin(), std::min<size_t>(read.size(), kMaxSyncSupport), text);
  }

 private:
  const Line& line_;
  size_t at_;
  // How many lengths have been taken so far, and so how far the next one looks beyond at_.
  size_t ahead_ = 0;
};

struct FieldPrinter {
  void u8(uint8_t value) { printf(" %u", value); }
  void u16(uint16_t value) { printf(" %u", value); }
  void u32(uint32_t value) { printf(" %u", value); }
  void real(float value) { printf(" %s", Shown(value).c_str()); }
  // Prints nothing, as the text itself shows its length. FieldReader takes no word for a length
  // either, so both sides agree on the places of the words.
  void length(uint8_t, uint32_t) {}
  void units(const uint16_t* text, uint32_t count) { printf(" %s", Shown(text, count).c_str()); }
  void codes(const uint8_t* bytes, uint32_t count) { printf(" %s", Shown(bytes, count).c_str()); }
  void rest(const uint8_t* bytes, uint32_t count) { codes(bytes, count); }
  void scrambled(const uint16_t* text, uint32_t count) { units(text, count); }
};

void PrintRecord(const RN5SyncEventRecord& record) {
  printf(" %u", record.type);
  FieldPrinter printer;
  ForEachSyncField(printer, record);
}

// ---- Engines ----

struct Store {
  AwEngine engine;
  // The memory that the engine is bound to. It must not be resized or replaced while bound; bind()
  // is the way to change it.
  Data buffer;
  std::vector<Data> events;

  // Starts on a zeroed buffer of the size that the library asks for. The engine is given `this`
  // for its events, so a Store must stay at its address; Answerer holds it by pointer.
  explicit Store(const Data& database) : engine(database) { bind(Data(RN5AWDLMGetDataSize())); }

  uint32_t bind(Data bytes) {
    // Lets go of the old buffer first, since the assignment below frees the memory that the engine
    // was given.
    RN5AWDLMInit(engine.ling(), nullptr, 0);
    buffer = std::move(bytes);
    // The status of this call is the one that counts as the answer of bind(); the registration
    // after it must follow each new init and isn't reported.
    const uint32_t status = RN5AWDLMInit(engine.ling(), buffer.data(), static_cast<uint32_t>(buffer.size()));
    RN5AWDLMRegisterForEvents(engine.ling(), Keep, this);
    return status;
  }
  static uint32_t Keep(void* self, const uint8_t* event, uint32_t size) {
    // Copies the bytes, so that they can be shown or carried after the callback has returned.
    static_cast<Store*>(self)->events.emplace_back(event, event + size);
    return kRn5Ok;
  }
};

// OFFSET:BYTES from word `first` on.
void Write(const Line& line, size_t first, Data* bytes) {
  for (size_t i = first; i < line.count(); ++i) {
    const std::string& word = line.word(i);
    const Data written = ReadBytes(word.substr(word.find(':') + 1));
    // stoul stops at the colon, so `16:FF00` puts FF at 16 and 00 at 17.
    const size_t at = std::stoul(word);
    // Bytes beyond the end are dropped; the data never grows.
    for (size_t k = 0; k < written.size() && at + k < bytes->size(); ++k) (*bytes)[at + k] = written[k];
  }
}

struct Answerer {
  // Two stores, so that what one learns can be handed to the other: carry() and copy() go from the
  // current one to the other. Both are null until the first `case` line, which therefore has to
  // come before any call.
  std::unique_ptr<Store> stores[2];
  uint32_t current = 0;

  Store& store() { return *stores[current]; }
  RN5AWLingInfo* ling() { return store().engine.ling(); }

  void typed(const Line& line) {
    const Text text = line.text(1);
    RN5AWNoteWordDone(ling(), text.data(), Length(text), Length(text));
  }
  void context(const Line& line) {
    const Text text = line.text(1);
    RN5AWFillContextBuffer(ling(), text.data(), Length(text));
  }

  void score(const Line& line) {
    const Text word = line.text(1);
    // Scores against the context that the engine holds now, so earlier lines of the case, such as
    // `context`, change the answer.
    const StoreScore score =
        _RN5AW_DLM_ScoreWordInContext(ling(), store().engine.cmn().context.words, word.data(), Length(word));
    printf(" %s %u", Shown(score.score).c_str(), score.order);
    // The third value appears only when there is a variant.
    if (score.variant.length != 0) printf(" %s", Shown(score.variant.symbols, score.variant.length).c_str());
  }

  uint32_t build() {
    uint8_t count = 0;
    uint8_t defaultIndex = 0;
    uint16_t code = 0;
    RN5AWSelLstBuild(ling(), &count, &defaultIndex, &code);
    return count;
  }
  void next(const Line&) {
    const uint32_t count = build();
    // Shows the first eight candidates at most; one that can't be fetched is left out without a
    // mark.
    for (uint32_t i = 0; i < std::min(count, 8u); ++i) {
      const RN5AWCandWord* word = nullptr;
      if (RN5AWSelLstGetWord(ling(), &word, i) == kRn5Ok) printf(" %s", Shown(word->symbols, word->wordLen).c_str());
    }
  }
  void offered(const Line& line) {
    const Text letters = line.text(1);
    const Text wanted = line.text(2);
    store().engine.type(std::u16string(letters.begin(), letters.end()));
    const uint32_t count = build();
    bool found = false;
    for (uint32_t i = 0; i < count; ++i) {
      const RN5AWCandWord* word = nullptr;
      if (RN5AWSelLstGetWord(ling(), &word, i) != kRn5Ok) continue;
      // Compares whole texts, length included, over the full list and not just the first eight as
      // next() does.
      found |= Text(word->symbols, word->symbols + word->wordLen) == wanted;
    }
    // Takes the typed letters back, so that the next line starts without them. This comes after
    // the comparison, which still reads the words of the list.
    RN5ClearAllSymbs(&store().engine.info());
    printf(" %d", found);
  }

  uint32_t category(const Line& l) {
    const Text first = l.text(7);
    const Text second = l.text(8);
    return RN5AWDLMAddCategoryInfoFull(ling(), l.number(1), l.real(2), l.number(3), l.real(4), l.number(5),
                                       static_cast<uint8_t>(l.number(6)), first.data(), Length(first), second.data(),
                                       Length(second));
  }
  uint32_t predict(const Line& l) {
    const Text context = l.text(4);
    const Text word = l.text(5);
    return RN5AWDLMAddCategoryPrediction(ling(), l.number(1), l.number(2), l.number(3), context.data(), Length(context),
                                         word.data(), Length(word), l.number(6), l.number(7));
  }
  void categories(const Line&) {
    uint16_t count = 0;
    RN5AWDLMGetCategoryCount(ling(), &count);
    printf(" %u", count);
    for (uint32_t i = 0; i < count; ++i) {
      uint16_t id = 0;
      uint16_t first[64];
      uint16_t second[64];
      uint16_t firstLength = 0;
      uint16_t secondLength = 0;
      RN5AWDLMGetCategory(ling(), i, &id, first, 64, &firstLength, second, 64, &secondLength);
      printf(" %u %s %s", id, Shown(first, firstLength).c_str(), Shown(second, secondLength).c_str());
    }
  }
  void state(const Line& line) {
    const uint32_t id = line.number(1);
    // A third word sets the state first. The status printed is that of reading it back, not that
    // of setting it, so `state 5 1` shows whether the change took hold.
    if (line.count() > 2) RN5AWDLMSetCategoryState(ling(), id, static_cast<uint8_t>(line.number(2)));
    uint8_t state = 0;
    const uint32_t status = RN5AWDLMGetCategoryState(ling(), id, &state);
    printf(" %u %u", status, state);
  }

  void listing(const Line&) {
    uint32_t count = 0;
    RN5AWDLMGetWordCount(ling(), &count);
    printf(" %u", count);
    uint16_t word[64];
    // The loop below passes the same arguments each time and relies on the library to move on to
    // the next word. The first status other than kRn5Ok ends the list.
    uint16_t length = 0;
    while (RN5AWDLMGetWord(ling(), word, 64, &length, 1) == kRn5Ok) printf(" %s", Shown(word, length).c_str());
  }

  void sent(const Line&) {
    for (const Data& event : store().events) printf(" %s", Shown(event).c_str());
    // Events are shown once: the next `sent` or `carry` covers only those that came after this.
    store().events.clear();
  }
  uint32_t carry(const Line&) {
    Data all;
    // Joins the events end to end in the order they were sent, so the other store gets them in a
    // single call.
    for (const Data& event : store().events) all.insert(all.end(), event.begin(), event.end());
    store().events.clear();
    // data() of an empty vector may be null. Reserving a byte gives it an address while the size
    // stays 0.
    if (all.empty()) all.reserve(1);
    return RN5AWDLMHandleEvents(stores[1 - current]->engine.ling(), all.data(), static_cast<uint32_t>(all.size()));
  }

  uint32_t exportTo(Data* image) {
    image->resize(RN5AWDLMGetExportMaxDataSize(ling()));
    uint32_t size = 0;
    const uint32_t limit = static_cast<uint32_t>(image->size());
    const uint32_t status = RN5AWDLMExport(ling(), image->data(), limit, &size);
    // Cuts the image down to what was written. `limit` was taken before this, so the printed line
    // shows both the room offered and the true size.
    image->resize(size);
    if (status == kRn5Ok) printf(" %u %u %s", status, limit, Shown(*image).c_str());
    return status;
  }
  void exported(const Line&) {
    Data image;
    // exportTo() has already printed its line on success, so only a failing status is left to
    // print here.
    if (const uint32_t status = exportTo(&image)) printf(" %u", status);
  }
  uint32_t copy(const Line&) {
    Data image(RN5AWDLMGetExportMaxDataSize(ling()));
    uint32_t size = 0;
    const uint32_t room = static_cast<uint32_t>(image.size());
    // On failure the other store isn't touched.
    if (const uint32_t status = RN5AWDLMExport(ling(), image.data(), room, &size)) return status;
    // Hands over the whole buffer of `room` bytes, not just the `size` bytes that the export
    // reported.
    return RN5AWDLMImport(stores[1 - current]->engine.ling(), image.data(), room);
  }
  void old(const Line& line) {
    // Starts from zeros, so a case names only the bytes that matter: `old 4 1:FF` gives 00 FF 00
    // 00.
    Data bytes(line.number(1));
    Write(line, 2, &bytes);
    const uint32_t oldSize = static_cast<uint32_t>(bytes.size());
    const uint32_t limit = RN5AWDLMGetExportMaxDataSizeOldVersion(bytes.data(), oldSize);
    // Offers at least 1024 bytes even when the limit is smaller or 0, so the export runs whatever
    // the limit says. The line prints the limit itself, not this size.
    Data image(std::max(limit, 1024u));
    uint32_t size = 0;
    const uint32_t status =
        RN5AWDLMExportOldVersion(bytes.data(), oldSize, image.data(), static_cast<uint32_t>(image.size()), &size);
    printf(" %u", status);
    if (status == kRn5Ok) printf(" %u %s", limit, Shown(image.data(), size).c_str());
  }

  void faults(const Line&) {
    uint32_t faults[kStoreFaults];
    const uint32_t total = _RN5AW_DLM_ValidateAllContent(ling(), faults, 0, nullptr);
    printf(" %u", total);
    for (uint32_t count : faults) printf(" %u", count);
  }
  void diagnosis(const Line& line) {
    uint16_t text[400];
    uint16_t length = 0;
    _RN5AW_DLM_GetMagicString(ling(), text, line.number(1), &length);
    printf(" %s", Shown(text, length).c_str());
  }

  void editor(const Line& line) {
    Text text = line.text(1);
    text.reserve(1);  // so that an empty text has an address
    // The four steps run on one engine in this order, and only their statuses are printed. What
    // they write to the other variables isn't part of the answer.
    const uint32_t check = RN5AWSmartEditorCheckText(ling(), text.data(), Length(text), 0);
    uint32_t start = 0;
    uint32_t length = 0;
    uint32_t candidates = 0;
    uint32_t confidence = 0;
    uint8_t replaced = 0;
    Typist typist({});  // for its keyboard
    const uint32_t next =
        RN5AWSmartEditorFindNextError(ling(), typist.kdb(), &start, &length, &candidates, &confidence, &replaced);
    RN5AWCandWord word;
    const uint32_t get = RN5AWSmartEditorSelListGetWord(ling(), 0, &word);
    uint8_t defaultIndex = 0;
    uint8_t best = 0;
    const uint32_t reselect = RN5AWSmartReselect(ling(), typist.kdb(), text.data(), Length(text), line.number(2),
                                                 line.number(3), &defaultIndex, &best);
    printf(" %u %u %u %u", check, next, get, reselect);
  }

  void encode(const Line& line) {
    RN5SyncEventRecord record = {};
    // The type must be set before the fields are visited: in a zeroed record nothing else can tell
    // ForEachSyncField which fields there are.
    record.type = line.number(1);
    FieldReader reader(line, 2);
    ForEachSyncField(reader, record);
    uint8_t event[kMaxSyncEvent];
    uint32_t size = 0;
    const uint32_t status = RN5_SYNC_ConvertStructToEvent(&record, event, sizeof(event), &size);
    printf(" %u", status);
    if (status != kRn5Ok) return;
    // For this type the bytes aren't printed. The event is turned back into a record, and its size
    // and fields are shown instead.
    if (record.type != kSyncSupport) {
      printf(" %s", Shown(event, size).c_str());
      return;
    }
    RN5SyncEventRecord back = {};
    RN5_SYNC_ConvertEventToStruct(event, size, &back);
    printf(" %u", size);
    PrintRecord(back);
  }
  void decode(const Line& line) {
    const Data event = line.bytes(1);
    RN5SyncEventRecord record = {};
    const uint32_t status = RN5_SYNC_ConvertEventToStruct(event.data(), static_cast<uint32_t>(event.size()), &record);
    printf(" %u", status);
    // The fields are printed only after a good status; otherwise the line ends with the status.
    if (status == kRn5Ok) PrintRecord(record);
  }
  void query(const Line& line) {
    const Data event = line.bytes(1);
    const uint32_t size = static_cast<uint32_t>(event.size());
    printf(" %u %u %u %u", RN5_SYNC_GetEventType(event.data(), size), RN5_SYNC_GetEventSize(event.data(), size),
           RN5_SYNC_IsSupportEvent(event.data(), size), RN5_SYNC_IsHighPriorityEvent(event.data(), size));
  }
  void retyped(const Line& line, RN5Status (*convert)(uint8_t*, uint32_t)) {
    Data events = line.bytes(1);
    // Converts in place and has no way to report a new size, so the events keep their total length
    // and the whole buffer is shown.
    const uint32_t status = convert(events.data(), static_cast<uint32_t>(events.size()));
    printf(" %u", status);
    if (status == kRn5Ok) printf(" %s", Shown(events).c_str());
  }
  void packed(const Line& line) {
    uint8_t bytes[kFloat5Size];
    _RN5PackFloat5(bytes, 0, line.real(1));
    // Prints the packed bytes and then the value read back from them, so that any loss in packing
    // shows.
    float value = 0;
    _RN5_ReadBigEndianFloat(bytes, 0, &value);
    printf(" %s %s", Shown(bytes, sizeof(bytes)).c_str(), Shown(value).c_str());
  }

  // Both return false before printing anything when they don't know the first word. AnswerLines
  // relies on that to try the next one and to answer a line once.
  bool answerStatus(const Line& l);
  bool answerMore(const Line& l);
};

// Lines that are answered by a status alone.
bool Answerer::answerStatus(const Line& l) {
  const std::string& call = l.word(0);
  const Text text = l.text(1);
  uint32_t status = 0;
  if (call == "bind" || call == "damage" || call == "spoil") {
    // `bind` starts from zeros of the given size, the other two from a copy of the present buffer.
    // Its patches therefore begin one word later, after the size.
    Data bytes = call == "bind" ? Data(l.number(1)) : store().buffer;
    Write(l, call == "bind" ? 2 : 1, &bytes);
    // Only `bind` forgets the events so far; after `damage` and `spoil` they can still be sent or
    // carried.
    if (call == "bind") store().events.clear();
    status = store().bind(std::move(bytes));
  } else if (call == "reset") {
    status = RN5AWDLMReset(ling());
  } else if (call == "add") {
    status = RN5AWDLMAddWord(ling(), text.data(), Length(text));
  } else if (call == "delete") {
    status = RN5AWDLMDeleteWord(ling(), text.data(), Length(text));
  } else if (call == "find") {
    status = RN5AWDLMFindWord(ling(), text.data(), Length(text));
  } else if (call == "scan") {
    status = RN5AWDLMScanBuf(ling(), text.data(), Length(text), l.number(2), l.number(3), 0,
                             static_cast<uint8_t>(l.number(4)), 0, static_cast<uint8_t>(l.number(5)), 0);
  } else if (call == "category") {
    status = category(l);
  } else if (call == "predict") {
    status = predict(l);
  } else if (call == "drop") {
    // With a second number only that language of the category goes, without it the whole category.
    status = l.count() > 2 ? RN5AWDLMDeleteCategoryLanguage(ling(), l.number(1), l.number(2))
                           : RN5AWDLMDeleteCategory(ling(), l.number(1));
  } else if (call == "swap") {
    status = RN5AWDLMSwapLanguage(ling(), l.number(1), l.number(2));
  } else if (call == "events" || call == "import") {
    const Data bytes = l.bytes(1);
    const uint32_t size = static_cast<uint32_t>(bytes.size());
    status = call == "events" ? RN5AWDLMHandleEvents(ling(), bytes.data(), size)
                              : RN5AWDLMImport(ling(), bytes.data(), size);
  } else if (call == "carry") {
    status = carry(l);
  } else if (call == "replay") {
    status = RN5AWDLMExportAsEvents(ling(), static_cast<uint8_t>(l.number(1)), l.number(2));
  } else if (call == "copy") {
    status = copy(l);
  } else {
    return false;
  }
  // The one place that prints for these calls, so the helpers used above must not print anything
  // themselves.
  printf("%s %u\n", call.c_str(), status);
  return true;
}

bool Answerer::answerMore(const Line& l) {
  using Call = void (Answerer::*)(const Line&);
  static const std::map<std::string, Call> kCalls = {
      {"score", &Answerer::score},
      {"next", &Answerer::next},
      {"offered", &Answerer::offered},
      {"state", &Answerer::state},
      {"categories", &Answerer::categories},
      {"listing", &Answerer::listing},
      {"sent", &Answerer::sent},
      {"export", &Answerer::exported},
      {"old", &Answerer::old},
      {"faults", &Answerer::faults},
      {"diagnosis", &Answerer::diagnosis},
      {"editor", &Answerer::editor},
      {"encode", &Answerer::encode},
      {"decode", &Answerer::decode},
      {"query", &Answerer::query},
      {"float", &Answerer::packed},
  };
  const std::string& call = l.word(0);
  const auto found = kCalls.find(call);
  // The three calls named here aren't in the table, because they need a converter or have no
  // method. For them `found` is the end, so the branches below must catch them before it is
  // followed.
  if (found == kCalls.end() && call != "additive" && call != "absolute" && call != "bytes") return false;
  printf("%s", call.c_str());
  if (call == "additive") {
    retyped(l, RN5_SYNC_ConvertEventsFromNonAdditiveToAdditive);
  } else if (call == "absolute") {
    retyped(l, RN5_SYNC_ConvertEventsFromAdditiveToNonAdditive);
  } else if (call == "bytes") {
    printf(" %s", Shown(store().buffer.data() + l.number(1), l.number(2)).c_str());
  } else {
    (this->*found->second)(l);
  }
  printf("\n");
  return true;
}

void AnswerLines() {
  // Read once; the engines of each case are built anew from these bytes.
  const Data database = ReadFile(StageFolder() + "/english.ldb");
  Answerer answerer;
  for (std::string text; std::getline(std::cin, text);) {
    const Line line(text);
    const std::string& call = line.word(0);
    if (call == "case") {
      answerer.current = 0;
      // Both stores are replaced, so nothing learned in one case reaches the next.
      for (auto& store : answerer.stores) store = std::make_unique<Store>(database);
    }
    if (!answerer.answerStatus(line) && !answerer.answerMore(line)) {
      // The mask keeps the index at 0 or 1, whatever the number.
      if (call == "store") answerer.current = line.number(1) & 1;
      if (call == "typed") answerer.typed(line);
      if (call == "context") answerer.context(line);
      // Changes the bound buffer in place without a new init, unlike `damage` and `spoil`, which
      // bind a changed copy.
      if (call == "poke") Write(line, 1, &answerer.store().buffer);
      // Lines that no call has answered are repeated as they stand, and so `case` and `end` frame
      // the answers. Of `poke` only the name is repeated.
      printf("%s\n", call == "poke" ? "poke" : text.c_str());
    }
    fflush(stdout);
  }
}

// AnswerLines takes no case, so this picks the constructor for a Program, and it reads standard
// input itself. That lets it answer line by line with the stores living on between lines.
const Stage cases("store", "cases", AnswerLines);

}  // namespace
