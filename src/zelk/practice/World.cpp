#include "core/WorldObj.h"
#include "practice/PracticeServer.h"
#include "protocol/World.h"

// A small town with a few others in it.
namespace zk {
namespace {

constexpr int Town = 1001;
constexpr MapPos Entrance{1300, 780};

ObjRecord somebody(const char* id, const char* name, MapPos pos, int career, int level) {
    return {.objId = id, .objName = name, .pos = pos, .direction = ObjDirection::SOUTH, .level = level, .hp = 9000, .maxHp = 9000, .career = career, .power = level * 9800};
}
ObjRecord monster(const char* id, std::uint32_t type, const char* name, MapPos pos, int level) {
    return {.objId = id, .objType = type, .objName = name, .pos = pos, .direction = ObjDirection::SOUTH, .level = level, .hp = 5200, .maxHp = 5200};
}

} // namespace

ZK_ANSWER(CGEnterSceneReq) {
    int scene = request.worldId ? request.worldId : Town;
    MapPos pos = request.pos == MapPos{} ? Entrance : request.pos;
    player.role.baseAttr[179] = scene; // the scene among the role's properties
    player.send(GCEnterSceneRsp{scene, std::max(1, request.line), pos});
    GCObjEnterNotify others;
    others.playerList = {somebody("4294968001", "风轻扬", {1080, 900}, 1, 92), somebody("4294968002", "洛小溪", {1560, 930}, 2, 88), somebody("4294968003", "听雨眠", {1420, 640}, 2, 75)};
    others.monsterList = {monster("900001", 0x70010001, "山魈", {420, 600}, 60), monster("900002", 0x70010001, "山魈", {560, 460}, 60), monster("900003", 0x70010002, "石灵", {2180, 620}, 65)};
    player.send(others);
}

} // namespace zk
