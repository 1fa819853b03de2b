/*
 * Draws one player as a card that can be filled again and again, since the lists reuse their rows.
 * The constructor makes the parts once, and the list type decides which of them show. updateData()
 * then writes a player into them, and highlight() frames the chosen one. In the inviting kind a
 * button takes the place of the scene and sends the request for the player last written.
 */
#include "module/modules/FriendModule/FriendNode.h"

#include "core/Language.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "module/common/chat/ChatSender.h"
#include "module/modules/FriendModule/PlayerList.h"
#include "module/util/GameUtil.h"
#include "module/util/UIUtil.h"
#include "state/people/FriendManager.h"

namespace zk {

using namespace Palette;

namespace {

// The two lines of text stand at a third and two thirds of the card's height of 96.
constexpr float NameX = 106, MiddleX = 300, SceneX = 560, Upper = 64, Lower = 32;

} // namespace

FriendNode::FriendNode(ListType type) {
    size(Card);
    add<Sprite9>("#common2plist/cm_but_lan_normal.png", Card)->anchor(0, 0);
    _chosen = add<Sprite9>("image/haoyou_xuanzhongkuang.png", Card)->anchor(0, 0)->visible(false);
    _head = add<ChatHead>(.9f)->pos(52, Card.height / 2)->touchable(false);
    auto addText = [this](Point at, Color color) { return add<Label>("", 18, color)->anchor(0, .5f)->pos(at); };
    _name = add<Node>();
    _level = addText({NameX, Lower}, COLOR_NEW_6);
    _power = addText({MiddleX, Upper}, COLOR_NEW_5);
    // Hidden texts are made all the same, so updateData() can fill them without asking for the
    // type; only _invite may be null.
    _relation = addText({MiddleX, Lower}, COLOR_NEW_5)->visible(type != Enemies);
    _scene = add<Label>("", 18)->pos(SceneX, Card.height / 2)->visible(type != Inviting);
    if (type != Inviting) return;
    _invite = add<Button>(UIUtil::YELLOW, L("friendnode_tianjia"), 18)->size(104, 44)->pos(SceneX, Card.height / 2);
    _invite->onTap({this, &FriendNode::invite});
}

FriendNode* FriendNode::updateData(const FriendRecord& player) {
    _playerId = player.playerId;
    auto where = FriendManager::setSceneTextColor(player.lastTime ? "" : player.sceneName);
    _head->show({.playerId = player.playerId, .career = player.career});
    // Grey hangs on the text itself, which must equal the friend_lixian wording exactly.
    _head->grey(where.text == L("friend_lixian"), true);
    // addPlayerName() adds new nodes each time, so those of the previous player have to go first.
    _name->removeChildren();
    addPlayerName(_name, player.playerName, player.vipLevel, {NameX, Upper});
    _level->text(format("等级:%d级", player.level));
    _power->text("战斗力:" + GameUtil::getNumShow(double(player.power)));
    _relation->text("亲密度:" + std::to_string(player.relationValue));
    _scene->text(where.text)->color(where.color);
    // The card may have shown somebody already invited, whose button was disabled and given
    // another text.
    if (_invite) _invite->enabled(true)->text(L("friendnode_tianjia"));
    return this;
}

FriendNode* FriendNode::highlight(bool to) {
    _chosen->visible(to);
    return this;
}

void FriendNode::invite(Button* button) {
    button->enabled(false)->text(L("friendnode_yiyaoqing"));
    the<FriendManager>().onAddReq(_playerId);
}

} // namespace zk
