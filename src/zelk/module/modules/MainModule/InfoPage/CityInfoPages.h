#pragma once
#include "module/common/fight/FightParts.h"
#include "module/common/item/ItemCell.h"

namespace zk {

class DigitText;

// What is missing stays as it is.
struct CollectInfoData {
    std::optional<std::string> count{}; // "3/20"
    bool isMax = false;
    TapFunc findWayFunc{}; // these only at the beginning
    std::vector<Reward> rewardItems{};
};

// How many of the city's chests the player has collected, and what all of them bring.
class CollectInfoPage : public FightPage {
public:
    using FightPage::FightPage;
    void updatePage(const CollectInfoData& data);

protected:
    void doLoad(const Data& loadData) override;

private:
    Label* _count = nullptr;
};

struct RoastInfoData {
    std::optional<int> time{}; // seconds
    std::optional<std::int64_t> exp{};
};

// How long the bonfire burns, and what it has given.
class RoastInfoPage : public FightPage {
public:
    using FightPage::FightPage;
    void updatePage(const RoastInfoData& data);

protected:
    void doLoad(const Data& loadData) override;

private:
    Label* _time = nullptr;
    Node* _exp = nullptr;
};

} // namespace zk
