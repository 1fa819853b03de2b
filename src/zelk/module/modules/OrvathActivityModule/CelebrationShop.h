#pragma once
#include "module/modules/OrvathActivityModule/CelebrationPage.h"

#include <string>
#include <vector>

namespace zk {

class ListRow;
class ListView;
struct ShopConfig;

// Goods of a celebration at reduced prices, side by side, which are bought through the shop's popup.
class CelebrationShop : public CelebrationPage {
protected:
    struct Goods {
        int mallId = 0;
        bool isSoldOut = false;
        std::string limit{}; // how many he may still buy; empty to say nothing
    };
    struct Look {
        std::string_view title{}, card{};
        Rect list{};       // from the middle of the page
        std::string buy{}; // on the buttons
    };
    CelebrationShop(Node* container, const Look& look);

    void showGoods(std::vector<Goods> goods);
    virtual void take(int index) = 0; // from 1
    const Goods& goods(int index) const { return _goods[std::size_t(index) - 1]; }
    void offer(const ShopConfig& goods, int most, Callback<void(int count)> buy); // asks how many

    static int tenths(const ShopConfig& goods); // of the full price

private:
    void fillGoods(ListRow& row);

    Look _look;
    ListView* _list;
    std::vector<Goods> _goods;
};

} // namespace zk
