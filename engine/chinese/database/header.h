// The head of a Chinese language database, as it lies in the file.
//
// Heads have grown: a field exists when the head says that it is longer than the field's offset, else it counts as 0.
// The builders and the tools that write databases use this table too.
//
// Two tables rely on numbers that are kept elsewhere:
//   - the characters of readings begin with the code of the first punctuation mark (u16), from which the smart
//     punctuation counts;
//   - the lists of common characters begin with their count (u16).
#pragma once

#include <algorithm>
#include <cstddef>
#include <cstring>

#include "base/bytes.h"

constexpr uint8_t kCpDatabaseType = 10;
constexpr uint16_t kCpDatabaseLayout = 6;
constexpr uint16_t kCpDatabaseMagic = 0x754E;
constexpr uint8_t kCpDatabaseFormat = 2;

struct CpLdbHeader {
  uint8_t reserved[32];
  uint8_t typeMinor;
  uint8_t type;  // 0 for an empty image
  Be16 layout;
  Be16 magic;
  Be16 checksum;   // over all other bytes; never 0
  Le16 ldbNumber;  // the one number that begins with its low byte
  uint8_t version[4];
  uint8_t format;
  uint8_t formatDetail;
  Be16 length;  // of this head
  Be32 bopomofo;
  Be32 pinyin;
  Be32 phrase;
  Be32 stroke;
  Be32 pidToStroke;
  Be32 strokeToPid;
  Be32 pidToChar;
  Be32 pidsByChar;
  Be32 frequency;
  Be32 commonInContext;
  Be32 commonAlone;
  Be32 smartPunct;
  Be32 names;
  uint8_t alternatePids;
  Be16 rarePids;
  Be32 segmentation;
  Be32 cangjie;
  Be32 variants;
  Be16 categoryId;
  Be16 categoryVersion;
  Be32 nlm;
  Be32 bilingual;
};
static_assert(sizeof(CpLdbHeader) == 129 && alignof(CpLdbHeader) == 1);

// The head of an image as it counts.
inline CpLdbHeader ReadCpLdbHeader(Bytes image) {
  CpLdbHeader header = {};
  if (!image.empty()) std::memcpy(&header, image.data(), std::min(image.size(), sizeof(header)));
  const auto gate = [&](auto& field) {
    const size_t at = static_cast<size_t>(reinterpret_cast<uint8_t*>(&field) - reinterpret_cast<uint8_t*>(&header));
    if (header.length <= at) field = 0;
  };
  for (Be32* field : {&header.commonInContext, &header.commonAlone, &header.smartPunct, &header.names,
                      &header.segmentation, &header.cangjie, &header.variants, &header.nlm, &header.bilingual}) {
    gate(*field);
  }
  gate(header.categoryId);
  gate(header.categoryVersion);
  return header;
}
