#include "module/modules/ChatModule/ChatModule.h"

#include "core/Lexicon.h"
#include "engine/Action.h"
#include "engine/Button.h"
#include "engine/Clip.h"
#include "engine/EditBox.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "engine/Scene.h"
#include "events/Combat.h"
#include "events/Main.h"
#include "events/Net.h"
#include "module/ModuleManager.h"
#include "module/common/UIUtilWidgets.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/GameUtil.h"
#include "protocol/GameEnum.h"
#include "state/copy/CopyManager.h"
#include "state/people/ChatManager.h"
#include "state/people/ChatText.h"
#include "state/player/FuncManager.h"
#include "state/player/SettingManager.h"
#include "state/world/TaskFindWayManager.h"
#include "state/world/WorldManager.h"

namespace zk {

ZK_MODULE(ChatModule)

namespace {

constexpr float Width = 585, ListWidth = 464, InputHeight = 62, Beyond = 500, SlideTime = .2f;
constexpr float BubbleMost = 280, NameHeight = 26, Margin = 12;
constexpr float HeadWidth = 76, HeadScale = .85f;
constexpr Color Chosen = Color::rgb(0xffe14d);
constexpr int FlyFunction = 67, NotOnline = 2604;
constexpr int Pages[] = {0, 1, 2, 7, 4};

// A tap on it introduces the player.
void addHead(Node& row, const PlayerInfo& player, Point at) {
    auto* head = row.add<Sprite>("#main2plist/haoyou_touxiang4.png")->scale(HeadScale)->pos(at);
    Point middle{head->width() / 2, head->height() / 2};
    head->add<RoundPicture>(UIUtil::getPlayerHead(player.playerId, false, player.career), 37.5f)->pos(middle);
    head->add<Sprite>(UIUtil::getPictureFrame(player.playerId, false, player.career))->scale(.9f)->pos(middle);
    head->onTouch({&row, [id = player.playerId](const TouchEvent& event) {
                       if (event.isTap() && !event.scrolling) the<ChatManager>().chatInfoLinkto("<p>" + id);
                       return Claim(true);
                   }});
}

// VIP level, name and affinity, from the head inward.
void addNameLine(Node& row, const std::string& name, const PlayerInfo& player, Point at, bool own) {
    auto put = [&](Node* node) {
        node->anchor(own ? 1.f : 0.f, .5f)->pos(at);
        at.x += (own ? -1 : 1) * (node->width() * node->scale() + 4);
    };
    if (player.goldVip <= 0 && player.vipLevel > 0)
        put(row.add<Label>(format("V%d", player.vipLevel), 18.f, Color::rgb(0xf5a408)));
    put(row.add<Label>(name, 18.f, Color::rgb(0xfaf100)));
    if (auto badge = GameUtil::getXianYuanImage(player.xianyuan); badge.step > 0)
        put(row.add<Sprite>(badge.image)->scale(.7f));
}

} // namespace

void ChatModule::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    addEvent(EventName::CHAT_MSG_LIST_UPDATE, &ChatModule::onMessage, isRegister);
    addEvent(EventName::CHAT_INIT_CHATING_EVENT, &ChatModule::onPrivate, isRegister);
    addEvent(EventName::HERO_TASK_AUTO_MOVING, &ChatModule::onMoving, isRegister);
    registerCmd(&ChatModule::onError, isRegister);
    addEvent(EventName::MAIN_ICON_TOP_ICON_EVENT, &ChatModule::onTopIcon, isRegister);
    addEvent(EventName::SCREEN_RESIZED, &ChatModule::onResized, isRegister);
}

void ChatModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    the<ChatManager>().setLastSendChannel(0);
    _closing = false, _page = -1;
    Size screen = the<Scene>().size();
    _root->scale(1)->z(50000)->pos(screen.width + Beyond, screen.height / 2);
    float height = screen.height - 30;
    _root->add<Sprite9>("#main2plist/liaotian_beijingL.png", Size{478, height})->pos(-107 - 239, 0)->onTouch({this, [] {
                                                                                                              }});
    _root->add<Sprite9>("#main2plist/liaotian_beijingR.png", Size{107, height})->pos(-53.5f, 0)->onTouch({this, [] {}});
    _root->add<Button>("#main2plist/liaotian_yincangBTN.png")
        ->pos(-Width - 20, 0)
        ->onTap({this, &ChatModule::slideOut});
    createMenu();
    createInput();
    onPrivate(loadData.as<ChatLoadData>());
    makeRoom(true);
    _root->run(moveXTo(SlideTime, screen.width));
}

void ChatModule::doUnLoad(const Data& loadData) {
    _list = nullptr, _input = nullptr, _newBar = nullptr, _fly = nullptr;
    _channels.clear();
    _messages.clear();
    makeRoom(false);
    UIModule::doUnLoad(loadData);
}

void ChatModule::makeRoom(bool open) {
    auto& events = the<EventManager>();
    events.dispatchEvent(EventName::CHAT_SET_VISIBLE, !open);
    events.dispatchEvent(EventName::TIPS_ICON_SET_VISIBLE, !open);
    events.dispatchEvent(EventName::SKILL_MOVE_GUA_JI_TO_LEFT, open);
    if (open) events.dispatchEvent(EventName::MAIN_ICON_TOP_ICON_EVENT, TopIconEvent{false});
}

void ChatModule::createMenu() {
    float y = the<Scene>().size().height / 2 - 50;
    std::vector<int> pages(std::begin(Pages), std::end(Pages));
    if (the<CopyManager>().getCopyType() == CopyDef::PeakBattle) pages.push_back(ENUM::CHAT_CHANNEL::PEAKBATTLE);
    for (int channel : pages) {
        auto* button = _root->add<Button>("#common2plist/cm_but_huangse_normal.png",
                                          L(format("chat_channel_string_%d", channel)), 20.f);
        button->size(90, 37)->pos(-53, y);
        button->onTap({this, [this, channel] { showChannelPage(channel); }});
        _channels[channel] = button;
        y -= 47;
    }
}

void ChatModule::createInput() {
    float y = -the<Scene>().size().height / 2 + 15 + InputHeight / 2;
    _root->add<Sprite9>("#main2plist/liaotian_fasonglan.png", Size{575, 57})->pos(-Width / 2, y);
    _input = _root->add<EditBox>(Size{440, 40})->pos(-Width / 2 - 55, y);
    _input->hint(L("chat_dianjishuru"))->fontSize(18)->textColor({255, 255, 255, 255});
    _root->add<Button>("#common2plist/cm_but_huangse_normal.png", L("chat_fa_song"), 20.f)
        ->size(90, 40)
        ->pos(-58, y)
        ->onTap({this, &ChatModule::send});
}

// ---- pages

void ChatModule::showChannelPage(int channel) {
    if (channel == _page) return;
    _page = channel;
    for (auto& [number, button] : _channels)
        button->enabled(number != channel)->labelColor(number == channel ? Chosen : Color{});
    updateChatList();
}

void ChatModule::updateChatList() {
    if (_newBar) std::exchange(_newBar, nullptr)->remove();
    _messages = the<ChatManager>().getChatListByChannel(_page);
    if (!_list) {
        float height = the<Scene>().size().height - 30 - InputHeight - 16;
        _list = _root->add<ListView>(Size{ListWidth, height}, 70.f)->pos(-107 - 239, InputHeight / 2);
        _list->rows({this, [this] { return int(_messages.size()); }}, {this, &ChatModule::fillRow});
    }
    _list->reload();
    _list->toRow(int(_messages.size()));
    _list->toEnd();
}

void ChatModule::fillRow(ListRow& row) {
    row.removeChildren();
    const ChatRow& message = _messages[std::size_t(row.index() - 1)]->getChatUIInfo();
    Ref<RichText> text = new RichText("", ChatText::FontSize, ChatText::Plain);
    text->set(message.txtList);
    float width = std::min(text->sizeAt(0).width + 4, BubbleMost);
    text->wrap(width)->onLink({this, [](const LinkEvent& link) { the<ChatManager>().chatInfoLinkto(link.target); }});
    bool own = message.isSelfSend;
    float bubble = text->height() + 2 * Margin, height = bubble + NameHeight + 8;
    row.size(ListWidth, height);
    float side = own ? 1.f : 0.f, edge = own ? ListWidth - 14 : 14;
    if (!message.sender.playerId.empty()) {
        height = std::max(height, 84.f);
        row.size(ListWidth, height);
        addHead(row, message.sender, {own ? edge - 32 : edge + 32, height - 42});
        edge += own ? -HeadWidth : HeadWidth;
    }
    std::string name = "[" + L(format("chat_channel_string_%d", message.channel)) + "] " + message.sender.name;
    addNameLine(row, name, message.sender, {edge, height - NameHeight / 2}, own);
    row.add<Sprite9>(own ? "#main2plist/haoyou_duihuadi1.png" : "#main2plist/haoyouduihuadi2.png",
                     Size{width + 40, bubble}, Rect{25, 35, 1, 1})
        ->anchor(side, 0)
        ->pos(edge, height - NameHeight - bubble);
    text->anchor(0, 0)->pos(own ? edge - 20 - width : edge + 20, height - NameHeight - bubble + Margin);
    row.addChild(text.get());
}

void ChatModule::onMessage(const ChatMessageEvent& message) {
    if (!_list || (_page != 0 && _page != message.channel)) return;
    bool atEnd = _list->scroll().y >= _list->range().y - 20;
    if (atEnd || message.chatData->getChatUIInfo().isSelfSend) updateChatList();
    else showNewBar();
}

void ChatModule::showNewBar() {
    if (_newBar) return;
    _newBar = _root->add<Button>("#main2plist/liaotian_xinxitishi.png", L("chat_xin_de_xiao_xi"), 18.f)
                  ->pos(-107 - 239, -the<Scene>().size().height / 2 + InputHeight + 45)
                  ->onTap({this, &ChatModule::updateChatList});
}

void ChatModule::onPrivate(const ChatLoadData& chat) {
    if (!chat.playerInfo.name.empty()) {
        the<ChatManager>().addPlayerInfo(chat.playerInfo);
        _input->setText("@" + chat.playerInfo.name + " ");
    }
    showChannelPage(chat.channel);
}

void ChatModule::onError(const GCError& error) {
    if (error.errorcode == NotOnline)
        the<ChatManager>().sendTipsMsg(ENUM::CHAT_CHANNEL::PM, L("chat_duifangbuzaixian"));
}

// While the hero walks by himself, he can fly there instead.
void ChatModule::onMoving(const WayTarget& target) {
    if (!target.sceneId && _fly) std::exchange(_fly, nullptr)->remove();
    if (!target.sceneId || _fly || !the<FuncManager>().getFuncState(FlyFunction)) return;
    auto& world = the<WorldManager>();
    const WorldConfig* scene = world.getWorldCfg(world.getQuarnel().getWorldId());
    if (!scene || scene->flyCfg == 1) return;
    _fly = _root->add<Button>("#main2plist/cm_but_feixie_normal.png")
               ->pos(-Width + 40, -the<Scene>().size().height / 2 + InputHeight + 50)
               ->onTap({this, [target] { the<TaskFindWayManager>().flyway(target); }});
}

// ---- writing

void ChatModule::send() {
    auto& chat = the<ChatManager>();
    auto& tips = the<TipsWordManager>();
    std::string text = _input->text(), partner;
    if (std::size_t blank = text.find(' '); text.starts_with("@") && blank != text.npos && blank > 1) {
        partner = text.substr(1, blank - 1);
        text.erase(0, blank + 1);
    }
    if (text.find_first_not_of(' ') == text.npos) return tips.showKey("chat_no_kong_bai_zi_fu");
    if (chat.isSendMsgLock()) return tips.showKey("chat_leng_que_zhong");
    chat.setSendMsgLocker();
    CGChatWordReq message{.channel = std::max<int>(_page, ENUM::CHAT_CHANNEL::WORLD), .message = Lexicon::filter(text)};
    bool isPrivate = message.channel == ENUM::CHAT_CHANNEL::PM;
    if (isPrivate) {
        if (the<SettingManager>().getSetting("refusePrivateChat")) return tips.showKey("chat_no_si_liao");
        if (partner.empty()) return _input->setText(""), tips.showKey("chat_xuan_zhe_si_liao");
        const PlayerInfo* to = chat.getPlayerInfoByName(partner);
        if (!to) return tips.showKey("chat_mei_you_wan_jia", partner);
        message.toPlayerId = to->playerId;
    }
    chat.sendWordMsg(message);
    _input->setText(isPrivate ? "@" + partner + " " : "");
    chat.setLastSendChannel(message.channel);
}

// ---- closing

void ChatModule::onTopIcon(const TopIconEvent& event) {
    if (event.isShow.value_or(true)) slideOut();
}

// It is as high as the screen, so it opens anew.
void ChatModule::onResized() {
    if (_closing) return;
    std::string typed = _input->text();
    the<ModuleManager>().open(_moduleName, ChatLoadData{.channel = _page}, true);
    _input->setText(typed);
}

void ChatModule::slideOut() {
    if (std::exchange(_closing, true)) return;
    _root->run(sequence({moveXTo(SlideTime, the<Scene>().size().width + Beyond + 150),
                         call({this, [] { the<ModuleManager>().close(ChatLoadData::key); }})}));
}

} // namespace zk
