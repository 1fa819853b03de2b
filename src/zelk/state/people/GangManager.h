#pragma once
#include "core/Processable.h"
#include "protocol/GangDef.h"
#include "protocol/Guild.h"

namespace zk {

// The player's guild, as the server told it last. Pages may write into its records.
class GangManager : public BaseManager {
public:
    void registerAll(bool isRegister) override;
    void clear() override;

    bool isGangMember() const;
    bool isGangBangZhu() const { return getPlayerPost() == GangPost::Leader; } // he leads it
    bool isSecondWang() const { return getPlayerPost() == GangPost::ViceLeader; }
    GangPost getPlayerPost() const; // Outside without a guild
    static std::string getPostStr(GangPost post);

    GangRecord& getGangInfoData() { return _info.gangData; }
    // Members of a greater guild gain more with it.
    double getRewardRate() const { return 1 + .05 * (_info.gangData.level - 1); }
    GCGangInfoRsp& getGangAnswer() { return _info; } // with boss, banner, donations and skills
    std::vector<GangMember*> getGangMemberData();    // the leader first, then by post and power
    GangMember* getBangZhuInfo();                    // the leader; nothing before the members are known
    GangMember* getMember(const PlayerId& playerId); // nothing for others
    const std::map<int, int>& getSkillData() const { return _info.gangSkillMap; }
    std::int64_t getRoomMoneyValue(); // the player's tribute, the money of the guild's warehouse
    void setRoomMoneyValue(std::int64_t value);

    // What a page's tab wants to tell, by GangDef's pages.
    const std::map<int, bool>& getRedStateInfo() const { return _red; }
    void updateRedInfoData();

    // The guild's screen, or the list of guilds for a player who has none.
    void openGangModule();
    void openGangMainModule() { openGangModule(); }
    void openCheckPlayer(const GangMember& member); // with all that he wears
    void oncAddFriend(const GangMember& member);

private:
    void onGCGangInfoRsp(const GCGangInfoRsp& answer);
    void onGCGangChangeNotify(const GCGangChangeNotify& change);
    void onGCUpgradeGangSkillRsp(const GCUpgradeGangSkillRsp& raised);
    void onGCBannerUpgradeRsp(const GCBannerUpgradeRsp& raised);
    void onGCFeedGangBossRsp(const GCFeedGangBossRsp& fed);
    void onGCExitGangRsp(const GCExitGangRsp&) { clear(); }
    void onGCDeleteGangNotify(const GCDeleteGangNotify&) { clear(); }

    GCGangInfoRsp _info;
    std::map<int, bool> _red;
};

} // namespace zk
