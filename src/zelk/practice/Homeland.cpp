#include "protocol/Homeland.h"

#include "core/Date.h"
#include "core/Tables.h"
#include "practice/People.h"
#include "practice/World.h"
#include "protocol/RoleProp.h"
#include "tables/Homeland.h"

#include <algorithm>
#include <cmath>
#include <optional>

// Homes: each is a line of one scene, whose parts rise with money. Some of the people of the practice game have one.
namespace zk {
namespace {

enum Error : int { TooLittleGold = 3, TooLittleMaterial = 5, LevelTooLow = 6, NotUsable = 8 };
constexpr int Neighbours = 12, FirstLine = 100; // of the players' own homes

struct OwnHome {
    HomeData home{};
    int spaLeft = 0;
    std::string day{};
    std::vector<HomeLog> logs{};
    ZK_FIELDS(home, spaLeft, day, logs)
};
// The lines of the players' homes, for as long as the server keeps its accounts.
struct HomeLines {
    std::vector<PlayerId> owners{};
    ZK_FIELDS(owners)
};
struct HomeShown {
    int line = 0; // which home he has been told
};

const HomeSteadConfig& stead() { return requireRecord<HomeSteadConfig>(); }
const HomeUpgradeConfig* rowOf(int part, int level) { return require<HomeUpgradeConfig>().find(homeKey(part, level)); }

HomeData neighbour(int line) {
    RoleRecord owner = practicePerson(line * 9);
    int level = line % 6 + 2;
    return {.playerId = owner.playerId,
            .hostName = owner.roleName,
            .homeName = owner.roleName + "的家园",
            .state = line % 5 ? HomeState::Open : HomeState::Close,
            .homeLevel = level,
            .gateLevel = level,
            .wenLevel = level - 1,
            .bossGardenLevel = level - 1,
            .bossLevel = level};
}

HomeRow rowFor(const HomeData& home, std::int64_t power, int line) {
    return {home.playerId, home.hostName, home.homeLevel, power, line, home.state};
}

int lineOf(PracticePlayer& player) {
    auto& owners = player.server.common.data<HomeLines>().owners;
    auto found = std::ranges::find(owners, player.role.playerId);
    return found == owners.end() ? 0 : FirstLine + int(found - owners.begin());
}

// The home behind a line, as it is for this player.
std::optional<HomeData> homeAt(PracticePlayer& player, int line) {
    OwnHome& own = player.data<OwnHome>();
    std::string today = Date::now().format("%Y%m%d");
    if (std::exchange(own.day, today) != today) own.spaLeft = stead().spaTime;
    std::optional<HomeData> home;
    const auto& owners = player.server.common.data<HomeLines>().owners;
    if (line >= 1 && line <= Neighbours) home = neighbour(line);
    else if (line >= FirstLine && line < FirstLine + int(owners.size()))
        if (PracticeRole* owner = player.server.roleOf(owners[std::size_t(line - FirstLine)]))
            home = owner->data<OwnHome>().home;
    if (home) home->spaTime = own.spaLeft;
    return home;
}

template <class Answer> void tell(PracticePlayer& player) { player.send(Answer{*homeAt(player, lineOf(player))}); }

// Raises a part of his home for what its next level costs; false, and told why, when that can't be.
bool raise(PracticePlayer& player, int part, int& level) {
    const HomeData& home = player.data<OwnHome>().home;
    const HomeUpgradeConfig* next = lineOf(player) ? rowOf(part, level + 1) : nullptr;
    if (!next) return player.error(NotUsable), false;
    if (home.homeLevel < next->houseLevel || home.gateLevel < next->wallLevel) return player.error(LevelTooLow), false;
    if (!player.pay(next->cost.currency, next->cost.amount)) return player.error(TooLittleMaterial), false;
    ++level;
    return true;
}

} // namespace

ZK_NEW_ROLE {
    player.addProp(RoleProp::homeBi, 3000);
    player.addItem(stead().comWei.itemId, 30);
}

ZK_ANSWER(CGGetHomeListReq) {
    GCGetHomeListRsp all;
    for (int line = 1; line <= Neighbours; ++line)
        all.homeList.push_back(rowFor(neighbour(line), practicePerson(line * 9).power, line));
    const auto& owners = player.server.common.data<HomeLines>().owners;
    for (std::size_t i = 0; i < owners.size(); ++i)
        if (PracticeRole* owner = player.server.roleOf(owners[i]))
            all.homeList.push_back(rowFor(owner->data<OwnHome>().home, owner->role.power, FirstLine + int(i)));
    player.send(all);
}

ZK_ANSWER(CGBuildHomeReq) {
    const HomeUpgradeConfig* first = rowOf(int(HomeUpgradeType::Build), 1);
    if (!first || lineOf(player) || request.name.empty()) return player.error(NotUsable);
    if (player.role.level < stead().openLevel) return player.error(LevelTooLow);
    if (!player.pay(first->cost.currency, first->cost.amount)) return player.error(TooLittleGold);
    player.server.common.data<HomeLines>().owners.push_back(player.role.playerId);
    HomeData& home = player.data<OwnHome>().home;
    home = {.playerId = player.role.playerId,
            .hostName = player.role.roleName,
            .homeName = request.name,
            .homeLevel = 1,
            .gateLevel = 1};
    player.send(GCBuildHomeNotify{rowFor(home, player.role.power, lineOf(player))});
}

// Whoever stands in a home knows it, and its spring gives him home coins.
ZK_ON_SECOND {
    const PracticeScene& here = player.data<PracticeScene>();
    int line = here.sceneId == stead().sceneId ? here.line : 0;
    auto home = line ? homeAt(player, line) : std::nullopt;
    if (std::exchange(player.data<HomeShown>().line, line) != line && home) player.send(GCGetHomeDataRsp{*home});
    MapPos at = practicePosition(player), water = stead().water;
    bool bathes = home && home->wenLevel > 0 && std::abs(at.x - water.x) < 150 && std::abs(at.y - water.y) < 150;
    int& left = player.data<OwnHome>().spaLeft;
    if (!bathes || left <= 0 || --left % 60) return;
    if (const HomeUpgradeConfig* spring = rowOf(int(HomeUpgradeType::Spa), home->wenLevel))
        player.addProp(RoleProp::homeBi, spring->homeBi);
    player.send(GCGetHomeDataRsp{*homeAt(player, line)});
}

ZK_ANSWER(CGHomeOpenReq) {
    if (!lineOf(player)) return player.error(NotUsable);
    if (!player.pay(stead().unLockCost.currency, stead().unLockCost.amount)) return player.error(TooLittleGold);
    player.data<OwnHome>().home.state = HomeState::Open;
    player.send(GCHomeOpenRsp{lineOf(player)});
}

ZK_ANSWER(CGHomeReNameReq) {
    if (!lineOf(player) || request.name.empty()) return player.error(NotUsable);
    player.data<OwnHome>().home.homeName = request.name;
    tell<GCHomeReNameRsp>(player);
}
ZK_ANSWER(CGHomeCloseReq) {
    if (!lineOf(player) || request.open == HomeState::TempClose) return;
    player.data<OwnHome>().home.state = request.open;
    tell<GCHomeCloseRsp>(player);
}
ZK_ANSWER(CGHomeSetDogReq) {
    if (!lineOf(player)) return;
    player.data<OwnHome>().home.seeDoorDogState = request.state;
    tell<GCHomeUpDogStateNotify>(player);
}

ZK_ANSWER(CGHomeUpgradeReq) {
    if (request.type < HomeUpgradeType::Build || request.type > HomeUpgradeType::Spa) return player.error(NotUsable);
    HomeData& home = player.data<OwnHome>().home;
    int& level = request.type == HomeUpgradeType::Build  ? home.homeLevel
                 : request.type == HomeUpgradeType::Wall ? home.gateLevel
                                                         : home.wenLevel;
    if (raise(player, int(request.type), level)) tell<GCHomeUpgradeRsp>(player);
}
ZK_ANSWER(CGHomeBuildWenReq) {
    int& level = player.data<OwnHome>().home.wenLevel;
    if (level) return player.error(NotUsable);
    if (raise(player, int(HomeUpgradeType::Spa), level)) tell<GCHomeBuildWenRsp>(player);
}

ZK_ANSWER(CGHomeUpBossReq) {
    HomeData& home = player.data<OwnHome>().home;
    if (request.type == HomeBossUpgrade::Garden) {
        if (!raise(player, HomeGarden, home.bossGardenLevel)) return;
        home.bossLevel = std::max(1, home.bossLevel);
        return tell<GCHomeUpBossRsp>(player);
    }
    const HomeBossRipenConfig* next = require<HomeBossRipenConfig>().find(home.bossLevel + 1);
    if (!lineOf(player) || !home.bossLevel || !next || next->bossLevel > home.bossGardenLevel)
        return player.error(NotUsable);
    constexpr int FoodExp = 10;
    const auto& gold = stead().moneyWei;
    bool isGold = request.type == HomeBossUpgrade::GoldFeed;
    if (isGold ? !player.pay(gold.price.currency, gold.price.amount)
               : !player.takeItem(stead().comWei.itemId, int(stead().comWei.count)))
        return player.error(TooLittleMaterial);
    home.bossExp += isGold ? gold.exp : FoodExp;
    if (home.bossExp >= next->killExp) home.bossExp -= next->killExp, ++home.bossLevel;
    tell<GCHomeUpBossRsp>(player);
}

ZK_ANSWER(CGHomeGetLogReq) { player.send(GCHomeGetLogRsp{player.data<OwnHome>().logs}); }

} // namespace zk
