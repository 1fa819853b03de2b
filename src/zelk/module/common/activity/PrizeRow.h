#pragma once
#include "engine/ListView.h"
#include "module/common/activity/PrizeButton.h"
#include "module/common/item/ItemCell.h"

#include <string_view>

namespace zk {

struct PrizeRowOptions {
    Size size{607, 112};        // of a narrower one all is smaller
    std::string_view instead{}; // a word in place of the button, such as for prizes that come by mail
    bool isAlive = false;       // see PrizeLook
};

// A prize of an activity in its row of the list: what it takes, in light rich text, what it is, and where it is taken:
//
//     fillPrize(row, title, prize.prize, state)->progress(paid, prize.rechargeGold)->onTake({this, take});
PrizeButton* fillPrize(ListRow& row, std::string_view title, const RewardList& prizes, AMState state,
                       const PrizeRowOptions& options = {});

} // namespace zk
