#pragma once
#include "module/UIModule.h"

namespace zk {

// A small box with an arrow that shows the icons behind an icon. They are lent to it by the bar that they belong to.
class MainChildIconModule : public UIModule {
protected:
    void doLoad(const Data& loadData) override;
    void doUnLoad(const Data& loadData) override;

private:
    std::vector<Ref<Node>> _lent;
};

} // namespace zk
