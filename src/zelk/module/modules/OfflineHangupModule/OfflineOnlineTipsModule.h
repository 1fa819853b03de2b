#pragma once
#include "module/UIModule.h"

namespace zk {

class SideNotice;

// A small panel that slides in when little offline time is left.
class OfflineOnlineTipsModule : public UIModule {
protected:
    void build() override;
    void doLoad(const Data& loadData) override;

private:
    void onClickGoto();

    Ref<SideNotice> _notice;
};

} // namespace zk
