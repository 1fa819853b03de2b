#pragma once
#include "module/common/fight/FightParts.h"
#include "module/common/item/ItemCell.h"

namespace zk {

// What is missing stays as it is.
struct PVPBossInfoData {
    std::optional<std::string> groupImg{}; // tells the player's side
    std::optional<double> progress{};      // life that the boss has left, in percent
    std::optional<std::string> gangName{}; // whom the boss belongs to
    std::optional<int> score{};
    std::optional<std::string> nextScore{};
    std::optional<std::vector<Reward>> nextItems{};

    // Only at the beginning
    std::string bufficon1{}, bufficon2{};
    TapFunc findBossFunc{};
    Callback<void(int side)> showSkillInfoFunc{}, findResPosFunc{}; // 1 the attackers', 2 the defenders'
    TapFunc showHurtRankPageFunc{}, showGangRankPageFunc{}, showPlayerRankPageFunc{};
};

// Guilds that fight over a boss: its life and owner, both sides' resources and buffs, and the player's own score.
class PVPBossInfoPage : public FightPage {
public:
    using FightPage::FightPage;
    void updatePage(const PVPBossInfoData& data);

protected:
    void doLoad(const Data& loadData) override;

private:
    void addSides(Node* content, const PVPBossInfoData& data);
    void addScore(Node* content, const PVPBossInfoData& data);

    Sprite* _side = nullptr;
    BossLife* _life = nullptr;
    Label *_gang = nullptr, *_score = nullptr;
    RichText* _next = nullptr;
    Node* _prizes = nullptr;
    std::vector<Ref<ItemCell>> _cells;
};

struct FightRank {
    int rank = 0;
    std::string name{};
    std::string score{};
};

struct PVPBossRankData {
    std::vector<FightRank> rankInfo{};
    int rank = 0; // the player's guild's
    std::int64_t score = 0;
    Callback<void()> closeFunc{};
};

// The guilds' places in the last fight, beside the way into the next.
class PVPBossRankPage : public FightPage {
public:
    using FightPage::FightPage;

protected:
    void doLoad(const Data& loadData) override;
};

struct PVPBossRankData2 {
    std::string title{};
    std::string title1{}, title2{}, title3{}; // of its columns: place, guild and score unless told otherwise
    std::vector<FightRank> rankInfo{};
    std::string txt1{}, txt2{}, txt3{}; // about the player's own place
    std::string btnTxt{};
    TapFunc showRewardFunc{};
    Callback<void()> closeFunc{};
};

// One of three rankings during the fight.
class PVPBossRankPage2 : public FightPage {
public:
    using FightPage::FightPage;

protected:
    void doLoad(const Data& loadData) override;
};

struct SideBuffData {
    std::string name{};   // in its colour
    std::string curTxt{}; // what it does now
    int floor = 0;        // how often it has been piled up
    std::int64_t res = 0;
    std::string group{}; // whose monsters yield more
    Callback<void(Node*)> findResource{};
    Callback<void()> closeFunc{};
};

// What a side's buff does, and the way to more of it.
class SkillInfoPage : public FightPage {
public:
    using FightPage::FightPage;

protected:
    void doLoad(const Data& loadData) override;
};

} // namespace zk
