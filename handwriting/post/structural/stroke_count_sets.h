// Simple Chinese characters by the number of strokes that they are written with, to tell that somebody wrote more.
#pragma once

#include <string_view>

inline constexpr std::u16string_view kTwoStrokes = u"丁七乙九了二人入八几刀刁力匕十卜又厂儿";
inline constexpr std::u16string_view kThreeStrokes =
    u"万丈三上下丫丸乃于亡兀凡勺千卄叉口土士夕大子孑寸小尸山川工乞巾干广弈才亏女己已巳弓门个久之么也及与亿"
    u"义卫飞刃习马乡";
inline constexpr std::u16string_view kFourStrokes =
    u"不丑中丰丱丹亐云互五井亢什仁仄仆仇今介以允元內公六円冗冘凶分刈勻勾勿化卅升午卞友反壬天太夫夬夭孔少尺"
    u"巴廿引心戈戶手扎支文斗斤方日曰月木欠止比氏水火爪父片牙牛犬王瓦开无专艺厅区历尤匹车巨屯切冈贝见毛气长"
    u"币仍仅从乏仓氏欠风匀乌凤为忆订计认队办予劝双书幻丐歹仑讥邓";
inline constexpr std::u16string_view kFiveStrokes =
    u"玉刊示末未击打巧正扑扒功扔去甘世古节本术可丙左厉右石布龙平灭轧东卡北占业旧帅归且旦目叶甲申叮电号田由"
    u"史只央兄叼叫另叨叹四生失禾丘付仗代仙们仪白仔他斥瓜乎丛令用甩印乐句匆册犯外处冬鸟务包饥主市立闪兰半汁"
    u"汇头汉宁穴它讨写让礼训必议讯记永司尼民出辽奶奴加召皮边发孕圣对台矛纠母幼丝";
inline constexpr std::u16string_view kSixStrokes =
    u"式刑动扛寺吉扣考托老执巩圾扩扫地扬场耳共芒亚芝朽朴机权过臣再协西压厌在有百存而页匠夸夺灰达列死成夹轨"
    u"邪划迈毕至此贞师尘尖劣光当早吐吓虫曲团同吊吃因吸吗屿帆岁回岂刚则肉网年朱先丢舌竹迁乔伟传乒乓休伍伏优"
    u"伐延件任伤价份华仰仿伙伪自血向似后行舟全会杀合兆企众爷创肌朵杂危旬旨负各名多争色壮冲冰庄庆亦刘齐交次"
    u"衣产决充妄闭问闯羊并关米灯州汗污江池汤忙兴宇守宅字安讲军许论农讽设访寻那迅尽导异孙阵阳收阶阴防奸如妇"
    u"好她妈戏羽观欢买红纤级约纪驰巡";
