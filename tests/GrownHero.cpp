/*
 * Plays the practice account as its player would first meet it and checks the dots, hints, values
 * and rankings that he finds. The tests act through the windows or send requests straight to the
 * server, then read the client's managers or the server's record of the hero. Waits or single
 * frames stand between an action and its check, because answers take time to arrive. The expected
 * sets follow from the account's content, so changing that content means changing them too.
 */
#include "core/RedPointManager.h"
#include "core/Tables.h"
#include "loaddata/Rank.h"
#include "practice/PracticeServer.h"
#include "protocol/Bag.h"
#include "protocol/GameDef.h"
#include "protocol/GameEnum.h"
#include "protocol/RoleProp.h"
#include "state/activity/RankManager.h"
#include "state/growth/DrugManager.h"
#include "state/growth/GrowthSystemManager.h"
#include "state/item/ElevateTipsManager.h"
#include "state/player/RoleManager.h"
#include "support/PlayerTest.h"
#include "tables/Main.h"

#include <algorithm>
#include <set>

namespace zk {
namespace {

// The hero of the account to try the game with, when his player first meets him.
class GrownHero : public PlayerTest {
protected:
    // Runs before a test enters the game, so the server holds no startsWith value when the hero
    // logs in.
    GrownHero() { server().startsWith.reset(); }
    static std::set<int> marked() {
        std::set<int> icons;
        for (const auto& [key, icon] : require<MainIconConfig>())
            if (the<RedPointManager>().isIconMarked(int(key.number))) icons.insert(int(key.number));
        return icons;
    }
    static constexpr int SoloCopies = 116, Copies = 8, Activities = 6, Welfare = 103, Achievements = 144, Forge = 162,
                         Pets = 163, Compound = 165, Hero = ENUM::ICON_ID::ROLE, Guild = ENUM::ICON_ID::GANG,
                         Hints = ENUM::ICON_ID::TISHI;
};

TEST_F(GrownHero, IsToldOfLittleAndCanDoAllOfIt) {
    enterMainScreen(30);
    // Comparing whole sets fails on a surplus dot as well as on a missing one.
    EXPECT_EQ(marked(), (std::set<int>{Activities, Copies, Hero, Welfare, SoloCopies, Achievements, Hints, Forge, Pets,
                                       Compound, Guild})); // the hero's for plain equipment, which he can devour
    EXPECT_FALSE(the<DrugManager>().getRedState());
    std::set<std::string> hints;
    for (const ElevateTipsConfig* hint : the<ElevateTipsManager>().getShowTipsCfgList()) hints.insert(hint->name);
    EXPECT_EQ(hints, (std::set<std::string>{"装备强化", "骑宠"}));

    // A dot goes with what it stands for.
    open("Achievement");
    wait(1);
    tap("领取");
    wait(1);
    EXPECT_FALSE(marked().contains(Achievements));
    close("Achievement");
    open("Benefit");
    tap("签到");
    wait(1);
    tap("祈福");
    wait(1);
    tap("免费祈福");
    wait(1);
    EXPECT_FALSE(marked().contains(Welfare));
}

TEST_F(GrownHero, CanEnterWhatAHigherVipLevelOpens) {
    constexpr int VipTab = 39;
    enterGame();
    EXPECT_FALSE(the<RedPointManager>().getRedState(VipTab));
    server().player()->setProp(RoleProp::vipLevel, 8);
    wait(1.5);
    EXPECT_TRUE(the<RedPointManager>().getRedState(VipTab));
}

TEST_F(GrownHero, LosesWithHisEquipmentWhatItGivesHimAndNoMore) {
    enterGame();
    PracticePlayer& hero = *server().player();
    // Pieces taken off are looked up in the bag below, so it needs cells for them.
    hero.setProp(RoleProp::cellNum, 400);
    auto worth = [&hero] {
        return std::vector{hero.prop(RoleProp::attack), hero.prop(RoleProp::defense), hero.prop(RoleProp::maxHp),
                           hero.role.power};
    };
    // The frame lets each request take effect before the next one reads the hero's items.
    auto ask = [this](const auto& request) { the<MsgManager>().request(request), frame(); };
    std::vector<ItemSId> pieces;
    for (const auto& [slot, piece] : hero.items[GameDef::BAGTYPE_EQUIP]) pieces.push_back(piece.sId);
    std::vector<std::int64_t> before;
    for (int round : {1, 2}) {
        // Iterates over a copy, because undressing changes the very map that is being walked.
        for (const auto& [slot, piece] : std::map(hero.items[GameDef::BAGTYPE_EQUIP]))
            ask(CGUndressEquipReq{GameDef::BAGTYPE_EQUIP, slot});
        EXPECT_GT(std::ranges::min(worth()), 0);
        // Pieces a, b, c go on as c, b, a in round 1 and as a, b, c in round 2, so a bonus that
        // depended on the order would show as a difference.
        std::ranges::reverse(pieces); // some add a share of what the others give
        for (ItemSId id : pieces) {
            const auto& bag = hero.items[GameDef::BAGTYPE_BAG];
            // Searched by sId, which stays with the piece; the key found with it is the bag
            // position that the request needs.
            auto piece = std::ranges::find(bag, id, [](const auto& item) { return item.second.sId; });
            if (piece != bag.end()) ask(CGDressEquipReq{piece->first});
        }
        // Round 1 only supplies the values that round 2 is held against.
        if (round == 2) EXPECT_EQ(worth(), before);
        before = worth();
    }
}

TEST_F(GrownHero, IsRankedByThePowerThatHisPagesTell) {
    enterGame();
    open(RankData{.rankType = RankType::mountType});
    wait(1);
    tap("我的排名");
    wait(1);
    const RankPlayer* own = the<RankManager>().getPlayerRankData(the<RoleManager>().getPlayerId());
    ASSERT_TRUE(own);
    auto told = [](int type) { return the<GrowthSystemManager>().getCurSystemUpPower(type); };
    // A tolerance of 1 allows for fractions between the two figures.
    EXPECT_NEAR(double(own->mountPower), told(GrowthSystemType::E_MOUNT), 1);
    EXPECT_NEAR(double(own->petPower), told(GrowthSystemType::E_PET), 1);
    EXPECT_NEAR(double(own->featherPower), told(GrowthSystemType::E_ROLE_WING), 1);
}

} // namespace
} // namespace zk
