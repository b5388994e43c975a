// Rules that reorder candidates which look alike as shapes: the size of the character, its place in the writing area
// and the way it was drawn tell "o" from "0" and "O", a space from a dash, a full stop from a middle dot.
//
// They know nothing of scores. `close` is the number of leading candidates that score near the best.
#pragma once

#include "handwriting/characters/area_ink.h"
#include "handwriting/characters/candidates.h"
#include "handwriting/characters/state.h"

// Groups of the recognition range.
constexpr uint32_t kWTLetters = 0x0003;
constexpr uint32_t kWTDigits = 0x0004;
constexpr uint32_t kWTSymbols = 0x0078;
constexpr uint32_t kWTKorean = 0x0400;
constexpr uint32_t kWTCalculator = 0x0800;
constexpr uint32_t kWTPinyin = 0x1000;
constexpr uint32_t kWTChinese = 0xE600;
constexpr uint32_t kWTLettersAndGestures = 0x0083;

// Whether a range admits characters of several groups, of which `script` is one.
constexpr bool IsMixedRange(uint32_t range, uint32_t script) {
  const bool letters = range & kWTLetters, digits = range & kWTDigits, symbols = range & kWTSymbols;
  if ((range & script) && (letters || digits || symbols)) return true;
  return (letters || symbols) && (digits || (letters && symbols));
}

// The rules after a model of Chinese or of Korean characters.
struct WTPreference {
  const uint16_t* codes;
  int32_t count;
};
void WTChinesePostProcessBST(WTCodeList& list, const uint16_t* scores, const WTAreaInk& ink, WTPreference preferred,
                             const WTRecogState& memory);
void WTKoreanPostProcessBST(WTCodeList& list, const uint16_t* scores, const WTAreaInk& ink, WTPreference preferred,
                            const WTRecogState& memory);
// Codes of the preference list come first, unless the top is one of them.
void ReorderResByPreferenceList(WTCodeList& list, int32_t n, WTPreference preferred);

// For a range of one kind of characters.
void AbcCharProc(WTCodeList& list, int32_t close, const WTAreaInk& ink);
void NumberCharProc(WTCodeList& list, int32_t close, const WTAreaInk& ink);
void SymbolCharProc(WTCodeList& list, int32_t close, const WTAreaInk& ink);
void KoreanCharProc(WTCodeList& list, int32_t close, const WTAreaInk& ink);
// For ranges that mix them.
void ChineseMixCharProc(WTCodeList& list, int32_t close, const WTAreaInk& ink);
void KoreanMixCharProc(WTCodeList& list, int32_t close, const WTAreaInk& ink);

// Steps that several of these share.
void ConfuseAbcProc(WTCodeList& list, int32_t n, const WTAreaInk& ink);
void AcrossCharProc(WTCodeList& list, const WTAreaInk& ink);
// Small letters before capitals when the character is low, behind them when it is tall.
void SettleCaseByHeight(WTCodeList& list, int32_t n, const WTAreaInk& ink);
// A dot is a full stop in the lowest third of the area and a middle dot above; for anything else both go last.
void SettleDots(WTCodeList& list, const WTAreaInk& ink);

// For ranges with a purpose of their own.
void PinyinFilteringResult(WTCodeList& list);
void CalFilteringResult(WTCodeList& list, const WTAreaInk& ink);
void DistinguishEngCharwithBack(WTCodeList& list, int32_t close, const WTAreaInk& ink);
void PublicPostProc(WTCodeList& list, const WTAreaInk& ink);

// Conversions between traditional and simplified characters, by an embedder's table. False when it has none to offer.
bool Traditional2Simplified(WTCodeList& list, Bytes table);
bool Simplified2Traditional(WTCodeList& list, Bytes table);
