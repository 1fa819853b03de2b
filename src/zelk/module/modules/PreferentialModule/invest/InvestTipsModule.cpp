/*
 * Once in the game, a check looks for something to claim from the investment plan and, on the
 * day's first time, queues a small panel for it. The panel slides in from beyond the right edge,
 * waits beside the screen and closes by itself, by its close button, or after leading the player
 * to the plan. Everything hangs on canClaim, which both the queueing and the module's own
 * condition use.
 */
#include "core/InGame.h"
#include "core/Language.h"
#include "engine/Action.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "loaddata/FestivalActivity.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/window/SideNotice.h"
#include "module/manager/ByItself.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/activity/FestivalActivityManager.h"
#include "state/activity/InvestManager.h"
#include "state/activity/OpenActivityManager.h"
#include "state/player/Once.h"

namespace zk {
namespace {

constexpr Size Panel{243, 130};
constexpr float Speed = 800, Shown = 15; // points a second; seconds, as other notices wait for it

// He has bought the plan and can claim something of it.
bool canClaim() {
    // An id of 0 means that no such activity is open, and the manager is then not asked about it.
    int activity = the<OpenActivityManager>().getOpenActIdByType(InvestManager::kInvest);
    return activity && the<FestivalActivityManager>().isCanget(activity);
}
void remind() {
    // canClaim comes first, so the day's check isn't asked while there is nothing to claim.
    if (canClaim() && isFirstTimeToday("InvestTips")) the<UIManager>().pushWaitingOpenModule("InvestTips");
}
ZK_IN_GAME(18, remind)

} // namespace

// Slides in at the side of the screen and leads to the investment plan.
class InvestTipsModule : public UIModule {
protected:
    void build() override {
        _panel = _root->add<Sprite9>("#main2plist/zhujiemian_renwudi.png", Panel)->pin(1, .5f);
        _panel->add<Sprite9>("image/duanzao_ditu.png", Panel)->anchor(0, 0)->z(-1); // that one alone is hardly seen
        _panel->add<Label>(L("InvestTip_yiJihuoTJJH"), 20, Palette::COLOR_NEW_12)->pos(Panel.width / 2, 92);
        _panel->add<Button>(UIUtil::YELLOW, L("InvestTip_qianWangChaKan"), 18)
            ->size(120, 42)
            ->pos(Panel.width / 2, 38)
            ->onTap({this, [this] {
                         the<ModuleManager>().openOrTell(FestivalActivityData{.openPage = InvestManager::kInvest});
                         closeSelf();
                     }});
        _panel->add<Button>(UIUtil::CLOSE)
            ->size(36, 36)
            ->pos(Panel.width - 12, Panel.height - 12)
            ->onTap({this, [this] { closeSelf(); }});
        _notice = _panel->add<SideNotice>();
    }
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        Point rest = SideNotice::place(Panel);
        // Half the scene plus half the panel puts the panel's centre just outside: for a scene
        // 1000 wide, 500 + 121.5 = 621.5.
        float beyond = the<Scene>().size().width / 2 + Panel.width / 2;
        // The time follows from the distance, so the speed stays the same wherever the resting
        // place is: 243 points take about .3 seconds.
        _panel->pos(beyond, rest.y)->run(moveTo((beyond - rest.x) / Speed, rest));
        _notice->lasts(Shown, {this, [this] { closeSelf(); }});
    }

private:
    Node* _panel = nullptr;
    SideNotice* _notice = nullptr;
};
ZK_MODULE(InvestTipsModule)
ZK_COMES_AS(Greeting, [](const Data&) { return canClaim(); })

} // namespace zk
