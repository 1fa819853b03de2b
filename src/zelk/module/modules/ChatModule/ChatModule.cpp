/*
 * Shows the chat as a panel that slides in from the right edge, with a menu of channels, a list of
 * messages and the line for writing. _page names the open channel and _messages holds its rows;
 * the list view reads them through callbacks, so both have to change together. Opening, opening
 * again and events for a private chat all pass through onPrivate(), which sets the partner and the
 * page. Closing starts in slideOut(), which drops the list at once and has the module closed when
 * the movement is over.
 */
#include "module/modules/ChatModule/ChatModule.h"

#include "engine/Action.h"
#include "engine/Scene.h"
#include "events/Combat.h"
#include "events/Main.h"
#include "events/Net.h"
#include "module/BasePage.h"
#include "module/ModuleManager.h"
#include "module/common/chat/ChatListView.h"
#include "module/common/window/SideNotice.h"
#include "module/modules/ChatModule/ChatInput.h"
#include "protocol/GameEnum.h"
#include "state/copy/CopyManager.h"
#include "state/people/ChatManager.h"
#include "state/people/FriendManager.h"
#include "state/player/FuncManager.h"
#include "state/world/TaskFindWayManager.h"
#include "state/world/WorldManager.h"

namespace zk {

ZK_MODULE(ChatModule)

namespace {

constexpr float Width = 585, MenuWidth = 107, ListWidth = 464, InputHeight = 64, Beyond = 500, SlideTime = .2f;
constexpr float ListX = -MenuWidth - 239, MenuStep = 43;
constexpr float TrumpetX = -340, TrumpetFromTop = 100;
constexpr Color Chosen = Color::rgb(0xffe14d);
constexpr int FlyFunction = 67, NotOnline = 2604;
constexpr int Pages[] = {0, 1, 2, 7, 4};
constexpr std::size_t MostMessages = 6000;

} // namespace

void ChatModule::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    addEvent(EventName::CHAT_MSG_LIST_UPDATE, &ChatModule::onMessage, isRegister);
    addEvent(EventName::CHAT_MSG_LIST_UPDATE_PM, &ChatModule::onRead, isRegister);
    addEvent(EventName::CHAT_INIT_CHATING_EVENT, &ChatModule::onPrivate, isRegister);
    addEvent(EventName::SHOW_ITEM_SELECT_ITEM, &ChatModule::onSelectItem, isRegister);
    addEvent(EventName::CHAT_SELECT_EMOJI_EVENT, &ChatModule::onSelectEmoji, isRegister);
    addEvent(EventName::CHAT_PANEL_UPDATE_TRUMPET_MSG, &ChatModule::onTrumpet, isRegister);
    addEvent(EventName::HERO_TASK_AUTO_MOVING, &ChatModule::onMoving, isRegister);
    registerCmd(&ChatModule::onError, isRegister);
    registerCmd(&ChatModule::onItems, isRegister);
    addEvent(EventName::MAIN_ICON_TOP_ICON_EVENT, &ChatModule::onTopIcon, isRegister);
    addEvent(EventName::SCREEN_RESIZED, &ChatModule::onResized, isRegister);
}

void ChatModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    the<ChatManager>().setLastSendChannel(0);
    // No channel is -1, so the first showChannelPage() can't take its page for the one already
    // open and return early.
    _closing = false, _page = -1;
    Size screen = the<Scene>().size();
    _root->scale(1)->pos(screen.width + Beyond, screen.height / 2);
    float height = screen.height - 30;
    auto addGround = [&](std::string_view picture, float width, float x) {
        _root->add<Sprite9>(picture, Size{width, height})->pos(x, 0)->onTouch({this, [] {}});
    };
    addGround("#main2plist/liaotian_beijingL.png", 478, ListX);
    addGround("#main2plist/liaotian_beijingR.png", MenuWidth, -MenuWidth / 2);
    _root->add<Button>("#main2plist/liaotian_yincangBTN.png")
        ->pos(-Width - 20, 0)
        ->onTap({this, &ChatModule::slideOut});
    createMenu();
    // Menu and input have to exist before onPrivate(), which writes the partner into the input and
    // marks the chosen button.
    _input = _root->add<ChatInput>()->pos(0, -height / 2);
    onPrivate(loadData.as<ChatLoadData>());
    makeRoom(true);
    _root->run(moveXTo(SlideTime, screen.width));
    // Shows a trumpet that was already running before the chat was opened.
    onTrumpet(true);
}

// Asked for again, maybe from a screen that has opened over it.
void ChatModule::reOpenUpdate(const Data& loadData) {
    _root->parent()->addChild(_root.get());
    onPrivate(loadData.as<ChatLoadData>());
}

void ChatModule::doUnLoad(const Data& loadData) {
    // Besides removing the view, this sets _list to null, which is the sign for updateChatList()
    // to build a new one.
    dropList();
    _input = nullptr, _newBar = nullptr, _fly = nullptr;
    _channels.clear();
    makeRoom(false);
    the<EventManager>().dispatchEvent(EventName::CHAT_CANCEL_RECORD);
    UIModule::doUnLoad(loadData);
}

// Called with true on loading and false on unloading, so what gives way for the chat comes back
// afterwards.
void ChatModule::makeRoom(bool open) {
    SideNotice::giveWay(open);
    auto& events = the<EventManager>();
    events.dispatchEvent(EventName::CHAT_SET_VISIBLE, !open);
    events.dispatchEvent(EventName::TIPS_ICON_SET_VISIBLE, !open);
    events.dispatchEvent(EventName::SKILL_MOVE_GUA_JI_TO_LEFT, open);
    // This module listens to the same event, but onTopIcon() slides out only for true or for no
    // value, so the false sent here doesn't close the chat.
    if (open) events.dispatchEvent(EventName::MAIN_ICON_TOP_ICON_EVENT, TopIconEvent{false});
}

void ChatModule::createMenu() {
    // On a screen 640 high the first button stands at 320 - 50 = 270 and the next at 227.
    float y = the<Scene>().size().height / 2 - 50;
    std::vector<int> pages(std::begin(Pages), std::end(Pages));
    // This page is there only during the battle; onPrivate() checks for its button before it opens
    // the page.
    if (the<CopyManager>().getCopyType() == CopyDef::PeakBattle) pages.push_back(ENUM::CHAT_CHANNEL::PEAKBATTLE);
    for (int channel : pages) {
        auto* button = _root->add<Button>(
            ButtonImages{"#common2plist/cm_but_huangse_normal.png", "#common2plist/cm_but_huangsea_normal.png"},
            L(format("chat_channel_string_%d", channel)), 20.f);
        button->size(90, 37)->pos(-MenuWidth / 2, y)->tag(channel);
        // While he is editing the line, a tap on the menu doesn't change the page.
        button->onTap({this, [this, channel] {
                           if (!_input->isEditing()) showChannelPage(channel);
                       }});
        _channels[channel] = button;
        y -= MenuStep;
    }
}

// ---- pages

void ChatModule::showChannelPage(int channel) {
    if (channel == _page) return;
    // Set before the calls below, since updateChatList() and onRead() both go by _page.
    _page = channel;
    for (auto& [number, button] : _channels)
        button->enabled(number != channel)->labelColor(number == channel ? Chosen : Color{});
    updateChatList();
    // Has an effect only on the private page, where the senders of all loaded messages are marked
    // as read.
    for (const Ref<ChatData>& message : _messages) onRead({channel, message});
    _input->showPage(channel);
}

// What he has seen here doesn't call him to his friends any more.
void ChatModule::onRead(const ChatMessageEvent& message) {
    if (_page == ENUM::CHAT_CHANNEL::PM) the<FriendManager>().setRead(message.chatData->getSenderInfo().playerId);
}

void ChatModule::updateChatList() {
    removeNewBar();
    auto messages = the<ChatManager>().getChatListByChannel(_page);
    // A copy of its own, which onMessage() lengthens and shortens without touching the manager's
    // list.
    _messages.assign(messages.begin(), messages.end());
    // The view is built once and then serves every page, because its callbacks look into _messages
    // afresh; a change of page needs only the reload.
    if (!_list) {
        float height = the<Scene>().size().height - 30 - InputHeight;
        _list = _root->add<ChatListView>(Size{ListWidth, height - 6})->pos(ListX, InputHeight / 2);
        _list->addDataSizeFunc({this, [this] { return int(_messages.size()); }});
        // The view counts from 1: its row 1 is _messages[0].
        _list->addItemInfoFunc({this, [this](int index) { return _messages[std::size_t(index - 1)]; }});
        _list->addEndEventFunc({this, [this](std::string_view end) {
                                    if (end == "bottom") removeNewBar();
                                }});
    }
    _list->reload();
}

void ChatModule::dropList() {
    if (!_list) return;
    // The view goes before the messages are cleared, as its callbacks still read them.
    std::exchange(_list, nullptr)->remove();
    _messages.clear();
}

void ChatModule::onMessage(const ChatMessageEvent& message) {
    // Page 0 gathers the messages of all channels except HELP; another page takes only its own.
    bool isHere = _page == message.channel || (_page == 0 && message.channel != ENUM::CHAT_CHANNEL::HELP);
    if (!_list || !isHere) return;
    const ChatRow& row = message.chatData->getChatUIInfo();
    bool isFirst = _messages.empty();
    _messages.push_back(message.chatData);
    // The first row and his own messages reload the whole view and skip the trimming below.
    if (isFirst || row.isSelfSend) return void(_list->reload());
    int place = _list->getBottomLocation();
    if (place == 1) _list->setNextToBottom(true);
    if (place == 2) showNewBar();
    std::int64_t oldest = _messages.front()->getChatUIInfo().time;
    // The oldest row goes if its time is the one named in removeId, or if there are too many: the
    // 6001st message pushes out the first and leaves 6000.
    if (oldest != row.removeId && _messages.size() <= MostMessages) return;
    // Taken out of _messages and out of the view together, or the row numbers of the two would no
    // longer match.
    _messages.pop_front();
    _list->dropFirst(oldest);
}

void ChatModule::showNewBar() {
    if (_newBar) return;
    // A tap runs updateChatList(), which removes this bar and loads the page again.
    _newBar = _root->add<Button>("#main2plist/liaotian_xinxitishi.png", L("chat_xin_de_xiao_xi"), 18.f)
                  ->pos(ListX, -the<Scene>().size().height / 2 + InputHeight + 45)
                  ->onTap({this, &ChatModule::updateChatList});
}

void ChatModule::removeNewBar() {
    if (_newBar) std::exchange(_newBar, nullptr)->remove();
}

// Also right after he has written to others, so that what is meant for one doesn't go to them all.
void ChatModule::onPrivate(const ChatLoadData& chat) {
    // slideOut() has already dropped the list. Stopping the actions also cancels the close that
    // waits at their end, and _page = -1 makes showChannelPage() build the list again even for the
    // same channel.
    if (std::exchange(_closing, false)) { // it was on its way out
        _root->stopActions();
        _root->run(moveXTo(SlideTime, the<Scene>().size().width));
        _page = -1;
    }
    if (!chat.playerInfo.name.empty()) the<ChatManager>().addPlayerInfo(chat.playerInfo);
    // Without a name this empties the line and leaves it addressed to nobody.
    _input->writeTo(chat.playerInfo);
    // A request for the battle's page after its button is gone is led to the page ALL instead.
    bool isOver = chat.channel == ENUM::CHAT_CHANNEL::PEAKBATTLE && !_channels.contains(chat.channel); // the battle
    showChannelPage(isOver ? int(ENUM::CHAT_CHANNEL::ALL) : chat.channel);
}

// ---- what is put into the line

void ChatModule::onSelectItem(const ItemRecord& item) { _input->onSelectItem(item); }

void ChatModule::onSelectEmoji(const SelectEmojiEvent& emoji) {
    if (emoji.where == 0) _input->onSelectEmoji(emoji.emojiId);
}

// ---- what goes on meanwhile

// The trumpet that scrolls over the screen lies over the list, with its sender.
void ChatModule::onTrumpet(bool isShown) {
    const TrumpetData* trumpet = the<ChatManager>().getCurTrumpetData();
    if (!isShown) return _pages.unload();
    // Without a current trumpet the page is left as it is.
    if (!trumpet) return;
    _pages.show("TrumpetMsgPage", _root.get(), *trumpet);
    if (BasePage* page = _pages.current()) page->pos(TrumpetX, the<Scene>().size().height / 2 - TrumpetFromTop);
}

void ChatModule::onItems(const GCItemChangeNotify&) { _input->updateTrumpetCount(); }

void ChatModule::onError(const GCError& error) {
    // The server's refusal appears as a line in the private channel; other errors are ignored
    // here.
    if (error.errorcode == NotOnline)
        the<ChatManager>().sendTipsMsg(ENUM::CHAT_CHANNEL::PM, L("chat_duifangbuzaixian"));
}

// While the hero walks by himself, he can fly there instead.
void ChatModule::onMoving(const WayTarget& target) {
    // A target without a scene means that the walk is over, so the button goes.
    if (!target.sceneId && _fly) std::exchange(_fly, nullptr)->remove();
    if (!target.sceneId || _fly || !the<FuncManager>().getFuncState(FlyFunction)) return;
    auto& world = the<WorldManager>();
    const WorldConfig* scene = world.getWorldCfg(world.getQuarnel().getWorldId());
    // No button where the scene has no row or its flyCfg is 1.
    if (!scene || scene->flyCfg == 1) return;
    _fly = _root->add<Button>("#main2plist/cm_but_feixie_normal.png")
               ->pos(-Width + 40, -the<Scene>().size().height / 2 + InputHeight + 50)
               ->onTap({this, [target] { the<TaskFindWayManager>().flyway(target); }});
}

// ---- closing

void ChatModule::onTopIcon(const TopIconEvent& event) {
    // An event without a value counts as true.
    if (event.isShow.value_or(true)) slideOut();
}

// It is as high as the screen, so it opens anew.
void ChatModule::onResized() {
    if (_closing) return;
    // Copied before the module is opened anew, because loading builds another ChatInput with an
    // empty line. The draft then goes into that one, with text, items and partner.
    ChatDraft draft = _input->draft();
    auto& modules = the<ModuleManager>();
    modules.open(_moduleName, ChatLoadData{.channel = _page}, true);
    static_cast<ChatModule&>(*modules.getModule(_moduleName))._input->resume(draft);
}

void ChatModule::slideOut() {
    // A second call during the movement does nothing. With the list dropped, onMessage() ignores
    // what arrives until the panel is closed or called back by onPrivate().
    if (std::exchange(_closing, true)) return;
    dropList();
    _root->run(sequence({moveXTo(SlideTime, the<Scene>().size().width + Beyond + 150),
                         call({this, [] { the<ModuleManager>().close(ChatLoadData::key); }})}));
}

} // namespace zk
