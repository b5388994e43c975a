/*
 * Replaces a letter without an accent by its accented form, where the language uses it. Each
 * AddHat routine hands its own table to AddAccent, which looks for the letter, checks the language
 * and has ReArrangeCand put the accented letter of the same case at the place. Letters that
 * already have an accent match no row, so they and the list stay as they are.
 */
#include "handwriting/post/structural/accent_letters.h"

#include <algorithm>
#include <initializer_list>
#include <span>

#include "handwriting/post/structural/cand_edits.h"

namespace {

struct AccentRow {
  char16_t plain, capital, accented, accentedCapital;  // 0: the letter has none in this case
  std::initializer_list<uint8_t> languages;
};

constexpr AccentRow kAcute[] = {
    {'a', 'A', u'á', u'Á', {23, 26, 36, 37, 39, 49}},
    {'e', 'E', u'é', u'É', {23, 26, 36, 37, 39, 42, 49}},
    {0, 'I', 0, u'Í', {23, 26, 36, 37, 39, 49}},
    {'o', 'O', u'ó', u'Ó', {23, 26, 36, 37, 39, 46, 49}},
    {'y', 'Y', u'ý', u'Ý', {26, 37, 49, 56}},
    {'u', 'U', u'ú', u'Ú', {23, 26, 36, 37, 39, 49}},
    {'c', 'C', u'ć', u'Ć', {22, 25, 46, 48}},
    {'l', 'L', u'ĺ', u'Ĺ', {49}},
    {'r', 'R', u'ŕ', u'Ŕ', {49}},
    {'n', 'N', u'ń', u'Ń', {46}},
    {'s', 'S', u'ś', u'Ś', {46}},
    {'z', 'Z', u'ź', u'Ź', {46}},
};
constexpr AccentRow kGrave[] = {
    {'a', 'A', u'à', u'À', {23}},
    {'e', 'E', u'è', u'È', {23}},
    {'o', 'O', u'ò', u'Ò', {23}},
};
constexpr AccentRow kCircumflex[] = {
    {'a', 'A', u'â', u'Â', {47, 58}},     {'e', 'E', u'ê', u'Ê', {18, 42, 58}}, {0, 'I', 0, u'Î', {42, 47, 58}},
    {'o', 'O', u'ô', u'Ô', {18, 49, 58}}, {'u', 'U', u'û', u'Û', {18, 58}},     {'w', 'W', u'ŵ', u'Ŵ', {58}},
    {'y', 'Y', u'ŷ', u'Ŷ', {58}},
};
constexpr AccentRow kTilde[] = {
    {'a', 'A', u'ã', u'Ã', {35}}, {'o', 'O', u'õ', u'Õ', {29, 35}}, {'n', 'N', u'ñ', u'Ñ', {21, 34}},
    {'e', 'E', u'ẽ', u'Ẽ', {35}}, {'y', 'Y', u'ỹ', u'Ỹ', {35}},     {'u', 'U', u'ũ', u'Ũ', {35}},
    {'i', 'I', u'ĩ', u'Ĩ', {35}},
};
// The digit 0 has a row of its own, since a round "o" may have been read as a zero: in language 20
// it gives "ö". It has no capital form.
constexpr AccentRow kDiaeresis[] = {
    {'a', 'A', u'ä', u'Ä', {29, 31, 42, 49, 53, 56}},
    {'e', 'E', u'ë', u'Ë', {18, 19, 42}},
    {'i', 'I', u'ï', u'Ï', {23}},
    {'o', 'O', u'ö', u'Ö', {20, 29, 31, 36, 37, 42, 53, 55, 56}},
    {'0', 0, u'ö', 0, {20, 29, 31, 36, 37, 42, 53, 55, 56}},
    {'u', 'U', u'ü', u'Ü', {20, 23, 29, 36, 42, 55, 56}},
};

void AddAccent(std::span<const AccentRow> rows, HcrPathSeg* seg, int place, uint16_t* code, uint16_t language) {
  const uint16_t base = *code;
  // Rows use 0 for a form that doesn't exist, such as the small "i" under the acute, so a code of
  // 0 would match them by mistake.
  if (base == 0) return;
  for (const AccentRow& row : rows) {
    if (base != row.plain && base != row.capital) continue;
    // A letter stands in just one row of a table, so the search can end here when the language
    // lacks the accent. With the grave, "e" becomes "è" in language 23 and stays "e" in any other.
    if (std::find(row.languages.begin(), row.languages.end(), language) == row.languages.end()) return;
    ReArrangeCand(base == row.plain ? row.accented : row.accentedCapital, place, seg, code);
    return;
  }
}

}  // namespace

void AddHat1(HcrPathSeg* seg, int place, uint16_t* code, uint16_t language) {
  AddAccent(kAcute, seg, place, code, language);
}
void AddHat2(HcrPathSeg* seg, int place, uint16_t* code, uint16_t language) {
  AddAccent(kGrave, seg, place, code, language);
}
void AddHat3(HcrPathSeg* seg, int place, uint16_t* code, uint16_t language) {
  AddAccent(kCircumflex, seg, place, code, language);
}
void AddHat4(HcrPathSeg* seg, int place, uint16_t* code, uint16_t language) {
  AddAccent(kTilde, seg, place, code, language);
}
void AddHat6(HcrPathSeg* seg, int place, uint16_t* code, uint16_t language) {
  AddAccent(kDiaeresis, seg, place, code, language);
}
