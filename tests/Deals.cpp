/*
 * Checks that goods and money change hands between players exactly once or not at all, by direct
 * swap and at the market. A swap runs through a request, the partner's consent, an offer and a
 * sign of readiness from each side in Deal, and a confirmation from each in DealSure; only the
 * second confirmation moves anything. The tests note what both players own at the practice server
 * beforehand and compare it afterwards, while the windows are driven on both clients in turn.
 * Refusals, full bags, a lost connection and a long random run must leave the totals untouched.
 */
#include "loaddata/Role.h"
#include "module/manager/DealManager.h"
#include "protocol/GameDef.h"
#include "protocol/RoleProp.h"
#include "state/item/BagManager.h"
#include "state/shop/ConsignManager.h"
#include "support/TwoClientsTest.h"
#include "support/TwoPlayersTest.h"

#include <algorithm>
#include <functional>
#include <random>

namespace zk {
namespace {

constexpr ItemId Gem = 0x200C0103, Potion = 0x30120002, Blade = 0x1F104000;

// What somebody has, whatever its place in his bag.
struct Belongings {
    // Piles of the same kind and level are added up. The comparison is that of std::map, so a kind
    // with count 0 isn't equal to a missing one; expected values must erase what has been given
    // away entirely.
    std::map<std::pair<ItemId, int>, int> items{}; // by kind and level
    std::int64_t gold = 0, tael = 0;
    bool operator==(const Belongings&) const = default;
};
// Reads the server's own record, not what a client shows, so a mistake in the display can't hide a
// loss. Goods on sale are no longer in the bag and aren't counted here.
Belongings of(PracticePlayer& player) {
    Belongings all{{}, player.prop(RoleProp::gold), player.prop(RoleProp::tael)};
    for (const auto& [pos, item] : player.items[GameDef::BAGTYPE_BAG])
        all.items[{item.itemId, item.level}] += item.count;
    return all;
}

void prepare(PracticePlayer& player) {
    player.setProp(RoleProp::gold, 1000);
    player.setProp(RoleProp::tael, 500);
    player.addItem(Gem, 10);
    player.addItem(Potion, 3);
    // The level is set on the piece just added, so of() files it under {Blade, 7}.
    player.addItem(Blade, 1)->level = 7;
    // These five stay apart from the ten above: getItemCount(Gem, 1) sees only the ten, while of()
    // counts 15. Searches with find(Gem, 1) are meant to get the pile of ten.
    player.addItem(Gem, 5, 0);
}

class TwoClients : public TwoClientsTest {
protected:
    void SetUp() override {
        TwoClientsTest::SetUp();
        for (PracticePlayer* player : {first, other}) prepare(*player);
        both(.2);
    }
};

TEST_F(TwoClients, SwapWhatBothHaveSeenAndAgreedTo) {
    Belongings before = of(*first), others = of(*other);
    open(PlayerMenuData{{{other->role.playerId, "青衫客", 2}}});
    tap("申请交易");
    EXPECT_FALSE(isOpen(PlayerMenuData::key));
    both(.2);
    // A second request while the first is still open. One consent must be enough, and it must lead
    // to one deal.
    the<DealManager>().requestToDeal(other->role.playerId, "青衫客"); // he can't wait
    both(.2);
    second->turn([&] {
        EXPECT_TRUE(sees("申请与您交易"));
        tap("确定");
    });
    both(.5);
    ASSERT_TRUE(isOpen("Deal"));
    shot("deal");
    second->turn([&] {
        ASSERT_TRUE(isOpen("Deal"));
        tap("玄甲战刃");
        shot("deal-select");
        tap("放入");
        tap("准备完毕");
    });
    both(.2);
    tap("1000"); // what he has
    // Putting in from 1000 leaves 999 on show and a sum of 1. The next one sets the sum again
    // instead of adding to it, so it is still 1, and the 300 that follow don't become 301.
    tap("放入");
    tap("999");
    tap("放入");
    EXPECT_EQ(the<DealManager>().getLocalDealMoney(RoleProp::gold), 1) << "the sum is chosen anew";
    the<DealManager>().pushDealMoney(RoleProp::gold, 300, false);
    the<DealManager>().pushDealItem(the<BagManager>().find(Gem, 1).pos, 4, false);
    frame();
    shot("deal-offer");
    // The partner was ready before this side had offered anything; his readiness has to be seen
    // here and to last while the offer is made.
    EXPECT_TRUE(sees("对方准备完毕"));
    tap("准备完毕");
    both(.2);
    shot("deal-sure");
    Node* blade = find("玄甲战刃");
    ASSERT_TRUE(blade);
    tapAt(blade->toScreen(Point{-50, blade->height() / 2})); // its picture
    both(.1);
    EXPECT_TRUE(sees("武士装备"));
    EXPECT_FALSE(sees("出售")) << "it isn't his yet";
    close("SoldierEquipTips");
    tap("确认交易");
    both(.2);
    EXPECT_EQ(of(*first), before) << "one alone has agreed";
    second->turn([&] {
        EXPECT_TRUE(sees("300"));
        tap("确认交易");
    });
    both(.2);
    reads("交易完成");
    EXPECT_FALSE(isOpen("DealSure"));
    before.gold -= 300, others.gold += 300;
    before.items[{Gem, 0}] -= 4, others.items[{Gem, 0}] += 4;
    // The first now has two blades of level 7, the other none. His entry is erased, since one with
    // count 0 would make the comparison fail.
    ++before.items[{Blade, 7}], others.items.erase({Blade, 7});
    EXPECT_EQ(of(*first), before);
    EXPECT_EQ(of(*other), others);
    EXPECT_EQ(the<BagManager>().getItemCount(Blade), 2) << "the bag shows it";
}

TEST_F(TwoClients, HearWhyNothingComesOfAQuestion) {
    // Pushed straight into the other's client, so no third player is needed. It only has to keep
    // him occupied while the real request arrives.
    second->turn([&] { push(GCTradeInviteNotify{{"900001", "花满楼"}}); });
    the<DealManager>().requestToDeal(other->role.playerId, "青衫客");
    reads("青衫客正忙"); // he thinks about another one's question
    second->turn([&] { tap("取消"); });
    both(3);
    the<DealManager>().requestToDeal(other->role.playerId, "青衫客");
    both(.2);
    second->turn([&] { tap("取消"); });
    reads("青衫客拒绝了您的交易申请");
}

// Both have offered something, and the first one has agreed.
class BrokenSwap : public TwoClients {
protected:
    // Leaves the swap one step before its end: the first has offered 200 gold, a gem and the blade
    // and has confirmed, the other has offered 100 gold and a gem and has not. Both must be free
    // and own these things. Whatever the other does next decides the outcome.
    void agreeAlone() {
        ASSERT_TRUE(the<DealManager>().requestToDeal(other->role.playerId, "青衫客"));
        both(.1);
        second->turn([&] { tap("确定"); });
        both(.1);
        offer(200, {Gem, Blade});
        second->turn([&] { offer(100, {Gem}); });
        both(.1);
        tap("确认交易");
        both(.1);
        ASSERT_TRUE(the<DealManager>().isSure(true));
    }
    // Acts for the client whose turn it is. DealSure is opened before Deal is closed, so at no
    // moment is the client without a window for the running deal.
    static void offer(int gold, std::initializer_list<ItemId> items) {
        auto& deals = the<DealManager>();
        for (ItemId item : items) deals.pushDealItem(the<BagManager>().find(item, 1).pos, 1, false);
        deals.pushDealMoney(RoleProp::gold, gold, false);
        deals.sendReady();
        the<ModuleManager>().open("DealSure");
        the<ModuleManager>().close("Deal");
    }
    void fill(PracticePlayer& player) {
        // Runs until addItem finds no place and gives back null.
        while (player.addItem(0x10115460, 1, 0)) {
        }
    }
};

TEST_F(BrokenSwap, LeavesEachSideWithWhatItHad) {
    const std::pair<const char*, std::function<void()>> Breaks[] = {
        {"he presses the cross and says yes",
         [&] {
             second->turn([&] {
                 open("DealSure");
                 // Hits the cross by its place on the screen; the tap on 确定 then answers the
                 // question that follows.
                 tapAt({1135, 621});
                 tap("确定");
             });
         }},
        {"his window closes", [&] { second->turn([&] { close("DealSure"); }); }},
        {"he offers something else", [&] { second->turn([&] { the<MsgManager>().request(CGTradeReadyReq{}); }); }},
        {"time runs out", [&] { both(91); }},
    };
    for (const auto& [how, breaks] : Breaks) {
        // Noted anew for each round and before anything is offered, so the comparison also shows
        // that offering alone takes nothing away.
        Belongings before = of(*first), others = of(*other);
        agreeAlone();
        breaks();
        both(.3);
        EXPECT_EQ(of(*first), before) << how;
        EXPECT_EQ(of(*other), others) << how;
        reads("双方物品均未变动");
        for (auto screen : {"Deal", "DealSure"}) EXPECT_FALSE(isOpen(screen)) << how;
        second->turn([&] { EXPECT_FALSE(isOpen("DealSure")) << how; });
        // Each round ends with the same message. It has to vanish first, or reads could find the
        // one of the round before.
        both(6);
    }
}

TEST_F(BrokenSwap, NeedsRoomAndAllThatWasOffered) {
    agreeAlone();
    fill(*other); // the gem finds a pile, the blade no place
    // Noted after the bag was filled, as the filling belongs to what he has.
    Belongings before = of(*first), others = of(*other);
    second->turn([&] { tap("确认交易"); });
    both(.2);
    EXPECT_EQ(of(*first), before);
    EXPECT_EQ(of(*other), others);
    reads("有一方背包已满");
    both(6);

    agreeAlone();
    second->turn([&] { // what he has offered is on sale now
        the<MsgManager>().request(CGConsignAddBoothReq{the<BagManager>().find(Gem, 1).pos, 10, 1000});
    });
    both(.1);
    // Putting the ten gems on sale took them out of his bag and leaves 15 - 10 = 5, so his side
    // has to be noted again. The first player's note still holds, since the failed swap changed
    // nothing.
    others = of(*other);
    EXPECT_EQ(others.items[std::pair(Gem, 0)], 5);
    second->turn([&] { tap("确认交易"); });
    both(.2);
    reads("交易物品发生变化");
    EXPECT_EQ(of(*first), before);
    EXPECT_EQ(of(*other), others);
}

TEST_F(BrokenSwap, SurvivesALostConnection) {
    Belongings before = of(*first), others = of(*other);
    agreeAlone();
    second->turn([&] {
        cut();
        frame();
        EXPECT_FALSE(isOpen("DealSure"));
    });
    // Only the first client runs on here; it has to learn from the server that the partner is gone
    // and close its window.
    for (int i = 0; i < 30; ++i) frame();
    EXPECT_TRUE(sees("青衫客已离开"));
    EXPECT_FALSE(isOpen("DealSure"));
    EXPECT_EQ(of(*first), before);
    // His connection is gone, so his side is read from the role the server keeps for his name. The
    // gold must be unchanged and the gems still 10 + 5.
    PracticeRole& away = server().rolesOf("青衫客").front();
    EXPECT_EQ(away.role.baseAttr[RoleProp::gold], others.gold);
    int gems = 0;
    for (const auto& [pos, item] : away.items[GameDef::BAGTYPE_BAG]) gems += item.itemId == Gem ? item.count : 0;
    EXPECT_EQ(gems, 15);
}

// Each piece is somebody's at any time, and so is each coin.
TEST_F(TwoClients, BuyFromEachOtherAtTheMarket) {
    Belongings before = of(*first), others = of(*other);
    // Four gems at 77 each: the buyer below takes one and pays 77, and three stay on the stall.
    the<MsgManager>().request(CGConsignAddBoothReq{the<BagManager>().find(Gem, 1).pos, 4, 77}); // too dear for others
    both(.1);
    ASSERT_EQ(the<ConsignManager>().getStalls().size(), 1u);
    ItemSId onSale = the<ConsignManager>().getStalls().front().itemData.sId;
    second->turn([&] { open("Consign"); });
    for (auto what : {"宝石", "攻击宝石", "77"}) { // the last one is his price
        both(.8);
        second->turn([&] { tap(what); });
    }
    second->turn([&] { tap("购买", 2); });
    both(.2);
    second->turn([&] {
        EXPECT_TRUE(sees(first->role.roleName));
        tap("购买", 2);
    });
    both(.3);
    ++others.items[{Gem, 0}], others.gold -= 77;
    EXPECT_EQ(of(*other), others);
    // Taking the rest back returns three gems, so the seller is short of only the one sold. His
    // tael must equal the sum noted before the offer, which shows that the deposit has come back.
    the<MsgManager>().request(CGConsignSubBoothReq{onSale});
    both(.1);
    --before.items[{Gem, 0}], before.gold += 77;
    EXPECT_EQ(of(*first), before) << "with the deposit";
    second->turn([&] {
        // Buys from a stall that has just been cleared. The buyer's list may still show the lot,
        // so the refusal has to cost him nothing and also take the lot off his list; the two
        // frames give the answer time to arrive.
        the<MsgManager>().request(CGConsignBuyReq{onSale, 1});
        second->frame();
        second->frame();
        EXPECT_FALSE(std::ranges::count(the<ConsignManager>().getConsignItems(), onSale, [](const ConsignItem& one) {
            return one.itemData.sId;
        })) << "who comes too late sees what is left";
    });
    EXPECT_EQ(of(*other), others);
}

// Whatever both do, and in whatever order: each piece and each coin is somebody's, or on sale.
TEST_F(TwoClients, MakeAndLoseNothing) {
    constexpr int Cells = 25, Steps = 1500, Deposit = 100;
    // The fixed seed gives the same run each time, so a failure reported at some step can be
    // repeated.
    std::mt19937 random(7);
    auto pick = [&](int below) { return int(random() % unsigned(below)); };
    // Adds up both bags and both sets of stalls. Every lot on sale also binds a deposit of 100
    // tael, which is missing from the bag's owner and must be counted in. The stalls are those the
    // clients know, so both must be up to date when this is called.
    auto everything = [&] {
        Belongings all = of(*first), others = of(*other);
        all.gold += others.gold, all.tael += others.tael;
        for (const auto& [kind, count] : others.items) all.items[kind] += count;
        auto addStalls = [&] {
            for (const ConsignItem& lot : the<ConsignManager>().getStalls()) {
                all.items[{lot.itemData.itemId, lot.itemData.level}] += lot.itemData.count;
                all.tael += Deposit;
            }
        };
        addStalls();
        second->turn(addStalls);
        return all;
    };
    // Many of these acts make no sense at the moment they are drawn, such as offering an empty
    // cell or confirming without a deal, and must then change nothing. The confirmation stands
    // here twice, because a swap needs it from both sides and would otherwise seldom be completed.
    const std::function<void(const PlayerId& partner)> Acts[] = {
        [](const PlayerId& partner) { the<DealManager>().requestToDeal(partner, "他"); },
        [&](const PlayerId&) {
            if (sees("申请与您交易")) tap(pick(4) ? "确定" : "取消");
        },
        [&](const PlayerId&) { the<DealManager>().pushDealItem(1 + pick(Cells), 1 + pick(9), pick(4) == 0); },
        [&](const PlayerId&) { the<DealManager>().pushDealMoney(RoleProp::gold, pick(600), false); },
        [&](const PlayerId&) {
            if (isOpen("Deal")) tap("准备完毕");
        },
        [](const PlayerId&) { the<DealManager>().onSureDeal(); },
        [](const PlayerId&) { the<DealManager>().onSureDeal(); },
        [&](const PlayerId&) {
            // Gives up only one time in six, so that enough deals live long enough to be
            // completed.
            if (pick(6) == 0) the<DealManager>().cancelDeal();
        },
        [&](const PlayerId&) {
            the<MsgManager>().request(CGConsignAddBoothReq{1 + pick(Cells), 1 + pick(8), 500});
        },
        [](const PlayerId&) {
            const auto& stalls = the<ConsignManager>().getStalls();
            if (!stalls.empty()) the<MsgManager>().request(CGConsignSubBoothReq{stalls.front().itemData.sId});
        },
        [](const PlayerId& partner) {
            the<MsgManager>().request(CGGetConsignItemsReq{});
            const auto& lots = the<ConsignManager>().getConsignItems();
            auto his = std::ranges::find(lots, partner, &ConsignItem::playerId);
            if (his != lots.end()) the<MsgManager>().request(CGConsignBuyReq{his->itemData.sId, 1});
        },
    };
    for (PracticePlayer* player : {first, other})
        while (player->items[GameDef::BAGTYPE_BAG].size() < Cells - 3) player->addItem(0x10115460, 1, 0);
    both(.1);
    const Belongings before = everything();
    int swaps = 0;
    for (int step = 0; step < Steps; ++step) {
        const auto& act = Acts[pick(std::size(Acts))];
        if (pick(2)) act(other->role.playerId);
        else second->turn([&] { act(first->role.playerId); });
        both(pick(3) / 60.);
        // Counts the steps at which the message is in sight, so one swap may count several times.
        // It serves only for the check at the end: a run without a single completed swap would
        // prove little.
        swaps += sees("交易完成");
        if (step % 20) continue;
        // The clients get time to hear of the last act, because the sum includes their stalls. The
        // check comes with every twentieth step, 75 times in all.
        both(.05);
        ASSERT_EQ(everything(), before) << "step " << step;
        // The server's count includes the five gems that getItemCount(Gem, 1) leaves out.
        // Subtracting 5 relies on those never changing hands.
        EXPECT_EQ(the<BagManager>().getItemCount(Gem, 1), first->itemCount(Gem) - 5) << "the bag shows what is there";
    }
    EXPECT_GT(swaps, 0);
}

// People of the practice game swap, too: they buy what the player offers.
TEST_F(TwoClients, PeopleSwapToo) {
    std::int64_t gold = first->prop(RoleProp::gold);
    ASSERT_TRUE(the<DealManager>().requestToDeal("practice-1", "云中鹤"));
    // This partner acts by himself, without a second client to drive him. So each of his moves is
    // awaited with comes, for up to 10 seconds.
    ASSERT_TRUE(comes([&] { return isOpen("Deal"); }, 10));
    the<DealManager>().pushDealItem(the<BagManager>().find(Gem, 1).pos, 10, false);
    frame();
    tap("准备完毕");
    ASSERT_TRUE(comes([&] { return the<DealManager>().isPrepare(false); }, 10));
    // He offers 288 for the ten gems, and exactly this sum must be added once both have confirmed.
    EXPECT_TRUE(sees("288"));
    tap("确认交易");
    ASSERT_TRUE(comes([&] { return !isOpen("DealSure"); }, 10));
    EXPECT_EQ(first->prop(RoleProp::gold), gold + 288);
    EXPECT_EQ(the<BagManager>().getItemCount(Gem, 1), 0);
}

} // namespace
} // namespace zk
