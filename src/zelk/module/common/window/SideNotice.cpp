/*
 * Keeps a shared list of the open notices and lets just the latest be seen, or none while a panel
 * has the right side. A mark joins the list when it enters the scene and leaves it when it exits,
 * and either way visibility is worked out again.
 */
#include "module/common/window/SideNotice.h"

#include "base/Instance.h"
#include "engine/Scene.h"
#include "module/LayerManager.h"

#include <vector>

namespace zk {
namespace {

constexpr int BelowScreens = -1;

// Those that are open, the latest last.
struct OpenNotices : Object {
    std::vector<Weak<Node>> marks;
    // A count, not a flag, because several panels can be there at once; notices come back when it
    // is 0 again.
    int panels = 0; // to which they give way

    void remove(const Node* mark) {
        std::erase_if(marks, [mark](const Weak<Node>& each) { return !each.get() || each.get() == mark; });
    }
    void show() {
        // It is the mark's parent, the panel, that is shown or hidden.
        for (const Weak<Node>& each : marks)
            if (Node* mark = each.get(); mark && mark->parent())
                mark->parent()->visible(!panels && mark == marks.back().get());
    }
};

} // namespace

Point SideNotice::place(Size panel) {
    return {the<Scene>().size().width / 2 - FromRight - panel.width / 2, middle(panel.height)};
}

void SideNotice::giveWay(bool toPanel) {
    the<OpenNotices>().panels += toPanel ? 1 : -1;
    the<OpenNotices>().show();
}

void SideNotice::entered() {
    // Climbs from the mark to the node directly in the frame layer, since the order among screens
    // is decided there.
    Node* screen = this;
    while (screen->parent() && screen->parent() != the<LayerManager>().getLayer(LAYER::FRAME_LAYER))
        screen = screen->parent();
    screen->z(BelowScreens);
    auto& open = the<OpenNotices>();
    // Removed first so that a mark that enters again moves to the end instead of being listed
    // twice.
    open.remove(this);
    open.marks.emplace_back(this);
    open.show();
}

void SideNotice::exiting() {
    auto& open = the<OpenNotices>();
    open.remove(this);
    open.show();
}

} // namespace zk
