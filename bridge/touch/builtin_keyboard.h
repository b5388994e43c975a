// The keyboards that the library brings along, as the engines' read callbacks hand them out.
#pragma once

#include "engine/core/keyboards/keyboard.h"

// In the size in which Java draws it. With 0 and 0, or where the keys have no room because Java has yet to lay them
// out, in the layout's own. kNotServed for a number that no keyboard has.
RN5Status ReadBuiltinKeyboard(RN5KDBInfo* keyboard, uint32_t number, uint16_t page, uint16_t width, uint16_t height);
