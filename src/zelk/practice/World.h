#pragma once
#include "practice/PracticeServer.h"
#include "protocol/World.h"
#include "tables/World.h"

#include <set>

// What the features of the practice server ask of its world.
namespace zk {

// The scene around a player. He has it to himself.
struct PracticeScene {
    int sceneId = 0;
    int copyId = 0;                      // 0 in the open world
    std::map<ObjId, ObjRecord> monsters; // alive ones and those that have just fallen
    std::map<ObjId, int> lying, away;    // seconds until a fallen one goes, and until it stands again
    std::map<ObjId, ItemId> drops;
    std::set<ObjId> angry; // after the player
    int calm = 0;          // seconds without a fight
};

void practiceEnterScene(PracticePlayer& player, int sceneId, int copyId, int line = 1, MapPos pos = {});
void practiceGainRunes(PracticePlayer& player, int count); // out of a box
void practiceGainExp(PracticePlayer& player, std::int64_t exp, int reason);
void practiceGainAttributes(PracticePlayer& player, const std::vector<ItemAttr>& attrs, int times = 1); // and power
std::vector<ItemAttr> practiceBestAttributes(ItemId piece, int stars); // of equipment
void practiceGive(PracticePlayer& player, const std::vector<Reward>& rewards, int reason = 0);

// Told when a monster has fallen.
void practiceTaskKill(PracticePlayer& player, std::uint32_t monsterId);
void practiceCopyKill(PracticePlayer& player);
void practiceTaskCopy(PracticePlayer& player, int copyId); // a copy is done

} // namespace zk
