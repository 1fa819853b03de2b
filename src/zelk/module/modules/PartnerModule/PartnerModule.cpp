/*
 * Screen with the tabs of wings, magic weapon and divine weapon, all shown by the one
 * GrownSystemPage, which is told to count levels here. The tab to open comes from the PartnerData
 * it is loaded with.
 */
#include "module/modules/PartnerModule/GrowthScreen.h"

namespace zk {
namespace {

constexpr int Wings = GrowthSystemType::E_ROLE_WING, MagicWeapon = GrowthSystemType::E_FA_QI,
              DivineWeapon = GrowthSystemType::E_SHEN_BING;
// The base class receives this list as a span, so it has to outlive the module.
const TabScreen::Page Pages[] = {growthTab(Wings, "GrownSystemPage"), growthTab(MagicWeapon, "GrownSystemPage"),
                                 growthTab(DivineWeapon, "GrownSystemPage")};

class PartnerModule : public GrowthScreen {
public:
    PartnerModule() : GrowthScreen("word/qichong_zi_xianbao.png", Pages, true) {}

protected:
    int askedPage(const Data& loadData) const override { return loadData.as<PartnerData>().openPage; }
    void registerAll(bool isRegister) override {
        TabScreen::registerAll(isRegister);
        // Each event has its own instance of onRed, since the system is a template argument; a new
        // tab needs a line here as well.
        addEvent(EventName::GROWTH_RED_EVENT_WING, &PartnerModule::onRed<Wings>, isRegister);
        addEvent(EventName::GROWTH_RED_EVENT_FAQI, &PartnerModule::onRed<MagicWeapon>, isRegister);
        addEvent(EventName::GROWTH_RED_EVENT_SHENBING, &PartnerModule::onRed<DivineWeapon>, isRegister);
    }
};
ZK_MODULE(PartnerModule)

} // namespace
} // namespace zk
