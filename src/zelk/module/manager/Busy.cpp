#include "module/manager/Busy.h"

#include "base/Clock.h"
#include "core/Processable.h"
#include "engine/Scene.h"
#include "events/World.h"
#include "module/LayerManager.h"
#include "module/ModuleManager.h"
#include "module/manager/NewFunctionManager.h"
#include "module/util/TopNode.h"
#include "protocol/RoleProp.h"
#include "state/copy/CopyManager.h"
#include "state/task/GuideManager.h"
#include "state/task/TaskManager.h"
#include "state/world/HangupManager.h"

#include <algorithm>

namespace zk {
namespace {

constexpr std::string_view Results[] = {"CopyOver",   "CopyWin",        "CopyResult",      "ArenaResult",
                                        "PVPResult",  "BattleResult",   "PVPAcrossResult", "EscortResult",
                                        "CopyReward", "GangBossReward", "GrabBossResult"};
constexpr std::string_view Talks[] = {"TaskTalk",   "OriginGet",        "Relive",
                                      "FashionTip", "ChildBirthEffect", "ChangeCareerLevelUp"};

bool isOpen(std::string_view key) { return the<ModuleManager>().isOpen(key); }

// The player has asked to be elsewhere, and closed the window that leads there.
class Departure : public BaseManager {
public:
    bool isRecent() const { return the<Clock>().running() < _until; }

protected:
    void registerAll(bool isRegister) override {
        addEvent(EventName::MAP_ENTER_WORLD, &Departure::onAsked, isRegister);
        addEvent(EventName::WORLD_ENTER_END, &Departure::onArrived, isRegister);
    }

private:
    static constexpr double Longest = 3; // seconds; he may have been refused
    void onAsked() { _until = the<Clock>().running() + Longest; }
    void onArrived() { _until = 0; }
    double _until = 0;
};
ZK_MANAGER(Departure)

} // namespace

bool showsResult() { return drawsOnShow > 0 || std::ranges::any_of(Results, isOpen); }

bool isPlayerTalking() { return showsResult() || std::ranges::any_of(Talks, isOpen); }

bool isPlayerBusy() {
    auto& copies = the<CopyManager>();
    bool fightsForTask = the<HangupManager>().getHangup() && the<TaskManager>().getFoughtMonster();
    return isPlayerTalking() || fightsForTask || the<Departure>().isRecent() ||
           (copies.getCurProcessor() && !copies.canJoinTeamCopy());
}

bool isOfFight(int reason) {
    using namespace PLAY_CHARGE_NOTIFY_REASON;
    return reason >= guaJiPrize && reason <= teamOtherPick;
}

bool isPlayerLed() { return !the<GuideManager>().getGuideMap().empty() || the<NewFunctionManager>().isShowing(); }

// Windows lie over the middle of the screen or over its left half; what comes by itself at the side leaves both free.
// What opens beside a button of the main screen shields all of it.
bool isPlayerReading() {
    Size screen = the<Scene>().size();
    return isOpen("Loading") || isOpen("BossShieldGift") || // he has seconds for its dice
           std::ranges::any_of(std::initializer_list<float>{.25f, .5f}, [&](float across) {
               const Node* top = topNodeAt({across * screen.width, screen.height / 2});
               auto isOn = [top](int layer) { return isPartOf(top, the<LayerManager>().getLayer(layer)); };
               return isOn(LAYER::FRAME_LAYER) || isOn(LAYER::ALERT_LAYER) || isOn(LAYER::PLOT_LAYER) ||
                      (isOn(LAYER::MAIN_LAYER) && top->width() >= screen.width);
           });
}

} // namespace zk
