#pragma once
#include "base/Numbers.h"
#include "events/Chat.h"
#include "module/BasePage.h"
#include "protocol/Friend.h"

#include <array>
#include <optional>

namespace zk {

class Button;
class ListRow;
class ListView;
class PrivateChat;

// Whom the player knows, in groups that fold, and the talk with one of them.
class FriendPanel : public BasePage {
public:
    explicit FriendPanel(Node* container);

protected:
    void registerAll(bool isRegister) override;
    void doLoad(const Data& loadData) override;
    void onChosen(const Data& asked) override;
    void onUnload() override; // nothing more is recorded

private:
    static constexpr int Talks = 1, Friends = 2, Groups = 4;
    struct Group {
        bool isOpen = false; // as its head counts it: at first the rows of all groups show
        bool shows = true;
        std::size_t rows = 0; // of its list when it was last shown
    };
    struct Entry {
        int group = 0;
        std::optional<FriendRecord> contact{}; // nothing for the group's head
    };

    void addSide();
    void showContacts();
    void fill(ListRow& row);
    void addHead(ListRow& row, int group);
    void addContact(ListRow& row, int group, const FriendRecord& contact);
    void updateApplies();

    void talkTo(const PlayerId& other);
    void choose(int group, bool opens, bool talks);
    void talkWith(int group, const FriendRecord& contact);
    void onChanged(int group);

    void onGCFriendDataRsp(const GCFriendDataRsp&) { showContacts(); }
    void onGCHatredFriendListRsp(const GCHatredFriendListRsp&) { showContacts(); }
    void onGCFriendStateNotify(const GCFriendStateNotify&) { showContacts(); }
    void onGCFriendApplyNotify(const GCFriendApplyNotify&) { updateApplies(); }
    void onGCAnswerFriendApplyRsp(const GCAnswerFriendApplyRsp&) { updateApplies(); }
    void onGCAddFriendRsq(const GCAddFriendRsq&) { onChanged(Friends); }
    void onGCRemoveFriendRsp(const GCRemoveFriendRsp& gone);
    void onGCAddBlacklistRsp(const GCAddBlacklistRsp& added) { onChanged(addClamped(int(added.type), 1)); }
    void onGCRemoveBlacklistRsp(const GCRemoveBlacklistRsp& gone);
    void onGCLastPmPlayerInfoRsp(const GCLastPmPlayerInfoRsp&);
    void onMessage(const ChatMessageEvent& message);
    void onSelectEmoji(const SelectEmojiEvent& emoji);

    std::array<Group, Groups + 1> _groups; // from 1
    int _group = Talks;                    // the chosen one
    int _talkGroup = 0;                    // in which the one stands whom he talks with
    PlayerId _wanted;                      // to talk with as soon as he is a contact
    ListView* _list = nullptr;
    std::vector<Entry> _entries;
    Button* _applies = nullptr;
    PrivateChat* _chat = nullptr;
};

} // namespace zk
