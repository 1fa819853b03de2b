#pragma once
#include "module/common/fight/FightParts.h"

namespace zk {

// What is missing stays as it is.
struct GangBossInfoData {
    std::optional<double> progress{};                // life that the boss has left, in percent
    std::optional<std::vector<HurtRank>> rankList{}; // the player's own place first
    TapFunc findBossFunc{};                          // only at the beginning
};

// The guild's boss in its city while it is alive.
class GangBossInfoPage : public FightPage {
public:
    using FightPage::FightPage;
    void updatePage(const GangBossInfoData& data);

protected:
    void doLoad(const Data& loadData) override;

private:
    BossLife* _life = nullptr;
    HurtRanks* _ranks = nullptr;
};

struct GangInfoData {
    std::optional<std::string> txt1{}, txt2{}; // how it stands
    TapFunc feedFunc{};                        // these only at the beginning
    std::string callTxt{};
    TapFunc callFunc{};
};

// The same while there is none: when it comes, and how it is fed and called.
class GangInfoPage : public FightPage {
public:
    using FightPage::FightPage;
    void updatePage(const GangInfoData& data);

protected:
    void doLoad(const Data& loadData) override;

private:
    Label* _first = nullptr;
    RichText* _second = nullptr;
};

struct TeamHurtRankData {
    std::vector<HurtRank> hurtList{};
};

// What each member of the team has done in a copy.
class TeamHurtRankPage : public FightPage {
public:
    using FightPage::FightPage;
    void updatePage(const TeamHurtRankData& data);

protected:
    void doLoad(const Data& loadData) override;

private:
    Node *_ground = nullptr, *_rows = nullptr;
};

} // namespace zk
