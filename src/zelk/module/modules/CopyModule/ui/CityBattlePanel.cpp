/*
 * Runs the panel of a besieged city, in a royal or an outer form that initUI() picks from the
 * scene's place in cities(). State comes in through onKing(), onCity() and onCitiesChange(), which
 * write into _data for their own kind of city and let update() hand it to the page. Attribute
 * messages move the tamer's shield in between, and riding the beast brings up a skill page. That
 * page and the countdown hang on the main layer instead of the panel's root, so dispose() has to
 * take them away itself.
 */
#include "module/modules/CopyModule/ui/CityBattlePanel.h"

#include "base/Numbers.h"
#include "core/Date.h"
#include "core/Language.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "events/Battle.h"
#include "events/World.h"
#include "module/LayerManager.h"
#include "module/ModuleManager.h"
#include "module/common/GameUtilNodes.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/Palette.h"
#include "protocol/Combat.h"
#include "protocol/Player.h"
#include "protocol/RoleProp.h"
#include "protocol/World.h"
#include "state/player/RoleManager.h"
#include "state/world/HangupManager.h"
#include "state/world/TaskFindWayManager.h"
#include "state/world/WorldCfgManager.h"
#include "state/world/WorldManager.h"

#include <algorithm>
#include <utility>

namespace zk {
namespace {

constexpr std::string_view Timer = "server_battle_copy_ui_update_left_time";
constexpr int FightTime = 300, Totems = 3, OuterCities = 3;
constexpr float TimeY = 160, SkillsY = 230, DigitsX = 96;

std::vector<TextRun> totemsLeft(int count) {
    return {{.text = L("serverbattle_shengyututeng")}, {.text = std::to_string(count), .color = Palette::COLOR_NEW_4}};
}

} // namespace

void CityBattlePanel::initUI() {
    auto here = std::ranges::find(cities(), curSceneId(), &SiegeCity::copyId);
    // Places 0 to 2 are outer cities and 3 is the royal one; min() counts later places as royal
    // too, and an unlisted scene falls back to 0. The rest of the setup asks isKing(), so this
    // comes first. city() indexes the list directly, so the list must reach that place.
    _city = here == cities().end() ? 0 : std::min(OuterCities, int(here - cities().begin()));
    _data.showRankFunc = {this, [this] { the<ModuleManager>().openOrTell(ranking()); }};
    if (isKing()) {
        _data.height = 220;
        _data.txtMap = totemsLeft(Totems);
        _data.txt = L("serverbattle_cuihuitutenghuode");
        _data.name = L("rank_no_name_text");
        _data.btnText = L("serverbattle_cuihuituteng");
        // The callback is copied before the call, so it stays whole if onKing() replaces _action
        // while it runs. Until the first onKing() it is empty and a tap does nothing.
        _data.findFunc = {this, [this] {
                              if (auto action = _action) action();
                          }};
    } else {
        _data.hpRate = 1;
        _data.serverName = L("rank_no_name_text");
        _data.rankList.emplace(3);
        _data.findFunc = {this, [this] { goToTotem(); }};
        _data.enterFirstCity = {this, [this] { goToGate(); }};
        _data.gangAddonFunc = {this, [this] { openBonus(); }};
    }
    // Asked once _data holds its defaults, so that the answer overwrites them and not the other
    // way round.
    askState(isKing());
    _pages.show(infoPage(), _root.get(), _data);
    if (auto* page = dynamic_cast<ServerBattleInfoPage*>(_pages.current()))
        isKing() ? page->showKingPage() : page->showNormalPage();
}

void CityBattlePanel::dispose() {
    if (!isDisposed()) {
        if (_skills) _skills->dispose();
        endCountDown();
        _pages.dispose();
    }
    CopyInfoUI::dispose();
}

void CityBattlePanel::registerAll(bool isRegister) {
    registerCmd(&CityBattlePanel::onRevived, isRegister);
    registerCmd(&CityBattlePanel::onAttributes, isRegister);
    registerCmd(&CityBattlePanel::onOwnAttributes, isRegister);
    addEvent(EventName::HUMAN_CHANGE_TO_SHENQI_STATE, &CityBattlePanel::onBeast, isRegister);
}

void CityBattlePanel::update() {
    // With no such page open nothing is drawn, but _data keeps the values for the next update.
    if (auto* page = dynamic_cast<ServerBattleInfoPage*>(_pages.current()))
        isKing() ? page->updateKingPage(_data) : page->updateNormalPage(_data);
}

// ---- the royal city

void CityBattlePanel::onKing(const King& king) {
    if (!isKing()) return;
    _tamer = king.tamerId;
    // Back to defaults first, so that a tamer's name and shield don't stay on the page once the
    // beast is no longer tamed.
    _data.curShieldNum = 0, _data.maxShieldNum = 10;
    _data.name = L("rank_no_name_text");
    _action = {this, [this] { goToTotem(); }};
    auto tell = [this](std::string_view state, std::string_view todo, std::string_view button) {
        _data.txtMap = std::vector<TextRun>{{.text = L(state)}};
        _data.txt = L(todo), _data.btnText = L(button);
    };
    // Standing totems decide first, then the taming; what remains is the stage where the totems
    // are gone and the beast is still free. tell() overwrites txtMap, so the count of totems goes
    // in after it.
    if (king.totems > 0) {
        tell("serverbattle_shengyututeng", "serverbattle_cuihuitutenghuode", "serverbattle_cuihuituteng");
        _data.txtMap = totemsLeft(king.totems);
    } else if (king.isTamed) {
        _data.name = king.tamer, _data.gangName = king.tamerGuild;
        // The shield at the start is also the full bar. setShield() later moves only the current
        // value.
        _data.curShieldNum = _data.maxShieldNum = clampTo<int>(king.shield);
        king.isOwn ? tell("serverbattle_shenshouzhengbeixunfu", "serverbattle_baohuxunshouwanjia",
                          "serverbattle_qianwangshouhu")
                   : tell("serverbattle_shenshouzhengbeixunfu", "serverbattle_jishaxunshouwanjia",
                          "serverbattle_qianwangzhuisha");
        _action = {this, [this] { goToTamer(); }};
    } else {
        _data.gangName = king.tamerGuild;
        tell("serverbattle_tutengyicuihui", "serverbattle_xunfushenshouhuode", "serverbattle_xunfushenshou");
    }
    update();
    countDown(king.startTime);
    // The hero may already be riding when the state arrives, with no change event to come, so his
    // skills are brought up from here as well.
    if (Hero* hero = the<WorldManager>().getHero(); hero && hero->isShenQi()) onBeast(true);
}

// The tamer may be somebody else or the player himself, whose attributes come in a different
// message. Both handlers therefore compare with _tamer, and an empty one matches nobody.
void CityBattlePanel::onAttributes(const GCPlayerAttrBroadcast& attributes) {
    if (!_tamer.empty() && attributes.playerId == _tamer) setShield(attributes.baseAttr);
}
void CityBattlePanel::onOwnAttributes(const GCPlayerDataUpdata& player) {
    if (!_tamer.empty() && the<RoleManager>().getPlayerId() == _tamer) setShield(player.baseAttr);
}
void CityBattlePanel::setShield(const PropMap& attributes) {
    auto shield = attributes.find(RoleProp::shield);
    // A message that doesn't carry the shield leaves the bar as it is.
    if (!isKing() || shield == attributes.end()) return;
    _data.curShieldNum = clampTo<int>(shield->second);
    update();
}

// Who rides the beast has skills of its own; once it is lost he fights on as before.
void CityBattlePanel::onBeast(bool rides) {
    auto& fight = the<HangupManager>();
    if (!rides) {
        // Without a skill page there is no ride to end, and the hang-up setting must not be
        // replaced by an older saved one.
        if (!_skills) return;
        std::exchange(_skills, nullptr)->dispose();
        return fight.setHangup(fight.getHangupBefore());
    }
    // Saved only when a ride begins. onKing() can call this again during the ride, when hang-up is
    // already off; saving then would turn a stored true into false, and hang-up would stay off
    // afterwards.
    if (!_skills) fight.setHangupBefore(fight.getHangup());
    fight.setHangup(false);
    if (_skills) return _skills->updatePage();
    _skills = new ServerBattleSkillPage(the<LayerManager>().getLayer(LAYER::MAIN_LAYER));
    _skills->load();
    _skills->showPage();
    _skills->pos(the<Scene>().centre().x, SkillsY);
    _skills->getRoot()->pin(.5f, 0);
}

// Whoever has no city comes back to life outside.
void CityBattlePanel::onRevived(const GCPlayerReliveRsp&) {
    // Any city of his own side, the royal one included, lets him stay.
    if (!isKing() || std::ranges::any_of(cities(), [this](const SiegeCity& each) { return isOwnCity(each); })) return;
    // The draw is limited to the outer places, 0 to 2, which keeps the royal city at 3 out of it.
    int outside = cities()[std::size_t(randomInt(0, OuterCities - 1))].copyId;
    the<EventManager>().dispatchEvent(EventName::MAP_ENTER_WORLD, EnterWorldEvent{.worldId = outside});
}

// ---- an outer city

CityBattleData::Rank CityBattlePanel::rank(int place, std::string name, double hurt, bool isSelf) {
    // The hurt is a fraction: 0.25 goes to percent() as 25.
    return {std::to_string(place), std::move(name), FightLook::percent(hurt * 100), isSelf};
}

void CityBattlePanel::onCity(const City& state) {
    if (isKing()) return;
    _data.hpRate = state.totemRate;
    _data.rankList = state.ranks;
    // The page is given exactly three rows: five ranks are cut to the first three, and a single
    // one is followed by two blanks.
    _data.rankList->resize(3);
    fillHolder(city());
    update();
    countDown(state.startTime);
    // A city that nobody holds has no gateway in the scene. addGate() puts one in when
    // onCitiesChange() finds the city held.
    if (!isHeld(city())) the<WorldManager>().removeObj(city().gateWayId);
}

void CityBattlePanel::onCitiesChange() {
    if (!isHeld(city())) return;
    if (isKing()) return; // its page tells of the tamer
    fillHolder(city());
    update();
    addGate();
}

void CityBattlePanel::addGate() {
    // Takes the first gateway of the scene's layout; a scene without any gets none. The check for
    // an existing object matters because the cities can change repeatedly while the gate stands.
    const auto* layout = the<WorldCfgManager>().getGlobalWorldCfg(the<RoleManager>().getSceneId());
    if (!layout || layout->gateWayLayout.empty()) return;
    const ObjLayout& gate = layout->gateWayLayout.front();
    if (the<WorldManager>().getObj(gate.ObjId)) return;
    if (WorldObj* added = the<WorldManager>().addObj(new ObjInfo(gate))) added->setAlwaysRender(false);
}

// ---- ways

void CityBattlePanel::walkTo(MapPos place, std::string_view reason) {
    sendHero(reason, {.worldPt = place, .selectData = {.autoAttack = true}});
}
void CityBattlePanel::goToGate() {
    sendHero("find_totem", {.toObjId = city().gateWayId, .selectData = {.autoAttack = true}});
}
void CityBattlePanel::goToTamer() {
    // The tamer needn't look for himself and gets a tip. For others his position has to be
    // requested, so no walk starts here.
    if (_tamer == the<RoleManager>().getPlayerId())
        return the<TipsWordManager>().showKey("serverbattle_ninjiushiqishenshou");
    request(CGCrossSiegeAniPlayerPosReq{});
}

// ---- the time

void CityBattlePanel::countDown(std::int64_t startTime) {
    endCountDown();
    std::int64_t now = the<SchedulerCaller>().getServerTime();
    // The count ends 300 seconds after startTime, and a start too far back or ahead shows nothing.
    // With now at 1000, a start of 900 leaves 200 seconds and one of 1300 leaves 600, while 700 is
    // over.
    if (startTime <= 0 || startTime <= now - FightTime || startTime > now + FightTime) return;
    _secondsLeft = int(startTime + FightTime - now);
    _time = the<LayerManager>().getLayer(LAYER::MAIN_LAYER)->add<Node>()->pin(.5f, .5f);
    _time->pos(the<Scene>().centre() + Point{0, TimeY});
    _time->add<Sprite>("word/jingcaihuodong_zi_shijiandaojishi.png")->pos(-DigitsX / 2, 0);
    _time->add<Node>()->name("digits")->anchor(0, .5f)->pos(DigitsX / 2, 0);
    the<SchedulerCaller>().addCaller(Timer, {this, [this](double) { drawTime(); }}, 0, 1);
    drawTime();
}

void CityBattlePanel::drawTime() {
    // Draws first and counts down after: 200 appears as 3:20, then 199 is next. The last time
    // drawn is 0:01; at 0 the label and the timer go.
    if (_secondsLeft < 1) return endCountDown();
    GameUtil::numToPic(_time->child("digits"), format("%d:%02d", _secondsLeft / 60, _secondsLeft % 60),
                       NumCol::FUBEN_ZI);
    --_secondsLeft;
}

void CityBattlePanel::endCountDown() {
    the<SchedulerCaller>().removeCaller(Timer);
    // Also called when no countdown runs, and _time is null then. It is emptied before the node is
    // removed, so nothing keeps pointing to the old label.
    if (_time) std::exchange(_time, nullptr)->remove();
}

} // namespace zk
