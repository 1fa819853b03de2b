/*
 * Sends and opens red packets through their windows and through LuckyMoneyManager, and checks
 * requests, money and texts. Names and wishes are written by players, so signs that could be taken
 * for markup must appear as plain text. One test keeps the server silent to show that the windows
 * bear it, and the last checks the length of a wish without any game.
 */
#include "loaddata/LuckyMoney.h"
#include "module/modules/LuckyMoney/Blessing.h"
#include "practice/PracticeServer.h"
#include "protocol/Login.h"
#include "protocol/RoleProp.h"
#include "state/item/BagManager.h"
#include "state/people/LuckyMoneyManager.h"
#include "state/player/RoleManager.h"
#include "support/PlayerTest.h"

namespace zk {
namespace {

constexpr ItemId Small = 0x20E0F011, Guild = 0x20E0F021;

class RedPackets : public PlayerTest {
protected:
    void start() {
        startsWith({"RedPackets"});
        enterGame();
    }
};

TEST_F(RedPackets, AreChosenWrittenAndSent) {
    start();
    open("LuckyMoneyMain");
    wait(.2);
    shot("redpacket-main");
    tap("查看规则");
    EXPECT_TRUE(isOpen("CopyRule"));
    close("CopyRule");
    tap("小吉世界红包");
    wait(.2);
    EXPECT_TRUE(sees("（5-10）"));
    tap("10", 1);
    wait(.1);
    shot("redpacket-keyboard");
    // "0" and "7" make 07, which is read as 7 and lies within the 5 to 10 allowed. The request
    // below must carry this number.
    for (const char* key : {"0", "7"}) tap(key);
    tap("确定");
    wait(.1);
    EXPECT_TRUE(sees("7"));
    tap("普通红包");
    shot("redpacket-send");
    tap("发红包");
    wait(.3);
    EXPECT_EQ(last<CGSendRedGiftReq>().count, 7);
    EXPECT_EQ(last<CGSendRedGiftReq>().type, RedGiftSplit::Average);
    EXPECT_TRUE(sees("拥有：1"));
    tap("仙盟红包");
    wait(.1);
    tap("小吉仙盟红包");
    wait(.2);
    forgetSent();
    tap("发红包");
    EXPECT_EQ(sent<CGSendRedGiftReq>(), 0) << "he has no guild";
    EXPECT_TRUE(sees("请先加入仙盟"));
    // Takes away the guild packets he has, so choosing one shows where to get more.
    server().player()->takeItem(Guild, 2);
    wait(.1);
    tap("小吉仙盟红包");
    wait(.1);
    EXPECT_TRUE(sees("获得途径"));
    shot("redpacket-source");
    server().player()->giveItem(Guild, 3);
    wait(.1);
    EXPECT_TRUE(sees("拥有：3")) << "he comes back with some";
}

TEST_F(RedPackets, AreOpenedOnce) {
    start();
    auto& service = the<LuckyMoneyManager>();
    open("LuckyMoneyRecord");
    wait(.2);
    EXPECT_TRUE(sees("还没有人发红包"));
    // The wish has a colour sign and a line break: the sign must stay visible as text, and the
    // break is dropped.
    service.SendRedGiftRsq(Small, 5, RedGiftSplit::Average, "#ff0000大吉\n大利");
    wait(.2);
    EXPECT_FALSE(sees("还没有人发红包")) << "it comes to the open list";
    shot("redpacket-record");
    std::int64_t before = the<RoleManager>().getHumanData()->getProp(RoleProp::bindGold);
    tap("拆红包");
    wait(.5);
    shot("redpacket-opens");
    tap("查看详情");
    EXPECT_FALSE(isOpen("LuckyMoneyGain")) << "nothing else while it opens";
    wait(1.5);
    ASSERT_TRUE(isOpen("LuckyMoneyGain"));
    shot("redpacket-gain");
    EXPECT_TRUE(sees("#ff0000大吉大利")) << "wishes are text";
    std::int64_t id = service.getRedPacketList().front().redBagId, own = service.getMoneyFromPacket(id);
    // Whole numbers: 88 among 5 gives 17 each, and the remaining 3 are not in his share.
    EXPECT_EQ(own, 88 / 5);
    EXPECT_EQ(the<RoleManager>().getHumanData()->getProp(RoleProp::bindGold), before + own);
    // Asking again for the same packet must leave the money as it is.
    service.OpenRedGiftReq(id);
    wait(.3);
    EXPECT_EQ(the<RoleManager>().getHumanData()->getProp(RoleProp::bindGold), before + own);
    EXPECT_FALSE(service.isCanOpen(id));
}

TEST_F(RedPackets, ShowWhatTheServerForgets) {
    enterGame();
    server().silent = true;
    push(GCRedGiftDataRsp{{{.redBagId = 1, .sendPlayer = "#00ff00甲<fs90>"}, {.redBagId = 2, .lastTimes = -5}}});
    // Packets 1 and 2 are known, the second with a negative count; 3 was not announced at all.
    // Each must open without an answer.
    for (std::int64_t id : {1, 2, 3}) {
        open(LuckyMoneyGainData{id});
        wait(.1);
        if (id == 1) EXPECT_TRUE(sees("＃00ff00甲＜fs90＞的红包"));
        if (id == 1) EXPECT_TRUE(sees("手慢了"));
        close("LuckyMoneyGain");
    }
    for (auto [id, giver] : {std::pair{7, "青萝"}, {8, "云中鹤"}})
        push(GCOpenRedGiftRsp{{.redBagId = id, .sendPlayer = giver}});
    wait(.1);
    EXPECT_TRUE(sees("云中鹤的红包")) << "the latest";
    // No packet has this item number; opening and closing must simply pass.
    open(LuckyMoneySendData{12345});
    close("LuckyMoneySend");
}

TEST(Blessing, HoldsSoMuch) {
    auto repeat = [](std::string_view sign, int times) {
        std::string text;
        while (times--) text += sign;
        return text;
    };
    // A Chinese sign counts two and a Latin letter one, up to 40. Ten of the first and twenty
    // letters fill it, 20 + 20, as do thirty letters and five signs, 30 + 10.
    struct Case {
        std::string typed, kept;
    } cases[] = {{repeat("福", 25), repeat("福", 20)},
                 {repeat("x", 50), repeat("x", 40)},
                 {repeat("福", 10) + repeat("x", 30), repeat("福", 10) + repeat("x", 20)},
                 {repeat("x", 30) + repeat("福", 9), repeat("x", 30) + repeat("福", 5)},
                 {"", ""}};
    for (const Case& c : cases) EXPECT_EQ(luckymoney::cutBlessing(c.typed), c.kept);
}

} // namespace
} // namespace zk
