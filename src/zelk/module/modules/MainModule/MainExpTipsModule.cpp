/*
 * Turns gains of experience into rising numbers. Two messages feed one queue: a monster's death
 * tells its own amount, a player update the difference from the last known value, unless the death
 * has told it already. A timer takes the words out one by one and ends when none is left.
 */
#include "module/modules/MainModule/MainExpTipsModule.h"

#include "base/Numbers.h"
#include "engine/Action.h"
#include "engine/DigitText.h"
#include "engine/Scene.h"
#include "loaddata/Main.h"
#include "module/LayerManager.h"
#include "module/ModuleManager.h"
#include "state/player/RoleManager.h"
#include "tables/Role.h"

namespace zk {

ZK_MODULE(MainExpTipsModule)

namespace {

constexpr std::string_view Timer = "MainExpTipsModule.onTiming";
constexpr double Interval = .43;
// Further words are dropped while so many wait, so a flood of gains doesn't go on rising long
// after it.
constexpr std::size_t MostWaiting = 11;
constexpr float AboveTalk = 250;

} // namespace

void MainExpTipsModule::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    registerCmd(&MainExpTipsModule::onPlayerData, isRegister);
    registerCmd(&MainExpTipsModule::onMonsterDead, isRegister);
}

void MainExpTipsModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    // Without these starting values the first update would show all the experience he has as a
    // gain.
    _oldExpValue = the<RoleManager>().getProp(RoleProp::exp);
    _oldLevel = the<RoleManager>().getLevel();
}

void MainExpTipsModule::dispose() {
    the<SchedulerCaller>().removeCaller(Timer);
    UIModule::dispose();
}

// What a monster gives is told when it dies, with the bonus. Where he hunts, it comes as a prize of the hunt.
void MainExpTipsModule::onPlayerData(const GCPlayerDataUpdata& update) {
    auto value = RoleManager::valueIn(update, RoleProp::exp);
    if (!value) return;
    std::int64_t gain = gainTo(*value);
    // The exchange stands first so that every update with experience clears the mark, whatever its
    // reason. Otherwise an old kill could swallow a later prize.
    bool isTold = std::exchange(_isKillTold, false) && update.reason == PLAY_CHARGE_NOTIFY_REASON::guaJiPrize;
    if (gain > 0 && !isTold && update.reason != PLAY_CHARGE_NOTIFY_REASON::killMonster)
        showExpWord("e+" + std::to_string(gain));
}

// Each level begins at 0 again: what the ones before it took belongs to the gain.
std::int64_t MainExpTipsModule::gainTo(std::int64_t exp) {
    const auto& role = the<RoleManager>();
    // From 80 at level 10, which takes 100, to 30 at level 11: 30 - 80 = -50, and the loop adds
    // 100, which makes 50.
    std::int64_t gain = subClamped(exp, std::exchange(_oldExpValue, exp));
    for (int level = std::exchange(_oldLevel, role.getLevel()); level < _oldLevel; ++level) {
        const PlayerExpConfig* taken = role.getPlayerExpCfg(level);
        // Without the level's entry the sum stays too low; if it isn't above 0, nothing is shown.
        if (!taken) break;
        gain = addClamped(gain, taken->expMax);
    }
    return gain;
}

void MainExpTipsModule::onMonsterDead(const GCMonsterDeadNotify& notify) {
    if (notify.exp <= 0) return;
    _isKillTold = true;
    std::string bonus = notify.expPercentage > 0 ? "(+" + std::to_string(notify.expPercentage) + "%)" : "";
    showExpWord("e+" + std::to_string(notify.exp) + bonus);
}

void MainExpTipsModule::showExpWord(std::string text) {
    if (_toShowWords.size() >= MostWaiting) return;
    _toShowWords.push_back(std::move(text));
    // While the timer runs, the word waits for its turn. Otherwise it is shown at once and the
    // timer spaces out the next ones.
    if (the<SchedulerCaller>().hasCaller(Timer)) return;
    the<SchedulerCaller>().addCaller(Timer, {this, &MainExpTipsModule::onTiming}, 0, Interval);
    onTiming();
}

void MainExpTipsModule::onTiming() {
    if (_toShowWords.empty()) return the<SchedulerCaller>().removeCaller(Timer);
    Size screen = the<Scene>().size();
    bool isTalking = the<ModuleManager>().isOpen(TaskTalkData::key); // whose words he is to read
    // The word hangs on the main layer, not on this module, and removes itself at the end of its
    // way.
    auto* word = the<LayerManager>()
                     .getLayer(LAYER::MAIN_LAYER)
                     ->add<DigitText>(_toShowWords.front(), NumCol::ADDEXP, -4.f)
                     ->z(100000)
                     ->pos(screen.width / 2 + 150, isTalking ? AboveTalk : screen.height * .15f);
    _toShowWords.pop_front();
    word->run(sequence({together({fadeOut(2), moveBy(2, {0, 120})}), removeSelf()}));
}

} // namespace zk
