#include "protocol/Player.h"

#include "core/Tables.h"
#include "practice/PracticeServer.h"
#include "protocol/Fashion.h"
#include "protocol/Growth.h"
#include "protocol/Realm.h"
#include "protocol/Recharge.h"
#include "protocol/Rubbles.h"
#include "protocol/Shop.h"
#include "tables/Shop.h"

#include <algorithm>

// What a player of the practice game has beside his bag, and what he has set.
namespace zk {
namespace {

constexpr int BagShopBuy = 6; // why the bag gains it

struct HangupSettings {
    std::map<int, int> states{};
    ZK_FIELDS(states)
};

const PracticeItem cloudRobe(0x20A00001, [](PracticePlayer& player, int) {
    GCAddFashionNotify gained{{{.fashionId = 0x20A00001 & 0xFFFF, .fashionStar = 1}}};
    auto& own = player.data<GCAddFashionNotify>().fashionList;
    if (!std::ranges::count(own, gained.fashionList[0].fashionId, &FashionRecord::fashionId))
        own.push_back(gained.fashionList[0]);
    player.send(gained);
});

} // namespace

ZK_ANSWER(CGHangupSettingReq) { player.send(GCHangupSettingRsp{player.data<HangupSettings>().states}); }
ZK_ANSWER(CGSaveHangupSettingReq) {
    for (const auto& [id, state] : request.states) player.data<HangupSettings>().states[id] = state;
}

ZK_ANSWER(CGBagShopBuyReq) {
    const BagShopConfig* goods = require<BagShopConfig>().find(request.itemId);
    if (!goods || request.count < 1 || request.count > 999) return;
    if (player.pay(goods->buyPriceType, goods->buyPriceValue * request.count))
        player.giveItem(request.itemId, goods->count * request.count, goods->bind, BagShopBuy);
}

ZK_NEW_ROLE {
    player.data<GCGrowthSystemRsp>() = {
        {{.type = 1, .level = 12}, {.type = 2, .level = 8}, {.type = 3, .level = 5}, {.type = 4, .level = 10}}};
    player.data<GCTitleDataRsp>() = {{{1, {}}}};
    player.data<GCGetFirstAwardDataRsp>() = {
        .firstAwardFlag = {{1, {.state = FirstRechargeState::kFinish, .curRecharge = 600}}}};
}

ZK_ON_ENTER {
    player.send(player.data<GCGrowthSystemRsp>());
    player.send(player.data<GCAddFashionNotify>());
    player.send(player.data<GCTitleDataRsp>());
    player.send(player.data<GCGetFirstAwardDataRsp>());
}

} // namespace zk
