// Names the keyboards in use: the version text that a caller shows or compares.
#include "engine/core/keyboards/keyboard.h"
#include "engine/core/symbols/unit_text.h"

namespace {

constexpr uint32_t kMinCapacity = 100;

// Appends a text in which "aa" stands for the version's first byte in hexadecimal, "bb" for its second, and so on.
void Append(const char* pattern, const RN5KDBVersion& version, uint16_t* text, uint32_t* count) {
  const uint8_t bytes[] = {version.typeMajor,   version.typeMinor,   version.primaryId,  version.secondaryId,
                           version.symbolClass, version.layoutMajor, version.layoutMinor};
  for (; *pattern; ++pattern) {
    if (*pattern >= 'a' && *pattern <= 'g') {
      _RN5_ByteToHexText(bytes[*pattern - 'a'], text + *count);
      *count += 2;
      ++pattern;
    } else {
      text[(*count)++] = static_cast<uint8_t>(*pattern);
    }
  }
}

}  // namespace

RN5Status RN5KDB_GetKdbVersion(RN5KDBInfo* kdb, uint16_t* text, uint32_t capacity, uint32_t* count) {
  RN5Status status = _RN5KDB_BasicCheck(kdb, true);
  if (status != kRn5Ok) return status;
  if (!text || !count) return kRn5NullArgument;
  if (capacity < kMinCapacity) return kRn5TextBufferTooSmall;

  const uint32_t previousNumber = kdb->currentPage->number;
  const uint16_t previousPage = kdb->currentPage->page;
  *count = 0;
  status = _RN5KDB_ReadPage(kdb, kdb->primaryNumber, kdb->primaryPage, nullptr);
  if (status == kRn5Ok) Append("PYM KDB Taa.bb Lcc.dd.ee Vff.gg", kdb->currentPage->version, text, count);
  if (status == kRn5Ok && HasSecondaryKeyboard(kdb)) {
    status = _RN5KDB_ReadPage(kdb, kdb->secondaryNumber, kdb->secondaryPage, nullptr);
    if (status == kRn5Ok) Append(" Taa.bb Lcc.dd.ee Vff.gg", kdb->currentPage->version, text, count);
  }
  const RN5Status restored = _RN5KDB_ReadPage(kdb, previousNumber, previousPage, nullptr);
  return status != kRn5Ok ? status : restored;
}
