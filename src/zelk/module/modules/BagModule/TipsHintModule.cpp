/*
 * Shows a small panel that slides in at the right edge and runs the opener's callback when it is
 * tapped. The opening check and the load read the same TipsHintData, the first to see if its alert
 * type is muted for this login, the second to fill the panel. A tap on the panel or its button
 * ends in onGo, while the notice's timer closes without the callback.
 */
#include "module/modules/BagModule/TipsHintModule.h"

#include "core/Language.h"
#include "engine/Action.h"
#include "engine/CheckBox.h"
#include "engine/Scene.h"
#include "module/common/window/SideNotice.h"
#include "module/manager/AlertShowManager.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"

namespace zk {

ZK_MODULE(TipsHintModule)

using namespace Palette;

namespace {

constexpr Size PanelSize{221, 92};
constexpr float SlideSpeed = 800; // points a second
constexpr int ShownSeconds = 8;

// Data without a TipsHintData gives the default one, so both callers go on without a check for
// null.
TipsHintData dataOf(const Data& loadData) {
    const auto* data = loadData.find<TipsHintData>();
    return data ? *data : TipsHintData();
}

} // namespace

bool TipsHintModule::checkCanOpen(const Data& loadData) {
    return !the<AlertShowManager>().isNoNeedShow(dataOf(loadData).alertType, AlertNoShowTips::NO_TIP_THIS_LOGIN);
}

void TipsHintModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    _data = dataOf(loadData);
    auto* panel = _root->add<Sprite9>("#main2plist/zhujiemian_huodexinzhuagnbei.png", PanelSize)
                      ->onTap({this, &TipsHintModule::onGo});
    panel->add<SideNotice>()->lasts(ShownSeconds, {this, [this] { closeSelf(); }});
    panel->add<Label>(_data.title.empty() ? L("TipsHintModule_tiShenZhanLi") : _data.title, 20, COLOR_NEW_12)
        ->outline({20, 30, 38, 255})
        ->anchor(0, .5f)
        ->pos(14, 62);
    panel->add<Button>(UIUtil::YELLOW, _data.btnTxt.empty() ? L("TipsHintModule_qianWang") : _data.btnTxt, 18.f)
        ->size(88, 38)
        ->pos(162, 60)
        ->onTap({this, &TipsHintModule::onGo});
    _noTips = panel->add<CheckBox>("#common2plist/tongyong_gouxuankuang.png", "#common2plist/tongyong_gouxuan.png",
                                   L("TipsHintModule_noTips"), 16.f);
    _noTips->labelColor(COLOR_NEW_12)->pos(28, 22);
    Point rest = SideNotice::place(PanelSize);
    // The start lies wholly past the right edge: on a screen 1000 wide the panel's centre is at
    // 500 + 110.5 = 610.5. Dividing the way by SlideSpeed keeps the same speed whatever the
    // screen's width.
    panel->pos(the<Scene>().size().width / 2 + PanelSize.width / 2, rest.y)->pin(1, .5f);
    panel->run(moveTo((panel->x() - rest.x) / SlideSpeed, rest));
}

void TipsHintModule::onGo() {
    // Taken out before closing, so the callback runs at most once per load and can still be called
    // after closeSelf.
    auto go = std::exchange(_data.callBack, {});
    if (_noTips->selected())
        the<AlertShowManager>().setNoNeedShow(_data.alertType, AlertNoShowTips::NO_TIP_THIS_LOGIN, true);
    closeSelf();
    if (go) go();
}

} // namespace zk
