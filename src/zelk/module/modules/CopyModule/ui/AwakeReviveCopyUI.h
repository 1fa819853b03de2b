#pragma once
#include "module/BasePage.h"
#include "protocol/Tower.h"

namespace zk {

struct AwakeReviveData {
    GCGetRubbleTowerReliveTimeRsp relive{};
    Callback<void()> closeFunc{};
};

// One of the player's forms has fallen: the seconds until the next takes over, and how all of them are.
class AwakeReviveCopyUI : public BasePage {
public:
    using BasePage::BasePage;

protected:
    void doLoad(const Data& loadData) override;
};

} // namespace zk
