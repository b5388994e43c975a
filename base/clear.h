// Sets a record to zeros up to one of its members. What lies from there on is written before it is read.
//
// Memory that nobody has touched takes no room on the phone, so a large buffer that a start leaves alone costs nothing
// until it is needed.
#pragma once

#include <cstdint>
#include <cstring>

template <typename Record, typename Member>
void ClearUpTo(Record* record, const Member& member) {
  uint8_t* begin = reinterpret_cast<uint8_t*>(record);
  std::memset(begin, 0, static_cast<size_t>(reinterpret_cast<const uint8_t*>(&member) - begin));
}
