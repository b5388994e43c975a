// A database whose characters are also written: by strokes, with a component, and by Cangjie codes.
#pragma once

#include "tests/support/cdb_builder.h"

// 你 is written in two orders; 好 and 号 have more than five strokes.
inline Cdb WrittenCdb(uint32_t ldbNumber = 225) {
  Cdb cdb = SmallCdb(ldbNumber);
  cdb.character(u'十', "shi2", 180).character(u'木', "mu4", 140).character(u'本', "ben3", 210);
  cdb.character(u'他', "ta1", 245).character(u'社', "she4", 150).character(u'会', "hui4", 238);
  cdb.character(u'科', "ke1", 160).character(u'学', "xue2", 200);
  cdb.phrase(u"一本", 120).phrase(u"社会", 170).phrase(u"社会科学", 110).phrase(u"他人", 100);
  const struct {
    char16_t character;
    const char* strokes;
    const char* cangjie;
  } written[] = {{u'一', "1", "M"},           {u'十', "12", "J"},          {u'木', "1234", "D"},
                 {u'本', "12341", "DM"},      {u'你', "3235234", "ONF"},   {u'你', "3235534", ""},
                 {u'他', "32525", "OPD"},     {u'好', "531521", "VND"},    {u'号', "25115", "RMVS"},
                 {u'社', "4524121", "IFG"},   {u'会', "341154", "OMMI"},   {u'科', "312344412", "HDYJ"},
                 {u'学', "44345521", "FBND"}, {u'人', "34", "O"},          {u'中', "2512", "L"},
                 {u'国', "25112141", "WMGI"}, {u'是', "251112134", "AMYO"}};
  for (const auto& [character, strokes, cangjie] : written) {
    cdb.strokes(character, strokes);
    if (*cangjie != 0) cdb.cangjie(character, cangjie);
  }
  return cdb.component(u'⺅', "32", u"你他");
}
