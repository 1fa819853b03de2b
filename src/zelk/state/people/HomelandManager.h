#pragma once
#include "base/Numbers.h"
#include "core/Processable.h"
#include "protocol/Homeland.h"
#include "state/item/ItemData.h"
#include "tables/Homeland.h"

namespace zk {

// The homes of the players: all of them as a list, and the one in which the player stands as a whole.
class HomelandManager : public BaseManager {
public:
    // What the buttons at a place of the home are about, whose home it is, and who talks to the player.
    enum class IconType { Booze = 1, Boss, Grass, Spa };
    enum class InfoType { Self = 1, Other };
    enum class NpcTalkType { SelfHome = 1, OtherHome, MainBuildNpc };
    enum SetSkinType : int { HouseSkin = 1, WallSkin, SeeDoorDog };

    void registerAll(bool isRegister) override;
    void clear() override;

    // ---- the list
    void onRequestListData() { request(CGGetHomeListReq{}); }
    const std::vector<HomeRow>& getHomeList() const { return _list; }
    bool isListKnown() const { return _listKnown; } // before that nobody seems to have a home
    // Others' homes as TeamsManager::getTeamsTagCfg() names them: of friends, of the guild, and all.
    std::vector<std::vector<HomeRow>> getCanVisitListData() const;
    std::vector<HomeRow> getSearchListByName(std::string_view name) const; // whose owners' names hold it
    const HomeRow* getHome(const PlayerId& playerId) const;                // nothing for who has none
    HomeState getPlayerHomeStateByPlayerId(const PlayerId& playerId) const;
    int getSceneLineByPlayerId(const PlayerId& playerId) const; // 0 when it can't be entered
    bool isCreateMyHome() const;
    int getMyHomeSceneLine() const;
    void gotoHomeScene(int line = 0); // 0: his own
    const HomeSteadConfig& getHomeSteadCfg() const;
    int getHomeOpenLevel() const { return getHomeSteadCfg().openLevel; }
    Price getUnLockHomeCost() const { return getHomeSteadCfg().unLockCost; }

    // ---- the home in which he stands, or stood last
    bool isInHomeScene() const;
    bool isInMyHomeScene() const;
    const HomeData& getHomeData() const { return _home; }
    int getHomeLevel() const { return _home.homeLevel; }
    int getHomeGateLevel() const { return _home.gateLevel; }
    bool isOpenHomeGate() const { return _home.gateLevel > 0; }
    int getHomeWenLevel() const { return _home.wenLevel; } // of the spring, 0 without one
    bool isBuildSpa() const { return _home.wenLevel > 0; }
    int getHomeBossGardenLevel() const { return _home.bossGardenLevel; }
    bool isOpenHomeBossGarden() const { return getHomeLevel() >= getUpgradeBossGardenNeedHouseLevelByLevel(1); }
    const std::string& getHomeName() const { return _home.homeName; }
    InfoType getHomeInfoType() const;
    std::vector<std::string> getHomeInfoBtnTextCfg(bool isOtherHome) const; // buttons of its panel
    struct Icons {
        std::vector<std::string> icon, iconName;
        std::string timeStr;
    };
    Icons getConstructIconDataByType(IconType type) const;                // buttons at one of its places
    const HomeNpcTalkConfig* getNpcTalkCfgByType(NpcTalkType type) const; // nothing for an unknown one
    std::string getHomeLogCfgShowByType(int logId) const;                 // empty for an unknown kind
    void findWaySpaWaterArea() const { findWay(getHomeSteadCfg().water); }
    void findWaySpaArea() const { findWay(getHomeSteadCfg().spa); }
    void findWayLeaveSpaArea() const { findWay(getHomeSteadCfg().spa); }
    void findWayGrassArea() const { findWay(getHomeSteadCfg().grass); }
    void findWayBossArea() const { findWay(getHomeSteadCfg().boss); }
    void findWayBoozeArea() const { findWay(getHomeSteadCfg().booze); }
    MapPos getBossBirthPos() const { return getHomeSteadCfg().boss; }

    // ---- the spring
    bool isInHomeSpaWaterArea() const;
    std::string getSpaRetainTimeStr() const; // time left in the spring today, "" for none
    int getGainHomeBi() const { return _home.gainHomeBi; }
    std::string getSpaInfoEffectByLevel(int level) const;
    void buildSpa() { request(CGHomeBuildWenReq{}); }

    // ---- raising its parts: a HomeUpgradeType, or HomeGarden
    int getUpgradeLevel(int part) const;
    const HomeUpgradeConfig* getUpgradeCfg(int part, int level) const; // nothing past the top
    bool isMaxLevel(int part) const { return !getUpgradeCfg(part, addClamped(getUpgradeLevel(part), 1)); }
    Price getUpgradeCostUpgradeType(int part, int level) const;
    std::string getResumeTextByUpgradeType(int part, int level) const;  // "300家园币"
    std::string getUpgradeNeedByUpgradeType(int part, int level) const; // what its next level needs
    std::string getUpgradeEffectByUpgradeType(int part, int level) const;
    std::string getUpgradeTitleByUpgradeType(int part, int level) const;
    std::string getPartImage(int part, int level) const; // how it looks then, empty for level 0
    struct Preview {
        int level = 0;
        std::string priviewTitle, priviewImg;
    };
    std::vector<Preview> getPriviewCfgByUpgradeType(int part) const; // its looks, with the levels that bring them
    int getUpgradeBossGardenNeedHouseLevelByLevel(int level) const;
    // The part whose level is too low for the next one: a HomeUpgradeType or HomeGarden, 0 for none.
    int getMissingPart(int part) const;
    // Whether the next level lacks nothing but the money, and whether that is there, too.
    bool isEngouhNeedByUpgradeType(int part) const;
    bool isEngouhCostByUpgradeType(int part) const;
    HomeBossRipenConfig* getHomeBossRipenCfgByLevel(int level) const;
    std::vector<HomeBossRipenConfig*> getHomeBossRipenCfg() const;

    // ---- its looks
    struct SkinRow {
        std::string title;
        std::vector<int> listData; // looks by their skinType
    };
    std::vector<SkinRow> getOptionPriviewCfg() const; // by SetSkinType, from 1
    const HomeSkinConfig* getSkinCfg(int skinType) const;
    int getSkinWorn(int setType) const; // 0 for none
    bool isActiveSkinBySkinId(int skinType) const;
    Price getBuySkinCostBySkinId(int skinType) const;
    const HomeSkinConfig* getSeeDoorDog() const { return getSkinCfg(_home.seeDoorDogKey); } // nothing without one
    std::string getHomeSeeDoorDogName() const;

    // ---- closing it
    int getCloseHomeRetainTime() const; // seconds
    std::string getCloseHomeRetainTimeStr() const;

    // ---- its field
    std::vector<Ref<ItemData>> getGrassSeedChoseListData() const;
    bool isRipe(const HomeBed& bed) const;
    void sow(ItemId seed, int bed) { request(CGHomeFieldReq{HomeFieldWork::Sow, bed, seed}); }
    void waterField() const;
    std::int64_t getRipenCost() const; // gold for all that grows there, 0 when nothing does
    void ripenField() { request(CGHomeFieldReq{HomeFieldWork::Ripen}); }
    void harvest(int bed = 0) const; // all that is ripe

    // ---- its tree
    void popTreeWindow(); // once a login, when the tree can hold no more
    bool isActivitySuperRabbit() const;
    struct Piles {
        std::uint32_t moneyAniId = 0, expAniId = 0;
        int moneyState = 0;
    };
    Piles getMoenyExpAnimationId() const; // that show how full it is
    std::vector<std::string> getRabbitTexts() const;
    std::string getRabbitHelpText() const;
    std::string getRabbitStockTexts() const;

    // ---- banquets at home
    std::vector<const BoozeGrade*> getHomeBoozeCfg() const;
    const BoozeGrade* getHomeBoozeCfgByType(int boozeType) const;     // nothing for an unknown one
    int getBoozeTimeLongCfgByType(int boozeType, int timeType) const; // minutes until it begins
    std::string getBoozeDetailStr(int boozeType) const;
    bool isGoingBoozeByType(int boozeType, int timeType) const {
        return isReservationBooze() && _booked.boozeType == boozeType && _booked.timeType == timeType;
    }
    bool isReservationBooze() const { return _booked.boozeType > 0; }

private:
    void findWay(const MapPos& place) const;
    template <class Answer> void onHome(const Answer& answer);
    void onGCGetHomeListRsp(const GCGetHomeListRsp& all) { _list = all.homeList, _listKnown = true; }
    void onGCBuildHomeNotify(const GCBuildHomeNotify& built);
    void onGCHomeOpenRsp(const GCHomeOpenRsp& opened);
    void onGCOrderHomeBoozeRsp(const GCOrderHomeBoozeRsp& ordered) { _booked = {ordered.boozeType, ordered.timeType}; }
    void onGChomeBoozeNotify(const GChomeBoozeNotify& booked) { _booked = booked; }
    void onEntered();
    void onNewDay();
    void onSecond();
    double treeFill() const; // 0 to 1

    std::vector<HomeRow> _list;
    HomeData _home;
    std::int64_t _told = 0; // when, in seconds
    GChomeBoozeNotify _booked;
    bool _treeShown = false, _listKnown = false;
};

} // namespace zk
