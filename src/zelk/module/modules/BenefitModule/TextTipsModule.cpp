/*
 * Tells the player that a claim succeeded and that the goods come by mail. The window holds no
 * state and takes nothing of its own from the load data; the show effect, the window's close and
 * the button all end in onClose. GiftCodeNotice stands apart as a manager and opens the window
 * when the server answers a gift code.
 */
#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/window/Window.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/Benefit.h"

namespace zk {

// Something has been claimed, and comes by mail.
class TextTipsModule : public UIModule {
protected:
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        the<UIManager>().addUIShowEffect(_root.get(), {this, [this](const TouchEvent&) { onClose(); }});
        auto* window = _root->add<Window>(Size{313, 222}, "", WindowType::SpecialLevel);
        window->onClose({this, &TextTipsModule::onClose});
        window->add<Label>(L("tips_lingquchenggong"), 26.f, Color{255, 225, 27, 255})
            ->outline({60, 40, 20, 255})
            ->pos(0, 62);
        window->add<Label>(L("tips_toyoujiangchashou"), 22.f, Palette::COLOR_NEW_5)->pos(0, 12);
        window->add<Button>(UIUtil::YELLOW_FLOWER, L("tips_sure"))
            ->size(150, 54)
            ->pos(0, -60)
            ->onTap({this, &TextTipsModule::onClose});
    }
};
ZK_MODULE(TextTipsModule)

// A gift code has been taken; its page may be closed by now.
class GiftCodeNotice : public BaseManager {
public:
    void registerAll(bool isRegister) override { registerCmd(&GiftCodeNotice::onGCGiftCodeRsp, isRegister); }

private:
    // The arrival alone counts: nothing is read from the answer, so the text is the same for every
    // code.
    void onGCGiftCodeRsp(const GCGiftCodeRsp&) { the<ModuleManager>().open("TextTips"); }
};
ZK_MANAGER(GiftCodeNotice)

} // namespace zk
