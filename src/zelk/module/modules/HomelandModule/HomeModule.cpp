/*
 * Opens the window of the player's home, puts the page HomePanel into it and offers a button that
 * leads on to visiting others.
 */
#include "engine/Button.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/window/Window.h"
#include "module/util/UIUtil.h"

namespace zk {
namespace {

// The way home, and to the homes of others.
class HomeModule : public UIModule {
protected:
    void build() override {
        auto* window = _root->add<Window>(Size{890, 556}, "家园", WindowType::SecondLevel);
        window->onClose({this, &HomeModule::onClose});
        // The page is put in here by doLoad, so this node has to be built before.
        _place = window->add<Node>()->pos(0, -20);
        window->add<Button>(UIUtil::BLUE, "拜访他人")
            ->size(140, 60)
            ->pos(-180, -196)
            ->onTap({this, &HomeModule::visit});
    }
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        _pages.show("HomePanel", _place);
        the<UIManager>().addUIShowEffect(_root.get(), {this, &HomeModule::onClose});
    }

private:
    void visit() {
        // This window goes first, and nothing of this object is used after that.
        onClose();
        the<ModuleManager>().open("HomeVisit");
    }

    Node* _place = nullptr;
};

} // namespace
ZK_MODULE(HomeModule)
} // namespace zk
