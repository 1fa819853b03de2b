/*
 * Lets the player pick a number with a slider or two step buttons and hands it to the caller's
 * callback. Slider, taps and held buttons all end in setCount(), which keeps the number in range
 * and moves the slider, the text and the bubble together. Holding a button works through two
 * scheduler keys that both buttons share.
 */
#include "module/modules/BagModule/SetNumbPopModule.h"

#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/Slider.h"
#include "module/UIManager.h"
#include "module/common/NodeUtil.h"
#include "module/common/item/ItemCell.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "state/item/BagManager.h"

#include <cmath>

namespace zk {

ZK_MODULE(SetNumbPopModule)

namespace {

constexpr Size WindowSize{470, 371}, AnswerSize{120, 53}, BubbleSize{62, 32};
constexpr float TrackWidth = 212, ThumbWidth = 45, FirstBubbleX = 18;
constexpr float CellY = 74, NameY = 14, BubbleY = -22, TrackY = -56, AnswerY = -123;
constexpr double FirstWait = 1, Repeat = .1;
constexpr std::string_view WaitKey = "setNumb.longPress", RepeatKey = "setNumb.xxxlongPress";

} // namespace

void SetNumbPopModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    _data = loadData.as<SetNumbData>();
    // At least 1, because setCount() uses it as the upper bound of a clamp and divides by it.
    _data.maxCount = std::max(1, _data.maxCount);
    auto* window = _root->add<Window>(WindowSize, _data.title, WindowType::SecondLevel);
    window->onClose({this, &SetNumbPopModule::onClose});
    if (_data.itemData) addItem(window);
    addSlider(window);
    window->add<Button>(UIUtil::BLUE, "取消")
        ->size(AnswerSize)
        ->pos(-85, AnswerY)
        ->onTap({this, &SetNumbPopModule::onClose});
    window->add<Button>(UIUtil::YELLOW_FLOWER, "确定")
        ->size(AnswerSize)
        ->pos(85, AnswerY)
        ->onTap({this, &SetNumbPopModule::onConfirm});
    // Has to come after addSlider(), since it writes to the slider, the bubble and the text made
    // there.
    setCount(1);
    the<UIManager>().addUIShowEffect(_root.get(), {this, &SetNumbPopModule::onClose}, 1);
}

void SetNumbPopModule::doUnLoad(const Data& loadData) {
    // Stops a button still held at closing, as step() would otherwise reach for the slider dropped
    // below.
    the<SchedulerCaller>().removeCaller(WaitKey);
    the<SchedulerCaller>().removeCaller(RepeatKey);
    _data = {};
    _slider = nullptr;
    _bubble = nullptr;
    _shown = nullptr;
    UIModule::doUnLoad(loadData);
}

void SetNumbPopModule::addItem(Node* window) {
    const ItemData& item = *_data.itemData;
    window->add<ItemCell>(item.getItemId(), ItemCellParam{.count = item.getCount(), .bind = item.getBind()})
        ->anchor(.5f, .5f)
        ->pos(0, CellY);
    if (const ItemConfig* cfg = the<BagManager>().getCfg(item.getItemId()))
        window->add<Label>(cfg->name, 20, GameUtil::getQualityRGB(cfg->quality, 2))->pos(0, NameY);
}

void SetNumbPopModule::addSlider(Node* window) {
    _slider = window->add<Slider>(TrackWidth, float(_data.maxCount))->pos(0, TrackY);
    // The cast cuts off decimals, so the small addition saves a value just under a whole number:
    // 6.9995 becomes 7, while 6.5 becomes 6.
    _slider->onRelease({this, [this](float value) { setCount(std::int64_t(value + 1e-3f)); }});
    _bubble = window->add<Sprite9>("#common2plist/tongyong_xianshikuang.png", BubbleSize);
    _shown = _bubble->add<Label>("", 20, Palette::COLOR_NEW_5)->pos(BubbleSize.width / 2, BubbleSize.height / 2);
    addStepButton(window, "#common2plist/cm_but_jianhao_normal.png", -TrackWidth / 2 - 34, -1);
    addStepButton(window, "#common2plist/cm_but_jiahao_normal.png", TrackWidth / 2 + 34, 1);
}

void SetNumbPopModule::addStepButton(Node* window, std::string_view image, float x, int direction) {
    auto* button = window->add<Button>(image)->pos(x, TrackY);
    button->onPress({this, [this, direction] { press(direction); }})->onRelease({this, &SetNumbPopModule::release});
}

// A tap is one step; a button that is held for a second goes on by itself.
void SetNumbPopModule::press(int direction) {
    _direction = direction;
    // The first caller waits a second and then starts the second one, which steps every tenth of a
    // second until release() or doUnLoad() removes it.
    the<SchedulerCaller>().addCaller(
        WaitKey,
        {this,
         [this] {
             the<SchedulerCaller>().addCaller(RepeatKey, {this, &SetNumbPopModule::step}, 0, Repeat);
         }},
        1, FirstWait);
}

void SetNumbPopModule::release() {
    the<SchedulerCaller>().removeCaller(WaitKey);
    the<SchedulerCaller>().removeCaller(RepeatKey);
    // This is the step of a short tap, for which neither timer has fired; after a long hold it
    // adds one more.
    step();
}

void SetNumbPopModule::step() { setCount(std::int64_t(_count) + _direction); }

void SetNumbPopModule::setCount(std::int64_t count) {
    _count = int(std::clamp<std::int64_t>(count, 1, _data.maxCount));
    _slider->set(float(_count));
    _shown->text(std::to_string(_count));
    // The bubble travels 212 - 45 = 167 points. With 50 of 100 that is 83.5, and 18 + 83.5 - 106
    // rounds to -5; at 100 it stands at 79.
    float way = (TrackWidth - ThumbWidth) * float(_count) / float(_data.maxCount);
    _bubble->pos(std::round(FirstBubbleX + way - TrackWidth / 2), BubbleY);
}

void SetNumbPopModule::onConfirm() {
    // Taken out of _data first, so that the callback is not destroyed while it runs, should it
    // unload this module.
    auto answer = std::exchange(_data.parentCallBack, {});
    answer(_count);
    onClose();
}

} // namespace zk
