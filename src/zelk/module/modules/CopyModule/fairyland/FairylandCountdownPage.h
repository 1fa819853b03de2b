#pragma once
#include "module/BasePage.h"

namespace zk {

// Tells that the fairyland's monsters are about to come.
class FairylandCountdownPage : public BasePage {
public:
    using BasePage::BasePage;

protected:
    void doLoad(const Data& loadData) override;
};

} // namespace zk
