#pragma once
#include "module/UIModule.h"

namespace zk {

// A small panel that slides in when little offline time is left.
class OfflineOnlineTipsModule : public UIModule {
protected:
    void build() override;
    void doLoad(const Data& loadData) override;
    void doUnLoad(const Data& loadData) override;

private:
    void onClickGoto();
};

} // namespace zk
