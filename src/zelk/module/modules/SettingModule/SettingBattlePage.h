#pragma once
#include "module/BasePage.h"

namespace zk {

// Only whether the hero flies by himself, once the player knows his way around. No tab leads here yet.
class SettingBattlePage : public BasePage {
public:
    using BasePage::BasePage;

protected:
    void doLoad(const Data& loadData) override;
};

} // namespace zk
