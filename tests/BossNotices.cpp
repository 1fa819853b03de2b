/*
 * Checks the small notices around bosses: what an entry costs, which bosses are back, and how
 * notices share the screen. Data is handed to a window by its type or its key, then the test taps
 * its buttons and looks at the screen, the scene and the gold. The tests without a fight need just
 * the game entered; the others go on to the main screen first.
 */
#include "core/Tables.h"
#include "loaddata/Boss.h"
#include "loaddata/Main.h"
#include "practice/PracticeServer.h"
#include "protocol/RoleProp.h"
#include "state/copy/CopyManager.h"
#include "state/player/RoleManager.h"
#include "state/world/HangupManager.h"
#include "support/PlayerTest.h"
#include "tables/Monster.h"

namespace zk {
namespace {

class BossNotices : public PlayerTest {
protected:
    void SetUp() override { enterGame(); }
};

TEST_F(BossNotices, WhatAnEntryTakesIsAskedFor) {
    int agreed = 0;
    // The callback is tied to this node, and the reference keeps it alive for as long as the test
    // may tap.
    Ref<Node> owner = new Node;
    open(BossItemTipsData{.itemId = 0x20030001,
                          .bagCount = 1,
                          .count = 3,
                          .txt = "挑战蛮荒禁地",
                          .countTxt = "需消耗3张通行证",
                          .priceTxt = "通行证不足，可花费100元宝进入",
                          .callback = {owner.get(), [&] { ++agreed; }}});
    shot("boss-item-tips");
    EXPECT_TRUE(sees("1/3"));
    tap("确定");
    // Agreeing runs the callback once but does not close the window. A tap outside it does.
    EXPECT_EQ(agreed, 1);
    EXPECT_TRUE(isOpen("BossItemTips"));
    tapAt({20, 20});
    EXPECT_FALSE(isOpen("BossItemTips"));
}

TEST_F(BossNotices, BossesThatAreBackWaitForEachOther) {
    // Two of the three monsters get a row. The third has none, and its notice must not stop the
    // queue.
    for (std::uint32_t id : {771u, 772u})
        require<MonsterConfig>().add({int(id), ""}) = {.name = "妖王" + std::to_string(id), .level = 80};
    open(BossReliveData{{.monsterId = 771, .sceneId = 1}});
    open(BossReliveData{{.monsterId = 772, .sceneId = 1}});
    open(BossReliveData{{.monsterId = 773, .sceneId = 1}}); // of which nothing is known
    shot("boss-relive");
    EXPECT_TRUE(sees("妖王771Lv.80"));
    // The notices queue up: the first tap uncovers 772, and two more leave nothing open, the
    // unknown 773 included.
    tap("立即前往");
    EXPECT_TRUE(sees("妖王772"));
    tap("立即前往");
    tap("立即前往");
    EXPECT_FALSE(isOpen("BossRelive"));
}

// Their notices ask for what the hall of bosses asks for, and the server takes it.
TEST_F(BossNotices, TheHomeOfBossesIsFreeFromAVipLevelOn) {
    constexpr int Home = 105054;
    constexpr std::uint32_t Boss = 0x70110002;
    enterMainScreen();
    PracticePlayer& player = *server().player();
    player.setProp(RoleProp::bindGold, 500);
    // Sets the level, waits for it to reach the client, then takes the way of the notice up to its
    // button. What happens next depends on the level alone.
    auto goAs = [&](std::int64_t vip) {
        player.setProp(RoleProp::vipLevel, vip);
        wait(.2);
        open(BossReliveData{{.monsterId = Boss, .sceneId = Home}});
        tap("立即前往");
        wait(1);
    };
    goAs(2);
    EXPECT_TRUE(isOpen("ConsumerGuide"));
    close("ConsumerGuide");
    // The window opened below reads its bosses from this state, so it is filled first.
    the<CopyManager>().getBossReliveData() = {.bossReliveDataList = {{Home, Boss, 0}}};
    player.setProp(RoleProp::vipLevel, 3);
    wait(.2);
    open("WisdomBossTips");
    tap("前往", 1);
    wait(.3);
    // Tapping must not move him yet. After he confirms, 500 less the price of 50 leaves 450.
    EXPECT_EQ(the<RoleManager>().getSceneId(), 1001) << "he is asked first";
    tap("确定");
    wait(2);
    EXPECT_EQ(the<RoleManager>().getSceneId(), Home);
    EXPECT_EQ(player.prop(RoleProp::bindGold), 450);
    the<CopyManager>().leave();
    wait(3);
    // At level 6 he enters without being asked, and the gold stays at 450. He has left the scene
    // before, or being there would prove nothing.
    goAs(6);
    wait(1);
    EXPECT_EQ(the<RoleManager>().getSceneId(), Home);
    EXPECT_EQ(player.prop(RoleProp::bindGold), 450);
}

// At the right edge each notice would cover the others.
TEST_F(BossNotices, TheLatestNoticeIsSeenAlone) {
    open(BossReliveData{{.monsterId = 771, .sceneId = 1}});
    open("OfflineOnlineTips");
    wait(.5);
    EXPECT_FALSE(sees("立即前往"));
    EXPECT_TRUE(sees("查看"));
    close("OfflineOnlineTips");
    // The older notice was hidden and not closed, so it returns when the newer one goes.
    EXPECT_TRUE(sees("立即前往"));
}

TEST_F(BossNotices, NoticesLeaveTheButtonsOfAFightFree) {
    enterMainScreen();
    // The place is measured before a notice opens. Tapping the bare point later hits whatever lies
    // on top, so a notice that covers the button makes the check fail.
    Point autoFight = find("挂机")->toScreen({10, 10});
    const std::pair<std::string_view, Data> notices[] = {{"BossRelive", BossReliveData{{.monsterId = 771}}},
                                                         {"OfflineOnlineTips", {}},
                                                         {"AdTips", AdTipsData{.type = "showFirstGiftAd"}},
                                                         {"TipsHint", {}},
                                                         {"WisdomRightTips", {}}};
    for (const auto& [key, data] : notices) {
        open(key, data);
        wait(1);
        shot("side-" + std::string(key));
        // Each tap switches the state over, so it is compared with the value just before and not
        // with a fixed one.
        bool before = the<HangupManager>().getHangup();
        tapAt(autoFight);
        EXPECT_NE(the<HangupManager>().getHangup(), before) << key;
        close(key);
    }
}

} // namespace
} // namespace zk
