#include "practice/People.h"
#include "protocol/Friend.h"
#include "protocol/Love.h"
#include "protocol/RoleProp.h"
#include "state/people/FriendManager.h"
#include "state/people/LoveManager.h"
#include "state/player/RoleManager.h"
#include "support/PlayerTest.h"

using namespace zk;

class Friends : public PlayerTest {
protected:
    FriendManager& friends = the<FriendManager>();
    LoveManager& love = the<LoveManager>();
};

TEST_F(Friends, AnswerAndStayInTheirLists) {
    startsWith({"Friend"});
    enterGame();
    ASSERT_EQ(friends.getApplyFriendList().size(), 2u);
    PlayerId first = friends.getApplyFriendList()[0].playerId, second = friends.getApplyFriendList()[1].playerId;
    std::size_t count = friends.getFriendList().size();
    friends.onOkAddFriendReq(FriendAnswer::Accept, first);
    friends.onOkAddFriendReq(FriendAnswer::Block, second);
    friends.onAddReq(practicePersonId(100));
    wait(.1);
    EXPECT_TRUE(friends.getApplyFriendList().empty());
    EXPECT_TRUE(friends.isFriendList(first));
    EXPECT_TRUE(friends.isBlackFriendList(second));
    EXPECT_EQ(friends.getFriendList().size(), count + 2);
    EXPECT_EQ(friends.getFriendList().back().playerId, practicePersonId(100));
    friends.onRemoveFriendReq(first);
    friends.openFriendModule();
    wait(.1);
    EXPECT_FALSE(friends.isFriendList(first)) << "the server knows it, too";
}

TEST_F(Friends, MarryOnceTheyAreCloseEnough) {
    startsWith({"Friend", "Love"});
    enterGame();
    push(GCPlayerDataUpdata{.baseAttr = {{RoleProp::level, 80}}});
    the<MsgManager>().request(CGGetMarryFriendReq{});
    wait(.1);
    PlayerId chosen = practicePersonId(24);
    the<MsgManager>().request(CGProposeMarriageReq{chosen, "", 1});
    wait(.1);
    EXPECT_FALSE(love.isMarry()) << "their intimacy is too small";
    friends.onCGPresentFriendFlowerReq(chosen, 2, 20); // some of them have to be bought
    wait(.1);
    the<MsgManager>().request(CGProposeMarriageReq{chosen, "", 1});
    wait(.1);
    ASSERT_TRUE(love.isMarry());
    EXPECT_EQ(the<RoleManager>().getHumanData()->getMarryPlayerId(), chosen);

    int level = love.getTie().conjugalTieLevel;
    EXPECT_TRUE(love.getRedRedState(LoveManager::Tie));
    the<MsgManager>().request(CGGrowConjugalTieLevelReq{});
    the<MsgManager>().request(CGGrowLoveFlowerReq{2});
    wait(.1);
    EXPECT_EQ(love.getTie().conjugalTieLevel, level + 1);
    EXPECT_EQ(love.getFlower().loveFlowerLevel, 2);
    the<MsgManager>().request(CGDivorceMarryReq{});
    wait(.1);
    EXPECT_FALSE(love.isMarry());
}
