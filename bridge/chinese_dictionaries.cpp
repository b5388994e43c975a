// The dictionaries of the three Chinese databases: buffers that the engine works in, and texts that carry their phrases
// from one selection of the database, one start or one phone to the next.
#include <algorithm>
#include <cstring>
#include <string>
#include <string_view>
#include <utility>

#include "bridge/chinese_instance.h"
#include "bridge/databases.h"
#include "bridge/phrase_texts.h"
#include "engine/chinese/dictionaries/dictionary.h"
#include "engine/chinese/list/candidates.h"
#include "engine/core/symbols/unit_text.h"

namespace {

constexpr uint16_t kUserSize = 8192;
constexpr uint32_t kAllKinds = kCpUserAdded | kCpLearned;
constexpr bool kEvenIfKnown = true;  // the database may have the phrase, too

struct Dictionaries {
  int32_t database;
  uint16_t makerSize;
  HeapBlock user;
  HeapBlock maker;
  // The user's phrases as text: from when the database was left, and as Java gave them. Both join the dictionary with
  // the next selection of the database.
  Image kept;
  Image loaded;
  // Lines of such texts that the engine couldn't take: the database lacks their characters, or is damaged. They wait
  // for a better one, and are exported with the rest.
  Image refused;
};
Dictionaries dictionaries[] = {{kDbMainland, 57344, {}, {}, {}, {}, {}},
                               {kDbTaiwan, 16384, {}, {}, {}, {}, {}},
                               {kDbHongKong, 16384, {}, {}, {}, {}, {}}};

Dictionaries* currentMaker = nullptr;

Dictionaries* DictionariesOf(int32_t database) {
  const auto found = std::find_if(std::begin(dictionaries), std::end(dictionaries),
                                  [database](const Dictionaries& d) { return d.database == database; });
  return found != std::end(dictionaries) ? found : nullptr;
}

// The engine works in the buffer as long as it is attached.
void Free(HeapBlock* buffer) {
  _RN5CPForgetDictionary(&sCPIME.ling, buffer->get());
  buffer->reset();
}

RN5Status AttachUser(Dictionaries* own) {
  const RN5Status status = RN5CPUdbActivate(&sCPIME.ling, nullptr, own->user.get(), kUserSize);
  if (status == kRn5Ok) StartChineseInput();
  return status;
}

RN5Status AttachEmptyMaker(Dictionaries* own) {
  currentMaker = own;
  std::memset(own->maker.get(), 0, own->makerSize);
  const RN5Status status = RN5CPMdbActivate(&sCPIME.ling, nullptr, own->maker.get(), own->makerSize);
  return status == kRn5Ok ? StartChineseInput() : status;
}

// ---- Texts ----

constexpr char kTextEnd = 'E';

// Behind the three lines that open a text.
size_t HeadLength(std::string_view text) {
  size_t length = 0;
  for (int line = 0; line < 3; ++line) {
    const size_t end = text.find('\n', length);
    if (end == text.npos) return text.size();
    length = end + 1;
  }
  return length;
}

std::string_view TextOf(const Image& image) { return {reinterpret_cast<const char*>(image.data.get()), image.size}; }
Image ImageOf(std::string_view text) {
  return CopyOf(Bytes(reinterpret_cast<const uint8_t*>(text.data()), text.size()));
}

// The lines of both texts behind the head of the first.
Image Joined(const Image& first, const Image& second) {
  if (first.size == 0) return CopyOf(second.bytes());
  const std::string_view lines = TextOf(second).substr(HeadLength(TextOf(second)));
  if (lines.empty()) return CopyOf(first.bytes());
  std::string text(TextOf(first));
  text.pop_back();  // the end mark
  return ImageOf(text.append(lines));
}

RN5Status Import(std::string_view text, uint32_t* rejected) {
  uint32_t imported = 0;
  return RN5CPUdbImport(&sCPIME.ling, reinterpret_cast<const uint8_t*>(text.data()), static_cast<uint32_t>(text.size()),
                        &imported, rejected);
}

// Imports line by line and collects those that are rejected. Lines that were taken before are taken again, which
// changes nothing; those behind one that can't be read are taken here.
void AddRefusedLines(std::string_view text, std::string* refused) {
  const std::string_view head = text.substr(0, HeadLength(text));
  if (refused->empty()) *refused = head;
  for (size_t at = head.size(), end; (end = text.find('\n', at)) != text.npos; at = end + 1) {
    const std::string_view line = text.substr(at, end + 1 - at);
    uint32_t rejected = 0;
    Import(std::string(head).append(line) + kTextEnd, &rejected);
    if (rejected != 0 && refused->find(line) == refused->npos) refused->append(line);
  }
}

// Texts go on waiting while no dictionary is attached.
void ImportWaitingTexts(Dictionaries* own) {
  std::string refused;
  for (Image* text : {&own->kept, &own->loaded, &own->refused}) {
    if (text->size == 0) continue;
    uint32_t rejected = 0;
    const RN5Status status = Import(TextOf(*text), &rejected);
    if (status == kRn5NotAttached || status == kRn5NotInitialised) return;
    if (rejected != 0 || status == kRn5DictionaryText) AddRefusedLines(TextOf(*text), &refused);
    *text = {};
  }
  if (HeadLength(refused) != refused.size()) own->refused = ImageOf(refused + kTextEnd);
}

// A deleted phrase must not come back from a line that waits.
void ForgetRefused(Dictionaries* own, const RN5CPPhrase& phrase) {
  if (own->refused.size == 0) return;
  std::string field = "\t";
  for (uint32_t i = 0; i < phrase.count; ++i) {
    uint8_t bytes[3];
    field.append(reinterpret_cast<const char*>(bytes), _RN5_EncodeUtf8(phrase.chars[i], bytes));
  }
  field += '\t';
  std::string text(TextOf(own->refused));
  for (size_t at; (at = text.find(field, HeadLength(text))) != text.npos;) {
    const size_t start = text.rfind('\n', at) + 1;
    text.erase(start, text.find('\n', at) + 1 - start);
  }
  own->refused = ImageOf(text);
}

RN5Status ExportUserPhrases(Image* text) {
  uint32_t phrases = 0;
  return ExportPhrases(&sCPIME.ling, RN5CPUdbGetExportSize, RN5CPUdbExport, text, &phrases);
}

}  // namespace

void AllocateDictionaries() {
  for (Dictionaries& d : dictionaries) {
    if (!d.user) d.user = NewBlock(kUserSize);
    if (!d.maker) d.maker = NewBlock(d.makerSize);
  }
  currentMaker = &dictionaries[0];
}

void FreeMakerDictionaries() {
  for (Dictionaries& d : dictionaries) Free(&d.maker);
  currentMaker = nullptr;
}

void AttachDictionaries(int32_t database) {
  Dictionaries* own = DictionariesOf(database);
  if (!own) return;
  if (own->user) {
    RN5Status status = AttachUser(own);
    if (status == kRn5NotAttached || status == kRn5UserDictionaryMismatch || status == kRn5DictionaryLanguage) {
      std::memset(own->user.get(), 0, kUserSize);
      status = AttachUser(own);
    }
    if (status == kRn5Ok) ImportWaitingTexts(own);
  }
  if (own->maker) AttachEmptyMaker(own);
}

void KeepUserPhrases() {
  Dictionaries* own = DictionariesOf(ActiveDatabase());
  if (!own) return;
  ImportWaitingTexts(own);
  ExportUserPhrases(&own->kept);
}

// ---- The user's ----

RN5Status PYM_CHN_DelUDBPhrase(uint32_t index) {
  uint32_t count = 0;
  RN5CPUdbGetPhraseCount(&sCPIME.ling, kAllKinds, &count);
  if (count == 0) return kRn5NothingToRemove;
  RN5CPPhrase phrase;
  uint32_t source = 0;
  if (const RN5Status status = RN5CPGetPhrase(&sCPIME.ling, index, &phrase, nullptr, &source)) return status;
  if (source != kCpFromSelection && source != kCpFromUserAdded) return kRn5Ok;
  if (Dictionaries* own = DictionariesOf(ActiveDatabase())) {
    ImportWaitingTexts(own);  // it may be in there, too
    ForgetRefused(own, phrase);
  }
  return RN5CPUdbDeletePhrase(&sCPIME.ling, &phrase);
}

uint32_t PYM_CHN_InitUdb(int32_t database, Bytes image) {
  Dictionaries* own = DictionariesOf(database);
  if (!own || image.empty()) return 0;
  Free(&own->user);
  own->user = NewBlock(kUserSize);
  if (!own->user) return 0;
  const size_t size = std::min<size_t>(image.size(), kUserSize);
  std::memcpy(own->user.get(), image.data(), size);
  return static_cast<uint32_t>(size);
}

uint32_t PYM_CHN_Load_ExportUdb(int32_t database, Bytes text) {
  Dictionaries* own = DictionariesOf(database);
  if (!own || text.empty()) return 0;
  own->loaded = CopyOf(text);
  return static_cast<uint32_t>(own->loaded.size);
}

void PYM_CHN_FreeUdbBuf() {
  for (Dictionaries& d : dictionaries) {
    Free(&d.user);
    d.kept = {};
    d.loaded = {};
    d.refused = {};
  }
}

RN5Status CHN_ExportUdb(int32_t database, const char* path) {
  Dictionaries* own = DictionariesOf(database);
  if (!path || !own) return kRn5Failed;
  const bool active = database == ActiveDatabase();
  if (active) ImportWaitingTexts(own);
  // What is written now isn't kept for the next selection: the phrases stay in their dictionary, and those that are
  // deleted from it must not come back.
  Image text;
  if (!active || ExportUserPhrases(&text) != kRn5Ok) text = Joined(own->kept, own->loaded);
  text = Joined(text, own->refused);
  return text.size != 0 && WriteFile(path, text.bytes()) ? kRn5Ok : kRn5Failed;
}

// ---- The maker's ----

RN5Status CHN_MdbAddPhrase(const uint16_t* phrase, uint32_t length, const uint16_t* spelling, uint32_t spellingLength) {
  return AddMakerPhrase(&sCPIME.ling, phrase, length, spelling, spellingLength, kEvenIfKnown);
}

RN5Status CHN_MdbDeletePhrase(const uint16_t* units, uint32_t length) {
  if (!units || length == 0) return kRn5Failed;
  const RN5CPPhrase phrase = PhraseOf(units, length);
  return RN5CPMdbDeletePhrase(&sCPIME.ling, &phrase);
}

RN5Status CHN_ResetMdb() {
  return currentMaker && currentMaker->maker ? AttachEmptyMaker(currentMaker) : kRn5NotAttached;
}

RN5Status CHN_ImportMdb(const char* path) {
  Image text;
  return LoadMdbFile(path, &text) ? ImportMakerPhrases(&sCPIME.ling, text.bytes()) : kRn5Failed;
}

RN5Status CHN_ExportMdb(const char* path) { return ExportMakerPhrases(&sCPIME.ling, path); }
