/*
 * Shows who sent a chat message: a portrait with frame and career, and a line of VIP level, name,
 * badge and title. Both are built empty and filled by show(), which may be called again for
 * another player. Their touch handlers read the player id that show() stored last, so they needn't
 * be set anew.
 */
#include "module/common/chat/ChatSender.h"

#include "module/common/UIUtilWidgets.h"
#include "module/util/GameUtil.h"
#include "state/people/ChatManager.h"

namespace zk {
namespace {

constexpr float HeadSize = 84, Radius = 37.5f, FrameScale = .9f, CareerAside = 30;
constexpr float BadgeScale = .7f, Gap = 6, ShortestName = 60;
constexpr std::string_view NoTitle = "image/cm_null.png";

// Keeps a reference, not a copy, so player must be a member of owner that lives as long as the
// handler. The touch is claimed even when nothing opens, as for an empty id.
Callback<Claim(const TouchEvent&)> introduces(Object* owner, const PlayerId& player) {
    return {owner, [&player](const TouchEvent& event) {
                if (event.isTap() && !event.scrolling && !player.empty())
                    the<ChatManager>().chatInfoLinkto("<p>" + player);
                return Claim(true);
            }};
}

} // namespace

ChatHead::ChatHead(float scale, bool onTheRight) {
    size(HeadSize, HeadSize)->anchor(.5f, .5f)->scale(scale);
    constexpr Point Middle{HeadSize / 2, HeadSize / 2};
    add<Sprite>("#main2plist/haoyou_touxiang4.png")->pos(Middle);
    _portrait = add<RoundPicture>(NoTitle, Radius)->pos(Middle);
    _frame = add<Sprite>()->scale(FrameScale)->pos(Middle);
    _career = add<Sprite>()->pos(Middle.x + (onTheRight ? CareerAside : -CareerAside), Middle.y - CareerAside);
    onTouch(introduces(this, _playerId));
}

ChatHead* ChatHead::show(const PlayerInfo& player) {
    _playerId = player.playerId;
    _portrait->picture(UIUtil::getPlayerHead(player.playerId, false, player.career));
    _frame->picture(UIUtil::getPictureFrame(player.playerId, false, player.career));
    _career->picture(UIUtil::getPlayerCareerIcon(player.career));
    return this;
}

ChatNameLine::ChatNameLine(float mostWidth, Color nameColor, bool onTheRight)
    : _most(mostWidth), _onTheRight(onTheRight) {
    _vip = add<DigitText>("", NumCol::HAOYOU);
    _name = add<Label>("", 18, nameColor);
    _name->onTouch(introduces(this, _playerId));
    _badge = add<Sprite>()->scale(BadgeScale);
    _step = _badge->add<DigitText>("", NumCol::XIANYUANNUM)->anchor(.5f, .5f);
    _title = add<Sprite>();
}

ChatNameLine* ChatNameLine::show(const PlayerInfo& player, std::string_view title) {
    _playerId = player.playerId;
    _vip->set(player.goldVip <= 0 && player.vipLevel > 0 ? format("v%d", player.vipLevel) : "");
    auto badge = GameUtil::getXianYuanImage(player.xianyuan);
    _badge->visible(badge.step > 0);
    if (badge.step > 0) {
        _badge->picture(badge.image);
        // Placed after the picture is set, since the badge's size comes from it.
        _step->set(std::to_string(badge.step))->pos(_badge->width() / 2, _badge->height() / 2);
    }
    _title->visible(title != NoTitle && !title.empty());
    if (_title->visible()) _title->picture(title);

    Node* parts[] = {_vip.get(), _name.get(), _badge.get(), _title.get()};
    auto isShown = [](Node* part) { return part->visible() && part->width() > 0; };
    float others = 0;
    for (Node* part : parts)
        if (part != _name.get() && isShown(part)) others += part->width() * part->scale() + Gap;
    // The name gets what the other parts leave, but at least 60: of 300 with 87 taken it has 213,
    // while with 260 taken it still has 60 and the line grows past its width.
    float room = std::max(ShortestName, _most - others);
    std::string shown = textByWidth(player.name, room, 18);
    // A name that was cut is cut again 18 shorter, to make room for the dots.
    _name->text(shown == player.name ? shown : textByWidth(player.name, room - 18, 18) + "…");

    float x = 0;
    for (Node* part : parts) {
        if (!isShown(part)) continue;
        // On the right the parts are anchored by their right edge and run to the left: after a
        // first part 40 wide, the next starts at -46 instead of 46.
        part->anchor(_onTheRight ? 1 : 0, .5f)->pos(x, 0);
        x += (_onTheRight ? -1 : 1) * (part->width() * part->scale() + Gap);
    }
    return this;
}

} // namespace zk
