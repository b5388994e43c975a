#include "bridge/chinese/dictionaries.h"

#include <algorithm>
#include <array>
#include <cstring>
#include <iterator>
#include <numeric>
#include <string>
#include <string_view>

#include "bridge/chinese/instance.h"
#include "bridge/chinese/phrase_texts.h"
#include "bridge/files/databases.h"
#include "engine/chinese/dictionaries/dictionary.h"
#include "engine/chinese/list/candidates.h"

namespace {

constexpr uint16_t kUserSize = 8192;
constexpr uint32_t kAllKinds = kCpUserAdded | kCpLearned;
constexpr bool kEvenIfKnown = true;  // the database may have the phrase, too

struct Dictionaries {
  int32_t database;
  uint16_t makerSize;
  HeapBlock user;
  uint32_t numberedBy;  // the hash of the database that the user's phrases were left with; 0 while they are in use
  HeapBlock maker;
  // The user's phrases as text: from when the database was left, and as Java gave them. Both join the dictionary with
  // the next selection of the database.
  Image kept;
  Image loaded;
  // Lines of such texts that the engine couldn't take: the database lacks their characters, or is damaged. They wait
  // for another one, and are exported with the rest.
  std::string refused;
  uint32_t refusedBy;  // the hash of the database; 0 when there are new ones
};
auto& dictionaries = Lasting<std::array<Dictionaries, 3>>({{{kDbMainland, 57344, {}, 0, {}, {}, {}, {}, 0},
                                                            {kDbTaiwan, 16384, {}, 0, {}, {}, {}, {}, 0},
                                                            {kDbHongKong, 16384, {}, 0, {}, {}, {}, {}, 0}}});

Dictionaries* currentMaker = nullptr;
std::string& refusedByMaker = Lasting<std::string>();  // lines of imported texts, for the next export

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
  refusedByMaker.clear();
  std::memset(own->maker.get(), 0, own->makerSize);
  const RN5Status status = RN5CPMdbActivate(&sCPIME.ling, nullptr, own->maker.get(), own->makerSize);
  return status == kRn5Ok ? StartChineseInput() : status;
}

// ---- Texts ----

RN5Status Import(std::string_view phraseLines, uint32_t* rejected) {
  const std::string text = TextOf(phraseLines);
  uint32_t imported = 0;
  return RN5CPUdbImport(&sCPIME.ling, reinterpret_cast<const uint8_t*>(text.data()), static_cast<uint32_t>(text.size()),
                        &imported, rejected);
}

// Without a dictionary nothing was read.
bool IsRead(RN5Status status) { return status != kRn5NotAttached && status != kRn5NotInitialised; }

// Tries the refused lines one by one. Those that were taken before are taken again, which changes nothing; what is no
// line is dropped.
void ImportRefusedLines(Dictionaries* own) {
  if (own->refused.empty() || own->refusedBy == ActiveDatabaseHash()) return;
  bool isRead = true;
  own->refused = RefusedLines(own->refused, [&isRead](std::string_view line) {
    uint32_t rejected = 0;
    isRead = IsRead(Import(line, &rejected));
    return !isRead || rejected != 0;
  });
  if (isRead) own->refusedBy = ActiveDatabaseHash();
}

// Texts go on waiting while no dictionary is attached.
void ImportWaitingTexts(Dictionaries* own) {
  for (Image* text : {&own->kept, &own->loaded}) {
    if (text->size == 0) continue;
    uint32_t rejected = 0;
    const RN5Status status = Import(PhraseLinesOf(text->bytes()), &rejected);
    if (!IsRead(status)) return;
    if (rejected != 0 || status == kRn5DictionaryText) {
      own->refused.append(PhraseLinesOf(text->bytes()));
      own->refusedBy = 0;
    }
    *text = {};
  }
  ImportRefusedLines(own);
}

RN5Status ExportUserPhrases(Image* text) {
  uint32_t phrases = 0;
  return ExportPhrases(&sCPIME.ling, RN5CPUdbGetExportSize, RN5CPUdbExport, text, &phrases);
}

// What a file has of the user's phrases.
RN5Status GatherUserPhrases(int32_t database, std::string* text) {
  Dictionaries* own = DictionariesOf(database);
  if (!own) return kRn5Failed;
  const bool active = database == ActiveDatabase();
  if (active) ImportWaitingTexts(own);
  // What is written now isn't kept for the next selection: the phrases stay in their dictionary, and those that are
  // deleted from it must not come back.
  Image phrases;
  if (active && ExportUserPhrases(&phrases) == kRn5Ok) {
    *text = LinesOf(phrases.bytes());
  } else {
    *text = LinesOf(own->kept.bytes());
    *text += text->empty() ? LinesOf(own->loaded.bytes()) : PhraseLinesOf(own->loaded.bytes());
  }
  if (text->empty() && !own->refused.empty()) *text = kPlainHead;
  *text += own->refused;
  if (text->empty()) return kRn5Failed;
  *text += kTextEnd;
  return kRn5Ok;
}

// ---- Deleting ----

RN5Status DeleteUserPhrase(const RN5CPPhrase& phrase) {
  if (Dictionaries* own = DictionariesOf(ActiveDatabase())) {
    ImportWaitingTexts(own);  // it may be in there, too
    ForgetRefused(phrase, &own->refused);
  }
  return RN5CPUdbDeletePhrase(&sCPIME.ling, &phrase);
}

// Before anything is typed, the rest of a phrase is offered that begins with the text so far or its last segments.
RN5Status DeleteForetoldPhrase(const RN5CPPhrase& rest) {
  const RN5CPContext& context = sCPIME.ling.context;
  const uint8_t* const end = std::find(context.segments, std::end(context.segments), 0);
  uint32_t length = std::accumulate(context.segments, end, 0u);
  uint16_t text[kCpContextUnits + kCpMaxPhrase];
  std::copy_n(rest.chars, rest.count, std::copy_n(context.units, length, text));
  RN5Status status = kRn5NothingDeleted;
  const uint16_t* phrase = text;
  for (const uint8_t* segment = context.segments; segment != end; ++segment) {
    if (DeleteUserPhrase(PhraseOf(phrase, length + rest.count)) == kRn5Ok) status = kRn5Ok;
    phrase += *segment;
    length -= *segment;
  }
  return status;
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
    // To another edition of the database the same numbers are other characters. The text has all phrases.
    const bool renumbered = own->numberedBy != 0 && own->numberedBy != ActiveDatabaseHash();
    if (renumbered) std::memset(own->user.get(), 0, kUserSize);
    own->numberedBy = 0;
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
  if (ExportUserPhrases(&own->kept) == kRn5Ok) own->numberedBy = ActiveDatabaseHash();
}

// ---- The user's ----

RN5Status PYM_CHN_DelUDBPhrase(uint32_t index) {
  uint32_t count = 0;
  RN5CPUdbGetPhraseCount(&sCPIME.ling, kAllKinds, &count);
  if (count == 0) return kRn5NothingToRemove;
  RN5CPPhrase phrase;
  uint32_t source = 0;
  if (const RN5Status status = RN5CPGetPhrase(&sCPIME.ling, index, &phrase, nullptr, &source)) return status;
  if (source != kCpFromSelection && source != kCpFromUserAdded && source != kCpFromUserPartial) return kRn5Ok;
  const bool foretold = source == kCpFromUserPartial && sCPIME.input.count == 0;
  return foretold ? DeleteForetoldPhrase(phrase) : DeleteUserPhrase(phrase);
}

uint32_t PYM_CHN_InitUdb(int32_t database, Bytes image) {
  Dictionaries* own = DictionariesOf(database);
  if (!own || image.empty()) return 0;
  Free(&own->user);
  own->user = NewBlock(kUserSize);
  own->numberedBy = 0;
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
    d.refused.clear();
  }
}

RN5Status CHN_ExportUdb(int32_t database, const char* path) {
  return SaveFile(typingCalls, path, [=](std::string* text) { return GatherUserPhrases(database, text); });
}

// ---- The maker's ----

RN5Status CHN_MdbAddPhrase(const uint16_t* phrase, uint32_t length, const uint16_t* spelling, uint32_t spellingLength) {
  return AddMakerPhrase(&sCPIME.ling, phrase, length, spelling, spellingLength, kEvenIfKnown);
}

RN5Status CHN_MdbDeletePhrase(const uint16_t* units, uint32_t length) {
  if (!units || length == 0) return kRn5Failed;
  const RN5CPPhrase phrase = PhraseOf(units, length);
  const size_t before = refusedByMaker.size();
  ForgetRefused(phrase, &refusedByMaker);
  if (refusedByMaker.size() != before) CountAsChanged(&sCPIME.ling);  // the file still has it
  return RN5CPMdbDeletePhrase(&sCPIME.ling, &phrase);
}

RN5Status CHN_ResetMdb() {
  if (!currentMaker || !currentMaker->maker) return kRn5NotAttached;
  refusedByMaker.clear();
  const RN5Status status = RN5CPMdbReset(&sCPIME.ling);
  return status == kRn5Ok ? StartChineseInput() : status;
}

RN5Status CHN_ImportMdb(const char* path) {
  Image text;
  LoadMdbFile(path, &text);
  return ImportMakerPhrases(&sCPIME.ling, text.bytes(), &refusedByMaker);
}

RN5Status CHN_ExportMdb(const char* path) {
  return SaveFile(typingCalls, path,
                  [](std::string* text) { return ExportMakerPhrases(&sCPIME.ling, refusedByMaker, text); });
}
