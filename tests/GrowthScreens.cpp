/*
 * Walks through the windows around the growth systems, from equipment, skills and pills to shop
 * offers, reminders, births and affinity. State comes from the server's bag and records where
 * something is to be spent, and from pushed messages where only the display matters. Taps then
 * lead to requests, whose number and content are checked along with what the bag still holds. Many
 * tests guard against doing too much: a second tap, a foreign answer or a full level must not send
 * or spend anything. Coordinates are used where a control has no text to find it by.
 */
#include "core/RedPointManager.h"
#include "engine/RichText.h"
#include "loaddata/CheckRole.h"
#include "loaddata/Love.h"
#include "loaddata/Partner.h"
#include "loaddata/Rank.h"
#include "module/common/window/TipsBasePanel.h"
#include "practice/People.h"
#include "practice/PracticeServer.h"
#include "protocol/Growth.h"
#include "protocol/Love.h"
#include "protocol/Mount.h"
#include "protocol/RoleProp.h"
#include "protocol/Shop.h"
#include "state/growth/FlyUpManager.h"
#include "state/growth/GrowthSystemManager.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"
#include "state/shop/ShopManager.h"
#include "state/world/WorldManager.h"
#include "support/OtherPlayer.h"
#include "support/PlayerTest.h"

namespace zk {
namespace {

constexpr int Mount = GrowthSystemType::E_MOUNT, Wings = GrowthSystemType::E_ROLE_WING;
constexpr ItemId MountStone = 0x20050001, Saddle = 0x164030A0;

// A grown role with all that grows beside him.
class GrowthScreens : public PlayerTest {
protected:
    GrowthSystemManager& growth = the<GrowthSystemManager>();
    // The choice of startsWith comes before entering. The level is pushed to the client only, so
    // that its windows treat him as level 80 whatever the server has.
    void SetUp() override {
        startsWith({"Bag", "Growth"});
        enterGame();
        push(GCPlayerDataUpdata{.baseAttr = {{RoleProp::level, 80}}});
        wait(.1);
    }
    int held(ItemId item) { return the<BagManager>().getItemCount(item); }
    // Takes away all that the client counts and then adds the wanted number, so the result is
    // exact whatever he had; zero adds nothing. The wait lets the client hear of it, since the
    // next call starts from the client's count again.
    void hold(ItemId item, int count) {
        server().player()->takeItem(item, held(item));
        if (count) server().player()->addItem(item, count);
        wait(.1);
    }
    // As the server would tell it.
    void become(GrowthData data) { push(GCGrowthSystemRsp{{std::move(data)}}); }
};

TEST_F(GrowthScreens, AMountWearsEquipmentAndTheFormThatHeChooses) {
    hold(Saddle, 1);
    open(PetData{Mount});
    wait(.1);
    tap("装备");
    wait(.1);
    shot("growth-up");
    ASSERT_TRUE(isOpen("GrowthUp"));
    EXPECT_TRUE(sees("赤焰驹"));
    EXPECT_TRUE(sees("已骑乘"));
    open(SelectEquipData{Mount, 1});
    wait(.1);
    shot("growth-select-equip");
    tap("1阶");
    wait(.2);
    EXPECT_FALSE(isOpen("SelectEquip"));
    ASSERT_TRUE(growth.getEquipDataByPos(Mount, 1));
    EXPECT_EQ(held(Saddle), 0);
    // The place is filled now, so tapping it shows the saddle's tips instead of a choice.
    tapAt({106, 486});
    wait(.5);
    EXPECT_FALSE(isOpen("SelectEquip")) << "there is nothing better";
    shot("growth-equip-tips");
    // A tap beside the tips closes them.
    tapAt({20, 20});
    // Opened directly, the choice still has to say that there is nothing to wear, as the only
    // saddle is already on.
    open(SelectEquipData{Mount, 1});
    EXPECT_TRUE(sees("没有可穿戴的装备"));
    close("SelectEquip");

    tapAt({188, 396}); // the form before
    wait(.5);
    EXPECT_TRUE(sees("青鬃马"));
    tap("骑乘");
    wait(.2);
    // Forms are named by the first level of their step, so the one before is 1.
    EXPECT_EQ(growth.getSystemWearLevel(Mount), 1);
    EXPECT_TRUE(sees("已骑乘"));
    shot("growth-up-worn");
}

TEST_F(GrowthScreens, RaisingByItselfEndsWithTheLevelOrTheMaterial) {
    hold(MountStone, 3);
    open(GrowthUpData{Mount});
    wait(.1);
    int level = growth.getSystemLevel(Mount);
    tap("一键进阶");
    wait(4);
    // Chance decides which end comes first: a level gained, or the three stones used up. Both are
    // right.
    EXPECT_TRUE(growth.getSystemLevel(Mount) > level || held(MountStone) == 0);
    close("ShopBuy");
    hold(MountStone, 0);
    // 3725 seconds are 1 hour, 2 minutes and 5 seconds, hence the text below.
    push(GCUpgradeGrowthRsp{.growthType = Mount, .level = 12, .blessing = 80, .addBlessing = 10, .surplusTime = 3725});
    EXPECT_TRUE(sees("01:02:05"));
    tap("进阶", 1);
    wait(.1);
    ASSERT_TRUE(isOpen("ShopBuy")) << "it offers what is missing";
    EXPECT_TRUE(sees("限购一次"));
    shot("growth-shop-buy");
    tapAt({548, 163}); // what is missing
    wait(.3);
    EXPECT_EQ(held(MountStone), 1);
    tapAt({984, 439}); // ten of them, for less
    tap("确定");
    wait(.3);
    // The one bought before and the ten of the reduced offer.
    EXPECT_EQ(held(MountStone), 11);
}

TEST_F(GrowthScreens, WhatWasMissingIsUsedOnceItIsThere) {
    enterMainScreen(1);
    auto items = growth.getConsumeItemList(Wings);
    // Without any of the materials the first tap has to lead to the shop.
    for (ItemId item : items) hold(item, 0);
    open(PartnerData{Wings});
    wait(.1);
    tap("升级");
    ASSERT_TRUE(isOpen("ShopBuy"));
    close("ShopBuy");
    hold(items[1], 1); // what it sells
    wait(.5);
    tap("升级");
    wait(.2);
    EXPECT_FALSE(isOpen("ShopBuy"));
    // Also proves that the earlier tap, which opened the shop, sent nothing.
    EXPECT_EQ(sent<CGUpgradeGrowthReq>(), 1);
    close("Partner");
    // The comparison serves as the count: one of the first material and none of the others.
    for (ItemId item : items) hold(item, item == items[0]);
    open(GrowthUpData{Wings});
    wait(.1);
    tap("进阶");
    wait(.2);
    EXPECT_EQ(held(items[0]), 0) << "the lesser one will do there, too";
}

TEST_F(GrowthScreens, ADoubleTapTakesOneReducedOffer) {
    constexpr Point First{984, 439};
    open(ShopBuyData{.mallId = 114001, .bindMallId = 121001, .itemId = MountStone, .growType = Mount});
    wait(.3);
    tapAt(First);
    // Ticked so that later purchases skip the question; only then could a double tap buy twice.
    tap("本次登录不再提示");
    tap("确定");
    wait(1);
    for (int taps = 0; taps < 2; ++taps) press(First), release(First), wait(.2); // the next one stands there now
    // One request from the confirmed purchase and one from the double tap, whose second half must
    // not take the offer that moved up.
    EXPECT_EQ(sent<CGMallBuyReq>(), 2);
}

TEST_F(GrowthScreens, WhatIsInTheSaleIsBoughtByItsPlace) {
    constexpr int Stones = 121101;
    auto sale = the<ShopManager>().getLimitKey();
    // The place counts from 1, so an entry at index 0 of the sale has place 1.
    int place = int(std::ranges::find(sale, Stones) - sale.begin()) + 1, before = held(MountStone);
    // The wrong place is tried first and must buy nothing, which keeps the earlier count valid for
    // the right one.
    for (int at : {place + 1, place}) {
        open(ShopBuyData{.mallId = Stones, .showType = 2, .mallIndex = at});
        tap("购买");
        wait(.2);
        EXPECT_EQ(held(MountStone), at == place ? before + 10 : before);
        close("ShopBuy");
    }
}

TEST_F(GrowthScreens, EachAttemptWaitsForTheAnswerToTheOneBefore) {
    hold(MountStone, 9);
    open(GrowthUpData{Mount});
    wait(.1);
    // Set after the window has its data, so that only the attempt goes unanswered.
    server().silent = true;
    tap("一键进阶");
    wait(.1);
    tap("停止进阶"); // a double tap
    wait(2);
    // Raising by itself would have tried again within two seconds if it didn't wait for the
    // answer.
    EXPECT_EQ(sent<CGUpgradeGrowthReq>(), 1);
    EXPECT_TRUE(sees("停止进阶"));
    // An answer for the wings must not release the attempt that is pending for the mount.
    push(GCUpgradeGrowthRsp{.growthType = Wings, .resualt = 0, .level = 5, .addBlessing = 10});
    wait(1);
    EXPECT_EQ(sent<CGUpgradeGrowthReq>(), 1) << "that was another one's";
}

TEST_F(GrowthScreens, AtTheTopNothingIsSpent) {
    // The last step runs from 91 to 100, so 91 names its form.
    become({.type = Mount, .level = 100, .wearLevel = 91});
    open(PetData{Mount});
    wait(.1);
    EXPECT_TRUE(sees("已满阶"));
    EXPECT_TRUE(sees("已出战")) << "the last form can be worn, too";
    tap("一键进阶");
    wait(1);
    EXPECT_EQ(sent<CGUpgradeGrowthReq>(), 0);
    // The button keeps its first label, so raising by itself never started.
    EXPECT_TRUE(sees("一键进阶"));
    open(GrowthUpData{Mount});
    wait(.1);
    EXPECT_TRUE(sees("已达到最大等级"));
    shot("growth-up-top");
}

TEST_F(GrowthScreens, SkillsAndPillsTellAboutThemselves) {
    struct Case {
        int type, skill;
        std::string_view line;
    };
    // The same kind of condition is told in two ways: the mount counts steps, the wings count
    // levels, and level 21 is where the third step begins.
    for (const Case& each : {Case{Mount, 90103, "坐骑达到3阶开启"}, Case{Wings, 90203, "仙羽达到21级开启"}}) {
        open(SkillUpgradeData{.type = each.type, .skillId = each.skill});
        EXPECT_TRUE(sees("破甲"));
        EXPECT_TRUE(sees(each.line));
        if (each.type == Mount) shot("growth-skill");
        tapAt({20, 20});
        EXPECT_FALSE(isOpen("SkillUpgrade"));
    }
    open(SkillUpgradeData{.type = Mount, .skillId = 90101});
    EXPECT_FALSE(sees("开启")) << "he has it";
    close("SkillUpgrade");

    open(DanyaoUseData{.type = Mount, .itemId = 0x20820002, .useTimes = 3});
    EXPECT_TRUE(sees("3/17"));
    shot("growth-pill");
    tap("获取途径");
    shot("growth-pill-ways");
    // Coming back from the list of ways has to bring the button for it back, too.
    tap("返回");
    EXPECT_TRUE(sees("获取途径"));
}

TEST_F(GrowthScreens, ABlessingThatRunsOutIsToldInItsLastHour) {
    // Two seconds more than an hour, so the reminder isn't due yet but will be during the wait
    // below.
    become({.type = Mount, .level = 12, .blessing = 40, .surplusTime = 3602});
    EXPECT_FALSE(isOpen("UpgrateRemind"));
    open(PetData{Mount});
    wait(3);
    ASSERT_TRUE(isOpen("UpgrateRemind"));
    shot("growth-remind");
    EXPECT_TRUE(sees("00:59:"));
    tap("稍后再说");
    EXPECT_FALSE(isOpen("UpgrateRemind"));
    // Putting it off also closes the window that lay behind the reminder.
    EXPECT_FALSE(isOpen("Pet"));
    // Five seconds more than an hour this time, which the wait of six passes.
    become({.type = Wings, .level = 8, .blessing = 20, .surplusTime = 3605});
    open("Child");
    wait(6);
    EXPECT_TRUE(sees("稍后再说")) << "the next one has its last hour, too";
    tap("稍后再说");
    EXPECT_FALSE(isOpen("Child"));
    open(UpgrateRemindData{Mount});
    // Once the blessing has been cleared, a reminder that is still open has to change its text.
    push(GCClearBlessingNotify{Mount});
    EXPECT_TRUE(sees("本次祝福值不会清零"));
    tap("我知道了");
    EXPECT_FALSE(isOpen("UpgrateRemind"));
}

TEST_F(GrowthScreens, PracticeAndSkillsMakeASystemStronger) {
    auto power = [this] { return growth.getCurSystemUpPower(Mount); };
    auto taels = [] { return the<RoleManager>().getProp(RoleProp::tael); };
    open(GrowthUpData{Mount});
    wait(.1);
    double before = power();
    std::int64_t held = taels();
    // The first tap only opens the panel at level 0; the second one, on the button inside,
    // practises.
    tap("修炼");
    EXPECT_TRUE(sees("修炼等级 Lv.0"));
    tap("修炼");
    wait(.3);
    shot("growth-practice");
    EXPECT_TRUE(sees("修炼等级 Lv.1"));
    EXPECT_GT(power(), before);
    EXPECT_EQ(taels(), held - 1000);
    // Practice 12 equals the mount's level 12, which is the limit, so the next attempt must be
    // refused.
    become({.type = Mount, .level = 12, .wearLevel = 11, .practice = 12});
    push(GCUpgradePracticeRsp{Mount, 12});
    tap("修炼");
    EXPECT_TRUE(sees("修炼等级不能高于坐骑等级"));
    // Only the earlier, successful attempt was sent; the client refuses this one by itself.
    EXPECT_EQ(sent<CGUpgradePracticeReq>(), 1);
    tapAt({20, 20});
    EXPECT_FALSE(sees("修炼等级 Lv"));

    // Fetches the server's own state again, replacing what was pushed above, so that the skill is
    // raised from real figures.
    growth.onCGGrowthSystemReq();
    wait(.1);
    before = power();
    tap("lv1");
    EXPECT_TRUE(sees("下一级：生命提高60"));
    shot("growth-skill-up");
    tap("升级");
    wait(.3);
    // The skill is at level 2 now, and a further level needs the mount's third step.
    EXPECT_TRUE(sees("坐骑达到3阶后可继续升级"));
    EXPECT_GT(power(), before);
    tapAt({20, 20});
    EXPECT_TRUE(sees("lv2"));
}

TEST_F(GrowthScreens, TheNextStepIsShownBesideThePresentOne) {
    hold(MountStone, 3);
    open(GrowthUpData{Mount});
    wait(.1);
    tap("下阶预览");
    wait(.1);
    shot("growth-advance");
    EXPECT_TRUE(sees("踏云兽"));
    tap("进阶");
    wait(.2);
    // Advancing from the preview costs one stone, as it does in the window itself.
    EXPECT_EQ(held(MountStone), 2);
    tapAt({20, 20});
    EXPECT_FALSE(sees("踏云兽"));
}

TEST_F(GrowthScreens, HeRidesWhatHeHasRaised) {
    enterMainScreen(1);
    Hero* hero = the<WorldManager>().getHero();
    ASSERT_TRUE(hero);
    EXPECT_EQ(hero->getMountId(), 0x50000004);
    // Level 1 names the first form, whose id is one lower than that of the second.
    the<MsgManager>().request(CGSwitchWearLevelReq{Mount, 1});
    wait(.2);
    EXPECT_EQ(hero->getMountId(), 0x50000003);
    shot("growth-riding");
    // Joins only after the first switch, so the single notice he hears belongs to the second.
    OtherPlayer other(server());
    other->data<PracticeScene>(); // where he is now, too
    the<MsgManager>().request(CGSwitchWearLevelReq{Mount, 11});
    wait(.2);
    EXPECT_EQ(other.heard<GCObjMountNotify>(), 1);
}

TEST_F(GrowthScreens, WhatBelongsToThePetAndTheChildGrowToo) {
    EXPECT_EQ(growth.getSystemLevel(GrowthSystemType::E_PET_WING), 1);
    // The server's bag has to hold the material, because this advance is really paid for: 5 become
    // 4.
    hold(0x20E15701, 5);
    open(GrowthUpData{GrowthSystemType::E_PET_WING});
    wait(.1);
    EXPECT_TRUE(sees("蜻蜓翼"));
    shot("growth-pet-wings");
    tap("进阶");
    wait(.2);
    EXPECT_EQ(held(0x20E15701), 4);
    close("GrowthUp");

    open("Child");
    wait(.1);
    EXPECT_TRUE(sees("孩子出生才能培养"));
    shot("growth-no-child");
    close("Child");
    // The name goes into the server's record and is pushed to the client as well, as the change to
    // the record alone is not announced.
    server().player()->role.baseAttrString[RoleProp::childName] = "小云";
    push(GCPlayerDataUpdata{.baseAttrString = {{RoleProp::childName, "小云"}}});
    wait(1.5);
    open("Child");
    push(GCMateWelfareNotify{2});
    wait(.1);
    EXPECT_TRUE(sees("小云"));
    // The child's page must not carry labels that belong to the mount.
    EXPECT_FALSE(sees("坐骑"));
    shot("growth-child");
    tap("配偶福利");
    close("Child");
}

TEST_F(GrowthScreens, ANewStepIsCelebratedAndSeenInTheWorld) {
    enterMainScreen(1);
    auto& systems = server().player()->data<GCGrowthSystemRsp>().growthDataList;
    auto mount = std::ranges::find(systems, Mount, &GrowthData::type);
    // The last level of the second step with so much blessing that a single attempt reaches level
    // 21.
    mount->level = 20, mount->wearLevel = 11, mount->blessing = 1000;
    // The client has to learn of the changed record before it can ask for an advance.
    growth.onCGGrowthSystemReq();
    wait(.2);
    open(PetData{Mount});
    wait(.2);
    growth.onCGUpgradeGrowthReq(Mount, MountStone);
    wait(.5);
    EXPECT_EQ(growth.getSystemLevel(Mount), 21);
    EXPECT_TRUE(isOpen("UpgradeEffect"));
    shot("growth-new-step");
    // The new form is worn at once, though nobody asked for a switch.
    EXPECT_EQ(the<WorldManager>().getHero()->getMountId(), 0x50000005);
    close("UpgradeEffect");
    EXPECT_TRUE(sees("踏云兽")) << "he stands in front";
}

TEST_F(GrowthScreens, AnotherPlayersSystemsCanBeSeen) {
    const PlayerId other = practicePerson(1).playerId;
    open("NewCheckRole", Data(CheckRoleData{other}));
    wait(.2);
    shot("check-role");
    tap("养成");
    wait(.2);
    // The window starts with the mount, so that is what it asks for first.
    EXPECT_EQ(last<CGOtherGrowthDataReq>().growthType, Mount);
    shot("growth-other");
    // Riding is for one's own mounts; another player's page has no such button.
    EXPECT_FALSE(sees("骑乘"));
    // The tab wanted next has to be scrolled to before it can be tapped.
    drag({1220, 160}, {1220, 600});
    wait(.5);
    tap("变身");
    wait(.2);
    shot("growth-other-forms");
    EXPECT_TRUE(sees("剑圣"));
    close("CheckGrowth");
    open(TrainingData{RankType::wingType, other});
    wait(.2);
    EXPECT_EQ(sent<CGOtherPlayerWingedLevelReq>(), 1);
    shot("growth-training");
}

TEST_F(GrowthScreens, DotsLeadToWhatCouldBeDoneBeforeHeCame) {
    enterMainScreen(1);
    // The dot must be there from what he brought along at login, since nothing has changed
    // afterwards.
    EXPECT_TRUE(the<RedPointManager>().getRedState(GrowthSystemManager::redId(Mount)));
}

TEST_F(GrowthScreens, ABirthIsCelebrated) {
    standIn({"Love"});
    // First a report without a birth time, then one with it; the celebration belongs to the change
    // between them.
    push(GCChildBirthInfoRsp{});
    push(GCChildBirthInfoRsp{{.birthTimer = 2000000000}});
    ASSERT_TRUE(isOpen("ChildBirthEffect"));
    wait(.1);
    shot("growth-birth");
    EXPECT_TRUE(sees("仙胎"));
    EXPECT_TRUE(sees("点击获得(14秒)"));
    wait(14);
    // The countdown has run out, so the window closes by itself and leads on to page 6, just as a
    // tap would.
    EXPECT_FALSE(isOpen("ChildBirthEffect"));
    EXPECT_EQ(openedWith<LoveData>().openPage, 6);
    close("Love");
    push(GCChildBirthBornRsp{ChildBirthResult::Success});
    EXPECT_TRUE(sees("萌娃"));
    wait(3);
    shot("growth-born");
    tap("确定");
    EXPECT_FALSE(isOpen("ChildBirthEffect"));
}

TEST_F(GrowthScreens, TipsHaveAPageOfWaysOnlyWhereThereAreAny) {
    int closed = 0;
    Ref<TipsBasePanel> tips = new TipsBasePanel;
    the<Scene>().root()->addChild(tips.get());
    // Counts the calls, so that closing twice would be noticed as well.
    tips->pos(the<Scene>().centre())->setCloseFun({tips.get(), [&closed](TipsBasePanel*) { ++closed; }});
    tips->createBaseNode(TipsBasePanel::createRichText("每个永久增加属性:").get());
    tips->createBaseNode(TipsBasePanel::createRichText("生命+120").get());
    EXPECT_FALSE(sees("获取途径"));
    // The button for the ways appears only once there is a source to show.
    tips->setShowSource({21003});
    tips->showEquipText(true);
    frame();
    shot("growth-tips");
    tap("获取途径");
    wait(.5);
    // Has to come before the tap, which opens that window.
    standIn({"Copy"});
    tap("灵渺幻境");
    EXPECT_TRUE(isOpen("Copy"));
    EXPECT_EQ(closed, 1);
    // The test hung the panel on the scene's root by hand, so it also takes it off again.
    tips->remove();
}

// Shares the grown role of GrowthScreens and adds a shorthand for the properties as the client
// knows them, which therefore need a wait after each request.
class Affinity : public GrowthScreens {
protected:
    std::int64_t prop(int key) { return the<RoleManager>().getProp(key); }
};

TEST_F(Affinity, IsRaisedByWhatHePicks) {
    open("XianYuan");
    wait(.2);
    shot("affinity");
    tap("提升仙元");
    wait(.5);
    // With nothing picked the button only gives advice; the count below shows that the server
    // isn't bothered.
    EXPECT_TRUE(sees("请先选择吞噬物品"));
    EXPECT_EQ(sent<CGItemDevourReq>(), 0);
    the<EventManager>().dispatchEvent("Guide_onClick_AddBtn");
    wait(.2);
    shot("affinity-pick");
    ASSERT_TRUE(sees("仙元吞噬"));
    // The second tap lands where the closed window was and must not reach the button underneath.
    for (int taps = 0; taps < 2; ++taps) {
        constexpr Point Edge{1005, 134}; // of "放入", over a button that converts
        press(Edge);
        release(Edge);
        wait(.1);
    }
    EXPECT_FALSE(sees("仙元吞噬") || sees("是否消耗"));
    shot("affinity-picked");
    std::int64_t before = prop(RoleProp::dailyDevourExp);
    std::int64_t level = prop(RoleProp::xianYuanLevel);
    tap("提升仙元");
    wait(.3);
    EXPECT_GT(prop(RoleProp::dailyDevourExp), before);
    // The check after it only makes sense if no level was gained, hence the stop here.
    ASSERT_EQ(prop(RoleProp::xianYuanLevel), level);
    EXPECT_FALSE(sees("战斗力")) << "only a level strengthens him";
}

TEST_F(Affinity, WhatIsOfWorthIsPickedWithAWarning) {
    open("XianYuan");
    wait(.2);
    the<EventManager>().dispatchEvent("Guide_onClick_AddBtn");
    wait(.2);
    // Cuts the label off the shown text and reads the number behind it, so "仙元经验:120" gives 120.
    auto gain = [this] {
        return std::atoi(find("仙元经验:")->shownText().substr(std::string("仙元经验:").size()).c_str());
    };
    // What is picked from the start; the sword must add to this and, once removed, leave exactly
    // this.
    int usual = gain();
    Point sword = find("观星剑")->toScreen({20, 50});
    // The first tap asks and is cancelled, the second is confirmed, and the third takes the sword
    // out again.
    tapAt(sword);
    tap("取消");
    EXPECT_EQ(gain(), usual);
    tapAt(sword);
    EXPECT_TRUE(sees("适合您职业"));
    tap("放入");
    wait(.1);
    EXPECT_GT(gain(), usual);
    tapAt(sword);
    EXPECT_EQ(gain(), usual) << "it goes without a question";
}

TEST_F(Affinity, IsMarkedOnlyForWhatItTakes) {
    constexpr ItemId PlainSword = 0x101120A0;
    hold(PlainSword, 1);
    // The sword has to be the only thing that causes the mark, or the last check couldn't succeed.
    ASSERT_TRUE(the<FlyUpManager>().checkXianYuanRedWidget());
    ItemRecord sword = the<BagManager>().getBagDataByPos(the<BagManager>().getItemPosByItemId(PlainSword))->record();
    sword.gemIdMap = {{1, 0x20030001}};
    // The same sword is reported again, now with a gem, so the client replaces its record of it.
    push(GCItemChangeNotify{{sword}});
    wait(.1);
    EXPECT_FALSE(the<FlyUpManager>().checkXianYuanRedWidget()) << "what holds a gem isn't taken";
}

TEST_F(Affinity, ConvertingTellsWhatItCosts) {
    open("XianYuan");
    wait(.2);
    std::int64_t gold = prop(RoleProp::gold);
    tap("转换", 2);
    EXPECT_TRUE(sees("仙元将掉级"));
    tap("确定");
    wait(.2);
    EXPECT_EQ(last<CGXianYuanTranslateReq>().transType, RoleProp::gold);
    EXPECT_GT(prop(RoleProp::gold), gold);
    // Below the required level 10 the page shows that converting isn't possible.
    server().player()->setProp(RoleProp::xianYuanLevel, 3);
    wait(.2);
    EXPECT_TRUE(sees("不可兑换"));
    tap("转换", 2);
    wait(.5);
    EXPECT_TRUE(sees("请先将仙元等级提升至10级"));
    // Still the one request from the first conversion, so the second tap got only the message.
    EXPECT_EQ(sent<CGXianYuanTranslateReq>(), 1);
}

} // namespace
} // namespace zk
