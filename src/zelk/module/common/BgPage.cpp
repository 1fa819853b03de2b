#include "module/common/BgPage.h"

#include "engine/ListView.h"
#include "module/common/NodeUtil.h"

#include <algorithm>

namespace zk {
namespace {

constexpr float ColumnX = 582, ColumnTop = 265, ColumnHeight = 605, SeenOfMany = 5.5f; // tabs, where not all have room

// A chosen tab comes into view.
void bringIntoView(ListView* tabs, int place) {
    float top = TabButton::Row.height * float(place);
    float y = std::clamp(tabs->scroll().y, top + TabButton::Row.height - tabs->height(), top);
    if (y != tabs->scroll().y) tabs->scrollTo({0, y}, .2f);
}

} // namespace

void BgPage::registerAll(bool isRegister) {
    addEvent(EventName::BG_PAGE_UPDATE_RED_STATE, &BgPage::updateCellRed, isRegister);
}

void BgPage::load(BgPageOptions options) {
    _data = std::move(options);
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
        _btnList = _panelNode->add<ListView>(Size{TabButton::Row.width, ColumnHeight}, TabButton::Row.height)
                       ->anchor(.5f, 1)
                       ->pos(ColumnX, ColumnTop);
        for (int i = 1; i <= int(_data.tabList.size()); ++i)
            if (!_data.checkShow || _data.checkShow(i)) addTab(i);
        if (TabButton::Row.height * float(_tabs.size()) > ColumnHeight + 1)
            _btnList->size(TabButton::Row.width, TabButton::Row.height * SeenOfMany);
        _btnList->toStart();
    }
    if (_data.selectIndex) selectIndex(_data.selectIndex, _data.btnIndex);
}

void BgPage::addTab(int index) {
    Ref<Node> row = new Node;
    row->size(TabButton::Row);
    auto* button = row->add<TabButton>(_data.tabList[std::size_t(index) - 1], true)->tag(index);
    button->pos(TabButton::Row.width / 2, TabButton::Row.height / 2);
    button->onTap({this, [this, index] { selectIndex(index); }});
    _tabs[index] = button;
    _btnList->append(row.get());
}

void BgPage::choose(int index, bool to) {
    if (auto found = _tabs.find(index); found != _tabs.end()) found->second->choose(to)->enabled(!to);
}

void BgPage::selectIndex(int index, int btnIndex) {
    if (_tabs.empty() || index == _curIndex || index < 1 || index > int(_data.tabList.size())) return;
    if ((_data.checkShow && !_data.checkShow(index)) || (_data.checkOpen && !_data.checkOpen(index))) return;
    choose(_curIndex, false);
    choose(index, true);
    bringIntoView(_btnList.get(), int(std::distance(_tabs.begin(), _tabs.find(index))));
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
