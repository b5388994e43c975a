// Reads keyboard pages when they are needed and keeps the last four.
//
// A page that could not be read leaves an empty slot behind: the current page is then one without keys, never half
// a keyboard. Whoever has the input buffer alone sees the keyboard through the buffer's copy of the current page.
#include <cstring>
#include <initializer_list>

#include "base/hash.h"
#include "engine/core/buffer/input_symbols.h"
#include "engine/core/keyboards/geometry.h"
#include "engine/core/keyboards/keyboard.h"

namespace {

// Answers a request for a page from the current page, else from a held slot, else through the read
// callback, and sees that the buffer has a copy. On the two slower ways _RN5KDB_ReadPage first
// marks the page and the buffer's copy invalid, and only success makes them valid again. A slot
// counts as holding a page once its load has finished and passed its checks, so a failed one is
// read again at the next request.
bool Holds(const RN5KDBPage& slot, uint32_t number, uint16_t page) {
  return slot.loaded && slot.inUse && slot.number == number && slot.page == page;
}

bool IsCurrent(const RN5KDBInfo* kdb, uint32_t number, uint16_t page) {
  // With currentPageValid cleared, the page is taken up and copied anew, though a held slot still
  // saves the callback.
  return Holds(*kdb->currentPage, number, page) && kdb->pageMarker == kRn5InitMarker && kdb->currentPageValid &&
         kdb->lastReadNumber == number && kdb->lastReadPageCount == kdb->currentPage->pageCount;
}

void CopyPageToBuffer(RN5KDBInfo* kdb) {
  const RN5KDBPage& page = *kdb->currentPage;
  RN5WordSymbInfo* buffer = kdb->buffer;
  RN5PageCopy& copy = buffer->pageCopy;
  CopyKeyboardPage(&copy.page, page);
  std::memset(copy.cachedChar, 0, sizeof copy.cachedChar);
  std::memset(copy.cachedKey, 0, sizeof copy.cachedKey);
  std::memset(copy.cachedFree, 0, sizeof copy.cachedFree);
  copy.valid = 1;
  buffer->keyboard = {kdb, kdb->screenWidth, kdb->screenHeight, 1, page.number, page.page};
  // A page that said nothing about a touch model counts as on; only an explicit off switches it
  // off.
  buffer->touch.active = page.touchModel != kTouchModelOff;
}

// Several keyboards may write to one buffer, each with a page of its own under the same number.
bool BufferHasPage(const RN5KDBInfo* kdb) {
  const RN5WordSymbInfo* buffer = kdb->buffer;
  const RN5KDBPage& copy = buffer->pageCopy.page;
  const RN5KDBPage& page = *kdb->currentPage;
  return buffer->pageCopy.valid && buffer->keyboard.valid && buffer->keyboard.keyboard == kdb &&
         copy.number == page.number && copy.page == page.page && copy.layoutHash == page.layoutHash;
}

RN5KDBPage* NextSlot(RN5KDBInfo* kdb) {
  const size_t last = static_cast<size_t>(kdb->lastSlot - kdb->slots);
  // Slot 3 is followed by slot 0. Going back to a held page doesn't move lastSlot, so slots are
  // replaced in the order of loading, not of use.
  return &kdb->slots[(last + 1) % kPageSlots];
}

RN5Status RunReadCallback(RN5KDBInfo* kdb, uint32_t number, uint16_t page) {
  // RN5KDB_Load_Reset goes through the load check just as the callback's own calls do, so the flag
  // has to be up before it.
  kdb->loading = 1;
  RN5Status status = RN5KDB_Load_Reset(kdb);
  if (status == kRn5Ok) status = kdb->read(kdb, number, page);
  kdb->loading = 0;
  return status;
}

RN5Status CheckPageRead(RN5KDBInfo* kdb, uint32_t number) {
  RN5KDBPage* page = kdb->currentPage;
  if (page->keyCount == 0) return kRn5PageWithoutKeys;
  DeriveKeyboardGeometry(page, kdb->regionality != 0);
  page->layoutHash = _RN5KDB_LayoutHash(kdb, true);
  // The hash of the characters starts from the layout hash, which therefore has to be set first.
  page->keysHash = Hash(page->pool, page->poolFill, page->layoutHash);
  // Number 265 is 1 * 256 + 9, so the page must give primary id 9 and secondary id 1.
  const bool right = page->version.primaryId == static_cast<uint8_t>(number) &&
                     page->version.secondaryId == static_cast<uint8_t>(number >> 8);
  return right ? kRn5Ok : kRn5WrongKeyboardRead;
}

void TakeOverPage(RN5KDBInfo* kdb) {
  const RN5KDBPage& page = *kdb->currentPage;
  kdb->lastReadNumber = page.number;
  kdb->lastReadPageCount = page.pageCount;
}

}  // namespace

void RefreshPageCopy(RN5KDBInfo* kdb) {
  // Copies without asking BufferHasPage, which doesn't compare the screen size and would miss a
  // change of it.
  if (kdb->pageMarker == kRn5InitMarker) CopyPageToBuffer(kdb);
}

RN5Status LoadKeyboardPage(RN5KDBInfo* kdb, uint32_t number, uint16_t page) {
  RN5KDBPage* slot = NextSlot(kdb);
  // The loading calls write to currentPage, so the slot becomes current before the callback runs.
  kdb->currentPage = kdb->lastSlot = slot;
  slot->inUse = 1;
  slot->loaded = 0;
  slot->number = number;
  slot->page = page;

  RN5Status status = RunReadCallback(kdb, number, page);
  if (status == kRn5Ok) status = CheckPageRead(kdb, number);
  if (status != kRn5Ok) {
    slot->keyCount = 0;
    std::memset(slot->keys, 0, sizeof slot->keys);
    return status;
  }
  slot->loaded = 1;
  TakeOverPage(kdb);
  return kRn5Ok;
}

RN5Status _RN5KDB_ReadPage(RN5KDBInfo* kdb, uint32_t number, uint16_t page, uint32_t* keyCount) {
  if (IsCurrent(kdb, number, page)) {
    if (!BufferHasPage(kdb)) CopyPageToBuffer(kdb);
    if (keyCount) *keyCount = kdb->currentPage->keyCount;
    return kRn5Ok;
  }
  kdb->pageMarker = 0;
  kdb->buffer->pageCopy.valid = 0;
  kdb->buffer->keyboard.valid = 0;
  if (!kdb->read) return kRn5NoReadCallback;
  if (number == 0) return kRn5NoKeyboardNumber;

  RN5KDBPage* held = nullptr;
  for (RN5KDBPage& slot : kdb->slots) {
    if (Holds(slot, number, page)) held = &slot;
  }
  if (held) {
    kdb->currentPage = held;
    // IsCurrent compares with what this notes, so a held page needs it as much as a new one.
    TakeOverPage(kdb);
  } else {
    const RN5Status status = LoadKeyboardPage(kdb, number, page);
    if (status != kRn5Ok) return status;
  }
  kdb->pageMarker = kRn5InitMarker;
  kdb->currentPageValid = 1;
  CopyPageToBuffer(kdb);
  if (keyCount) *keyCount = kdb->currentPage->keyCount;
  if (kdb->request) {
    // Sent last, when page and buffer agree, and for held pages too; the early return for a
    // current page and the failures send nothing.
    const RN5KDBRequest request = {kRequestKeyboardLoaded, number, page, kdb->callerData};
    kdb->request(kdb, kRn5Ok, &request);
  }
  return kRn5Ok;
}

uint32_t _RN5KDB_LayoutHash(const RN5KDBInfo* kdb, bool withGeometry) {
  const RN5KDBPage& page = *kdb->currentPage;
  uint32_t hash = HashUnit(page.layoutWidth, page.layoutHeight);
  for (uint32_t i = 0; i < page.keyCount; ++i) {
    const RN5KDBKey& key = page.keys[i];
    hash = HashUnit(HashUnit(HashUnit(hash, key.id), key.kind), key.regional);
    // Without geometry the hash covers the layout's size and each key's identifier, kind and
    // regional flag, so it doesn't take in where a key lies or its first character.
    if (!withGeometry) continue;
    const uint32_t first = key.chars.count ? key.chars.units[0] : 0;
    for (const uint32_t value : {first, uint32_t{key.rect.left}, uint32_t{key.rect.top}, uint32_t{key.rect.right},
                                 uint32_t{key.rect.bottom}}) {
      hash = HashUnit(hash, value);
    }
  }
  return hash;
}
