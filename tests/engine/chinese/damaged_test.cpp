// Nothing in a database is trusted: whatever a byte says, and wherever the file ends, typing gives a status or a poorer
// list. With a small image that has every table, as main database and as category.
#include <gtest/gtest.h>

#include <algorithm>
#include <string>
#include <vector>

#include "engine/chinese/database/strokes.h"
#include "engine/chinese/sources/homophones.h"
#include "engine/chinese/state/context.h"
#include "tests/support/cdb_ngrams.h"
#include "tests/support/cp_dictionary.h"
#include "tests/support/cp_typist.h"

namespace {

using Image = std::vector<uint8_t>;

constexpr uint16_t kCategory = 300;

// Every byte added here costs two more damaged images and one more length, each followed by a full
// round of typing, so the image has to stay small. The characters are shared between the tables,
// so that one entry leads from one table into another.
Cdb EveryTable() {
  Cdb cdb;
  cdb.character(u'一', "yi1", 250).character(u'十', "shi2", 180).character(u'木', "mu4", 140);
  cdb.character(u'本', "ben3", 210).character(u'你', "ni3", 245).character(u'他', "ta1", 240);
  cdb.strokes(u'一', "1").strokes(u'十', "12").strokes(u'木', "1234").strokes(u'本', "12341");
  cdb.strokes(u'你', "3235234").strokes(u'他', "32525").component(u'⺅', "32", u"你他");
  cdb.cangjie(u'一', "M").cangjie(u'你', "ONF").cangjie(u'他', "OPD");
  cdb.phrase(u"一本", 120).phrase(u"一本木十", 90).name(u'木', 90).punctuation(u'本', u"，。").english("a", 90);
  cdb.ngrams(CdbNgrams().pair(u"一本", u"十", 3).triple(u".", u"一本", u"木", 3).bytes());
  return cdb.english("hi", 80).commonCharacters(u"一", u"你");
}

// A mode whose tables are damaged may be refused, and then there is nothing to type. The keys come
// by value because they are changed below.
void Write(CpTypist& typist, uint32_t mode, std::u16string keys) {
  if (RN5CPSetInputMode(typist.ling(), mode) != kRn5Ok) return;
  RN5ClearAllSymbs(&typist.info());
  // The digits 1 to 6 become the stroke codes 1 to 6, so "32" is typed as the codes 3 and 2.
  // Letters and the delimiter stay as they are.
  for (char16_t& key : keys) key = key >= '1' && key <= '6' ? static_cast<char16_t>(key - '0') : key;
  typist.type(keys);
  if (typist.build() != kRn5Ok) return;
  RN5CPPhrase phrase;
  RN5CPExternalSpell spell;
  uint16_t count = 0;
  RN5CPGetPhraseCount(typist.ling(), &count);
  // The phrases are fetched only to have the engine read them out of the image; what they say
  // doesn't matter.
  for (uint32_t i = 0; i < count; ++i) RN5CPGetPhrase(typist.ling(), i, &phrase, &spell, nullptr);
  RN5CPSelectPhrase(typist.ling(), count / 2u, &spell);
  typist.build();
  RN5CPCommitSelection(typist.ling());
  RN5ClearAllSymbs(&typist.info());
  // One more build with no keys, so that what the commit left behind is used without any input.
  typist.build();
}

void UseEverything(CpTypist& typist) {
  RN5CPLingInfo* ling = typist.ling();
  // The load may have refused the image. Past this point no status is looked at, because with a
  // damaged table each call may fail in its own way.
  if (!IsReady(ling)) return;
  // "6235234" is the code of 你 with its first stroke, 3, replaced by 6. The last two have
  // delimiters between strokes.
  for (const char16_t* keys : {u"3", u"32", u"6235234", u"1'", u"1'1'1"}) Write(typist, kCpStroke, keys);
  Write(typist, kCpCangjie, u"on");
  Write(typist, kCpQuickCangjie, u"of");
  RN5CPSetBilingual(ling);
  Write(typist, kCpPinyin, u"hi");
  RN5CPClearPartialSpell(ling);
  // The initials of 一本, typed while partial spelling is off. It is on again for what follows.
  Write(typist, kCpPinyin, u"yb");
  RN5CPSetPartialSpell(ling);
  RN5CPSetNameInput(ling);
  Write(typist, kCpPinyin, u"mu");
  RN5CPClearNameInput(ling);
  Write(typist, kCpPinyin, u"yiben");
  // This context is the first half of the pair 一本 and 十, so the build has an n-gram to look up.
  const uint16_t context[] = {u'一', u'本'};
  RN5CPSetContext(ling, context, 2);
  typist.build();
  const RN5CPPhrase phrase = Phrase(u"一本");
  uint16_t count = 0;
  RN5CPGetHomophonePhraseCount(ling, &phrase, &count);
  uint8_t strokes[kCpMaxStrokes];
  uint32_t length = kCpMaxStrokes;
  RN5CPSetInputMode(ling, kCpStroke);
  RN5CPGetCharStrokes(ling, u'你', strokes, &length, 0);
}

// Calls `use` with each byte changed and with each length.
template <typename Use>
void ForEachDamage(const Image& good, const Use& use) {
  for (size_t at = 0; at < good.size(); ++at) {
    for (uint8_t flip : {0x01, 0xFF}) {
      // A fresh copy each time, so damages never add up. A byte 0x05 becomes 0x04 and then 0xFA:
      // once a neighbouring value, once all bits turned.
      Image image = good;
      image[at] ^= flip;
      use(image);
    }
  }
  for (size_t size = 1; size < good.size(); ++size)
    use(Image(good.begin(), good.begin() + static_cast<ptrdiff_t>(size)));
}

class CpDamaged : public testing::Test {
 protected:
  void attach() { RN5CPUdbActivate(typist_.ling(), nullptr, buffer_.data(), static_cast<uint32_t>(buffer_.size())); }

  CpTypist typist_{EveryTable().bytes()};
  Image buffer_ = Image(8192);
};

TEST_F(CpDamaged, AsMainDatabase) {
  attach();
  ASSERT_EQ(typist_.status, kRn5Ok);
  UseEverything(typist_);
  ForEachDamage(EveryTable().bytes(), [&](const Image& image) {
    typist_.give(0, image);
    RN5CPLdbInit(typist_.ling(), 225, CpEngine::Read);
    // Loading a database can detach a user dictionary that doesn't suit it, so the buffer is
    // attached again after each load.
    attach();
    UseEverything(typist_);
  });
}

TEST_F(CpDamaged, AsCategory) {
  attach();
  // The same tables as a category. The main database stays whole here, so each failure comes from
  // the category's image.
  const Image good = EveryTable().category(kCategory).bytes();
  typist_.give(kCategory, good);
  ASSERT_EQ(RN5CPActivateCatDB(typist_.ling(), 225, kCategory), kRn5Ok);
  UseEverything(typist_);
  ForEachDamage(good, [&](const Image& image) {
    // If the last image was refused, the category isn't active and this has nothing to do, so the
    // status is ignored.
    RN5CPDeactivateCatDB(typist_.ling(), 225, kCategory);
    typist_.give(kCategory, image);
    RN5CPActivateCatDB(typist_.ling(), 225, kCategory);
    UseEverything(typist_);
  });
}

}  // namespace
