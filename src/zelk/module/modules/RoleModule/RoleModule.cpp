#include "module/modules/RoleModule/RoleModule.h"

#include "engine/AudioManager.h"
#include "events/Bag.h"
#include "events/World.h"
#include "loaddata/Role.h"
#include "module/ModuleManager.h"
#include "module/common/MoneyBar.h"
#include "protocol/GameDef.h"

#include <algorithm>

namespace zk {

ZK_MODULE(RoleModule)

namespace {

struct Tab {
    int tag;
    BgTab look;
    std::string_view page;
};
const Tab Tabs[] = {
    {GameDef::ROLE_PAGE_BAG,
     {"#common2plist/beibao_beibaotubiaohui.png", "#common2plist/beibao_beibaotubiaoliang.png",
      "word/beibao_zi_beibaohui.png", "word/beibao_zi_beibaoliang.png"},
     "BagCon"},
};

} // namespace

void RoleModule::build() {
    _frame = new BgPage(_root.get());
    BgPageOptions options{
        .title = "word/jiaose_wenzidi.png", .closeFunc = {this, &RoleModule::closeSelf}, .isShowShield = true};
    for (const Tab& tab : Tabs) options.tabList.push_back(tab.look);
    options.onTouchTab = {this, &RoleModule::onTab};
    _frame->load(std::move(options));
    _place = _root->add<Node>()->pos(230, -20);
}

void RoleModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    the<EventManager>().dispatchEvent(EventName::SCENE_SLOWLY, true);
    auto tab = std::ranges::find(Tabs, loadData.as<RoleData>().openPage, &Tab::tag);
    int index = tab == std::end(Tabs) ? 1 : int(tab - Tabs) + 1;
    _frame->getSelectIndex() == index ? onTab(index) : _frame->selectIndex(index);
    the<AudioManager>().playAudio(2001);
}

void RoleModule::onTab(int index) {
    the<EventManager>().dispatchEvent(EventName::CLOSE_WAREHOUSE_MODULE);
    _pages.show(Tabs[index - 1].page, _place.get());
}

void RoleModule::doUnLoad(const Data& loadData) {
    the<EventManager>().dispatchEvent(EventName::SCENE_SLOWLY, false);
    UIModule::doUnLoad(loadData);
    the<AudioManager>().playAudio(2002);
}

void RoleModule::dispose() {
    if (_frame) _frame->dispose();
    UIModule::dispose();
}

} // namespace zk
