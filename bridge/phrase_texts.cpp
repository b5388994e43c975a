#include "bridge/phrase_texts.h"

#include <algorithm>
#include <utility>

namespace {

constexpr bool kEvenIfKnown = true;   // the database may have the phrase, too
constexpr uint32_t kFirstUpdate = 1;  // makes a dictionary

}  // namespace

RN5CPPhrase PhraseOf(const uint16_t* units, uint32_t length) {
  RN5CPPhrase phrase = {};
  phrase.count = static_cast<uint8_t>(std::min(length, kCpMaxPhrase));
  std::copy_n(units, phrase.count, phrase.chars);
  return phrase;
}

RN5Status AddMakerPhrase(RN5CPLingInfo* ling, const uint16_t* units, uint32_t length, const uint16_t* spelling,
                         uint32_t spellingLength, bool force) {
  if (!units || length == 0) return kRn5Failed;
  const RN5CPPhrase phrase = PhraseOf(units, length);
  if (!spelling || spellingLength == 0) return RN5CPMdbAddPhrase(ling, &phrase, nullptr, kEvenIfKnown);
  RN5CPExternalSpell spell = {};
  spell.count = static_cast<uint8_t>(std::min(spellingLength, kCpMaxSpell));
  std::copy_n(spelling, spell.count, spell.symbols);
  const RN5Status status = RN5CPMdbAddPhrase(ling, &phrase, &spell, force);
  return status == kRn5OutOfRange ? RN5CPMdbAddPhrase(ling, &phrase, nullptr, force) : status;
}

RN5Status ExportPhrases(RN5CPLingInfo* ling, SizeQuery getSize, Export write, Image* text, uint32_t* phrases) {
  uint32_t size = 0;
  if (const RN5Status status = getSize(ling, &size)) return status;
  if (size == 0) return kRn5Ok;
  HeapBlock block = NewBlock(size);
  if (!block) return kRn5Failed;
  const RN5Status status = write(ling, block.get(), size, 0, phrases);
  if (status == kRn5Ok) *text = {std::move(block), size};
  return status;
}

RN5Status ExportMakerPhrases(RN5CPLingInfo* ling, const char* path) {
  if (!path) return kRn5Failed;
  Image text;
  uint32_t phrases = 0;
  if (const RN5Status status = ExportPhrases(ling, RN5CPMdbGetExportSize, RN5CPMdbExport, &text, &phrases)) {
    return status;
  }
  const bool neverFilled = phrases == 0 && RN5_CP_UdbUpdateCounter(ling->mdb) <= kFirstUpdate;
  return neverFilled || WriteFile(path, text.bytes()) ? kRn5Ok : kRn5Failed;
}

RN5Status ImportMakerPhrases(RN5CPLingInfo* ling, Bytes text) {
  uint32_t imported = 0;
  uint32_t rejected = 0;
  return RN5CPMdbImport(ling, text.data(), static_cast<uint32_t>(text.size()), &imported, &rejected, kEvenIfKnown);
}
