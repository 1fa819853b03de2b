/*
 * Lays a game's stage and a two-column shop in the same place and shows one of them at a time, as
 * the tabs at the right edge choose. The subclass supplies the goods through goodsCount and goods,
 * and take handles a tap on a row's button. showView swaps the two views and tells the subclass
 * through onView. draw sets the countdown and binds the list once for an activity; later calls
 * just refresh its rows.
 */
#include "module/modules/PreferentialModule/GameShopPage.h"

#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Sprite.h"
#include "module/common/Countdown.h"
#include "module/common/choice/TabColumn.h"
#include "module/common/item/ItemCell.h"
#include "module/common/item/PriceLabel.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/activity/OpenActivityManager.h"
#include "state/item/BagManager.h"

#include <utility>

namespace zk {

using namespace Palette;

static constexpr float Gap = 6;

GameShopPage::GameShopPage(Node* container, const Look& look) : ActivityPage(container), _look(look) {
    _stage = _root->add<Node>()->pos(StageX, 0);
    _stage->add<Sprite9>("image/duanzao_ditu.png", Stage);
    _left = _stage->add<Countdown>(18.f, COLOR_NEW_12,
                                   CountdownOptions{.text = "活动倒计时:#7df130%s", .over = "#ff5a46活动已结束"});
    _shop = _root->add<Node>()->pos(StageX, 0);
    _list = _shop->add<ListView>(Stage, look.rowHeight)->columns(2)->gap(Gap);
    _tabs = _root->add<TabColumn>(std::vector{look.game, look.shop}, Size{TabWidth, 130},
                                  Callback<void(int)>{this, &GameShopPage::showView});
    _tabs->pos((Room.width - TabWidth) / 2, Room.height / 2 - 20);
    _tabs->select(1);
    _shop->visible(false);
}

void GameShopPage::hidePage() {
    ActivityPage::hidePage();
    askAgain();
}

void GameShopPage::showView(int view) {
    // Compared with what is visible, so choosing the tab already in view does nothing and onView
    // is called for a change alone.
    if (_stage->visible() == (view == 1)) return;
    _stage->visible(view == 1);
    _shop->visible(view == 2);
    onView(view == 1);
}

void GameShopPage::markGame(bool red) { _tabs->red(1, red); }

void GameShopPage::draw() {
    _left->until(double(the<OpenActivityManager>().getCloseTime(activityId())));
    // _sold takes the new id while its former value is compared: going from 0 to activity 7 binds
    // the rows, and the next draw finds 7 and only refreshes.
    if (std::exchange(_sold, activityId()) == activityId()) return refreshGoods();
    _list->rows({this, [this] { return goodsCount(); }}, {this, &GameShopPage::fillGoods});
}
void GameShopPage::refreshGoods() { _list->refresh(); }

void GameShopPage::fillGoods(ListRow& row) {
    Size size{(Stage.width - Gap) / 2, _look.rowHeight};
    Goods offer = goods(row.index());
    const ItemConfig* item = the<BagManager>().getCfg(offer.item.itemId);
    if (row.isNew()) { // the button stays, so that a double tap buys once
        row.add<Node>()->name("goods");
        // The index is read at the tap, so a row that has come to show other goods takes what it
        // shows now.
        row.add<Button>(UIUtil::YELLOW, _look.button, 18)
            ->size(92, 36)
            ->pos(size.width - 58, 24)
            ->clickInterval(500)
            ->onTap({this, [this, row = &row] { take(row->index()); }});
    }
    Node* in = row.child("goods");
    in->removeChildren();
    in->add<Sprite9>("#common2plist/tongyong_wenzidikuang.png", size)->anchor(0, 0);
    auto* cell = in->add<ItemCell>(offer.item)->setShowQualityEffect(true);
    cell->anchor(0, .5f)->scale(.9f)->pos(12, size.height / 2);
    constexpr float TextX = 92, Widest = 150;
    // Without an item config the name may stay empty, and its colour falls back to quality 1.
    std::string name = offer.name.empty() && item ? item->name : offer.name;
    in->add<Label>(GameUtil::getStringByWidth(name, Widest, 18), 18,
                   GameUtil::getQualityRGB(item ? item->quality : 1, 2))
        ->anchor(0, .5f)
        ->pos(TextX, size.height - 20);
    // With the default row height of 122 the name sits at 102, the price at 76 and the note at 54.
    float y = size.height - 46;
    if (offer.currency) {
        auto* price = in->add<PriceLabel>(18.f)->money(offer.currency, offer.price);
        // The price is placed by its middle; adding half its width puts its left edge at TextX, in
        // line with the name.
        price->pos(TextX + price->width() / 2, y);
    } else {
        in->add<Label>(std::to_string(offer.price) + "积分", 18, offer.isTooDear ? COLOR_Q_6 : COLOR_NEW_5)
            ->anchor(0, .5f)
            ->pos(TextX, y);
    }
    if (!offer.note.empty()) in->add<Label>(offer.note, 16, COLOR_Q_2)->anchor(0, .5f)->pos(TextX, y - 22);
    if (offer.isLimited)
        in->add<Sprite>("word/xingyunzhuanpan_zi_xianliang.png")->scale(.9f)->pos(30, size.height - 14);
}

} // namespace zk
