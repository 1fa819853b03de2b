/*
 * Sells a changing set of goods, one of each, and lets the player ask for another set for free or
 * for gold. The shelf and the cards come from CelebrationShop. Each draw rebuilds the goods and
 * _places together from the server's data, so that a card's number leads to its place in the
 * order. A purchase goes from take through the popup and the check of the gold to the request, and
 * the answers to buying and refreshing draw the page again.
 */
#include "core/Language.h"
#include "core/Spending.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "loaddata/CopyHall.h"
#include "module/ModuleManager.h"
#include "module/manager/AlertManager.h"
#include "module/manager/GameUtilMoney.h"
#include "module/modules/OrvathActivityModule/CelebrationShop.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/activity/OrvathActivityManager.h"
#include "state/shop/ShopManager.h"

#include <algorithm>

namespace zk {

using namespace Palette;

ZK_SPENDS(CGSecretRefreshReq, GCSecretRefreshRsp)
ZK_SPENDS(CGSecretShopBuyReq, GCSecretShopBuyRsp)

namespace {

// Four cards of 142 with three gaps of 6 take 586, which just fits into the width of 588.
constexpr Rect Shelf{-294, -112, 588, 216};
constexpr int TapEvery = 1000;

} // namespace

// Goods that the server puts on the shelf by chance, one of each. Others can be asked for, some times for free.
class MysteryShopPanel : public CelebrationShop {
public:
    explicit MysteryShopPanel(Node* container)
        : CelebrationShop(container, {.title = "word/orvathshengdian_shenmishangdian.png",
                                      .card = "image/orvathshengdian_shenmishangdian_wupindi.png",
                                      .list = Shelf,
                                      .buy = L("orvath_goumai")}) {
        _root->add<Label>("免费刷新：", 18, COLOR_NEW_12)->anchor(0, .5f)->pos(-284, -150);
        _free = _root->add<Label>("", 18, COLOR_NEW_10)->anchor(0, .5f)->pos(-188, -150);
        _root->add<Label>("立即刷新：", 18, COLOR_NEW_12)->anchor(0, .5f)->pos(-284, -178);
        _price = _root->add<Label>("", 18, COLOR_Q_9)->anchor(0, .5f)->pos(-188, -178);
        // The long interval keeps hasty taps from using up several free refreshes in a row.
        addButton(L("orvath_shuaxin"), {this, &MysteryShopPanel::Onshuaxin})->clickInterval(TapEvery);
        _root->add<Button>(UIUtil::HELP)->size(40, 40)->pos(172, -168)->onTap({this, onClickHelp});
        _root->add<Label>(L("orvath_weixintishi1"), 18, COLOR_NEW_10)->anchor(0, .5f)->pos(198, -168);
    }

protected:
    void registerAll(bool isRegister) override {
        CelebrationShop::registerAll(isRegister);
        // Any of the three answers causes a redraw, but draw reads only the data that the manager
        // holds as GCSecretShopDataRsp.
        drawOn<GCSecretShopDataRsp, GCSecretRefreshRsp, GCSecretShopBuyRsp>(isRegister);
    }
    bool ask() override { return request(CGSecretShopDataReq{activityId()}), true; }

    void draw() override {
        const auto* shop = told();
        if (!shop) return;
        // Filled in the same loop as the goods, so both lists keep the same order. If the server
        // names places 2 and 5, the second card stands for place 5.
        _places.clear();
        std::vector<Goods> goods;
        for (const auto& [place, slot] : shop->secretShopMap) {
            _places.push_back(place);
            // One purchase is enough to sell a place out. The limit stays empty, so the cards show
            // no strip for it.
            goods.push_back({slot.mallId, slot.buyNum >= 1});
        }
        showGoods(std::move(goods));
        _free->text(std::to_string(std::max(0, shop->freeTimes)));
        _price->text(std::to_string(costMoney()) + "元宝");
        countTo(shop->closeTime, "#00ff00");
    }

    void take(int index) override {
        const ShopConfig* sold = the<ShopManager>().getShopCfgById(goods(index).mallId);
        if (!sold) return;
        // The order is put together at the tap and travels by copy through the callbacks. A redraw
        // in the meantime changes _places but not what the player has chosen.
        CGSecretShopBuyReq order{activityId(), _places[std::size_t(index) - 1], sold->key};
        // It is mutable because the count is written into its own copy of the order, before
        // onChecked copies that in turn.
        auto buy = [this, order, price = sold->price()](int count) mutable {
            order.buyNum = count;
            auto onChecked = [this, order](AlertMode paid) {
                if (paid == AlertMode::YES) request(order);
            };
            GameUtil::checkGoldEnough({.needGoldCount = price * count, .finishHandler = {this, onChecked}});
        };
        // One at most, as each place holds a single purchase.
        offer(*sold, 1, {this, buy});
    }

private:
    static const GCSecretShopDataRsp* told() { return the<OrvathActivityManager>().data<GCSecretShopDataRsp>(); }
    // The price comes from the table and not from the server's answer, and draw, the check and the
    // question all read it here.
    std::int64_t costMoney() const { return game().secretShopPrize.costMoney; }

    void Onshuaxin() {
        // Without the server's data it isn't known whether a refresh is free.
        if (!told()) return;
        if (told()->freeTimes > 0) return request(CGSecretRefreshReq{activityId()});
        // Too little gold leads to the recharge window, so the question about the price is put
        // only to those who can pay it.
        if (GameUtil::getGoldCount() < costMoney()) return recharge();
        auto onAnswer = [this](AlertMode answer) {
            if (answer == AlertMode::YES) request(CGSecretRefreshReq{activityId()});
        };
        the<AlertManager>().showAlert({.alertType = "MysteryShopPanelshuaxin",
                                       .content = "是否花费" + std::to_string(costMoney()) + "元宝进行刷新？",
                                       .finishHandler = {this, onAnswer},
                                       .noShowTip = AlertNoShowTips::NO_TIP_THIS_LOGIN});
    }

    void recharge() {
        the<AlertManager>().showAlert({.alertType = "MysteryShopPanelchongzhi",
                                       .content = L("deadmodule_tip"),
                                       .finishHandler = {this, [] { the<ModuleManager>().openOrTell("Vip"); }},
                                       .mode = AlertMode::OK,
                                       .yesLabel = L("deadmodule_likechongzhi")});
    }

    static void onClickHelp() {
        the<ModuleManager>().openOrTell(CopyRuleData{.title = "神秘商店规则", .rule = L("orvath_shenmishangdian_tip")});
    }

    Label *_free, *_price;
    std::vector<int> _places; // on the shelf, of the goods that are shown
};
ZK_PAGE(MysteryShopPanel)

} // namespace zk
