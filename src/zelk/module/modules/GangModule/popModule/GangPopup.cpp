/*
 * Opens a guild window above a show effect on the module's root and sends the close of either, as
 * well as a guild exit answer or a guild deletion notice, to closing the popup.
 */
#include "module/modules/GangModule/popModule/GangPopup.h"

#include "module/UIManager.h"

namespace zk {

void GangPopup::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    registerCmd(&GangPopup::onOut<GCExitGangRsp>, isRegister);
    registerCmd(&GangPopup::onOut<GCDeleteGangNotify>, isRegister);
}

Window* GangPopup::addWindow(Size size, std::string_view title, WindowType type, const WindowOptions& options) {
    the<UIManager>().addUIShowEffect(_root.get(), {this, &GangPopup::onClose});
    return _root->add<Window>(size, title, type, options)->onClose({this, &GangPopup::onClose});
}

} // namespace zk
