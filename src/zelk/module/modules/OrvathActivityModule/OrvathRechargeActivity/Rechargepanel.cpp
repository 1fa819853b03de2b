#include "core/Language.h"
#include "engine/DigitText.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "module/ModuleManager.h"
#include "module/common/ActivityPage.h"
#include "module/common/Countdown.h"
#include "module/common/RewardRow.h"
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
class Rechargepanel : public ActivityPage {
public:
    explicit Rechargepanel(Node* container) : ActivityPage(container) {
        _root->add<Sprite9>("image/orvathshengdian_di2.png", Room);
        _root->add<Sprite>("word/orvathshengdian_chongzhiyouli_wu.png")->scale(1.4f)->pos(0, 186);
        _root->add<Sprite9>("image/orvathshengdian_shijiandi.png", Size{300, 30})->pos(0, 138);
        std::string text = L("consumerank_huodongdaojishi");
        _left = _root->add<Countdown>(
            18.f, COLOR_NEW_10,
            CountdownOptions{.text = text, .over = COLOR_NEW_14_STR + format(text, L("consumerank_yijieshu"))});
        _left->anchor(.5f, .5f)->pos(0, 138);
        _root->add<Sprite9>("image/orvathshengdian_chongzhiyouli_di.png", Frame)->pos(0, 10);
        _needs = _root->add<DigitText>("", NumCol::XINSHOUYINDAO, -5)->scale(1.5f)->anchor(.5f, .5f)->pos(0, 72);
        _prizes = _root->add<RewardRow>(RewardRowOptions{.mostWidth = Frame.width - 40})->pos(0, -14);
        _progress = _root->add<Label>("", 20, COLOR_NEW_14)->pos(0, -112);
        _button = _root->add<Button>("image/cm_but_tiandibaokuhuangse_normal.png", L("orvath_mashangchongzhi"));
        _button->size(190, 62)->pos(0, -160)->onTap({this, &Rechargepanel::onTap});
        _root->add<Label>("充值元宝和奖励每日重置", 16, COLOR_9)->pos(0, -212);
    }

protected:
    void registerAll(bool isRegister) override {
        ActivityPage::registerAll(isRegister);
        drawOn<GCChargeGiftDataRsp, GCChargeGiftPrizeRsp>(isRegister);
    }
    bool ask() override { return request(CGChargeGiftDataReq{activityId()}), true; }

    void draw() override {
        const auto* known = the<OrvathActivityManager>().data<GCChargeGiftDataRsp>();
        const auto& gifts = cfg().reward;
        if (!known || gifts.empty()) return;
        auto isGot = [&](int gift) { return std::ranges::find(known->prize, gift) != known->prize.end(); };
        for (_gift = 1; _gift < int(gifts.size()) && isGot(_gift);) ++_gift;
        const ActivityReward& gift = gifts[std::size_t(_gift) - 1];
        bool reached = known->process >= gift.rechargeGold;
        _state = !reached ? AMState::kDisable : isGot(_gift) ? AMState::kGot : AMState::kCanGet;
        _needs->set(std::to_string(gift.rechargeGold));
        _prizes->show(gift.prize)->got(_state == AMState::kGot);
        _progress->text(std::to_string(known->process) + "/" + std::to_string(gift.rechargeGold));
        _progress->color(reached ? COLOR_NEW_10 : COLOR_NEW_14);
        _button->text(!reached ? "我要充值" : _state == AMState::kGot ? "已领取" : "领取");
        _button->grey(_state == AMState::kGot, true)->touchable(_state != AMState::kGot);
        UIUtil::updateObjRedWid(_button, _state == AMState::kCanGet);
        _left->until(double(known->closeTime));
    }

private:
    void onTap() {
        if (_state == AMState::kCanGet) request(CGChargeGiftPrizeReq{activityId(), _gift});
        else the<ModuleManager>().openOrTell("Vip");
    }

    Countdown* _left;
    DigitText* _needs;
    RewardRow* _prizes;
    Label* _progress;
    Button* _button;
    int _gift = 1; // the one that comes next
    AMState _state = AMState::kDisable;
};

ZK_PAGE(Rechargepanel)

} // namespace zk
