/*
 * Checks the helpers that turn numbers, durations, moments, items, attributes and player ids into
 * the words, pictures and keys on the screen, and the filter for what players write. Each test
 * compares results with fixed values, mostly at the edges: zero, negative, just past a unit,
 * unknown ids. Within a test the order can matter, because setting the clock or pushing player
 * data changes what the later lines get.
 */
#include "module/util/GameUtil.h"

#include "base/Clock.h"
#include "core/DateUtil.h"
#include "core/Lexicon.h"
#include "state/player/RoleManager.h"
#include "support/PlayerTest.h"

namespace zk {
namespace {

using namespace GameUtil;

class GameUtilTest : public PlayerTest {
protected:
    GameUtilTest() { enterGame(); }
};

// Only the first row of a braced list has to name the type: the loop deduces the list's element
// type from it, and the other rows are converted to that.
template <class Given> struct Row {
    Given given;
    std::string_view expected;
};

TEST_F(GameUtilTest, Numbers) {
    // Digits are cut and not rounded: 19999 is 1.9999万 and shows 1.9万. From two digits before the
    // point on, the decimal goes too, so 123456 gives 12万.
    for (auto [number, text] : {Row<double>{9999, "9999"},
                                {10000, "1万"},
                                {12345, "1.2万"},
                                {19999, "1.9万"},
                                {123456, "12万"},
                                {150000000, "1.5亿"},
                                {0, "0"},
                                {-12345, "-1.2万"}})
        EXPECT_EQ(getNumShow(number), text);
    EXPECT_EQ(getQMoneyNumShow(12345, true), "1.2w");
    // A leading ten has no 一 (十二), but within a larger number it has one (一百一十). A gap of several
    // zeros is read as a single 零, as in 1001.
    for (auto [number, text] : {Row<int>{5, "五"},
                                {10, "十"},
                                {12, "十二"},
                                {20, "二十"},
                                {105, "一百零五"},
                                {110, "一百一十"},
                                {1001, "一千零一"},
                                {10012, "一万零一十二"},
                                {120000, "十二万"},
                                {100000000, "一亿"},
                                {-5, "负五"},
                                {0, "零"}})
        EXPECT_EQ(numToChineseNum(number), text);
    EXPECT_EQ(getLevelStrByOne(60), "60级");
    // 20060 splits at 10000 into 2 and 60.
    EXPECT_EQ(getLevelStrByOne(20060), "2转60级");
    // Length counts characters and not UTF-8 bytes. Short text is filled up with full-width
    // spaces, longer text is cut.
    EXPECT_EQ(stringToLenString("攻击", 4), "攻击　　");
    EXPECT_EQ(stringToLenString("攻击力", 2), "攻击");
    // The limit is measured from the text itself at the same size 20, so the test doesn't depend
    // on the width of a font.
    EXPECT_EQ(getStringByWidth("三个字", getStringWidth("三个", 20), 20), "三个");
}

TEST_F(GameUtilTest, LengthsOfTime) {
    // Units that are zero are left out, so 93600 seconds give only a day and two hours, yet 0 must
    // still say 0秒. A negative time has no text at all.
    for (auto [seconds, text] : {Row<double>{3725, "1小时2分5秒"}, {93600, "1天2小时"}, {0, "0秒"}})
        EXPECT_EQ(getCountTimeStr2(seconds), text);
    EXPECT_EQ(getCountTimeStr2(-1), std::nullopt);
    EXPECT_EQ(getCountTimeStr2(3725, true), "01时02分05秒");
    // A timer drops fractions, lets hours run past 24 and stops at zero.
    for (auto [seconds, text] : {Row<double>{3725.9, "01:02:05"}, {90000, "25:00:00"}, {-3, "00:00:00"}}) {
        EXPECT_EQ(getTimerString(seconds), text);
        EXPECT_EQ(DateUtil::getTimeStr3(seconds), text);
    }
    EXPECT_EQ(timeFormat("%M:%S", 90), "01:30");
    // Without %H the hour goes into the minutes: 3725 = 62 * 60 + 5. The colour before the pattern
    // stays as it is, and so does a percent sign that begins no field.
    EXPECT_EQ(timeFormat("#4e6070%M:%S", 3725), "#4e607062:05");
    EXPECT_EQ(timeFormat("%H:%M:%S 100%", 3725), "01:02:05 100%");
    EXPECT_EQ(DateUtil::getTimeStr4(3725), "1时2分5秒");
    EXPECT_EQ(DateUtil::getTimeStr4(5), "5秒");
    EXPECT_EQ(DateUtil::getTimeStr5(0), "0时0分");

    std::int64_t now = std::int64_t(getTimerS());
    EXPECT_EQ(getCountTimeStr(now + 86400 + 3725), "1天01时02分05秒");
    EXPECT_EQ(getCountTimeStr(now), std::nullopt);
    // 90061 is one day, one hour, one minute and one second. The same distance into the past
    // leaves 0.
    EXPECT_EQ(getCountTimeData(now + 90061).day, 1);
    EXPECT_EQ(getCountTimeData(now - 90061).s, 0);
}

TEST_F(GameUtilTest, Moments) {
    std::int64_t may = openTime2Time({.year = 2024, .month = 5, .day = 1, .hour = 10});
    EXPECT_EQ(timeFormat("%Y-%m-%d %H:%M:%S", double(may)), "2024-05-01 10:00:00");
    EXPECT_EQ(openTime2Time({}), -1);
    EXPECT_EQ(getZeroTime(may), may - 36000);

    the<Clock>().set(double(may)); // a Wednesday
    // At 10:00 the same day still counts for 20:30, but not for 9:00, which moves on a week to the
    // 8th. With {7, 5} Friday the 3rd wins over Sunday, whatever the order in the list.
    EXPECT_EQ(getNextOpenTime({3}, 20, 30)->getDay(), 1);
    EXPECT_EQ(getNextOpenTime({3}, 9, 0)->getDay(), 8);
    EXPECT_EQ(getNextOpenTime({7, 5}, 9, 0)->getDay(), 3);
    EXPECT_EQ(getNextOpenTime({}, 9, 0), std::nullopt);

    EXPECT_EQ(getOpenServerDay(), 1) << "while it is unknown";
    // 36001 seconds before 10:00 is 23:59:59 of the day before. That one second makes it day 1, so
    // 10:00 lies on day 2, and openDay below counts from the same moment.
    push(GCPlayerDataUpdata{.baseAttrI64 = {{RoleProp::serverOpenTime, may - 36001}}});
    EXPECT_EQ(getOpenServerDay(), 2) << "days turn at midnight";
    EXPECT_EQ(openTime2Time({.openDay = 2, .hour = 10}), may);
}

TEST_F(GameUtilTest, ItemsInWords) {
    // The picture comes from the item's id first, then from the given file name, and last from a
    // placeholder.
    EXPECT_EQ(getItemIcon(0x101120A0), "icon/equip/sword.png");
    EXPECT_EQ(getItemIcon(0, "stone.png"), "icon/item/stone.png");
    EXPECT_EQ(getItemIcon(0x2FFFFFFF), "image/cm_null.png");
    EXPECT_EQ(getBorderSkin(4), "#common2plist/beibao_pinzhi_zi.png");
    EXPECT_EQ(getBorderSkin(77), "#common2plist/beibao_pinzhi_bai.png");
    EXPECT_EQ(getQuality(ItemData(0x101120A0)), 2);
    EXPECT_EQ(getQuality(ItemData(0x2FFFFFFF)), std::nullopt);
    for (auto [itemId, key] :
         {std::pair{0xA0100001u, RoleProp::gold}, {0xA0300001u, RoleProp::tael}, {0x20000001u, RoleProp::bindGold}})
        EXPECT_EQ(getItemProp(itemId), key);
    EXPECT_EQ(getItemProp(0x101120A0), 0);
    EXPECT_EQ(getEquipPosName(0x10100000) + getEquipPosKey(0x10100000), "武器weapon");
    EXPECT_EQ(getEquiptLevelStr(0) + getEquiptLevelStr(40), "不限4阶");
    EXPECT_EQ(getGemLevel(0x200C0305), 5);

    // Equal ids are added up only when their bind is equal too: 1 + 2 = 3 for item 7, while its
    // five bound ones keep an entry of their own. Entries stay in the order of their first
    // appearance.
    std::vector<Reward> merged = mergeItems({{7, 1, 0}, {8, 1, 0}, {7, 2, 0}, {7, 5, 1}});
    ASSERT_EQ(merged.size(), 3u);
    EXPECT_EQ(merged[0].count, 3);
    EXPECT_EQ(merged[2].bind, 1);
}

TEST_F(GameUtilTest, Attributes) {
    EXPECT_EQ(getPropAdd({.key = RoleProp::attack, .value = 120}), "攻击 +120");
    EXPECT_EQ(getAttrValueByKey(1005, 250), "2.5");
    EXPECT_EQ(getPropName(RoleProp::gold), "元宝");
    EXPECT_EQ(getPropName(int(0xA0300001)), "铜钱");
    EXPECT_EQ(getPropIcon(RoleProp::tael), "#common2plist/icon_tongbi.png");
    EXPECT_EQ(getPropIcon(424242), "");

    // Key 5 is in both lists and adds up to 30. Keys 5 and 6 weigh 40 and key 2 weighs 2, so the
    // power is 1200 + 40 + 8 = 1248.
    std::vector<ItemAttr> both = combineProp({{5, 10}, {6, 1}}, {{5, 20}, {2, 4}});
    ASSERT_EQ(both.size(), 3u);
    EXPECT_EQ(both[0].value, 30);
    EXPECT_DOUBLE_EQ(getPowerByAttr(both), 30 * 40 + 40 + 4 * 2);
    EXPECT_DOUBLE_EQ(getPowerByAttr({{23, 7}, {5, -1}}), 7)
        << "a key without a weight counts 1, what is not rolled yet nothing";
    push(GCPlayerDataUpdata{.baseAttr = {{RoleProp::attack, 1100}}});
    EXPECT_DOUBLE_EQ(getPowerByAttr({{1005, 1000}}), 4000) << "100 points of attack";
}

TEST_F(GameUtilTest, ColoursAndPlayers) {
    EXPECT_EQ(getQualityRGBString(2), "#19bf5b");
    EXPECT_EQ(getQualityRGBString(9, 3), "#ffaae6");
    EXPECT_EQ(getQualityColorName(5), "橙色");
    for (std::string_view text : {"#4e6070", "4e6070", "##4e6070"})
        EXPECT_EQ(parseColor3bString(parseColor3b(text)), "#4e6070");
    // Text that is no full colour becomes white.
    for (std::string_view text : {"", "#12", "#zzzzzz"}) EXPECT_EQ(parseColor3bString(parseColor3b(text)), "#ffffff");

    // A player's id carries his server's number in the upper 32 bits. 10012 is shown as S12, and
    // an id that is no number leaves the name without a server.
    std::string player = std::to_string(std::int64_t(10012) << 32 | 5);
    EXPECT_EQ(getServerId(player), 10012);
    EXPECT_EQ(getServerAndName(player, "张三"), "S12.张三");
    EXPECT_EQ(getServerAndName("monster", "雕王"), "雕王");
    EXPECT_EQ(getHumanObjType(2), 0x10120001u);
    EXPECT_EQ(getXianYuanImage(0).step, 0);
    // Steps run from 1 to 10 and then begin again, so 20 is still step 10 and 21 is step 1. Only 0
    // has step 0.
    EXPECT_EQ(getXianYuanImage(20).step, 10);
    EXPECT_EQ(getXianYuanImage(21).step, 1);
}

TEST_F(GameUtilTest, WhatPlayersMayWrite) {
    EXPECT_EQ(Lexicon::delErrorChar("#ff0000爱<line:1>你<fs90><e>3</e>##ff0000#"), "爱你") << "marks go as a whole";
    // What forms no whole mark loses only its signs: the c of <c> stays. Line breaks and four-byte
    // characters go, spaces and common punctuation stay.
    EXPECT_EQ(Lexicon::delErrorChar("a#b<c>\n 好*!\xF0\x9F\x98\x80"), "abc 好*!");
    EXPECT_TRUE(Lexicon::isLegal("云中客"));
    std::string offending;
    // A name is judged more strictly than a message: the space that delErrorChar keeps is refused
    // here and handed back as the offending part.
    EXPECT_FALSE(Lexicon::isLegal("云 中客", &offending));
    EXPECT_EQ(offending, " ");
}

} // namespace
} // namespace zk
