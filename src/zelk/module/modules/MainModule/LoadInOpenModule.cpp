/*
 * Comes up with the game, waits a moment and may then queue the announcement. checkCanOpen turns
 * it away on a player's first time on this device. Otherwise doLoad starts a timer that runs once:
 * it asks shouldAnnounce, notes the time, may play a sound, queues the window and closes the
 * module.
 */
#include "module/modules/MainModule/LoadInOpenModule.h"

#include "core/InGame.h"
#include "engine/AudioManager.h"
#include "engine/DeviceStore.h"
#include "loaddata/Main.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "module/util/GameUtil.h"
#include "state/copy/CopyManager.h"
#include "state/player/RoleManager.h"

namespace zk {

ZK_MODULE(LoadInOpenModule)
ZK_IN_GAME(20, [] { the<ModuleManager>().open("LoadInOpenModule"); })

namespace {

constexpr std::string_view Timer = "LoadInOpenModule_openUi";
constexpr int LeastLevel = 49, LastDay = 7, WelcomeSound = 9234;
constexpr std::int64_t Pause = 3600; // seconds from one announcement to the next

// With the player's id in the key, several characters on one device keep their own marks.
std::string keyFor(std::string_view what) { return std::string(what) + the<RoleManager>().getPlayerId(); }

} // namespace

bool LoadInOpenModule::checkCanOpen(const Data&) {
    // Asking changes the answer: the first call for a player stores the mark and says no, each
    // later one says yes. So it should be asked once per opening.
    std::string key = keyFor("haseLoginged_");
    if (the<DeviceStore>().getBoolForKey(key)) return true;
    the<DeviceStore>().setBoolForKey(key, true);
    return false;
}

void LoadInOpenModule::doLoad(const Data& loadData) {
    Modulable::doLoad(loadData);
    bool silent = loadData.as<LoadInOpenModuleData>().isNotLogin;
    the<SchedulerCaller>().addCaller(Timer,
                                     {this,
                                      [this, silent] {
                                          if (shouldAnnounce()) {
                                              // The pause counts from here, when the window is
                                              // queued, not from when it is read.
                                              the<DeviceStore>().setIntegerForKey(
                                                  keyFor("annouceTime_"), the<SchedulerCaller>().getServerTime());
                                              if (!silent && the<CopyManager>().getCopyActTimeMap().empty())
                                                  the<AudioManager>().playAudio(WelcomeSound);
                                              the<UIManager>().pushWaitingOpenModule("Announce");
                                          }
                                          closeSelf();
                                      }},
                                     1, 1);
}

bool LoadInOpenModule::shouldAnnounce() const {
    // Both limits are included: level 49 on day 7 still passes.
    if (the<RoleManager>().getLevel() < LeastLevel || GameUtil::getOpenServerDay() > LastDay ||
        !the<ModuleManager>().exists("Announce"))
        return false;
    // If it was last noted at 10000, 13599 is too early and 13600 is enough.
    return the<SchedulerCaller>().getServerTime() - the<DeviceStore>().getIntegerForKey(keyFor("annouceTime_")) >=
           Pause;
}

void LoadInOpenModule::dispose() {
    // The timer's function uses this module, so it must not outlive it.
    the<SchedulerCaller>().removeCaller(Timer);
    Modulable::dispose();
}

} // namespace zk
