#include "module/modules/GangModule/popModule/GangPopup.h"

#include "module/UIManager.h"

namespace zk {

Window* GangPopup::addWindow(Size size, std::string_view title, WindowType type, const WindowOptions& options) {
    the<UIManager>().addUIShowEffect(_root.get(), {this, &GangPopup::onClose});
    return _root->add<Window>(size, title, type, options)->onClose({this, &GangPopup::onClose});
}

} // namespace zk
