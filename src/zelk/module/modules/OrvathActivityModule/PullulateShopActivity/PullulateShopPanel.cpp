/*
 * Sells goods whose choice and limits depend on the player's growth stage in one system. The
 * activity id tells which system's picture to show, and the server's answer gives the stage, what
 * was bought and whether buying is allowed. From these draw fills the shelf with the row of the
 * price table for that stage. A tap on a good ends in take, which checks everything again against
 * the newest answer before it offers a count and sends the purchase.
 */
#include "core/Language.h"
#include "core/Spending.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "module/manager/AlertManager.h"
#include "module/modules/OrvathActivityModule/CelebrationShop.h"
#include "module/util/Palette.h"
#include "state/activity/OrvathActivityManager.h"
#include "state/shop/ShopManager.h"

#include <algorithm>

namespace zk {

using namespace Palette;

ZK_SPENDS(CGGrowthShopBuyReq, GCGrowthShopBuyRsp)

namespace {

constexpr Rect Shelf{-294, -176, 588, 250};
constexpr int MostAtOnce = 99, FirstKind = 61, KindToId = 10000; // of the activities of growth systems
// The place in this list is the activity id divided by 10000, less 61, so the order must not
// change: 610000 to 619999 give 0 and zhanqi, 690000 to 699999 give 8 and zinv.
constexpr std::string_view Systems[] = {"zhanqi", "xianyu", "faqi",     "lingchong", "lingwu",
                                        "lingqi", "lingyu", "shenbing", "zinv"};

} // namespace

// Goods for a growth system. Who has come far in it gets better ones, and cheaper.
class PullulateShopPanel : public CelebrationShop {
public:
    explicit PullulateShopPanel(Node* container)
        : CelebrationShop(container, {.title = "word/orvathshengdian_xianyushangdian_zi.png",
                                      .card = "image/orvathshengdian_shenmishangdian_dia.png",
                                      .list = Shelf,
                                      .buy = L("ShopSellUnit_buy")}) {
        _kind = _root->add<Sprite>()->scale(1.3f)->pos(-132, 184);
        _root->add<Sprite9>("image/gerenxiangou_riqidi.png", Size{320, 32})->pos(0, 98);
        _stage = _root->add<Label>("", 20, COLOR_NEW_6)->pos(0, 98);
        _root->add<Label>("成长阶数越高即可获得更高折扣及珍稀物品", 18, COLOR_NEW_10)->pos(0, -204);
    }

protected:
    void registerAll(bool isRegister) override {
        CelebrationShop::registerAll(isRegister);
        drawOn<GCGrowthShopDataRsp, GCGrowthShopBuyRsp>(isRegister);
    }
    // What is known is of the shop that was last asked for, so each showing asks for its own.
    bool ask() override {
        askAgain();
        return request(CGGrowthShopDataReq{activityId()}), true;
    }

    void draw() override {
        const auto* shop = told();
        if (!shop) return;
        int system = activityId() / KindToId - FirstKind, stage = stageOf(*shop);
        // An id outside the nine systems leaves the picture as it is instead of reading past the
        // list.
        if (system >= 0 && system < int(std::size(Systems)))
            _kind->picture("word/orvathshengdian_xianyushangdian_" + std::string(Systems[system]) + ".png");
        auto title = game().growthShopOther.find(stage);
        // A stage without a title empties the label, so that the title of an earlier stage does
        // not stay.
        _stage->text(title == game().growthShopOther.end() ? "" : title->second);
        std::vector<Goods> goods;
        if (auto row = game().growthShopPrize.find(stage); row != game().growthShopPrize.end())
            for (auto [mallId, limit] : row->second) {
                int left = leftOf(mallId, limit);
                goods.push_back({mallId, left == 0, left < 0 ? L("ShopSellUnit_wuXian") : std::to_string(left)});
            }
        showGoods(std::move(goods));
        countTo(shop->closeTime, "#ff0000");
    }

    void take(int index) override {
        const ShopConfig* sold = the<ShopManager>().getShopCfgById(goods(index).mallId);
        const auto* shop = told();
        if (!sold || !shop) return;
        // Flag 1 is answered with a message, any other flag but 0 ends the tap silently, and 0
        // lets the purchase go on.
        if (shop->buyFlag == 1) return refuse();
        if (shop->buyFlag != 0) return;
        // The stage may have changed since the shelf was drawn, so the good is looked up again in
        // the row of the present stage.
        auto row = game().growthShopPrize.find(stageOf(*shop));
        if (row == game().growthShopPrize.end() || !row->second.contains(sold->key)) return; // no longer sold
        int limit = row->second.at(sold->key);
        bool isLarge = limit < 0 || limit >= MostAtOnce; // then the server alone knows what is left
        // The id is copied into the callback, which may run after this method has returned and its
        // locals are gone.
        auto buy = [this, mallId = sold->key](int count) { request(CGGrowthShopBuyReq{activityId(), mallId, count}); };
        offer(*sold, isLarge ? MostAtOnce : leftOf(sold->key, limit), {this, buy});
    }

private:
    static const GCGrowthShopDataRsp* told() { return the<OrvathActivityManager>().data<GCGrowthShopDataRsp>(); }

    static int stageOf(const GCGrowthShopDataRsp& shop) {
        return std::max(shop.growthLevel, CelebrationConfig::LeastStage);
    }
    // Reads told() without a check, so callers must have made sure that there is an answer, as
    // draw and take do.
    static int leftOf(int mallId, int limit) { // below 0 for any number
        if (limit < 0) return -1;
        auto bought = told()->growthShopMap.find(mallId);
        // The result is never negative here, which keeps -1 free for unlimited goods. A limit of 5
        // with 2 bought leaves 3, with 7 bought it leaves 0, and a negative record counts as
        // nothing bought.
        return std::max(0, limit - (bought == told()->growthShopMap.end() ? 0 : std::max(0, bought->second)));
    }

    void refuse() {
        the<AlertManager>().showAlert({.alertType = AlertType::Orvath_Invite_TIPS,
                                       .content = L("orvath_jointeam_tip"),
                                       .mode = AlertMode::OK,
                                       .yesLabel = L("CompoundProcessor_yes")});
    }

    Sprite* _kind;
    Label* _stage;
};
ZK_PAGE(PullulateShopPanel)

} // namespace zk
