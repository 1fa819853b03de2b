#include "state/people/ChatManager.h"

#include "base/PlayerText.h"
#include "core/Notices.h"
#include "engine/RichText.h"
#include "events/Chat.h"
#include "protocol/GameEnum.h"
#include "state/copy/CopyManager.h"
#include "state/copy/CopySceneManager.h"
#include "state/people/ChatText.h"
#include "state/player/RoleManager.h"
#include "state/world/TaskFindWayManager.h"
#include "state/world/WorldCfgManager.h"
#include "state/world/WorldManager.h"

namespace zk {

ZK_MANAGER(ChatManager)

namespace {
constexpr std::size_t MostLines = 200;
constexpr double Pause = 5; // seconds between two messages
constexpr Color NameColor = Color::rgb(0xfaf100);

Color colorOf(int channel) {
    switch (channel) {
    case ENUM::CHAT_CHANNEL::SYSTEM: return Color::rgb(0xf5a408);
    case ENUM::CHAT_CHANNEL::GUILD: return Color::rgb(0x15e83d);
    case ENUM::CHAT_CHANNEL::TEAM: return Color::rgb(0x5cc8ff);
    case ENUM::CHAT_CHANNEL::PM: return Color::rgb(0xff8ad8);
    default: return Color::rgb(0x7df130);
    }
}
} // namespace

void ChatManager::registerAll(bool isRegister) {
    BaseManager::registerAll(isRegister);
    registerCmd(&ChatManager::onWord, isRegister);
    registerCmd(&ChatManager::onChatEmojiNotify, isRegister);
}

void ChatManager::clear() {
    _sysLines.clear();
    _messages.clear();
    _players.clear();
    _unread.reset();
    _lastSendChannel = 0;
    _lockedUntil = 0;
}

void ChatManager::addSysLine(std::string line) {
    keep({.channel = ENUM::CHAT_CHANNEL::SYSTEM, .txtList = RichText::parse(line)});
    _sysLines.push_back(std::move(line));
    if (_sysLines.size() > MostLines) _sysLines.pop_front();
}

void ChatManager::sendTipsMsg(int channel, std::string_view text) {
    keep({.channel = channel, .txtList = {ChatText::word(std::string(text))}});
}

void ChatManager::keep(ChatRow row) {
    row.time = _lastTime = std::max(_lastTime + 1, the<Clock>().milliseconds());
    int channel = row.channel;
    _messages.push_back(new ChatData(std::move(row)));
    if (_messages.size() > MostLines) _messages.pop_front();
    the<EventManager>().dispatchEvent(EventName::CHAT_MSG_LIST_UPDATE, ChatMessageEvent{channel, _messages.back()});
}

std::vector<Ref<ChatData>> ChatManager::getChatListByChannel(int channel) const {
    std::vector<Ref<ChatData>> list;
    for (const Ref<ChatData>& one : _messages)
        if (channel == 0 || one->getChatUIInfo().channel == channel) list.push_back(one);
    return list;
}

const PlayerInfo* ChatManager::getPlayerInfoByName(std::string_view name) const {
    auto found = _players.find(name);
    return found == _players.end() ? nullptr : &found->second;
}

void ChatManager::sendWordMsg(CGChatWordReq message) {
    message.message = plainLine(message.message);
    request(message);
}

bool ChatManager::isSendMsgLock() const { return the<Clock>().running() < _lockedUntil; }
void ChatManager::setSendMsgLocker() { _lockedUntil = the<Clock>().running() + Pause; }

void ChatManager::onWord(const GCChatWordNotify& word) {
    if (word.channel == ENUM::CHAT_CHANNEL::SYSTEM) return; // there nobody speaks but the game
    if (word.channel == ENUM::CHAT_CHANNEL::PM && word.playerInfo.playerId != the<RoleManager>().getPlayerId())
        _unread = ChatLoadData{.channel = word.channel, .playerInfo = word.playerInfo};
    tell(word.channel, word.playerInfo, word.toPlayer.name, ChatText::parse(word.message, word.itemList));
}

void ChatManager::onChatEmojiNotify(const GCChatEmojiNotify& emoji) {
    // The player's own private one names whom it went to.
    int channel = emoji.channel ? emoji.channel : ENUM::CHAT_CHANNEL::NEAR;
    tell(channel, emoji.playerInfo, emoji.playerInfo.name, ChatText::parse(format("<e>%d</e>", emoji.emojiId)));
}

// The main screen shows it: channel, who, what.
void ChatManager::tell(int channel, const PlayerInfo& from, const std::string& to, std::vector<TextRun> text) {
    if (channel == ENUM::CHAT_CHANNEL::HELP) return; // trumpets have a place of their own
    const auto& role = the<RoleManager>();
    bool isOwn = role.getHumanData() && from.playerId == role.getPlayerId();
    std::string name = !isOwn                              ? from.name
                       : channel == ENUM::CHAT_CHANNEL::PM ? L("chat_to_player", to)
                                                           : role.getHumanData()->getRoleName();
    if (!isOwn) addPlayerInfo(from);
    PlayerInfo sender = from;
    sender.name = name;
    keep({.channel = channel, .isSelfSend = isOwn, .sender = sender, .txtList = text});
    ChatLineEvent line;
    line.info.push_back(ChatText::word("[" + L(format("chat_channel_string_%d", channel)) + "]", colorOf(channel)));
    line.info.push_back(ChatText::word(name + "：", NameColor, "<p>" + from.playerId));
    std::ranges::move(text, std::back_inserter(line.info));
    the<EventManager>().dispatchEvent(EventName::CHAT_ADD_TO_LIST, line);
}

void ChatManager::chatInfoLinkto(std::string_view target) {
    if (target.starts_with("<p>")) request(CGGetPlayerInfoReq{.playerId = PlayerId(target.substr(3))});
    if (target.starts_with("<f>")) goTo(ChatText::readPlace(target.substr(3)));
}

// Somebody else has written this, so the hero walks at most: he doesn't fight, spend or enter anything unasked.
void ChatManager::goTo(const ChatText::Place& place) {
    const WorldConfig* scene = the<WorldCfgManager>().getWorldCfg(place.sceneId);
    if (!scene) return;
    auto go = [place] {
        if (the<CopyManager>().getCopyId(place.sceneId))
            the<CopySceneManager>().checkAndEnterScene({.worldId = place.sceneId});
        else the<TaskFindWayManager>().findWay(FindWayEvent{.worldId = place.sceneId, .worldPt = place.pos});
    };
    int here = the<WorldManager>().getQuarnel().getWorldId();
    if (place.sceneId == here || nextGateway(here, place.sceneId)) return go();
    askPlayer("chat_go_there", L("chat_go_there", scene->sceneName), {this, [go](AlertMode answer) {
                                                                          if (answer == AlertMode::YES) go();
                                                                      }});
}

} // namespace zk
