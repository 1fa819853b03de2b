/*
 * Keeps a book for each role with its friends, blocked people, enemies, message contacts and
 * waiting requests, and answers the client from it. Requests pass through the checks in whyNot
 * before either book changes; what is sent out is built afresh by recordOf, so level, place and
 * intimacy are those of the moment. A friendship between two players stands in both books, and
 * both must be changed together, also while one of them is away. Deaths feed the list of enemies,
 * who can then be tracked down for gold. Flowers raise intimacy, and the people of the practice
 * game answer them a few seconds later.
 */
#include "protocol/Friend.h"

#include "base/Format.h"
#include "core/Date.h"
#include "core/Tables.h"
#include "practice/Acquaintance.h"
#include "practice/Activities.h"
#include "practice/Company.h"
#include "practice/Fight.h"
#include "practice/Friends.h"
#include "practice/Guild.h"
#include "practice/People.h"
#include "practice/World.h"
#include "protocol/Chat.h"
#include "protocol/GameEnum.h"
#include "protocol/RoleProp.h"
#include "tables/Friend.h"
#include "tables/Item.h"
#include "tables/Task.h"
#include "tables/World.h"

#include <algorithm>

// The lists of other players. The people of the practice game gladly become friends; a player is asked first. Both hear
// what becomes of it.
namespace zk {
namespace {

// From Himself on the numbers simply count up, so FriendAlready is 125002 and ShutOut 125008. A
// new entry in between would shift those after it and the client would be sent other codes.
enum Error : int {
    TooLittleGold = 3,
    NotOnline = 2604,
    Himself = 125001,
    FriendAlready,
    ListFull,
    Blocked,
    BlockedByHim,
    InCopy,
    AskedAlready,
    ShutOut
};
// The second limit holds for the blocked, the enemies and the message contacts, each counted by
// itself.
constexpr std::size_t MostFriends = 100, MostOthers = 50;
constexpr int FoeCamp = 99;

// It hangs on the role and not on the connection, so the book of somebody who is away can be read
// and changed too.
struct FriendBook {
    std::map<FriendType, std::vector<PlayerId>> lists{};
    std::vector<PlayerId> contacts{}, applies{};
    // Kept apart from the lists: ending a friendship leaves the intimacy as it was, and it counts
    // again if they become friends once more. The same goes for kills and deaths.
    std::map<PlayerId, int> relations{}; // intimacy
    std::map<PlayerId, int> kills{}, deaths{};
    // True also means that there is nothing to offer. Only a role for which it was set to false
    // gets the task from offerTask, which then sets it back.
    bool hasTask = true; // that asks for friends
    ZK_FIELDS(lists, contacts, applies, relations, kills, deaths, hasTask)

    std::vector<PlayerId>& friends() { return lists[FriendType::kFriend]; }
    // Looking up a type that has no list yet creates an empty one, which is why this can't be
    // const.
    bool holds(FriendType type, const PlayerId& id) { return std::ranges::count(lists[type], id) > 0; }
};

// Flowers of somebody who is no player, which he gives back after a moment.
struct Thanks {
    // Only one thanks can be pending. Zero seconds means none is due, and a further gift before
    // the time is up replaces giver, kind and countdown.
    PlayerId from;
    int kind = 1, seconds = 0;
    std::vector<PlayerId> gaveBack; // once each
};

// Of whom the server plays: where he is follows from it. 0 for a player.
int figureNumber(const PlayerId& id) {
    // Somebody who is neither a player nor one of the numbered people still needs a number other
    // than 0, or he would be looked for among the connected players; he gets 1.
    int number = practicePersonNumber(id);
    return number || !practiceOther(id) ? number : 1;
}

// Reads without operator[], so asking about a stranger leaves no zero entry behind in the map.
int valueIn(const std::map<PlayerId, int>& values, const PlayerId& id) {
    auto found = values.find(id);
    return found == values.end() ? 0 : found->second;
}

// The record is seen through the eyes of the given player: intimacy and kills come from his book.
// For an id that belongs to nobody only playerId is filled, and callers take the empty playerName
// as the sign of that.
FriendRecord recordOf(PracticePlayer& player, const PlayerId& id) {
    RoleRecord other = practiceRole(player.server, id);
    if (other.roleName.empty()) return {.playerId = id};
    int number = figureNumber(id);
    PracticePlayer* there = number ? nullptr : player.server.player(id);
    // The scene of a figure follows from whether its number is odd: 24 stands in 1001, 11 in 1002.
    // placeOf reckons the same way, and both must agree or the hunter arrives in another scene
    // than the list shows.
    int scene = there ? there->data<PracticeScene>().sceneId : practiceIsPersonHere(number) ? 1001 + number % 2 : 0;
    const WorldConfig* world = require<WorldConfig>().find(scene);
    // A player counts as here as soon as he is connected, even if his scene has no WorldConfig; a
    // figure needs a scene that is found.
    bool isHere = number ? world != nullptr : there != nullptr;
    std::int64_t now = std::int64_t(Date::now().toSeconds());
    const FriendBook& book = player.data<FriendBook>();
    // A lastTime of 0 means that he is here, and other code relies on it. Otherwise it lies
    // (number + 1) half hours back: figure 11 was last seen 21600 seconds ago, a player who is
    // away, having number 0, 1800 seconds.
    return {.playerId = id,
            .playerName = other.roleName,
            .career = other.career,
            .level = other.level,
            .transLevel = int(other.baseAttr[RoleProp::transLevel]),
            .vipLevel = number ? practiceOther(id)->vipLevel : int(other.baseAttr[RoleProp::vipLevel]),
            .power = other.power,
            .sceneName = world ? world->sceneName : "",
            .lastTime = isHere ? 0 : now - (number + 1) * 1800,
            .relationValue = valueIn(book.relations, id),
            .killNum = valueIn(book.kills, id),
            .beKillNum = valueIn(book.deaths, id)};
}

// Ids to which no name belongs any more are left out, so what is sent can be shorter than the list
// in the book.
std::vector<FriendRecord> recordsOf(PracticePlayer& player, const std::vector<PlayerId>& ids) {
    std::vector<FriendRecord> records;
    for (const PlayerId& id : ids)
        if (FriendRecord record = recordOf(player, id); !record.playerName.empty()) records.push_back(record);
    return records;
}

void add(std::vector<PlayerId>& list, const PlayerId& id) {
    if (!std::ranges::count(list, id)) list.push_back(id);
}

// Does one side only and checks nothing. Whoever calls it has asked whyNot before and, when the
// other is a player, must enter the friendship in his book as well.
void befriend(PracticePlayer& player, const PlayerId& id) {
    FriendBook& book = player.data<FriendBook>();
    add(book.friends(), id);
    std::erase(book.applies, id);
    player.send(GCAddFriendRsq{recordOf(player, id)});
    practiceTaskReach(player, TaskCondition::HaveFriends, int(book.friends().size()));
}

// Why they can't become friends, 0 when they can.
int whyNot(PracticePlayer& player, const PlayerId& id) {
    // AskedAlready has to stay the last result. The handler that accepts requests lets it pass,
    // trusting that by then both lists have room and neither has blocked the other.
    FriendBook& own = player.data<FriendBook>();
    if (id == player.role.playerId) return Himself;
    if (own.holds(FriendType::kFriend, id)) return FriendAlready;
    if (own.holds(FriendType::kBlack, id)) return Blocked;
    if (own.friends().size() >= MostFriends) return ListFull;
    PracticeRole* other = player.server.roleOf(id);
    // No role means one of the practice people, who keep no book, so only the player's own side
    // can stand against it.
    if (!other) return 0;
    FriendBook& his = other->data<FriendBook>();
    if (his.holds(FriendType::kBlack, player.role.playerId)) return BlockedByHim;
    if (his.friends().size() >= MostFriends) return ListFull;
    return std::ranges::count(his.applies, player.role.playerId) ? AskedAlready : 0;
}

// A player may be away: he finds it when he comes. Everybody else says yes.
int ask(PracticePlayer& player, const PlayerId& id) {
    // Errors are returned and not sent, so that a single request can report them while the one for
    // many passes over them.
    std::string name = practiceRole(player.server, id).roleName;
    if (name.empty()) return NotOnline;
    if (int error = whyNot(player, id)) return error;
    PracticeRole* other = player.server.roleOf(id);
    if (!other) return befriend(player, id), 0;
    // The request is stored whether or not he is connected; one who is away gets it with the lists
    // that tellAll sends when he enters.
    add(other->data<FriendBook>().applies, player.role.playerId);
    player.send(GCFriendAskedRsp{id, name});
    if (PracticePlayer* there = player.server.player(id))
        there->send(GCFriendApplyNotify{recordOf(*there, player.role.playerId)});
    return 0;
}

void part(PracticePlayer& player, const PlayerId& id) {
    // Nothing happens and nothing is sent when they were no friends, so block can call this
    // without looking first.
    if (!std::erase(player.data<FriendBook>().friends(), id)) return;
    player.send(GCRemoveFriendRsp{id});
    // His book is changed even while he is away; only the message needs him to be here.
    if (PracticeRole* other = player.server.roleOf(id))
        std::erase(other->data<FriendBook>().friends(), player.role.playerId);
    if (PracticePlayer* there = player.server.player(id)) there->send(GCRemoveFriendRsp{player.role.playerId});
}

// Friendship ends with it, and so does his question.
void block(PracticePlayer& player, FriendType type, const PlayerId& id) {
    FriendBook& book = player.data<FriendBook>();
    // The reference outlives the call of part below, which may add another type to the map: a
    // std::map doesn't move its entries when one is inserted.
    auto& list = book.lists[type];
    if (id == player.role.playerId) return player.error(Himself);
    if (recordOf(player, id).playerName.empty()) return player.error(NotOnline);
    // This stands before part, so that a full list refuses the block without costing him the
    // friendship.
    if (list.size() >= MostOthers) return player.error(ListFull);
    // Both calls belong to the condition, joined by the comma. Making somebody an enemy leaves
    // friendship and request alone.
    if (type == FriendType::kBlack) part(player, id), std::erase(book.applies, id);
    add(list, id);
    player.send(GCAddBlacklistRsp{type, recordOf(player, id)});
}

// Everybody who has him in a list sees him come and go.
void tellState(PracticePlayer& player, bool isHere) {
    const PlayerId& id = player.role.playerId;
    practiceEach(
        player.server,
        [&](PracticePlayer& other) {
            FriendBook& book = other.data<FriendBook>();
            // Waiting requests don't count here: somebody who has only been asked isn't told.
            return &other != &player &&
                   (std::ranges::count(book.contacts, id) || std::ranges::any_of(book.lists, [&](const auto& list) {
                        return std::ranges::count(list.second, id) > 0;
                    }));
        },
        [&](PracticePlayer& other) {
            // Built anew for each receiver, as intimacy and kills differ from book to book.
            FriendRecord record = recordOf(other, id);
            // While he is leaving, recordOf may still find him connected, so the time and the
            // empty scene are set by hand.
            if (!isHere) record.lastTime = std::int64_t(Date::now().toSeconds()), record.sceneName.clear();
            other.send(GCFriendStateNotify{record});
        });
}

std::vector<PlayerId> strangers(PracticePlayer& player, int count) {
    std::vector<PlayerId> found;
    FriendBook& book = player.data<FriendBook>();
    const auto& friends = book.friends();
    practiceEach( // players first
        player.server,
        [&](PracticePlayer& other) {
            // Besides friends, whyNot keeps out those who have blocked him, whose list is full or
            // whom he has already asked.
            return int(found.size()) < count && &other != &player && !whyNot(player, other.role.playerId);
        },
        [&](PracticePlayer& other) { found.push_back(other.role.playerId); });
    // Starts at a random person and goes round: after the last number n, n % n + 1 leads back to
    // 1. The limit on tries lets nobody come up twice and ends the search when too few are left,
    // so fewer than count may be found.
    for (int number = randomInt(1, PracticePeople), tries = 0; int(found.size()) < count && tries < PracticePeople;
         ++tries, number = number % PracticePeople + 1)
        if (PlayerId id = practicePersonId(number);
            !std::ranges::count(friends, id) && !book.holds(FriendType::kBlack, id))
            found.push_back(id);
    return found;
}

void tellAll(PracticePlayer& player) {
    FriendBook& book = player.data<FriendBook>();
    GCFriendDataRsp all{.pmList = recordsOf(player, book.contacts), .applyList = recordsOf(player, book.applies)};
    for (const auto& [type, ids] : book.lists) all.friendLists[type] = recordsOf(player, ids);
    player.send(all);
}

} // namespace

void practiceTellFriends(PracticePlayer& player) { tellState(player, true); }
// Here the list of the other one decides, not that of the player. The error is sent from here, so
// a caller only has to stop. Practice people have no role and shut nobody out.
bool practiceIsShutOut(PracticePlayer& player, const PlayerId& by) {
    PracticeRole* other = player.server.roleOf(by);
    if (!other || !other->data<FriendBook>().holds(FriendType::kBlack, player.role.playerId)) return false;
    player.error(ShutOut);
    return true;
}
// Hands out a copy, so a caller can go through it while friendships begin or end.
std::vector<PlayerId> practiceFriends(PracticePlayer& player) { return player.data<FriendBook>().friends(); }
int practiceRelation(PracticePlayer& player, const PlayerId& id) {
    return valueIn(player.data<FriendBook>().relations, id);
}

ZK_NEW_ROLE {
    FriendBook& book = player.data<FriendBook>();
    for (int number : {3, 11, 24, 38, 41, 44, 57}) {
        book.friends().push_back(practicePersonId(number));
        // Number 24 starts with an intimacy of 72, so the seven friends differ from each other.
        book.relations[practicePersonId(number)] = number * 3;
    }
    book.lists[FriendType::kHatred] = {practicePersonId(66), practicePersonId(67)};
    book.applies = {practicePersonId(71), practicePersonId(83)};
    book.hasTask = false;
    book.kills[practicePersonId(66)] = 1;
    book.deaths[practicePersonId(66)] = 3;
    player.addItem(0x20E19001, 20);
    player.addItem(0x20E19002, 3);
}
// The field starts as true, so without this a beginner would never be offered the task.
ZK_BEGINNER { player.data<FriendBook>().hasTask = false; }
ZK_ON_ENTER {
    tellAll(player);
    tellState(player, true);
}
ZK_ON_LEAVE { tellState(player, false); }
ZK_ANSWER(CGFriendDataReq) { tellAll(player); }

ZK_ANSWER(CGAddFriendReq) {
    if (int error = ask(player, request.playerId)) player.error(error);
}
ZK_ANSWER(CGRemoveFriendReq) { part(player, request.playerId); }

ZK_ANSWER(CGAnswerFriendApplyReq) {
    FriendBook& book = player.data<FriendBook>();
    GCAnswerFriendApplyRsp answered;
    // A copy is needed, since the loop below takes ids out of book.applies. A single id counts
    // only if it is really waiting; otherwise the answer stays empty and nobody becomes a friend.
    if (request.isAll) answered.playerIdList = book.applies;
    else if (std::ranges::count(book.applies, request.playerId)) answered.playerIdList = {request.playerId};
    // The sizes are unsigned: without std::min a list longer than the limit would give a huge room
    // instead of 0.
    std::size_t room = MostFriends - std::min(MostFriends, book.friends().size());
    // With 97 friends and five requests the room is 3: the first three are accepted, the last two
    // stay in applies. Refusing or blocking needs no room.
    if (request.answer == FriendAnswer::Accept && answered.playerIdList.size() > room) {
        answered.playerIdList.resize(room); // the others go on waiting
        player.error(ListFull);
    }
    for (const PlayerId& id : answered.playerIdList) {
        std::erase(book.applies, id);
        // The error stays 0 for a block, yet he still goes through the branch of the refused below
        // and gets the same notice as after a plain no.
        if (request.answer == FriendAnswer::Block) block(player, FriendType::kBlack, id);
        int error = request.answer == FriendAnswer::Accept ? whyNot(player, id) : 0;
        if (error && error != AskedAlready) player.error(error);
        PracticePlayer* there = player.server.player(id);
        // An acceptance that fails also ends here. Its request is already gone from applies, so he
        // would have to ask again.
        if (request.answer != FriendAnswer::Accept || (error && error != AskedAlready)) {
            if (there) there->send(GCFriendRefusedNotify{player.role.playerId, player.role.roleName});
            continue;
        }
        befriend(player, id);
        PracticeRole* other = player.server.roleOf(id);
        if (other) std::erase(other->data<FriendBook>().applies, player.role.playerId); // they have asked each other
        // One who is connected gets the full treatment with record and task; for one who is away
        // only the list is changed, and offerTask catches up on the count later.
        if (there) befriend(*there, player.role.playerId);
        else if (other) add(other->data<FriendBook>().friends(), player.role.playerId);
    }
    // Names those whose requests were dealt with, including acceptances that failed, so that the
    // client can drop them.
    player.send(answered);
}

ZK_ANSWER(CGAddBlacklistReq) {
    // A friend can't be entered this way, as friendship has to go through ask and the consent of
    // the other.
    if (request.type == FriendType::kBlack || request.type == FriendType::kHatred)
        block(player, request.type, request.playerId);
}
ZK_ANSWER(CGRemoveBlacklistReq) {
    // Friends must go through part, which also clears the other side; erasing here would leave him
    // in the book of the other.
    if (request.type == FriendType::kFriend) return;
    std::erase(player.data<FriendBook>().lists[request.type], request.playerId);
    player.send(GCRemoveBlacklistRsp{request.type, request.playerId});
}
static void tellEnemies(PracticePlayer& player) {
    player.send(GCHatredFriendListRsp{recordsOf(player, player.data<FriendBook>().lists[FriendType::kHatred])});
}
ZK_ANSWER(CGHatredFriendListReq) { tellEnemies(player); }

// The newest stands at the end. When the 51st comes, the first is dropped; one who is already in
// the list keeps his place and nothing is sent.
void practiceContact(PracticePlayer& player, const PlayerId& other) {
    auto& contacts = player.data<FriendBook>().contacts;
    FriendRecord contact = recordOf(player, other);
    if (contact.playerName.empty() || std::ranges::count(contacts, other)) return;
    contacts.push_back(other);
    if (contacts.size() > MostOthers) contacts.erase(contacts.begin());
    player.send(GCLastPmPlayerInfoRsp{contact});
}

ZK_ANSWER(CGLastPmPlayerInfoReq) {
    std::erase(player.data<FriendBook>().contacts, request.playerId); // so that he is told in any case
    practiceContact(player, request.playerId);
}

// ---- enemies

void practiceKilled(PracticePlayer& player, const PlayerId& victim) {
    // Only kills of somebody who is already an enemy are counted; killing a stranger changes
    // nothing in the book of the killer.
    FriendBook& book = player.data<FriendBook>();
    if (!book.holds(FriendType::kHatred, victim)) return;
    ++book.kills[victim];
    tellEnemies(player);
}

void practiceKilledBy(PracticePlayer& victim, const PlayerId& killer) {
    if (killer == victim.role.playerId || recordOf(victim, killer).playerName.empty()) return;
    FriendBook& book = victim.data<FriendBook>();
    auto& enemies = book.lists[FriendType::kHatred];
    // Dying in a copy, or by the hand of a friend, makes no new enemy.
    bool isMurder = victim.data<PracticeScene>().copyId == 0 && !book.holds(FriendType::kFriend, killer);
    if (isMurder && enemies.size() < MostOthers) add(enemies, killer);
    // Asked again rather than relying on isMurder: an old enemy counts in a copy as well, while a
    // new killer who found the list full isn't counted at all.
    if (book.holds(FriendType::kHatred, killer)) {
        ++book.deaths[killer];
        tellEnemies(victim);
    }
    // This counts the kill for the other side too. Code that reports a death here must not call
    // practiceKilled for it as well, or an enemy's death counts twice.
    if (PracticePlayer* other = victim.server.player(killer)) practiceKilled(*other, victim.role.playerId);
}

namespace {

// Where an enemy can be reached. In a copy he can't, and who is no player stands somewhere in the open world.
std::optional<std::pair<int, MapPos>> placeOf(PracticePlayer& player, const PlayerId& id) {
    if (int number = figureNumber(id)) {
        // A lastTime other than 0 means that the figure is away and can't be reached.
        if (recordOf(player, id).lastTime) return {};
        return std::pair(1001 + number % 2, MapPos{1200, 900});
    }
    PracticePlayer* there = player.server.player(id);
    if (!there || there->data<PracticeScene>().copyId) return {};
    return std::pair(there->data<PracticeScene>().sceneId, practicePosition(*there));
}

} // namespace

ZK_ANSWER(CGFindEnemyReq) {
    if (!player.data<FriendBook>().holds(FriendType::kHatred, request.playerId)) return;
    auto place = placeOf(player, request.playerId);
    if (!place) return player.error(InCopy);
    // Nothing is paid yet: the first value only tells the client whether his gold would be enough.
    player.send(GCFindEnemyInfoRsp{player.prop(RoleProp::gold) >= EnemyTransferPrice, place->first, place->second});
}
ZK_ANSWER(CGTransferToEnemyReq) {
    if (!player.data<FriendBook>().holds(FriendType::kHatred, request.playerId)) return;
    auto place = placeOf(player, request.playerId);
    // The place is worked out afresh, as the enemy may have moved since he was found. Neither of
    // the two may be in a copy.
    if (!place || player.data<PracticeScene>().copyId) return player.error(InCopy);
    // Paying is the last check, so no gold is lost when the enemy can't be reached.
    if (!player.pay(RoleProp::gold, EnemyTransferPrice)) return player.error(TooLittleGold);
    player.send(GCTransferToEnemyRsp{});
    practiceEnterScene(player, place->first, 0, 1, place->second);
    if (PracticePlayer* hunted = player.server.player(request.playerId))
        hunted->send(GCPHPMsgNotify{.message = "#7df130" + player.role.roleName + "#f1c32a追踪到了您的身边，请小心！"});
    // A real player is already where he was found. A figure exists only as a number until now and
    // has to be set up as an opponent.
    if (!figureNumber(request.playerId)) return;
    RoleRecord foe = practiceRole(player.server, request.playerId);
    // Has to be read after the change of scene, since the foe is placed 120 beside the spot where
    // the player now stands.
    MapPos at = practicePosition(player);
    practiceFoe(player,
                {.playerId = foe.playerId,
                 .roleName = foe.roleName,
                 .career = foe.career,
                 .level = foe.level,
                 .power = foe.power,
                 .camp = FoeCamp,
                 .objId = "m" + foe.playerId},
                {at.x + 120, at.y});
}

// ---- who is looked for

ZK_ANSWER(CGSearchFriendReq) {
    GCSearchFriendRsp found;
    for (const PracticeRole* other : practiceRoles(player.server))
        if (other->role.roleName == request.name) found.friendInfo = recordOf(player, other->role.playerId);
    // The practice people are searched only while no player has that name, and the search ends
    // with the first match. If nobody is found, the record goes out unfilled.
    for (int number = 1; number <= PracticePeople && found.friendInfo.playerId.empty(); ++number)
        if (practicePerson(number).roleName == request.name)
            found.friendInfo = recordOf(player, practicePersonId(number));
    player.send(found);
}
ZK_ANSWER(CGGetNewFriendListReq) { player.send(GCGetNewFriendListRsp{recordsOf(player, strangers(player, 6))}); }
ZK_ANSWER(CGGetAddBranchTaskFriendReq) {
    constexpr int Wanted = 10; // by the task: who has no friends yet asks them all with one tap
    GCGetAddBranchTaskFriendRsp answer;
    for (const FriendRecord& one : recordsOf(player, strangers(player, Wanted)))
        answer.firendList.push_back({.playerId = one.playerId,
                                     .name = one.playerName,
                                     .career = one.career,
                                     .level = one.level,
                                     .vipLevel = one.vipLevel,
                                     .power = one.power,
                                     .gangName = practiceGuildName(player.server, one.playerId),
                                     .sceneName = one.sceneName,
                                     .line = one.lastTime ? 0 : 1});
    player.send(answer);
}
ZK_ANSWER(CGOneKeyAddBranchTaskFriendReq) {
    // What ask returns is dropped on purpose of the single tap: one who can't be asked doesn't
    // hold up the rest.
    for (const PlayerId& id : request.playerIdList) ask(player, id);
    player.send(GCOneKeyAddBranchTaskFriendRsp{});
}

// ---- flowers

namespace {

// Takes neither flowers nor gold; the caller has done that and checked the count. Intimacy grows
// equally in both books: a relation of 2 and ten flowers add 20 to each.
void give(PracticePlayer& player, const PlayerId& to, const FlowerEffectConfig& flower, int kind, int count) {
    const PlayerId& own = player.role.playerId;
    player.data<FriendBook>().relations[to] += flower.relation * count;
    practiceDid(player, FlowersGiven, count);
    PracticeRole* other = player.server.roleOf(to);
    // Practice people have no book; their thanks are prepared by the caller.
    if (!other) return;
    other->data<FriendBook>().relations[own] += flower.relation * count;
    practiceDid(*other, FlowersGot, count);
    if (PracticePlayer* there = player.server.player(to)) {
        there->addProp(RoleProp::glamourValue, std::int64_t(flower.glamour) * count);
        there->send(GCFriendFlowerNotify{own, player.role.roleName, kind, count});
        there->send(GCFriendStateNotify{recordOf(*there, own)});
        return;
    }
    // Nobody is connected on whom addProp could be called, so the attribute of the role is raised
    // directly, and a letter stands in for the notice.
    other->role.baseAttr[RoleProp::glamourValue] += std::int64_t(flower.glamour) * count;
    practiceMail(
        player.server, to,
        {.title = "有人送花给您",
         .content = format("您不在的时候，#0b8109%s#4e6070送来了%s * %d。", player.role.roleName, flower.name, count)});
}

} // namespace

ZK_ANSWER(CGPresentFriendFlowerReq) {
    const FlowerEffectConfig* flower = require<FlowerEffectConfig>().find(request.flowerType);
    // An unknown kind of flower leaves item null as well, so the one test of item further down
    // covers both tables.
    const ItemConfig* item = flower ? require<ItemConfig>().find(flower->itemId) : nullptr;
    if (request.playerId == player.role.playerId) return player.error(Himself);
    if (practiceIsShutOut(player, request.playerId)) return;
    if (!item || request.count < 1 || request.count > 1000 || recordOf(player, request.playerId).playerName.empty())
        return;
    // Flowers in the bag are used first and the rest is bought: with 40 held and 99 wanted, 59 are
    // paid for.
    int held = std::min(player.itemCount(flower->itemId), request.count);
    // Paid before anything is taken from the bag, so too little gold leaves his flowers untouched.
    if (!player.pay(RoleProp::gold, std::int64_t(request.count - held) * item->buyPriceValue))
        return player.error(TooLittleGold);
    if (held) player.takeItem(flower->itemId, held);
    give(player, request.playerId, *flower, request.flowerType, request.count);
    player.send(GCPresentFriendFlowerRsp{});
    player.send(GCFriendStateNotify{recordOf(player, request.playerId)});
    // Only one who is no player thanks by himself. The countdown starts at 4 and runs down by one
    // each second.
    if (figureNumber(request.playerId)) {
        auto& thanks = player.data<Thanks>();
        thanks.from = request.playerId;
        thanks.kind = request.flowerType;
        thanks.seconds = 4;
    }
}

// Whoever has come so far is asked to find friends.
static void offerTask(PracticePlayer& player) {
    constexpr int Task = 125001, Level = 10;
    FriendBook& book = player.data<FriendBook>();
    // Runs each second, so hasTask is set at once and the offer is made a single time, as soon as
    // level 10 is reached.
    if (!book.hasTask && player.role.level >= Level) {
        book.hasTask = true;
        practiceOfferTask(player, Task, true);
    }
    // Reported outside the condition because friends can come without befriend, such as those
    // entered while he was away or given to a new role.
    practiceTaskReach(player, TaskCondition::HaveFriends, int(book.friends().size()));
}

// Who was given flowers says thanks, and gives one back the first time.
ZK_ON_SECOND {
    offerTask(player);
    auto& thanks = player.data<Thanks>();
    if (!thanks.seconds || --thanks.seconds) return;
    const PlayerInfo* friendly = practiceOther(thanks.from);
    const FlowerEffectConfig* flower = require<FlowerEffectConfig>().find(thanks.kind);
    if (!friendly || !flower) return;
    practiceContact(player, thanks.from);
    player.send(GCChatWordNotify{
        ENUM::CHAT_CHANNEL::PM, *friendly, practiceInfo(player), "谢谢你送的" + flower->name + "！<e>3</e>", {}});
    if (std::ranges::count(thanks.gaveBack, thanks.from)) return;
    thanks.gaveBack.push_back(thanks.from);
    practiceDid(player, FlowersGot);
    player.addProp(RoleProp::glamourValue, flower->glamour);
    player.send(GCFriendFlowerNotify{thanks.from, friendly->name, thanks.kind, 1});
}

} // namespace zk
