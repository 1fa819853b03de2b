/*
 * Shows a few rewards and a button that sends the player to the store's review page. The button
 * notes the time and starts listening for app events; when the game comes back to the foreground
 * after a long enough absence, the reward is requested, and the server's answer decides whether
 * the button turns grey. A small manager at the end queues this window after the career change
 * window has been unloaded.
 */
#include "module/modules/MainModule/AppGradeModule.h"

#include "core/Date.h"
#include "core/Language.h"
#include "core/Tables.h"
#include "device/SDKManager.h"
#include "device/SysUtils.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "events/Module.h"
#include "events/Net.h"
#include "loaddata/ChangeCareer.h"
#include "module/UIManager.h"
#include "module/common/NodeUtil.h"
#include "module/common/item/ItemCell.h"
#include "module/manager/ByItself.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/Palette.h"
#include "state/player/Once.h"
#include "state/player/RoleManager.h"
#include "state/shop/GiftManager.h"
#include "tables/Benefit.h"

#include <algorithm>

namespace zk {

ZK_MODULE(AppGradeModule)
ZK_COMES_AS(News)

namespace {

constexpr Size Board{460, 300};
constexpr float TitleY = 92, CellStep = 88, CellY = -20, RateY = -98;
constexpr std::size_t MostRewards = 4;
constexpr int LeastAway = 15; // seconds that a rating takes
constexpr int AppPriority = 100;

} // namespace

void AppGradeModule::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    registerCmd(&AppGradeModule::onFiveStarLikeTakeRsp, isRegister);
}

void AppGradeModule::build() {
    auto* board = _root->add<Node>();
    board->add<Sprite9>("#common2plist/tongyong_tipsdiban.png", Board)->onTouch({this, [] {}});
    board->add<Button>("#common2plist/cm_but_xiaoguanbi_normal.png")
        ->pos(Board.width / 2 - 10, Board.height / 2 - 10)
        ->onTap({this, &AppGradeModule::onClose});
    board->add<Label>(L("appgrade_pingfenhaoli"), 20, Palette::COLOR_Q_9)
        ->outline(Color{110, 20, 20, 255})
        ->pos(0, TitleY);
    const auto& rewards = requireRecord<GiftFiveStarConfig>().rewards;
    std::size_t count = std::min(rewards.size(), MostRewards);
    // Each cell gets a slot of 88, the row of slots is centred on 0, and the cell sits in the
    // middle of its slot. Four rewards give slots starting at -176, -88, 0 and 88; three give
    // -132, -44 and 44.
    for (std::size_t i = 0; i < count; ++i)
        board->add<ItemCell>(rewards[i])
            ->setShowQualityEffect(true)
            ->pos(CellStep * (float(i) - float(count) / 2) + (CellStep - ItemCell::WIDTH) / 2, CellY - 20);
    _rate = board->add<Button>(UIUtil::GREEN, L("appgrade_rate"))->size(140, 60)->pos(0, RateY)->greyLocks();
    _rate->grey(true, true)->onTap({this, &AppGradeModule::onGotoGradeBtn});
}

void AppGradeModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    // The button is built grey; the real state is set on each load, as the reward may have been
    // taken since.
    _rate->grey(the<GiftManager>().isFiveStarLikeGetted(), true);
    the<UIManager>().addUIShowEffect(_root.get(), {this, &AppGradeModule::onClose});
}

void AppGradeModule::dispose() {
    // This listener is added by a tap and not in registerAll, so it has to be taken off here if
    // the window goes while the player is still away.
    the<EventManager>().removeEventListener(EventName::EVENT_APP_EVENT, this);
    UIModule::dispose();
}

void AppGradeModule::onGotoGradeBtn() {
    std::string appId = the<SysUtils>().getItunesAppId(), page = the<SDKManager>().getUrl("review");
    // The page is a pattern that the app id is filled into, so both are needed before anything is
    // opened.
    if (appId.empty() || page.empty()) return the<TipsWordManager>().showKey("appgrade_noStore");
    _leftAt = Date::now().toSeconds();
    the<SysUtils>().openUrl(format(page, appId));
    the<EventManager>().addEventListener(EventName::EVENT_APP_EVENT, this, &AppGradeModule::onAppEvent, AppPriority);
}

void AppGradeModule::onAppEvent(const std::string& what) {
    if (what != "APP_ENTER_FOREGROUND_EVENT") return;
    // The bound itself doesn't count: away from 1000 to 1015 asks for nothing, to 1016 it does.
    // Either way the listener goes, and a new try needs another tap.
    if (Date::now().toSeconds() - _leftAt > LeastAway) request(CGFiveStarLikeTakeReq{});
    the<EventManager>().removeEventListener(EventName::EVENT_APP_EVENT, this);
}

// Any result other than 1 leaves the button usable for another try.
void AppGradeModule::onFiveStarLikeTakeRsp(const GCFiveStarLikeTakeRsp& taken) { _rate->grey(taken.result == 1, true); }

// It asks once, when a player has just seen his transfer, and only where there is a store to rate the game in.
class AppGradeOpener : public BaseManager {
protected:
    void registerAll(bool isRegister) override {
        addEvent(EventName::MODULABLE_UNLOADED, &AppGradeOpener::onClosed, isRegister);
    }

private:
    void onClosed(const std::string& moduleName) {
        constexpr int LeastLevel = 60;
        // isFirstTime stands last so that it is asked only when everything else holds; otherwise a
        // player below level 60, or one without a store id, could use up his one time without
        // seeing the window.
        if (moduleName == ChangeCareerLevelUpData::key && the<RoleManager>().getLevel() >= LeastLevel &&
            !the<SysUtils>().getItunesAppId().empty() && !the<GiftManager>().isFiveStarLikeGetted() &&
            isFirstTime("AppGrade"))
            the<UIManager>().pushWaitingOpenModule("AppGrade");
    }
};
ZK_MANAGER(AppGradeOpener)

} // namespace zk
