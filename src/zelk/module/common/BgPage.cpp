#include "module/common/BgPage.h"

#include "core/Language.h"
#include "engine/Button.h"
#include "engine/ListView.h"
#include "engine/Sprite.h"
#include "module/common/NodeUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"

namespace zk {
namespace {

constexpr ButtonImages TabImages{"#common2plist/tab_but_a_normal.png", "#common2plist/tab_but_a_pressed.png"};
constexpr std::string_view NameBack = "#common2plist/tongyong_yeqianwenzidi.png";
constexpr Size TabRow{113, 101}, TabButton{98, 94};
constexpr float ColumnX = 582, ColumnTop = 265, ColumnHeight = 605;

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
        _btnList = _panelNode->add<ListView>(Size{TabRow.width, ColumnHeight}, TabRow.height)
                       ->anchor(.5f, 1)
                       ->pos(ColumnX, ColumnTop);
        for (int i = 1; i <= int(_data.tabList.size()); ++i)
            if (!_data.checkShow || _data.checkShow(i)) addTab(i);
        _btnList->toStart();
    }
    if (_data.selectIndex) selectIndex(_data.selectIndex, _data.btnIndex);
}

void BgPage::addTab(int index) {
    Ref<Node> row = new Node;
    row->size(TabRow);
    auto* button = row->add<Button>(TabImages)->size(TabButton)->pos(TabRow.width / 2, TabRow.height / 2)->tag(index);
    button->swallow(false);
    button->onTap({this, [this, index] { selectIndex(index); }});
    button->add<Sprite>(NameBack)->name("nameBg")->pos(TabButton.width / 2, 20)->visible(false);
    const BgTab& tab = _data.tabList[std::size_t(index) - 1];
    if (tab.wordNormal.ends_with(".png")) {
        button->add<Sprite>(tab.iconNormal)->name("btnIcon")->z(1)->scale(.8f)->pos(TabButton.width / 2, 58);
        button->add<Sprite>(tab.wordNormal)->name("btnWord")->z(1)->pos(TabButton.width / 2, 20);
    } else {
        std::string word = textOrKey(tab.wordNormal);
        button->text(word);
    }
    _tabs[index] = button;
    _btnList->append(row.get(), TabRow);
}

void BgPage::look(int index, bool chosen) {
    auto found = _tabs.find(index);
    if (found == _tabs.end()) return;
    const BgTab& tab = _data.tabList[std::size_t(index) - 1];
    Button* button = found->second.get();
    button->enabled(!chosen);
    auto* word = button->child<Sprite>("btnWord");
    if (!word) return;
    word->picture(chosen ? tab.wordPressed : tab.wordNormal);
    button->child("nameBg")->visible(chosen);
    button->child<Sprite>("btnIcon")->picture(chosen ? tab.iconPressed : tab.iconNormal);
}

void BgPage::selectIndex(int index, int btnIndex) {
    if (_tabs.empty() || index == _curIndex || index < 1 || index > int(_data.tabList.size())) return;
    if ((_data.checkShow && !_data.checkShow(index)) || (_data.checkOpen && !_data.checkOpen(index))) return;
    look(_curIndex, false);
    look(index, true);
    _curIndex = index;
    _data.onTouchTab(index, btnIndex);
}

void BgPage::setTabRed(int index, bool state) {
    auto found = _tabs.find(index);
    if (found != _tabs.end()) UIUtil::updateObjRedWid(found->second.get(), state, Point{36, 34});
}

void BgPage::setBtnListVisible(bool to) {
    if (_btnList) _btnList->visible(to);
}
bool BgPage::getBtnListVisible() const { return _btnList && _btnList->visible(); }

} // namespace zk
