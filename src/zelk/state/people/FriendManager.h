#pragma once
#include "core/Processable.h"
#include "protocol/Friend.h"
#include "tables/Friend.h"

namespace zk {

// The other players that the player keeps in lists.
class FriendManager : public BaseManager {
public:
    static constexpr std::size_t FriendHatredMax = 50;
    using List = std::vector<FriendRecord>; // in the order in which they came

    void registerAll(bool isRegister) override;
    void clear() override;

    const List& getFriendList() const { return listOf(FriendType::kFriend); }
    const List& getFriendBLackList() const { return listOf(FriendType::kBlack); }
    const List& getFriendHatredList() const { return listOf(FriendType::kHatred); } // enemies
    const List& getPmList() const { return _pm; }                                   // contacts for private chat
    const List& getApplyFriendList() const { return _applies; }                     // who want to be his friends
    const List& getFriendSearchList() const { return _found; }                      // by the last search
    // By the friend page's groups: 1 private chat, 2 friends, 3 blacklist, 4 enemies.
    const List& getShowListByIndex(int group) const { return group == 1 ? _pm : listOf(FriendType(group - 1)); }

    bool isFriendList(const PlayerId& id) const { return find(getFriendList(), id); }
    bool isBlackFriendList(const PlayerId& id) const { return find(getFriendBLackList(), id); }
    bool isFriendHatredList(const PlayerId& id) const { return find(getFriendHatredList(), id); }
    static const FriendRecord* find(const List& list, const PlayerId& id); // nothing when he isn't there

    // The lists are there from the start; opening a screen asks who is online by now.
    void openFriendModule() { request(CGFriendDataReq{}); }
    void openEnemyModule() { request(CGHatredFriendListReq{}); }

    // Each asks for it; the answer puts him into the list or takes him out.
    void onAddReq(const PlayerId& id) { request(CGAddFriendReq{id}); }
    void onAddFriendReq(const PlayerId& id) { request(CGAddFriendReq{id}); }
    void onOkAddFriendReq(FriendAnswer answer, const PlayerId& id, bool isAll = false) {
        request(CGAnswerFriendApplyReq{answer, id, isAll});
    }
    void onRemoveFriendReq(const PlayerId& id) { request(CGRemoveFriendReq{id}); }
    void onAddBlacklistReq(const PlayerId& id) { request(CGAddBlacklistReq{FriendType::kBlack, id}); }
    void onRemoveBlacklistReq(const PlayerId& id) { request(CGRemoveBlacklistReq{FriendType::kBlack, id}); }
    void onAddHatredReq(const PlayerId& id) { request(CGAddBlacklistReq{FriendType::kHatred, id}); }
    void onRemoveHatredListReq(const PlayerId& id) { request(CGRemoveBlacklistReq{FriendType::kHatred, id}); }
    void saveToPmList(const PlayerId& id) { request(CGLastPmPlayerInfoReq{id}); }

    std::vector<FlowerEffectConfig*> getFlowereffectCfg() const; // kinds of flowers
    FlowerEffectConfig* getFlowereffectCfg(int kind) const;
    void onCGPresentFriendFlowerReq(const PlayerId& id, int kind, int count) {
        request(CGPresentFriendFlowerReq{id, kind, count});
    }

private:
    const List& listOf(FriendType type) const;
    static void put(List& list, const FriendRecord& record);
    static void take(List& list, const PlayerId& id);

    void onGCFriendDataRsp(const GCFriendDataRsp& all);
    void onGCAddFriendRsq(const GCAddFriendRsq& answer) { put(_lists[FriendType::kFriend], answer.friendInfo); }
    void onGCRemoveFriendRsp(const GCRemoveFriendRsp& answer) { take(_lists[FriendType::kFriend], answer.playerId); }
    void onGCAddBlacklistRsp(const GCAddBlacklistRsp& answer) { put(_lists[answer.type], answer.friendInfo); }
    void onGCRemoveBlacklistRsp(const GCRemoveBlacklistRsp& answer) { take(_lists[answer.type], answer.playerId); }
    void onGCHatredFriendListRsp(const GCHatredFriendListRsp& all) { _lists[FriendType::kHatred] = all.friendList; }
    void onGCLastPmPlayerInfoRsp(const GCLastPmPlayerInfoRsp& contact) { put(_pm, contact.friendInfo); }
    void onGCSearchFriendRsp(const GCSearchFriendRsp& answer);
    void onGCFriendApplyNotify(const GCFriendApplyNotify& asks);
    void onGCAnswerFriendApplyRsp(const GCAnswerFriendApplyRsp& answered);
    void updateRed();

    std::map<FriendType, List> _lists;
    List _pm, _applies, _found;
};

} // namespace zk
