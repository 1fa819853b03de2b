#pragma once
#include "core/RedPointManager.h"
#include "events/Growth.h"
#include "loaddata/Partner.h"
#include "module/common/window/TabScreen.h"
#include "module/modules/PartnerModule/GrownSystemPage.h"
#include "state/growth/GrowthSystemManager.h"

namespace zk {

// The tab of a growth system, with the page that shows it.
TabScreen::Page growthTab(int type, std::string_view page);

// A screen of what grows with the player. Its tabs are numbered as the systems, and share one page.
class GrowthScreen : public TabScreen {
protected:
    GrowthScreen(std::string_view title, std::span<const Page> pages, bool byLevels = false)
        : TabScreen(title, pages), _byLevels(byLevels) {}

    void build() override {
        TabScreen::build();
        auto& growth = the<GrowthSystemManager>();
        if (growth.getMyGrowthSystemData().empty()) growth.onCGGrowthSystemReq();
    }
    Data dataFor(const Page& page, const Data&) override { return Data(GrownPageData{page.number, _byLevels}); }
    bool isRed(const Page& page) override {
        return the<RedPointManager>().getRedState(GrowthSystemManager::redId(page.number));
    }
    template <int Type> void onRed() { updateRed(Type); }

private:
    bool _byLevels;
};

} // namespace zk
