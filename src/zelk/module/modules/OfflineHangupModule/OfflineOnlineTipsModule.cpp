/*
 * Slides a small notice in from the right when the offline time runs low, and takes it away again
 * after a while. The build step makes the window and its SideNotice; doLoad then starts the
 * countdown on that notice, so it relies on the build having run. The button leads to the offline
 * time window and closes the notice.
 */
#include "module/modules/OfflineHangupModule/OfflineOnlineTipsModule.h"

#include "engine/Action.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "module/ModuleManager.h"
#include "module/common/window/SideNotice.h"
#include "module/common/window/Window.h"
#include "module/manager/ByItself.h"
#include "module/util/Palette.h"
#include "state/player/SettingManager.h"

namespace zk {

ZK_MODULE(OfflineOnlineTipsModule)
ZK_COMES_AS(News, [](const Data&) { return the<SettingManager>().getOfflineTime() < 5 * 3600; })

static constexpr Size WindowSize{200, 220};
static constexpr int ShownSeconds = 15; // other notices wait for it

void OfflineOnlineTipsModule::build() {
    auto* window = _root->add<Window>(WindowSize, "", WindowType::SpecialLevel, WindowOptions{.showContentBg = true})
                       ->onClose({this, &OfflineOnlineTipsModule::onClose});
    // The five hours in this text are the 5 * 3600 seconds of the condition above; change both
    // together.
    window->add<Label>("离线挂机时间\n不足5小时", 20.f, Palette::COLOR_NEW_5)
        ->align(Align::Centre)
        ->anchor(.5f, .5f)
        ->pos(0, 62);
    window->add<Sprite>("#common2plist/beibao_pinzhi_zi.png")->pos(0, -10);
    window->add<Sprite>("icon/item/icon_lixian.png")->pos(0, -10);
    window->add<Button>("#common2plist/cm_but_qianhuang_normal.png", "查看", 20.f)
        ->size(98, 40)
        ->pos(0, -75)
        ->onTap({this, &OfflineOnlineTipsModule::onClickGoto});
    Point rest = SideNotice::place(WindowSize);
    _notice = window->add<SideNotice>();
    // Starts 100 beyond half the screen's width, which is half the window's own width, so a wider
    // window needs a larger distance to start out of sight. "backOut" runs a little past the
    // resting place and settles back.
    window->pos(the<Scene>().size().width / 2 + 100, rest.y)->pin(1, .5f)->run(moveTo(.4f, rest)->ease("backOut"));
}

void OfflineOnlineTipsModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    _notice->lasts(ShownSeconds, {this, [this] { closeSelf(); }});
}

void OfflineOnlineTipsModule::onClickGoto() {
    the<ModuleManager>().open("offLineShow");
    onClose();
}

} // namespace zk
