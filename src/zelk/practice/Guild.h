#pragma once
#include "practice/Company.h"
#include "practice/PracticeServer.h"
#include "protocol/Guild.h"
#include "protocol/GuildWarehouse.h"

// The guilds of the practice game. Players share them with people who play by themselves.
namespace zk {

enum GuildError : int {
    NoRight = 116001,
    GuildFull,
    PostFull,
    HasGuild,
    GuildNameTaken,
    WarehouseFull,
    TooLittleTribute,
    LeaderStays,
    NoSuchGuild,
    NoSuchMember,
    OwnGuild,
    TooLittleMerit,
    NoActivity,
    BossCalled
};

struct PracticeGuild {
    GangId id{};
    GCGangInfoRsp info{}; // as all members see it
    std::vector<GangApplicant> applicants{};
    std::map<int, ItemRecord> warehouse{}; // by place
    std::vector<GuildWarehouseMove> moves{};
    GuildWarehouseRule rule{};
    std::map<std::int64_t, GuildWarehouseCleaning> cleanings{};
    std::int64_t day = 0; // to which what counts by the day belongs
    ZK_FIELDS(id, info, applicants, warehouse, moves, rule, cleanings, day)

    GangRecord& record() { return info.gangData; }
    GangMember* member(const PlayerId& playerId); // nothing for others
};

// What a player has of his own in the guild.
struct PracticeMembership {
    std::int64_t day = 0;
    int donated = 0; // tokens of that day
    int claimed = 0; // 1: its wage
    std::map<int, int> skills{};
    std::map<GangId, int> applied{}; // where he waits for an answer; seconds until guilds without players give theirs
    int untilInvited = 0;
    ZK_FIELDS(day, donated, claimed, skills, applied, untilInvited)
};

std::map<GangId, PracticeGuild>& practiceGuilds(PracticeServer& server);
PracticeGuild* practiceGuild(PracticePlayer& player);                            // his own; nothing without one
std::string practiceGuildName(PracticeServer& server, const PlayerId& playerId); // "" for who has none
PracticeMembership& practiceMembership(PracticePlayer& player);
// His post allows it, or he is told that it doesn't. Nothing for who has no guild or too low a post.
PracticeGuild* practiceGuildAs(PracticePlayer& player, GangPost least);

// Tells all members who are in the game.
template <class Message>
void practiceTellGuild(PracticeServer& server, const PracticeGuild& guild, const Message& message) {
    practiceEach(
        server, [&](PracticePlayer& one) { return practiceGuild(one) == &guild; },
        [&](PracticePlayer& one) { one.send(message); });
}
void practiceTellMember(PracticeServer& server, PracticeGuild& guild, const GangMember& member); // as he is now
void practiceTellWarehouse(PracticePlayer& player, PracticeGuild& guild);                        // all of it
void practiceContribute(PracticePlayer& player, std::int64_t count); // all members see it; nothing without a guild
// What the guild's fights bring him. Members of a greater guild gain more merit and contribution.
void practiceGiveMember(PracticePlayer& player, const std::vector<Reward>& rewards);
void practiceRenameGuild(PracticePlayer& player, const std::string& name);

} // namespace zk
