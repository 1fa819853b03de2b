/*
 * Plays through courtship, wedding, divorce, what a couple grows, their copy and their child,
 * partly with a practice person who answers by himself and partly with an OtherPlayer who answers
 * only when the test tells her to. Requests leave through taps, managers or MsgManager, the
 * practice server changes its records, and the tests compare these with the client's managers and
 * visible texts. Two players have to go through befriend() before one proposes. Many steps depend
 * on time, so comes() and waitFor() wait up to a limit, while fixed waits stand where something
 * must not happen.
 */
#include "loaddata/Love.h"

#include "base/Clock.h"
#include "core/Language.h"
#include "core/RedPointManager.h"
#include "core/Tables.h"
#include "engine/EditBox.h"
#include "events/Day.h"
#include "loaddata/Bag.h"
#include "module/modules/MainModule/MainIconModule.h"
#include "practice/Copies.h"
#include "practice/Marriage.h"
#include "practice/People.h"
#include "protocol/Chat.h"
#include "protocol/CopyDef.h"
#include "protocol/Friend.h"
#include "protocol/GameDef.h"
#include "protocol/Love.h"
#include "protocol/RoleProp.h"
#include "state/item/BagManager.h"
#include "state/people/ChildManager.h"
#include "state/people/LoveManager.h"
#include "state/player/RoleManager.h"
#include "state/world/WorldManager.h"
#include "support/OtherPlayer.h"
#include "support/PlayerTest.h"
#include "tables/Love.h"

#include <algorithm>

namespace zk {
namespace {

class Love : public PlayerTest {
protected:
    LoveManager& love = the<LoveManager>();

    // Names the features for all tests here. A test that needs others calls startsWith() again
    // before it enters the game.
    void SetUp() override { startsWith({"Friend", "Love", "Marriage"}); }
    // The player as the server keeps him, found by the id that the client knows. He exists only
    // after the game has been entered, and each call looks him up anew.
    PracticePlayer& hero() { return *server().player(the<RoleManager>().getPlayerId()); }
    // Taken from the server's record and not from the client, so a payment shows as soon as the
    // server has made it.
    std::int64_t gold() { return hero().prop(RoleProp::gold); }

    // Friends who are close enough.
    void befriend(OtherPlayer& other) {
        // She applies, and the wait lets the application arrive before he accepts it. The flowers
        // then bring the intimacy without which a proposal is refused.
        other.ask(CGAddFriendReq{hero().role.playerId});
        wait(.1);
        the<MsgManager>().request(CGAnswerFriendApplyReq{.answer = FriendAnswer::Accept, .playerId = other.id()});
        the<MsgManager>().request(CGPresentFriendFlowerReq{.playerId = other.id(), .flowerType = 2, .count = 40});
        wait(.1);
    }
    // Who is no player says yes at once.
    void marryPerson(int type = 1) {
        // Sends the proposal without any screen and without an oath; type is the package. The
        // ASSERTs in here only end this function, so after a failure the test itself goes on.
        the<MsgManager>().request(CGProposeMarriageReq{practicePersonId(41), "", type});
        ASSERT_TRUE(comes([&] { return love.isMarry(); }, 10));
        // The child's timer comes after the news of the wedding. Tests about the child need it, so
        // it is awaited here as well.
        ASSERT_TRUE(comes(expects, 5));
    }
    // Static and without arguments, so it can be handed to comes() as it stands. A timer of 0
    // means that no child is on its way.
    static bool expects() { return the<ChildManager>().getChildBirthDataInfo().birthTimer > 0; }
    void show(int page) {
        ASSERT_TRUE(open(LoveData{.openPage = page}));
        wait(.3);
    }
};

// ---- the way to a wedding

TEST_F(Love, WhoIsAloneAsksTheWorldForSomebody) {
    enterGame();
    show(0);
    shot("love-info-alone");
    EXPECT_TRUE(sees("征婚宣言"));
    EXPECT_TRUE(sees("无"));
    EXPECT_FALSE(sees("离婚"));
    EXPECT_FALSE(sees("情缘副本")) << "two tabs only";
    tap("修改");
    // Typed with a colour and a line break on purpose: what is sent below must be the bare words,
    // or anybody could paint the chat.
    type("#ff0000找个<line:1>道侣");
    wait(.1);
    tap("征 婚");
    EXPECT_EQ(last<CGChatWordReq>().message, "【征婚】找个道侣");
    // Forgets the first message, so that the count below covers the second tap alone.
    forgetSent();
    tap("征 婚");
    EXPECT_EQ(sent<CGChatWordReq>(), 0) << "he has to wait";
    tap("前往结婚");
    EXPECT_TRUE(isOpen("Marry"));
    EXPECT_FALSE(isOpen("Love"));
    wait(.2);
    tap("修改");
    // Writes into the open box without confirming it. The tap on the package takes the focus away,
    // and the words must survive that.
    EditBox::focused()->insertText("不离不弃");
    tap("浪漫婚礼"); // without having confirmed it
    EXPECT_TRUE(sees("不离不弃"));
}

TEST_F(Love, OfAFriendWithAnOathAndAPackage) {
    enterGame();
    open("Marry");
    wait(.2);
    shot("marry");
    // The word stands twice on the screen, and the second one is the button. Without a package it
    // only tells what is missing.
    tap("求婚", 2);
    EXPECT_TRUE(sees("请先选择结婚套餐"));
    tap("浪漫婚礼");
    tap("选择好友列表");
    wait(.2);
    shot("marry-friends");
    tap(practicePerson(41).roleName);
    wait(.2);
    shot("marry-chosen");
    EXPECT_TRUE(sees(practicePerson(41).roleName + "的"));
    // Kept before the proposal. The price of 1314 for this package leaves only when the other has
    // said yes, so the first comparison must find no change.
    std::int64_t before = gold();
    tap("求婚", 2);
    wait(.2);
    EXPECT_EQ(gold(), before) << "nothing is paid before both have said yes";
    ASSERT_TRUE(comes([&] { return love.isMarry(); }, 10));
    EXPECT_EQ(gold(), before - 1314);
    EXPECT_EQ(the<BagManager>().getEquipByPos(GameDef::MARRY_RING)->getItemId(), love.getMarryRingId());
    EXPECT_FALSE(isOpen("Marry"));
    show(0);
    shot("love-info-married");
    EXPECT_TRUE(sees("离婚"));
}

// ---- two players

TEST_F(Love, TwoPlayersMarryAndPart) {
    enterMainScreen();
    // Neither of them answers by himself. The guest has no part in the wedding and shows that the
    // news goes to everybody.
    OtherPlayer bride(server()), guest(server(), "宾客");
    befriend(bride);
    open("Marry");
    wait(.2);
    tap("豪华婚礼");
    tap("选择好友列表");
    wait(.2);
    tap("青衫客");
    wait(.2);
    // Read once, before both proposals. The total of 5200 at the end proves that the one she
    // refused has cost nothing.
    std::int64_t before = gold();
    tap("求婚", 2);
    wait(.2);
    EXPECT_EQ(bride.heard<GCProposeMarriageNotify>(), 1);
    // An echo of 0 refuses and 1 accepts.
    bride.ask(CGProposeMarriageEchoReq{0, hero().role.playerId});
    wait(1);
    waitFor("青衫客婉拒了您的求婚");
    EXPECT_FALSE(love.isMarry());
    tap("求婚", 2);
    wait(.2);
    bride.ask(CGProposeMarriageEchoReq{1, hero().role.playerId});
    wait(.3);
    ASSERT_TRUE(love.isMarry());
    EXPECT_EQ(practiceSpouse(*bride), hero().role.playerId);
    EXPECT_EQ(gold(), before - 5200);
    EXPECT_EQ(guest.heard<GCWeddingNotify>(), 1) << "everybody hears of it";
    wait(1);
    shot("wedding");

    // By agreement both have to want it.
    the<MsgManager>().request(CGDivorceMarryReq{});
    wait(.2);
    EXPECT_EQ(bride.heard<GCDivorceMarryNotify>(), 1);
    // She declines, so the marriage lasts. Afterwards she asks for the divorce herself and he
    // agrees, which ends it for both.
    bride.ask(CGDivorceMarryEchoReq{0});
    wait(.2);
    EXPECT_TRUE(love.isMarry());
    bride.ask(CGDivorceMarryReq{});
    wait(.3);
    EXPECT_TRUE(sees("青衫客希望与您协议离婚"));
    tap("确定");
    wait(.3);
    EXPECT_FALSE(love.isMarry());
    EXPECT_TRUE(love.isDivorece());
    EXPECT_TRUE(practiceSpouse(*bride).empty());
}

TEST_F(Love, WhoBothProposePayForOneWedding) {
    enterGame();
    OtherPlayer bride(server());
    befriend(bride);
    // Both proposals are under way at once. Her yes to his makes them a couple, while hers still
    // waits on his screen.
    the<MsgManager>().request(CGProposeMarriageReq{bride.id(), "", 1});
    bride.ask(CGProposeMarriageReq{hero().role.playerId, "", 3});
    wait(.2);
    bride.ask(CGProposeMarriageEchoReq{1, hero().role.playerId});
    ASSERT_TRUE(comes([&] { return love.isMarry(); }, 5));
    // Read when the wedding is already settled. Accepting the proposal that is left over must not
    // make her pay for a second one.
    std::int64_t before = bride->prop(RoleProp::gold);
    close("PopFriendSelect"); // she has asked that first
    waitFor("接受");
    tap("接受");
    wait(.3);
    EXPECT_EQ(bride->prop(RoleProp::gold), before);
}

TEST_F(Love, WhoIsAwaySharesWhatHappens) {
    enterGame();
    OtherPlayer bride(server());
    befriend(bride);
    the<MsgManager>().request(CGProposeMarriageReq{bride.id(), "", 1});
    wait(.2);
    bride.ask(CGProposeMarriageEchoReq{1, hero().role.playerId});
    ASSERT_TRUE(comes([&] { return love.isMarry(); }, 5));
    ASSERT_TRUE(comes(expects, 5));
    // Logs her in again under the same id, so that she gets what has happened while she was away.
    auto comesBack = [&] { bride.ask(CGLoginReq{bride.id(), true}); };
    bride->leave();
    // He may help the child along without her. The timer is read only after her return, so his
    // share isn't counted in the comparison below.
    the<ChildManager>().childBirthAbsorbReq(ChildAbsorb::Gold);
    the<MsgManager>().request(CGDivorceMarryReq{});
    wait(.3);
    EXPECT_TRUE(love.isMarry()) << "nobody agrees while she is away";
    comesBack();
    std::int64_t birth = the<ChildManager>().getChildBirthDataInfo().birthTimer;
    bride.ask(CGChildBirthAbsorbReq{ChildAbsorb::Gold});
    wait(.2);
    // What she does moves the timer that he sees, by the 1800 seconds of one absorb: the two have
    // one child between them.
    EXPECT_EQ(the<ChildManager>().getChildBirthDataInfo().birthTimer, birth - 1800);
    bride->leave();
    // One side is enough for this kind, so it works although she has left.
    the<MsgManager>().request(CGDivorceMarryReq{DivorceKind::OneSided});
    wait(.2);
    EXPECT_TRUE(love.isDivorece());
    // Empties her count, so that the 1 below can only be what she is told on coming back.
    bride.heard<GCDivorceMarryEchoNotify>();
    comesBack();
    EXPECT_EQ(bride.heard<GCDivorceMarryEchoNotify>(), 1);
    EXPECT_TRUE(practiceSpouse(*bride).empty());
}

// Whatever stands against it is told, and costs nothing.
TEST_F(Love, AMarriageTakesTwo) {
    enterGame();
    OtherPlayer bride(server()), rival(server(), "情敌");
    befriend(bride);
    std::int64_t before = gold();
    // Keeps the code of the last error that the server has sent. It isn't reset between the cases,
    // but each case expects another code than the one before, so an old one can't pass for the
    // new.
    struct Ear : Object {
        int error = 0;
        void on(const GCError& told) { error = told.errorcode; }
    };
    Ref<Ear> ear = new Ear;
    // Proposes the dearest package and checks that nothing has changed but the error: no marriage,
    // the same gold, the expected code.
    auto refuses = [&](const PlayerId& id, int error) {
        the<MsgManager>().request(CGProposeMarriageReq{id, "", 3});
        wait(.2);
        EXPECT_FALSE(love.isMarry());
        EXPECT_EQ(gold(), before);
        EXPECT_EQ(ear->error, error);
    };
    the<MsgManager>().registerMsg(ear.get(), &Ear::on);
    refuses(rival.id(), TooLittleIntimacy);
    refuses(practicePersonId(57), OtherIsAway);
    refuses(practicePersonId(44), SameSex);
    // Takes all she wears, and with it her ring. The next case gets a ring back, so that only the
    // reason under test stands against the wedding.
    bride->items[GameDef::BAGTYPE_EQUIP].clear();
    refuses(bride.id(), RingMissing);
    bride->items[GameDef::BAGTYPE_EQUIP][GameDef::MARRY_RING] = {.itemId = love.getLoveRingId(), .count = 1};
    // Any spouse will do to make her count as married. It is set back to 0 for the cases after it.
    bride->role.baseAttr[RoleProp::marryPlayerId] = 5;
    refuses(bride.id(), OtherIsMarried);
    bride->role.baseAttr[RoleProp::marryPlayerId] = 0;

    // She says yes when he can no longer pay, or has left.
    the<MsgManager>().request(CGProposeMarriageReq{bride.id(), "", 3});
    wait(.2);
    // The gold goes after the proposal and before her yes, so the price has to be checked again at
    // that moment. The 10 that are left stay untouched.
    hero().setProp(RoleProp::gold, 10);
    bride.ask(CGProposeMarriageEchoReq{1, hero().role.playerId});
    wait(.2);
    EXPECT_FALSE(love.isMarry());
    EXPECT_EQ(gold(), 10);
    hero().setProp(RoleProp::gold, before);
    the<MsgManager>().request(CGProposeMarriageReq{bride.id(), "", 3});
    wait(.2);
    bride->leave();
    refuses(bride.id(), OtherIsAway);
    // Takes the listener off before the test ends and the Ref lets go of it.
    the<MsgManager>().unRegisterMsg<GCError>(ear.get());
}

TEST_F(Love, AnOathIsPlainTextAndAProposalIsAnswered) {
    enterGame();
    // Type 2 is the romantic package named below. The oath carries markup, which must not show.
    push(GCProposeMarriageNotify{"77", "花想容", 2, "#ff0000爱你<line:1>一万年"});
    wait(.2);
    shot("be-married");
    EXPECT_TRUE(sees("花想容准备了浪漫婚礼"));
    EXPECT_TRUE(sees("爱你一万年"));
    // Arrives while the first proposal is on the screen. It has to wait in line and appear when
    // the first one has been answered.
    push(GCProposeMarriageNotify{"78", "另一位", 1, ""});
    EXPECT_FALSE(sees("另一位")) << "the first one is still to be answered";
    tap("接受");
    EXPECT_EQ(last<CGProposeMarriageEchoReq>().playerId, "77");
    EXPECT_EQ(last<CGProposeMarriageEchoReq>().echo, 1);
    wait(.2);
    EXPECT_TRUE(sees("另一位")) << "now it is her turn";
    tap("拒绝");
    EXPECT_EQ(last<CGProposeMarriageEchoReq>().playerId, "78");
    EXPECT_FALSE(isOpen("BeMarry"));
}

TEST_F(Love, WhoComesOfAgeGetsWhatItTakes) {
    // Replaces the features of SetUp() and leaves out the marriage, so no ring is there at the
    // start.
    startsWith({"Friend", "Love"});
    enterGame();
    hero().isBeginner = true;
    wait(1.5);
    EXPECT_EQ(the<BagManager>().getItemCount(love.getLoveRingId()), 1);
    wait(1.5);
    EXPECT_EQ(the<BagManager>().getItemCount(love.getLoveRingId()), 1) << "once";
}

TEST_F(Love, AFriendMayTakeHeart) {
    enterGame();
    // Proposals of practice friends come by chance of time, so a little more than ten minutes are
    // allowed for one.
    ASSERT_TRUE(comes([&] { return isOpen("BeMarry"); }, 620));
    // Three minutes of thought must not make the proposal void.
    wait(180); // he thinks about it
    std::int64_t before = gold();
    tap("接受");
    ASSERT_TRUE(comes([&] { return love.isMarry(); }, 3));
    EXPECT_EQ(gold(), before) << "who asks pays";
}

// ---- divorce

TEST_F(Love, WhoeverIsLeftAlonePartsForNothing) {
    enterGame();
    marryPerson();
    std::int64_t now = std::int64_t(the<Clock>().now());
    open("DivorceApply");
    wait(.2);
    shot("divorce");
    EXPECT_TRUE(sees("强制离婚"));
    // Three days are 259200 seconds. The 2 seconds less leave room for the time that passes in the
    // test, so she is still just short of the limit and the button stays.
    push(GCGetMarryPlayerLastTimeRsp{now - 259200 + 2});
    EXPECT_TRUE(sees("强制离婚"));
    push(GCGetMarryPlayerLastTimeRsp{now - 259200});
    EXPECT_FALSE(sees("强制离婚"));
    shot("divorce-alone");
    // A time of 0 brings back the button that she had lost by being away too long, and the next
    // tap needs it.
    push(GCGetMarryPlayerLastTimeRsp{0});
    std::int64_t before = hero().prop(RoleProp::bindGold);
    tap("强制离婚");
    wait(.3);
    EXPECT_FALSE(love.isMarry());
    // This way of parting costs 300 of the bound gold.
    EXPECT_EQ(hero().prop(RoleProp::bindGold), before - 300);
}

// ---- what grows

TEST_F(Love, WhatACoupleGrowsRestsAfterADivorce) {
    enterGame();
    marryPerson();
    show(LoveManager::Tie);
    shot("love-tie");
    int level = love.getTie().conjugalTieLevel;
    tap("提升情缘");
    wait(.3);
    EXPECT_EQ(love.getTie().conjugalTieLevel, level + 1);
    tap("爱神花");
    wait(.3);
    shot("love-flower");
    tap("自动培养");
    EXPECT_TRUE(comes([&] { return sees("等级: 2"); }, 10));
    tap("同心结");
    wait(.2);
    // The tap on the name above must have done nothing; otherwise there would be a growth already.
    EXPECT_EQ(love.getFlower().loveFlowerGrowth, 0) << "its name is no button";
    // The middle of the screen, 640 and 360, moved by the page's own -54 and -24 and then to the
    // picture of the item: this makes 134 and 406.
    tapAt({640 - 54 - 200 - 252, 360 - 24 + 70});
    wait(.2);
    EXPECT_EQ(love.getFlower().loveFlowerGrowth, 1);

    the<MsgManager>().request(CGDivorceMarryReq{DivorceKind::OneSided});
    wait(.5);
    EXPECT_TRUE(love.isDivorece());
    show(LoveManager::Flower);
    shot("love-flower-divorced");
    EXPECT_TRUE(sees("结婚后可百分比提升属性"));
    int flowers = the<BagManager>().getItemCount(love.getLoveFlowerItemId());
    // After the divorce growing rests, so the button must not use up any flowers. They are counted
    // just before for that reason.
    tap("培养", 2);
    wait(.3);
    EXPECT_EQ(the<BagManager>().getItemCount(love.getLoveFlowerItemId()), flowers);
    // The same place as before. Now the tap tells about the item instead of using it.
    tapAt({640 - 54 - 200 - 252, 360 - 24 + 70});
    wait(.2);
    EXPECT_TRUE(isOpen("LoveUpDanTips"));
    shot("love-flower-tips");
}

// As much as the screens tell, also by the rate of the two.
TEST_F(Love, WhatACoupleGrowsMakesBothStronger) {
    enterGame();
    auto attack = [] { return the<RoleManager>().getProp(RoleProp::attack); };
    marryPerson();
    // The values of the hero follow a little later than what causes them, here and after each
    // change below. Without the pause the comparison would start from old ones.
    wait(1.5);
    std::int64_t before = attack();
    for (int i = 0; i < 10; ++i) {
        // Pays for one level per round, so that money doesn't end the climb before the second
        // step, which the check below requires.
        hero().addProp(RoleProp::honeyValue, 1000);
        the<MsgManager>().request(CGGrowConjugalTieLevelReq{});
        wait(.1);
    }
    wait(1.5);
    ASSERT_EQ(love.getTie().conjugalTieStep, 2);
    std::int64_t grown = love.getConjugaltieData(2, 1)->allAttrList[1].value;
    std::int64_t first = love.getConjugaltieData(1, 1)->allAttrList[1].value;
    // The first level was already part of the old value, so it is taken off, and the share by the
    // rate comes on top, cut to a whole number. With 300 grown, 100 first and a rate of 0.05 this
    // would be 300 - 100 + 15 = 215 more.
    EXPECT_EQ(attack(), before + grown - first + std::int64_t(double(grown) * *love.getConjugalTieAttrAddRate(2)));
    std::int64_t life = the<RoleManager>().getProp(RoleProp::maxHp);
    the<MsgManager>().request(CGLoveFlowerManureReq{1, LoveFlowerItem::Quality});
    wait(1.5);
    EXPECT_EQ(the<RoleManager>().getProp(RoleProp::maxHp), life + 7) << "a hundredth of what the flower gives";
}

TEST_F(Love, ARingTakesAllMaterialsAtOnce) {
    enterGame();
    show(LoveManager::Ring);
    shot("love-ring");
    // The material must be there, or the check for 0 after the tap would prove nothing. One tap
    // has to use all of it.
    ItemId stuff = 0x20E1A004;
    int count = the<BagManager>().getItemCount(stuff);
    ASSERT_GT(count, 0);
    tap("升级", 1);
    wait(.3);
    EXPECT_EQ(the<BagManager>().getItemCount(stuff), 0);
    EXPECT_TRUE(sees("Lv.2"));
    shot("love-ring-raised");
    // Written the way the screens write it, so that the other tab can be searched for the very
    // level that the ring has reached.
    std::string level = L("love_level", the<BagManager>().getEquipByPos(GameDef::MARRY_RING)->getEquipLevel());
    tap("姻缘");
    wait(.3);
    EXPECT_TRUE(sees(level));
}

TEST_F(Love, TheWeddingRingGivesWhatItsBuffTells) {
    enterGame();
    wait(1.2);
    auto attack = [] { return the<RoleManager>().getProp(RoleProp::attack); };
    auto& worn = hero().items[GameDef::BAGTYPE_EQUIP];
    std::int64_t before = attack();
    // Put straight into the server's equipment. At level 3 the ring gives 150 attack, which must
    // be gone again as soon as the ring is.
    worn[GameDef::MARRY_RING] = {.itemId = love.getMarryRingId(), .count = 1, .equipLevel = 3};
    wait(1.2);
    EXPECT_EQ(attack(), before + 150);
    worn.erase(GameDef::MARRY_RING);
    wait(1.2);
    EXPECT_EQ(attack(), before);
}

TEST_F(Love, ARingIsPutOnFromTheBag) {
    // Without the marriage among the features he wears no ring yet, so the one from the bag finds
    // a free place.
    startsWith({"Friend", "Love"});
    enterGame();
    hero().addItem(love.getLoveRingId(), 1);
    wait(.1);
    const auto& bag = the<BagManager>().getBagItems();
    // The bag maps positions to items, so the search looks at the item in each entry. Without a
    // hit the result is end(), which must not be read further on.
    auto ring =
        std::ranges::find(bag, love.getLoveRingId(), [](const auto& entry) { return entry.second->getItemId(); });
    ASSERT_NE(ring, bag.end());
    open(RingTipsData{.itemData = ring->second, .mode = GameDef::BAGTYPE_BAG});
    tap("使用");
    wait(.3);
    EXPECT_TRUE(sees("Lv.1"));
    EXPECT_TRUE(the<BagManager>().getEquipByPos(GameDef::MARRY_RING));
}

// ---- the copy of a couple

TEST_F(Love, TwoEnterTheirCopyTogether) {
    open("NetState");
    enterMainScreen();
    OtherPlayer bride(server());
    // She has to stand in a world of the game before the two can go anywhere together.
    bride.ask(CGEnterSceneReq{.worldId = 1001});
    befriend(bride);
    the<MsgManager>().request(CGProposeMarriageReq{bride.id(), "", 1});
    wait(.2);
    bride.ask(CGProposeMarriageEchoReq{1, hero().role.playerId});
    ASSERT_TRUE(comes([&] { return love.isMarry(); }, 5));
    wait(16); // for what the wedding shows
    // She reports ready first, and then her invitation has somebody to invite him to.
    bride.ask(CGMarryCopyReadyReq{});
    bride.ask(CGMarryCopyInviteReq{});
    wait(.3);
    EXPECT_TRUE(sees("青衫客邀请您一起挑战情缘副本"));
    tap("确定");
    wait(.5);
    ASSERT_TRUE(isOpen("Love"));
    EXPECT_TRUE(sees("青衫客"));
    shot("love-copy");
    // The server takes whoever loses his connection out of the team. After his return the client
    // has to report ready once more, which makes 2 in all.
    cut();
    wait(5);
    EXPECT_EQ(sent<CGMarryCopyReadyReq>(), 2) << "who has lost his connection has left the team";
    EXPECT_TRUE(sees("青衫客"));
    // Counted for her although he pays: the entry that he buys goes to his partner.
    int entries = practiceEntriesLeft(*bride, rowOrNone<CopyConfig>(CopyDef::LOVE_ID));
    tap("购买");
    wait(.3);
    EXPECT_EQ(practiceEntriesLeft(*bride, rowOrNone<CopyConfig>(CopyDef::LOVE_ID)), entries + 1);
    tap("开始战斗");
    wait(1);
    // She follows in her own name. Only then are both in the copy, in the same scene, and one of
    // her entries is used.
    bride.ask(CGEnterSceneReq{.worldId = CopyDef::LOVE_ID});
    EXPECT_TRUE(comes([&] { return the<RoleManager>().getCopyId() == CopyDef::LOVE_ID; }, 8));
    EXPECT_TRUE(hero().shares<PracticeScene>(*bride));
    EXPECT_FALSE(isOpen("Love"));
    EXPECT_EQ(practiceCopy(*bride, CopyDef::LOVE_ID).times, 1);
    wait(2);
    shot("love-copy-inside");
}

TEST_F(Love, NobodyEntersItAlone) {
    enterGame();
    marryPerson();
    // Goes past the screen, so it is the server that has to refuse him. No entry may be used up by
    // it.
    the<MsgManager>().request(CGEnterSceneReq{.worldId = CopyDef::LOVE_ID});
    wait(.3);
    EXPECT_EQ(practiceCopy(hero(), CopyDef::LOVE_ID).times, 0);
    show(LoveManager::Copy);
    tap("开始战斗");
    waitFor("请先邀请您的对象入队");
    tap("邀请入队");
    EXPECT_TRUE(comes([&] { return sees(practicePerson(41).roleName); }, 5));
    // Closing the screen leaves the team, and the server must be told so exactly once.
    close("Love");
    wait(.1);
    EXPECT_EQ(sent<CGMarryCopyExitReq>(), 1);
}

// ---- a child

TEST_F(Love, AFreeAbsorbTellsOfItselfEachDay) {
    enterGame();
    marryPerson();
    EXPECT_FALSE(love.getRedRedState(LoveManager::Birth));
    // The free absorb becomes due only after about ten minutes, and the mark with it.
    ASSERT_TRUE(comes([&] { return love.getRedRedState(LoveManager::Birth); }, 610));
    // Asks twice in a row and finds the mark gone after it.
    for (int i = 0; i < 2; ++i) {
        the<ChildManager>().childBirthAbsorbReq(ChildAbsorb::Free);
        wait(.3);
    }
    EXPECT_FALSE(love.getRedRedState(LoveManager::Birth));
    forgetSent();
    // A new day brings new free ones, which the client can only learn by asking the server again.
    the<EventManager>().dispatchEvent(EventName::NEW_DAY);
    EXPECT_EQ(sent<CGChildBirthInfoReq>(), 1);
}

TEST_F(Love, AChildComesSoonerByAbsorbing) {
    enterGame();
    marryPerson();
    show(LoveManager::Birth);
    shot("love-birth");
    std::int64_t birth = the<ChildManager>().getChildBirthDataInfo().birthTimer;
    tap("吸收日月精华");
    EXPECT_TRUE(sees("确定花费50元宝"));
    tap("确定");
    // Gives the server's answer time to arrive. The 50 buy 1800 seconds.
    wait(.3);
    EXPECT_EQ(the<ChildManager>().getChildBirthDataInfo().birthTimer, birth - 1800);
    wait(3);
    shot("love-birth-absorbed");
    // With the one above this makes five absorbs, 5 x 1800 = 9000 seconds, after which the child
    // is due and comes by itself.
    for (int i = 0; i < 4; ++i) {
        the<ChildManager>().childBirthAbsorbReq(ChildAbsorb::Gold);
        wait(.2);
    }
    EXPECT_TRUE(comes([&] { return the<ChildManager>().checkChildBorn(); }, 5));
    EXPECT_FALSE(isOpen("Love"));
    EXPECT_FALSE(the<RoleManager>().getHumanData()->getChildName().empty());
    show(LoveManager::Birth);
    EXPECT_TRUE(sees("亲密度")) << "five tabs are left";
}

TEST_F(Love, AChildIsBornForWhoeverComesSecond) {
    enterGame();
    OtherPlayer bride(server());
    befriend(bride);
    the<MsgManager>().request(CGProposeMarriageReq{bride.id(), "", 1});
    wait(.2);
    bride.ask(CGProposeMarriageEchoReq{1, hero().role.playerId});
    ASSERT_TRUE(comes(expects, 8));
    show(LoveManager::Birth);
    // She does all five, so the child is due without his doing. His client and hers then both ask
    // for the birth, and whoever is second must not get a message that it is too early.
    for (int i = 0; i < 5; ++i) bride.ask(CGChildBirthAbsorbReq{ChildAbsorb::Gold});
    bride.ask(CGChildBirthBornReq{}); // his client asks, too
    ASSERT_TRUE(comes([&] { return the<ChildManager>().checkChildBorn(); }, 3));
    wait(.1);
    EXPECT_FALSE(isOpen("Love"));
    EXPECT_FALSE(sees("仙胎还没有到出生的时候"));
}

TEST_F(Love, AsTheirChildGrowsTheOtherParentIsGivenSomethingOnce) {
    constexpr ItemId Plain = 0x10111010;
    enterGame();
    OtherPlayer bride(server());
    befriend(bride);
    the<MsgManager>().request(CGProposeMarriageReq{bride.id(), "", 1});
    wait(.2);
    bride.ask(CGProposeMarriageEchoReq{1, hero().role.playerId});
    ASSERT_TRUE(comes([&] { return love.isMarry(); }, 8));
    // Fills the bag until addItem() fails, so that a gift finds no room.
    while (hero().addItem(Plain, 1)) {
    }
    ItemId gift = requireRecord<ChildBirthConfig>().childGrowItemReward;
    int before = hero().itemCount(gift);
    // Two days of growth, so two gifts are waiting for him.
    for (int day = 0; day < 2; ++day) practiceChildGrew(*bride);
    auto take = [this] {
        the<ChildManager>().getMateWelfareReq();
        wait(.2);
    };
    take();
    EXPECT_EQ(hero().itemCount(gift), before) << "there is no room";
    // Empties the bag altogether, which makes the count below start from 0. The gifts that found
    // no room must not be lost: they arrive without another request, and asking again brings no
    // third one.
    hero().items[GameDef::BAGTYPE_BAG].clear();
    EXPECT_TRUE(comes([&] { return hero().itemCount(gift) == 2; }, 4));
    take();
    EXPECT_EQ(hero().itemCount(gift), 2);
}

// ---- the day's weddings

TEST_F(Love, LuxuryWeddingsAreCountedAndPaid) {
    enterMainScreen();
    // Package 3 is the luxury wedding, the kind that the ranking counts.
    marryPerson(3);
    for (int i = 0; i < 8; ++i) { // what the wedding shows, one after another
        wait(1);
        // Each of these may come up late and cover the icons, so all three are closed again every
        // second.
        for (auto key : {"FashionTip", "ChildBirthEffect", "Love"}) close(key);
    }
    module<MainIconModule>("MainIcon").showIcon();
    wait(.5);
    tapAt({496, 672}); // "活动", which other icons hold, too
    wait(1.2);
    shot("weddings-icon");
    EXPECT_TRUE(the<RedPointManager>().isIconMarked(126109));
    tap("今日婚礼");
    ASSERT_TRUE(isOpen("LoveRankingGift"));
    wait(1.5);
    shot("weddings-today");
    EXPECT_TRUE(sees("我的排名"));
    int flowers = the<BagManager>().getItemCount(love.getLoveFlowerItemId());
    tap("领取奖励");
    wait(.3);
    EXPECT_GT(the<BagManager>().getItemCount(love.getLoveFlowerItemId()), flowers);
    EXPECT_FALSE(the<RedPointManager>().isIconMarked(126109));
    EXPECT_TRUE(sees("举办婚礼"));
    // After the prize the button in the same place leads to a wedding instead. A tap that follows
    // too quickly must be ignored, so the window stays open.
    tap("举办婚礼"); // was meant to take the prize
    EXPECT_TRUE(isOpen("LoveRankingGift"));
}

TEST_F(Love, TheMatchmakerLeadsOn) {
    enterMainScreen(5.5, 1001);
    // Choosing her is enough: the hero walks there himself, and the talk opens on his arrival,
    // within 20 seconds.
    the<WorldManager>().selectObj("60106");
    ASSERT_TRUE(comes([&] { return isOpen("YueLaoTalk"); }, 20)) << "he walks up to her";
    shot("matchmaker-town");
    shot("matchmaker");
    tap("我要离婚");
    // There is nothing to divorce, so she only says so and her window stays for the next tap.
    waitFor("您还没有结婚");
    tap("我要结婚");
    EXPECT_TRUE(isOpen("Marry"));
    EXPECT_FALSE(isOpen("YueLaoTalk"));
}

} // namespace
} // namespace zk
