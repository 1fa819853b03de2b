/*
 * Shows the help texts from the load data in a HelpInfoPage, which the page's own close callback
 * and the show effect both end through onClose.
 */
#include "module/modules/MainModule/HelpInfoModule.h"

#include "loaddata/Main.h"
#include "module/UIManager.h"

namespace zk {

ZK_MODULE(HelpInfoModule)

void HelpInfoModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    _page = new HelpInfoPage(_root.get());
    _page->load(HelpInfoPageData{.infoList = loadData.as<HelpInfoData>().infoList,
                                 .closeFunc = {this, &HelpInfoModule::onClose},
                                 .title = "规则说明"});
    _page->showPage();
    the<UIManager>().addUIShowEffect(_root.get(), {this, &HelpInfoModule::onClose}, 0);
}

void HelpInfoModule::doUnLoad(const Data& loadData) {
    // The page was built on _root, so it goes before the base class unloads.
    if (_page) _page->dispose();
    _page = nullptr;
    UIModule::doUnLoad(loadData);
}

} // namespace zk
