#include "practice/World.h"

#include "base/Geometry.h"
#include "core/Date.h"
#include "core/Tables.h"
#include "protocol/Combat.h"
#include "protocol/ObjDef.h"
#include "protocol/ObjType.h"
#include "protocol/Skill.h"
#include "tables/Copy.h"
#include "tables/Monster.h"
#include "tables/Role.h"
#include "tables/Skill.h"

#include <algorithm>
#include <set>

// Scenes with their monsters, which fight back, fall, leave things and stand again.
namespace zk {
namespace {

constexpr int Town = 1001;
constexpr MapPos TownSquare{2200, 1530};
enum : int {
    Hp = 1,
    MaxHp = 2,
    Attack = 5,
    Defense = 6,
    Level = 101,
    Exp = 102,
    ExpMax = 103,
    Power = 104,
    Tael = 105,
    Gold = 107,
    BindGold = 108,
    SceneId = 179,
    Line = 180,
    CopyId = 183,
    Rage = 154
};
enum : int { KillReason = 10 };
constexpr int LiesFor = 2, StandsAgainAfter = 12, CalmAfter = 6; // seconds
constexpr float SkillRange = 220;
constexpr int ReliveGold = 20;
constexpr int RagePosition = 12, AllRage = 100, RageOfAHit = 6;
constexpr int TreasureSkill = 3011;
constexpr std::pair<int, int> LevelGains[] = {{MaxHp, 120}, {Attack, 12}, {Defense, 8}, {Power, 1560}};

PracticeScene& sceneOf(PracticePlayer& player) { return player.data<PracticeScene>(); }

ObjRecord somebody(const char* id, const char* name, MapPos pos, int career, int level) {
    return {.objId = id,
            .objName = name,
            .pos = pos,
            .direction = ObjDirection::SOUTH,
            .level = level,
            .hp = 9000,
            .maxHp = 9000,
            .career = career,
            .power = level * 9800};
}

ObjRecord monster(const ObjId& id, std::uint32_t type, MapPos pos) {
    const MonsterConfig* cfg = require<MonsterConfig>().find(type);
    int level = cfg ? cfg->level : 1;
    std::int64_t hp = ObjType::isBoss(type) ? level * 450 : level * 80 + 60;
    return {.objId = id,
            .objType = type,
            .objName = cfg ? cfg->name : "",
            .pos = pos,
            .direction = ObjDirection::SOUTH,
            .speed = 160,
            .level = level,
            .hp = hp,
            .maxHp = hp,
            .hpCount = cfg ? std::max(1, cfg->HpMount) : 1};
}

void tellHp(PracticePlayer& player, const ObjRecord& monster) {
    player.send(GCPlayerAttrBroadcast{monster.objId, {{Hp, monster.hp}}});
}

void drop(PracticePlayer& player, const ObjRecord& fallen) {
    static int number = 0;
    static constexpr ItemId Things[] = {0x20010001, 0x20030001, 0x20010002, 0x20040022, 0x20040001};
    ObjId id = "drop_" + std::to_string(++number);
    ItemId item = Things[number % std::size(Things)];
    sceneOf(player).drops[id] = item;
    player.send(GCObjEnterNotify{{}, {}, {{.objId = id, .objType = item, .pos = fallen.pos}}});
}

void fall(PracticePlayer& player, ObjRecord& monster) {
    PracticeScene& scene = sceneOf(player);
    monster.status = ObjStatus::DEAD;
    scene.angry.erase(monster.objId);
    scene.lying[monster.objId] = LiesFor;
    std::int64_t exp = monster.level * 60 * (ObjType::isBoss(monster.objType) ? 20 : 1);
    int left = int(std::count_if(scene.monsters.begin(), scene.monsters.end(),
                                 [](const auto& entry) { return entry.second.status != ObjStatus::DEAD; }));
    player.send(GCObjStatusNotify{monster.objId, ObjStatus::DEAD});
    player.send(GCMonsterDeadNotify{
        .monsterId = monster.objId, .playerId = player.role.playerId, .exp = exp, .monsterCount = left});
    practiceGainExp(player, exp, KillReason);
    player.addProp(Tael, monster.level * 3, KillReason);
    if (randomInt(1, 3) == 1) drop(player, monster);
    practiceTaskKill(player, monster.objType);
    int back = scene.copyId ? practiceFightKill(player, monster) : StandsAgainAfter;
    if (back > 0) scene.away[monster.objId] = back + LiesFor;
}

void die(PracticePlayer& player, const ObjRecord& killer) {
    sceneOf(player).angry.clear();
    player.send(GCObjStatusNotify{player.role.playerId, ObjStatus::DEAD});
    player.send(GCPlayerDeadNotify{killer.objId, killer.objName, killer.level});
    practiceFightDeath(player, killer);
}

} // namespace

// ---- what a player gains

void practiceGainExp(PracticePlayer& player, std::int64_t exp, int reason) {
    std::int64_t held = player.prop(Exp) + exp;
    while (const PlayerExpConfig* level = require<PlayerExpConfig>().find(player.role.level)) {
        if (held < level->expMax || !require<PlayerExpConfig>().find(player.role.level + 1)) break;
        held -= level->expMax;
        player.setProp(Level, player.role.level + 1, reason);
        player.setProp(ExpMax, require<PlayerExpConfig>().find(player.role.level)->expMax, reason);
        for (const auto& [key, gain] : LevelGains) player.addProp(key, gain, reason);
    }
    player.setProp(Exp, held, reason);
}

void practiceGive(PracticePlayer& player, const std::vector<Reward>& rewards, int reason) {
    constexpr ItemId GoldItem = 0xA0100001, BindGoldItem = 0x20000001, TaelItem = 0xA0300001, ExpItem = 0xA0400001;
    for (const Reward& reward : rewards) {
        if (reward.itemId == ExpItem) practiceGainExp(player, reward.count, reason);
        else if (reward.itemId == TaelItem) player.addProp(Tael, reward.count, reason);
        else if (reward.itemId == GoldItem) player.addProp(Gold, reward.count, reason);
        else if (reward.itemId == BindGoldItem) player.addProp(BindGold, reward.count, reason);
        else player.addItem(reward.itemId, int(reward.count), reward.bind, reason);
    }
}

// ---- scenes

void practiceEnterScene(PracticePlayer& player, int sceneId, int copyId, int line, MapPos pos) {
    PracticeScene& scene = sceneOf(player);
    scene = {};
    scene.sceneId = sceneId;
    scene.copyId = copyId;
    const WorldConfig* cfg = require<WorldConfig>().find(sceneId);
    if (pos == MapPos{}) pos = sceneId == Town || !cfg ? TownSquare : MapPos{320, float(cfg->maxRect.height) / 2};
    if (player.prop(CopyId) != copyId) player.setProp(CopyId, copyId);
    player.role.baseAttr[SceneId] = sceneId;
    player.role.baseAttr[Line] = line;
    player.send(GCEnterSceneRsp{sceneId, std::max(1, line), pos});

    GCObjEnterNotify others;
    if (sceneId == Town)
        others.playerList = {somebody("4294968001", "风轻扬", {1980, 1650}, 1, 92),
                             somebody("4294968002", "洛小溪", {2460, 1680}, 2, 88),
                             somebody("4294968003", "听雨眠", {2320, 1390}, 2, 75)};
    if (cfg && !copyId)
        for (const auto& group : cfg->monsterpos)
            for (const auto& [type, places] : group)
                for (const MapPos& place : places) others.monsterList.push_back(practicePlace(player, "", type, place));
    player.send(others);
    practiceBeginFight(player);
}

ObjRecord& practicePlace(PracticePlayer& player, ObjId id, std::uint32_t monsterId, MapPos pos) {
    PracticeScene& scene = sceneOf(player);
    if (id.empty()) id = std::to_string(std::int64_t(scene.sceneId) * 1000 + ++scene.lastObj);
    return scene.monsters[id] = monster(id, monsterId, pos);
}

void practiceShow(PracticePlayer& player, const ObjRecord& monster) {
    player.send(GCObjEnterNotify{{}, {monster}, {}});
}

// ---- fights

ZK_ANSWER(CGUseSkillReq) {
    PracticeScene& scene = sceneOf(player);
    auto chosen = scene.monsters.find(request.targetId);
    if (chosen == scene.monsters.end() || player.prop(Hp) <= 0) return;
    bool isPlain = request.skillType % 1000 <= 1; // the others hit everybody around
    const SkillConfig* skill = require<SkillConfig>().find(request.skillType);
    bool isRage = skill && skill->position == RagePosition;
    if (isRage && player.prop(Rage) < AllRage) return;
    player.setProp(Rage, isRage ? 0 : std::min<std::int64_t>(AllRage, player.prop(Rage) + RageOfAHit));
    int strength = isPlain ? 100 : isRage ? 500 : 180;
    Point at{chosen->second.pos.x, chosen->second.pos.y};
    scene.calm = 0;
    for (auto& [id, monster] : scene.monsters) {
        if (monster.status == ObjStatus::DEAD ||
            (id != request.targetId && (isPlain || distance({monster.pos.x, monster.pos.y}, at) > SkillRange)))
            continue;
        std::int64_t damage = player.prop(Attack) * strength / 100 * randomInt(90, 115) / 100;
        practiceFightHurt(player, monster, damage);
        monster.hp = std::max<std::int64_t>(0, monster.hp - damage);
        scene.angry.insert(id);
        tellHp(player, monster);
        if (monster.hp == 0) fall(player, monster);
    }
}

// Takes a second off, and out those whose time is over.
static std::vector<ObjId> expired(std::map<ObjId, int>& times) {
    std::vector<ObjId> over;
    for (auto& [id, left] : times)
        if (--left <= 0) over.push_back(id);
    for (const ObjId& id : over) times.erase(id);
    return over;
}

ZK_ON_LEAVE { sceneOf(player) = {}; }

ZK_ON_SECOND {
    PracticeScene& scene = sceneOf(player);
    for (const auto& [id, item] : std::exchange(scene.drops, {})) {
        player.addItem(item, 1, 0, KillReason);
        practiceFightPick(player, item);
        player.send(GCPickItemRsp{});
        player.send(GCObjLeaveNotify{{id}});
    }
    for (const ObjId& id : expired(scene.lying)) {
        player.send(GCObjLeaveNotify{{id}});
    }
    for (const ObjId& id : expired(scene.away)) {
        ObjRecord& fallen = scene.monsters[id];
        fallen.hp = fallen.maxHp, fallen.status = 0;
        player.send(GCObjEnterNotify{{}, {fallen}, {}});
    }
    if (player.prop(Hp) <= 0) return;
    for (const ObjId& id : std::set(scene.angry)) {
        const ObjRecord& monster = scene.monsters[id];
        std::int64_t damage = std::max<std::int64_t>(1, monster.level * (ObjType::isBoss(monster.objType) ? 5 : 2) -
                                                            player.prop(Defense) / 12);
        player.send(GCUseSkillNotify{id, 1});
        player.setProp(Hp, std::max<std::int64_t>(0, player.prop(Hp) - damage));
        if (player.prop(Hp) == 0) return die(player, monster);
    }
    if (++scene.calm >= CalmAfter && player.prop(Hp) < player.prop(MaxHp))
        player.setProp(Hp, std::min(player.prop(MaxHp), player.prop(Hp) + player.prop(MaxHp) / 10));
}

ZK_ANSWER(CGPlayerReliveReq) {
    if (player.prop(Hp) > 0) return;
    if (request.flag == ReliveWay::Here && !player.pay(BindGold, ReliveGold) && !player.pay(Gold, ReliveGold))
        return player.error(3);
    player.setProp(Hp, player.prop(MaxHp));
    player.send(GCPlayerReliveRsp{});
    if (request.flag == ReliveWay::Back) practiceEnterScene(player, Town, 0);
    else if (request.flag == ReliveWay::Entrance) player.send(GCSetPosNotify{{320, 700}});
}

ZK_ANSWER(CGHeaderInfoReq) {
    const auto& monsters = sceneOf(player).monsters;
    auto found = monsters.find(request.objId);
    if (found == monsters.end()) return;
    const ObjRecord& monster = found->second;
    player.send(GCHeaderInfoRsp{.objId = monster.objId,
                                .objName = monster.objName,
                                .level = monster.level,
                                .hp = monster.hp,
                                .maxHp = monster.maxHp,
                                .hpCount = monster.hpCount});
}

ZK_ANSWER(CGGetBuffListReq) {
    player.send(
        GCBuffListNotify{{{.buffId = 1, .targetId = player.role.playerId, .lastTime = 1800, .overlayCount = 1}}});
}
ZK_ANSWER(CGSwitchPKModeReq) { player.send(GCSwitchPKModeRsp{request.newPKMode}); }

// ---- skills

namespace {
struct Skills {
    std::map<int, PlayerSkill> learned{};
    ZK_FIELDS(learned)
};

std::map<int, PlayerSkill>& skillsOf(PracticePlayer& player) {
    auto& learned = player.data<Skills>().learned;
    const CareerConfig* career = require<CareerConfig>().find(player.role.career);
    if (!learned.empty() || !career) return learned;
    for (std::size_t i = 0; i < career->skillList.size(); ++i) {
        int id = career->skillList[i];
        const SkillConfig* cfg = require<SkillConfig>().find(id);
        learned[id] = {
            .skillType = id, .skillLevel = 1, .isAuto = 1, .pos = cfg && cfg->position <= 10 ? int(i) + 1 : 0};
    }
    learned[TreasureSkill] = {.skillType = TreasureSkill, .skillLevel = 1};
    return learned;
}
} // namespace

ZK_ANSWER(CGGetSkillDataReq) {
    GCGetSkillDataRsp all;
    for (const auto& [id, skill] : skillsOf(player)) all.skillList.push_back(skill);
    player.send(all);
}

ZK_ANSWER(CGSwitchSkillReq) {
    for (const PlayerSkill& change : request.skillList)
        if (auto found = skillsOf(player).find(change.skillType); found != skillsOf(player).end())
            found->second.pos = change.pos, found->second.isAuto = change.isAuto;
    player.send(GCSwitchSkillRsp{request.skillList});
}

ZK_ANSWER(CGUpgradeSkillReq) {
    auto found = skillsOf(player).find(request.skillId);
    if (found == skillsOf(player).end()) return;
    player.send(GCUpgradeSkillRsp{request.skillId, ++found->second.skillLevel});
}

} // namespace zk
