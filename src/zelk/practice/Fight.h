#pragma once
#include "practice/World.h"
#include "tables/Copy.h"

namespace zk {

// Whom a player meets in a copy.
enum class PracticeCompany {
    Own,    // who has come with him; the place of one who loses his connection is kept
    Open,   // all who are there: they fight the same bosses
    Place,  // all who are there, and each may come and go
    Battle, // all whom it concerns, each on his side of it
};

// How the copies of a type are fought. What is not told here the tables tell: waves of monsters until the copy's time
// is over, the bosses with the last one.
struct PracticeFightRules {
    int copyType = 0;
    bool countsAll = false;           // who has hurt whom, not only what bosses take
    int helpers = 0;                  // other players at his side, who hurt the bosses too
    int foes = 0;                     // and of the other camps, who fight him
    std::vector<int> camps{};         // his own first
    int bossBack = 0;                 // seconds until a fallen boss stands again, 0 never
    int monsterBack = 0, foeBack = 0; // the same of the others
    int lives = 0;                    // deaths that end it, 0 for any number
    bool isEndless = false;           // nothing ends it but its time
    bool isCalled = false;            // its bosses come when they are called
    PracticeCompany company{};        // whom he meets there
    bool isGuilds = false;            // only members of his guild
    bool isAllDay = false;            // the hours of its activity don't close it
    float view = 0;                   // bosses are seen from that far, 0 from everywhere
    static const PracticeFightRules& of(int copyType);
};

// Who takes part, the player himself or one whom the server plays.
struct PracticeFighter {
    PlayerId playerId{};
    std::string roleName{};
    int career = 1, level = 0;
    std::int64_t power = 0;
    int camp = 0, score = 0, kills = 0, deaths = 0;
    ObjId objId{};     // in the scene; empty for himself and his side
    PlayerId killer{}; // who has struck him down last
};

// Those whom the server plays: so many helpers, then so many foes, whose objId is not empty.
std::vector<PracticeFighter> practiceFigures(const RoleRecord& role, int helpers, int foes);

// One who is no player comes into the scene to fight him.
ObjRecord& practiceFoe(PracticePlayer& player, const PracticeFighter& foe, MapPos at);

// Whom he has challenged: the first foe of his next fight.
struct PracticeRival {
    RoleRecord role{};
};

// A boss of the scene, by its kind.
struct PracticeBoss {
    std::uint32_t monsterId = 0;
    ObjId objId{};
    std::string name{};
    double hpRate = 0; // 0 to 1
    int backIn = 0;    // seconds, 0 while it is there, -1 when it stays away
};

// What goes on in the copy that a player is in, for the messages of its panel. A feature answers with them:
//
//     ZK_ANSWER(CGGetBattleReq) { player.send(GCGetBattleRsp{player.data<PracticeFight>().campScores()}); }
struct PracticeFight {
    int copyId = 0; // 0 while he is in none
    int copyType = 0;
    int wave = 0; // 0 before the first
    int secondsLeft = 0;
    bool isOver = false;
    std::vector<PracticeFighter> fighters{}; // he is the first, then other players, then who is played by the server
    std::vector<PracticeFighter> gone{};     // players who have left it; they may come back
    std::map<std::uint32_t, std::map<PlayerId, std::int64_t>> hurts{}; // that a kind of boss has taken, and from whom

    int fallen = 0;                 // monsters
    std::int64_t exp = 0, tael = 0; // that he has earned by that
    std::vector<Reward> picked{};   // that he has picked up

    std::vector<PracticeFighter> everybody() const; // also who has gone: what he has achieved counts for his side
    std::vector<PracticeFighter> ranking() const;   // best score first
    int ownScore() const { return fighters.empty() ? 0 : fighters.front().score; }
    std::map<int, int> campScores() const;
    std::vector<HurtRow> hurtList(std::uint32_t monsterId) const;

    int untilWave = 0;      // seconds
    int alone = 0;          // that he has waited for a rival whose connection is lost, 0 while none is missing
    std::set<ObjId> seen{}; // bosses that he sees, where he doesn't see them all
};
void practiceTakeUpBattle(PracticePlayer& player, int copyId); // its scene as it stood when the last player left
std::vector<PracticeBoss> practiceBosses(PracticePlayer& player);
int practiceBossBackIn(PracticeServer& server, int sceneId, std::uint32_t monsterId); // seconds, where nobody is
PracticeBoss practiceBossInView(PracticePlayer& player);   // the one that he stands at; its monsterId is 0 for none
bool practiceIsTired(PracticePlayer& player);              // of the bosses here, which bring him nothing then
void practiceEndFight(PracticePlayer& player, bool isWon); // for all who share it: the other sides have done otherwise

// Ends the fights of a type, or of a copy, with messages of its own in place of the usual result.
struct PracticeFightEnd {
    using End = void (*)(PracticePlayer& player, const PracticeFight& fight, bool isWon);
    PracticeFightEnd(int copyType, End end);
    static End of(int copyType);
};

} // namespace zk
