/*
 * Builds the strip for writing and sends what is in it, as text, as the player's own place or as a
 * voice recording. The draft lives in _line, and the page that was set last decides where it goes:
 * channel() raises the page to at least WORLD, and only the private page needs a partner. Text and
 * place both end in send(), while the voice button opens the recorder with the channel and the
 * partner filled in. A refusal that is found here is answered with a tip.
 */
#include "module/modules/ChatModule/ChatInput.h"

#include "base/Utf8.h"
#include "device/RecorderManager.h"
#include "engine/Label.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "loaddata/Chat.h"
#include "module/ModuleManager.h"
#include "module/manager/TipsWordManager.h"
#include "state/item/BagManager.h"
#include "state/people/ChatManager.h"
#include "state/player/FuncManager.h"
#include "state/player/RoleManager.h"
#include "state/player/SettingManager.h"

namespace zk {
namespace {

constexpr Size Strip{575, 57}, Field{314, 40};
constexpr float Middle = Strip.height / 2 + 2, FieldX = -360, SendX = -60, WaysX = -53, WayStep = 62;
constexpr int RedPacketFunction = 403;

} // namespace

// The right to record is asked once, here; onVoice() relies on the answer for as long as this
// strip lives.
ChatInput::ChatInput() : _canRecord(the<RecorderManager>().checkCanRecord()) {
    add<Sprite9>("#main2plist/liaotian_fasonglan.png", Strip)->pos(-Strip.width / 2 - 5, Middle);
    add<Button>("#main2plist/liaotian_dingwei.png")->pos(-550, Middle)->onTap({this, &ChatInput::sendPosition});
    _line = add<ChatLine>(Field)->pos(FieldX, Middle);
    add<Button>("#main2plist/cm_but_biaoaing_normal.png")
        ->pos(-180, Middle)
        ->onTap({this, [] {
                     Size screen = the<Scene>().size();
                     // ChatModule takes in only emoji whose where is 0, the value given here.
                     the<ModuleManager>().openOrTell(
                         EmojiData{.where = 0, .posx = screen.width / 2 + 70, .posy = screen.height / 2 - 299});
                 }});
    auto* voice = add<Button>("#main2plist/cm_but_yuyin_normal.png")->pos(-135, Middle);
    voice->onPress({this, [this](const TouchEvent& event) { onVoice(event, true); }});
    voice->onRelease({this, [this](const TouchEvent& event) { onVoice(event, false); }});
    add<Button>("#common2plist/cm_but_huangse_normal.png", L("chat_fa_song"), 20.f)
        ->size(92, 40)
        ->pos(SendX, Middle)
        ->onTap({this, &ChatInput::send});
    addWays();
}

void ChatInput::addWays() {
    // The ways stack upwards from 57 + 34 = 91 in steps of 62: the bag at 91, the red packets at
    // 153, the trumpet at 215 + 12 = 227. Without the red packets the trumpet moves down to 165.
    float y = Strip.height + 34;
    auto addWay = [&](std::string_view picture, std::string_view screen, const Data& data) {
        auto* way = add<Button>(picture)->pos(WaysX, y);
        y += WayStep;
        // The screen's name is captured as a view, so it has to be text that outlives the button,
        // such as a literal.
        return way->onTap({this, [screen, data] { the<ModuleManager>().openOrTell(screen, data); }});
    };
    addWay("#main2plist/icon_beibao.png", ShowItemData::key, Data(ShowItemData{.showAll = false}));
    int level = the<RoleManager>().getLevel();
    const FuncConfig* packets = the<FuncManager>().getFuncCfg(RedPacketFunction);
    if (packets && level >= packets->limit) addWay("#main2plist/icon_hongbao.png", "LuckyMoneyMain", {});
    // Below this level _trumpets stays empty, which is why updateTrumpetCount() checks it.
    if (level < ENUM::CHAT_DEFINE::SHOW_TRUMPET_LEVEL) return;
    y += 12;
    auto* trumpet = addWay("#main2plist/icon_laba.png", "TrumpetInput", {});
    _trumpets = trumpet->add<Label>("", 20, Color::rgb(0xfffe15))->pos(trumpet->width() / 2, -10);
    updateTrumpetCount();
}

void ChatInput::updateTrumpetCount() {
    if (_trumpets) _trumpets->text(std::to_string(the<BagManager>().getItemCount(ENUM::CHAT_DEFINE::TRUMPET_ITEM_ID)));
}

// ---- the line

ChatInput* ChatInput::showPage(int channel) {
    _page = channel;
    // The partner's name belongs in the line only on the private page.
    _line->namesPartner(isPrivate());
    return this;
}

ChatInput* ChatInput::writeTo(const PlayerInfo& partner) {
    // Only name and id are set, so text and items of the earlier draft are gone.
    return resume({.partner = partner.name, .partnerId = partner.playerId});
}

ChatInput* ChatInput::resume(const ChatDraft& draft) {
    _line->set(draft);
    return this;
}

// ---- sending

void ChatInput::sendPosition() {
    std::string place = the<ChatManager>().ownPlace();
    if (place.empty()) return;
    ChatDraft draft = _line->draft();
    // Only the text is replaced; partner and items stay in the draft and are sent along. If send()
    // refuses, the place is left standing in the line.
    draft.text = place;
    _line->set(draft);
    send();
}

void ChatInput::send() {
    auto& chat = the<ChatManager>();
    auto& tips = the<TipsWordManager>();
    if (!chat.checkSendPermission(channel())) return;
    const ChatDraft& draft = _line->draft();
    if (utf8::isBlank(draft.text)) return tips.showKey("chat_no_kong_bai_zi_fu");
    if (chat.isSendMsgLock()) return tips.showKey("chat_leng_que_zhong");
    chat.setSendMsgLocker();
    CGChatWordReq message{.channel = channel(), .message = draft.text};
    // checkPartner() also writes the receiver's id into the message, so it must run before the
    // message is sent.
    if (isPrivate() && !checkPartner(message)) return;
    for (const auto& [id, item] : draft.itemList) message.itemList.push_back(item);
    chat.sendWordMsg(message);
    // Empties the line for the next message. In a private chat the partner is kept, so he can go
    // on writing to the same person.
    writeTo(isPrivate() ? PlayerInfo{.playerId = message.toPlayerId, .name = draft.partner} : PlayerInfo{});
    chat.setLastSendChannel(message.channel);
}

// Gives false after showing the reason as a tip, and true only once toPlayerId is set.
bool ChatInput::checkPartner(CGChatWordReq& message) {
    auto& tips = the<TipsWordManager>();
    if (the<SettingManager>().getSetting("refusePrivateChat")) return tips.showKey("chat_no_si_liao"), false;
    if (_line->draft().partner.empty()) return writeTo({}), tips.showKey("chat_xuan_zhe_si_liao"), false;
    const PlayerInfo* known = partner();
    if (!known) return tips.showKey("chat_mei_you_wan_jia", _line->draft().partner), false;
    message.toPlayerId = known->playerId;
    return true;
}

// Whom he has chosen, also when somebody of the same name has spoken since.
const PlayerInfo* ChatInput::partner() const {
    const ChatDraft& draft = _line->draft();
    auto& chat = the<ChatManager>();
    // The lookup goes by name alone, so the chosen id is entered under that name first. A name
    // typed by hand has no id and is looked up as it is.
    if (!draft.partnerId.empty()) chat.addPlayerInfo({.playerId = draft.partnerId, .name = draft.partner});
    return chat.getPlayerInfoByName(draft.partner);
}

// Held to talk: the recorder begins as the finger comes down, and decides by where it goes up.
void ChatInput::onVoice(const TouchEvent& event, bool pressed) {
    auto& tips = the<TipsWordManager>();
    ScreenPos at{event.at.x, event.at.y};
    // Letting go matters only if the recorder is open. After a press that was refused there is
    // nothing to close, and the release is ignored.
    if (!pressed && the<ModuleManager>().isOpen(RecordData::key))
        return the<ModuleManager>().close(RecordData::key, at);
    if (!pressed) return;
    if (!_canRecord) return tips.showKey("chat_wu_quan_xian_ti_shi");
    // Speech to the team or to one person doesn't wait for the lock, unlike written messages,
    // which check it on each channel.
    bool waits = _page != ENUM::CHAT_CHANNEL::TEAM && !isPrivate();
    if (waits && the<ChatManager>().isSendMsgLock()) return tips.showKey("chat_leng_que_zhong");
    if (!the<ChatManager>().checkSendPermission(channel())) return;
    RecordData record{.pos = at, .channel = channel()};
    if (isPrivate()) {
        const PlayerInfo* known = partner();
        if (!known) return tips.showKey("chat_xuan_zhe_si_liao");
        record.playerId = known->playerId;
    }
    the<ModuleManager>().open(record);
}

} // namespace zk
