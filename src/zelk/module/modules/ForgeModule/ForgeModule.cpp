#include "module/modules/ForgeModule/ForgeModule.h"

#include "engine/AudioManager.h"
#include "events/Forge.h"
#include "events/World.h"
#include "loaddata/Forge.h"
#include "module/common/MoneyBar.h"
#include "module/common/NodeUtil.h"
#include "module/common/TabBar.h"
#include "state/item/ForgeManager.h"
#include "state/player/FuncManager.h"

#include <algorithm>

namespace zk {

ZK_MODULE(ForgeModule)

namespace {

struct Page {
    int type, funcId;
    TabBar::Pictures icons, words;
    std::string_view name;
};
const Page Pages[] = {
    {ForgeManager::type_intensify,
     7,
     {"image/duanzao_hechengtuhuei.png", "image/duanzao_hechengtuliang.png"},
     {"word/duanzao_zi_qianghuahuei.png", "word/duanzao_zi_qianghualiang.png"},
     "IntensifyPanel"},
};

const Page* find(int type) {
    const Page* page = std::ranges::find(Pages, type, &Page::type);
    return page == std::end(Pages) ? nullptr : page;
}
const Page& asked(const Data& loadData) {
    const Page* page = find(loadData.as<ForgeData>().openPage);
    return page ? *page : Pages[0];
}

} // namespace

void ForgeModule::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    addEvent(EventName::FORGE_MODULE_CHECK_RED_WIDGET, &ForgeModule::checkRedWidget, isRegister);
    addEvent(EventName::FORGE_MODULE_SELECT_PAGE, &ForgeModule::setSelect, isRegister);
}

void ForgeModule::build() {
    NodeUtil::newBgLevel1(_root.get(),
                          {.title = "word/duanzao_zi_duanzao.png", .closeFunc = {this, &ForgeModule::closeSelf}});
    _place = _root->add<Node>()->pos(-54, -24);
    _tabs = _root->add<TabBar>()->onSelect({this, &ForgeModule::onSelectTab});
    std::vector<TabBar::Tab> tabs;
    for (const Page& page : Pages) tabs.push_back({std::to_string(page.type), page.icons, page.words});
    _tabs->loadTabs(std::move(tabs));
}

bool ForgeModule::checkCanOpen(const Data& loadData) {
    return the<FuncManager>().checkLevelAndShowError(asked(loadData).funcId);
}

void ForgeModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    the<EventManager>().dispatchEvent(EventName::SCENE_SLOWLY, true);
    updateMoney(_root.get());
    for (const Page& page : Pages) checkRedWidget(page.type);
    _tabs->setSelected(std::to_string(asked(loadData).type));
    the<AudioManager>().playAudio(2001);
}

void ForgeModule::doUnLoad(const Data& loadData) {
    the<EventManager>().dispatchEvent(EventName::SCENE_SLOWLY, false);
    UIModule::doUnLoad(loadData);
    the<AudioManager>().playAudio(2002);
}

bool ForgeModule::onSelectTab(const std::string& name) {
    const Page* page = find(std::stoi(name));
    if (!page || !the<FuncManager>().checkLevelAndShowError(page->funcId)) return false;
    the<EventManager>().dispatchEvent(EventName::FORGE_MODULE_SELECT_PAGE, page->type);
    return true;
}

void ForgeModule::setSelect(int type) {
    if (const Page* page = find(type)) _pages.show(page->name, _place.get());
}

void ForgeModule::checkRedWidget(int page) {
    if (!find(page)) return;
    _tabs->setRedPointFun(std::to_string(page), !the<ForgeManager>().getRedRedState(page).empty());
    the<EventManager>().dispatchEvent(EventName::FORGE_MODULE_UPDATE_RED_POINT_VISIBLE, page);
}

} // namespace zk
