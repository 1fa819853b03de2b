/*
 * Pushes gains of properties, items and power to a client on its main screen and checks what flies
 * there at set moments. Numbers and items are read from the nodes of the plot layer, told apart by
 * z order, while power is followed through the module "PowerUp" and the texts on screen. The waits
 * of a test add up, so changing one shifts the moments that later expectations look at. Pauses of
 * several seconds between parts let old tips go, so that they don't mix with the next ones.
 */
#include "engine/DigitText.h"
#include "engine/Sprite.h"
#include "loaddata/Copy.h"
#include "module/LayerManager.h"
#include "module/common/item/ItemCell.h"
#include "practice/PracticeServer.h"
#include "protocol/Bag.h"
#include "protocol/Player.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"
#include "support/PlayerTest.h"
#include "tables/Item.h"

namespace zk {
namespace {

// The tests count on places from FreePlace on being empty at first: what arrives there is expected
// to be told with its whole count.
constexpr ItemId Potion = 0x20010001, Sword = 0x10114320, Copper = 0xA0300001;
constexpr int FreePlace = 90;

class FloatingTips : public PlayerTest {
    // Goes depth first through the tips with the given z order, so results come in the order of
    // the tree. The null in decltype only names the result type; tell is not called with it.
    template <class Kind, class Tell> auto fly(Tell tell, int order) {
        std::vector<decltype(tell(nullptr))> found;
        auto search = [&](auto& self, Node* node) -> void {
            // A match ends this branch, so a Kind inside another Kind is not listed.
            if (auto* kind = dynamic_cast<Kind*>(node)) return found.push_back(tell(kind));
            for (const Ref<Node>& child : node->children()) self(self, child.get());
        };
        for (const Ref<Node>& tip : the<LayerManager>().getLayer(LAYER::PLOT_LAYER)->children())
            if (tip->z() == order) search(search, tip.get());
        return found;
    }

protected:
    void start() { enterMainScreen(10); }
    // The message carries new totals, not differences, hence the current value is added. A second
    // gain builds on the first: 200 and 300 of tael come to 500.
    void gain(const PropMap& gains) {
        GCPlayerDataUpdata update;
        for (auto [key, by] : gains) update.baseAttr[key] = the<RoleManager>().getProp(key) + by;
        push(update);
    }
    // The count is the new total at that place, and the place serves as sId, too. Going from 5 to
    // 8 at one place is therefore a gain of 3.
    void have(ItemId itemId, int count, int pos = FreePlace) {
        push(GCItemChangeNotify{{{.itemId = itemId, .sId = ItemSId(pos), .bagType = 1, .pos = pos, .count = count}}});
    }

    // What flies there: numbers of gained properties, items with their counts.
    std::vector<std::string> gains() {
        return fly<DigitText>([](DigitText* each) { return each->text(); }, 100000);
    }
    std::vector<std::pair<ItemId, int>> items() {
        auto tell = [](ItemCell* cell) {
            return std::pair(cell->getItemData()->getItemId(), cell->getItemData()->getCount());
        };
        return fly<ItemCell>(tell, 100001);
    }
};

using Texts = std::vector<std::string>;
using Items = std::vector<std::pair<ItemId, int>>;

TEST_F(FloatingTips, GainedPropertiesLeaveInBatches) {
    start();
    gain({{RoleProp::attack, 120}, {RoleProp::defense, -5}, {RoleProp::hp, 1}, {RoleProp::energy, 7}});
    // The first number comes between .9 and 1.1 seconds after the gain.
    wait(.9);
    EXPECT_EQ(gains(), Texts());
    wait(.2);
    EXPECT_EQ(gains(), Texts{"120"});
    wait(6);
    EXPECT_EQ(gains(), Texts());

    PropMap ten;
    // Values equal their keys, so each text tells which property it belongs to.
    for (int key = 5; key < 15; ++key) ten[key] = key;
    gain(ten);
    // One number at about 1.1 seconds and seven more at .33 each: eight are out after 3.41
    // seconds. The ninth and tenth, 13 and 14, form the next batch, out by 5.81.
    wait(1.1 + 7 * .33);
    EXPECT_EQ(gains(), (Texts{"5", "6", "7", "8", "9", "10", "11", "12"}));
    wait(.6);
    shot("tips-properties");
    wait(1.3);
    EXPECT_EQ(gains().back(), "12") << "the others wait for the next batch";
    wait(.5);
    EXPECT_EQ(gains().back(), "14");
    gain({{RoleProp::attack, 1}});
    gain({{RoleProp::attack, 2}});
    wait(6);
    close("Main");
    gain({{RoleProp::attack, 1}});
    wait(10);
    EXPECT_EQ(gains(), Texts());
}

TEST_F(FloatingTips, ItemsShowByHowManyTheyAreMore) {
    start();
    have(Sword, 1);
    have(Potion, 5, FreePlace + 1);
    wait(.8);
    EXPECT_EQ(items(), (Items{{Sword, 1}})) << "it shows at once";
    shot("tips-item-banner");
    wait(1.4);
    EXPECT_EQ(items(), (Items{{Potion, 5}}));
    wait(5);
    have(Potion, 8, FreePlace + 1);
    wait(1.4);
    EXPECT_EQ(items(), (Items{{Potion, 3}}));
    wait(5);
    // 2 is less than the 8 before, so there is nothing to tell.
    have(Potion, 2, FreePlace + 1);
    wait(1.4);
    EXPECT_EQ(items(), Items()) << "some have gone";
}

TEST_F(FloatingTips, IconsFlyOffThreeAtATime) {
    start();
    // The count differs at each place, 1 to 4, so it shows which potions fly together.
    for (int i = 1; i < 5; ++i) have(Potion, i, FreePlace + i);
    for (int part : {200, 300}) gain({{RoleProp::tael, part}}); // money is told in one sum
    // Copper, though gained last, leads the first three; potions 3 and 4 follow once these have
    // gone.
    wait(1.7);
    EXPECT_EQ(items(), (Items{{Copper, 500}, {Potion, 1}, {Potion, 2}}));
    shot("tips-items");
    wait(3.1);
    EXPECT_EQ(items(), Items());
    wait(.7);
    EXPECT_EQ(items(), (Items{{Potion, 3}, {Potion, 4}}));
    // Banners come one by one.
    wait(3);
    have(Sword, 1, FreePlace + 5);
    have(Sword, 1, FreePlace + 6);
    // By now the first sword has gone and the second is yet to show; 4.9 seconds after the gain it
    // is there.
    wait(2.5);
    EXPECT_EQ(items(), Items());
    wait(2.4);
    EXPECT_EQ(items(), (Items{{Sword, 1}}));
}

TEST_F(FloatingTips, WhatAGrownHeroHasFromTheStartIsNoGain) {
    server().startsWith.reset();
    enterMainScreen(0);
    Texts told;
    // Looks every half second for eight seconds, as a single look at the end would miss tips that
    // have come and gone.
    for (int i = 0; i < 16; ++i) {
        wait(.5);
        for (const std::string& gain : gains()) told.push_back(gain);
    }
    EXPECT_EQ(told, Texts());
}

TEST_F(FloatingTips, FitAllScreens) {
    for (Size size : {Size{1280, 960}, Size{1600, 720}}) {
        resize(size);
        start();
        gain({{RoleProp::maxHp, 1200}, {RoleProp::attack, 85}, {RoleProp::tael, 500}, {RoleProp::power, 12345678}});
        // Gives places 96 and 94, so the sword of the second round is a new item and not an
        // unchanged count at the same place.
        have(Sword, 1, FreePlace + int(size.width) % 7);
        wait(1.8);
        shot("tips-" + std::to_string(int(size.width)) + "x" + std::to_string(int(size.height)));
        close("Main");
        close("World");
        wait(.1);
    }
}

TEST_F(FloatingTips, EquipmentOfThePracticeServerMakesStronger) {
    startsWith({"Bag"});
    start();
    // The pair is copied out of the map, so dressing the piece can't take it away from the code
    // below.
    const auto [id, piece] = *the<BagManager>().getBagIdItems().at(0x10414320).begin();
    std::map<int, std::int64_t> more; // the best attributes that this piece was won with count, too
    for (const auto& attributes : {the<BagManager>().getCfg(piece->getItemId())->attr, piece->getExtraAttrList()})
        for (const ItemAttr& attr : attributes) more[attr.key] += attr.value;
    the<BagManager>().dressEquip(id);
    wait(2.5);
    Texts told;
    // The map is sorted by key, which is also the order expected of the flying numbers.
    for (const auto& [key, value] : more) told.push_back(std::to_string(value));
    EXPECT_EQ(gains(), told);
    EXPECT_TRUE(the<ModuleManager>().isOpen("PowerUp"));
}

TEST_F(FloatingTips, PowerRollsAndStops) {
    start();
    auto isOpen = [] { return the<ModuleManager>().isOpen("PowerUp"); };
    gain({{RoleProp::power, 1234}});
    ASSERT_TRUE(isOpen());
    wait(.35);
    shot("tips-power-rolling");
    wait(.6);
    shot("tips-power");
    // The power is shown digit by digit, so the single digits on screen are joined. Others may
    // stand around them, hence the search for a part of the text.
    auto digits = [&] {
        std::string read;
        for (const std::string& text : texts())
            if (text.size() == 1 && text[0] >= '0' && text[0] <= '9') read += text;
        return read;
    };
    EXPECT_NE(digits().find("1234"), std::string::npos) << digits();
    wait(1.2);
    gain({{RoleProp::power, 56}}); // while it fades
    wait(.7);
    shot("tips-power-again");
    EXPECT_NE(digits().find("56"), std::string::npos) << digits();
    // 2.2 seconds after the second gain it is still open, at 2.9 it has closed: the new gain has
    // started its time afresh.
    wait(1.5);
    EXPECT_TRUE(isOpen());
    wait(.7);
    EXPECT_FALSE(isOpen());
    gain({{RoleProp::power, -1}});
    EXPECT_FALSE(isOpen());
}

TEST_F(FloatingTips, PowerWaitsUntilAResultHasClosed) {
    start();
    // Three single sevens make up 777; more may be on screen.
    auto isTold = [this] {
        Texts all = texts();
        return std::ranges::count(all, "7") >= 3;
    };
    gain({{RoleProp::power, 777}});
    wait(1);
    ASSERT_TRUE(isTold());
    open(CopyOverData{.funcName = "createGoldBattleWin"});
    // By itself the power would have closed by now, yet it is told again after the result: it is
    // kept, not dropped.
    wait(3);
    shot("tips-power-result");
    EXPECT_FALSE(isTold()) << "it would lie on the button";
    close(CopyOverData::key);
    wait(1);
    EXPECT_TRUE(isTold());
}

} // namespace
} // namespace zk
