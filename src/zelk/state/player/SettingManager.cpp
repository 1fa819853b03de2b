#include "state/player/SettingManager.h"

#include "base/FrameRate.h"
#include "core/InGame.h"
#include "core/LoadingManager.h"
#include "engine/AudioManager.h"
#include "engine/DeviceStore.h"
#include "events/Net.h"
#include "events/World.h"

namespace zk {

ZK_MANAGER(SettingManager)
ZK_IN_GAME(0, [] { the<SettingManager>().onInGame(); })
ZK_STARTUP(CGHangupSettingReq, GCHangupSettingRsp)

namespace {

// What a new device starts with; all others are off.
const std::map<std::string_view, std::int64_t> Defaults{
    {"gameMusic", 1}, {"gameAudio", 1}, {"autoAngrySkill", 1}, {"showPlayer", 20}, {"showPlayerMax", 40}};

// A new player's character picks up all that it finds.
const std::set<int> OnAtFirst{SettingManager::equipGreed,  SettingManager::equipBlue, SettingManager::equipPurple,
                              SettingManager::equipOrange, SettingManager::moneyPick, SettingManager::otherPick};

// Settings are stored one higher, so that an absent one is told from 0.
std::string storeKey(std::string_view name) { return "setting_" + std::string(name); }

void apply(std::string_view name, std::int64_t value) {
    if (name == "gameMusic") the<AudioManager>().setMusicOpenState(value != 0);
    else if (name == "gameAudio") the<AudioManager>().setEffectOpenState(value != 0);
    else if (name.starts_with("hide")) the<EventManager>().dispatchEvent(EventName::WORLD_OBJS_CHANGE);
}

} // namespace

void SettingManager::registerAll(bool isRegister) {
    registerCmd(&SettingManager::onGCOffLineDataNotify, isRegister);
    registerCmd(&SettingManager::onGCHangupSettingRsp, isRegister);
    addEvent(EventName::NET_RECONNECT_SUCCESS, &SettingManager::onInGame, isRegister);
    if (isRegister)
        for (std::string_view sound : {"gameMusic", "gameAudio"}) apply(sound, getNumber(sound));
}

std::int64_t SettingManager::getNumber(std::string_view name) const {
    auto found = _values.find(name);
    if (found != _values.end()) return found->second;
    std::int64_t stored = the<DeviceStore>().getIntegerForKey(storeKey(name));
    auto usual = Defaults.find(name);
    return _values[std::string(name)] = stored ? stored - 1 : usual != Defaults.end() ? usual->second : 0;
}

void SettingManager::setSetting(std::string_view name, std::int64_t value) {
    _values[std::string(name)] = value;
    apply(name, value);
}

void SettingManager::setSettingAndLocal(std::string_view name, std::int64_t value) {
    setSetting(name, value);
    the<DeviceStore>().setIntegerForKey(storeKey(name), value + 1);
}

void SettingManager::clear() {
    _offlineTime = 0;
    _states.clear();
    _changes.clear();
    _sent.clear();
}

// ---- players shown

void SettingManager::setshowPlayer(int count) {
    int present = int(getNumber("showPlayer"));
    if (count == 0 && present > 0) _preShowPlayer = present;
    setSettingAndLocal("showPlayer", count);
}

void SettingManager::sendSettingPlayerEven() {
    the<EventManager>().dispatchEvent(EventName::SETTING_SHOW_PLAYER, int(getNumber("showPlayer")));
}

void SettingManager::gameFrameCheck(bool on) { the<FrameRate>().check(on); }

// The server knows nothing yet of what holds until the client ends, nor does it after a lost connection.
void SettingManager::onInGame() {
    gameFrameCheck(getSetting("showPlayer"));
    if (getSetting("refusePrivateChat")) request(CGSystemSettingsReq{{1}});
}

// ---- what the character does by itself

bool SettingManager::getState(int id) const {
    auto state = _states.find(id);
    return state == _states.end() ? OnAtFirst.contains(id) : state->second != 0;
}

void SettingManager::setChange(int id, bool on) {
    if (getState(id) == on) return;
    _states[id] = _changes[id] = on;
}

void SettingManager::requestSettingSaveData() {
    if (_changes.empty()) return;
    request(CGSaveHangupSettingReq{_changes});
    _changes.merge(_sent); // the later ones count
    _sent = std::exchange(_changes, {});
}

// It tells them again after a lost connection, with which some of his choices may have gone.
void SettingManager::onGCHangupSettingRsp(const GCHangupSettingRsp& kept) {
    _states = kept.states;
    std::map<int, int> unsent = std::exchange(_changes, {});
    for (auto [id, on] : std::exchange(_sent, {})) setChange(id, on);
    requestSettingSaveData();
    for (auto [id, on] : unsent) setChange(id, on);
}

void SettingManager::onGCOffLineDataNotify(const GCOffLineDataNotify& notify) {
    if (notify.intParam.offLineTime) _offlineTime = *notify.intParam.offLineTime;
}

} // namespace zk
