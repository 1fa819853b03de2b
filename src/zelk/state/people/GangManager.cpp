#include "state/people/GangManager.h"

#include "core/Notices.h"
#include "loaddata/CheckRole.h"
#include "loaddata/Gang.h"
#include "state/people/FriendManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {

ZK_MANAGER(GangManager)

void GangManager::registerAll(bool isRegister) {
    registerCmd(&GangManager::onGCGangInfoRsp, isRegister);
    registerCmd(&GangManager::onGCGangChangeNotify, isRegister);
    registerCmd(&GangManager::onGCUpgradeGangSkillRsp, isRegister);
    registerCmd(&GangManager::onGCBannerUpgradeRsp, isRegister);
    registerCmd(&GangManager::onGCFeedGangBossRsp, isRegister);
    registerCmd(&GangManager::onGCExitGangRsp, isRegister);
    registerCmd(&GangManager::onGCDeleteGangNotify, isRegister);
}

void GangManager::clear() {
    _info = {};
    _red.clear();
}

// ---- who he is in it

bool GangManager::isGangMember() const {
    const PlayerRecord* human = the<RoleManager>().getHumanData();
    return human && (!human->getGangId().empty() || !human->getGangName().empty());
}

GangPost GangManager::getPlayerPost() const {
    return isGangMember() ? GangPost(the<RoleManager>().getProp(RoleProp::gangPost)) : GangPost::Outside;
}

std::string GangManager::getPostStr(GangPost post) {
    constexpr const char* Names[] = {"", "盟主", "副盟主", "长老", "成员"};
    return post >= GangPost::Outside && post <= GangPost::Member ? Names[int(post)] : "";
}

// ---- its members

std::vector<GangMember*> GangManager::getGangMemberData() {
    std::vector<GangMember*> members;
    for (auto& [playerId, member] : getGangInfoData().memberList) members.push_back(&member);
    std::ranges::stable_sort(members, {},
                             [](const GangMember* member) { return std::pair(member->post, -member->power); });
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

std::int64_t GangManager::getRoomMoneyValue() {
    const GangMember* own = getMember(the<RoleManager>().getPlayerId());
    return own ? own->gangTicket : 0;
}
void GangManager::setRoomMoneyValue(std::int64_t value) {
    if (GangMember* own = getMember(the<RoleManager>().getPlayerId())) own->gangTicket = value;
}

void GangManager::updateRedInfoData() {
    bool decides = isGangBangZhu() || isSecondWang();
    _red[GangDef::GANG_PAGE_MEMBER] = decides && _info.haveRequest > 0;
}

// ---- what the server tells

void GangManager::onGCGangInfoRsp(const GCGangInfoRsp& answer) {
    _info = answer;
    updateRedInfoData();
}

void GangManager::onGCGangChangeNotify(const GCGangChangeNotify& change) {
    GangRecord& gang = getGangInfoData();
    if (change.intData.level) gang.level = *change.intData.level;
    if (change.intData.gangMoney) gang.gangMoney = *change.intData.gangMoney;
    if (change.stringData.notice) gang.notice = *change.stringData.notice;
    for (const auto& [playerId, member] : change.memberMap) {
        if (member.post == GangPost::Outside) gang.memberList.erase(playerId);
        else gang.memberList[playerId] = member;
    }
    if (!change.memberMap.empty()) gang.memberCount = int(gang.memberList.size());
}

void GangManager::onGCUpgradeGangSkillRsp(const GCUpgradeGangSkillRsp& raised) {
    _info.gangSkillMap[raised.gangSkillId] = raised.gangSkillLevel;
}
void GangManager::onGCBannerUpgradeRsp(const GCBannerUpgradeRsp& raised) {
    _info.bannerLevel = raised.bannerLevel;
    _info.bannerExp = raised.bannerExp;
}
void GangManager::onGCFeedGangBossRsp(const GCFeedGangBossRsp& fed) {
    _info.gangBossLevel = fed.gangBossLevel;
    _info.bossExp = fed.bossExp;
}

// ---- screens

void GangManager::openGangModule() {
    if (isGangMember()) openScreen(GangMainData{});
    else openScreen(GangMainData{GangDef::GANG_PAGE_LIST});
}
void GangManager::openCheckPlayer(const GangMember& member) {
    openScreen(CheckRoleData{member.memberId, member.memberName});
}
void GangManager::oncAddFriend(const GangMember& member) { the<FriendManager>().onAddFriendReq(member.memberId); }

} // namespace zk
