/*
 * Turns the server's messages about a battle of two camps into panels. initUI builds the panels
 * and asks for the first kill and boss state; after that each handler stores or draws what its
 * message brings. _players is the shared record: onKills fills it, and the score, the report, the
 * map and the result screen read it, so a player whom no kill message has named is missing from
 * them. Handlers pass over a panel that is not there, and the callbacks of the report and boss
 * panels fill these from the stored state.
 */
#include "base/Numbers.h"
#include "base/SecondsLeft.h"
#include "core/ClassRegistry.h"
#include "core/DateUtil.h"
#include "core/Language.h"
#include "core/Tables.h"
#include "core/TriggerManager.h"
#include "engine/Scene.h"
#include "events/World.h"
#include "loaddata/Copy.h"
#include "loaddata/CopyHall.h"
#include "module/LayerManager.h"
#include "module/ModuleManager.h"
#include "module/modules/CopyModule/PeakBattleModule/PeakBattleInfoPanel.h"
#include "module/modules/CopyModule/ui/CopyInfoUI.h"
#include "protocol/PeakBattle.h"
#include "state/battle/PeakBattleManager.h"
#include "state/copy/CopyManager.h"
#include "state/player/RoleManager.h"
#include "state/world/TaskFindWayManager.h"
#include "state/world/WorldManager.h"
#include "tables/Battle.h"
#include "tables/Role.h"

#include <algorithm>

namespace zk {
namespace {

constexpr std::string_view BossTrigger = "peak_battle_copy_ui_refresh_boss";
// Camps go by the numbers 2 and 4; addPlayers leaves out whoever has another one.
constexpr int FirstCamp = 2, SecondCamp = 4, TeamSize = 3, ResultTime = 10;
constexpr ItemId ScoreItem = 2709520385;
// initUI takes both offsets from the screen's size: ScoreY down from the top edge, MapFromCorner
// left and down from the upper right corner.
constexpr float ScoreY = 78;             // below the clock
constexpr Point MapFromCorner{205, 262}; // below the way out

// Three against three: what both teams have done, the boss between them, and who is where.
class PeakBattleCopyUI : public CopyInfoUI {
public:
    void dispose() override;

protected:
    void initUI() override;
    void registerAll(bool isRegister) override;

private:
    struct Player {
        int camp = 0, index = 0; // his row, from 1; 0 for none
        std::string name{};
        int kills = 0, deaths = 0, helps = 0, awakeId = 0;
    };

    static bool isOwnCamp(int camp) { return camp == the<RoleManager>().getCamp(); }
    // Null before initUI has made the panels. Callers also take null to mean that the named panel
    // is not there now, so look it up each time and don't keep the pointer.
    template <class Panel> Panel* panel(std::string_view name) const {
        return _panels ? _panels->getNd<Panel>(name) : nullptr;
    }
    ReportInfoPanel* report() const { return panel<ReportInfoPanel>("ReportInfoPanel"); }
    BossInfoPanel* boss() const { return panel<BossInfoPanel>("BossInfoPanel"); }

    // ---- the players
    void onKills(const GCCross3v3KillInfoRsp& info);
    void addPlayers(const std::map<PlayerId, int>& camps);
    void showKills();
    void showReport();
    static CopyOverData::Fighter describe(const Player& player);
    void onAllResources(const GCCross3v3SumResNotify& resources);
    void onOwnResources(const GCCross3v3PlayerResDataRsp& resources);

    // ---- the boss
    void onBoss(const GCCross3v3BossDataRsp& state);
    void onBossSecond();
    void showBoss();
    void showBossLife();

    // ---- the map
    void onPlaces(const GCCross3v3PosInfoRsp& places);
    void onTowers(const GCCross3v3TowerStateRsp& towers);

    void onResult(const GCCross3v3ResultNotify& result);

    std::map<PlayerId, Player> _players;
    // Kept so that a boss panel opened after the message can still show it.
    double _bossHp = 0;
    // Runs down whether or not the boss panel is open; 0 or less means the boss is there.
    SecondsLeft _bossBack;
    Ref<PeakBattleInfoPanel> _panels;
};

void PeakBattleCopyUI::registerAll(bool isRegister) {
    registerCmd(&PeakBattleCopyUI::onKills, isRegister);
    registerCmd(&PeakBattleCopyUI::onAllResources, isRegister);
    registerCmd(&PeakBattleCopyUI::onOwnResources, isRegister);
    registerCmd(&PeakBattleCopyUI::onBoss, isRegister);
    registerCmd(&PeakBattleCopyUI::onPlaces, isRegister);
    registerCmd(&PeakBattleCopyUI::onTowers, isRegister);
    registerCmd(&PeakBattleCopyUI::onResult, isRegister);
}

void PeakBattleCopyUI::initUI() {
    _panels = new PeakBattleInfoPanel;
    _panels->init(_root.get());
    Size screen = the<Scene>().size();
    Node* layer = the<LayerManager>().getLayer(LAYER::MAIN_LAYER);
    // These two hang on the main layer and not under _root, which is why dispose deletes them by
    // name.
    _panels->addKillInfoPanel(layer, screen.width / 2, screen.height - ScoreY)
        ->addMapInfoPanel(layer, screen.width - MapFromCorner.x, screen.height - MapFromCorner.y)
        ->addReportInfoPanel();
    _panels->getNd("KillInfoPanel")->pin(.5f, 1);
    _panels->getNd("MapInfoPanel")->pin(1, 1);
    // Messages that come while these two are closed draw nothing on them, so their callbacks fill
    // them from what is stored by then.
    _panels->setCallback("ReportInfoPanel", {this, [this](const Data&) { showReport(); }});
    _panels->setCallback("BossInfoPanel", {this, [this](const Data&) { showBoss(); }});
    // The answers come to onKills and onBoss, and give a player who joins midway the present
    // state.
    request(CGCross3v3KillInfoReq{});
    request(CGCross3v3BossDataReq{});
    the<CopyManager>().setExitBtnState(true);
}

void PeakBattleCopyUI::dispose() {
    // Done once, since a second pass would work on panels that are already disposed of. The base
    // class is called either way.
    if (!isDisposed()) {
        // The countdown may still be running if he leaves while the boss is away.
        the<TriggerManager>().delSecTrigger(BossTrigger);
        for (std::string_view outside : {"KillInfoPanel", "MapInfoPanel"}) _panels->delInfoPanel(outside);
        _panels->dispose();
        the<CopyManager>().setExitBtnState(false);
        the<PeakBattleManager>().updateNextEnterTime();
    }
    CopyInfoUI::dispose();
}

// ---- the players

void PeakBattleCopyUI::addPlayers(const std::map<PlayerId, int>& camps) {
    for (const auto& [id, camp] : camps)
        if (camp == FirstCamp || camp == SecondCamp) _players[id].camp = camp;
    // Rows are given once. The player's own is the first of his team.
    for (auto& [id, player] : _players) {
        if (player.index) continue;
        bool isHimself = id == the<RoleManager>().getPlayerId();
        auto isTaken = [&](int index) {
            return std::ranges::any_of(_players, [&](const auto& other) {
                return other.second.camp == player.camp && other.second.index == index;
            });
        };
        // Row 1 of the own team is held back for the player himself, even if his team mates are
        // handled first. With ids 5, 7 and 9 in his camp and himself 7, 5 gets row 2, 7 gets row 1
        // and 9, finding 2 taken, gets row 3. Rivals start at 1.
        int index = isHimself || !isOwnCamp(player.camp) ? 1 : 2;
        while (index <= TeamSize && isTaken(index)) ++index;
        // With all rows taken the index stays 0, and onResult leaves such a player out.
        if (index <= TeamSize) player.index = index;
    }
}

void PeakBattleCopyUI::onKills(const GCCross3v3KillInfoRsp& info) {
    addPlayers(info.campMap);
    for (auto& [id, player] : _players) {
        // An id that a map lacks keeps its earlier value, so a message may bring just some of the
        // figures without wiping the rest.
        auto take = [&id = id](const auto& from, auto& to) {
            if (auto value = from.find(id); value != from.end()) to = value->second;
        };
        take(info.nameMap, player.name);
        take(info.killMap, player.kills);
        take(info.deadMap, player.deaths);
        take(info.helpMap, player.helps);
        take(info.awakeMap, player.awakeId);
    }
    showKills();
    showReport();
}

void PeakBattleCopyUI::showKills() {
    std::int64_t own = 0, rival = 0;
    // Whoever is not of the own camp counts as a rival, which holds because addPlayers lets in two
    // camps only.
    for (const auto& [id, player] : _players) (isOwnCamp(player.camp) ? own : rival) += player.kills;
    if (auto* score = panel<KillInfoPanel>("KillInfoPanel")) score->setSelfKill(own)->setRivalKill(rival);
}

// Shared by the report and the result screen, so both show a player with the same icon and text.
CopyOverData::Fighter PeakBattleCopyUI::describe(const Player& player) {
    const AwakeConfig* awake = require<AwakeConfig>().find(player.awakeId);
    // Without a config for the awakeId, or with one that names no picture, the default icon is
    // used.
    return {.careerIcon = "image/" + (awake && !awake->minPic.empty() ? awake->minPic : "dianfengduijue_jianxian.png"),
            .roleName = player.name,
            .txt = L("peakbattle_jishashuju", player.kills, player.deaths, player.helps)};
}

void PeakBattleCopyUI::showReport() {
    ReportInfoPanel* page = report();
    if (!page) return;
    for (const auto& [id, player] : _players) {
        CopyOverData::Fighter text = describe(player);
        ReportInfoPanel::Row row{.name = text.roleName, .info = text.txt, .careerIcon = text.careerIcon};
        isOwnCamp(player.camp) ? page->setSelfRoleNameAndInfo(player.index, row)
                               : page->setRivalRoleNameAndInfo(player.index, row);
    }
    if (auto own = _players.find(the<RoleManager>().getPlayerId()); own != _players.end())
        page->setKillCount(own->second.kills)->setDeadCount(own->second.deaths)->setHelpCount(own->second.helps);
    // Resources are not part of _players; the manager's battle data has them.
    page->setResCount(the<PeakBattleManager>().getBattleData().selfResCount);
}

void PeakBattleCopyUI::onAllResources(const GCCross3v3SumResNotify& resources) {
    // sumRes1 belongs to camp 2 and sumRes2 to camp 4. A player of camp 4 therefore sees sumRes2
    // as his own and sumRes1 as the rival's.
    bool isFirst = isOwnCamp(FirstCamp);
    if (auto* score = panel<KillInfoPanel>("KillInfoPanel"))
        score->setSelfRes(isFirst ? resources.sumRes1 : resources.sumRes2)
            ->setRivalRes(isFirst ? resources.sumRes2 : resources.sumRes1);
}
// The message only says whether the player is concerned; the number shown is read from the
// manager, as in showReport.
void PeakBattleCopyUI::onOwnResources(const GCCross3v3PlayerResDataRsp& resources) {
    if (report() && resources.moneyMap.contains(the<RoleManager>().getPlayerId()))
        report()->setResCount(the<PeakBattleManager>().getBattleData().selfResCount);
}

// ---- the boss

void PeakBattleCopyUI::onBoss(const GCCross3v3BossDataRsp& state) {
    _bossBack = state.refreshTime;
    // A positive time starts the countdown. Otherwise a countdown still running is stopped first,
    // or it would go on beside a boss who is already there.
    if (_bossBack > 0) {
        the<TriggerManager>().addSecTrigger(BossTrigger, {this, [this](std::int64_t) { onBossSecond(); }});
    } else {
        the<TriggerManager>().delSecTrigger(BossTrigger);
        if (boss()) boss()->setRefreshTime(L("peakbattle_yishuaxin", the<PeakBattleManager>().getBattleCfg().bossName));
    }
    _bossHp = state.bossHp;
    showBossLife();
}

void PeakBattleCopyUI::onBossSecond() {
    const std::string& name = the<PeakBattleManager>().getBattleCfg().bossName;
    // Counted down before the test, so the call that reaches 0 announces the boss instead of
    // showing an empty time. Starting from 3, the calls show 2, then 1, then the boss.
    bool isBack = --_bossBack <= 0;
    if (boss())
        boss()->setRefreshTime(
            isBack ? L("peakbattle_yishuaxin", name)
                   : L("peakbattle_haishengshuaxin", name, DateUtil::getTimeStr4(_bossBack).value_or("")));
    // The countdown ends itself here, even with the boss panel closed.
    if (isBack) the<TriggerManager>().delSecTrigger(BossTrigger);
}

void PeakBattleCopyUI::showBossLife() {
    if (boss()) boss()->setHpRate(_bossHp)->setHpRateLb(_bossHp);
}

void PeakBattleCopyUI::showBoss() {
    const PeakBattleConfig& cfg = the<PeakBattleManager>().getBattleCfg();
    std::vector<Reward> rewards(cfg.bossGoodReward.begin(), cfg.bossGoodReward.end());
    boss()->setBossName(cfg.bossName)->setRewardItems(rewards);
    // The place is copied into the callback, which runs long after this method has returned.
    boss()->setCallback("FindWay", {this, [place = cfg.bossPos](const Data&) { walkHere({.worldPt = place}); }});
    boss()->setCallback("BossHelp",
                        {this, [](const Data&) {
                             the<ModuleManager>().open(CopyRuleData{.title = L("peakbattle_bossshuomingbiaoti"),
                                                                    .rule = L("peakbattle_bossshuomingneirong")});
                         }});
    // While the boss is away the text is left to the next call of onBossSecond.
    if (_bossBack <= 0) boss()->setRefreshTime(L("peakbattle_yishuaxin", cfg.bossName));
    showBossLife();
}

// ---- the map

void PeakBattleCopyUI::onPlaces(const GCCross3v3PosInfoRsp& places) {
    const WorldConfig* scene = the<WorldManager>().getQuarnel().getWorldCfg();
    auto* map = panel<MapInfoPanel>("MapInfoPanel");
    // The scene's size is divided by below, so a scene without one draws nothing.
    if (!map || !scene || scene->maxRect.width <= 0 || scene->maxRect.height <= 0) return;
    for (const auto& [id, player] : _players) {
        auto place = places.posMap.find(id);
        if (place == places.posMap.end()) continue;
        // Scales from the scene to the small map: x = 300 in a scene 3000 wide lands at a tenth of
        // Area.width.
        float x = place->second.x * MapInfoPanel::Area.width / float(scene->maxRect.width);
        float y = place->second.y * MapInfoPanel::Area.height / float(scene->maxRect.height);
        if (id == the<RoleManager>().getPlayerId()) map->setSelfSp(x, y);
        else isOwnCamp(player.camp) ? map->setTeamerSp(id, x, y) : map->setRivalSp(id, x, y);
    }
}

// Towers are found by name: index 2 with state 0 turns "Tower2" gray, and another state gives it
// its colour back.
void PeakBattleCopyUI::onTowers(const GCCross3v3TowerStateRsp& towers) {
    if (auto* map = panel<MapInfoPanel>("MapInfoPanel"))
        for (auto [index, state] : towers.posStateMap) map->setTowerGray("Tower" + std::to_string(index), state == 0);
}

// ---- the end

void PeakBattleCopyUI::onResult(const GCCross3v3ResultNotify& result) {
    CopyOverData data{.funcName = "createPeakBattle",
                      .stateName = "word/fubentongguan_zi_huodongjieshu.png",
                      .leftClick = CopyOverData::Click{.img = "word/fubentongguan_zi_queding.png"},
                      .leftTime = ResultTime,
                      .closeFunc = {this, [] { the<CopyManager>().leave(); }}}; // unless he is out already
    int score = 0;
    for (const Reward& award : result.awards)
        if (award.itemId == ScoreItem) score = clampTo<int>(award.count);
        else data.itemList.push_back(award);
    data.text = L(result.result == 1 ? "peakbattle_huodeshengli" : "peakbattle_huodeshibai", score);
    // Both lists have their full size before they are filled, since rows are written by place: row
    // 1 goes to slot 0. A row nobody holds stays an empty entry.
    data.teamerList.resize(TeamSize), data.rivalList.resize(TeamSize);
    for (const auto& [id, player] : _players)
        if (player.index)
            (isOwnCamp(player.camp) ? data.teamerList : data.rivalList)[std::size_t(player.index) - 1] =
                describe(player);
    the<ModuleManager>().open(CopyOverData::key, Data(std::move(data)), true);
}

} // namespace
ZK_CLASS(PeakBattleCopyUI)
} // namespace zk
