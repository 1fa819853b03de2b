#include "loaddata/Forge.h"

#include "loaddata/Main.h"
#include "practice/PracticeServer.h"
#include "state/item/BagManager.h"
#include "state/item/ForgeManager.h"
#include "state/player/RoleManager.h"
#include "support/PlayerTest.h"

namespace zk {
namespace {

class Forge : public PlayerTest {
protected:
    void SetUp() override {
        startsWith({"Forge"});
        enterGame();
        open(ForgeData{});
        wait(.7);
    }
    const EqstreData& weapon() { return the<BagManager>().getEqstreData(GameDef::WEAPON); }
};

TEST_F(Forge, EachBlowBringsASlotFurther) {
    ASSERT_TRUE(sees("观星剑"));
    EXPECT_TRUE(sees("0/100"));
    EXPECT_TRUE(sees("强化费用：205"));
    shot("forge-intensify");
    tap("强化", 2); // the first one is the tab
    wait(.3);
    EXPECT_EQ(weapon().intensifyExp, 10);
    EXPECT_TRUE(sees("10/100"));
    EXPECT_TRUE(sees("+ 10"));
    shot("forge-blow");
}

TEST_F(Forge, GoesOnByItselfUntilTheMoneyIsGone) {
    standIn({ConsumerGuideData::key});
    server().player()->setProp(RoleProp::tael, 205 * 9);
    frame();
    tap("自动强化");
    EXPECT_TRUE(sees("停止"));
    wait(10);
    EXPECT_TRUE(sees("自动强化"));
    EXPECT_EQ(weapon().intensifyLevel, 1);
    EXPECT_TRUE(isOpen(ConsumerGuideData::key)) << "ways to get more";
    shot("forge-level");
}

TEST_F(Forge, WhatIsDoneStandsLast) {
    close("Forge");
    EqstreData most{.intensifyLevel = the<ForgeManager>().getEquipIntensifyMax(0x10115460), .intensifyExp = 7};
    the<BagManager>().setEqstreData(GameDef::WEAPON, most);
    open(ForgeData{});
    wait(.7);
    EXPECT_FALSE(sees("MAX(超出7)"));
    drag({220, 200}, {220, 600});
    wait(1);
    tap("观星剑");
    EXPECT_TRUE(sees("MAX(超出7)"));
    forgetSent();
    tap("强化", 2);
    EXPECT_EQ(sent<CGIntensifyEquipReq>(), 0);
    EXPECT_TRUE(sees("该部位已强化到上限"));
    shot("forge-max");
}

TEST_F(Forge, TellsWhoeverWearsNothing) {
    close("Forge");
    for (const auto& [slot, worn] : ItemMap(the<BagManager>().getEquips()))
        push(GCItemChangeNotify{{{.bagType = GameDef::BAGTYPE_EQUIP, .pos = slot}}});
    open(ForgeData{});
    wait(.7);
    EXPECT_TRUE(sees("穿戴装备后才可强化"));
    shot("forge-nothing");
}

} // namespace
} // namespace zk
