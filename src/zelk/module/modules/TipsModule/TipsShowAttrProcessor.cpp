#include "module/modules/TipsModule/TipsShowAttrProcessor.h"

#include "base/Numbers.h"
#include "core/Tables.h"
#include "module/modules/TipsModule/TipsShowAttrPanel.h"
#include "state/player/RoleManager.h"

namespace zk {
namespace {

constexpr std::string_view CheckTimer = "TipsShowAttrProcessor_Delay_Check";

// The properties whose gains are told, with the picture of each one's name.
struct TipsAttrConfig {
    static constexpr std::string_view table = "cfg.main.tipsattrconfig";
    std::string image{};
    ZK_FIELDS(image)
};

} // namespace

// Heard before the player's data takes the update in, so the old values are still there.
void TipsShowAttrProcessor::registerAll(bool isRegister) {
    registerCmd(&TipsShowAttrProcessor::onUpdatePlayerDataRsp, isRegister, MsgManager::MSG_MAX_LEVEL);
}

void TipsShowAttrProcessor::onUnload() { the<SchedulerCaller>().removeCaller(CheckTimer); }

void TipsShowAttrProcessor::dispose() {
    the<SchedulerCaller>().removeCaller(CheckTimer);
    _owner = nullptr;
    Processable::dispose();
}

void TipsShowAttrProcessor::onUpdatePlayerDataRsp(const GCPlayerDataUpdata& update) {
    bool hasRisen = false;
    for (const auto& [key, value] : update.baseAttr) {
        const TipsAttrConfig* cfg = require<TipsAttrConfig>().find(key);
        std::int64_t gain = cfg ? subClamped(value, the<RoleManager>().getProp(key)) : 0;
        if (gain <= 0) continue;
        _owner->addWaitQueueWord({key, gain, cfg->image});
        hasRisen = true;
    }
    if (hasRisen && !the<SchedulerCaller>().hasCaller(CheckTimer))
        the<SchedulerCaller>().addCaller(CheckTimer, {_owner, &TipsShowAttrPanel::checkShowWord}, 1, 1);
}

} // namespace zk
