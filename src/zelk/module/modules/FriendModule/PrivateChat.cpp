/*
 * Shows the conversation with one partner and sends text, the player's place, items and voice to
 * him. The partner's id is the shared state: it picks the messages to load, filters the arriving
 * ones and gates sending. A change of partner refills the message vector before the list is
 * reloaded, since the list reads that vector through callbacks. Typed text and the place meet in
 * one sending method, while voice has its own path and shares the check of partner and lock with
 * them.
 */
#include "module/modules/FriendModule/PrivateChat.h"

#include "base/Utf8.h"
#include "core/Language.h"
#include "device/RecorderManager.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "loaddata/Chat.h"
#include "module/ModuleManager.h"
#include "module/common/NpcTips.h"
#include "module/common/chat/ChatListView.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/GameEnum.h"
#include "state/item/ItemData.h"
#include "state/people/ChatManager.h"
#include "state/player/RoleManager.h"
#include "state/player/SettingManager.h"

namespace zk {

using namespace Palette;

namespace {

constexpr std::string_view Paper = "#common2plist/tongyong_toudi1.png";
constexpr float HeadHeight = 40, InputHeight = 57, Gap = 6, Margin = 8;
constexpr int PM = ENUM::CHAT_CHANNEL::PM;

} // namespace

PrivateChat::PrivateChat(Size room) {
    size(room)->anchor(.5f, .5f);
    // The paper takes what the input strip leaves: a room 560 high gives 560 - 57 - 6 = 497, and
    // the paper starts at y = 63.
    float height = room.height - InputHeight - Gap;
    auto* paper = add<Sprite9>(Paper, Size{room.width, height})->anchor(0, 0)->pos(0, InputHeight + Gap);
    _name = paper->add<Label>("", 20, COLOR_NEW_6)->pos(room.width / 2, height - HeadHeight / 2 - 2);
    _list = paper->add<ChatListView>(Size{room.width - 2 * Margin, height - HeadHeight - Margin});
    _list->anchor(0, 0)->pos(Margin, Margin);
    _list->addDataSizeFunc({this, [this] { return int(_messages.size()); }});
    // The list counts its items from 1 and the vector from 0, so item 1 is _messages[0], the
    // oldest.
    _list->addItemInfoFunc({this, [this](int index) { return _messages[std::size_t(index) - 1]; }});
    _nobody = paper->add<NpcTips>(L("friendnode_dianjiliaotian"), NpcTipsOptions{.scale = .8f, .lableSize = 22});
    _nobody->pos(room.width / 2 - 80, height / 2);
    addInput(room);
    // This comes last because it writes to the name, the notice and the list, which must exist by
    // then.
    talkWithNobody();
}

void PrivateChat::addInput(Size room) {
    constexpr Size Send{104, 42};
    constexpr float Icon = 46;
    float y = InputHeight / 2, x = 30;
    add<Sprite9>("#main2plist/liaotian_fasonglan.png", Size{room.width, InputHeight})->pos(room.width / 2, y);
    auto* voice = add<Button>("#main2plist/cm_but_yuyin_normal.png")->pos(x, y)->name("voice");
    voice->onPress({this, [this](const TouchEvent& event) { onVoice(event, true); }});
    voice->onRelease({this, [this](const TouchEvent& event) { onVoice(event, false); }});
    add<Button>("#main2plist/liaotian_dingwei.png")
        ->pos(x += Icon, y)
        ->name("place")
        ->onTap({this, &PrivateChat::sendPlace});
    add<Button>("#main2plist/icon_beibao.png")
        ->size(40, 40)
        ->pos(x += Icon, y)
        ->name("thing")
        ->onTap({this, &PrivateChat::openItems});
    // The line fills what the buttons leave. After two steps x is 122, so left is 149; in a room
    // 700 wide right is 700 - 104 - 12 - 46 = 538, and the line gets 389.
    float left = x + Icon / 2 + 4, right = room.width - Send.width - 12 - Icon;
    _line = add<ChatLine>(Size{right - left, 40})->hasFixedPartner()->pos((left + right) / 2, y);
    add<Button>("#main2plist/cm_but_biaoaing_normal.png")
        ->pos(right + Icon / 2, y)
        ->name("emoji")
        ->onTap({this, &PrivateChat::openEmojis});
    add<Button>(UIUtil::YELLOW_FLOWER, L("copy_new_fasong"), 20)
        ->size(Send)
        ->pos(room.width - Send.width / 2 - 6, y)
        ->onTap({this, &PrivateChat::send});
}

// ---- with whom

void PrivateChat::talkWith(const FriendRecord& partner) {
    _partner = partner.playerId;
    _name->text(partner.playerName);
    _nobody->visible(false);
    the<ChatManager>().addPlayerInfo(
        {.playerId = partner.playerId, .name = partner.playerName, .career = partner.career});
    updateList();
}

void PrivateChat::talkWithNobody() {
    _partner.clear();
    _name->text("");
    _nobody->visible(true);
    updateList();
}

void PrivateChat::updateList() {
    // Clearing first means that without a partner the list reloads to nothing instead of keeping
    // the former talk.
    _messages.clear();
    if (!_partner.empty()) _messages = the<ChatManager>().getPmList(_partner);
    _list->visible(!_partner.empty());
    _list->reload();
}

void PrivateChat::onMessage(const ChatMessageEvent& message) {
    const ChatRow& row = message.chatData->getChatUIInfo();
    // The other side of a message is its receiver when the player wrote it and its sender
    // otherwise. Messages of other talks are dropped here; getPmList supplies the stored ones when
    // that partner is chosen.
    if (_partner.empty() || (row.isSelfSend ? row.toPlayerId : row.sender.playerId) != _partner) return;
    // Taken before the push, because afterwards the vector is no longer empty.
    bool isFirst = _messages.empty();
    _messages.push_back(message.chatData);
    if (isFirst || row.isSelfSend) _list->reload();
    else if (_list->getBottomLocation() == 1) _list->setNextToBottom(true);
}

// ---- what he writes

void PrivateChat::onSelectEmoji(const SelectEmojiEvent& emoji) {
    // The 0 is the mark that openEmojis puts into its request, so a choice carrying another mark
    // leaves this line alone.
    if (emoji.where == 0) _line->addEmoji(emoji.emojiId);
}

void PrivateChat::openEmojis(Button* button) {
    constexpr Point FromButton{-340, 34};
    // The button's centre is turned into screen coordinates before the offset is added: a centre
    // at (900, 60) opens the emojis at (560, 94).
    Point at = button->toScreen({button->width() / 2, button->height() / 2}) + FromButton;
    the<ModuleManager>().openOrTell(EmojiData{.where = 0, .posx = at.x, .posy = at.y});
}

void PrivateChat::openItems() {
    auto show = [this](const Ref<ItemData>& item) { _line->addItem(*item->getItemData()); };
    the<ModuleManager>().openOrTell(ShowItemData{.showAll = false, .callBack = {this, show}});
}

void PrivateChat::sendPlace() {
    // An empty place ends here without a tip. The draft is a temporary one, so whatever stands in
    // the input line survives the sending.
    if (std::string place = the<ChatManager>().ownPlace(); !place.empty()) sendText({.text = place});
}

void PrivateChat::send() { sendText(_line->draft()); }

bool PrivateChat::checkPartner() const {
    auto& tips = the<TipsWordManager>();
    // The comma shows the tip and then yields false, so a caller just stops. A missing partner is
    // told before a running lock.
    if (_partner.empty()) return tips.showKey("chat_xuan_zhe_si_liao"), false;
    if (the<ChatManager>().isSendMsgLock()) return tips.showKey("chat_leng_que_zhong"), false;
    return true;
}

void PrivateChat::sendText(const ChatDraft& draft) {
    auto& chat = the<ChatManager>();
    auto& tips = the<TipsWordManager>();
    // The checks run before anything changes: a refused message neither sets the lock nor empties
    // the line.
    if (utf8::isBlank(draft.text)) return tips.showKey("chat_no_kong_bai_zi_fu");
    if (!chat.checkSendPermission(PM)) return;
    if (the<SettingManager>().getSetting("refusePrivateChat")) return tips.showKey("chat_no_si_liao");
    if (!checkPartner()) return;
    // checkPartner reads this lock, so it holds back voice as well as the next text.
    chat.setSendMsgLocker();
    CGChatWordReq message{.channel = PM, .toPlayerId = _partner, .message = draft.text};
    // The request takes the items alone; the ids that key them in the draft are left out.
    for (const auto& [id, item] : draft.itemList) message.itemList.push_back(item);
    chat.sendWordMsg(message);
    // Addresses are compared to learn whether the draft is the line's own. It is emptied last,
    // because draft refers to that same object and its text and items had to be copied first.
    if (&draft == &_line->draft()) _line->set({});
}

// Held to talk: the recorder begins as the finger comes down, and decides by where it goes up.
void PrivateChat::onVoice(const TouchEvent& event, bool pressed) {
    ScreenPos at{event.at.x, event.at.y};
    auto& modules = the<ModuleManager>();
    // A release skips the checks of the press, so an open recorder gets closed even if the lock
    // has begun meanwhile. After a refused press there may be nothing open, hence the test.
    if (!pressed) {
        if (modules.isOpen(RecordData::key)) modules.close(RecordData::key, at);
        return;
    }
    if (!the<RecorderManager>().checkCanRecord()) return the<TipsWordManager>().showKey("chat_wu_quan_xian_ti_shi");
    if (checkPartner()) modules.open(RecordData{.pos = at, .channel = PM, .playerId = _partner});
}

} // namespace zk
