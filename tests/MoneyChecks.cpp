/*
 * Checks that prices are compared with the money and items a player holds, and that a shortage
 * leads to the right alert or screen. The screens concerned are replaced in the module table by a
 * probe that keeps the data it was opened with, so a test can read that data and call the handlers
 * in it as a tap would. Answers to the checks gather in one list, in the order they come. The
 * player has to be in the game before his money can be set.
 */
#include "core/Tables.h"
#include "loaddata/Main.h"
#include "loaddata/Shop.h"
#include "module/LayerManager.h"
#include "module/UIModule.h"
#include "module/common/ZelkUtil.h"
#include "module/common/item/MoneyBar.h"
#include "module/manager/AlertManager.h"
#include "module/manager/GameUtilMoney.h"
#include "protocol/Shop.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"
#include "state/shop/ShopManager.h"
#include "support/PlayerTest.h"
#include "tables/Module.h"
#include "tables/Shop.h"

using namespace zk;

namespace {

// Stands for the screens that ask about money: it keeps what it was opened with.
class MoneyProbe : public UIModule {
public:
    void doLoad(const Data& data) override {
        UIModule::doLoad(data);
        opened = data;
    }
    // Static because the module system makes the instance through the registered factory, so a
    // test has no pointer to it and reads the data through the class.
    static inline Data opened;
};
// Registered during static initialisation, before a test runs, under the path that the rows'
// classPath .tests.MoneyProbe refers to.
const ClassEntry probeEntry("zelk/tests/MoneyProbe.cpp", []() -> Object* { return new MoneyProbe; });

class MoneyChecks : public PlayerTest {
protected:
    // The game is entered first, since hold writes into the human data of the role that has
    // entered.
    MoneyChecks() {
        enterGame();
        for (std::string_view key :
             {BindGoldTipsData::key, ConsumerGuideData::key, VipData::key, SourcePopData::key, ShopBuyPopData::key}) {
            ModuleCfg& row = require<ModuleCfg>().add({0, std::string(key)});
            // Empties the row, so that nothing but the class path and the layer differs from the
            // defaults.
            row = {};
            row.classPath = ".tests.MoneyProbe";
            row.onLayer = 12;
        }
        hold(1000, 100, 1);
    }
    void TearDown() override {
        // The data outlives the fixture, so without this the next test could read what this one
        // opened.
        MoneyProbe::opened = {};
        PlayerTest::TearDown();
    }
    void hold(std::int64_t gold, std::int64_t bound, int vip) {
        PlayerRecord& human = *the<RoleManager>().getHumanData();
        human.setProp(RoleProp::gold, gold);
        human.setProp(RoleProp::bindGold, bound);
        human.setProp(RoleProp::vipLevel, vip);
    }
    // The callback writes into this fixture's list, so a late answer must come before the fixture
    // is gone.
    GameUtil::MoneyAnswer note() {
        return {&the<AlertManager>(), [this](AlertMode mode) { answers.push_back(mode); }};
    }
    bool isOpen(std::string_view key) { return the<ModuleManager>().isOpen(key); }
    using Answers = std::vector<AlertMode>;
    Answers answers;
};

constexpr AlertMode Yes = AlertMode::YES, No = AlertMode::NO;

} // namespace

TEST_F(MoneyChecks, GoldIsThereOrTheWayToRechargeShows) {
    // Held are 1000 gold and 100 bound gold. Without useBind gold alone counts: 900 with 101 set
    // aside makes 1001, one too many. With useBind both count, so 1100 is the limit and 1 set
    // aside breaks it, while boundAlone lowers the limit to 100. A need of 0 passes whatever is
    // set aside.
    struct {
        std::int64_t need;
        int useBind;
        bool boundAlone;
        std::int64_t setAside;
        AlertMode answer;
        const char* alert;
    } cases[] = {
        {0, 0, false, 5000, Yes, ""},         {1000, 0, false, 0, Yes, ""},        {1001, 0, false, 0, No, "元宝不足"},
        {900, 0, false, 101, No, "元宝不足"}, {100, 1, false, 0, Yes, ""},         {101, 1, true, 0, No, "绑元不足"},
        {1101, 1, false, 0, No, "绑元不足"},  {1100, 1, false, 1, No, "绑元不足"},
    };
    for (auto& each : cases) {
        answers.clear();
        GameUtil::checkGoldEnough({.needGoldCount = each.need,
                                   .useBind = each.useBind,
                                   .notUseGold2Bind = each.boundAlone,
                                   .dealCount = each.setAside,
                                   .finishHandler = note()});
        EXPECT_EQ(answers, Answers{each.answer}) << each.need << " " << each.useBind;
        // With no alert expected it looks for the ending that both shortage texts share, so
        // neither of them may show.
        EXPECT_EQ(sees(*each.alert ? each.alert : "不足"), *each.alert != 0) << each.need;
        the<AlertManager>().clearAlertAll();
    }
    GameUtil::checkGoldEnough({.needGoldCount = 2000, .finishHandler = note()});
    shot("gold-shortage");
    tap("前往充值");
    EXPECT_TRUE(isOpen("Vip"));
    EXPECT_FALSE(sees("元宝不足"));
}

TEST_F(MoneyChecks, GoldForBoundGoldIsAskedFor) {
    auto ask = [&] {
        answers.clear();
        // Bound gold covers 100 of the 130, so 30 gold would have to stand in for the rest. The
        // answer stays open until the player decides.
        GameUtil::checkGoldEnough({.needGoldCount = 130, .useBind = 1, .finishHandler = note()});
        ASSERT_TRUE(isOpen("BindGoldTips"));
        EXPECT_TRUE(answers.empty());
    };
    ask();
    auto data = MoneyProbe::opened.as<BindGoldTipsData>();
    EXPECT_EQ(data.lackCount, 30);
    // Agreeing and then closing are two occasions to answer, and just the first may count.
    data.sureFunct(30);
    close("BindGoldTips");
    wait(.1);
    EXPECT_EQ(answers, Answers{Yes}) << "once, though the screen has closed since";
    ask();
    close("BindGoldTips");
    wait(.1);
    EXPECT_EQ(answers, Answers{No}) << "closed without an answer";

    // With this key set the same request is answered at once, without a wait for a screen.
    the<ShopManager>().setBinGoldTipsNoshow(data.gold2BindGoldKey, true);
    answers.clear();
    GameUtil::checkGoldEnough({.needGoldCount = 130, .useBind = 1, .finishHandler = note()});
    EXPECT_EQ(answers, Answers{Yes});
}

TEST_F(MoneyChecks, WithoutVipThePlayerIsAdvisedBeforeHeSpendsGold) {
    hold(1000, 100, 0);
    // Neither request brings the advice: the first is covered by the 100 bound gold, the second
    // asks not to be advised.
    GameUtil::checkGoldEnough({.needGoldCount = 100, .useBind = 1, .finishHandler = note()});
    GameUtil::checkGoldEnough({.needGoldCount = 100, .dontShowBuyVipGuide = true, .finishHandler = note()});
    EXPECT_EQ(answers, (Answers{Yes, Yes}));
    EXPECT_FALSE(isOpen("ConsumerGuide"));

    GameUtil::checkGoldEnough({.needGoldCount = 200, .finishHandler = note()});
    ASSERT_TRUE(isOpen("ConsumerGuide"));
    auto data = MoneyProbe::opened.as<ConsumerGuideData>();
    EXPECT_EQ(data.openType, 2);
    EXPECT_EQ(data.needGoldCount, 200);
    // The handler both gives the answer and closes the screen.
    data.finishHandler();
    wait(.1);
    EXPECT_EQ(answers, (Answers{Yes, Yes, Yes}));
    EXPECT_FALSE(isOpen("ConsumerGuide"));
}

TEST_F(MoneyChecks, OtherCurrenciesLeadToTheirSources) {
    PlayerRecord& human = *the<RoleManager>().getHumanData();
    human.setProp(RoleProp::tael, 500);
    human.setProp(RoleProp::bindTael, 100);
    EXPECT_TRUE(GameUtil::checkCoinEnough({.coinType = RoleProp::tael, .needCount = 500, .finishHandler = note()}));
    // Bound taels are topped up with plain ones, 100 + 500 = 600, so 601 is the first amount that
    // fails. The false given there keeps the guide from opening.
    EXPECT_TRUE(GameUtil::checkCostTael(RoleProp::bindTael, 600));
    EXPECT_FALSE(GameUtil::checkCostTael(RoleProp::bindTael, 601, false));
    EXPECT_FALSE(isOpen("ConsumerGuide"));
    EXPECT_FALSE(GameUtil::checkCoinEnough({.coinType = RoleProp::tael, .needCount = 501, .finishHandler = note()}));
    EXPECT_EQ(MoneyProbe::opened.as<ConsumerGuideData>().openType, 1);
    // The amount needs 64 bits: cut to a signed 32-bit number it would be -727379968, which any
    // purse could pay.
    EXPECT_FALSE(GameUtil::checkCoinEnough(
        {.coinType = RoleProp::honourMoney, .needCount = 1000000000000, .finishHandler = note()}));
    EXPECT_TRUE(isOpen("SourcePop"));
    EXPECT_EQ(answers, (Answers{Yes, No, No}));
    // Closed here so that the guide found open further down must come from the tap.
    close("ConsumerGuide");
    Ref<Node> root = the<LayerManager>().getLayer(LAYER::FRAME_LAYER)->add<Node>()->pos(the<Scene>().centre());
    updateMoney(root.get());
    frame();
    tap("500");
    ASSERT_TRUE(isOpen("ConsumerGuide")) << "a tap on the taels held";
    EXPECT_TRUE(MoneyProbe::opened.as<ConsumerGuideData>().isAsked) << "which are no lack";
    root->remove();

    int ran = 0;
    Callback<void()> action{&the<AlertManager>(), [&ran] { ++ran; }};
    // 1000 gold and 100 bound gold pay for exactly 1100. With true as the last argument gold alone
    // counts, so the action doesn't run a second time.
    ZelkUtil::useGoldDoST(1100, action);
    EXPECT_EQ(ran, 1);
    ZelkUtil::useGoldDoST(1100, action, true);
    EXPECT_EQ(ran, 1);
    EXPECT_TRUE(sees("元宝不足"));
}

TEST_F(MoneyChecks, ItemsAreUsedOrBought) {
    constexpr ItemId Stone = 0x20030001;
    the<BagManager>().updateItemData({.itemId = Stone, .bagType = GameDef::BAGTYPE_BAG, .pos = 60, .count = 3});
    // Read back instead of taken as 3, since the bag may hold such stones already.
    int held = the<BagManager>().getItemCount(Stone);
    GameUtil::quickBuyAlert({.alertType = "use_stone", .itemId = Stone, .count = held, .finishHandler = note()});
    EXPECT_TRUE(sees("强化石"));
    tap("确定");
    EXPECT_EQ(answers, Answers{Yes});

    ShopConfig& goods = require<ShopConfig>().add({77, ""});
    goods = {.key = 77, .itemId = Stone, .buyPriceType = RoleProp::gold, .buyPriceValue = 10};
    // One more than is held: the check answers No at once and leaves the purchase to the offer
    // that opens.
    GameUtil::quickBuyAlert({.alertType = "use_stone", .itemId = Stone, .count = held + 1, .finishHandler = note()});
    EXPECT_EQ(answers, (Answers{Yes, No}));
    auto offer = MoneyProbe::opened.as<ShopBuyPopData>();
    EXPECT_EQ(offer.goodsPrice, 10);
    // The offer checks the price again for the count chosen: 200 * 10 is more than the 1000 gold
    // held, so no request goes out, while 5 * 10 passes.
    offer.buyHandler(offer.goodsKey, 200, 10, RoleProp::gold); // 2000 gold
    EXPECT_EQ(sent<CGMallBuyReq>(), 0);
    offer.buyHandler(offer.goodsKey, 5, 10, RoleProp::gold);
    EXPECT_EQ(last<CGMallBuyReq>().count, 5);
}
