/*
 * Keeps two portraits up to date from network messages and game events: the player's own, and that
 * of the selected target. A target event picks a header by kind, fills it with what the event
 * knows and asks the server for the rest; the answer and later changes pass through updateTarget,
 * which drops those for other ids. The player's own values are read from RoleManager, and the
 * redraws caused by player data are gathered by a timer. Unloading stops the timers and lets go of
 * the headers, so that the next load builds them anew.
 */
#include "module/modules/MainModule/ui/HeaderPanel.h"

#include "base/Numbers.h"
#include "core/ClassRegistry.h"
#include "core/Language.h"
#include "core/Questions.h"
#include "engine/Action.h"
#include "engine/AudioManager.h"
#include "engine/Scene.h"
#include "events/Net.h"
#include "events/World.h"
#include "module/LayerManager.h"
#include "module/common/ZelkUtil.h"
#include "module/manager/Busy.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/MainModule/ui/BossHeader.h"
#include "module/modules/MainModule/ui/RoleHeader.h"
#include "module/modules/MainModule/ui/TargetHeader.h"
#include "protocol/ObjType.h"
#include "state/people/ChatManager.h"
#include "state/player/RoleManager.h"
#include "state/world/SkillManager.h"

namespace zk {

ZK_ASKS(CGWorldLevelExpBuffReq)

ZK_CLASS(HeaderPanel)

namespace {

constexpr std::string_view RefreshTimer = "headerPanel_delay_updateRoleHeader",
                           LevelTimer = "HeaderProcessor:onLevelChange";
constexpr double RefreshDelay = 1, LevelDelay = 2;
constexpr std::uint32_t LevelUp = 0x93100004, FullHp = 0x92100008;
constexpr int LevelSound = 5018;
constexpr int OverIcons = 10;

// Plays once on somebody in the world.
void playOn(const ObjId& objId, std::uint32_t movie, float y) {
    // The holder node is removed after this many seconds, whatever became of the movie inside it.
    constexpr float Longest = 5;
    Ref<Node> node = new Node;
    node->z(100)->pos(0, y);
    ZelkUtil::playMovie({.movieName = movie, .parent = node.get(), .playEndRemove = true});
    node->run(sequence({delay(Longest), removeSelf()}));
    // Nothing here adds the node to a scene: the event hands it over to be shown at the object
    // with this id.
    the<EventManager>().dispatchEvent(EventName::MAP_ADD_OBJ_DISPLAY, ObjDisplayEvent{objId, node});
}

} // namespace

HeaderPanel::HeaderPanel() : BasePage(the<LayerManager>().getLayer(LAYER::MAIN_LAYER)) {}
HeaderPanel::~HeaderPanel() = default;

void HeaderPanel::registerAll(bool isRegister) {
    // One list serves both ways: called with false, it takes off the same handlers that it put on
    // with true. A new handler needs its line only here.
    BasePage::registerAll(isRegister);
    registerCmd(&HeaderPanel::onPlayerData, isRegister);
    registerCmd(&HeaderPanel::onHeaderInfo, isRegister);
    registerCmd(&HeaderPanel::onAttributes, isRegister);
    registerCmd(&HeaderPanel::onPkMode, isRegister);
    registerCmd(&HeaderPanel::onFullHp, isRegister);
    addEvent(EventName::MAP_SHOW_TARGET_HEADER_EVENT, &HeaderPanel::onShowTarget, isRegister);
    addEvent(EventName::SCENE_OBJ_HP_CHANGE, &HeaderPanel::onHp, isRegister);
    addEvent(EventName::ROLE_LEVEL_CHANGE_EVENT, &HeaderPanel::onLevel, isRegister);
    addEvent(EventName::UPDATA_PLAYER_HEADER, &HeaderPanel::onPortrait, isRegister);
    addEvent(EventName::CHANGE_FIGHT_MODE, &HeaderPanel::onFightMode, isRegister);
    addEvent(EventName::ROLE_BUFF_UPDATE, &HeaderPanel::onBuff, isRegister);
    addEvent(EventName::ROLE_MONEY_CHANGE_EVENT, &HeaderPanel::onMoney, isRegister);
    addEvent(EventName::NET_RECONNECT_SUCCESS, &HeaderPanel::onReconnect, isRegister);
    addEvent(EventName::MAIN_ICON_EXPAND_OR_HIDE, &HeaderPanel::onMenu, isRegister);
}

void HeaderPanel::doLoad(const Data& loadData) {
    BasePage::doLoad(loadData);
    _root->z(OverIcons);
    _role = _root->add<RoleHeader>();
    _targets = _root->add<Node>();
    _role->pos(0, the<Scene>().size().height)->pin(0, 1);
    _role->showHeader(ObjInfo().set(&ObjRecord::objId, the<RoleManager>().getPlayerId()));
    request(CGWorldLevelExpBuffReq{});
    request(CGGetBuffListReq{});
}

void HeaderPanel::onUnload() {
    // Either timer may still be waiting when the page goes. Left alone, the level movie and its
    // sound would play after the unload.
    for (std::string_view timer : {RefreshTimer, LevelTimer}) the<SchedulerCaller>().removeCaller(timer);
    for (auto& [kind, header] : _headers) header->clear();
    _headers.clear();
    _target = nullptr, isTargetShown = false;
    _targetId.clear();
    // This also stops the timer that rolls the power number, because RoleHeader::clear removes it.
    if (_role) _role->clear();
    _role = nullptr;
    _root->removeChildren();
    BasePage::onUnload();
}

// ---- the target

// The icons of an open menu lie where he would be.
void HeaderPanel::onMenu(const IconExpandEvent& menu) { _targets->visible(!menu.isShowIcon); }

HeaderPanel::Kind HeaderPanel::getHeaderType(std::uint32_t objType) {
    // Bosses are tested first, so a type that passes both tests gets the boss's portrait.
    return ObjType::isBoss(objType) ? Kind::Boss : ObjType::isMonster(objType) ? Kind::Monster : Kind::Human;
}

void HeaderPanel::onShowTarget(const TargetEvent& event) {
    // The old portrait goes first, even if the event brings nobody or the same target again. Its
    // header stays in _headers, empty and hidden, for the next target of that kind.
    if (_target) _target->clear(), _target->visible(false);
    _target = nullptr, isTargetShown = false;
    // The id is kept before the checks below, so it can be set while _target is null, for instance
    // when the player selects himself. That is why updateTarget tests both.
    _targetId = event.objInfo ? event.objInfo->getObjId() : ObjId();
    if (!event.objInfo) return;
    const ObjInfo& info = *event.objInfo;
    bool isShown = info.category == ObjCategory::HUMAN || info.category == ObjCategory::MONSTER;
    if (!isShown || _targetId == the<RoleManager>().getPlayerId()) return;
    Kind kind = info.category == ObjCategory::HUMAN ? Kind::Human : getHeaderType(info.record.objType);
    // For a kind not met before, this puts an empty entry into the map, which the next lines fill
    // through the reference.
    Ref<ObjHeader>& header = _headers[kind];
    if (!header) {
        if (kind == Kind::Boss) header = new BossHeader;
        else if (kind == Kind::Monster) header = new MonsterHeader;
        else header = new TargetHeader;
        _targets->addChild(header.get());
    }
    // Indexed by Kind, so the order must stay boss, monster, human. On a screen of 1280 by 720 a
    // boss stands at 640 - 170 = 470 and 720 - 30 = 690.
    constexpr Point Places[] = {{-170, -30}, {-150, -90}, {-170, -90}}; // from the middle of the screen's upper edge
    Size screen = the<Scene>().size();
    header->visible(true)->pos(Point{screen.width / 2, screen.height} + Places[int(kind)])->pin(.5f, 1);
    header->showHeader(info);
    _target = header;
    isTargetShown = true;
    // The answer comes to onHeaderInfo. If another target has been selected by then, its id no
    // longer matches and it is dropped.
    request(CGHeaderInfoReq{_targetId});
}

void HeaderPanel::updateTarget(const ObjId& id, const ObjInfo& objInfo) {
    if (_target && !id.empty() && id == _targetId) _target->updateHeader(objInfo);
}

void HeaderPanel::onHeaderInfo(const GCHeaderInfoRsp& answer) {
    ObjInfo info;
    // An answer without a name keeps the name already shown. The numbers are taken over as they
    // come, zeros included.
    if (!answer.objName.empty()) info.set(&ObjRecord::objName, answer.objName);
    info.set(&ObjRecord::level, answer.level).set(&ObjRecord::hp, answer.hp).set(&ObjRecord::maxHp, answer.maxHp);
    info.set(&ObjRecord::mp, answer.mp).set(&ObjRecord::maxMp, answer.maxMp).set(&ObjRecord::power, answer.power);
    updateTarget(answer.objId, info);
}

void HeaderPanel::onAttributes(const GCPlayerAttrBroadcast& change) {
    ObjInfo info;
    auto has = [&change](int key) { return change.baseAttr.contains(key); };
    if (has(RoleProp::level)) info.set(&ObjRecord::level, clampTo<int>(change.baseAttr.at(RoleProp::level)));
    if (has(RoleProp::hp)) info.set(&ObjRecord::hp, change.baseAttr.at(RoleProp::hp));
    if (has(RoleProp::mp)) info.set(&ObjRecord::mp, change.baseAttr.at(RoleProp::mp));
    // A broadcast may hold other attributes only; then there is nothing to redraw.
    if (has(RoleProp::level) || has(RoleProp::hp) || has(RoleProp::mp)) updateTarget(change.playerId, info);
}

void HeaderPanel::onHp(const ObjHpEvent& event) {
    ObjInfo info;
    info.set(&ObjRecord::hp, event.hp);
    updateTarget(event.objId, info);
    // The player's own bar takes its value from RoleManager, not from this event.
    if (event.objId == the<RoleManager>().getPlayerId()) updateRoleHeader();
}

// ---- the player

void HeaderPanel::onReconnect() {
    updateRoleHeader();
    request(CGGetBuffListReq{});
}

void HeaderPanel::updateRoleHeader() {
    if (!_role) return;
    auto& role = the<RoleManager>();
    ObjInfo info;
    info.set(&ObjRecord::level, int(role.getProp(RoleProp::level)))
        .set(&ObjRecord::hp, role.getProp(RoleProp::hp))
        .set(&ObjRecord::maxHp, role.getProp(RoleProp::maxHp))
        .set(&ObjRecord::mp, role.getProp(RoleProp::mp))
        .set(&ObjRecord::maxMp, role.getProp(RoleProp::maxMp));
    _role->updateHeader(info);
    _role->updateFightMode();
}

void HeaderPanel::onPlayerData(const GCPlayerDataUpdata& update) {
    _role->onUpdatePlayerData(update);
    // The power that comes with a new level is set at once; another rise bursts and rolls.
    if (auto power = RoleManager::valueIn(update, RoleProp::power))
        _role->updatePower(*power, update.reason == PLAY_CHARGE_NOTIFY_REASON::playerLevelUpdata);
    // The first update starts the clock and later ones join it: updates at 0, 0.4 and 0.9 seconds
    // make one redraw at 1 second. Adding the timer anew each time could put the redraw off for as
    // long as updates keep coming.
    if (!the<SchedulerCaller>().hasCaller(RefreshTimer))
        the<SchedulerCaller>().addCaller(RefreshTimer, {this, &HeaderPanel::updateRoleHeader}, 1, RefreshDelay);
}

void HeaderPanel::onLevel(const RoleValueEvent& change) {
    // A level that falls or stays the same is not celebrated.
    if (change.newValue <= change.oldValue) return;
    the<ChatManager>().writeSysLog("levelUp", change.newValue);
    the<SchedulerCaller>().addCaller(LevelTimer,
                                     {this,
                                      [] {
                                          playOn(the<RoleManager>().getPlayerId(), LevelUp, 0);
                                          the<AudioManager>().playAudio(LevelSound);
                                      }},
                                     1, LevelDelay);
}

void HeaderPanel::onFullHp(const GCFullHpNotify& notify) { playOn(notify.objId, FullHp, 110); }

void HeaderPanel::onPkMode(const GCSwitchPKModeRsp& answer) {
    // This message can also come from RoleHeader::onChangeFightMode, which dispatches it right
    // after its own request, so the tip need not wait for the server.
    for (const PkModeConfig* mode : the<SkillManager>().getPkModeDataList())
        if (mode->modeType == answer.newPKMode)
            the<TipsWordManager>().showKey("pkMode_change_tips", mode->name, mode->desc);
    _role->updateFightMode();
}

void HeaderPanel::onPortrait(const PlayerHeaderEvent& event) {
    _role->updateHeaderImage(event.playerId);
    // For a selected monster this does nothing, since MonsterHeader inherits the empty version
    // from ObjHeader.
    if (_target) _target->updateHeaderImage(event.playerId);
}

void HeaderPanel::onFightMode(const FightModeEvent& event) { _role->onChangeFightMode(event); }
void HeaderPanel::onBuff(const RoleBuffEvent& event) { _role->onUpdateRoleBuffData(event); }
void HeaderPanel::onMoney() { _role->updateGold(); }

} // namespace zk
