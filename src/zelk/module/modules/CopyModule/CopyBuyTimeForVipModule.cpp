/*
 * Asks whether to buy one more entry to a copy and compares the player's VIP level with a higher
 * one that allows more. On loading it notes how many entries were bought so far. The confirm
 * button runs the opener's own function or sends the request, and neither path closes the window
 * here. It closes when a copy update shows a bought count above the noted one, or when the player
 * cancels.
 */
#include "base/Format.h"
#include "core/Language.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "loaddata/CopyHall.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/GameUtilNodes.h"
#include "module/common/NodeUtil.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/Copy.h"
#include "protocol/Player.h"
#include "state/copy/CopyManager.h"
#include "state/shop/VipManager.h"

namespace zk {
namespace {

constexpr Size WindowSize{460, 340}, BoxSize{140, 92}, ButtonSize{140, 50};
constexpr float DescWidth = 335, DescY = 66, BoxY = -22, BoxX = 100, ButtonX = 90, ButtonY = -116;

} // namespace

// Sells one more entry to a copy, and shows from which VIP level there would be more of them.
class CopyBuyTimeForVipModule : public UIModule {
protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&CopyBuyTimeForVipModule::onCopyData, isRegister);
    }

    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        _data = loadData.as<CopyBuyTimeForVipData>();
        // Needs _data first for the copy id. This count is the mark that onCopyData measures a
        // purchase against.
        _bought = boughtOf(the<CopyManager>().getCopyItem(_data.copyId));
        auto* window = _root->add<Window>(WindowSize, "信息提示", WindowType::SecondLevel);
        window->onClose({this, &CopyBuyTimeForVipModule::onClose});
        std::string desc = _data.desc.empty() ? L("copypet_vip_buytime_buy_desc2") : _data.desc;
        // The text is a pattern that receives the price and the name of the currency, in this
        // order; a currency of 0 gives an empty name.
        window
            ->add<RichText>(
                format(desc, _data.cost.amount, _data.cost.currency ? GameUtil::getPropName(_data.cost.currency) : ""),
                18, Palette::COLOR_NEW_5)
            ->wrap(DescWidth)
            ->align(Align::Centre)
            ->pos(0, DescY);
        int level = the<VipManager>().getVipLevel(), next = getNextLevel(level);
        // When no level offers more, next equals level and the single box stands in the middle;
        // otherwise the two stand 100 to either side with the arrow between.
        addLevel(window, level, _data.curLeftBuyTime)->pos(next == level ? 0 : -BoxX, BoxY);
        if (next != level) {
            addLevel(window, next, {})->pos(BoxX, BoxY);
            window->add<Sprite>("image/tongyong_yuchajiantou.png")->pos(0, BoxY);
        }
        window->add<Button>(UIUtil::BLUE, "取消")
            ->size(ButtonSize)
            ->pos(-ButtonX, ButtonY)
            ->onTap({this, &CopyBuyTimeForVipModule::onClose});
        window->add<Button>(UIUtil::YELLOW_FLOWER, "确定")
            ->size(ButtonSize)
            ->pos(ButtonX, ButtonY)
            ->countsOnce()
            ->onTap({this, &CopyBuyTimeForVipModule::onBuy});
        the<UIManager>().addUIShowEffect(_root.get(), {this, &CopyBuyTimeForVipModule::onClose});
    }

private:
    // A copy without progress counts as 0 bought, so a first purchase is still seen as a rise.
    static int boughtOf(const CopyProgress* progress) { return progress ? progress->buyTimes : 0; }
    // A level that is not in the table allows nothing.
    int countAt(int level) const {
        auto found = _data.vipBuyCount.find(level);
        return found == _data.vipBuyCount.end() ? 0 : found->second;
    }
    // The first one that allows more entries than the player's own, which it is when none does.
    int getNextLevel(int level) const {
        for (const auto& [at, count] : _data.vipBuyCount)
            if (at > level && count > countAt(level)) return at;
        return level;
    }

    // With a value in left the box tells what remains today, never below 0, so -1 reads as 0.
    // Without one it tells the daily count of that level.
    Node* addLevel(Node* window, int level, std::optional<int> left) {
        auto* box = window->add<Node>();
        box->add<Sprite9>("image/cm_but_xuanfu_normal.png", BoxSize);
        bool isOwn = level == the<VipManager>().getVipLevel();
        // The own level carries an extra line in the middle, so its number moves up from 16 to 26
        // and its text down from -18 to -26.
        float y = isOwn ? 26 : 16;
        box->add<Sprite>("#num2plist/haoyou_zi_vip.png")->pos(-18, y);
        GameUtil::numToPic(box->add<Node>()->anchor(0, .5f)->pos(14, y), level, NumCol::HAOYOU);
        if (isOwn) box->add<Label>("(当前)", 15, Palette::COLOR_NEW_5)->pos(0, 0);
        std::string text = left ? L("copypet_vip_buytime_today", std::max(0, *left))
                                : L("copypet_vip_buytime_everyday", countAt(level));
        box->add<RichText>(text, 15, Palette::COLOR_NEW_5)->pos(0, isOwn ? -26 : -18);
        return box;
    }

    void onBuy() {
        // The opener's function takes the place of the standard request, so only one of the two
        // runs.
        if (_data.buyFunc) return _data.buyFunc();
        the<MsgManager>().request(CGBuyCopyTimesReq{_data.copyId});
    }
    // Other copies may change as well; it counts when this one has an entry more.
    void onCopyData(const GCUpdateCopyDataNotify& notify) {
        auto own = notify.copyList.find(_data.copyId);
        // If 2 were bought on loading, an update that still says 2 is ignored, and one that says 3
        // announces the purchase and closes the window.
        if (own == notify.copyList.end() || own->second.buyTimes <= _bought) return;
        the<TipsWordManager>().showWord("购买成功");
        onClose();
    }

    CopyBuyTimeForVipData _data;
    int _bought = 0;
};
ZK_MODULE(CopyBuyTimeForVipModule)

} // namespace zk
