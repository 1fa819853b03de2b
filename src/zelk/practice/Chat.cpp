#include "protocol/Chat.h"

#include "base/PlayerText.h"
#include "practice/PracticeServer.h"
#include "protocol/Player.h"

// The chat: others talk now and then, and answer.
namespace zk {
namespace {

constexpr int System = 1, World = 2, Private = 6;
constexpr int Pause = 25, AnswerAfter = 2; // seconds

struct Talk {
    int untilNext = 8;
    int said = 0;
    int answerIn = 0; // 0 for none
    int answerOn = World;
    PlayerInfo answers{};
};

const PlayerInfo Others[] = {
    {.playerId = "practice-1", .name = "云中鹤", .career = 1, .vipLevel = 3},
    {.playerId = "practice-2", .name = "青萝", .career = 2},
    {.playerId = "practice-3", .name = "一剑霜寒", .career = 1, .vipLevel = 6},
};
constexpr const char* Lines[] = {"有人一起打副本吗？", "刚刚得了一件好装备！", "仙盟收人，天天有活动，欢迎各位道友加入",
                                 "山魈王在哪里？", "大家晚上好"};
constexpr const char* Answers[] = {"你好！", "说得对", "等我一下，马上就来", "哈哈"};

PlayerInfo infoOf(const PracticePlayer& player) {
    return {.playerId = player.role.playerId, .name = player.role.roleName, .career = player.role.career};
}

const PlayerInfo* otherOf(const PlayerId& id) {
    for (const PlayerInfo& other : Others)
        if (other.playerId == id) return &other;
    return nullptr;
}

} // namespace

ZK_ANSWER(CGChatWordReq) {
    if (request.channel <= System) return; // nobody speaks for the game
    constexpr int NotOnline = 2604;
    GCChatWordNotify word{request.channel, infoOf(player), {}, plainLine(request.message), request.itemList};
    auto& talk = player.data<Talk>();
    talk.answers = Others[talk.said % std::size(Others)];
    if (request.channel == Private) {
        PracticePlayer* partner = player.server.player(request.toPlayerId);
        const PlayerInfo* other = otherOf(request.toPlayerId);
        if (request.toPlayerId.empty() || (!partner && !other)) return player.error(NotOnline);
        word.toPlayer = partner ? infoOf(*partner) : *other;
        player.send(word);
        if (partner && partner != &player) partner->send(word);
        if (!other) return;
        talk.answers = *other;
    } else {
        for (const auto& each : player.server.players())
            if (auto one = each.lock(); one && one->inGame) one->send(word);
    }
    talk.answerIn = AnswerAfter;
    talk.answerOn = request.channel;
}

ZK_ANSWER(CGGetPlayerInfoReq) {
    if (const PlayerInfo* other = otherOf(request.playerId)) return player.send(GCGetPlayerInfoRsp{*other, 0});
    if (PracticePlayer* other = request.playerId.empty() ? nullptr : player.server.player(request.playerId))
        player.send(GCGetPlayerInfoRsp{infoOf(*other), 0});
}

ZK_ANSWER(CGChatEmojiReq) {
    if (const PlayerInfo* other = otherOf(request.toPlayerId))
        player.send(GCChatEmojiNotify{request.channel, request.emojiId, *other});
}

ZK_ON_SECOND {
    auto& talk = player.data<Talk>();
    if (talk.answerIn && --talk.answerIn == 0)
        player.send(GCChatWordNotify{
            talk.answerOn, talk.answers, infoOf(player), Answers[talk.said++ % std::size(Answers)], {}});
    if (--talk.untilNext > 0) return;
    talk.untilNext = Pause;
    player.send(
        GCChatWordNotify{World, Others[talk.said % std::size(Others)], {}, Lines[talk.said % std::size(Lines)], {}});
    ++talk.said;
}

} // namespace zk
