#include "module/UIModule.h"

namespace zk {

// How the war over the territories is won.
class GangBattleStrategyModule : public UIModule {
protected:
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        _pages.show("GangCityStrategyPage", _root.get(), Callback<void()>{this, &GangBattleStrategyModule::closeSelf});
    }
    void doUnLoad(const Data& loadData) override {
        _pages.unload();
        UIModule::doUnLoad(loadData);
    }
};
ZK_MODULE(GangBattleStrategyModule)

} // namespace zk
