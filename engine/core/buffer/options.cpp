// Shift, locale and the options of the buffer.

#include "engine/core/buffer/input_symbols.h"
#include "engine/core/buffer/internal.h"

namespace {

constexpr uint32_t kCaseFlags = kFlagShift | kFlagCapsLock;

void SetCaseFlags(RN5WordSymbInfo* info, uint32_t flags, uint32_t nextShiftState) {
  const uint32_t before = info->inputFlags;
  core::ApplyRecaseRequest(info);  // else it would undo this with the next key
  info->inputFlags = (info->inputFlags & ~kCaseFlags) | flags;
  info->nextShiftState = nextShiftState;
  if (info->inputFlags != before) _RN5_WordSymbMarkAllLingsDirty(info);
}

// Candidates were listed with the old value, and a word that was taken back can't be listed again.
RN5Status CheckOptionsOpen(const RN5WordSymbInfo* info) {
  if (const RN5Status status = _RN5_WordSymbBasicCheck(info)) return status;
  return info->reselect.active && info->count > 0 ? kRn5Reselecting : kRn5Ok;
}

using MarkModules = void (*)(RN5WordSymbInfo* info);

template <typename Value>
RN5Status SetOption(RN5WordSymbInfo* info, Value RN5WordSymbInfo::*option, Value value, MarkModules mark) {
  if (const RN5Status status = CheckOptionsOpen(info)) return status;
  if (info->*option == value) return kRn5Ok;
  info->*option = value;
  mark(info);
  return kRn5Ok;
}

RN5Status SetGesture(RN5WordSymbInfo* info, uint8_t RN5WordSymbInfo::*option, uint8_t on) {
  return SetOption(info, option, on, _RN5_WordSymbMarkAllLingsChanged);
}

RN5Status SetAllowance(RN5WordSymbInfo* info, uint32_t RN5WordSymbInfo::*option, uint32_t count) {
  if (const RN5Status status = CheckOptionsOpen(info)) return status;
  if (count < 2 || count > 4) return kRn5OutOfRange;
  return SetOption(info, option, count, _RN5_WordSymbMarkAllLingsChanged);
}

}  // namespace

RN5Status RN5SetShift(RN5WordSymbInfo* info) {
  if (const RN5Status status = _RN5_WordSymbBasicCheck(info)) return status;
  if (info->autoCapState == kAutoCapWanted) info->autoCapState = kAutoCapShifted;
  info->attachedToPrevious = 0;
  SetCaseFlags(info, kFlagShift, kShiftOnce);
  return kRn5Ok;
}

RN5Status RN5SetUnShift(RN5WordSymbInfo* info) {
  if (const RN5Status status = _RN5_WordSymbBasicCheck(info)) return status;
  if (info->count == 0) info->autoCapState = kAutoCapNone;
  if (info->nextShiftState != kShiftNone) info->attachedToPrevious = 0;
  SetCaseFlags(info, 0, kShiftNone);
  return kRn5Ok;
}

RN5Status RN5SetCapsLock(RN5WordSymbInfo* info) {
  if (const RN5Status status = _RN5_WordSymbBasicCheck(info)) return status;
  info->autoCapState = kAutoCapNone;
  info->attachedToPrevious = 0;
  SetCaseFlags(info, kFlagCapsLock, kShiftCapsLock);
  return kRn5Ok;
}

RN5Status RN5SetNextLocking(RN5WordSymbInfo* info) {
  if (const RN5Status status = _RN5_WordSymbBasicCheck(info)) return status;
  info->inputFlags |= kFlagNextLocks;
  return kRn5Ok;
}

RN5Status RN5ClearNextLocking(RN5WordSymbInfo* info) {
  if (const RN5Status status = _RN5_WordSymbBasicCheck(info)) return status;
  info->inputFlags &= ~kFlagNextLocks;
  return kRn5Ok;
}

RN5Status RN5SetLocale(RN5WordSymbInfo* info, uint32_t locale) {
  if (const RN5Status status = _RN5_WordSymbBasicCheck(info)) return status;
  info->locale = locale;
  info->localeSet = 1;
  return kRn5Ok;
}

RN5Status RN5GetLocale(const RN5WordSymbInfo* info, uint32_t* locale) {
  if (const RN5Status status = _RN5_WordSymbBasicCheck(info)) return status;
  if (!locale) return kRn5NullArgument;
  *locale = info->locale;
  return kRn5Ok;
}

RN5Status RN5SetCapsGesture(RN5WordSymbInfo* info) { return SetGesture(info, &RN5WordSymbInfo::capsGesture, 1); }
RN5Status RN5ClearCapsGesture(RN5WordSymbInfo* info) { return SetGesture(info, &RN5WordSymbInfo::capsGesture, 0); }
RN5Status RN5SetShiftGesture(RN5WordSymbInfo* info) { return SetGesture(info, &RN5WordSymbInfo::shiftGesture, 1); }
RN5Status RN5ClearShiftGesture(RN5WordSymbInfo* info) { return SetGesture(info, &RN5WordSymbInfo::shiftGesture, 0); }

RN5Status RN5SetUserAdaptation(RN5WordSymbInfo* info) {
  return SetOption<uint8_t>(info, &RN5WordSymbInfo::userAdaptation, 1, _RN5_WordSymbMarkAllLingsDirty);
}
RN5Status RN5ClearUserAdaptation(RN5WordSymbInfo* info) {
  return SetOption<uint8_t>(info, &RN5WordSymbInfo::userAdaptation, 0, _RN5_WordSymbMarkAllLingsDirty);
}

RN5Status RN5SetFreeSymbols(RN5WordSymbInfo* info, uint32_t count) {
  return SetAllowance(info, &RN5WordSymbInfo::freeSymbols, count);
}
RN5Status RN5SetFreeDoubleLetters(RN5WordSymbInfo* info, uint32_t count) {
  return SetAllowance(info, &RN5WordSymbInfo::freeDoubleLetters, count);
}
