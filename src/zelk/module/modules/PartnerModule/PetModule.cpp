/*
 * Screen with the tabs of mount and pet on one shared GrownSystemPage, opened at the page that
 * PetData names. It leaves byLevels at false, so the page shows steps and stars.
 */
#include "module/modules/PartnerModule/GrowthScreen.h"

namespace zk {
namespace {

constexpr int Mount = GrowthSystemType::E_MOUNT, Pet = GrowthSystemType::E_PET;
const TabScreen::Page Pages[] = {growthTab(Mount, "GrownSystemPage"), growthTab(Pet, "GrownSystemPage")};

class PetModule : public GrowthScreen {
public:
    PetModule() : GrowthScreen("word/qichong_qichong.png", Pages) {}

protected:
    int askedPage(const Data& loadData) const override { return loadData.as<PetData>().openPage; }
    void registerAll(bool isRegister) override {
        TabScreen::registerAll(isRegister);
        // Ties each red point event to the tab of its own system; passing false takes the same
        // pairs off again.
        addEvent(EventName::GROWTH_RED_EVENT_MOUNT, &PetModule::onRed<Mount>, isRegister);
        addEvent(EventName::GROWTH_RED_EVENT_PET, &PetModule::onRed<Pet>, isRegister);
    }
};
ZK_MODULE(PetModule)

} // namespace
} // namespace zk
