// Lists of characters that share a part which is easily taken for something else.
#pragma once

// A right part that the recogniser knows: the character, then the part.
inline constexpr char16_t kRightParts[] =
    u"做故 树对 吼孔 猴侯 褂卦 掛卦 键建 健建 渐斩 谢射 娜那 哪那 挪那 例列 锻段 缎段 倒到 搬般 湖胡 糊胡 蝴胡 枴加 "
    u"翻羽 涨张 "
    u"潮朝 翔羽 橄敢 摊难 滩难 啊阿 概既 溉既 测则 侧则 恻则 淋林 琳林";

// Three dots of water on the left.
inline constexpr char16_t kWaterLeft[] =
    u"梁汀汁汇汉汐汔汕汗汛汜汝江池污汤汪汰汲汶汽汾沃沆沈沉沐沙沟没沣沥沦沧沪沫沮沱河油治沼沽沾沿泄泊法泛波泣泥注泪泯泱"
    u"泳泸泻"
    u"泼泽洁洄洋洌洒洗洛洞津洪洲洳活洼洽派流浃浅浇浊测济浏浑浒浓浙浜浣浦浩浪浮浴海浸涂消涉涌涎涓涕涛涝涞涟涡涣涤润涧涨"
    u"涩涪涮涯"
    u"液涵涸涿淀淄淇淋淑淘淡淫淮深淳混淹添清渊渍渐渔渝渡渤渥温渭港渴游渺湃湖湘湛湮湾湿溃溅溉溏源溢溪溯溶溺滂滋滑滔滚滞"
    u"满滥滨滩"
    u"滴漂漆漏演漫漱漾潇潋潘潜潦潮澄澈澎澜澡澳激";
// A heart on the left.
inline constexpr char16_t kHeartLeft[] =
    u"忆忏忙忧快忬怀怅怔怕怖怜怡性怩怪怯怵恍恒恤恨恸悄悅悍悔悖悚悟悦悴悵惊惜惟惦惧惨惭惮惴惶愉愐愜愣愧愵慌慘慚";
inline constexpr char16_t kGates[] = u"门闩闪闫闭问闯闰闲间闵闷闸闹闺闻闽阀阁阅阎阐阔阙";
// Dots at the foot.
inline constexpr char16_t kHeartBelow[] =
    u"炶忌忍忐忑志忘忠念忽忿态怂怒急怨总意思恁恋恐恕恙恭息恳恶恿悉悠患您悬悲惑惩想惹愁愈愚感愿慈慕慧慰杰烈热烹焦然煎煞"
    u"煦照煮只";
// A dot last, above the foot.
inline constexpr char16_t kDotted[] = u"心必怀东乐亲仆以办孙小扑示系外你下不京头杀杯补褂卦协亦练炼拣秹苏处除玉余条";
// A dot at the upper right.
inline constexpr char16_t kDotUpperRight[] = u"我求书术式试犬伏球发拔拨泼忧优尤犹扰献默代捕哺辅甫袱就武龙拢陇珑";
