/*
 * Plays through fashions, skins and suits as the player meets them: activating, wearing, raising,
 * exchanging, running out of time, and what others see of it. Most tests start with enter(), then
 * tap on screens or send requests, wait for the answer of the practice server and compare the
 * managers, the hero's record and the visible texts. The server's own record is changed directly
 * where a test needs a certain item or amount, and push() hands the client messages that the
 * server hasn't sent by itself. The waits between taps matter, because a button that is tapped
 * again too soon ignores the second tap.
 */
#include "core/RedPointManager.h"
#include "core/Tables.h"
#include "engine/Scene.h"
#include "loaddata/ChangeSkin.h"
#include "loaddata/Partner.h"
#include "loaddata/Role.h"
#include "practice/PracticeServer.h"
#include "protocol/Fashion.h"
#include "protocol/GameDef.h"
#include "protocol/GameEnum.h"
#include "protocol/Mount.h"
#include "protocol/RoleProp.h"
#include "state/growth/ChangeSkinManager.h"
#include "state/growth/FashionManager.h"
#include "state/growth/TitleManager.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"
#include "state/shop/ShopManager.h"
#include "state/world/WorldManager.h"
#include "support/SecondClient.h"
#include "tables/Link.h"

#include <limits>

using namespace zk;

// Fashions, skins and suits.
class Looks : public PlayerTest {
protected:
    // Robe, FeastRobe and Glaive are ids of fashions, the others ids of skins. FashionManager
    // knows the former and ChangeSkinManager the latter.
    static constexpr int Robe = 10001, FeastRobe = 10003, Glaive = 20001, Crane = 102, Tiger = 103, Butterfly = 202;
    FashionManager& fashions = the<FashionManager>();
    ChangeSkinManager& wardrobe = the<ChangeSkinManager>();
    BagManager& bag = the<BagManager>();

    // Starts a player of level 80 who has the features for growth and fashion. The features have
    // to be named before the game is entered.
    void enter() {
        startsWith({"Growth", "Fashion"});
        enterGame();
        // Client and server each keep a level of their own. The push changes what the client
        // believes, the next line what the server checks, and both have to agree.
        push(GCPlayerDataUpdata{.baseAttr = {{RoleProp::level, 80}}});
        server().player()->role.level = 80;
        wait(.1);
    }
    void openFashions() {
        open(RoleData{.openPage = GameDef::ROLE_PAGE_FASON});
        wait(.2);
    }
    // Reads the record afresh at each call, so a comparison after a wait sees the new values. It
    // needs a player who has entered the game.
    const PlayerRecord& human() { return *the<RoleManager>().getHumanData(); }
};

TEST_F(Looks, AFashionGetsStarsAndIsWorn) {
    enter();
    openFashions();
    EXPECT_TRUE(sees("流云羽衣"));
    shot("fashion");
    // A star costs 2 of the cloth. The test relies on a stock of 2 or 3 at the start: enough for
    // the first star and too little for the second.
    int star = fashions.getFashionStar(Robe), cloth = bag.getItemCount(0x20A00001);
    std::int64_t power = human().getPower();
    EXPECT_TRUE(sees(std::to_string(cloth) + "/2"));
    tap("升星");
    wait(.2);
    EXPECT_EQ(fashions.getFashionStar(Robe), star + 1);
    EXPECT_EQ(bag.getItemCount(0x20A00001), cloth - 2);
    EXPECT_GT(human().getPower(), power);
    // Without this pause the next tap would count as the second one of a double tap and be
    // ignored.
    wait(.5);
    tap("升星");
    EXPECT_TRUE(sees("升星材料不足"));
    tap("脱下");
    wait(.1);
    EXPECT_EQ(human().getAvatarId(), 0u);
    wait(.5);
    tap("穿戴");
    wait(.1);
    // Comes only a tenth of a second after the last tap, so it is taken for a double tap and
    // changes nothing. That is why the robe's image for his career is expected below, and not 0 as
    // after the first time.
    tap("脱下");
    wait(.1);
    EXPECT_EQ(human().getAvatarId(), fashions.getFashionCfg(Robe)->imageOf(human().getCareer()));
}

TEST_F(Looks, WhatHeWearsIsInSightFromTheStart) {
    // The robe stands at the end of the list. If the page opened at its top, neither the robe nor
    // its neighbour would be in sight.
    constexpr int WeddingRobe = 126001; // the last one
    enter();
    // He has to own the robe before he can wear it, hence this order. Both messages come before
    // the page is opened, so it has to find its place by itself.
    push(GCAddFashionNotify{{{WeddingRobe, 0, 0}}});
    push(GCDressFashionRsp{WeddingRobe, 0});
    openFashions();
    shot("fashion-last");
    EXPECT_TRUE(sees("踏雪寻梅")) << "the line before it";
}

TEST_F(Looks, AFashionIsPutOnWhenItIsActivated) {
    enter();
    openFashions();
    tap("衣服");
    tap("武器");
    tap("流云剑影");
    shot("fashion-weapon");
    // Given straight to the server's player; the wait lets the client hear of it before the button
    // is tapped. There is enough for stars as well, so the missing star below isn't for want of
    // material.
    server().player()->addItem(fashions.getFashionCfg(Glaive)->propId, 9);
    wait(.1);
    tap("激活");
    wait(.2);
    // Where the button said to activate, it now says to raise. The tap comes too soon after the
    // first one and must not cost a star.
    tap("升星");
    wait(.2);
    EXPECT_EQ(fashions.getFashionStar(Glaive), 0) << "a double tap only activates it";
    EXPECT_EQ(fashions.checkSkinState(Glaive).state, SkinState::Worn);
    // Weapon and clothes are worn side by side, so putting on one leaves the other alone.
    EXPECT_EQ(fashions.getWearFashion().avatarId, Robe) << "his clothes stay on";
    tap("霜华刃");
    tap("激活");
    EXPECT_TRUE(sees("激活材料不足"));
    tap("庆典花灯");
    tap("激活");
    wait(.2);
    EXPECT_TRUE(sees("已激活"));
    // This one has no stars to gain, so nothing but the note that it is active remains.
    EXPECT_FALSE(sees("升星"));
}

TEST_F(Looks, SurplusFashionsRaiseTheLevelOfAll) {
    enter();
    openFashions();
    tap("衣服时装总览");
    wait(.1);
    shot("fashion-clothes");
    tapAt({739, 542}); // its help
    shot("fashion-help");
    // A tap elsewhere closes the help, whose text must be gone before the buttons below it can be
    // used.
    tapAt({798, 508});
    EXPECT_FALSE(sees("分解多余的衣服时装"));
    tap("升级");
    wait(.2);
    EXPECT_EQ(fashions.getFashionLevel(FashionType::Clothes), 2);
    // The first level has used up the essence, so the same button now only tells what is missing.
    tap("升级");
    EXPECT_TRUE(sees("升级材料不足"));
    tap("衣服分解");
    wait(.2);
    shot("fashion-resolve");
    // Only clothes are offered here; this is a weapon.
    EXPECT_FALSE(sees("流云剑影"));
    tap("全选");
    tapAt(the<Scene>().centre() + Point{206, -84});
    wait(.1);
    EXPECT_TRUE(sees("50"));
    shot("fashion-resolve-all");
    // Read just before the resolving starts, as the level above has already taken some. What the
    // screen promised, 50, must be what arrives.
    std::int64_t essence = the<RoleManager>().getProp(RoleProp::clothesFashionMoney);
    tap("开始分解");
    wait(1);
    EXPECT_EQ(the<RoleManager>().getProp(RoleProp::clothesFashionMoney), essence + 50);
    EXPECT_EQ(bag.getItemCount(0x20A00003), 0);
    close("FashionProp");
    EXPECT_TRUE(sees("56/40") || sees("40/40"));
    open("FashionPropTips");
    shot("fashion-sum");
}

TEST_F(Looks, EssenceForALevelMarksTheHero) {
    startsWith({"Player", "Fashion"});
    enterGame();
    auto* player = server().player();
    // Waits first, so that a change on the server has reached the client and its red points before
    // the mark is read.
    auto isMarked = [this] {
        wait(.1);
        return the<RedPointManager>().isIconMarked(ENUM::ICON_ID::ROLE);
    };
    // Walks through a copy, because takeItem() changes the very map that the items are in.
    for (const auto& [pos, item] : std::map(player->items[GameDef::BAGTYPE_BAG]))
        player->takeItem(item.itemId, item.count);
    // With an empty bag and no essence of either sort nothing is left that could mark the icon, so
    // the mark below must come from the 20 that are added.
    for (int money : {RoleProp::clothesFashionMoney, RoleProp::weaponFashionMoney}) player->setProp(money, 0);
    EXPECT_FALSE(isMarked());
    player->setProp(RoleProp::clothesFashionMoney, 20);
    EXPECT_TRUE(isMarked());
    // Spends the essence on a level, after which there isn't enough for another and the mark goes
    // out.
    the<MsgManager>().request(CGUpgradeFashionLevelReq{FashionType::Clothes});
    EXPECT_FALSE(isMarked());
}

TEST_F(Looks, TheLastPartOfASuitMarksTheWardrobe) {
    constexpr int Wardrobe = 184;
    constexpr ItemId Last = 0x20E1600A;
    startsWith({"Growth", "Fashion"});
    enterMainScreen(1);
    auto* player = server().player();
    // Other things in the bag could set a mark of their own, so all of them go. A copy is walked
    // through because takeItem() changes the map.
    for (const auto& [pos, item] : std::map(player->items[GameDef::BAGTYPE_BAG]))
        player->takeItem(item.itemId, item.count);
    player->addItem(Last, 1);
    wait(3);
    // Having the part in the bag isn't enough. The suit is complete, and the mark due, only once
    // the part has been used.
    EXPECT_FALSE(the<RedPointManager>().isIconMarked(Wardrobe));
    bag.useItem(bag.getItemPosByItemId(Last), 1);
    wait(1);
    EXPECT_TRUE(the<RedPointManager>().isIconMarked(Wardrobe));
}

TEST_F(Looks, WaysToALookLeadWhereItIsSold) {
    enter();
    // Each way is the number of a link, written as text. Ways without a link, or to another module
    // than the shop, are passed over; for the rest, the page of the shop that the link opens must
    // sell what the look takes. A link to the shop without "openPage" makes at() throw and the
    // test fail.
    auto check = [](const std::vector<std::string>& ways, ItemId takes, const std::string& name) {
        for (const std::string& way : ways) {
            const LinkConfig* link = require<LinkConfig>().find(std::atoi(way.c_str()));
            if (!link || link->params.module != "Shop") continue;
            auto goods = the<ShopManager>().getGoodsByType(std::atoi(link->params.data.at("openPage").c_str()));
            EXPECT_TRUE(std::ranges::count(goods, takes, &ShopConfig::itemId)) << name;
        }
    };
    for (const auto& [key, fashion] : require<FashionConfig>()) check(fashion.source, fashion.propId, fashion.name);
    for (const auto& [key, skin] : require<GrowthvaryConfig>()) check(skin.source, skin.costItem.itemId, skin.name);
}

TEST_F(Looks, TheWardrobeShowsAndWearsAll) {
    enter();
    open("ChangeSkin");
    wait(.3);
    shot("wardrobe");
    // Opens the page of the mounts, the first kind, on top of the wardrobe, which is closed only
    // after that.
    open(SkinData::key, Data(SkinData{1}));
    wait(.3);
    close("ChangeSkin");
    EXPECT_TRUE(sees("流云仙鹤"));
    shot("wardrobe-mount");
    tap("脱下幻形");
    wait(.1);
    EXPECT_EQ(wardrobe.checkSkinState(Crane).state, SkinState::Owned);
    wait(.5);
    // The open bracket tells the tab from other texts with the same word; on the tab more follows
    // after it.
    tap("仙羽(");
    tap("蝶梦之翼");
    EXPECT_TRUE(sees("幻形有效期"));
    // What his wings are without a skin, kept to prove that they return when the skin's time is
    // over.
    std::uint32_t wings = human().getFeatherId();
    tap("穿戴幻形");
    wait(.1);
    shot("wardrobe-wings");
    EXPECT_NE(human().getFeatherId(), wings);
    // Moves the clock on by 25 hours, past the time that this skin is lent for, instead of waiting
    // for it.
    the<Clock>().set(the<Clock>().now() + 25 * 60 * 60);
    wait(2);
    EXPECT_TRUE(sees("已过期"));
    EXPECT_TRUE(sees("蝶梦之翼的时间已到"));
    EXPECT_EQ(human().getFeatherId(), wings) << "he wears his own again";
    tap("仙羽(");
    tap("套装(");
    tap("步步生莲");
    wait(.1);
    shot("wardrobe-suit");
    // Some parts of this suit are still missing, so the tap only brings a message.
    tap("激活套装");
    EXPECT_TRUE(sees("幻形未集齐"));
    tap("套装(");
    tap("足迹(");
    tap("踏云追月");
    wait(.1);
    shot("wardrobe-footmark");
}

TEST_F(Looks, PiecesAreExchangedAndFedToTheWardrobe) {
    enter();
    open(SkinData::key, Data(SkinData{1}));
    wait(.2);
    tap("立即兑换");
    wait(.3);
    shot("wardrobe-shop");
    EXPECT_TRUE(sees("踏雪白虎"));
    // The text is found more than once on the screen, and the third of them belongs to the skin
    // that is checked below.
    tap("兑换", 3);
    wait(.2);
    EXPECT_TRUE(wardrobe.checkSkinState(Tiger).has());
    close("ChangeSkinShop");
    tap("坐骑(");
    tap("幻形升级");
    wait(.1);
    shot("wardrobe-level");
    tap("升级");
    wait(.2);
    shot("wardrobe-eat");
    // The level rises only after this second step, in which the pieces to be fed are confirmed.
    tap("确定吞噬");
    wait(.2);
    EXPECT_EQ(wardrobe.getSkinLevelData().varyLevel, 1);
    EXPECT_TRUE(sees("升级成功！"));
    shot("wardrobe-level-up");
    tap("升级");
    // The first time has eaten every piece, so the same button finds nothing more to feed.
    waitFor("没有可以吞噬的幻灵碎片");
}

TEST_F(Looks, ANewLookIsOfferedAtOnce) {
    startsWith({"Growth", "Fashion"});
    enterMainScreen();
    EXPECT_FALSE(isOpen(FashionTipData::key)) << "not for those that he has anyway";
    // The server gets the item, and the wait lets it reach the client's bag. Without it there
    // would be no position to use it from.
    server().player()->addItem(0x20A00005, 1);
    wait(.2);
    bag.useItem(bag.getItemPosByItemId(0x20A00005), 1);
    waitFor("立即穿上");
    wait(.5);
    shot("fashion-new");
    tap("立即穿上");
    wait(.2);
    EXPECT_EQ(fashions.getWearFashion().avatarId, 10005);
    // A skin is offered in the same way as a fashion. This time he declines, so it ends up owned
    // and not worn.
    bag.useItem(bag.getItemPosByItemId(0x20E16006), 1);
    waitFor("立即穿上");
    wait(.5);
    shot("skin-new");
    tap("暂时不穿");
    EXPECT_EQ(wardrobe.checkSkinState(301).state, SkinState::Owned);
}

TEST_F(Looks, OthersSeeWhatHeWears) {
    startsWith({"Growth", "Fashion"});
    enterMainScreen();
    OtherPlayer other(server());
    // Puts the second player into the same scene, since what the hero wears is told to those
    // around him.
    practiceEnterScene(*other, the<RoleManager>().getSceneId(), 0);
    wait(1.5);
    EXPECT_GE(other.heard<GCObjFootmarkNotify>(), 1);
    // Kind 100 is the footmarks, and an id of 0 takes off what is worn of a kind. Number 901 is
    // put on again below.
    the<MsgManager>().request(CGUseGrowthVaryReq{100, 0});
    wait(.1);
    // Exactly one, though some had come before: asking heard() starts its count anew.
    EXPECT_EQ(other.heard<GCObjFootmarkNotify>(), 1);
    the<MsgManager>().request(CGUseGrowthVaryReq{100, 901});
    fashions.wear(FeastRobe);
    wait(.1);
    EXPECT_GE(other.heard<GCPlayerAttrBroadcast>(), 1);
    EXPECT_EQ(the<WorldManager>().getHero()->getMountId(), 0x50020002) << "he rides the crane";
    open(PetData{1});
    waitFor("幻形");
    tap("幻形");
    wait(.2);
    EXPECT_TRUE(sees("流云仙鹤"));
    // Only empties the count, so that the next check sees just what taking off the crane brings
    // about.
    other.heard<GCObjMountNotify>();
    tap("脱下幻形");
    wait(.1);
    EXPECT_EQ(other.heard<GCObjMountNotify>(), 1);
    EXPECT_NE(the<WorldManager>().getHero()->getMountId(), 0x50020002);
    close("Skin");
    close("Pet");
    the<MsgManager>().request(CGUseGrowthVaryReq{1, Crane});
    wait(.1);
    Point from = the<WorldManager>().getHero()->getPosition();
    // Footmarks show only behind somebody who moves. The walk is still under way when the picture
    // is taken.
    the<WorldManager>().walkHero({from.x - 400, from.y - 120});
    wait(1.6);
    shot("footmarks");
    EXPECT_EQ(wardrobe.checkSkinState(901).state, SkinState::Worn);
}

TEST_F(Looks, AFormThatIsChosenIsSeenAgain) {
    startsWith({"Growth", "Fashion"});
    enterMainScreen(1);
    // Asks for the hero each time instead of keeping him, and so gives what he rides at that
    // moment.
    auto mount = [] { return the<WorldManager>().getHero()->getMountId(); };
    std::uint32_t crane = mount();
    for (std::string_view screen : {PetData::key, GrowthUpData::key}) {
        open(screen, Data(LoadFields{{"openPage", "1"}}));
        wait(.2);
        // A part of the word on the button for a form in use. While a skin covers the form, no
        // form may be shown as used.
        EXPECT_FALSE(sees("已")) << "the crane hides it";
        tap(screen == PetData::key ? "出战" : "骑乘");
        wait(.2);
        EXPECT_NE(mount(), crane);
        EXPECT_TRUE(sees("已"));
        // Puts the crane back on, which hides the form again and gives the second screen the same
        // start as the first.
        the<MsgManager>().request(CGUseGrowthVaryReq{1, Crane});
        wait(.2);
        EXPECT_FALSE(sees("已"));
        close(screen);
    }
}

TEST_F(Looks, AnOldWeaponGivesWayToTheSkinOfAnother) {
    enter();
    server().player()->addItem(0x20E1600A, 1);
    // The weapon is asked for and worn without any screen, because only what comes after it is
    // tested here.
    the<MsgManager>().request(CGUpgradeFashionStarReq{Glaive});
    fashions.wear(Glaive);
    wait(.1);
    EXPECT_EQ(fashions.getWearFashion().weaponId, Glaive);
    bag.useItem(bag.getItemPosByItemId(0x20E1600A), 1);
    wait(.1);
    open(SkinData::key, Data(SkinData{8}));
    wait(.2);
    tap("穿戴幻形");
    wait(.2);
    // A hand holds one weapon: the skin displaces the fashion, whose place falls to 0, and the
    // hero's record shows the skin's image.
    EXPECT_EQ(fashions.getWearFashion().weaponId, 0);
    EXPECT_EQ(human().getWeaponId(), 0x5040000Bu);
}

TEST_F(Looks, AFeastsRobeCanBeHadAgainAfterItsTime) {
    enter();
    fashions.wear(FeastRobe);
    openFashions();
    tap("庆典礼服");
    EXPECT_TRUE(sees("下次活动过期"));
    EXPECT_TRUE(sees("脱下"));
    // Eight days are longer than the feast robe lasts, so it must come off by itself, be announced
    // and be ready to be activated again.
    the<Clock>().set(the<Clock>().now() + 8 * 24 * 60 * 60);
    wait(2);
    EXPECT_EQ(human().getAvatarId(), 0u);
    waitFor("庆典礼服的时间已到");
    tap("激活");
    wait(.2);
    EXPECT_EQ(fashions.checkSkinState(FeastRobe).state, SkinState::Worn);
}

TEST_F(Looks, OddValuesOfTheServerAreShownAsTheyCanBe) {
    enter();
    constexpr int Most = std::numeric_limits<int>::max();
    openFashions();
    tap("衣服时装总览");
    // The largest int and its negative, which still fits, unlike the negative of the smallest.
    // They stand for ids that no table has as well as for levels, stars and amounts.
    for (int odd : {Most, -Most}) {
        push(GCUpgradeFashionLevelRsp{odd, odd});
        push(GCUpgradeFashionStarRsp{Robe, odd});
        push(GCUpgradeFashionStarRsp{odd, odd});
        push(GCAddFashionNotify{{{odd, odd, odd}}});
        push(GCDressFashionRsp{odd, odd});
    }
    open("ChangeSkin");
    tap("时装(");
    tap("幻形升级");
    for (int odd : {Most, -Most}) {
        push(GCVaryChipDevourRsp{odd, odd});
        push(GCActivateVaryNotify{odd, odd, odd});
        push(GCUseGrowthVaryRsp{odd, odd});
        push(GCActivateVarySuitRsp{odd});
        push(GCClearVaryNotify{odd, odd});
        push(GCConvertVaryItemRsp{odd});
        // There may be no hero, in which case the id is empty. The number 7 is a footmark sent
        // along with the odd values.
        push(GCObjFootmarkNotify{the<WorldManager>().getHero() ? the<WorldManager>().getHero()->getObjId() : "", 7});
    }
    // Reached only if no message has brought the client down, and true only if the screen is still
    // there.
    EXPECT_TRUE(sees("幻形总属性"));
}

TEST_F(Looks, ASuitBringsATitleAndIsPutOnAtOnce) {
    enter();
    constexpr int LotusSteps = 1003;
    server().player()->addItem(0x20E1600A, 1);
    wait(.1);
    bag.useItem(bag.getItemPosByItemId(0x20E1600A), 1);
    // Takes off the mount's skin, so that the crane worn at the end must have come from the suit.
    the<MsgManager>().request(CGUseGrowthVaryReq{1, 0});
    wait(.1);
    open(SkinData::key, Data(SkinData{GrowthvaryEntry::Suits}));
    wait(.1);
    tap("步步生莲");
    tap("激活套装");
    wait(.2);
    EXPECT_TRUE(the<TitleManager>().getSeverData(2203));
    tap("穿戴套装");
    wait(.2);
    EXPECT_EQ(wardrobe.checkSkinState(LotusSteps).state, SkinState::Worn);
    EXPECT_EQ(wardrobe.checkSkinState(Crane).state, SkinState::Worn);
    shot("wardrobe-suit-worn");
    tap("已穿戴"); // the second one of a double tap
    wait(.3);
    EXPECT_EQ(wardrobe.checkSkinState(LotusSteps).state, SkinState::Worn);
    // By now the pause is long enough, and the same button takes the suit off. Tapped too soon, as
    // above, it leaves it on.
    tap("已穿戴");
    wait(.2);
    EXPECT_EQ(wardrobe.checkSkinState(LotusSteps).state, SkinState::Owned);
    // The suit has no robe of its own, so neither putting it on nor taking it off may touch his
    // clothes.
    EXPECT_EQ(fashions.getWearFashion().avatarId, Robe) << "what doesn't belong to it stays on";
}

TEST_F(Looks, WhoeverComesBackWearsWhatHeWore) {
    enter();
    SecondClient again(server(), "青衫客"); // who has been there once
    // The body runs as the second client, so human() gives that client's hero and not the first
    // one's.
    again.turn([&] {
        EXPECT_NE(human().looks().wingId, 0u);
        EXPECT_NE(human().looks().avatarId, 0u);
    });
}
