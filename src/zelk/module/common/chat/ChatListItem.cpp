/*
 * Lays out one chat message as a row: its text in the upper layer; bubble, portrait, name and
 * channel in the lower one. The layout is settled at construction and decides which nodes build
 * makes; updateInfo then fills them with a message, as often as the row is used again. The text is
 * set and wrapped first, because its height gives the height of the row, and from both the place
 * methods reckon their positions. Heights count upwards from the bottom of the row.
 */
#include "module/common/chat/ChatListItem.h"

#include "core/Language.h"
#include "engine/RichText.h"
#include "state/people/ChatManager.h"

namespace zk {
namespace {

constexpr float Wide = 600; // lists from which on portraits are larger
constexpr float Margin = 12, HeadSize = 84, HeadMargin = 6, NameHeight = 30;
constexpr float Tail = 24, BubbleEnd = 12, BubblePad = 8,
                LeastBubble = 39; // of a speech bubble, beside and above its text
constexpr float PacketHeight = 77, PacketIcon = 58;
constexpr Size Tag{46, 22};
constexpr Color NameColor = Color::rgb(0xfaf100), OnRed = Color::rgb(0xffe14d);
constexpr Rect BubbleCaps{25, 35, 1, 1};

// Text box, what the row is higher than its text, and the portrait.
struct Look {
    // For Other, text 40 high makes a row of 40 + 73 = 113. The bubble, 56 high, begins 32 below
    // the top and leaves 25 free beneath it.
    float box;
    bool fits; // the box is no wider than the text
    float extra;
    float head;
};
Look lookOf(ChatLayout layout) {
    switch (layout) {
    case ChatLayout::Game: return {345, true, 45, 0};
    case ChatLayout::Notice: return {290, false, 30, 0};
    case ChatLayout::RedPacket: return {330, true, 50, .85f};
    case ChatLayout::OtherWide: return {220, false, 70, 1.1f};
    case ChatLayout::OwnWide: return {250, false, 70, 1.1f};
    default: return {280, true, 73, .85f};
    }
}

} // namespace

// A width of exactly 600 is wide already. Only Own and Other have a wide form; the rest keep their
// type.
ChatLayout ChatListItem::layoutOf(const ChatRow& row, float width) {
    if (width < Wide) return row.type;
    if (row.type == ChatLayout::Other) return ChatLayout::OtherWide;
    return row.type == ChatLayout::Own ? ChatLayout::OwnWide : row.type;
}

// The layout is taken from this first message and never changes. A later message must have the
// same one, since nodes of another layout were not made and some place methods use theirs without
// asking.
ChatListItem::ChatListItem(int index, Ref<ChatData> message, float width)
    : _index(index), _message(message), _width(width), _layout(layoutOf(message->getChatUIInfo(), width)) {
    build();
    updateInfo(index, std::move(message));
}

void ChatListItem::build() {
    Node* below = _layers[0].get();
    Look look = lookOf(_layout);
    _text = _layers[1]->add<RichText>("", ChatText::FontSize, ChatText::Plain);
    _text->onLink({_text.get(), [](const LinkEvent& link) { the<ChatManager>().chatInfoLinkto(link.target); }});
    // The wide forms do not count as talk: they get a strip and a name, but neither the thin line
    // nor the tag of the channel.
    bool isTalk = _layout == ChatLayout::Other || _layout == ChatLayout::Own;
    bool isWide = _layout == ChatLayout::OtherWide || _layout == ChatLayout::OwnWide;
    if (isTalk || isWide) {
        _strip = below->add<Sprite9>(
            isWide ? "#main2plist/haoyou_liaotianxinxidi.png" : "#main2plist/liaotian_mingziditu.png", Size{300, 26});
        if (isTalk) _line = below->add<Sprite>("#main2plist/liaotian_xian.png");
    }
    std::string_view ground = _layout == ChatLayout::Notice      ? "#main2plist/liaotian_xianshidi.png"
                              : _layout == ChatLayout::RedPacket ? "#main2plist/liaotian_hongbao.png"
                              : isOwn()                          ? "#main2plist/haoyou_duihuadi1.png"
                                                                 : "#main2plist/haoyouduihuadi2.png";
    _bubble = below->add<Sprite9>(ground, Size{100, 40});
    // Only the middle point of these bubbles stretches, which keeps their corners and tail in
    // shape at any size.
    if (_layout != ChatLayout::Notice && _layout != ChatLayout::RedPacket) _bubble->stretched(BubbleCaps);
    if (_layout == ChatLayout::RedPacket) {
        _text->lineSpacing(7);
        _bubble->onTap({this, &ChatListItem::followLink});
        _icon = below->add<Sprite>();
        _name = below->add<ChatNameLine>(240, NameColor);
    }
    if (isTalk || _layout == ChatLayout::Game) {
        _tag = below->add<Sprite9>("#main2plist/liaotian_pindao.png", Tag);
        _channel = _tag->add<Label>("", 16)->pos(Tag.width / 2, Tag.height / 2);
    }
    // A red packet has its name line already and no strip, so it is not given a second one here.
    if (_strip)
        _name =
            below->add<ChatNameLine>(isWide ? 300 : 240, isWide ? ChatText::onPaper(NameColor) : NameColor, isOwn());
    if (look.head > 0) _head = below->add<ChatHead>(look.head, isOwn());
}

void ChatListItem::updateInfo(int index, Ref<ChatData> message) {
    _index = index;
    _message = std::move(message);
    const ChatRow& row = _message->getChatUIInfo();
    showText(row);
    float text = _text->height();
    _size = {_width, text + lookOf(_layout).extra};
    if (_head) {
        // Short text must not make the row lower than the portrait. In a wide list text 20 high
        // gives 90, but the portrait needs 84 * 1.1 + 12 = 104.4.
        _size.height = std::max(_size.height, HeadSize * lookOf(_layout).head + 2 * HeadMargin);
        _head->show(row.sender);
    }
    if (_channel) {
        _channel->text(L(format("chat_channel_string_%d", row.channel)));
        _tag->color(ChatText::onPaper(ChatText::colorOf(row.channel)));
    }
    // Comes last, as placing needs the final text and size. A red packet may still raise the
    // height, so the size is settled only after this.
    switch (_layout) {
    case ChatLayout::Game: return placeGame(text);
    case ChatLayout::Notice: return placeNotice(text);
    case ChatLayout::RedPacket: return placeRedPacket(row, text);
    default: placeTalk(row, text);
    }
}

// A red packet opens wherever it is tapped.
void ChatListItem::followLink() {
    // Follows the first run that has a link; without one the tap does nothing.
    for (const TextRun& run : _message->getChatUIInfo().txtList)
        if (!run.link.empty()) return the<ChatManager>().chatInfoLinkto(run.link);
}

// Whatever colours a text has, it can be read on its ground.
void ChatListItem::showText(const ChatRow& row) {
    // Works on a copy, so the message keeps its own colours for other places that show it.
    auto runs = row.txtList;
    bool isDark = _layout == ChatLayout::Notice || _layout == ChatLayout::RedPacket;
    for (TextRun& run : runs) {
        // A colour with alpha 0 stands for none given. This and the change for red come before the
        // fitting to the ground, which would alter the colours compared here.
        if (!run.color.a) run.color = ChatText::Plain;
        if (_layout == ChatLayout::RedPacket && run.color == ChatText::Link) run.color = OnRed;
        run.color = isDark ? ChatText::onDark(run.color) : ChatText::onPaper(run.color);
    }
    _text->set(std::move(runs));
    Look look = lookOf(_layout);
    // In a narrow list a red packet yields to its portrait and icon: a width of 400 leaves 400 -
    // 24 - 71.4 - 58 - 40 = 206.6 instead of 330.
    float box = _layout == ChatLayout::RedPacket
                    ? std::min(look.box, _width - 2 * Margin - HeadSize * look.head - PacketIcon - 40)
                    : look.box;
    // Measures the runs just set, so it must follow them. Text 100 wide gets a box of 120, and the
    // bubble closes around it instead of taking the full width.
    if (look.fits) box = std::min(_text->sizeAt(0).width + 20, box);
    _text->align(_layout == ChatLayout::Notice ? Align::Centre : Align::Left)->wrap(box);
}

// What the game says stands beside the name of its channel.
void ChatListItem::placeGame(float text) {
    float top = _size.height - 8;
    _tag->pos(Margin + Tag.width / 2, top - 20);
    placeBubble(Margin + Tag.width + 4, top, text);
}

void ChatListItem::placeNotice(float text) {
    Point middle{_width / 2, _size.height / 2};
    // The ground has a fixed width of 330, 20 more on either side than the text may take. The row
    // is 20 higher than it, which leaves 10 above and below.
    _bubble->size(330, text + 10)->pos(middle);
    _text->anchor(.5f, .5f)->pos(middle);
}

void ChatListItem::placeRedPacket(const ChatRow& row, float text) {
    // The layout is the same for his own packets and those of others, so the side comes from the
    // message and not from isOwn().
    bool own = row.isSelfSend;
    float head = HeadSize * lookOf(_layout).head, plate = std::max(PacketHeight, text + 16);
    _size.height = std::max(_size.height, plate + NameHeight + 8);
    // Everything is reckoned from the edge at the sender's side, with inward as the direction to
    // the middle. One set of sums thus serves both sides.
    float inward = own ? -1 : 1, edge = own ? _width - Margin : Margin;
    _head->pos(edge + inward * head / 2, _size.height - HeadMargin - head / 2);
    edge += inward * (head + 10);
    // From the edge: 12, the icon of 58, a gap of 8, the text, and 14 at the end, which makes the
    // text and 92.
    float width = PacketIcon + 34 + _text->width(), middle = _size.height - NameHeight - plate / 2;
    _name->show(row.sender, row.title)->pos(own ? edge - width : edge, _size.height - 16);
    _bubble->flip(!own)->size(width, plate)->pos(edge + inward * width / 2, middle);
    _icon->picture(row.iconUrl.empty() ? "image/hongbao_hongbao4.png" : row.iconUrl);
    _icon->size(PacketIcon, PacketIcon)->pos(edge + inward * (12 + PacketIcon / 2), middle);
    _text->anchor(own ? 1 : 0, .5f)->pos(edge + inward * (20 + PacketIcon), middle);
}

void ChatListItem::placeTalk(const ChatRow& row, float text) {
    float head = HeadSize * lookOf(_layout).head, inward = isOwn() ? -1 : 1;
    float edge = isOwn() ? _width - Margin : Margin, nameY = _size.height - 16;
    _head->pos(edge + inward * head / 2, _size.height - HeadMargin - head / 2);
    edge += inward * (head + 8);
    _strip->pos(edge + inward * _strip->width() / 2, nameY);
    if (_line) _line->pos(edge + inward * _line->width() / 2, nameY - 14);
    float name = edge + inward * 6;
    // The tag takes 4 to 50 from the edge, so the name starts at 58; without a tag it starts at 6.
    if (_tag) {
        _tag->pos(edge + inward * (Tag.width / 2 + 4), nameY);
        name = edge + inward * (Tag.width + 12);
    }
    _name->show(row.sender, row.title)->pos(name, nameY);
    placeBubble(edge, _size.height - NameHeight - 2, text);
}

// edge is the side with the tail, and top the upper end. The text begins 24 from the edge and
// grows inward: 100 wide, it makes a bubble of 136. Text 20 high would give 36, so the least
// height of 39 applies.
void ChatListItem::placeBubble(float edge, float top, float text) {
    float inward = isOwn() ? -1 : 1, height = std::max(LeastBubble, text + 2 * BubblePad);
    float width = Tail + _text->width() + BubbleEnd;
    _bubble->size(width, height)->pos(edge + inward * width / 2, top - height / 2);
    _text->anchor(isOwn() ? 1 : 0, .5f)->pos(edge + inward * Tail, top - height / 2);
}

} // namespace zk
