#include "bridge/chinese/phrase_texts.h"

#include <algorithm>
#include <unordered_set>
#include <utility>

#include "engine/core/symbols/unit_text.h"

namespace {

constexpr bool kEvenIfKnown = true;  // the database may have the phrase, too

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

std::string_view LinesOf(Bytes text) {
  const std::string_view all(reinterpret_cast<const char*>(text.data()), text.size());
  return all.substr(0, all.rfind('\n') + 1);
}

std::string_view PhraseLinesOf(Bytes text) {
  const std::string_view lines = LinesOf(text);
  const size_t field = lines.find('\t');
  return field != lines.npos ? lines.substr(lines.rfind('\n', field) + 1) : std::string_view();
}

std::string TextOf(std::string_view phraseLines) { return std::string(kPlainHead).append(phraseLines) + kTextEnd; }

std::string RefusedLines(std::string_view phraseLines, const std::function<bool(std::string_view)>& isRefused) {
  std::unordered_set<std::string_view> seen;
  std::string refused;
  for (size_t end; (end = phraseLines.find('\n')) != phraseLines.npos; phraseLines.remove_prefix(end + 1)) {
    const std::string_view line = phraseLines.substr(0, end + 1);
    if (seen.insert(line).second && isRefused(line)) refused.append(line);
  }
  return refused;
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

bool IsUnchangedSinceAttached(const RN5CPLingInfo* ling) {
  constexpr uint32_t kFirstUpdate = 1;  // makes a dictionary
  return ling->mdb.buffer && RN5_CP_UdbUpdateCounter(ling->mdb) <= kFirstUpdate;
}

// An unchanged dictionary has no phrase that a reset could drop.
void CountAsChanged(RN5CPLingInfo* ling) {
  if (IsUnchangedSinceAttached(ling)) RN5CPMdbReset(ling);
}

RN5Status ExportMakerPhrases(RN5CPLingInfo* ling, std::string_view refused, std::string* text) {
  Image all;
  uint32_t phrases = 0;
  if (const RN5Status status = ExportPhrases(ling, RN5CPMdbGetExportSize, RN5CPMdbExport, &all, &phrases)) {
    return status;
  }
  if (all.size == 0 || IsUnchangedSinceAttached(ling)) return kRn5Ok;
  *text = std::string(LinesOf(all.bytes())).append(refused) + kTextEnd;
  return kRn5Ok;
}

RN5Status ImportMakerPhrases(RN5CPLingInfo* ling, Bytes text, std::string* refused) {
  uint32_t rejected = 0;
  const auto import = [&](Bytes part) {
    uint32_t imported = 0;
    return RN5CPMdbImport(ling, part.data(), static_cast<uint32_t>(part.size()), &imported, &rejected, kEvenIfKnown);
  };
  const RN5Status status = text.empty() ? kRn5Failed : import(text);
  if (status == kRn5DictionaryText || rejected != 0) {
    *refused = RefusedLines(refused->append(PhraseLinesOf(text)), [&](std::string_view line) {
      const std::string one = TextOf(line);
      rejected = 0;
      import(Bytes(one.data(), one.size()));
      return rejected != 0;
    });
  }
  // Attached once more, an empty dictionary begins anew.
  if (status != kRn5Ok && ling->mdb.buffer) RN5CPMdbActivate(ling, nullptr, ling->mdb.buffer, ling->mdb.size);
  return status;
}

void ForgetRefused(const RN5CPPhrase& phrase, std::string* lines) {
  std::string field = "\t";
  for (uint32_t i = 0; i < phrase.count; ++i) {
    uint8_t bytes[3];
    field.append(reinterpret_cast<const char*>(bytes), _RN5_EncodeUtf8(phrase.chars[i], bytes));
  }
  field += '\t';
  for (size_t at; (at = lines->find(field)) != lines->npos;) {
    const size_t start = lines->rfind('\n', at) + 1;
    lines->erase(start, lines->find('\n', at) + 1 - start);
  }
}
