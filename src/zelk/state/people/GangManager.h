#pragma once
#include "base/Numbers.h"
#include "core/Tables.h"
#include "protocol/GangDef.h"
#include "protocol/Guild.h"
#include "protocol/GuildWarehouse.h"
#include "protocol/Territory.h"
#include "state/item/BagManager.h"
#include "tables/Gang.h"

namespace zk {

// The player's guild, as the server told it last. Pages may write into its records.
class GangManager : public BaseManager {
public:
    static constexpr int GANG_MAIL_FUNID = 116001; // function that opens the guild's mail
    static constexpr int CITY_SCENE = 105109;      // the guild's own place

    void registerAll(bool isRegister) override;
    void clear() override;

    // ---- who he is in it
    bool isGangMember() const;
    bool isGangBangZhu() const { return getPlayerPost() == GangPost::Leader; } // he leads it
    bool isSecondWang() const { return getPlayerPost() == GangPost::ViceLeader; }
    bool isOfficer() const { return isGangMember() && getPlayerPost() <= GangPost::Elder; }
    GangPost getPlayerPost() const; // Outside without a guild
    void setPlayerPost(GangPost post);
    static std::string getPostStr(GangPost post);

    // ---- the guild and its members
    GangRecord& getGangInfoData() { return _info.gangData; }
    GangConfig* getGangCfg() const; // of its level; nothing past the top
    std::int64_t getGangPower() const;
    // Members of a greater guild gain more merit and money with it.
    double getRewardRate() const { return 1 + .05 * (double(_info.gangData.level) - 1); }
    std::vector<Reward> atRewardRate(std::vector<Reward> rewards) const; // as they get them
    std::vector<GangMember*> getGangMemberData();                        // the leader first, then by post and power
    GangMember* getBangZhuInfo();                    // the leader; nothing before the members are known
    GangMember* getMember(const PlayerId& playerId); // nothing for others
    void setGangMemberData(const GCGangChangeNotify& change);
    void setNoticeText(std::string text) { _info.gangData.notice = std::move(text); }
    bool getHaveGangListFlag() const { return _hasGangList; }   // the server has told which guilds there are
    int getGiftState() const { return _giftState.value_or(0); } // above 0 once the wage of the day is claimed

    // ---- letting others in
    int getHaveRequest() const { return _info.haveRequest; } // 1 while somebody waits for an answer
    void setHaveRequest(int to);
    const std::vector<GangApplicant>& getApplyInfo() const { return _applicants; }
    bool isVipAutoJoinGang() const { return _info.vipAutoAdd > 0; }
    void setVipAutoJoinGang(bool to) { _info.vipAutoAdd = to; }
    Price getCreateGangMoney() const;
    ItemCount getCreateGangProp() const;

    // ---- mails to all members
    int getCanInputTitleNum() const; // characters
    int getCanInputContentNum() const;
    int getDailyMaxUseSendCount() const;
    int getUseSendMailCount() const { return _info.sendMailCount; }
    bool isEnoughSendMailCout() const { return getUseSendMailCount() < getDailyMaxUseSendCount(); }

    // ---- the warehouse
    static constexpr int OwnItem = 0; // place of what the guild itself offers without end
    std::int64_t getRoomMoneyValue(); // the player's tribute, which pays there
    void setRoomMoneyValue(std::int64_t value);
    const ItemMap& getWareHouseItemCellData() const { return _room; }
    void setRoomItemCellData(int pos, Ref<ItemData> item = {}); // nothing empties the place
    static std::vector<Ref<ItemData>> getRoomArrayData(const ItemMap& items);
    ItemMap getBagNotBindItemsMap() const; // what the player can save there
    static std::vector<Ref<ItemData>> getBagNotBindItemsArray(const ItemMap& items) { return getRoomArrayData(items); }
    enum Deal { SaveIn = 1, TakeOut = 2 };
    std::int64_t getUnitPrice(const ItemData& item, Deal deal) const; // of one piece, 0 for what has no price
    std::int64_t getSumUnitPrice(const ItemMap& items, Deal deal) const;
    int getGangRoomCapacity() const;
    bool isCanSaveInRoom(ItemId itemId) const;
    bool isCanUseRoomItem(ItemId itemId) const;
    struct Trend {
        bool isShown = false, isUp = true;
    };
    Trend getTrendFlag(const ItemData& item) const; // compared with what the player wears
    std::set<ItemId> noCanSaveInList{0x20030101, 0x20030106};

    // Choices of the rule by which the warehouse is cleaned: their texts and ids.
    struct BoxData {
        std::vector<std::string> texts;
        std::vector<int> ids;
    };
    static BoxData getGrowStepBoxData();
    static BoxData getGrowQualityBoxData();
    static BoxData getGrowStarBoxData();
    static int getSelectBoxIndex(const std::vector<int>& ids, int value); // from 1, 0 for one that isn't there

    // ---- donations
    std::vector<std::string> getGangTagCfg() const; // names of the rankings
    std::vector<GangMember*> getDayDonateList();    // best first
    std::vector<GangMember*> getDonateList();
    int getDonateCount() const { return _info.donateCount; } // tokens of the day
    void setDonateCount(int to) { _info.donateCount = to; }
    void setGangMoney(std::optional<std::int64_t> day, std::optional<std::int64_t> total); // the player's contribution

    // ---- skills
    std::vector<GangSkillConfig*> getGangSkillCfg() const;
    Table<AttributeSkillConfig>& getAttributeSkillCfg() const;
    const std::map<int, int>& getSkillData() const { return _info.gangSkillMap; }

    // ---- the boss, by stage; 0 is the super boss
    int getBossLevel() const { return _info.gangBossLevel; }
    std::int64_t getBossExp() const { return _info.bossExp; }
    std::string getBossId(int stage) const; // its figure
    std::string getBossName(int stage) const;
    std::int64_t getBossUpdataExp(int stage) const;
    int getBossUpdataMaxLevel() const;
    std::vector<Reward> getBossReward(int stage) const;
    std::vector<Reward> getKillBossReward() const { return getBossReward(getBossLevel()); }
    std::vector<Reward> getBossDropReward() const; // of the super boss
    ItemId getFeedPropsId() const;
    std::int64_t getBossCost() const; // of a super call
    const std::string& getNearPlayer() const { return _info.nearPlayer; }
    bool firstBossIsCalled() const { return _info.firstBossState > 0; }
    void setFirstBossState(int to) { _info.firstBossState = to; }
    bool getSuperBossState() const { return _info.superBossState > 0; }
    void setSuperBossState(int to) { _info.superBossState = to; }
    ItemId getGangBossByMonsterId(std::uint32_t monsterId) const; // its shield's gift, 0 for other monsters

    // ---- the banner, by level
    int getBannerLevel() const { return _info.bannerLevel; }
    void setBannerLevel(int to) { _info.bannerLevel = to; }
    std::int64_t getBannerExp() const { return _info.bannerExp; }
    void setBannerExp(std::int64_t to) { _info.bannerExp = to; }
    GangBannerConfig getBannerCfg(int level) const; // an empty one past the top
    std::int64_t getBannerNextExp(int level) const { return getBannerCfg(level).exp; }
    std::vector<ItemAttr> getBannerProp(int level) const { return getBannerCfg(level).prop; }
    std::vector<ItemAttr> getMasterProp(int level) const { return getBannerCfg(level).masterProp; }
    int getGangActExp(int level) const { return getBannerCfg(level).actExp; }
    std::int64_t getBannerMaxHp(int level) const { return getBannerCfg(level).maxHp; }
    std::string getFlagAnimation(int level) const { return getBannerCfg(level).animation; }
    std::int64_t getZhanDouLi(int level) const; // the power that it gives
    int getFlagMaxLevel() const;
    std::string getFlagEffec() const; // how much its buff raises, "5%"

    // ---- activities
    struct Activity {
        int time = 0; // seconds that it still runs; below 0 until it begins
        GangActivityConfig cfg;
    };
    std::optional<Activity> getActivityData() const;
    int getActivityState() const { return _newActivity; } // one that the player hasn't looked at: its row, 0 for none
    void setActivityState(int to = 0);
    bool isInActivityTime() const; // the boss can be called
    std::vector<GangTokenConfig*> getBossTokenCfg() const;
    void enterGangCity();

    // ---- what is to be done, by the page that tells it
    const std::map<int, bool>& getRedStateInfo() const { return _red; }
    void updateRedInfoData();
    void updateRadInfo(std::string_view reminder, bool to); // "noGang": the player could join a guild
    void cleanRedState();

    // ---- screens
    void openGangModule(); // or the list of guilds for a player who has none
    void openGangMainModule() { openGangModule(); }
    void reOpenGangModule();                        // as the player's membership is now
    void openCheckPlayer(const GangMember& member); // with all that he wears
    void oncAddFriend(const GangMember& member);
    void openChat(const GangMember& member);
    static std::string getTextNum(int number); // file of a numeral's picture, under word/

private:
    void onGCGangInfoRsp(const GCGangInfoRsp& answer);
    void onGCGangChangeNotify(const GCGangChangeNotify& change);
    void onGCGangListRsp(const GCGangListRsp&) { _hasGangList = true; }
    void onGCApplyGangListRsp(const GCApplyGangListRsp& list) { _applicants = list.applyList; }
    void onGCGangInviteNotify(const GCGangInviteNotify& invited);
    void onGCGetGangGiftStatusRsp(const GCGetGangGiftStatusRsp& gift);
    void onGCSendEmailRsp(const GCSendEmailRsp&) { _info.sendMailCount = addClamped(_info.sendMailCount, 1); }
    void onGCWarehouseNotify(const GCWarehouseNotify& changed);
    void onGCCleanGangWareHouseRsp(const GCCleanGangWareHouseRsp& cleaned);
    void onGCUpgradeGangSkillRsp(const GCUpgradeGangSkillRsp& raised);
    void onGCBannerUpgradeRsp(const GCBannerUpgradeRsp& raised);
    void onGCFeedGangBossRsp(const GCFeedGangBossRsp& fed);
    void onGCCallBossRsp(const GCCallBossRsp& called);
    void onGCGangActivityStartNotify(const GCGangActivityStartNotify& start);
    void onGCGangActivityStopNotify(const GCGangActivityStopNotify&);
    void onGCGetLigeanceRedStateRsp(const GCGetLigeanceRedStateRsp& reward);
    void onGCExitGangRsp(const GCExitGangRsp&) { leave(); }
    void onGCDeleteGangNotify(const GCDeleteGangNotify&) { leave(); }
    void onReconnected() { _room.clear(); } // all of it is told anew
    void leave();
    const GangBossConfig* bossOf(int stage) const;

    GCGangInfoRsp _info;
    std::vector<GangApplicant> _applicants;
    std::map<GangId, double> _invitedAt; // when each guild has last asked him
    ItemMap _room;
    std::map<int, bool> _red;
    bool _hasGangList = false, _canJoin = false, _canClaim = false;
    std::optional<int> _giftState{};     // missing until it is told
    int _activity = 0, _newActivity = 0; // rows of their table
    std::int64_t _activityEnd = 0;       // when it ends, or begins
    bool _activityRuns = false;
};

} // namespace zk
