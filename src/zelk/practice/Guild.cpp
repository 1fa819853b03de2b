/*
 * Simulates guilds on the practice server, with generated people as members beside the players.
 * The guilds live in one table in the server's common data, filled on the first call of
 * practiceGuilds, while a player's own role repeats his guild's id and name and his post. The two
 * sides must agree, so joining, leaving, appointing, renaming and disbanding change the member
 * list and then call setProps. Applications, invitations and founding all end in join. What takes
 * time runs in the handler called each second: the new day, delayed answers, fresh applicants and
 * the first invitation.
 */
#include "practice/Guild.h"

#include "base/Clock.h"
#include "base/Utf8.h"
#include "core/Lexicon.h"
#include "core/Tables.h"
#include "practice/Acquaintance.h"
#include "practice/Activities.h"
#include "practice/Friends.h"
#include "practice/People.h"
#include "protocol/Bag.h"
#include "protocol/GameDef.h"
#include "protocol/RoleProp.h"
#include "tables/Gang.h"
#include "tables/Main.h"

#include <algorithm>
#include <set>

// Finding, founding, joining, running and leaving a guild.
namespace zk {
namespace {

// Guild n owns the numbers from 1 + 18n, so no person is put into two guilds. The last one, n =
// 11, starts at 199.
constexpr int Guilds = 12, PeopleInGuild = 18; // at most, so that some people are left without a guild
// AnswerAfter and InvitedAfter are counted down by the handler that runs each second.
// ApplicantEvery and TellEvery are compared with the clock instead: something happens when now()
// divides evenly by them.
constexpr int FirstGuild = 1001, AnswerAfter = 3, ApplicantEvery = 20, MostApplicants = 6, InvitedAfter = 600,
              TellEvery = 10;
constexpr int NoticeLength = 80, RenamePrice = 500, GoldError = 3, NameError = 2, OfflineError = 2604, TimesError = 7;
constexpr ItemId HangupCard = 0x2071000D; // the wage
// The row of FuncConfig whose limit is the level a player needs before the countdown to his first
// invitation moves.
constexpr int Function = 3;

// last counts the guilds ever founded and doesn't fall when one is disbanded. So an id isn't given
// twice, and a table emptied by disbanding isn't filled again.
struct AllGuilds {
    std::map<GangId, PracticeGuild> all{};
    int last = 0; // number of the youngest one
    ZK_FIELDS(all, last)
};

// An invitation can be accepted only while its guild is in this set. Being invited twice by the
// same guild counts once.
struct Invitations {
    std::set<GangId> from{}; // that he hasn't answered
};

std::int64_t now() { return std::int64_t(the<Clock>().now()); }
const GangConfig& levelOf(PracticeGuild& guild) { return rowOrNone<GangConfig>(guild.record().level); }
bool isFull(PracticeGuild& guild) { return int(guild.record().memberList.size()) >= levelOf(guild).memberCount; }

// Both totals are worked out anew from the list, so call this after members come or go or their
// power changes. Ranking and the guild list read the totals, not the members.
void count(PracticeGuild& guild) {
    GangRecord& record = guild.record();
    record.memberCount = int(record.memberList.size());
    record.gangPower = 0;
    for (const auto& [id, member] : record.memberList) record.gangPower += member.power;
}

// A lastTime of 0 means that he is online: entering clears it and leaving sets it to the current
// time.
GangMember memberFrom(const RoleRecord& role, GangPost post) {
    return {.memberId = role.playerId,
            .memberName = role.roleName,
            .post = post,
            .career = role.career,
            .level = role.level,
            .vipLevel = int(practiceProp(role, RoleProp::vipLevel)),
            .power = role.power,
            .lastTime = 0};
}

// The same person gives the same amount daily, from 0 to 159: number 4 gives 212 % 160 = 52.
int givenADay(int number) { return number * 53 % 160; } // by one of the people, 0 for players

// Contribution and absence follow from the number alone, without chance. Number 20 has contributed
// 2740 % 2400 = 340. Every third person is away, number 3 since 1800 before now and higher numbers
// for longer.
void addPerson(PracticeGuild& guild, int number, GangPost post) {
    GangMember member = memberFrom(practicePerson(number), post);
    member.gangContribute = number * 137 % 2400;
    member.dayGangContribute = givenADay(number);
    if (number % 3 == 0) member.lastTime = now() - 600 * number;
    guild.record().memberList[member.memberId] = member;
    count(guild);
}

// The guild comes back without members, and its totals are right only once addPerson or join has
// run. Ids count up from 1001, so the first one founded after the twelve ready-made guilds is
// 1013.
PracticeGuild& found(AllGuilds& guilds, const std::string& name, const std::string& notice) {
    GangId id = std::to_string(FirstGuild + guilds.last++);
    PracticeGuild& guild = guilds.all[id];
    guild.id = id;
    guild.day = practiceMidnight();
    guild.record().name = name;
    guild.record().notice = notice;
    return guild;
}

void makeGuilds(AllGuilds& guilds) {
    constexpr const char* Names[Guilds] = {"天下第一", "云梦泽", "凌霄阁", "逍遥游", "青云门", "醉花荫",
                                           "听雪楼",   "沧海盟", "长歌行", "问剑阁", "浮生梦", "落星谷"};
    for (int n = 0; n < Guilds; ++n) {
        PracticeGuild& guild = found(guilds, Names[n], "同门同心，共登仙途。每晚八点驻地集合，欢迎活跃道友加入！");
        // Guilds get weaker down the list: n = 0 has level 6, n = 11 has 6 - 5 = 1. The level must
        // be set before the next line, as levelOf reads it.
        guild.record().level = std::max(1, 6 - n / 2);
        // From 70 percent of the level's experience for the first guild down to 15 percent for the
        // last.
        guild.record().gangExp = levelOf(guild).gangExp * (70 - 5 * n) / 100; // toward the next level
        guild.record().grade = std::min(5, 1 + n / 3);
        guild.info.gangBossLevel = std::max(1, 5 - n / 3);
        guild.info.bannerLevel = std::max(1, 4 - n / 3);
        guild.info.bannerExp = 600;
        // Sizes run from 18 down to 12 and start over: n = 0 has 18 people, n = 6 has 12, n = 7
        // has 18 again. The first four hold the posts, the rest are plain members.
        for (int i = 0; i < PeopleInGuild - n % 7; ++i)
            addPerson(guild, 1 + n * PeopleInGuild + i,
                      i == 0   ? GangPost::Leader
                      : i == 1 ? GangPost::ViceLeader
                      : i < 4  ? GangPost::Elder
                               : GangPost::Member);
    }
}

// Those who have no guild and haven't applied to this one.
int freePerson(PracticeServer& server, const PracticeGuild& guild) {
    // The search starts at the highest number because the ready-made guilds take the low ones, so
    // it usually ends early.
    for (int number = PracticePeople; number > 0; --number) {
        PlayerId id = practicePersonId(number);
        // Only an application to this very guild counts as taken; the same person may be waiting
        // at another one.
        bool isTaken = std::ranges::count(guild.applicants, id, &GangApplicant::memberId) > 0;
        for (auto& [other, each] : practiceGuilds(server)) isTaken = isTaken || each.member(id);
        if (!isTaken) return number;
    }
    // Numbers of people start at 1, so 0 says that nobody is left.
    return 0;
}

// Searches the member lists by id alone, so unlike practiceGuild it also works for generated
// people and for players who are offline.
PracticeGuild* guildOf(PracticeServer& server, const PlayerId& playerId) {
    for (auto& [id, guild] : practiceGuilds(server))
        if (guild.member(playerId)) return &guild;
    return nullptr;
}

// True as soon as any player is Elder or higher, not just Leader. Posts rank downward, with Leader
// the smallest value, hence the <=. Such guilds keep their applications for an officer instead of
// having them answered by the timer.
bool isLedByPlayer(PracticeGuild& guild) {
    return std::ranges::any_of(guild.record().memberList, [](const auto& each) {
        return each.second.post <= GangPost::Elder && !practicePersonNumber(each.first);
    });
}

// ---- what a player has of it in his own properties

void setProps(PracticeServer& server, const PlayerId& playerId, const GangId& id, const std::string& name,
              GangPost post) {
    // Callers pass whole member lists through here; whoever has no role on the server is skipped.
    PracticeRole* own = server.roleOf(playerId);
    if (!own) return;
    // An empty id becomes 0, which practiceGuild reads as having no guild.
    std::int64_t number = id.empty() ? 0 : std::stoll(id);
    own->role.gangName = name;
    own->role.baseAttr[RoleProp::gangId] = number;
    own->role.baseAttr[RoleProp::gangPost] = int(post);
    // An offline player has only his stored role changed; there is nobody to send to.
    if (PracticePlayer* here = server.player(playerId))
        here->send(GCPlayerDataUpdata{.baseAttr = {{RoleProp::gangPost, int(post)}, {RoleProp::gangId, number}},
                                      .baseAttrString = {{RoleProp::gangName, name}}});
}

// Works on a copy of the guild's info, since the donations, skills and rank filled in below are
// meant for this one player and mustn't end up in the shared guild.
void sendInfo(PracticePlayer& player, PracticeGuild& guild) {
    GCGangInfoRsp info = guild.info;
    const PracticeMembership& own = practiceMembership(player);
    info.donateCount = own.donated;
    info.gangSkillMap = own.skills;
    info.haveRequest = !guild.applicants.empty();
    // The rank is one more than the number of stronger guilds, so equals share a place: powers
    // 900, 700 and 700 give ranks 1, 2 and 2.
    info.gangData.gangRank = 1;
    for (auto& [id, other] : practiceGuilds(player.server))
        info.gangData.gangRank += other.record().gangPower > guild.record().gangPower;
    player.send(info);
}

void sendWage(PracticePlayer& player) { player.send(GCGetGangGiftStatusRsp{practiceMembership(player).claimed}); }

// With it members can write, claim and give anew.
void beginDay(PracticeServer& server, PracticeGuild& guild) {
    // Every member online comes here each second. Past this test contributions are added up, so it
    // may let only one call a day through.
    if (!practiceNewDay(guild.day)) return;
    guild.info.sendMailCount = 0;
    for (auto& [id, member] : guild.record().memberList) {
        // Players have person number 0 and so start the day at 0, adding nothing to their total.
        // Generated people are credited with their daily amount at once.
        member.dayGangContribute = givenADay(practicePersonNumber(id));
        member.gangContribute += member.dayGangContribute;
    }
    practiceEach(
        server, [&guild](PracticePlayer& one) { return practiceGuild(one) == &guild; },
        [&guild](PracticePlayer& one) {
            // Both messages read practiceMembership, which first clears the member's own daily
            // counts, so they carry the numbers of the new day.
            sendInfo(one, guild);
            sendWage(one);
        });
}

void tellRequests(PracticeServer& server, const PracticeGuild& guild) {
    practiceTellGuild(server, guild, GCGangChangeNotify{.intData = {.haveRequest = !guild.applicants.empty()}});
}

// Who has found a guild no longer asks for others.
void forgetApplications(PracticeServer& server, const PlayerId& playerId) {
    for (auto& [id, guild] : practiceGuilds(server))
        if (std::erase_if(guild.applicants, [&](const GangApplicant& each) { return each.memberId == playerId; }))
            tellRequests(server, guild);
}

// Checks neither whether he already has a guild nor whether there is room; callers must do both
// first. It also changes the applicants of any guild where he waits, so don't call it while
// walking through such a list.
void join(PracticeServer& server, PracticeGuild& guild, const PlayerId& playerId, GangPost post = GangPost::Member) {
    forgetApplications(server, playerId);
    if (int number = practicePersonNumber(playerId)) {
        addPerson(guild, number, post);
        // addPerson invents a past for him. Someone who has just joined has contributed nothing
        // yet and is online.
        GangMember& joined = *guild.member(playerId);
        joined.gangContribute = joined.dayGangContribute = 0, joined.lastTime = 0;
        return practiceTellMember(server, guild, joined);
    }
    PracticeRole* own = server.roleOf(playerId);
    if (!own) return;
    GangMember& joined = guild.record().memberList[playerId] = memberFrom(own->role, post);
    if (!server.player(playerId)) joined.lastTime = now(); // he finds it when he comes
    count(guild);
    // forgetApplications emptied the guilds' side; this is his side. Entries left here would begin
    // counting down again once he leaves this guild.
    own->data<PracticeMembership>().applied.clear();
    setProps(server, playerId, guild.id, guild.record().name, post);
    practiceTellMember(server, guild, *guild.member(playerId));
    if (PracticePlayer* here = server.player(playerId)) {
        sendInfo(*here, guild);
        practiceTellWarehouse(*here, guild);
    }
}

void takeOut(PracticeServer& server, PracticeGuild& guild, const PlayerId& playerId) {
    // He must be a member, as the result isn't tested. The copy outlives the erase below and tells
    // the others of his going, with Outside as his post.
    GangMember gone = *guild.member(playerId);
    gone.post = GangPost::Outside;
    guild.record().memberList.erase(playerId);
    count(guild);
    setProps(server, playerId, "", "", GangPost::Outside);
    if (PracticePlayer* here = server.player(playerId)) here->send(GCExitGangRsp{});
    practiceTellMember(server, guild, gone);
}

// With vipAutoAdd set and room left, a VIP gets in at once. Anyone else is put on the list for the
// officers, where a second application by the same person changes nothing.
void apply(PracticeServer& server, PracticeGuild& guild, const RoleRecord& role) {
    if (guild.info.vipAutoAdd && practiceProp(role, RoleProp::vipLevel) > 0 && !isFull(guild)) {
        join(server, guild, role.playerId);
        if (PracticePlayer* here = server.player(role.playerId)) here->send(GCApplyJoinGangEchoRsp{});
        return;
    }
    if (std::ranges::count(guild.applicants, role.playerId, &GangApplicant::memberId)) return;
    guild.applicants.push_back({role.playerId, role.roleName, role.level, role.power});
    tellRequests(server, guild);
}

void applyTo(PracticePlayer& player, PracticeGuild& guild) {
    // Set before apply, because apply may let him join at once and join clears applied; the other
    // way round a stale entry would remain. Where no player is an officer, this countdown alone
    // brings the answer.
    practiceMembership(player).applied[guild.id] = AnswerAfter;
    if (isLedByPlayer(guild)) apply(player.server, guild, player.role);
}

// Whoever has been taken in hears of it; so does who has been refused.
void answer(PracticePlayer& officer, PracticeGuild& guild, const GangApplicant& applicant, bool agrees) {
    PracticeServer& server = officer.server;
    bool isFree = !guildOf(server, applicant.memberId);
    if (agrees && !isFree) officer.error(HasGuild);
    else if (agrees && isFull(guild)) officer.error(GuildFull);
    else if (agrees) join(server, guild, applicant.memberId);
    // Needed when he was refused or found no room, as join has already cleared all of it
    // otherwise. Either way the application is over.
    if (PracticeRole* own = server.roleOf(applicant.memberId)) own->data<PracticeMembership>().applied.erase(guild.id);
    if (PracticePlayer* here = server.player(applicant.memberId)) here->send(GCApplyJoinGangEchoRsp{});
}

} // namespace

GangMember* PracticeGuild::member(const PlayerId& playerId) {
    auto found = info.gangData.memberList.find(playerId);
    return found == info.gangData.memberList.end() ? nullptr : &found->second;
}

// last, not an empty map, tells whether the ready-made guilds exist. Code that founds a guild must
// come through here first, or last would rise and they would never be made.
std::map<GangId, PracticeGuild>& practiceGuilds(PracticeServer& server) {
    auto& guilds = server.common.data<AllGuilds>();
    if (!guilds.last) makeGuilds(guilds);
    return guilds.all;
}

// Needs both the gangId property and a place in that guild's list, so a property left from a guild
// that is gone gives null. A result that isn't null therefore proves membership, and callers use
// member() on it without a test.
PracticeGuild* practiceGuild(PracticePlayer& player) {
    std::int64_t id = player.prop(RoleProp::gangId);
    if (!id) return nullptr;
    auto& guilds = practiceGuilds(player.server);
    auto found = guilds.find(std::to_string(id));
    return found == guilds.end() || !found->second.member(player.role.playerId) ? nullptr : &found->second;
}

std::string practiceGuildName(PracticeServer& server, const PlayerId& playerId) {
    PracticeGuild* guild = guildOf(server, playerId);
    return guild ? guild->record().name : "";
}

// The daily counts are cleared only when someone asks, so read donated and claimed through here
// and not straight from player.data. Applications and the invitation countdown don't depend on the
// day.
PracticeMembership& practiceMembership(PracticePlayer& player) {
    auto& own = player.data<PracticeMembership>();
    if (!practiceNewDay(own.day)) return own;
    own.donated = own.claimed = 0;
    if (player.prop(RoleProp::dayGangMoney)) player.setProp(RoleProp::dayGangMoney, 0);
    return own;
}

// least is the lowest post allowed, and smaller values rank higher. The player has already been
// sent NoRight when this gives null, also if he has no guild, so callers just return.
PracticeGuild* practiceGuildAs(PracticePlayer& player, GangPost least) {
    PracticeGuild* guild = practiceGuild(player);
    if (guild && guild->member(player.role.playerId)->post <= least) return guild;
    player.error(NoRight);
    return nullptr;
}

void practiceTellMember(PracticeServer& server, PracticeGuild& guild, const GangMember& member) {
    practiceTellGuild(server, guild, GCGangChangeNotify{.memberMap = {{member.memberId, member}}});
}

// ---- coming and going

ZK_BEGINNER { player.data<PracticeMembership>().untilInvited = InvitedAfter; }

// The hero to try the game with leads a guild already.
ZK_NEW_ROLE {
    practiceMembership(player).untilInvited = InvitedAfter;
    if (player.account != "practice") return;
    PracticeGuild& guild = practiceGuilds(player.server).at(std::to_string(FirstGuild + 2));
    for (auto& [id, member] : guild.record().memberList)
        if (member.post == GangPost::Leader) member.post = GangPost::Elder;
    GangMember own = memberFrom(player.role, GangPost::Leader);
    own.gangTicket = 1200;
    own.gangContribute = 860;
    own.dayGangContribute = 40;
    guild.record().memberList[own.memberId] = own;
    count(guild);
    player.role.gangName = guild.record().name;
    player.role.baseAttr[RoleProp::gangId] = std::stoll(guild.id);
    player.role.baseAttr[RoleProp::gangPost] = int(GangPost::Leader);
    player.role.baseAttr[RoleProp::gangMoney] = 900;
    player.role.baseAttr[RoleProp::dayGangMoney] = 40;
    for (int i = 0; i < 4; ++i) apply(player.server, guild, practicePerson(freePerson(player.server, guild)));
}

// The guild keeps its own copy of name, level and power, which is brought up to date here. count
// must follow because the guild's power is their sum. The player must be a member.
static void tellGrowth(PracticePlayer& player, PracticeGuild& guild) {
    GangMember& own = *guild.member(player.role.playerId);
    own.memberName = player.role.roleName;
    own.level = player.role.level;
    own.power = player.role.power;
    count(guild);
    practiceTellMember(player.server, guild, own);
}

// lastTime is cleared before tellGrowth, so that the entry sent to the others already shows him
// online.
ZK_ON_ENTER {
    PracticeGuild* guild = practiceGuild(player);
    if (!guild) return;
    guild->member(player.role.playerId)->lastTime = 0;
    tellGrowth(player, *guild);
    sendInfo(player, *guild);
    practiceTellWarehouse(player, *guild);
    sendWage(player);
}

// Without a guild the search is for "0", which finds nothing as ids start at 1001.
ZK_ON_LEAVE {
    auto& guilds = practiceGuilds(player.server);
    auto found = guilds.find(std::to_string(player.prop(RoleProp::gangId)));
    GangMember* own = found == guilds.end() ? nullptr : found->second.member(player.role.playerId);
    if (!own) return;
    own->lastTime = now();
    practiceTellMember(player.server, found->second, *own);
}

// Guilds that no player leads answer soon. To those that one does lead, people apply again and again.
ZK_ON_SECOND {
    auto& own = player.data<PracticeMembership>();
    PracticeGuild* guild = practiceGuild(player);
    if (guild) {
        beginDay(player.server, *guild);
        const GangMember& known = *guild->member(player.role.playerId);
        bool hasGrown = known.level != player.role.level || known.power != player.role.power ||
                        known.memberName != player.role.roleName;
        // Several changes within ten seconds go out together. None is lost by waiting, since the
        // difference remains until tellGrowth copies the new values.
        if (hasGrown && now() % TellEvery == 0) tellGrowth(player, *guild);
    }
    if (guild && guild->member(player.role.playerId)->post == GangPost::Leader && now() % ApplicantEvery == 0 &&
        int(guild->applicants.size()) < MostApplicants && !isFull(*guild))
        if (int number = freePerson(player.server, *guild)) apply(player.server, *guild, practicePerson(number));
    if (guild) return;
    auto& guilds = practiceGuilds(player.server);
    for (auto [id, left] : std::map(own.applied)) {
        // The loop walks over a copy of applied, as entries are changed and erased on the way.
        auto found = guilds.find(id);
        // An officer who is a player has to answer this one, so its countdown stands still.
        if (found != guilds.end() && isLedByPlayer(found->second)) continue;
        // An entry of 3 becomes 2, then 1, and on the third second it is erased and answered.
        if (left > 1) own.applied[id] = left - 1;
        else own.applied.erase(id);
        if (left > 1) continue;
        // If the guild has been disbanded or has filled up meanwhile, he doesn't join, but the
        // message below still tells him that the waiting is over.
        if (found != guilds.end() && !isFull(found->second)) join(player.server, found->second, player.role.playerId);
        player.send(GCApplyJoinGangEchoRsp{});
        // The copy may hold more applications that are due. Going on after a join would put him
        // into a second guild.
        return;
    }
    bool isOpen = player.role.level >= rowOrNone<FuncConfig>(Function).limit;
    if (isOpen && own.untilInvited > 0 && --own.untilInvited == 0 && !guilds.empty()) {
        // The guild with the lowest id invites, 1001 as long as it exists. The name given as the
        // inviter's is that of the first entry in its member list, whatever his post.
        PracticeGuild& host = guilds.begin()->second;
        player.data<Invitations>().from.insert(host.id);
        player.send(
            GCGangInviteNotify{host.id, host.record().name, host.record().memberList.begin()->second.memberName});
    }
}

ZK_ANSWER(CGGangInfoReq) {
    if (PracticeGuild* guild = practiceGuild(player)) sendInfo(player, *guild);
    else player.send(GCGangInfoRsp{});
}

// ---- finding one

ZK_ANSWER(CGGangListReq) {
    GCGangListRsp answer;
    for (auto& [id, guild] : practiceGuilds(player.server)) {
        const GangRecord& record = guild.record();
        GangListRow row{.id = id,
                        .name = record.name,
                        .level = record.level,
                        .memberCount = record.memberCount,
                        .gangPower = record.gangPower};
        // The record doesn't name its leader, so he is looked up among the members.
        for (const auto& [playerId, member] : record.memberList)
            if (member.post == GangPost::Leader) {
                row.gangMaster = member.memberName;
                row.masterVipLevel = member.vipLevel;
            }
        answer.gangList.push_back(row);
    }
    // The strongest come first; guilds of equal power stay in the order of their ids.
    std::ranges::stable_sort(answer.gangList, std::greater(), &GangListRow::gangPower);
    for (const auto& [id, left] : player.data<PracticeMembership>().applied) answer.applyGangIdMap[id] = 1;
    player.send(answer);
}

ZK_ANSWER(CGApplyJoinGangReq) {
    auto& guilds = practiceGuilds(player.server);
    auto found = guilds.find(request.gangId);
    if (found == guilds.end()) return player.error(NoSuchGuild);
    if (practiceGuild(player)) return player.error(OwnGuild);
    if (isFull(found->second)) return player.error(GuildFull);
    // Sent before applyTo, which may take him in at once and send the answer to the application;
    // that one has to arrive second.
    player.send(GCApplyJoinGangRsp{request.gangId, found->second.record().name});
    applyTo(player, found->second);
}

ZK_ANSWER(CGGangOneKeyApplyReq) {
    constexpr int Most = 3;
    if (practiceGuild(player)) return player.error(OwnGuild);
    GCGangOneKeyApplyRsp answer;
    for (auto& [id, guild] : practiceGuilds(player.server)) {
        // Membership is asked for anew in each round, because applyTo may already have let a VIP
        // in and he would then join another guild too. The first three guilds with room, by id,
        // are taken.
        if (isFull(guild) || int(answer.applyGangIdMap.size()) >= Most || practiceGuild(player)) continue;
        applyTo(player, guild);
        answer.applyGangIdMap[id] = 1;
    }
    player.send(answer);
}

ZK_ANSWER(CGCancelApplyGangReq) {
    // An application is kept on two sides, with the player and with the guild. His own goes first,
    // so that he gets rid of it even if the guild no longer exists.
    player.data<PracticeMembership>().applied.erase(request.gangId);
    auto& guilds = practiceGuilds(player.server);
    if (auto found = guilds.find(request.gangId); found != guilds.end()) {
        std::erase_if(found->second.applicants,
                      [&player](const GangApplicant& each) { return each.memberId == player.role.playerId; });
        tellRequests(player.server, found->second);
    }
    player.send(GCCancelApplyGangRsp{request.gangId});
}

ZK_ANSWER(CGCreateGangReq) {
    constexpr std::size_t LongestName = 7;
    const auto& cfg = requireRecord<GangOtherConfig>();
    auto& guilds = practiceGuilds(player.server);
    if (practiceGuild(player)) return player.error(OwnGuild);
    // The limit counts characters, not bytes: seven Chinese characters are allowed though they
    // take 21 bytes in UTF-8.
    if (request.name.empty() || utf8::count(request.name) > LongestName || !Lexicon::isLegal(request.name))
        return player.error(NameError);
    for (auto& [id, guild] : guilds)
        if (guild.record().name == request.name) return player.error(GuildNameTaken);
    // pay both tests and takes the money, so it comes last: whoever lacks the item loses nothing.
    // The item is taken only after the payment has succeeded.
    if (player.itemCount(cfg.createProp.itemId) < cfg.createProp.count ||
        !player.pay(cfg.createMoney.currency, cfg.createMoney.amount))
        return player.error(5);
    player.takeItem(cfg.createProp.itemId, int(cfg.createProp.count));
    PracticeGuild& guild = found(player.server.common.data<AllGuilds>(), request.name,
                                 std::string(utf8::cutCharacters(request.notice, NoticeLength)));
    guild.record().grade = 5;
    join(player.server, guild, player.role.playerId, GangPost::Leader);
    player.send(GCCreateGangRsp{});
    // Each one is on the list before the next is sought, so freePerson finds a different person
    // each time.
    for (int i = 0; i < 3; ++i) apply(player.server, guild, practicePerson(freePerson(player.server, guild)));
}

// ---- letting others in

ZK_ANSWER(CGApplyGangListReq) {
    if (PracticeGuild* guild = practiceGuildAs(player, GangPost::Elder))
        player.send(GCApplyGangListRsp{guild->applicants});
}

ZK_ANSWER(CGApplyJoinGangEchoReq) {
    PracticeGuild* guild = practiceGuildAs(player, GangPost::Elder);
    if (!guild) return;
    // An empty id or "0" means everyone on the list.
    bool all = request.playerId.empty() || request.playerId == "0";
    std::vector<GangApplicant> answered;
    // Those to be answered are moved out first. answer may call join, which erases from this same
    // list and would disturb a loop over it.
    std::erase_if(guild->applicants, [&](const GangApplicant& each) {
        if (all || each.memberId == request.playerId) return answered.push_back(each), true;
        return false;
    });
    // Room is checked for each in turn. With one place left and three accepted, the first gets in
    // and the officer gets GuildFull for the other two, who are off the list as well.
    for (const GangApplicant& each : answered) answer(player, *guild, each, request.echo == 1);
    tellRequests(player.server, *guild);
}

ZK_ANSWER(CGSetVipAutoAddReq) {
    PracticeGuild* guild = practiceGuildAs(player, GangPost::Elder);
    if (!guild) return;
    // Affects only later applications; VIPs already on the list go on waiting for an officer.
    guild->info.vipAutoAdd = request.flag == 1;
    player.send(GCSetVipAutoAddRsp{});
}

ZK_ANSWER(CGGangInviteReq) {
    PracticeGuild* guild = practiceGuildAs(player, GangPost::Member);
    if (!guild) return;
    if (guildOf(player.server, request.playerId)) return player.error(HasGuild);
    if (isFull(*guild)) return player.error(GuildFull);
    // A generated person joins at once without being asked. A player has to be online and gets an
    // invitation that he can answer.
    if (practicePersonNumber(request.playerId)) return join(player.server, *guild, request.playerId);
    PracticePlayer* other = player.server.player(request.playerId);
    if (!other) return player.error(OfflineError);
    if (practiceIsShutOut(player, request.playerId)) return;
    other->data<Invitations>().from.insert(guild->id);
    other->send(GCGangInviteNotify{guild->id, guild->record().name, player.role.roleName});
}

ZK_ANSWER(CGGangInviteEchoReq) {
    auto& guilds = practiceGuilds(player.server);
    auto found = guilds.find(request.gangId);
    // erase gives 0 if he wasn't invited. The invitation is used up by any answer, even if joining
    // then fails below.
    if (!player.data<Invitations>().from.erase(request.gangId) || request.echo != 1) return;
    if (found == guilds.end()) return player.error(NoSuchGuild);
    if (practiceGuild(player)) return player.error(OwnGuild);
    if (isFull(found->second)) return player.error(GuildFull);
    join(player.server, found->second, player.role.playerId);
    player.send(GCApplyJoinGangEchoRsp{});
}

// ---- running it

ZK_ANSWER(CGAppointGangPostReq) {
    PracticeGuild* guild = practiceGuildAs(player, GangPost::ViceLeader);
    if (!guild) return;
    GangMember &own = *guild->member(player.role.playerId), *other = guild->member(request.memberId);
    if (!other) return player.error(NoSuchMember);
    bool leads = own.post == GangPost::Leader;
    // Nobody changes his own post. A leader may give any post, his own included; a vice leader may
    // only move Elders and Members between those two posts.
    if (other == &own || request.post < GangPost::Leader || request.post > GangPost::Member ||
        (!leads && (other->post < GangPost::Elder || request.post < GangPost::Elder)))
        return player.error(NoRight);
    if (request.post == GangPost::ViceLeader || request.post == GangPost::Elder) {
        const auto& places = levelOf(*guild).postCount;
        auto held = std::ranges::count_if(guild->record().memberList, [&request](const auto& each) {
            // The person being appointed isn't counted, so giving him the post he already holds
            // isn't refused for lack of places.
            return each.second.post == request.post && each.first != request.memberId;
        });
        // postCount is indexed by the post less one; a post beyond its end has no places at all.
        std::size_t place = std::size_t(request.post) - 1;
        if (place >= places.size() || held >= places[place]) return player.error(PostFull);
    }
    auto give = [&](GangMember& member, GangPost post) {
        member.post = post;
        setProps(player.server, member.memberId, guild->id, guild->record().name, post);
    };
    // When leadership is handed over, the old leader becomes a plain member, so the guild doesn't
    // end up with two.
    if (request.post == GangPost::Leader) give(own, GangPost::Member);
    give(*other, request.post);
    practiceTellGuild(player.server, *guild,
                      GCGangChangeNotify{.memberMap = {{own.memberId, own}, {other->memberId, *other}}});
}

ZK_ANSWER(CGDeleteMemberGangReq) {
    PracticeGuild* guild = practiceGuildAs(player, GangPost::ViceLeader);
    if (!guild) return;
    const GangMember &own = *guild->member(player.role.playerId), *other = guild->member(request.memberId);
    if (!other) return player.error(NoSuchMember);
    // Only someone of a lower post can be removed. Equality also covers the officer himself, who
    // therefore can't remove himself here.
    if (other->post <= own.post) return player.error(NoRight);
    takeOut(player.server, *guild, request.memberId);
}

ZK_ANSWER(CGChangeNoticeReq) {
    constexpr int Vip = 3, Level = 65;
    PracticeGuild* guild = practiceGuildAs(player, GangPost::Leader);
    if (!guild) return;
    // Either VIP level 3 or role level 65 is enough.
    if (player.prop(RoleProp::vipLevel) < Vip && player.role.level < Level) return player.error(NoRight);
    guild->record().notice = utf8::cutCharacters(request.notice, NoticeLength);
    practiceTellGuild(player.server, *guild, GCGangChangeNotify{.stringData = {.notice = guild->record().notice}});
}

ZK_ANSWER(CGSendEmailReq) {
    PracticeGuild* guild = practiceGuildAs(player, GangPost::Leader);
    if (!guild) return;
    const GangOtherConfig& rules = requireRecord<GangOtherConfig>();
    // The count belongs to the guild and is cleared by beginDay, so a new leader on the same day
    // doesn't get more letters.
    if (guild->info.sendMailCount >= rules.mailCount) return player.error(TimesError);
    ++guild->info.sendMailCount;
    PracticeMail letter{.title = std::string(utf8::cutCharacters(request.title, std::size_t(rules.mailTitle))),
                        .content = std::string(utf8::cutCharacters(request.content, std::size_t(rules.mailContent))),
                        .from = player.role.roleName,
                        .isLetter = true};
    for (const auto& [id, member] : guild->record().memberList) practiceMail(player.server, id, letter);
    player.send(GCSendEmailRsp{});
}

void practiceRenameGuild(PracticePlayer& player, const std::string& name) {
    PracticeGuild* guild = practiceGuildAs(player, GangPost::Leader);
    if (!guild) return;
    if (name.empty() || !Lexicon::isLegal(name)) return player.error(NameError);
    // The guild's own name is among those compared, so renaming it to what it is already called is
    // refused before anything is paid.
    for (auto& [id, other] : practiceGuilds(player.server))
        if (other.record().name == name) return player.error(GuildNameTaken);
    // The item is used if he has one; gold is taken only otherwise. This is the last check, so a
    // refused name costs nothing.
    if (!player.takeItem(GameDef::NAME_CHANGE_GANG, 1) && !player.pay(RoleProp::gold, RenamePrice))
        return player.error(GoldError);
    guild->record().name = name;
    // Each player's role holds a copy of the name, so members who are offline need the new one as
    // well.
    for (const auto& [id, member] : guild->record().memberList)
        setProps(player.server, id, guild->id, name, member.post);
    player.send(GCChangeNameRsp{});
    practiceEach(
        player.server, [guild](PracticePlayer& one) { return practiceGuild(one) == guild; },
        [guild](PracticePlayer& one) { sendInfo(one, *guild); });
}

// ---- the wage, and the end

ZK_ANSWER(CGGetGangGiftStatusReq) { sendWage(player); }
ZK_ANSWER(CGGetGangGiftReq) {
    PracticeMembership& own = practiceMembership(player);
    if (!practiceGuild(player) || own.claimed) return player.error(TimesError);
    own.claimed = 1;
    // The wage is whatever using one such card brings. The claim is already noted and stands even
    // if the item has no use.
    if (auto use = PracticeItem::of(HangupCard)) use(player, 1);
    sendWage(player);
}

ZK_HAS_PLAYED { practiceMembership(player).claimed = 1; }

ZK_ANSWER(CGExitGangReq) {
    PracticeGuild* guild = practiceGuild(player);
    if (!guild) return;
    // A leader has to hand over his post first or disband the guild.
    if (guild->member(player.role.playerId)->post == GangPost::Leader) return player.error(LeaderStays);
    takeOut(player.server, *guild, player.role.playerId);
}

ZK_ANSWER(CGDeleteGangReq) {
    PracticeGuild* guild = practiceGuildAs(player, GangPost::Leader);
    if (!guild) return;
    // Erasing the guild destroys its member list, which is still needed to tell everyone, hence
    // the copy.
    std::map<PlayerId, GangMember> members = guild->record().memberList;
    // The id is copied too, as guild->id lies inside the very entry being erased.
    practiceGuilds(player.server).erase(GangId(guild->id));
    for (const auto& [id, member] : members) {
        setProps(player.server, id, "", "", GangPost::Outside);
        if (PracticePlayer* here = player.server.player(id)) here->send(GCDeleteGangNotify{});
    }
}

} // namespace zk
