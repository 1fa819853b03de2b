#pragma once
#include "module/common/activity/ActivityPage.h"
#include "module/common/shop/ShopProcessor.h"
#include "state/shop/ShopManager.h"

namespace zk {

class Countdown;
class ListView;

// Goods of which there are only so many, sold in an activity's window. More of them come as the list is scrolled to its
// end. A subclass tells where the list stands, and adds what it likes around it.
class LimitedGoodsPage : public ActivityPage, public ShopGoodsPage {
public:
    void dispose() override;
    void addSells(const std::vector<Ref<GoodsUnit>>& units, bool isAppend) override;

protected:
    struct Look {
        Rect list{}; // from the middle of the page
        int columns = 3;
        float scale = 1;
        int tab = ShopManager::OWN_LIMIT_SHOP; // or LIMIT_SHOP, for what all players share
    };
    LimitedGoodsPage(Node* container, const Look& look);
    void addNotice(Rect strip); // when the goods come anew, and how long the activity runs

    bool ask() override;
    void draw() override;
    void showGoods(int tab);

private:
    Look _look;
    ListView* _list;
    Countdown* _left = nullptr;
    Ref<ShopProcessor> _goods;
    int _tab = 0; // on show
};

} // namespace zk
