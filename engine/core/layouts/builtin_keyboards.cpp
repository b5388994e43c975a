// The layouts that the library brings along, as XML texts.
#include "engine/core/layouts/builtin_keyboards.h"

#include <array>

namespace {

constexpr char kDeclaration[] = R"(<?xml version="1.0" encoding="UTF-8"?>
)";
constexpr char kEnd[] = R"(</keyboard>
)";

// Puts texts one behind the other, without their terminators.
template <size_t... kSizes>
constexpr auto Join(const char (&... parts)[kSizes]) {
  std::array<uint8_t, (0 + ... + (kSizes - 1))> text = {};
  size_t at = 0;
  const auto append = [&](const char* part, size_t length) {
    for (size_t i = 0; i < length; ++i) text[at++] = static_cast<uint8_t>(part[i]);
  };
  (append(parts, kSizes - 1), ...);
  return text;
}

// Digits with Latin letters and bopomofo.
constexpr char kPhonePage0[] = R"(  <area conditionValue="0">
    <key keyType="nonRegional" keyLabel="1" keyLeft="17.6000%" keyTop="0.0000%"
         keyCodes="0x31,0x1,0x3105,0x3109,0x311A" />
    <key keyType="nonRegional" keyLabel="2" keyLeft="35.2000%" keyTop="0.0000%"
         keyCodes="0x32,0x61,0x62,0x63,0x2,0x310D,0x3110,0x311E,0x3127" />
    <key keyType="nonRegional" keyLabel="3" keyLeft="52.800%" keyTop="0.0000%"
         keyCodes="0x33,0x64,0x65,0x66,0x3,0x3113,0x3117,0x3122,0x3126" />
    <key keyType="nonRegional" keyLabel="4" keyLeft="17.6000%" keyTop="25.0000%"
         keyCodes="0x34,0x67,0x68,0x69,0x4,0x3106,0x310A,0x311B" />
    <key keyType="nonRegional" keyLabel="5" keyLeft="35.2000%" keyTop="25.0000%"
         keyCodes="0x35,0x6a,0x6b,0x6c,0x5,0x310E,0x3111,0x311F,0x3128" />
    <key keyType="nonRegional" keyLabel="6" keyLeft="52.800%" keyTop="25.0000%"
         keyCodes="0x36,0x6d,0x6e,0x6f,0x6,0x3114,0x3118,0x3123" />
    <key keyType="nonRegional" keyLabel="7" keyLeft="17.6000%" keyTop="50.0000%"
         keyCodes="0x37,0x70,0x71,0x72,0x73,0x3107,0x310B,0x311C,0x311D" />
    <key keyType="nonRegional" keyLabel="8" keyLeft="35.2000%" keyTop="50.0000%"
         keyCodes="0x38,0x74,0x75,0x76,0x310F,0x3112,0x3120,0x3129" />
    <key keyType="nonRegional" keyLabel="9" keyLeft="52.800%" keyTop="50.0000%"
         keyCodes="0x39,0x77,0x78,0x79,0x7a,0x3115,0x3119,0x3124,0x3125" />
    <key keyType="nonRegional" keyLabel="0" keyLeft="33.0000%" keyTop="75.0000%" keyWidth="11.0000%"
         keyCodes="0x3108,0x310C,0x3121,0x3116" />
    <key keyType="nonRegional" keyLabel="*" keyLeft="52.8000%" keyTop="75.0000%" keyWidth="10.8000%"
         keyCodes="0x33,0x34,0x36,0x37" />
  </area>
)";

// The same with the bopomofo in alphabetical order and without a key for 0.
constexpr char kTabletPage0[] = R"(  <area conditionValue="0">
    <key keyType="nonRegional" keyLabel="1" keyLeft="17.6000%" keyTop="0.0000%"
         keyCodes="0x31,0x1,0x3105,0x3106,0x3107,0x3108" />
    <key keyType="nonRegional" keyLabel="2" keyLeft="35.2000%" keyTop="0.0000%"
         keyCodes="0x32,0x61,0x62,0x63,0x2,0x3109,0x310A,0x310B,0x310C" />
    <key keyType="nonRegional" keyLabel="3" keyLeft="52.800%" keyTop="0.0000%"
         keyCodes="0x33,0x64,0x65,0x66,0x3,0x310D,0x310E,0x310F,0x3110" />
    <key keyType="nonRegional" keyLabel="4" keyLeft="17.6000%" keyTop="25.0000%"
         keyCodes="0x34,0x67,0x68,0x69,0x4,0x3111,0x3112,0x3113,0x3114" />
    <key keyType="nonRegional" keyLabel="5" keyLeft="35.2000%" keyTop="25.0000%"
         keyCodes="0x35,0x6a,0x6b,0x6c,0x5,0x3115,0x3116,0x3117,0x3118" />
    <key keyType="nonRegional" keyLabel="6" keyLeft="52.800%" keyTop="25.0000%"
         keyCodes="0x36,0x6d,0x6e,0x6f,0x6,0x3119,0x3127,0x3128, 0x3129" />
    <key keyType="nonRegional" keyLabel="7" keyLeft="17.6000%" keyTop="50.0000%"
         keyCodes="0x37,0x70,0x71,0x72,0x73,0x311A,0x311B,0x311C,0x311D" />
    <key keyType="nonRegional" keyLabel="8" keyLeft="35.2000%" keyTop="50.0000%"
         keyCodes="0x38,0x74,0x75,0x76,0x311E,0x311F,0x3120,0x3121,0x3122" />
    <key keyType="nonRegional" keyLabel="9" keyLeft="52.800%" keyTop="50.0000%"
         keyCodes="0x39,0x77,0x78,0x79,0x7a,0x3123,0x3124,0x3125,0x3126" />
    <key keyType="nonRegional" keyLabel="*" keyLeft="52.8000%" keyTop="75.0000%" keyWidth="10.8000%"
         keyCodes="0x33,0x34,0x36,0x37" />
  </area>
)";

// Letters alone, for repeated taps.
constexpr char kPhonePage1[] = R"(  <area conditionValue="1">
    <key keyType="smartPunct" keyLabel="1" keyLeft="0.0000%" keyTop="0.0000%" keyCodes="0x0031" />
    <key keyType="nonRegional" keyLabel="a" keyLeft="33.00%" keyTop="0.0000%" keyCodes="0x61,0x62,0x63" />
    <key keyType="nonRegional" keyLabel="d" keyLeft="66.00%" keyTop="0.0000%" keyCodes="0x64,0x65,0x66" />
    <key keyType="nonRegional" keyLabel="g" keyLeft="0.0000%" keyTop="33.00%" keyCodes="0x67,0x68,0x69" />
    <key keyType="nonRegional" keyLabel="j" keyLeft="33.00%" keyTop="33.00%" keyCodes="0x6a,0x6b,0x6c" />
    <key keyType="nonRegional" keyLabel="m" keyLeft="66.00%" keyTop="33.00%" keyCodes="0x6d,0x6e,0x6f" />
    <key keyType="nonRegional" keyLabel="p" keyLeft="0.0000%" keyTop="66.00%" keyCodes="0x70,0x71,0x72,0x73" />
    <key keyType="nonRegional" keyLabel="t" keyLeft="33.00%" keyTop="66.00%" keyCodes="0x74,0x75,0x76" />
    <key keyType="nonRegional" keyLabel="w" keyLeft="66.00%" keyTop="66.00%" keyCodes="0x77,0x78,0x79,0x7a" />
  </area>
)";

// Latin letters.
constexpr char kQwertyRows[] = R"(  <row>
    <key keyType="regional" keyLabel="Q" keyCodes="0x51" />
    <key keyType="regional" keyLabel="W" keyCodes="0x57" />
    <key keyType="regional" keyLabel="E" keyCodes="0x45" />
    <key keyType="regional" keyLabel="R" keyCodes="0x52" />
    <key keyType="regional" keyLabel="T" keyCodes="0x54" />
    <key keyType="regional" keyLabel="Y" keyCodes="0x59" />
    <key keyType="regional" keyLabel="U" keyCodes="0x55" />
    <key keyType="regional" keyLabel="I" keyCodes="0x49" />
    <key keyType="regional" keyLabel="O" keyCodes="0x4F" />
    <key keyType="regional" keyLabel="P" keyCodes="0x50" />
  </row>
  <row>
    <void />
    <key keyType="regional" keyLabel="A" keyCodes="0x41" />
    <key keyType="regional" keyLabel="S" keyCodes="0x53" />
    <key keyType="regional" keyLabel="D" keyCodes="0x44" />
    <key keyType="regional" keyLabel="F" keyCodes="0x46" />
    <key keyType="regional" keyLabel="G" keyCodes="0x47" />
    <key keyType="regional" keyLabel="H" keyCodes="0x48" />
    <key keyType="regional" keyLabel="J" keyCodes="0x4A" />
    <key keyType="regional" keyLabel="K" keyCodes="0x4B" />
    <key keyType="regional" keyLabel="L" keyCodes="0x4C" />
    <void />
  </row>
  <row>
    <void />
    <key keyType="regional" keyLabel="Z" keyCodes="0x5A" />
    <key keyType="regional" keyLabel="X" keyCodes="0x58" />
    <key keyType="regional" keyLabel="C" keyCodes="0x43" />
    <key keyType="regional" keyLabel="V" keyCodes="0x56" />
    <key keyType="regional" keyLabel="B" keyCodes="0x42" />
    <key keyType="regional" keyLabel="N" keyCodes="0x4E" />
    <key keyType="regional" keyLabel="M" keyCodes="0x4D" />
    <void />
  </row>
)";

// The Chinese keypads for phones and tablets.
constexpr char kPadHead[] = R"(<keyboard primaryId="0x04" secondaryId="0x0A" addAltChars="false"
          keyWidth="17.6000%" keyHeight="25.0000%" verticalGap="1.5625%" horizontalGap="0.5300%"
          defaultLayoutWidth="320" defaultLayoutHeight="216">
)";

constexpr char kPadEnglishHead[] = R"(<keyboard primaryId="0x09" secondaryId="0x06"
          keyWidth="17.6000%" keyHeight="25.0000%" verticalGap="1.5625%" horizontalGap="0.5300%"
          defaultLayoutWidth="320" defaultLayoutHeight="216">
)";

constexpr char kQwertyEnglishHead[] = R"(<keyboard primaryId="0x09" secondaryId="0x07"
          keyWidth="8.118%" keyHeight="25.0000%" verticalGap="1.875%" horizontalGap="0.5200%"
          defaultLayoutWidth="320" defaultLayoutHeight="216">
)";

constexpr char kPinyinHead[] = R"(<keyboard primaryId="0x04" secondaryId="0x0D"
          keyWidth="8.118%" keyHeight="25.0000%" verticalGap="1.875%" horizontalGap="0.5200%"
          defaultLayoutWidth="320" defaultLayoutHeight="216">
)";

// Bopomofo. The places of the tone marks carry their digits.
constexpr char kBopomofoText[] = R"(<keyboard primaryId="0x04" secondaryId="0x0E"
          keyWidth="8.118%" keyHeight="18.043%" verticalGap="1.0%" horizontalGap="1.0%"
          defaultLayoutWidth="240" defaultLayoutHeight="90">
  <row keyWidth="7.010%">
    <key keyType="regional" keyLabel="ㄅ" keyCodes="0x3105" />
    <key keyType="regional" keyLabel="ㄉ" keyCodes="0x3109" />
    <key keyType="nonRegional" keyLabel="3" />
    <key keyType="nonRegional" keyLabel="4" />
    <key keyType="regional" keyLabel="ㄓ" keyCodes="0x3113" />
    <key keyType="nonRegional" keyLabel="6" />
    <key keyType="nonRegional" keyLabel="7" />
    <key keyType="regional" keyLabel="ㄚ" keyCodes="0x311A" />
    <key keyType="regional" keyLabel="ㄞ" keyCodes="0x311E" />
    <key keyType="regional" keyLabel="ㄢ" keyCodes="0x3122" />
    <key keyType="regional" keyLabel="ㄦ" keyCodes="0x3126" />
  </row>
  <row>
    <void />
    <key keyType="regional" keyLabel="ㄆ" keyCodes="0x3106" />
    <key keyType="regional" keyLabel="ㄊ" keyCodes="0x310A" />
    <key keyType="regional" keyLabel="ㄍ" keyCodes="0x310D" />
    <key keyType="regional" keyLabel="ㄐ" keyCodes="0x3110" />
    <key keyType="regional" keyLabel="ㄔ" keyCodes="0x3114" />
    <key keyType="regional" keyLabel="ㄗ" keyCodes="0x3117" />
    <key keyType="regional" keyLabel="ㄧ" keyCodes="0x3127" />
    <key keyType="regional" keyLabel="ㄛ" keyCodes="0x311B" />
    <key keyType="regional" keyLabel="ㄟ" keyCodes="0x311F" />
    <key keyType="regional" keyLabel="ㄣ" keyCodes="0x3123" />
    <void />
  </row>
  <row>
    <void />
    <key keyType="regional" keyLabel="ㄇ" keyCodes="0x3107" />
    <key keyType="regional" keyLabel="ㄋ" keyCodes="0x310B" />
    <key keyType="regional" keyLabel="ㄎ" keyCodes="0x310E" />
    <key keyType="regional" keyLabel="ㄑ" keyCodes="0x3111" />
    <key keyType="regional" keyLabel="ㄕ" keyCodes="0x3115" />
    <key keyType="regional" keyLabel="ㄘ" keyCodes="0x3118" />
    <key keyType="regional" keyLabel="ㄨ" keyCodes="0x3128" />
    <key keyType="regional" keyLabel="ㄜ" keyCodes="0x311C" />
    <key keyType="regional" keyLabel="ㄠ" keyCodes="0x3120" />
    <key keyType="regional" keyLabel="ㄤ" keyCodes="0x3124" />
    <void />
  </row>
  <row>
    <void />
    <key keyType="regional" keyLabel="ㄈ" keyCodes="0x3108" />
    <key keyType="regional" keyLabel="ㄌ" keyCodes="0x310C" />
    <key keyType="regional" keyLabel="ㄏ" keyCodes="0x310F" />
    <key keyType="regional" keyLabel="ㄒ" keyCodes="0x3112" />
    <key keyType="regional" keyLabel="ㄖ" keyCodes="0x3116" />
    <key keyType="regional" keyLabel="ㄙ" keyCodes="0x3119" />
    <key keyType="regional" keyLabel="ㄩ" keyCodes="0x3129" />
    <key keyType="regional" keyLabel="ㄝ" keyCodes="0x311D" />
    <key keyType="regional" keyLabel="ㄡ" keyCodes="0x3121" />
    <key keyType="regional" keyLabel="ㄥ" keyCodes="0x3125" />
    <void />
  </row>
)";

// Double pinyin: each key stands for an initial and for the finals that follow one.
constexpr char kDoublePinyinText[] = R"(<keyboard primaryId="0x04" secondaryId="0x0F" addAltChars="false"
          keyWidth="7.565%" keyHeight="22.043%" verticalGap="1.0%" horizontalGap="1.0%"
          defaultLayoutWidth="480" defaultLayoutHeight="300">
  <row>
    <void />
    <key keyType="regional" keyCodes="0xf240,0xf259,0xf263" />  <!-- q er iu -->
    <key keyType="regional" keyCodes="0xf245,0xf256" />  <!-- w ei -->
    <key keyType="regional" keyCodes="0xf255" />  <!-- e -->
    <key keyType="regional" keyCodes="0xf241,0xf257" />  <!-- r en -->
    <key keyType="regional" keyCodes="0xf244,0xf258" />  <!-- t eng -->
    <key keyType="regional" keyCodes="0xf247,0xf262,0xf265" />  <!-- y iong ong -->
    <key keyType="regional" keyCodes="0xf243,0xf267" />  <!-- sh u -->
    <key keyType="regional" keyCodes="0xf233,0xf25a" />  <!-- ch i -->
    <key keyType="regional" keyCodes="0xf24a,0xf264,0xf26f" />  <!-- (no initial) o uo -->
    <key keyType="regional" keyCodes="0xf23f,0xf266" />  <!-- p ou -->
    <void />
  </row>
  <row>
    <void />
    <key keyType="regional" keyCodes="0xf250" />  <!-- a -->
    <key keyType="regional" keyCodes="0xf242,0xf251" />  <!-- s ai -->
    <key keyType="regional" keyCodes="0xf234,0xf254" />  <!-- d ao -->
    <key keyType="regional" keyCodes="0xf236,0xf252" />  <!-- f an -->
    <key keyType="regional" keyCodes="0xf237,0xf253" />  <!-- g ang -->
    <key keyType="regional" keyCodes="0xf238,0xf25d,0xf26b" />  <!-- h iang uang -->
    <key keyType="regional" keyCodes="0xf239,0xf25c" />  <!-- j ian -->
    <key keyType="regional" keyCodes="0xf23a,0xf261" />  <!-- k ing -->
    <key keyType="regional" keyCodes="0xf23b,0xf260" />  <!-- l in -->
    <void />
  </row>
  <row>
    <void />
    <key keyType="regional" keyCodes="0xf248,0xf26e" />  <!-- z un -->
    <key keyType="regional" keyCodes="0xf246,0xf269,0xf26c,0xf271" />  <!-- x uai ue ve -->
    <key keyType="regional" keyCodes="0xf232,0xf26a" />  <!-- c uan -->
    <key keyType="regional" keyCodes="0xf249,0xf26d,0xf270" />  <!-- zh ui v -->
    <key keyType="regional" keyCodes="0xf231,0xf25b,0xf268" />  <!-- b ia ua -->
    <key keyType="regional" keyCodes="0xf23d,0xf25e" />  <!-- n iao -->
    <key keyType="regional" keyCodes="0xf23c,0xf25f" />  <!-- m ie -->
    <void />
  </row>
  <row>
    <key keyType="function" keyLabel=".?123" keyName="RN5KEY_DIGITLAYOUT" keyWidth="11.81%" />
    <key keyType="function" keyLabel="lang" keyName="RN5KEY_LANGUAGE" keyWidth="11.81%" />
    <key keyType="function" keyLabel="space" keyName="RN5KEY_SPACE" keyWidth="42.80%" />
    <key keyType="function" keyLabel=".?123" keyName="RN5KEY_DIGITLAYOUT" keyWidth="18.82%" />
    <key keyType="function" keyLabel="hide" keyName="RN5KEY_HIDE" />
  </row>
)";

// Korean, consonants left and vowels right.
constexpr char kQwertyKoreanText[] = R"(<keyboard primaryId="0x12" secondaryId="0x09" addAltChars="false"
          keyWidth="8%" keyHeight="21.5%" verticalGap="2%" horizontalGap="2%"
          defaultLayoutWidth="480" defaultLayoutHeight="200">
  <row>
    <key keyType="regional" keyLabel="ᄇ" keyLabelShifted="ᄈ" />
    <key keyType="regional" keyLabel="ᄌ" keyLabelShifted="ᄍ" />
    <key keyType="regional" keyLabel="ᄃ" keyLabelShifted="ᄄ" />
    <key keyType="regional" keyLabel="ᄀ" keyLabelShifted="ᄁ" />
    <key keyType="regional" keyLabel="ᄉ" keyLabelShifted="ᄊ" />
    <key keyType="regional" keyLabel="ᅭ" />
    <key keyType="regional" keyLabel="ᅧ" />
    <key keyType="regional" keyLabel="ᅣ" />
    <key keyType="regional" keyLabel="ᅢ" keyLabelShifted="ᅤ" />
    <key keyType="regional" keyLabel="ᅦ" keyLabelShifted="ᅨ" />
  </row>
  <row>
    <void />
    <key keyType="regional" keyLabel="ᄆ" />
    <key keyType="regional" keyLabel="ᄂ" />
    <key keyType="regional" keyLabel="ᄋ" />
    <key keyType="regional" keyLabel="ᄅ" />
    <key keyType="regional" keyLabel="ᄒ" />
    <key keyType="regional" keyLabel="ᅩ" />
    <key keyType="regional" keyLabel="ᅥ" />
    <key keyType="regional" keyLabel="ᅡ" />
    <key keyType="regional" keyLabel="ᅵ" />
    <void />
  </row>
  <row>
    <key keyType="function" keyLabel="shft" keyName="RN5KEY_SHIFT" keyWidth="11.2%" />
    <void />
    <key keyType="regional" keyLabel="ᄏ" />
    <key keyType="regional" keyLabel="ᄐ" />
    <key keyType="regional" keyLabel="ᄎ" />
    <key keyType="regional" keyLabel="ᄑ" />
    <key keyType="regional" keyLabel="ᅲ" />
    <key keyType="regional" keyLabel="ᅮ" />
    <key keyType="regional" keyLabel="ᅳ" />
    <void />
    <key keyType="function" keyLabel="bck" keyName="RN5KEY_BACK" keyWidth="11.2%" />
  </row>
  <row>
    <key keyType="function" keyLabel=".?123" keyName="RN5KEY_DIGITLAYOUT" keyWidth="11.2%" />
    <key keyType="function" keyLabel="lang" keyName="RN5KEY_LANGUAGE" keyWidth="11.2%" />
    <key keyType="function" keyLabel="space" keyName="RN5KEY_SPACE" keyWidth="42.80%" />
    <key keyType="function" keyLabel=".?123" keyName="RN5KEY_DIGITLAYOUT" keyWidth="11.2%" />
    <key keyType="function" keyLabel="hide" keyName="RN5KEY_HIDE" />
  </row>
)";

// The Korean phone keypad: vowels are composed of three strokes, consonants come by repeated taps.
constexpr char kPadKoreanText[] = R"(<keyboard primaryId="0x12" secondaryId="0x06" addAltChars="false"
          keyWidth="22%" keyHeight="22%" borderGap="2%" verticalGap="2%" horizontalGap="2%"
          defaultLayoutWidth="320" defaultLayoutHeight="200">
  <row>
    <key keyType="nonRegional" keyLabel="ᅵ" keyMultitapChars="ᅵ" />
    <key keyType="nonRegional" keyLabel="ᆞ" keyMultitapChars="ᆞ" />
    <key keyType="nonRegional" keyLabel="ᅳ" keyMultitapChars="ᅳ" />
    <key keyType="function" keyLabel="bck" keyName="RN5KEY_BACK" />
  </row>
  <row>
    <key keyType="nonRegional" keyLabel="ᄀᄏ" keyMultitapChars="ᄀᄏᄁ" />
    <key keyType="nonRegional" keyLabel="ᄂᄅ" keyMultitapChars="ᄂᄅ" />
    <key keyType="nonRegional" keyLabel="ᄃᄐ" keyMultitapChars="ᄃᄐᄄ" />
    <key keyType="function" keyLabel="ret" keyName="RN5KEY_RETURN" />
  </row>
  <row>
    <key keyType="nonRegional" keyLabel="ᄇᄑ" keyMultitapChars="ᄇᄑᄈ" />
    <key keyType="nonRegional" keyLabel="ᄉᄒ" keyMultitapChars="ᄉᄒᄊ" />
    <key keyType="nonRegional" keyLabel="ᄌᄎ" keyMultitapChars="ᄌᄎᄍ" />
    <key keyType="function" keyLabel=".?123" keyName="RN5KEY_DIGITLAYOUT" />
  </row>
  <row>
    <key keyType="function" keyLabel="*" keyName="RN5KEY_OPTION" />
    <key keyType="nonRegional" keyLabel="ᄋᄆ" keyMultitapChars="ᄋᄆ" />
    <key keyType="function" keyLabel="#" keyName="RN5KEY_SPACE" />
    <key keyType="function" keyLabel="Hide" keyName="RN5KEY_HIDE" />
  </row>
)";

constexpr auto kPad = Join(kDeclaration, kPadHead, kPhonePage0, kPhonePage1, kEnd);
constexpr auto kPadTablet = Join(kDeclaration, kPadHead, kTabletPage0, kPhonePage1, kEnd);
constexpr auto kPadEnglish = Join(kDeclaration, kPadEnglishHead, kPhonePage0, kEnd);
constexpr auto kQwertyEnglish = Join(kDeclaration, kQwertyEnglishHead, kQwertyRows, kEnd);
constexpr auto kPinyin = Join(kDeclaration, kPinyinHead, kQwertyRows, kEnd);
constexpr auto kBopomofo = Join(kDeclaration, kBopomofoText, kEnd);
constexpr auto kDoublePinyin = Join(kDeclaration, kDoublePinyinText, kEnd);
constexpr auto kQwertyKorean = Join(kDeclaration, kQwertyKoreanText, kEnd);
constexpr auto kPadKorean = Join(kDeclaration, kPadKoreanText, kEnd);

}  // namespace

const RN5KeyboardText padDB = {kPad.data(), kPad.size()};
const RN5KeyboardText padTabletDB = {kPadTablet.data(), kPadTablet.size()};
const RN5KeyboardText padEnDB = {kPadEnglish.data(), kPadEnglish.size()};
const RN5KeyboardText qwertyEnDB = {kQwertyEnglish.data(), kQwertyEnglish.size()};
const RN5KeyboardText pinyinDB = {kPinyin.data(), kPinyin.size()};
const RN5KeyboardText bpmfDB = {kBopomofo.data(), kBopomofo.size()};
const RN5KeyboardText doublepinyinDB = {kDoublePinyin.data(), kDoublePinyin.size()};
const RN5KeyboardText qwertyKorDB = {kQwertyKorean.data(), kQwertyKorean.size()};
const RN5KeyboardText padKorDB = {kPadKorean.data(), kPadKorean.size()};
