#include "module/modules/ChatModule/ChatInput.h"

#include "base/Utf8.h"
#include "device/RecorderManager.h"
#include "engine/Action.h"
#include "engine/Clip.h"
#include "engine/Scene.h"
#include "loaddata/Chat.h"
#include "module/ModuleManager.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/Palette.h"
#include "state/copy/CopyManager.h"
#include "state/item/BagManager.h"
#include "state/people/ChatManager.h"
#include "state/player/FuncManager.h"
#include "state/player/RoleManager.h"
#include "state/player/SettingManager.h"
#include "state/world/WorldManager.h"

namespace zk {
namespace {

constexpr Size Strip{575, 57}, Field{314, 40}, Shown{312, 38};
constexpr float Middle = Strip.height / 2 + 2, FieldX = -360, SendX = -60, WaysX = -53, WayStep = 62;
constexpr float LockTime = 2;
constexpr int RedPacketFunction = 403;

} // namespace

ChatInput::ChatInput() : _canRecord(the<RecorderManager>().checkCanRecord()) {
    add<Sprite9>("#main2plist/liaotian_fasonglan.png", Strip)->pos(-Strip.width / 2 - 5, Middle);
    add<Button>("#main2plist/liaotian_dingwei.png")->pos(-550, Middle)->onTap({this, &ChatInput::sendPosition});
    addLine();
    add<Button>("#main2plist/cm_but_biaoaing_normal.png")
        ->pos(-180, Middle)
        ->onTap({this, [] {
                     Size screen = the<Scene>().size();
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

// The line as others will see it lies under the box that it is typed in.
void ChatInput::addLine() {
    add<Sprite9>("#common2plist/tongyong_jinbiwenzidi.png", Field)->pos(FieldX, Middle);
    auto* clip = add<ClipNode>(Shown)->anchor(.5f, .5f)->pos(FieldX, Middle);
    _hint = clip->add<Label>(L("chat_dianjishuru"), 18, Color::rgb(0x9fb4bd))->anchor(0, .5f)->pos(8, Shown.height / 2);
    _line = clip->add<RichText>("", ChatText::FontSize, ChatText::Light)->anchor(0, .5f)->pos(8, Shown.height / 2);
    _field = add<EditBox>(Field)->pos(FieldX, Middle);
    _field->fontSize(18)->textColor(ChatText::Light);
    _field->onBegin({this, &ChatInput::beginEditing})->onEnd({this, &ChatInput::endEditing});
}

void ChatInput::addWays() {
    float y = Strip.height + 34;
    auto addWay = [&](std::string_view picture, std::string_view screen, const Data& data) {
        auto* way = add<Button>(picture)->pos(WaysX, y);
        y += WayStep;
        return way->onTap({this, [this, screen, data] {
                               updateTrumpetCount();
                               the<ModuleManager>().openOrTell(screen, data);
                           }});
    };
    addWay("#main2plist/icon_beibao.png", ShowItemData::key, Data(ShowItemData{.showAll = false}));
    int level = the<RoleManager>().getLevel();
    const FuncConfig* packets = the<FuncManager>().getFuncCfg(RedPacketFunction);
    if (packets && level >= packets->limit) addWay("#main2plist/icon_hongbao.png", "LuckyMoneyMain", {});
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
    updateInputList();
    return this;
}

ChatInput* ChatInput::writeTo(const std::string& partner) { return resume({.partner = partner}); }

ChatInput* ChatInput::resume(const ChatDraft& draft) {
    _draft = draft;
    updateInputList();
    return this;
}

void ChatInput::updateInputList() {
    auto runs = _draft.runs(isPrivate());
    for (TextRun& run : runs) run.color = ChatText::onDark(run.color);
    _hint->visible(runs.empty());
    _line->set(std::move(runs));
    // What is written last stays in sight.
    _line->x(std::min(8.f, Shown.width - 8 - _line->width()));
}

void ChatInput::beginEditing() {
    _editing = true;
    stopActions();
    _line->visible(false);
    _hint->visible(false);
    _field->setText(_draft.editable(isPrivate()));
}

void ChatInput::endEditing() {
    _draft.takeEdited(_field->text());
    _field->clear();
    _line->visible(true);
    updateInputList();
    run(sequence({delay(LockTime), call({this, [this] { _editing = false; }})}));
}

void ChatInput::onSelectItem(const ItemRecord& item) {
    if (_draft.addItem(item)) updateInputList();
}

void ChatInput::onSelectEmoji(int emojiId) {
    if (_draft.addEmoji(emojiId)) updateInputList();
}

// ---- sending

void ChatInput::sendPosition() {
    auto& world = the<WorldManager>();
    if (!world.getHero()) return;
    int sceneId = world.getQuarnel().getWorldId();
    const CopyConfig* copy = the<CopyManager>().getCopyCfg(the<CopyManager>().getCopyId(sceneId));
    Point at = world.getHero()->getPosition();
    ChatText::Place place{sceneId, {at.x, at.y}, int(the<RoleManager>().getHumanData()->getLine())};
    _draft.text =
        ChatText::markPlace("#4e6070" + L("chat_new_wozai") + (copy ? copy->name : std::to_string(sceneId)), place);
    send();
}

void ChatInput::send() {
    auto& chat = the<ChatManager>();
    auto& tips = the<TipsWordManager>();
    if (!chat.checkSendPermission(channel())) return;
    if (utf8::isBlank(_draft.text)) return tips.showKey("chat_no_kong_bai_zi_fu");
    if (chat.isSendMsgLock()) return tips.showKey("chat_leng_que_zhong");
    chat.setSendMsgLocker();
    CGChatWordReq message{.channel = channel(), .message = _draft.text};
    if (isPrivate() && !checkPartner(message)) return;
    for (const auto& [id, item] : _draft.itemList) message.itemList.push_back(item);
    chat.sendWordMsg(message);
    writeTo(isPrivate() ? _draft.partner : "");
    chat.setLastSendChannel(message.channel);
}

bool ChatInput::checkPartner(CGChatWordReq& message) {
    auto& tips = the<TipsWordManager>();
    if (the<SettingManager>().getSetting("refusePrivateChat")) return tips.showKey("chat_no_si_liao"), false;
    if (_draft.partner.empty()) return writeTo(""), tips.showKey("chat_xuan_zhe_si_liao"), false;
    const PlayerInfo* partner = the<ChatManager>().getPlayerInfoByName(_draft.partner);
    if (!partner) return tips.showKey("chat_mei_you_wan_jia", _draft.partner), false;
    message.toPlayerId = partner->playerId;
    return true;
}

// Held to talk: the recorder begins as the finger comes down, and decides by where it goes up.
void ChatInput::onVoice(const TouchEvent& event, bool pressed) {
    auto& tips = the<TipsWordManager>();
    ScreenPos at{event.at.x, event.at.y};
    if (!pressed && the<ModuleManager>().isOpen(RecordData::key))
        return the<ModuleManager>().close(RecordData::key, at);
    if (!pressed) return;
    if (!_canRecord) return tips.showKey("chat_wu_quan_xian_ti_shi");
    bool waits = _page != ENUM::CHAT_CHANNEL::TEAM && !isPrivate();
    if (waits && the<ChatManager>().isSendMsgLock()) return tips.showKey("chat_leng_que_zhong");
    if (!the<ChatManager>().checkSendPermission(channel())) return;
    RecordData record{.pos = at, .channel = channel()};
    if (isPrivate()) {
        const PlayerInfo* partner = the<ChatManager>().getPlayerInfoByName(_draft.partner);
        if (!partner) return tips.showKey("chat_xuan_zhe_si_liao");
        record.playerId = partner->playerId;
    }
    the<ModuleManager>().open(record);
}

} // namespace zk
