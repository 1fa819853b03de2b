#pragma once
#include "practice/PracticeServer.h"
#include "protocol/World.h"
#include "tables/World.h"

// What the features of the practice server ask of its world.
namespace zk {

struct CGEquipAdvanceReq;

// The scene around a player. In the open world and in waiting rooms all who are there share it; another copy is his
// own, or of those who have come together.
struct PracticeScene {
    struct Drop {
        ItemId itemId = 0;
        PlayerId owner{};
    };
    int sceneId = 0, line = 1;
    int copyId = 0;                      // 0 in the open world
    std::map<ObjId, ObjRecord> monsters; // alive ones and those that have just fallen
    std::map<ObjId, int> lying, away;    // seconds until a fallen one goes, and until it stands again
    std::map<ObjId, Drop> drops;
    std::map<ObjId, PlayerId> angry;      // monsters, and after whom they are
    int lastObj = 0;                      // number of the latest one
    std::map<PlayerId, int> sides;        // of those who have come together
    std::map<PlayerId, ObjRecord> people; // who have come with them and are played by the server
    int wave = 0;                         // the last one that has come, of a copy
};

// Tells everybody in his scene, or all but him.
template <class Message> void practiceTell(PracticePlayer& player, const Message& message, bool himself = true) {
    for (const auto& other : player.server.players())
        if (auto one = other.lock(); one && one->inGame)
            if (one.get() == &player ? himself : one->shares<PracticeScene>(player)) one->send(message);
}

void practiceEnterScene(PracticePlayer& player, int sceneId, int copyId, int line = 1, MapPos pos = {});
// Several players enter a copy and share it: its monsters, its waves and its end. Those of other sides fight each
// other; figures that the server plays take the places that are left.
struct PracticeEntrant {
    PracticePlayer* player = nullptr;
    int side = 1; // above 0
};
void practiceEnterTogether(const std::vector<PracticeEntrant>& all, int sceneId, int copyId);
std::vector<std::shared_ptr<PracticePlayer>> practiceOthersIn(PracticePlayer& player); // his scene
bool practiceLeads(PracticePlayer& player);                     // the first one there lets time pass for all
void practiceLeaveSoon(PracticePlayer& player, int after = 12); // a copy that is over takes him out, in seconds
void practiceGainRunes(PracticePlayer& player, int count);      // out of a box
void practiceGainRune(PracticePlayer& player, ItemId rune, int count);
int practiceRuneFloor(PracticeRole& role); // of the rune tower that he has cleared
int practiceAchievementPoints(PracticeRole& role);
constexpr std::int64_t PracticeOfflineExp = 3000;                          // a minute
bool practiceUseGift(PracticePlayer& player, ItemRecord& item, int count); // false for other items
// What comes of using any item of a kind. It tells how many had an effect; the others stay in the bag, and who can't
// use any hears why.
//     const PracticeItemKind fashions(ObjType::isFashion, [](PracticePlayer& player, ItemId item, int count) { ... });
struct PracticeItemKind {
    using Holds = bool (*)(ItemId);
    using Use = int (*)(PracticePlayer& player, ItemId itemId, int count);
    PracticeItemKind(Holds holds, Use use);
    static Use of(ItemId itemId); // nothing when no feature knows its kind
};
void practiceGainExp(PracticePlayer& player, std::int64_t exp, int reason);
void practiceOpenFunctions(PracticePlayer& player); // of the levels that he has just reached
bool practiceLoseExp(PracticePlayer& player,
                     std::int64_t exp); // levels go too; false, and nothing lost, with too little
void practiceGainAttributes(PracticePlayer& player, const std::vector<ItemAttr>& attrs, int times = 1); // and power
void practiceChangeAttributes(PracticePlayer& player, const std::vector<ItemAttr>& before,
                              const std::vector<ItemAttr>& after);
// Works out anew what all his percentages are, after these.
void practiceCountShares(PracticePlayer& player, std::vector<ItemAttr> attrs = {});
std::vector<ItemAttr> practiceBestAttributes(ItemId piece, int stars);          // of equipment
std::vector<ItemAttr> practicePieceAttributes(const ItemRecord& piece);         // all that it gives its wearer
void practiceEnchant(PracticePlayer& player, const CGEquipAdvanceReq& request); // a flying piece
void practiceGive(PracticePlayer& player, const std::vector<Reward>& rewards, int reason = 0);
void practiceShowGrowth(PracticePlayer& player);                            // mount, wings and weapon on his figure
void practiceMeetMounts(PracticePlayer& player);                            // his and those of who is there
void practiceUncoverGrowth(PracticePlayer& player, int type);               // takes off what hides its own form
void practiceRevealGrowth(PracticePlayer& player, int type);                // who puts it on wants to see it
std::int64_t practiceWeaponLook(PracticePlayer& player);                    // of the fashion that he wears, 0 none
std::int64_t practiceSkinLook(PracticePlayer& player, int type);            // that a growth system wears, 0 none
void practiceShowLook(PracticePlayer& player, int key, std::int64_t value); // a property that others see, too
bool practiceGainTitle(PracticePlayer& player, int title, int days = 0);    // 0: for good; false where he has it
void practiceLendFashion(PracticePlayer& player, ItemId item, int seconds); // activates it, with 0 for good
// Adds up the same things, each so many times.
void practiceAddRewards(std::vector<Reward>& all, const std::vector<Reward>& rewards, int times = 1);

MapPos practicePosition(PracticePlayer& player);                        // where he is now
void practiceSetPosition(PracticePlayer& player, MapPos to);            // puts him there
void practiceKeepPlace(PracticePlayer& player, RoleRecord& role);       // where he stands when he comes back
inline constexpr int PracticeWorldLevel = 90;                           // that the server's players have reached
int practiceExpShare(PracticePlayer& player);                           // percent that his buffs make of it
int practiceDamageShare(PracticePlayer& player);                        // and that being inspired makes of his blows
std::int64_t practiceTeamExp(PracticePlayer& player, std::int64_t exp); // what it becomes in his team
void practiceSlow(PracticePlayer& player, const ObjId& id);             // for some seconds
void practiceStandUp(PracticePlayer& player);                           // where he lies, with all his life
void practiceGiveBuff(PracticePlayer& player, int buff, int seconds);
void practiceTakeBuff(PracticePlayer& player, int buff);

// A monster comes into the scene; without an id it gets one. It is told with practiceShow.
ObjRecord& practicePlace(PracticePlayer& player, ObjId id, std::uint32_t monsterId, MapPos pos);
void practiceGiveLife(PracticePlayer& player, ObjRecord& foe); // so that it is a match for who has its power
std::int64_t practiceUsualPower(int level); // of who wears and grows what is usual there: copies ask for that
std::int64_t practiceLevelPower(int level); // of who does neither
void practiceShow(PracticePlayer& player, const ObjRecord& monster);
ObjRecord practiceFigure(const RoleRecord& role, MapPos pos, int camp = 0); // somebody who is no player, in a scene
void practiceDrop(PracticePlayer& player, ItemId item, MapPos at);          // for him
// He strikes it, with whatever he has. It then goes for him, or falls.
void practiceHurt(PracticePlayer& player, const ObjId& id, std::int64_t damage);

// Seconds that a timed activity stays open; below 0 until it opens, 0 when that is long.
int practiceActTime(int actId);

// Told when a monster has fallen, and when a copy is done.
void practiceFieldPick(PracticePlayer& player, ItemId itemId); // outside of copies
void practiceTaskKill(PracticePlayer& player, std::uint32_t monsterId);
void practiceTaskCopy(PracticePlayer& player, int copyId);
// What it brings counts for his day on the hunting map, when he is there; tells the reason of his gains.
int practiceHuntKill(PracticePlayer& player, std::int64_t& exp, std::int64_t& tael);
void practicePeakBoss(PracticePlayer& player, MapPos at);
void practiceOriginKill(PracticePlayer& player, std::uint32_t monsterId);
void practiceOriginCopy(PracticePlayer& player, int copyId);
int practiceOriginBonus(PracticePlayer& player, int kind); // percent that his origins add, by OriginConfig::Bonus

// Tasks of other features: one is offered; how far he is with what such a condition asks for; one was handed in.
void practiceOfferTask(PracticePlayer& player, int taskId, bool isTaken = false);
void practiceTaskReach(PracticePlayer& player, int conditionType, int reached);
int practiceTaskStep(PracticePlayer& player, int taskId); // from 1, 0 when he doesn't have it
void practiceTransfer(PracticePlayer& player, int taskId);

void practiceLearn(PracticePlayer& player, int skillId); // without paying for it

// The fight in a copy: its beginning, and what happens in it. A fallen monster stands again after so many seconds.
struct PracticeFight;
void practiceBeginFight(PracticePlayer& player);
void practiceFightHurt(PracticePlayer& player, const ObjRecord& monster, std::int64_t damage);
int practiceFightKill(PracticePlayer& player, const ObjRecord& fallen);
bool practiceFightSees(PracticePlayer& player, const ObjRecord& monster); // from everywhere
int practiceFightTime(PracticePlayer& player); // milliseconds that a kill gives him anew, 0 where it gives none
void practiceFightPick(PracticePlayer& player, ItemId item);
void practiceFightDeath(PracticePlayer& player, const ObjRecord& killer);
void practiceFightLeave(PracticePlayer& player);
bool practiceMeets(PracticePlayer& player, PracticePlayer& other, int copyId); // if both go there; 0: the open world
void practiceTakeSide(PracticePlayer& player, PracticePlayer& there);   // in the battle of somebody whom he meets
PracticePlayer* practiceRival(PracticePlayer& player, const ObjId& id); // a player of another side whom he can strike
void practiceCopyResult(PracticePlayer& player, const PracticeFight& fight, bool isWon);

} // namespace zk
