// Loads a keyboard page from an XML text.
//
//   <keyboard primaryId="0x09" secondaryId="0x07" defaultLayoutWidth="320" defaultLayoutHeight="216"
//             keyWidth="9%" keyHeight="25%">
//     <row> <void /> <key keyType="regional" keyLabel="Q" /> ... <void /> </row>
//     ...
//   </keyboard>
//
// A keyboard is made of rows, in which keys follow one another, or of areas, in which each key has its place. Lines
// with a conditionValue belong to that page only. The attributes are listed in xml_words.h.
//
// This room reads keyboards that are written as text: XML here, sections and lines in text_keyboard.h. The ones that
// the library brings along are in builtin_keyboards.h. Both readers end in the RN5KDB_Load_... calls of
// keyboards/keyboard.h.
#pragma once

#include <cstddef>

#include "engine/core/keyboards/keyboard.h"

// From inside a read callback. A width and height of 0 mean the text's default size. The last three may be null:
// the workspace as laid out, the number of attributes that aren't known, the line on which a failure was found.
RN5Status RN5KDB_Load_XmlKDB(RN5KDBInfo* kdb, uint16_t layoutWidth, uint16_t layoutHeight, uint32_t page,
                             const uint8_t* text, size_t length, RN5XmlWorkspace* workspaceOut,
                             uint32_t* unknownAttributes, uint32_t* failedLine);
