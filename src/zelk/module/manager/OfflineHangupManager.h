#pragma once
#include "core/Processable.h"
#include "protocol/Records.h"

namespace zk {

// What the character does while his player is away, and what the player hears of it when he is back.
class OfflineHangupManager : public Disposable {
public:
    void showOfflineTips();                                               // after entering: what was won
    static constexpr ItemId getOfflineTimeItemId() { return 0x20710004; } // the card for more offline time
    void gotoShopBuyCard();                                               // the shop, on the card for more offline time
};

} // namespace zk
