/*
 * Plays a boss fight on numbers kept by the client. Tutorial events bring fighters in, take them
 * away, kill the boss or lead to the exit. Once fighters have been taken away, a timer ticks each
 * second, raising the player's share of the hurt and lowering the boss's life until it reaches its
 * floor or the kill event arrives. Each change goes through updatePanel, which rebuilds the
 * ranking and hands the whole state to the info page.
 */
#include "base/Format.h"
#include "core/ClassRegistry.h"
#include "core/Language.h"
#include "events/Guide.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/CopyModule/ui/BossPanel.h"
#include "state/player/RoleManager.h"
#include "state/world/HangupManager.h"

#include <algorithm>

namespace zk {
namespace {

constexpr std::string_view Timer = "FlaseFamBossCopyUI.updateHeroPos";
constexpr double FirstLife = .85, Step = .02, MostHurt = .85, NearMost = .15;
constexpr double LastLife = .01; // until it has really fallen

std::string share(double rate) { return format("%.1f", rate * 100); }

// A boss of the secret realm in the tutorial. The client makes up the whole fight: the tutorial sends others into it,
// and from then on the boss grows weaker every second.
class FlaseFamBossCopyUI : public BossPanel {
public:
    void dispose() override {
        if (!isDisposed()) {
            // The timer calls back into this object, so it has to go before the panel does.
            the<SchedulerCaller>().removeCaller(Timer);
            closePage(_infoPage);
        }
        BossPanel::dispose();
    }

protected:
    void initUI() override {
        readBosses<Boss6Config>();
        showTabs("gerenpaihang", {this, [this](const std::string& tab) {
                                      _curSelect = tab;
                                      updatePanel();
                                  }});
        _infoPage = makePage<WorldBossInfoPage>(
            WorldBossInfoData{.btnName = L("copy_new_qitashouling"),
                              .showShieldGiftFunc = {this, [] { the<TipsWordManager>().showWord("当前没有其他首领"); }},
                              .showHelpInfoFunc = {this, [this] { showHelp("copyRuleBOSS2Rule"); }},
                              .findBossFunc = {this, [] { the<HangupManager>().setHangup(true); }}},
            {0, -TitleHeight});
        showExit();
    }
    void doLoad(const Data&) override { updatePanel(); }
    void registerAll(bool isRegister) override {
        addEvent(EventName::GUIDE_ADD_MACHINE_EVENT, &FlaseFamBossCopyUI::onAddMachineEvent, isRegister);
        addEvent(EventName::GUIDE_REMOVE_MACHINE_EVENT, &FlaseFamBossCopyUI::onRemoveMachineEvent, isRegister);
        addEvent(EventName::GUIDE_FALSEFAMCOPY_KILL_BOSS, &FlaseFamBossCopyUI::onKillBossEvent, isRegister);
        addEvent(EventName::GUIDE_EXIT_FAM_BOSS, &FlaseFamBossCopyUI::onClickExit, isRegister);
    }

private:
    void onAddMachineEvent(const GuideFightersEvent& fighters) {
        _machineList = fighters.machineList;
        updatePanel();
    }
    void onRemoveMachineEvent(const GuideFightersGoneEvent& gone) {
        std::erase_if(_machineList, [&](const GuideFighter& fighter) {
            // Fighters are matched by name alone, so one name in the list drops every fighter that
            // bears it.
            return std::ranges::find(gone.removeNameList, fighter.name) != gone.removeNameList.end();
        });
        updatePanel();
        the<SchedulerCaller>().addCaller(Timer, {this, &FlaseFamBossCopyUI::updateFalseDataAndUI}, 0, 1);
    }
    void onKillBossEvent() {
        the<SchedulerCaller>().removeCaller(Timer);
        _hpRate = 0;
        _hurt = _myHurtRate = MostHurt;
        updatePanel();
    }
    void onClickExit() { findExitPos(); }

    void updateFalseDataAndUI() {
        // The share grows by .02 a tick, from 0 to .02, .04 and so on. Once it is within .15 of
        // the top, at about .70, it jumps straight to .85. The guild's share and the total follow
        // the player's.
        _hurt = _gangHurtRate = _myHurtRate = _myHurtRate + NearMost > MostHurt ? MostHurt : _myHurtRate + Step;
        _hpRate = std::max(LastLife, _hpRate - Step);
        updatePanel();
        // The exact comparison holds because std::max returns LastLife itself once the life would
        // drop below it. From .85 in steps of .02 that takes about 42 ticks.
        if (_hpRate == LastLife) the<SchedulerCaller>().removeCaller(Timer);
    }

    std::vector<HurtRank> ranking() const {
        const PlayerRecord* human = the<RoleManager>().getHumanData();
        if (!human) return {};
        // The guild tab has one row, the player's own guild, or none if he has no guild. Another
        // tab value falls through to the fighters.
        if (_curSelect == "Gang") {
            if (human->getGangName().empty()) return {};
            return {{1, human->getGangName(), share(_gangHurtRate)}};
        }
        // Works on a copy, so that the player is not added to _machineList again at each redraw.
        // Hurt is in percent here: a share of .5 goes in as 50, is divided by 100 below and comes
        // out of share as 50.0.
        std::vector<GuideFighter> fighters = _machineList;
        fighters.insert(fighters.begin(), {human->getRoleName(), _myHurtRate * 100});
        // The player was inserted first and the sort is stable, so he stands ahead of a fighter
        // with equal hurt.
        std::ranges::stable_sort(fighters, std::greater(), &GuideFighter::hurt);
        std::vector<HurtRank> ranks;
        for (const GuideFighter& fighter : fighters)
            ranks.push_back({int(ranks.size()) + 1, fighter.name, share(fighter.hurt / 100)});
        return ranks;
    }
    void updatePanel() {
        _infoPage->updatePage(
            {.hpValue = _hpRate * 100, .hurtValue = _hurt * 100, .rankList = ranking(), .noHongBao = true});
    }

    Ref<WorldBossInfoPage> _infoPage;
    std::vector<GuideFighter> _machineList; // others, as the tutorial tells them
    std::string _curSelect = "Single";
    // Shares, 0 to 1
    double _hpRate = FirstLife, _hurt = 0, _myHurtRate = 0, _gangHurtRate = 0;
};

} // namespace
ZK_CLASS(FlaseFamBossCopyUI)
} // namespace zk
