#pragma once
#include "base/Callback.h"
#include "core/Processable.h"
#include "protocol/Friend.h"

#include <array>
#include <optional>

namespace zk {

// Asks for the rankings by flowers and keeps them, and which one is chosen.
class FlowerRankProcessor : public Processable {
public:
    struct Ranking {
        std::vector<FriendFlowerRow> rows; // best first
        PlayerLooks leader;
    };
    explicit FlowerRankProcessor(Callback<void()> changed) : _changed(std::move(changed)) {}

    void reLoadData() { request(CGOpenFlowerSortReq{}); }
    int getSelectedIndex() const { return _selected; }
    Ranking* getCurRankData(); // nothing before they have come, or for a tab without one
    void onChoseRank(int index);

protected:
    void registerAll(bool isRegister) override {
        registerCmd(&FlowerRankProcessor::onGCOpenFlowerSortRsp, isRegister);
        registerCmd(&FlowerRankProcessor::onGCPresentFriendFlowerRsp, isRegister);
        registerCmd(&FlowerRankProcessor::onGCFriendFlowerNotify, isRegister);
    }
    void doLoad(const Data&) override { _selected = 1; }

private:
    void onGCOpenFlowerSortRsp(const GCOpenFlowerSortRsp& all);
    void onGCPresentFriendFlowerRsp(const GCPresentFriendFlowerRsp&) { onFlowers(); }
    void onGCFriendFlowerNotify(const GCFriendFlowerNotify&) { onFlowers(); }
    void onFlowers() { // he may have given them out of a ranking, which they count in
        if (_rankings) reLoadData();
    }

    Callback<void()> _changed;
    std::optional<std::array<Ranking, 2>> _rankings; // fresh flowers, protecting ones
    int _selected = 1;
};

} // namespace zk
