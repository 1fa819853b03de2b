#pragma once
#include "loaddata/Common.h"
#include "module/UIModule.h"

namespace zk {

// Explains the rules of something.
class RuleModule : public UIModule {
protected:
    void doLoad(const Data& loadData) override;

private:
    void createUI(const RuleData& data);
};

} // namespace zk
