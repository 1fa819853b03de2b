#include "engine/Scene.h"
#include "loaddata/Main.h"
#include "module/UIModule.h"
#include "module/common/NodeUtil.h"
#include "module/common/window/LinkGotoPanel.h"
#include "module/common/window/Window.h"

#include <algorithm>

namespace zk {
namespace {

constexpr float Edge = 16, WindowsHeight = 720; // the highest window, also on higher screens

// The ways to get a piece, beside the empty slot that it is for.
class LinkGotoModule : public UIModule {
protected:
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        const auto& data = loadData.as<LinkGotoData>();
        Callback<void()> close{this, &LinkGotoModule::closeSelf};
        NodeUtil::newShield(_root.get(), close, 0);
        auto* panel = _root->add<LinkGotoPanel>(data.source, close);
        if (!data.title.empty()) panel->getWindow()->setTitle(data.title);
        Size size = LinkGotoPanel::SIZE;
        auto inside = [](float from, float length, float whole) {
            float most = std::max(0.f, (whole - length) / 2 - Edge);
            return std::clamp(from + length / 2, -most, most);
        };
        panel->pos(inside(data.x, size.width, the<Scene>().size().width), inside(data.y, size.height, WindowsHeight));
    }
};

} // namespace
ZK_MODULE(LinkGotoModule)
} // namespace zk
