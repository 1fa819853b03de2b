#include "module/modules/GuideModule/GuideBase.h"

namespace zk {

// Runs a handler that the row names as its `type`: killGuide sends its event with its guide.
class GuideAddon : public GuideBase {
protected:
    void begin() override {
        const OperateConfig& cfg = getItemCfg();
        if (cfg.type != "killGuide") return tellUnknown(cfg.type);
        the<EventManager>().dispatchEvent(cfg.eventname, int(cfg.guideId));
        if (!isDisposed()) delayEndItem(tagged("guide_kill_other_guide"));
    }
};
ZK_CLASS(GuideAddon)

} // namespace zk
