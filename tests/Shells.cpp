/*
 * Opens tabbed screens while a test decides which functions are open, and checks which page comes
 * up. A pushed function message sets the states first; then the screen is opened with or without a
 * wanted page, and its tabs and events are tried.
 */
#include "events/Forge.h"
#include "loaddata/Compound.h"
#include "loaddata/Forge.h"
#include "protocol/Player.h"
#include "state/item/ForgeManager.h"
#include "support/PlayerTest.h"

namespace zk {
namespace {

// Screens with a column of tabs, whose pages others build.
class Shells : public PlayerTest {
protected:
    void SetUp() override { enterGame(); }
    // All ids travel in one message, with state 1 for open and 0 for closed.
    void functions(std::vector<int> open, std::vector<int> closed = {}) {
        GCUpdataFuncRsp change;
        for (int id : open) change.funcState.push_back({id, 1});
        for (int id : closed) change.funcState.push_back({id, 0});
        push(change);
    }
    static int forge(ForgeManager::typeList page) { return ForgeManager::openFunction(page); }
};

TEST_F(Shells, AnOpeningFallsBackOnlyWhenNoPageIsAskedFor) {
    functions({308}, {307});
    // With 307 closed, asking for page 1 is refused outright instead of landing on what 308 opens.
    EXPECT_FALSE(open(CompoundData{.openPage = 1}));
    ASSERT_TRUE(open(CompoundData{}));
    EXPECT_FALSE(sees("EquipCompoundPanel"));
    wait(.2);
    shot("compound");
    functions({}, {308});
    close("Compound");
    EXPECT_FALSE(open(CompoundData{})) << "nothing is open";
}

TEST_F(Shells, TheForgeTurnsItsPages) {
    using Forge = ForgeManager;
    functions({forge(Forge::type_intensify), forge(Forge::type_gemmounting), forge(Forge::type_smelt)},
              {forge(Forge::type_equipSuit)});
    ASSERT_TRUE(open(ForgeData{.openPage = Forge::type_gemmounting}));
    wait(.2);
    EXPECT_EQ(the<Forge>().getSelectedIndex(), Forge::type_gemmounting);
    shot("forge-tabs");
    the<EventManager>().dispatchEvent(EventName::FORGE_MODULE_SELECT_PAGE, int(Forge::type_intensify));
    EXPECT_TRUE(sees("当前可强化装备"));
    // Tapping the tab of a closed function must leave the current page standing.
    tap("套装");
    EXPECT_TRUE(sees("当前可强化装备")) << "it isn't open yet";
    close("Forge");
    // The manager keeps the selected page, so it can still be read after the window has closed.
    EXPECT_EQ(the<Forge>().getSelectedIndex(), Forge::type_intensify);
    EXPECT_FALSE(open(ForgeData{.openPage = Forge::type_equipSuit}));
    EXPECT_TRUE(open(ForgeData{.openPage = Forge::type_smelt})) << "a page without a tab";
    wait(.1);
    EXPECT_EQ(the<Forge>().getSelectedIndex(), Forge::type_smelt);
}

} // namespace
} // namespace zk
