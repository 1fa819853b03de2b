/*
 * Two shop pages for limited goods are laid out here, while the base class fills and runs their
 * lists. One list takes the whole width; the other is a single column at the right, beside a board
 * with a picture and two tabs that switch the shop shown. Positions count from the middle of the
 * page.
 */
#include "core/Language.h"
#include "engine/Sprite.h"
#include "module/common/choice/TabRow.h"
#include "module/common/shop/LimitedGoodsPage.h"

namespace zk {
namespace {

constexpr Size Room = ActivityPage::Room;
constexpr float Notice = 38, Below = Room.height - Notice - 6, Column = 230;
// In the order of the tabs' labels; tabs count from 1, hence Tabs[tab - 1].
constexpr int Tabs[] = {ShopManager::OWN_LIMIT_SHOP, ShopManager::LIMIT_SHOP};

} // namespace

// Goods of which each player can have only so many.
class LimitBuyMainPanel : public LimitedGoodsPage {
public:
    explicit LimitBuyMainPanel(Node* container)
        : LimitedGoodsPage(container, {.list = {-Room.width / 2, -Room.height / 2, Room.width, Below}, .scale = .88f}) {
        addNotice({-Room.width / 2, Room.height / 2 - Notice, Room.width, Notice});
    }
};
ZK_PAGE(LimitBuyMainPanel)

// Goods of which there are only so many for all players together, beside the activity's picture.
class LimitBuyPanel : public LimitedGoodsPage {
public:
    explicit LimitBuyPanel(Node* container)
        : LimitedGoodsPage(container, {.list = {Room.width / 2 - Column, -Room.height / 2, Column, Below},
                                       .columns = 1,
                                       .tab = ShopManager::LIMIT_SHOP}) {
        constexpr Size Board{Room.width - Column - 8, Below};
        // The board's centre when it lies flush with the page's left and lower edges: X = -(230 +
        // 8) / 2 = -119, Y = -(38 + 6) / 2 = -22.
        constexpr float X = (Board.width - Room.width) / 2, Y = (Board.height - Room.height) / 2;
        _root->add<Sprite9>("image/duanzao_ditu.png", Board)->pos(X, Y);
        constexpr Size Picture{Board.width - 16, 170};
        // At a height of 170 the whole banner is about 955 wide. Were the frame 382 wide, the part
        // from .6 to 1 would be shown.
        constexpr float Banner = 607 / 108.f * Picture.height; // long, with its things at the right
        auto* picture = _root->add<Sprite>("image/banner_33.png")->size(Banner, Picture.height)->anchor(1, .5f);
        picture->part({1 - Picture.width / Banner, 0, Picture.width / Banner, 1})->pos(X + Picture.width / 2, Y + 70);
        addNotice({-Room.width / 2, Room.height / 2 - Notice, Room.width, Notice});
        _tabs = _root->add<TabRow>(std::vector{L("Lmitbuy_biao_qian_1"), L("Lmitbuy_biao_qian_2")}, Size{150, 48},
                                   Callback<void(int)>{this, [this](int tab) { showGoods(Tabs[tab - 1]); }});
        // The second tab is LIMIT_SHOP, the same shop that the list starts with above.
        _tabs->select(2)->pos(X - 153, Y - 100);
    }

private:
    TabRow* _tabs;
};
ZK_PAGE(LimitBuyPanel)

} // namespace zk
