#pragma once
#include "base/Numbers.h"
#include "core/Processable.h"
#include "protocol/Combat.h"
#include "protocol/Login.h"
#include "protocol/Player.h"
#include "protocol/RoleProp.h"
#include "protocol/World.h"

#include <optional>

namespace zk {

struct CareerConfig;
struct PlayerExpConfig;
struct TimeZoneConfig;

// A player's properties: the present player's, or those of one who is looked at.
class PlayerRecord : public Object {
public:
    explicit PlayerRecord(RoleRecord role) : role(std::move(role)) {}

    std::int64_t getProp(int key) const; // 0 when unset
    void setProp(int key, std::int64_t value);
    std::string getText(int key) const;

    const PlayerId& getPlayerId() const { return role.playerId; }
    const std::string& getRoleName() const { return role.roleName; }
    int getCareer() const { return role.career; } // 1 the male, 2 the female one
    int getLevel() const { return role.level; }
    std::int64_t getPower() const { return role.power; }
    const std::string& getGangName() const { return role.gangName; }
    const PlayerLooks& looks() const { return role.looks; }
    std::uint32_t getAvatarId() const { return role.looks.avatarId; }
    std::uint32_t getWeaponId() const { return role.looks.weaponId; }
    std::uint32_t getFeatherId() const { return role.looks.wingId; }
    std::uint32_t getImmYouId() const { return role.looks.immYouId; }
    std::uint32_t getImmYouFairyId() const { return role.looks.immYouFairyId; }
    std::string getHeadName() const { return getText(RoleProp::headName); }
    std::string getMarryRoleName() const { return getText(RoleProp::marryRoleName); }
    std::string getChildName() const { return getText(RoleProp::childName); }
    std::string getMarryPlayerId() const; // "" when unmarried
    std::string getGangId() const;        // "" without a guild
    int getCurServerId() const;           // of the player's server
    std::int64_t getServerTime() const;   // the clock

#define ZK_GETTER(word, key)                                                                                           \
    std::int64_t word() const { return getProp(RoleProp::key); }
    // clang-format off
    ZK_GETTER(getTransLevel, transLevel) ZK_GETTER(getExp, exp) ZK_GETTER(getExpMax, expMax)
    ZK_GETTER(getVipLevel, vipLevel) ZK_GETTER(getVipExp, vipExp) ZK_GETTER(getGoldMember, goldMember)
    ZK_GETTER(getHeadId, headId) ZK_GETTER(getAwakeId, awakeId) ZK_GETTER(getFlyStep, flyStep)
    ZK_GETTER(getRealm, realm) ZK_GETTER(getCurTitle, curTitle) ZK_GETTER(getCellNum, cellNum)
    ZK_GETTER(getDepotCellNum, depotCellNum) ZK_GETTER(getGold, gold) ZK_GETTER(getTael, tael)
    ZK_GETTER(getBindGold, bindGold) ZK_GETTER(getArenaMoney, arenaMoney) ZK_GETTER(getHonourMoney, honourMoney)
    ZK_GETTER(getHomeBi, homeBi) ZK_GETTER(getRubbleEssence, rubbleEssence) ZK_GETTER(getHoneyValue, honeyValue)
    ZK_GETTER(getBossScore, bossScore) ZK_GETTER(getTreasureScore, treasureScore)
    ZK_GETTER(getTeamCopyScore, teamCopyScore) ZK_GETTER(getGangPost, gangPost) ZK_GETTER(getGangMoney, gangMoney)
    ZK_GETTER(getDayGangMoney, dayGangMoney) ZK_GETTER(getPkMode, pkMode) ZK_GETTER(getReviveCount, reviveCount)
    ZK_GETTER(getFatigueValue, fatigueValue) ZK_GETTER(getFatigueSecondValue, fatigueSecondValue)
    ZK_GETTER(getEscortTimes, escortTimes) ZK_GETTER(getRobTimes, robTimes) ZK_GETTER(getFreeTimes, freeTimes)
    ZK_GETTER(getNextEscortQuality, nextEscortQuality) ZK_GETTER(getXianYuanLevel, xianYuanLevel)
    ZK_GETTER(getXianYuanExp, xianYuanExp) ZK_GETTER(getTranslateTimes, translateTimes)
    ZK_GETTER(getDailyDevourExp, dailyDevourExp) ZK_GETTER(getImmRefineLv, immRefineLv)
    ZK_GETTER(getImmRefineExp, immRefineExp) ZK_GETTER(getHomeTreeLevel, homeTreeLevel)
    ZK_GETTER(getHomeCallBoss, homeCallBoss) ZK_GETTER(getTaskDailyNum, taskDailyNum)
    ZK_GETTER(getDailyUpdateTimes, dailyUpdateTimes) ZK_GETTER(getWisdomBookLastTime, wisdomBookLastTime)
    ZK_GETTER(getSceneId, sceneId) ZK_GETTER(getLine, line) ZK_GETTER(getCopyId, copyId) ZK_GETTER(getCamp, camp)
#undef ZK_GETTER

    RoleRecord role;
    // clang-format on
};

// The attributes that fights go by.
class BattleRecord : public Object {
public:
    std::int64_t getProp(int key) const;
    std::int64_t getHp() const { return getProp(RoleProp::hp); }
    std::int64_t getMaxHp() const { return getProp(RoleProp::maxHp); }
    PropMap values;
};

// The player: who he is, what he has and where he is.
class RoleManager : public BaseManager {
public:
    void registerAll(bool isRegister) override;
    void setHumanData(const RoleRecord& record);
    void setBattleData(const PropMap& record);
    void clear() override; // nobody is in the game

    PlayerRecord* getHumanData() const { return _human.get(); } // nothing before the login
    BattleRecord* getBattleData() const { return _battle.get(); }
    std::int64_t getProp(int key) const; // any property, 0 when unset
    // What an update brings for a property, if anything; the larger numbers count more.
    static std::optional<std::int64_t> valueIn(const GCPlayerDataUpdata& update, int key);
    PlayerId getPlayerId() const { return _human ? _human->getPlayerId() : PlayerId(); }

    int getLevel() const { return _human ? _human->getLevel() : 0; } // without transfers; 0 before the login
    int getTransLevel() const { return int(getProp(RoleProp::transLevel)); }
    int getAllLevel() const { return addClamped(getLevel(), mulClamped(10000, getTransLevel())); }
    int getAlllevelTrans() const { return getAllLevel(); }
    static std::string levelText(int allLevel); // 20060 gives "2转60级"
    bool isLevelEnough(int level, int transLevel) const { return getAllLevel() >= level + 10000 * transLevel; }

    int getSceneId() const { return int(getProp(RoleProp::sceneId)); }
    int getLine() const { return int(getProp(RoleProp::line)); }
    int getCopyId() const { return int(getProp(RoleProp::copyId)); } // 0 outside copies
    static int copyOf(int sceneId);                                  // the copy that a scene belongs to, 0 for none
    int getCopyType() const;                                         // of the scene, CopyDef::MainScene outside copies
    int getCamp() const { return int(getProp(RoleProp::camp)); }
    std::int64_t getServerOpenTime() const { return getProp(RoleProp::serverOpenTime); }
    int getOpenServerDay() const;                 // 1 on the day on which the server opened, and while that is unknown
    double getServerTimeOff() const { return 0; } // there is one clock

    int getPkValue(std::int64_t punishTime = -1) const;                      // minutes, rounded up
    int getPkBuffTime() const { return int(getProp(RoleProp::punishTime)); } // seconds left of the punishment
    std::int64_t getPkChangeTime() const { return _pkChangeTime; }
    void resetPkChangeTime();
    int getWisdomBookLeftTime() const;
    std::string getRealmImg(int realm) const;
    // How a value is shown: percentages are ten-thousandths, 250 reads "2.5%".
    std::string getAttrValue(int key, std::int64_t value, bool isPercent = false) const;

    // The points that a percentage, as a fraction, adds to an attribute of its wearer: the player, unless one is given.
    // With `worn` the attribute holds them already.
    std::int64_t getAttrValueByAddPercent(int key, double percent, bool worn,
                                          const BattleRecord* battle = nullptr) const;

    PlayerExpConfig* getPlayerExpCfg(int level) const; // nothing past the last level
    PlayerExpConfig* getCurPlayCfg() const { return getPlayerExpCfg(getLevel()); }
    CareerConfig* getCareerCfg() const;
    const TimeZoneConfig& getGlobalconfig() const;

private:
    void onGCPlayerDataUpdata(const GCPlayerDataUpdata& changes);
    void onGCOtherAttrChangeNotify(const GCOtherAttrChangeNotify& changes);
    void onGCEnterSceneRsp(const GCEnterSceneRsp& scene);
    void onGCSwitchPKModeRsp(const GCSwitchPKModeRsp& answer) { set(RoleProp::pkMode, answer.newPKMode, 0); }
    void set(int key, std::int64_t value, int reason);
    void takeIn(const PropMap& values, int reason);

    Ref<PlayerRecord> _human;
    Ref<BattleRecord> _battle;
    std::int64_t _pkChangeTime = 0;
};

} // namespace zk
