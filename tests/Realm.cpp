/*
 * Checks how a hero grows: realms, titles, elixirs, the soul, energy and artifacts, each through
 * its page and the managers behind it. Tests start the game themselves, because they differ in the
 * windows they need and in the role they begin with. There are two ways to change his state:
 * through server().player(), which reaches the client after a short wait, and through push(),
 * which tells the client at once and leaves the server's own player as it was. Many tests take a
 * value first, act, and compare afterwards.
 */
#include "protocol/Realm.h"

#include "base/Clock.h"
#include "core/Date.h"
#include "core/RedPointManager.h"
#include "core/Tables.h"
#include "events/Growth.h"
#include "events/Role.h"
#include "loaddata/Role.h"
#include "module/manager/LinkManager.h"
#include "practice/World.h"
#include "protocol/GameDef.h"
#include "protocol/GameEnum.h"
#include "protocol/RoleProp.h"
#include "state/growth/ArtifactsManager.h"
#include "state/growth/SoulManager.h"
#include "state/growth/TitleManager.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"
#include "support/AnyMessage.h"
#include "support/PlayerTest.h"
#include "tables/Realm.h"
#include "tables/Role.h"

namespace zk {
namespace {

class Rising : public PlayerTest {
protected:
    void enter(int level = 86) {
        startsWith({"Realm", "Artifacts", "Elixirs", "Player", "Shop"});
        // The hook has to be set before enterGame(), which makes the new role. It takes the level
        // by value, since the server keeps the function after enter() has returned.
        server().onNewRole = [level](PracticePlayer& player) { player.setProp(RoleProp::level, level); };
        enterGame();
        wait(.1);
    }
    void enterWithNothing() { // that his icon could be marked for
        startsWith({"Player"});
        enterGame();
        wait(.1);
    }
    static bool isMarked() { return the<RedPointManager>().isIconMarked(ENUM::ICON_ID::ROLE); }
    void show(int page) {
        open(RoleData{.openPage = page});
        wait(.8);
    }
    // Reads what the client knows, not the server's player. After a setProp() on the server a wait
    // must come first, or the old value is compared.
    static std::int64_t prop(int key) { return the<RoleManager>().getProp(key); }
    static int held(ItemId item) { return the<BagManager>().getItemCount(item); }
};

TEST_F(Rising, FromRealmToRealm) {
    enter();
    open("Realm");
    wait(.2);
    shot("realm");
    std::int64_t attack = prop(RoleProp::attack);
    int pills = held(0x20E17001);
    tap("境界提升", 2); // the first one is the window's title
    wait(.3);
    EXPECT_EQ(prop(RoleProp::realm), 6);
    EXPECT_GT(prop(RoleProp::attack), attack);
    EXPECT_LT(held(0x20E17001), pills);
    EXPECT_TRUE(sees("境界提升成功"));
    int asked = sent<CGRealmUpgradeReq>();
    // With the pills supplied, power is the one thing that can still forbid the next realm.
    server().player()->addItem(0x20E17001, 30);
    server().player()->setProp(RoleProp::power, 100000);
    wait(.1);
    EXPECT_TRUE(sees(std::to_string(held(0x20E17001)) + "/"));
    EXPECT_TRUE(sees("100000")) << "his power as it is now";
    // Asks for the rise as a tap on the button would. The client refuses by itself, so the number
    // of requests stays at what was counted before.
    the<EventManager>().dispatchEvent(EventName::GUIDE_REALM_UPGRADE_EVENT);
    wait(1);
    EXPECT_TRUE(sees("总战力不足，无法提升境界"));
    EXPECT_EQ(sent<CGRealmUpgradeReq>(), asked);
    server().player()->setProp(RoleProp::realm, 10);
    wait(.2);
    shot("realm-highest");
    EXPECT_TRUE(sees("已达到最高境界"));
    // A realm below the table's range must not be taken for the highest one. It is pushed to the
    // client alone; the server's player stays at 10 until he is set to 6 further down.
    push(GCPlayerDataUpdata{.baseAttr = {{RoleProp::realm, -1}}});
    EXPECT_FALSE(sees("已达到最高境界"));
    close("Realm");
    show(GameDef::ROLE_PAGE_BAG);
    the<LinkManager>().gotoLink(123003); // where the pills are used, on the screen that is open already
    wait(.8);
    shot("realm-page");
    EXPECT_TRUE(sees("下阶境界属性"));
    server().player()->setProp(RoleProp::realm, 6);
    wait(.1);
    EXPECT_TRUE(sees("所需道具")) << "the page tells the price, too";
    server().player()->addItem(0x20E17001, 5);
    wait(.1);
    EXPECT_TRUE(sees(std::to_string(held(0x20E17001)) + "/"));
}

TEST_F(Rising, TitlesAreWorn) {
    enter();
    // Compares both directions in one check: a plot boss title with a small number fails just as
    // another title with a large number does.
    for (const auto& [key, title] : require<TitleConfig>())
        EXPECT_EQ(title.type == TitleManager::PlotBoss, key.number > TitleManager::SpecialTitle)
            << key.number << ": only those of the plot bosses can be put on without the server's word";
    // The start is given in milliseconds, hence the clock's seconds times 1000. Seven days
    // beginning now are shown as 剩余7天. Number 10001 lies on the page of realm titles and is the
    // one worn at the end.
    push(
        GCTitleDataRsp{{{1, {}}, {2, {.time = 7, .startTime = std::int64_t(the<Clock>().now()) * 1000}}, {10001, {}}}});
    show(GameDef::ROLE_PAGE_TITLE);
    EXPECT_TRUE(sees("还没有获得") || sees("未获得"));
    tap("荣 誉");
    wait(.6);
    shot("titles");
    EXPECT_TRUE(sees("新获得") && sees("剩余7天"));
    EXPECT_TRUE(sees("未获得"));
    tap("只看已获得");
    wait(.6);
    EXPECT_FALSE(sees("未获得"));
    tap("佩戴称号", 2); // the server knows of this one
    wait(.4);
    EXPECT_NE(prop(RoleProp::curTitle), 0);
    EXPECT_TRUE(sees("卸下称号"));
    // This tap comes 0.4 seconds after the one that put the title on and is ignored; the next, 0.2
    // seconds later, takes it off.
    tap("卸下称号"); // the second one of a double tap
    wait(.2);
    EXPECT_NE(prop(RoleProp::curTitle), 0);
    tap("卸下称号");
    wait(.4);
    EXPECT_EQ(prop(RoleProp::curTitle), 0);
    // The mark 新获得 stays while the tab is first looked at. Leaving the tab and coming back shows
    // that it has been remembered as seen.
    tap("成 就");
    wait(.6);
    tap("荣 誉");
    wait(.6);
    EXPECT_FALSE(sees("新获得")) << "he has seen it";
    tap("成 就");
    wait(.6);
    tap("境界称号");
    wait(.4);
    shot("titles-realm");
    EXPECT_TRUE(sees("新获得 "));
    tap("佩戴称号");
    EXPECT_EQ(last<CGAdornTitleReq>().titleId, 10001);
}

TEST_F(Rising, AWornTitleStandsOverHisName) {
    startsWith({"Player"});
    enterMainScreen();
    practiceGainTitle(*server().player(), 2);
    // The news of the gain names the title as well. Were it still on the screen, the checks below
    // could not tell it from the name over his head.
    wait(5); // until nothing tells of it any more
    EXPECT_FALSE(sees("崭露头角"));
    the<TitleManager>().requestOnorOff(true, 2);
    wait(.2);
    shot("title-worn");
    EXPECT_TRUE(sees("崭露头角"));
    the<TitleManager>().requestOnorOff(false);
    wait(.2);
    EXPECT_FALSE(sees("崭露头角"));
}

TEST_F(Rising, ANewTitleIsMarkedUntilItIsSeen) {
    enterWithNothing();
    // The first list is the starting point, and nothing in it counts as new. Only title 2, which
    // the second list adds, marks the icon.
    push(GCTitleDataRsp{{{1, {}}}});
    EXPECT_FALSE(isMarked()) << "he had it before";
    push(GCTitleDataRsp{{{1, {}}, {2, {}}}});
    EXPECT_TRUE(isMarked());
    show(GameDef::ROLE_PAGE_TITLE);
    // Two things are kept apart here: opening the page clears the icon, but the title remains
    // unseen until the tab of its own type has been shown.
    EXPECT_FALSE(isMarked());
    EXPECT_TRUE(the<TitleManager>().hasUnseen()) << "it is of another type";
    tap("荣 誉");
    wait(.6);
    EXPECT_TRUE(sees("新获得"));
    EXPECT_FALSE(the<TitleManager>().hasUnseen());
}

TEST_F(Rising, TheIconOfTheHeroLeadsToHisElixirs) {
    enterWithNothing();
    constexpr ItemId Elixir = 0x20810001;
    server().player()->giveItem(Elixir, 1);
    wait(.1);
    EXPECT_TRUE(isMarked());
    // useItem() wants a place in the bag and not an item, so the place is looked up among the
    // server's items.
    for (const auto& [place, item] : server().player()->items[GameDef::BAGTYPE_BAG])
        if (item.itemId == Elixir) the<BagManager>().useItem(place);
    wait(.2);
    EXPECT_EQ(held(Elixir), 0);
    EXPECT_FALSE(isMarked());
}

TEST_F(Rising, ATitleForSomeDaysEndsWithThem) {
    enter();
    constexpr int Arena = 2, Days = 7;
    std::int64_t attack = prop(RoleProp::attack);
    EXPECT_TRUE(practiceGainTitle(*server().player(), Arena, Days));
    EXPECT_FALSE(practiceGainTitle(*server().player(), Arena, Days)) << "it only begins anew";
    wait(.1);
    EXPECT_GT(prop(RoleProp::attack), attack);
    the<TitleManager>().requestOnorOff(true, Arena);
    wait(.1);
    ASSERT_EQ(prop(RoleProp::curTitle), Arena);
    // Six of the seven days pass first, 518400 seconds, and the title must still be there. One
    // more day ends it. The waits of over a second give the client time to notice that the clock
    // has moved.
    the<Clock>().advance((Days - 1) * 86400);
    wait(1.1);
    EXPECT_TRUE(the<TitleManager>().getSeverData(Arena));
    the<Clock>().advance(86400);
    wait(1.1);
    // The end has to undo all that the gain did: the title is neither owned nor new, it is no
    // longer worn, and the attack is back at its first value.
    EXPECT_FALSE(the<TitleManager>().getSeverData(Arena) || the<TitleManager>().checkIsNew(Arena));
    EXPECT_EQ(prop(RoleProp::curTitle), 0);
    EXPECT_EQ(prop(RoleProp::attack), attack);
}

TEST_F(Rising, TheSoulRisesAsFarAsItsExperienceGoes) {
    enter(90);
    show(GameDef::ROLE_PAGE_SOUL);
    shot("soul");
    // A copy, so the old level can still be compared after the soul has risen.
    auto before = the<SoulManager>().getMainData();
    EXPECT_TRUE(sees(std::to_string(before.level) + "级"));
    int goal = the<SoulManager>().getCanUpdateSoulLevel(0).level;
    // A goal only one level higher would not show that a single tap climbs several levels, so the
    // test stops here in that case.
    ASSERT_GT(goal, before.level + 1);
    tap("一键升级");
    wait(.1);
    EXPECT_EQ(prop(RoleProp::soulLevel), goal);
    waitFor(std::to_string(goal) + "级");
    shot("soul-risen");
    EXPECT_GE(prop(RoleProp::maxMp), the<SoulManager>().getMainData().hp);
    // The last level is pushed to the client to see its text without earning the experience.
    push(GCPlayerDataUpdata{.baseAttr = {{RoleProp::soulLevel, 100}, {RoleProp::soulExp, 0}}});
    waitFor("（已满级）");
}

TEST_F(Rising, HisSoulGainsWhileHeIsAway) {
    startsWith({"Offline"}); // he has been for two hours
    server().onNewRole = [](PracticePlayer& player) { player.setProp(RoleProp::level, 90); };
    enterGame();
    // Taken before the window opens, because the gain of at least 12000 is credited from there on.
    std::int64_t before = prop(RoleProp::soulExp);
    open("OfflineAccounts");
    wait(.5);
    shot("offline-soul");
    EXPECT_GE(prop(RoleProp::soulExp), before + 12000);
}

TEST_F(Rising, NoDotStaysOnceTheSoulHasRisen) {
    startsWith({"Realm"});
    server().onNewRole = [](PracticePlayer& player) { player.setProp(RoleProp::level, 90); };
    enterGame();
    server().player()->setProp(RoleProp::soulExp, 225000); // more is left than the level that he comes from took
    wait(.1);
    // The icon has to be marked first; otherwise its being unmarked after the rise would prove
    // nothing.
    EXPECT_TRUE(isMarked());
    the<MsgManager>().request(CGSoulLevelUpReq{});
    wait(.1);
    EXPECT_FALSE(the<SoulManager>().getRedState());
    EXPECT_FALSE(isMarked());
}

TEST_F(Rising, ElixirsAreTakenWithinTheirLimits) {
    enter();
    constexpr ItemId Life = 0x20810001;
    show(GameDef::ROLE_PAGE_DAN_DRUG);
    shot("elixirs");
    std::int64_t life = prop(RoleProp::maxHp);
    // The numbers below hang on these eight: five are taken today, which leaves 3 and shows 5/20,
    // and the other three go tomorrow.
    ASSERT_EQ(held(Life), 8);
    tap("全部使用", 3);
    wait(.3);
    EXPECT_EQ(held(Life), 3) << "five a day";
    EXPECT_EQ(prop(RoleProp::maxHp), life + 3000);
    EXPECT_TRUE(sees("5/20"));
    wait(.5);
    tap("全部使用", 3);
    EXPECT_TRUE(sees("该丹药今日使用已达到最大量"));
    // Still one request: the second tap was answered by the client without asking the server.
    EXPECT_EQ(sent<CGUseItemReq>(), 1);
    the<Clock>().advance(86400);
    wait(1.1);
    tap("全部使用", 3);
    wait(.3);
    EXPECT_EQ(held(Life), 0) << "the next day he may take others";
    standIn({"SourcePop"});
    tap("全部使用", 1); // he has none of these
    EXPECT_TRUE(isOpen("SourcePop"));
}

TEST_F(Rising, ExperienceBecomesEnergy) {
    enter(100);
    // With no experience left, the price can be paid only from the level, so 100 becomes 99.
    server().player()->setProp(RoleProp::exp, 0);
    wait(.1);
    show(GameDef::ROLE_PAGE_EXP_CHANGE);
    shot("energy");
    EXPECT_TRUE(sees("0/2"));
    std::int64_t energy = prop(RoleProp::energy);
    tap("兑换"); // the button says nothing else
    wait(.3);
    EXPECT_EQ(prop(RoleProp::level), 99) << "what was missing came out of his level";
    // The gain is that of level 100, at which he made the exchange, not of the 99 he has after it.
    EXPECT_EQ(prop(RoleProp::energy), energy + rowOrNone<EnergyConfig>(100).addEnergy);
    EXPECT_TRUE(sees("当前等级不可兑换") && sees("1/2"));
    the<Clock>().advance(86400);
    wait(3);
    EXPECT_TRUE(sees("0/2"));
}

TEST_F(Rising, EnergyBuysWhatRaisesHim) {
    startsWith({"Realm", "Shop"});
    enterMainScreen();
    show(GameDef::ROLE_PAGE_EXP_CHANGE);
    std::int64_t energy = prop(RoleProp::energy);
    // Counts how many buttons say 购买, starting from one. The last that is found belongs to the
    // first goods, so its number is what the tap needs.
    int buttons = 1, pills = held(0x20E17001);
    while (find("购买", buttons + 1)) ++buttons;
    tap("购买", buttons); // the first goods
    wait(.3);
    ASSERT_TRUE(isOpen("ShopBuyPop"));
    shot("energy-buy");
    tap("购买");
    wait(.5);
    EXPECT_EQ(held(0x20E17001), pills + 1);
    EXPECT_EQ(prop(RoleProp::energy), energy - 60);
    EXPECT_TRUE(sees("限购 4"));
}

// All that concerns these pages, with values that no sound server sends.
TEST_F(Rising, OddAnswersDoNoHarm) {
    // There is hardly anything to expect here: getting through without a crash is the result. Each
    // page gets twenty rounds of messages, 0.05 seconds apart, so it is drawn between them with
    // whatever it was told.
    enter(100);
    std::mt19937 random = wildNumbers();
    auto pushWildly = [&]<class Message>(Message message) {
        fillWildly(message, random);
        push(message);
    };
    auto say = [&] {
        for (int i = 0; i < 20; ++i) {
            pushWildly(GCTitleDataRsp{});
            pushWildly(GCOpenSoulPageRsp{});
            pushWildly(GCDrugUseRsp{});
            pushWildly(GCGetEnergyCountRsp{});
            pushWildly(GCGetArtifactsDataRsp{});
            pushWildly(GCInjectNimbusRsp{});
            pushWildly(GCDressArtiRsp{});
            GCPlayerDataUpdata changes;
            // The keys are real and only the values are wild, so that the changes reach the very
            // properties these pages show.
            for (int key : {RoleProp::realm, RoleProp::soulLevel, RoleProp::soulExp, RoleProp::curTitle,
                            RoleProp::energy, RoleProp::nimbus, RoleProp::maxMp, RoleProp::exp})
                fillWildly(changes.baseAttrI64[key], random);
            push(changes);
            wait(.05);
        }
    };
    for (int page : {GameDef::ROLE_PAGE_TITLE, GameDef::ROLE_PAGE_SOUL, GameDef::ROLE_PAGE_DAN_DRUG,
                     GameDef::ROLE_PAGE_EXP_CHANGE, GameDef::ROLE_Realm}) {
        show(page);
        say();
        close(RoleData::key);
    }
    open("Artifacts");
    the<EventManager>().dispatchEvent(EventName::ARTIFACTS_GO_FORGE);
    say();
    EXPECT_TRUE(isOpen("Artifacts"));
}

TEST_F(Rising, ArtifactsAreClaimedWornAndStrengthened) {
    enter();
    auto& artifacts = the<ArtifactsManager>();
    ASSERT_FALSE(artifacts.getNoOwnArtis().empty());
    int first = artifacts.getNoOwnArtis().front();
    open("Artifacts");
    wait(.3);
    shot("artifacts");
    // The arrows of the list carry no text and are found by their distance from the centre of the
    // scene. The opposite arrow is 620 away from this one.
    Point down = the<Scene>().centre() + Point{-554, -332};
    for (int i = 0; i < 6; ++i) tapAt(down), wait(.6);
    EXPECT_TRUE(sees("太极玉璧"));
    tapAt(down + Point{0, 620});
    tapAt(down + Point{0, 620}); // too soon
    wait(.6);
    // Of the two quick taps only one may have moved the list back. One step down therefore shows
    // 太极玉璧 again; had both counted, the list would be a step short.
    tapAt(down);
    wait(.6);
    EXPECT_TRUE(sees("太极玉璧"));
    for (int i = 0; i < 7; ++i) tapAt(down + Point{0, 620}), wait(.6);
    tap("领取");
    wait(1.1);
    EXPECT_TRUE(artifacts.getOwnArtiMap().contains(first));
    tap("幻化");
    wait(1.1);
    EXPECT_EQ(artifacts.getCurArtifactsId(), first);
    tap("取消幻化");
    wait(1.1);
    EXPECT_EQ(artifacts.getCurArtifactsId(), 0);
    the<EventManager>().dispatchEvent(EventName::ARTIFACTS_GO_FORGE);
    wait(.2);
    std::int64_t nimbus = prop(RoleProp::nimbus);
    tap("注灵");
    wait(1.1);
    EXPECT_LT(prop(RoleProp::nimbus), nimbus);
    shot("artifacts-forge");
    // Strengthens until the nimbus runs out or the price turns to jade. The bound of 60 ends the
    // loop should neither text appear.
    for (int i = 0; i < 60 && !sees("灵气不足") && !sees("玉×"); ++i) tap("注灵"), wait(1.05);
    EXPECT_GE(artifacts.getOwnArtiMap().at(first).star, 5) << "its last star takes something else";
    // Values far beyond the table must count as full, and the next tap must say so.
    push(GCInjectNimbusRsp{1, first, 99, 99});
    tap("注灵");
    EXPECT_TRUE(sees("该神器的注灵已满级") || sees("已满级"));

    // Replaces the list by one that holds artifact 1 alone. After 3 days online, 镇山印 asks for 4
    // more, so it comes on the seventh.
    push(GCGetArtifactsDataRsp{.ownArtiMap = {{1, {1, 0}}}, .onlineDays = 3});
    tap("镇山印");
    wait(.2);
    shot("artifacts-locked");
    EXPECT_TRUE(sees("再登录4天即可获得"));
    int asked = sent<CGGetArtifactsReq>();
    tap("领取");
    EXPECT_EQ(sent<CGGetArtifactsReq>(), asked);
    tap("注灵");
    EXPECT_TRUE(comes([this] { return sees("该神器尚未激活，不能注灵"); }, 5));
}

TEST_F(Rising, DaysCountForWhoStaysOverMidnight) {
    // One minute before midnight, set before he enters so that the day is counted from there. The
    // 70 seconds lead to 00:00:10 of the next day.
    the<Clock>().stopByHand(Date::at(2026, 12, 21, 23, 59, 0));
    enter();
    auto& artifacts = the<ArtifactsManager>();
    int days = artifacts.getOnlineDays();
    the<Clock>().advance(70);
    wait(1.5);
    EXPECT_EQ(artifacts.getOnlineDays(), days + 1);
}

TEST_F(Rising, GoldMembersLetArtifactsBeStrengthenedByThemselves) {
    startsWith({"Artifacts"});
    server().onNewRole = [](PracticePlayer& player) { player.setProp(RoleProp::goldMember, 2); };
    enterGame();
    wait(.1);
    open("Artifacts");
    the<EventManager>().dispatchEvent(EventName::ARTIFACTS_GO_FORGE);
    push(GCGetArtifactsDataRsp{.ownArtiMap = {{1, {1, 0}}}});
    wait(.2);
    ASSERT_TRUE(sees("自动注灵"));
    tap("自动注灵");
    wait(3);
    EXPECT_GE(sent<CGInjectNimbusReq>(), 3);
    // Without nimbus the automatic strengthening must pause but remain switched on. The first
    // second lets a request that is under way finish; after that none may follow.
    server().player()->setProp(RoleProp::nimbus, 0);
    wait(1);
    int asked = sent<CGInjectNimbusReq>();
    wait(2);
    EXPECT_EQ(sent<CGInjectNimbusReq>(), asked);
    EXPECT_TRUE(sees("自动注灵"));
    // At star 5 the price is paid in items, so their number is shown: 6 now, and 9 once three more
    // have come.
    push(GCGetArtifactsDataRsp{.ownArtiMap = {{2, {1, 5}}}}); // the chosen one
    EXPECT_TRUE(sees("拥有6"));
    server().player()->addItem(0x20E17002, 3);
    wait(.1);
    EXPECT_TRUE(sees("拥有9")) << "he may have bought them meanwhile";
}

} // namespace
} // namespace zk
