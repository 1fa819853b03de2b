#include "module/modules/PartnerModule/GrowthScreen.h"

namespace zk {
namespace {

// They are open to look at, whether the player has them himself or not.
TabScreen::Page tab(int type) {
    TabScreen::Page page = growthTab(type, "GrowUpPanel");
    page.funcId = 0;
    return page;
}
using namespace GrowthSystemType;
constexpr int Forms = 20;
const TabScreen::Page Pages[] = {
    tab(E_MOUNT),     tab(E_ROLE_WING), tab(E_FA_QI),
    tab(E_SHEN_BING), tab(E_PET),       tab(E_PET_EQUIP),
    tab(E_PET_MOUNT), tab(E_PET_WING),  {Forms, "CheckChangeBodyPanel", 0, {"icon/main/hero.png"}, {"变身"}}};

// What grows with another player, and what he can change into.
class CheckGrowthModule : public TabScreen {
public:
    CheckGrowthModule() : TabScreen("growth_up_title", Pages) {}

protected:
    int askedPage(const Data& loadData) const override { return loadData.as<CheckGrowthData>().type; }
    void doLoad(const Data& loadData) override {
        _playerId = loadData.as<CheckGrowthData>().playerId;
        TabScreen::doLoad(loadData);
    }
    Data dataFor(const Page& page, const Data&) override {
        if (page.number != Forms) the<GrowthSystemManager>().askOther(_playerId, page.number);
        return Data(CheckGrowthData{_playerId, page.number});
    }

private:
    PlayerId _playerId{};
};
ZK_MODULE(CheckGrowthModule)

} // namespace
} // namespace zk
