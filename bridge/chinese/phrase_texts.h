// Phrases on their way into a Chinese engine's dictionaries and out of them: for the input method's engine and for the
// converter's.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

#include "base/bytes.h"
#include "bridge/files/files.h"
#include "engine/chinese/dictionaries/dictionary.h"

// What is too long for a record is cut.
RN5CPPhrase PhraseOf(const uint16_t* units, uint32_t length);

// `force` adds a phrase with its spelling although the database has it. With a spelling that doesn't fit, the phrase is
// added under its usual one.
RN5Status AddMakerPhrase(RN5CPLingInfo* ling, const uint16_t* phrase, uint32_t length, const uint16_t* spelling,
                         uint32_t spellingLength, bool force);

// ---- Texts: three lines of head, a line for each phrase, an end mark ----

constexpr const char* kPlainHead = "01\n\n\n";  // without the versions, which nobody needs
constexpr char kTextEnd = 'E';

// Without what was cut off behind the last line, and without the end mark.
std::string_view LinesOf(Bytes text);
// They alone have fields, so they are found behind any head, also a damaged one.
std::string_view PhraseLinesOf(Bytes text);
std::string TextOf(std::string_view phraseLines);
// Hands over the lines one by one, each of them once, and returns those for which the answer is true.
std::string RefusedLines(std::string_view phraseLines, const std::function<bool(std::string_view)>& isRefused);

using SizeQuery = decltype(RN5CPUdbGetExportSize);
using Export = decltype(RN5CPUdbExport);
// A dictionary as text. It stays empty when there is no dictionary.
RN5Status ExportPhrases(RN5CPLingInfo* ling, SizeQuery getSize, Export write, Image* text, uint32_t* phrases);
// The maker's dictionary counts as changed when a phrase was stored or deleted, and after a reset.
bool IsUnchangedSinceAttached(const RN5CPLingInfo* ling);
void CountAsChanged(RN5CPLingInfo* ling);
// The maker's phrases as a file has them. A dictionary that was emptied gives a text without phrases, one that is
// unchanged gives none: the old file may still have to fill it. The refused lines go with the phrases.
RN5Status ExportMakerPhrases(RN5CPLingInfo* ling, std::string_view refused, std::string* text);
// Takes all phrases that can be read. Without a text, or with one that gives none, a dictionary that is empty counts as
// unchanged. Lines that the engine refuses, as the database lacks their characters, are added to those refused
// before. The status is that of the whole text.
RN5Status ImportMakerPhrases(RN5CPLingInfo* ling, Bytes text, std::string* refused);
// A deleted phrase must not come back from a line that was refused.
void ForgetRefused(const RN5CPPhrase& phrase, std::string* lines);
