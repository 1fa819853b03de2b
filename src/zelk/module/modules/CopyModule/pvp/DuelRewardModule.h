#pragma once
#include "module/UIModule.h"
#include "tables/Values.h"

namespace zk {

class ListRow;

// What the places of a duel's ranking bring.
class DuelRewardModule : public UIModule {
protected:
    struct Tier {
        std::string title;
        std::vector<Reward> rewards;
    };
    virtual std::vector<Tier> tiers() const = 0;

    void doLoad(const Data& loadData) override;

private:
    void fillRow(ListRow& row);
    void onClose();

    std::vector<Tier> _tiers;
};

} // namespace zk
