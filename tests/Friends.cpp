/*
 * Checks the friend manager without any screen. Requests go through its methods to the practice
 * server, and after a short wait its lists must show the answers.
 */
#include "practice/People.h"
#include "protocol/Friend.h"
#include "state/people/FriendManager.h"
#include "support/PlayerTest.h"

#include <algorithm>

using namespace zk;

class Friends : public PlayerTest {
protected:
    FriendManager& friends = the<FriendManager>();
};

TEST_F(Friends, WhoIsThereComesFirst) {
    startsWith({"Friend"});
    enterGame();
    auto isHere = [](const FriendRecord& one) { return one.lastTime == 0; };
    // A lastTime of 0 means present. The line below demands both kinds, as a list of one kind
    // would pass this check anyway.
    EXPECT_TRUE(std::ranges::is_partitioned(friends.getFriendList(), isHere));
    EXPECT_TRUE(isHere(friends.getFriendList().front()) && !isHere(friends.getFriendList().back()));
}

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
    // Two more: the accepted applicant and person 100; the blocked one doesn't count.
    EXPECT_EQ(friends.getFriendList().size(), count + 2);
    EXPECT_EQ(friends.getFriendList().back().playerId, practicePersonId(100));
    friends.onRemoveFriendReq(first);
    // Opening the module would bring the friend back if only the client had dropped him.
    friends.openFriendModule();
    wait(.1);
    EXPECT_FALSE(friends.isFriendList(first)) << "the server knows it, too";
}
