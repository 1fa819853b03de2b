#pragma once
#include "core/Processable.h"
#include "protocol/Homeland.h"
#include "tables/Homeland.h"

namespace zk {

// The homes of the players: all of them as a list, and the one in which the player stands as a whole.
class HomelandManager : public BaseManager {
public:
    // What the buttons at a place of the home are about, whose home it is, and who talks to the player.
    enum class IconType { Booze = 1, Boss, Grass, Spa };
    enum class InfoType { Self = 1, Other };
    enum class NpcTalkType { SelfHome = 1, OtherHome, MainBuildNpc };

    void registerAll(bool isRegister) override;
    void clear() override;

    // ---- the list
    void onRequestListData() { request(CGGetHomeListReq{}); }
    const std::vector<HomeRow>& getHomeList() const { return _list; }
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
    int getHomeWenLevel() const { return _home.wenLevel; } // of the spring, 0 without one
    int getHomeBossGardenLevel() const { return _home.bossGardenLevel; }
    bool isOpenHomeBossGarden() const { return getHomeLevel() >= getUpgradeBossGardenNeedHouseLevelByLevel(1); }
    const std::string& getHomeName() const { return _home.homeName; }
    InfoType getHomeInfoType() const;
    std::string getSpaRetainTimeStr() const; // time left in the spring today, "" for none
    void findWaySpaWaterArea() const { findWay(getHomeSteadCfg().water); }
    void findWaySpaArea() const { findWay(getHomeSteadCfg().spa); }
    void findWayGrassArea() const { findWay(getHomeSteadCfg().grass); }
    void findWayBossArea() const { findWay(getHomeSteadCfg().boss); }
    void findWayBoozeArea() const { findWay(getHomeSteadCfg().booze); }

    // ---- raising its parts: a HomeUpgradeType, or HomeGarden
    int getUpgradeLevel(int part) const;
    const HomeUpgradeConfig* getUpgradeCfg(int part, int level) const; // nothing past the top
    Price getUpgradeCostUpgradeType(int part, int level) const;
    std::string getResumeTextByUpgradeType(int part, int level) const; // "300家园币"
    int getUpgradeBossGardenNeedHouseLevelByLevel(int level) const;
    // Whether the next level lacks nothing but the money, and whether that is there, too.
    bool isEngouhNeedByUpgradeType(int part) const;
    bool isEngouhCostByUpgradeType(int part) const;
    HomeBossRipenConfig* getHomeBossRipenCfgByLevel(int level) const;

private:
    void findWay(const MapPos& place) const;
    template <class Answer> void onHome(const Answer& answer) { _home = answer.homeData; }
    void onGCGetHomeListRsp(const GCGetHomeListRsp& all) { _list = all.homeList; }
    void onGCBuildHomeNotify(const GCBuildHomeNotify& built);
    void onGCHomeOpenRsp(const GCHomeOpenRsp& opened);

    std::vector<HomeRow> _list;
    HomeData _home;
};

} // namespace zk
