#include "core/Tables.h"
#include "practice/PracticeServer.h"
#include "protocol/CopyRoom.h"
#include "protocol/Tower.h"
#include "tables/Copy.h"
#include "tables/Role.h"

#include <algorithm>

// Rooms in which a team gathers for its copy, and the order of the heroes who fight in the rune tower.
namespace zk {
namespace {

constexpr std::size_t Seats = 3;
constexpr int AnswerAfter = 2; // seconds until somebody who was invited comes

struct Room {
    std::optional<CopyRoomData> data;
    std::vector<PlayerId> coming;
    int wait = 0;
};
constexpr struct {
    const char *id, *name;
    int level, tenths; // of the player's power
} Others[] = {{"4294968101", "风清扬", 92, 12},        {"4294968102", "洛小溪", 88, 9},
              {"4294968103", "听雨眠", 75, 7},         {"4294968104", "云中客", 96, 13},
              {"4294968105", "白眉翁", 101, 15},       {"4294968106", "苏青禾", 83, 8},
              {"4294968107", "醉卧沙场君莫笑", 90, 11}};

std::vector<CopyRoomInvitee> some(PracticePlayer& player, std::size_t from, std::size_t to, std::int64_t power) {
    std::vector<CopyRoomInvitee> list;
    for (std::size_t i = from; i < to; ++i)
        if (std::int64_t own = player.role.power * Others[i].tenths / 10; own >= power)
            list.push_back({Others[i].id, Others[i].name, Others[i].level, own});
    return list;
}

void invite(PracticePlayer& player, const PlayerId& playerId) {
    Room& room = player.data<Room>();
    if (!room.data || std::ranges::count(room.coming, playerId)) return;
    if (room.coming.empty()) room.wait = AnswerAfter;
    room.coming.push_back(playerId);
}

} // namespace

ZK_ANSWER(CGCopyRoomCreateReq) {
    static int last = 0;
    if (!require<CopyConfig>().find(request.copyId)) return;
    const RoleRecord& role = player.role;
    Room& room = player.data<Room>() = {};
    room.data = CopyRoomData{.roomId = ++last,
                             .copyId = request.copyId,
                             .captainId = role.playerId,
                             .limitPower = request.power,
                             .memberList = {{role.playerId, role.roleName, role.career, role.power, 1}}};
    player.send(GCCopyRoomInfoNotify{*room.data});
}

ZK_ANSWER(CGCopyRoomInviteListReq) {
    player.send(GCCopyRoomInviteListRsp{.nearList = some(player, 0, 4, request.power),
                                        .friendList = some(player, 2, 6, request.power),
                                        .gangMemberList = some(player, 4, 7, request.power)});
}

ZK_ANSWER(CGCopyRoomInviteReq) { invite(player, request.playerId); }
ZK_ANSWER(CGCopyRoomBroadcastReq) { invite(player, Others[0].id); }

ZK_ANSWER(CGCopyRoomExitReq) {
    Room& room = player.data<Room>();
    if (room.data) player.send(GCCopyRoomExitNotify{room.data->copyId, player.role.playerId});
    room = {};
}

ZK_ON_SECOND {
    Room& room = player.data<Room>();
    if (!room.data || room.coming.empty() || --room.wait > 0) return;
    PlayerId next = room.coming.front();
    room.coming.erase(room.coming.begin());
    room.wait = AnswerAfter;
    auto who = std::ranges::find(Others, next, [](const auto& other) { return PlayerId(other.id); });
    if (who == std::end(Others) || room.data->memberList.size() >= Seats) return;
    CopyRoomMember member{next, who->name, 1, player.role.power * who->tenths / 10, 1};
    room.data->memberList.push_back(member);
    player.send(GCCopyRoomJoinNotify{room.data->copyId, member});
}

// ---- the heroes of the rune tower

struct TowerHeroes {
    std::vector<int> order{}; // by place, 0 for none
    ZK_FIELDS(order)
};

static void tellHeroes(PracticePlayer& player) {
    std::vector<int>& order = player.data<TowerHeroes>().order;
    if (order.empty())
        for (auto& [id, hero] : require<AwakeConfig>()) order.push_back(int(id.number));
    GCGetRubbleTowerAwakeDataRsp answer;
    for (int id : order) answer.awakeData.push_back({id, 0});
    player.send(answer);
}

ZK_ANSWER(CGGetRubbleTowerAwakeDataReq) { tellHeroes(player); }

ZK_ANSWER(CGRubbleTowerSetAwakeReq) {
    std::vector<int>& order = player.data<TowerHeroes>().order;
    for (int& hero : order)
        if (request.changeAwakeMap.contains(hero)) hero = 0;
    for (auto [id, place] : request.changeAwakeMap)
        if (place >= 1 && place <= int(order.size()) && require<AwakeConfig>().find(id))
            order[std::size_t(place) - 1] = id;
    tellHeroes(player);
}

} // namespace zk
