#include "loaddata/CopyHall.h"
#include "loaddata/TeamCopy.h"
#include "module/UIModule.h"
#include "module/common/NodeUtil.h"
#include "module/common/item/MoneyBar.h"

namespace zk {
namespace {

// The rooms of all team copies in a window of their own. It is also the "TeamPlatform", where one looks for a team.
class CopyMultiModule : public UIModule {
protected:
    void build() override {
        NodeUtil::newBgLevel1(_root.get(), {.title = "组队副本", .closeFunc = {this, &CopyMultiModule::closeSelf}});
        _place = _root->add<Node>()->pos(-54, -24);
    }
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        updateMoney(_root.get());
        const auto* asked = loadData.find<CopyMultiData>();
        _pages.show("CopyTeamPage", _place.get(),
                    asked ? Data(CopyData{.copyId = asked->copyId, .quickJoin = asked->quickJoin}) : Data());
    }

private:
    Ref<Node> _place;
};

} // namespace
ZK_MODULE(CopyMultiModule)
} // namespace zk
