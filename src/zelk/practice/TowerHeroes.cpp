/*
 * Keeps the order in which a player's heroes step in on a rune tower floor, and whose turn it is.
 * When practiceHeroFollows finds another hero, it starts a countdown; the tick ends it, moves the
 * turn on and lets the player stand up. Another floor resets the turn to himself.
 */
#include "core/Tables.h"
#include "practice/Fight.h"
#include "practice/Forms.h"
#include "practice/World.h"
#include "protocol/CopyDef.h"
#include "protocol/Tower.h"
#include "tables/Role.h"

// The heroes into whom a player changes in the rune tower. Once he has fallen on a floor, they fight for him one after
// the other.
namespace zk {

struct TowerHeroes {
    std::vector<int> order{}; // by place, 0 for none
    ZK_FIELDS(order)
};

static std::vector<int>& orderOf(PracticePlayer& player) {
    std::vector<int>& order = player.data<TowerHeroes>().order;
    // Filled once with all heroes of the table. An order of zeros isn't empty, so places that he
    // has cleared stay cleared.
    if (order.empty())
        for (auto& [id, hero] : require<AwakeConfig>()) order.push_back(int(id.number));
    return order;
}

static void tellHeroes(PracticePlayer& player) {
    GCGetRubbleTowerAwakeDataRsp answer;
    for (int id : orderOf(player)) answer.awakeData.push_back({id, 0});
    player.send(answer);
}

struct HeroesTurn {
    int copyId = 0;       // of the floor
    std::size_t turn = 0; // place of the one who fights, from 1; 0 himself
    int comesIn = 0;      // seconds until the next one does
};

static std::size_t nextHero(PracticePlayer& player) { // 0 for none
    const std::vector<int>& order = orderOf(player);
    // The turn counts from 1, so as an index it is already the next place. With {5, 0, 7} and turn
    // 1, the gap is skipped and 3 returned.
    for (std::size_t place = player.data<HeroesTurn>().turn; place < order.size(); ++place)
        if (order[place]) return place + 1;
    return 0;
}

bool practiceHeroFollows(PracticePlayer& player) {
    constexpr int After = 5;
    const PracticeFight& fight = player.data<PracticeFight>();
    HeroesTurn& heroes = player.data<HeroesTurn>();
    if (fight.copyType != CopyDef::RuneTower || fight.isOver || heroes.copyId != fight.copyId || !nextHero(player))
        return false;
    heroes.comesIn = After;
    GCGetRubbleTowerReliveTimeRsp told{.time = After};
    // The size before the push is this hero's index: with turn 2, the first two are marked as
    // used.
    for (int id : orderOf(player)) told.awakeData.push_back({id, told.awakeData.size() < heroes.turn});
    player.send(told);
    return true;
}

int practiceTowerHero(PracticePlayer& player) {
    std::size_t turn = player.data<HeroesTurn>().turn;
    return turn ? orderOf(player)[turn - 1] : 0;
}

ZK_ON_SECOND {
    HeroesTurn& heroes = player.data<HeroesTurn>();
    int copyId = player.data<PracticeFight>().copyId;
    bool hasLeft = heroes.copyId != copyId;
    if (heroes.comesIn && (hasLeft || --heroes.comesIn == 0)) {
        // The turn moves first, so that practiceTowerHero already names the new hero when the
        // player stands up.
        heroes.turn = nextHero(player);
        practiceStandUp(player);
    }
    if (hasLeft) heroes = {.copyId = copyId};
}

ZK_ANSWER(CGGetRubbleTowerAwakeDataReq) { tellHeroes(player); }

ZK_ANSWER(CGRubbleTowerSetAwakeReq) {
    std::vector<int>& order = player.data<TowerHeroes>().order;
    // Moved heroes leave their old places first, so none stands twice. From {1, 2, 3}, putting 3
    // at place 1 gives {3, 2, 0}, and hero 1 drops out.
    for (int& hero : order)
        if (request.changeAwakeMap.contains(hero)) hero = 0;
    for (auto [id, place] : request.changeAwakeMap)
        if (place >= 1 && place <= int(order.size()) && require<AwakeConfig>().find(id))
            order[std::size_t(place) - 1] = id;
    tellHeroes(player);
}

} // namespace zk
