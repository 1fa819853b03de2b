#include "module/modules/RoleModule/WisdomBookStateTipsModule.h"

#include "engine/Action.h"
#include "engine/Button.h"
#include "engine/Sprite.h"
#include "loaddata/Role.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "module/modules/RoleModule/WisdomBookTipsModule.h"
#include "module/util/UIUtil.h"
#include "state/player/RoleManager.h"

namespace zk {

ZK_MODULE(WisdomBookStateTipsModule)

void WisdomBookStateTipsModule::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    registerCmd(&WisdomBookStateTipsModule::onGCPlayerDataUpdata, isRegister);
}

void WisdomBookStateTipsModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    _root->add<Sprite9>("image/shouhu_ditu.png", Size{360, 400})->onTap({this, [](Node*) {}});
    _root->add<Sprite>("word/shenzhishu_di.png")->pos(0, 150);
    _root->add<Sprite>("image/shenzhishu_guang.png")->pos(0, 20)->run(rotateBy(5, 360)->forever());
    _root->add<Sprite>("image/shenzhishu_daojukuang.png")->pos(0, 20);
    _root->add<Button>(ButtonImages{"image/icon_shenzhishu.png"})
        ->pos(0, 20)
        ->onTap({this, &WisdomBookStateTipsModule::openBook});
    auto* buy = _root->add<Button>(UIUtil::YELLOW_FLOWER)->size(176, 64)->pos(0, -140);
    buy->face("word/shenzhishu_zi_yuanbao328.png")->onTap({this, [] { WisdomBook::askToBuy("wisdom_buy_tips2"); }});
    _root->add<Button>(ButtonImages{"#common2plist/cm_but_xiaoguanbi_normal.png"})
        ->pos(166, 186)
        ->onTap({this, &WisdomBookStateTipsModule::onClose});
    the<UIManager>().addUIShowEffect(_root.get(), {this, &WisdomBookStateTipsModule::onClose}, 100);
}

void WisdomBookStateTipsModule::openBook() {
    the<ModuleManager>().open(WisdomBookTipsData{.leftTime = the<RoleManager>().getWisdomBookLeftTime()});
}

void WisdomBookStateTipsModule::onGCPlayerDataUpdata(const GCPlayerDataUpdata& update) {
    if (!WisdomBook::isIn(update)) return;
    openBook();
    onClose();
}

} // namespace zk
