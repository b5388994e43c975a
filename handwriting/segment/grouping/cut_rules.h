// The rules that say where a cut may lie, one set for each script.
//
// marks[i] tells what lies between stroke i and the next one. Most rules go by windows: from its first stroke a window
// looks at up to 14 further ones and joins those that belong to the same character; it ends where the next character
// begins, and the next window starts there.
#pragma once

#include <cstdint>

struct HcrSegLineInfo;

enum CutMark : uint16_t {
  kJoined = 0,
  kCutByRule = 1,
  kCutByDefault = 2,
};

void CutChinese(const HcrSegLineInfo& line, uint16_t* marks);
void CutTraditionalChinese(const HcrSegLineInfo& line, uint16_t* marks);

// These two take the start of one window and return the last stroke joined in it.
int hcrPreSegCutsJpn(const HcrSegLineInfo& line, uint16_t* marks, int start);
int hcrPreSegCutsKor(const HcrSegLineInfo& line, uint16_t* marks, int start);

// For characters that are written over one another, as on a small screen: the pen goes on to the right inside a
// character and comes back for the next.
void hcrPreSegCutsOLChn(const HcrSegLineInfo& line, uint16_t* marks);
void hcrPreSegCutsOLChnT(const HcrSegLineInfo& line, uint16_t* marks);
