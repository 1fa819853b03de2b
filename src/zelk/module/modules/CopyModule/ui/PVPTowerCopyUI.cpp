/*
 * Runs the screen of a tower fight: the floor's info page, small windows the player asks for, a
 * skill given to him here, and the closing panel with its rewards. readFloor() first settles _cfg
 * and _floor, on which nearly all texts and prizes depend; server messages then renew kills and
 * score and refresh the page through update(). The skill has a cycle of its own: a cast goes out,
 * the server's notice starts the cooldown, and a named timer lights the button again at its end.
 * dispose() stops that timer and resets what was set in CopyManager.
 */
#include "core/ClassRegistry.h"
#include "core/Language.h"
#include "core/Questions.h"
#include "core/Tables.h"
#include "engine/Action.h"
#include "engine/Scene.h"
#include "events/World.h"
#include "loaddata/Arena.h"
#include "loaddata/Copy.h"
#include "loaddata/Shop.h"
#include "module/ModuleManager.h"
#include "module/PageHost.h"
#include "module/common/ZelkUtil.h"
#include "module/common/fight/SkillCell.h"
#include "module/manager/AlertManager.h"
#include "module/modules/CopyModule/ui/CopyInfoUI.h"
#include "module/modules/MainModule/InfoPage/PVPTowerInfoPage.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "protocol/Combat.h"
#include "protocol/GameEnum.h"
#include "state/copy/CopyManager.h"
#include "state/player/RoleManager.h"
#include "state/world/SkillManager.h"
#include "state/world/WorldCfgManager.h"
#include "state/world/WorldProcessManager.h"
#include "tables/Battle.h"
#include "tables/Skill.h"

#include <algorithm>
#include <utility>

namespace zk {

ZK_ASKS(CGHuaShanGangKillReq)
ZK_ASKS(CGHuaShanMaxFloorReq)

namespace {

constexpr int Top = 9, Skill = 200, HonourShop = 4;
constexpr int BannerTime = 3, ChestTime = 10, ResultTime = 10; // seconds
constexpr std::uint32_t ReadyMovie = 0x93100012;
constexpr std::string_view ReadyTimer = "pvptower_update_skilleffect";
constexpr Color Safe{21, 232, 61, 255};
constexpr float SkillY = 150;

// What a list by floor, from 1, has for one.
template <class T> T of(const std::vector<T>& list, int floor) {
    // Floor 1 is the first element. A floor outside the list gives 0 or an empty value instead of
    // reading past it: with {2, 3}, floor 2 gives 3, and floors 0 and 5 give 0. Callers rely on
    // this for an unknown floor and for a missing table row.
    return floor >= 1 && floor <= int(list.size()) ? list[std::size_t(floor) - 1] : T();
}

// The tower of nine floors that players fight their way up.
class PVPTowerCopyUI : public CopyInfoUI {
public:
    void dispose() override;

protected:
    void initUI() override;
    void registerAll(bool isRegister) override;

private:
    // ---- the floor

    void readFloor();
    bool isAtTop() const { return _floor == Top; }
    // Without an info page the cast gives null and the data is dropped.
    void update(const PVPTowerInfoData& data) {
        if (auto* page = dynamic_cast<PVPTowerInfoPage*>(_pages.current())) page->updatePage(data);
    }
    // The text takes both the kills made and the number this floor asks for; nothing is
    // subtracted.
    std::string killsLeft() const { return L("copy_new_shengcengsharenshu", _kills, of(_cfg.killNum, _floor)); }
    void addScore(PVPTowerInfoData& data) const;
    void addProgress(PVPTowerInfoData& data) const;
    void addNextFloor(PVPTowerInfoData& data) const {
        // risePrize is listed by the floor that is reached, so a player on floor 3 is shown the
        // prize of floor 4.
        data.items = of(_cfg.risePrize, _floor + 1), data.rewardStr = L("copy_new_xiacengjiangli") + ":";
    }
    void addTreasure(PVPTowerInfoData& data) const {
        data.items = _cfg.treasurePrize, data.rewardStr = L("copy_new_mibaojiangli") + ":";
    }
    // Swaps the prizes on the page for those of the top and offers the way back, which is
    // showFloor(). Neither asks the server; both work from _cfg and the last known kills.
    void showTopReward() {
        PVPTowerInfoData data{.showBack = true};
        addTreasure(data);
        update(data);
    }
    void showFloor() {
        PVPTowerInfoData data{.limitStr = killsLeft(), .showTop = true, .showAddon = !isAtTop()};
        addNextFloor(data);
        update(data);
    }
    void onProgress(const GCHuaShanDataRsp& own);
    void onMaxFloor(const GCHuaShanMaxFloorRsp& own) {
        // The banner is for a floor that is at least as high as the highest one reported; on a
        // lower floor nothing is shown.
        if (_floor >= own.maxFloor)
            the<ModuleManager>().open(PVPTowerTipsData{.func = "showPage3", .floor = _floor, .leftTime = BannerTime});
    }
    void onChests(const GCBrushChestNotify&) {
        if (isAtTop())
            the<ModuleManager>().open(FightWaitData{.funcName = "startCollect", .layer = 12, .time = ChestTime});
    }

    // ---- what he asks

    void askFirst() { _first.empty() ? request(CGTopPlayerDataReq{}) : showFirst(_first); }
    void showFirst(const std::string& name);
    // Keeps the name, so that askFirst() need not ask the server again.
    void onFirst(const GCTopPlayerDataRsp& first);
    void onTreasures(const CGChestLogDataRsp& log);
    void onGuildKills(const GCHuaShanGangKillRsp& guild) {
        the<ModuleManager>().open(PVPTowerTipsData{
            .func = "showPage1", .curCount = guild.gangKillNum, .maxCount = of(_cfg.killAddition, _floor)});
    }
    void onRanking(const GCBattleRankDataRsp& ranking);

    // ---- the skill that everybody has here

    void onSkill(const GCSpecialSkillRsp& skill);
    void onCast(const GCUseSkillNotify& cast);
    void addSkill();
    void cast();
    void coolDown(int milliseconds);
    void setReady(bool isReady);

    // ---- the end

    std::vector<Reward> rewards(const GCHuaShanResultNotify& result) const;
    void onResult(const GCHuaShanResultNotify& result);
    void askToLeave();

    HuaShanConfig _cfg;
    // Kills and score hold these values until onProgress() brings the player's own.
    int _floor = 0, _kills = 2, _score = 10;
    std::string _first, _firstName; // who was first at the top, with his server and without
    Node* _content = nullptr;
    // Null until addSkill(), which waits for the server's word on the skill.
    SkillCell* _skill = nullptr;
    // Set exactly while the button is shown as ready; setReady() relies on it to avoid a second
    // movie.
    Ref<MoviePlayer> _ready;
    PageHost _pages;
};

void PVPTowerCopyUI::registerAll(bool isRegister) {
    registerCmd(&PVPTowerCopyUI::onProgress, isRegister);
    registerCmd(&PVPTowerCopyUI::onMaxFloor, isRegister);
    registerCmd(&PVPTowerCopyUI::onChests, isRegister);
    registerCmd(&PVPTowerCopyUI::onFirst, isRegister);
    registerCmd(&PVPTowerCopyUI::onTreasures, isRegister);
    registerCmd(&PVPTowerCopyUI::onGuildKills, isRegister);
    registerCmd(&PVPTowerCopyUI::onRanking, isRegister);
    registerCmd(&PVPTowerCopyUI::onSkill, isRegister);
    registerCmd(&PVPTowerCopyUI::onCast, isRegister);
    registerCmd(&PVPTowerCopyUI::onResult, isRegister);
}

void PVPTowerCopyUI::initUI() {
    _content = addFolding();
    request(CGHuaShanDataReq{});
    request(CGSpecialSkillReq{});
    request(CGHuaShanMaxFloorReq{});
    // Has to come before the lines below, which choose texts, colour and prizes by _cfg and
    // _floor.
    readFloor();
    // A dropRate above 0 on this floor decides three things together: the tip, its colour and the
    // text shown on death.
    bool isRisky = of(_cfg.dropRate, _floor) > 0;
    PVPTowerInfoData data{.floor = _floor,
                          .tips = L(isRisky ? "copy_new_jilvjiangceng" : "copy_new_chushengbujiangceng"),
                          .color = isRisky ? Palette::COLOR_Q_14 : Safe,
                          .showFirstPageFunc = {this, &PVPTowerCopyUI::askFirst},
                          .showRecordPageFunc = {this, [this] { request(CGChestLogDataReq{}); }},
                          .showAddonFunc = {this, [this] { request(CGHuaShanGangKillReq{}); }},
                          .showRankPageFunc = {this, [this] { request(CGBattleRankDataReq{}); }},
                          .showTopRewardFunc = {this, &PVPTowerCopyUI::showTopReward},
                          .backToFunc = {this, &PVPTowerCopyUI::showFloor}};
    addProgress(data);
    _pages.show("PVPTowerInfoPage", _content, data);
    // The exit button gets a handler of its own here, so that leaving the tower is confirmed
    // first.
    the<CopyManager>().setExitBtnState(true, "", {this, &PVPTowerCopyUI::askToLeave});
    the<CopyManager>().setDeadTips(
        L(isRisky ? "copy_new_rich_chushengdianfuhuo2" : "copy_new_rich_chushengdianfuhuo1"));
    the<CopyManager>().showActLeftTime(true);
}

void PVPTowerCopyUI::dispose() {
    if (!isDisposed()) {
        // The timer goes first: if it fired later, it would light the button again in a window
        // that is gone.
        the<SchedulerCaller>().removeCaller(ReadyTimer);
        setReady(false);
        _pages.dispose();
        // These three settings are held by CopyManager, not by this window, and would stay in
        // force after it.
        the<CopyManager>().setExitBtnState(false);
        the<CopyManager>().setDeadTips("");
        the<CopyManager>().showActLeftTime(false);
    }
    CopyInfoUI::dispose();
}

// ---- the floor

void PVPTowerCopyUI::readFloor() {
    // Copied, so the rest can use _cfg without asking whether the row exists. If it does not, the
    // lists stay empty and the floor has no prizes.
    if (const auto* row = require<HuaShanConfig>().find(1)) _cfg = *row;
    const WorldConfig* scene = the<WorldCfgManager>().getWorldCfg(the<RoleManager>().getSceneId());
    // Floor 0 stands for a scene that is not in the table; of() has no entry for it.
    _floor = scene ? scene->floor : 0;
}

void PVPTowerCopyUI::addScore(PVPTowerInfoData& data) const {
    data.score = _score;
    // Finds the first step above the score, so scorePrize has to be in rising order. With steps
    // 10, 20 and 50, a score of 15 leads to 20.
    auto next = std::ranges::find_if(_cfg.scorePrize, [this](const auto& step) { return step.score > _score; });
    data.allRewardDone = next == _cfg.scorePrize.end();
    // Must stand before back(), which may not be called on an empty list. Having no steps counts
    // as having all of them.
    if (_cfg.scorePrize.empty()) return;
    // When all steps are passed, the last one stays on show.
    const auto& step = data.allRewardDone ? _cfg.scorePrize.back() : *next;
    data.nextScore = L("copy_new_daodajifenjiangli", step.score);
    data.nextItems = step.prize;
}

// On the top floor there is no next floor: the treasure takes the place of its prize, and the kill
// count and both buttons are left out.
void PVPTowerCopyUI::addProgress(PVPTowerInfoData& data) const {
    isAtTop() ? addTreasure(data) : addNextFloor(data);
    if (!isAtTop()) data.limitStr = killsLeft();
    data.showTop = data.showAddon = !isAtTop();
    addScore(data);
}

void PVPTowerCopyUI::onProgress(const GCHuaShanDataRsp& own) {
    // Stored first, since addProgress() reads the members, as showFloor() and onRanking() do
    // later.
    _kills = own.killNum, _score = own.score;
    PVPTowerInfoData data;
    addProgress(data);
    update(data);
}

// ---- what he asks

void PVPTowerCopyUI::showFirst(const std::string& name) {
    // Only the first of the top prizes is shown; without one the item is 0.
    ItemId prize = _cfg.topPrize.empty() ? 0 : _cfg.topPrize.front().itemId;
    the<ModuleManager>().open(PVPTowerTipsData{.func = "showPage2", .itemId = prize, .count = 1, .name = name});
}

void PVPTowerCopyUI::onFirst(const GCTopPlayerDataRsp& first) {
    // An empty name means that nobody has been first yet. It is not kept, so the next tap asks the
    // server again.
    if (!first.roleName.empty()) {
        _first = GameUtil::getServerAndName(first.playerId, first.roleName);
        _firstName = first.roleName;
    }
    showFirst(first.roleName.empty() ? "" : _first);
}

void PVPTowerCopyUI::onTreasures(const CGChestLogDataRsp& log) {
    PVPTowerTipsData data{.func = "showPage4"};
    for (const auto& winner : log.chestLogList)
        data.nameList.push_back(GameUtil::getServerAndName(winner.playerId, winner.roleName));
    the<ModuleManager>().open(std::move(data));
}

void PVPTowerCopyUI::onRanking(const GCBattleRankDataRsp& ranking) {
    // The rank comes with the answer, but the score is the one from the last progress message.
    PVPTowerTipsData data{.func = "showPage5", .rank = ranking.rank, .score = _score};
    // Places are counted from the order of the list, starting with 1.
    for (const HuaShanRankRow& row : ranking.scoreRankList)
        data.rankList.push_back(
            {int(data.rankList.size()) + 1, GameUtil::getServerAndName(row.playerId, row.roleName), row.score});
    the<ModuleManager>().open(std::move(data));
}

// ---- the skill

void PVPTowerCopyUI::addSkill() {
    // The server may report the skill more than once; the button is made just the first time.
    if (_skill) return;
    _skill = _root->add<SkillCell>()->setSkillData(Skill, true);
    static_cast<Button*>(_skill)->onTap({this, &PVPTowerCopyUI::cast});
    _skill->name("skill");
    _skill->pos(_root->fromScreen({the<Scene>().centre().x, SkillY}))->pin(.5f, 0);
}

// Sends the cast but starts no cooldown. That waits for onCast(), so a cast that brings no notice
// leaves the button ready.
void PVPTowerCopyUI::cast() {
    if (the<SkillManager>().isSkillDisabled()) return;
    if (the<CDManager>().getInstance(the<RoleManager>().getPlayerId()).checkCDOver(Skill))
        the<WorldProcessManager>().getObjSkillProcessor().attackCustom(Skill, 1);
}

void PVPTowerCopyUI::onSkill(const GCSpecialSkillRsp& skill) {
    // The button has to exist before setReady(), which does nothing without it.
    addSkill();
    skill.skillCD > 0 ? coolDown(skill.skillCD) : setReady(true);
}

void PVPTowerCopyUI::onCast(const GCUseSkillNotify& cast) {
    // The notice may tell of other players and other skills, which must not touch this button.
    if (cast.casterId != the<RoleManager>().getPlayerId() || cast.skillType != Skill) return;
    setReady(false);
    // An old timer could otherwise light the button in the middle of the new cooldown.
    the<SchedulerCaller>().removeCaller(ReadyTimer);
    if (const SkillConfig* cfg = the<SkillManager>().getSkillCfg(Skill)) coolDown(cfg->cooldownTime);
}

// Records the cooldown in CDManager, which cast() consults, and sets a single call for its end.
// The first takes milliseconds and the timer seconds: 8000 becomes 8.
void PVPTowerCopyUI::coolDown(int milliseconds) {
    the<CDManager>()
        .getInstance(the<RoleManager>().getPlayerId())
        .notifyCD(Skill, milliseconds, double(GameUtil::getTimer()), true);
    the<SchedulerCaller>().addCaller(ReadyTimer, {this, [this](double) { setReady(true); }}, 1, milliseconds / 1000.);
}

// May be called repeatedly with the same value: false removes the movie if there is one, and true
// starts one only if none is playing and the button is there.
void PVPTowerCopyUI::setReady(bool isReady) {
    if (!isReady && _ready) std::exchange(_ready, nullptr)->dispose();
    if (!isReady || _ready || !_skill) return;
    _ready = ZelkUtil::playMovie({.movieName = ReadyMovie,
                                  .parent = _skill,
                                  .x = _skill->width() / 2,
                                  .y = _skill->height() / 2,
                                  .loopTime = -1,
                                  .framePath = "main2plist"});
}

// ---- the end

std::vector<Reward> PVPTowerCopyUI::rewards(const GCHuaShanResultNotify& result) const {
    constexpr int Others = 4; // the row of all places behind the third
    std::vector<Reward> all;
    auto add = [&all](const std::vector<Reward>& some) { all.insert(all.end(), some.begin(), some.end()); };
    const PlayerRecord* human = the<RoleManager>().getHumanData();
    if (human && !_firstName.empty() && human->getRoleName() == _firstName) add(_cfg.topPrize);
    // Starts at 2 because floor 1 is not climbed to. A highest floor of 4 brings the prizes of 2,
    // 3 and 4, and the size of the list caps it.
    for (int floor = 2; floor <= std::min(result.maxFloor, int(_cfg.risePrize.size())); ++floor)
        add(of(_cfg.risePrize, floor));
    for (const auto& step : _cfg.scorePrize)
        if (step.score < result.score) add(step.prize);
    // The treasure is added once, however many chests he has.
    if (result.chest > 0) add(_cfg.treasurePrize);
    // Ranks 1 to 3 have rows of their own and later ones share the fourth: rank 17 takes row 4. A
    // score of 0 goes there too, whatever the rank says.
    add(of(_cfg.scoreRankPrize, result.score == 0 ? Others : std::min(result.rank, Others)));
    return GameUtil::mergeItems(all);
}

void PVPTowerCopyUI::onResult(const GCHuaShanResultNotify& result) {
    CopyOverData::Click shop{.txt = L("copy_new_lilianduihuan"),
                             .func = {this, [] { the<ModuleManager>().open(ShopData{.openPage = HonourShop}); }}};
    the<ModuleManager>().open(
        CopyOverData{.funcName = "createPanel6",
                     .stateName = "word/juezhanhuashan_zi_zhanchangjiesuan.png",
                     .rightClick = CopyOverData::Click{.img = "word/fubentongguan_zi_queding.png"},
                     .otherClick = std::move(shop),
                     .leftTime = ResultTime,
                     .closeFunc = {this, [] { the<CopyManager>().leave(); }}, // unless he is out already
                     .itemList = rewards(result),
                     .rank = result.rank,
                     .score = result.score,
                     .floor = result.maxFloor});
}

void PVPTowerCopyUI::askToLeave() {
    // Any answer but YES keeps him in the tower. On YES he is sent to the main world and the time
    // is noted in CopyManager, in seconds.
    auto leave = [](AlertMode answer) {
        if (answer != AlertMode::YES) return;
        the<EventManager>().dispatchEvent(EventName::MAP_ENTER_WORLD, EnterWorldEvent{.worldId = ENUM::COPY_ID::MAIN});
        the<CopyManager>().setLeavePVPTowerSceneTime(GameUtil::getTimerS());
    };
    the<AlertManager>().showAlert({.alertType = "level_scene_comfirm_alert",
                                   .content = L("copy_new_tuichuhuashan"),
                                   .finishHandler = {this, leave},
                                   .yesLabel = L("escort_querenlikai")});
}

} // namespace
ZK_CLASS(PVPTowerCopyUI)
} // namespace zk
