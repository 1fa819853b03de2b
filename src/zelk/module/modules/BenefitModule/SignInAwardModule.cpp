/*
 * Shows the awards of the next sign-in day as cells on a reel and lets the server's answer pick
 * one. A tap on the button raises SIGNIN_GET_AWARD, and draw locks the button and sends the
 * request. The answer starts the reel, whose SIGNIN_SCROLL_END leads to onStopped, which arranges
 * the closing. The button's touchable flag and the reel's isTurning are the state that the
 * handlers check before they act.
 */
#include "core/Language.h"
#include "core/SchedulerCaller.h"
#include "engine/Button.h"
#include "engine/Sprite.h"
#include "events/Activity.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/NodeUtil.h"
#include "module/common/item/ItemCell.h"
#include "module/modules/BenefitModule/SlotNode.h"
#include "state/activity/BenefitManager.h"
#include "state/people/ChatManager.h"

#include <algorithm>

namespace zk {
namespace {

constexpr Size WindowSize{366, 282}, Panel{324, 150}, Reel{130, 120};
constexpr Point PanelAt{0, 16}, ButtonAt{0, -96};
constexpr std::string_view CloseTimer = "close_SignInAwardModule";

} // namespace

// A sign-in that brings one of several things: a reel turns to it.
class SignInAwardModule : public UIModule {
protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&SignInAwardModule::onGCReportRsp, isRegister);
        registerCmd(&SignInAwardModule::onGCError, isRegister);
        addEvent(EventName::SIGNIN_GET_AWARD, &SignInAwardModule::draw, isRegister);
        addEvent(EventName::SIGNIN_SCROLL_END, &SignInAwardModule::onStopped, isRegister);
    }
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        auto& benefits = the<BenefitManager>();
        NodeUtil::newShield(_root.get());
        auto* window = _root->add<Window>(WindowSize, "word/fuli_zi_lingjiang.png", WindowType::SecondLevel)
                           ->onClose({this, &SignInAwardModule::onClose});
        window->add<Sprite9>("#common2plist/tongyong_toudi1.png", Panel)->pos(PanelAt);
        // One past the days already signed in: after 3 days these are the awards of day 4.
        _awards = benefits.getSignInCfgByCareer(benefits.getSignInDays() + 1);
        std::vector<Ref<Node>> cells;
        int rate = benefits.getSignInAwardRate();
        for (const Reward& award : _awards) cells.emplace_back((new ItemCell(award))->anchor(.5f, .5f));
        // Without awards there is no reel: _reel stays null and draw sends nothing.
        if (!cells.empty()) _reel = window->add<SlotNode>(Reel, .5f, cells)->anchor(.5f, .5f)->pos(PanelAt);
        if (rate > 1) window->add<Sprite>("image/fuli_zi_2png.png")->pos(PanelAt.x + 86, PanelAt.y + 34);
        _button = window->add<Button>(UIUtil::YELLOW_FLOWER, L("sign_btn_get_reward"))->size(215, 60)->pos(ButtonAt);
        _button->onTap({this, [] { the<EventManager>().dispatchEvent(EventName::SIGNIN_GET_AWARD); }});
    }
    void doUnLoad(const Data& loadData) override {
        // The timer is dropped before the rest, or closeSelf could still be called on an unloaded
        // module. The null pointers then stop draw, onGCError and onGCReportRsp from touching old
        // nodes.
        the<SchedulerCaller>().removeCaller(CloseTimer);
        _reel = nullptr, _button = nullptr;
        UIModule::doUnLoad(loadData);
    }

private:
    void draw() {
        // An untouchable button means that a request is already out, so a second event doesn't
        // send another.
        if (_awards.empty() || !_button || !_button->touchable()) return;
        _button->grey(true, true)->touchable(false);
        request(CGReportReq{});
    }
    void onGCError(const GCError&) { // refused: he can try again
        // While the reel turns, the answer is already in, so an error that comes then leaves the
        // button locked.
        if (_button && !(_reel && _reel->isTurning())) _button->grey(false, true)->touchable(true);
    }
    void onGCReportRsp(const GCReportRsp& signedIn) {
        if (!_reel || _reel->isTurning()) return;
        // The index counts from 1. With 4 awards, 0 becomes 1 and 9 becomes 4. A reel exists only
        // when there are awards, so the upper bound is at least 1, as clamp needs.
        _reel->start(std::clamp(signedIn.index, 1, int(_awards.size())));
    }
    void onStopped() {
        the<SchedulerCaller>().addCaller(CloseTimer, {this, &SignInAwardModule::closeSelf}, 1, .5);
        the<ChatManager>().writeSysLog("signSucc");
    }

    std::vector<Reward> _awards;
    SlotNode* _reel = nullptr;
    Button* _button = nullptr;
};
ZK_MODULE(SignInAwardModule)

} // namespace zk
