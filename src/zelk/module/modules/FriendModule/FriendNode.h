#pragma once
#include "engine/Button.h"
#include "protocol/Friend.h"

namespace zk {

class ChatHead;
class Sprite9;

// A player in a list of others.
class FriendNode : public NodeOf<FriendNode> {
public:
    static constexpr Size Card{640, 96};
    enum ListType {
        All = 1,
        Enemies = 2,
        Inviting = 4
    }; // the second without intimacy, the last with a button to ask him

    explicit FriendNode(ListType type = All);
    FriendNode* updateData(const FriendRecord& player);
    FriendNode* highlight(bool to);
    const PlayerId& getPlayerId() const { return _playerId; }

private:
    void invite(Button* button);

    PlayerId _playerId{"0"};
    ChatHead* _head;
    Sprite9* _chosen;
    Label *_level, *_power, *_relation, *_scene;
    Node* _name;
    Button* _invite = nullptr;
};

} // namespace zk
