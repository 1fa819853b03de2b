#include "module/modules/TipsModule/RolePowerUpTipsModue.h"

#include "base/Numbers.h"
#include "engine/Action.h"
#include "engine/Clip.h"
#include "engine/Scene.h"
#include "events/Module.h"
#include "events/Role.h"
#include "module/manager/Busy.h"
#include "module/util/GameUtil.h"

#include <random>

namespace zk {

ZK_MODULE(RolePowerUpTipsModue)

namespace {

constexpr std::string_view RollTimer = "RolePowerUpTipsModue.starAnimation", HoldTimer = "RolePowerUpTipsModue2",
                           CloseTimer = "RolePowerUpTipsModue3";
constexpr float CentreX = -20, Bottom = 237; // from the middle of the screen's bottom edge
constexpr float DigitHeight = 38, FirstDigit = 30, DigitPitch = 24, Margin = 40, Gap = 10;
constexpr float RollStep = 10;
constexpr double TickTime = .01, InitTime = .3, InterTime = .1, RollTime = .05; // the last two for each digit
constexpr float SettleTime = .15f, FadeTime = .8f;
constexpr double HoldSeconds = 1, CloseSeconds = 1.1;

std::string pictureOf(char sign) { return std::string("#num2plist/zhujiemian_jiazhanli_") + sign + ".png"; }

char randomDigit() {
    static std::minstd_rand random;
    return char('1' + random() % 9);
}

} // namespace

void RolePowerUpTipsModue::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    addEvent(EventName::ROLE_POWER_UPTOSHOW, &RolePowerUpTipsModue::getNewPower, isRegister);
    addEvent(EventName::MODULABLE_LOADED, &RolePowerUpTipsModue::onScreen, isRegister);
}

void RolePowerUpTipsModue::build() {
    _strip = _root->add<Sprite9>("#main2plist/zhujiemian_zhanlidi.png")->cascadeOpacity(true);
    auto* name = _strip->add<Sprite>("#common2plist/tongyong_zi_zhandouli.png")->anchor(0, .5f);
    name->pos(Margin, DigitHeight / 2);
    _window = _strip->add<ClipNode>(Size{0, DigitHeight})->anchor(0, .5f)->cascadeOpacity(true);
    _window->pos(Margin + name->width() + Gap, DigitHeight / 2);
    _line = _window->add<Node>()->pos(0, DigitHeight / 2)->cascadeOpacity(true);
    _line->add<Sprite>(pictureOf('+'))->anchor(0, .5f);
}

void RolePowerUpTipsModue::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    _root->pos(the<Scene>().size().width / 2 + CentreX, Bottom)->pin(.5f, 0);
    show(loadData.as<PowerUpData>());
}

void RolePowerUpTipsModue::doUnLoad(const Data& loadData) {
    removeTimers();
    _moveNumTime = 0;
    UIModule::doUnLoad(loadData);
}

void RolePowerUpTipsModue::dispose() {
    removeTimers();
    UIModule::dispose();
}

void RolePowerUpTipsModue::removeTimers() {
    for (std::string_view timer : {RollTimer, HoldTimer, CloseTimer}) the<SchedulerCaller>().removeCaller(timer);
}

// It has risen again: the strip stays, and tells the latest gain.
void RolePowerUpTipsModue::getNewPower(const PowerUpData& data) {
    removeTimers();
    show(data);
}

// It would lie over the buttons of a result, and waits until that has closed.
void RolePowerUpTipsModue::onScreen(const std::string&) {
    if (showsResult()) getNewPower(PowerUpData(_shown));
}

void RolePowerUpTipsModue::show(const PowerUpData& data) {
    _shown = data;
    _strip->stopActions();
    _strip->opacity(255);
    updateNumTextList(subClamped(data.newPower, data.oldPower));
    starAnimation();
}

void RolePowerUpTipsModue::updateNumTextList(std::int64_t gain) {
    _numText = std::to_string(gain);
    auto addDigit = [this] { return _line->add<Sprite>(); };
    while (_digits.size() < _numText.size()) _digits.push_back({{addDigit(), addDigit()}, addDigit()});
    float width = FirstDigit + DigitPitch * float(_numText.size());
    _window->size(width, DigitHeight);
    _strip->size(_window->x() + width + Margin, DigitHeight);
    // What rolls already goes on from there.
    float start = _moveNumTime > 0 ? 0 : -DigitHeight / 2;
    for (std::size_t i = 0; i < _digits.size(); ++i) {
        Digit& digit = _digits[i];
        for (Sprite* sprite : {digit.rolling[0], digit.rolling[1], digit.settled}) {
            sprite->stopActions();
            sprite->visible(i < _numText.size())->pos(FirstDigit + DigitPitch * (float(i) + .5f), -DigitHeight);
        }
        digit.rolling[0]->y(start);
        digit.rolling[1]->y(start - DigitHeight);
        digit.isSettled = false;
    }
}

void RolePowerUpTipsModue::starAnimation() {
    _moveNumTime = GameUtil::getTimerS();
    the<SchedulerCaller>().addCaller(RollTimer, {this, &RolePowerUpTipsModue::scheduleAddPower}, 0, TickTime);
}

void RolePowerUpTipsModue::scheduleAddPower() {
    _root->visible(!showsResult());
    if (!_root->visible()) {
        _moveNumTime = GameUtil::getTimerS();
        return;
    }
    double time = GameUtil::getTimerS() - _moveNumTime;
    for (std::size_t i = 0; i < _numText.size(); ++i) updateDigit(int(i), time);
    if (time <= InitTime + InterTime * double(_numText.size())) return;
    the<SchedulerCaller>().removeCaller(RollTimer);
    the<SchedulerCaller>().addCaller(HoldTimer, {this, &RolePowerUpTipsModue::onClose}, 1, HoldSeconds);
}

void RolePowerUpTipsModue::updateDigit(int index, double time) {
    Digit& digit = _digits[std::size_t(index)];
    if (time >= InitTime + InterTime * (index + 1)) {
        if (std::exchange(digit.isSettled, true)) return;
        for (Sprite* sprite : digit.rolling) sprite->visible(false);
        digit.settled->picture(pictureOf(_numText[std::size_t(index)]));
        digit.settled->run(moveYTo(SettleTime, 0)->ease("out"));
    } else if (time > RollTime * (index + 1)) {
        for (Sprite* sprite : digit.rolling) {
            if (sprite->y() <= DigitHeight) sprite->move(0, RollStep);
            else sprite->picture(pictureOf(randomDigit()))->y(-DigitHeight);
        }
    }
}

void RolePowerUpTipsModue::onClose() {
    _strip->run(fadeOut(FadeTime));
    the<SchedulerCaller>().addCaller(CloseTimer, {this, &RolePowerUpTipsModue::closeSelf}, 1, CloseSeconds);
}

} // namespace zk
