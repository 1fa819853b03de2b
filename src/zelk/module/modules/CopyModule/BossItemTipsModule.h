#pragma once
#include "loaddata/Boss.h"
#include "module/UIModule.h"

namespace zk {

// Asks before something takes more items than the player has, and gold for the rest.
class BossItemTipsModule : public UIModule {
protected:
    void doLoad(const Data& loadData) override;

private:
    void onSure();

    BossItemTipsData _data;
};

} // namespace zk
