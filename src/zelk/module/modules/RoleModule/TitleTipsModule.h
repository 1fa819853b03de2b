#pragma once
#include "module/UIModule.h"

namespace zk {

// A title with what it gives.
class TitleTipsModule : public UIModule {
protected:
    void doLoad(const Data& loadData) override;
};

} // namespace zk
