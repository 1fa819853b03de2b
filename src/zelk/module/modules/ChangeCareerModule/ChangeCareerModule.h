#pragma once
#include "module/common/window/BgPage.h"
#include "module/modules/ChangeCareerModule/TransferScreen.h"

namespace zk {

// The four career transfers, a tab each. Those that are still far ahead have none.
class ChangeCareerModule : public TransferScreen {
public:
    void dispose() override;

protected:
    void build() override;
    void show(const Data&) override;

private:
    std::vector<BgTab> getTabList() const;
    void showPage(int transfer);

    Ref<BgPage> _frame;
};

} // namespace zk
