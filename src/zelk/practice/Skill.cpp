/*
 * Keeps each player's learned skills and raises them in two ways. Active skills follow his level
 * by themselves, checked on every tick and whenever the list is asked for, while passive ones go
 * up one level per request and may cost items. Both work on the map that skillsOf returns, which
 * is filled from the career row on first use, so the code reaches it through that function.
 */
#include "protocol/Skill.h"

#include "core/Tables.h"
#include "practice/World.h"
#include "protocol/GameDef.h"
#include "protocol/RoleProp.h"
#include "tables/Role.h"
#include "tables/Skill.h"
#include "tables/Task.h"

#include <algorithm>

// Skills: those of a career rise with the player, the passive ones are learned out of books.
namespace zk {
namespace {

constexpr int TreasureSkill = 3011, LastOnBar = 10;
constexpr ItemId Book = 0x20E0D002;
enum Error : int { LevelTooLow = 6, NotUsable = 8 };

struct Skills {
    std::map<int, PlayerSkill> learned{};
    ZK_FIELDS(learned)
};

// Level and transLevel in one number that the tables' requirements are compared with: level 35 at
// transLevel 2 gives 20035.
int allLevel(const PracticePlayer& player) {
    return player.role.level + 10000 * int(player.prop(RoleProp::transLevel));
}

std::map<int, PlayerSkill>& skillsOf(PracticePlayer& player) {
    auto& learned = player.data<Skills>().learned;
    const CareerConfig* career = require<CareerConfig>().find(player.role.career);
    // Only an empty map is filled. Without a career row it stays empty, and the next call tries
    // again.
    if (!learned.empty() || !career) return learned;
    for (std::size_t i = 0; i < career->skillList.size(); ++i) {
        int id = career->skillList[i];
        const SkillConfig* cfg = require<SkillConfig>().find(id);
        // The place on the bar is the index in the career's list plus one; 0 keeps a skill off the
        // bar.
        learned[id] = {
            .skillType = id, .skillLevel = 1, .isAuto = 1, .pos = cfg && cfg->position <= LastOnBar ? int(i) + 1 : 0};
    }
    learned[TreasureSkill] = {.skillType = TreasureSkill, .skillLevel = 1};
    return learned;
}

// As high as his own level allows. Tells those that have risen.
std::vector<PlayerSkill> riseWithLevel(PracticePlayer& player) {
    std::vector<PlayerSkill> risen;
    for (auto& [id, skill] : skillsOf(player)) {
        const SkillConfig* cfg = require<SkillConfig>().find(id);
        if (!cfg || cfg->skillType == GameDef::SKILL_UNACT_TYPE) continue;
        // Counts the levels whose requirement is met: with 1, 50 and 10020 required, a player at
        // 60 reaches level 2.
        int reached =
            int(std::ranges::count_if(cfg->level, [&](const auto& level) { return level.second <= allLevel(player); }));
        reached = std::min(reached, cfg->maxLevel);
        // A skill is never lowered here, even if the table would now allow less.
        if (reached <= skill.skillLevel) continue;
        skill.skillLevel = reached;
        risen.push_back(skill);
    }
    return risen;
}

} // namespace

ZK_NEW_ROLE { player.addItem(Book, 10); }

ZK_ANSWER(CGGetSkillDataReq) {
    // What has risen needs no message of its own, as the whole list follows.
    riseWithLevel(player);
    GCGetSkillDataRsp all;
    for (const auto& [id, skill] : skillsOf(player)) all.skillList.push_back(skill);
    player.send(all);
}

ZK_ON_SECOND {
    practiceTaskReach(player, TaskCondition::Learn, int(std::ranges::count_if(skillsOf(player), [](const auto& own) {
                          const SkillConfig* cfg = require<SkillConfig>().find(own.first);
                          return cfg && cfg->skillType == GameDef::SKILL_UNACT_TYPE;
                      })));
    if (auto risen = riseWithLevel(player); !risen.empty()) player.send(GCSwitchSkillRsp{risen});
}

// One may have risen since the player chose its place.
ZK_ANSWER(CGSwitchSkillReq) {
    GCSwitchSkillRsp changed;
    for (const PlayerSkill& change : request.skillList) {
        auto found = skillsOf(player).find(change.skillType);
        if (found == skillsOf(player).end()) continue;
        // Only place and isAuto are taken from the request; the answer carries the level kept
        // here.
        found->second.pos = change.pos, found->second.isAuto = change.isAuto;
        changed.skillList.push_back(found->second);
    }
    player.send(changed);
}

ZK_ANSWER(CGUpgradeSkillReq) {
    const SkillConfig* cfg = require<SkillConfig>().find(request.skillId);
    if (!cfg || cfg->skillType != GameDef::SKILL_UNACT_TYPE) return player.error(NotUsable);
    auto& learned = skillsOf(player);
    int next = learned.contains(request.skillId) ? learned[request.skillId].skillLevel + 1 : 1;
    // With a flyStep above 0 the limit is the highest level in the table instead of maxLevel.
    int most = player.prop(RoleProp::flyStep) > 0 && !cfg->level.empty() ? cfg->level.rbegin()->first : cfg->maxLevel;
    auto level = cfg->level.find(next);
    // A level without a row in the table has no requirement, but must still lie within the limit.
    if (next > most || (level != cfg->level.end() && allLevel(player) < level->second))
        return player.error(LevelTooLow);
    // Taking the items comes last of the checks, so a refusal for level costs nothing. A level
    // without a cost row is free.
    if (auto cost = cfg->item1.find(next);
        cost != cfg->item1.end() && !player.takeItem(cost->second.itemId, int(cost->second.count)))
        return player.error(NotUsable);
    learned[request.skillId] = {.skillType = request.skillId, .skillLevel = next};
    practiceGainAttributes(player, cfg->attr);
    player.send(GCUpgradeSkillRsp{request.skillId, next});
}

void practiceLearn(PracticePlayer& player, int skillId) {
    const SkillConfig* cfg = require<SkillConfig>().find(skillId);
    // A skill he already has is left as it is, so its attributes aren't added a second time.
    if (!cfg || skillsOf(player).contains(skillId)) return;
    skillsOf(player)[skillId] = {.skillType = skillId, .skillLevel = 1};
    practiceGainAttributes(player, cfg->attr);
    player.send(GCAddNewSkillNotify{{skillsOf(player)[skillId]}});
}

// He has read his books.
ZK_HAS_PLAYED {
    for (const auto& [id, skill] : require<SkillConfig>())
        while (player.itemCount(Book) > 0) {
            int books = player.itemCount(Book);
            answerCGUpgradeSkillReq(player, {int(id.number)});
            // An upgrade that used no book, whether refused or paid otherwise, ends the turn of
            // this skill. Without this the loop would not end.
            if (player.itemCount(Book) == books) break;
        }
}

} // namespace zk
