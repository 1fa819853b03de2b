/*
 * Builds the strip once and then refreshes each part by its own trigger: the clock by a timer that
 * sets itself again, the battery once a minute, the network picture and the widths by events. A
 * change of experience either steps the bar at once or first sends a picture flying from the hero
 * to the bar. Both ways end in updateExpBar, whose fast timer moves the bar until it equals
 * target().
 */
#include "module/modules/MainModule/MainPhoneInfoModule.h"

#include "base/Format.h"
#include "base/Numbers.h"
#include "core/Date.h"
#include "device/SysUtils.h"
#include "engine/Action.h"
#include "engine/Label.h"
#include "engine/ProgressBar.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "events/Net.h"
#include "module/LayerManager.h"
#include "module/common/ZelkUtil.h"
#include "state/copy/CopyManager.h"
#include "state/player/RoleManager.h"
#include "state/world/WorldManager.h"

#include <cmath>
#include <numbers>

namespace zk {

ZK_MODULE(MainPhoneInfoModule)

namespace {

constexpr std::string_view ClockTimer = "MainPhoneInfoModule:showPhoneTime",
                           BatteryTimer = "MainPhoneInfoModule:updateBattery",
                           ExpTimer = "MainPhoneInfoModule.updateExpBarPercent";
// The bar begins at BarLeft and ends 10 before the right edge: on a screen 1136 wide it is 1136 -
// 161 - 10 = 965 long.
constexpr float StripHeight = 16, BarLeft = 161, BarHeight = 8;
constexpr float LargeGain = .05f; // of what the level takes

} // namespace

void MainPhoneInfoModule::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    addEvent(EventName::ROLE_EXP_CHANGE_EVENT, &MainPhoneInfoModule::updateExp, isRegister);
    addEvent(EventName::NET_STATUS_CHANGE, &MainPhoneInfoModule::updateNetState, isRegister);
    addEvent(EventName::NET_RECONNECT_SUCCESS, &MainPhoneInfoModule::updateNetState, isRegister);
    addEvent(EventName::SCREEN_RESIZED, &MainPhoneInfoModule::stretch, isRegister);
    // While the listener was off, a change of the screen size went unheard, so the widths are set
    // again. Before build there is no strip yet.
    if (isRegister && _strip) stretch();
}

// Repeats the width formulas of build; the two must be changed together.
void MainPhoneInfoModule::stretch() {
    float width = the<Scene>().size().width;
    _strip->size(width + 5, StripHeight);
    _exp->size(width - BarLeft - 10, BarHeight);
}

void MainPhoneInfoModule::build() {
    Point centre = the<Scene>().centre();
    float width = the<Scene>().size().width, middle = StripHeight / 2;
    // The shift by minus the centre brings the strip's origin to the lower left corner of the
    // screen, and the places below count from there.
    auto* strip = _root->add<Node>()->pos(-centre.x, -centre.y)->pin(0, 0);
    _strip =
        strip->add<Sprite9>("#main2plist/zhujiemian_jingyantiaodi.png", Size{width + 5, StripHeight})->anchor(0, 0);
    _clock = strip->add<Label>("00:00", 13.f, Color{230, 240, 245, 255})->anchor(1, .5f)->pos(46, middle);
    strip->add<Sprite9>("#main2plist/zhujiemian_dianchicao.png", Size{36, 12})->anchor(0, .5f)->pos(54, middle);
    _battery = strip->add<Sprite9>("#main2plist/zhujiemian_dianchi.png", Size{32, 8})->anchor(0, .5f)->pos(56, middle);
    _net = strip->add<Sprite>("#main2plist/zhujiemian_wifi.png")->anchor(1, .5f)->scale(.7f)->pos(114, middle);
    _exp = strip->add<ProgressBar>("#main2plist/zhujiemian_jingyantiao.png", Size{width - BarLeft - 10, BarHeight})
               ->anchor(0, .5f)
               ->pos(BarLeft, middle);
    // The bar starts at its value without climbing. It must exist by now, since target() may fall
    // back on what it shows.
    _exp->percent(target());
    showPhoneTime();
    updateBattery();
    updateNetState();
    the<SchedulerCaller>().addCaller(BatteryTimer, {this, &MainPhoneInfoModule::updateBattery}, 0, 60);
}

// These timers belong to what build has made, so they last until dispose and not just until an
// unload.
void MainPhoneInfoModule::dispose() {
    for (std::string_view timer : {ClockTimer, BatteryTimer, ExpTimer}) the<SchedulerCaller>().removeCaller(timer);
    UIModule::dispose();
}

// Runs once and sets itself again for the rest of the minute: at 10:15:42 it waits 18 seconds, so
// the next call falls on the change to 10:16.
void MainPhoneInfoModule::showPhoneTime() {
    Date now;
    _clock->text(format("%02d:%02d", now.getHour(), now.getMinute()));
    the<SchedulerCaller>().addCaller(ClockTimer, {this, &MainPhoneInfoModule::showPhoneTime}, 1, 60 - now.getSeconds());
}

// The battery is anchored at its left end, so it shrinks towards the left; a charge of 50 gives
// half the width.
void MainPhoneInfoModule::updateBattery() { _battery->scaleX(float(the<SysUtils>().getBattery()) / 100); }

// Every state other than "wifi" and "unknown" gets the mobile picture; "unknown" hides the sign
// and leaves its picture as it was.
void MainPhoneInfoModule::updateNetState() {
    std::string state = the<SysUtils>().getNetState();
    _net->visible(state != "unknown");
    if (state != "unknown")
        _net->picture(state == "wifi" ? "#main2plist/zhujiemian_wifi.png" : "#main2plist/zhujiemian_g.png");
}

// ---- experience

float MainPhoneInfoModule::target() const {
    // Gives a whole percent, because the division is one of integers: 350 of 1200 is 35000 / 1200
    // = 29. stepExpBar compares for equality and relies on that. Without a positive maximum it
    // returns what the bar shows, so that the stepping ends at once.
    const auto& role = the<RoleManager>();
    std::int64_t most = role.getProp(RoleProp::expMax);
    return most > 0 ? float(std::clamp<std::int64_t>(mulClamped(role.getProp(RoleProp::exp), 100) / most, 0, 100))
                    : _exp->percent();
}

// The size of the change counts, not its direction, so a fall from nearly full to nearly nothing
// is large too. With 2000 needed for the level, changes above about 100 take the flight, and in
// the gang scene every change does.
void MainPhoneInfoModule::updateExp(const RoleValueEvent& event) {
    double most = double(the<RoleManager>().getProp(RoleProp::expMax)),
           gain = std::abs(double(event.newValue) - double(event.oldValue));
    if (gain > most * LargeGain || the<CopyManager>().getCopyType() == CopyDef::GangScene) expAddToBar();
    else updateExpBar();
}

// The timer has no end of its own; stepExpBar removes it. As the target is read afresh at each
// step, experience that arrives meanwhile is included.
void MainPhoneInfoModule::updateExpBar() {
    the<SchedulerCaller>().addCaller(ExpTimer, {this, &MainPhoneInfoModule::stepExpBar}, 0, .01);
}

// It only ever climbs: to a lower value it goes through the end.
void MainPhoneInfoModule::stepExpBar() {
    // From 97 to 3 the bar shows 98, 99, 0, 1, 2 and 3. Rounding down first keeps it on whole
    // numbers, without which it could miss the target. With a target of 100 it goes from 99 to 100
    // and stops there.
    float now = _exp->percent(), to = target();
    if (now == to) return the<SchedulerCaller>().removeCaller(ExpTimer);
    float next = std::floor(now) + 1;
    _exp->percent(next >= 100 && to < 100 ? 0 : std::min(next, 100.f));
}

void MainPhoneInfoModule::expAddToBar() {
    const Hero* hero = the<WorldManager>().getHero();
    // Without a hero there is no place to fly from, so the bar just moves.
    if (!hero) return updateExpBar();
    auto& layers = the<LayerManager>();
    // The flight ends where the filled part ends: a bar 965 wide at 40 percent gives 161 + 386 =
    // 547.
    Point from = layers.getLayer(LAYER::OBJECT_LAYER)->toScreen(hero->getPosition()),
          to{BarLeft + _exp->width() * _exp->percent() / 100, 7};
    auto* drop = layers.getLayer(LAYER::ALERT_LAYER)->add<Sprite>("image/expAddToBar.png")->anchor(.5f, 0)->pos(from);
    // Leans the picture by its sideways distance to the goal; straight above it the angle is 0.
    drop->rotation(-float(std::atan2(to.x - from.x, from.y) * 180 / std::numbers::pi));
    drop->run(sequence({moveTo(.5f, {to.x, to.y - 10}),
                        call({this,
                              [this, to] {
                                  // The bar begins to climb when this movie has ended, so the
                                  // experience seems to arrive first.
                                  ZelkUtil::playMovie({.movieName = 0x93100008,
                                                       .parent = the<LayerManager>().getLayer(LAYER::ALERT_LAYER),
                                                       .x = to.x,
                                                       .y = to.y,
                                                       .completeFunc = {this, &MainPhoneInfoModule::updateExpBar},
                                                       .playEndRemove = true});
                              }}),
                        removeSelf()}));
}

} // namespace zk
