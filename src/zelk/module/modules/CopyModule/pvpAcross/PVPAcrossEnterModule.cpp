/*
 * Gives the shared duel window the title and pages of the duels across servers, and opens it just
 * while their function is on. The first page comes from the load data.
 */
#include "core/Notices.h"
#include "loaddata/Arena.h"
#include "module/modules/CopyModule/pvp/DuelEnterModule.h"
#include "state/player/FuncManager.h"

namespace zk {

static constexpr int AcrossFunction = 362;

class PVPAcrossEnterModule : public DuelEnterModule {
public:
    PVPAcrossEnterModule() : DuelEnterModule("word/kuafu_zi_kuafu.png", "PVPAcrossActPanel", "PVPAcrossRankPanel") {}
    // A refusal tells the player why, so a caller need not add a notice of its own.
    bool checkCanOpen(const Data&) override {
        bool isOpen = the<FuncManager>().getFuncState(AcrossFunction);
        if (!isOpen) tellKey("copy_new_huodongshangweikaiqi");
        return isOpen;
    }

protected:
    int askedPage(const Data& loadData) const override { return loadData.as<PVPAcrossEnterData>().openPage; }
};
ZK_MODULE(PVPAcrossEnterModule)

} // namespace zk
