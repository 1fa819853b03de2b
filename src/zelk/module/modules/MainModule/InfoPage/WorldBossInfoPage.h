#pragma once
#include "module/common/fight/FightParts.h"

namespace zk {

// What is missing stays as it is. Percentages count to 100.
struct WorldBossInfoData {
    std::optional<double> hpValue{};   // life that the boss has left
    std::optional<double> hurtValue{}; // the player's share of the damage, or his team's
    std::optional<std::vector<HurtRank>> rankList{};
    std::optional<int> pilaodu{};  // his fatigue; the page has a line for it only when it begins with one
    bool isShowAscription = false; // the first of the ranking owns the boss
    bool noHongBao = false;        // no red packets this time

    // Only at the beginning
    bool isTeam = false;
    std::string btnName{}; // of the lower left button
    bool isNotShowHuDunBtn = false;
    TapFunc showShieldGiftFunc{};
    TapFunc showGangGiftFunc{}; // without it there are no red packets
    TapFunc showHelpInfoFunc{};
    TapFunc findBossFunc{};
};

// The boss that the player stands at: its life, who has hurt it most, and ways to its gifts.
class WorldBossInfoPage : public FightPage {
public:
    using FightPage::FightPage;
    void updatePage(const WorldBossInfoData& data);

protected:
    void doLoad(const Data& loadData) override;

private:
    void addButtons(const WorldBossInfoData& data);

    BossLife* _life = nullptr;
    HurtRanks* _ranks = nullptr;
    RichText *_own = nullptr, *_tired = nullptr;
    Button* _redPacket = nullptr;
    std::string _ownWord;
};

struct WorldBossListData {
    std::optional<std::vector<SceneBoss>> bossList{};
    std::optional<int> pilaodu{};
    TapFunc findFunc{}; // the button's name is the boss's id
};

// All bosses of the scene, while the player stands at none.
class WorldBossListPage : public FightPage {
public:
    using FightPage::FightPage;
    void updatePage(const WorldBossListData& data);
    void updateItemTxt(const std::map<std::uint32_t, std::string>& texts); // by boss: when it is back

protected:
    void doLoad(const Data& loadData) override;

private:
    BossList* _list = nullptr;
    RichText* _tired = nullptr;
};

// The other bosses, beside the page of the one that he stands at.
class WorldBossOtherListPage : public FightPage {
public:
    using FightPage::FightPage;
    void updatePage(const WorldBossListData& data);

protected:
    void doLoad(const Data& loadData) override;

private:
    BossList* _list = nullptr;
};

struct WorldBossShieldGiftData {
    ItemId shieldGiftId = 0;
    Callback<void()> closeFunc{};
};

// The chest in the boss's shield.
class WorldBossShieldGiftPage : public FightPage {
public:
    using FightPage::FightPage;

protected:
    void doLoad(const Data& loadData) override;
};

struct WorldBossGangGiftData {
    std::string name{}; // whom the pool is credited to
    std::int64_t num = 0;
    std::string gangName{};
    Callback<void()> closeFunc{};
};

// The pool of the boss's red packets.
class WorldBossGangGiftPage : public FightPage {
public:
    using FightPage::FightPage;

protected:
    void doLoad(const Data& loadData) override;
};

} // namespace zk
