/*
 * Checks the game's tables by playing through them: that the chain of tasks carries a new player
 * far enough for the functions, and that the prizes of activities come within reach while they
 * last. Both tests send a player's requests straight to the practice server, with no windows in
 * between. The server is stepped by hand after each task and each day, because progress and the
 * turn of the day are worked out in its update.
 */
#include "base/Clock.h"
#include "core/Tables.h"
#include "practice/Activities.h"
#include "practice/World.h"
#include "protocol/Bag.h"
#include "protocol/Copy.h"
#include "protocol/Forge.h"
#include "protocol/GameDef.h"
#include "protocol/Growth.h"
#include "protocol/RoleProp.h"
#include "protocol/Skill.h"
#include "protocol/Task.h"
#include "protocol/World.h"
#include "support/OtherPlayer.h"
#include "support/PlayerTest.h"
#include "tables/Main.h"
#include "tables/Task.h"
#include "tables/World.h"

#include <set>

namespace zk {
namespace {

// Somebody who begins at level 1.
class Growing : public PlayerTest {
protected:
    // Takes away what the server would give a new player, before any player is made.
    Growing() { server().startsWith.reset(); }

    // What a player does for it, with what he has by then.
    void meet(OtherPlayer& hero, int taskId, const TaskCondition& condition) {
        auto& worn = hero->items[GameDef::BAGTYPE_EQUIP];
        if (condition.conditiontype == TaskCondition::Kill) {
            // The table must really place this monster in the task's scene, or a player could
            // never meet the condition though the kills below would count.
            const WorldConfig* place = require<WorldConfig>().find(condition.sceneId);
            ASSERT_TRUE(place &&
                        std::ranges::any_of(place->monsterpos,
                                            [&](const auto& group) { return group.contains(condition.monsterId); }))
                << "nobody stands there";
            for (int i = 0; i < condition.count; ++i) practiceTaskKill(*hero, condition.monsterId);
        } else if (condition.conditiontype == TaskCondition::PassCopy) {
            // Enters by a regular request, so the server's own conditions for going in are tested
            // too. He leaves afterwards, so that the next task finds him outside.
            hero.ask(CGEnterSceneReq{.worldId = condition.copyId});
            EXPECT_EQ(hero->prop(RoleProp::copyId), condition.copyId) << "he may not go in";
            practiceTaskCopy(*hero, condition.copyId);
            hero.ask(CGExitCopyReq{});
        } else if (condition.conditiontype == TaskCondition::Wear) {
            // Loops over a copy, because whatever is put on leaves the bag. Everything in it is
            // tried, fitting or not.
            for (const auto& [pos, item] : std::map(hero->items[GameDef::BAGTYPE_BAG]))
                hero.ask(CGDressEquipReq{.pos = pos});
        } else if (condition.conditiontype == TaskCondition::Intensify) {
            // Makes many tries on each worn piece instead of counting successes. The commit that
            // follows shows whether it was enough.
            for (int blow = 0; blow < 40; ++blow)
                for (const auto& [slot, piece] : worn) hero.ask(CGIntensifyEquipReq{.pos = slot});
        } else if (condition.conditiontype == TaskCondition::Learn) {
            hero.ask(CGUpgradeSkillReq{113001});
        } else if (condition.conditiontype == TaskCondition::HoldItem) {
            hero.ask(CGTaskNextReq{taskId});
        } else {
            // Any other condition is treated as a talk with the npc it names.
            hero.ask(CGTaskTalkDoneReq{taskId, condition.npcId});
        }
        server().update(1);
    }
};

TEST_F(Growing, TheStoryLeadsFromLevelOneToTheLastFunction) {
    OtherPlayer hero(server());
    EXPECT_EQ(hero->role.level, 1);
    // Follows the first successor of each task, and an empty list ends the story.
    for (int id = 10001; id;) {
        const TaskInfoConfig& task = *require<TaskInfoConfig>().find(id);
        SCOPED_TRACE(task.name + " at level " + std::to_string(hero->role.level));
        int before = hero->role.level;
        hero.ask(CGTaskTalkDoneReq{id, task.acceptNpc});
        // A failed ASSERT in meet() only leaves meet() itself, so it is checked here to stop the
        // test too.
        ASSERT_NO_FATAL_FAILURE(meet(hero, id, task.condition.front()));
        hero.ask(CGTaskCommitReq{id, task.commitNpc});
        // A step that failed anywhere, be it accepting, meeting or committing, leaves the level
        // unchanged and stops the test at that task.
        ASSERT_GT(hero->role.level, before);
        id = task.nextTask.empty() ? 0 : task.nextTask.front();
    }
    // Functions with this limit are not meant to be reached and are left out.
    constexpr int Never = 999;
    for (const auto& [id, function] : require<FuncConfig>())
        if (function.limit != Never) EXPECT_GE(hero->role.level, function.limit) << function.name;
}

// Others do their share meanwhile.
TEST_F(Growing, ActivitiesLastUntilTheirPrizesCanBeReached) {
    const std::set<int> AskForMore{10003,  150001, 200001, 390001, // a place in the arena, gold, things, a guild
                                   250001, 320001, 810001};        // some of their keys are others' or come by mail
    constexpr int Days = 40, Day = 86400;
    OtherPlayer hero(server());
    // A prize goes into unreached on a day when it can't be had, and into reached on any day when
    // it can or has been taken. It may be in both. Only those never seen in reached fail at the
    // end.
    std::map<int, std::set<int>> unreached, reached;
    for (int day = 0; day < Days; ++day) {
        for (auto deed :
             {Deed::Recharged, Deed::Spent, Deed::Hunted, Deed::Won, Deed::Advanced, Deed::Smashed, Deed::SpentBound})
            practiceDid(*hero, deed, 100000);
        // Set again each day, so that nothing done in between can hold a prize back.
        hero->role.level = 200, hero->role.power = 100000000;
        hero->setProp(RoleProp::vipLevel, 15);
        for (GrowthData& system : hero->data<GCGrowthSystemRsp>().growthDataList) system.level = 100;
        for (const auto& [key, cfg] : require<ActivityConfig>()) {
            int id = int(key.number);
            // Activities left out, like those that aren't there for him, give an empty list of
            // prizes.
            auto activity = AskForMore.contains(id) ? nullptr : practiceActivity(*hero, id);
            for (int prize : activity ? activity->keys() : std::vector<int>()) {
                AMState state = activity->state(prize);
                (state == AMState::kDisable ? unreached : reached)[id].insert(prize);
                if (state == AMState::kCanGet) activity->claim(prize); // some come after others
            }
        }
        // The clock moves first and the server follows, so that it meets the new day before the
        // prizes are looked at again.
        the<Clock>().advance(Day);
        server().update(1);
    }
    for (const auto& [id, prizes] : unreached)
        for (int prize : prizes) EXPECT_TRUE(reached[id].contains(prize)) << "prize " << prize << " of " << id;
}

} // namespace
} // namespace zk
