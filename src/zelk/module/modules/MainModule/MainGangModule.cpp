/*
 * Shows in the side box how long an activity of the guild still runs and, for one kind, a count of
 * monsters. showPanel reads the activity, chooses the lines and starts the timer; showTime then
 * reads the rest anew each time until none is left. Messages begin it again or bring a new count,
 * and events of the side box fold the panel or hide it.
 */
#include "module/modules/MainModule/MainGangModule.h"

#include "core/Language.h"
#include "engine/Action.h"
#include "engine/RichText.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "module/util/Palette.h"
#include "state/people/GangManager.h"

namespace zk {

ZK_MODULE(MainGangModule)

namespace {

constexpr std::string_view Timer = "Gang_Main_Activity_Timer";
// FirstCount stands in the line until a message brings the real count.
constexpr int FirstCount = 2, CountedActivity = 4;
constexpr float FoldWay = 250, FromTop = 232; // below the head of the side box

} // namespace

void MainGangModule::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    addEvent(EventName::MAIN_MIN_MENU_EXPAND, &MainGangModule::onExpandEvent, isRegister);
    addEvent(EventName::MAIN_MIN_MENU_ITEM, &MainGangModule::onItem, isRegister);
    registerCmd(&MainGangModule::onStart, isRegister);
    registerCmd(&MainGangModule::onCopyInfo, isRegister);
}

void MainGangModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    _root->pos(0, the<Scene>().size().height - FromTop)->pin(0, 1);
    _panel = _root->add<Node>();
    _panel->add<Sprite>("#png2plist/zhujiemian_renwuditu.png")->anchor(0, 1)->pos(0, -20);
    _time = _panel->add<RichText>("", 18.f, Palette::COLOR_1)->anchor(0, .5f)->pos(20, -74);
    _kills = _panel->add<RichText>("", 18.f, Palette::COLOR_1)->anchor(0, .5f)->pos(20, -55)->visible(false);
    _isHidden = false;
    showPanel();
}

void MainGangModule::doUnLoad(const Data& loadData) {
    the<SchedulerCaller>().removeCaller(Timer);
    UIModule::doUnLoad(loadData);
}

void MainGangModule::showPanel() {
    auto activity = the<GangManager>().getActivityData();
    _memberCount = activity ? activity->cfg.memberCount : 0;
    _kills->visible(activity && activity->cfg.id == CountedActivity);
    // The time moves down to make room for the line of monsters above it.
    _time->y(_kills->visible() ? -95.f : -74.f);
    showMonsters(FirstCount);
    the<SchedulerCaller>().addCaller(Timer, {this, &MainGangModule::showTime}, 0, 1);
    showTime();
}

void MainGangModule::showTime() {
    auto activity = the<GangManager>().getActivityData();
    int left = activity ? activity->time : 0;
    // 125 seconds are shown as 2:05.
    if (left > 0) return void(_time->set(L("MainGang_jieShu", format("%d:%02d", left / 60, left % 60))));
    // Nothing is left to count; the next start message sets the timer up again through showPanel.
    the<SchedulerCaller>().removeCaller(Timer);
    _time->set(L("MainGang_yiJingJieShu"));
    _kills->visible(false);
}

void MainGangModule::showMonsters(int count) {
    // Counts are ignored while the line is hidden, so showPanel has to settle its visibility
    // first.
    if (_kills->visible()) _kills->set(L("MainGang_jiXiaGuiWu", count) + std::to_string(_memberCount));
}

void MainGangModule::onExpandEvent(bool wasHidden) {
    // The event tells the state before the change. One that doesn't fit the panel's own state is
    // ignored, so a repeated event doesn't turn it back.
    if (wasHidden != _isHidden) return;
    _isHidden = !wasHidden;
    _panel->run(moveTo(.2f, {_isHidden ? -FoldWay : 0, 0}));
}

void MainGangModule::onItem(const MinBoxItemEvent& event) {
    if (event.type == "MainGang") _root->visible(event.isShow);
}

} // namespace zk
