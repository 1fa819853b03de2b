/*
 * Defines the tabbed screen for growth systems, where the number of a page is also its growth
 * type. A load first settles the group from the page asked for, and hasTab() then lets through the
 * tabs of that group alone. Server news about growth, pills, equipment or items refreshes the red
 * marks.
 */
#include "module/modules/PartnerModule/GrowthScreen.h"
#include "protocol/Player.h"

namespace zk {
namespace {

using namespace GrowthSystemType;
const TabScreen::Page Pages[] = {growthTab(E_MOUNT, "GrowthUpPage"),        growthTab(E_PET, "GrowthUpPage"),
                                 growthTab(E_PET_EQUIP, "GrowthUpPage"),    growthTab(E_PET_MOUNT, "GrowthUpPage"),
                                 growthTab(E_PET_WING, "GrowthUpPage"),     growthTab(E_ROLE_WING, "GrowthUpPage"),
                                 growthTab(E_FA_QI, "GrowthUpPage"),        growthTab(E_SHEN_BING, "GrowthUpPage"),
                                 growthTab(E_CHILD_ADWANCE, "GrowthUpPage")};

// Every growth system with its equipment and all its forms. It opens with those that belong together: pets and mounts,
// wings and weapons, or as "Child" with the child.
class GrowthUpModule : public GrowthScreen {
public:
    GrowthUpModule() : GrowthScreen("growth_up_title", Pages) {}

protected:
    // A page named in the data wins. Without one, the module opened as "Child" starts with the
    // child, and under another name with the mount.
    int askedPage(const Data& loadData) const override {
        int type = loadData.as<GrowthUpData>().openPage;
        return type ? type : _moduleName == "Child" ? int(E_CHILD_ADWANCE) : int(E_MOUNT);
    }
    bool hasTab(const Page& page) const override { return groupOf(page.number) == _group; }
    bool isRed(const Page& page) override { return the<GrowthSystemManager>().hasToDo(page.number); }
    void build() override {
        GrowthScreen::build();
        _isBuilt = true;
    }
    void doLoad(const Data& loadData) override {
        // hasTab() reads _group, so it is set before the tabs are made. Tabs left from an earlier
        // load may belong to another group and are made again; before build() has run there are
        // none to replace.
        _group = groupOf(askedPage(loadData));
        if (_isBuilt) loadTabs();
        GrowthScreen::doLoad(loadData);
    }
    void registerAll(bool isRegister) override {
        TabScreen::registerAll(isRegister);
        registerCmd(&GrowthUpModule::onChange<GCDressGrowthEquipRsp>, isRegister);
        registerCmd(&GrowthUpModule::onChange<GCUpgradeGrowthRsp>, isRegister);
        registerCmd(&GrowthUpModule::onChange<GCUpgradePracticeRsp>, isRegister);
        registerCmd(&GrowthUpModule::onChange<GCUpgradeGrowthSkillRsp>, isRegister);
        registerCmd(&GrowthUpModule::onChange<GCUseGrowthDanNotify>, isRegister);
        registerCmd(&GrowthUpModule::onChange<GCUseQualityDanNofity>, isRegister);
        registerCmd(&GrowthUpModule::onChange<GCMateWelfareNotify>, isRegister);
        registerCmd(&GrowthUpModule::onChange<GCItemChangeNotify>, isRegister);
    }

private:
    // A group goes by one of its own types. Wings of the role, E_FA_QI and E_SHEN_BING form one,
    // the child stands alone, and whatever isn't named here, E_PET_WING included, falls to the
    // pets.
    static int groupOf(int type) {
        if (type == E_CHILD_ADWANCE) return E_CHILD_ADWANCE;
        return type == E_ROLE_WING || type == E_FA_QI || type == E_SHEN_BING ? E_ROLE_WING : E_PET;
    }
    // Taels that one system has taken are missing for the others.
    template <class News> void onChange(const News&) {
        // The news isn't looked at, as one change may alter what can be paid for in the other
        // systems too.
        for (const Page& page : Pages) updateRed(page.number);
    }

    int _group = E_PET;
    bool _isBuilt = false;
};
ZK_MODULE(GrowthUpModule)

} // namespace
} // namespace zk
