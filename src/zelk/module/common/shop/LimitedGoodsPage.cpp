/*
 * Shows limited goods in rows of a scrolled list on an activity page. The first draw() opens the
 * configured tab; showGoods() then starts a new ShopProcessor with this page and makeUnit, and
 * addSells() lays the cells out in rows. Reaching the end of the list is reported to the
 * processor, along with the tab on show.
 */
#include "module/common/shop/LimitedGoodsPage.h"

#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Sprite.h"
#include "module/common/Countdown.h"
#include "module/util/Palette.h"
#include "protocol/RoleProp.h"
#include "state/activity/OpenActivityManager.h"

#include <algorithm>

namespace zk {

using namespace Palette;

static constexpr float Gap = 6;

// What points of the treasure hunt buy has a shop of its own.
static Ref<GoodsUnit> makeUnit(int tab, const ShopConfig& goods) {
    return goods.buyPriceType == RoleProp::treasureScore ? nullptr : makeGoodsUnit(tab, goods);
}

LimitedGoodsPage::LimitedGoodsPage(Node* container, const Look& look) : ActivityPage(container), _look(look) {
    _list = _root->add<ListView>(Size{look.list.width, look.list.height});
    _list->pos(look.list.middle());
    _list->onScroll({this, [this](const ScrollView::Event& event) {
                         // Being within 1 of the end is enough, so a small remainder in the scroll
                         // position doesn't matter.
                         if (event.kind == ScrollView::Event::ScrollEnd && _list->scroll().y >= _list->range().y - 1)
                             _goods->onScrollEnd(_tab);
                     }});
}

void LimitedGoodsPage::addNotice(Rect strip) {
    constexpr float Ornament = 74; // at both ends of the strip
    Point middle = strip.middle();
    _root->add<Sprite9>("image/gerenxiangou_riqidi.png", Size{strip.width, strip.height})->pos(middle);
    _root->add<Label>("每天24时刷新物品", 20, COLOR_NEW_6)->anchor(0, .5f)->pos(strip.x + Ornament, middle.y);
    _left = _root->add<Countdown>(18.f, COLOR_NEW_5, CountdownOptions{.text = "活动倒计时：#0d773f%s"});
    _left->anchor(1, .5f)->pos(strip.x + strip.width - Ornament, middle.y);
}

void LimitedGoodsPage::dispose() {
    // The processor was given a reference to this page, so it is let go before the page itself is
    // taken down.
    if (_goods) std::exchange(_goods, nullptr)->dispose();
    ActivityPage::dispose();
}

// What is left of the goods comes to their cells by itself.
bool LimitedGoodsPage::ask() {
    the<ShopManager>().reqLimintBuyData();
    return false;
}

void LimitedGoodsPage::draw() {
    if (_left) _left->until(double(the<OpenActivityManager>().getCloseTime(activityId())));
    // Later draws renew the countdown but leave the goods and the scroll position alone.
    if (!_tab) showGoods(_look.tab);
}

void LimitedGoodsPage::showGoods(int tab) {
    // Stores the new tab and compares the old one in one step; asking for the tab already on show
    // changes nothing.
    if (std::exchange(_tab, tab) == tab) return;
    if (_goods) _goods->dispose();
    _list->removeAllRows();
    _goods = new ShopProcessor(*this, makeUnit);
    _goods->load();
    _goods->onTagChange(tab);
    _list->toStart();
}

void LimitedGoodsPage::addSells(const std::vector<Ref<GoodsUnit>>& units, bool) {
    // Takes as many cells per row as there are columns: 7 cells in 3 columns make rows of 3, 3 and
    // 1. The number of columns must be above 0, or the loop wouldn't advance. Rows are appended
    // whatever the second argument says, since showGoods() has cleared the list.
    for (std::size_t first = 0; first < units.size(); first += std::size_t(_look.columns)) {
        Size cell = units[first]->size();
        float width = cell.width * _look.scale, height = cell.height * _look.scale;
        Ref<Node> row = new Node;
        row->size(_look.list.width, height + Gap);
        // Centres a full row, without the gap behind its last cell. For a list 700 wide and three
        // cells of 220, 700 - 678 + 6 leaves 28, so the row starts at 14. A shorter last row
        // starts there too and stays in line with those above.
        float x = (_look.list.width - float(_look.columns) * (width + Gap) + Gap) / 2;
        for (std::size_t i = first; i < std::min(units.size(), first + std::size_t(_look.columns)); ++i) {
            row->addChild(units[i].get());
            units[i]->scale(_look.scale)->pos(std::exchange(x, x + width + Gap), 0);
        }
        _list->append(row.get(), row->size());
    }
}

} // namespace zk
