#include "engine/core/events/sync_event.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "base/bytes.h"
#include "engine/core/events/event_fields.h"
#include "engine/core/symbols/unit_text.h"

namespace {

// Keeps the text of a support event from being read at a glance.
struct Mask {
  uint8_t bytes[kMaxSyncSupport];
  constexpr Mask() : bytes() {
    uint32_t state = 0x51F15E;
    for (uint8_t& byte : bytes) {
      state = state * 1103515245u + 12345u;
      byte = static_cast<uint8_t>(state >> 16);
    }
  }
};
constexpr Mask kMask;

class Writer {
 public:
  explicit Writer(uint8_t* event) : event_(event) {}
  uint32_t size() const { return size_; }
  bool fits() const { return fits_; }

  void u8(uint8_t value) { event_[size_++] = value; }
  void u16(uint16_t value) {
    u8(static_cast<uint8_t>(value >> 8));
    u8(static_cast<uint8_t>(value));
  }
  void u32(uint32_t value) { size_ = _RN5PackU32BE(event_, size_, value); }
  void real(float value) { size_ = _RN5PackFloat5(event_, size_, value); }
  void length(uint8_t value, uint32_t most) {
    fits_ &= value <= most;
    u8(value);
  }
  void units(const uint16_t* text, uint32_t count) {
    for (uint32_t i = 0; fits_ && i < count; ++i) u16(text[i]);
  }
  void codes(const uint8_t* bytes, uint32_t count) {
    for (uint32_t i = 0; fits_ && i < count; ++i) u8(bytes[i]);
  }
  void rest(const uint8_t* bytes, uint32_t count) {
    fits_ &= count <= kMaxSyncBytes;
    codes(bytes, count);
  }
  void scrambled(const uint16_t* text, uint32_t count) {
    const uint32_t lengthAt = size_++;
    const uint32_t start = size_;
    for (uint32_t i = 0; i < std::min(count, kMaxSyncSupport); ++i) {
      uint8_t bytes[3];
      const uint32_t more = _RN5_EncodeUtf8(text[i], bytes);
      if (size_ - start + more > kMaxSyncSupport) break;
      for (uint32_t k = 0; k < more; ++k, ++size_) event_[size_] = bytes[k] ^ kMask.bytes[size_ - start];
    }
    event_[lengthAt] = static_cast<uint8_t>(size_ - start);
  }

 private:
  uint8_t* event_;
  uint32_t size_ = kSyncHead;
  bool fits_ = true;
};

// Reads fields as long as they lie in the event; `status` is the first thing that was wrong.
class Reader {
 public:
  // `wrongSize`: what to say of an event that ends before its fields or behind them.
  Reader(Bytes event, RN5Status wrongSize) : event_(event), wrongSize_(wrongSize) {}
  RN5Status status = kRn5Ok;
  bool isRead() const { return at_ == event_.size(); }
  uint32_t left() const { return static_cast<uint32_t>(event_.size()) - at_; }

  void u8(uint8_t& value) {
    if (take(1)) value = event_.u8(at_ - 1);
  }
  void u16(uint16_t& value) {
    if (take(2)) _RN5_ReadBigEndian16(event_.data(), at_ - 2, &value);
  }
  void u32(uint32_t& value) {
    if (take(4)) _RN5_ReadBigEndian32(event_.data(), at_ - 4, &value);
  }
  void real(float& value) {
    if (!take(kFloat5Size)) return;
    _RN5_ReadBigEndianFloat(event_.data(), at_ - kFloat5Size, &value);
    if (!std::isfinite(value)) status = kRn5EventSize;
  }
  // A text is too long only in an event that has all of it.
  void length(uint8_t& value, uint32_t most) {
    u8(value);
    if (status != kRn5Ok || value <= most) return;
    status = left() == value * uint32_t{sizeof(uint16_t)} ? kRn5EventFieldLimit : wrongSize_;
  }
  void units(uint16_t* text, uint32_t count) {
    for (uint32_t i = 0; status == kRn5Ok && i < count; ++i) u16(text[i]);
  }
  void codes(uint8_t* bytes, uint32_t count) {
    for (uint32_t i = 0; status == kRn5Ok && i < count; ++i) u8(bytes[i]);
  }
  void rest(uint8_t* bytes, uint8_t& count) {
    count = static_cast<uint8_t>(left());
    codes(bytes, count);
  }
  void scrambled(uint16_t* text, uint8_t& count) {
    uint8_t length = 0;
    u8(length);
    if (status == kRn5Ok && length != left()) status = kRn5EventSize;
    if (status == kRn5Ok && length > kMaxSyncSupport) status = kRn5EventFieldLimit;
    uint8_t plain[kMaxSyncSupport];
    codes(plain, length);
    if (status != kRn5Ok) return;
    for (uint32_t i = 0; i < length; ++i) plain[i] ^= kMask.bytes[i];
    count = 0;
    for (const uint8_t* next = plain; next < plain + length;) {
      uint16_t unit = 0;
      const uint32_t read = _RN5_DecodeUtf8(next, plain + length, &unit);
      if (read == 0 || (unit == 0 && *next != 0)) {
        status = kRn5EventSize;
        return;
      }
      text[count++] = unit;
      next += read;
    }
  }

 private:
  bool take(uint32_t size) {
    if (status == kRn5Ok && left() < size) status = wrongSize_;
    if (status != kRn5Ok) return false;
    at_ += size;
    return true;
  }

  Bytes event_;
  uint32_t at_ = kSyncHead;
  RN5Status wrongSize_;
};

RN5Status WrongSize(uint32_t type) {
  return type == kSyncCategory || type == kSyncPhrase ? kRn5EventFieldLimit : kRn5EventSize;
}
// These may carry more than is read.
bool MayBeLonger(uint32_t type) { return type == kSyncKindRaised || type == kSyncTextSeen; }

RN5Status Retype(uint8_t* events, uint32_t length, const uint8_t (&from)[2], const uint8_t (&to)[2]) {
  for (uint32_t at = 0; at < length;) {
    if (length - at < kSyncHead || events[at + 1] < kSyncHead || events[at + 1] > length - at) return kRn5EventSize;
    const uint8_t type = events[at];
    for (int i = 0; i < 2; ++i) {
      if (type == from[i]) events[at] = to[i];
    }
    at += events[at + 1];
  }
  return kRn5Ok;
}

constexpr uint8_t kAdditive[] = {kSyncWordAdded, kSyncCountAdded};
constexpr uint8_t kNonAdditive[] = {kSyncWordSet, kSyncCountSet};

}  // namespace

RN5Status RN5_SYNC_ConvertEventToStruct(const uint8_t* event, uint32_t length, RN5SyncEventRecord* record) {
  if (!event || length < kSyncHead || !record) return kRn5OutOfRange;
  const uint32_t size = event[1];
  record->type = event[0];
  if (size < kSyncHead || size > length) return kRn5EventSize;
  const RN5Status wrongSize = WrongSize(record->type);
  Reader reader(Bytes(event, size), wrongSize);
  if (!ForEachSyncField(reader, *record)) return kRn5EventSize;
  if (reader.status == kRn5Ok && !reader.isRead() && !MayBeLonger(record->type)) return wrongSize;
  return reader.status;
}

RN5Status RN5_SYNC_ConvertStructToEvent(const RN5SyncEventRecord* record, uint8_t* event, uint32_t room,
                                        uint32_t* size) {
  if (!record || !event || !size || room < kMaxSyncEvent) return kRn5OutOfRange;
  Writer writer(event);
  if (!ForEachSyncField(writer, *record)) return kRn5EventSize;
  if (!writer.fits()) return kRn5EventFieldLimit;
  event[0] = static_cast<uint8_t>(record->type);
  event[1] = static_cast<uint8_t>(writer.size());
  *size = writer.size();
  return kRn5Ok;
}

uint32_t RN5_SYNC_GetEventType(const uint8_t* event, uint32_t length) {
  return event && length >= kSyncHead ? event[0] : kRn5NoSyncEvent;
}

uint32_t RN5_SYNC_GetEventSize(const uint8_t* event, uint32_t length) {
  return event && length >= kSyncHead ? event[1] : 0;
}

uint32_t RN5_SYNC_IsSupportEvent(const uint8_t* event, uint32_t length) {
  return RN5_SYNC_GetEventType(event, length) == kSyncSupport;
}

uint32_t RN5_SYNC_IsHighPriorityEvent(const uint8_t* event, uint32_t length) {
  constexpr uint16_t kLastBuiltIn = 255;
  const uint32_t type = RN5_SYNC_GetEventType(event, length);
  if (type == kSyncWordDeleted || type == kSyncFirstApplicationLink) return 1;
  if (type != kSyncWordAdded && type != kSyncKindRaised && type != kSyncPhrase) return 0;
  RN5SyncEventRecord record = {};
  if (RN5_SYNC_ConvertEventToStruct(event, length, &record) != kRn5Ok) return 0;
  if (type == kSyncKindRaised) return record.category == 0;
  return record.category <= kLastBuiltIn && record.kind != 2 && record.kind != 3;
}

RN5Status RN5_SYNC_ConvertEventsFromAdditiveToNonAdditive(uint8_t* events, uint32_t length) {
  return Retype(events, length, kAdditive, kNonAdditive);
}

RN5Status RN5_SYNC_ConvertEventsFromNonAdditiveToAdditive(uint8_t* events, uint32_t length) {
  return Retype(events, length, kNonAdditive, kAdditive);
}

uint32_t _RN5_ReadBigEndian16(const uint8_t* buffer, uint32_t offset, uint16_t* value) {
  *value = static_cast<uint16_t>(buffer[offset] << 8 | buffer[offset + 1]);
  return offset + 2;
}

uint32_t _RN5_ReadBigEndian32(const uint8_t* buffer, uint32_t offset, uint32_t* value) {
  *value = Bytes(buffer + offset, 4).be32(0);
  return offset + 4;
}

uint32_t _RN5PackU32BE(uint8_t* buffer, uint32_t offset, uint32_t value) {
  for (int shift = 24; shift >= 0; shift -= 8) buffer[offset++] = static_cast<uint8_t>(value >> shift);
  return offset;
}

uint32_t _RN5PackFloat5(uint8_t* buffer, uint32_t offset, float value) {
  constexpr double kMostMantissa = 16777215;
  double scaled = std::fabs(static_cast<double>(value));
  int exponent = 0;
  while (scaled < kMostMantissa && exponent >= -59) {
    scaled *= 10;
    --exponent;
  }
  while (exponent < 60 && scaled > kMostMantissa) {
    scaled /= 10;
    ++exponent;
  }
  const uint32_t mantissa = scaled < kMostMantissa ? static_cast<uint32_t>(scaled) : 0xFFFFFFu;
  buffer[offset] = value < 0;
  buffer[offset + 1] = static_cast<uint8_t>(exponent);
  buffer[offset + 2] = static_cast<uint8_t>(mantissa >> 16);
  buffer[offset + 3] = static_cast<uint8_t>(mantissa >> 8);
  buffer[offset + 4] = static_cast<uint8_t>(mantissa);
  return offset + kFloat5Size;
}

uint32_t _RN5_ReadBigEndianFloat(const uint8_t* buffer, uint32_t offset, float* value) {
  const int exponent = static_cast<int8_t>(buffer[offset + 1]);
  const double magnitude = Bytes(buffer + offset + 2, 3).be24(0) * std::pow(10.0, exponent);
  const float narrow = magnitude > std::numeric_limits<float>::max() ? std::numeric_limits<float>::infinity()
                                                                     : static_cast<float>(magnitude);
  *value = buffer[offset] != 0 ? -narrow : narrow;
  return offset + kFloat5Size;
}
