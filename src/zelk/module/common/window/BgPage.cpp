/*
 * Builds a titled window with a tab for each entry that checkShow lets through, and reports the
 * chosen one. load stores the options and rebuilds the panel; taps and outside calls both end in
 * selectIndex, which checks, marks and then calls onTouchTab. Tabs are named by their place in
 * tabList counted from 1, so a hidden entry doesn't shift the numbers of the others.
 */
#include "module/common/window/BgPage.h"

#include "module/common/NodeUtil.h"
#include "module/common/choice/TabBar.h"

namespace zk {

void BgPage::registerAll(bool isRegister) {
    addEvent(EventName::BG_PAGE_UPDATE_RED_STATE, &BgPage::updateCellRed, isRegister);
}

void BgPage::load(BgPageOptions options) {
    _data = std::move(options);
    // 0 stands for no choice. If the old number stayed, a second load that starts with the same
    // tab would return early in selectIndex and leave the new tabs unmarked.
    _curIndex = 0;
    Processable::load();
    show();
}

void BgPage::dispose() {
    if (isDisposed()) return;
    _tabs = nullptr;
    if (_panelNode) _panelNode->remove();
    Processable::dispose();
}

void BgPage::show() {
    _tabs = nullptr;
    if (_panelNode) _panelNode->remove();
    _panelNode = _container->add<Node>();
    NodeUtil::newBgLevel1(
        _panelNode.get(),
        {.size = WindowSize, .title = _data.title, .closeFunc = _data.closeFunc, .shield = _data.isShowShield});
    std::vector<TabBar::Tab> tabs;
    for (int i = 1; i <= int(_data.tabList.size()); ++i) {
        const BgTab& tab = _data.tabList[std::size_t(i) - 1];
        if (!_data.checkShow || _data.checkShow(i))
            tabs.push_back({std::to_string(i), {tab.iconNormal, tab.iconPressed}, {tab.wordNormal, tab.wordPressed}});
    }
    if (tabs.empty()) return;
    auto onTab = [this](const std::string& name, int) {
        selectIndex(std::stoi(name));
        return false; // which has marked it
    };
    _tabs = _panelNode->add<TabBar>()->onSelect({this, onTab})->loadTabs(std::move(tabs));
    if (_data.selectIndex) selectIndex(_data.selectIndex, _data.btnIndex);
}

void BgPage::selectIndex(int index, int btnIndex) {
    if (!_tabs || index == _curIndex || index < 1 || index > int(_data.tabList.size())) return;
    if ((_data.checkShow && !_data.checkShow(index)) || (_data.checkOpen && !_data.checkOpen(index))) return;
    _tabs->mark(std::to_string(index));
    // Set before the callback, so that getSelectIndex already gives the new tab there and choosing
    // the same tab again returns at once.
    _curIndex = index;
    _data.onTouchTab(index, btnIndex);
}

void BgPage::setTabRed(int index, bool state) {
    if (_tabs) _tabs->setRedPointFun(std::to_string(index), state);
}

void BgPage::setBtnListVisible(bool to) {
    if (_tabs) _tabs->visible(to);
}
bool BgPage::getBtnListVisible() const { return _tabs && _tabs->visible(); }

} // namespace zk
