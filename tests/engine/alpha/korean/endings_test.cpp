#include "engine/alpha/korean/endings.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "tests/support/korean_typist.h"
#include "tests/support/korean_words.h"

namespace {

// Both keyboards: their databases spell words in different keys.
TEST(KoreanEndings, MakeWordsOfWords) {
  std::map<uint32_t, KoreanTypist::Image> images;
  for (const bool keypad : {false, true}) {
    images[keypad ? kKoTrikeyDatabase : kKoStandardDatabase] =
        KoreanDatabase(keypad)
            .words({u"집",       u"학교", u"서울",   u"친구",     u"학생", u"먹다",  u"먹어",   u"가다",
                    u"가",       u"오다", u"만들다", u"듣다",     u"덥다", u"짓다",  u"어떻다", u"들어가다",
                    u"어떡하다", u"그거", u"연락",   u"떠오르다", u"잇다", u"뒤잇다"})
            .bytes();
  }
  KoreanTypist typist(images);
  const auto isWord = [&typist](const std::u16string& text) {
    RN5KHangul hangul = {};
    hangul.length = static_cast<uint16_t>(text.size());
    std::copy(text.begin(), text.end(), hangul.text);
    return IsInflectedWord(&typist.korean(), hangul);
  };
  for (const bool keypad : {false, true}) {
    ASSERT_EQ(typist.changeKeyboard(keypad), kRn5Ok);
    for (const char16_t* word :
         {u"집",         u"집에",     u"집에서는",   u"집에선",     u"집으로",     u"학교로",     u"서울로",
          u"친구랑",     u"학교다",   u"학교였어",   u"학생이에요", u"학생이라는", u"친구들한테", u"학생입니다",
          u"먹고",       u"먹는데요", u"먹으면서",   u"먹을까",     u"먹더니",     u"먹기는",     u"먹지도",
          u"먹어서",     u"먹어봐",   u"먹어줄래",   u"먹어야지",   u"먹었어요",   u"먹었습니까", u"먹겠지만",
          u"먹는다고",   u"가면",     u"갈게요",     u"간다면서",   u"갔어",       u"갔던",       u"가셨어요",
          u"오십시오",   u"옵니다",   u"만드는",     u"만들게요",   u"만드세요",   u"들으니까",   u"더우면",
          u"더운데",     u"지을게",   u"어떨까",     u"들어갔어",   u"어떡해",     u"그건",       u"그걸",
          u"친구세요",   u"학생님",   u"학교까지면", u"집에서요",   u"연락드려요", u"먹을거야",   u"먹는게",
          u"먹었나봐",   u"먹어야돼", u"먹지마",     u"안가요",     u"왜먹어",     u"학생아",     u"학생이가",
          u"친구한테서", u"집까진",   u"떠올랐어",   u"이으면",     u"뒤잇는",     u"잇고"}) {
      EXPECT_TRUE(isWord(word)) << testing::PrintToString(std::u16string(word));
    }
    for (const char16_t* text :
         {u"",       u"집는", u"학교은", u"서울으로", u"학교을", u"먹면",   u"먹니다", u"가습니다", u"갔",     u"먹",
          u"에서",   u"집집", u"집ㄴ",   u"먹었",     u"고요",   u"만드고", u"들고",   u"더우고",   u"먹우면", u"우면",
          u"어떡하", u"먹아", u"집여서", u"그먹어",   u"학굘",   u"학교이", u"짓을",   u"짓어",     u"잇어"}) {
      EXPECT_FALSE(isWord(text)) << testing::PrintToString(std::u16string(text));
    }
  }
  EXPECT_FALSE(isWord(std::u16string(kKoMaxKeys, u'시')));
}

}  // namespace
