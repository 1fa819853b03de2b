/*
 * Shows what a forged suit gives now and what its next step would give, with the player's figure
 * beside it. doLoad builds both boxes at once and starts two timers: one counts the current values
 * up from zero, the other adds the figure and the power a little later. The labels in _now follow
 * the order of _data.curAttrList and are changed through it, so the two must stay in step until
 * doUnLoad stops the timers.
 */
#include "module/modules/RoleModule/SuitTipsPopModule.h"

#include "core/Language.h"
#include "core/SchedulerCaller.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "module/UIManager.h"
#include "module/common/window/Window.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "state/player/RoleManager.h"

#include <cmath>

namespace zk {

ZK_MODULE(SuitTipsPopModule)

using namespace Palette;

namespace {

constexpr Size Frame{335, 520};
// At one step each .01 second, the count takes about .2 seconds.
constexpr int Steps = 20;
constexpr std::string_view CountTimer = "SuitTipsPopModule_scheduleValueAdd",
                           FigureTimer = "SuitTipsPop_delay_updateSpine";

// Used both for the first text and while counting, so a line keeps its form and only the number
// changes.
std::string lineOf(const ItemAttr& attr, std::int64_t value) {
    return GameUtil::getAttrNameByKey(attr.key) + "： " + the<RoleManager>().getAttrValue(attr.key, value);
}

} // namespace

void SuitTipsPopModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    _data = loadData.as<SuitTipsPopData>();
    auto* window = _root->add<Window>(Frame, "", WindowType::SpecialLevel);
    _window = window->onClose({this, &SuitTipsPopModule::onClose});
    window->add<Label>(_data.suitTitle.empty() ? L("suitPop_default_name") : _data.suitTitle, 22, Color{214, 101, 1})
        ->pos(0, 232);
    // Only the labels of the upper box are kept, as only its values count up.
    _now = addBox(window, 116, 186, _data.curTitle, _data.curAttrList);
    std::string next = _data.isMax ? L("suitPop_yiMangJi") : L("suitPop_xiaJiShuXing") + "  " + _data.nextTitle;
    addBox(window, -100, 224, next, _data.isMax ? std::vector<ItemAttr>() : _data.nextAttrList);
    _step = 0;
    // A count of 0 repeats until countUp removes the timer by its name, while 1 runs showFigure a
    // single time.
    the<SchedulerCaller>().addCaller(CountTimer, {this, &SuitTipsPopModule::countUp}, 0, .01);
    the<SchedulerCaller>().addCaller(FigureTimer, {this, &SuitTipsPopModule::showFigure}, 1, .1);
    the<UIManager>().addUIShowEffect(_root.get(), {this, &SuitTipsPopModule::onClose});
}

std::vector<Ref<Label>> SuitTipsPopModule::addBox(Node* window, float y, float height, std::string_view title,
                                                  const std::vector<ItemAttr>& attrs) {
    auto* box = window->add<Sprite9>("#common2plist/tongyong_tipsneikuang.png", Size{310, height})->pos(0, y);
    box->add<Label>(title, 20, COLOR_Q_9)->pos(155, height - 24);
    std::vector<Ref<Label>> lines;
    // Lines go down from the title by 30 each: in the box of height 186 they stand at 128, 98 and
    // 68.
    for (const ItemAttr& attr : attrs)
        lines.push_back(box->add<Label>(lineOf(attr, attr.value), 20, COLOR_NEW_12)
                            ->pos(155, height - 58 - 30 * float(lines.size())));
    return lines;
}

void SuitTipsPopModule::countUp() {
    ++_step;
    for (std::size_t i = 0; i < _now.size(); ++i) {
        // The division comes first and drops the remainder, so the last step sets the target
        // itself. For 110 a step adds 5, reaching 95 at step 19 and then 110; a value below 20
        // shows 0 until the end.
        std::int64_t target = _data.curAttrList[i].value;
        _now[i]->text(lineOf(_data.curAttrList[i], _step >= Steps ? target : target / Steps * _step));
    }
    if (_step >= Steps) the<SchedulerCaller>().removeCaller(CountTimer);
}

void SuitTipsPopModule::showFigure() {
    // Until now the window stood alone in the middle. It moves right by half its width, 167.5, and
    // the figure takes the place as far to the left.
    _window->pos(Frame.width / 2, 0);
    int career = int(the<RoleManager>().getProp(RoleProp::career));
    _figure = UIUtil::createRoleSpineShowTips(_root.get(), {-Frame.width / 2, 0},
                                              {.career = career, .avatarId = _data.avatarId});
    // Power is shown only under a figure and only if the suit gives something now. It is rounded
    // up, so 1200.2 becomes 1201.
    if (!_figure.node || _data.curAttrList.empty()) return;
    auto power = std::int64_t(std::ceil(GameUtil::getPowerByAttr(_data.curAttrList)));
    _root->add<Label>("战力 " + std::to_string(power), 22, COLOR_Q_9)
        ->outline({20, 30, 38, 255})
        ->pos(-Frame.width / 2, -238);
}

// The timers go first, as both work on the labels and the window. The figure is moved out of its
// field before it is disposed of, so the field is already empty by then.
void SuitTipsPopModule::doUnLoad(const Data& loadData) {
    for (std::string_view timer : {CountTimer, FigureTimer}) the<SchedulerCaller>().removeCaller(timer);
    std::exchange(_figure, {}).dispose();
    _now.clear();
    UIModule::doUnLoad(loadData);
}

// The window is needed by showFigure while loaded, so its reference is let go only here, before
// the base disposes of the rest.
void SuitTipsPopModule::dispose() {
    _window = {};
    UIModule::dispose();
}

} // namespace zk
