/*
 * Plays the guild war for territories from the map through the fight to the change of owner,
 * against a practice server whose state the tests read and alter directly. The fight tests first
 * set the clock, because the phase follows from it: about 10:14 guessing closes and the war runs,
 * about 10:19 the winners are named, and by 10:24 a new round is open. Waiting moves that clock
 * on. The player acts through the screens, while requests that a screen would hold back go
 * straight to the server, so that its own refusal is tested as well.
 */
#include "core/Date.h"
#include "events/Combat.h"
#include "events/World.h"
#include "loaddata/Battle.h"
#include "loaddata/Copy.h"
#include "practice/Buffs.h"
#include "practice/Days.h"
#include "practice/Fight.h"
#include "practice/Guild.h"
#include "practice/Territories.h"
#include "protocol/Copy.h"
#include "protocol/CopyDef.h"
#include "protocol/Friend.h"
#include "protocol/RoleProp.h"
#include "protocol/Territory.h"
#include "state/people/EmailManager.h"
#include "state/player/RoleManager.h"
#include "state/world/TaskFindWayManager.h"
#include "state/world/WorldManager.h"
#include "support/OtherPlayer.h"
#include "support/PlayerTest.h"

#include <algorithm>

namespace zk {
namespace {

constexpr std::uint32_t Totem = 0x70113401, OwnFlag = 0x70113402;

// The hero leads the third guild. It holds the third territory, and fights for the second one first.
class TerritoryWar : public PlayerTest {
protected:
    // The clock is set before the main screen is entered, so that what is loaded on the way
    // belongs to the chosen minute. It isn't frozen: a test that starts at 13:30 reaches the war
    // just by waiting.
    void startAt(int minute, int second) {
        startsWith({"Guild"});
        the<Clock>().stopByHand(Date::at(2026, 12, 22, 10, minute, second));
        enterMainScreen();
    }
    void openMap() {
        open("GangBattle");
        wait(.4);
    }
    PracticePlayer& player() { return *server().player(); }
    PracticeWar& war() { return practiceWar(server()); }
    GangId own() { return the<RoleManager>().getHumanData()->getGangId(); }
    // Membership is kept twice, in the guild's record under the player's id and in the player's
    // own gangId, so both are set. The property is a number while GangId is text, and stoll throws
    // when the id doesn't begin with one.
    void join(PracticePlayer& other, const GangId& id) {
        PracticeGuild& guild = practiceGuilds(server()).at(id);
        guild.record().memberList[other.role.playerId] = {.memberId = other.role.playerId,
                                                          .memberName = other.role.roleName};
        other.setProp(RoleProp::gangId, std::stoll(id));
    }
    void strikeTotem(PracticePlayer& by) {
        for (auto& [id, monster] : by.data<PracticeScene>().monsters)
            if (monster.objType == Totem) practiceHurt(by, id, monster.hp);
    }
};

TEST_F(TerritoryWar, TakesTurnsWithTheSiege) {
    for (int day = 21; day < 28; ++day) { // from Monday on
        the<Clock>().stopByHand(Date::at(2026, 12, day, 20, 10, 0));
        bool isWarDay = day % 2 == 0;
        EXPECT_EQ(practiceActTime(CopyDef::Copy_ID_LIGEAN) > 0, isWarDay) << day;
        EXPECT_EQ(practiceActTime(CopyDef::COPY_ID_SIEGE) > 0, !isWarDay) << day;
    }
}

TEST_F(TerritoryWar, TheMapTellsWhoHoldsAndWhoMeetsWhom) {
    open("NetState");
    startAt(5, 0);
    openMap();
    shot("territories");
    EXPECT_TRUE(sees("玉虚域") && sees("太清域")) << "his own and the next one";
    EXPECT_TRUE(sees("2026年12月22日10时14分")) << "when it is announced";
    tap(findNamed("territory6"));
    wait(.2);
    shot("territory-info");
    EXPECT_TRUE(sees("玄冰域第6城") && sees("青云门")) << "with its neighbour's guild";
    tapAt({20, 20});
    EXPECT_FALSE(sees("玄冰域第6城"));
    // The holders change places on the server alone, without a message to the client. Just the
    // data fetched after the lost connection can bring the new name onto the map.
    std::swap(war().holders[1], war().holders[3]);
    cut();
    wait(8);
    EXPECT_TRUE(sees("紫霄域")) << "what has changed while the connection was lost";
    server().silent = true;
    close("GangBattle"), open("GangBattle");
    push(GCGetLiegeanceDataRsp{.ligeanceToGangData = {{4, {"7", "鬼影", "甲"}}, {9, {"88", "乙盟", "乙"}}},
                               .ligeanceList = {{5, {"9", "鬼影"}}, {6, {own(), "我"}}}});
    wait(.1);
    EXPECT_TRUE(sees("乙盟"));
    EXPECT_FALSE(sees("鬼影")) << "that is no guild";
    EXPECT_TRUE(sees("赤焰域")) << "which the rival's slot stands for";
}

TEST_F(TerritoryWar, AGuildIsBackedOnceAndBeforeTheWar) {
    startAt(13, 30);
    openMap();
    tap("胜负竞猜");
    wait(.2);
    shot("territory-guess");
    tap(findNamed("support1"));
    wait(.3);
    // The buttons take no second guess, so this one is sent past the screen. The server has to
    // keep entrants[1], the guild behind support1.
    the<MsgManager>().request(CGGuessWinGangReq{war().entrants[2]});
    wait(.3);
    EXPECT_EQ(war().guesses.at(player().role.playerId), war().entrants[1]) << "the first one counts";
    EXPECT_TRUE(sees("已支持"));
    forgetSent();
    tap(findNamed("support3"));
    EXPECT_EQ(sent<CGGuessWinGangReq>(), 0);
    // With the guess cleared and the map opened anew, the buttons can be used again. Otherwise
    // support3 would still be spent, and its turning grey below would say nothing about the war.
    war().guesses.clear();
    close("GangBattle");
    openMap();
    tap("胜负竞猜");
    wait(.2);
    EXPECT_FALSE(findNamed("support3")->isGrey());
    ASSERT_TRUE(comes([this] { return war().runs; }, 40));
    wait(.3);
    EXPECT_TRUE(findNamed("support3")->isGrey()) << "the war has begun under his hand";
    the<MsgManager>().request(CGGuessWinGangReq{war().entrants[3]});
    wait(.2);
    EXPECT_TRUE(war().guesses.empty());
}

TEST_F(TerritoryWar, FromTheSquareToTheNewOwner) {
    startAt(14, 10);
    OtherPlayer newcomer(server());
    join(*newcomer, own());
    for (PracticePlayer* one : {&player(), &*newcomer})
        one->setProp(RoleProp::serverOpenTime, practiceMidnight()); // the first war is an activity of its first days
    // The war is running already and the server takes no more guesses, so this one is written into
    // its state.
    war().guesses[player().role.playerId] = own();
    openMap();
    tap("进入战场");
    wait(2);
    ASSERT_EQ(the<RoleManager>().getCopyId(), CopyDef::Copy_ID_LIGEAN);
    EXPECT_FALSE(isOpen("GangBattle"));
    close("GangBattleStrategy");
    strikeTotem(player());
    wait(1.5);
    EXPECT_TRUE(war().ahead.contains(own()) || comes([this] { return war().ahead.contains(own()); }, 5));
    player().data<PracticeFight>().secondsLeft = 1;
    wait(2);
    ASSERT_TRUE(isOpen(CopyOverData::key));
    EXPECT_TRUE(sees("太清域"));
    EXPECT_EQ(player().itemCount(0x20040003), 1) << "what the map has promised";
    shot("territory-won");
    tap("确定");
    wait(2);
    the<Clock>().stopByHand(Date::at(2026, 12, 22, 10, 18, 58));
    // The list is held by reference and grows with the mails that arrive, so its length has to be
    // noted before the war is decided.
    const auto& mails = the<EmailManager>().getOrderEmailList();
    std::size_t before = mails.size();
    ASSERT_TRUE(comes([this] { return !war().winners.empty(); }, 10));
    wait(.3);
    EXPECT_EQ(mails.size(), before + 2) << "for his guess, and for the place of his guild";
    EXPECT_EQ(newcomer.heard<GCNewEmailNotify>(), 0) << "who hasn't fought for it";
    EXPECT_EQ(war().holders[2], own());
    openMap();
    EXPECT_TRUE(sees("太清域")) << "is his now";
    tap("胜负竞猜");
    wait(.2);
    EXPECT_TRUE(sees("胜利"));
    shot("territory-winners");
    the<Clock>().stopByHand(Date::at(2026, 12, 22, 10, 24, 10));
    ASSERT_TRUE(comes([this] { return war().winners.empty(); }, 10));
    wait(.3);
    EXPECT_FALSE(findNamed("support1")->isGrey()) << "the next war can be guessed at";
    // The guild began with the third territory and has won the second, so its next goal is the
    // first.
    EXPECT_EQ(practiceWarTerritory(server(), own()), 1);
}

TEST_F(TerritoryWar, ABetterBannerStandsLonger) {
    startAt(14, 10);
    practiceEnterScene(player(), CopyDef::Copy_ID_LIGEAN, CopyDef::Copy_ID_LIGEAN);
    // Returns the share of life that the own flag keeps over 20 seconds. Each call fills the flag
    // up first, so the loss at one banner level doesn't run into the next: at level 1 more than 3
    // percent must be gone, at level 10 less than 1 percent.
    auto left = [this](int bannerLevel) {
        practiceGuild(player())->info.bannerLevel = bannerLevel;
        auto& monsters = player().data<PracticeScene>().monsters;
        auto flag = std::ranges::find(monsters, OwnFlag, [](const auto& entry) { return entry.second.objType; });
        flag->second.hp = flag->second.maxHp;
        wait(20);
        return double(flag->second.hp) / double(flag->second.maxHp);
    };
    EXPECT_LT(left(1), .97);
    EXPECT_GT(left(10), .99);
}

TEST_F(TerritoryWar, RivalsWhoPlayMeetInTheWar) {
    startAt(14, 10);
    OtherPlayer mate(server(), "同门"), rival(server(), "对手");
    join(*mate, own());
    join(*rival, practiceWarRival(server(), own()));
    for (PracticePlayer* one : {&player(), &*mate, &*rival})
        practiceEnterScene(*one, CopyDef::Copy_ID_LIGEAN, CopyDef::Copy_ID_LIGEAN);
    wait(1);
    EXPECT_TRUE(player().shares<PracticeScene>(*mate) && player().shares<PracticeScene>(*rival));
    EXPECT_EQ(player().prop(RoleProp::camp), 11);
    EXPECT_EQ(mate->prop(RoleProp::camp), 11);
    EXPECT_EQ(rival->prop(RoleProp::camp), 12);
    strikeTotem(*rival);
    wait(1.5);
    EXPECT_EQ(rival.heard<GCLigeanceTotemAffiliationRsp>(), 1);
    GangId his = practiceWarRival(server(), own());
    EXPECT_TRUE(comes([&] { return war().ahead.contains(his); }, 6)) << "whatever the scores were before";
    EXPECT_FALSE(war().ahead.contains(own()));
}

// ---- chariots

TEST_F(TerritoryWar, ChariotsAreSoldToEachSideByItsOwnMan) {
    startAt(14, 10);
    practiceEnterScene(player(), CopyDef::Copy_ID_LIGEAN, CopyDef::Copy_ID_LIGEAN);
    wait(1);
    close("GangBattleStrategy");
    forgetSent();
    // The hero attacks here, so the seller "2" must neither stay open nor ask the server for
    // resources. The next test opens "1" from the same side and can buy.
    open(GangBattleToolData{"2"});
    frame();
    EXPECT_FALSE(isOpen(GangBattleToolData::key)) << "that is the defenders'";
    EXPECT_EQ(sent<CGLigeanceSelfResDataReq>(), 0);
    the<WorldManager>().getHero()->setPosition({300, 860});
    the<EventManager>().dispatchEvent(EventName::MAP_FIND_WAY_TO_OBJ, FindWayEvent{.toObjId = "1601_NPC_1"});
    ASSERT_TRUE(comes([this] { return isOpen(GangBattleToolData::key); }, 20));
    wait(.2);
    shot("territory-chariots");
    // In the button names the first digit picks the chariot and the second the way to pay: buy11
    // needs resources, buy12 gold, and buy23 bound gold for the chariot with buff 72.
    tap(findNamed("buy11"));
    waitFor("资源不足");
    EXPECT_EQ(sent<CGBuyChariotReq>(), 0);
    // The price is 80, and it is tried from both sides: with 79 the screen refuses, with 80 the
    // purchase goes through and leaves exactly 0.
    player().setProp(RoleProp::bindGold, 79);
    wait(.1);
    tap(findNamed("buy23"));
    waitFor("绑元不足");
    player().setProp(RoleProp::bindGold, 80);
    wait(.1);
    tap(findNamed("buy23"));
    EXPECT_FALSE(isOpen(GangBattleToolData::key));
    wait(.3);
    EXPECT_EQ(player().prop(RoleProp::bindGold), 0);
    EXPECT_EQ(last<CGBuyChariotReq>().buffId, 72);
    EXPECT_TRUE(findNamed("chariot"));
}

TEST_F(TerritoryWar, GoldIsAskedFor) {
    startAt(14, 10);
    practiceEnterScene(player(), CopyDef::Copy_ID_LIGEAN, CopyDef::Copy_ID_LIGEAN);
    wait(1);
    close("GangBattleStrategy");
    open(GangBattleToolData{"1"});
    wait(.2);
    tap(findNamed("buy12"));
    EXPECT_TRUE(sees("是否花费20元宝购买弩车？"));
    EXPECT_EQ(sent<CGBuyChariotReq>(), 0);
    tap("购买");
    EXPECT_EQ(last<CGBuyChariotReq>().type, 2);
    wait(.5);
    // The other chariot is asked for past the screen while he still has the first, so the server
    // has to take buff 71 away when it gives 72.
    the<MsgManager>().request(CGBuyChariotReq{72, 2});
    wait(2.5);
    EXPECT_TRUE(practiceHasBuff(player(), 72));
    EXPECT_FALSE(practiceHasBuff(player(), 71)) << "he is one chariot at a time";
    open(GangBattleToolData{"1"});
    the<MsgManager>().request(CGExitCopyReq{});
    wait(2.5);
    EXPECT_FALSE(isOpen(GangBattleToolData::key)) << "nobody needs one outside";
}

} // namespace
} // namespace zk
