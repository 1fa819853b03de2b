/*
 * Runs the shared guild deal in its SaveIn mode, showing the load data's item once the base has
 * loaded.
 */
#include "loaddata/Gang.h"
#include "module/modules/GangModule/popModule/GangDeal.h"

namespace zk {

class GangSaveInModule : public GangDeal {
public:
    GangSaveInModule() : GangDeal(GangManager::SaveIn) {}

protected:
    void doLoad(const Data& loadData) override {
        GangDeal::doLoad(loadData);
        show(loadData.as<GangSaveInData>().itemData);
    }
};
ZK_MODULE(GangSaveInModule)

} // namespace zk
