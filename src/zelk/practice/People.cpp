/*
 * Makes up the server's other people and answers what a player asks about them. A person is worked
 * out from his number alone, so his id, name, level and looks come out the same each time and none
 * of it is stored. practiceRole brings the sources together: it tries an id as such a person, then
 * as a real role, then as somebody from the chat. Real roles that have entered are kept in a
 * shared list, from which practiceRoles finds them again.
 */
#include "practice/People.h"

#include "practice/Company.h"
#include "practice/Guild.h"
#include "practice/World.h"
#include "protocol/GameDef.h"
#include "protocol/ObjType.h"
#include "protocol/RoleProp.h"
#include "protocol/Shop.h"

#include <algorithm>
#include <charconv>

// What a player asks about others, and what he changes money into.
namespace zk {
namespace {

constexpr std::int64_t FirstId = (std::int64_t(1) << 32) + 900000; // of this server

std::string nameOf(int number) {
    switch (number) {
    case Luo: return "洛小溪";
    case Feng: return "风轻扬";
    case Jiang: return "江听雪";
    case Ting: return "听雨眠";
    default: break;
    }
    constexpr const char* First[] = {"独孤", "慕容", "上官", "欧阳", "司徒", "南宫", "东方", "西门", "令狐", "皇甫",
                                     "林",   "苏",   "白",   "顾",   "沈",   "叶",   "楚",   "柳",   "秦",   "萧"};
    constexpr const char* Last[] = {"听雨", "问天", "无痕", "长风", "若兰", "惊鸿",
                                    "逐月", "清歌", "墨白", "寒星", "飞雪", "临渊"};
    // Number 45 takes First[315 % 20 = 15] and Last[2 + 5 = 7]. As 7 and 20 share no factor,
    // twenty numbers in a row have different first parts, and the next twenty shift the last part
    // by one, so names repeat only after 240.
    return std::string(First[number * 7 % 20]) + Last[(number / 20 + number % 20) % 12];
}

// The others wear what everybody begins with.
PlayerLooks looksOf(int number) {
    switch (number) {
    case Luo: return {.wingId = 0x50100003};
    case Feng: return {.avatarId = 0x10110007, .weaponId = 0x50400002};
    case Ting: return {.avatarId = 0x10120005, .weaponId = 0x10140003, .wingId = 0x50140001};
    default: return {};
    }
}

} // namespace

PlayerId practicePersonId(int number) { return std::to_string(FirstId + number); }

int practicePersonNumber(const PlayerId& playerId) {
    std::int64_t id = 0;
    std::from_chars(playerId.data(), playerId.data() + playerId.size(), id);
    // Text that is no number leaves the id at 0 and so gives 0. Numbers start at 1, because
    // callers read 0 as not one of these people.
    return id > FirstId && id <= FirstId + PracticePeople ? int(id - FirstId) : 0;
}

// Every third person has a level: 6 gives 30 % 9 + 1 = 4, while 7 gives 0.
int practicePersonVip(int number) { return number % 3 ? 0 : number * 5 % 9 + 1; }

RoleRecord practicePerson(int number) {
    // Levels lie between 60 and 100. Number 10 has 60 + 130 % 41 = 67, and a power of 67 * 67 *
    // (90 + 140) = 1032470.
    int level = 60 + number * 13 % 41;
    RoleRecord role{.playerId = practicePersonId(number),
                    .roleName = nameOf(number),
                    .career = number % 2 + 1,
                    .level = level,
                    .power = std::int64_t(level) * level * (90 + number * 31 % 170),
                    .looks = looksOf(number)};
    role.baseAttr[RoleProp::vipLevel] = practicePersonVip(number);
    return role;
}

std::int64_t practiceProp(const RoleRecord& role, int key) {
    auto found = role.baseAttr.find(key);
    return found == role.baseAttr.end() ? 0 : found->second;
}

PlayerLooks practiceLooks(const PracticeRole& role) {
    auto look = [&role](int key) { return std::uint32_t(practiceProp(role.role, key)); };
    return {.avatarId = look(RoleProp::avatarId),
            .weaponId = look(RoleProp::weaponId),
            .wingId = look(RoleProp::wingId),
            .immYouId = role.role.looks.immYouId,
            .immYouFairyId = role.role.looks.immYouFairyId};
}

RoleRecord practiceRole(PracticeServer& server, const PlayerId& playerId) {
    if (int number = practicePersonNumber(playerId)) return practicePerson(number);
    if (const PracticeRole* own = server.roleOf(playerId)) {
        RoleRecord role = own->role;
        // Set on a copy, so the stored role keeps its own looks.
        role.looks = practiceLooks(*own);
        return role;
    }
    constexpr int Level = 78;
    constexpr std::int64_t Power = 980000;
    const PlayerInfo* other = practiceOther(playerId); // who talks in the chat
    // An unknown id gives an empty record, which callers can tell by its empty name.
    if (!other) return {};
    return {.playerId = playerId, .roleName = other->name, .career = other->career, .level = Level, .power = Power};
}

namespace {

struct Visitors {
    std::vector<PlayerId> ids{};
    ZK_FIELDS(ids)
};

// People wear what suits their level, and here and there an older piece.
std::map<int, ItemRecord> piecesOf(const RoleRecord& person) {
    constexpr std::pair<int, int> Kinds[] = {{3, 30}, {4, 50}, {5, 70}, {6, 80}}; // quality and level
    // The index of the best kind that the level allows: level 72 reaches 30, 50 and 70, so 3 - 1 =
    // 2. Below level 30 it is -1, which the max below lifts to 0.
    int best = int(std::ranges::count_if(Kinds, [&](const auto& kind) { return kind.second <= person.level; })) - 1;
    std::map<int, ItemRecord> pieces;
    for (int slot = GameDef::WEAPON; slot <= GameDef::SHOE; ++slot) {
        // Each third slot gets the kind one step lower. At level 72 those are the slots divisible
        // by 3, with quality 4 in place of 5.
        auto [quality, level] = Kinds[std::max(0, (slot + person.level) % 3 ? best : best - 1)];
        ItemId piece = ObjType::equip(slot, person.career, quality, level);
        pieces[slot] = {.itemId = piece,
                        .bagType = GameDef::BAGTYPE_EQUIP,
                        .pos = slot,
                        .count = 1,
                        .extraAttrList = practiceBestAttributes(piece, quality - 3)};
    }
    return pieces;
}

} // namespace

ZK_ON_ENTER {
    auto& ids = player.server.common.data<Visitors>().ids;
    if (!std::ranges::count(ids, player.role.playerId)) ids.push_back(player.role.playerId);
}

std::vector<PracticeRole*> practiceRoles(PracticeServer& server) {
    std::vector<PracticeRole*> roles;
    for (const PlayerId& id : server.common.data<Visitors>().ids)
        if (PracticeRole* role = server.roleOf(id)) roles.push_back(role);
    return roles;
}

ZK_ANSWER(CGGetPlayerDetailInfoReq) {
    GCGetPlayerDetailInfoRsp answer;
    answer.humanData = practiceRole(player.server, request.playerId);
    if (answer.humanData.roleName.empty()) return;
    if (PracticeRole* other = player.server.roleOf(request.playerId)) {
        // Battle values replace base values under the same key, so the answer shows those he
        // fights with.
        for (const auto& [key, value] : other->battle) answer.humanData.baseAttr[key] = value;
        answer.equips = other->items[GameDef::BAGTYPE_EQUIP];
        answer.eqstreData = other->eqstre;
    } else {
        answer.equips = piecesOf(answer.humanData);
        answer.humanData.gangName = practiceGuildName(player.server, request.playerId);
    }
    player.send(answer);
}

ZK_ANSWER(CGAddTaelReq) {
    // A count below 1 is refused first, so pay never sees zero or a negative amount.
    if (request.count < 1 || !player.pay(RoleProp::gold, request.count)) return;
    player.addProp(request.addType == 2 ? RoleProp::bindTael : RoleProp::tael, request.count * CGAddTaelReq::Taels);
}

} // namespace zk
