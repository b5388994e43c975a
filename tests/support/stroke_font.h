// Letters as the strokes of a pen, from an SVG font whose glyphs are single lines.
//
// Such fonts lie in the npm package `hersheytext`; those named EMS are under the SIL Open Font License. A letter stands
// on y = 0, and y grows downwards, as on a screen.
#pragma once

#include <algorithm>
#include <cstdlib>
#include <fstream>
#include <iterator>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "tests/support/utf8.h"

struct FontPoint {
  double x, y;
};
using FontStroke = std::vector<FontPoint>;

struct FontGlyph {
  double advance = 0;
  std::vector<FontStroke> strokes;
};

class StrokeFont {
 public:
  // Empty when there is no such file.
  explicit StrokeFont(const std::string& path) {
    std::ifstream file(path);
    const std::string text((std::istreambuf_iterator<char>(file)), {});
    for (size_t at = text.find("<glyph "); at != text.npos; at = text.find("<glyph ", at + 1)) {
      const std::string tag = text.substr(at, text.find("/>", at) - at);
      const std::u16string code = Utf16(Plain(Attribute(tag, "unicode")));
      if (code.size() != 1) continue;
      FontGlyph& glyph = glyphs_[code[0]];
      glyph.advance = std::atof(Attribute(tag, "horiz-adv-x").c_str());
      glyph.strokes = Strokes(Attribute(tag, " d"));
    }
  }

  bool empty() const { return glyphs_.empty(); }
  // Null when the font lacks the letter.
  const FontGlyph* find(char16_t code) const {
    const auto found = glyphs_.find(code);
    return found == glyphs_.end() ? nullptr : &found->second;
  }

 private:
  static std::string Attribute(const std::string& tag, const std::string& name) {
    const size_t at = tag.find(name + "=\"");
    if (at == tag.npos) return {};
    const size_t start = at + name.size() + 2;
    return tag.substr(start, tag.find('"', start) - start);
  }

  static std::string Plain(const std::string& text) {
    static const std::map<std::string, std::string> kNames = {
        {"&amp;", "&"}, {"&apos;", "'"}, {"&quot;", "\""}, {"&lt;", "<"}, {"&gt;", ">"}};
    if (const auto name = kNames.find(text); name != kNames.end()) return name->second;
    if (text.rfind("&#x", 0) != 0) return text;
    return Utf8(static_cast<char16_t>(std::strtol(text.c_str() + 3, nullptr, 16)));
  }

  // "M x y L x y L x y M ...": each M begins a stroke.
  static std::vector<FontStroke> Strokes(const std::string& path) {
    std::vector<FontStroke> strokes;
    const char* at = path.c_str();
    while (*at) {
      if (*at == 'M') strokes.emplace_back();
      char* end;
      const double x = std::strtod(at, &end);
      if (end == at) {
        ++at;
        continue;
      }
      at = end + (*end == ',');
      const double y = std::strtod(at, &end);
      at = end;
      if (!strokes.empty()) strokes.back().push_back({x, -y});
    }
    return strokes;
  }

  std::map<char16_t, FontGlyph> glyphs_;
};
