// The words of text keyboards. They are read in capitals or not.
#pragma once

#include "engine/core/layouts/hashed_words.h"

enum class TextWord : uint8_t {
  kNone,
  kLayout,
  kHeader,
  kFormat,
  kSource,
  kMajor,
  kMinor,
  kVersion,
  kId,
  kPrimary,
  kSecondary,
  kWidth,
  kHeight,
  kTotal,
  kPages,
  kPage,
  kKeys,
  kKey,
  kLeft,
  kTop,
  kRight,
  kBottom,
  kType,
  kChars,
  kChar,
  kSymbol,
  kBytes,
  kClass,
  kRegional,
  kNonRegional,
  kSmartPunct,
  kString,
};

struct RN5TextWord {
  uint32_t hash;
  TextWord word;

  constexpr RN5TextWord(const char* name, TextWord textWord) : hash(HashFoldedName(name)), word(textWord) {}
};

constexpr RN5TextWord kTextWords[] = {
    {"layout", TextWord::kLayout},
    {"header", TextWord::kHeader},
    {"format", TextWord::kFormat},
    {"source", TextWord::kSource},
    {"major", TextWord::kMajor},
    {"minor", TextWord::kMinor},
    {"version", TextWord::kVersion},
    {"id", TextWord::kId},
    {"primary", TextWord::kPrimary},
    {"secondary", TextWord::kSecondary},
    {"width", TextWord::kWidth},
    {"height", TextWord::kHeight},
    {"total", TextWord::kTotal},
    {"pages", TextWord::kPages},
    {"page", TextWord::kPage},
    {"keys", TextWord::kKeys},
    {"key", TextWord::kKey},
    {"left", TextWord::kLeft},
    {"top", TextWord::kTop},
    {"right", TextWord::kRight},
    {"bottom", TextWord::kBottom},
    {"type", TextWord::kType},
    {"chars", TextWord::kChars},
    {"char", TextWord::kChar},
    {"symbol", TextWord::kSymbol},
    {"bytes", TextWord::kBytes},
    {"class", TextWord::kClass},
    {"regional", TextWord::kRegional},
    {"nonregional", TextWord::kNonRegional},
    {"smartpunct", TextWord::kSmartPunct},
    {"string", TextWord::kString},
};
