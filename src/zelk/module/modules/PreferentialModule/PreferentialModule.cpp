#include "loaddata/Preferential.h"
#include "module/common/activity/ActivityWindow.h"

namespace zk {

// Bargains. Others may ask for one of them by its activity, and then it is that one or none.
class PreferentialModule : public ActivityWindow {
protected:
    std::optional<int> firstActivity(const Data& loadData) const override {
        const auto& asked = loadData.as<PreferentialData>();
        if (asked.openPage || !asked.openPage2) return firstOfKind(asked.openPage);
        return openOrFirst(asked.openPage2) == asked.openPage2 ? std::optional(asked.openPage2) : std::nullopt;
    }
};

ZK_MODULE(PreferentialModule)

} // namespace zk
