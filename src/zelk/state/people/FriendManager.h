#pragma once
#include "base/Geometry.h"
#include "core/Processable.h"
#include "events/Chat.h"
#include "protocol/Friend.h"
#include "tables/Friend.h"

#include <set>

namespace zk {

// The other players that the player keeps in lists.
class FriendManager : public BaseManager {
public:
    static constexpr std::size_t FriendHatredMax = 50;
    static constexpr int FRIEND_FUNID = 17; // function that opens friends and mail
    using List = std::vector<FriendRecord>; // in the order in which they came; friends who were there begin their list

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

    // How lists tell what he is to the player and where he is.
    static int heartsOf(int relationValue); // 0 to 5
    struct SceneText {
        std::string text;
        Color color;
    };
    static SceneText setSceneTextColor(std::string_view sceneName); // an empty one is nowhere: he is offline

    // The lists are there from the start; opening a screen asks who is online by now.
    void openFriendModule() { request(CGFriendDataReq{}); }
    void openEnemyModule();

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

    bool hasUnread(const PlayerId& id) const { return _unread.contains(id); } // he has written meanwhile
    void setRead(const PlayerId& id);
    void updateRed() const; // of the friends' button beside the chat

private:
    const List& listOf(FriendType type) const;
    static void put(List& list, const FriendRecord& record);
    static std::string take(List& list, const PlayerId& id); // tells his name, if he was there

    void onGCFriendDataRsp(const GCFriendDataRsp& all);
    void onGCFriendStateNotify(const GCFriendStateNotify& state);
    void onGCAddFriendRsq(const GCAddFriendRsq& answer);
    void onGCFriendAskedRsp(const GCFriendAskedRsp& asked);
    void onGCFriendRefusedNotify(const GCFriendRefusedNotify& refused);
    void onGCRemoveFriendRsp(const GCRemoveFriendRsp& answer);
    void onGCAddBlacklistRsp(const GCAddBlacklistRsp& answer);
    void onGCRemoveBlacklistRsp(const GCRemoveBlacklistRsp& answer);
    void onGCFriendFlowerNotify(const GCFriendFlowerNotify& gift);
    void onGCHatredFriendListRsp(const GCHatredFriendListRsp& all);
    void onGCLastPmPlayerInfoRsp(const GCLastPmPlayerInfoRsp& contact) { put(_pm, contact.friendInfo); }
    void onGCSearchFriendRsp(const GCSearchFriendRsp& answer);
    void onGCFriendApplyNotify(const GCFriendApplyNotify& asks);
    void onGCAnswerFriendApplyRsp(const GCAnswerFriendApplyRsp& answered);

    void onPrivateMessage(const ChatMessageEvent& message);

    std::set<PlayerId> _unread;
    std::map<FriendType, List> _lists;
    List _pm, _applies, _found;
};

} // namespace zk
