// Selects keyboards, pages and modes.
#include "engine/core/keyboards/keyboard.h"

#include <cstring>

#include "engine/core/buffer/input_symbols.h"

namespace {

struct Selection {
  uint32_t primaryNumber;
  uint16_t primaryPage;
  uint32_t secondaryNumber;
  uint16_t secondaryPage;
};

Selection Current(const RN5KDBInfo* kdb) {
  return {kdb->primaryNumber, kdb->primaryPage, kdb->secondaryNumber, kdb->secondaryPage};
}

void Store(RN5KDBInfo* kdb, const Selection& selection) {
  kdb->primaryNumber = selection.primaryNumber;
  kdb->primaryPage = selection.primaryPage;
  kdb->secondaryNumber = selection.secondaryNumber;
  kdb->secondaryPage = selection.secondaryPage;
}

// Reads the secondary page beside the primary one, which is current, and checks that a key of one is the same key
// of the other.
RN5Status ReadSecondary(RN5KDBInfo* kdb, const Selection& wanted) {
  const uint32_t primaryHash = _RN5KDB_LayoutHash(kdb, false);
  const uint32_t primaryKeys = kdb->currentPage->keyCount;
  uint32_t keys = 0;
  const RN5Status status = _RN5KDB_ReadPage(kdb, wanted.secondaryNumber, wanted.secondaryPage, &keys);
  if (status != kRn5Ok) return status;
  return keys == primaryKeys && _RN5KDB_LayoutHash(kdb, false) == primaryHash ? kRn5Ok : kRn5KeyboardsDisagree;
}

RN5Status Select(RN5KDBInfo* kdb, const Selection& wanted) {
  const Selection previous = Current(kdb);
  Store(kdb, wanted);
  const bool hasSecondary = HasSecondaryKeyboard(kdb);
  if (wanted.secondaryPage != 0 && !hasSecondary) {
    Store(kdb, previous);
    return kRn5NoSecondaryKeyboard;
  }
  kdb->mode &= ~uint32_t{kModeMultitapPending};
  kdb->currentPageValid = 0;
  RN5Status status = _RN5KDB_ReadPage(kdb, wanted.primaryNumber, wanted.primaryPage, nullptr);
  if (status != kRn5Ok || !hasSecondary) return status;

  status = ReadSecondary(kdb, wanted);
  if (status != kRn5Ok) Store(kdb, previous);
  // Both pages of a mismatch are sound, but neither belongs to what is selected again. Questions about "the"
  // keyboard mean the primary one.
  if (status == kRn5KeyboardsDisagree) _RN5KDB_ReadPage(kdb, previous.primaryNumber, previous.primaryPage, nullptr);
  if (status == kRn5Ok) status = _RN5KDB_ReadPage(kdb, wanted.primaryNumber, wanted.primaryPage, nullptr);
  return status;
}

RN5Status SelectInMode(RN5KDBInfo* kdb, uint16_t primaryPage, uint16_t secondaryPage, uint32_t on, uint32_t off) {
  const RN5Status status = RN5KDB_SetPageNum(kdb, primaryPage, secondaryPage);
  if (status == kRn5Ok) kdb->mode = (kdb->mode & ~off) | on;
  return status;
}

uint32_t PageCountOf(const RN5KDBInfo* kdb, uint32_t number, uint16_t page) {
  for (const RN5KDBPage& slot : kdb->slots) {
    if (slot.loaded && slot.number == number && slot.page == page) return slot.pageCount;
  }
  return kdb->lastReadPageCount;
}

}  // namespace

RN5Status _RN5KDB_ResetPagesForLocale(RN5KDBInfo* kdb, bool reload) {
  for (RN5KDBPage& slot : kdb->slots) slot.loaded = 0;
  kdb->currentPageValid = 0;
  return reload ? Select(kdb, Current(kdb)) : kRn5Ok;
}

RN5Status _RN5KDB_BasicCheck(RN5KDBInfo* kdb, bool testPage) {
  if (!kdb) return kRn5NullArgument;
  if (kdb->marker != kRn5InitMarker) return kRn5NotInitialised;
  if (kdb->loading) return kRn5LoadInProgress;
  if (testPage && kdb->pageMarker != kRn5InitMarker) return kRn5PageNotValidated;
  const RN5Status status = _RN5_WordSymbBasicCheck(kdb->buffer);
  if (status != kRn5Ok) return status;
  if (kdb->buffer->localeSet && kdb->buffer->locale != kdb->cachedLocale) {
    kdb->cachedLocale = kdb->buffer->locale;
    _RN5KDB_ResetPagesForLocale(kdb, testPage);
  }
  return kRn5Ok;
}

RN5Status _RN5KDB_LoadCheck(const RN5KDBInfo* kdb) {
  if (!kdb) return kRn5NullArgument;
  if (kdb->marker != kRn5InitMarker) return kRn5NotInitialised;
  return kdb->loading ? kRn5Ok : kRn5NoLoadInProgress;
}

RN5Status RN5KDB_Init(RN5KDBInfo* kdb, RN5WordSymbInfo* buffer, uint32_t primaryNumber, uint16_t primaryPage,
                      uint32_t secondaryNumber, uint16_t secondaryPage, RN5KDBReadCallback read,
                      RN5KDBRequestCallback request, void* callerData) {
  if (!kdb || !buffer || !read) return kRn5NullArgument;
  std::memset(kdb, 0, sizeof *kdb);
  const RN5Status bufferStatus = _RN5_WordSymbInitInfo(buffer);
  if (bufferStatus != kRn5Ok) return bufferStatus;
  if (buffer->localeSet) kdb->cachedLocale = buffer->locale;
  kdb->buffer = buffer;
  kdb->read = read;
  kdb->request = request;
  kdb->callerData = callerData;
  kdb->marker = kRn5InitMarker;
  kdb->currentPage = kdb->lastSlot = kdb->slots;
  kdb->lastTapX = kdb->lastTapY = kNoTap;
  kdb->mode = kModeAmbiguous;
  const RN5Status status = RN5KDB_SetKdbNum(kdb, primaryNumber, primaryPage, secondaryNumber, secondaryPage);
  if (status != kRn5Ok) kdb->mode = 0;
  return status;
}

RN5Status RN5KDB_SetKdbNum(RN5KDBInfo* kdb, uint32_t primaryNumber, uint16_t primaryPage, uint32_t secondaryNumber,
                           uint16_t secondaryPage) {
  const RN5Status status = _RN5KDB_BasicCheck(kdb, false);
  if (status != kRn5Ok) return status;
  return Select(kdb, {primaryNumber, primaryPage, secondaryNumber, secondaryPage});
}

RN5Status RN5KDB_SetPageNum(RN5KDBInfo* kdb, uint16_t primaryPage, uint16_t secondaryPage) {
  const RN5Status status = _RN5KDB_BasicCheck(kdb, false);
  if (status != kRn5Ok) return status;
  return Select(kdb, {kdb->primaryNumber, primaryPage, kdb->secondaryNumber, secondaryPage});
}

RN5Status RN5KDB_GetKdbNum(RN5KDBInfo* kdb, uint32_t* primaryNumber, uint32_t* secondaryNumber) {
  const RN5Status status = _RN5KDB_BasicCheck(kdb, true);
  if (status != kRn5Ok) return status;
  if (!primaryNumber || (!secondaryNumber && HasSecondaryKeyboard(kdb))) return kRn5NullArgument;
  *primaryNumber = kdb->primaryNumber;
  if (secondaryNumber) *secondaryNumber = kdb->secondaryNumber;
  return kRn5Ok;
}

RN5Status RN5KDB_GetPageNum(RN5KDBInfo* kdb, uint16_t* primaryPage, uint16_t* secondaryPage) {
  const RN5Status status = _RN5KDB_BasicCheck(kdb, true);
  if (status != kRn5Ok) return status;
  const bool hasSecondary = HasSecondaryKeyboard(kdb);
  if (!primaryPage || (!secondaryPage && hasSecondary)) return kRn5NullArgument;
  if (kdb->primaryPage >= PageCountOf(kdb, kdb->primaryNumber, kdb->primaryPage)) return kRn5PageOutOfRange;
  if (hasSecondary && kdb->secondaryPage >= PageCountOf(kdb, kdb->secondaryNumber, kdb->secondaryPage)) {
    return kRn5PageOutOfRange;
  }
  *primaryPage = kdb->primaryPage;
  if (secondaryPage) *secondaryPage = kdb->secondaryPage;
  return kRn5Ok;
}

RN5Status RN5KDB_SetMultiTapMode(RN5KDBInfo* kdb, uint16_t primaryPage, uint16_t secondaryPage) {
  return SelectInMode(kdb, primaryPage, secondaryPage, kModeMultitap, kModeAmbiguous);
}

RN5Status RN5KDB_SetAmbigMode(RN5KDBInfo* kdb, uint16_t primaryPage, uint16_t secondaryPage) {
  return SelectInMode(kdb, primaryPage, secondaryPage, kModeAmbiguous, kModeMultitap);
}

RN5Status RN5KDB_SetDiscreteMode(RN5KDBInfo* kdb) {
  const RN5Status status = _RN5KDB_BasicCheck(kdb, true);
  if (status == kRn5Ok) kdb->mode |= kModeDiscrete;
  return status;
}

RN5Status RN5KDB_SetRegionalMode(RN5KDBInfo* kdb) {
  const RN5Status status = _RN5KDB_BasicCheck(kdb, true);
  if (status == kRn5Ok) kdb->mode &= ~uint32_t{kModeDiscrete};
  return status;
}

RN5Status RN5KDB_SetRegionality(RN5KDBInfo* kdb, uint32_t regionality) {
  const RN5Status status = _RN5KDB_BasicCheck(kdb, false);
  if (status != kRn5Ok) return status;
  if (regionality > 1) return kRn5IndexPastEnd;
  if (regionality == kdb->regionality) return kRn5Ok;
  kdb->regionality = regionality;
  return _RN5KDB_ResetPagesForLocale(kdb, kdb->pageMarker == kRn5InitMarker);
}

RN5Status RN5KDB_GetRegionality(RN5KDBInfo* kdb, uint32_t* regionality) {
  const RN5Status status = _RN5KDB_BasicCheck(kdb, false);
  if (status != kRn5Ok) return status;
  if (!regionality) return kRn5NullArgument;
  *regionality = kdb->regionality;
  return kRn5Ok;
}

RN5Status RN5KDB_InvalidateLoadedKdbInfo(RN5KDBInfo* kdb) {
  const RN5Status status = _RN5KDB_BasicCheck(kdb, false);
  return status == kRn5Ok ? _RN5KDB_ResetPagesForLocale(kdb, true) : status;
}

RN5Status RN5KDB_SetConvertSymb(RN5KDBInfo* kdb, RN5KDBConvertCallback convert, void* argument) {
  const RN5Status status = _RN5KDB_BasicCheck(kdb, true);
  if (status != kRn5Ok) return status;
  kdb->convertSymbol = convert;
  kdb->convertArgument = argument;
  return kRn5Ok;
}

RN5Status RN5KDB_Validate(RN5KDBInfo* kdb, uint32_t number, RN5KDBReadCallback read) {
  if (!read) return kRn5NullArgument;
  RN5Status status = _RN5KDB_BasicCheck(kdb, true);
  if (status != kRn5Ok) return status;
  if (number == 0) return kRn5NoKeyboardNumber;

  const RN5KDBReadCallback previousRead = kdb->read;
  const uint32_t previousNumber = kdb->currentPage->number;
  const uint16_t previousPage = kdb->currentPage->page;
  kdb->read = read;
  uint32_t pageCount = 1;
  for (uint32_t page = 0; page < pageCount && status == kRn5Ok; ++page) {
    status = LoadKeyboardPage(kdb, number, static_cast<uint16_t>(page));
    // The page may come from another source than the record's own: it must not be taken for one of those.
    kdb->currentPage->loaded = 0;
    if (status != kRn5Ok) break;
    if (page == 0) pageCount = kdb->currentPage->pageCount;
    if (kdb->currentPage->pageCount != pageCount) status = kRn5PageCountsDisagree;
  }
  kdb->read = previousRead;
  const RN5Status restored = _RN5KDB_ReadPage(kdb, previousNumber, previousPage, nullptr);
  return status != kRn5Ok ? status : restored;
}

RN5KDBPagePair _RN5KDB_GetKdbPagePair(const RN5KDBInfo* kdb) {
  if (!HasSecondaryKeyboard(kdb)) return {kdb->primaryNumber, kdb->primaryPage, 0, 0};
  if (kdb->buffer->secondaryKeyboardFirst) {
    return {kdb->secondaryNumber, kdb->secondaryPage, kdb->primaryNumber, kdb->primaryPage};
  }
  return {kdb->primaryNumber, kdb->primaryPage, kdb->secondaryNumber, kdb->secondaryPage};
}

const RN5KDBKey* FindKeyById(const RN5KDBInfo* kdb, uint16_t id) {
  const RN5KDBPage& page = *kdb->currentPage;
  if (id < page.keyCount && page.keys[id].id == id) return &page.keys[id];  // mostly they are numbered in order
  for (uint32_t i = 0; i < page.keyCount; ++i) {
    if (page.keys[i].id == id) return &page.keys[i];
  }
  return nullptr;
}
