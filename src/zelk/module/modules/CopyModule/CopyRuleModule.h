#pragma once
#include "module/UIModule.h"

namespace zk {

// The rules of a screen, in a small window that is as high as they are long.
class CopyRuleModule : public UIModule {
protected:
    void doLoad(const Data& loadData) override;
};

} // namespace zk
