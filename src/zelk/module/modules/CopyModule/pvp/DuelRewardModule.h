#pragma once
#include "module/UIModule.h"
#include "module/common/item/RewardRow.h"

namespace zk {

class ListView;

// What the places of a ranking bring, a row each.
class DuelRewardModule : public UIModule {
protected:
    struct Tier {
        std::string title;
        std::vector<Reward> rewards;
    };
    struct Look {
        std::string_view title = "pvp_reward_show";
        Size window{660, 500}, row{604, 88};
        RewardRowOptions rewards{.scale = .8f, .mine = true, .mostWidth = 400};
        std::string_view timer{}; // under which the rows come in one by one; empty for all at once
    };
    explicit DuelRewardModule(const Look& look) : _look(look) {}
    virtual std::vector<Tier> tiers() const = 0;

    void doLoad(const Data& loadData) override;
    void doUnLoad(const Data& loadData) override;

private:
    Node* addRow(const Tier& tier);
    void addNext();

    Look _look;
    std::vector<Tier> _tiers;
    Ref<ListView> _list;
};

} // namespace zk
