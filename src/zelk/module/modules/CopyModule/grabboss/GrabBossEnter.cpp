#include "module/modules/CopyModule/grabboss/GrabBossEnterModule.h"

namespace zk {

// The same under the name of a tournament, with tabs for both pages. The module table tells which of the two opens.
class GrabBossEnter : public GrabBossEnterModule {
public:
    GrabBossEnter()
        : GrabBossEnterModule(Look{.title = "word/wudaodahui_zi_wudaodahui.png",
                                   .opensIn = "grabbossenter_kaishidaojishi",
                                   .closesIn = "grabbossenter_jieshudaojishi",
                                   .closed = "grabbossenter_kaiqishijian",
                                   .hasTabs = true}) {}
};

ZK_MODULE(GrabBossEnter)

} // namespace zk
