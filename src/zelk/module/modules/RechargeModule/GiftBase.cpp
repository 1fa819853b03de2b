/*
 * Builds the common frame of a purchase popup and closes it from its own button or from the
 * callback given to the show effect. initWindow creates the window and buttons, which a subclass
 * can change once the base's version has run.
 */
#include "module/modules/RechargeModule/GiftBase.h"

#include "engine/Button.h"
#include "engine/Sprite.h"
#include "module/UIManager.h"
#include "module/common/NodeUtil.h"

namespace zk {
namespace {

constexpr std::string_view Frame = "image/shouchong_beijing.png";
constexpr float PayHeight = 62;

} // namespace

void GiftBase::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    the<UIManager>().addUIShowEffect(_root.get(), {this, [this] { closeSelf(); }});
}

void GiftBase::initWindow() {
    _window = _root->add<Sprite>(Frame);
    _window->onTouch({this, [](const TouchEvent&) {}});
    Size size = _window->size();
    // The tap goes through the virtual onGetHandler, so a subclass decides what is paid without
    // replacing the handler here.
    getBtn = _window->add<Button>(UIUtil::LARGE_YELLOW, "", 24.f)
                 ->z(10)
                 ->pos(size.width / 2, PayHeight)
                 ->onTap({this, [this] { onGetHandler(); }});
    _closeBtn =
        _window->add<Button>(UIUtil::CLOSE)->z(10)->pos(size.width - 14, size.height - 14)->onTap({this, [this] {
                                                                                                       closeSelf();
                                                                                                   }});
}

} // namespace zk
