#pragma once
#include "core/Processable.h"

namespace zk {

// What the character does while his player is away, and what the player hears of it when he is back.
class OfflineHangupManager : public Disposable {
public:
    void showOfflineTips(); // after entering: what was won, or that little offline time is left
    void gotoShopBuyCard(); // the shop, on the card for more offline time
};

} // namespace zk
