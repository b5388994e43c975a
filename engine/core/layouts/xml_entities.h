// The named references that a keyboard text may use, with the units that HTML gives them.
#pragma once

#include "engine/core/layouts/hashed_words.h"

constexpr RN5HashedWord kXmlEntities[] = {
    {"AElig", 0x00C6},  {"Aacute", 0x00C1},  {"Acirc", 0x00C2},   {"Agrave", 0x00C0}, {"Aring", 0x00C5},
    {"Atilde", 0x00C3}, {"Auml", 0x00C4},    {"Ccedil", 0x00C7},  {"ETH", 0x00D0},    {"Eacute", 0x00C9},
    {"Ecirc", 0x00CA},  {"Egrave", 0x00C8},  {"Epsilon", 0x0395}, {"Euml", 0x00CB},   {"Iacute", 0x00CD},
    {"Icirc", 0x00CE},  {"Igrave", 0x00CC},  {"Iuml", 0x00CF},    {"Mu", 0x039C},     {"Ntilde", 0x00D1},
    {"Oacute", 0x00D3}, {"Ocirc", 0x00D4},   {"Ograve", 0x00D2},  {"Oslash", 0x00D8}, {"Otilde", 0x00D5},
    {"Ouml", 0x00D6},   {"Sigma", 0x03A3},   {"THORN", 0x00DE},   {"Theta", 0x0398},  {"Uacute", 0x00DA},
    {"Ucirc", 0x00DB},  {"Ugrave", 0x00D9},  {"Uuml", 0x00DC},    {"Yacute", 0x00DD}, {"aacute", 0x00E1},
    {"acirc", 0x00E2},  {"acute", 0x00B4},   {"aelig", 0x00E6},   {"agrave", 0x00E0}, {"alpha", 0x03B1},
    {"amp", 0x0026},    {"apos", 0x0027},    {"aring", 0x00E5},   {"atilde", 0x00E3}, {"auml", 0x00E4},
    {"beta", 0x03B2},   {"brvbar", 0x00A6},  {"bull", 0x2022},    {"ccedil", 0x00E7}, {"cedil", 0x00B8},
    {"cent", 0x00A2},   {"copy", 0x00A9},    {"crarr", 0x21B5},   {"curren", 0x00A4}, {"dArr", 0x21D3},
    {"darr", 0x2193},   {"deg", 0x00B0},     {"delta", 0x03B4},   {"divide", 0x00F7}, {"eacute", 0x00E9},
    {"ecirc", 0x00EA},  {"egrave", 0x00E8},  {"epsilon", 0x03B5}, {"eth", 0x00F0},    {"euml", 0x00EB},
    {"euro", 0x20AC},   {"exist", 0x2203},   {"frac12", 0x00BD},  {"frac14", 0x00BC}, {"frac34", 0x00BE},
    {"gt", 0x003E},     {"hArr", 0x21D4},    {"harr", 0x2194},    {"iacute", 0x00ED}, {"icirc", 0x00EE},
    {"iexcl", 0x00A1},  {"igrave", 0x00EC},  {"iota", 0x03B9},    {"iquest", 0x00BF}, {"iuml", 0x00EF},
    {"lArr", 0x21D0},   {"lang", 0x27E8},    {"laquo", 0x00AB},   {"larr", 0x2190},   {"lt", 0x003C},
    {"macr", 0x00AF},   {"micro", 0x00B5},   {"middot", 0x00B7},  {"mu", 0x03BC},     {"nbsp", 0x00A0},
    {"ne", 0x2260},     {"not", 0x00AC},     {"ntilde", 0x00F1},  {"oacute", 0x00F3}, {"ocirc", 0x00F4},
    {"ograve", 0x00F2}, {"omicron", 0x03BF}, {"ordf", 0x00AA},    {"ordm", 0x00BA},   {"oslash", 0x00F8},
    {"otilde", 0x00F5}, {"ouml", 0x00F6},    {"para", 0x00B6},    {"pi", 0x03C0},     {"plusmn", 0x00B1},
    {"pound", 0x00A3},  {"quot", 0x0022},    {"rArr", 0x21D2},    {"rang", 0x27E9},   {"raquo", 0x00BB},
    {"rarr", 0x2192},   {"reg", 0x00AE},     {"rsquo", 0x2019},   {"sect", 0x00A7},   {"shy", 0x00AD},
    {"sup1", 0x00B9},   {"sup2", 0x00B2},    {"sup3", 0x00B3},    {"szlig", 0x00DF},  {"thorn", 0x00FE},
    {"times", 0x00D7},  {"uArr", 0x21D1},    {"uacute", 0x00FA},  {"uarr", 0x2191},   {"ucirc", 0x00FB},
    {"ugrave", 0x00F9}, {"uml", 0x00A8},     {"uuml", 0x00FC},    {"yacute", 0x00FD}, {"yen", 0x00A5},
    {"yuml", 0x00FF},
};
static_assert(AllDistinct(kXmlEntities));
