/*
 * Keeps the running state of a fight for a city and tells the players in it how it stands. Players
 * in one scene share a single CitySiege, which siegeOf finds or starts. On each tick an outer city
 * waits for its totems to fall and then goes to the side that did the most damage, while in the
 * royal city fallen totems open the contest for the beast, which watchBeast drives. The local and
 * the cross-server variants run through the same steps and differ in the messages that tellLocal
 * and tellCross build. The requests at the end answer from the same state.
 */
#include "base/Clock.h"
#include "base/Geometry.h"
#include "core/Date.h"
#include "core/Tables.h"
#include "practice/Battles.h"
#include "practice/Buffs.h"
#include "practice/Fight.h"
#include "practice/Guild.h"
#include "practice/SiegeRounds.h"
#include "protocol/Combat.h"
#include "protocol/CopyDef.h"
#include "protocol/RoleProp.h"
#include "protocol/Siege.h"
#include "tables/Contests.h"
#include "tables/Siege.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

// The fights for four cities, between guilds and between servers: the totems, the way into the royal city, the divine
// beast there and the hunt for who has tamed it.
namespace zk {
namespace {

// King is the id of the royal city and also the number of cities in the list that takeCity builds.
constexpr int King = 4, LeastStreak = 2; // fewer victories count as so many
// Rival players are told apart by RivalId or RivalServer, so neither may equal what ownId or
// ownServer yields for the player's side.
constexpr int TellEvery = 3, TameTime = 5, RivalTames = 40, FullShield = 100, RivalServer = 7; // seconds
constexpr float AtBeast = 220;
constexpr const char *RivalGuild = "破军堂", *RivalId = "900002";

// Whoever fights in the same city shares it.
struct CitySiege {
    // Ties the state to one scene: siegeOf drops it as soon as the player's scene has another id.
    int sceneId = 0;
    // 0 while nobody has taken the city; once set, it keeps the tick from taking the city again.
    int takenBy = 0; // the camp that has struck the totem down
    // Empty while the beast is free.
    PlayerId tamer{};
    int shield = 0, untamed = 0;      // seconds without a tamer
    std::map<PlayerId, int> beside{}; // seconds that they have stood at the beast
    std::int64_t startTime = 0;
};
// The players' clock runs for five minutes from then on, but no longer than the battle.
std::int64_t clockStart(PracticePlayer& player) {
    // With 200 seconds left the start lies 100 seconds back, so a clock of 300 ends together with
    // the battle. With 1000 left, or none, it starts now.
    constexpr int Runs = 300;
    int left = player.data<PracticeFight>().secondsLeft;
    return std::int64_t(the<Clock>().now()) - (left > 0 ? std::max(0, Runs - left) : 0);
}
// Looks for the state in three steps: the player's own, then that of somebody else in the scene,
// then a new one. It may start a state, so call it only for scenes of a siege.
CitySiege& siegeOf(PracticePlayer& player) {
    int sceneId = player.data<PracticeScene>().sceneId;
    if (CitySiege& siege = player.data<CitySiege>(); siege.sceneId == sceneId) return siege;
    for (const auto& other : practiceOthersIn(player))
        if (other->data<CitySiege>().sceneId == sceneId) {
            // Sharing changes which state the player has, so it is fetched anew afterwards.
            player.share<CitySiege>(*other);
            return player.data<CitySiege>();
        }
    // Nobody here has a state for this scene yet; those who come later find this one through the
    // loop above.
    return player.renew<CitySiege>() = {.sceneId = sceneId, .startTime = clockStart(player)};
}
template <class Call> void forAll(PracticePlayer& player, Call call) {
    // The list is taken before the first call, so nothing that the call does to the player changes
    // who else is reached.
    auto others = practiceOthersIn(player);
    call(player);
    for (const auto& other : others) call(*other);
}

int campOf(PracticePlayer& player) { // 0 outside of a fight
    const auto& fighters = player.data<PracticeFight>().fighters;
    return fighters.empty() ? 0 : fighters.front().camp;
}

// From 1; 0 in none of this siege.
int cityOf(PracticePlayer& player, bool isCross) {
    // Each city has one copy id for the local siege and one for the cross-server siege, so a scene
    // is matched against the kind asked for.
    int sceneId = player.data<PracticeScene>().sceneId;
    for (const auto& [id, city] : require<SiegeCityConfig>())
        if ((isCross ? city.crossCopyId : city.copyId) == sceneId) return int(id.number);
    return 0;
}

// A player without a guild gets a fixed id, distinct from RivalId, so that the two rows of a
// ranking stay apart.
GangId ownId(const PracticePlayer& player) {
    std::int64_t id = player.prop(RoleProp::gangId);
    return id ? std::to_string(id) : "900001";
}
// The server is in the upper 32 bits of the numeric player id: 21474836489 is 5 * 2^32 + 9, which
// gives server 5.
int ownServer(const PracticePlayer& player) { return int(std::atoll(player.role.playerId.c_str()) >> 32); }

// Of his own side, then of the other one.
std::pair<int, int> points(PracticePlayer& player) {
    // An empty objId marks a fighter of the player's own side, and a filled one a rival; the rest
    // of the code relies on the same test.
    std::pair<int, int> sums{};
    for (const PracticeFighter& fighter : player.data<PracticeFight>().everybody())
        (fighter.objId.empty() ? sums.first : sums.second) += int(fighter.score);
    return sums;
}

// Counts the totems that still stand, those with no time left until they are back.
int totems(PracticePlayer& player) { return int(std::ranges::count(practiceBosses(player), 0, &PracticeBoss::backIn)); }
// Looks at the first totem alone, and a fallen one counts as 0 whatever its hpRate says.
double totemRate(PracticePlayer& player) {
    for (const PracticeBoss& totem : practiceBosses(player)) return totem.backIn ? 0 : totem.hpRate;
    return 0;
}
// The first half is his own side's share of all that has been achieved.
double ownShare(PracticePlayer& player) {
    // 30 points against 10 give .75, and the callers send the rival 1 - .75 = .25. Before the
    // first point both sides get half, which also avoids dividing by zero.
    auto [own, rival] = points(player);
    return own + rival > 0 ? double(own) / (own + rival) : .5;
}

// Searches the fight as this player sees it, so whether the result has an objId tells if the tamer
// is on his side. The pointer leads into the fight's own list and must not be kept. Null when
// nobody in the list has the beast.
const PracticeFighter* tamerOf(PracticePlayer& player) {
    const auto& fighters = player.data<PracticeFight>().fighters;
    auto tamer = std::ranges::find(fighters, siegeOf(player).tamer, &PracticeFighter::playerId);
    return tamer == fighters.end() ? nullptr : &*tamer;
}

// What is left of it: the state of the city tells of a full one.
void tellShield(PracticePlayer& player) {
    const CitySiege& siege = siegeOf(player);
    if (!siege.tamer.empty()) player.send(GCPlayerAttrBroadcast{siege.tamer, {{RoleProp::shield, siege.shield}}});
}

void tellLocal(PracticePlayer& player) {
    const CitySiege& siege = siegeOf(player);
    if (cityOf(player, false) != King) {
        // Means something only once takenBy is set, so each use below tests for 0 first.
        bool isOwn = siege.takenBy == campOf(player);
        GCAskNsWeiInfoRsp city{.occServeerId = !siege.takenBy ? "0"
                                               : isOwn        ? ownId(player)
                                                              : RivalId,
                               .occGangName = !siege.takenBy ? ""
                                              : isOwn        ? practiceOwnGuild(player)
                                                             : RivalGuild,
                               .totemRate = totemRate(player),
                               .weiData = {{ownId(player), practiceOwnGuild(player), ownShare(player)},
                                           {RivalId, RivalGuild, 1 - ownShare(player)}},
                               .startTime = siege.startTime};
        // The larger share comes first; the sort is stable, so on a tie the player's own guild
        // stays on top.
        std::ranges::stable_sort(city.weiData, std::greater(), &SiegeGangHurtRow::hurtRate);
        return player.send(city);
    }
    GCAskNsZhuInfoRsp king{.totemCount = totems(player), .aniMasterServerId = "0", .startTime = siege.startTime};
    // Without a tamer the fields about him keep their defaults, server "0" included.
    if (const PracticeFighter* tamer = tamerOf(player)) {
        bool isOwn = tamer->objId.empty();
        king.aniMasterPlayerId = tamer->playerId;
        king.aniMasterName = tamer->roleName;
        king.aniMasterServerId = isOwn ? ownId(player) : RivalId;
        king.aniMasterGangName = isOwn ? practiceOwnGuild(player) : RivalGuild;
        king.maxShieldNum = FullShield;
    }
    player.send(king);
    // Has to follow the state, which names a full shield of 100; sent before it, a remaining 60
    // would be overwritten.
    tellShield(player);
}

void tellCross(PracticePlayer& player) {
    const CitySiege& siege = siegeOf(player);
    // Anything but the royal city gets the message for an outer one.
    if (cityOf(player, true) != King) {
        GCAskWeiInfoRsp city{.occServeerId = siege.takenBy ? ownServer(player) : 0,
                             .totemRate = totemRate(player),
                             .weiData = {{ownServer(player), ownShare(player)}, {RivalServer, 1 - ownShare(player)}},
                             .startTime = siege.startTime};
        std::ranges::stable_sort(city.weiData, std::greater(), &SiegeServerHurtRow::hurtRate);
        return player.send(city);
    }
    GCAskZhuInfoRsp king{.totemCount = totems(player), .startTime = siege.startTime};
    if (const PracticeFighter* tamer = tamerOf(player)) {
        king.aniMasterPlayerId = tamer->playerId;
        king.aniMasterName = tamer->roleName;
        king.aniMasterServerId = tamer->objId.empty() ? ownServer(player) : RivalServer;
        king.maxShieldNum = FullShield;
    }
    // Same order as in tellLocal: first the full shield, then what is left of it.
    player.send(king);
    tellShield(player);
}
// Chosen by the scene: a copy of the cross-server siege gets those messages, and everything else
// the local ones.
void tell(PracticePlayer& player) { cityOf(player, true) ? tellCross(player) : tellLocal(player); }

// His side has done most against the totems.
bool leads(PracticePlayer& player) {
    // Adds up the damage of each side over every kind in the fight's record; a fighter who has
    // none of a kind is passed over.
    std::int64_t own = 0, rival = 0;
    const PracticeFight& fight = player.data<PracticeFight>();
    for (const auto& [kind, hurts] : fight.hurts)
        for (const PracticeFighter& fighter : fight.everybody())
            if (auto hurt = hurts.find(fighter.playerId); hurt != hurts.end())
                (fighter.objId.empty() ? own : rival) += hurt->second;
    // A tie goes to the player's own side, also when neither has done any damage.
    return own >= rival;
}

// The totem has fallen: the city is that side's, and its gate opens.
void takeCity(PracticePlayer& player, int city, bool isCross) {
    // One entry for each city, with city N at index N - 1, so city must be from 1 to King.
    std::vector<SiegeCity> cities(King);
    SiegeCity& taken = cities[std::size_t(city) - 1];
    taken.serverId = isCross ? ownServer(player) : 0;
    if (!isCross) taken.gangId = ownId(player), taken.gangName = practiceOwnGuild(player);
    // When the win counts, the list of the running siege replaces the one made here; otherwise the
    // players see just this city as taken.
    if (practiceHoldCity(player, city, isCross, true)) cities = practiceSiegeCities(player, isCross);
    // Set before anybody is told, since tell reads the holder from it.
    siegeOf(player).takenBy = campOf(player);
    int number = practiceSiege(player.server, false).number;
    forAll(player, [&](PracticePlayer& one) {
        tell(one);
        if (isCross) one.send(GCCrossSiegeCityBrushNotify{cities});
        else one.send(GCNewSiegeCityBrushNotify{number, cities});
    });
}

// An empty tamer sets the beast free again. Either way the contest starts over: standing times and
// the untamed count return to zero and the clock restarts.
void tame(PracticePlayer& player, const PlayerId& tamer) {
    CitySiege& siege = siegeOf(player);
    siege.tamer = tamer, siege.shield = FullShield, siege.untamed = 0;
    siege.beside.clear();
    siege.startTime = clockStart(player);
    bool isCross = cityOf(player, true) > 0;
    forAll(player, [&](PracticePlayer& one) {
        // Asked for each player separately, because the same tamer is an ally to one and a rival
        // to another. With the beast set free there is no master, and the city's holder stays as
        // it was.
        if (const PracticeFighter* master = tamerOf(one)) practiceHoldCity(one, King, isCross, master->objId.empty());
        tell(one);
    });
}

bool isAtBeast(PracticePlayer& player) {
    const SiegeCityConfig* cfg = require<SiegeCityConfig>().find(King);
    MapPos at = practicePosition(player);
    // Measured on the map from the totemPos of the royal city; without an entry for that city
    // nobody is at the beast.
    return cfg && distance({at.x, at.y}, {cfg->totemPos.x, cfg->totemPos.y}) < AtBeast;
}

// Whoever stands at the beast tames it; a rival does when nobody else comes. Each loses it with his shield.
void watchBeast(PracticePlayer& player) {
    // Each call moves the shared counters on for the whole scene, so it must run once per second
    // for the scene and not once per player.
    CitySiege& siege = siegeOf(player);
    const auto& fighters = player.data<PracticeFight>().fighters;
    if (const PracticeFighter* tamer = tamerOf(player)) {
        // A tamer is either a player present in this scene, found through the server, or a figure
        // among the scene's monsters.
        const auto& monsters = player.data<PracticeScene>().monsters;
        auto figure = monsters.find(tamer->objId);
        PracticePlayer* master = player.server.player(siege.tamer);
        if (master && master->shares<PracticeScene>(player)) {
            // The shield of a living player wears off by small random steps; his death empties it
            // at once.
            siege.shield = master->prop(RoleProp::hp) > 0 ? std::max(0, siege.shield - randomInt(0, 2)) : 0;
            master->setProp(RoleProp::shield, siege.shield);
        } else { // as long as his life
            const ObjRecord* his = figure == monsters.end() ? nullptr : &figure->second;
            // Rounded up, so a figure that still lives never reaches 0: 1 of 1000 hp gives (100 +
            // 999) / 1000 = 1. A missing or dead one gives 0, which frees the beast below.
            siege.shield = his && his->hp > 0 ? int((FullShield * his->hp + his->maxHp - 1) / his->maxHp) : 0;
        }
        // Must come before the beast is freed: tellShield sends nothing without a tamer, and the
        // players would miss the final 0.
        forAll(player, tellShield);
        if (siege.shield == 0) tame(player, "");
        return;
    }
    PlayerId next;
    forAll(player, [&](PracticePlayer& one) {
        int& time = siege.beside[one.role.playerId];
        // Leaving the beast for one tick loses all the time gathered so far.
        time = isAtBeast(one) ? time + 1 : 0;
        // When several are ready on the same tick, the last one visited gets it.
        if (time >= TameTime) next = one.role.playerId;
    });
    // Counts just the ticks on which no player is ready. From the 40th on, the last fighter in the
    // list takes the beast, provided that he is a rival.
    if (next.empty() && ++siege.untamed >= RivalTames && !fighters.empty() && !fighters.back().objId.empty())
        next = fighters.back().playerId;
    if (!next.empty()) tame(player, next);
}

// Its victories in a row spur on the guild that holds the royal city.
void spurOn(PracticePlayer& player) {
    const PracticeSiege& siege = practiceSiege(player.server, false);
    const std::vector<int>& buffs = requireRecord<LocalSiegeConfig>().serialBuff;
    const PracticeGuild* own = practiceGuild(player);
    auto lord = siege.heldBefore.find(King);
    // Goes by who held the royal city as this battle began, so taking or losing it meanwhile
    // doesn't change the buff.
    bool isOn = player.data<PracticeFight>().copyType == CopyDef::LocalBattle && cityOf(player, false) > 0 && own &&
                lord != siege.heldBefore.end() && lord->second == own->id;
    // The streak is raised to at least 2 and capped at the number of buffs: with three buffs, a
    // streak of 0 picks the second and one of 5 the third.
    int step = std::min(std::max(siege.streak, LeastStreak), int(buffs.size()));
    // Goes through all the steps, not just the current one, so that the others are switched off
    // when the streak changes or the player leaves the battle.
    for (int i = 1; i <= int(buffs.size()); ++i) practicePileBuff(player, buffs[std::size_t(i) - 1], isOn && i == step);
}

} // namespace

void practiceFillShield(PracticePlayer& player) {
    // Without this test siegeOf would start a siege state for a scene that has none.
    if (cityOf(player, true) + cityOf(player, false) == 0) return;
    // Just refills the shared value; the players hear of it with the next state or shield message.
    if (CitySiege& siege = siegeOf(player); siege.tamer == player.role.playerId) siege.shield = FullShield;
}

// This request and the next get the same treatment: the scene decides which of the two messages
// goes out, not the question asked.
ZK_ANSWER(CGAskNsWeiInfoReq) { tellLocal(player); }
ZK_ANSWER(CGAskNsZhuInfoReq) { tellLocal(player); }
ZK_ANSWER(CGAskWeiInfoReq) { tellCross(player); }
ZK_ANSWER(CGAskZhuInfoReq) { tellCross(player); }
ZK_ANSWER(CGAskNsGangRankReq) {
    auto [own, rival] = points(player);
    GCAskNsGangRankRsp all{{{ownId(player), practiceOwnGuild(player), own}, {RivalId, RivalGuild, rival}}};
    // Most points first; on a tie the player's own guild stays ahead.
    std::ranges::stable_sort(all.gangPointRank, std::greater(), &SiegeGangPointRow::point);
    player.send(all);
}
ZK_ANSWER(CGAskServerRankReq) {
    auto [own, rival] = points(player);
    GCAskServerRankRsp all{{{ownServer(player), own}, {RivalServer, rival}}};
    std::ranges::stable_sort(all.serverPointRank, std::greater(), &SiegeServerPointRow::point);
    player.send(all);
}
ZK_ANSWER(CGCrossSiegeAniPlayerPosReq) {
    const PracticeFighter* tamer = tamerOf(player);
    const auto& monsters = player.data<PracticeScene>().monsters;
    // A tamer on the player's own side has no objId and so no figure among the monsters; then, as
    // without a tamer, no answer is sent.
    auto rival = tamer ? monsters.find(tamer->objId) : monsters.end();
    if (rival == monsters.end()) return;
    MapPos at = rival->second.pos;
    if (cityOf(player, true)) player.send(GCCrossSiegeAniPlayerPosRsp{at});
    else player.send(GCNewSiegeAniPlayerPosRsp{at});
}

ZK_ON_SECOND {
    spurOn(player);
    const PracticeFight& fight = player.data<PracticeFight>();
    if (fight.copyType != CopyDef::LocalBattle || fight.isOver) return;
    bool isCross = cityOf(player, true) > 0;
    int city = cityOf(player, isCross);
    if (!city) return;
    practiceFoughtCity(player, isCross);
    if (city == King && totems(player) == 0 && practiceLeads(player)) watchBeast(player);
    if (city != King && !siegeOf(player).takenBy && totems(player) == 0 && leads(player))
        takeCity(player, city, isCross);
    else if (fight.secondsLeft % TellEvery == 0) tell(player);
}

} // namespace zk
