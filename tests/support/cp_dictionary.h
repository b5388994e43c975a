// Dictionaries in a buffer of the test's, and what is in them.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/chinese/database/chars.h"
#include "engine/chinese/dictionaries/dictionary.h"
#include "engine/chinese/dictionaries/edit.h"
#include "tests/support/cp_engine.h"

using DictionaryBuffer = std::vector<uint8_t>;

inline RN5CPPhrase Phrase(const std::u16string& text) {
  RN5CPPhrase phrase = {};
  std::copy(text.begin(), text.end(), phrase.chars);
  phrase.count = static_cast<uint8_t>(text.size());
  return phrase;
}

inline RN5CPExternalSpell ExternalSpell(const std::u16string& text) {
  RN5CPExternalSpell spell = {};
  std::copy(text.begin(), text.end(), spell.symbols);
  spell.count = static_cast<uint8_t>(text.size());
  return spell;
}

// Phrases by their characters: a letter for the type, then the frequency. Those kept by strokes have a "/" in front.
inline std::map<std::u16string, std::string> Entries(const RN5CPLingInfo* ling, const RN5CPUdbInfo& dictionary) {
  std::map<std::u16string, std::string> entries;
  for (uint32_t zone = 0; zone < kCpDictionaryZones; ++zone) {
    RN5CPDictionaryZone phrases(dictionary, zone);
    for (RN5CPDictionaryEntry entry; phrases.next(&entry);) {
      const bool strokes = zone >= kCpPhoneticZones;
      uint16_t chars[kCpMaxDictPhrase];
      RN5_CP_IdsToChars(ling, 0, entry.ids, entry.count, strokes, chars);
      entries[(strokes ? u"/" : u"") + std::u16string(chars, chars + entry.count)] +=
          "RAUC"[entry.type] + std::to_string(entry.frequency);
    }
  }
  return entries;
}
inline std::string EntryOf(CpEngine& engine, const std::u16string& text) {
  return Entries(engine.ling(), engine.ling()->udb)[text];
}

// Uses a phrase as a commit does, by the first reading of each character.
inline bool Use(CpEngine& engine, const std::u16string& text, uint32_t source = kCpFromSelection,
                uint32_t frequency = 0) {
  RN5CPLingInfo* ling = engine.ling();
  uint16_t ids[kCpMaxPhrase];
  const RN5CPPhrase phrase = Phrase(text);
  RN5_CP_CharsToFirstIds(ling, 0, phrase.chars, phrase.count, ids);
  return RN5_CP_UdbUsePhrase(ling, &ling->udb, ids, phrase.count, PhoneticIdKind(ling), source, frequency, false);
}
