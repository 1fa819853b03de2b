/*
 * Runs the shared guild deal in its TakeOut mode, showing the load data's item once the base has
 * loaded.
 */
#include "loaddata/Gang.h"
#include "module/modules/GangModule/popModule/GangDeal.h"

namespace zk {

class GangTakeOutModule : public GangDeal {
public:
    GangTakeOutModule() : GangDeal(GangManager::TakeOut) {}

protected:
    void doLoad(const Data& loadData) override {
        GangDeal::doLoad(loadData);
        show(loadData.as<GangTakeOutData>().itemData);
    }
};
ZK_MODULE(GangTakeOutModule)

} // namespace zk
