/*
 * Shows one recharge gift at a time, with the gold it needs, its prizes, the progress and one
 * button. The page asks the server for its data, and draw works out from the stored answer which
 * gift comes next and whether it is out of reach, ready to claim or claimed. Both results stay in
 * _gift and _state, and onTap acts on those, so a tap concerns the gift that was last drawn.
 */
#include "core/Language.h"
#include "core/Spending.h"
#include "engine/DigitText.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "module/ModuleManager.h"
#include "module/common/item/RewardRow.h"
#include "module/modules/OrvathActivityModule/CelebrationPage.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/activity/OrvathActivityManager.h"

#include <algorithm>

namespace zk {

using namespace Palette;

namespace {

constexpr Size Frame{440, 196};

} // namespace

// Gifts for recharging, one after the other. Gold and gifts begin anew each day.
class Rechargepanel : public CelebrationPage {
public:
    explicit Rechargepanel(Node* container) : CelebrationPage(container, "word/orvathshengdian_chongzhiyouli_wu.png") {
        _root->add<Sprite9>("image/orvathshengdian_chongzhiyouli_di.png", Frame)->pos(0, 16);
        _needs = _root->add<DigitText>("", NumCol::XINSHOUYINDAO, -5)->scale(1.5f)->anchor(.5f, .5f)->pos(0, 78);
        _prizes = _root->add<RewardRow>(RewardRowOptions{.mostWidth = Frame.width - 40})->pos(0, -8);
        _progress = _root->add<Label>("", 20, COLOR_NEW_14)->pos(0, -108);
        _button = addButton(L("orvath_mashangchongzhi"), {this, &Rechargepanel::onTap})->clickInterval(DoubleTap);
        _root->add<Label>("充值元宝和奖励每日重置", 16, COLOR_9)->pos(0, -214);
    }

protected:
    void registerAll(bool isRegister) override {
        CelebrationPage::registerAll(isRegister);
        drawOn<GCChargeGiftDataRsp, GCChargeGiftPrizeRsp>(isRegister);
    }
    bool ask() override { return request(CGChargeGiftDataReq{activityId()}), true; }

    void draw() override {
        const auto* known = the<OrvathActivityManager>().data<GCChargeGiftDataRsp>();
        const auto& gifts = cfg().reward;
        if (!known || gifts.empty()) return;
        auto isGot = [&](int gift) { return std::ranges::find(known->prize, gift) != known->prize.end(); };
        // Gift numbers begin at 1. The search stops at the last gift even if that one is claimed,
        // so the index below stays in range: of three gifts with 1 and 2 claimed it gives 3, and
        // with all three claimed it still gives 3.
        for (_gift = 1; _gift < int(gifts.size()) && isGot(_gift);) ++_gift;
        const ActivityReward& gift = gifts[std::size_t(_gift) - 1];
        bool reached = known->process >= gift.rechargeGold;
        // The gold is tested first, so a gift that is not reached counts as disabled whatever the
        // list of claimed ones says.
        _state = !reached ? AMState::kDisable : isGot(_gift) ? AMState::kGot : AMState::kCanGet;
        _needs->set(std::to_string(gift.rechargeGold));
        _prizes->show(gift.prize)->got(_state == AMState::kGot);
        _progress->text(std::to_string(known->process) + "/" + std::to_string(gift.rechargeGold));
        _progress->color(reached ? COLOR_NEW_10 : COLOR_NEW_14);
        _button->text(!reached ? "我要充值" : _state == AMState::kGot ? "已领取" : "领取");
        _button->grey(_state == AMState::kGot, true)->touchable(_state != AMState::kGot);
        UIUtil::updateObjRedWid(_button, _state == AMState::kCanGet);
        countTo(known->closeTime);
    }

private:
    void onTap() {
        // A claimed gift's button takes no touch, so the other branch serves a gift not reached
        // yet, or a page that has not been drawn with data.
        if (_state == AMState::kCanGet) request(CGChargeGiftPrizeReq{activityId(), _gift});
        else the<ModuleManager>().openOrTell("Vip");
    }

    DigitText* _needs;
    RewardRow* _prizes;
    Label* _progress;
    Button* _button;
    int _gift = 1; // the one that comes next
    AMState _state = AMState::kDisable;
};

ZK_PAGE(Rechargepanel)
ZK_SPENDS(CGChargeGiftPrizeReq, GCChargeGiftPrizeRsp)

} // namespace zk
