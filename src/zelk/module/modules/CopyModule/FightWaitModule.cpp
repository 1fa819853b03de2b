/*
 * Runs a countdown whose looks, timer and usual length come from a table, looked up by the
 * function name in the load data. Loading draws the first number and starts a timer that ticks
 * each second; a tick lowers the number, may tell the caller, and draws again or finishes. The
 * caller's callback may close this module or open it anew while it runs, so _opening is compared
 * before and after the call. Lives are drawn in one mode only and can be updated during the count.
 */
#include "module/modules/CopyModule/FightWaitModule.h"

#include "core/Language.h"
#include "engine/Action.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "module/LayerManager.h"
#include "module/common/GameUtilNodes.h"
#include "module/common/NodeUtil.h"
#include "protocol/GoldBattle.h"

#include <algorithm>
#include <array>

namespace zk {

ZK_MODULE(FightWaitModule)

namespace {

// Several modes share a timer name, so releaseInfoPage removes all three without asking which mode
// was running.
constexpr std::string_view StartTimer = "fight_wait_start_update", LeftTimer = "fight_wait_left_time_update",
                           WaitTimer = "fight_wait_time_update";
constexpr std::string_view Band = "image/fubentongguan_di.png";

constexpr float DigitGap = 30, FontScale = 1.5f, BesideTitle = 20;
constexpr int Lives = 5;
constexpr float HeartGap = 35, FirstHeartX = -20, OwnY = -35, OtherY = -85;

} // namespace

// What the countdowns differ in.
struct FightWaitModule::Mode {
    // Digits and Round build the number from one picture per digit, and Round also makes it pop up
    // and calls back on each tick. Font leaves the drawing to numToPic and sets the number beside
    // the title.
    enum Number { Digits, Round, Font };
    std::string_view funcName, timer;
    std::string_view backing{};
    Size backingSize{};
    std::string_view title{};
    Point titleAt{};
    Number number = Digits;
    std::string_view digits{}; // start of the pictures' names
    std::string_view behind = ".png";
    Point numberAt{}; // with a font: the side of the title, -1 left and 1 right
    int usualTime = 0;
    bool shield = true; // nothing behind it can be touched
    float y = 0;        // of everything
};

const FightWaitModule::Mode* FightWaitModule::findMode(std::string_view funcName) {
    static constexpr std::string_view Tequan = "#num2plist/tequan_";
    // The table is static because _mode keeps a pointer into it after the search. A new mode needs
    // a change of the array's size too.
    static const std::array<Mode, 7> modes{{
        {.funcName = "waitStart",
         .timer = StartTimer,
         .backing = Band,
         .backingSize = {700, 210},
         .title = "word/fubendating_zhandoukaishi.png",
         .titleAt = {0, 45},
         .digits = Tequan,
         .numberAt = {0, -35},
         .usualTime = 3},
        {.funcName = "waitStart3",
         .timer = StartTimer,
         .backing = "image/fubendating_daojishidi.png",
         .backingSize = {700, 210},
         .title = "word/fubentongguan_zi_kaishidaojishi.png",
         .titleAt = {0, 45},
         .digits = Tequan,
         .numberAt = {0, -35},
         .usualTime = 3},
        {.funcName = "waitStart2",
         .timer = StartTimer,
         .number = Mode::Round,
         .digits = "#num2plist/huihe_",
         .usualTime = 3},
        {.funcName = "leftTime",
         .timer = LeftTimer,
         .backing = Band,
         .backingSize = {700, 100},
         .title = "word/fubentongguan_zi_shengyushijian.png",
         .titleAt = {-40, 0},
         .digits = "#num2plist/fubentongguan_zi_",
         .numberAt = {90, 0},
         .usualTime = 9,
         .shield = false,
         .y = 130},
        {.funcName = "startCollect",
         .timer = WaitTimer,
         .backing = Band,
         .backingSize = {420, 60},
         .title = "word/tianjiangbaoxiang_zi_baoxiangshuaxin.png",
         .number = Mode::Font,
         .numberAt = {-1, 0},
         .shield = false,
         .y = 130},
        {.funcName = "leftTime2",
         .timer = WaitTimer,
         .backing = Band,
         .backingSize = {420, 60},
         .title = "word/zhujiemian_zi_jieshudaojishi.png",
         .number = Mode::Font,
         .numberAt = {1, 0},
         .shield = false,
         .y = 130},
        {.funcName = "waitRelive",
         .timer = WaitTimer,
         .backing = Band,
         .backingSize = {680, 270},
         .title = "word/kuafuzhenba_fuhuodaojishi.png",
         .titleAt = {0, 95},
         .digits = "word/fubentongguan_zi_",
         .behind = "a.png",
         .numberAt = {0, 30},
         .usualTime = 3},
    }};
    auto found = std::find_if(modes.begin(), modes.end(), [&](const Mode& mode) { return mode.funcName == funcName; });
    return found == modes.end() ? nullptr : &*found;
}

void FightWaitModule::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    registerCmd(&FightWaitModule::onLives, isRegister);
}

void FightWaitModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    // Counted up first, so that a tick still waiting for its callback to return can tell that this
    // is another opening.
    ++_opening;
    _data = loadData.as<FightWaitData>();
    _mode = findMode(_data.funcName);
    // An unknown name ends here, before anything is drawn or a timer is started.
    if (!_mode) return closeSelf();
    // A positive time from the caller goes before the usual one, except for waitRelive, which
    // always takes its own. So leftTime with 0 counts from 9, and waitRelive with 10 still counts
    // from 3.
    _left = _data.time > 0 && _data.funcName != "waitRelive" ? _data.time : _mode->usualTime;
    show(*_mode);
    Node* layer = the<LayerManager>().getLayer(_data.layer);
    if (!layer) layer = the<LayerManager>().getLayer(LAYER::FRAME_LAYER);
    layer->addChild(_root.get(), _data.zorder);
    // The first number is already on screen, so the first tick comes a second later. With nothing
    // to count no timer is started.
    if (_left > 0) the<SchedulerCaller>().addCaller(_mode->timer, {this, &FightWaitModule::onSecond}, 0, 1);
}

void FightWaitModule::releaseInfoPage() {
    for (std::string_view timer : {StartTimer, LeftTimer, WaitTimer}) the<SchedulerCaller>().removeCaller(timer);
    _number = _lives = nullptr;
}

void FightWaitModule::show(const Mode& mode) {
    if (mode.shield) NodeUtil::newShield(_root.get(), {}, 0);
    auto* panel = _root->add<Node>()->pos(0, mode.y);
    if (!mode.backing.empty()) panel->add<Sprite9>(mode.backing, mode.backingSize);
    // Half the title's width plus 20: a title 200 wide gives 120, so the font number stands at
    // -120 for startCollect and at 120 for leftTime2.
    float beside = 0;
    if (!mode.title.empty()) beside = panel->add<Sprite>(mode.title)->pos(mode.titleAt)->width() / 2 + BesideTitle;
    _number = panel->add<Node>()->pos(mode.numberAt);
    if (mode.number == Mode::Font) _number->pos(mode.numberAt.x * beside, 0);
    if (mode.funcName == "waitRelive") {
        _lives = _root->add<Node>();
        showLives();
    }
    showCount();
}

// What this death has cost may be told only after it.
void FightWaitModule::onLives(const GCCrossPVPUpdateLifeNotify& lives) {
    // Only waitRelive makes this node, so in other modes, or after the page is released, the
    // message is ignored.
    if (!_lives) return;
    _data.selfLife = lives.lifeCount, _data.otherLife = lives.otherLifeCount;
    showLives();
}

void FightWaitModule::showLives() {
    _lives->removeChildren();
    addHearts("gold_battle_wodemingshu", {0, 255, 0}, "image/kuafu_hongxin.png", _data.selfLife, OwnY);
    addHearts("gold_battle_difangmingshu", {0, 255, 255}, "image/kuafu_lanxin.png", _data.otherLife, OtherY);
}

// Draws five hearts whatever the number: with 3 lives, three in colour and two empty, from x -20
// to 120. The label ends at -55, left of them.
void FightWaitModule::addHearts(std::string_view textKey, Color color, std::string_view heart, int lives, float y) {
    _lives->add<Label>(L(textKey), 20.f, color)->anchor(1, .5f)->pos(FirstHeartX - HeartGap, y);
    for (int i = 0; i < Lives; ++i)
        _lives->add<Sprite>(i < lives ? heart : "image/kuafu_xindi.png")->pos(FirstHeartX + HeartGap * float(i), y);
}

void FightWaitModule::showCount() {
    if (_mode->number == Mode::Font) {
        GameUtil::numToPic(_number.get(), _left, NumCol::TEQUAN);
        // The number is anchored at its side towards the title, so a longer one grows away from it
        // and doesn't cover it.
        _number->scale(FontScale)->anchor(_mode->numberAt.x < 0 ? 1 : 0, .5f);
        return;
    }
    showDigits(_mode->digits, DigitGap);
    if (_mode->number == Mode::Round) popUp();
}

void FightWaitModule::showDigits(std::string_view prefix, float gap) {
    _number->removeChildren();
    std::string text = std::to_string(_left);
    // Centres the digits: with a gap of 30, "12" puts them at -15 and 15, and a single digit
    // stands at 0.
    float x = -gap * float(text.size() - 1) / 2;
    for (char digit : text) {
        // The name is put together from prefix, digit and ending, as in
        // "word/fubentongguan_zi_3a.png" for waitRelive.
        _number->add<Sprite>(std::string(prefix) + digit + std::string(_mode->behind))->pos(x, 0);
        x += gap;
    }
}

// The digits are children of the node, so they fade with it only through the cascade. Old actions
// are stopped first. The whole takes 0.3 + 0.1 + 0.23 + 0.1 = 0.73 seconds and so ends before the
// next tick.
void FightWaitModule::popUp() {
    _number->stopActions();
    _number->cascadeOpacity(true)->opacity(0)->scale(7);
    _number->run(sequence({delay(.3f), together({fadeIn(.1f), scaleTo(.07f, 2)}), delay(.23f), fadeOut(.1f)}));
}

void FightWaitModule::onSecond() {
    --_left;
    if (_left <= 0) return finish();
    int opening = _opening;
    // A Round count from 3 calls back with 2 and 1 here, and with 0 in finish. The callback is
    // copied first, since a new opening would overwrite _data while it runs.
    if (_mode->number == Mode::Round) Callback<void(int)>(_data.callback)(_left);
    // Being loaded isn't proof enough, as the module may have been closed and opened again in
    // between; the new opening has drawn its own number.
    if (isLoaded() && opening == _opening) showCount();
}

// Who is called may already have closed it, and opened it for another count.
void FightWaitModule::finish() {
    // The timer has to go before the callback: a new opening may add one under the same name, and
    // removing it afterwards would stop that new count.
    the<SchedulerCaller>().removeCaller(_mode->timer);
    int opening = _opening;
    Callback<void(int)> callback = _data.callback;
    callback(0);
    if (isLoaded() && opening == _opening) closeSelf();
}

} // namespace zk
