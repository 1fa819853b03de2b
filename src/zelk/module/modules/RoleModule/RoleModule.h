#pragma once
#include "module/UIModule.h"
#include "module/common/BgPage.h"

namespace zk {

// The character: what he wears and carries, a tab each.
class RoleModule : public UIModule {
public:
    void dispose() override;

protected:
    void build() override;
    void doLoad(const Data& loadData) override;
    void doUnLoad(const Data& loadData) override;

private:
    void onTab(int index);

    Ref<BgPage> _frame;
    Ref<Node> _place; // of the pages
};

} // namespace zk
