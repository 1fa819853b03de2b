#pragma once
#include "module/UIModule.h"
#include "module/common/BgPage.h"

namespace zk {

// The four career transfers, a tab each. Those that are still far ahead have none.
class ChangeCareerModule : public UIModule {
public:
    void dispose() override;

protected:
    void build() override;
    void doLoad(const Data& loadData) override;
    void doUnLoad(const Data& loadData) override;
    void registerAll(bool isRegister) override;

private:
    std::vector<BgTab> getTabList() const;
    void showPage(int transfer);
    void updateMoneyShow();

    Ref<BgPage> _frame;
};

} // namespace zk
