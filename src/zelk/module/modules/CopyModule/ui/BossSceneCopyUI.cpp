/*
 * Switches a panel between two views: the list of a scene's bosses and the hurt ranking of the one
 * that is near. Loading asks which boss is near; the answer, or a boss coming into view, leads
 * through follow() to a request for its hurt list, whose reply opens the ranking and stops the
 * list timer. When that boss leaves view the full list is requested, and its reply closes the
 * ranking and starts the timer. _bosses has to be filled before loading; while it is empty, the
 * replies that open pages are ignored.
 */
#include "module/modules/CopyModule/ui/BossSceneCopyUI.h"

#include "core/Language.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/GameUtil.h"
#include "protocol/RoleProp.h"
#include "state/copy/CopyManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {
namespace {

constexpr std::string_view ListTimer = "cross_boss_list_update";
constexpr double ListInterval = 5;
constexpr int AllBosses = 0, OtherBosses = 1; // ways of asking for them
constexpr Point Page{0, -36}, BesidePage{264, -96};

} // namespace

void BossSceneCopyUI::registerAll(bool isRegister) {
    registerCmd(&BossSceneCopyUI::onGetNearBossRsp, isRegister);
    registerCmd(&BossSceneCopyUI::onObjEnterNotify, isRegister);
    registerCmd(&BossSceneCopyUI::onObjLeaveNotify, isRegister);
    registerCmd(&BossSceneCopyUI::onBossHurtListRsp, isRegister);
    registerCmd(&BossSceneCopyUI::onSceneBossHpListRsp, isRegister);
    registerCmd(&BossSceneCopyUI::onUpdatePlayerDataRsp, isRegister);
    registerFatigue(isRegister);
}

void BossSceneCopyUI::doLoad(const Data&) {
    if (!_bosses.empty()) request(CGGetNearBossInfoReq{});
}

// The timer calls into this panel, so it goes first. The pages were made on _root and close before
// the base disposes of itself; a second call skips them.
void BossSceneCopyUI::dispose() {
    if (!isDisposed()) {
        the<SchedulerCaller>().removeCaller(ListTimer);
        closePage(_infoPage);
        closePage(_listPage);
        closePage(_otherListPage);
    }
    BossPanel::dispose();
}

// What lies beside the panel would take its place.
void BossSceneCopyUI::expand(bool isExpand) {
    if (!isExpand) closePage(_otherListPage);
    BossPanel::expand(isExpand);
}

// Empty outside cross-server scenes and while the player's record is missing. An empty value also
// keeps onUpdatePlayerDataRsp() from updating the page and warning.
std::optional<int> BossSceneCopyUI::fatigue() const {
    const PlayerRecord* human = the<RoleManager>().getHumanData();
    return _isCross && human ? std::optional(int(human->getFatigueValue())) : std::nullopt;
}

int BossSceneCopyUI::fatigueKey() const { return RoleProp::fatigueValue; }
int BossSceneCopyUI::mostFatigue() const { return the<CopyManager>().getBossSceneOtherCfg().fatigueMaxValue; }

// ---- the boss that he stands at

void BossSceneCopyUI::onGetNearBossRsp(const GCGetNearBossInfoRsp& near) {
    // Zero means that no boss is near. The full list is then asked for, and its reply starts the
    // refreshing.
    if (near.monsterId) follow(near.monsterId, near.objId);
    else if (!_bosses.empty()) request(CGGetSceneBossHPListReq{AllBosses});
}

void BossSceneCopyUI::onObjEnterNotify(const GCObjEnterNotify& objs) {
    // Monsters that are not in _bosses don't count. Of several bosses in one message the first is
    // followed, and it takes the place of one followed before.
    auto entered = std::ranges::find_if(objs.monsterList, [this](const auto& obj) { return boss(obj.objType); });
    if (entered != objs.monsterList.end()) follow(entered->objType, entered->objId);
}

void BossSceneCopyUI::follow(std::uint32_t bossId, const ObjId& objId) {
    if (_bosses.empty()) return;
    // Set before the request, because the reply's handler takes the boss from _curBossId and not
    // from the reply. _curSelect stays, so a chosen tab outlasts a change of boss.
    _curBossId = bossId, _curBossObjId = objId;
    request(CGGetBossHurtListReq{bossId});
}

void BossSceneCopyUI::onObjLeaveNotify(const GCObjLeaveNotify& objs) {
    if (_curBossObjId.empty() || std::ranges::find(objs.objList, _curBossObjId) == objs.objList.end()) return;
    // With _curSelect empty, the next hurt list sets up its title or tabs anew. The ranking stays
    // open until the reply to this request closes it.
    _curBossId = 0, _curBossObjId.clear(), _curSelect.clear();
    request(CGGetSceneBossHPListReq{AllBosses});
}

void BossSceneCopyUI::onBossHurtListRsp(const GCGetBossHurtListRsp& hurts) {
    if (_bosses.empty()) return;
    // The full list reports fallen bosses as well. _walk forgets the boss at the first report, so
    // repeated replies don't tell the player again.
    if (hurts.hpRate <= 0) _walk.onFallen(_curBossId);
    _players = ranks(hurts.hurtList, _style.knowsTeams);
    _guilds = ranks(hurts.hurtGangList);
    // Done only for the first hurt list after a full list or after a boss has left. Later replies
    // keep the tab, so a player reading "Gang" isn't thrown back to "Single".
    if (_curSelect.empty()) {
        _curSelect = "Single";
        if (_style.firstTab.empty()) showTitle(listTitle());
        else showTabs(_style.firstTab, {this, &BossSceneCopyUI::onChangeTitle});
    }
    WorldBossInfoData data = ranking();
    // Fractions become percentages: an hpRate of 0.35 is passed on as 35.
    data.hpValue = hurts.hpRate * 100;
    data.hurtValue = hurts.hurt * 100;
    // An open page gets only what changes. The callbacks are given once, but read _curBossId when
    // they are tapped, so they also serve a boss followed later.
    if (_infoPage) {
        _infoPage->updatePage(data);
    } else {
        data.pilaodu = fatigue();
        data.isTeam = _style.knowsTeams;
        data.btnName = L("copy_new_qitashouling");
        data.showHelpInfoFunc = {this, [this] { showRules(); }};
        data.findBossFunc = {this, [this] { findBoss(_curBossId); }};
        data.showShieldGiftFunc = {this, &BossSceneCopyUI::showOtherBosses};
        if (!_style.firstTab.empty())
            data.showGangGiftFunc = {this, [this] { request(CGGetBossGangGiftReq{_curBossId}); }};
        _infoPage = makePage<WorldBossInfoPage>(data, Page);
    }
    closePage(_listPage);
    // A timer left running would bring another full list, and that would close the ranking.
    the<SchedulerCaller>().removeCaller(ListTimer);
}

WorldBossInfoData BossSceneCopyUI::ranking() const {
    bool isGang = _curSelect == "Gang";
    return {.rankList = isGang ? _guilds : _players, .isShowAscription = _style.marksOwner, .noHongBao = isGang};
}

void BossSceneCopyUI::onChangeTitle(const std::string& tab) {
    _curSelect = tab;
    if (_infoPage) _infoPage->updatePage(ranking());
}

// ---- all of them, and the others

std::vector<SceneBoss> BossSceneCopyUI::rows(const GCGetSceneBossHPListRsp& bosses, std::uint32_t without) const {
    std::vector<SceneBoss> rows;
    // Passing 0 as without leaves nobody out, as 0 stands for no boss. Rates are held between 0
    // and 1, so 1.2 becomes 1.
    for (const auto& [id, state] : bosses.bossInfoMap)
        if (id != without) rows.push_back({id, std::clamp(state.hurtRate, 0., 1.), state.name});
    // Highest life first. Bosses with equal life, such as several fallen ones at 0, keep their
    // order from bossInfoMap.
    if (_style.byLife) std::ranges::stable_sort(rows, std::greater(), &SceneBoss::hpRate);
    return rows;
}

void BossSceneCopyUI::onSceneBossHpListRsp(const GCGetSceneBossHPListRsp& bosses) {
    if (_bosses.empty()) return;
    // The list beside the panel leaves the ranking and the timer alone; the full list below
    // replaces the ranking.
    if (bosses.way == OtherBosses) {
        WorldBossListData others{.bossList = rows(bosses, _curBossId),
                                 .findFunc = {this, &BossSceneCopyUI::findListBoss}};
        if (_otherListPage) _otherListPage->updatePage(others);
        else _otherListPage = makePage<WorldBossOtherListPage>(others, BesidePage);
        return;
    }
    closePage(_infoPage);
    closePage(_otherListPage);
    WorldBossListData all{
        .bossList = rows(bosses, 0), .pilaodu = fatigue(), .findFunc = {this, &BossSceneCopyUI::findListBoss}};
    if (_listPage) _listPage->updatePage(all);
    else _listPage = makePage<WorldBossListPage>(all, Page);
    bool hasFallen = false;
    for (const SceneBoss& boss : *all.bossList) {
        if (boss.hpRate > 0) continue;
        hasFallen = true;
        _walk.onFallen(boss.bossId);
    }
    // Asked once for all the fallen, and only after _listPage exists, since showStates() drops its
    // texts without one.
    if (hasFallen) askStates();
    showTitle(listTitle());
    _curSelect.clear(); // its tabs have gone
    the<SchedulerCaller>().addCaller(ListTimer, {this, [this] { request(CGGetSceneBossHPListReq{AllBosses}); }}, 0,
                                     ListInterval);
}

void BossSceneCopyUI::showStates(const std::map<std::uint32_t, int>& states) {
    if (!_listPage) return;
    std::map<std::uint32_t, std::string> texts;
    // Bosses with no time left get no text: of 90 seconds for one and 0 for another, only the
    // first is shown.
    for (auto [id, seconds] : states)
        if (seconds > 0) texts[id] = L("copy_tips_flush_mijing", GameUtil::getTimerString(seconds));
    _listPage->updateItemTxt(texts);
}

void BossSceneCopyUI::showOtherBosses() {
    if (_bosses.size() <= 1) return the<TipsWordManager>().showKey("copy_new_meiyouqitashouling");
    // A tap closes an open list. Otherwise the list opens only when the reply arrives.
    if (_otherListPage) closePage(_otherListPage);
    else request(CGGetSceneBossHPListReq{OtherBosses});
}

void BossSceneCopyUI::findListBoss(Button* go) {
    // The button's name is read as a decimal boss id; a name that is no number gives 0.
    findBoss(std::uint32_t(std::strtoul(go->name().c_str(), nullptr, 10)));
    closePage(_otherListPage);
}

void BossSceneCopyUI::onUpdatePlayerDataRsp(const GCPlayerDataUpdata& change) {
    auto tired = RoleManager::valueIn(change, fatigueKey());
    if (!tired || !fatigue() || !_infoPage) return;
    _infoPage->updatePage({.pilaodu = int(*tired)});
    warnOfFatigue(*tired, mostFatigue());
}

} // namespace zk
