/*
 * Fills a small window with the ways listed in source and sends a tapped one to the LinkManager
 * before calling closeFunc, which the window's close button calls too.
 */
#include "module/common/window/LinkGotoPanel.h"

#include "engine/ListView.h"
#include "module/common/UIUtilWidgets.h"
#include "module/common/window/Window.h"
#include "module/manager/LinkManager.h"

namespace zk {
namespace {

constexpr Size ListSize{260, 340};
constexpr float ListY = -18;

} // namespace

LinkGotoPanel::LinkGotoPanel(const std::vector<int>& source, Callback<void()> closeFunc) {
    _window = add<Window>(SIZE, "获得途径", WindowType::SecondLevel)->onClose(closeFunc);
    auto* list = _window->add<ListView>(ListSize, 62.f)->anchor(.5f, .5f)->pos(0, ListY);
    UIUtil::setPathwayToListView(list, source, {this, [this, closeFunc](int linkId) {
                                                    // Following the link or closing may release the
                                                    // panel, so this reference keeps it alive until its
                                                    // handler has finished.
                                                    Ref<Node> held = this;
                                                    the<LinkManager>().gotoLink(linkId);
                                                    closeFunc();
                                                }});
}

} // namespace zk
