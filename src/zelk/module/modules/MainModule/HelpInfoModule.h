#pragma once
#include "module/UIModule.h"
#include "module/common/window/HelpInfoPage.h"

namespace zk {

// Rules and help texts over whatever screen is up.
class HelpInfoModule : public UIModule {
protected:
    void doLoad(const Data& loadData) override;
    void doUnLoad(const Data& loadData) override;

private:
    Ref<HelpInfoPage> _page;
};

} // namespace zk
