#pragma once
#include "module/UIModule.h"

namespace zk {

class RichText;

// Offers to finish all loops that are left of a daily or guild task, for gold.
class TaskDoneBuyModule : public UIModule {
protected:
    void registerAll(bool isRegister) override;
    void build() override;
    void doLoad(const Data& loadData) override;

private:
    template <class Message> void onTasks(const Message&);
    void onAllDoneCilck();

    int _taskId = 0, _type = 0;
    std::int64_t _goldCount = 0;
    Ref<RichText> _content, _cost, _vip;
};

} // namespace zk
