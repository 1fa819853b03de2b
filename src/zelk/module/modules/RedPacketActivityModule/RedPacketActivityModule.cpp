#include "loaddata/RedPacketActivity.h"
#include "module/common/activity/ActivityWindow.h"
#include "state/activity/RedPacketManager.h"

namespace zk {

// The weekend of red packets. Several of its pages count down to the end of the prizes for logging in.
class RedPacketActivityModule : public ActivityWindow {
protected:
    void build() override {
        ActivityWindow::build();
        addGarland();
        the<RedPacketManager>().reqWeekLoginData(RedPacketManager::kWeekLogin);
    }

    std::optional<int> firstActivity(const Data& loadData) const override {
        return firstOfKind(loadData.as<RedPacketActivityData>().openPage);
    }
};

ZK_MODULE(RedPacketActivityModule)

} // namespace zk
