// Dictionaries as text: how phrases move to another phone, and from one database to another.
//
//   01                                    format
//   PYM LDB T0A.01 ...                    the database that gave the spellings
//   PYM V09.07.02.00 ...                  this engine
//   AP3C<TAB>你好<TAB>ni.hao<TAB>          one line for each phrase, see the tables below
//   E                                     no line end
//
// A phrase is kept by its spelling, not by its ids, which differ from database to database.
#include <algorithm>
#include <cstring>
#include <initializer_list>

#include "base/bytes.h"
#include "engine/chinese/database/chars.h"
#include "engine/chinese/database/ldb.h"
#include "engine/chinese/database/pids.h"
#include "engine/chinese/dictionaries/dictionary.h"
#include "engine/chinese/dictionaries/edit.h"
#include "engine/chinese/spelling/spell.h"
#include "engine/core/buffer/code_version.h"
#include "engine/core/symbols/unit_text.h"

namespace {

// An import takes back the first three only: SourceOfType gives 0 for C, and the line counts as
// rejected.
constexpr char kTypes[] = {'R', 'A', 'U', 'C'};  // by RN5CPEntryType
constexpr char kPinyinKind = 'P';
constexpr char kBopomofoKind = 'B';
constexpr char kStrokeKind = 'S';
constexpr uint8_t kEnd = 'E';
constexpr uint32_t kFormat = 1;
constexpr uint32_t kVersionUnits = 100;
constexpr uint32_t kFrequencyDigits = 4;
constexpr uint32_t kMaxOrders = 8;  // in which people write a character

// ---- Writing ----

// Part of an export: the longest is a version.
struct Piece {
  // A 16-bit character takes up to 3 bytes in UTF-8, so 100 of them and a line end need 301. The
  // adders below rely on that: every line has to stay within it.
  uint8_t bytes[3 * kVersionUnits + 1];
  uint32_t size = 0;

  Piece& add(char c) {
    bytes[size++] = static_cast<uint8_t>(c);
    return *this;
  }
  Piece& unit(uint16_t unit) {
    size += _RN5_EncodeUtf8(unit, bytes + size);
    return *this;
  }
  Piece& hex(uint32_t byte) {
    uint16_t digits[2];
    _RN5_ByteToHexText(static_cast<uint8_t>(byte), digits);
    return unit(digits[0]).unit(digits[1]);
  }
};

// A version that can't be had still gives an empty line, because ReadHead skips two lines whatever
// they hold.
Piece VersionLine(RN5Status status, const uint16_t* text, uint16_t length) {
  Piece line;
  for (uint32_t i = 0; status == kRn5Ok && i < std::min<uint32_t>(length, kVersionUnits); ++i) line.unit(text[i]);
  return line.add('\n');
}

// Syllables without marks, a dot between them.
void AddSpelling(const RN5CPLingInfo* ling, const RN5CPDictionaryEntry& entry, Piece* line) {
  for (uint32_t i = 0; i < entry.count; ++i) {
    uint8_t codes[8];
    const uint32_t length = RN5_CP_PidToNativeSyllable(ling, 0, entry.ids[i], codes);
    if (i != 0) line->add('.');
    for (uint32_t c = 0; c < length; ++c) {
      const bool pinyin = IsPinyinStart(codes[c]) || IsPinyinInside(codes[c]);
      // Bit 0x20 makes a capital small: N, 0x4E, becomes n, 0x6E. For bopomofo the low six bits
      // count from the first symbol and bit 0x40, the mark of a start, is dropped. Either way the
      // start is lost, so only the dot separates syllables.
      line->unit(static_cast<uint16_t>(pinyin ? codes[c] | 0x20 : kCpBopomofoSymbol + (codes[c] & 0x3F)));
    }
  }
}

Piece EntryLine(const RN5CPLingInfo* ling, const RN5CPDictionaryEntry& entry, bool strokes) {
  Piece line;
  line.add(kTypes[entry.type]);
  line.add(strokes ? kStrokeKind : PhoneticIdKind(ling) == kCpBopomofoIds ? kBopomofoKind : kPinyinKind);
  // 60 is written as 3C, 300 as 012C. ReadLine takes no more than kFrequencyDigits.
  if (entry.frequency >= 0x100) line.hex(entry.frequency >> 8);
  line.hex(entry.frequency & 0xFF).add('\t');
  uint16_t chars[kCpMaxDictPhrase];
  RN5_CP_IdsToChars(ling, 0, entry.ids, entry.count, strokes, chars);
  for (uint32_t i = 0; i < entry.count; ++i) line.unit(chars[i]);
  line.add('\t');
  if (!strokes) AddSpelling(ling, entry, &line);
  // Reader::field ends at a tab, so the spelling needs one behind it even when empty, as it is for
  // strokes.
  return line.add('\t').add('\n');
}

// Hands every piece of an export to `write`, in order, until that returns false: first those of the head, then the
// lines of the entries behind the first `skip` ones.
template <typename Write>
void ForEachPiece(RN5CPLingInfo* ling, const RN5CPUdbInfo& dictionary, uint32_t skip, const Write& write) {
  uint16_t text[kVersionUnits];
  uint16_t length = 0;
  // The flag is false for the three pieces of the head and true for entries, which lets Export
  // tell a buffer that is too small from one that is full.
  if (!write(Piece().hex(kFormat).add('\n'), false)) return;
  const RN5Status database = RN5CPLdbGetVersion(ling, 0, text, kVersionUnits, &length);
  if (!write(VersionLine(database, text, length), false)) return;
  const RN5Status engine = RN5GetCodeVersion(text, kVersionUnits, &length);
  if (!write(VersionLine(engine, text, length), false)) return;
  for (uint32_t zone = 0; zone < kCpDictionaryZones; ++zone) {
    const bool strokes = zone >= kCpPhoneticZones;
    RN5CPDictionaryZone phrases(dictionary, zone);
    for (RN5CPDictionaryEntry entry; phrases.next(&entry);) {
      // Components are part of the input, not of anybody's words.
      if (strokes && entry.type == kCpEntryKnown && entry.count == 1 &&
          RN5_CP_IsComponentStrokeId(ling, 0, entry.ids[0])) {
        continue;
      }
      // Components that were left out aren't counted, so skip and Export's written count the same
      // entries: after skipping 10 and writing 40, the next call skips 50.
      if (skip != 0) {
        --skip;
      } else if (!write(EntryLine(ling, entry, strokes), true)) {
        return;
      }
    }
  }
}

// Writes whole pieces only. When an entry no longer fits, the text is closed with its end mark and
// the status is kRn5Ok: it can be imported as it is, and the caller goes on with skip raised by
// written.
RN5Status Export(RN5CPLingInfo* ling, const RN5CPUdbInfo& dictionary, uint8_t* buffer, uint32_t size, uint32_t skip,
                 uint32_t* written) {
  if (!IsReady(ling)) return kRn5NotInitialised;
  if (buffer == nullptr || size == 0 || written == nullptr) return kRn5OutOfRange;
  if (dictionary.buffer == nullptr) return kRn5NotAttached;
  *written = 0;
  uint32_t at = 0;
  bool headFits = true;
  ForEachPiece(ling, dictionary, skip, [&](const Piece& piece, bool isEntry) {
    // The end mark must fit, too.
    if (piece.size >= size - at) {
      headFits = isEntry;
      return false;
    }
    RN5_CP_WriteBytes(ling, dictionary, buffer + at, piece.bytes, piece.size);
    at += piece.size;
    *written += isEntry;
    return true;
  });
  if (!headFits) return kRn5BufferTooSmall;
  RN5_CP_WriteBytes(ling, dictionary, buffer + at, &kEnd, 1);
  return kRn5Ok;
}

// Starts at 1 for the end mark. A buffer of exactly this size takes the whole text, as one byte is
// then left behind the last piece.
RN5Status GetExportSize(RN5CPLingInfo* ling, const RN5CPUdbInfo& dictionary, uint32_t* size) {
  if (!IsReady(ling)) return kRn5NotInitialised;
  if (size == nullptr) return kRn5OutOfRange;
  if (dictionary.buffer == nullptr) return kRn5NotAttached;
  *size = 1;
  ForEachPiece(ling, dictionary, 0, [&](const Piece& piece, bool) {
    *size += piece.size;
    return true;
  });
  return kRn5Ok;
}

// ---- Reading ----

// Reads a text character by character. What breaks off or isn't a character of 16 bits ends it.
struct Reader {
  const uint8_t* at;
  const uint8_t* end;

  bool byte(uint8_t* value) {
    if (at == end) return false;
    *value = *at++;
    return true;
  }
  // A 0 from the decoder is a failure unless the text itself has a zero byte there, so that byte
  // is looked at first.
  bool unit(uint16_t* value) {
    if (at == end) return false;
    const bool isZero = *at == 0;
    const uint32_t length = _RN5_DecodeUtf8(at, end, value);
    if (length == 0 || (*value == 0 && !isZero)) return false;
    at += length;
    return true;
  }
  // The characters up to a tab, which is skipped. False when there are more than `capacity`.
  bool field(uint16_t* units, uint32_t capacity, uint32_t* count) {
    uint16_t next = 0;
    for (*count = 0; unit(&next); units[(*count)++] = next) {
      if (next == '\t') return true;
      if (*count == capacity) return false;
    }
    return false;
  }
  bool skipLine() {
    at = std::find(at, end, uint8_t{'\n'});
    return at != end && *at++ == '\n';
  }
};

// Takes capitals only. 3C goes from 3 to 3 << 4 | 12 = 60, and no digits at all give 0. The
// callers pass at most four digits, so nothing overflows.
bool FromHex(const uint16_t* digits, uint32_t count, uint32_t* value) {
  *value = 0;
  for (uint32_t i = 0; i < count; ++i) {
    const uint32_t digit = digits[i];
    if (!(digit >= '0' && digit <= '9') && !(digit >= 'A' && digit <= 'F')) return false;
    *value = *value << 4 | (digit <= '9' ? digit - '0' : digit - 'A' + 10);
  }
  return true;
}

// The format may have one or two digits, so 1 reads like 01. The versions are skipped unread:
// which database or engine wrote the text doesn't matter.
bool ReadHead(Reader* text) {
  uint16_t digits[2];
  uint32_t count = 0;
  uint8_t next = 0;
  while (text->byte(&next) && next != '\n') {
    if (count == 2) return false;
    digits[count++] = next;
  }
  uint32_t format = 0;
  return next == '\n' && FromHex(digits, count, &format) && format == kFormat && text->skipLine() && text->skipLine();
}

// Import uses one object for all lines. ReadLine sets everything but the type, and only when it
// succeeds are all fields those of the present line.
struct Line {
  uint8_t type;
  uint8_t kind;
  uint32_t frequency;
  uint16_t phrase[kCpMaxDictPhrase];
  uint32_t length;
  uint16_t spell[kCpMaxSpell];
  uint32_t spellLength;
};

// The rest of a line, behind its type. False when it isn't one.
bool ReadLine(Reader* text, Line* line) {
  uint16_t digits[kFrequencyDigits];
  uint32_t digitCount = 0;
  uint8_t lineEnd = 0;
  return text->byte(&line->kind) && text->field(digits, kFrequencyDigits, &digitCount) &&
         FromHex(digits, digitCount, &line->frequency) && text->field(line->phrase, kCpMaxDictPhrase, &line->length) &&
         text->field(line->spell, kCpMaxSpell, &line->spellLength) && text->byte(&lineEnd) && lineEnd == '\n';
}

// ---- Taking entries over ----

// The source that gives an entry of this type; 0 for any other letter.
uint32_t SourceOfType(uint8_t type) {
  return type == 'R' ? kCpFromUser : type == 'A' ? kCpFromSelection : type == 'U' ? kCpFromUserAdded : 0;
}

bool IsPinyinLetter(uint16_t unit) { return IsPinyinStart(unit) || IsPinyinInside(unit); }

// The readings that a spelling gives the characters. Every syllable is one of its character's.
bool ToPids(RN5CPLingInfo* ling, const Line& line, uint16_t* pids) {
  if (line.spellLength == 0) return false;
  const bool bopomofo = BopomofoCode(line.spell[0]) != 0;
  const uint32_t most = bopomofo ? kCpBopomofoSyllable : kCpPinyinSyllable;
  uint32_t syllables = 0;
  for (uint32_t i = 0; i < line.spellLength;) {
    uint8_t codes[kCpPinyinSyllable];
    uint32_t count = 0;
    // A capital starts a syllable, as a dot does.
    for (; i < line.spellLength && line.spell[i] != '.'; ++i) {
      const uint16_t unit = line.spell[i];
      if (!(bopomofo ? BopomofoCode(unit) != 0 : IsPinyinLetter(unit))) return false;
      // With count at 0 the letter opens this syllable. Later it belongs to the next one, so i
      // stays on it for the next round: NiHao splits as ni.hao does.
      if (count != 0 && (IsPinyinStart(unit) || unit >= kCpBopomofoStartSymbol)) break;
      if (count == most) return false;
      codes[count++] = RN5_CP_ExternalSpellCodeToInternal(ling, unit);
    }
    // An empty syllable comes from a dot at the front or from two in a row. The other test keeps
    // phrase and pids from being indexed past the characters of the line.
    if (count == 0 || syllables == line.length) return false;
    // Puts back the mark of a start that AddSpelling takes off: n becomes N again.
    codes[0] = static_cast<uint8_t>(bopomofo ? codes[0] | 0x40 : codes[0] & ~0x20);
    pids[syllables] = RN5_CP_SyllableToPidOfChar(ling, 0, line.phrase[syllables], codes, count);
    if (pids[syllables++] == kCpNoPid) return false;
    if (i < line.spellLength && line.spell[i] == '.') ++i;
  }
  return syllables == line.length;
}

// A text doesn't say in which order the characters were written: a phrase that is there keeps its own.
bool ToStrokeIds(RN5CPLingInfo* ling, const RN5CPUdbInfo& dictionary, const Line& line, uint16_t* ids) {
  const RN5CPCharPids& readings = RN5_CP_CharToPids(ling, 0, line.phrase[0]);
  if (readings.count == 0) return false;
  uint16_t orders[kMaxOrders];
  const uint32_t count = RN5_CP_LookupID(ling, orders, readings.pids[0], 0, kMaxOrders, kCpPidToStroke);
  for (uint32_t i = 0; i < count; ++i) {
    RN5CPDictionaryZone phrases(dictionary, RN5_CP_DictionaryZoneOf(ling, orders[i], true));
    for (RN5CPDictionaryEntry entry; phrases.next(&entry);) {
      if (entry.count != line.length || entry.ids[0] != orders[i]) continue;
      uint16_t chars[kCpMaxDictPhrase];
      RN5_CP_IdsToChars(ling, 0, entry.ids, entry.count, true, chars);
      if (!std::equal(chars, chars + entry.count, line.phrase)) continue;
      std::copy_n(entry.ids, entry.count, ids);
      return true;
    }
  }
  return RN5_CP_CharsToStrokeIds(ling, 0, line.phrase, line.length, ids);
}

bool TakeOver(RN5CPLingInfo* ling, RN5CPUdbInfo* dictionary, const Line& line, bool force) {
  const uint32_t source = SourceOfType(line.type);
  if (source == 0 || line.length == 0) return false;
  uint16_t ids[kCpMaxDictPhrase];
  if (line.kind == kStrokeKind) {
    return line.spellLength == 0 && ToStrokeIds(ling, *dictionary, line, ids) &&
           RN5_CP_UdbUsePhrase(ling, dictionary, ids, line.length, kCpStrokeIds, source, line.frequency, force);
  }
  return (line.kind == kPinyinKind || line.kind == kBopomofoKind) && ToPids(ling, line, ids) &&
         RN5_CP_UdbUsePhrase(ling, dictionary, ids, line.length, PhoneticIdKind(ling), source, line.frequency, force);
}

// Lines are taken over one by one as they are read. A broken line ends the import with
// kRn5DictionaryText, but what came before it stays in the dictionary and in the counts. A text
// without its end mark ends the same way.
RN5Status Import(RN5CPLingInfo* ling, RN5CPUdbInfo* dictionary, const uint8_t* bytes, uint32_t length,
                 uint32_t* imported, uint32_t* rejected, bool force) {
  if (!IsReady(ling)) return kRn5NotInitialised;
  if (bytes == nullptr || length == 0 || imported == nullptr || rejected == nullptr) return kRn5OutOfRange;
  if (dictionary->buffer == nullptr) return kRn5NotAttached;
  *imported = *rejected = 0;
  Reader text = {bytes, bytes + length};
  if (!ReadHead(&text)) return kRn5DictionaryText;
  bool full = false;
  for (Line line; text.byte(&line.type);) {
    if (line.type == kEnd) return full ? kRn5DictionaryFull : kRn5Ok;
    if (!ReadLine(&text, &line)) return kRn5DictionaryText;
    // Has to come before TakeOver, which may use up free bytes. An entry needs its head and 2
    // bytes for each id, and one that would leave nothing free counts as full, too. The flag
    // changes the final status only: later lines are still tried. The address tells the
    // dictionaries apart, so callers must pass the member itself.
    full |= dictionary == &ling->mdb && kCpEntryHead + 2 * line.length >= HeadOf(*dictionary).freeBytes;
    ++*(TakeOver(ling, dictionary, line, force) ? imported : rejected);
  }
  return kRn5DictionaryText;
}

}  // namespace

RN5Status RN5CPUdbExport(RN5CPLingInfo* ling, uint8_t* buffer, uint32_t size, uint32_t skip, uint32_t* written) {
  return Export(ling, ling->udb, buffer, size, skip, written);
}

RN5Status RN5CPMdbExport(RN5CPLingInfo* ling, uint8_t* buffer, uint32_t size, uint32_t skip, uint32_t* written) {
  return Export(ling, ling->mdb, buffer, size, skip, written);
}

RN5Status RN5CPUdbGetExportSize(RN5CPLingInfo* ling, uint32_t* size) { return GetExportSize(ling, ling->udb, size); }
RN5Status RN5CPMdbGetExportSize(RN5CPLingInfo* ling, uint32_t* size) { return GetExportSize(ling, ling->mdb, size); }

RN5Status RN5CPUdbImport(RN5CPLingInfo* ling, const uint8_t* text, uint32_t length, uint32_t* imported,
                         uint32_t* rejected) {
  return Import(ling, &ling->udb, text, length, imported, rejected, false);
}

RN5Status RN5CPMdbImport(RN5CPLingInfo* ling, const uint8_t* text, uint32_t length, uint32_t* imported,
                         uint32_t* rejected, bool force) {
  return Import(ling, &ling->mdb, text, length, imported, rejected, force);
}
