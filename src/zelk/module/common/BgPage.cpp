/*
 * Builds a window with an optional column of tabs and reports which tab is chosen. load() takes
 * new options and has show() rebuild the panel from nothing. Taps and the first choice both go
 * through selectIndex(), which checks the number, switches the buttons and then calls onTouchTab.
 * Tab numbers start at 1 and follow tabList, even where checkShow leaves some out.
 */
#include "module/common/BgPage.h"

#include "module/common/NodeUtil.h"
#include "module/common/TabColumn.h"

namespace zk {
namespace {

constexpr Point ColumnAt{582, 265};

} // namespace

void BgPage::registerAll(bool isRegister) {
    addEvent(EventName::BG_PAGE_UPDATE_RED_STATE, &BgPage::updateCellRed, isRegister);
}

void BgPage::load(BgPageOptions options) {
    _data = std::move(options);
    // 0 is no tab, so the first selectIndex() after a reload is not taken for a repeat of the old
    // choice.
    _curIndex = 0;
    Processable::load();
    show();
}

void BgPage::dispose() {
    if (isDisposed()) return;
    _tabs.clear();
    _btnList = nullptr;
    if (_panelNode) _panelNode->remove();
    Processable::dispose();
}

void BgPage::show() {
    _tabs.clear();
    _btnList = nullptr;
    if (_panelNode) _panelNode->remove();
    _panelNode = _container->add<Node>();
    NodeUtil::newBgLevel1(
        _panelNode.get(),
        {.size = WindowSize, .title = _data.title, .closeFunc = _data.closeFunc, .shield = _data.isShowShield});
    if (!_data.tabList.empty()) {
        _btnList = _panelNode->add<TabColumn>()->pos(ColumnAt);
        for (int i = 1; i <= int(_data.tabList.size()); ++i)
            if (!_data.checkShow || _data.checkShow(i)) addTab(i);
        _btnList->toStart();
    }
    if (_data.selectIndex) selectIndex(_data.selectIndex, _data.btnIndex);
}

void BgPage::addTab(int index) {
    auto* button = _btnList->addTab(_data.tabList[std::size_t(index) - 1], true)->tag(index);
    button->onTap({this, [this, index] { selectIndex(index); }});
    _tabs[index] = button;
}

void BgPage::choose(int index, bool to) {
    // The chosen button is disabled until another takes over. A number without a button, such as
    // the starting 0, is passed over.
    if (auto found = _tabs.find(index); found != _tabs.end()) found->second->choose(to)->enabled(!to);
}

void BgPage::selectIndex(int index, int btnIndex) {
    if (_tabs.empty() || index == _curIndex || index < 1 || index > int(_data.tabList.size())) return;
    if ((_data.checkShow && !_data.checkShow(index)) || (_data.checkOpen && !_data.checkOpen(index))) return;
    choose(_curIndex, false);
    choose(index, true);
    // The column counts only the tabs it holds: with 1, 3 and 4 shown, tab 3 has one entry before
    // it and is asked for as 2.
    _btnList->bringIntoView(int(std::distance(_tabs.begin(), _tabs.find(index))) + 1);
    // Set before the handler runs, so a handler that selects the same tab again returns at once
    // instead of looping.
    _curIndex = index;
    _data.onTouchTab(index, btnIndex);
}

void BgPage::setTabRed(int index, bool state) {
    if (auto found = _tabs.find(index); found != _tabs.end()) found->second->red(state);
}

void BgPage::setBtnListVisible(bool to) {
    if (_btnList) _btnList->visible(to);
}
bool BgPage::getBtnListVisible() const { return _btnList && _btnList->visible(); }

} // namespace zk
