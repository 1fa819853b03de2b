#pragma once
#include "module/UIModule.h"

namespace zk {

class RichText;

// Offers to finish all loops that are left of a daily or guild task, for gold.
class TaskDoneBuyModule : public UIModule {
protected:
    void build() override;
    void doLoad(const Data& loadData) override;

private:
    void onAllDoneCilck();

    int _type = 0; // of the task
    std::int64_t _goldCount = 0;
    Ref<RichText> _content, _cost, _vip;
};

} // namespace zk
