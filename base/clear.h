// Sets a record to zeros but for one of its members, which is written before it is read.
//
// Memory that nobody has touched takes no room on the phone, so a large buffer that a start leaves alone costs nothing
// until it is needed.
#pragma once

#include <cstdint>
#include <cstring>

template <typename Record, typename Member>
void ClearAllBut(Record* record, const Member& member) {
  uint8_t* const begin = reinterpret_cast<uint8_t*>(record);
  const size_t before = static_cast<size_t>(reinterpret_cast<const uint8_t*>(&member) - begin);
  const size_t behind = before + sizeof(Member);
  std::memset(begin, 0, before);
  std::memset(begin + behind, 0, sizeof(Record) - behind);
}
