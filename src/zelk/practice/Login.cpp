/*
 * Takes a connection from its first request to a role standing in the game, and answers the plain
 * requests for bag and time. CGInitReq binds an account to the connection; creating a role and
 * logging in both refuse as long as that account is empty, so it has to come first. The roles of
 * an account are kept in the list that the server's rolesOf() lends out: creating appends to it,
 * logging in moves the chosen one to the front and copies it into the player. Only then is the
 * player begun, answered and entered, in this order.
 */
#include "protocol/Login.h"

#include "base/Clock.h"
#include "core/Lexicon.h"
#include "core/Tables.h"
#include "practice/People.h"
#include "practice/PracticeServer.h"
#include "practice/World.h"
#include "protocol/Bag.h"
#include "protocol/Player.h"
#include "protocol/World.h"
#include "tables/Role.h"

#include <algorithm>
#include <ctime>

// The way into the game: accounts, their roles, and what a new one starts with.
namespace zk {
namespace {

// UnknownRole also answers a missing account, and NameTaken a name that is empty or not legal.
enum Error : int { UnknownRole = 1, NameTaken = 2 };
// Keys of two separate lists: Vit, Atk, Def and Speed belong to battle, the others to baseAttr.
// The enum has no name, so its values serve as plain numbers beside the bare ones in the tables
// below.
enum : int {
    Vit = 2,
    Atk = 5,
    Def = 6,
    Speed = 24,
    Exp = 102,
    ExpMax = 103,
    Tael = 105,
    Gold = 107,
    BindGold = 108,
    CellNum = 126,
    DepotCellNum = 127,
    SceneId = 179,
    Line = 180,
    VipLevel = 330,
    VipExp = 331,
    PkMode = 163,
    XianYuanLevel = 140,
    SoulLevel = 142
};

// What new and grown roles have in common. A career other than 2 becomes 1, so a request with 0 or
// 7 still makes a valid role. Each call uses up a player id.
PracticeRole bareRole(PracticeServer& server, const std::string& name, int career) {
    PracticeRole made;
    made.role.playerId = server.newPlayerId();
    made.role.roleName = name;
    made.role.career = career == 2 ? 2 : 1;
    return made;
}

// Who begins has all before him.
PracticeRole newRole(PracticeServer& server, const std::string& name, int career) {
    PracticeRole made = bareRole(server, name, career);
    made.isBeginner = true;
    made.role.level = 1;
    made.role.power = 320;
    // The table may lack the row; the role then needs 100 for its next level.
    const PlayerExpConfig* level = require<PlayerExpConfig>().find(1);
    made.role.baseAttr = {{Exp, 0},           {ExpMax, level ? level->expMax : 100},
                          {Tael, 1000},       {Gold, 0},
                          {BindGold, 0},      {CellNum, 60},
                          {DepotCellNum, 25}, {SceneId, 1001},
                          {Line, 1},          {PkMode, 1}};
    made.battle = {{1, 460}, {Vit, 400}, {3, 200}, {4, 200}, {Atk, 36},   {Def, 12},
                   {7, 12},  {8, 10},    {9, 6},   {10, 4},  {Speed, 300}};
    return made;
}

// A role far into the game, for the practice account and for servers that set startsWith.
PracticeRole grownRole(PracticeServer& server, const std::string& name, int career) {
    PracticeRole made = bareRole(server, name, career);
    RoleRecord& role = made.role;
    role.level = 86;                             // enough to see most of the game
    role.power = practiceLevelPower(role.level); // the rest comes with what he wears and has grown
    const PlayerExpConfig* level = require<PlayerExpConfig>().find(role.level);
    // Two fifths of the level are already done: an expMax of 1000 gives 400. Multiplying before
    // dividing keeps the whole number exact to the last unit. Without a table row he has 0 of
    // 10000.
    role.baseAttr = {{Exp, level ? level->expMax * 2 / 5 : 0},
                     {ExpMax, level ? level->expMax : 10000},
                     {Tael, 560000},
                     {Gold, 128400},
                     {BindGold, 9650},
                     {CellNum, 160},
                     {DepotCellNum, 50},
                     {SceneId, 1001},
                     {Line, 1},
                     {VipLevel, 6},
                     {VipExp, 12000},
                     {PkMode, 1},
                     {XianYuanLevel, 12},
                     {SoulLevel, 8}};
    made.battle = {{1, 8640}, {Vit, 10000}, {3, 4200}, {4, 4200}, {Atk, 1260}, {Def, 840},
                   {7, 310},  {8, 260},     {9, 180},  {10, 150}, {Speed, 300}};
    return made;
}

} // namespace

// Some accounts meet what the server may say instead of a welcome.
ZK_ANSWER(CGInitReq) {
    player.leave(); // whoever asks anew is no longer in the game
    // Cleared before any check, so a refused, blocked or maintained account leaves the connection
    // without one, and creating or logging in then fails.
    player.account.clear();
    if (request.account.empty()) return player.error(UnknownRole);
    // The block is told as lasting until one day from now, 86400 seconds.
    if (request.account == "blocked")
        return player.send(
            GCCloseNotify{ServerCloseReason::BlockadeAccount, std::int64_t(the<Clock>().now()) + 86400, ""});
    if (request.account == "maintain")
        return player.send(GCCloseNotify{ServerCloseReason::ServerMaintain, 0, "预计今日18:00完成维护"});
    player.account = request.account;
    auto& roles = player.server.rolesOf(request.account);
    // The grown role goes into the account's own list, so it is there for the login that follows.
    // Another account without roles gets an empty list.
    if (roles.empty() && request.account == "practice") roles.push_back(grownRole(player.server, "云中客", 1));
    GCInitRsp answer;
    for (const PracticeRole& own : roles) answer.roleList.push_back(own.role);
    answer.index = 1;
    player.send(answer);
}

// Proposes a name that nobody bears yet. The counter is shared by all who ask and starts from the
// time of day, so a restarted server doesn't propose the same row again.
ZK_ANSWER(CGGetRandomNameReq) {
    static constexpr const char* First[] = {"云", "风", "霜", "月", "星", "清", "墨", "沐", "苏", "洛"};
    static constexpr const char* Men[] = {"无尘", "归鸿", "长歌", "扶摇", "见山",
                                          "凌霄", "逐风", "问剑", "寒江", "千山"};
    static constexpr const char* Women[] = {"听雨", "流萤", "照影", "知秋", "若水",
                                            "含烟", "晚晴", "如梦", "初雪", "采薇"};
    // Both lists must keep the same length, otherwise the two arrays have different types and one
    // reference can't stand for either.
    const auto& last = request.career == 2 ? Women : Men;
    constexpr unsigned Names = std::size(First) * std::size(Men);
    static unsigned next = unsigned(std::time(nullptr));
    std::string name;
    // Ends after a hundred tries even if all names are taken; the last one is then sent all the
    // same, and CGCreateRoleReq refuses it.
    for (unsigned tries = 0; tries < Names && (name.empty() || player.server.isNameTaken(name)); ++tries) {
        ++next;
        // A hundred numbers in a row give a hundred different pairs: the last digit decides the
        // first part, and next / 10 shifts the second part by one for each ten. 23 gives places 1
        // and 1, 33 gives 1 and 2. This holds only while both lists have ten entries.
        name = std::string(First[next * 7 % std::size(First)]) + last[(next * 3 + next / 10) % std::size(last)];
    }
    player.send(GCGetRandomNameRsp{name});
}

ZK_ANSWER(CGCreateRoleReq) {
    if (player.account.empty()) return player.error(UnknownRole);
    if (!Lexicon::isLegal(request.roleName) || request.roleName.empty() || player.server.isNameTaken(request.roleName))
        return player.error(NameTaken);
    auto& roles = player.server.rolesOf(player.account);
    // Only who plays begins at the beginning: tests say themselves what a role has.
    bool isGrown = player.account == "practice" || player.server.startsWith;
    // The role is stored at the end of the list but not entered; that takes a CGLoginReq with its
    // id.
    roles.push_back((isGrown ? grownRole : newRole)(player.server, request.roleName, request.career));
    player.send(GCCreateRoleRsp{roles.back().role});
}

ZK_ANSWER(CGLoginReq) {
    if (player.account.empty()) return player.error(UnknownRole);
    // He leaves before the id is looked up, so a wrong id also ends the game he was in.
    player.leave();
    auto& roles = player.server.rolesOf(player.account);
    auto chosen = std::ranges::find(roles, request.playerId, [](const PracticeRole& own) { return own.role.playerId; });
    if (chosen == roles.end()) return player.error(UnknownRole);
    // The others keep their order: A B C with C chosen becomes C A B. From here on the role is
    // roles.front(), since chosen may now point at another one.
    std::rotate(roles.begin(), chosen, chosen + 1); // the account's usual one from now on
    // Whoever plays this role elsewhere, or on a connection that is lost, goes.
    if (PracticePlayer* other = player.server.player(request.playerId)) {
        other->send(GCCloseNotify{ServerCloseReason::ElsewhereLogin, 0, ""});
        other->leave();
    }
    // Copied after the other connection has left, so whatever leaving changes in the stored role
    // is included. Only the PracticeRole part of the player is replaced.
    static_cast<PracticeRole&>(player) = roles.front();
    practiceBegin(player);
    GCLoginRsp answer;
    answer.ip = "127.0.0.1";
    answer.nowtime = std::int64_t(the<Clock>().now());
    answer.humanData = player.role;
    // The looks are worked out for the answer alone; player.role stays without them.
    answer.humanData.looks = practiceLooks(player);
    answer.battleData = player.battle;
    answer.isDeveloper = true; // here everybody may try what he likes
    player.send(answer);
    // Comes after the answer, so that what entering sends reaches a client that already knows its
    // role.
    practiceEnter(player);
}

// The items of all bags go out in one flat list; where each belongs has to be read from the item
// itself.
ZK_ANSWER(CGBagDataReq) {
    GCBagDataRsp all;
    for (const auto& [bagType, items] : player.items)
        for (const auto& [pos, item] : items) all.itemList.push_back(item);
    all.eqstreMap = player.eqstre;
    player.send(all);
}

// Lets the client set its clock by the server's.
ZK_ANSWER(CGHeartBeatReq) { player.send(GCHeartBeatRsp{std::int64_t(the<Clock>().now())}); }
ZK_ANSWER(CGBeginLoadReq) {}
ZK_ANSWER(CGEndLoadReq) {}

} // namespace zk
