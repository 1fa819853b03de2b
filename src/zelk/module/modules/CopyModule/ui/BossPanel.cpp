/*
 * Gives boss panels their common parts: walks to bosses and the exit, gift popups, warnings of
 * fatigue, a help page, and a title or two tabs above the panel. Gifts take part only in panels
 * that call registerGifts, and disposal closes their popups accordingly. The references to the
 * gift and help pages serve as marks that these are open, so a second request opens nothing.
 */
#include "module/modules/CopyModule/ui/BossPanel.h"

#include "base/Format.h"
#include "core/Language.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "loaddata/Boss.h"
#include "module/ModuleManager.h"
#include "module/common/window/HelpInfoPage.h"
#include "module/manager/AlertManager.h"
#include "module/util/Palette.h"
#include "state/copy/CopyManager.h"
#include "state/player/RoleManager.h"
#include "state/world/WorldCfgManager.h"
#include "tables/Monster.h"
#include "tables/World.h"

namespace zk {
namespace {

constexpr double NearlyFull = .9;
constexpr Point GiftPlace{420, -130}, HelpPlace{260, -240}; // beside the panel
constexpr Size Tab{126, 34};

void tell(std::string_view type, std::string_view textKey) {
    the<AlertManager>().showAlert({.alertType = type, .content = L(textKey), .mode = AlertMode::OK});
}

} // namespace

void BossPanel::dispose() {
    if (!isDisposed()) {
        closePage(_gangGiftPage);
        closePage(_helpInfoPage);
        // Popups opened through ModuleManager aren't children of the panel and have to be closed
        // by key. A panel for which keepsPackets holds leaves the packets open after it is gone.
        if (_hasGifts) the<ModuleManager>().close(BossShieldGiftData::key);
        if (_hasGifts && !keepsPackets()) the<ModuleManager>().close(BossGangGiftData::key);
        the<CopyManager>().setExitBtnState(false);
    }
    CopyInfoUI::dispose();
}

void BossPanel::expand(bool isExpand) {
    // The page lies beside the panel and would be left hanging there once that is folded.
    if (!isExpand) closePage(_gangGiftPage);
    CopyInfoUI::expand(isExpand);
}

// ---- places and ways

std::map<std::uint32_t, MapPos> BossPanel::placesOfBosses() {
    std::map<std::uint32_t, MapPos> places;
    // Takes the first place of each monster in the scene's first group. A scene without places
    // gives an empty map.
    const WorldConfig* scene = the<WorldCfgManager>().getWorldCfg(the<RoleManager>().getSceneId());
    if (!scene || scene->monsterpos.empty()) return places;
    for (const auto& [id, all] : scene->monsterpos.front())
        if (!all.empty()) places[id] = all.front();
    return places;
}

// Null for an unknown boss; otherwise the pointer is good only while its entry stays in the map.
const BossPanel::Boss* BossPanel::boss(std::uint32_t bossId) const {
    auto found = _bosses.find(bossId);
    return found == _bosses.end() ? nullptr : &found->second;
}

void BossPanel::showExit() { the<CopyManager>().setExitBtnState(true, "", {this, &BossPanel::findExitPos}); }

void BossPanel::findBoss(std::uint32_t bossId) {
    const Boss* to = boss(bossId);
    if (!to) return;
    const MonsterConfig* monster = the<CopyManager>().getMonsterCfg(bossId);
    // A boss with a place but no entry among the monsters can still be walked to, just without a
    // name.
    _walk.toBoss(bossId, to->at, monster ? monster->name : "");
}

// ---- gifts

void BossPanel::registerGifts(bool isRegister) {
    // Set when unregistering too, so that disposal still closes the popups afterwards.
    _hasGifts = true;
    registerCmd(&BossPanel::onGetGangGiftRsp, isRegister);
    registerCmd(&BossPanel::onGangGiftNofity, isRegister);
    registerCmd(&BossPanel::onShieldGiftNofity, isRegister);
}

void BossPanel::onGetGangGiftRsp(const GCGetBossGangGiftRsp& pool) {
    if (_gangGiftPage) return;
    _gangGiftPage = makePage<WorldBossGangGiftPage>(
        WorldBossGangGiftData{pool.playerName, pool.num, pool.gangName, {this, [this] { closePage(_gangGiftPage); }}},
        GiftPlace);
}

void BossPanel::onGangGiftNofity(const GCBossGangGiftNofity& packets) {
    the<ModuleManager>().open(BossGangGiftData{
        .bossId = packets.monsterId, .name = packets.name, .num = packets.num, .count = packets.count, .leftTime = 60});
}

// Each one starts the popup anew.
void BossPanel::onShieldGiftNofity(const GCBossShieldGiftNotify& shield) {
    the<ModuleManager>().close(BossShieldGiftData::key);
    // The gift's id comes from the boss at which the player stands. If he stands at none, the
    // former popup is closed and no new one follows.
    if (const Boss* from = standsAt())
        the<ModuleManager>().open(
            BossShieldGiftData{.bossId = shield.monsterId, .shieldGiftId = from->shieldGiftId, .leftTime = 10});
}

// ---- fatigue and help

void BossPanel::onPiLaoManNotify(const GCBossFatigueCdNotify&) {
    tell("world_boss_pilaoduman_tishi", "copy_tips_pilaoduda100");
}

void BossPanel::warnOfFatigue(std::int64_t value, int most) {
    // A maximum of 0 would be a division by zero. The cast keeps the fraction, as whole numbers
    // would give 0 for 89 of 100. That value stays quiet, while 90 of 100 warns.
    if (_isWarned || most <= 0 || double(value) / most < NearlyFull) return;
    // One warning is enough: later values, even a full one, are then passed over.
    _isWarned = true;
    tell("world_boss_pilaodu_tishi", value < most ? "copy_tips_pilaoduda90" : "copy_tips_pilaoduda100");
}

void BossPanel::showHelp(std::string_view textKey) {
    if (_helpInfoPage) return;
    _helpInfoPage = makePage<HelpInfoPage>(
        HelpInfoPageData{.infoList = {L(textKey)}, .closeFunc = {this, [this] { closePage(_helpInfoPage); }}},
        HelpPlace);
    _helpInfoPage->setLocalZOrder(2);
}

std::vector<HurtRank> BossPanel::ranks(const std::vector<HurtRow>& hurts, bool knowsTeams) {
    std::vector<HurtRank> ranks;
    // Rows are taken in the order given, so the rank is the place in the list, from 1. A hurt of
    // .1234 becomes 12.3. An id below 2 to the power of 32 has nothing in its upper half and is
    // marked as a team: 77 is one, 4294967296 isn't. The mark is set only if the caller says that
    // the list knows teams.
    for (const HurtRow& row : hurts)
        ranks.push_back({.rank = int(ranks.size()) + 1,
                         .name = row.playerName,
                         .hurt = format("%.1f", row.hurt * 100),
                         .isTeam = knowsTeams && std::strtoull(row.playerId.c_str(), nullptr, 10) >> 32 == 0});
    return ranks;
}

// ---- above the page

void BossPanel::showTitle(std::string_view text) {
    // Title and tabs share one field, so showing either takes the place of the other.
    if (_title) _title->remove();
    _title = _root->add<Sprite9>("image/shijieboss_heitiao.png", Size{PanelWidth, Tab.height})->anchor(0, 1);
    _title->add<Label>(text, 18.f, Palette::COLOR_Q_9)
        ->outline({20, 30, 38, 255})
        ->anchor(.5f, .5f)
        ->pos(PanelWidth / 2, Tab.height / 2);
}

void BossPanel::showTabs(std::string_view firstWord, Callback<void(const std::string&)> onTab) {
    if (_title) _title->remove();
    _title = _root->add<Node>();
    _firstWord = firstWord;
    // Centres of the tabs: the first lies at 126 / 2 + 2 = 65, the second 130 further at 195.
    float x = Tab.width / 2 + 2;
    for (const char* name : {"Single", "Gang"}) {
        constexpr std::string_view Chosen = "#main2plist/cm_but_duiwu_pressed.png";
        auto* tab = _title->add<Button>(ButtonImages{"image/shijieboss_heitiao.png", Chosen, Chosen});
        // The callback is captured by copy, since taps come long after this function has returned.
        // The tab is switched before the panel hears of it.
        tab->size(Tab)->name(name)->pos(x, -Tab.height / 2)->onTap({this, [=, this] {
                                                                        selectTab(name);
                                                                        onTab(name);
                                                                    }});
        x += Tab.width + 4;
    }
    // Marks the first tab without calling onTab, so the panel has to fill its first list itself.
    selectTab("Single");
}

// The chosen one takes no taps.
void BossPanel::selectTab(const std::string& name) {
    // Both words change their picture with the choice: the names end in 1.png while Gang is chosen
    // and in .png otherwise.
    std::string end = name == "Gang" ? "1.png" : ".png";
    _title->child<Button>("Single")->enabled(name != "Single")->face("word/feishengshouling_zi_" + _firstWord + end);
    _title->child<Button>("Gang")->enabled(name != "Gang")->face("word/feishengshouling_zi_xianmengpaihang" + end);
}

} // namespace zk
