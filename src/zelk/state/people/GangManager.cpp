/*
 * Keeps the player's view of his guild in step with the server. registerAll() ties messages to
 * handlers, which write into _info and the fields beside it; where a red dot depends on the
 * change, updateRedInfoData() works out all pages anew and tells the screens only if one differs.
 * Membership and post aren't stored here but read from the player's record in RoleManager. leave()
 * drops what belongs to one guild, clear() also what outlasts a membership.
 */
#include "state/people/GangManager.h"

#include "base/Clock.h"
#include "core/InGame.h"
#include "core/Notices.h"
#include "core/RedPointManager.h"
#include "core/Spending.h"
#include "events/Guild.h"
#include "events/Net.h"
#include "events/Role.h"
#include "loaddata/Chat.h"
#include "loaddata/CheckRole.h"
#include "loaddata/Gang.h"
#include "protocol/GameEnum.h"
#include "state/people/FriendManager.h"
#include "state/player/FuncManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

// The player's membership, the members, and the ways to the guild's screens.
namespace zk {

ZK_SPENDS(CGGangDonateReq, GCGangDonateRsp)
ZK_SPENDS(CGWarehouseBuyReq, GCWarehouseBuyRsp)
ZK_SPENDS(CGWarehouseSellReq, GCWarehouseSellRsp)
ZK_SPENDS(CGCreateGangReq, GCCreateGangRsp)
ZK_SPENDS(CGSendEmailReq, GCSendEmailRsp)
ZK_SPENDS(CGUpgradeGangSkillReq, GCUpgradeGangSkillRsp)
ZK_SPENDS(CGBannerUpgradeReq, GCBannerUpgradeRsp)
ZK_SPENDS(CGFeedGangBossReq, GCFeedGangBossRsp)
ZK_SPENDS(CGCallBossReq, GCCallBossRsp)
ZK_SPENDS(CGGetGangGiftReq, GCGetGangGiftStatusRsp)
ZK_SPENDS(CGGetLigeanceAwardsReq, GCGetLigeanceAwardsRsp)

namespace {
constexpr int GangFunction = 3;
}

ZK_MANAGER(GangManager)
ZK_IN_GAME(10, [] {
    // The list page's dot is meant for a player who has no guild but whose guild function is
    // already open.
    auto& gang = the<GangManager>();
    gang.updateRadInfo("noGang", !gang.isGangMember() && the<FuncManager>().getFuncState(GangFunction));
})

void GangManager::registerAll(bool isRegister) {
    registerCmd(&GangManager::onGCGangInfoRsp, isRegister);
    registerCmd(&GangManager::onGCGangChangeNotify, isRegister);
    registerCmd(&GangManager::onGCGangListRsp, isRegister);
    registerCmd(&GangManager::onGCApplyGangListRsp, isRegister);
    registerCmd(&GangManager::onGCGangInviteNotify, isRegister);
    registerCmd(&GangManager::onGCGetGangGiftStatusRsp, isRegister);
    registerCmd(&GangManager::onGCSendEmailRsp, isRegister);
    registerCmd(&GangManager::onGCWarehouseNotify, isRegister);
    registerCmd(&GangManager::onGCCleanGangWareHouseRsp, isRegister);
    registerCmd(&GangManager::onGCUpgradeGangSkillRsp, isRegister);
    registerCmd(&GangManager::onGCBannerUpgradeRsp, isRegister);
    registerCmd(&GangManager::onGCFeedGangBossRsp, isRegister);
    registerCmd(&GangManager::onGCCallBossRsp, isRegister);
    registerCmd(&GangManager::onGCGangActivityStartNotify, isRegister);
    registerCmd(&GangManager::onGCGangActivityStopNotify, isRegister);
    registerCmd(&GangManager::onGCGetLigeanceRedStateRsp, isRegister);
    registerCmd(&GangManager::onGCExitGangRsp, isRegister);
    registerCmd(&GangManager::onGCDeleteGangNotify, isRegister);
    // The skill page's dot compares prices with the player's guild money, so it would be out of
    // date after money changes without this.
    addEvent(EventName::ROLE_MONEY_CHANGE_EVENT, &GangManager::updateRedInfoData, isRegister);
    addEvent(EventName::NET_RECONNECT_SUCCESS, &GangManager::onReconnected, isRegister);
}

void GangManager::clear() {
    leave();
    // Invitations and the knowledge of which guilds exist don't belong to one guild, so leave()
    // keeps them and only this drops them.
    _invitedAt.clear();
    _hasGangList = _canJoin = false;
}

// The red dots stay until the screen is told.
void GangManager::leave() {
    _info = {};
    _applicants.clear();
    _room.clear();
    // Missing differs from 0 here: only a 0 told by the server lights the info page's dot, though
    // getGiftState() gives 0 for both.
    _giftState.reset();
    // The activity's end and flag can stay, because getActivityData() looks for the row first.
    _activity = _newActivity = 0;
    _canClaim = false;
}

// ---- who he is in it

bool GangManager::isGangMember() const {
    const PlayerRecord* human = the<RoleManager>().getHumanData();
    // Either the id or the name is enough. Before the player's record exists he counts as having
    // no guild.
    return human && (!human->getGangId().empty() || !human->getGangName().empty());
}

GangPost GangManager::getPlayerPost() const {
    // Without a guild the stored post is ignored, whatever it still says.
    return isGangMember() ? GangPost(the<RoleManager>().getProp(RoleProp::gangPost)) : GangPost::Outside;
}
void GangManager::setPlayerPost(GangPost post) {
    if (PlayerRecord* human = the<RoleManager>().getHumanData()) human->setProp(RoleProp::gangPost, int(post));
}

std::string GangManager::getPostStr(GangPost post) {
    // Indexed by the post's number: outside, leader, vice leader, elder, member. The range check
    // below matters because getPlayerPost() casts a plain number to the enum without checking it.
    constexpr const char* Names[] = {"", "盟主", "副盟主", "长老", "成员"};
    return post >= GangPost::Outside && post <= GangPost::Member ? Names[int(post)] : "";
}

// ---- the guild and its members

GangConfig* GangManager::getGangCfg() const { return require<GangConfig>().find(_info.gangData.level); }
std::int64_t GangManager::getGangPower() const { return _info.gangData.gangPower; }

// The pointers lead into the member list itself, so writing through them changes the guild's
// records. They must not be kept beyond the next change of that list.
std::vector<GangMember*> GangManager::getGangMemberData() {
    std::vector<GangMember*> members;
    for (auto& [playerId, member] : getGangInfoData().memberList) members.push_back(&member);
    std::ranges::stable_sort(members, [](const GangMember* one, const GangMember* other) {
        // The posts stand on their own sides but the powers are swapped, which sorts posts upwards
        // and powers downwards. For 900 and 500 in the same post the comparison is 500 < 900, so
        // 900 comes first.
        return std::pair(one->post, other->power) < std::pair(other->post, one->power);
    });
    return members;
}

GangMember* GangManager::getBangZhuInfo() {
    for (auto& [playerId, member] : getGangInfoData().memberList)
        if (member.post == GangPost::Leader) return &member;
    return nullptr;
}

GangMember* GangManager::getMember(const PlayerId& playerId) {
    auto& members = getGangInfoData().memberList;
    auto found = members.find(playerId);
    return found == members.end() ? nullptr : &found->second;
}

void GangManager::setGangMemberData(const GCGangChangeNotify& change) {
    GangRecord& gang = getGangInfoData();
    for (const auto& [playerId, member] : change.memberMap) {
        // The guild's power is corrected by each member's difference: with 1000 in all and a
        // member going from 200 to 260, it drops to 800 and rises to 1060. The old value has to be
        // taken off before the record is overwritten or erased.
        if (const GangMember* before = getMember(playerId)) gang.gangPower = subClamped(gang.gangPower, before->power);
        // Outside means that the member has left; his power is already taken off and isn't added
        // again.
        if (member.post == GangPost::Outside) {
            gang.memberList.erase(playerId);
            continue;
        }
        gang.gangPower = addClamped(gang.gangPower, member.power);
        gang.memberList[playerId] = member;
    }
    // A notice without members leaves the count as the server last told it.
    if (!change.memberMap.empty()) gang.memberCount = int(gang.memberList.size());
}

void GangManager::onGCGangInfoRsp(const GCGangInfoRsp& answer) {
    // Replaces everything at once, member list included, so pointers from getMember() and the
    // rankings end here.
    _info = answer;
    updateRedInfoData();
}

void GangManager::onGCGangChangeNotify(const GCGangChangeNotify& change) {
    GangRecord& gang = getGangInfoData();
    // The notice carries only what has changed; a missing field keeps its old value.
    if (change.intData.level) gang.level = *change.intData.level;
    if (change.intData.gangMoney) gang.gangMoney = *change.intData.gangMoney;
    if (change.intData.haveRequest) _info.haveRequest = *change.intData.haveRequest;
    if (change.stringData.notice) gang.notice = *change.stringData.notice;
    setGangMemberData(change);
    updateRedInfoData();
}

void GangManager::onGCGetGangGiftStatusRsp(const GCGetGangGiftStatusRsp& gift) {
    _giftState = gift.status;
    updateRedInfoData();
}

// ---- letting others in

void GangManager::setHaveRequest(int to) {
    _info.haveRequest = to;
    updateRedInfoData();
}

static constexpr double InvitationPause = 60; // seconds
static constexpr std::size_t MostInvitations = 5;

// Whoever asks again and again is heard once a minute, and so are many guilds at once.
void GangManager::onGCGangInviteNotify(const GCGangInviteNotify& invited) {
    double now = the<Clock>().running();
    // Old entries go first, otherwise five guilds once heard would fill the map and block all
    // later invitations.
    std::erase_if(_invitedAt, [now](const auto& guild) { return guild.second + InvitationPause <= now; });
    // A repeated invitation fails to be inserted and doesn't renew the time. A guild heard at 10
    // is ignored at 50 and heard again at 70. When five are already waiting out their minute, a
    // sixth is dropped without an entry, so it can be heard as soon as a place is free.
    if (_invitedAt.size() >= MostInvitations || !_invitedAt.emplace(invited.gangId, now).second) return;
    openScreen(GangInviteData{invited.gangId, invited.gangName, invited.playerName});
}

Price GangManager::getCreateGangMoney() const { return requireRecord<GangOtherConfig>().createMoney; }
ItemCount GangManager::getCreateGangProp() const { return requireRecord<GangOtherConfig>().createProp; }
int GangManager::getCanInputTitleNum() const { return requireRecord<GangOtherConfig>().mailTitle; }
int GangManager::getCanInputContentNum() const { return requireRecord<GangOtherConfig>().mailContent; }
int GangManager::getDailyMaxUseSendCount() const { return requireRecord<GangOtherConfig>().mailCount; }

// ---- what is to be done

void GangManager::updateRedInfoData() {
    using namespace GangDef;
    // Kept to see at the end whether a page has changed.
    auto before = _red;
    auto& role = the<RoleManager>();
    bool isMember = isGangMember(), leads = isGangBangZhu() || isSecondWang();
    // Elders may answer applications too, whereas the boss and the banner concern only the leader
    // and the vice leader.
    bool waits = isOfficer() && getHaveRequest() > 0;
    _red[GANG_PAGE_INFO] = isMember && (waits || _giftState == 0);
    _red[GANG_PAGE_BOSS] = leads && isInActivityTime() && !firstBossIsCalled();
    // The top level is ruled out first, as there is no further level to save experience for.
    _red[GANG_PAGE_FLAG] =
        leads && getBannerLevel() < getFlagMaxLevel() && getBannerExp() >= getBannerNextExp(getBannerLevel());
    _red[GANG_PAGE_SKILL] =
        isMember && std::ranges::any_of(getGangSkillCfg(), [&](const GangSkillConfig* skill) {
            // A skill not yet raised has no entry and counts as level 0.
            auto own = getSkillData().find(skill->skillId);
            int level = own == getSkillData().end() ? 0 : own->second;
            const AttributeSkillConfig* cfg = getAttributeSkillCfg().find(skill->skillId);
            // The level he has is also the index of the next step: at level 3, playerLevelLimit[3]
            // and the price at 3 belong to the raise to 4. The bounds are checked before that
            // index is used below.
            if (!cfg || level < 0 || level >= cfg->maxLevel || level >= int(skill->playerLevelLimit.size()))
                return false;
            // Without a price for this step there is nothing to buy, so the skill doesn't light
            // the dot.
            std::optional<std::int64_t> price = skill->priceAt(level, *cfg);
            return price && role.getLevel() >= skill->playerLevelLimit[std::size_t(level)] &&
                   role.getProp(RoleProp::gangMoney) >= *price;
        });
    _red[GANG_PAGE_CITY] = isMember && _canClaim;
    _red[GANG_PAGE_LIST] = !isMember && _canJoin;
    bool any = std::ranges::any_of(_red, [](const auto& page) { return page.second; });
    // A new activity marks the icon though no page shows it, so it isn't part of _red and doesn't
    // by itself cause the event below.
    the<RedPointManager>().markIcon(ENUM::ICON_ID::GANG, any || _newActivity);
    if (before != _red) the<EventManager>().dispatchEvent(EventName::GANG_MAIN_MODULE_REFRESH_RED_STATE);
}

void GangManager::onGCGetLigeanceRedStateRsp(const GCGetLigeanceRedStateRsp& reward) {
    _canClaim = reward.state > 0;
    updateRedInfoData();
}

void GangManager::updateRadInfo(std::string_view reminder, bool to) {
    // Other reminders change nothing of their own; the dots are worked out again all the same.
    if (reminder == "noGang") _canJoin = to;
    updateRedInfoData();
}

void GangManager::cleanRedState() {
    // Holds only until the next updateRedInfoData(), which fills the map again from the same data.
    // Since the empty map differs from the filled one, the screens are then told even if no dot is
    // lit.
    _red.clear();
    the<RedPointManager>().markIcon(ENUM::ICON_ID::GANG, false);
}

// ---- screens

// What is new in the guild comes first.
void GangManager::openGangModule() {
    if (!isGangMember()) openScreen(GangMainData{GangDef::GANG_PAGE_LIST});
    else if (_newActivity) openScreen(GangActivityData{_newActivity});
    else openScreen(GangMainData{});
}
void GangManager::reOpenGangModule() {
    the<EventManager>().dispatchEvent(EventName::GANG_CREATE_MODULE_UPDATE_MAIN_MODULE);
}
void GangManager::openCheckPlayer(const GangMember& member) {
    openScreen(CheckRoleData{member.memberId, member.memberName});
}
void GangManager::oncAddFriend(const GangMember& member) { the<FriendManager>().onAddFriendReq(member.memberId); }
void GangManager::openChat(const GangMember& member) {
    // Name, career and VIP level come from the member's record, so the chat gets more than the
    // bare id.
    openScreen(ChatLoadData{.channel = ENUM::CHAT_CHANNEL::PM,
                            .playerInfo = {.playerId = member.memberId,
                                           .name = member.memberName,
                                           .career = member.career,
                                           .vipLevel = member.vipLevel}});
}

std::string GangManager::getTextNum(int number) {
    // Numbers beyond the pictures take the nearest one: 0 gives 1 and 25 gives 20.
    return "xianmenglingdi_zi_" + std::to_string(std::clamp(number, 1, 20)) + ".png";
}

} // namespace zk
