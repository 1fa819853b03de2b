/*
 * Opens FlowerRankPanel inside its own root, hands the load data on to it, and tells the scene
 * through SCENE_SLOWLY when the screen comes and goes.
 */
#include "events/World.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/item/MoneyBar.h"

namespace zk {

// The rankings by flowers, which fill the whole screen.
class FlowerRankModule : public UIModule {
protected:
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        the<UIManager>().addUIShowEffect(_root.get(), {this, [] {}});
        the<EventManager>().dispatchEvent(EventName::SCENE_SLOWLY, true);
        _pages.show("FlowerRankPanel", _root.get(), loadData);
        updateMoney(_root.get());
    }

    void doUnLoad(const Data& loadData) override {
        // Takes back the true sent by doLoad, so the two have to stay paired.
        the<EventManager>().dispatchEvent(EventName::SCENE_SLOWLY, false);
        UIModule::doUnLoad(loadData);
    }
};
ZK_MODULE(FlowerRankModule)

} // namespace zk
