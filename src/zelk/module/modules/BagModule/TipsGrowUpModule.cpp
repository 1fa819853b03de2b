/*
 * Slides a notice in from the right that suggests one thing to the player and leads there on a
 * tap. build() makes the nodes, and doLoad() fetches the tip by its type, fills them and starts
 * the countdown and the slide. The button, a tap on the panel, the timeout, the cross and the
 * removal event all end in onClose(), which moves the manager's queue on to the next tip.
 */
#include "module/modules/BagModule/TipsGrowUpModule.h"

#include "core/Language.h"
#include "device/GameLauncher.h"
#include "engine/Action.h"
#include "engine/CheckBox.h"
#include "engine/Scene.h"
#include "loaddata/Bag.h"
#include "module/common/window/SideNotice.h"
#include "module/manager/AlertShowManager.h"
#include "module/manager/ByItself.h"
#include "module/manager/LinkManager.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"

namespace zk {

ZK_MODULE(TipsGrowUpModule)
ZK_COMES_AS(Hint)

using namespace Palette;

namespace {

constexpr Size PanelSize{275, 270};
constexpr float SlideSpeed = 800; // points a second
constexpr float Middle = PanelSize.width / 2, TitleY = 242, IconY = 178, WordY = 144, TextY = 112, ButtonY = 72,
                CheckY = 28;
constexpr int ShownSeconds = 12;
constexpr std::string_view NoMore = "gorwup_alertype_type";

} // namespace

bool TipsGrowUpModule::checkCanOpen(const Data&) { return !GameLauncher::IS_AUDIT_VERSION; }

void TipsGrowUpModule::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    addEvent(EventName::REMOVE_GROW_UP_TYPE, &TipsGrowUpModule::onRemoved, isRegister);
    // Lets an event from elsewhere act like a tap on the button.
    addEvent(EventName::TASK_GO_TIPS, &TipsGrowUpModule::onGo, isRegister);
}

void TipsGrowUpModule::build() {
    _panel = _root->add<Sprite9>("#common2plist/tongyong_teshudiban.png", PanelSize, Rect{20, 24, 1, 1})
                 ->onTap({this, &TipsGrowUpModule::onGo});
    _notice = _panel->add<SideNotice>();
    _panel->add<Label>("温馨提示", 22, COLOR_NEW_6)->pos(Middle, TitleY);
    _panel->add<Sprite>("image/shenzhishu_daojukuang.png")->size(84, 84)->pos(Middle, IconY);
    // Added after the frame at the same point, so that the icon lies on top of it.
    _icon = _panel->add<Sprite>()->pos(Middle, IconY);
    _word = _panel->add<Sprite>()->pos(Middle, WordY);
    _text = _panel->add<Label>("", 20, COLOR_NEW_5)->pos(Middle, TextY);
    _go = _panel->add<Button>(UIUtil::YELLOW, "", 20.f)
              ->size(140, 44)
              ->pos(Middle, ButtonY)
              ->onTap({this, &TipsGrowUpModule::onGo});
    _noTips = _panel->add<CheckBox>("#common2plist/tongyong_gouxuankuang.png", "#common2plist/tongyong_gouxuan.png",
                                    L("TipsHintModule_noTips"), 18.f);
    _noTips->labelColor(COLOR_NEW_5)->pos(52, CheckY);
    _panel->add<Button>("#common2plist/cm_but_xiaoguanbi_normal.png")
        ->pos(PanelSize.width - 8, PanelSize.height - 8)
        ->onTap({this, &TipsGrowUpModule::onClose});
}

void TipsGrowUpModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    const auto* asked = loadData.find<TipsGrowUpData>();
    const auto* tip = asked ? the<ElevateTipsManager>().getDataByType(asked->growUpType) : nullptr;
    // Closing through onClose() and not just closeSelf() matters here: the queue would otherwise
    // stay at a type that has no tip.
    if (!tip) return onClose();
    // A copy, so that the tip doesn't depend on the manager's entry while the notice shows.
    _tip = *tip;
    _notice->lasts(ShownSeconds, {this, &TipsGrowUpModule::onClose});
    fill();
    Point rest = SideNotice::place(PanelSize);
    // Starts half a panel beyond the right edge: a scene 1000 wide gives 500 + 137.5 = 637.5.
    _panel->pos(the<Scene>().size().width / 2 + Middle, rest.y)->pin(1, .5f);
    // The time comes from the distance, so the speed stays the same on any width: 400 points take
    // half a second.
    _panel->run(moveTo((_panel->x() - rest.x) / SlideSpeed, rest));
}

void TipsGrowUpModule::doUnLoad(const Data& loadData) {
    _panel->stopActions();
    UIModule::doUnLoad(loadData);
}

void TipsGrowUpModule::fill() {
    _icon->picture(_tip.icon);
    // A tip without a word picture hides the sprite; missing text and button label get defaults
    // below.
    _word->picture(_tip.word)->visible(!_tip.word.empty());
    _text->text(_tip.text.empty() ? L("TipsGrowUpModule_zuoQiKeYiJingJieLe") : _tip.text);
    _go->text(_tip.button.empty() ? L("elevate_jing_jie") : _tip.button);
}

void TipsGrowUpModule::onGo() {
    // An action of the tip's own goes before its link. It runs while the notice is still open, and
    // onClose() follows in both cases.
    if (_tip.action) _tip.action();
    else the<LinkManager>().gotoLink(_tip.linkId, _tip.linkData);
    onClose();
}

// The queue opens the next notice as soon as it hears of this, so this one has to be closed by then.
void TipsGrowUpModule::onClose() {
    auto& hints = the<ElevateTipsManager>();
    // With the tick set, notices are turned off for this login and the waiting ones are cleared
    // before the queue is moved on.
    if (_noTips->selected()) {
        the<AlertShowManager>().setNoNeedShow(NoMore, AlertNoShowTips::NO_TIP_THIS_LOGIN, true);
        hints.clearGrowUpType();
    }
    closeSelf();
    hints.shiftGrowUpType();
}

void TipsGrowUpModule::onRemoved(const GrowUpTypeEvent& removed) {
    // Removal of another type leaves this notice alone.
    if (removed.growUpType == _tip.type) onClose();
}

} // namespace zk
