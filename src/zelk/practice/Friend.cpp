#include "protocol/Friend.h"

#include "core/Date.h"
#include "core/Tables.h"
#include "practice/People.h"
#include "practice/World.h"
#include "protocol/RoleProp.h"
#include "tables/Friend.h"
#include "tables/Item.h"
#include "tables/World.h"

#include <algorithm>

// The lists of other players. The people of the practice game gladly become friends; a player is asked first.
namespace zk {
namespace {

enum Error : int { TooLittleGold = 3, NotOnline = 2604 };

struct FriendBook {
    std::map<FriendType, std::vector<PlayerId>> lists{};
    std::vector<PlayerId> contacts{}, applies{};
    std::map<PlayerId, int> relations{}; // intimacy
    ZK_FIELDS(lists, contacts, applies, relations)

    std::vector<PlayerId>& friends() { return lists[FriendType::kFriend]; }
};

FriendRecord recordOf(PracticePlayer& player, const PlayerId& id) {
    RoleRecord other = practiceRole(player.server, id);
    if (other.roleName.empty()) return {.playerId = id};
    int number = practicePersonNumber(id);
    PracticePlayer* there = number ? nullptr : player.server.player(id);
    int scene = there ? there->data<PracticeScene>().sceneId : number % 3 ? 1001 + number % 2 : 0;
    const WorldConfig* world = require<WorldConfig>().find(scene);
    std::int64_t now = std::int64_t(Date::now().toSeconds());
    return {.playerId = id,
            .playerName = other.roleName,
            .career = other.career,
            .level = other.level,
            .vipLevel = number ? practicePersonVip(number) : int(other.baseAttr[RoleProp::vipLevel]),
            .power = other.power,
            .sceneName = world ? world->sceneName : "",
            .lastTime = world ? 0 : now - (number + 1) * 1800,
            .relationValue = player.data<FriendBook>().relations[id]};
}

std::vector<FriendRecord> recordsOf(PracticePlayer& player, const std::vector<PlayerId>& ids) {
    std::vector<FriendRecord> records;
    for (const PlayerId& id : ids)
        if (FriendRecord record = recordOf(player, id); !record.playerName.empty()) records.push_back(record);
    return records;
}

void add(std::vector<PlayerId>& list, const PlayerId& id) {
    if (!std::ranges::count(list, id)) list.push_back(id);
}

// A player may be away: he finds it when he comes. Everybody else says yes.
void ask(PracticePlayer& player, const PlayerId& id) {
    if (id == player.role.playerId) return;
    PracticeRole* other = player.server.roleOf(id);
    if (!other) {
        add(player.data<FriendBook>().friends(), id);
        return player.send(GCAddFriendRsq{recordOf(player, id)});
    }
    add(other->data<FriendBook>().applies, player.role.playerId);
    if (PracticePlayer* there = player.server.player(id))
        there->send(GCFriendApplyNotify{recordOf(*there, player.role.playerId)});
}

std::vector<PlayerId> strangers(PracticePlayer& player, int count) {
    std::vector<PlayerId> found;
    const auto& friends = player.data<FriendBook>().friends();
    for (int number = randomInt(1, PracticePeople), tries = 0; int(found.size()) < count && tries < PracticePeople;
         ++tries, number = number % PracticePeople + 1)
        if (PlayerId id = practicePersonId(number); !std::ranges::count(friends, id)) found.push_back(id);
    return found;
}

void tellAll(PracticePlayer& player) {
    FriendBook& book = player.data<FriendBook>();
    GCFriendDataRsp all{.pmList = recordsOf(player, book.contacts), .applyList = recordsOf(player, book.applies)};
    for (const auto& [type, ids] : book.lists) all.friendLists[type] = recordsOf(player, ids);
    player.send(all);
}

} // namespace

std::vector<PlayerId> practiceFriends(PracticePlayer& player) { return player.data<FriendBook>().friends(); }
int practiceRelation(PracticePlayer& player, const PlayerId& id) { return player.data<FriendBook>().relations[id]; }

ZK_NEW_ROLE {
    FriendBook& book = player.data<FriendBook>();
    for (int number : {3, 11, 24, 38, 57}) {
        book.friends().push_back(practicePersonId(number));
        book.relations[practicePersonId(number)] = number * 3;
    }
    book.lists[FriendType::kHatred] = {practicePersonId(66)};
    book.applies = {practicePersonId(71), practicePersonId(83)};
    player.addItem(0x20E19001, 20);
    player.addItem(0x20E19002, 3);
}
ZK_ON_ENTER { tellAll(player); }
ZK_ANSWER(CGFriendDataReq) { tellAll(player); }

ZK_ANSWER(CGAddFriendReq) { ask(player, request.playerId); }
ZK_ANSWER(CGRemoveFriendReq) {
    std::erase(player.data<FriendBook>().friends(), request.playerId);
    if (PracticeRole* other = player.server.roleOf(request.playerId))
        std::erase(other->data<FriendBook>().friends(), player.role.playerId);
    player.send(GCRemoveFriendRsp{request.playerId});
    if (PracticePlayer* there = player.server.player(request.playerId); there && there != &player)
        there->send(GCRemoveFriendRsp{player.role.playerId});
}

ZK_ANSWER(CGAnswerFriendApplyReq) {
    FriendBook& book = player.data<FriendBook>();
    GCAnswerFriendApplyRsp answered;
    if (request.isAll) answered.playerIdList = book.applies;
    else if (std::ranges::count(book.applies, request.playerId)) answered.playerIdList = {request.playerId};
    for (const PlayerId& id : answered.playerIdList) {
        std::erase(book.applies, id);
        if (request.answer == FriendAnswer::Block) {
            add(book.lists[FriendType::kBlack], id);
            player.send(GCAddBlacklistRsp{FriendType::kBlack, recordOf(player, id)});
        }
        if (request.answer != FriendAnswer::Accept) continue;
        add(book.friends(), id);
        player.send(GCAddFriendRsq{recordOf(player, id)});
        if (PracticeRole* other = player.server.roleOf(id))
            add(other->data<FriendBook>().friends(), player.role.playerId);
        if (PracticePlayer* there = player.server.player(id))
            there->send(GCAddFriendRsq{recordOf(*there, player.role.playerId)});
    }
    player.send(answered);
}

ZK_ANSWER(CGAddBlacklistReq) {
    if (request.type == FriendType::kFriend) return;
    add(player.data<FriendBook>().lists[request.type], request.playerId);
    player.send(GCAddBlacklistRsp{request.type, recordOf(player, request.playerId)});
}
ZK_ANSWER(CGRemoveBlacklistReq) {
    if (request.type == FriendType::kFriend) return;
    std::erase(player.data<FriendBook>().lists[request.type], request.playerId);
    player.send(GCRemoveBlacklistRsp{request.type, request.playerId});
}
ZK_ANSWER(CGHatredFriendListReq) {
    player.send(GCHatredFriendListRsp{recordsOf(player, player.data<FriendBook>().lists[FriendType::kHatred])});
}
ZK_ANSWER(CGLastPmPlayerInfoReq) {
    FriendRecord contact = recordOf(player, request.playerId);
    if (contact.playerName.empty()) return;
    add(player.data<FriendBook>().contacts, request.playerId);
    player.send(GCLastPmPlayerInfoRsp{contact});
}

// ---- who is looked for

ZK_ANSWER(CGSearchFriendReq) {
    GCSearchFriendRsp found;
    for (const auto& other : player.server.players())
        if (auto one = other.lock(); one && one->inGame && one->role.roleName == request.name)
            found.friendInfo = recordOf(player, one->role.playerId);
    for (int number = 1; number <= PracticePeople && found.friendInfo.playerId.empty(); ++number)
        if (practicePerson(number).roleName == request.name)
            found.friendInfo = recordOf(player, practicePersonId(number));
    player.send(found);
}
ZK_ANSWER(CGGetNewFriendListReq) { player.send(GCGetNewFriendListRsp{recordsOf(player, strangers(player, 6))}); }
ZK_ANSWER(CGGetAddBranchTaskFriendReq) {
    GCGetAddBranchTaskFriendRsp answer;
    for (const FriendRecord& one : recordsOf(player, strangers(player, 8)))
        answer.firendList.push_back({.playerId = one.playerId,
                                     .name = one.playerName,
                                     .career = one.career,
                                     .level = one.level,
                                     .vipLevel = one.vipLevel,
                                     .power = one.power,
                                     .sceneName = one.sceneName,
                                     .line = one.lastTime ? 0 : 1});
    player.send(answer);
}
ZK_ANSWER(CGOneKeyAddBranchTaskFriendReq) {
    for (const PlayerId& id : request.playerIdList) ask(player, id);
    player.send(GCOneKeyAddBranchTaskFriendRsp{});
}

// ---- flowers

ZK_ANSWER(CGPresentFriendFlowerReq) {
    const FlowerEffectConfig* flower = require<FlowerEffectConfig>().find(request.flowerType);
    const ItemConfig* item = flower ? require<ItemConfig>().find(flower->itemId) : nullptr;
    if (!item || request.count < 1 || request.count > 1000 || recordOf(player, request.playerId).playerName.empty())
        return;
    int held = std::min(player.itemCount(flower->itemId), request.count);
    if (!player.pay(RoleProp::gold, std::int64_t(request.count - held) * item->buyPriceValue))
        return player.error(TooLittleGold);
    if (held) player.takeItem(flower->itemId, held);
    player.data<FriendBook>().relations[request.playerId] += flower->relation * request.count;
    if (PracticeRole* other = player.server.roleOf(request.playerId))
        other->data<FriendBook>().relations[player.role.playerId] += flower->relation * request.count;
    if (PracticePlayer* there = player.server.player(request.playerId))
        there->addProp(RoleProp::glamourValue, std::int64_t(flower->glamour) * request.count);
    player.send(GCPresentFriendFlowerRsp{});
}

ZK_ANSWER(CGOpenFlowerSortReq) {
    GCOpenFlowerSortRsp sorts;
    for (int place = 0; place < 20; ++place) {
        RoleRecord fresh = practicePerson(place * 11 + 2), guard = practicePerson(place * 7 + 5);
        sorts.freshSort.push_back({fresh.playerId, fresh.roleName, 1, 9999 - place * 311, 0});
        sorts.protectSort.push_back({guard.playerId, guard.roleName, 1, 0, 8888 - place * 277});
    }
    player.send(sorts);
}

} // namespace zk
