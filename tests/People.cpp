/*
 * Checks what the client's managers keep about others: friends and enemies, the guild, the two
 * teams of a duel, a viewed player, and what career transfers give. The tests work on the managers
 * directly, without opening a screen. Most of them push a server message or build an answer and
 * read the result at once; the friend requests go to the practice server and back, so they need a
 * short wait.
 */
#include "practice/People.h"

#include "practice/PracticeServer.h"
#include "protocol/GameDef.h"
#include "state/battle/PvpAcrossManager.h"
#include "state/growth/ChangeCareerManager.h"
#include "state/people/FriendManager.h"
#include "state/people/GangManager.h"
#include "state/player/OtherPlayerData.h"
#include "support/PlayerTest.h"

namespace zk {
namespace {

// What the client knows of others.
class People : public PlayerTest {
protected:
    People() {
        enterGame();
        // Read after enterGame(), since the id comes with the player who enters.
        own = the<RoleManager>().getPlayerId();
    }
    PlayerId own;
};

TEST_F(People, FriendsAndEnemiesStandInListsOfTheirOwn) {
    auto& friends = the<FriendManager>();
    PlayerId one = practicePersonId(77), other = practicePersonId(78);
    friends.onAddFriendReq(one);
    friends.onAddHatredReq(other);
    wait(.1);
    EXPECT_TRUE(friends.isFriendList(one));
    EXPECT_TRUE(friends.isFriendHatredList(other));
    EXPECT_FALSE(friends.isBlackFriendList(other));
    friends.onRemoveFriendReq(one);
    friends.onRemoveHatredListReq(other);
    wait(.1);
    EXPECT_FALSE(friends.isFriendList(one) || friends.isFriendHatredList(other));
}

TEST_F(People, TheGuildChangesInPlace) {
    auto& gang = the<GangManager>();
    GangRecord record{.name = "凌霄"};
    record.memberList = {{"1", {.memberId = "1", .memberName = "甲", .power = 10}},
                         {"2", {.memberId = "2", .memberName = "乙", .post = GangPost::Leader, .power = 5}},
                         {own, {.memberId = own, .memberName = "我", .power = 20, .gangTicket = 9}}};
    push(GCGangInfoRsp{.gangData = record, .haveRequest = 1});
    auto names = [&gang] {
        std::string all;
        for (const GangMember* member : gang.getGangMemberData()) all += member->memberName;
        return all;
    };
    // The leader stands first though his power of 5 is the least; then 我 with 20 comes before 甲
    // with 10.
    EXPECT_EQ(names(), "乙我甲");
    // The 9 is the gangTicket of the hero's own entry.
    EXPECT_EQ(gang.getRoomMoneyValue(), 9);
    // A notice carries just the changes. Level 3 is taken over, the name it leaves empty stays,
    // and the post Outside takes member 1 off the list.
    push(GCGangChangeNotify{.intData = {.level = 3},
                            .memberMap = {{"1", {.memberId = "1", .post = GangPost::Outside}}}});
    EXPECT_EQ(names(), "乙我");
    EXPECT_EQ(gang.getGangInfoData().level, 3);
    EXPECT_EQ(gang.getGangInfoData().name, "凌霄");
    push(GCDeleteGangNotify{});
    // Without a guild there is no leader, so callers must expect null.
    EXPECT_EQ(gang.getBangZhuInfo(), nullptr);
}

TEST_F(People, DuelsKnowTheOtherTeam) {
    auto& duels = the<PvpAcrossManager>();
    // The message doesn't say which team is whose: the enemies are those of the team without the
    // hero's id. The index counts from 1 within the team, so player 6 has 2.
    push(GCGet2v4GameInfoRsp{.team2 = {{.playerId = own}}, .team4 = {{.playerId = "5"}, {.playerId = "6"}}});
    EXPECT_TRUE(duels.getIsEnemy("6"));
    EXPECT_FALSE(duels.getIsEnemy(own) || duels.getIsEnemy("7"));
    EXPECT_EQ(duels.getCacheGameInfoIndexMap().at("6").index, 2);
}

TEST_F(People, AViewedPlayerHasWhatWasMadeOfHisSlots) {
    GCGetPlayerDetailInfoRsp answer;
    answer.humanData = {.playerId = "9", .roleName = "他", .baseAttr = {{RoleProp::attack, 70}}};
    // The item and its strengthening come in two maps with the slot as key; otherPlayer() joins
    // them into one piece, here a weapon of level 8.
    answer.equips[GameDef::WEAPON] = {.itemId = 0x101120A0};
    answer.eqstreData[GameDef::WEAPON].intensifyLevel = 8;
    OtherPlayerData other = otherPlayer(answer);
    EXPECT_EQ(other.battleData->getProp(RoleProp::attack), 70);
    EXPECT_EQ(other.equips.at(GameDef::WEAPON)->getEqstreData().intensifyLevel, 8);
}

TEST_F(People, TransfersTellWhatTheyGive) {
    auto& transfers = the<ChangeCareerManager>();
    EXPECT_EQ(transfers.getChangeCareerTaskId().taskId, 0);
    EXPECT_EQ(transfers.getGainEquipListByCount(ChangeCareerManager::ONECHANGE).size(), 3u);
    // A count without skills gives an empty list and doesn't fail.
    EXPECT_TRUE(transfers.getUnLockSkillListByCount(5).empty());
    auto attrs = transfers.getMergeAttrByStep(2);
    ASSERT_FALSE(attrs.empty());
    EXPECT_LT(attrs[0].value, attrs[0].nextValue);
    EXPECT_EQ(transfers.getAllFourStepName().size(), 12u);
    push(GCGetTransCareerStepRsp{4, 7});
    EXPECT_EQ(transfers.getDoneSteps(ChangeCareerManager::FOURCHANGE), 7);
}

} // namespace
} // namespace zk
