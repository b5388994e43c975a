// Characters from the files of hanzi-writer-data, and which of them people write most.
#pragma once

#include <cstdlib>
#include <fstream>
#include <iterator>
#include <string>
#include <string_view>

#include "tests/support/drawn_character.h"
#include "tests/support/utf8.h"

// The most frequent ones first.
inline constexpr std::u16string_view kCommonCharacters =
    u"的一是不了在人有我他这个们中来上大为和国地到以说时要就出会可也你对生能而子那得于着下自之年过发后作里用道行所然"
    u"家种事成方多经么去法学如都同现当没动面起看定天分还进好小部其些主样理心她本前开但因只从想实日军者意无力它与长把"
    u"机十民第公此已工使情明性知全三又关点正业外将两高间由问很最重并物手应战向头文体政美相见被利什二等产或新己制身果"
    u"加西斯月话合回特代内信表化老给世位次度门任常先海通教儿原东声提立及比员解水名真论处走义各入几口认条平系气题活尔"
    u"更别打女变四神总何电数安少报才结反受目太量再感建务做接必场件计管期市直德资命山金指克许统区保至队形社便空决治展"
    u"马科司五基眼书非则听白却界达光放强即像难且权思王象完设式色路记南品住告类求据程北边死张该交规万取拉格望觉术领共"
    u"确传师观清今切院让识候带导争运";

// Without strokes when the folder doesn't have the character. The file says "medians":[[[x,y],...],...], a stroke a
// list, with y growing upwards from -124.
inline DrawnCharacter ReadStrokeData(const std::string& folder, char16_t code) {
  std::ifstream file(folder + "/" + Utf8(code) + ".json");
  const std::string text((std::istreambuf_iterator<char>(file)), {});
  DrawnCharacter character;
  size_t at = text.find("\"medians\"");
  if (at == std::string::npos) return character;
  character.code = code;
  at = text.find('[', at);
  int depth = 0;
  do {
    const char c = text[at];
    if (c == '[') {
      if (++depth == 2) character.strokes.emplace_back();
      if (depth == 3) {
        char* end = nullptr;
        const double x = std::strtod(text.c_str() + at + 1, &end);
        character.strokes.back().push_back({x, 900 - std::strtod(end + 1, nullptr)});
      }
    } else if (c == ']') {
      --depth;
    }
  } while (depth > 0 && ++at < text.size());
  return character;
}
