#include "core/Language.h"
#include "engine/AudioManager.h"
#include "engine/Sprite.h"
#include "events/World.h"
#include "loaddata/Arena.h"
#include "module/UIModule.h"
#include "module/common/NodeUtil.h"
#include "state/world/CameraManager.h"

namespace zk {

// The ranked arena. Which of its pages is seen is told when it opens. Meanwhile the world stands still.
class ArenaModule : public UIModule {
protected:
    void build() override {
        NodeUtil::newShield(_root.get(), {this, &ArenaModule::onClose});
        auto* board = _root->add<Sprite>("image/jingjichang_di.png");
        board->onTap({this, [](Node*) {}}); // a tap beside it closes
        _place = _root->add<Node>();
        _root->add<Button>(UIUtil::CLOSE)->pos(522, 282)->z(1)->onTap({this, [this](Button*) { onClose(); }});
    }

    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        const auto& data = loadData.as<ArenaData>();
        _isSelected = !data.ObjId.empty();
        lockWorld(true);
        _pages.show(data.openPage == 2 ? "ArenaShopPanel" : "ArenaPanel", _place.get(), loadData);
        the<AudioManager>().playAudio(2001);
    }

    void doUnLoad(const Data& loadData) override {
        lockWorld(false);
        the<AudioManager>().playAudio(2002);
        UIModule::doUnLoad(loadData);
    }

private:
    void onClose() {
        if (_isSelected) the<SelectorManager>().objUnSelected();
        closeSelf();
    }
    static void lockWorld(bool to) {
        the<EventManager>().dispatchEvent(EventName::SCENE_LOCK_WORLD, LockWorldEvent{"open_arena_lock_world", to});
    }

    Ref<Node> _place;
    bool _isSelected = false; // it was opened from somebody in the world
};
ZK_MODULE(ArenaModule)

} // namespace zk
