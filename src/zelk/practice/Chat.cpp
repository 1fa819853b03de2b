/*
 * Passes chat between players and fills it with talk of its own. A written line goes through say,
 * which finds its hearers or keeps it for somebody who is away; after that the handler may choose
 * an answerer, whose reply the second hook sends a little later. The same hook counts down to the
 * lines, trumpets and notices that each player gets by himself. Voice messages are only announced,
 * and their data is kept for a while in a store that the players share, until a client asks for it
 * by id.
 */
#include "protocol/Chat.h"

#include "base/Clock.h"
#include "base/PlayerText.h"
#include "base/Utf8.h"
#include "core/Date.h"
#include "core/Tables.h"
#include "practice/Acquaintance.h"
#include "practice/Company.h"
#include "practice/Friends.h"
#include "practice/Guild.h"
#include "practice/People.h"
#include "practice/World.h"
#include "protocol/GameEnum.h"
#include "protocol/Growth.h"
#include "protocol/Player.h"
#include "protocol/Team.h"
#include "tables/Chat.h"

#include <algorithm>
#include <limits>
#include <tuple>

// The chat: others talk now and then, and answer.
namespace zk {
namespace {

using namespace ENUM::CHAT_CHANNEL;
constexpr int ShortestPause = 40, LongestPause = 80, AnswerAfter = 2; // seconds
// The trumpet comes again and again, the notice once: its counter isn't set anew after it has
// reached 0.
constexpr int FirstTrumpet = 50, TrumpetEvery = 240, FirstNotice = 90;
constexpr int NotOnline = 2604, TooLittleGold = 3, TooLow = 6, ReadsItLater = 125009, IsLeftAlone = 125010;
constexpr int TrumpetPrice = 10;
constexpr std::size_t MostVoices = 30, MostMissed = 50;

// Kept for each player, so everybody has his own pace of talk. The counters go down by one on each
// call of the second hook.
struct Talk {
    int untilNext = 8;
    // Also chooses who speaks next, by its remainder, so the practice people take turns.
    int said = 0;
    int answerIn = 0; // 0 for none
    int answerOn = WORLD;
    PlayerInfo answers{};
    int untilTrumpet = FirstTrumpet, untilNotice = FirstNotice;
    std::map<std::int64_t, double> heard{}; // when he last heard a line
};

// Everybody on the server hears the same.
struct Voices {
    // Oldest first, so that the oldest can be dropped when there are more than MostVoices. The ids
    // go on counting after that and aren't used again.
    std::deque<std::pair<std::string, ChatVoice>> kept;
    int lastId = 0;
};

// What was written to him while he was away.
struct MissedWords {
    std::vector<GCChatWordNotify> words{};
    ZK_FIELDS(words)
};

// Whether he wants no private messages. His client tells it anew each time that he comes.
struct Privacy {
    bool refuses = false;
};

bool fits(const PracticePlayer& player, const GossipConfig& line) {
    int level = player.role.level, hour = Date().getHour();
    // From is included and to is not. A span may go past midnight: from 22 to 6 fits at 23 and at
    // 3, but not at 6. Equal hours mean the whole day.
    bool isHour = line.from < line.to ? hour >= line.from && hour < line.to
                                      : line.from == line.to || hour >= line.from || hour < line.to;
    // A below of 0 sets no upper level, and an actId of 0 ties the line to no activity.
    return level >= line.level && (!line.below || level < line.below) && isHour &&
           (!line.actId || practiceActTime(line.actId) > 0);
}

// What fits the moment and he hasn't heard for the longest time; of what is new to him that first which goes on now.
std::string gossip(PracticePlayer& player, GossipConfig::Kind kind) {
    auto& heard = player.data<Talk>().heard;
    // The smallest rank wins, compared from left to right: time last heard, then whether it
    // belongs to an activity, then chance. The start value is higher than any real time, so the
    // first line that fits replaces it.
    std::tuple<double, bool, int> best{std::numeric_limits<double>::max(), false, 0};
    std::int64_t chosen = 0;
    for (const auto& [id, line] : require<GossipConfig>()) {
        if (line.kind != kind || !fits(player, line)) continue;
        auto last = heard.find(id.number);
        // A line that he hasn't heard counts as heard at 0 and so comes before all the others.
        // Among those the ones with an actId go first, because false sorts before true; the random
        // number settles the rest.
        std::tuple rank{last == heard.end() ? 0 : last->second, !line.actId, randomInt(0, 9999)};
        if (rank < best) best = rank, chosen = id.number;
    }
    // Puts the line at the end of the queue, so the others that fit come before it is repeated. If
    // nothing fits, chosen is still 0 and the row looked up is 0.
    heard[chosen] = the<Clock>().now();
    return rowOrNone<GossipConfig>(chosen).text;
}

// He can show only what he has, and as it is.
std::vector<ItemRecord> ownItems(PracticePlayer& player, const std::vector<ItemRecord>& shown) {
    std::vector<ItemRecord> list;
    // Only the sId is taken from the request; what goes into the list is the record that the
    // server holds. The list can't grow longer than what was asked for.
    auto addFrom = [&](const std::map<int, ItemRecord>& items) {
        for (const auto& [pos, item] : items)
            for (const ItemRecord& one : shown)
                if (one.sId == item.sId && list.size() < shown.size()) list.push_back(item);
    };
    for (const auto& [bag, items] : player.items) addFrom(items);
    // Pieces worn in the growth systems aren't in a bag and have to be looked up separately.
    for (const GrowthData& system : player.data<GCGrowthSystemRsp>().growthDataList) addFrom(system.equipMap);
    return list;
}

bool isSpokenOn(int channel) { return channel > SYSTEM && channel != HELP; } // there only the game speaks

bool hears(PracticePlayer& speaker, PracticePlayer& other, int channel) {
    if (channel == GUILD) return isSameGuild(speaker, other);
    if (channel == WORLD || channel == CROSS) return true;
    // Goes by the speaker's own list of members, not by that of the hearer.
    if (channel == TEAM)
        return std::ranges::count(speaker.data<TeamData>().memberList, other.role.playerId, &TeamMember::playerId) > 0;
    // All remaining channels reach only those in the same scene, and the speaker himself in any
    // case.
    return &speaker == &other || speaker.shares<PracticeScene>(other);
}

bool isRefused(PracticePlayer& player, int channel, const PlayerId& to) {
    if (channel == PM && practiceIsShutOut(player, to)) return true;
    // Only a partner who is online can refuse, as his setting lasts no longer than his visit.
    // Writing to oneself isn't refused by it.
    PracticePlayer* partner = channel != PM || to.empty() ? nullptr : player.server.player(to);
    if (!partner || partner == &player || !partner->data<Privacy>().refuses) return false;
    player.error(IsLeftAlone);
    return true;
}

// Who write to each other stand among each other's contacts.
void meet(PracticePlayer& player, const PlayerId& to) {
    practiceContact(player, to);
    // A partner who is away isn't reached here; he gets the contact when he enters and his missed
    // words are handed to him.
    if (PracticePlayer* partner = to.empty() ? nullptr : player.server.player(to))
        practiceContact(*partner, player.role.playerId);
}

// Hands it to those who hear the channel; false when there is nobody to hear a private message. Who is away finds it
// when he comes.
bool say(PracticePlayer& player, int channel, const PlayerId& to, const GCChatWordNotify& message) {
    if (!isSpokenOn(channel) || isRefused(player, channel, to)) return false;
    if (channel != PM) {
        practiceEach(
            player.server, [&](PracticePlayer& other) { return hears(player, other, channel); },
            [&](PracticePlayer& other) { other.send(message); });
        return true;
    }
    PracticePlayer* partner = to.empty() ? nullptr : player.server.player(to);
    // At most one of partner and away is set. If neither is, the receiver can still be one of the
    // practice people, who gets no copy but may answer.
    PracticeRole* away = partner || to.empty() ? nullptr : player.server.roleOf(to);
    if (!partner && !away && !practiceOther(to)) return player.error(NotOnline), false;
    meet(player, to);
    player.send(message);
    // The writer has just had his copy, so one who writes to himself doesn't get it twice.
    if (partner && partner != &player) partner->send(message);
    if (!away) return true;
    auto& missed = away->data<MissedWords>().words;
    missed.push_back(message);
    // Only the newest 50 are kept; the one that makes 51 pushes out the oldest.
    if (missed.size() > MostMissed) missed.erase(missed.begin());
    // Sent through the error channel, but the message has been taken, and so the result is still
    // true.
    player.error(ReadsItLater);
    return true;
}

// Who answers on a channel: in a team or a guild one of its members, who may all be players.
std::optional<PlayerInfo> answererOn(PracticePlayer& player, int channel) {
    // Takes the first member who isn't online as a player here, so nobody gets words put into his
    // mouth while he plays.
    if (channel == TEAM)
        for (const TeamMember& member : player.data<TeamData>().memberList)
            if (member.playerId != player.role.playerId && !player.server.player(member.playerId))
                return PlayerInfo{.playerId = member.playerId, .name = member.name, .career = member.career};
    if (PracticeGuild* guild = channel == GUILD ? practiceGuild(player) : nullptr)
        for (const auto& [id, member] : guild->record().memberList)
            if (const PlayerInfo* other = member.lastTime == 0 ? practiceOther(id) : nullptr) return *other;
    // A team or guild of players only has nobody to answer, and no stranger may step in for them.
    if (channel == TEAM || channel == GUILD) return {};
    return practiceOthers()[std::size_t(player.data<Talk>().said) % practiceOthers().size()];
}

} // namespace

PlayerInfo practiceInfo(const PracticeRole& player) {
    auto of = [&player](int key) { return int(practiceProp(player.role, key)); };
    return {.playerId = player.role.playerId,
            .name = player.role.roleName,
            .career = player.role.career,
            .vipLevel = of(RoleProp::vipLevel),
            .goldVip = of(RoleProp::goldMember),
            .title = of(RoleProp::curTitle),
            .xianyuan = of(RoleProp::xianYuanLevel)};
}

// Built once and kept for good, so pointers to its members, as practiceOther hands them out, stay
// valid.
const std::vector<PlayerInfo>& practiceOthers() {
    static const std::vector<PlayerInfo> others{
        {.playerId = "practice-1", .name = "云中鹤", .career = 1, .vipLevel = 3},
        {.playerId = "practice-2", .name = "青萝", .career = 2},
        {.playerId = "practice-3", .name = "一剑霜寒", .career = 1, .vipLevel = 6, .xianyuan = 13}};
    return others;
}

const PlayerInfo* practiceOther(const PlayerId& id) {
    auto found = std::ranges::find(practiceOthers(), id, &PlayerInfo::playerId);
    if (found != practiceOthers().end()) return &*found;
    // The map keeps what the returned pointers point to; its nodes don't move when others are
    // added. Asking for the same person again writes the record anew in the same place.
    static std::map<PlayerId, PlayerInfo> people; // who have been spoken to
    int number = practicePersonNumber(id);
    if (!number) return nullptr;
    RoleRecord role = practicePerson(number);
    return &(people[id] = {id, role.roleName, role.career, practicePersonVip(number)});
}

// Only the first value counts, and 1 means that he refuses; with an empty list he can be written
// to.
ZK_ANSWER(CGSystemSettingsReq) { player.data<Privacy>().refuses = !request.data.empty() && request.data.front() == 1; }

ZK_ANSWER(CGChatWordReq) {
    GCChatWordNotify word{
        request.channel, practiceInfo(player), {}, plainLine(request.message), ownItems(player, request.itemList)};
    const PlayerInfo* other = practiceOther(request.toPlayerId);
    PracticeRole* partner = request.toPlayerId.empty() ? nullptr : player.server.roleOf(request.toPlayerId);
    // A role of this server comes before the practice people, and an unknown id leaves the
    // receiver empty, for say to turn down.
    if (request.channel == PM) word.toPlayer = partner ? practiceInfo(*partner) : other ? *other : PlayerInfo{};
    if (!say(player, request.channel, request.toPlayerId, word)) return;
    // Whoever was addressed answers himself. A private message to a real player gets no made-up
    // answer, and on other channels answererOn chooses.
    auto answerer = other ? *other : request.channel == PM ? std::nullopt : answererOn(player, request.channel);
    if (!answerer) return;
    auto& talk = player.data<Talk>();
    // There is room for one answer: if he writes again before it has come, the new one takes its
    // place and the waiting starts over.
    talk.answers = *answerer;
    talk.answerIn = AnswerAfter;
    talk.answerOn = request.channel;
}

ZK_ANSWER(CGGetPlayerInfoReq) {
    auto friends = practiceFriends(player);
    GCGetPlayerInfoRsp answer{.isFriend = int(std::ranges::count(friends, request.playerId))};
    if (const PlayerInfo* other = practiceOther(request.playerId)) answer.playerInfo = *other;
    else if (const PracticeRole* role = player.server.roleOf(request.playerId)) answer.playerInfo = practiceInfo(*role);
    // An id that nobody has gets no reply at all.
    if (!answer.playerInfo.playerId.empty()) player.send(answer);
}

// His own emojis and voice messages his client shows by itself.
ZK_ANSWER(CGChatEmojiReq) {
    if (!isSpokenOn(request.channel) || isRefused(player, request.channel, request.toPlayerId)) return;
    GCChatEmojiNotify emoji{request.channel, request.emojiId, practiceInfo(player)};
    // One of the practice people just returns the same emoji, and nobody else sees it.
    if (const PlayerInfo* other = practiceOther(request.toPlayerId))
        return player.send(GCChatEmojiNotify{request.channel, request.emojiId, *other});
    practiceEach(
        player.server,
        [&](PracticePlayer& other) {
            return &other != &player && (request.channel == PM ? other.role.playerId == request.toPlayerId
                                                               : other.shares<PracticeScene>(player));
        },
        [&](PracticePlayer& other) { other.send(emoji); });
}

ZK_ANSWER(CGChatVoiceReq) {
    // Too long a message is dropped without an error; the limit is 480000 bytes.
    if (!isSpokenOn(request.channel) || request.voiceMessage.data.size() > 60 * 8000) return;
    if (isRefused(player, request.channel, request.toPlayerId)) return;
    auto& voices = player.data<Voices>();
    std::string id = "voice_" + std::to_string(++voices.lastId);
    GCChatVoiceNotify voice{request.channel, request.toPlayerId, id, request.voiceMessage.length, practiceInfo(player)};
    // A voice message isn't kept for somebody who is away, unlike a written one. To one of the
    // practice people it goes without an error, but also without an answer.
    if (request.channel == PM && !player.server.player(request.toPlayerId)) {
        if (request.toPlayerId.empty() || !practiceOther(request.toPlayerId)) player.error(NotOnline);
        return;
    }
    if (request.channel == PM) meet(player, request.toPlayerId);
    // Stored before the others are told its id, since they ask for the data with it.
    voices.kept.emplace_back(id, request.voiceMessage);
    if (voices.kept.size() > MostVoices) voices.kept.pop_front();
    practiceEach(
        player.server,
        [&](PracticePlayer& other) {
            return &other != &player && (request.channel == PM ? other.role.playerId == request.toPlayerId
                                                               : hears(player, other, request.channel));
        },
        [&](PracticePlayer& other) { other.send(voice); });
}

ZK_ANSWER(CGChatVoiceDataReq) {
    // If the voice has been pushed out by newer ones, or the id is unknown, the answer goes out
    // with an empty message.
    GCChatVoiceDataRsp answer{request.voiceId, {}};
    for (const auto& [id, voice] : player.data<Voices>().kept)
        if (id == request.voiceId) answer.voiceMessage = voice;
    player.send(answer);
}

// Without a trumpet one is bought for him.
ZK_ANSWER(CGTrumpetReq) {
    namespace Trumpet = ENUM::CHAT_DEFINE;
    std::string text(utf8::cutCharacters(plainLine(request.message), Trumpet::TRUMPET_MAX_FONT));
    if (player.role.level < Trumpet::SEND_TRUMPET_LEVEL) return player.error(TooLow);
    // Level and text are checked before anything is taken, so a refused or blank message costs
    // neither a trumpet nor gold.
    if (utf8::isBlank(text)) return;
    if (!player.takeItem(Trumpet::TRUMPET_ITEM_ID, 1) && !player.pay(RoleProp::gold, TrumpetPrice))
        return player.error(TooLittleGold);
    practiceTellAll(player.server, GCTrumpetNotify{practiceInfo(player), text});
}

// What a watcher of the championship writes; the others write, too.
ZK_ANSWER(CGSubtitleReq) {
    std::string text(utf8::cutCharacters(plainLine(request.message), 30));
    if (utf8::isBlank(text)) return;
    practiceTellAll(player.server, GCSubtitleNotify{text, player.role.playerId});
    const char* cheers[] = {"说得好！", "精彩，精彩！", "哈哈，我也这么想"};
    // There are as many cheers as people, so each of them says a different one, and only the
    // writer sees them.
    for (int i = 0; const PlayerInfo& other : practiceOthers())
        player.send(GCSubtitleNotify{cheers[i++ % std::size(cheers)], other.playerId});
}

ZK_NEW_ROLE { player.addItem(ENUM::CHAT_DEFINE::TRUMPET_ITEM_ID, 5); }

// His Voices are joined with those of the players who are here, so ids and stored messages are
// common to all. The missed words are moved out of his record while they are sent, and so they
// come only once.
ZK_ON_ENTER {
    player.data<Privacy>() = {};
    practiceEach(
        player.server, [&](PracticePlayer& other) { return &other != &player; },
        [&](PracticePlayer& other) { player.share<Voices>(other); });
    for (const GCChatWordNotify& word : std::exchange(player.data<MissedWords>().words, {})) {
        practiceContact(player, word.playerInfo.playerId);
        player.send(word);
    }
}

// Each part counts for itself, so an answer, a trumpet and a line can fall on the same second. The
// talk on the world channel stands last because its early return ends the hook.
ZK_ON_SECOND {
    auto& talk = player.data<Talk>();
    auto somebody = [&talk] { return practiceOthers()[std::size_t(talk.said) % practiceOthers().size()]; };
    if (talk.answerIn && --talk.answerIn == 0) {
        // Goes to this player alone, even on a channel that others hear too.
        player.send(GCChatWordNotify{
            talk.answerOn, talk.answers, practiceInfo(player), gossip(player, GossipConfig::Answer), {}});
        ++talk.said;
    }
    if (--talk.untilTrumpet == 0) {
        talk.untilTrumpet = TrumpetEvery;
        player.send(GCTrumpetNotify{somebody(), gossip(player, GossipConfig::Trumpet)});
    }
    if (--talk.untilNotice == 0)
        player.send(GCPHPMsgNotify{.message = "#f1c32a各位道友，#7df130山魈王#f1c32a已在落霞原出没，速去降服！"});
    if (--talk.untilNext > 0) return;
    talk.untilNext = randomInt(ShortestPause, LongestPause);
    player.send(GCChatWordNotify{WORLD, somebody(), {}, gossip(player, GossipConfig::World), {}});
    ++talk.said;
}

} // namespace zk
