/*
 * Feeds server messages into the game's state managers and checks what they then hold, announce,
 * show and send back. The fixture enters the game first, so a test starts from a logged-in role;
 * from there `push` plays the server, `set` wraps the common case of changed role values, and
 * `hear` records the events that follow. Requests going the other way are counted with `sent`,
 * read with `last` and dropped with `forgetSent`. The managers are reached through `the<>()`, and
 * several tests read values that an earlier step of the same test left there, so the order of
 * steps matters.
 */
#include "core/RedPointManager.h"
#include "events/Growth.h"
#include "events/Role.h"
#include "protocol/GameEnum.h"
#include "protocol/World.h"
#include "state/growth/SoulManager.h"
#include "state/growth/TitleManager.h"
#include "state/player/FuncManager.h"
#include "state/player/RoleManager.h"
#include "state/player/SettingManager.h"
#include "state/shop/FirstRechargeManager.h"
#include "state/shop/ShopManager.h"
#include "state/shop/VipManager.h"
#include "support/PlayerTest.h"

namespace zk {
namespace {

class Player : public PlayerTest {
protected:
    Player() {
        enterGame();
        wait(.5);
    }
    // The callbacks given to `hear` hold references to locals of the test body, which has ended by
    // now. The ear therefore goes first, before the base class takes the rest down.
    void TearDown() override {
        _ear->dispose();
        PlayerTest::TearDown();
    }
    RoleManager& role() { return the<RoleManager>(); }
    // Takes the way of a server message instead of writing to the role, so the managers react as
    // they would in play.
    void set(PropMap values, int reason = 0) {
        push(GCPlayerDataUpdata{.baseAttr = std::move(values), .reason = reason});
    }
    // Leave `Payload` out for events that carry nothing; the callback then takes no argument.
    // Every callback is registered under `_ear`, which ends them together.
    template <class Payload = void, class F> void hear(std::string_view event, F heard) {
        the<EventManager>().addEventListener<Payload>(event, _ear.get(), heard);
    }

    Ref<Processable> _ear = new Processable;
};

TEST_F(Player, ChangesAreTakenInAndTold) {
    std::vector<std::string> told;
    hear<RoleValueEvent>(EventName::ROLE_LEVEL_CHANGE_EVENT, [&](const RoleValueEvent& change) {
        told.push_back("level " + std::to_string(change.oldValue) + "-" + std::to_string(change.newValue));
        EXPECT_EQ(role().getLevel(), 90) << "the new state stands already";
    });
    hear<RoleValueEvent>(EventName::ROLE_EXP_CHANGE_EVENT, [&](const RoleValueEvent& change) {
        told.push_back("exp for " + std::to_string(change.reason));
    });
    hear(EventName::ROLE_MONEY_CHANGE_EVENT, [&] { told.push_back("money"); });
    hear(EventName::SOUL_LIFE_CHANGE, [&] { told.push_back("life"); });
    hear(EventName::SOUL_ATTR_CHANGE, [&] { told.push_back("soul"); });
    hear<PlayerHeaderEvent>(EventName::UPDATA_PLAYER_HEADER,
                            [&](const PlayerHeaderEvent& header) { told.push_back("portrait of " + header.playerId); });
    // Gives the events that one update caused, in the order they were heard, joined by commas. It
    // relies on `push` having delivered the message when it returns; an empty result means that
    // none of the events listened to was sent.
    auto after = [&](const GCPlayerDataUpdata& update) {
        told.clear();
        push(update);
        std::string all;
        for (const std::string& one : told) all += (all.empty() ? "" : ", ") + one;
        return all;
    };

    // The role enters the game at level 86, which is why the old value is known here.
    EXPECT_EQ(after({.baseAttr = {{RoleProp::level, 90}}}), "level 86-90");
    EXPECT_EQ(after({.baseAttr = {{RoleProp::level, 90}}}), "") << "nothing has changed";
    // Experience arrives in both maps: 5'000'000'000 is beyond 32 bits, so the 64-bit entry has to
    // prevail over the 1 beside it.
    EXPECT_EQ(after({.baseAttr = {{RoleProp::exp, 1}}, .baseAttrI64 = {{RoleProp::exp, 5'000'000'000}}, .reason = 7}),
              "exp for 7");
    EXPECT_EQ(role().getHumanData()->getExp(), 5'000'000'000) << "the larger number wins";
    // Two currencies in one update are announced once, not once for each.
    EXPECT_EQ(after({.baseAttr = {{RoleProp::tael, 1}, {RoleProp::gold, 2}}}), "money");
    EXPECT_EQ(after({.baseAttr = {{RoleProp::hp, 5}}}), "life");
    EXPECT_EQ(role().getBattleData()->getHp(), 5);
    EXPECT_EQ(after({.baseAttr = {{RoleProp::soulLevel, 9}}}), "soul");
    EXPECT_EQ(after({.baseAttrString = {{RoleProp::headName, "me"}}}), "portrait of " + role().getPlayerId());
    EXPECT_EQ(role().getHumanData()->getHeadName(), "me");
}

TEST_F(Player, GuildValuesComeAsChangesOrAsTotals) {
    set({{RoleProp::gangExp, 100}, {RoleProp::gangContribute, 100}});
    // One message, two meanings: the 20 for `gangExp` is added to the 100 held, giving 120, while
    // the 20 for `gangContribute` replaces its 100.
    push(GCOtherAttrChangeNotify{{{RoleProp::gangExp, 20}, {RoleProp::gangContribute, 20}}});
    EXPECT_EQ(role().getProp(RoleProp::gangExp), 120);
    EXPECT_EQ(role().getProp(RoleProp::gangContribute), 20);
}

TEST_F(Player, KnowsWhereHeIs) {
    // Until a scene has been announced the id is 0, and that counts as the main scene.
    EXPECT_EQ(role().getCopyId(), 0);
    EXPECT_EQ(role().getCopyType(), CopyDef::MainScene);
    push(GCEnterSceneRsp{.sceneId = 2701, .line = 2});
    EXPECT_EQ(role().getCopyId(), 2701);
    EXPECT_EQ(role().getHumanData()->getLine(), 2);
    EXPECT_EQ(role().getCopyType(), CopyDef::ExpTeam);
    push(GCSwitchPKModeRsp{3});
    EXPECT_EQ(role().getHumanData()->getPkMode(), 3);
}

TEST_F(Player, LevelsCountTransfers) {
    set({{RoleProp::level, 60}, {RoleProp::transLevel, 2}});
    EXPECT_EQ(role().getLevel(), 60);
    // A transfer weighs 10000 levels: 2 * 10000 + 60 = 20060. Level 200 after one transfer is
    // 10200 and so is reached, whereas level 61 after two is 20061, one too many.
    EXPECT_EQ(role().getAllLevel(), 20060);
    EXPECT_TRUE(role().isLevelEnough(200, 1));
    EXPECT_FALSE(role().isLevelEnough(61, 2));
    EXPECT_GT(role().getCurPlayCfg()->expMax, 0);
    // A level without a row gives null, so callers have to check before they read from it.
    EXPECT_EQ(role().getPlayerExpCfg(99999), nullptr);
    EXPECT_FALSE(role().getCareerCfg()->skillList.empty());
}

TEST_F(Player, AttributeValuesAsTheyAreShown) {
    EXPECT_EQ(role().getAttrValue(RoleProp::attack, 250), "250");
    // Percentages are kept in hundredths of a percent: 250 is 2.5% and 1500 is 15%. Whether a
    // value is one depends on the attribute, unless the third argument demands it, as for attack
    // below, where 1 becomes 0.01%.
    EXPECT_EQ(role().getAttrValue(1005, 250), "2.5%");
    EXPECT_EQ(role().getAttrValue(RoleProp::critDamage, 1500), "15%");
    EXPECT_EQ(role().getAttrValue(RoleProp::attack, 1, true), "0.01%");
    set({{RoleProp::attack, 1100}});
    // Attribute 1005 is reckoned from attack, here 1100. Not yet included, a tenth adds 1100 * 0.1
    // = 110. Already included, the base is 1100 / 1.1 = 1000, and the tenth's share of the total
    // is 100.
    EXPECT_EQ(role().getAttrValueByAddPercent(1005, .1, false), 110);
    EXPECT_EQ(role().getAttrValueByAddPercent(1005, .1, true), 100) << "the attribute holds them already";
}

TEST_F(Player, BeforeTheLoginNothingIsKnown) {
    // Without the role's data, messages that arrive must be dropped without a crash, and the
    // getters fall back to null, 0 or an empty string.
    role().clear();
    push(GCPlayerDataUpdata{.baseAttr = {{RoleProp::level, 5}}});
    push(GCEnterSceneRsp{.sceneId = 1001});
    push(GCOtherAttrChangeNotify{{{RoleProp::gangExp, 5}}});
    push(GCSwitchPKModeRsp{2});
    EXPECT_EQ(role().getHumanData(), nullptr);
    EXPECT_EQ(role().getLevel(), 0);
    EXPECT_EQ(role().getPlayerId(), "");
    EXPECT_EQ(role().getAttrValueByAddPercent(1005, .1, true), 0);
}

TEST_F(Player, SettingsCountAtOnceAndTheServerHearsOfThemTogether) {
    auto& settings = the<SettingManager>();
    EXPECT_TRUE(settings.getState(SettingManager::equipBlue));
    EXPECT_FALSE(settings.isAutoRelive());
    settings.setChange(SettingManager::autoRelive, true);
    settings.setChange(SettingManager::equipBlue, false);
    // Setting the same value again must not add to what is saved later: the request below carries
    // one entry for each changed setting.
    settings.setChange(SettingManager::equipBlue, false);
    EXPECT_TRUE(settings.isAutoRelive());
    EXPECT_EQ(sent<CGSaveHangupSettingReq>(), 0);
    settings.requestSettingSaveData();
    // The first call has sent the changes, so nothing is left for the second and the count stays
    // at 1.
    settings.requestSettingSaveData();
    ASSERT_EQ(sent<CGSaveHangupSettingReq>(), 1);
    EXPECT_EQ(last<CGSaveHangupSettingReq>().states,
              (std::map<int, int>{{SettingManager::equipBlue, 0}, {SettingManager::autoRelive, 1}}));

    settings.setshowPlayer(30);
    settings.setshowPlayer(0);
    // The repeated 0 is the point: it must not push the 30 out of the remembered previous value.
    settings.setshowPlayer(0);
    EXPECT_FALSE(settings.getSetting("showPlayer"));
    EXPECT_EQ(settings.getPreShowPlayer(), 30);
}

TEST_F(Player, ShopsShowWhatHeMaySee) {
    auto& shop = the<ShopManager>();
    auto sells = [&](int type, int key) {
        for (const ShopConfig* row : shop.getGoodsByTypeAndConditions(type))
            if (row->key == key) return true;
        return false;
    };
    EXPECT_TRUE(sells(1, 10028));
    // A reference into the table itself, so changes to the row are seen by the shop at once. Each
    // condition is tried alone and put back to 0, which means no condition; otherwise the next one
    // would be hidden by the one before. The level 87 is one above the 86 the role has.
    ShopConfig& row = *shop.getShopCfgById(10028);
    for (auto [field, value] :
         {std::pair{&ShopConfig::careerBit, 2}, {&ShopConfig::showLevel, 87}, {&ShopConfig::openDay, 2}}) {
        row.*field = value;
        EXPECT_FALSE(sells(1, 10028)) << value;
        row.*field = 0;
    }
    EXPECT_EQ(shop.getPriceType(4), RoleProp::arenaMoney);
    EXPECT_EQ(shop.getOwnerLimitKey().front(), 10102);
    EXPECT_EQ(shop.getLimitValue(10102).aloneCount, 2);
    // The number in the reply takes the place of the 2 held until now.
    push(GCMallBuyRsp{10102, {.aloneCount = 1}});
    EXPECT_EQ(shop.getLimitValue(10102).aloneCount, 1);
}

TEST_F(Player, BuyingAsksForTheMoneyAndSellsNoMoreThanIsLeft) {
    auto& shop = the<ShopManager>();
    set({{RoleProp::gold, 10000}, {RoleProp::vipLevel, 1}});
    shop.buyNorMalShop(10028, 2);
    ASSERT_EQ(sent<CGMallBuyReq>(), 1);
    EXPECT_EQ(last<CGMallBuyReq>().count, 2);
    forgetSent();

    // Buying from the bag goes out as a message of its own, not as the mall's request.
    shop.buyBagShop(0x20010001, 3);
    wait(.2);
    EXPECT_EQ(last<CGBagShopBuyReq>().count, 3);
    EXPECT_TRUE(sent<CGMallBuyReq>() == 0);
    // From here on nothing may be sent: the final count of 0 covers all four attempts that follow.
    forgetSent();

    // Three are more than the two this item allows, so the whole purchase is refused instead of
    // being cut down to two.
    shop.buyNorMalShop(10102, 3);
    EXPECT_TRUE(sees("已经售罄"));
    wait(1);
    shop.buyNorMalShop(10031);
    EXPECT_TRUE(sees("VIP3可以购买"));
    // A key that the shop doesn't know is passed over without a request.
    shop.buyNorMalShop(424242);
    set({{RoleProp::gold, 10}});
    shop.buyNorMalShop(10028);
    EXPECT_TRUE(sees("前往充值") || sees("充值")) << "he has too little gold";
    EXPECT_EQ(sent<CGMallBuyReq>(), 0);
}

TEST_F(Player, VipLevelsGrantMore) {
    auto& vip = the<VipManager>();
    set({{RoleProp::vipLevel, 0}});
    EXPECT_EQ(vip.getVipPrerogation(VipPrerogationType::ExpCopyExtraTimes), 0);
    EXPECT_TRUE(vip.getVipBuffList(0).empty());
    set({{RoleProp::vipLevel, 8}});
    EXPECT_EQ(vip.getVipPrerogation(VipPrerogationType::ExpCopyExtraTimes), 5);
    EXPECT_EQ(vip.getVipCardCfg().size(), 3u);
    int before = vip.getDaiJinQuangUseTime(30);
    vip.setDaiJingQuangUseTime(30);
    // Uses are counted for each value separately: one more for 30 leaves 31 at 0.
    EXPECT_EQ(vip.getDaiJinQuangUseTime(30), before + 1);
    EXPECT_EQ(vip.getDaiJinQuangUseTime(31), 0);
}

TEST_F(Player, AGiftForRechargingMarksItsIcon) {
    auto marked = [] { return the<RedPointManager>().isIconMarked(ENUM::ICON_ID::SHOUCHONG); };
    EXPECT_FALSE(marked());
    // The icon is marked while a gift waits to be taken, and the later message with `kFinish`
    // takes the mark away.
    push(GCVipTopUpRsp{{{2, {.state = FirstRechargeState::kEnable, .curRecharge = 2000}}}});
    EXPECT_TRUE(marked());
    EXPECT_EQ(the<FirstRechargeManager>().getTopUpGold(), 2000);
    // The server has told of one entry, yet the list has all three.
    EXPECT_EQ(the<FirstRechargeManager>().getRechargeData().size(), 3u);
    push(GCTakeFirstAwardRsp{{{2, {.state = FirstRechargeState::kFinish, .curRecharge = 2000}}}});
    EXPECT_FALSE(marked());
}

TEST_F(Player, TitlesGrantSkills) {
    auto& titles = the<TitleManager>();
    EXPECT_EQ(titles.getCurTitleSkillLevel(1), 0);
    // Titles 2 and 3 bring skill 1 to level 2; the third id must neither upset the lookup nor
    // raise it further.
    push(GCTitleDataRsp{{{2, {}}, {3, {}}, {424242, {}}}});
    EXPECT_EQ(titles.getCurTitleSkillLevel(1), 2);
    EXPECT_EQ(titles.getTitleSkillMaxLevel(1), 2);
    EXPECT_EQ(titles.getTitleSkillSource(1, 1), "竞技场进入前一百名");
}

TEST_F(Player, TheSoulRisesAsFarAsItsExperienceGoes) {
    set({{RoleProp::soulLevel, 1}, {RoleProp::soulExp, 0}});
    EXPECT_FALSE(the<SoulManager>().getRedState());
    // From level 1 a result above 2 shows that the experience is spent over several levels, not
    // for a single step.
    EXPECT_GT(the<SoulManager>().getCanUpdateSoulLevel(1'000'000'000).level, 2);
}

} // namespace
} // namespace zk
