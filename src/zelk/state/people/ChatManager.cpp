/*
 * Takes in what players and the game say and turns it into rows, kept by channel, and into events
 * for the views. Words, emojis, voices and red packets pass through tell(), which drops blocked
 * senders and remembers the others, and then through keep(), which stamps the time, trims the list
 * and announces the row. System lines and tips enter at keep() directly, and trumpets have their
 * own list. Rows and trumpets share the times of nextTime(), which serve as their ids. Sending a
 * word adds nothing to the lists; it appears when its notification arrives.
 */
#include "state/people/ChatManager.h"

#include "base/PlayerText.h"
#include "base/Utf8.h"
#include "core/HeartBeat.h"
#include "core/Notices.h"
#include "core/Tables.h"
#include "device/VoicePlayer.h"
#include "engine/RichText.h"
#include "events/Chat.h"
#include "protocol/GameEnum.h"
#include "state/copy/CopyManager.h"
#include "state/copy/CopySceneManager.h"
#include "state/people/FriendManager.h"
#include "state/people/GangManager.h"
#include "state/people/LuckyMoneyManager.h"
#include "state/people/TeamsManager.h"
#include "state/player/RoleManager.h"
#include "state/shop/ConsignManager.h"
#include "state/world/TaskFindWayManager.h"
#include "state/world/WorldCfgManager.h"
#include "state/world/WorldManager.h"
#include "tables/Item.h"

#include <algorithm>
#include <cmath>

namespace zk {

ZK_MANAGER(ChatManager)

namespace {
// MostMessages holds for one channel, not for all together. Where the three message lists drop
// their oldest entry, the map of players is emptied whole.
constexpr std::size_t MostSysLines = 200, MostMessages = 3000, MostPlayers = 2000, MostTrumpets = 50;
constexpr std::size_t LongestShownName = 14; // characters
constexpr double Pause = 5;                  // seconds between two messages
constexpr Color NameColor = Color::rgb(0xfaf100);

// Title 0, an unknown title and one without pictures all give the same blank picture that a new
// ChatRow starts with.
std::string titlePicture(int title) {
    const ItemShowConfig* show = title ? require<ItemShowConfig>().find(title) : nullptr;
    return show && !show->movieList.empty() ? show->movieList.front() : "image/cm_null.png";
}

// Where a line has little room.
TextRun shortName(const PlayerInfo& player) {
    // Comparing the cut name with the full one shows whether anything was lost: 14 characters keep
    // the plain colon, 15 become 14 and an ellipsis. The <p> link is what chatInfoLinkto turns
    // into a request for the player's info.
    std::string name(utf8::cutCharacters(player.name, LongestShownName));
    return ChatText::word(name + (name == player.name ? "：" : "…："), NameColor, "<p>" + player.playerId);
}

// On the others only the game speaks, and trumpets have a place of their own.
bool isSpokenOn(int channel) {
    using namespace ENUM::CHAT_CHANNEL;
    constexpr int Spoken[] = {WORLD, NEAR, GUILD, TEAM, PM, CROSS, PEAKBATTLE};
    return std::ranges::count(Spoken, channel) > 0;
}

// Until the role's data is there, no message counts as the player's own.
bool isOwn(const PlayerInfo& player) {
    const auto& role = the<RoleManager>();
    return role.getHumanData() && player.playerId == role.getPlayerId();
}

// Uses the role's data without a check, so it may be called only after isOwn() has said yes, as
// tell() does.
PlayerInfo himself() {
    const PlayerRecord& role = *the<RoleManager>().getHumanData();
    return {.playerId = role.getPlayerId(),
            .name = role.getRoleName(),
            .career = role.getCareer(),
            .vipLevel = int(role.getProp(RoleProp::vipLevel)),
            .goldVip = int(role.getGoldMember()),
            .title = int(role.getCurTitle()),
            .xianyuan = int(role.getXianYuanLevel())};
}
} // namespace

void ChatManager::registerAll(bool isRegister) {
    BaseManager::registerAll(isRegister);
    registerCmd(&ChatManager::onWord, isRegister);
    registerCmd(&ChatManager::onChatEmojiNotify, isRegister);
    registerCmd(&ChatManager::onChatVoiceNotify, isRegister);
    registerCmd(&ChatManager::onTrumpet, isRegister);
    registerCmd(&ChatManager::onNotice, isRegister);
    registerCmd(&ChatManager::onRedGift, isRegister);
}

void ChatManager::clear() {
    _sysLines.clear();
    _messages.clear();
    _players.clear();
    _trumpets.clear();
    _lastTalk.reset();
    _lastSendChannel = 0;
    // _lastTime is left as it is, so times given after a clear still follow those given before it.
    _lockedUntil = _trumpetAt = _barrageAt = 0;
}

// ---- the lists

void ChatManager::addSysLine(std::string line) {
    // The line is parsed before it is moved into _sysLines, which keeps the raw text beside the
    // parsed row.
    keep({.type = ChatLayout::Game, .channel = ENUM::CHAT_CHANNEL::SYSTEM, .txtList = RichText::parse(line)});
    _sysLines.push_back(std::move(line));
    if (_sysLines.size() > MostSysLines) _sysLines.pop_front();
}

void ChatManager::sendTipsMsg(int channel, std::string_view text) {
    keep({.type = ChatLayout::Notice, .channel = channel, .txtList = {ChatText::word(std::string(text))}});
}

// Takes the clock's time, or one more than the last if the clock hasn't moved on: two rows at 1000
// get 1000 and 1001. A clock set back can't make a time repeat either.
std::int64_t ChatManager::nextTime() { return _lastTime = std::max(_lastTime + 1, the<Clock>().milliseconds()); }

void ChatManager::keep(ChatRow row) {
    row.time = nextTime();
    // Read before the row is moved into its message; the event below still needs it.
    int channel = row.channel;
    auto& list = _messages[channel];
    // A full list stays at its limit: the oldest row goes, and the new one carries its time in
    // removeId, so that a view can drop the same row without reading the list again.
    if (list.size() >= MostMessages) {
        row.removeId = list.front()->getChatUIInfo().time;
        list.pop_front();
    }
    Ref<ChatData> message = new ChatData(std::move(row));
    list.push_back(message);
    ChatMessageEvent event{channel, message};
    the<EventManager>().dispatchEvent(EventName::CHAT_MSG_LIST_UPDATE, event);
    // A tip in the private channel has no sender and so raises only the general event.
    if (channel == ENUM::CHAT_CHANNEL::PM && !message->getSenderInfo().playerId.empty())
        the<EventManager>().dispatchEvent(EventName::CHAT_MSG_LIST_UPDATE_PM, event);
}

std::vector<Ref<ChatData>> ChatManager::getChatListByChannel(int channel) const {
    if (channel != ENUM::CHAT_CHANNEL::ALL) {
        auto found = _messages.find(channel);
        if (found == _messages.end()) return {};
        return {found->second.begin(), found->second.end()};
    }
    std::vector<Ref<ChatData>> all;
    for (const auto& [number, list] : _messages)
        if (number != ENUM::CHAT_CHANNEL::HELP) all.insert(all.end(), list.begin(), list.end());
    // The lists were joined channel by channel, so they have to be sorted into one conversation.
    // Times are unique, which leaves no ties.
    std::ranges::sort(all, {}, [](const Ref<ChatData>& one) { return one->getChatUIInfo().time; });
    return all;
}

// The other side of a private message is its receiver if the player wrote it, otherwise its
// sender. Tips have neither, so they drop out for any real playerId.
std::vector<Ref<ChatData>> ChatManager::getPmList(const PlayerId& playerId) const {
    auto list = getChatListByChannel(ENUM::CHAT_CHANNEL::PM);
    std::erase_if(list, [&](const Ref<ChatData>& one) {
        return (one->getChatUIInfo().isSelfSend ? one->getToPlayerId() : one->getSenderInfo().playerId) != playerId;
    });
    return list;
}

// The pointer leads into _players and is lost when addPlayerInfo or clear() empties the map. Names
// are the keys, so of two players with one name the last to be added is found.
const PlayerInfo* ChatManager::getPlayerInfoByName(std::string_view name) const {
    auto found = _players.find(name);
    return found == _players.end() ? nullptr : &found->second;
}

void ChatManager::addPlayerInfo(const PlayerInfo& player) {
    if (_players.size() >= MostPlayers) _players.clear(); // whoever writes again is known again
    _players[player.name] = player;
}

// ---- writing

bool ChatManager::checkSendPermission(int channel) const {
    // The comma tells the player the reason and then yields false.
    if (channel == ENUM::CHAT_CHANNEL::GUILD && !the<GangManager>().isGangMember())
        return tellKey("system_packet_add_guild"), false;
    if (channel == ENUM::CHAT_CHANNEL::TEAM && !the<TeamsManager>().hasTeam()) return tellKey("chat_no_team"), false;
    return channel != ENUM::CHAT_CHANNEL::SYSTEM && !the<HeartBeat>().refuses();
}

// Membership of a gang or team isn't tested here; callers ask checkSendPermission for that. The
// message comes by value because its text is changed before it goes out.
void ChatManager::sendWordMsg(CGChatWordReq message) {
    if (the<HeartBeat>().refuses()) return;
    message.message = plainLine(message.message);
    request(message);
}

std::string ChatManager::ownPlace() const {
    auto& world = the<WorldManager>();
    if (!world.getHero()) return {};
    int sceneId = world.getQuarnel().getWorldId();
    // A scene that belongs to no known copy is named by its number.
    const CopyConfig* copy = the<CopyManager>().getCopyCfg(the<CopyManager>().getCopyId(sceneId));
    Point at = world.getHero()->getPosition();
    return ChatText::markPlace("#4e6070" + L("chat_new_wozai") + (copy ? copy->name : std::to_string(sceneId)),
                               {sceneId, {at.x, at.y}, int(the<RoleManager>().getHumanData()->getLine())});
}

bool ChatManager::isSendMsgLock() const { return secondsUntil(_lockedUntil) > 0; }
// Called at second 100, this locks until 105; at 103.5 secondsUntil gives 2.
void ChatManager::setSendMsgLocker() { _lockedUntil = the<Clock>().running() + Pause; }
void ChatManager::setSendTrumpetCd(double seconds) { _trumpetAt = the<Clock>().running() + seconds; }
void ChatManager::setSendBarrageCd(double seconds) { _barrageAt = the<Clock>().running() + seconds; }
// Rounds up, so a fifth of a second left still counts as 1 and isSendMsgLock holds until the
// moment is reached. A moment that has passed gives 0, not a negative number.
double ChatManager::secondsUntil(double moment) { return std::max(0., std::ceil(moment - the<Clock>().running())); }

// ---- hearing

void ChatManager::onWord(const GCChatWordNotify& word) {
    // The items go in twice: parse needs them for the text, and the row keeps them so that
    // showItem can find them when their link is used. The receiver's name goes beside the row,
    // which has room only for his id.
    tell({.channel = word.channel,
          .sender = word.playerInfo,
          .toPlayerId = word.toPlayer.playerId,
          .txtList = ChatText::parse(word.message, word.itemList),
          .itemList = word.itemList},
         word.toPlayer.name);
}

void ChatManager::onChatEmojiNotify(const GCChatEmojiNotify& emoji) {
    // The player's own private one names whom it went to.
    const PlayerInfo* to = isOwn(emoji.playerInfo) ? getPlayerInfoByName(emoji.playerInfo.name) : nullptr;
    // Channel 0 is taken as NEAR. If the receiver isn't among the known players, toPlayerId stays
    // empty.
    tell({.channel = emoji.channel ? emoji.channel : int(ENUM::CHAT_CHANNEL::NEAR),
          .sender = emoji.playerInfo,
          .toPlayerId = to ? to->playerId : PlayerId(),
          .txtList = {ChatText::emoji(emoji.emojiId)}},
         emoji.playerInfo.name);
}

void ChatManager::onChatVoiceNotify(const GCChatVoiceNotify& voice) {
    // The notification gives only the receiver's id, while _players is keyed by name, so the whole
    // map is searched. For an unknown receiver the name stays empty.
    std::string to;
    for (const auto& [name, player] : _players)
        if (player.playerId == voice.toPlayerId) to = name;
    tell({.channel = voice.channel,
          .sender = voice.playerInfo,
          .toPlayerId = voice.toPlayerId,
          .txtList = ChatText::voice(voice.voiceId, voice.voiceLength)},
         to);
}

// A line in the list, on the main screen and in the barrage.
void ChatManager::tell(ChatRow row, const std::string& toName) {
    if (!isSpokenOn(row.channel)) return;
    bool own = row.isSelfSend = isOwn(row.sender), isPrivate = row.channel == ENUM::CHAT_CHANNEL::PM;
    // Tested before anything is stored, so a blocked player is neither remembered nor made the
    // last one talked to.
    if (!own && the<FriendManager>().isBlackFriendList(row.sender.playerId)) return;
    if (!own) addPlayerInfo(row.sender);
    // What is remembered is the other side of the talk: the receiver of the player's own message,
    // the sender of any other.
    if (isPrivate)
        _lastTalk =
            ChatLoadData{.channel = row.channel,
                         .playerInfo = own ? PlayerInfo{.playerId = row.toPlayerId, .name = toName} : row.sender};
    if (own) row.sender = himself();
    // Has to come after himself(), which would put the player's own name back.
    if (own && isPrivate) row.sender.name = L("chat_to_player", toName);
    // A red packet keeps its layout whoever sent it; for the rest the side depends on the writer.
    if (row.type != ChatLayout::RedPacket) row.type = own ? ChatLayout::Own : ChatLayout::Other;
    row.title = titlePicture(row.sender.title);

    // The line and the barrage are both built before keep(), as the row is moved away there. Their
    // events follow it, so the message is already in its list when they arrive.
    ChatLineEvent line;
    line.info.push_back(
        ChatText::word("[" + L(format("chat_channel_string_%d", row.channel)) + "]", ChatText::colorOf(row.channel)));
    line.info.push_back(shortName(row.sender));
    line.info.insert(line.info.end(), row.txtList.begin(), row.txtList.end());
    ChatBarrageEvent flying{row.channel, row.txtList, row.sender};
    keep(std::move(row));
    the<EventManager>().dispatchEvent(EventName::CHAT_ADD_TO_LIST, line);
    the<EventManager>().dispatchEvent(EventName::CHAT_SHOW_BARRAGE, flying);
}

// Whatever isn't meant for the guild goes to the world channel. The <r> link carries the packet's
// id, which chatInfoLinkto hands to openPacket.
void ChatManager::onRedGift(const GCRedGiftNotify& gift) {
    bool isGuild = gift.redGift.openType == RedGiftKind::Guild;
    std::string wishes = plainLine(gift.redGift.detail);
    tell({.type = ChatLayout::RedPacket,
          .channel = isGuild ? ENUM::CHAT_CHANNEL::GUILD : ENUM::CHAT_CHANNEL::WORLD,
          .sender = gift.playerInfo,
          .iconUrl = isGuild ? "image/hongbao_hongbao5.png" : "image/hongbao_hongbao4.png",
          .txtList = {ChatText::word(wishes + " "), ChatText::word(L("chat_open_packet"), ChatText::Link,
                                                                   "<r>" + std::to_string(gift.redGift.redBagId))}},
         {});
}

void ChatManager::onNotice(const GCPHPMsgNotify& notice) {
    NoticeEvent event{RichText::parse(notice.message)};
    // With id 0 phpInfo stays unset, and the notice carries no data for repeating it.
    if (notice.id) event.phpInfo = NoticeEvent::Repeat{notice.id, notice.time, notice.endTime};
    the<EventManager>().dispatchEvent(EventName::Chat_Show_Notice, event);
    addSysLine(notice.message);
}

// ---- trumpets

void ChatManager::onTrumpet(const GCTrumpetNotify& trumpet) {
    // Trumpets don't pass through tell(), so blocked players have to be sorted out here as well.
    if (!isOwn(trumpet.playerInfo) && the<FriendManager>().isBlackFriendList(trumpet.playerInfo.playerId)) return;
    std::string text = plainLine(trumpet.message);
    _trumpets.push_back({nextTime(), trumpet.playerInfo, text, titlePicture(trumpet.playerInfo.title)});
    if (_trumpets.size() > MostTrumpets) _trumpets.pop_front();
    addPlayerInfo(trumpet.playerInfo);
    // back() is still the new trumpet: a full list loses its first entry, at the other end.
    TrumpetEvent event{_trumpets.back().time, {shortName(trumpet.playerInfo), ChatText::word(text, ChatText::Light)}};
    the<EventManager>().dispatchEvent(EventName::SHOW_TRUMPET_MESSAGE, event);
}

// _shownTrumpet holds a time, not a position, so it stays right when older trumpets go. Once the
// shown one itself has gone, the answer is nullptr.
const TrumpetData* ChatManager::getCurTrumpetData() const {
    auto found = std::ranges::find(_trumpets, _shownTrumpet, &TrumpetData::time);
    return found == _trumpets.end() ? nullptr : &*found;
}

void ChatManager::removeTrumpetData(std::int64_t time) {
    std::erase_if(_trumpets, [time](const TrumpetData& one) { return one.time == time; });
}

// ---- links

void ChatManager::chatInfoLinkto(std::string_view target) {
    // substr throws if it starts past the end, so the start is held to the length: "<p>12" leaves
    // "12", and "ab" leaves nothing and matches no mark.
    std::string_view rest = target.substr(std::min<std::size_t>(3, target.size()));
    if (target.starts_with("<p>")) request(CGGetPlayerInfoReq{.playerId = PlayerId(rest)});
    else if (target.starts_with("<f>")) goTo(ChatText::readPlace(rest));
    else if (target.starts_with("<i>")) showItem(rest);
    else if (target.starts_with("<a>")) the<ConsignManager>().checkAdvert(rest);
    else if (target.starts_with("<v>")) the<VoicePlayer>().play(std::string(rest));
    else if (target.starts_with("<r>")) the<LuckyMoneyManager>().openPacket(rest);
}

// As it was when it was last shown.
void ChatManager::showItem(std::string_view id) const {
    // The list is sorted by time, so walking it backwards meets the newest copy of the item first.
    // If its message has been trimmed from the list, nothing is shown.
    auto all = getChatListByChannel(ENUM::CHAT_CHANNEL::ALL);
    for (auto message = all.rbegin(); message != all.rend(); ++message)
        for (const ItemRecord& item : (*message)->getChatUIInfo().itemList)
            if (std::to_string(item.sId) == id) return the<EventManager>().dispatchEvent(EventName::SHOW_ITEM, item);
}

// Somebody else has written this, so the hero walks at most: he doesn't fight, spend or enter anything unasked.
void ChatManager::goTo(const ChatText::Place& place) {
    // A link to a scene that isn't in the table does nothing.
    const WorldConfig* scene = the<WorldCfgManager>().getWorldCfg(place.sceneId);
    if (!scene) return;
    int here = the<WorldManager>().getQuarnel().getWorldId();
    // Everything is captured by value, since the answer to the question below may come after this
    // call has returned and its place is gone.
    auto go = [place, here, name = scene->sceneName] {
        if (place.sceneId != here && the<CopyManager>().getCopyId(place.sceneId))
            return void(the<CopySceneManager>().checkAndEnterScene({.worldId = place.sceneId}));
        the<TaskFindWayManager>().findWay(FindWayEvent{.worldId = place.sceneId, .worldPt = place.pos});
        tellKey("chat_on_the_way", name); // a window may hide that he walks
    };
    // The player is asked only if the place is in another scene and no gateway leads towards it.
    if (place.sceneId == here || nextGateway(here, place.sceneId)) return go();
    askPlayer("chat_go_there", L("chat_go_there", scene->sceneName), {this, [go](AlertMode answer) {
                                                                          if (answer == AlertMode::YES) go();
                                                                      }});
}

} // namespace zk
