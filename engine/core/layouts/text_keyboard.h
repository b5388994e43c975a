// Loads a keyboard page from a text of sections and lines, in which every key has its rectangle and characters.
//
//   [layout header]
//   format major version = 3      format minor version = 0
//   primary id = 0x09             secondary id = 0x07
//   layout width = 320            layout height = 216
//   total pages = 1
//   symbol bytes = 2              symbol class = 15
//
//   [page 0.0]
//   total keys = 1
//   key 0 left = 2     key 0 top = 2     key 0 right = 33     key 0 bottom = 58
//   key 0 type = regional
//   key 0 total chars = 2
//   key 0 char 0 = 0x71
//   key 0 char 1 = 0x51
//
// No Java method leads here.
#pragma once

#include <cstddef>

#include "engine/core/keyboards/keyboard.h"

// From inside a read callback. `failedLine` may be null.
RN5Status RN5KDB_Load_TextKDB(RN5KDBInfo* kdb, uint32_t page, const uint8_t* text, size_t length, uint32_t* failedLine);
