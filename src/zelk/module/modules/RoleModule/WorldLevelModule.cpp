#include "base/Format.h"
#include "engine/RichText.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/window/Window.h"
#include "module/util/Palette.h"
#include "protocol/Combat.h"
#include "state/player/RoleManager.h"
#include "state/player/WorldLevelManager.h"

namespace zk {

// How far the world has come, and how much more experience the player gains for being behind it.
class WorldLevelModule : public UIModule {
protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&WorldLevelModule::onLevel, isRegister);
    }
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        auto* window = _root->add<Window>(Size{440, 260}, "世界等级", WindowType::SecondLevel);
        _text = window->onClose({this, &WorldLevelModule::onClose})->add<RichText>("", 20, Palette::COLOR_NEW_5);
        _text->lineSpacing(14)->anchor(0, .5f)->pos(-170, -20);
        the<UIManager>().addUIShowEffect(_root.get(), {this, &WorldLevelModule::onClose});
        show();
        request(CGWorldLevelExpBuffReq{});
    }

private:
    void onLevel(const GCWorldLevelExpBuffRsp&) { show(); }
    void show() {
        auto& world = the<WorldLevelManager>();
        _text->set(format("世界等级：%s\n您的等级：%s\n经验加成：%s+%s%%",
                          RoleManager::levelText(world.getWorldLevel()),
                          RoleManager::levelText(the<RoleManager>().getAllLevel()), Palette::COLOR_Q_3_STR,
                          world.getWorldLevelExpAddition()));
    }

    RichText* _text = nullptr;
};

ZK_MODULE(WorldLevelModule)

} // namespace zk
