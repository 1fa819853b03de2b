#include "module/modules/PartnerModule/GrowthScreen.h"

namespace zk {
namespace {

using namespace GrowthSystemType;
const TabScreen::Page Pages[] = {growthTab(E_MOUNT, "GrowthUpPage"), growthTab(E_PET, "GrowthUpPage"),
                                 growthTab(E_ROLE_WING, "GrowthUpPage"), growthTab(E_FA_QI, "GrowthUpPage"),
                                 growthTab(E_SHEN_BING, "GrowthUpPage")};

class GrowthUpModule : public GrowthScreen {
public:
    GrowthUpModule() : GrowthScreen("growth_up_title", Pages) {}

protected:
    int askedPage(const Data& loadData) const override { return loadData.as<GrowthUpData>().openPage; }
    // Its dots stand for equipment; that of the other screens for all there is to do.
    bool isRed(const Page& page) override { return the<GrowthSystemManager>().canDress(page.number); }
    void registerAll(bool isRegister) override {
        TabScreen::registerAll(isRegister);
        registerCmd(&GrowthUpModule::onGCDressGrowthEquipRsp, isRegister);
    }

private:
    void onGCDressGrowthEquipRsp(const GCDressGrowthEquipRsp& dressed) { updateRed(dressed.growthType); }
};
ZK_MODULE(GrowthUpModule)

} // namespace
} // namespace zk
