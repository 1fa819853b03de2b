#pragma once
#include "module/common/fight/FightParts.h"
#include "module/common/item/ItemCell.h"

namespace zk {

struct PVPTowerEnterData {
    int level = 0; // that it takes
    std::string openTime{};
    std::vector<Reward> rewardItems{};
    Callback<void()> closeFunc{};
    TapFunc enterFunc{}, showRuleFunc{}, showLogFunc{}, showHonerShopFunc{};
};

// The way into the tower that players fight their way up.
class PVPTowerEnterPage : public FightPage {
public:
    using FightPage::FightPage;

protected:
    void doLoad(const Data& loadData) override;

private:
    void addRewards(Node* window, const std::vector<Reward>& rewards);
};

struct PVPTowerLogData {
    struct Row {
        int rank = 0;
        std::string name{};
        int maxFloor = 0;
        int killed = 0;
        int maxKilled = 0; // in one streak
        int score = 0;
    };
    std::vector<Row> logInfo{}; // best first
    Callback<void()> closeFunc{};
};

// How everybody has fared in the last climb.
class PVPTowerLogPage : public FightPage {
public:
    using FightPage::FightPage;
    void updatePage(const PVPTowerLogData& data);

protected:
    void doLoad(const Data& loadData) override;

private:
    void fillRow(ListRow& row);
    std::vector<PVPTowerLogData::Row> _rows;
    ListView* _list = nullptr;
};

// What is missing stays as it is, but for the limit and the three flags, which always count.
struct PVPTowerInfoData {
    std::optional<int> floor{};        // 1 to 9
    std::optional<std::string> tips{}; // whether the dead may fall a floor
    Color color{};
    std::optional<std::string> limitStr{};      // kills on the way up; without it buttons about the top in its place
    std::optional<std::vector<Reward>> items{}; // with their title
    std::string rewardStr{};
    std::optional<int> score{};
    std::optional<std::string> nextScore{};
    std::optional<std::vector<Reward>> nextItems{};
    bool allRewardDone = false;
    bool showTop = false, showAddon = false, showBack = false;

    // Only at the beginning
    TapFunc showFirstPageFunc{}, showRecordPageFunc{}, showAddonFunc{}, showRankPageFunc{}, showTopRewardFunc{},
        backToFunc{};
};

// The floor that the player fights on, what the next one brings, and his score.
class PVPTowerInfoPage : public FightPage {
public:
    using FightPage::FightPage;
    void updatePage(const PVPTowerInfoData& data);

protected:
    void doLoad(const Data& loadData) override;

private:
    void addFloor(Node* content, const PVPTowerInfoData& data);
    void addScore(Node* content);
    void addButtons(const PVPTowerInfoData& data);

    struct Prizes {
        Node* node = nullptr;
        std::vector<Ref<ItemCell>> cells{};
    };
    Sprite* _floor = nullptr;
    Label *_risk = nullptr, *_rewardWord = nullptr, *_score = nullptr;
    RichText *_limit = nullptr, *_next = nullptr;
    Node* _got = nullptr;
    Button *_first = nullptr, *_record = nullptr, *_addon = nullptr, *_top = nullptr, *_back = nullptr;
    Prizes _reward, _nextReward;
};

} // namespace zk
