/*
 * Checks how runes are worn, upgraded, swapped, taken apart, bought and drawn from boxes, both in
 * the windows and in the state behind them. Each test enters the game first and then works either
 * through the windows with taps or past them with ask, which sends a request directly and waits
 * for its effect. RubblesManager holds the client's view of the bag, the worn runes and the boxes,
 * and expected sums are computed from it before an action changes it. Where a double tap or a
 * refusal matters, the requests sent are often counted as well.
 */
#include "events/Growth.h"
#include "loaddata/Main.h"
#include "loaddata/Rubbles.h"
#include "practice/World.h"
#include "protocol/RoleProp.h"
#include "protocol/Rubbles.h"
#include "protocol/Shop.h"
#include "protocol/Tower.h"
#include "state/growth/RubblesManager.h"
#include "state/player/RoleManager.h"
#include "support/AnyMessage.h"
#include "support/PlayerTest.h"

using namespace zk;

class Runes : public PlayerTest {
protected:
    RubblesManager& runes = the<RubblesManager>();
    void enter() {
        open("NetState"); // a lost connection comes back
        startsWith({"Runes", "Towers", "Bag"});
        enterGame();
        wait(.1);
    }
    void show(int page) {
        open(RubblesData{page});
        wait(.8);
    }
    // Sends past the windows, so none of their checks or questions apply; the wait lets the answer
    // reach the managers before the caller reads them.
    template <class Request> void ask(const Request& request) {
        the<MsgManager>().request(request);
        wait(.1);
    }
    std::int64_t essence() const { return the<RoleManager>().getProp(RoleProp::rubbleEssence); }
    static Point slot(int number) { // of the disc, clockwise from straight up
        constexpr Point Places[] = {{110, 110},   {155, 0},  {110, -110}, {0, -155},
                                    {-110, -110}, {-155, 0}, {-110, 110}, {0, 155}};
        // Numbers run from 1 to 8, so slot(5) takes Places[4]: with the centre at 640, 360 that is
        // 640 - 308 - 110 = 222 and 360 + 12 - 110 = 262.
        return the<Scene>().centre() + Point{-54 - 254, -24 + 36} + Places[number - 1];
    }
};

TEST_F(Runes, GiveBackWhatTheyHaveTaken) {
    enter();
    int held = runes.getBagRubbelsCount();
    ItemId worn = runes.getAwakeRubbles().at(1)->getItemId();
    std::int64_t before = essence(), price = runes.getUpgradeEssence(*runes.getAwakeRubbles().at(1));
    std::int64_t power = the<RoleManager>().getProp(RoleProp::power);
    ASSERT_GT(price, 0);
    ask(CGUpgradeRubbleReq{.dstPos = 1});
    EXPECT_EQ(essence(), before - price);
    EXPECT_GT(the<RoleManager>().getProp(RoleProp::power), power);
    ask(CGWearRubbleReq{.srcPos = 1, .dstPos = 1}); // they change places
    ASSERT_EQ(runes.getBagRubbleList().at(1)->getItemId(), worn);
    // The upgraded rune lies in the bag after the swap, so it gives back at least what the upgrade
    // cost.
    std::int64_t back = runes.getRubbleSoule(*runes.getBagRubbleList().at(1));
    EXPECT_GE(back, price);
    ask(CGRubbleResolveReq{{1}});
    EXPECT_EQ(essence(), before - price + back);
    EXPECT_EQ(runes.getBagRubbelsCount(), held - 1);

    ask(CGRubbleBoxDataReq{});
    ASSERT_EQ(runes.getRubbleBoxData().rubbleBoxState.count(1), 1u);
    ask(CGOpenRubbleBoxReq{2});
    EXPECT_EQ(runes.getBagRubbelsCount(), held - 1) << "it isn't that one's turn";
    ask(CGOpenRubbleBoxReq{1});
    EXPECT_EQ(runes.getBagRubbelsCount(), held);
}

TEST_F(Runes, AreWornInTheSlotsThatTheTowerHasOpened) {
    enter();
    show(1);
    shot("runes-disc");
    EXPECT_TRUE(sees("符石塔6层")) << "opens the fourth slot";
    tap("符石背包"); // the second slot is empty and chosen
    wait(.5);
    shot("runes-bag");
    EXPECT_TRUE(sees("厚土Lv.2") && sees("已有该属性") == false);
    tap("厚土Lv.2");
    wait(.3);
    EXPECT_FALSE(isOpen("RubblesBag"));
    ASSERT_TRUE(runes.getAwakeRubbles().contains(2));
    tapAt(slot(5)); // locked
    EXPECT_FALSE(isOpen("RubblesBag"));
    tapAt(slot(1));
    wait(.2);
    shot("runes-rune");
    EXPECT_TRUE(sees("烈火   LV.2") && sees("升级预览"));
    server().player()->addProp(RoleProp::rubbleEssence, 7);
    wait(.1);
    EXPECT_TRUE(sees(std::to_string(essence()) + "/"));
    // Runs over a copy, because each request removes a rune from the list itself. All runes like
    // the one in slot 1 go, so that the replacement has nothing to offer.
    for (auto [pos, rune] : std::map(runes.getBagRubbleList()))
        if (rune->getItemId() == runes.getAwakeRubbles().at(1)->getItemId()) ask(CGRubbleResolveReq{{pos}});
    tap("替  换");
    wait(.3);
    EXPECT_TRUE(sees("没有同属性的符石")) << "he has others";
    close("RubblesBag");
    tap("升  级");
    wait(.3);
    EXPECT_TRUE(sees("已满级！"));
    int asked = sent<CGUpgradeRubbleReq>();
    tap("升  级");
    EXPECT_EQ(sent<CGUpgradeRubbleReq>(), asked);

    tap("属性总览");
    wait(.2);
    shot("runes-worn");
    // Once the first rune is off, the next one moves up under the same button. The second tap
    // would take it off too if it weren't ignored.
    for (int i = 0; i < 2; ++i) {
        tap("卸 下");
        wait(.2);
    }
    EXPECT_FALSE(runes.getAwakeRubbles().contains(1));
    EXPECT_TRUE(runes.getAwakeRubbles().contains(2)) << "a double tap takes one off";
    // With one space this is the button of the list; the page of a rune writes its own with two.
    tap("升 级"); // the second one is the first now
    EXPECT_TRUE(sees("厚土   LV.2"));
    tap("符石总览");
    wait(1);
    shot("runes-all");
    EXPECT_TRUE(sees("默认解锁") && sees("通关符石塔3层解锁"));
}

TEST_F(Runes, AreTakenApartByQualityAndByHand) {
    enter();
    show(2);
    shot("runes-recycle");
    std::int64_t sand = 0;
    for (const auto& [pos, rune] : runes.getBagRubbleList())
        if (runes.getRuneCfg(rune->getItemId())->stoneType == RubblesManager::EssenceStone)
            sand += runes.getRubbleSoule(*rune);
    EXPECT_TRUE(sees("+" + std::to_string(sand))) << "picked from the start";
    the<EventManager>().dispatchEvent(EventName::RUBBLES_RECYCLE_SELECT_EVENT, IndexEvent{1});
    EXPECT_TRUE(sees("+" + std::to_string(sand + runes.getRubbleSoule(*runes.getBagRubbleList().at(1)))));
    std::int64_t before = essence();
    tap("一键分解");
    wait(.2);
    tap("一键分解");
    wait(1);
    EXPECT_EQ(sent<CGRubbleResolveReq>(), 1) << "a double tap";
    EXPECT_GT(essence(), before + sand);
    EXPECT_TRUE(sees("+0"));
    tap("紫色");
    tap("蓝色");
    tap("一键分解");
    wait(1);
    EXPECT_EQ(runes.getBagRubbelsCount(), 0);
    shot("runes-recycle-empty");
    tap("一键分解");
    EXPECT_TRUE(sees("请选择回收的符石！"));
    tap("获取符石");
    wait(.3);
    EXPECT_TRUE(isOpen("RubblesFrom") && !isOpen("Rubbles"));
}

TEST_F(Runes, ThatChangedPlacesAreNotTakenApartForOthers) {
    enter();
    show(2);
    the<EventManager>().dispatchEvent(EventName::RUBBLES_RECYCLE_SELECT_EVENT, IndexEvent{1});
    tap("镶嵌");
    // The place stays the same but another rune now lies there, the one he wore. A selection that
    // remembered only place 1 would destroy it.
    ask(CGWearRubbleReq{.srcPos = 1, .dstPos = 1});
    tap("分解");
    wait(.5);
    EXPECT_TRUE(sees("烈火Lv.2")) << "the one that he wore before";
    tap("一键分解");
    wait(1);
    EXPECT_TRUE(runes.getBagRubbleList().contains(1));
}

TEST_F(Runes, AreChosenUpToALevel) {
    enter();
    open("RubblesRecycle");
    wait(.5);
    tap("蓝");
    // At first only runes up to level 1 count, which are three that give low each. Raising the
    // limit to 3 adds the one in place 2, so 3 + 1 = 4 runes leave the bag.
    std::int64_t low = runes.getRubbleSoule(*runes.getBagRubbleList().at(3));
    EXPECT_TRUE(sees("精华：" + std::to_string(3 * low))) << "one of level 2 isn't among them";
    tap("lv.1及以下");
    tap("lv.3及以下");
    shot("runes-recycle-level");
    EXPECT_TRUE(sees("精华：" + std::to_string(3 * low + runes.getRubbleSoule(*runes.getBagRubbleList().at(2)))));
    int held = runes.getBagRubbelsCount();
    tap("确认回收");
    wait(.3);
    EXPECT_EQ(runes.getBagRubbelsCount(), held - 4);
}

TEST_F(Runes, AreBoughtWithFragments) {
    enter();
    push(GCGetRubbleTowerDataRsp{4, 4});
    show(3);
    shot("runes-exchange");
    EXPECT_TRUE(sees("通关符石塔[10]层"));
    // last grows until no further button is found and ends as the number of the final match; with
    // six buttons it would be 6.
    int held = runes.getBagRubbelsCount(), last = 1;
    while (find("兑  换", last + 1)) ++last; // the first offer
    tap("兑  换", last);
    wait(.2);
    tap("兑  换", last);
    wait(.3);
    EXPECT_EQ(runes.getBagRubbelsCount(), held + 1) << "a double tap exchanges once";
    // A closed offer and one that is too dear are both refused on the spot, so the count of
    // requests stays at 1.
    tap("兑  换", last - 4);
    waitFor("请先通关符石塔10层");
    tap("兑  换", last - 2);
    waitFor("符石碎片不足");
    EXPECT_EQ(sent<CGExchangeRubbleReq>(), 1);
}

TEST_F(Runes, ComeOutOfBoxes) {
    enter();
    open("RubblesFrom");
    wait(.5);
    shot("runes-boxes");
    EXPECT_TRUE(sees("5/1"));
    EXPECT_TRUE(sees("差9次必出红色"));
    tap("紫色");
    int held = runes.getBagRubbelsCount();
    tap("一键开启");
    tap("取消", 1); // the question
    EXPECT_TRUE(sees("一键开启"));
    EXPECT_EQ(sent<CGOpenRubbleBoxReq>(), 0);
    tap("一键开启");
    // Ticked here, this spares the later taps on 一键开启 the question, so they need no answer.
    tap("本次登录不再提示");
    tap("确定");
    wait(2);
    EXPECT_LE(sent<CGOpenRubbleBoxReq>(), 5) << "he sees what comes, and can stop";
    auto isLast = [this] { return !find("直接开启"); }; // the box that is opened by itself, too
    // Waits at most 80 * .25 = 20 seconds, until 12 boxes were asked for and the current one can
    // be opened directly.
    for (int i = 0; i < 80 && (sent<CGOpenRubbleBoxReq>() < 12 || isLast()); ++i) wait(.25);
    tap("取消");
    wait(.5);
    for (int i = 0; i < 20 && isLast(); ++i) { // the one under way has led there
        tap("一键开启");
        tap("取消");
        wait(.5);
    }
    shot("runes-boxes-opened");
    EXPECT_GE(sent<CGOpenRubbleBoxReq>(), 12);
    EXPECT_TRUE(sees("一键开启"));
    EXPECT_GE(runes.getBagRubbelsCount(), held);
    // Without an answer the opening is still under way when the connection is cut.
    server().silent = true;
    tap("一键开启");
    EXPECT_TRUE(sees("取消"));
    cut();
    server().silent = false;
    wait(5);
    EXPECT_FALSE(sees("取消")) << "a new connection opens nothing by itself";
    int asked = sent<CGOpenRubbleBoxReq>();
    // The silent server keeps the first opening unfinished. The tap right after it is dropped
    // without a word, the one a second later is told to wait, and just one request goes out.
    server().silent = true;
    tap("直接开启");
    tap("确定");
    tap("直接开启");
    EXPECT_FALSE(sees("正在开箱，请稍后！")) << "a double tap opens it once";
    wait(1);
    tap("直接开启");
    EXPECT_TRUE(sees("正在开箱，请稍后！"));
    EXPECT_EQ(sent<CGOpenRubbleBoxReq>(), asked + 1);
    server().silent = false;
    wait(10);
    tap("一键回收");
    wait(.5);
    EXPECT_TRUE(isOpen("Rubbles") && !isOpen("RubblesFrom"));
    EXPECT_TRUE(sees("一键分解"));
}

TEST_F(Runes, ThatHeTookOffStayWhereOneFromABoxHasLain) {
    enter();
    open("RubblesFrom");
    wait(.5);
    practiceGainRunes(*server().player(), 1);
    wait(.1);
    int place = runes.getBagRubbleList().rbegin()->first;
    ItemId worn = runes.getAwakeRubbles().at(1)->getItemId();
    // Puts the worn rune where the one just gained lay. With six runes at first that is place 7,
    // and the next gain comes to place 8, the only one that may be taken apart.
    ask(CGWearRubbleReq{.srcPos = place, .dstPos = 1});
    ASSERT_EQ(runes.getBagRubbleList().at(place)->getItemId(), worn);
    for (auto quality : {"蓝色", "紫色", "金色"}) tap(quality);
    practiceGainRunes(*server().player(), 1);
    wait(.2);
    EXPECT_EQ(last<CGRubbleResolveReq>().posList, std::vector{place + 1});
    EXPECT_TRUE(runes.getBagRubbleList().contains(place));
}

TEST_F(Runes, ComeIntoTheOpenBag) {
    enter();
    open("RubblesBag");
    waitFor("背包容量：6/300");
    practiceGainRunes(*server().player(), 1);
    waitFor("背包容量：7/300", 1);
    ask(CGRubbleResolveReq{{1, 2, 3, 4, 5, 6, 7}});
    EXPECT_TRUE(sees("还没有获得任何符石"));
}

TEST_F(Runes, LieInEachBoxBeforeTheTowerIsClimbed) {
    startsWith({"Runes"});
    enterGame();
    server().player()->addProp(RoleProp::gold, 20000);
    auto isLast = [this] { return runes.getRubbleBoxData().rubbleBoxState.contains(5); };
    // Opens box 4 until box 5 turns up, at most 90 times; the assertion below ends the test if it
    // hasn't come by then.
    for (int i = 0; i < 90 && !isLast(); ++i) ask(CGOpenRubbleBoxReq{4, RubbleBoxOpen::Direct});
    ASSERT_TRUE(isLast());
    int held = runes.getBagRubbelsCount();
    ask(CGOpenRubbleBoxReq{5});
    EXPECT_EQ(runes.getBagRubbelsCount(), held + 1);
}

TEST_F(Runes, EssenceIsSoldByThePack) {
    enter();
    open(ConsumerGuideData{.openType = 5});
    wait(.2);
    shot("runes-essence");
    EXPECT_TRUE(sees("每周限购 : 5/5"));
    tap("购 买");
    wait(.3);
    EXPECT_EQ(last<CGMallBuyReq>().id, 10006);
    EXPECT_TRUE(sees("每周限购 : 4/5"));
    push(GCPlayerDataUpdata{.baseAttr = {{RoleProp::circulateGold, 187}}}); // other gold doesn't count
    tap("购 买");
    EXPECT_TRUE(sees("元宝不足"));
    EXPECT_EQ(sent<CGMallBuyReq>(), 1);
}

TEST_F(Runes, OddAnswersDoNoHarm) {
    enter();
    std::mt19937 random = wildNumbers();
    auto pushWildly = [&]<class Message>(Message message) {
        fillWildly(message, random);
        push(message);
    };
    auto odd = [&](int pos) {
        ItemRecord rune;
        fillWildly(rune, random);
        // Set after the wild filling, which would overwrite it. The ids run from 0x20500101 to
        // 0x20500101 + 7 * 0x101 = 0x20500808, and two times in three the place is the one asked
        // for.
        rune.itemId = 0x20500101 + 0x101u * (random() % 8);
        rune.pos = random() % 3 ? pos : rune.pos;
        return rune;
    };
    // Each round repeats the messages with new values, 20 rounds for each window, or about two
    // seconds of play. Nothing is compared: the client only has to survive them.
    auto say = [&] {
        for (int i = 0; i < 20; ++i) {
            push(GCRubbleDataRsp{{odd(1), odd(2), odd(3)}, {{RubblesManager::OwnSet, {odd(1), odd(2), odd(9)}}}});
            push(GCRubbleObtainNotify{{odd(4), odd(5)}});
            pushWildly(GCWearRubbleRsp{});
            pushWildly(GCUpgradeRubbleRsp{});
            pushWildly(GCUnloadRubbleRsp{});
            pushWildly(GCRubbleBoxDataRsp{});
            pushWildly(GCOpenRubbleBoxRsp{});
            pushWildly(GCRubbleLoseNotify{});
            wait(.1);
        }
    };
    for (int page : {1, 2, 3}) {
        show(page);
        say();
        close(RubblesData::key);
    }
    for (auto key : {"RubblesBag", "RubblesRecycle", "RubblesFrom", "RubblesAttrList", "RubblesAll"}) {
        open(key);
        say();
        close(key);
    }
    EXPECT_FALSE(isOpen("RubblesAll"));
}
