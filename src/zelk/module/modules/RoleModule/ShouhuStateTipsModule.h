#pragma once
#include "module/UIModule.h"

namespace zk {

// Slides in when the guardian has run out, or is about to.
class ShouhuStateTipsModule : public UIModule {
protected:
    void doLoad(const Data& loadData) override;
    void doUnLoad(const Data& loadData) override;

private:
    void closeLater();
};

} // namespace zk
